/*
 * Checks how pictures are downloaded, shared, cached in memory and on disk, and shown by a
 * component. The fixture runs a web server that paints pictures on request and counts the
 * requests, so a test can tell a download from a cache hit. Load starts a request and Pass moves
 * the clock, the waiting tasks and the network on. Results are names, which SizeOf looks up among
 * the run's pictures.
 */
#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "game/base/webimage/WebImage.h"
#include "game/base/webimage/WebImageCacheManager.h"
#include "game/base/webimage/WebImageDownloadManager.h"
#include "server/WebServer.h"

using namespace game;

namespace {

class WebImageTest : public testing::Test {
 public:
  WebImageTest() {
    routes_.pages["/"] = [this](const server::Request& request) -> server::Reply {
      // Counted before the path is looked at, so refused requests count too.
      ++downloads_;
      const std::string size = request.Query("size");
      if (request.path != "/face")
        return {.status = request.path == "/text" ? 200 : 404, .body = "no picture"};
      // Without a size the picture is 40 x 20; with one it is a square, so size=8 gives 8 x 8.
      return {.body = Png(size.empty() ? IVec2(40, 20) : IVec2(std::stoi(size))), .type = "image/png"};
    };
  }

  // Goes through a file because SavePng writes to a path; the bytes are then read back.
  static std::string Png(IVec2 size) {
    const std::string path = Files::DataFolder() + "/test.png";
    Files::Write(path, "");
    Bitmap{size, std::vector<uint8_t>(size_t(size.x) * size_t(size.y) * 4, 200)}.SavePng(path);
    return *Files::Read(path);
  }
  std::string Url(std::string_view path) const { return server_.Url(path); }
  // The picture's name, or "?" while it is on its way.
  std::shared_ptr<std::string> Load(std::string url) {
    auto name = std::make_shared<std::string>("?");
    Forget(Note(engine::Run::Get<WebImageDownloadManager>().Load(url, {}), name));
    return name;
  }
  // Takes its arguments by value, so they live in the coroutine itself and last beyond the call to
  // Load.
  static Task<> Note(Task<std::string> load, std::shared_ptr<std::string> name) {
    *name = co_await std::move(load);
  }
  // The clock goes first, so that tasks waiting for a moment find it reached; the network follows
  // with whatever they have started.
  void Pass(double seconds = 0.1) {
    engine::Run::Get<Clock>().Step(seconds);
    engine::Run::Get<Scheduler>().Step();
    server_.Settle(Network::Get());
  }
  static IVec2 SizeOf(const std::string& name) {
    Pictures& pictures = engine::Run::Get<Pictures>();
    return pictures.Get(pictures.Find(name)).image.size;
  }

