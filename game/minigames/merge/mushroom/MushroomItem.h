// What is seen of one place in the mushroom bed. What is picked flies into the bucket, one after the other.
#pragma once
#include <optional>

#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/minigames/merge/mushroom/MushroomModel.h"

namespace game {

class MushroomItem : public View {
 public:
  enum class IdelAniType { None, SeedingShake, SeedingClick, Maturity, Withered };

  Part<Object> item, collectRoot, idelRoot;
  Part<Image> shadow, glow, img_icon, img_seedingIcon;  // the glow is of precious ones
  Part<Image> seedKind;                                 // what the seedling will be
  Part<Button> btn_seedingIcon;
  Part<Text> worth;  // in coins, as the first of a path
  FIELDS(item, collectRoot, idelRoot, shadow, glow, img_icon, img_seedingIcon, seedKind, btn_seedingIcon,
         worth)

  // One of the game's sounds.
  static void Play(std::string_view sound, float volume = 1, float pitch = 1);

  void Init(int slot, Object& bucket);
  // Shows the place as it is now. What is flying flies on.
  void SetUI();

  // --- What the rules tell ---
  void PlayBorn();
  void PlayGrowth();
  void PlayWithered();

  // How far along a stroke it is touched, from 0 to 1. Of window pixels.
  std::optional<float> TouchedAt(Vec2 from, Vec2 to) const;
  // It stands out while the path leads over it.
  void Choose(bool isChosen);
  // It was picked, as that one of its path from 0.
  void Collect(int place);
  bool IsFlying() const { return isFlying_; }

 private:
  const MushroomModel& Model() const;
  void ShowSeedling();
  void ShowMushroom();
  void SwitchIdelType(IdelAniType type);
  void StopIdelAni();
  void Fly();
  void Land();

  int slot_ = 0, place_ = 0;
  Ref<Object> bucket_;
  Tween idle_, growth_;
  bool isFlying_ = false;
};

}  // namespace game
