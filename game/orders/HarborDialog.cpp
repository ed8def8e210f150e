/*
 * Shows the ships at their berths, the player's own or those from the help list. ShowStart sets up
 * the parts for the own page, then listens to the berths, the orders, the help panel and the
 * player's data, which all lead to SetTrainInfo. That hands the current list to the berths again.
 * IsCanOnClick asks the berths whether a ship is being sent, and both Update and Dismiss wait for
 * that.
 */
#include "game/orders/HarborDialog.h"

#include "engine/ui/Box.h"
#include "game/base/kits/ScreenKit.h"
#include "game/items/CommonItemBubble.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/TrainWindowModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(HarborDialog, UI::Dialog, "TrainWindow")

void HarborDialog::ShowStart() {
  page->SetCurrentState(dialogContext.pageType);
  buffShip->SetActive(
      IsOwn() && GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::GoldenPassModule));
  if (IsOwn()) ShowOwnPage();
  for (HarborItem* berth : harborItems)
    subscriptions_ += berth->onChange.Subscribe([this] { SetTrainInfo(); });
  Listen<ws::UserOrderInfo>([this] { SetTrainInfo(); });
  Listen<OrderHelpPanelChange>([this] { SetTrainInfo(); });
  Listen<PlayerDataChangeEvent>([this] { SetTrainInfo(); });
  SetTrainInfo();
}

void HarborDialog::ShowOwnPage() {
  OrderManager::TakeInFor(GameManager::OrderManager().OpenOrders());
  GameManager::NewGuideModule().EndGuide(GuideTypeForHarborNew);  // whichever way led here
  Box& chests = *Box::Of(progRewardPanel->object);
  // Only the horizontal place depends on the screen: longDistance above kLongScreen, else
  // shortDistance.
  chests.SetPosition({ScreenKit::GetAspectRatio() > ScreenKit::kLongScreen ? longDistance : shortDistance,
                      chests.Position().y});
  progRewardPanel->RefreshChestSlider(ProgKey::planeTask);
  dayTaskTimeText->UntilMidnight();
  Run::Get<ResourceAnimController>().LandAt(kMaterialCoinKey, *buildCoin->object);
  buildCoin->onClick.Add([this] {
    CommonBaseBubble::Open<CommonItemBubble>(*buildCoin->object, kMaterialCoinKey,
                                             CommonBaseBubble::Side::Down);
  });
}

void HarborDialog::SetTrainInfo() {
  const OrderList ships = IsOwn() ? GameManager::OrderManager().GetOrderList(OrderType::Train)
                                  : GameManager::OrderHelpModule().GetHelpOrderList(OrderType::Train);
  // A berth gets the whole list together with its own index.
  for (size_t i = 0; i < harborItems.size(); ++i)
    harborItems[i]->SetHarborItemState(ships, int(i), dialogContext.pageType);
}

// What a ship brings is the player's as it leaves. Here it counts once they have turned its cards.
void HarborDialog::Update() {
  GameManager::OrderManager().CancelUnlockRedPoint();  // here the player sees the ship that they may buy
  // Tested in Update, so the new number appears by itself once the ships, the train window's
  // animation and the card dialog are done. Until then the old text stays.
  const bool areCardsTurned = IsCanOnClick() && !GameManager::TrainWindowModule().IsAnim() &&
                              !GameManager::UIModule().IsDialogOpen("RewardCardDialog");
  if (areCardsTurned)
    buildCoinText->Set(std::to_string(GameManager::PlayerData().CurrencyTypeMaterialCoin()));
}

// True only if no berth is playing its sending animation.
bool HarborDialog::IsCanOnClick() const {
  return std::ranges::none_of(harborItems,
                              [](const HarborItem* berth) { return berth->SendAnimPlayState(); });
}

void HarborDialog::Dismiss() {
  // A wish to close during that animation is dropped, not kept for later, so the player has to ask
  // again.
  if (IsCanOnClick()) Close();
}

void HarborDialog::CloseStart() {
  // Runs for all the berths as the window starts to close, whichever way it was closed.
  for (HarborItem* berth : harborItems) berth->RunShip();
}

}  // namespace game
