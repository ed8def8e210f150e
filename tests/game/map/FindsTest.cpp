// Things to pick up, through real touches and sockets.
#include "game/map/FarmCollectModule.h"
#include "game/map/edit/BatchEdit.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/island.pb.h"
#include "game/scene/world/Construction.h"
#include "server/Calendar.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

class FindsTest : public Builder {
 protected:
  void SetUp() override {
    Builder::SetUp();
    ASSERT_TRUE(Finds().empty()) << "not for beginners";
    // The experience lifts the player out of the beginner's levels. Give() also closes the windows
    // that this opens, which would otherwise catch the taps.
    Give({{kExpKey, 600}});
    ASSERT_FALSE(Finds().empty());
  }
  // Asks the map anew at each call, so a count taken before an action can be compared with one
  // taken after it.
  std::vector<Object*> Finds() const { return map.GetBuildsByBuildingType(BuildingType::Collection); }
};

TEST_F(FindsTest, OneTapPicksItUp) {
  const size_t lying = Finds().size();
  const Object& find = *Finds().front();
  Farm::LookAt(find.Position());
  const auto counts = server::AllItems(ServerPlayer());
  person.TapAt(OnScreen(find));
  album.Add("find");
  test.Play(3);
  EXPECT_EQ(Finds().size(), lying - 1);
  // It doesn't matter which item the find yields, just that the server's counts have changed.
  EXPECT_NE(server::AllItems(ServerPlayer()), counts);
  EXPECT_EQ(Differences(), "");
}

TEST_F(FindsTest, EachDayBringsMoreUpToALimit) {
  const size_t first = Finds().size();
  std::vector<size_t> lying;
  for (int day = 0; day < 3; ++day) {
    test.clock.SetUtc(kStart + (day + 1) * server::kDay);
    test.Play(5);
    lying.push_back(Finds().size());
  }
  // The first new day doubles the number, and the next two add nothing: with 3 at first, the list
  // would be 6, 6, 6.
  EXPECT_EQ(lying, std::vector<size_t>(3, 2 * first));
  EXPECT_EQ(Differences(), "");
}

TEST_F(FindsTest, AHouseIsNoFind) {
  test.critic.Expect("ErrorCode");
  const std::string before = OfServer();
  // Sends the farmhouse's id in the request meant for finds. The server's state has to stay as it
  // was.
  WebsocketClient::SendEvent(
      "building.resource.collect",
      ws::BuildingResourceCollect({.buildingid = uint64_t(map.GetUnits(kFarmhouse).front()->uid)}));
  test.Play(1);
  EXPECT_EQ(OfServer(), before);
}

TEST_F(FindsTest, OneUnderARearrangedTreeIsLostOnBothSides) {
  const size_t lying = Finds().size();
  // The cell is noted before the rearranging starts, because the finds are gone from the map as
  // long as it lasts.
  const IVec3 cell = Finds().front()->Get<Craftable>()->Cell();
  auto& batch = engine::Run::Get<BatchEdit>();
  batch.SyncBuiltConstructionDic();
  EXPECT_TRUE(Finds().empty());
  Construction& tree = *map.GetConstruction(map.GetUnits(kTree).front()->uid);
  // The tree gives up its old cells before its position changes and takes the new ones afterwards.
  // In another order it would release cells that it never held.
  tree.LeaveCells();
  tree.object->Get<BuildInfo>()->cellIndex = cell;
  map.UpdateMapInfo(tree.uid, cell, 0);
  tree.TakeCells();
  batch.Confirm();
  test.Play(1);
  EXPECT_EQ(Finds().size(), lying - 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(FindsTest, ThePlayerIsLedToOneThatYieldsWhatTheyLookFor) {
  // No find yields wheat, so a message appears instead of an arrow. Coins do have a find to point
  // at.
  GameManager::FarmCollectModule().JumpToCollect(kWheat);
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("TipManager/textDescrip"));
  EXPECT_FALSE(person.Sees("BubbleArrow"));
  GameManager::FarmCollectModule().JumpToCollect(kCoinKey);
  EXPECT_TRUE(person.WaitFor("BubbleArrow"));
}

}  // namespace
}  // namespace game
