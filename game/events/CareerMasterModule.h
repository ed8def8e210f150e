// Career mastery: each crop and product has a level, which the player may raise once they have collected
// enough of it. Its views are in mastery/.
#pragma once
#include "game/config/records/Tables.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class CareerMasterType { Default, Planting, FactoryProducts, AnimalProducts };

// Counts or levels have changed. Published on the event bus.
struct RefreshCareerMasterBuildStateEvent {};

class CareerMasterModule : public BaseModule {
 public:
  struct Standing {
    int count = 0, level = 1;
    int need = 0;  // for the next level; at the top, what the present one took
    bool isMax = false;

    bool IsUpgrade() const { return !isMax && count >= need; }
  };

  CareerMasterModule() : BaseModule(ModuleType::Farm) {}

  // Items that they don't name stay as they are.
  void AcceptPushCareerMasterInfoEvent(const ws::PushCareerMasterInfo& message) {
    Apply(message.careermasterinfos());
  }
  void AcceptCareerMasterUpgradeEvent(const ws::UpgradeCareerMasterInfoResp& message) {
    Apply(message.careermasterinfos());
  }
  // The player has harvested or made so many.
  void LocalCareerMasterDataUpdate(int itemId, int num);
  // Nothing happens unless the item's level can be raised.
  void Upgrade(int itemId);

  static CareerMasterType GetItemCareerMasterType(int itemId);
  static std::vector<int> GetItemsOf(CareerMasterType type);  // by their ids
  Standing CheckCareerMasterInfo(int itemId) const;
  // What that level brings; null for a level that doesn't exist.
  static const CareerMasterData* GetCurLevelCareerMasterData(int itemId, int level);
  // How many items' levels can be raised.
  int CountUpgrades(CareerMasterType type) const;
  bool IsShowRedPoint() const;

 private:
  void Apply(const google::protobuf::RepeatedPtrField<ws::CareerMasterInfo>& records);

  std::map<int, Standing> records_;  // count and level, by item
};

}  // namespace game
