// The animals of a pen show what its slots are doing: they eat while something is made, are glad when it is
// done, and look to the player when they are hungry.
#pragma once
#include <vector>

#include "engine/scene/Object.h"
#include "game/rules/ProductRecords.h"

namespace game {

class BreedingPlantAnime : public Component {
 public:
  void RefreshAnimalAnimPlay(std::vector<ProductSlot> slots);

 private:
  struct Animal {
    Ref<Object> object;
    Quat rotation;  // as it stood at first
  };
  void FindAnimals();
  void Play(size_t number, SlotStatus state);

  std::vector<Animal> animals_;
};

}  // namespace game
