// The sounds of animal tiles. Those of the board follow from what happens there.
#pragma once
#include "engine/core/Signal.h"
#include "game/minigames/tilematch/app/ApplicationStatus.h"

namespace game::AnimalMatch {

// By their numbers in the table of resources.
enum class Sounds {
  ButtonTouch = 1,
  Touch_Combo_1,
  ITEM_ROLLBACK_START,
  GET_STAR_01,
  pvp_bgm_1,
  NORMAL_BUY_ITEM,
  HourglassPutBack,
  defeat_bgm = 10,
  matchScence,
  developScence,
  Coins_Bell,
  Stars_Bell
};

class SoundManager : public ApplicationGlobalLogicBase {
 public:
  static void PlaySoundOnce(Sounds sound);
  static void PlayBackGroundSound(Sounds music);

  void Init() override;

 private:
  Subscriptions subscriptions_;
};

}  // namespace game::AnimalMatch
