// From the sign-in to the home island: at the first start of an installation, and at the next one.
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/config/records/ItemConfig.h"
#include "game/shell/AssetBundleManager.h"
#include "server/content/Content.h"
#include "tests/TempFolder.h"
#include "tests/TestGame.h"

namespace game {
namespace {

TEST(StartTest, FromTheSignInToTheHomeIsland) {
  const TempFolder folder;
  for (const bool first : {true, false}) {
    SCOPED_TRACE(first ? "first start" : "every file is there");
    TestGame test(folder);
    LogCapture log;
    engine::Run::Get<server::ConfigFiles>().Add("items", "rows");
    if (first) test.SignUp();
    // Once new texts are in use, no archive of them is left to unpack.
    int changes = 0;
    const Subscription textsCame = LanguageManager::OnLanguageChanged().Subscribe([&](const std::string&) {
      ++changes;
      EXPECT_THAT(Files::Names(AssetBundleManager::DownloadDataPath()),
                  testing::Not(testing::Contains(testing::MatchesRegex("lang_[0-9a-f]*\\.zip"))));
    });
    test.game.Start();
    ASSERT_TRUE(test.PlayToHome());
    EXPECT_EQ(changes > 0, first);
    test.Play(0.1);

    EXPECT_TRUE(test.game.IsInGameScene());
    EXPECT_EQ(log.Has("items exists"), !first);
    EXPECT_EQ(Files::Read(AssetBundleManager::DownloadDataPath() + "/items"), "rows");

    const auto& content = engine::Run::Get<server::Content>();
    const ConfigModule& config = GameManager::ConfigModule();
    EXPECT_EQ(config.GetTables().careerMaster.DataList().size(), content.careerLevels.size());
    EXPECT_EQ(config.newConfigTable.itemConfigData->GetOrDefault(106)->sellList,
              content.items.GetOrDefault(106)->sellList);
    EXPECT_EQ(LanguageHelper::Text("wheat"), "Wheat");
    EXPECT_FALSE(log.Has("built-in copy"));
  }
}

}  // namespace
}  // namespace game
