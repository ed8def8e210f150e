// What is seen of one place in the mushroom bed. Whoever sweeps over something grown has picked it: it flies
// into the bucket, and counts when it lands there.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/View.h"
#include "game/minigames/merge/mushroom/MushroomModel.h"

namespace game {

class MushroomItem : public View {
 public:
  enum class IdelAniType { None, SeedingShake, SeedingClick, Maturity, Withered };

  Part<Object> item, collectRoot, idelRoot;
  Part<Image> shadow, glow, img_icon, img_seedingIcon;  // the glow is of precious ones
  Part<Button> btn_seedingIcon;
  FIELDS(item, collectRoot, idelRoot, shadow, glow, img_icon, img_seedingIcon, btn_seedingIcon)

  void Init(int slot, Object& bucket);
  // Shows the place as it is now. What is flying flies on.
  void SetUI();

  // --- What the rules tell ---
  void PlayBorn();
  void PlayGrowth();
  void PlayWithered();

  // Of window pixels. A quick pointer leaves nothing out.
  bool IsTouched(Vec2 from, Vec2 to) const;
  void TryCollect();
  bool IsFlying() const { return isFlying_; }
  bool IsCanBeCollect() const { return isRipe_; }

 private:
  const MushroomModel& Model() const;
  void ShowSeedling();
  void ShowMushroom();
  void SwitchIdelType(IdelAniType type);
  void StopIdelAni();
  void Fly();
  void Land();

  int slot_ = 0;
  Ref<Object> bucket_;
  Tween idle_, growth_;
  bool isRipe_ = false, isFlying_ = false;
};

}  // namespace game
