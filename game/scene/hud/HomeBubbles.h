// The bubbles beside buttons of the home screen: the menus of what is folded, and that of the beginner's
// clock.
#pragma once
#include <functional>

#include "engine/ui/Text.h"
#include "game/scene/hud/HomeEntry.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

class HomeMenuItem : public View {
 public:
  Part<Button> button;
  Part<RedPointUI> redPoint;
  FIELDS(button, redPoint)
};

// Has what the edges of the screen have no room for.
class HomeMenu : public CommonBaseBubble {
 protected:
  // What is folded behind that button, but for what the menu has anyway.
  void AddFolded(std::string_view behind);
  // The menu is gone before that opens.
  void Choose(Button& item, std::function<void()> open);
};

class MoreBubble : public HomeMenu {
 public:
  void Awake() override { AddFolded("moreBtn"); }
};

// The cogwheel's.
class SettingBubble : public HomeMenu {
 public:
  Part<AnimatedButton> settingBtn, mailBtn, editBtn, thirdPersonBtn, userInfoBtn;
  Part<RedPointUI> mailPoint, profilePoint;
  FIELDS(settingBtn, mailBtn, editBtn, thirdPersonBtn, userInfoBtn, mailPoint, profilePoint)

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
