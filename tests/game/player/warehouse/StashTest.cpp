/*
 * Tests the warehouses and the temporary store that takes what doesn't fit into them. The
 * StashTest cases drive StashModule directly, with a small config and a clock set by hand. The
 * StashPlayTest cases run a whole game against a server in the same process: they change goods on
 * the server's side, let frames pass so that the news arrives, act through taps and keys, and then
 * compare the screen, the game's own counts and the server's. Many actions count in the game at
 * once and on the server only later, so where a test waits is part of what it checks.
 */
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashDialog.h"

#include "engine/core/Log.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/warehouse/StashListDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/player/warehouse/TemporarilyTakeDialog.h"
#include "game/production/ProductModule.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/ui/UIModule.h"
#include "server/features/Rewards.h"
#include "server/features/Warehouse.h"
#include "tests/Album.h"
#include "tests/Person.h"
#include "tests/TestGame.h"
#include "tests/game/UseConfig.h"

namespace game {
namespace {

// Rot deadlines are absolute times in seconds. The tests count from here, so SetTime(99) means
// kStart + 99.
constexpr int kStart = 1'700'000'000;

// Runs the module without a server, on rules small enough to work out by hand. Items of type 1
// share a crop warehouse of 10 places at level 1 and 25 at level 2. Only type 1 has a rot time:
// 100 seconds at the full rate, and 50 when there are more than two pieces.
class StashTest : public testing::Test {
 protected:
  // The configs have to be in place before the first SetTime, since that already updates the
  // temporary store. The warehouse level is itself an item count, so setting that item to 1 gives
  // level 1.
  StashTest() {
    UseConfig("base_props_config", R"({"productConfig": {"detailList": [
        {"id": 106, "type": 1, "sellList": [{"id": 101, "num": 3}]}, {"id": 806, "type": 2},
        {"id": 406, "type": 1}]}})");
    UseConfig("store_config", R"({
        "tmpStoreConfig": {"rotTimeConfigs": [{"itemType": 1, "rotTime": 100}],
                           "rotRateConfigs": [{"startNum": 0, "rotRate": 100}, {"startNum": 2, "rotRate": 50}]},
        "storeDetail": {"storeLevelInfos": [{"storeType": 0, "levels": [
            {"level": 1, "capacity": 10}, {"level": 2, "capacity": 25, "cost": [{"id": 806, "num": 2}]}]}]}})");
    player.SetItem(GetStashKeyByStashType(StashType::Crop), 1);
    SetTime(0);
  }
  // Moves the clock and runs one update. However far the clock jumps, the store is updated once
  // per call, which the rot tests rely on.
  void SetTime(int seconds) {
    run.Get<ServerTimeManager>().SetTimeStamp(kStart + seconds);
    stash.TemporarilyUpdate();
  }

  engine::Run run;
  LogCapture log;
  NewPlayerData& player = GameManager::PlayerData();
  StashModule& stash = GameManager::StashModule();
};

TEST_F(StashTest, AWarehouseHoldsWhatItsLevelSays) {
  // Only the 7 wheat take up places of the 10 in the crop warehouse, which leaves 3. The eggs and
  // the coins don't count there.
  player.SetItems({{kWheat, 7}, {kEgg, 50}, {kCoinKey, 999}});
  EXPECT_EQ(stash.IsStashMargin(StashType::Crop), 3);
  // 2 wheat and one of 406 fill the 3 free places exactly. The 99 of 30006 don't matter, as that
  // item has no place in this config. One more of 406 makes 4 and is refused.
  EXPECT_TRUE(stash.IsCanMoveStash({{kWheat, 2}, {406, 1}, {30006, 99}}));
  EXPECT_FALSE(stash.IsCanMoveStash({{kWheat, 2}, {406, 2}}));
  EXPECT_FALSE(stash.IsStashFull(StashType::Crop));
  EXPECT_EQ(stash.GetStageMaxLevel(StashType::Crop), 2);

  player.SetItem(GetStashKeyByStashType(StashType::Crop), 2);
  EXPECT_EQ(stash.IsStashMargin(StashType::Crop), 18);
  // Full is said of the level and not of the goods: 18 of 25 places are free here, but level 2 is
  // the last one.
  EXPECT_TRUE(stash.IsStashFull(StashType::Crop));
  // A level that the config doesn't list has a capacity of 0.
  EXPECT_EQ(stash.GetCapacityByLevel(3, StashType::Crop), 0);
}

