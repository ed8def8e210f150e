// Nobody stands inside a building: neither beside what they are about, nor when one is built where they are.
#include <gtest/gtest.h>

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/plots/MapLockModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/rules/GridUtil.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/SeeThrough.h"
#include "game/shell/GameManager.h"
#include "game/social/SendGiftModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/UIModule.h"
#include "server/features/Gifts.h"
#include "server/features/Workers.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Bases are constructed in the order in which they are listed, so WithPeople is in force before
// Farm sets up its game.
class RoomToStandTest : public testing::Test, WithPeople, protected Farm {
 protected:
  RoomToStandTest() : Farm(Level{12}) {}
  void SetUp() override {
    test.server.realm.Do([&] { server::Promote(ServerPlayer(), kGrace); });
    ASSERT_TRUE(test.PlayToHome());
    // Windows that open by themselves in the first seconds are closed afterwards, so they don't
    // disturb the tests.
    test.Play(3);
    GameManager::UIModule().CloseAllUIDialogAndFrame();
  }

  // The building on whose cells that place is; empty elsewhere.
  static std::string BuildingAt(Vec3 place) {
    const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(place);
    for (const Object* root : Run::Get<World>().ActiveScene().Roots()) {
      for (const Construction* unit : root->GetAllInChildren<Construction>()) {
        // Markers and presents are passed over because they are among those whose place is asked
        // about, and would otherwise be found standing in themselves. Decorations don't count as
        // buildings here. The cells are taken with the unit's direction, so a turned building
        // covers its turned outline.
        if (unit->unitId != kGuideMarker && unit->unitId != kGiftBox && unit->IsObstacle() &&
            !BuildDataManager::IsGarnishId(unit->unitId) &&
            Placement::GetCells(unit->unitId, unit->Cell(), unit->Dir()).Contains(cell))
          return BuildingInfo::GetBuildNameById(unit->unitId);
      }
    }
    return "";
  }
  // Searches the whole active scene, so hens and workers are found as well as villagers, wherever
  // they hang in the tree.
  static std::vector<NpcActionController*> People() {
    std::vector<NpcActionController*> all;
    for (const Object* root : Run::Get<World>().ActiveScene().Roots())
      std::ranges::copy(root->GetAllInChildren<NpcActionController>(), std::back_inserter(all));
    return all;
  }
  // A place that Placement offers for a farmhouse, starting from this cell, so that a house can be
  // put there in the tests.
  static Vec3 Lawn() { return Run::Get<Placement>().GetBuildInitPos(kFarmhouse, IVec3(42, 0, 62)); }
  static Object& Fairy(Vec3 place, SoftGuideType type) {
    return *Construction::InstantiateAngle(place, {.key = "angel", .confType = type, .itemId = kBakery},
                                           nullptr)
                ->object;
  }
};

TEST_F(RoomToStandTest, TheFairyFindsItBesideEachBuilding) {
  int moved = 0;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    if (unit.unitId == kPlowland || BuildDataManager::IsGarnishId(unit.unitId)) continue;
    const Vec3 beside =
        GridUtil::GetCellPositionFromGridCellIndex(unit.pos + SoftGuideModule::CityHallBuildOffset);
    // Counts the places at which the plain offset from a building ends up inside one. Without such
    // a case the test would pass even if the fairy never gave way.
    moved += BuildingAt(beside) != "";
    Object& fairy = Fairy(beside, SoftGuideType::Product);
    EXPECT_EQ(BuildingAt(fairy.Position()), "") << "beside " << unit.unitId;
    // Goes before the next building's turn, so the fairies don't pile up.
    fairy.Destroy();
  }
  EXPECT_GT(moved, 0) << "nothing was in her way";
}

