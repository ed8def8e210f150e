// The fishing line, from the top of the rod to the float or the fish.
#pragma once
#include "engine/stage/Accent.h"

namespace game {

class FishingStrrng : public Ribbon {
 public:
  void OnEnable() override;
  void LateUpdate() override;

 private:
  // A float that was reeled in too far catches nothing. Told once for each cast.
  bool isArmed_ = false;
};

}  // namespace game
