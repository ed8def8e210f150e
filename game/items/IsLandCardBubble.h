// What a treasure chest holds: how many cards or things, and the way to its odds.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

class IsLandCardBubble : public CommonBaseBubble {
 public:
  Part<Image> icon;
  Part<Text> cardCountTipText, cardCountText;
  Part<Button> oddsButton;
  FIELDS(icon, cardCountTipText, cardCountText, oddsButton)

  void SetBubbleData(int chestId);

 private:
  void ShowChestDialog();

  int chestId_ = 0;
};

}  // namespace game
