#include "game/orders/OrderCell.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "game/items/ItemCells.h"
#include "game/orders/OrderBoard.h"
#include "game/player/bars/AwaitedPay.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/social/SocialViews.h"

namespace game {

VIEW(OrderCell, View)
VIEW(OrderCellItem, View)
VIEW(TradingItemBubble, View)

void OrderCell::RefreshOrderSlotinfo(const ws::UserOrderInfo& order, OrderPanelType page, bool isChosen) {
  next_ = nullptr;
  if (order.orderid() == 0) return Leave();
  if (isLeaving_) {
    next_ = [this, order, page, isChosen] { RefreshOrderSlotinfo(order, page, isChosen); };
    return;
  }
  if (std::exchange(isGone_, false)) Tween::Scale(object, 1, 0.25f, {.ease = Ease::OutBack});
  const bool isOwn = page == OrderPanelType::Self, isHelped = IsHelped(StateOf(order));
  // Who was faster than the player isn't known before the server has told it.
  look->SetCurrentState(isHelped && order.has_userinfo() ? "Helped"
                        : isOwn && Waits(order)          ? "Waiting"
                                                         : "Reward");
  choice->SetCurrentState(isChosen ? "Chosen" : "Normal");
  finishIcon->SetActive(isHelped || (isOwn && OrderBoard::OrderIsSend(order)));
  requestTag->SetActive(HelpStateOf(order) == OrderHelpState::RequestedHelp);
  mailTag->object->SetActive(isOwn && HelpStateOf(order) == OrderHelpState::ReapHelp);
  activityTag->SetActive(IsActivityOrder(order.diff()));

  const int score = IsActivityOrder(order.diff()) ? kIsLandPowerKey : kExpKey;
  kinds->SetCurrentState(std::clamp(order.slots_size(), 1, 3) - 1);
  for (int i = 0; i < std::ssize(goodsIcons); ++i) {
    const Part<Image>& icon = goodsIcons[size_t(i)];
    icon->object->SetActive(i < order.slots_size());
    if (i < order.slots_size()) icon->sprite = ItemArt::GetItemSprite(order.slots(i).itemid());
  }
  coinText->Set(std::to_string(CountOf(kCoinKey, order.orderreward())));
  const int points = CountOf(score, order.orderreward());
  scoreIcon->object->SetActive(points > 0);  // at the highest level all of it is coins
  scoreIcon->sprite = ItemArt::GetItemSprite(score);
  exText->Set(points > 0 ? std::to_string(points) : "");
  const ItemConf more = ExtraOf(order);
  extra->SetCurrentState(more.id ? "Some" : "None");
  extraIcon->sprite = ItemArt::GetItemSprite(more.id);
  extraText->Set(std::to_string(more.num));
  avatarIcon->sprite = FaceOf(order.userinfo());
  personNameText->Set(NicknameOf(order.userinfo()));
}

void OrderCell::Leave() {
  if (std::exchange(isGone_, true)) return;
  isLeaving_ = true;
  choice->SetCurrentState("Normal");
  Forget(MakeRoom(Life()));
}

// Its pay takes its place, and two things that move at once would be too much.
Task<> OrderCell::MakeRoom(std::stop_token stop) {
  constexpr float kSeconds = 0.25f;
  co_await Tween::Scale(object, 0, kSeconds, {.ease = Ease::InBack}).End(stop);
  while (object->GetExact<AwaitedPay>() || Run::Get<ResourceAnimController>().LandsIn() > 0)
    co_await NextFrame(stop);
  isLeaving_ = false;
  if (next_) std::exchange(next_, nullptr)();
}

void OrderCell::Shake() {
  if (isGone_) return;
  Tween::KillAll(object);
  object->SetLocalScale(1);
  Tween::PunchScale(object, Vec3(0.05f), 0.2f, 2);
}

void OrderCellItem::RefreshCellItem(ItemConf needed, int available, OrderPanelType page) {
  icon->sprite = ItemArt::GetItemSprite(needed.id);
  itemNumText->Set(HeldOfNeeded(available, needed.num));
  sureBtn->SetActive(available >= needed.num);
  cell->interactable = page == OrderPanelType::Self;
  cell->onClick.Set(
      [this, itemId = needed.id] { CommonBaseBubble::Open<TradingItemBubble>(*object, itemId); });
}

}  // namespace game
