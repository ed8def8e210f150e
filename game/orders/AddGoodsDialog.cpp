/*
 * Lets the player pick goods from a stash, set count and price, and send them to the stall as a
 * listing. A tab leads through Choose and ShowFirst to SetEditGoodData, which starts a new draft_
 * from the goods' stock and the market's limits. The step buttons change draft_ and ShowDraft
 * shows it, along with which buttons still work. stashType_, goodData_ and draft_ belong together:
 * a change of stash has to choose goods anew, or the listing would mix two stashes. AddGoodBtn
 * reads all three.
 */
#include "game/orders/AddGoodsDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/orders/TradeModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/SocialViews.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(AddGoodsDialog, UI::Dialog)

namespace {

// What has a price, and hasn't rotted.
std::vector<ItemConf> GoodsOf(StashType type) {
  // The temporary stash is kept by StashModule, the others by the player's data.
  std::vector<ItemConf> goods = type == StashType::TemporarilyStash
                                    ? GameManager::StashModule().GetTemporarilyProductList()
                                    : GameManager::PlayerData().GetProductList(type);
  std::erase_if(goods, [](const ItemConf& good) {
    return good.id == kRotItemKey || ItemInfo::GetItemSellList(good.id).empty();
  });
  return goods;
}

StashType FirstWithGoods() {
  // The stash that was last chosen comes first, then a fixed order. If Product was last and is
  // empty now, Crop is the next to be found.
  for (const StashType type : {GameManager::TradeModule().offersFrom, StashType::Product, StashType::Crop,
                               StashType::SpecialMatStash, StashType::TemporarilyStash, StashType::Fish})
    if (!GoodsOf(type).empty()) return type;
  return StashType::Crop;
}

void TellEmpty(StashType type) {
  if (type == StashType::SpecialMatStash)
    return EventTipMessage::ShowTipMessage(LanguageHelper::Format(
        "Stash_out_of_stock", LanguageHelper::Text(GetStashLanguageKeyByStashType(type))));
  Toast(type == StashType::Crop      ? "Crop_out_of_stock"
        : type == StashType::Product ? "Product_out_of_stock"
        : type == StashType::Fish    ? "Fish_out_of_stock"
                                     : "out_of_stock");
}

}  // namespace

void AddGoodsDialog::Awake() {
  for (size_t i = 0; i < kTabs.size(); ++i) {
    tabIcon[i]->sprite = GetStashIcon(kTabs[i]);
    tab[i]->onChanged.Add([this, type = kTabs[i]](bool on) {
      // The tabs are also set from code. As stashType_ already holds the type then, the test keeps
      // such a change from choosing the same stash again.
      if (on && type != stashType_) Choose(type);
    });
  }
  // Ties one button to one change of the draft, so that the four buttons share the loop and the
  // redraw.
  const auto step = [this](LongPressButton& button, void (ListingDraft::*change)()) {
    button.onStep
        .Subscribe([this, change](int times) {
          // A long press may ask for many steps at once. The loop ends when a step leaves the sum
          // of count and price as it was, and the -1 lets the first step through. If ten steps are
          // asked and the sum can only rise from 10 to 12, the third call changes nothing and the
          // rest are dropped.
          for (int before = -1; times > 0 && before != draft_.Count() + draft_.Price(); --times) {
            before = draft_.Count() + draft_.Price();
            (draft_.*change)();
          }
          ShowDraft();
        })
        .Keep();
  };
  step(*countAdd, &ListingDraft::GoodCountAdd);
  step(*countSub, &ListingDraft::GoodCountSub);
  step(*priceAdd, &ListingDraft::GoodPriceAdd);
  step(*priceSub, &ListingDraft::GoodPriceSub);
  addGoodBtn->onClick.Add([this] { AddGoodBtn(); });
}

void AddGoodsDialog::ShowStart() {
  // A tap on a grey one says that there is nothing.
  for (size_t i = 0; i < kTabs.size(); ++i) tabIcon[i]->grey = GoodsOf(kTabs[i]).empty();
  // Product stands for no wish in particular, so even with products in stock another stash may
  // open. Other types are taken as they are, empty or not.
  stashType_ = dialogContext.stashType == StashType::Product ? FirstWithGoods() : dialogContext.stashType;
  // stashType_ has to be set before this, and has to be in kTabs. For Fish the index is 3.
  tab[size_t(std::ranges::find(kTabs, stashType_) - kTabs.begin())]->Set(true);
  ShowFirst();
  // Only the list and the capacity are drawn again, so the count and price that the player is
  // setting stay.
  Listen<PlayerDataChangeEvent>([this] { ShowGoods(); });
  advert->SetCountDownTime(true);
}

