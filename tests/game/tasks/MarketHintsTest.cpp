// A full barn and earnings that wait lead the player to the market.
#include <gtest/gtest.h>

#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/player/warehouse/StashModule.h"
#include "game/tasks/TaskButton.h"
#include "server/features/Market.h"
#include "server/neighbours/Habits.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

// The hint has to hold at both ends: goods that need selling lead to the stall, and so does money
// waiting there.
TEST(MarketHintsTest, AFullBarnAndEarningsLeadToTheStall) {
  TaskFarm farm(12);
  server::QuietenNeighbours(farm.test.server.realm);
  // Without these materials the crop store can't be enlarged, so selling is the way left to make
  // room.
  for (const ItemConf& material : GameManager::StashModule().GetUpgradeCost(StashType::Crop))
    farm.SetCount(material.id, 0);
  farm.SetCount(kWheat, GameManager::StashModule().GetCurLevelMaxCapacity(StashType::Crop));
  farm.Go(TaskType::CropTradingAdd);
  EXPECT_TRUE(farm.ArrowIsOn("TradingDialog/own/0"));
  Album::Add("market-hint");

  farm.Tap("TradingDialog/own/0/onClickButton");
  farm.Tap("AddGoodsDialog/addGoodBtn");
  farm.Tap("TradingDialog/CloseButton");
  // PlaceOf gives -1 for a task that isn't listed: goods on offer alone bring no earnings to
  // fetch.
  EXPECT_EQ(farm.PlaceOf(TaskType::ReceiveTrading), -1);
  // The sale happens straight on the server, so the client learns of it only during the play that
  // follows.
  farm.OnServer([](server::Player& player) {
    server::Sell(player.realm, player.Edit<server::Stall>().places[0], 90002);
  });
  farm.test.Play(2);
  const auto saysSo = [](const auto& row) {
    return row->taskText->text == LanguageHelper::Text("TaskTypeReceiveTrading");
  };
  EXPECT_TRUE(std::ranges::any_of(TaskButton::Instance()->rows, saysSo)) << "on the home screen";
  farm.Go(TaskType::ReceiveTrading);
  EXPECT_TRUE(farm.ArrowIsOn("TradingDialog/own/0"));
  farm.Tap("TradingDialog/own/0/onClickButton", 2);
  // Collecting the money has to take the hint away again.
  EXPECT_EQ(farm.PlaceOf(TaskType::ReceiveTrading), -1);
  EXPECT_EQ(farm.Differences(), "");
}

}  // namespace
}  // namespace game
