// The expedition's rules, for a client that asks for what it shouldn't and for one that plays it to the end.
#include <gmock/gmock.h>

#include "engine/core/Lookup.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/rules/ProductRecords.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/LiveEvents.h"
#include "server/features/Tracks.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"
#include "tests/game/minigames/hub/FirstIsland.h"

namespace server {
namespace {

using game::IslandGoodsData;
using game::IslandGoodsType;
using game::IslandLayoutConfData;
using game::kFirstTree;
using game::kIsLandPowerKey;
using game::kPier;

// Checks the island expedition by driving a test server as a client would: requests go out through
// a SecondPlayer, and answers, pushes and the player's items are compared with the content tables.
// The small lookups at the top find the island of the current run from the clock, so what they
// return changes when a test moves time on. The first tests take one rule each and trace it in
// exact amounts. Explorer then plays whole evenings through the same requests, and the last tests
// compare how far different ways of playing get. All players of a test share one clock.
constexpr int kMostPower = 100, kRefill = 4 * kMinute;

const game::ActivityLandConfig& Config() { return engine::Run::Get<Content>().islands; }
// Runs may lead to another one each time.
int IslandNow() {
  // The first live event with islands decides, and 0 stands for no such event.
  for (const LiveEvent& event : Rows<LiveEvent>())
    if (event.islands > 0) return event.IslandOf(event.LatestRun());
  return 0;
}
// Looked up anew in each call. A reference kept from before the clock passes into another run
// still describes the old island.
const game::IslandConfData& TheIsland() { return Config().islandInfo.at(IslandNow()); }
// The id has to be a place on the present island, since the result of Find is dereferenced
// unchecked. Ids remembered from an earlier run don't qualify.
const IslandLayoutConfData& Place(int id) { return *TheIsland().layoutDic.Find(id); }
// Two steps: the place on this island names a goodId, and the row with that id in the common goods
// table holds costs, rewards, power and regrowth time.
const IslandGoodsData& GoodsAt(int id) {
  return *game::FindRow(Config().islandGoods, &IslandGoodsData::goodId, Place(id).goodId);
}

// Each test starts one hour into a new week, so a fresh run lies ahead with nearly seven days
// left. Tests that need the end of a week move the clock themselves.
class ExpeditionTest : public testing::Test, protected TestServer {
 protected:
  // A week begins.
  ExpeditionTest() { clock.SetUtc(double(kWeeks.End(kWeeks.Current()) + kHour)); }

