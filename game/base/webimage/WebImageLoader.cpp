/*
 * Runs one picture load and reports its steps through the request's callbacks. Start checks the
 * request, cancels an unfinished load of the same target and starts Fetch, which waits for
 * WebImageDownloadManager and then shows the picture or fails. The shared Loading carries the
 * request and isOver, by which a replaced load knows that it must no longer touch the target.
 */
#include "game/base/webimage/WebImageLoader.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/base/kits/VantorKit.h"
#include "game/base/webimage/WebImageDownloadManager.h"

namespace game {
namespace {

struct Loading : WebImageLoader::Request {
  bool isOver = false;

  // Null without one, and when it has gone.
  Object* Target() const { return into ? into->object : onto ? onto->object : nullptr; }
  // An empty name changes nothing, so without a loadingSprite or errorSprite the target keeps what
  // it shows.
  void Show(const std::string& sprite) const {
    if (onto && !sprite.empty()) onto->SetSprite(sprite);
    if (!into || sprite.empty()) return;
    into->sprite = sprite;
    into->SetEnabled(true);
    if (setNativeSize) VantorKit::SetNativeSize(*into, Vec2(-1));
  }
  void Hide() const {
    if (onto) onto->SetSprite("");
    if (into) into->SetEnabled(false);
  }
  void Log(std::string_view step) const {
    if (enableLog) LogInfo("[WebImageLoader] {}", step);
  }
  void Finish() {
    Log("Operation has been finished.");
    // Set before onEnd runs, so that a load started there for the same target doesn't cancel this
    // one, which has already ended.
    isOver = true;
    if (onEnd) onEnd();
  }
  // The order is onError, then the error sprite, then onEnd through Finish.
  void Fail(const std::string& message) {
    if (enableLog) LogError("[WebImageLoader] Error : {}", message);
    if (onError) onError(message);
    Show(errorSprite);
    Finish();
  }
};

// Marks an Image or a MeshPicture into which a picture is being loaded.
struct CurrentLoad : Component {
  // Weak, so that the mark on the target doesn't keep a finished load and its callbacks alive.
  std::weak_ptr<Loading> load;
};

// Returns "" for a text that is no web address.
std::string Normalised(std::string_view url) {
  if (!url.starts_with("http://") && !url.starts_with("https://")) return "";
  std::string plain;
  // Only spaces are replaced: "a b" becomes "a%20b", and an address that already has "%20" stays
  // as it is.
  for (const char sign : url) sign == ' ' ? plain += "%20" : plain += sign;
  return plain;
}

Task<> Fetch(std::shared_ptr<Loading> load) {
  // The empty token means that nothing stops this wait. A cancelled load runs on to the isOver
  // test below.
  Task<std::string> picture = Run::Get<WebImageDownloadManager>().Load(load->url, {}, load->cached);
  if (!picture.Done()) load->Show(load->loadingSprite);
  const std::string sprite = co_await std::move(picture);
  // A later load has taken the target, and Start has already called onCancel and onEnd for this
  // one.
  if (load->isOver) co_return;
  if (sprite.empty()) co_return load->Fail("Error while downloading the image : " + load->url);
  if (load->onDownloaded) load->onDownloaded();
  load->Show(sprite);
  if (load->onLoaded) load->onLoaded(sprite);
  load->Finish();
}

}  // namespace

void WebImageLoader::Start(Request request) {
  const auto load = std::make_shared<Loading>(Loading{std::move(request)});
  if (load->url.empty()) return load->Fail("Url has not been set. Use 'load' function to set image url.");
  // With neither a target nor onLoaded, nobody would receive the picture.
  if (!load->Target() && !load->onLoaded)
    return load->Fail("WebLoaderType has not been set. Use 'into/download' function to set WebLoaderType.");
  load->url = Normalised(load->url);
  if (load->url.empty()) return load->Fail("Url is not correct.");
  if (Object* target = load->Target()) {
    // Leaves this load as the target's mark and takes out the earlier one, which is null if there
    // was none or it no longer exists.
    const auto earlier = std::exchange(target->GetOrAdd<CurrentLoad>()->load, load).lock();
    if (earlier && !earlier->isOver) {
      earlier->Log("ClearListener.");
      if (earlier->onCancel) earlier->onCancel();
      earlier->Finish();
    }
    // Comes before Fetch, so that a loading sprite or a picture at hand can make the target
    // visible again.
    if (load->loadingTransparent) load->Hide();
  }
  load->Log("Start Working. Url = \n" + load->url);
  Forget(Fetch(load));
}

}  // namespace game
