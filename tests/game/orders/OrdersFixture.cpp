// The orders, and the track of the harbor.
#include "game/events/ProgDataModule.h"
#include "game/orders/OrderManager.h"
#include "game/shell/GameManager.h"
#include "server/features/Orders.h"
#include "server/features/Tracks.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Renders the client's and the server's account of the same orders as lines of text that can be
// compared. OrdersOfClient reads the trains and planes out of the game's managers, OrdersOfServer
// asks the server code for its list, and both pass each order through AddOrder, so the wording is
// the same on either side. Equip prepares the player's board beforehand.
void AddOrder(Facts& facts, const ws::UserOrderInfo& order) {
  // Reduced to whether a finish time is set, so two clocks that differ by a second make no
  // difference here.
  facts.Add("order {}: state {}, waits {}", order.orderid(), order.state(), order.finishtime() != 0);
  for (int i = 0; const ws::OrderSlotInfo& slot : order.slots())
    facts.Add("order {} slot {}: {} of {}, state {}", order.orderid(), i++, slot.itemnum(), slot.itemid(),
              slot.state());
}

void OrdersOfClient(Facts& facts) {
  for (const OrderType type : {OrderType::Train, OrderType::Plane})
    for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(type))
      AddOrder(facts, *order);
  facts.Add("crates today: {}", GameManager::ProgDataModule().GetProgDataItem(ProgKey::planeTask).prog);
}

void OrdersOfServer(server::Player& player, Facts& facts) {
  Repeated<ws::UserOrderInfo> orders;
  server::ListOrders(player, orders);
  for (const ws::UserOrderInfo& order : orders) AddOrder(facts, order);
  facts.Add("crates today: {}", server::TrackProgress(player, "planeTask"));
}

// Replaces the orders of the time when the island was still growing: they ask for too little.
void Equip(server::Player& player, int) {
  // Has to come before FillBoard, or the new orders would be erased too.
  player.Edit<server::Orders>().all.clear();
  server::FillBoard(player);
}

const FeatureFixture kOrders({.equip = Equip, .ofClient = OrdersOfClient, .ofServer = OrdersOfServer});

}  // namespace
}  // namespace game
