// Configuration files as they come from the server: by a page that lists them, and as records read once.
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "game/config/ConfigManager.h"
#include "game/config/records/ItemConf.h"
#include "game/config/records/RowInfo.h"
#include "game/config/records/Tables.h"
#include "game/config/update/ConfigLoader.h"
#include "game/config/update/Configurator.h"
#include "game/config/update/HttpConfigUpdateMode.h"
#include "tests/TestServer.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

TEST(HttpConfigUpdateModeTest, FetchesWhatThePageLists) {
  TestServer test;
  test.server.routes.pages["/versions"] = [](const server::Request&) {
    return server::Reply{
        200,
        R"({"data": {"metaMap": {"bakery": {"modelName": "x", "latestVersion": 2, "downloadUrl": "here"}}}})"};
  };
  // The second argument stands in for the download and answers at once with the address it was
  // given. "from here" therefore proves that downloadUrl was taken from the page and that the
  // answer was stored under the name "bakery". Nobody waits for the task, so the game is played
  // for a second instead.
  Forget(HttpConfigUpdateMode::Initialize(test.web.Url() + "/versions",
                                          [](std::string url, auto done) { done("from " + url); }, {}));
  test.Play(1);
  EXPECT_EQ(engine::Run::Get<Configurator>().LoadFileContent("bakery"), "from here");
}

struct ConfigUpdateTest : testing::Test, protected Farm {
  void SetUp() override { ASSERT_TRUE(test.PlayToHome()); }
  template <class T>
  bool Finishes(Task<T>& task) {
    // Tasks move on only while the game is played; the result is false if the task isn't done by
    // the time PlayUntil gives up.
    return test.PlayUntil([&] { return task.Done(); });
  }
};

TEST_F(ConfigUpdateTest, ThePublishedPageNamesTheVersionsThatWerePushed) {
  auto& configurator = engine::Run::Get<Configurator>();
  const std::string page = ConfigManager::CurrentConfig().baseUrl;
  ASSERT_TRUE(test.PlayUntil([&] { return configurator.IsAllSyncDone(); }));
  const std::optional<int> pushed = configurator.NewestVersion("activity_config");
  // Without this the version that was pushed would still be known, and the comparison at the end
  // would prove nothing about the page.
  configurator.Discard("activity_config");
  Task<> sync =
      HttpConfigUpdateMode::Initialize(page + "/config/publish", configurator.onHttpRequestContent, {});
  ASSERT_TRUE(Finishes(sync));
  ASSERT_TRUE(test.PlayUntil([&] { return configurator.IsAllSyncDone(); }));
  // Two missing versions would be equal as well, so pushed must hold a value first.
  EXPECT_TRUE(pushed && configurator.NewestVersion("activity_config") == pushed);
}

TEST_F(ConfigUpdateTest, AModelIsReadOnceUntilItIsUpdated) {
  auto& loader = engine::Run::Get<ConfigLoader>();
  const std::string file = Files::DataFolder() + "/ConfigFiles/prize";
  ASSERT_TRUE(Files::Write(file, R"({"id": 101, "num": 5})"));
  Task<> preload = loader.PreloadConfig<ItemConf>("prize", {});
  ASSERT_TRUE(Finishes(preload));
  // The file now says 6, but the records read during the preload are kept, so the next load still
  // gives 5.
  ASSERT_TRUE(Files::Write(file, R"({"id": 101, "num": 6})"));
  EXPECT_EQ(ToString(*loader.LoadConfig<ItemConf>("prize")), "{ Id:101,Num:5,}");
  // Asking for kept records as another type gives null rather than the wrong type.
  EXPECT_FALSE(loader.LoadConfig<ChessboardData>("prize"));
  // The event makes the loader forget the records under this name, and the next load reads the 6.
  engine::Run::Get<Configurator>().onConfigUpdated.Raise("prize");
  EXPECT_EQ(loader.LoadConfig<ItemConf>("prize")->num, 6);
}

}  // namespace
}  // namespace game
