// The mushroom house on the island: what stands round it shows how it goes in the bed.
#pragma once
#include "engine/ui/View.h"

namespace game {

class MushroomController : public View {
 public:
  void Start() override;

 private:
  void InitState();

  // Smoke from its chimney before the first visit; then seedlings or full-grown mushrooms, and sparks as long
  // as there is something to pick.
  Ref<Object> producing_, complete_, effect_;
};

}  // namespace game
