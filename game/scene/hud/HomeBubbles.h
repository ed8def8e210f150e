// The bubbles beside the cogwheel and beside the beginner's clock.
#pragma once
#include "engine/ui/Text.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

// A menu.
class SettingBubble : public CommonBaseBubble {
 public:
  Part<AnimatedButton> settingBtn, mailBtn, editBtn, thirdPersonBtn, userInfoBtn;
  Part<RedPointUI> mailPoint;
  FIELDS(settingBtn, mailBtn, editBtn, thirdPersonBtn, userInfoBtn, mailPoint)

  void Awake() override;

 private:
  // Locked until the feature is open to the player.
  void Offer(AnimatedButton& button, void (*open)(), UnlockModuleType feature = UnlockModuleType::None);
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