TEST_F(StashTest, TheTemporaryStoreRotsOneByOne) {
  // Two pieces still rot at the full 100 seconds, as the faster rate begins above two. So nothing
  // has happened at 99.
  stash.AddTemporarilyItems({{kWheat, 2}, {kEgg, 5}});
  SetTime(99);
  EXPECT_EQ(stash.GetTemporarilyItemNum(kRotItemKey), 0);
  SetTime(500);  // long overdue, and still only one piece rots
  EXPECT_EQ(stash.GetTemporarilyItemNum(kWheat), 1);
  // The next deadline counts from the update that found the piece rotten, not from the missed one:
  // 500 + 100 = 600, where 100 + 100 would have been long past.
  EXPECT_EQ(stash.GetRotDeadline(kWheat), kStart + 600);

  // One wheat is left, so the second pick finds nothing. Picked goods stay in the temporary
  // store's care until they are moved out or put back.
  ASSERT_TRUE(stash.Pick(kWheat));
  EXPECT_FALSE(stash.Pick(kWheat));
  SetTime(600);
  EXPECT_FALSE(stash.PutBack(kWheat)) << "what is picked rots as well";
  EXPECT_EQ(stash.GetTemporarilyItemNum(kRotItemKey), 2);
  SetTime(10000);
  // The two rotten pieces are left out of this total, so only the 5 eggs remain in it.
  EXPECT_EQ(stash.GetTemporarilyAllItemNumNoPor(), 5) << "eggs don't rot here";
}

// A deadline belongs to the goods that are there, not to the kind of item. The first wheat would
// rot at 100. It leaves at 90, and the next three must get a deadline of their own, 140, instead
// of inheriting the 10 seconds that were left.
TEST_F(StashTest, GoodsThatHaveLeftTakeTheirDeadlineAlong) {
  stash.AddTemporarilyItems({{kWheat, 1}});
  EXPECT_EQ(stash.GetNeedTip(), kWheat);
  SetTime(90);
  ASSERT_TRUE(stash.RemoveTemporarilyItem({kWheat, 1}));
  // 0 means that there is nothing to warn of. Otherwise the answer is the id of the goods
  // concerned.
  EXPECT_EQ(stash.GetNeedTip(), 0);
  stash.AddTemporarilyItems({{kWheat, 3}});
  EXPECT_EQ(stash.GetRotDeadline(kWheat), kStart + 90 + 50) << "half the time for more than two";
}

// What the server pushes are totals, not differences, and it knows nothing of picks, which exist
// in the game alone. So the game has to subtract them from each total it shows: 3 from the server
// less 1 picked gives 2.
TEST_F(StashTest, TheServerKnowsWhatIsInTheTemporaryStore) {
  const auto entry = [](ws::CommonItemInfo* item, int id, int num) {
    item->set_itemid(id);
    item->set_itemcnt(num);
    item->set_expiretime(kStart + 50);
  };
  ws::PushTmpStoreInfo all;
  entry(all.add_temporarystore(), kWheat, 3);
  entry(all.add_temporarystore(), kEgg, 1);
  stash.GetPushTmpStoreInfo(all);
  ASSERT_TRUE(stash.Pick(kWheat));

  ws::UserResourceChange change;
  entry(change.add_temporarystore(), kWheat, 3);
  // A total of 0 takes the item out of the store altogether, and the list at the end has no entry
  // for it.
  entry(change.add_temporarystore(), kEgg, 0);
  stash.OnPushForUserResourceChange(change);
  EXPECT_EQ(stash.GetTemporarilyItemNum(kWheat), 2) << "one is picked, and still there for the server";
  EXPECT_EQ(stash.GetTemporarilyItemNum(kEgg), 0);
  // Putting the pick back must lead to the server's 3 again. A count that had swallowed the pick
  // would end at 2, and one that had ignored it at 4.
  stash.PutAllBack();
  EXPECT_THAT(stash.GetTemporarilyProductList(), testing::ElementsAre(ItemConf{kWheat, 3}));
}

// A guest on the home island, and the same player as the server has them.
class StashPlayTest : public testing::Test {
 protected:
  // The order matters: the account has to exist before the game starts and logs in. The last half
  // second lets the island settle before a test touches it.
  void SetUp() override {
    test.SignUp();
    test.game.Start();
    ASSERT_TRUE(test.PlayToHome());
    test.Play(0.5);
  }
  // Looks the player up by the id of the login, so it works only once SetUp has logged in. Changes
  // to this player are made inside realm.Do.
  server::Player& ServerPlayer() {
    return test.server.realm.GetPlayer(static_cast<int>(LoginHelper::GetLoginUserInfo()->userId));
  }
  int CountOnServer(int item) { return server::CountItem(ServerPlayer(), item); }
  // Takes the first unit of this kind, and gives null when the island has none.
  static Object* Building(int unitId) {
    const auto units = engine::Run::Get<BuildDataManager>().GetUnits(unitId);
    return units.empty() ? nullptr : GameManager::UserResourceManager().GetConstructionAsset(units[0]->pos);
  }
  // Opens the barn as a player does: by a tap on the building.
  void OpenBarn() {
    const Object* barn = Building(kCropStash);
    ASSERT_TRUE(barn);
    // The camera jumps there in no time, but a frame has to pass before the building's place in
    // the window is worked out, or the tap would use the old view.
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(barn->Position(), {.seconds = 0});
    test.Frame();
    person.TapAt(Vec2(engine::Run::Get<Stage>().MainCamera()->ToWindow(barn->Position())));
    ASSERT_TRUE(person.WaitFor("StashDialog"));
    person.Wait(0.5);
  }

