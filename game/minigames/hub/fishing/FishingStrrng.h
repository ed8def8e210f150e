// The fishing line, from the top of the rod to the float or the fish.
#pragma once
#include "engine/stage/Accent.h"

namespace game {

class FishingStrrng : public Ribbon {
 public:
  void OnEnable() override;
  void LateUpdate() override;
  // One half falls until it hangs from the rod, the other into the water, where the fish takes it along.
  static constexpr float kFall = 0.5f;  // seconds
  void Break();

 private:
  void ShowHalves(Vec3 top, Vec3 fish);
  void ShowStrain(float strain);

  Ref<Ribbon> otherHalf_;
  Vec3 broken_{0};  // where it broke
  float half_ = 0;  // as long was the fish's half
  double brokeAt_ = 0;
  float trembling_ = 0;
  // A float that was reeled in too far catches nothing. Told once for each cast.
  bool isArmed_ = false;
};

}  // namespace game
