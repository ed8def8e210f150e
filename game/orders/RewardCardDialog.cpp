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

constexpr float kIntervalTime = 0.08f;              // between two cards that are dealt
constexpr float kLands = 0.6f, kSparkles = 0.834f;  // after it is turned
constexpr float kNextTurns = 0.35f;

}  // namespace

// --- A card ---

void CardItem::RefreshData(ItemConf reward) {
  Box::Of(object)->about = reward.id;
  cardItemIcon->sprite = ItemArt::GetItemSprite(reward.id);
  cardItemName->Set(ItemInfo::GetNameByUnitId(reward.id));
  cardItemCount->Set(std::to_string(reward.num));
}

void CardItem::Deal(float delay) {
  Invoke(delay, [this] { turnOverCardAnim->Play("Deal"); });
}

void CardItem::TurnOverCard() {
  turnOverCardAnim->onCall.Set(
      [this](const std::string&) { back->SetActive(false), content->SetActive(true); });
  turnOverCardAnim->SetTrigger("TurnOverCard");
  Run::Get<TheCamera>().ShakeCamera(kLands * 1000);
  Invoke(kSparkles, [this] { cardItemVFX->Burst(); });
}

// --- The table ---

void RewardCardDialog::ShowStart() {
  float delay = kIntervalTime;
  for (const ItemConf& reward : dialogContext.rewards) {
    auto* card = Run::Get<Views>().Open<CardItem>(cardList);
    if (!card) break;
    card->object->name = fmt::format("card{}", cardList->Children().Count() - 1);
    card->RefreshData(reward);
    card->Deal(delay += kIntervalTime);
    card->drawButton->onClick.Add([this] {
      if (!TakesTapBeside()) Dismiss();
    });
  }
  Invoke(delay + kIntervalTime, [this] {
    tip->SetActive(true);
    if (isAwaited_ || dialogContext.rewards.empty()) Dismiss();
  });
}

void RewardCardDialog::TurnCards() {
  tip->SetActive(false);
  float delay = 0;
  for (CardItem* card : cardList->GetAllInChildren<CardItem>()) {
    Reveal(delay, [card] { card->TurnOverCard(); });
    delay += kNextTurns;
  }
  Reveal(delay - kNextTurns + kSparkles + kAdmired, [this] { collectBtn->object->SetActive(true); });
}

void RewardCardDialog::Dismiss() {
  if (collectBtn->object->ActiveSelf()) return Close();
  tip->ActiveSelf() ? TurnCards() : void(isAwaited_ = true);
}

void RewardCardDialog::CloseStart() {
  Keep({.itemList = dialogContext.rewards,
        .addData = OrderManager::IsBeingLoaded(dialogContext.orderId) ? AddData::Later : AddData::Done},
       *cardList);
  PrizeDialog::CloseStart();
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
      cell->SetRewardItemInfo(reward);
}

}  // namespace game
