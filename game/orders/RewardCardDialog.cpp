/*
 * Deals a ship's rewards as cards, turns them one after the other and hands them over on closing.
 * ShowStart deals and then shows the tip; Dismiss moves on from there to TurnCards and at last to
 * closing. Which of the tip and the collect button is active tells how far it has come. A tap on a
 * card can lead to Dismiss as well.
 */
#include "game/orders/RewardCardDialog.h"

#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/orders.pb.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

VIEW(RewardCardDialog, UI::Dialog)
VIEW(RewardPopBubble, View)

namespace {

constexpr float kNextTurns = 0.35f;  // seconds after the one before

}  // namespace

void RewardCardDialog::ShowStart() {
  float delay = CardItem::kBetweenDeals;
  cardList.Show(dialogContext.rewards, [&](CardItem& card, ItemConf reward) {
    card.object->name = fmt::format("card{}", card.object->SiblingIndex());
    card.RefreshData(reward);
    // Raised before use: the first card comes after two steps, the third after four, and the tip
    // one step after the last card.
    card.Deal(delay += CardItem::kBetweenDeals);
    card.drawButton->onClick.Add([this] {
      if (!TakesTapBeside()) Dismiss();
    });
  });
  Invoke(delay + CardItem::kBetweenDeals, [this] {
    tip->SetActive(true);
    // An early tap counts now. Without rewards there are no cards to tap, so it goes on by itself.
    if (isAwaited_ || dialogContext.rewards.empty()) Dismiss();
  });
}

void RewardCardDialog::TurnCards() {
  tip->SetActive(false);
  float delay = 0;
  for (CardItem* card : cardList.All()) {
    Reveal(delay, [card] { card->TurnOverCard(); });
    delay += kNextTurns;
  }
  // The loop leaves delay one turn too far: three cards turn at 0, 0.35 and 0.7, and it ends at
  // 1.05.
  Reveal(delay - kNextTurns + CardItem::kSparkles + kAdmired,
         [this] { collectBtn->object->SetActive(true); });
}

void RewardCardDialog::Dismiss() {
  if (collectBtn->object->ActiveSelf()) return Close();
  tip->ActiveSelf() ? TurnCards() : void(isAwaited_ = true);
}

void RewardCardDialog::CloseStart() {
  Keep({.itemList = dialogContext.rewards,
        .addData = OrderManager::IsBeingLoaded(dialogContext.orderId) ? AddData::Later : AddData::Done},
       *cardList->object);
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

}  // namespace game
