// A place of the stall on the island that the player visits.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/orders/TradeSlots.h"

namespace game {

class OtherTradingItem : public View {
 public:
  Part<StateRoot> look;  // as OtherTradingItemState
  Part<Button> buyButton;
  Part<Image> itemIconImage, expenseImage;
  Part<Text> itemCountText, priceCountText, lockLvText;
  FIELDS(look, buyButton, itemIconImage, expenseImage, itemCountText, priceCountText, lockLvText)

  void RefreshItemData(const TradingOtherData& slot);

  void Awake() override;

 private:
  void Buy();
  static void OfferMorePurchases();

  TradingOtherData tradingOtherData_;
};

}  // namespace game
