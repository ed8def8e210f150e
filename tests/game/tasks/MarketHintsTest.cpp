// A full barn and earnings that wait lead the player to the market.
#include <gtest/gtest.h>

#include "game/map/UserResourceManager.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/StashUpTipDialog.h"
#include "server/features/Market.h"
#include "server/neighbours/Habits.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

TEST(MarketHintsTest, AFullBarnAndEarningsLeadToTheStall) {
  TaskFarm farm(12);
  server::QuietenNeighbours(farm.test.server.realm);
  for (const ItemConf& material : GameManager::StashModule().GetUpgradeCost(StashType::Crop))
    farm.SetCount(material.id, 0);
  farm.SetCount(kWheat, GameManager::StashModule().GetCurLevelMaxCapacity(StashType::Crop));
  farm.Go(TaskType::CropTradingAdd);
  EXPECT_TRUE(farm.ArrowIsOn("TradingDialog/own/0"));
  Album::Add("market-hint");

  farm.Tap("TradingDialog/own/0/onClickButton");
  farm.Tap("AddGoodsDialog/addGoodBtn");
  farm.Tap("TradingDialog/CloseButton");
  EXPECT_EQ(farm.PlaceOf(TaskType::ReceiveTrading), -1);
  farm.OnServer([](server::Player& player) {
    server::Sell(player.realm, player.Edit<server::Stall>().places[0], 90002);
  });
  farm.Go(TaskType::ReceiveTrading);
  EXPECT_TRUE(farm.ArrowIsOn("TradingDialog/own/0"));
  farm.Tap("TradingDialog/own/0/onClickButton", 2);
  EXPECT_EQ(farm.PlaceOf(TaskType::ReceiveTrading), -1);
  EXPECT_EQ(farm.Differences(), "");
}

TEST(MarketHintsTest, WhoHasNoRoomIsLedToTheWorkshopThatUsesUpMostOfWhatLiesThere) {
  TaskFarm farm(12);
  farm.SetCount(kWheat, 900);
  StashUpTipDialog::ShowDialog(StashType::Crop);
  farm.test.Play(1);
  farm.Picture("no-room");
  const std::string advice = farm.person.Read("StashUpTipDialog/desc");
  EXPECT_TRUE(advice.starts_with("Nobody waits for wheat ×")) << advice;
  EXPECT_NE(advice.find(", which your "), std::string::npos) << advice;
  farm.Tap("StashUpTipDialog/use", 2);
  EXPECT_TRUE(farm.ArrowIsOn("ProductDialog/products"));
}

}  // namespace
}  // namespace game
