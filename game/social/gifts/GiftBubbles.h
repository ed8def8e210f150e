// Bubbles over gift boxes and over the letter box.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/scene/bubbles/BubbleBase.h"
#include "game/scene/bubbles/ShortcutBubbles.h"

namespace game {

// Who has sent the box, and the button that opens it.
class GiftBoxBubble : public BubblePrefabBase {
 public:
  // A new box learns what it is; a tap on it then shows the bubble.
  static void SetBubbleInfo(Object& box, const ws::SendGiftInfo& gift);
  static void Show(Object& box);

  Part<Text> contentText;
  Part<Image> avatorTcon;
  Part<Button> getReward;
  FIELDS_OF(BubblePrefabBase, contentText, avatorTcon, getReward)

  GiftBoxBubble() : BubblePrefabBase({.kind = "GiftBox", .layer = BubbleLayer::Opened}) {}
};

// A word of thanks in a panel.
class FriendGiftBubble : public BubbleBase {
 public:
  Part<Text> bubbleTxt;
  FIELDS_OF(BubbleBase, bubbleTxt)
};

// Letters or unread posts wait in the letter box.
class BubbleEmailTip : public BubblePrefabBase {
 public:
  Part<Button> onClickBtn;
  Part<Image> bubbleImage;
  FIELDS_OF(BubblePrefabBase, onClickBtn, bubbleImage)

  BubbleEmailTip() : BubblePrefabBase({.kind = "EmailTip", .layer = BubbleLayer::News}) {}
  void SetData(bool hasLetters);
};

// The choice between the posts and the letters of the letter box.
class BubbleMsgBoard : public BubblePrefabBase {
 public:
  static void Show(Object& board);

  Part<Button> msgBoardBtn, lettersBtn;
  FIELDS_OF(BubblePrefabBase, msgBoardBtn, lettersBtn)

  BubbleMsgBoard() : BubblePrefabBase({.kind = "BubbleMailBoxSelect", .layer = BubbleLayer::Opened}) {}

 protected:
  void Begin() override;
};

// Over the letter box: its button leads straight to the posts, the rest of it to the building.
// No player meets it: only the developers' panel opens it.
class BubbleMessageBoxTip : public ShortcutBubble {
 public:
  Part<Button> bubbleBtn;
  FIELDS_OF(ShortcutBubble, bubbleBtn)

  BubbleMessageBoxTip() : ShortcutBubble({.kind = "BubbleMailBoxTip", .layer = BubbleLayer::Call}) {}

 protected:
  void Begin() override;
};

}  // namespace game
