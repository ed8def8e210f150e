// One of the goods of the day, and the question before it is bought.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CostButton.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/shop.pb.h"
#include "game/ui/Dialog.h"

namespace game {

class GemStoreSlot : public View {
 public:
  Part<StateRoot> look;  // OnSale, SoldOut
  Part<Button> clickAll;
  Part<Image> slotIcon;
  // ownNum is how many one purchase gives, not how many the player has; dailyLimit sets those
  // bought against those allowed.
  Part<Text> ownNum, dailyLimit;
  Part<CostButton> price;
  FIELDS(look, clickAll, slotIcon, ownNum, dailyLimit, price)

  void SetSlotInfo(const ws::GemShopItem& item);
  void Awake() override;

 private:
  void OnClickBtn() const;

  // Kept from the last SetSlotInfo, because taps come later and are judged by it.
  ws::GemShopItem item_;
};

class OnSureGemStoreDialog : public UI::DialogWith<ws::GemShopItem> {
 public:
  Part<Text> description, buyItemNum;
  Part<Image> buyItemIcon;
  Part<CostButton> price;
  FIELDS(description, buyItemNum, buyItemIcon, price)

  void ShowStart() override;

 private:
  // Closes the question in either case, also when the diamonds don't suffice.
  void OnClickConfirm();
};

}  // namespace game
