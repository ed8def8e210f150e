// What the server makes of requests that no window would send, and what other features ask about production.
#include "game/net/WebsocketClient.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/ProductModule.h"
#include "game/protocol/Game.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/tasks/tutorial/GuideType.h"
#include "tests/game/production/Workshop.h"

namespace game {
namespace {

using ProductionRulesTest = Workshop;

// The three numbers go out as they are given, so a test can name a slot, an item or a product that
// doesn't fit the building.
void SendMake(Uid uid, int itemId, int slotId, int64_t productId) {
  const ws::MakeProductReq make(
      {.slotid = slotId, .itemid = itemId, .uniqueunitid = uid, .productid = productId});
  GameManager::productModule().SendPlantProductList({make}, ProductType::Product);
}
void SendCollect(Uid uid, const ProductSlot& slot) {
  const ws::CollectProductReq collect(
      {.slotid = slot.slotId, .uniqueunitid = uid, .productid = slot.productId});
  GameManager::productModule().SendCollectProductList({collect}, ProductType::Product);
}
// gems is the price the sender claims to have seen, which the server compares with its own.
// isInGuide is a mere claim, too, that a tutorial is running.
void SendSpeedUp(Uid uid, int64_t productId, int gems, bool isInGuide = false) {
  WebsocketClient::SendEvent("resource.time.exchange",
                             ws::ExchangeTimeReq({.uniqueunitid = uid,
                                                  .orderid = productId,
                                                  .exchangetype = int(TimePurchaseType::Product),
                                                  .costitemnum = gems,
                                                  .isinguide = isInGuide}));
}
void SendUnlock(Uid uid, int slots) {
  WebsocketClient::SendEvent("produce.slot.unlock",
                             ws::UnlockProductSlotReq({.uniqueunitid = uid, .slotid = slots}));
}

TEST_F(ProductionRulesTest, TheServerChecksForItself) {
  // The refusals below are logged with this word, so the test has to announce it.
  test.critic.Expect("ErrorCode");
  Start({{Feed(), 1}});
  const Uid bakery = UidOf(kBakery), coop = UidOf(kCoop), mill = UidOf(kFeedMill), plot = UidOf(kPlowland);
  for (int i = 0; i < 2; ++i) GameManager::BuildTimeManager().ProductByUidAndItemId(bakery, kBread);
  GameManager::BuildTimeManager().ProductByUidAndItemId(coop, kEgg);
  SendUnlock(mill, 4);
  test.Play(1);
  // These are copies, so the requests below keep naming the same two products whatever happens to
  // the record.
  const ProductSlot first = Record(kBakery).queue[0], second = Record(kBakery).queue[1];
  const int laterCrop = BuildingInfo::GetBuildConfById(kPlowland)->productIdList.back();
  const std::string before = OfServer();

  // Each request breaks one rule. The only feed went into the egg, so slot 1 finds none and slot 0
  // is taken. The second loaf can't be sped up, as it still waits behind the first. Prices below
  // the server's are refused, even a negative one with a claimed tutorial. The mill's fourth place
  // is bought already, and its fifth isn't offered yet.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"not enough of", [&] { SendMake(coop, kEgg, 1, 0); }},
      {"no free slot", [&] { SendMake(coop, kEgg, 0, 0); }},
      {"no free slot", [&] { SendMake(bakery, kBread, 0, first.productId); }},
      {"isn't made there", [&] { SendMake(coop, kBread, 1, 0); }},
      {"needs a higher level", [&] { SendMake(plot, laterCrop, 0, 0); }},
      {"nothing to collect", [&] { SendCollect(bakery, first); }},
      {"nothing to collect", [&] { SendCollect(coop, Record(kCoop).output[0]); }},
      {"nothing to speed up", [&] { SendSpeedUp(bakery, second.productId, 1); }},
      {"that costs 1 gems", [&] { SendSpeedUp(bakery, first.productId, 0); }},
      {"that costs 2 gems", [&] { SendSpeedUp(coop, 0, 1); }},
      {"that costs 2 gems", [&] { SendSpeedUp(coop, 0, -100, true); }},
      {"isn't for sale", [&] { SendUnlock(mill, 4); }},
      {"isn't for sale", [&] { SendUnlock(plot, 2); }},
      {"no more slots yet", [&] { SendUnlock(mill, 5); }}};
  for (const auto& [reason, send] : cases) {
    SCOPED_TRACE(reason);
    // A new capture for every case, since several share a reason: the first "no free slot" mustn't
    // pass for the second.
    const LogCapture refusals;
    send();
    test.Play(0.6);
    EXPECT_TRUE(refusals.Has(reason));
    // A refusal leaves no trace on either side, so both are compared with the state from before
    // the first case.
    EXPECT_EQ(OfServer(), before);
    EXPECT_EQ(OfClient(), before);
  }

