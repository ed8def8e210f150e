/*
 * Checks the path of the game's configurations from JSON to the tables that the game reads.
 * Records and tables are parsed first on their own; then a list of versions makes the Configurator
 * download what is older, and the tables take the downloads or fall back to the built-in copies.
 * ConfigModule's tables come from encrypted files in a folder instead. Last comes the choice of
 * environment, which is kept in the settings.
 */
#include "engine/core/Cipher.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/config/ConfigManager.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ActivityLandConfig.h"
#include "game/config/records/BuildingConfig.h"
#include "game/config/records/IdNameDic.h"
#include "game/config/records/ItemConfig.h"
#include "game/config/records/LayoutConfigConfig.h"
#include "game/config/records/SocialConfig.h"
#include "game/config/update/ConfigUpdater.h"
#include "game/config/update/Configurator.h"
#include "game/protocol/game/session.pb.h"
#include "server/DirectNetwork.h"

using namespace game;

TEST(Table, IsWholeOrNotThereAtAll) {
  // Columns the record doesn't know are skipped, and fractions are cut for whole numbers: 2.9
  // becomes 2. The rows keep the order of the text, so 7 comes before 3.
  const CareerMasterConditions table(R"([{"id": 7, "level": 2.9, "stage": 1, "count": -3, "more": 0},
                                         {"id": 3, "level": 1, "stage": 1, "count": 4}])");
  EXPECT_EQ(table.DataList()[0].id, 7);
  EXPECT_EQ(table.Get(7).level, 2);
  EXPECT_EQ(table.Get(3).count, 4);
  // For an id that isn't there this one returns null, while Get throws.
  EXPECT_EQ(table.GetOrDefault(4), nullptr);
  EXPECT_THROW(table.Get(4), std::out_of_range);
  EXPECT_TRUE(CareerMasterConditions("[]").DataList().empty());

  const Chessboard boards(R"([{"id": 1, "chessboardSize": {"x": 4, "y": 0, "z": 5.5}, "difficulty": 1,
                               "stepNumberMix": 9, "chessPiecesId": 2, "curLevelTime": 60, "points": 3}])");
  EXPECT_EQ(boards.Get(1).chessboardSize, Vec3(4, 0, 5.5));

  // One bad row refuses the whole table. The cases are a text for a number, missing columns, a
  // null, an object for the list, a number for a row, text that is cut off or empty, a number too
  // large for an int, and an id used twice.
  for (const char* bad :
       {R"([{"id": "7", "level": 2, "stage": 1, "count": 3}])", R"([{"id": 7, "level": 2}])",
        R"([{"id": 7, "level": null, "stage": 1, "count": 3}])", "{}", "[5]", "[", "",
        R"([{"id": 7e12, "level": 2, "stage": 1, "count": 3}])",
        R"([{"id": 7, "level": 2, "stage": 1, "count": 3}, {"id": 7, "level": 2, "stage": 1, "count": 3}])"})
    EXPECT_THROW(CareerMasterConditions{bad}, std::runtime_error) << bad;
}

TEST(ItemConfig, NamesAndMergesItsLists) {
  ItemConfig config;
  ASSERT_EQ(FromJson(R"({"productConfig": {"detailList": [
      {"id": 106, "name": "x", "type": 1}, {"id": 99906, "type": 3}, {"id": 10112}, {"id": 106, "type": 2}]},
    "ActIsland": {"detailList": [{"id": 10112}, {"id": 10312}]},
    "gameplayProps": {"detailList": [{"id": 1010208}]}})",
                     config),
            "");
  // Gives the rows their names and builds the lookup over the lists. A known id gets its own name,
  // so "x" becomes "wheat"; an unknown one is named after its number.
  config.Init();
  EXPECT_EQ(config.GetOrDefault(106)->name, "wheat");
  EXPECT_EQ(config.GetOrDefault(106)->type, ItemUseingType::AgriculturalPdt);
  EXPECT_EQ(config.GetOrDefault(99906)->name, "Product_99906");
  EXPECT_EQ(config.GetOrDefault(10112)->type, ItemUseingType::IsLand);
  // Id 10112 is in two lists, and the row in productConfig is the one found. The lookup points
  // into the config's own lists, so these must not be changed or moved while it is in use.
  EXPECT_EQ(config.GetOrDefault(10112), &config.productConfig.detailList[2]);
  EXPECT_EQ(config.GetOrDefault(10312)->name, "island_log");
  EXPECT_EQ(config.GetOrDefault(1010208)->type, ItemUseingType::MatchProps);
  EXPECT_EQ(config.GetOrDefault(1), nullptr);

  const struct {
    int id;
    bool isChest;
    const char* name;
  } chests[] = {{20011, true, "treasure_chest_1"},
                {20111, true, "treasure_chest_2"},
                {22611, true, "treasure_chest_3"},
                {22711, false, "treasure_chest_5"},
                {20012, false, "treasure_chest_5"}};
  for (const auto& chest : chests) {
    std::string name;
    // The name is filled in even when the id is no chest, so the return value has to be looked at.
    EXPECT_EQ(IdNameDic::GenerateChestIdNameDic(chest.id, name), chest.isChest) << chest.id;
    EXPECT_EQ(name, chest.name);
  }
}

