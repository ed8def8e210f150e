/*
 * Shows materials on one of two pages, chosen by `ifNotEnoughPage`. The page without a price sets
 * the stock against the need; its button, through Confirm, closes it and opens the other page for
 * what is lacking, or calls `onSure` if nothing is. On the page with a price, Goods tells what is
 * to be bought and Price what it costs, and Buy takes the payment, sends the exchange and reports
 * to `onSure`.
 */
#include "game/items/OrderMaterialPopup.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/items/CommonItemBubble.h"
#include "game/items/ItemCells.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/Prices.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/warehouse/CheckStashModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/game/production.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(OrderMaterialSlot, View)
VIEW(OrderMaterialPopup, UI::Dialog)

namespace {

Phrase TextOr(const std::string& key, std::string_view usual) {
  return LanguageHelper::Text(key.empty() ? usual : key);
}

}  // namespace

// --- An item ---

void OrderMaterialSlot::Awake() {
  cell->onClick.Add([this] { ItemJumps::JumpToTar(lacking_); });
}

void OrderMaterialSlot::SetSlotInfo(ItemConf item) {
  lacking_ = item;
  icon->sprite = ItemArt::GetItemSprite(item.id);
  count->Set(std::to_string(item.num));
  // Material coins lead nowhere from here, nor does anything on a visit; the sign for moving out
  // goes by the same rule.
  cell->interactable = item.id != kMaterialCoinKey && !IsVisiting();
  CommonItemBubble::TellWhoHolds(*cell, item.id);
  moveOut->SetActive(cell->interactable && GameManager::StashModule().GetTemporarilyItemNum(item.id) > 0);
}

void OrderMaterialSlot::SetSlotInfo(int itemId, int held, int needed) {
  // Comes first because it writes the bare lack into the count: for 3 of 5 that is 2, which the
  // next line replaces by "3/5".
  SetSlotInfo({itemId, needed - held});
  count->Set(HeldOfNeeded(held, needed, "red"));
}

// --- The window ---

void OrderMaterialPopup::Awake() {
  // Both pages share this button, so the page is looked up at the tap.
  buy->onClick.Add([this] { dialogContext.ifNotEnoughPage ? Buy() : Confirm(); });
  jump->onClick.Add([this] { ItemJumps::GetItemJump(Goods()); });
}

void OrderMaterialPopup::ShowStart() {
  title->Set(TextOr(dialogContext.title, "tradingpost_ip_tittle"));
  description->Set(TextOr(dialogContext.description, "recharge_window_lackitem_content"));
  price->object->SetActive(dialogContext.ifNotEnoughPage);
  jump->object->SetActive(dialogContext.ifNotEnoughPage);
  // This page lists every item, also those of which there is enough, and ends here as it has no
  // price to keep up to date.
  if (!dialogContext.ifNotEnoughPage) {
    buy->text = LanguageHelper::Text("material_popup_confirm");
    UIUtil::WidenFor(*this, *items, static_cast<int>(dialogContext.itemList.size()));
    return items.Show(dialogContext.itemList, &OrderMaterialItemData::itemID,
                      [](OrderMaterialSlot& slot, const OrderMaterialItemData& item) {
                        slot.SetSlotInfo(item.itemID, item.currentNumber, item.needNumber);
                      });
  }
  const std::vector<ItemConf> goods = Goods();
  UIUtil::WidenFor(*this, *items, static_cast<int>(goods.size()));
  items.Show(goods, [](OrderMaterialSlot& slot, const ItemConf& item) { slot.SetSlotInfo(item); });
  // May hide the jump button and replace the description, so it comes after both were set above.
  ShowJump();
  ShowAsk();
  ShowPrice();
  ShowDollarGiftItem();
  // The stock decides the colour of the price, so that is redone while the window is open.
  Listen<PlayerDataChangeEvent>([this] { ShowPrice(); });
}

std::vector<ItemConf> OrderMaterialPopup::Goods() const {
  std::vector<ItemConf> goods;
  // Items of which nothing is to be bought drop out, so the list may be empty.
  for (const OrderMaterialItemData& item : dialogContext.itemList)
    if (item.ToBuy().num > 0) goods.push_back(item.ToBuy());
  return goods;
}

ItemConf OrderMaterialPopup::Price() const {
  // For `multiMaterial` the caller has fixed the sum, in diamonds; otherwise it is worked out from
  // the goods.
  return dialogContext.multiMaterial ? ItemConf{kDiamondKey, dialogContext.cost}
                                     : Prices::GetItemDiamondCost(Goods());
}