  // The server asks for 2 at most here, but an offer of 5 is accepted and taken whole.
  const int gems = Count(kDiamondKey);
  SendSpeedUp(coop, 0, 5);  // to the game more was left
  test.Play(0.6);
  EXPECT_EQ(Count(kDiamondKey), gems - 5) << "none come back from what stood on the button";

  // The state is changed on the server alone, and the request goes out past the game's windows, so
  // the refusal is the server's own. BuildFinish still counts as not finished.
  test.server.realm.Do(
      [&] { ServerPlayer().Edit<server::Island>().buildings[bakery].state = BuildState::BuildFinish; });
  SendMake(bakery, kBread, 0, 0);
  test.Play(0.6);
  EXPECT_TRUE(log.Has("isn't finished"));
}

TEST_F(ProductionRulesTest, ATutorialThatRunsShowsItForOneGemAFewTimes) {
  constexpr int kLessons = 3;
  test.critic.Expect("ErrorCode");
  // Feed for four eggs: one for each of the three lessons and one for the try after them.
  Start({{Feed(), kLessons + 1}});
  const Uid coop = UidOf(kCoop);
  const int gems = GameManager::PlayerData().Diamond();
  SendMake(coop, kEgg, 0, 0);
  // The price of 1 is refused while no tutorial runs. The egg keeps growing and serves the first
  // lesson.
  SendSpeedUp(coop, 0, 1, true);
  test.Play(0.6);
  EXPECT_TRUE(log.Has("that costs 2 gems")) << "whatever the game says, none is running";

  WebsocketClient::SendEvent("user.guide.start", ws::GuideUserReq({.module = GuideTypeForCowNew}));
  for (int lesson = 0; lesson < kLessons; ++lesson) {
    // The first lesson uses the egg from above, so feed is spent only from the second on. Three
    // lessons take 3 gems in all.
    if (lesson > 0) SendMake(coop, kEgg, 0, 0);
    SendSpeedUp(coop, 0, 1, true);
    test.Play(0.3);
    // Collecting frees slot 0 for the next lesson. The slot is read again here, after the answer,
    // to name the product as it now stands.
    SendCollect(coop, Record(kCoop).output[0]);
    test.Play(0.6);
  }
  EXPECT_EQ(GameManager::PlayerData().Diamond(), gems - kLessons);
  // The fourth try has feed and a free slot, so only its price can stop it: the gems stay at three
  // fewer than at the start.
  SendMake(coop, kEgg, 0, 0);
  SendSpeedUp(coop, 0, 1, true);
  test.Play(0.6);
  EXPECT_EQ(GameManager::PlayerData().Diamond(), gems - kLessons);
}

TEST_F(ProductionRulesTest, WhateverTheBakeryMakesIsFreeWhenTheFairySaysSo) {
  Start();
  const std::vector<int>& made = BuildingInfo::GetProductIdList(kBakery);
  // The product that takes longest stands for the whole list: if even that one may be finished for
  // nothing, the shorter ones may be, too.
  const int longest =
      std::ranges::max(made, {}, [](int item) { return ItemInfo::GetItemConfById(item)->buildTime; });
  server::ItemCounts goods;
  for (const ItemConf& need : ItemInfo::GetItemCostList(longest)) goods[need.id] = need.num;
  Give(goods);
  const Uid bakery = UidOf(kBakery);
  WebsocketClient::SendEvent("user.guide.start", ws::GuideUserReq({.module = GuideTypeForAcBreadNew}));
  GameManager::BuildTimeManager().ProductByUidAndItemId(bakery, longest);
  test.Play(0.6);
  // Without this the last check could pass although nothing had been begun: a request about no
  // product isn't refused for its price.
  ASSERT_EQ(Record(kBakery).queue[0].itemId, longest);
  SendSpeedUp(bakery, Record(kBakery).queue[0].productId, 0, true);
  test.Play(0.6);
  EXPECT_FALSE(log.Has("that costs"));
}

TEST_F(ProductionRulesTest, ThingsAreMadeFoundAndCollectedWithoutAWindow) {
  // Harvesting the egg too early, further down, logs this message, and the test checks that it
  // does.
  test.critic.Expect("没有产品");
  Start({{Feed(), 1}});
  BuildTimeManager& production = GameManager::BuildTimeManager();
  const std::pair<int, int> work[] = {{kPlowland, kWheat}, {kCoop, kEgg}, {kBakery, kBread}};
  // An item is reported as being made only once work on it has begun, and then under the
  // building's kind as well. All three are asked before the server has answered, so the game's own
  // record must know at once.
  for (const auto& [unitId, itemId] : work) {
    EXPECT_FALSE(production.IsFactoryByItemId(itemId));
    production.ProductByUidAndItemId(UidOf(unitId), itemId);
    EXPECT_TRUE(production.IsFactoryByItemId(itemId));
    EXPECT_TRUE(production.IsFactoryByItemId(unitId));
    EXPECT_FALSE(production.GetProductIsAllEmpty(UidOf(unitId), SlotStatus::Empty, true));
  }
  test.Play(1);
  EXPECT_EQ(OfClient(), OfServer());
  // The bakery has three places, and one of them holds the loaf.
  EXPECT_EQ(production.GetProductEmptyNum(UidOf(kBakery)), 2);
  // While the egg grows, the same question finds the coop with false and nothing with true.
  EXPECT_EQ(production.CheckBuildProductStateByUnitId(kCoop, false), UidOf(kCoop));
  EXPECT_EQ(production.CheckBuildProductStateByUnitId(kCoop, true), 0);
  EXPECT_EQ(production.GetFirstCompleteProduct().uid, 0);
  production.HarvestByUidAndItemId(UidOf(kCoop), kEgg);
  EXPECT_TRUE(log.Has("没有产品"));

  // By now the wheat, the egg and the loaf are all done, and each still lies in its building.
  Pass(300);
  EXPECT_FALSE(production.IsFactoryByItemId(kBread)) << "it is done";
  EXPECT_EQ(production.GetProductNumDic({kBakery}, false)[kBread], 1);
  EXPECT_EQ(production.GetFirstCompleteProduct().itemId, kWheat) << "plots come first";
  for (const auto& [unitId, itemId] : work) {
    // Counted anew for each product, as each gives its own number of pieces.
    const int held = Count(itemId);
    production.HarvestByUidAndItemId(UidOf(unitId), itemId);
    test.Play(0.5);
    EXPECT_EQ(Count(itemId), held + ProductModule::GetProductNumber(itemId));
    EXPECT_TRUE(production.GetProductIsAllEmpty(UidOf(unitId), SlotStatus::Empty, true));
  }
  EXPECT_FALSE(log.Has("ErrorCode"));
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(ProductionRulesTest, AStoredWorkshopWithTooLittleRoomForWhatItMakesGetsTheRest) {
  Start();
  const Uid bakery = UidOf(kBakery);
  // Leaves the workshop with one output fewer than it has places in the queue. Reading the player
  // again has to make up the difference.
  test.server.realm.Do([&] { server::EditProduct(ServerPlayer(), bakery).output.pop_back(); });
  ServerPlayer().Reread();  // as after a restart
  test.server.realm.Do([&] {
    const UserProduct& product = server::EditProduct(ServerPlayer(), bakery);
    EXPECT_EQ(product.output.size(), product.queue.size());
    // A set drops duplicates, so its size shows whether the added place has a name of its own:
    // with three places in each list there must be six names.
    std::set<int64_t> names;
    for (const auto* places : {&product.output, &product.queue})
      for (const ProductSlot& place : *places) names.insert(place.productId);
    EXPECT_EQ(names.size(), 2 * product.queue.size());
  });
}

TEST_F(ProductionRulesTest, AMultipliedRewardIsSplitByRoom) {
  Start();
  StashModule& stashes = GameManager::StashModule();
  // IsStashMargin returns the room that is left, a number. Filling all but 3 of it makes the
  // reward below overflow: 6 wheat come, 3 fit, and 3 go to the temporary store.
  Give({{kWheat, stashes.IsStashMargin(StashType::Crop) - 3}});
  const int wheat = Count(kWheat);
  GameManager::productModule().AddProductReward(kWheat, 2, nullptr);
  EXPECT_EQ(Count(kWheat), wheat + 3);
  EXPECT_EQ(stashes.GetTemporarilyAllItemNum(), 3) << "three times two in all";
  // A factor of 0 still gives one loaf, so it counts as no multiplication.
  GameManager::productModule().AddProductReward(kBread, 0, nullptr);
  EXPECT_EQ(Count(kBread), 1) << "its warehouse is another";
}

}  // namespace
}  // namespace game
