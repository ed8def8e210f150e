// The animals of a pen show what its slots are doing: they eat while something is made, are glad when it is
// done, and look to the player when they are hungry. What is celebrated beside them makes them glad as well.
#pragma once
#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Object.h"
#include "game/rules/ProductRecords.h"

namespace game {

class BreedingPlantAnime : public Component {
 public:
  void RefreshAnimalAnimPlay(std::vector<ProductSlot> slots);
  void OnEnable() override;
  void OnDisable() override { subscriptions_.End(); }

 private:
  struct Animal {
    Ref<Object> object;
    Quat rotation;  // as it stood at first
    SlotStatus state = SlotStatus::Empty;
  };
  void FindAnimals();
  void Play(size_t number, SlotStatus state);
  void Cheer();

  std::vector<Animal> animals_;
  Subscriptions subscriptions_;
};

}  // namespace game
