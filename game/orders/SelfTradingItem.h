// A place of the player's own stall.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/orders/TradeSlots.h"

namespace game {

class SelfTradingItem : public View {
 public:
  Part<StateRoot> look;  // as TradingItemState
  Part<Button> onClickButton;
  Part<Image> itemIcon, itemIconImage;  // the goods, and the currency
  Part<Text> sellSumText, sellPriceText, patronNameText, unLockCostText;
  Part<Object> advertiseState;
  FIELDS(look, onClickButton, itemIcon, itemIconImage, sellSumText, sellPriceText, patronNameText,
         unLockCostText, advertiseState)

  void RefreshItemData(const TradingData& slot);
  // Whether the player has anything to put there.
  static bool HasGoods();

  void Awake() override;

 private:
  void Click();
  void ShowAddGoodsDialog();
  void CashIn();
  void Unlock();

  TradingData tradingData_;
};

}  // namespace game
