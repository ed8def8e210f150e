/*
 * Fills the configuration records from JSON, either from a downloaded copy or from the one that
 * ships with the game. The constructor registers a loader for each record and subscribes to
 * Configurator, which reports updated names one by one and then the end of the sync. Load goes
 * through the loaders, and each remembers the version in place so that unchanged data isn't read
 * again. A record is parsed and initialised aside and takes its place when both succeed, so a bad
 * text leaves the former one readable.
 */
#include "game/config/NewConfigTable.h"

#include <strings.h>

#include "engine/core/Failure.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/records/AchievementConfig.h"
#include "game/config/records/ActivityConfig.h"
#include "game/config/records/ActivityLandConfig.h"
#include "game/config/records/ActivityProductConfig.h"
#include "game/config/records/BuildingConfig.h"
#include "game/config/records/EnvironmentConfig.h"
#include "game/config/records/FeatureConfig.h"
#include "game/config/records/GameBaseConfig.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/config/records/ItemConfig.h"
#include "game/config/records/LayoutConfigConfig.h"
#include "game/config/records/LeagueConfig.h"
#include "game/config/records/LifeSystemConfig.h"
#include "game/config/records/NpcConfig.h"
#include "game/config/records/PaymentConfig.h"
#include "game/config/records/ProduceConfig.h"
#include "game/config/records/SocialConfig.h"
#include "game/config/records/ThemeCardConfig.h"
#include "game/config/records/TmpStashConfig.h"
#include "game/config/records/TradeConfig.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/config/update/Configurator.h"

