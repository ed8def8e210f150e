/*
 * Shows a web picture in the Image of its object, with the default sprite while it is on its way.
 * SetWebSprite ends the earlier wait and starts Load, which gets the sprite's name from
 * WebImageDownloadManager and finishes with Show and Report. url_ and isInRequest_ tell a repeated
 * call whether its picture is there or still coming.
 */
#include "game/base/webimage/WebImage.h"

#include "engine/core/Run.h"
#include "engine/render/Pictures.h"
#include "engine/ui/Image.h"
#include "engine/ui/View.h"
#include "game/base/webimage/WebImageDownloadManager.h"

namespace game {

WIDGET(WebImage)

void WebImage::SetWebSprite(std::string url, std::function<void(bool)> onDownloadComplete,
                            bool isRepeatRequest, int expired) {
  onDownloadComplete_ = std::move(onDownloadComplete);
  if (!url.empty() && url == url_ && !isRepeatRequest) {
    if (!isInRequest_) Report(true);
    return;
  }
  // Without this an older picture that comes late could cover the newer one.
  request_.Stop();
  url_ = url;
  isInRequest_ = !url.empty();
  if (isInRequest_) return Forget(Load(std::move(url), expired, request_.Token()));
  Show(defaultSprite);
  Report(false);
}

Task<> WebImage::Load(std::string url, int expired, std::stop_token stop) {
  Task<std::string> load = Run::Get<WebImageDownloadManager>().Load(url, stop, true, expired);
  // A picture at hand is done already, so the default doesn't flash up before it.
  if (!load.Done()) Show(defaultSprite);
  const std::string sprite = co_await std::move(load);
  isInRequest_ = false;
  // Otherwise SetWebSprite would take the failed address for one that is shown, and report true.
  if (sprite.empty()) url_.clear();
  Show(!sprite.empty() ? sprite : !errorSprite.empty() ? errorSprite : defaultSprite);
  Report(!sprite.empty());
}

void WebImage::Show(const std::string& sprite) {
  Image* image = object->GetOrAdd<Image>();
  image->sprite = sprite;
  image->SetEnabled(!sprite.empty());
  if (!aspectFitWidth || sprite.empty()) return;
  Pictures& pictures = Run::Get<Pictures>();
  const Vec2 size = pictures.Get(pictures.Find(sprite)).image.size;
  Box& box = image->GetBox();
  // A picture of 400 by 300 in a box 200 wide makes the box 150 high.
  box.SetSize({box.Size().x, box.Size().x * size.y / size.x});
}

void WebImage::Report(bool shown) {
  // Calls a copy, since the callback may call SetWebSprite, which replaces the member while it
  // runs.
  if (const auto callback = onDownloadComplete_) callback(shown);
}

}  // namespace game