  static ws::GetIslandInfoResp Look(SecondPlayer& who) {
    const ws::GetIslandInfoReq request({.islandid = IslandNow()});
    return who.game.Ask("activity.island.info", request).As<ws::GetIslandInfoResp>();
  }
  // Gives the ids of the places that the server lists as done. A place collected with a multiply
  // of 2 still appears once.
  static std::set<int> Done(SecondPlayer& who) {
    std::set<int> done;
    const ws::GetIslandInfoResp island = Look(who);
    for (const ws::IslandGoodInfo& good : island.islandgoodinfos()) done.insert(good.id());
    return done;
  }
  // The default island is worked out at each call, not once, so a call after the week has changed
  // asks for the new island. The whole reply is returned because refusals carry an answer that
  // tests read too.
  static Heard Collect(SecondPlayer& who, int id, int multiply = 1, int island = IslandNow()) {
    return who.game.Ask("activity.island.collect",
                        ws::IslandMakeCollectReq({.islandid = island, .id = id, .multiply = multiply}));
  }
  // Puts items straight into the player's bag without a client request, so a test can meet a price
  // without playing for it.
  void Give(SecondPlayer& who, const ItemCounts& items) {
    server.realm.Do([&] { GiveItems(who.player, items); });
  }
  engine::LogCapture log;
};

TEST_F(ExpeditionTest, PowerDoesNotGrowTwiceForWhoeverSaysToHaveWaited) {
  SecondPlayer anna(server, 12);
  // Leaves 50 of the 100 that a new player has, so there is room to grow. The 400 minutes that
  // follow are enough for 100 points, and the cap stops them at 100.
  server.realm.Do([&] { PayItems(anna.player, {{kIsLandPowerKey, 50}}); });
  clock.Step(kMostPower * kRefill);
  anna.Enter();
  ASSERT_EQ(CountItem(anna.player, kIsLandPowerKey), kMostPower);
  // Half of a full refill, 200 minutes or 50 points' worth. If the spending were dated back by
  // that much, the next entry would give back up to 50 points for time that had already filled the
  // bar.
  engine::Run::Get<Delay>().seconds = kMostPower * kRefill / 2;
  server.game.Perform(anna.player, "activity.island.collect",
                      ws::IslandMakeCollectReq({.islandid = IslandNow(), .id = kFirstTree, .multiply = 1}));
  // The delay is set for the whole run and not for one request, so it has to be back at 0 before
  // the player enters again.
  engine::Run::Get<Delay>().seconds = 0;
  anna.Enter();
  EXPECT_EQ(CountItem(anna.player, kIsLandPowerKey), kMostPower - GoodsAt(kFirstTree).needEnergy);
}

TEST_F(ExpeditionTest, WhatCantBeDoneIsRefusedWithThePowerThatIsLeft) {
  SecondPlayer anna(server, 12);
  ASSERT_EQ(Collect(anna, kFirstTree, 2).code, 0);
  const ItemCounts before = AllItems(anna.player);
  // Two finds at once cost twice the power of one. No time passes in the rest of the test, so this
  // amount must come back in each refusal.
  const int left = kMostPower - 2 * GoodsAt(kFirstTree).needEnergy;
  // Ten at once is accepted elsewhere in these tests, so eleven lies just beyond the limit. Place
  // 14 is refused here because its area is still closed; after the pier's repair the same request
  // succeeds.
  const struct {
    const char* what;
    int id, multiply, island;
  } cases[] = {{"a place that there isn't", 9999, 1, IslandNow()},
               {"one that is done", kFirstTree, 1, IslandNow()},
               {"another island", 1, 1, IslandNow() + 1},
               {"an area in the clouds", 14, 1, IslandNow()},
               {"the pier without logs", kPier, 1, IslandNow()},
               {"eleven at once", 1, 11, IslandNow()},
               {"less than one", 1, -1, IslandNow()},
               {"more than there is power", 10, 10, IslandNow()}};
  // A refusal still names the place and tells the power that is left, so both fields are checked
  // along with the code.
  for (const auto& [what, id, multiply, island] : cases) {
    SCOPED_TRACE(what);
    const Heard reply = Collect(anna, id, multiply, island);
    EXPECT_NE(reply.code, 0);
    EXPECT_EQ(reply.As<ws::IslandMakeCollectResp>().id(), id);
    EXPECT_EQ(reply.As<ws::IslandMakeCollectResp>().energy(), left);
  }
  // Compared once after all the cases, so a refusal that took or gave even one item would show
  // here.
  EXPECT_EQ(AllItems(anna.player), before);
  EXPECT_THAT(Done(anna), testing::ElementsAre(kFirstTree));

  // The same request that succeeded for the player made with 12 is refused for one made with 9.
  SecondPlayer ben(server, 9);
  EXPECT_NE(Collect(ben, kFirstTree).code, 0) << "too early";
}

TEST_F(ExpeditionTest, PowerGrowsBackPointByPointAndNoFurther) {
  SecondPlayer anna(server, 12);
  EXPECT_EQ(Look(anna).energy().energy(), kMostPower);
  const int64_t spentAt = Now();
  const int used = GoodsAt(kFirstTree).needEnergy * 2;
  ASSERT_EQ(Collect(anna, kFirstTree, 2).code, 0);
  // Two and a half refills are 10 minutes: two points have grown, at 4 and 8 minutes, and the
  // third is due at 12. So starttime is the moment of the next point, counted from the spending
  // and not from the last look.
  clock.Sleep(kRefill * 2.5);
  const ws::EnergyInfo power = Look(anna).energy();
  EXPECT_EQ(power.energy(), kMostPower - used + 2);
  EXPECT_EQ(power.starttime(), spentAt + 3 * kRefill);

  // A day would be enough for 360 points, yet the bar stops at 100.
  clock.Sleep(kDay);
  EXPECT_EQ(Look(anna).energy().energy(), kMostPower);
  // What is bought or won goes on top.
  Give(anna, {{kIsLandPowerKey, 50}});
  // Above the cap nothing grows and nothing is taken away: 150 stays 150 after another day.
  clock.Sleep(kDay);
  EXPECT_EQ(Look(anna).energy().energy(), kMostPower + 50);

  // Ten at once has to bring the 150 down to 95 or less. From 96, five points of growth would end
  // at 100 and the sum below wouldn't hold.
  ASSERT_EQ(Collect(anna, 1, 10).code, 0);
  const int left = CountItem(anna.player, kIsLandPowerKey);
  // The 20 minutes pass while the player is away. The count is read right after entering, with no
  // request between, so entering alone must have added the five points.
  anna.Leave();
  clock.Sleep(5 * kRefill);
  anna.Enter();
  EXPECT_EQ(CountItem(anna.player, kIsLandPowerKey), left + 5) << "before the game asks for anything";
}

TEST_F(ExpeditionTest, WhatIsMissingForARepairCanBePaidInGems) {
  SecondPlayer anna(server, 12);
  const ItemConf logs = GoodsAt(kPier).costs.front();
  // The price in gems of a single log.
  const int price = engine::Run::Get<Content>().items.GetOrDefault(logs.id)->diamondCost;
  Give(anna, {{logs.id, logs.num - 3}, {game::kDiamondKey, 100}});
  // Counted after the gift, so gems that the player had before don't disturb the sum at the end.
  const int gems = CountItem(anna.player, game::kDiamondKey);
  ws::IslandMakeCollectReq request({.islandid = IslandNow(), .id = kPier});
  ws::CommonItemInfo& bought = *request.add_gemexchangeitem();
  bought.set_itemid(logs.id);
  // The line bought is a reference into the request, so each count changes the request that is
  // sent. Negative, zero and more than the whole cost are refused; the 3 that are really missing
  // are accepted below.
  for (const int count : {-3, 0, logs.num + 1}) {
    bought.set_itemcnt(count);
    EXPECT_NE(anna.game.Ask("activity.island.collect", request).code, 0) << count;
  }
  bought.set_itemcnt(3);
  // Copied once the count is right, so the copy differs from the good request by its line of gems
  // alone.
  ws::IslandMakeCollectReq forGems = request;
  *forGems.add_gemexchangeitem() = ws::CommonItemInfo({.itemid = game::kDiamondKey, .itemcnt = 1});
  EXPECT_NE(anna.game.Ask("activity.island.collect", forGems).code, 0) << "gems aren't part of the repair";
  EXPECT_EQ(anna.game.Ask("activity.island.collect", request).code, 0);
  // Exactly three logs are paid for, which also shows that none of the refused requests took gems.
  // The logs end at 0: all but three came from the bag and the rest were bought and used at once.
  EXPECT_EQ(CountItem(anna.player, game::kDiamondKey), gems - 3 * price);
  EXPECT_EQ(CountItem(anna.player, logs.id), 0);
  EXPECT_EQ(Collect(anna, 14).code, 0) << "the next area is open";
}

TEST_F(ExpeditionTest, FlowersGrowAgainAndEachRunBeginsAnew) {
  SecondPlayer anna(server, 12);
  Give(anna, {{GoodsAt(kPier).costs.front().id, 50}});
  ASSERT_EQ(Collect(anna, kPier).code, 0);
  // Takes the first place in area 1 whose goods have a regrowth time. The iterator points into
  // this week's layout, so it is used only until the clock moves on to the next run.
  const auto flowers = std::ranges::find_if(
      TheIsland().layout, [](const auto& place) { return place.areaId == 1 && GoodsAt(place.id).time > 0; });
  ASSERT_EQ(Collect(anna, flowers->id).code, 0);
  EXPECT_NE(Collect(anna, flowers->id).code, 0);
  // One second past the regrowth time. The update that follows is what tells the client that the
  // flowers are back.
  clock.Sleep(GoodsAt(flowers->id).time + 1);
  server.Update();
  const auto regrown = anna.game.Pushes<ws::PushIsLandGenItem>("game.island.gen.item");
  ASSERT_EQ(regrown.size(), 1);
  EXPECT_EQ(regrown[0].idlist(0), flowers->id);
  EXPECT_EQ(Collect(anna, flowers->id).code, 0);

  // The flowers were collected a second time just before, so their regrowth is still pending when
  // the run ends. Pushes add up over the test, and a count that stays at 1 means that the old
  // run's regrowth isn't announced in the new one.
  clock.Sleep(7 * kDay);
  server.Update();
  EXPECT_THAT(Done(anna), testing::IsEmpty());
  EXPECT_EQ(anna.game.Pushes<ws::PushIsLandGenItem>("game.island.gen.item").size(), 1) << "of the last run";
  EXPECT_EQ(Collect(anna, kFirstTree).code, 0);
}

// The same workshop has another id on each island.
TEST_F(ExpeditionTest, WhatLiesInAWorkshopIsThereOnTheNextIslandToo) {
  SecondPlayer anna(server, 20);
  // Copied from the first island and given again in each run, so the test relies on every island's
  // pier asking for the same logs.
  const game::ItemConf logs = GoodsAt(kPier).costs.front();
  const int basket = engine::Run::Get<Content>().sheets.names.Get("island_fruit_basket");
  std::set<int64_t> ids;
  // Each round collects what the round before left in the workshop, buys one slot, starts one
  // basket and leaves it there when the week changes.
  for (int run = 0; run < 4; ++run) {
    SCOPED_TRACE(run);
    EXPECT_EQ(Look(anna).userproductinfos_size(), 0) << "it lies in the clouds";
    Give(anna, {{logs.id, logs.num}, {game::kDiamondKey, 100}});
    ASSERT_EQ(Collect(anna, kPier).code, 0);
    const auto workshop = game::UserProduct::FromMessage(Look(anna).userproductinfos(0));
    ids.insert(workshop.uid);
    // One slot is bought per round and kept: 3, 4, 5, then 6.
    EXPECT_EQ(workshop.slotCount, 3 + run);

    const game::ProductSlot& ready = workshop.output.front();
    ws::MultiCollectProductReq collect;
    *collect.add_list() = ws::CollectProductReq({.uniqueunitid = workshop.uid, .productid = ready.productId});
    // In the first round nothing has been made yet, so collecting must fail. In later rounds it
    // must bring last week's basket, and the bag then holds as many baskets as rounds have passed.
    EXPECT_EQ(anna.game.Ask("produce.multi.collect", collect).code == 0, run > 0);
    EXPECT_EQ(CountItem(anna.player, basket), run);

    // The slot to buy is the one just after the last that is open.
    const ws::UnlockProductSlotReq buy({.uniqueunitid = workshop.uid, .slotid = workshop.slotCount + 1});
    EXPECT_EQ(anna.game.Ask("produce.slot.unlock", buy).code, 0);
    Give(anna, Sum(engine::Run::Get<Content>().items.GetOrDefault(basket)->costList));
    ws::MultiMakeProductReq make;
    *make.add_list() = ws::MakeProductReq({.itemid = basket, .uniqueunitid = workshop.uid});
    ASSERT_EQ(anna.game.Ask("produce.multi.make", make).code, 0);
    // Moves to one hour into the next week with the basket still uncollected.
    clock.SetUtc(double(kWeeks.End(kWeeks.Current()) + kHour));
    server.Update();
  }
  // Four runs with three different ids: one workshop is met twice, and its contents were right
  // both times.
  EXPECT_EQ(ids.size(), 3u);
}

TEST_F(ExpeditionTest, TasksPayOnceAndThoseOfTheDayBeginAnew) {
  SecondPlayer anna(server, 12);
  // Gives the newest status that the pushes tell, or -1 when none names the task. Changes are read
  // after the full lists, so a change wins. The pushes are cleared at the end, so each call sees
  // only what came since the last one.
  const auto status = [&](int id) {
    int found = -1;
    for (const char* event : {"game.island.task", "game.island.task.change"})
      for (const auto& push : anna.game.Pushes<ws::PushIslandDailyTask>(event))
        for (const ws::TaskCommonInfo& task : push.list())
          if (task.taskid() == id) found = task.taskinfo().medaltaskstatus();
    anna.game.Pushes().clear();
    return found;
  };
  const auto claim = [&](int id) {
    ws::GetDailyTaskRwdReq request;
    request.add_taskids(id);
    return anna.game.Ask("task.island.reward", request).code;
  };
  constexpr int kUsePower = 1, kOpenAreas = 11, kTree = 1;
  EXPECT_EQ(status(kUsePower), ws::Status_NotGet);
  EXPECT_NE(claim(kUsePower), 0);
  ASSERT_EQ(Collect(anna, kTree, 5).code, 0);
  EXPECT_EQ(status(kUsePower), ws::Status_CanGet);
  EXPECT_EQ(claim(kUsePower), 0);
  EXPECT_NE(claim(kUsePower), 0);
  // The claim moves one track by 10, and the five finds at once move the other by the power they
  // cost. The two are independent.
  EXPECT_EQ(TrackProgress(anna.player, "islandtask"), 10);
  EXPECT_EQ(TrackProgress(anna.player, "energyConsume"), 5 * GoodsAt(kTree).needEnergy);

  Give(anna, {{GoodsAt(kPier).costs.front().id, 50}});
  ASSERT_EQ(Collect(anna, kPier).code, 0);
  // Clears what the repair pushed, so the list read below is the one of the new day.
  anna.game.Pushes().clear();
  clock.Sleep(kDay);
  server.Update();
  const auto tasks = anna.game.Pushes<ws::PushIslandDailyTask>("game.island.task").back();
  for (const ws::TaskCommonInfo& task : tasks.list()) {
    // The task of the day is back at 0, while the one for opened areas keeps the pier's area from
    // yesterday.
    if (task.taskid() == kUsePower) EXPECT_EQ(task.taskcondinfo(0).condprogress(), 0);
    if (task.taskid() == kOpenAreas) EXPECT_EQ(task.taskcondinfo(0).condprogress(), 1);
  }
}

TEST_F(ExpeditionTest, AnAlbumPaysOnceEachTimeThatItsSeasonComesRound) {
  SecondPlayer anna(server, 12);
  const auto& themes = engine::Run::Get<Content>().cards.themeInfos;
  // The main theme whose time includes the present moment. Its first sub-theme is the album that
  // is filled.
  const auto season = std::ranges::find_if(themes, [](const game::ThemeInfo& theme) {
    return theme.themeType == game::ThemeType::Main && theme.startTime < Now() && Now() < theme.endTime;
  });
  const int id = season->subThemeId.front();
  const game::ThemeInfo& album = *game::FindRow(themes, &game::ThemeInfo::themeId, id);
  const std::string track = fmt::format("themeCard_{}", id);
  // Claims the whole album. The claim needs the sid that the server pushed for this track, and
  // later pushes overwrite earlier ones, so the newest is sent.
  const auto claim = [&] {
    ws::ProgClaimReq request;
    request.set_progkey(track);
    request.set_claimpg(int(album.cardIds.size()));
    for (const auto& push : anna.game.Pushes<ws::GameUserProg>("game.user.prog"))
      if (push.progs().contains(track)) request.set_sid(push.progs().at(track).sid());
    return anna.game.Ask("activity.prog.claim", request).code;
  };
  // The claim is tried before each card, so it must fail for an empty album and for one that lacks
  // a single card. Three copies of each card arrive in two gifts, yet the season's track counts
  // different cards, not copies.
  for (const int card : album.cardIds) {
    EXPECT_NE(claim(), 0);
    Give(anna, {{card, 2}});
    Give(anna, {{card, 1}});
  }
  EXPECT_EQ(TrackProgress(anna.player, fmt::format("themeCard_{}", season->themeId)), album.cardIds.size());
  EXPECT_EQ(claim(), 0);
  EXPECT_NE(claim(), 0);

  // After one season the cards are still there, though the album can't be claimed. After the
  // second its own turn comes again: cards and progress are back to 0.
  clock.Sleep(double(kSeasons.length));
  server.Update();
  EXPECT_EQ(CountItem(anna.player, album.cardIds[0]), 3) << "another season's turn";
  EXPECT_NE(claim(), 0);
  clock.Sleep(double(kSeasons.length));
  server.Update();
  EXPECT_EQ(CountItem(anna.player, album.cardIds[0]), 0);
  EXPECT_EQ(TrackProgress(anna.player, track), 0);
}

// Else the player pays for a whole find to get the last piece.
TEST_F(ExpeditionTest, WhatIsNeededComesInWholeFinds) {
  std::map<int, int> finds;  // the smallest of each material
  // Visits the rewards of common goods only. It runs twice: first to learn the smallest finds,
  // then to check that larger finds are multiples of them.
  const auto forEachFind = [](auto&& visit) {
    for (const IslandGoodsData& goods : Config().islandGoods)
      for (const ItemConf& found : goods.rewards)
        if (goods.type == IslandGoodsType::Common) visit(found);
  };
  forEachFind([&](ItemConf found) {
    // For a material seen before, try_emplace leaves the entry alone and returns it, so the first
    // amount starts the minimum and later ones can only lower it.
    int& least = finds.try_emplace(found.id, found.num).first->second;
    least = std::min(least, found.num);
  });
  // With a smallest find of 5, a cost of 20 passes and 22 leaves 2 over and fails. Items that no
  // common find brings are passed over. The finds must be complete before this is used.
  const auto check = [&](ItemConf item) {
    if (const int* find = engine::FindValue(finds, item.id)) EXPECT_EQ(item.num % *find, 0) << item.id;
  };
  forEachFind(check);
  for (const IslandGoodsData& goods : Config().islandGoods) {
    for (const ItemConf& cost : goods.costs) {
      check(cost);
      // Things that are made have no find of their own, so their parts are checked instead.
      if (const auto* product = engine::Run::Get<Content>().items.GetOrDefault(cost.id))
        std::ranges::for_each(product->costList, check);
    }
  }
}

// Plays by the server's answers alone.
class Explorer {
 public:
  // The callback decides how time passes, as only the test holds the clock. An Explorer serves one
  // player on one island: what it has done is kept by place id and isn't reset when the run
  // changes. The player must outlive it.
  Explorer(SecondPlayer& player, std::function<void(int64_t)> wait)
      : player_(player), wait_(std::move(wait)) {}

