// Puts goods into an empty place of the player's stall: which, how many, for how much, and with an advert or
// without.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Toggle.h"
#include "game/items/OrderClaim.h"
#include "game/orders/AddGoodsItem.h"
#include "game/orders/AdvertChoice.h"
#include "game/orders/ListingDraft.h"
#include "game/orders/TradeSlots.h"
#include "game/player/warehouse/LongPressButton.h"
#include "game/rules/StashType.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct AddGoodsDialogContent {
  TradingData tradingData;                   // the place
  StashType stashType = StashType::Product;  // which leaves the choice to the dialog
};

class AddGoodsDialog : public UI::DialogWith<AddGoodsDialogContent> {
 public:
  static constexpr std::array kTabs = {StashType::Crop, StashType::Product, StashType::SpecialMatStash,
                                       StashType::Fish, StashType::TemporarilyStash};

  static void ShowDialog(const TradingData& tradingData, StashType stashType) {
    UI::Show<AddGoodsDialog>({tradingData, stashType});
  }

  std::array<Part<Toggle>, kTabs.size()> tab;
  std::array<Part<Image>, kTabs.size()> tabIcon;
  Part<Text> capacity;
  List<AddGoodsItem> goods;
  Part<Text> emptyTip;
  Part<Image> goodIcon;
  Part<Text> goodName;
  Part<OrderClaim> claim;
  Part<LongPressButton> countSub, countAdd, priceSub, priceAdd;
  Part<Text> countText, priceText;
  Part<AdvertChoice> advert;
  Part<AnimatedButton> addGoodBtn;
  FIELDS(tab, tabIcon, capacity, goods, emptyTip, goodIcon, goodName, claim, countSub, countAdd, priceSub,
         priceAdd, countText, priceText, advert, addGoodBtn)

  void Awake() override;
  void ShowStart() override;

 private:
  void Choose(StashType type);
  void ShowFirst();
  void ShowGoods();
  void SetEditGoodData(ItemConf good);
  void ShowDraft();
  void AddGoodBtn();

  StashType stashType_ = StashType::Crop;
  ItemConf goodData_;  // with how many the player has
  ListingDraft draft_;
};

}  // namespace game
