// The player's market stall.
#include "game/orders/TradeModule.h"
#include "game/shell/GameManager.h"
#include "server/features/Market.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Both sides write through this function, so equal places give equal lines.
void AddPlace(Facts& facts, int id, int state, int item, int count, int price) {
  // An empty place may still hold numbers from its last goods, which must not count as a
  // difference.
  if (state == 0) item = count = price = 0;
  facts.Add("stall {}: state {}, {} of {} for {}", id, state, count, item, price);
}

// Slots in UnLockState are skipped here, while the server's list below is written whole.
void StallOfClient(Facts& facts) {
  for (const TradingData& slot : GameManager::TradeModule().GetTradingPanelData())
    if (slot.state != TradingItemState::UnLockState)
      AddPlace(facts, slot.slotIndex, int(slot.state), slot.itemId, slot.sellSum, slot.sellPrice);
}

void StallOfServer(server::Player& player, Facts& facts) {
  for (const server::Listing& place : player.Get<server::Stall>().places)
    AddPlace(facts, place.id, int(place.state), place.item, place.count, place.price);
}

// Nothing here uses it by name: its constructor takes both functions.
const FeatureFixture kMarket({.ofClient = StallOfClient, .ofServer = StallOfServer});

}  // namespace
}  // namespace game
