// One worker's stamina as it runs, and the bubble that tells more and sells a refill.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CostButton.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

class NpcStaminaData;

class StaminaStateItem : public View {
 public:
  Part<StateRoot> look;
  Part<Image> avatarIcon, currentSkillIcon;
  Part<Button> avatarBtn, moreBtn;
  Part<Text> npcName, npcLevel, currentSkillDescription;
  Part<Slider> currentStaminaSlider;
  FIELDS(look, avatarIcon, currentSkillIcon, avatarBtn, moreBtn, npcName, npcLevel, currentSkillDescription,
         currentStaminaSlider)

  void SetData(int npcId);
  // The pointer is on the bubble that it has opened.
  bool IsBubbleTouched() const;

 private:
  void ShowStaminaProgress(const NpcStaminaData& stamina);

  Ref<Object> bubble_;
};

class NpcStaminaStateBubble : public CommonBaseBubble {
 public:
  Part<StateRoot> look;
  Part<Text> countDownText, speedDesText, speedText;
  Part<Button> refill;
  Part<CostButton> costBtn;
  FIELDS(look, countDownText, speedDesText, speedText, refill, costBtn)

  void SetBubbleData(NpcStaminaData& stamina);

 private:
  void UpdateCountDown(const NpcStaminaData& stamina);
  void OnClickCostBtn(int npcId);

  int costNum_ = 0;
};

}  // namespace game
