// One achievement at its present stage, as a row of the player's own page.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/ItemCells.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class AchievementItem : public View {
 public:
  Part<StateRoot> look;  // Open, Claimable, Finished
  Part<Image> icon;
  Part<Text> nameText, taskText, finishText;
  Part<Slider> progress;
  Part<CommonRewardItem> reward;
  std::array<Part<Image>, 3> star;  // one for each stage that is claimed
  Part<Sparkles> starEffect;
  Part<Button> detailButton, claimButton;
  Part<Group> flashObj;
  FIELDS(look, flashObj, icon, nameText, taskText, finishText, progress, reward, star, starEffect,
         detailButton, claimButton)

  void Awake() override;
  void Init(int medalId);
  // While a reward waits, and the whole row can be seen.
  void RefreshFlashObj(bool isShow);

 private:
  void Claim();

  int medalId_ = 0;
};

}  // namespace game