TEST_F(RoomToStandTest, EverybodyMakesRoomForAHouse) {
  test.server.realm.Do([&] { server::DeliverGift(ServerPlayer(), 90002); });
  test.Play(3);
  // The references are checked before use, since the objects belong to the scene and may be gone
  // when their turn comes.
  std::map<std::string, Ref<Object>> all;
  all["present"] = GameManager::SendGiftModule().GetGiftBox(1);
  all["fairy with a hint"] = &Fairy(Lawn(), SoftGuideType::Product);
  all["fairy of a lesson"] = &Fairy(Lawn(), SoftGuideType::NewGuide);
  for (NpcActionController* person : People())
    all[fmt::format("person {} {}", person->avatarId, person->npcId)] = person->object;
  int asked = 0;
  for (const auto& [who, one] : all) {
    ASSERT_TRUE(one) << who;
    EXPECT_EQ(BuildingAt(one->Position()), "") << who;
    // Those who can walk are brought to the lawn first; the present and the fairies are tested
    // where they already are.
    if (auto* walker = one->Get<NavAgent>()) {
      if (!walker->Enabled()) continue;  // keeps a closed area, where nobody can build
      walker->Warp(Lawn());
    }
    const Vec3 before = one->Position();
    Construction* house = Construction::CreateBuildMode(kFarmhouse, before);
    // Takes the cells at once as if the house had been built, which is what calls for room.
    house->TakeCells();
    // Makes sure that the house really covers the place; otherwise the check after the half second
    // would prove nothing.
    EXPECT_NE(BuildingAt(before), "") << who;
    test.Play(0.5);
    EXPECT_EQ(BuildingAt(one->Position()), "") << who;
    // The cells are given back before the house goes, because the next walker is brought to the
    // same lawn.
    house->LeaveCells();
    house->object->Destroy();
    test.Play(0.1);
    // Counts those who were really tested, so walkers that were skipped can't hide that hardly
    // anybody was asked.
    ++asked;
  }
  EXPECT_GE(asked, 8) << "the fairy, a present, villagers, hens and a worker";
}

// There is little room between the houses, and much along the edge of the player's land.
TEST_F(RoomToStandTest, NoPresentLiesBehindTheCloudsOverWildLand) {
  // The last column of the player's land. Beyond it the cells are removed from buildCells, which
  // makes them wild. West of column 45 they stay in it but are set to false, except where x and z
  // are both multiples of 4: (40, 60) is left alone, (41, 60) is not. Columns 45 and 46 are left
  // as they are, so the room is along the edge.
  constexpr int kEdge = 46;
  MapLockModule& land = GameManager::MapLockModule();
  for (const IVec3 cell : CellRect{{30, 0, 56}, {60, 0, 88}}) {
    if (cell.x > kEdge)
      land.buildCells.Remove(cell);
    else if (cell.x < kEdge - 1 && (cell.x % 4 != 0 || cell.z % 4 != 0))
      land.buildCells.Set(cell, false);
  }
  test.server.realm.Do([&] {
    for (int i = 0; i < 6; ++i) server::DeliverGift(ServerPlayer(), 90002);
  });
  test.Play(5);
  for (int gift = 1; gift <= 6; ++gift) {
    const Object* box = GameManager::SendGiftModule().GetGiftBox(gift);
    ASSERT_TRUE(box) << gift;
    const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(box->Position());
    // These two cells lie in front of the present as the camera sees it. Has asks whether a cell
    // belongs to the land, not whether it is free, so cells set to false above pass too. Where the
    // ground isn't firm, no clouds are expected.
    for (const IVec3 nearer : {cell + IVec3(1, 0, -1), cell + IVec3(2, 0, -2)})
      EXPECT_TRUE(land.buildCells.Has(nearer) || !places::IsFirmGround(nearer)) << gift;
  }
}

// A much higher level than in the other fixture, for an island with more on it that could hide a
// present.
struct FullIslandTest : testing::Test, protected Farm {
  FullIslandTest() : Farm(Level{30}) {}
};

TEST_F(FullIslandTest, PresentsLieInSight) {
  test.server.realm.Do([&] {
    // Delivered before the game reaches the home scene, so the presents are placed while the
    // island comes up.
    for (int i = 0; i < 6; ++i) server::DeliverGift(ServerPlayer(), 90002);
  });
  ASSERT_TRUE(test.PlayToHome());
  test.Play(5);
  for (int gift = 1; gift <= 6; ++gift) {
    const Object* box = GameManager::SendGiftModule().GetGiftBox(gift);
    ASSERT_TRUE(box) << gift;
    EXPECT_TRUE(SeeThrough::IsInTheOpen(*box)) << gift;
  }
}

TEST_F(RoomToStandTest, HensThatMeetDontStandInEachOther) {
  std::vector<Object*> hens;
  for (NpcActionController* one : People())
    if (one->avatarId == 10) hens.push_back(one->object);
  ASSERT_EQ(hens.size(), 2u);
  // Both stop first, so that a walk they had already begun doesn't part them.
  for (Object* hen : hens) hen->Get<NavAgent>()->Stop();
  // Puts the hens 0.3 apart, well inside each other; within two seconds they have to be more than
  // 1.1 apart.
  for (int i = 0; i < 2; ++i) hens[size_t(i)]->Get<NavAgent>()->Warp(Lawn() + Vec3(0.3f * float(i), 0, 0));
  test.Play(2);
  EXPECT_GT(glm::distance(hens[0]->Position(), hens[1]->Position()), 1.1f);
}

}  // namespace
}  // namespace game