namespace game {

namespace {

// Values of Loader::version beside the version numbers from Configurator. With kBuiltIn the
// shipped copy isn't read a second time; kNone makes the next load read again.
constexpr int kBuiltIn = -1, kNone = -2;

// As in records, the case of a key's letters doesn't count.
bool Has(const JsonValue& value, std::string_view path) {
  // The path is used up, so the value itself was reached. An empty list or object still counts as
  // present, but null doesn't.
  if (path.empty()) return !value.IsNull();
  const std::string key(path.substr(0, path.find('.')));
  // Takes off the key and its dot. "mapConfig.mapPos" loses 10 characters and leaves "mapPos"; the
  // last key has no dot behind it, so min keeps the cut within the path.
  path.remove_prefix(std::min(key.size() + 1, path.size()));
  return std::ranges::any_of(value.Members(), [&](const auto& member) {
    return strcasecmp(member.first.c_str(), key.c_str()) == 0 && Has(member.second, path);
  });
}

}  // namespace

// The closures keep the address of this table and of data, so neither may move afterwards.
template <class T>
void NewConfigTable::Add(ConfigData<T>& data, std::string_view name, Needed tables) {
  const auto place = [this, &data](std::shared_ptr<const T> value) {
    // The pointer switches to the new record while loaded_ keeps the old ones alive, so rows that
    // callers hold stay valid after a reload.
    data.data_ = value.get();
    loaded_.push_back(std::move(value));
  };
  // An empty record goes in first, so the pointer isn't null even when no configuration can be
  // read.
  place(std::make_shared<T>());
  const auto read = [place](std::string_view text, std::string_view file) {
    auto value = std::make_shared<T>();
    std::string error = FromJson(text, *value, file);
    if (!error.empty()) return error;
    // Init may refuse the content. Its failure becomes the returned error, and place is then not
    // reached.
    if (Guard([&] { value->Init(); },
              [&](const Failure& failure) { error = fmt::format("{}: {}", file, failure.message); }))
      place(std::move(value));
    return error;
  };
  loaders_.push_back({name, std::move(tables), read, kNone});
}

NewConfigTable::NewConfigTable() {
  // Buildings and levels need no table here: their records refuse to be empty.
  Add(npcConfigData, "npc_config", {"npcInfo.npcDetail"});
  Add(tmpStashConfigData, "store_config", {"storeDetail.storeLevelInfos"});
  Add(buildingConfigData, "building_config");
  Add(itemConfigData, "base_props_config",
      {"actIsland.detailList", "gameplayProps.detailList", "buffShowConfig"});
  Add(userBaseConfigData, "user_base_config");
  Add(activityConfigData, "activity_config", {"produceBuff"});
  Add(layoutConfigConfig, "layout_config", {"mapConfig.mapPos"});
  Add(environmentConfig, "environment_config", {"modeConfig.detailList"});
  Add(activityProductConfig, "activity_product_config", {"activityProduct.detailList"});
  Add(lifeSystemConfig, "life_system_config", {"lifeStage"});
  Add(leagueConfig, "league_config", {"leagueTypeTargetItems"});
  Add(productConfig, "product_config", {"slotCost", "soltUnLockLevel"});
  Add(activityLandConfig, "activity_land_config", {"islandInfo"});
  Add(themeCardConfig, "theme_card_config", {"themeInfos"});
  Add(paymentConfig, "payment_config", {"skuConfDatas", "exchangeConfig.timeeExchange"});
  Add(tradeConfig, "trade_config", {"orderUnlockList", "unlockTradeSlotList"});
  Add(socialConfig, "social_config", {"intimacyShowList"});
  Add(featureConfig, "feature_config", {"cloverChestList"});
  Add(gamePlayConfig, "game_play_config",
      {"playChestConfigList", "fishShowConfig.baitInfo", "fishShowConfig.behaviorInfo"});
  Add(achievementConfig, "achievement_config", {"achvTaskShowConfig", "medalShowConfig"});
  Add(gameBaseConfig, "game_base_config", {"environmentTime.details"});

  // Names are gathered first and loaded when the sync is done, so configurations that belong
  // together change together. The set makes a name that was reported twice load once.
  auto& configurator = Run::Get<Configurator>();
  subscriptions_ +=
      configurator.onConfigUpdated.Subscribe([this](const std::string& name) { updated_.insert(name); });
  subscriptions_ += configurator.onAllSyncDone.Subscribe([this] {
    // The exchange empties updated_ before the loop, so a name reported during the loading waits
    // for the next round instead of changing the set being walked.
    for (const std::string& name : std::exchange(updated_, {})) {
      if (Loader* loader = Find(name))
        Load(*loader);
      else
        LogError("Unknown config name: {}", name);
    }
  });
}

// The name must match exactly, including case. The pointer stays good because loaders_ grows only
// in the constructor.
NewConfigTable::Loader* NewConfigTable::Find(std::string_view name) {
  const auto found = std::ranges::find(loaders_, name, &Loader::name);
  return found == loaders_.end() ? nullptr : &*found;
}

std::string NewConfigTable::Put(std::string_view name, std::string_view json) {
  Loader* loader = Find(name);
  if (!loader) return fmt::format("Unknown config name: {}", name);
  // Forgets the version before reading, so the next Load replaces this JSON even if the same
  // version was in place before. If the read fails, the former record stays.
  loader->version = kNone;
  return loader->read(json, name);
}

std::string NewConfigTable::ReadDownload(const Loader& loader) {
  const std::optional<std::string> text = Run::Get<Configurator>().LoadFileContent(loader.name);
  if (!text) return fmt::format("{} is missing", loader.name);
  // A text that can't be parsed skips this check and fails in read below, which returns the
  // parser's error. Loaders without needed tables go there directly.
  if (JsonValue document; !loader.tables.empty() && FromJson(*text, document).empty()) {
    for (const std::string_view table : loader.tables)
      if (!Has(document, table)) return fmt::format("{}: the table {} is missing", loader.name, table);
  }
  return loader.read(*text, loader.name);
}

void NewConfigTable::Load() {
  for (Loader& loader : loaders_) Load(loader);
}

// Tries the newest download first and falls back to the shipped copy. For example, with version 7
// in place and 8 as the newest, a good file sets the version to 8. A bad one is logged and
// discarded, and the built-in copy then takes the place of version 7.
void NewConfigTable::Load(Loader& loader) {
  auto& configurator = Run::Get<Configurator>();
  if (const std::optional<int> newest = configurator.NewestVersion(loader.name)) {
    if (loader.version == *newest) return;
    const std::string error = ReadDownload(loader);
    if (error.empty()) {
      loader.version = *newest;
      return;
    }
    LogError("the built-in copy serves instead of the downloaded one: {}", error);
    configurator.Discard(loader.name);
  }
  // Reached when there is no download or it was refused. The shipped copy doesn't change during a
  // run, so once in place it needs no second read.
  if (loader.version == kBuiltIn) return;
  const std::string file = fmt::format("LocalConfigs/{}", loader.name);
  const std::optional<std::string> text = Files::BuiltIn(file);
  const std::string error = text ? loader.read(*text, file) : file + " is missing";
  // The version is left as it was, and so is the record: the last good one, or the empty one from
  // Add.
  if (!error.empty()) return LogError("no configuration: {}", error);
  loader.version = kBuiltIn;
}

}  // namespace game