TEST(Config, RecordsFollowTheFiles) {
  LayoutConfigConfig layout;
  ASSERT_EQ(
      FromJson(R"({"lockRegionConfig": {"detailList": [{"regionId": 4, "pos": "4,0, -6"}, {"regionId": 4}]},
                         "MapConfig": {"MapPos": {"12": "4,0,-6", "3": "1,0,1"}}})",
               layout),
      "");
  // Region 4 has two rows, and the one with a position is found, with the space before -6
  // accepted.
  layout.Init();
  EXPECT_EQ(layout.GetAreaConfig(4)->Pos(), IVec3(4, 0, -6));
  EXPECT_EQ(layout.GetAreaConfig(5), nullptr);
  // The plots follow the order of the file and not of their numbers: "12" is written before "3".
  EXPECT_EQ(layout.mapConfig.unlockedPlotDatas[0].id, 12);

  BuildingConfData bakery;
  bakery.buildConfig = {{.cnt = 1, .buildTime = 10}, {.cnt = 2, .buildTime = 20}};
  EXPECT_EQ(bakery.Copy(2)->buildTime, 20);
  // There is no row for a third copy, so the first row's time is used.
  EXPECT_EQ(bakery.Copy(3)->buildTime, 10);
  // The middle number holds two values: 305 = 3 * 100 + 5, level 3 and type 5.
  const NpcBuildingCondition condition({2, 305, 2});
  EXPECT_EQ(condition.npcType, 5);
  EXPECT_EQ(condition.npcLevel, 3);
  EXPECT_EQ(condition.npcNum, 2);

  ActivityLandConfig islands;
  ASSERT_EQ(FromJson(R"({"IslandInfo": {"1": {"Layout": [{"Id": 5}, {"Id": 5}]}}})", islands), "");
  // Reading the text accepts the doubled Id 5; it is Init that refuses it.
  EXPECT_THROW(islands.Init(), std::runtime_error);
}

namespace {
// Answers requests for configurations when the test says so.
struct Downloads {
  Downloads() {
    // Replaces the real request, so nothing is downloaded until a test calls the stored answer.
    // The hook points to this object, which must therefore live as long as requests are made.
    Run::Get<Configurator>().onHttpRequestContent = [this](const std::string& url, auto onSuccess) {
      asked.push_back(url);
      answers[url] = onSuccess;
    };
  }
  std::vector<std::string> asked;
  // Kept by address: a second request for the same one replaces the first, so a test that needs
  // the older answer has to copy it beforehand.
  std::map<std::string, std::function<void(const std::string&)>> answers;
};
}  // namespace

TEST(Configurator, FetchesWhatIsOlderAndThenTellsAll) {
  engine::Run run;
  auto& configurator = Run::Get<Configurator>();
  Downloads downloads;
  std::vector<std::string> updated;
  const auto listening =
      configurator.onConfigUpdated.Subscribe([&](const std::string& name) { updated.push_back(name); });
  // The last number decides the order of fetching: 5 goes before 1, and the row without one comes
  // last.
  const ConfigVersions pushed{
      {{"low", 3, 0, "u/low", 0, 1}, {"high", 2, 0, "u/high", 0, 5}, {"../evil", 1, 0, "u/evil"}}};

  configurator.HandleConfigVersions(pushed);
  EXPECT_THAT(downloads.asked, testing::ElementsAre("u/high", "u/low", "u/evil"));
  downloads.answers["u/low"]("{}");
  // An empty answer is a failure, and so is the third one, whose name leads out of the folder.
  // Only "low" is stored and told, and the sync stays open.
  downloads.answers["u/high"]("");
  downloads.answers["u/evil"]("{}");
  EXPECT_THAT(updated, testing::ElementsAre("low"));
  EXPECT_FALSE(configurator.IsAllSyncDone());
  EXPECT_FALSE(Files::Exists(Files::DataFolder() + "/evil"));

  // The next sign-in lists the configurations again. Then an answer to the first sign-in arrives.
  const auto late = downloads.answers["u/high"];
  downloads.asked.clear();
  configurator.HandleConfigVersions({{{"low", 3, 0, "u/low"}, {"high", 4, 0, "u/high"}}});
  // Version 3 of "low" is already stored, so only "high" is asked for.
  EXPECT_THAT(downloads.asked, testing::ElementsAre("u/high"));
  // Belongs to version 2 from the first list. It must neither finish the new sync nor be stored in
  // place of version 4.
  late("{\"old\": 1}");
  EXPECT_FALSE(configurator.IsAllSyncDone());
  downloads.answers["u/high"]("{\"new\": 1}");
  EXPECT_TRUE(configurator.IsAllSyncDone());
  EXPECT_EQ(configurator.LoadFileContent("high"), "{\"new\": 1}");

  Configurator next;  // as in the next run
  // Version 4 of "high" was stored by the configurator above and is found again. For "low" version
  // 9 is listed but only 3 is there, so no version is given.
  next.HandleConfigVersions({{{"high", 4}, {"low", 9}}});
  EXPECT_EQ(next.NewestVersion("high"), 4);
  EXPECT_EQ(next.NewestVersion("low"), std::nullopt);
  EXPECT_EQ(next.NewestVersion("unlisted"), std::nullopt);
}