void AddGoodsDialog::Choose(StashType type) {
  if (GoodsOf(type).empty()) {
    TellEmpty(type);
    // The tapped tab is already on, so the former one is switched back. stashType_ hasn't changed,
    // and the goods and the draft stay as they were.
    return tab[size_t(std::ranges::find(kTabs, stashType_) - kTabs.begin())]->Set(true);
  }
  // Kept in the module as well, so that FirstWithGoods begins here when the dialog is next opened.
  GameManager::TradeModule().offersFrom = stashType_ = type;
  ShowFirst();
}

void AddGoodsDialog::ShowFirst() {
  const std::vector<ItemConf> all = GoodsOf(stashType_);
  // An empty stash gives an item without an id, which clears the picture and the draft instead of
  // leaving the former goods on sale.
  SetEditGoodData(all.empty() ? ItemConf() : all.front());
  ShowGoods();
  goods->ScrollTo(0);
}

void AddGoodsDialog::ShowGoods() {
  const StashModule& stash = GameManager::StashModule();
  const bool isTemporary = stashType_ == StashType::TemporarilyStash;
  capacity->Set(fmt::format("{}/{}",
                            isTemporary ? stash.GetTemporarilyAllItemNumNoPor()
                                        : GameManager::PlayerData().GetNewProductNum(stashType_),
                            stash.GetCurLevelMaxCapacity(stashType_)));
  const std::vector<ItemConf> all = GoodsOf(stashType_);
  emptyTip->object->SetActive(all.empty());
  goods.Show(all, [this](AddGoodsItem& cell, ItemConf good) {
    cell.RefreshGoodItemShow(good);
    cell.look->SetCurrentState(good.id == goodData_.id ? "Chosen" : "Normal");
    cell.onClickButton->onClick.Set([this, good] {
      SetEditGoodData(good);
      // The cells compare their goods with goodData_ as they are drawn, so both the old and the
      // new choice need a redraw.
      goods->Refresh();
    });
  });
}

void AddGoodsDialog::SetEditGoodData(ItemConf good) {
  const TradeModule& market = GameManager::TradeModule();
  goodData_ = good;
  // The draft is bounded by what is held and by the most that one listing may take, and its price
  // by the range for this item.
  draft_ = good.id ? ListingDraft({.held = good.num,
                                   .most = market.GetTradeSellMaxNum(),
                                   .defaultPercent = market.GetTradeSlotDefaultPrice(),
                                   .prices = market.GetPriceRange(good.id)})
                   : ListingDraft();
  goodIcon->object->SetActive(good.id != 0);
  goodIcon->sprite = ItemArt::GetItemSprite(good.id);
  goodName->Set(ItemInfo::GetNameByUnitId(good.id));
  ShowDraft();
}

void AddGoodsDialog::ShowDraft() {
  countText->Set(fmt::format("X{}", draft_.Count()));
  priceText->Set(std::to_string(draft_.Price()));
  const bool isForOrders = stashType_ != StashType::TemporarilyStash;
  // Goods in the temporary stash are counted as 0 here, whatever the draft says.
  claim->Show({{goodData_.id, isForOrders ? draft_.Count() : 0}});
  const auto why = [hasGoods = draft_.Count() > 0](std::string_view key) {
    return LanguageHelper::Text(hasGoods ? key : "out_of_stock");
  };
  // The reason depends on which limit was met. With 30 held and a draft that stops at 10, it names
  // the 10; with 5 held and 5 in the draft, it says that this is all. A count of 0 says out of
  // stock.
  countAdd->SetInteractable(draft_.CanGoodCountAdd(),
                            draft_.Count() < goodData_.num
                                ? LanguageHelper::Format("count_most", draft_.Count())
                                : why("count_all"));
  countSub->SetInteractable(draft_.CanGoodCountSub(), why("count_least"));
  priceAdd->SetInteractable(draft_.CanGoodPriceAdd(), why("price_highest"));
  priceSub->SetInteractable(draft_.CanGoodPriceSub(), why("price_lowest"));
  addGoodBtn->SetInteractable(draft_.Count() > 0, why("out_of_stock"));
}

void AddGoodsDialog::AddGoodBtn() {
  TradingData listing;
  // The listing goes into the place that the dialog was opened for.
  listing.slotIndex = dialogContext.tradingData.slotIndex;
  listing.itemId = goodData_.id;
  listing.sellSum = draft_.Count();
  listing.sellPrice = draft_.Price();
  listing.expenseItemId = kCoinKey;
  listing.fromTmpStore = stashType_ == StashType::TemporarilyStash;
  listing.state = TradingItemState::SellingState;
  listing.advertiseState = advert->advertise->isOn;
  // The end of the advert is reckoned from now, and is left unset for a listing without one.
  if (listing.advertiseState)
    listing.adFinishTime = DateUtil::NewDate() + GameManager::TradeModule().GetEventAdDurationTime();
  Close();
  GameManager::TradeModule().SendAddGoodInfoReq(listing);
}

}  // namespace game
