// The player's market stall.
#include "game/orders/TradeModule.h"
#include "game/shell/GameManager.h"
#include "server/features/Market.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

void Add(Facts& facts, int id, int state, int item, int count, int price) {
  if (state == 0) item = count = price = 0;
  facts.Add("stall {}: state {}, {} of {} for {}", id, state, count, item, price);
}

void OfClient(Facts& facts) {
  for (const TradingData& slot : GameManager::TradeModule().GetTradingPanelData())
    if (slot.state != TradingItemState::UnLockState)
      Add(facts, slot.slotIndex, int(slot.state), slot.itemId, slot.sellSum, slot.sellPrice);
}

void OfServer(server::Player& player, Facts& facts) {
  for (const server::Listing& place : player.Get<server::Stall>().places)
    Add(facts, place.id, int(place.state), place.item, place.count, place.price);
}

const FeatureFixture kMarket({.ofClient = OfClient, .ofServer = OfServer});

}  // namespace
}  // namespace game
