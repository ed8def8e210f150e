#include "game/orders/RewardCardDialog.h"

#include "game/items/ItemCells.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/orders.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

VIEW(CardItem, View)
VIEW(RewardCardDialog, UI::Dialog)
VIEW(RewardPopBubble, View)

namespace {

constexpr float kIntervalTime = 0.08f;  // between two cards that are dealt
// From the tap on a card until it lands, until it sparkles, and from then until it counts as seen.
constexpr float kLands = 0.6f, kSparkles = 0.834f, kAdmired = 0.3f;
constexpr float kNextTurns = 0.35f;

}  // namespace

// --- A card ---

void CardItem::RefreshData(ItemConf reward) {
  cardItemIcon->sprite = ItemArt::GetItemSprite(reward.id);
  cardItemName->Set(ItemInfo::GetNameByUnitId(reward.id));
  cardItemCount->Set(std::to_string(reward.num));
}

void CardItem::Deal(float delay) {
  Invoke(delay, [this] {
    isDealt_ = true;
    turnOverCardAnim->Play("Deal");
  });
}

void CardItem::TurnOverCard(std::function<void()> onSeen) {
  turnOverCardAnim->onCall.Set(
      [this](const std::string&) { back->SetActive(false), content->SetActive(true); });
  turnOverCardAnim->SetTrigger("TurnOverCard");
  Run::Get<TheCamera>().ShakeCamera(kLands * 1000);
  Invoke(kSparkles, [this] { cardItemVFX->Burst(); });
  Invoke(kSparkles + kAdmired, std::move(onSeen));
}

// --- The table ---

void RewardCardDialog::ShowStart() {
  for (const ItemConf& reward : dialogContext.rewards) {
    auto* card = Run::Get<Views>().Open<CardItem>(cardList);
    if (!card) break;
    card->object->name = fmt::format("card{}", cardItems_.size());
    cardItems_.emplace_back(card);
    card->RefreshData(reward);
    card->Deal(kIntervalTime * float(cardItems_.size() + 1));
    card->drawButton->onClick.Add([this] { TurnNext(); });
  }
  ShowWayOut();
  Invoke(kIntervalTime * float(cardItems_.size() + 2), [this] { ShowWayOut(); });
}

void RewardCardDialog::TurnNext() {
  if (turnedCards_ == cardItems_.size() || !cardItems_[turnedCards_]->IsDealt()) return;
  cardItems_[turnedCards_++]->TurnOverCard([this] { ++seenCards_, ShowWayOut(); });
  Invoke(kNextTurns, [this] { TurnNext(); });
  ShowWayOut();
}

void RewardCardDialog::ShowWayOut() {
  tip->SetActive(turnedCards_ < cardItems_.size() && cardItems_.back()->IsDealt());
  collectBtn->object->SetActive(seenCards_ == cardItems_.size());
}

void RewardCardDialog::Dismiss() { seenCards_ == cardItems_.size() ? Close() : TurnNext(); }

void RewardCardDialog::CloseStart() {
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = dialogContext.rewards,
       .addData = OrderManager::IsBeingLoaded(dialogContext.orderId) ? AddData::Later : AddData::Done,
       .startObject = cardList});
  // The tutorial doesn't keep the player waiting for their first ship. Once it is over, the time has its
  // price.
  GuideModule& guide = GameManager::GuideModule();
  if (!dialogContext.isGuide || !guide.IsInGuide()) return;
  if (const ws::UserOrderInfo* ship = GameManager::OrderManager().GetOrderById(dialogContext.orderId);
      ship && Waits(*ship))
    GameManager::BuildTimeManager().ConsumeGemForTime(TimePurchaseType::Order, kHarbor,
                                                      float(SecondsLeft(*ship)), ship->orderid(), 0);
  guide.PlayNextGuide();
}

void RewardPopBubble::SetBubbleData(const std::vector<ItemConf>& rewardList) {
  for (const ItemConf& reward : rewardList)
    if (auto* cell = Run::Get<Views>().Open<CommonRewardItem>(popContent))
      cell->SetRewardItemInfo(reward.id, reward.num);
}

}  // namespace game
