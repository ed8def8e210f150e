/*
 * Checks how the player's counts are put together from what the server says and what the client
 * has gained or spent since. Gains enter through AddPlayerResources, payments through SubItem and
 * SubItems, and the server's totals through SetItems or as a whole state raised on
 * BuildDataManager. Underway holds the local changes that the server hasn't been told, and a later
 * total is corrected by them; a test empties it to say that the server knows. The last test checks
 * in which store an item is counted.
 */
#include "game/player/NewPlayerData.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/config/ConfigModule.h"
#include "game/map/BuildDataManager.h"
#include "game/net/Underway.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/tasks/PushUpdateTask.h"
#include "tests/game/UseConfig.h"

namespace game {
namespace {

class PlayerDataTest : public testing::Test {
 protected:
  PlayerDataTest() {
    GameManager::ConfigModule().Init();
    player.Init();
  }
  // Declared first, hence built before the members below and destroyed after them.
  engine::Run run;
  LogCapture log;
  NewPlayerData& player = GameManager::PlayerData();
};

TEST_F(PlayerDataTest, WhatThePlayerDoesCountsAtOnceUntilTheServerSpeaks) {
  player.SetItems({{kCoinKey, 50}, {kWheat, 5}, {kEgg, 2}});
  // Wheat is listed twice and both entries count: 5 + 2 + 3 = 10. The 9 stars leave Exp() at 0,
  // since experience waits for the server, and a building is read back with GetBuildTakeInNum.
  player.AddPlayerResources({.itemList = {{kWheat, 2}, {kWheat, 3}, {kExpKey, 9}, {kBakery, 1}}});
  EXPECT_EQ(player.GetItemNum(kWheat), 10);
  EXPECT_EQ(player.Exp(), 0);
  EXPECT_EQ(player.GetBuildTakeInNum(kBakery), 1);

  // A payment is made as a whole or not at all: 3 eggs are asked of 2, so the 20 coins that are
  // there stay too. Entries of the same item are summed, 30 + 30 against 50, and a negative price
  // is refused.
  EXPECT_FALSE(player.SubItems({{kCoinKey, 20}, {kEgg, 3}}));
  EXPECT_FALSE(player.SubItems({{kCoinKey, 30}, {kCoinKey, 30}})) << "each is there, but not both";
  EXPECT_FALSE(player.SubItem(kCoinKey, -5));
  EXPECT_EQ(player.Coin(), 50);
  EXPECT_TRUE(player.SubItems({{kCoinKey, 50}, {kWheat, 1}}));
  EXPECT_EQ(player.Coin(), 0);

  // The server's 4 knows nothing of the 5 wheat gained and the 1 spent, so they are put on top of
  // it: 8. Once Underway is empty, the same message means just 4.
  player.SetItems({{kWheat, 4}});
  EXPECT_EQ(player.GetItemNum(kWheat), 4 + 5 - 1) << "the server hasn't been told";
  run.Get<Underway>() = {};  // now the server has been told
  player.SetItems({{kWheat, 4}});
  EXPECT_EQ(player.GetItemNum(kWheat), 4);
  // The second and third messages name wheat alone, so the eggs keep their count: SetItems changes
  // what it lists and leaves the rest.
  EXPECT_EQ(player.GetItemNum(kEgg), 2);
}

TEST_F(PlayerDataTest, ARewardCountsOnceWhetherItsTotalComesFirstOrLast) {
  const ResourcesAddEvent granted{.itemList = {{kCoinKey, 30}, {kBakery, 1}}, .addData = AddData::Done};
  // AddData::Done marks a reward that the server has counted already: the 80 coins include the 30,
  // and the bakery in store is the one granted.
  player.SetItems({{kCoinKey, 80}, {kBakery, 1}});
  player.AddPlayerResources(granted);
  EXPECT_EQ(player.Coin(), 80);
  EXPECT_EQ(player.GetBuildTakeInNum(kBakery), 1);

  // Now the reward comes before its total. The 110 must stand as they are; with the 30 added once
  // more they would be 140.
  player.AddPlayerResources(granted);
  player.SetItems({{kCoinKey, 110}});
  EXPECT_EQ(player.Coin(), 110);

  player.AddPlayerResources({.itemList = granted.itemList, .webSendCallBack = [] {}});
  EXPECT_EQ(player.Coin(), 140) << "what is only asked for now counts at once";
}

TEST_F(PlayerDataTest, TheStateAtTheSignInFillsCountsAndStores) {
  std::vector<TaskType> tasks;
  int changes = 0;
  const auto onTasks =
      Subscribe<PushUpdateTask>([&](const PushUpdateTask& event) { tasks = event.taskTypes; });
  const auto onChange = Subscribe<PlayerDataChangeEvent>([&](const auto& event) { changes += event.isSet; });

  ws::GetUserAssetResp state;
  // A state without level info is logged and raises no PlayerDataChangeEvent with isSet.
  run.Get<BuildDataManager>().onGetUserAssetsAction.Raise(state);
  EXPECT_TRUE(log.Has("LevelInfo is null"));
  EXPECT_EQ(changes, 0);

  state.mutable_levelinfo()->set_userlevel(7);
  state.mutable_levelinfo()->set_userexp(900);
  (*state.mutable_unitstore())[kBakery] = 2;
  *state.add_resourcelist() = ws::CommonItem({.itemid = kCoinKey, .itemnumber = 30});
  run.Get<BuildDataManager>().onGetUserAssetsAction.Raise(state);
  EXPECT_EQ(player.Level(), 7);
  EXPECT_EQ(player.Exp(), 900);
  EXPECT_EQ(player.Coin(), 30);
  EXPECT_EQ(player.GetBuildTakeInNum(kBakery), 2);
  EXPECT_EQ(changes, 1);
  using enum TaskType;
  // Each event overwrites the list, so the six kinds have to come together in the last one.
  EXPECT_THAT(tasks, testing::UnorderedElementsAre(NewBuild, NewProduct, NpcUnlock, AreaUnlock,
                                                   NewOrderComplete, NewProductComplete));
}

TEST_F(PlayerDataTest, EveryItemLiesInOneWarehouse) {
  // Types 2 and 5 both belong to the store of products. 10312 isn't in this configuration and is
  // still sorted under IsLand.
  UseConfig("base_props_config", R"({"productConfig": {"detailList": [
      {"id": 106, "type": 1}, {"id": 806, "type": 2}, {"id": 3006, "type": 5}, {"id": 30006, "type": 7},
      {"id": 1200406, "type": 12}]}})");
  const struct {
    int id;
    StashType stash;
  } items[] = {
      {kWheat, StashType::Crop},    {kEgg, StashType::Product},  {3006, StashType::Product},
      {30006, StashType::Fish},     {10312, StashType::IsLand},  {1200406, StashType::SpecialMatStash},
      {kCoinKey, StashType::Other}, {kBakery, StashType::Other}, {99906, StashType::Other}};
  std::vector<ItemConf> all;
  for (const auto& [id, stash] : items) {
    EXPECT_EQ(GetItemStashType(id), stash) << id;
    all.push_back({id, 3});
  }
  player.SetItems(all);
  EXPECT_EQ(player.GetNewProductNum(StashType::Product), 6);
  EXPECT_THAT(player.GetProductList(StashType::Product),
              testing::ElementsAre(ItemConf{kEgg, 3}, ItemConf{3006, 3}));
  // Three of the items are of the kind Other with 3 pieces each, but coins and bakeries aren't
  // counted as goods, so 3 remain and not 9.
  EXPECT_EQ(player.GetNewProductNum(StashType::Other), 3) << "only the product that nobody knows";
}

}  // namespace
}  // namespace game
