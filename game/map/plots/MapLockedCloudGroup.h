// The clouds over locked plots. "MapCloudConfig.json" tells which of them cover which plot. They draw back
// from the player's land, so that they hide nothing of it from wherever the player looks.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "game/scene/Selectable.h"

namespace game {

// Hides the clouds of a plot.
struct DisableCloud {
  std::string mapId;
};

struct TestMapLockedCloudData {
  std::string id;  // the cloud's name
  std::vector<std::string> mapIdList;
};

// Known by its object's name, which no other cloud has. A tap on it means the plot
// whose ground lies behind, or else the one that it hides.
class MapLockCloud : public SelectableBase {
 public:
  int plotId = 0;

  SelectableType SelectType() const override { return SelectableType::LockMap; }
  TapRank Rank() const override { return TapRank::Nameless; }
  void Awake() override;
  void OnDestroy() override;
  // For whoever writes the configuration: the locked plots that lie below it.
  TestMapLockedCloudData GetConfigData() const;

 protected:
  void OnShortClickEvent() override;
};

class MapLockedCloudGroup : public Component {
 public:
  void Awake() override;
  void Update() override;

  static void OperatorAllCloud(bool isOn);
  static std::vector<MapLockCloud*> GetMapLockedCloud();
  static void SendOperatorCloudEvent(std::string mapId);

 private:
  void OperatorCloud(const DisableCloud& event);

  std::map<std::string, std::vector<std::string>> mapLockedCloudConfigDic_;
  Subscriptions subscriptions_;
};

}  // namespace game
