// Small kits and components of game/base.
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Mesh.h"
#include "game/base/components/PlaneClipMultipleMat.h"
#include "game/base/components/SceneHelpers.h"
#include "game/base/kits/BezierUtils.h"
#include "game/base/kits/DictCounter.h"
#include "game/base/kits/RectTransformKit.h"
#include "game/base/webimage/AssetPreDownloadManager.h"
#include "game/base/webimage/WebImageLoader.h"
#include "game/ui/general/UGMTextPlus.h"
#include "tests/TempFolder.h"
#include "tests/TestServer.h"

namespace game {
namespace {

TEST(BezierUtils, FollowsCurvesOfAnyDegree) {
  EXPECT_EQ(BezierUtils::Bezier({}, 0.5f), Vec3(0));
  // The list leaves the start out: two steps give t = 1/2 and t = 1. At 1/2 the weights are 1/4,
  // 1/2 and 1/4, so x = 1 + 1 = 2 and y = 4 / 2 = 2.
  const std::vector<Vec3> bow = BezierUtils::GetPowerBeizerList({{0, 0, 0}, {2, 4, 0}, {4, 0, 0}}, 2);
  EXPECT_EQ(bow, (std::vector<Vec3>{{2, 2, 0}, {4, 0, 0}}));
}

TEST(DictCounter, TakesFromWhatIsThere) {
  DictCounter<char> counts;
  // Taking from a key that is not there gives 0 and must not leave an entry behind.
  EXPECT_EQ(counts.SubValue('a', 1), 0);
  EXPECT_TRUE(counts.empty());
  counts.AddValue('a', 1);
  counts.AddValue('b', 3);
  EXPECT_EQ(counts.SubValue('a', 5), 0);
  // The result may go below zero: 3 - 5 = -2, whereas the entry of 1 above gave 0.
  EXPECT_EQ(counts.SubValue('b', 5), -2);
}

// Shortening starts at 10,000 and keeps the decimals that are there: 12,345 / 1000 gives 12.345K.
TEST(UGMTextUtil, ShortensLargeNumbers) {
  for (const auto& [count, text] : {std::pair<int64_t, const char*>{9999, "9999"},
                                    {10'000, "10K"},
                                    {12'345, "12.345K"},
                                    {1'000'000, "1M"},
                                    {2'500'000'000, "2.5B"}})
    EXPECT_EQ(UGMTextUtil::GetDisplayNum(count), text);
}

// The addresses are taken by value, as the coroutine goes on after the caller's list is gone. The
// string behind outcomes must outlive it; a word is added when the whole list is done, so the
// words stand in the order of finishing.
Task<> Download(std::vector<std::string> urls, std::string* outcomes, bool save = true) {
  const bool all = co_await engine::Run::Get<AssetPreDownloadManager>().DownloadAssets(
      urls, PreDownloadAssetType::File, save, {});
  *outcomes += all ? "yes " : "no ";
}

TEST(AssetPreDownloadManager, FetchesAnAddressOnceAndOneThatFailedAgain) {
  TestServer test;
  int asked = 0;
  const auto serve = [&](const server::Request&) { return ++asked, server::Reply{200, "abc"}; };
  test.server.routes.pages["/a"] = serve;
  const std::string a = test.web.Url() + "/a", b = test.web.Url() + "/b";
  std::string outcomes;
  Forget(Download({a}, &outcomes));
  // Address a is still on its way from the call above, and this one shares that download. No page
  // answers b yet, hence the "no".
  Forget(Download({a, b}, &outcomes));
  test.Play(1);
  // From here b can be had. The third call finds a in the cache and asks for b again, so serve
  // runs twice in all: once for a, once for b.
  test.server.routes.pages["/b"] = serve;
  Forget(Download({a, b}, &outcomes));
  test.Play(1);
  EXPECT_EQ(outcomes, "yes no yes ");
  EXPECT_EQ(asked, 2);
  // The memory cache holds the bytes as Base64: "abc" becomes "YWJj".
  EXPECT_EQ(engine::Run::Get<DownloadCacheManager>().GetMemoryCacheFile(b), "YWJj");
  EXPECT_NE(DownloadCacheManager::GetLocalCacheUrl(b), "");
}

TEST(AssetPreDownloadManager, SavesWhatAnotherOnlyWantedInMemory) {
  TestServer test;
  test.server.routes.pages["/a"] = [](const server::Request&) { return server::Reply{200, "abc"}; };
  const std::string a = test.web.Url() + "/a";
  std::string outcomes;
  Forget(Download({a}, &outcomes, false));
  // Joins the download begun without saving. The wish to save must not get lost, or there would be
  // no local file below.
  Forget(Download({a}, &outcomes, true));
  test.Play(1);
  EXPECT_EQ(outcomes, "yes yes ");
  EXPECT_NE(DownloadCacheManager::GetLocalCacheUrl(a), "");
}

TEST(WebImageLoader, EachLoadEndsOnceAndTheLastOneHasTheImage) {
  TestServer test;
  auto* image = Box::Create("face", nullptr)->object->Add<Image>();
  std::string story;
  // Each load has its own name as its error sprite, so the sprite left at the end tells which load
  // had the last word. The callbacks copy the name because they run after this function has
  // returned.
  const auto start = [&](std::string url, std::string name) {
    WebImageLoader::Start(
        {.url = url,
         .into = image,
         .loadingSprite = "clock",
         .errorSprite = name,
         .onError = [&, name](const std::string& why) { story += name + ": " + why.substr(0, 11); },
         .onCancel = [&, name] { story += name + " cancelled"; },
         .onEnd = [&] { story += ". "; }});
  };
  start("no address", "a");
  start(test.web.Url() + "/missing", "b");
  // Takes the image over while b is under way, which cancels b. Load a had already failed on its
  // address, before any download.
  start(test.web.Url() + "/missing", "c");
  EXPECT_EQ(image->sprite, "clock");
  test.Play(1);
  // The reasons are cut to 11 characters, and onEnd adds one ". " for each load, be it failed or
  // cancelled.
  EXPECT_EQ(story, "a: Url is not . b cancelled. c: Error while. ");
  EXPECT_EQ(image->sprite, "c");
}

TEST(MeshPicture, APictureOfTheWebIsSeenInTheSceneUnderItsTemplatesLight) {
  TestServer test;
  const TempFolder folder;
  const std::string file = std::string(folder) + "/a.png";
  const uint8_t red[] = {255, 0, 0, 255}, blue[] = {0, 0, 255, 255};
  Bitmap picture{{40, 20}, {}};
  // 40 x 20 makes 800 pixels of four bytes each; in each row the first 20 are red and the rest
  // blue.
  for (int i = 0; i < 800; ++i)
    for (const uint8_t part : i % 40 < 20 ? red : blue) picture.pixels.push_back(part);
  ASSERT_TRUE(picture.SavePng(file));
  test.server.routes.pages["/a.png"] = [&](const server::Request&) {
    return server::Reply{200, *engine::Files::Read(file)};
  };
  auto* sheet = Object::Create("sheet")->Add<MeshPicture>();
  WebImageLoader::Start({.url = test.web.Url() + "/a.png", .onto = sheet, .loadingTransparent = true});
  EXPECT_FALSE(sheet->object->Get<Drawable>()->GetMesh());
  test.Play(1);
  ASSERT_TRUE(sheet->object->Get<Drawable>()->GetMesh());
  // The sheet keeps the picture's shape at a height of 1: 40 / 20 gives a width of 2.
  EXPECT_EQ(sheet->object->Get<Drawable>()->GetMesh()->GetBounds().Size(), Vec3(2, 1, 0));

  // Three maps are there already, so the template's two go behind them, at 3 and 4. The sheet's
  // own index 1 becomes 3 + 1 = 4.
  Run::Get<LightMaps>().maps.resize(3);
  Object* made = Object::Create("template");
  // Off while the lists are being filled, so that they are complete when the template is switched
  // on.
  made->SetActive(false);
  auto* light = made->Add<PrefabLMData>();
  light->lightmaps = {{}, {.color = sheet->Sprite()}};
  light->rendererInfo = {{.renderer = sheet, .lightmapIndex = 1}};
  made->SetActive(true);
  EXPECT_EQ(Run::Get<LightMaps>().maps.size(), 5u);
  EXPECT_EQ(sheet->LightMap(), 4);
}

TEST(PlaneClip, LeavesWhatIsAboveThePlaneAsBothMove) {
  engine::Run run;
  auto* plane = Object::Create("plane")->Add<PlaneClipMultipleMat>();
  auto* spike = Object::Create("spike")->Add<Drawable>();
  // A triangle two wide at its foot and four high. The plane at height 2 cuts it halfway up, where
  // it is one wide, so x starts at -0.5.
  plane->Add(*spike, {{{{-1, 0, 0}}, {{1, 0, 0}}, {{0, 4, 0}}}, {0, 1, 2}});
  plane->object->SetPosition({0, 2, 0});
  plane->LateUpdate();
  EXPECT_EQ(plane->Plane(), Vec4(0, 1, 0, -2));
  EXPECT_EQ(spike->GetMesh()->GetBounds().min, Vec3(-0.5f, 2, 0));
  // The tip is now at -3 + 4 = 1, below the plane at 2, so no mesh is left.
  spike->object->SetPosition({0, -3, 0});
  plane->LateUpdate();
  EXPECT_FALSE(spike->GetMesh());
}

}  // namespace
}  // namespace game