  // Does what the line of tasks asks for until the power is used up. True when all is done.
  bool Visit() {
    // The position is a member, so the next visit goes on with the task that stopped this one. A
    // task without items to obtain asks for a place to be finished.
    for (; task_ < TheIsland().tasks.size(); ++task_) {
      const game::IsLandTaskConfData& task = TheIsland().tasks[task_];
      const bool isDone =
          task.obtainItem.empty()
              ? Finish(task.unlockItem)
              : std::ranges::all_of(task.obtainItem, [&](ItemConf item) { return Obtain(item); });
      if (!isDone) return false;
    }
    return true;
  }
  // Repairs first what leads to the things that the player likes, and of those what costs the least power,
  // less that which lies behind it.
  void Plan(const std::set<int>& likes = {}) {
    // The map sorts by liked things, negated so that more comes first, then by net power: (-2, 30)
    // goes before (0, 5). A repair for 40 whose area brings 50 counts as -10. Of two equal keys
    // the first is kept, and the other gets its turn in a later round. The ranking is rebuilt
    // after each success, since a new area adds repairs.
    for (bool goesOn = true; goesOn;) {
      std::map<std::pair<int, double>, int> repairs;
      for (const IslandLayoutConfData& place : TheIsland().layout)
        if (place.unlockArea > 0 && IsLeft(place))
          repairs.try_emplace(
              {-LikedAt(place, likes), PriceOf(GoodsAt(place.id).costs) - PowerIn(place.unlockArea)},
              place.id);
      // Stops at the first repair that succeeds. One that fails may have spent power on materials,
      // which stay in the bag for another try.
      goesOn = std::ranges::any_of(repairs, [this](const auto& repair) { return Finish(repair.second); });
    }
  }
  // Clears away whatever comes first until the power is used up, and repairs what that is enough for.
  void Wander() {
    // Tries the open places in random order until the server accepts one, then shuffles again.
    // Refusals cost nothing, so a repair goes through only once enough material happens to be
    // there.
    for (bool goesOn = true; goesOn;) {
      std::vector<int> places;
      for (const IslandLayoutConfData& place : TheIsland().layout)
        if (IsLeft(place)) places.push_back(place.id);
      std::ranges::shuffle(places, dice_);
      goesOn = std::ranges::any_of(places, [this](int id) { return Do(id); });
    }
  }
  size_t Tasks() const { return task_; }
  // Looks the places up on the present island, so it has to be asked before the week changes.
  int Areas() const {
    return int(std::ranges::count_if(done_, [](int id) { return Place(id).unlockArea > 0; }));
  }
  int powerUsed = 0;
  std::map<int, int> found;  // and won