  TestGame test;
  Album album;
  LogCapture log;
  // The person passes time by running frames of the game, so a Wait also carries messages and
  // animations on. It uses test, which must therefore be declared before it.
  Person person{[this](double) { test.Frame(); }};
};

// A sale counts in the game at once, before any frame passes, and on the server half a second
// later. Both must then agree on the goods and on the coins.
TEST_F(StashPlayTest, GoodsAreSoldHereAndOnTheServer) {
  const NewPlayerData& player = GameManager::PlayerData();
  const int wheat = player.GetItemNum(kWheat), coins = player.Coin();
  // With more than 3 the card proposes at least 2, since (4 + 1) / 2 = 2. The loop below only taps
  // minus, so it could never reach X2 from a smaller proposal.
  ASSERT_GT(wheat, 3);
  OpenBarn();
  EXPECT_EQ(person.Read("StashDialog/grid/0/count"), std::to_string(wheat));
  EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
  // The card proposes half of what there is, rounded up: X3 for 5, and X3 for 6 as well.
  EXPECT_EQ(person.Read("stashHelp/count"), fmt::format("X{}", (wheat + 1) / 2));
  person.Wait(0.4);
  Album::Add("barn");
  while (person.Read("stashHelp/count") != "X2") ASSERT_TRUE(person.Tap("stashHelp/decButton"));
  EXPECT_TRUE(person.Tap("stashHelp/sellButton"));
  EXPECT_EQ(player.GetItemNum(kWheat), wheat - 2);
  person.Wait(0.5);
  EXPECT_EQ(person.Read("StashDialog/grid/0/count"), std::to_string(wheat - 2));
  EXPECT_EQ(CountOnServer(kWheat), wheat - 2);
  EXPECT_GT(CountOnServer(kCoinKey), coins);
  EXPECT_EQ(CountOnServer(kCoinKey), player.Coin());
}

// The card is part of the dialog but takes the back key first, so one press closes one layer.
TEST_F(StashPlayTest, TheBackKeyClosesTheCardBeforeTheWarehouse) {
  OpenBarn();
  EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
  person.Wait(0.4);
  ASSERT_TRUE(person.Sees("stashHelp/sellButton"));
  person.PressBack();
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("stashHelp/sellButton"));
  EXPECT_TRUE(person.Sees("StashDialog"));
  person.PressBack();
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("StashDialog"));
}

TEST_F(StashPlayTest, ATapBesideTheCardClosesItAlone) {
  OpenBarn();
  // Two places beside the card: one on the dialog itself, and one right at the edge of the window.
  // Neither tap may reach through and close the dialog too.
  for (const Vec2 beside : {Box::Of(person.Find("StashDialog/title"))->OnScreen().Center(), Vec2(5, 300)}) {
    EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
    person.Wait(0.4);
    ASSERT_TRUE(person.Sees("stashHelp/sellButton"));
    person.TapAt(beside);
    person.Wait(0.5);
    EXPECT_FALSE(person.Sees("stashHelp/sellButton"));
    EXPECT_TRUE(person.Sees("StashDialog"));
  }
}

TEST_F(StashPlayTest, TheBackKeyLeavesTheCardBelowAWindowOpen) {
  // Far more than the barn can hold, so the rest lands in the temporary store and moving it out
  // must fail.
  test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{kWheat, 300}}); });
  person.Wait(0.5);
  StashDialog::ShowDialog(StashType::TemporarilyStash);
  person.Wait(0.5);
  EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
  person.Wait(0.5);
  EXPECT_TRUE(person.Tap("stashHelp/backButton"));
  person.Wait(1);
  ASSERT_TRUE(person.Sees("StashUpTipDialog")) << "there is no room in the barn";
  // Three layers are open now: the tip, the card and the dialog. Each press may close only the
  // topmost, although the card listens for the back key as well.
  person.PressBack();
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("StashUpTipDialog"));
  EXPECT_TRUE(person.Sees("stashHelp/backButton"));
  person.PressBack();
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("stashHelp/backButton"));
  EXPECT_TRUE(person.Sees("StashDialog"));
}

