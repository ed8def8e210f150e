// The configurations of the game's features, each as it was last loaded:
//   const ItemConfData* wheat = configModule.newConfigTable.itemConfigData->GetOrDefault(106);
// Include the header of the record that you read. What was loaded once stays in memory for the whole run, so
// rows may be kept.
#pragma once
#include <functional>
#include <memory>
#include <set>
#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"

namespace game {

struct AchievementConfig;
struct ActivityConfig;
struct ActivityLandConfig;
struct ActivityProductConfig;
struct BuildingConfig;
struct EnvironmentConfig;
struct FeatureConfig;
struct GameBaseConfig;
struct GamePlayConfig;
struct ItemConfig;
struct LayoutConfigConfig;
struct LeagueConfig;
struct LifeSystemConfig;
struct NpcConfig;
struct PaymentConfig;
struct ProduceConfig;
struct SocialConfig;
struct ThemeCardConfig;
struct TmpStashConfig;
struct TradeConfig;
struct UserBaseConfig;

// Empty until it is loaded.
template <class T>
class ConfigData {
 public:
  const T* operator->() const { return data_; }
  const T& operator*() const { return *data_; }

 private:
  friend class NewConfigTable;
  const T* data_ = nullptr;
};

class NewConfigTable {
 public:
  NewConfigTable();
  NewConfigTable(const NewConfigTable&) = delete;

  ConfigData<NpcConfig> npcConfigData;
  ConfigData<TmpStashConfig> tmpStashConfigData;
  ConfigData<BuildingConfig> buildingConfigData;
  ConfigData<ItemConfig> itemConfigData;
  ConfigData<UserBaseConfig> userBaseConfigData;
  ConfigData<ActivityConfig> activityConfigData;
  ConfigData<LayoutConfigConfig> layoutConfigConfig;
  ConfigData<EnvironmentConfig> environmentConfig;
  ConfigData<ActivityProductConfig> activityProductConfig;
  ConfigData<LifeSystemConfig> lifeSystemConfig;
  ConfigData<LeagueConfig> leagueConfig;
  ConfigData<ProduceConfig> productConfig;
  ConfigData<ActivityLandConfig> activityLandConfig;
  ConfigData<ThemeCardConfig> themeCardConfig;
  ConfigData<PaymentConfig> paymentConfig;
  ConfigData<TradeConfig> tradeConfig;
  ConfigData<SocialConfig> socialConfig;
  ConfigData<FeatureConfig> featureConfig;
  ConfigData<GamePlayConfig> gamePlayConfig;
  ConfigData<AchievementConfig> achievementConfig;
  ConfigData<GameBaseConfig> gameBaseConfig;

  // Takes the downloaded copy of each configuration when it is the server's newest, else the one that ships
  // with the game. Later downloads take their places by themselves, all together once the last has arrived.
  void Load();
  // Takes that JSON for a configuration until the next load, or returns what is wrong with it.
  std::string Put(std::string_view name, std::string_view json);

 private:
  // Paths of keys, as "mapConfig.mapPos". They may be empty, but a download without one of them is refused.
  using Needed = std::vector<std::string_view>;
  struct Loader {
    std::string_view name;
    Needed tables;
    // Reads the text and puts it into place, or returns what is wrong with it.
    std::function<std::string(std::string_view text, std::string_view file)> read;
    int version;  // that is in place
  };
  template <class T>
  void Add(ConfigData<T>& data, std::string_view name, Needed tables = {});
  Loader* Find(std::string_view name);
  void Load(Loader& loader);
  // Returns what is wrong with it.
  static std::string ReadDownload(const Loader& loader);

  std::vector<Loader> loaders_;
  std::vector<std::shared_ptr<const void>> loaded_;
  std::set<std::string> updated_;  // since the sync began
  engine::Subscriptions subscriptions_;
};

}  // namespace game