TEST(NewConfigTable, TakesDownloadsOnceAllAreThereAndNeverBrokenOnes) {
  engine::Run run;
  LogCapture log;
  Downloads downloads;
  auto& table = Run::Get<ConfigModule>().newConfigTable;
  EXPECT_EQ(table.itemConfigData->GetOrDefault(106), nullptr);  // empty, not missing
  table.Load();
  const size_t builtIn = table.socialConfig->intimacyShowList.size();

  auto& configurator = Run::Get<Configurator>();
  configurator.HandleConfigVersions(
      {{{"social_config", 1, 0, "social"}, {"payment_config", 1, 0, "payment"}}});
  downloads.answers["social"](R"({"IntimacyShowList": [{"Level": 77}]})");
  // One answer is still missing, so the table stays as it was; configurations of one list are
  // exchanged together.
  EXPECT_EQ(table.socialConfig->intimacyShowList.size(), builtIn);
  // Refers to the record in use before the exchange. It must stay valid and unchanged afterwards,
  // as code may still hold it.
  const SocialConfig& kept = *table.socialConfig;
  // GoodsId 1 appears twice, which refuses this file. Only the payment table falls back to its
  // built-in copy; the social one is still exchanged.
  downloads.answers["payment"](
      R"({"SkuConfDatas": [{"GoodsId": 1}, {"GoodsId": 1}], "ExchangeConfig": {"TimeeExchange": []}})");
  ASSERT_EQ(table.socialConfig->intimacyShowList.size(), 1u);
  EXPECT_EQ(table.socialConfig->intimacyShowList[0].level, 77);
  EXPECT_EQ(kept.intimacyShowList.size(), builtIn);
  EXPECT_TRUE(
      log.Has("the built-in copy serves instead of the downloaded one: payment_config: there are two rows"));
}

TEST(NewConfigTable, ABadDownloadIsNamedReplacedAndFetchedAgain) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"MapConfig": {"MapPos": {"1": )", "layout_config:1: syntax error"},
      {R"({"MapConfig": {"MapPos": {"one": "1,0,1"}}})", "layout_config:1: the key \"one\" is no number"},
      {R"({"MapConfig": {"MapPos": null}})", "layout_config: the table mapConfig.mapPos is missing"},
      {"{}", "layout_config: the table mapConfig.mapPos is missing"}};
  for (const auto& [json, why] : cases) {
    engine::Run run;
    LogCapture log;
    Downloads downloads;
    const auto& layout = Run::Get<ConfigModule>().newConfigTable.layoutConfigConfig;
    const auto download = [&](const char* text) {
      Run::Get<Configurator>().HandleConfigVersions({{{"layout_config", 1, 0, "u"}}});
      // The answer is taken out as it is used. If the second call did not ask again, there would
      // be none to give and the count would stay at the built-in one.
      if (const auto answer = downloads.answers.extract("u")) answer.mapped()(text);
      return layout->mapConfig.unlockedPlotDatas.size();
    };
    EXPECT_GT(download(json), 10u) << json;
    EXPECT_TRUE(log.Has(why)) << json;
    // The version is 1 as before, so it is fetched again only because the bad download wasn't kept
    // as version 1.
    EXPECT_EQ(download(R"({"MapConfig": {"MapPos": {"1": "1,0,1"}}})"), 1u) << json;
  }
}

