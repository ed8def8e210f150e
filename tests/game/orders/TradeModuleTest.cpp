// What the game keeps of the market, by the server's messages alone.
#include "game/orders/TradeModule.h"

#include <gmock/gmock.h>

#include "engine/core/EventBus.h"
#include "tests/game/UseConfig.h"

namespace game {
namespace {

// The places go into the message in the order given and nothing is sorted here, so the test
// decides how the server lists them.
ws::PushUserTradeInfo Stall(const std::vector<std::pair<int, TradingItemState>>& places) {
  ws::PushUserTradeInfo stall;
  for (const auto& [id, state] : places) {
    ws::TradeData& place = *stall.add_data()->mutable_usertradedata();
    place.set_id(id);
    place.set_status(int(state));
  }
  return stall;
}

std::vector<int> Ids(const TradeModule& market) {
  std::vector<int> ids;
  for (const TradingData& slot : market.GetTradingPanelData()) ids.push_back(slot.slotIndex);
  return ids;
}

class TradeModuleTest : public testing::Test {
 protected:
  engine::Run run_;
  TradeModule market_;
};

TEST_F(TradeModuleTest, SoldGoodsComeFirstAndWhatCanBeBoughtLast) {
  using enum TradingItemState;
  market_.AcceptingPlayerProductInfo(
      Stall({{5, SoldState}, {3, EmptyState}, {4, SellingState}, {2, SellingState}}));
  // Four places were sent and two calls follow, yet five ids are expected: 6, one above the
  // highest id sent, appears once.
  market_.AddTradeSlot();
  market_.AddTradeSlot();
  // 5 is sold; 4 and 2 are both on sale and keep the order of the message, not that of their ids;
  // the empty 3 comes before the added 6.
  EXPECT_THAT(Ids(market_), testing::ElementsAre(5, 4, 2, 3, 6));
}

}  // namespace
}  // namespace game
