/*
 * Turns an order into what its card and its goods' cells show. RefreshOrderSlotinfo fills a card
 * and notes its goods in goods_, which MarkGoods reads, so it has to run first. ShowSent and
 * ShowFree only hide parts of a card; the next RefreshOrderSlotinfo sets all of these again. A
 * cell of goods gets its content from RefreshCellItem, and from ShowRivals how much others want
 * the same.
 */
#include "game/orders/OrderCell.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/ItemCells.h"
#include "game/orders/OrderBoard.h"
#include "game/player/bars/AwaitedPay.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/social/SocialViews.h"
#include "game/ui/widgets/FitRow.h"

namespace game {

VIEW(OrderCell, View)
VIEW(OrderCellItem, View)
VIEW(TradingItemBubble, View)

void OrderCell::ShowSent() {
  finishIcon->SetActive(false);
  for (const auto& place : goodsPlaces) place->SetActive(false);
}

void OrderCell::ShowFree() {
  look->SetCurrentState("Free");
  for (Object* sign : {finishIcon.Get(), requestTag.Get(), mailTag->object}) sign->SetActive(false);
}

void OrderCell::RefreshOrderSlotinfo(const ws::UserOrderInfo& order, OrderPanelType page) {
  const bool isOwn = page == OrderPanelType::Self, isHelped = IsHelped(StateOf(order));
  const bool asksForHelp = HelpStateOf(order) == OrderHelpState::RequestedHelp;
  // The first match wins. Helped comes before all else, on either board; Waiting appears on the
  // player's own board only, and a visited player's order that asks for help ends up as Reward.
  look->SetCurrentState(isHelped                 ? "Helped"
                        : !isOwn && !asksForHelp ? "Unneeded"
                        : isOwn && Waits(order)  ? "Waiting"
                                                 : "Reward");
  finishIcon->SetActive(isHelped || ((isOwn || asksForHelp) && OrderBoard::OrderIsSend(order)));
  requestTag->SetActive(asksForHelp);
  mailTag->object->SetActive(isOwn && HelpStateOf(order) == OrderHelpState::ReapHelp);
  activityTag->SetActive(IsActivityOrder(order.diff()));
  timeLeft->Until(order.finishtime());

  goods_.clear();
  for (int i = 0; i < std::ssize(goodsIcons); ++i) {
    // Icon, mark and goods_ entry share one index, on which MarkGoods relies. Slots beyond the
    // last icon are neither shown nor noted.
    const bool isThere = i < order.slots_size();
    goodsPlaces[size_t(i)]->SetActive(isThere);
    if (!isThere) continue;
    goodsIcons[size_t(i)]->sprite = ItemArt::GetItemSprite(goods_.emplace_back(order.slots(i).itemid()));
    goodsCounts[size_t(i)]->Set(ItemInfo::GetItemCount(order.slots(i).itemnum()));
  }
  std::vector<ItemConf> pays = ToItemConfs(order.orderreward());
  // Filled up or cut to the number of icons, so that the loop finds an entry for each. Those
  // without an amount hide their place.
  pays.resize(payIcons.size());
  for (int i = 0; i < std::ssize(payIcons); ++i) {
    const ItemConf& pay = pays[size_t(i)];
    payPlaces[size_t(i)]->SetActive(pay.num > 0);
    payIcons[size_t(i)]->sprite = ItemArt::GetItemSprite(pay.id);
    payTexts[size_t(i)]->Set(std::to_string(pay.num));
  }
  avatarIcon->sprite = FaceOf(order.userinfo());
  personNameText->Set(NicknameOf(order.userinfo()));
}

void OrderCell::MarkGoods(const std::set<int>& contested, const Phrase& merit) {
  // A contest matters more than a merit: the merit is told only when nothing is contested.
  const Phrase note = contested.empty() ? merit : LanguageHelper::Text("order_wants_it_too");
  noteText->object->SetActive(!note.empty());
  noteText->Set(note);
  // Without a note above them there is room for larger pictures.
  FitRow(*goodsRow, {.room = 250, .largest = note.empty() ? 1.4f : 1.1f});
  // However small the pictures are, the numbers can be read.
  for (const auto& count : goodsCounts) count->object->SetLocalScale(1 / goodsRow->object->LocalScale().x);
  // An order may have fewer goods than there are marks, so the size is tested before goods_ is
  // read.
  for (size_t i = 0; i < goodsMarks.size(); ++i)
    goodsMarks[i]->SetActive(i < goods_.size() && contested.contains(goods_[i]));
}

void OrderCell::Shake() { Tween::PunchScale(object, Vec3(0.05f), 0.2f, 2); }

void OrderCellItem::RefreshCellItem(ItemConf needed, int available, OrderPanelType page) {
  icon->sprite = ItemArt::GetItemSprite(needed.id);
  itemNumText->Set(HeldOfNeeded(available, needed.num));
  sureBtn->SetActive(available >= needed.num);
  cell->interactable = page == OrderPanelType::Self;
  // The id is captured by value, since the parameter is gone when the tap comes.
  cell->onClick.Set(
      [this, itemId = needed.id] { CommonBaseBubble::Open<TradingItemBubble>(*object, itemId); });
}

void OrderCellItem::ShowRivals(int others, bool isAnyWanted, float scale) {
  constexpr float kLargest = 1.3f;
  wanted->SetCurrentState(isAnyWanted ? "Often" : "Once");
  rivalsText->object->SetActive(others > 0);
  // This order counts, too: with 2 others the text gets 3. Without others it stays hidden.
  rivalsText->Set(LanguageHelper::Format("order_rivals", others + 1));
  // Takes back what the cell's scale has beyond 1.3: in a cell of scale 2 the text gets 0.65 and
  // appears at 1.3. Up to 1.3 it simply grows along.
  rivalsText->object->SetLocalScale(std::min(kLargest / scale, 1.f));
}

}  // namespace game