TEST(ConfigUpdater, TellsTheServerWhoAsks) {
  engine::Run run;
  server::Routes routes;
  std::string appId;
  routes.pages["/social"] = [&](const server::Request& request) {
    appId = request.Header("appid");
    return server::Reply{200, "{}"};
  };
  // Hands requests to the routes within the process, without a socket.
  Network::Use(std::make_unique<server::DirectNetwork>(routes));
  ws::GetGameConfigResp resp;
  *resp.add_configlist() =
      ws::ConfigItem({.module = "extra", .url = "http://host/social", .configversion = 1});
  ConfigUpdater::HandleConfigSync(resp.configlist());
  // A few polls let the request go out and its answer come back.
  for (int frame = 0; frame < 3; ++frame) Network::Get().Poll();
  EXPECT_EQ(appId, "250");
  EXPECT_TRUE(Run::Get<Configurator>().IsAllSyncDone());
}

TEST(ConfigModule, ReadsTheServersTablesWithItsKey) {
  engine::Run run;
  LogCapture log;
  auto& module = Run::Get<ConfigModule>();
  const std::string file = ConfigModule::Folder() + "/cfg_careermaster";
  const std::string key = "0123456789abcdef";
  // Stores a table the way the module expects it: encrypted with the key, then written as Base64.
  const auto write = [&](const std::string& path, std::string_view json) {
    ASSERT_TRUE(Files::Write(path, ToBase64(*EncryptAesBlocks(json, key))));
  };
  write(file + ".json", R"([{"id": 900, "level": 1, "stage": 1, "increment": 5, "probability": 50}])");
  // Ten bytes are no AES key, which takes 16, 24 or 32, so the file can't be opened and the
  // built-in table serves.
  module.jsonSecretKey = "ten bytes!";
  module.Init();
  EXPECT_EQ(module.GetTables().careerMaster.GetOrDefault(900), nullptr);
  EXPECT_TRUE(log.Has("cfg_careermaster.json can't be decrypted"));
  EXPECT_TRUE(log.Has("File does not exist: " + file + "conditions.json"));
  EXPECT_FALSE(module.GetTables().careerMaster.DataList().empty()) << "the built-in copy";
  EXPECT_FALSE(module.GetTables().careerMasterConditions.DataList().empty());
  // One error for the file that can't be decrypted and one for the conditions file that isn't
  // there; a third would mean that a built-in table is broken.
  EXPECT_EQ(log.Count(LogLevel::Error), 2) << "all that ships with the game can be read";

  module.jsonSecretKey = key;
  // The key is right now, but files are read again only once ifFileChanged is set, so row 900 is
  // still unknown.
  module.Init();  // nothing was downloaded
  EXPECT_EQ(module.GetTables().careerMaster.GetOrDefault(900), nullptr);
  module.ifFileChanged = true;
  module.Init();
  EXPECT_EQ(module.GetTables().careerMaster.Get(900).increment, 5);

  write(file + "_backup.json", "[{}]");
  // A backup takes the place of the table only if it can be read as one. The empty row lacks its
  // columns, so the backup stays where it is.
  module.CheckAndSaveFile(file + "_backup.json");
  EXPECT_TRUE(Files::Exists(file + "_backup.json"));
  write(file + "_backup.json", "[]");
  // An empty list is a valid table: the backup is moved into place, and after the next Init the
  // table has no rows instead of the built-in ones.
  module.CheckAndSaveFile(file + "_backup.json");
  EXPECT_FALSE(Files::Exists(file + "_backup.json"));
  module.ifFileChanged = true;
  module.Init();
  EXPECT_TRUE(module.GetTables().careerMaster.DataList().empty());
}

TEST(ConfigManager, SwitchesBetweenEnvironments) {
  engine::Run run;
  auto& settings = Run::Get<SettingsStore>();
  const std::string live = ConfigManager::CurrentConfig().ipWsUrl;
  EXPECT_NE(live, "");
  settings.SetInt("Volume", 3);
  ConfigManager::SetEnv(ConfigType::Test);
  // Going to Test leaves the other settings alone, while going to PreRelease below clears them.
  EXPECT_TRUE(settings.Has("Volume"));
  EXPECT_EQ(settings.GetString("ConfigType"), "Test");
  ConfigManager::SetEnv(ConfigType::PreRelease);
  EXPECT_FALSE(settings.Has("Volume"));
  EXPECT_EQ(ConfigManager::CurrentConfig().ipWsUrl, ConfigManager::PreIpWsUrl());
  EXPECT_EQ(settings.GetString("IpWsUrl"), ConfigManager::PreIpWsUrl());
  // Even the official environment answers with the pre-release address once that has been chosen.
  EXPECT_EQ(ConfigManager::GetEnvByType(ConfigType::Official).ipWsUrl, ConfigManager::PreIpWsUrl())
      << "until the next start";
  // A value without a name is stored as its number.
  ConfigManager::SetEnv(ConfigType(7));
  EXPECT_EQ(settings.GetString("ConfigType"), "7");
}
