/*
 * Holds the gold of a visit and the levels it buys. An upgrade checks level and gold, raises the
 * level, reports it to the server and only then takes the gold. Costs and effects come from the
 * tables by the present level.
 */
#include "game/minigames/merge/mushroom/EquipmentManager.h"

#include "engine/core/EventBus.h"
#include "engine/core/Lookup.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/rules/MushroomOffers.h"
#include "game/shell/GameManager.h"

namespace game {

void ItemManager::AddItem(int amount) {
  gold_ += amount;
  Publish(MushroomGoldChange());
}

bool ItemManager::ConsumeItem(int amount) {
  if (gold_ < amount) return false;
  AddItem(-amount);
  return true;
}

const EquipmentConf& EquipmentManager::Conf(EquipmentType type) {
  return *Run::Get<MushRoomConfDataManager>().FindEquipment(type);
}

int EquipmentManager::GetEquipmentLevelByEquipmentType(EquipmentType type) const {
  // What was never bought has the first level of its table.
  return ValueOr(levels_, int(type), Conf(type).EquipmentLevel.front());
}

int EquipmentManager::GetEquipmentUpgradeCostByEquipmentType(EquipmentType type) const {
  // Level 1 reads entry 0, the price of going to level 2.
  return Conf(type).UpgradeCost[Place(type)];
}

int EquipmentManager::GetLowestUpgradeCost() const {
  int lowest = 0;
  for (const EquipmentType type : kEquipmentTypes)
    if (const int cost = GetEquipmentUpgradeCostByEquipmentType(type);
        GetEquipmentLevelByEquipmentType(type) < GetMaxLevel(type) && (lowest == 0 || cost < lowest))
      lowest = cost;
  return lowest;
}

bool EquipmentManager::CanUpgradeEquipment(EquipmentType type) const {
  return GetEquipmentLevelByEquipmentType(type) < GetMaxLevel(type) &&
         Run::Get<ItemManager>().GetItemNum() >= GetEquipmentUpgradeCostByEquipmentType(type);
}

bool EquipmentManager::UpgradeEquipment(EquipmentType type) {
  if (!CanUpgradeEquipment(type)) return false;
  // Read before the level rises: afterwards the same call would give the next level's price.
  const int cost = GetEquipmentUpgradeCostByEquipmentType(type);
  const int level = levels_[int(type)] = GetEquipmentLevelByEquipmentType(type) + 1;
  GameManager::CollectModule().SyncMushroomData();  // the harvests that pay for it
  CollectModule::SentGameplayDataExchangeReq(GameModuleId::Mushroom, EquipmentOffer{int(type), level}.Id());
  // Taking the gold publishes the change last, so listeners already find the new level.
  return Run::Get<ItemManager>().ConsumeItem(cost);
}

float EquipmentManager::GetHumidifierRate() const {
  // A first number of 35 gives 0.35.
  return float(EffectAt(EquipmentType::Humidifier).first) / 100;
}

std::pair<int, int> EquipmentManager::EffectAt(EquipmentType type, int higher) const {
  const EquipmentConf& conf = Conf(type);
  // Levels count from 1, places from 0: level 2 and one higher read entry 2. The caller must not
  // ask beyond the best level, as the index isn't checked.
  const size_t place = Place(type) + size_t(higher);
  return {conf.EquipmentParam1[place], conf.EquipmentParam2[place]};
}

}  // namespace game