TEST_F(StashPlayTest, ARefusedSalePutsTheCountBack) {
  // The server's complaint is part of this test, so it is announced beforehand.
  test.critic.Expect("not enough of 106");
  NewPlayerData& player = GameManager::PlayerData();
  const int wheat = player.GetItemNum(kWheat), coins = player.Coin();
  // The card proposes half of the swollen count, which has to be more than the server has. With 6
  // wheat that is (56 + 1) / 2 = 28, and the server refuses. From 50 wheat on the proposal would
  // be covered and the sale would go through.
  player.AddItemNpAnim(kWheat, 50);  // which the server doesn't know of
  OpenBarn();
  EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
  person.Wait(0.4);
  EXPECT_TRUE(person.Tap("stashHelp/sellButton"));
  // The coins are there before the server has answered, and the refusal has to take them away
  // again.
  EXPECT_GT(player.Coin(), coins);
  person.Wait(1);
  // The count returns to the server's number and not to the one before the sale, so the 50 made up
  // here are gone too.
  EXPECT_EQ(player.GetItemNum(kWheat), wheat);
  EXPECT_EQ(player.Coin(), coins);
  EXPECT_EQ(CountOnServer(kWheat), wheat);
}

TEST_F(StashPlayTest, WhatDoesNotFitWaitsInTheTemporaryStore) {
  const int room = GameManager::StashModule().IsStashMargin(StashType::Crop);
  // Three more than fit: the barn is filled to the last place and the 3 go to the temporary store.
  test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{kWheat, room + 3}}); });
  test.Play(0.2);
  StashModule& stash = GameManager::StashModule();
  EXPECT_EQ(stash.IsStashMargin(StashType::Crop), 0);
  EXPECT_EQ(stash.GetTemporarilyItemNum(kWheat), 3);

  TemporarilyTakeDialog::ShowDialog();
  EXPECT_TRUE(person.Hold("TemporarilyTakeDialog/store/0/cell", 0.8));  // at 0.5 and 0.7 seconds
  EXPECT_EQ(person.Read("TemporarilyTakeDialog/taken/0/count"), "x2");
  // A tap on taken goods puts one piece back. Of the 3, one is now taken and 2 are in the store.
  EXPECT_TRUE(person.Tap("TemporarilyTakeDialog/taken/0/cell"));
  EXPECT_EQ(person.Read("TemporarilyTakeDialog/store/0/count"), "2");

  // Paying 10 wheat makes 10 places free while the dialog is open. Moving out the one taken piece
  // leaves 9 of them and 2 pieces in the store.
  test.server.realm.Do([&] { server::PayItems(ServerPlayer(), {{kWheat, 10}}); });
  test.Play(0.2);
  EXPECT_TRUE(person.Tap("TemporarilyTakeDialog/moveOut"));
  person.Wait(0.5);
  EXPECT_EQ(stash.IsStashMargin(StashType::Crop), 9);
  EXPECT_EQ(stash.GetTemporarilyItemNum(kWheat), 2);

  TemporarilyTakeDialog::ShowDialog();
  person.Wait(0.5);
  EXPECT_TRUE(person.Sees("TemporarilyTakeDialog/takeTip")) << "nothing is picked before the player does";
  EXPECT_FALSE(person.Sees("TemporarilyTakeDialog/taken/0"));
}

// Once the 2 wheat are taken, the eggs move up into the first cell, under the finger that is still
// down. Two seconds would be enough to take them as well, but the hold ends with the wheat.
TEST_F(StashPlayTest, AHoldTakesOnlyTheGoodsItBeganWith) {
  const StashModule& stash = GameManager::StashModule();
  test.server.realm.Do([&] {
    // Each warehouse has room of its own, so both are overfilled to get two kinds into the
    // temporary store.
    server::StoreGoods(ServerPlayer(), {{kWheat, stash.IsStashMargin(StashType::Crop) + 2},
                                        {kEgg, stash.IsStashMargin(StashType::Product) + 3}});
  });
  test.Play(0.2);
  TemporarilyTakeDialog::ShowDialog();
  EXPECT_TRUE(person.Hold("TemporarilyTakeDialog/store/0/cell", 2));
  EXPECT_THAT(stash.GetTemporarilyProductList(), testing::ElementsAre(ItemConf{kEgg, 3}));
}

// The game counts a reward ahead of the server's word.
TEST_F(StashPlayTest, ARewardForAFullWarehouseIsOnlyInTheTemporaryStore) {
  const int room = GameManager::StashModule().IsStashMargin(StashType::Crop);
  test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{kWheat, room}}); });
  test.Play(0.2);
  const int wheat = GameManager::PlayerData().GetItemNum(kWheat);
  // Teaches the server a message for this test alone. The request type is only a carrier, and its
  // content isn't read.
  test.server.game.Answer(
      "test.reward", +[](server::Player& player, const ws::SellStoreItemsReq&) {
        server::GiveRewards(player, server::ItemCounts{{kWheat, 10}});
      });
  // The game adds the 10 wheat itself and then sends the message, upon which the server gives the
  // same 10. With a full barn they must show up once, in the temporary store: 10 there and not 20,
  // and none in the barn's count.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kWheat, 10}},
       .webSendCallBack = [] { WebsocketClient::SendEvent("test.reward", ws::SellStoreItemsReq()); }});
  test.Play(3);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kWheat), wheat);
  EXPECT_EQ(GameManager::StashModule().GetTemporarilyItemNum(kWheat), 10);
}

