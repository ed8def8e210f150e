// One cargo slot of a ship: what it takes and brings, with buttons to load it, to ask friends for help and to
// go where the goods are made.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/items/OrderClaim.h"
#include "game/orders/TrainSlotBase.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct HarborSlotBubbleData {
  ItemConf cargo;
  int64_t OrderId = 0;
  int IndexSlot = 0;
  HarborStowageState SlotState = HarborStowageState::Default;
};

class HarborSlotBubble : public CommonBaseBubble {
 public:
  static HarborSlotBubble* Open(Object& anchor, TrainSlotBase& slot, const HarborSlotBubbleData& data);

  Part<Image> itemIconImage, rewardIcon, leagueIcon;
  Part<Text> itemNumberText, itemExeText, harborLeagueText;
  Part<Object> leagueScore;
  Part<OrderClaim> claim;
  Part<Button> sourceJumpBtn, sendBtn;
  Part<AnimatedButton> askHelpBtn;
  FIELDS(itemIconImage, rewardIcon, leagueIcon, itemNumberText, itemExeText, harborLeagueText, leagueScore,
         claim, sourceJumpBtn, sendBtn, askHelpBtn)

  // The tutorial points at its buttons: a touch that misses them doesn't close it then.
  void CloseBubble() override;

 private:
  void ShowBubble();
  void ShowAskHelp();
  void OnClickAskHelpBtn();
  void OnClickSendBtn();
  bool IsFilledByNow() const;

  HarborSlotBubbleData data_;
  Ref<TrainSlotBase> slot_;
};

}  // namespace game
