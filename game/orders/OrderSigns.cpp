#include "game/orders/OrderSigns.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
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
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

bool IsHeld(const ws::OrderSlotInfo& slot) {
  return GameManager::PlayerData().GetItemNum(slot.itemid()) >= slot.itemnum();
}

bool IsAny(OrderType type, bool (*canSend)(const ws::UserOrderInfo&)) {
  return std::ranges::any_of(GameManager::OrderManager().GetOrderList(type),
                             [&](const ws::UserOrderInfo* order) { return canSend(*order); });
}

void Show(Object& building, OrderType type, bool isReady) {
  const bool isPlane = type == OrderType::Plane;
  GameManager::BubbleModule().ShowReady(building, isReady, isPlane ? "cart" : "ship");
  if (PlayerUI* screen = Run::Get<TheUI>().Screen()) screen->SetOrderMarking(type, isReady);
  PlayerUI::SendPlayerButtonEffectEvent(
      isPlane ? PlayerUIButtonEffect::TraderFlash : PlayerUIButtonEffect::HarborFlash, isReady);
  Publish(RefreshOrderInfoForAssetUpdata{building.Get<Craftable>()->uid});
}

}  // namespace

void OrderSigns::Bring() {
  BubbleModule& bubbles = GameManager::BubbleModule();
  bubbles.AddSign({kFreightStation, [] { return IsAny(OrderType::Plane, IsCanSubmit); },
                   [](Object& post, bool isReady) { Show(post, OrderType::Plane, isReady); }});
  bubbles.AddSign({kHarbor, [] { return IsAny(OrderType::Train, IsCanLoad); },
                   [](Object& harbor, bool isReady) {
                     if (IsOpen(UnlockModuleType::Harbor)) Show(harbor, OrderType::Train, isReady);
                   }});
}

bool OrderSigns::IsCanSubmit(const ws::UserOrderInfo& plane) {
  const bool isThere = plane.finishtime() == 0 || plane.finishtime() < DateUtil::NewDate();
  return isThere && std::ranges::all_of(plane.slots(), IsHeld);
}

bool OrderSigns::IsCanLoad(const ws::UserOrderInfo& ship) {
  enum { kOpen = 0, kHelpAskedFor = 3 };  // all others are loaded
  return ship.finishtime() <= DateUtil::NewDate() &&
         std::ranges::any_of(ship.slots(), [](const ws::OrderSlotInfo& slot) {
           return (slot.state() == kOpen || slot.state() == kHelpAskedFor) && IsHeld(slot);
         });
}

}  // namespace game