TEST_F(StashPlayTest, AWarehouseGrowsForMaterialsOrForGems) {
  const StashModule& stash = GameManager::StashModule();
  // The level is stored as an item, and this is the key of that item, not the level itself.
  const int gems = CountOnServer(kDiamondKey), level = GetStashKeyByStashType(StashType::Crop);
  test.server.realm.Do([&] {
    // Tops each material up to exactly the cost, so that the first upgrade uses up what was given
    // and the second has to be paid for with gems.
    for (const auto& [id, num] : stash.GetUpgradeCost(StashType::Crop))
      server::GiveItems(ServerPlayer(), {{id, num - server::CountItem(ServerPlayer(), id)}});
  });
  OpenBarn();
  Album::Add("barn_nothing_chosen");
  EXPECT_TRUE(person.Tap("StashDialog/upgrade"));
  person.Wait(0.5);
  Album::Add("upgrade");
  EXPECT_TRUE(person.Tap("StashUpgradeDialog/upgrade"));
  EXPECT_EQ(stash.GetCurLevelMaxCapacity(StashType::Crop), 85) << "at once";
  person.Wait(0.5);
  EXPECT_THAT(person.Read("StashDialog/capacity"), testing::EndsWith("/85"));
  EXPECT_EQ(CountOnServer(level), 2);
  EXPECT_EQ(CountOnServer(kDiamondKey), gems);

  // Two of each of three materials are missing now, for 4 gems each.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kDiamondKey, 10}}); });
  EXPECT_TRUE(person.Tap("StashDialog/upgrade"));
  person.Wait(0.5);
  Album::Add("upgrade_short");
  // With materials missing, this tap opens the offer to buy them instead of enlarging the barn, so
  // the level is still 2 below.
  EXPECT_TRUE(person.Tap("StashUpgradeDialog/upgrade"));
  person.Wait(1.2);  // a second tap at once would buy nothing
  EXPECT_EQ(CountOnServer(level), 2);
  EXPECT_TRUE(person.Tap("OrderMaterialPopup/buy"));
  person.Wait(0.5);
  EXPECT_EQ(CountOnServer(level), 3);
  // 3 materials times 2 pieces times 4 gems make 24. The 10 given above are needed because the
  // guest's own gems don't have to cover that.
  EXPECT_EQ(CountOnServer(kDiamondKey), gems + 10 - 24);
  EXPECT_EQ(GameManager::PlayerData().Diamond(), gems + 10 - 24);
  EXPECT_FALSE(person.Sees("StashUpgradeDialog"));
}

// Buying the missing material must leave the upgrade dialog open and ready, so that its own button
// works a second later.
TEST_F(StashPlayTest, WhoBuysAMissingToolEnlargesItASecondLater) {
  const std::vector<ItemConf> cost = GameManager::StashModule().GetUpgradeCost(StashType::Crop);
  server::ItemCounts given{{kDiamondKey, 50}};
  for (const ItemConf& item : cost) given[item.id] = item.num - CountOnServer(item.id);
  // Everything is there except one piece of the first material, which is the one in the dialog's
  // first row.
  --given[cost.front().id];
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), given); });
  person.Wait(0.5);
  StashUpgradeDialog::ShowDialog(StashType::Crop);
  person.Wait(1);
  EXPECT_TRUE(person.Tap("StashUpgradeDialog/materials/0/get"));
  person.Wait(1);
  EXPECT_TRUE(person.Tap("OrderMaterialPopup/buy"));
  person.Wait(1);
  const Object* enlarge = person.Find("StashUpgradeDialog/upgrade");
  ASSERT_TRUE(enlarge);
  // The capacity is read without waiting, so this tap itself must have enlarged the barn.
  person.TapAt(Box::Of(enlarge)->OnScreen().Center());
  EXPECT_EQ(GameManager::StashModule().GetCurLevelMaxCapacity(StashType::Crop), 85);
}

// The game takes the materials off its own count as soon as it asks for the upgrade. If it waited
// for the server, the same set could be spent on another warehouse in the meantime.
TEST_F(StashPlayTest, OneSetOfMaterialsEnlargesOneWarehouse) {
  const std::vector<ItemConf> cost = GameManager::StashModule().GetUpgradeCost(StashType::Crop);
  server::ItemCounts materials;
  for (const ItemConf& item : cost) materials[item.id] = item.num - CountOnServer(item.id);
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), materials); });
  test.Play(0.5);
  // The answer is held up, and no frame runs after the request, so the zeros below can only come
  // from the game itself.
  test.web.faults.delay = 1;
  GameManager::StashModule().UpgradeStore(StashType::Crop);
  for (const ItemConf& item : cost) EXPECT_EQ(GameManager::PlayerData().GetItemNum(item.id), 0);
}

