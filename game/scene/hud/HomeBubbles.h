// The bubbles beside the cogwheel and beside the beginner's clock.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

// A menu.
class SettingBubble : public CommonBaseBubble {
 public:
  Part<Button> settingBtn, mailBtn, editBtn, thirdPersonBtn, userInfoBtn;
  Part<RedPointUI> mailPoint;
  FIELDS(settingBtn, mailBtn, editBtn, thirdPersonBtn, userInfoBtn, mailPoint)

  void Awake() override;
  void CloseBubble() override;

 private:
  // `open` says whether the menu has done its part.
  void Offer(Button& button, bool (*open)());
};

// Tells that all goes faster for now, and up to which level.
class NewUserBuffBubble : public CommonBaseBubble {
 public:
  Part<Text> descText, giftLastsText;
  FIELDS(descText, giftLastsText)

  void Awake() override;
  void OnDestroy() override;
};

}  // namespace game
