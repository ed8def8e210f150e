// The gold of a visit to the mushrooms, and what it buys: better air and better light. On leaving, gold is
// paid out as coins; what was bought stays, and the server keeps it.
#pragma once
#include <map>
#include <utility>

#include "game/minigames/merge/mushroom/MushRoomConfDataManager.h"
#include "game/shell/PerSignIn.h"

namespace game {

struct MushroomGoldChange {};

class ItemManager : public PerSignIn {
 public:
  int GetItemNum() const { return gold_; }
  void AddItem(int amount);
  // False, and nothing taken, when there is less.
  bool ConsumeItem(int amount);
  // Nobody is told.
  void ClearItem() { gold_ = 0; }

 private:
  int gold_ = 0;
};

class EquipmentManager : public PerSignIn {
 public:
  // By an EquipmentType's number; without one it is the first.
  void Init(std::map<int, int> levels) { levels_ = std::move(levels); }

  int GetEquipmentLevelByEquipmentType(EquipmentType type) const;
  int GetMaxLevel(EquipmentType type) const { return Conf(type).EquipmentLevel.back(); }
  int GetEquipmentUpgradeCostByEquipmentType(EquipmentType type) const;
  bool CanUpgradeEquipment(EquipmentType type) const;
  // Of the next that can be bought; 0 when all is at its best.
  int GetLowestUpgradeCost() const;
  // False when it is at its best already, or there is too little gold.
  bool UpgradeEquipment(EquipmentType type);

  // The share of the speed that dry air takes away.
  float GetHumidifierRate() const;
  // Kinds that weigh more than the first number weigh less by the second.
  std::pair<int, int> GetLightEffectDic() const { return EffectAt(EquipmentType::Light); }
  // Both numbers of its level, or of one that is so much higher.
  std::pair<int, int> EffectAt(EquipmentType type, int higher = 0) const;

 private:
  static const EquipmentConf& Conf(EquipmentType type);
  size_t Place(EquipmentType type) const { return size_t(GetEquipmentLevelByEquipmentType(type) - 1); }

  std::map<int, int> levels_;
};

}  // namespace game