// One gain is split on its way: the barn holds 60 and has 6 in it, so of 60 wheat 54 fit and 6 fly
// to the temporary store's bar.
TEST_F(StashPlayTest, AGainThatOverflowsFliesToTwoBars) {
  GameManager::productModule().NpAccelerateAddRes({{kWheat, 60}, {kEgg, 2}, {kExpKey, 3}},
                                                  Building(kFarmhouse), true);
  person.Wait(0.3);
  Album::Add("flight_start");
  person.Wait(0.95);
  Album::Add("flight");
  // The bars are read after the flight, since their text follows what has arrived.
  person.Wait(1.2);
  for (const auto& [kind, text] : {std::pair(ResourceSidebarType::SiloBar, "60/60"),
                                   {ResourceSidebarType::TemporarilyStashBar, "6/999"}}) {
    const auto* bar =
        static_cast<ResourceBarSidebar*>(engine::Run::Get<ResourceAnimController>().GetResourceBar(kind));
    EXPECT_EQ(bar->slider->text, text);
  }
}

TEST_F(StashPlayTest, AHeldPlusCountsFasterAndFaster) {
  // Given goods aren't held to the barn's capacity: with the guest's own 6 there are now 200, and
  // the card proposes 100. The hold adds 6 + 2 + 4 = 12, which makes 112.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kWheat, 194}}); });
  OpenBarn();
  EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
  person.Wait(0.4);
  EXPECT_TRUE(person.Hold("stashHelp/addButton", 1.85));  // six times 1, then 2 and 4
  EXPECT_EQ(person.Read("stashHelp/count"), "X112");
  Album::Add("barn_many");

  // The card is open while the goods go away. 200 - 150 = 50 are left, and the chosen number must
  // come down with them.
  test.server.realm.Do([&] { server::PayItems(ServerPlayer(), {{kWheat, 150}}); });
  person.Wait(0.2);
  EXPECT_EQ(person.Read("stashHelp/count"), "X50") << "no more than there is";
}

TEST_F(StashPlayTest, TheCardStandsOverOrUnderItsGoodsUntilAPressBesideIt) {
  server::ItemCounts goods;
  // One of each kind that belongs in the barn fills the grid far enough to have a first row and a
  // distant last cell.
  for (const ItemConfData& item : ItemInfo::GetCommonItems()) {
    if (GetItemStashType(item.id) == StashType::Crop) goods[item.id] = 1;
  }
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), goods); });
  OpenBarn();
  const auto heightOf = [&](std::string_view what) {
    return Box::Of(person.Find(what))->OnScreen().Center().y;
  };
  EXPECT_TRUE(person.Tap("StashDialog/grid/1/cell"));
  person.Wait(0.5);
  EXPECT_GT(heightOf("StashDialog/grid/1"), heightOf("stashHelp"));
  // A press on other goods isn't one beside the card: it moves the card there in a single tap. A
  // lone piece gives X1, from (1 + 1) / 2.
  ASSERT_TRUE(person.Tap("StashDialog/grid/5/cell"));
  person.Wait(0.5);
  EXPECT_EQ(person.Read("stashHelp/count"), "X1");
  person.TapAt(Box::Of(person.Find("StashDialog/stashIcon"))->OnScreen().Center());
  person.Wait(0.2);
  EXPECT_FALSE(person.Sees("stashHelp"));
  const size_t last = GameManager::PlayerData().GetProductList(StashType::Crop).size() - 1;
  ASSERT_TRUE(person.Tap(fmt::format("StashDialog/grid/{}/cell", last)));
  person.Wait(0.5);
  Album::Add("barn_last");
  // The comparison is the reverse of the one for cell 1: at the end of the grid the card changes
  // sides.
  EXPECT_LT(heightOf(fmt::format("StashDialog/grid/{}", last)), heightOf("stashHelp"));
}

