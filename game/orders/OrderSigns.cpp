/*
 * Ties two buildings to the state of their orders. Bring registers a sign for each with the bubble
 * module: a question, answered by IsReady, and a callback that draws the answer. Both callbacks
 * end in Show, which passes the one answer to the bubble, the home screen and the event bus, so
 * that these agree. Readiness is worked out from the order lists and the player's stock when
 * asked, and isn't kept here.
 */
#include "game/orders/OrderSigns.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "game/orders/OrderBoard.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

void Show(Object& building, OrderType type, bool isReady) {
  const bool isPlane = type == OrderType::Plane;
  GameManager::BubbleModule().ShowReady(building, isReady, isPlane ? "cart" : "ship");
  // There may be no home screen at the moment. The bubble before it and the events after it don't
  // depend on one.
  if (PlayerUI* screen = Run::Get<TheUI>().Screen()) screen->SetOrderMarking(type, isReady);
  PlayerUI::SendPlayerButtonEffectEvent(
      isPlane ? PlayerUIButtonEffect::TraderFlash : PlayerUIButtonEffect::HarborFlash, isReady);
  Publish(RefreshOrderInfoForAssetUpdata{building.Get<Craftable>()->uid});
}

}  // namespace

void OrderSigns::Bring() {
  BubbleModule& bubbles = GameManager::BubbleModule();
  bubbles.AddSign({kFreightStation, [] { return IsReady(OrderType::Plane); },
                   [](Object& post, bool isReady) { Show(post, OrderType::Plane, isReady); }});
  bubbles.AddSign({kHarbor, [] { return IsReady(OrderType::Train); },
                   [](Object& harbor, bool isReady) {
                     // IsReady doesn't ask whether the harbor is open, so a closed one is kept
                     // quiet here.
                     if (IsOpen(UnlockModuleType::Harbor)) Show(harbor, OrderType::Train, isReady);
                   }});
}

bool OrderSigns::IsReady(OrderType type) {
  return std::ranges::any_of(
      GameManager::OrderManager().GetOrderList(type), [type](const ws::UserOrderInfo* order) {
        return type == OrderType::Plane ? OrderBoard::OrderIsSend(*order) : HasWork(*order);
      });
}

bool OrderSigns::HasWork(const ws::UserOrderInfo& ship) {
  const auto canLoad = [](const ws::OrderSlotInfo& crate) {
    // Crates are compared with the stock one by one: with 5 of an item, two crates of 4 both pass,
    // which is enough to know that something can be loaded.
    return !IsFilled(StateOf(crate)) &&
           GameManager::PlayerData().GetItemNum(crate.itemid()) >= crate.itemnum();
  };
  // A full ship has no crate left that canLoad accepts, so it has to be asked for separately.
  return !IsAtSea(ship) && (IsFull(ship) || std::ranges::any_of(ship.slots(), canLoad));
}

}  // namespace game
