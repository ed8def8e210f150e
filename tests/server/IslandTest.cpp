// What the server lets a player do with their island, whatever their game has checked.
#include "server/features/Island.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Tile.h"
#include "server/Service.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"
#include "server/features/Snapshot.h"
#include "server/features/Workers.h"

namespace server {
namespace {

using namespace game;
using Error = NetWorkErrorCode;

// The values go out as optype, so kMove is sent as 2, kSell as 3 and kStore as 4. One added in the
// middle would change what the later ones ask for.
enum { kBuild = 1, kMove, kSell, kStore };
constexpr int kChickenCoop = 1305, kCottage = 305, kCityHall = 2205, kRoadEntry = 3205;
constexpr int kBrick = 101, kWater = 201, kSoil = 1;

// Requests take the player's way: packed into bytes, handed to the visit, and judged by the code
// in the answer that comes back on the line. What a test needs beforehand is put straight into the
// realm instead. Each test gets a new fixture, so neither buildings nor coins carry over.
class BuildRequestTest : public testing::Test {
 protected:
  BuildRequestTest() {
    // A fixed start makes times repeatable; from here the clock moves when a test steps it.
    run_.Get<engine::Clock>().SetUtc(1'700'000'000);
    AddFeatures(service_, service_);
    visit_ = service_.Admit(player_.id, ParseTarget("/"), line_);
    visit_->Opened();
  }

  // Selling and storing need no cell, so it may stay empty. The turn runs from 0 to 3; the
  // refusals below send 4 as one that doesn't exist.
  struct Operation {
    int type;
    int64_t what;  // a new unit's kind, else its id
    const char* cell = "";
    int dir = 0;
  };
  // All operations travel in one request and share one code, which lets a test see whether a bad
  // one spoils the good ones before it.
  int Operate(const std::vector<Operation>& operations) {
    ws::MultiOperateUnitReq request;
    for (const Operation& operation : operations) {
      ws::OperateUnitList& entry = *request.add_operatelist();
      entry.set_optype(operation.type);
      // A new building has no id yet, so its kind goes into another field than the id of one that
      // stands.
      operation.type == kBuild ? entry.set_unitid(int(operation.what))
                               : entry.set_id(uint64_t(operation.what));
      entry.set_gridpos(operation.cell);
      entry.set_dir(operation.dir);
    }
    return Ask("resource.unit.multi.operate", request);
  }
  // The tile's id is made from cell and turn, so the same cell with another turn is another tile
  // to the server. The map is chosen by the type: terrain or floor.
  int Pave(int type, IVec3 cell, int dir = 0) {
    ws::BuildingOperateMapReq request;
    *request.add_operatelist() = ws::OperateData(
        {.uniqueid = Tile::Id(cell, dir),
         .unitid = type,
         .optype = 1,
         .maptype = int(Tile::IsTerrain(type) ? game::MapType::Terrain : game::MapType::Floor)});
    return Ask("building.operate.map", request);
  }
  // The answer must be the last message sent before Received returns, as the line keeps just one.
  // A code of 0 means success.
  int Ask(const char* event, const google::protobuf::MessageLite& data) {
    ws::Req request({.identifier = 1003});
    request.mutable_sendmsgreq()->set_event(event);
    // The request is packed twice: its own bytes become the data of the envelope, which is then
    // packed itself.
    request.mutable_sendmsgreq()->set_data(data.SerializeAsString());
    visit_->Received(request.SerializeAsString());
    return line_->last.pushdata().errcode();
  }

  void Give(const ItemCounts& items) {
    realm_.Do([&] { GiveItems(player_, items); });
  }
  // Gives 0 if no such building stands. Asked twice without a change in between, it gives the same
  // id, which the case of the tree sold twice relies on.
  int64_t First(int unit) {
    for (const auto& [id, building] : player_.Get<Island>().buildings) {
      if (building.unit == unit) return id;
    }
    return 0;
  }
  // Island and items as text, so that one comparison finds a change in either.
  std::string State() { return engine::ToJson(player_.Get<Island>()) + engine::ToJson(AllItems(player_)); }

  struct Line : Peer {
    ws::Resp last;
    // Parsing clears the message first, so nothing of an earlier answer shows through.
    void Send(std::string_view bytes) override { last.ParseFromString(std::string(bytes)); }
    void Close(int) override {}
  };
  // Members are built from here downwards and destroyed in reverse: the service finds its realm
  // ready, and the visit goes before the service and the realm.
  engine::Run run_;
  engine::LogCapture log_;
  Realm realm_;
  Service service_{realm_, Service::Kind::Game};
  Player& player_ = realm_.AddPlayer(7);
  std::shared_ptr<Line> line_ = std::make_shared<Line>();
  std::unique_ptr<Visit> visit_;
};

TEST_F(BuildRequestTest, AStationIsForWhoeverHasSomebodyAboutToNeedIt) {
  constexpr int kBella = 1020110, kBrock = 1030110, kFeedingCenter = 310505;
  // With so many coins the price can't be the reason for the refusal.
  Give({{kExpKey, 552}, {kCoinKey, 5000}});  // level 6
  const auto promote = [this](int worker) { realm_.Do([&] { Promote(player_, worker); }); };
  // kBella is promoted twice and kBrock once. The refusal ends with kBrock's second promotion, so
  // kBella's two don't make up for his one.
  for (const int worker : {kBella, kBella, kBrock}) promote(worker);
  EXPECT_EQ(Operate({{kBuild, kFeedingCenter, "40,0,45"}}), Error::ErrUnlock) << "the herder is a beginner";
  promote(kBrock);
  EXPECT_EQ(Operate({{kBuild, kFeedingCenter, "40,0,45"}}), 0);
}

TEST_F(BuildRequestTest, WhatIsRefusedChangesNothing) {
  // This is beyond the 12 experience that open the bakery, so a bakery is refused for its place or
  // number, not for the level.
  Give({{kExpKey, 57}});  // level 3
  // A farmhouse at 45,0,47 reaches one cell back on both sides, and so touches this one with its
  // corner.
  ASSERT_EQ(Pave(kWater, {44, 0, 46}), 0);
  const int64_t house = First(kFarmhouse);
  // Places that don't fit give StateError, values that mean nothing ParamError, and what isn't
  // open yet ErrUnlock. The land begins at x 30, so a farmhouse centred there reaches 29.
  // 2147483647 is the largest int, where adding even 1 would overflow. In the cases with two
  // operations the first alone would be fine.
  const struct {
    const char* why;
    std::vector<Operation> operations;
    int code;
  } kCases[] = {
      {"a corner on the first house", {{kBuild, kFarmhouse, "50,0,64"}}, Error::StateError},
      {"in the sea", {{kBuild, kTree, "60,0,45"}}, Error::StateError},
      {"in the fountain", {{kBuild, kTree, "53,0,66"}}, Error::StateError},
      {"a side beyond the land", {{kBuild, kFarmhouse, "30,0,50"}}, Error::StateError},
      {"so only when turned", {{kBuild, kBakery, "45,0,41", 1}}, Error::StateError},
      {"a corner in the water", {{kBuild, kFarmhouse, "45,0,47"}}, Error::StateError},
      {"two on one place", {{kBuild, kTree, "40,0,45"}, {kBuild, kTree, "40,0,45"}}, Error::StateError},
      {"no cell", {{kBuild, kFarmhouse, "2147483647,0,50"}}, Error::ParamError},
      {"no turn", {{kBuild, kTree, "40,0,45", 4}}, Error::ParamError},
      {"no building", {{kBuild, kWheat, "40,0,45"}}, Error::ParamError},
      {"the level", {{kBuild, kCottage, "40,0,45"}}, Error::ErrUnlock},
      {"too few people", {{kBuild, kChickenCoop, "40,0,45"}}, Error::ErrUnlock},
      {"the second too early",
       {{kBuild, kBakery, "40,0,45"}, {kBuild, kBakery, "40,0,48"}},
       Error::ErrUnlock},
      {"not in the store", {{kBuild, kCityHall, "40,0,45"}}, Error::StateError},
      {"a road as a building", {{kBuild, kRoadEntry, "40,0,45"}}, Error::StateError},
      {"moved onto the fields", {{kMove, house, "50,0,56"}}, Error::StateError},
      {"the harbour moved", {{kMove, First(kHarbor), "40,0,45"}}, Error::StateError},
      {"nobody's moved", {{kMove, 9999, "40,0,45"}}, Error::ParamError},
      {"a house sold", {{kSell, house}}, Error::StateError},
      {"a tree sold twice", {{kSell, First(kTree)}, {kSell, First(kTree)}}, Error::ParamError},
  };
  // Taken once, after the water was laid, and compared after every case, so small changes can't
  // add up unseen.
  const std::string before = State();
  for (const auto& c : kCases) {
    EXPECT_EQ(Operate(c.operations), c.code) << c.why;
    EXPECT_EQ(State(), before) << c.why;
    ws::MultiOperateUnitResp reply;
    reply.ParseFromString(line_->last.pushdata().data());
    // The answer must not list a building either, even where the first of two operations could
    // have been done.
    EXPECT_EQ(reply.unitlist_size(), 0) << c.why;
  }
}

TEST_F(BuildRequestTest, EachCopyHasItsPriceAndWhatWasStoredIsFree) {
  // Leaves exactly 59 coins, one less than the price, whatever the player started with.
  realm_.Do([&] { PayItems(player_, {{kCoinKey, CountItem(player_, kCoinKey) - 59}}); });
  EXPECT_EQ(Operate({{kBuild, kFarmhouse, "40,0,45"}}), Error::ResourceError) << "the second costs 60";
  Give({{kCoinKey, 1}});
  EXPECT_EQ(Operate({{kBuild, kFarmhouse, "40,0,45"}}), 0);
  EXPECT_EQ(CountItem(player_, kCoinKey), 0);

  // The purse is empty now, so the tree can only come from the store. It was put there by the
  // operation just before, in the same request.
  EXPECT_EQ(Operate({{kStore, First(kTree)}, {kBuild, kTree, "44,0,45"}}), 0);
  // The one stored tree is used up, so this one would have to be paid for.
  EXPECT_EQ(Operate({{kBuild, kTree, "45,0,45"}}), Error::ResourceError);
}

TEST_F(BuildRequestTest, AHouseIsFinishedOnceAndNotBeforeItsTime) {
  ASSERT_EQ(Operate({{kBuild, kFarmhouse, "40,0,45"}}), 0);
  ws::CollectUnitReq finish;
  // The newest building has the last id given out.
  finish.add_idlist(player_.Get<Island>().lastId);
  const int people = CountItem(player_, kPopulationKey);
  // No time has passed, and the house takes 30 seconds.
  EXPECT_EQ(Ask("resource.unit.collect", finish), Error::StateError);
  run_.Get<engine::Clock>().Step(30);
  EXPECT_EQ(Ask("resource.unit.collect", finish), 0);
  EXPECT_EQ(Ask("resource.unit.collect", finish), Error::StateError);
  // Three attempts, but the people came once: 5 more than before.
  EXPECT_EQ(CountItem(player_, kPopulationKey), people + 5);
}

TEST_F(BuildRequestTest, WithAWorkersHelpAHouseStaysFinishedWhenTheyRest) {
  constexpr int kMason = 1030110;
  realm_.Do([&] {
    Promote(player_, kMason);
    // The target is set before the house is begun, so the help counts from the start.
    Retrain(player_, kMason, [](Worker& mason) { mason.target = kFarmhouse; });
  });
  ASSERT_EQ(Operate({{kBuild, kFarmhouse, "40,0,45"}}), 0);
  const int64_t house = player_.Get<Island>().lastId, begun = Now();
  const int64_t finish = FinishOf(player_, GetBuilding(player_, house));
  // Without help it would be 30 seconds, so the mason must have saved at least one.
  EXPECT_LT(finish, begun + 30);
  // Going second by second with an update each time shows that the mason works right up to the
  // end, not just at the start.
  while (Now() < finish) {
    EXPECT_TRUE(player_.Get<Workers>().hired.at(kMason).isWorking);
    run_.Get<engine::Clock>().Step(1);
    service_.Update();
  }
  EXPECT_FALSE(player_.Get<Workers>().hired.at(kMason).isWorking);
  // If the time were reckoned anew without the resting mason, it would move back towards 30
  // seconds, and a finished house would be unfinished again.
  EXPECT_LE(FinishOf(player_, GetBuilding(player_, house)), finish);
  realm_.Do([&] { Retrain(player_, kMason, [](Worker& mason) { mason.target = kBakery; }); });
  EXPECT_LE(FinishOf(player_, GetBuilding(player_, house)), finish) << "somebody else's place now";
  ws::CollectUnitReq take;
  take.add_idlist(house);
  EXPECT_EQ(Ask("resource.unit.collect", take), 0);
}

TEST_F(BuildRequestTest, BuildingsMayChangePlacesInOneRequest) {
  const int64_t plot = First(kPlowland);
  // Each plot goes where the other still stands. Checked one by one, the first move would fail, so
  // room has to be judged by how things lie after the whole request.
  EXPECT_EQ(Operate({{kMove, plot, "51,0,57"}, {kMove, plot + 1, "50,0,57"}}), 0);
  EXPECT_EQ(GetBuilding(player_, plot).cell, IVec3(51, 0, 57));
}

TEST_F(BuildRequestTest, TilesNeedRoomToo) {
  ASSERT_EQ(Pave(kBrick, {40, 0, 45}), 0);
  EXPECT_EQ(Pave(kWater, {42, 0, 44}), Error::ErrUnlock);
  EXPECT_EQ(Pave(0, {42, 0, 44}), Error::ErrUnlock) << "a floor";
  // The same water that was refused above is accepted from here on, so the later refusals are
  // about room.
  Give({{kLevelKey, 2}});
  // Three cells of water in a row, z 44 to 46, just long enough for the bridge below.
  for (int z = 44; z <= 46; ++z) ASSERT_EQ(Pave(kWater, {42, 0, z}), 0);
  EXPECT_EQ(Pave(kBrick, {40, 0, 45}, 1), Error::StateError) << "a second one, turned";
  EXPECT_EQ(Pave(kBrick, {29, 0, 45}), Error::StateError) << "beyond the land";
  EXPECT_EQ(Pave(kBrick, {42, 0, 45}), Error::StateError) << "on water";
  EXPECT_EQ(Pave(kWater, {40, 0, 45}), Error::StateError) << "under a road";
  EXPECT_EQ(Pave(kWater, {47, 0, 61}), Error::StateError) << "under a house";
  EXPECT_EQ(Pave(kBrick, {60, 0, 45}), Error::StateError) << "in the sea";
  EXPECT_EQ(Pave(126, {41, 0, 45}), Error::ParamError);
  EXPECT_EQ(Pave(kBrick, {41, 0, 45}, 4), Error::ParamError);
  // The same cell refused water above, so it is the kind of terrain that matters, not the house
  // alone.
  EXPECT_EQ(Pave(kSoil, {47, 0, 61}), 0) << "soil lies under anything";

  // Put into the store directly, so that neither price nor level decides, but the place.
  realm_.Do([&] { player_.Edit<Island>().store[kBridge] = 1; });
  EXPECT_EQ(Operate({{kBuild, kBridge, "42,0,46"}}), Error::StateError) << "one end on the grass";
  // Centred on z 45 it lies on 44 to 46, all water; on 46 it would have reached 47. The refused
  // attempt must have left it in the store.
  EXPECT_EQ(Operate({{kBuild, kBridge, "42,0,45"}}), 0);
}

TEST_F(BuildRequestTest, ABuildingIsNewFromItsLevelUntilItWasSeen) {
  // Locked is looked at first, so a building that is both locked and new counts as locked.
  const auto bakery = [&] {
    ws::GetUserAssetResp state;
    realm_.Do([&] { state = TakeSnapshot(player_); });
    for (const ws::UnitLock& lock : state.unitlocklist()) {
      if (lock.unitid() == kBakery) return lock.locked() ? "locked" : lock.newlocked() ? "new" : "open";
    }
    return "unknown";
  };
  ws::ReadNewUnlockUnitReq seen;
  seen.add_unitidlist(kBakery);
  // Looking at it too early must not use up the news: it is still new once the level is reached.
  EXPECT_EQ(Ask("resource.unlock.review", seen), Error::ErrUnlock);
  EXPECT_STREQ(bakery(), "locked");
  Give({{kExpKey, 12}});
  EXPECT_STREQ(bakery(), "new");
  EXPECT_EQ(Ask("resource.unlock.review", seen), 0);
  EXPECT_STREQ(bakery(), "open");
}

TEST_F(BuildRequestTest, AWonBuildingIsNewUntilItWasSeenWhateverThePlayersLevel) {
  constexpr int kFountain = 52705;
  const auto isNew = [&] {
    ws::GetUserAssetResp state;
    realm_.Do([&] { state = TakeSnapshot(player_); });
    return std::ranges::any_of(state.unitlocklist(), [](const ws::UnitLock& lock) {
      // Unlike the bakery's check, this one doesn't ask whether it is locked, as a won building is
      // new even below its level.
      return lock.unitid() == kFountain && lock.newlocked() == 1;
    });
  };
  EXPECT_FALSE(isNew());
  realm_.Do([&] { GiveReward(player_, kFountain, 1); });
  EXPECT_TRUE(isNew());
  ws::ReadNewUnlockUnitReq seen;
  seen.add_unitidlist(kFountain);
  EXPECT_EQ(Ask("resource.unlock.review", seen), 0);
  EXPECT_FALSE(isNew());

  // Winning another makes it new again, though the first was seen.
  realm_.Do([&] { GiveReward(player_, kFountain, 1); });
  Give({{kExpKey, 65'000}});  // its level opens it, too
  EXPECT_TRUE(isNew());
  // It is new for two reasons now, the prize and the level, and one look must settle both.
  EXPECT_EQ(Ask("resource.unlock.review", seen), 0);
  EXPECT_FALSE(isNew());
}

}  // namespace
}  // namespace server