// Goods that can't be moved out lead to different windows. Below the last level there is a tip
// with a way to sell, and at the last level a plain notice that leads back to the barn.
TEST_F(StashPlayTest, WhoHasNoRoomIsLedToWhatHelps) {
  const int level = GetStashKeyByStashType(StashType::Crop);
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{level, 1}, {kLevelKey, 9}}); });
  const auto moveOut = [&] {
    GameManager::UIModule().CloseAllDialogs();
    // 5000 wheat overfill the barn at whatever level it has by then, so this can be used for both
    // rounds.
    test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{kWheat, 5000}}); });
    person.Wait(0.5);
    StashDialog::ShowDialog(StashType::TemporarilyStash);
    person.Wait(0.5);
    EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
    person.Wait(0.5);
    Album::Add("temporary");
    EXPECT_TRUE(person.Sees("stashHelp/sellTmpButton"));
    EXPECT_TRUE(person.Tap("stashHelp/backButton"));
    person.Wait(0.5);
  };
  moveOut();
  Album::Add("no_room");
  EXPECT_THAT(person.Read("StashUpTipDialog/desc"), testing::StartsWith("Nobody waits for "));
  EXPECT_TRUE(person.Tap("StashUpTipDialog/sell"));
  person.Wait(3);
  EXPECT_TRUE(person.Sees("TradingDialog")) << "a place at the stall is free";

  const int last = StashModule::GetStageMaxLevel(StashType::Crop);
  // The guest began at level 1 and got one more above, so last - 2 more make exactly the last
  // level.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{level, last - 2}}); });
  moveOut();
  Album::Add("full");
  EXPECT_TRUE(person.Sees("StashFullDialog")) << "there is no larger one to offer";
  EXPECT_TRUE(person.Tap("StashFullDialog/confirm"));
  person.Wait(1);
  EXPECT_FALSE(person.Sees("StashFullDialog"));
  EXPECT_EQ(person.Read("StashDialog/title"), "Barn") << "it leads there";
}

TEST_F(StashPlayTest, NothingCanBeTakenOutOfAnEmptyTemporaryStore) {
  // Opens the dialog anew for each look. In the temporary store the upgrade button is the one that
  // takes goods out.
  const auto isLit = [&] {
    GameManager::UIModule().CloseAllDialogs();
    StashDialog::ShowDialog(StashType::TemporarilyStash);
    person.Wait(0.5);
    return person.Find("StashDialog/upgrade")->Get<Button>()->interactable;
  };
  EXPECT_FALSE(isLit());
  test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{kWheat, 300}}); });
  person.Wait(0.5);
  EXPECT_TRUE(isLit());
}

TEST_F(StashPlayTest, WhatHasRottedComesFirstAndIsSold) {
  // The barn has 6 of its 60 places taken, so 6 wheat go to the temporary store. After six hours
  // one of them has rotted and 5 are left.
  test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{kWheat, 60}, {kEgg, 70}}); });
  test.clock.Step(6 * 3600);
  person.Wait(1.5);
  StashDialog::ShowDialog(StashType::TemporarilyStash);
  person.Wait(0.5);
  EXPECT_TRUE(person.Tap("StashDialog/grid/0/cell"));
  person.Wait(0.5);
  Album::Add("rotten");
  // Rotten goods can't go back into the barn, so the card offers only the sale.
  EXPECT_FALSE(person.Sees("stashHelp/backButton"));
  const int coins = CountOnServer(kCoinKey);
  EXPECT_TRUE(person.Tap("stashHelp/sellButton"));
  EXPECT_EQ(GameManager::StashModule().GetTemporarilyItemNum(kRotItemKey), 0);
  person.Wait(0.6);
  EXPECT_TRUE(person.Tap("StashDialog/info"));
  person.Wait(0.3);
  EXPECT_THAT(person.Read("CommonSmallBubble/desText"), testing::HasSubstr("spoils"));
  Album::Add("rotten_sold");
  // The single rotten piece brings one coin.
  EXPECT_EQ(CountOnServer(kCoinKey), coins + 1);

  EXPECT_TRUE(person.Tap("StashDialog/upgrade"));
  person.Wait(0.5);
  EXPECT_TRUE(person.Tap("TemporarilyTakeDialog/store/0/cell"));
  Album::Add("take");
  EXPECT_TRUE(person.Tap("TemporarilyTakeDialog/CloseButton"));
  person.Wait(0.5);
  // One of the 5 was picked, and closing the dialog without moving it out returns it: 4 + 1 = 5.
  EXPECT_EQ(person.Read("StashDialog/grid/0/count"), "5") << "what was picked is back";
}

