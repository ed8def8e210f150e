// The mushroom house on the island: what stands round it shows how it goes in the bed.
#pragma once
#include "engine/ui/View.h"

namespace game {

class MushroomController : public View {
 public:
  void Start() override;

 private:
  void InitState();

  // Nothing before the first visit. Then seedlings as long as something grows, else mushrooms; and stars when
  // there is something to pick.
  Ref<Object> producing_, complete_, effect_;
};

}  // namespace game