void OrderMaterialPopup::ShowPrice() {
  const ItemConf cost = Price();
  price->SetCost(cost);
  const bool tooFew = GameManager::PlayerData().GetItemNum(cost.id) < cost.num;
  price->costText->color = tooFew ? palette::Alert : palette::White;
}

void OrderMaterialPopup::ShowJump() {
  const std::vector<ItemConf> goods = Goods();
  const std::string_view label = ItemJumps::JumpLabel(goods);
  const bool canJump = !label.empty() && !IsVisiting();
  jump->object->SetActive(canJump);
  if (!canJump) return;
  const Phrase way = LanguageHelper::Text(label);
  jump->text = way;
  description->Set(LanguageHelper::Format("recharge_window_lackitem_content_new", way));
}

void OrderMaterialPopup::ShowAsk() {
  std::function<void()> way = dialogContext.askFriends;
  // Chosen before the clan's way is filled in, after which `way` would no longer tell whose it is.
  ask->text = LanguageHelper::Text(way ? "ask_friends" : "ask_clan");
  // The caller's own way goes first. On a visit the clan isn't tried, and with no way at all the
  // button is hidden.
  if (!way && !IsVisiting()) way = GameManager::GuildModule().WayToAskFor(Goods());
  ask->object->SetActive(way != nullptr);
  ask->onClick.Set([this, way] {
    way();
    Close();
  });
}

void OrderMaterialPopup::ShowDollarGiftItem() {
  const ws::GiftPanelInfo* packs =
      GameManager::RechargeStoreModule().GetGiftPanelInfoById(GiftPackageId::DollarGiftConstructionType);
  // The pack is offered only where material coins are among the goods.
  if (!packs || std::ranges::count(Goods(), kMaterialCoinKey, &ItemConf::id) == 0) return;
  for (const ws::GiftPackageInfo& pack : packs->goodsinfos()) {
    // Packs bought up to their limit are passed over: 3 of 3 is skipped, 2 of 3 is shown. The
    // first that is left ends the search, so there is one at most.
    if (pack.buynum() >= pack.limit()) continue;
    giftItem->object->SetActive(true);
    giftItem->onBought.Add([this] { Close(); });  // its price for what is missing is out of date
    return giftItem->SetData(pack);
  }
}

void OrderMaterialPopup::Confirm() {
  // Copied before Close, since the context belongs to this window. `ifNotEnoughPage` keeps its
  // default here.
  OrderMaterialPopupContext rest{.description = dialogContext.description,
                                 .cost = dialogContext.cost,
                                 .onSure = dialogContext.onSure,
                                 .multiMaterial = dialogContext.multiMaterial};
  for (const auto [id, lacks] : Goods()) rest.itemList.push_back({id, lacks});
  Close();
  // With nothing lacking there is nothing to sell, so `onSure` hears a yes at once.
  if (!rest.itemList.empty())
    ShowDialog(std::move(rest));
  else if (rest.onSure)
    rest.onSure(true);
}

void OrderMaterialPopup::Buy() {
  NewPlayerData& player = GameManager::PlayerData();
  const ItemConf cost = Price();
  // SubItem is reached only for diamonds and crystals, and its result tells whether they were
  // taken; any other currency counts as unpaid.
  const bool isPaid = (cost.id == kDiamondKey || cost.id == kCrystalKey) && player.SubItem(cost.id, cost.num);
  // Sent while the window is still there, as the goods start from its button. Without
  // `isSendBuyGem` no exchange is sent and the goods are left to `onSure`.
  if (isPaid && dialogContext.isSendBuyGem) SendExchange(Goods(), dialogContext.exchangeType, buy->object);
  // The listener may close all windows, this one too.
  const Ref self(this);
  // Taken out of the context so that it outlives the window if the listener closes it. `cost` is a
  // local for the same reason: the shop still needs it.
  const auto onSure = std::move(dialogContext.onSure);
  if (onSure) onSure(isPaid);
  // The shop is told only what is lacking: at a price of 120 with 100 held, that is 20.
  if (!isPaid)
    JumpStoreDialog::ShowDialog(cost.id == kDiamondKey ? ShopItemType::Gem : ShopItemType::Crystal,
                                player.DifferNumByIdAndNum(cost.id, cost.num));
  if (self) Close();
}

void OrderMaterialPopup::SendExchange(const std::vector<ItemConf>& goods, ExchangeType type, Object* from) {
  GameManager::CheckStashModule().AddItems(goods);
  // The goods are added at once, without waiting for an answer to the exchange.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = goods, .isAnim = type == ExchangeType::AnimCallback, .startObject = from});
  RechargeStoreModule::SendExchange(goods);
  // Comes last, so that whoever listens finds the goods already added.
  Publish(AutoSubmitEvent{});
}

}  // namespace game