TEST_F(StashPlayTest, TheSiloSaysWhatIsAboutToRot) {
  const int room = GameManager::StashModule().IsStashMargin(StashType::Crop);
  test.server.realm.Do([&] { server::StoreGoods(ServerPlayer(), {{kWheat, room + 3}}); });
  // Steps the clock by whole minutes and then plays half a second, so that the game notices the
  // new time.
  const auto pass = [&](int minutes) {
    test.clock.Step(minutes * 60);
    test.Play(0.5);
  };
  const Object& silo = *Building(kTemporaryStash);
  engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(silo.Position(), {.seconds = 0});
  pass(1);
  EXPECT_TRUE(GameManager::BubbleModule().Over(silo).empty());
  // 331 minutes have gone by, 29 short of the six hours after which wheat rots. That is near
  // enough for a warning, while after one minute there was none.
  pass(5 * 60 + 30);
  Album::Add("silo");
  EXPECT_EQ(person.Read("BubbleNpcTipCommon/label"), "The wheat will spoil soon!");
  EXPECT_TRUE(person.Tap("BubbleNpcTipCommon/onClickBtn"));
  EXPECT_EQ(person.Read("StashDialog/title"), "Temporary store");
  // Now it is 361 minutes, and the first piece has rotted. The bubble for it replaces the warning,
  // so only one hangs over the silo.
  pass(30);
  const auto* rotten = GameManager::BubbleModule().Get<BubbleProductStatePrefab>(silo);
  ASSERT_TRUE(rotten);
  EXPECT_EQ(rotten->Content[0]->icon->sprite, ItemArt::GetItemSprite(kRotItemKey));
  EXPECT_EQ(GameManager::BubbleModule().Over(silo).size(), 1u);
}

TEST_F(StashPlayTest, TheTemporaryStoreIsAPageBesideTheBarn) {
  StashListDialog::ShowDialog(StashType::TemporarilyStash);
  person.Wait(0.5);
  const auto* dialog = person.Find("StashListDialog")->Get<StashListDialog>();
  EXPECT_EQ(dialog->tab[0]->text, "Barn");
  // The pages stand in a row with the barn at 0 and the temporary store at 1, and the tab has to
  // follow when the page is turned.
  EXPECT_EQ(dialog->pageView->Current(), 1);
  EXPECT_TRUE(person.Tap("StashListDialog/leftButton"));
  person.Wait(0.5);
  EXPECT_EQ(dialog->pageView->Current(), 0);
  EXPECT_TRUE(dialog->tab[0]->isOn);
}

TEST_F(StashPlayTest, TheServerExchangesAtThePricesOnOffer) {
  test.critic.Expect("aren't sold");
  // Enough for all the deals below, so a refusal can only be about what is on offer and not about
  // the money.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kCrystalKey, 1000}, {kDiamondKey, 100}}); });
  const int coins = 24 * EarnedAMinute(GameManager::PlayerData().Level());  // of 24 minutes
  // Each deal on offer stands beside one that isn't: 80 gems can be bought but 31 can't, and 24
  // minutes' worth of coins but not a single coin. A level isn't for sale at all.
  const struct {
    ItemConf bought, price;  // 0: refused
  } cases[] = {{{kDiamondKey, 80}, {kCrystalKey, 75}},    {{kDiamondKey, 31}, {kCrystalKey, 0}},
               {{kCoinKey, coins}, {kDiamondKey, 22}},    {{kCoinKey, 1}, {kDiamondKey, 0}},
               {{kMaterialCoinKey, 7}, {kDiamondKey, 7}}, {{kLevelKey, 1}, {kDiamondKey, 0}}};
  for (const auto& [bought, price] : cases) {
    // Counted anew for each case, because the deals before it have changed both balances.
    const int had = CountOnServer(bought.id), money = CountOnServer(price.id);
    OrderMaterialPopup::SendExchange({bought}, ExchangeType::NoAnim, nullptr);
    test.Play(0.2);
    EXPECT_EQ(CountOnServer(price.id), money - price.num) << bought.id;
    EXPECT_EQ(CountOnServer(bought.id), had + (price.num ? bought.num : 0)) << bought.id;
  }
}

TEST_F(StashPlayTest, TheServerSellsOnlyWhatThereIs) {
  test.critic.Expect("ErrorCode");
  const int wheat = CountOnServer(kWheat), coins = CountOnServer(kCoinKey);
  // Sends the request past the game's own checks, so that the server has to find the fault by
  // itself.
  const auto ask = [&](int item, int64_t number, int store) {
    WebsocketClient::SendEvent("building.store.sell",
                               ws::SellStoreItemsReq({.itemid = item, .number = number, .storetype = store}));
  };
  ask(kWheat, wheat + 1, 0);
  ask(kWheat, -4, 0);
  // 2 to the power of 40 doesn't fit into 32 bits, and cutting it down would leave 0. The number
  // has to be checked at its full width.
  ask(kWheat, 1LL << 40, 0);
  ask(kWheat, 1, 5);
  ask(kCoinKey, 1, 0);
  WebsocketClient::SendEvent("building.store.upgrade", ws::UpgradeStoreReq({.storetype = 5}));
  test.Play(0.5);
  EXPECT_EQ(CountOnServer(kWheat), wheat);
  EXPECT_EQ(CountOnServer(kCoinKey), coins);
  const auto refused = [](const LogLine& line) { return line.text.find("ErrorCode") != std::string::npos; };
  // Five sales and one upgrade were asked for, and each must be refused with a line of its own.
  EXPECT_EQ(std::ranges::count_if(log.Lines(), refused), 6);
}

}  // namespace
}  // namespace game