 private:
  int Have(int item) { return CountItem(player_.player, item); }
  // Area 0 is open from the start, any other once a finished place unlocks it. Places that must
  // come before are not considered here; Finish sees to those.
  bool IsLeft(const IslandLayoutConfData& place) const {
    const bool isHere = place.areaId == 0 || std::ranges::any_of(done_, [&](int id) {
                          return Place(id).unlockArea == place.areaId;
                        });
    return isHere && !done_.contains(place.id);
  }
  // Estimates power from the cheapest common find: 6 power for 3 logs is 2 each, so 10 logs cost
  // 20. Things that are made are priced by their parts, recursively. A material without a common
  // find costs infinity and sorts its repair last. Stock in the bag and closed areas are ignored.
  static double PriceOf(const std::vector<ItemConf>& costs) {
    double power = 0;
    for (const ItemConf& cost : costs) {
      double least = INFINITY;
      for (const IslandGoodsData& goods : Config().islandGoods)
        for (const ItemConf& reward : goods.rewards)
          if (goods.type == IslandGoodsType::Common && reward.id == cost.id)
            least = std::min(least, double(goods.needEnergy) / reward.num);
      const auto* product = engine::Run::Get<Content>().items.GetOrDefault(cost.id);
      power += cost.num * (product->costList.empty() ? least : PriceOf(product->costList));
    }
    return power;
  }
  // How many of them the repair and the area behind it bring.
  static int LikedAt(const IslandLayoutConfData& repair, const std::set<int>& likes) {
    int liked = 0;
    for (const IslandLayoutConfData& place : TheIsland().layout)
      if (place.id == repair.id || place.areaId == repair.unlockArea)
        for (const ItemConf& reward : GoodsAt(place.id).rewards)
          liked += likes.contains(reward.id) ? reward.num : 0;
    return liked;
  }
  // Counts only what places without a cost bring, as a further repair would have to be paid for
  // first. The power for clearing them isn't subtracted.
  static int PowerIn(int area) {
    int power = 0;
    for (const IslandLayoutConfData& place : TheIsland().layout)
      for (const ItemConf& reward : GoodsAt(place.id).rewards)
        if (place.areaId == area && reward.id == kIsLandPowerKey && GoodsAt(place.id).costs.empty())
          power += reward.num;
    return power;
  }
  // The records change only when the server accepts. A place stays done here even if it grows
  // again, so no place is used twice.
  bool Do(int id) {
    const ws::IslandMakeCollectReq request({.islandid = IslandNow(), .id = id, .multiply = 1});
    if (player_.game.Ask("activity.island.collect", request).code != 0) return false;
    powerUsed += GoodsAt(id).needEnergy;
    for (const ItemConf& reward : GoodsAt(id).rewards) found[reward.id] += reward.num;
    return done_.insert(id).second;
  }
  // Finishes the place: pays for it, and first finishes the places that come before it.
  bool Finish(int id) {
    // Makes repeated calls harmless, and lets a later visit pass over the steps that an earlier
    // one completed before its power ran out.
    if (done_.contains(id)) return true;
    for (const int before : Place(id).beforeIds)
      if (!Finish(before)) return false;
    for (const ItemConf& cost : GoodsAt(id).costs)
      if (!Obtain(cost)) return false;
    return Do(id);
  }
  bool Obtain(ItemConf item) {
    if (const auto* product = engine::Run::Get<Content>().items.GetOrDefault(item.id);
        !product->costList.empty())
      return Have(item.id) >= item.num || Make(*product);
    // One find may bring power instead of the item, so the stock needn't grow in each round. The
    // loop still ends, because each success uses up a place.
    while (Have(item.id) < item.num)
      if (!Find(item.id)) return false;
    return true;
  }
  // Chooses the open place with the least power per piece: 10 power for 5 logs, at 2 each, beats
  // 10 for 4. Places that bring power compete on the same scale, so one that costs nothing has
  // price 0 and is taken at once. Equal prices keep the first place, and 0 means that nothing was
  // found.
  bool Find(int item) {
    int best = 0;
    double least = INFINITY;  // power for each
    for (const IslandLayoutConfData& place : TheIsland().layout) {
      const IslandGoodsData& goods = GoodsAt(place.id);
      if (goods.type != IslandGoodsType::Common || !IsLeft(place)) continue;
      for (const ItemConf& reward : goods.rewards) {
        const double price = double(goods.needEnergy) / reward.num;
        if ((reward.id != item && reward.id != kIsLandPowerKey) || price >= least) continue;
        best = place.id;
        least = price;
      }
    }
    return best != 0 && Finish(best);
  }
  bool Make(const game::ItemConfData& product) {
    for (const ItemConf& part : product.costList)
      if (!Obtain(part)) return false;
    const ws::GetIslandInfoReq look({.islandid = IslandNow()});
    // Asks anew at each call, because the slots after the wait differ from those before it.
    const auto workshops = [&] {
      return player_.game.Ask("activity.island.info", look).As<ws::GetIslandInfoResp>().userproductinfos();
    };
    if (workshops().empty()) return false;
    const int64_t workshop = workshops()[0].uniqueunitid();
    ws::MultiMakeProductReq make;
    *make.add_list() = ws::MakeProductReq({.itemid = product.id, .uniqueunitid = workshop});
    if (player_.game.Ask("produce.multi.make", make).code != 0) return false;
    // One second more than the building takes, so the piece is ready when it is collected.
    wait_(product.buildTime + 1);
    ws::MultiCollectProductReq collect;
    ws::CollectProductReq& piece = *collect.add_list();
    piece.set_uniqueunitid(workshop);
    // A copy, since the list it comes from is a temporary that is gone after this statement.
    const auto info = workshops()[0];
    for (const ws::ProductInfo& slot : info.productinfo()) {
      if (slot.itemid() == product.id) {
        piece.set_productid(slot.productid());
        piece.set_slotid(slot.slotid());
      }
    }
    return player_.game.Ask("produce.multi.collect", collect).code == 0;
  }

