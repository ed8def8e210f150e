#include "game/config/NewConfigTable.h"

#include "engine/core/Failure.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/AchievementConfig.h"
#include "game/config/ActivityConfig.h"
#include "game/config/ActivityLandConfig.h"
#include "game/config/ActivityProductConfig.h"
#include "game/config/BuildingConfig.h"
#include "game/config/Configurator.h"
#include "game/config/EnvironmentConfig.h"
#include "game/config/FeatureConfig.h"
#include "game/config/GameBaseConfig.h"
#include "game/config/GamePlayConfig.h"
#include "game/config/ItemConfig.h"
#include "game/config/LayoutConfigConfig.h"
#include "game/config/LeagueConfig.h"
#include "game/config/LifeSystemConfig.h"
#include "game/config/NpcConfig.h"
#include "game/config/PaymentConfig.h"
#include "game/config/ProduceConfig.h"
#include "game/config/SocialConfig.h"
#include "game/config/ThemeCardConfig.h"
#include "game/config/TmpStashConfig.h"
#include "game/config/TradeConfig.h"
#include "game/config/UserBaseConfig.h"

namespace game {

namespace {
constexpr int kBuiltIn = -1, kNone = -2;
}

template <class T>
void NewConfigTable::Add(ConfigData<T>& data, std::string_view name) {
  const auto place = [this, &data](std::shared_ptr<const T> value) {
    data.data_ = value.get();
    loaded_.push_back(std::move(value));
  };
  place(std::make_shared<T>());
  const auto read = [place](std::string_view text, std::string_view file) {
    auto value = std::make_shared<T>();
    std::string error = FromJson(text, *value, file);
    if (!error.empty()) return error;
    if (Guard([&] { value->Init(); },
              [&](const Failure& failure) { error = fmt::format("{}: {}", file, failure.message); }))
      place(std::move(value));
    return error;
  };
  loaders_.push_back({name, read, kNone});
}

NewConfigTable::NewConfigTable() {
  Add(npcConfigData, "npc_config");
  Add(tmpStashConfigData, "store_config");
  Add(buildingConfigData, "building_config");
  Add(itemConfigData, "base_props_config");
  Add(userBaseConfigData, "user_base_config");
  Add(activityConfigData, "activity_config");
  Add(layoutConfigConfig, "layout_config");
  Add(environmentConfig, "environment_config");
  Add(activityProductConfig, "activity_product_config");
  Add(lifeSystemConfig, "life_system_config");
  Add(leagueConfig, "league_config");
  Add(productConfig, "product_config");
  Add(activityLandConfig, "activity_land_config");
  Add(themeCardConfig, "theme_card_config");
  Add(paymentConfig, "payment_config");
  Add(tradeConfig, "trade_config");
  Add(socialConfig, "social_config");
  Add(featureConfig, "feature_config");
  Add(gamePlayConfig, "game_play_config");
  Add(achievementConfig, "achievement_config");
  Add(gameBaseConfig, "game_base_config");

  auto& configurator = Run::Get<Configurator>();
  subscriptions_ +=
      configurator.onConfigUpdated.Subscribe([this](const std::string& name) { updated_.insert(name); });
  subscriptions_ += configurator.onAllSyncDone.Subscribe([this] {
    for (const std::string& name : std::exchange(updated_, {})) {
      auto loader =
          std::find_if(loaders_.begin(), loaders_.end(), [&](const Loader& l) { return l.name == name; });
      if (loader == loaders_.end())
        LogError("Unknown config name: {}", name);
      else
        Load(*loader);
    }
  });
}

void NewConfigTable::Load() {
  for (Loader& loader : loaders_) Load(loader);
}

void NewConfigTable::Load(Loader& loader) {
  auto& configurator = Run::Get<Configurator>();
  if (const std::optional<int> newest = configurator.NewestVersion(loader.name)) {
    if (loader.version == *newest) return;
    if (const std::optional<std::string> text = configurator.LoadFileContent(loader.name)) {
      const std::string error = loader.read(*text, loader.name);
      if (error.empty()) {
        loader.version = *newest;
        return;
      }
      LogError("the built-in copy serves instead of the downloaded one: {}", error);
    }
  }
  if (loader.version == kBuiltIn) return;
  const std::string file = fmt::format("LocalConfigs/{}", loader.name);
  const std::optional<std::string> text = Files::BuiltIn(file);
  const std::string error = text ? loader.read(*text, file) : file + " is missing";
  if (!error.empty()) return LogError("no configuration: {}", error);
  loader.version = kBuiltIn;
}

}  // namespace game
