// What the mushroom house's "gameplay.exchange" means: equipment that the player has brought to its next
// level with the gold of their harvests.
#pragma once

namespace game {

struct EquipmentOffer {
  static constexpr int kLevels = 100;
  int equipment = 0, level = 0;

  constexpr int Id() const { return equipment * kLevels + level; }
  static constexpr EquipmentOffer Of(int id) { return {id / kLevels, id % kLevels}; }
};

}  // namespace game
