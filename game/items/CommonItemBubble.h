// Bubbles that tell what an item is called and a few words about it; of a home, how many may live there.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class ItemBubble : public CommonBaseBubble {
 public:
  Part<Text> nameText, desText, peopleText;
  Part<Object> buildInfo;
  FIELDS(nameText, desText, peopleText, buildInfo)

 protected:
  void ShowBubble(int unitId, const ItemInfo::Texts& texts);
};

// Where it comes from; of a buff, what it is worth to the player.
class CommonItemBubble : public ItemBubble {
 public:
  // A finger that rests on the picture of an item is told what the item is, whatever a tap does there.
  static void TellWhoHolds(UGMButton& picture, int unitId);

  void SetBubbleData(int unitId);
};

// What it is good for; of a buff, what the reward makes it worth.
class PassRewardBubble : public ItemBubble {
 public:
  void SetBubbleData(ItemConf reward);
};

// Where it comes from, with a button that leads there.
class SourceItemBubble : public ItemBubble {
 public:
  Part<Button> sourceJumpBtn;
  FIELDS_OF(ItemBubble, sourceJumpBtn)

  void SetBubbleData(int unitId);

 private:
  void OnClickJumpBtn(int unitId);
};

}  // namespace game