  engine::Run run_;
  server::Routes routes_;
  // Is built on routes_ and so must be declared after it.
  server::WebServer server_{routes_};
  int downloads_ = 0;
};

TEST_F(WebImageTest, TwentyRequestersShareOneDownload) {
  std::vector<std::shared_ptr<std::string>> names;
  for (int i = 0; i < 20; ++i) names.push_back(Load(Url("/face")));
  Pass();
  for (const auto& name : names) EXPECT_EQ(SizeOf(*name), IVec2(40, 20));
  // No Pass comes in between: the name has to be there when Load returns.
  EXPECT_EQ(*Load(Url("/face")), *names[0]);  // at once, from memory
  EXPECT_EQ(downloads_, 1);
}

TEST_F(WebImageTest, TwoSizesOfAPictureAreTwoPictures) {
  // The query belongs to the address: were it left out of the cache's key, both would get the same
  // picture.
  const auto small = Load(Url("/face?size=8")), large = Load(Url("/face?size=64"));
  Pass();
  EXPECT_EQ(SizeOf(*small), IVec2(8));
  EXPECT_EQ(SizeOf(*large), IVec2(64));
}

TEST_F(WebImageTest, AStalledDownloadIsGivenUpAndTriedAnewWhenAskedAgain) {
  server_.faults.delay = 60;
  const auto first = Load(Url("/face"));
  // The answer would take 60 s. After 9 s the load still waits, after 9 + 2 = 11 s it has given
  // up.
  Pass(9);
  EXPECT_EQ(*first, "?");
  Pass(2);
  EXPECT_EQ(*first, "");
  server_.faults.delay = 0;
  Pass(60);
  // The failure must not be remembered, or this load would end without a picture.
  const auto second = Load(Url("/face"));
  Pass();
  EXPECT_EQ(SizeOf(*second), IVec2(40, 20));
}

TEST_F(WebImageTest, WhatIsNoPictureIsRefusedWithAWordInTheLog) {
  LogCapture log;
  // The first is answered with 200 but its body can't be read as a picture; the second fails by
  // its status.
  const auto text = Load(Url("/text")), none = Load(Url("/none"));
  Pass();
  EXPECT_EQ(*text, "");
  EXPECT_EQ(*none, "");
  EXPECT_TRUE(log.Has("is broken"));
  EXPECT_TRUE(log.Has("404"));
}

TEST_F(WebImageTest, AFullDiskCostsOnlyTheNextDownload) {
  LogCapture log;
  const auto limit = [](rlim_t bytes) {
    // Only the soft limit is lowered. The hard one stays open, so the limit can be lifted again
    // below.
    const rlimit now{bytes, RLIM_INFINITY};
    setrlimit(RLIMIT_FSIZE, &now);
  };
  // Made before the limit is set, since Png itself writes a file.
  const std::string picture = Png({300, 300});
  // By default this signal ends the process; when it is ignored, the write beyond the limit fails
  // with an error instead.
  std::signal(SIGXFSZ, SIG_IGN);
  limit(16);
  const std::string name = engine::Run::Get<WebImageCacheManager>().CacheSprite("a", picture);
  limit(RLIM_INFINITY);
  // The picture is served from memory although its file could not be kept.
  EXPECT_EQ(SizeOf(name), IVec2(300, 300));
  EXPECT_FALSE(Files::Exists(name));
  EXPECT_TRUE(log.Has("can't write"));
}

TEST_F(WebImageTest, FilesOutliveTheMemoryAndBrokenOnesAreReplaced) {
  auto& caches = engine::Run::Get<WebImageCacheManager>();
  // With room for one picture, the second load pushes the first out of memory.
  caches.SetMaxCacheCount(1);
  const auto first = Load(Url("/face"));
  Pass();
  const auto second = Load(Url("/face?size=8"));
  Pass();
  EXPECT_EQ(SizeOf(*first), IVec2(40, 20));  // still shown somewhere, and read again from its file
  EXPECT_EQ(*Load(Url("/face")), *first);
  EXPECT_EQ(downloads_, 2);

  // The name is also the path of the file. Reading the first picture again has pushed this one out
  // of memory, so the next load meets the broken file and downloads anew: 2 + 1 = 3.
  Files::Write(*second, "half a pict");
  const auto again = Load(Url("/face?size=8"));
  Pass();
  EXPECT_EQ(SizeOf(*again), IVec2(8));
  EXPECT_EQ(downloads_, 3);
}

TEST_F(WebImageTest, FilesExpire) {
  auto& caches = engine::Run::Get<WebImageCacheManager>();
  EXPECT_TRUE(caches.IsCacheExpired("a"));
  caches.CacheSprite("a", Png({8, 8}));
  // The run's clock is set to the machine's time, as the file just written carries a time of that
  // kind.
  engine::Run::Get<Clock>().SetUtc(double(std::time(nullptr)));
  EXPECT_FALSE(caches.IsCacheExpired("a"));
  EXPECT_FALSE(caches.IsCacheExpired("a", 60));
  engine::Run::Get<Clock>().Sleep(3600);
  EXPECT_TRUE(caches.IsCacheExpired("a", 60));
  // An hour is too old for a limit of 60 s but not for the default one.
  EXPECT_FALSE(caches.IsCacheExpired("a"));
}

TEST_F(WebImageTest, AComponentShowsTheNewestAddress) {
  Box* box = Box::Create("face", nullptr, {300, 10});
  WebImage* web = box->object->Add<WebImage>();
  web->defaultSprite = "nobody";
  web->aspectFitWidth = true;
  std::string told;
  const auto tell = [&](const char* who) {
    return [&, who](bool shown) { told += who + std::to_string(shown); };
  };

  // Replaced by the next call before its answer comes, so its callback is never called.
  web->SetWebSprite(Url("/face?size=8"), tell("a"));
  web->SetWebSprite(Url("/face"), tell("b"));
  Image* image = box->object->Get<Image>();
  EXPECT_EQ(image->sprite, "nobody");
  Pass();
  EXPECT_EQ(told, "b1");
  EXPECT_EQ(SizeOf(image->sprite), IVec2(40, 20));
  // The width of 300 stays and the height follows the picture: 300 * 20 / 40 = 150.
  EXPECT_EQ(box->Size(), Vec2(300, 150));

  told.clear();
  web->SetWebSprite(Url("/face"), tell("c"));
  web->SetWebSprite("", tell("d"));
  // Both are told without a Pass: c from memory, d because an empty address shows the default
  // sprite straight away.
  EXPECT_EQ(told, "c1d0");
  EXPECT_EQ(image->sprite, "nobody");

  told.clear();
  web->SetWebSprite(Url("/none"), tell("e"));
  Pass();
  web->SetWebSprite(Url("/none"), tell("f"));
  Pass();
  EXPECT_EQ(told, "e0f0");
  web->SetWebSprite(Url("/face?size=16"), tell("g"));
  // The component goes while g is on its way, and g must then not be told.
  box->object->DestroyNow();
  engine::Run::Get<World>().LateUpdate();
  Pass();
  EXPECT_EQ(told, "e0f0");
}

}  // namespace