  SecondPlayer& player_;
  std::function<void(int64_t)> wait_;
  std::set<int> done_;
  size_t task_ = 0;
  // A fixed seed, so the wanderer makes the same choices each time the test runs.
  std::minstd_rand dice_{7};
};

TEST_F(ExpeditionTest, OnEachIslandThreeVisitsADayFinishTasksThatLeadAnotherWay) {
  const auto wait = [&](int64_t seconds) {
    clock.Sleep(double(seconds));
    server.Update();
  };
  std::set<std::vector<int>> ways;
  for (int week = 1; week <= 3; ++week) {
    // A new player and a new Explorer for each week, because finished places belong to one island.
    SecondPlayer anna(server, 12);
    Explorer bot(anna, wait);
    int visits = 1;
    // Eight hours would give 120 points, so the bar is full at each visit. Three visits a day for
    // seven days make 21, with 20 waits of 160 hours in all, which still fits into the week.
    for (; !bot.Visit() && visits < 21; ++visits) wait(8 * kHour);
    EXPECT_EQ(bot.Tasks(), TheIsland().tasks.size()) << "island " << IslandNow();
    std::printf("island %d: %d visits, %d power\n", IslandNow(), visits, bot.powerUsed);
    std::vector<int> way;
    for (const game::IsLandTaskConfData& task : TheIsland().tasks) way.push_back(task.unlockItem);
    ways.insert(way);
    wait(kWeeks.End(kWeeks.Current()) - Now() + kHour);
  }
  EXPECT_EQ(ways.size(), 3u);
}

// One full bar of power each evening. The price and what lies behind a repair are told before it is paid for.
TEST_F(ExpeditionTest, WhoChoosesTheWayGetsFurtherThanWhoFollowsTheArrowOrWanders) {
  constexpr int kEvenings = 7, kMidweek = 3;
  SecondPlayer anna(server, 12), ben(server, 12), carla(server, 12);
  const auto wait = [&](int64_t seconds) {
    clock.Sleep(double(seconds));
    server.Update();
  };
  Explorer plans(anna, wait), follows(carla, wait), wanders(ben, wait);
  for (int evening = 1; evening <= kEvenings; ++evening) {
    plans.Plan();
    follows.Visit();
    wanders.Wander();
    std::printf("evening %d: areas %d with a plan, %d after the arrow, %d at random\n", evening,
                plans.Areas(), follows.Areas(), wanders.Areas());
    if (evening == kMidweek) EXPECT_GE(plans.Areas(), follows.Areas() + 2);
    // In 23 hours the bar fills completely. Six such waits come to 138 hours, so there is room in
    // the week for the building times, which pass for all three players at once.
    if (evening < kEvenings) wait(kDay - kHour);
  }
  EXPECT_GE(plans.Areas(), follows.Areas());
  EXPECT_GT(follows.Areas(), wanders.Areas());
}

// What is left to explore is no less for who comes two days before the end.
TEST_F(ExpeditionTest, ALateGuestsFirstEveningLeavesMostOfTheIsland) {
  // 47 hours remain of the run.
  clock.SetUtc(double(kWeeks.End(kWeeks.Current()) - 2 * kDay + kHour));
  server.Update();
  SecondPlayer anna(server, 30);
  // The wait does nothing, so the evening is a single moment: no power grows back, and nothing
  // that takes time to build gets any.
  Explorer guest(anna, [](int64_t) {});
  guest.Plan();
  ASSERT_GT(guest.Areas(), 0);
  const auto& standings = anna.player.Get<EventStandings>().byRun;
  // The expedition's run is recognized by its score, which equals the number of opened areas. That
  // is why this number must be above 0: otherwise any run without a score would match.
  const auto expedition =
      std::ranges::find_if(standings, [&](const auto& run) { return run.second.score == guest.Areas(); });
  ASSERT_NE(expedition, standings.end());
  // The last step of the track needs at least twice what the guest reached in one evening.
  EXPECT_GE(expedition->second.track.back().score, 2 * guest.Areas());
}

// Two sensible players go different ways: one to the cards, one to the power.
TEST_F(ExpeditionTest, TwoPlansGetAlongAlikeAndBringDifferentThings) {
  constexpr int kEvenings = 5, kSecond = 2;
  const std::set<int> cards{20011, 20111, 20211}, power{kIsLandPowerKey};
  SecondPlayer anna(server, 12), ben(server, 12);
  const auto wait = [&](int64_t seconds) {
    clock.Sleep(double(seconds));
    server.Update();
  };
  Explorer collector(anna, wait), explorer(ben, wait);
  const auto count = [](const Explorer& who, const std::set<int>& kinds) {
    int sum = 0;
    for (const int kind : kinds) sum += engine::ValueOr(who.found, kind);
    return sum;
  };
  for (int evening = 1; evening <= kEvenings; ++evening) {
    collector.Plan(cards);
    explorer.Plan(power);
    for (const auto& [who, likes] : {std::pair(&collector, "cards"), {&explorer, "power"}})
      std::printf("evening %d, who likes %s: %d areas, %d chests of cards, %d power\n", evening, likes,
                  who->Areas(), count(*who, cards), count(*who, power));
    // Power helps at once, and then the others catch up.
    EXPECT_LE(std::abs(collector.Areas() - explorer.Areas()), evening < kSecond ? 2 : 1) << evening;
    // Checked on the second evening only: each of the two must by then have more of what it likes
    // than the other has.
    if (evening == kSecond) {
      EXPECT_GT(count(collector, cards), count(explorer, cards));
      EXPECT_LT(count(collector, power), count(explorer, power));
    }
    if (evening < kEvenings) wait(kDay - kHour);
  }
}

}  // namespace
}  // namespace server
