// Placing and moving, through real touches and sockets.
#include <set>

#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/account/flow/AccountFlow.h"
#include "game/art/ModelView.h"
#include "game/art/land/HomeLand.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapArea.h"
#include "game/map/roads/RoadManager.h"
#include "game/npc/fsm/NpcPose.h"
#include "game/player/level/LevelInfo.h"
#include "game/protocol/game/island.pb.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/SeeThrough.h"
#include "game/scene/world/Soil.h"
#include "game/shell/Reconnection.h"
#include "game/social/SendGiftModule.h"
#include "server/features/Decorations.h"
#include "server/features/Gifts.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

constexpr IVec3 kBakeryCell{50, 0, 67}, kLampToStore{55, 0, 54}, kBehindBillboard{54, 0, 58};

class BuildEditTest : public Builder {
 protected:
  // Reloading goes through the server, so a second is played for the answer to arrive and be
  // applied.
  void ReloadState() {
    engine::Run::Get<Reconnection>().ReloadData();
    test.Play(1);
  }
  static int Count(int unitId) { return GameManager::UserResourceManager().GetBuildNum(unitId); }
};

TEST_F(BuildEditTest, AHouseSaysWhyItDoesNotFitAndStandsWhereItDoes) {
  Give({{kLevelKey, 1}});  // the next level opens water
  const IVec3 fencedOff = MapArea{3}.DetailList().Pos();
  // This terrain is laid before the purchase. It is the wrong ground that the last of the places
  // below runs into.
  GameManager::RoadManager().Change(MapType::Terrain, {}, {{{46, 0, 46}, Tile{201, 0}}});
  ASSERT_NO_FATAL_FAILURE(Buy(kFarmhouse));
  EXPECT_EQ(person.Read("BuildEdit/costNumber"), "60");
  // Taken with the house already in hand, as holding it changes nothing on the server.
  const std::string before = OfServer();
  const int coins = GameManager::PlayerData().Coin();
  const struct {
    IVec3 cell;
    const char* why;
  } kPlaces[] = {
      {{49, 0, 55}, "building_in_the_way"},    {{52, 0, 64}, "building_in_the_way"},  // the fountain
      {{40, 0, 41}, "building_not_your_land"}, {fencedOff, "building_not_your_land"},
      {{48, 0, 47}, "building_never_here"},  // the shore
      {{45, 0, 47}, "building_wrong_ground"}};
  for (const auto& place : kPlaces) {
    TapCell(place.cell);
    // The house follows the tap even to a place where it can't stand. The hint depends on that.
    ASSERT_EQ(Held()->Cell(), place.cell);
    EXPECT_EQ(person.Read("BuildEdit/hint"), Says(place.why));
    album.Add(place.why);
    Press("confirmButton");
    // The hint gives the reason, while confirming only gives the general notice. It neither lets
    // go of the house nor changes the server's island.
    EXPECT_EQ(person.Read("TipManager/textDescrip"), Says("building_cant_build_toast"));
    ASSERT_TRUE(Held()) << "the player may try another place";
    EXPECT_EQ(OfServer(), before);
  }

  TapCell(kMeadow);
  EXPECT_EQ(person.Read("BuildEdit/hint"), Says("building_move_hint"));
  album.Add("fits");
  Press("confirmButton");
  EXPECT_FALSE(BuildEdit::Find());
  EXPECT_EQ(map.GetUnits(kFarmhouse).back()->pos, kMeadow);
  // The price that was shown is paid with the confirmation and just once.
  EXPECT_EQ(GameManager::PlayerData().Coin(), coins - 60);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, APresentMovesAsideForWhatIsBuiltThere) {
  engine::Run::Get<engine::Random>().seed(1);  // it comes to a place with room for a house
  test.server.realm.Do([&] { server::DeliverGift(ServerPlayer(), 90002); });
  // Asks for the box anew each time, as there is none until the gift has arrived.
  const auto box = [] { return GameManager::SendGiftModule().GetGiftBox(1); };
  ASSERT_TRUE(test.PlayUntil([&] { return box() != nullptr; }, 5));
  const Vec3 before = box()->Position();
  const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(before);
  ASSERT_NO_FATAL_FAILURE(Buy(kFarmhouse));
  const auto& placement = engine::Run::Get<Placement>();
  const auto covers = [cell](IVec3 corner) {
    return Placement::GetCells(kFarmhouse, corner, 0).Contains(cell);
  };
  // Tries the nine cells from which the house could cover the box. It taps only while the house
  // doesn't cover it yet, so the first fitting cell is kept.
  for (const IVec3 corner : CellRect{cell - IVec3(2, 0, 2), cell})
    if (!covers(Held()->Cell()) && covers(corner) && !placement.CheckBuildIsOverLay(kFarmhouse, corner, 0))
      TapCell(corner);
  ASSERT_TRUE(covers(Held()->Cell()));
  Press("confirmButton");
  ASSERT_FALSE(BuildEdit::Find());
  // Cells are 2 wide, so the box has moved by more than half a cell.
  EXPECT_GT(glm::distance(box()->Position(), before), 1);
  EXPECT_TRUE(SeeThrough::IsInTheOpen(*box()));

  // Nor does it stay behind the next house.
  const IVec3 behind = GridUtil::GetCellIndexFromWorldPosition(box()->Position());
  // Put straight into the scene, without a purchase, to hide the box from the camera.
  Construction* house = Construction::CreateBuildMode(kFarmhouse, At(behind + IVec3(1, 0, -3)));
  // If the box could still be seen, the check after the cancelled purchase would prove nothing.
  ASSERT_FALSE(SeeThrough::IsInTheOpen(*box()));
  ASSERT_NO_FATAL_FAILURE(Buy(kFarmhouse));
  // Even a purchase that is given up makes the box look for an open place.
  Press("cancelButton");
  EXPECT_TRUE(SeeThrough::IsInTheOpen(*box()));
  house->object->Destroy();
}

TEST_F(BuildEditTest, TheIslandsBeautyCountsWhatStandsThere) {
  constexpr int kFlowers = 50205;
  const auto beauty = [] { return GameManager::UserResourceManager().GetDecorScore(); };
  const int before = beauty(), more = UserResourceManager::ScoreOf(kFlowers);
  ASSERT_GT(more, 0);
  ASSERT_NO_FATAL_FAILURE(Buy(kFlowers));
  EXPECT_EQ(beauty(), before) << "nothing is bought yet";
  TapCell(kMeadow);
  Press("confirmButton");
  ASSERT_TRUE(Held()) << "the next flowers";
  // The first flowers count now, while the second ones in hand don't.
  EXPECT_EQ(beauty(), before + more);
  Press("cancelButton");
  ASSERT_NO_FATAL_FAILURE(Buy(kFarmhouse));
  EXPECT_EQ(beauty(), before + more);
  // The server works out the same score from its own records.
  test.server.realm.Do([&] { EXPECT_EQ(server::BeautyOf(ServerPlayer()), before + more); });
}

TEST_F(BuildEditTest, WhatStandsBeforeAPlotFadesWhileItIsPlaced) {
  constexpr int kBillboard = 12405;
  const Object* billboard = GameManager::UserResourceManager().GetConstructionAssets(kBillboard).front();
  // Compared with exactly 1, as even slight fading is to be noticed.
  const auto isSolid = [&] { return billboard->Get<ModelView>()->GetLook().tint.a == 1; };
  ASSERT_NO_FATAL_FAILURE(Buy(kPlowland));
  TapCell(kBehindBillboard);
  album.Add("behind-the-billboard");
  EXPECT_FALSE(isSolid());
  TapCell(kMeadow);
  EXPECT_TRUE(isSolid());
  // Tapped a second time, so that fading is known to work again after the billboard has become
  // solid.
  TapCell(kBehindBillboard);
  EXPECT_FALSE(isSolid());
  // Giving up has to restore the billboard even while it is faded.
  Press("cancelButton");
  EXPECT_TRUE(isSolid());
}

TEST_F(BuildEditTest, AHouseBeforeThePlaceOfANewPastureFades) {
  Construction* house = Construction::CreateBuildMode(kFarmhouse, At(kMeadow + IVec3(1, 0, -3)));
  const auto solid = [&] { return house->object->Get<ModelView>()->GetLook().tint.a; };
  LookAt(kMeadow);
  // Placed directly and not through the store, so the place is known beforehand.
  engine::Run::Get<BuildManager>().Place(kSheepPasture, At(kMeadow), BuildUseType::Normal);
  test.Play(1);
  album.Add("pasture-behind-a-house");
  EXPECT_LT(solid(), 0.5f);
  // Eight cells further on the house no longer hides the pasture and has to become fully solid
  // again.
  Held()->object->Get<Buildable>()->FindAutoPosition(At(kMeadow - IVec3(0, 0, 8)));
  test.Play(1);
  EXPECT_EQ(solid(), 1);
  Press("cancelButton");
  house->object->Destroy();
}

TEST_F(BuildEditTest, WhatStandsBesideFieldsStaysSolidWhileTheyAreWorked) {
  constexpr int kScarecrow = 51305;
  const Object* scarecrow = GameManager::UserResourceManager().GetConstructionAssets(kScarecrow).front();
  const Soil* plot = Soil::GetNearest(scarecrow->Position(), 20);
  ASSERT_TRUE(plot);
  Farm::LookAt(plot->object->Position());
  test.Play(0.5);
  person.TapAt(OnScreen(*plot->object));
  test.Play(1.2);
  album.Add("beside-the-fields");
  // Shows that the tap has opened the field's frame. Without it the scarecrow would be solid for
  // no reason.
  ASSERT_TRUE(GameManager::UIModule().HasFrameOpen());
  EXPECT_EQ(scarecrow->Get<ModelView>()->GetLook().tint.a, 1);
}

TEST_F(BuildEditTest, APlotThatShowsThroughABillboardTakesTheTap) {
  ASSERT_NO_FATAL_FAILURE(Buy(kPlowland));
  TapCell(kBehindBillboard);
  Press("confirmButton");
  // After a plot is confirmed the next one is held out at once, so it has to be given up before
  // the frame closes.
  Press("cancelButton");  // the next plot
  ASSERT_FALSE(BuildEdit::Find());
  const Soil* hidden = Soil::GetNearest(At(kBehindBillboard), 2);
  const Soil* other = Soil::GetSoils().front();
  // With a single field both pointers would be equal, and the taps below could not be told apart.
  ASSERT_TRUE(hidden && hidden != other);
  const auto tap = [&](const Soil& plot) {
    person.TapAt(OnScreen(*plot.object));
    test.Play(1.2);
    album.Add("behind-the-billboard");
    // Returns the field that took the tap, or null if none did.
    return engine::Run::Get<BuildManager>().GetClickSoil();
  };
  Farm::LookAt(hidden->object->Position());
  // No field is being worked yet, so the billboard doesn't let the tap through.
  EXPECT_FALSE(tap(*hidden)) << "the billboard is solid";
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  Farm::LookAt(other->object->Position());
  EXPECT_EQ(tap(*other), other);
  // The frame of the other field is still open, and the same tap as before now reaches the hidden
  // one.
  EXPECT_EQ(tap(*hidden), hidden);
}

TEST_F(BuildEditTest, WhatIsInTheWayStaysInSight) {
  const Object* bakery = GameManager::UserResourceManager().GetConstructionAssets(kBakery).front();
  TapCell(kLampToStore, 1.5);
  ASSERT_EQ(Held()->unitId, kLamp);
  // Moved by a call, so that the lamp surely ends up inside the bakery.
  Held()->object->Get<Buildable>()->FindAutoPosition(At(kBakeryCell));
  test.Play(0.5);
  album.Add("in-the-way");
  EXPECT_EQ(person.Read("BuildEdit/hint"), Says("building_in_the_way"));
  const float solid = bakery->Get<ModelView>()->GetLook().tint.a;
  // It fades less here than a house that merely stands in front, which drops below 0.5 in the test
  // with the pasture.
  EXPECT_GT(solid, 0.6f);
  EXPECT_LT(solid, 1) << "what is in the hand can be seen, too";
  // An outline with any opacity is the mark. It has to go when the lamp is given up.
  const auto isMarked = [bakery] { return bakery->Get<ModelView>()->GetLook().outline.a > 0; };
  EXPECT_TRUE(isMarked());
  Press("cancelButton");
  EXPECT_FALSE(isMarked());
}

TEST_F(BuildEditTest, ATremblingHandMakesNoHouseBlink) {
  const Object& house = *GameManager::UserResourceManager().GetConstructionAssets(kCropStash).front();
  Farm::LookAt(house.Position());
  const auto solid = [&] { return house.Get<ModelView>()->GetLook().tint.a; };
  Object* lamp = ModelView::Make("lantern");
  const Vec3 ahead = engine::Run::Get<engine::Stage>().MainCamera()->object->Forward();
  // The view direction is laid flat first, so the lamp stands 5 units behind the house at the same
  // height. The second vector points to the right in the picture.
  const Vec3 behind = house.Position() + 5.f * glm::normalize(Vec3(ahead.x, 0, ahead.z)),
             aside = engine::Run::Get<engine::Stage>().MainCamera()->object->Rotation() * Vec3(1, 0, 0);
  SeeThrough hand;
  float edge = 15;
  const auto carry = [&](float to) {
    lamp->SetPosition(behind + aside * to);
    hand.Reveal(*lamp);
    test.Frame();
  };
  // Moves the lamp in from the side in steps of 0.05 until the house begins to fade. The last step
  // is taken after that, so edge lies just inside the border.
  for (; edge > 0 && solid() == 1; edge -= 0.05f) carry(edge);
  ASSERT_GT(edge, 0) << "the house hides the lamp somewhere";
  // Twenty frames at rest let the fading come to its end before its value is taken as the measure.
  for (int i = 0; i < 20; ++i) carry(edge);
  const float faded = solid();
  EXPECT_LT(faded, 0.5f);
  for (int i = 0; i < 90; ++i) {
    // Five frames outside and five inside in turn: 0 to 4 at edge + 0.3, 5 to 9 at edge. The house
    // must not become more solid in any of them.
    carry(edge + (i / 5 % 2 == 0 ? 0.3f : 0));
    ASSERT_LE(solid(), faded) << i;
  }
  // Far to the side and for long enough the house recovers, so it doesn't stay faded for good.
  for (int i = 0; i < 60; ++i) carry(15);
  EXPECT_EQ(solid(), 1);
  lamp->Destroy();
}

TEST_F(BuildEditTest, AThinThingIsTakenHoldOfFromBesideIt) {
  TapCell(kLampToStore, 1.5);
  TapCell(kMeadow);
  ASSERT_EQ(Held()->unitId, kLamp);
  ASSERT_EQ(Held()->Cell(), kMeadow);
  constexpr IVec3 kAway{4, 0, 1};
  // The lamp is thin, so the finger goes down 48 points to the right of it and a little above the
  // ground.
  const Vec2 beside = OnScreen(At(kMeadow) + Vec3(0, 1, 0)) + Vec2(48, 0);
  // The drag is as long as the way between the two cells on the screen. The finger keeps its
  // distance from the lamp, and the lamp lands on the cell.
  person.DragAt(beside, beside + OnScreen(At(kMeadow + kAway)) - OnScreen(At(kMeadow)));
  test.Play(0.5);
  EXPECT_EQ(Held()->Cell(), kMeadow + kAway);
  // A tap there still means the place.
  const Vec2 next = OnScreen(At(kMeadow + kAway + IVec3(1, 0, 0)));
  person.TapAt(next);
  test.Play(0.5);
  EXPECT_EQ(Held()->Cell(), kMeadow + kAway + IVec3(1, 0, 0));
}

TEST_F(BuildEditTest, TheBackKeyLeavesWhatIsBeingBuiltBeforeItAsksToLeaveTheGame) {
  ASSERT_NO_FATAL_FAILURE(Buy(kFarmhouse));
  const int coins = GameManager::PlayerData().Coin();
  person.PressBack();
  test.Play(0.5);
  EXPECT_FALSE(BuildEdit::Find());
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
  // Leaving by the back key costs nothing, as no confirmation was given.
  EXPECT_EQ(GameManager::PlayerData().Coin(), coins);
  EXPECT_EQ(OfClient(), OfServer());
  // Only half a second after the first press, so it is taken for the same impatience and asks
  // nothing.
  person.PressBack();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("QuitGameDialog")) << "one press too many";
  test.Play(0.5);
  // A second after the first press the key counts again, and with nothing in hand it leads to the
  // question.
  person.PressBack();
  EXPECT_TRUE(person.WaitFor("QuitGameDialog"));
}

TEST_F(BuildEditTest, AnImpatientSecondTapBuysNoSecondPlot) {
  Give({{kCoinKey, 500}});
  ASSERT_NO_FATAL_FAILURE(Buy(kPlowland));
  const int before = Count(kPlowland);
  ASSERT_TRUE(person.Tap("BuildEdit/confirmButton"));
  test.Play(0.2);
  // The next plot is already held out with its button in the same place, so this tap would buy it
  // if it counted.
  person.TapAgain();
  test.Play(1);
  EXPECT_EQ(Count(kPlowland), before + 1);
  Press("confirmButton");
  // The button isn't blocked for good: a later press buys the second plot.
  EXPECT_EQ(Count(kPlowland), before + 2);
}

TEST_F(BuildEditTest, EachTapBuysTheNextPieceButADoubleTapOnlyOne) {
  Give({{kLevelKey, 29}, {kCoinKey, 1'000'000}});
  std::set<std::pair<int, int>> sizes;  // one unit of each will do
  for (const int unitId : LevelInfo::GetUnLockAllBuild()) {
    const IVec3 size = Placement::GetBuildBoundsById(unitId);
    const bool mayComeAgain = unitId == kPlowland || BuildDataManager::IsGarnishId(unitId);
    const bool needsWater = unitId == kBridge;
    // Pieces of a size that has been tried are skipped. A bridge can't be placed without water.
    if (!mayComeAgain || needsWater || sizes.contains({size.x, size.z})) continue;
    SCOPED_TRACE(unitId);
    engine::Run::Get<BuildManager>().StartBuilding(unitId, BuildUseType::Normal);
    test.Play(1.5);
    const int before = Count(unitId);
    // Finds the button anew with each call, as it could have moved with the next piece.
    const auto tick = [&] { return Box::Of(person.Find("BuildEdit/confirmButton"))->OnScreen().Center(); };
    const Vec2 place = tick();
    for (int copy = 1; copy <= 3; ++copy) {
      person.TapAt(place);
      // The second tap comes 0.3 seconds after the first and must not count. After another 0.8
      // seconds the next one does, so each round adds one piece.
      test.Play(0.3);
      person.TapAgain();
      test.Play(0.8);
      EXPECT_EQ(Count(unitId), before + copy);
      if (!Held()) break;  // no more of them
      // A size is noted only when another piece was held out, so that each size in the set stands
      // for a real repetition.
      sizes.emplace(size.x, size.z);
      // The next piece appears so that the button stays under the finger, and the player can go on
      // tapping without looking for it.
      EXPECT_EQ(tick(), place);
    }
    album.Add(fmt::format("next-{}", unitId));
    if (Held()) Press("cancelButton");
  }
  EXPECT_GE(sizes.size(), 3u);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, AfterATreeTheNextOneIsHeldOutButNoSecondLighthouse) {
  constexpr int kWell = 51905, kLighthouse = 53105;
  Give({{kLevelKey, 49}, {kCoinKey, 1'000'000}, {kDiamondKey, 1000}});
  // The first pair is written out, as the list takes its element type from it. The others can then
  // be in braces.
  for (const auto& [unitId, isHeldOutAgain] : {std::pair(kTree, true), {kWell, true}, {kLighthouse, false}}) {
    SCOPED_TRACE(unitId);
    const int before = Count(unitId);
    engine::Run::Get<BuildManager>().StartBuilding(unitId, BuildUseType::Normal);
    test.Play(1);
    Press("confirmButton");
    EXPECT_EQ(Count(unitId), before + 1);
    // The frame stays only if another one may be built, so a lighthouse closes it.
    EXPECT_EQ(Held() != nullptr, isHeldOutAgain);
    if (Held()) Press("cancelButton");
  }
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, PlotFollowsPlotUntilTheLevelAllowsNoMore) {
  Give({{kCoinKey, 500}});
  ASSERT_NO_FATAL_FAILURE(Buy(kPlowland));
  // The island begins with 6 plots and this level allows 10, so four more are bought: the loop
  // runs with 6, 7, 8 and 9.
  for (int plots = 6; plots < 10; ++plots) {
    ASSERT_TRUE(Held()) << plots;
    // The first plot explains how to move it, each later one only invites to go on.
    EXPECT_EQ(person.Read("BuildEdit/hint"), Says(plots == 6 ? "building_move_hint" : "building_next_hint"));
    int neighbours = 0;
    // Counts the fields on the four sides of the proposed cell. One is enough.
    for (int side = 0; side < 4; ++side)
      neighbours += Soil::CheckPositionIsSoil(Held()->Cell() + Tile::Side(side));
    EXPECT_GT(neighbours, 0) << "fields grow together";
    Press("confirmButton");
  }
  // With the tenth plot the limit is reached, so no other is held out.
  EXPECT_FALSE(BuildEdit::Find());
  EXPECT_EQ(Count(kPlowland), 10);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, AfterARefusedPlotTheNextOneCanBeConfirmed) {
  ASSERT_NO_FATAL_FAILURE(Buy(kPlowland));
  // The server refuses this one kind of request until the map is cleared, so the first
  // confirmation fails and the second goes through.
  test.server.game.refused["resource.unit.multi.operate"] = NetWorkErrorCode::StateError;
  Press("confirmButton");
  test.server.game.refused.clear();
  Press("confirmButton");
  Press("cancelButton");
  // Six from the start and the one that was accepted. The refused plot leaves no trace on either
  // side.
  EXPECT_EQ(Count(kPlowland), 7);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, WhoCannotPayPlacesNothing) {
  // Leaves the player with less than the 60 coins that the house costs. It is done on the server,
  // before the store is opened.
  test.server.realm.Do([&] { server::PayItems(ServerPlayer(), {{kCoinKey, 249}}); });
  ASSERT_NO_FATAL_FAILURE(Buy(kFarmhouse));
  const std::string before = OfServer();
  Press("confirmButton");
  EXPECT_TRUE(Held());
  // Closes what the failed payment may have opened, so that the cancel button can be reached.
  GameManager::UIModule().CloseAllDialogs();
  Press("cancelButton");
  // The client is compared with the server's state from before, so a house that was placed only on
  // the client would be noticed.
  EXPECT_EQ(OfClient(), before);
}

TEST_F(BuildEditTest, WhatWasStoredComesBackForNothingAndOnlyOnce) {
  Give({{kExpKey, 2000}});
  TapCell(kLampToStore, 1.5);
  ASSERT_TRUE(Held());
  album.Add("decoration");
  Press("takeInButton");
  // Counted after the lamp went into the store. It has to come back as one more, at no cost.
  const int coins = GameManager::PlayerData().Coin(), lamps = Count(kLamp);
  OpenStore(BuildingType::Garnish);
  ASSERT_TRUE(person.Tap("garnishTypes/1"));
  test.Play(0.5);
  album.Add("stored");
  // Only the stored lamp is listed, so there is a row 0 but no row 1.
  EXPECT_FALSE(person.Sees("rows/1"));
  ASSERT_TRUE(person.Tap("rows/0/back"));
  test.Play(1.5);
  // No price is shown for what already belongs to the player.
  EXPECT_FALSE(person.Sees("BuildEdit/costContent"));
  Press("confirmButton");
  EXPECT_FALSE(BuildEdit::Find()) << "the next one would cost";
  EXPECT_EQ(Count(kLamp), lamps + 1);
  EXPECT_EQ(GameManager::PlayerData().Coin(), coins);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, AWorkshopThatHasJustOpenedStaysAwakeForAMoment) {
  const Object& bakery = *GameManager::UserResourceManager().GetConstructionAssets(kBakery).front();
  ASSERT_TRUE(bakery.Find("IdleMark")) << "it has no work";
  // Does what follows the opening of a finished building, without building one first.
  bakery.Get<Buildable>()->HandleFirshBuildAction();
  // After 8 seconds the workshop is still awake, after 12 it sleeps again. The border lies
  // somewhere between the two.
  test.Play(8);
  EXPECT_FALSE(bakery.Find("IdleMark"));
  test.Play(4);
  EXPECT_TRUE(bakery.Find("IdleMark"));
}

TEST_F(BuildEditTest, AWorkshopLosesItsScaffoldHoweverSoonItIsOpened) {
  const Object& bakery = *GameManager::UserResourceManager().GetConstructionAssets(kBakery).front();
  BuildPerformance& looks = bakery.Get<Buildable>()->Performance();
  // The scaffold is put up by hand and taken down right before the opening, so that both fall into
  // the same frame.
  looks.CreateTempObjectForBuilding();
  const Object* scaffold = bakery.Find("TempBuilding");
  ASSERT_TRUE(scaffold);
  const Object* builder = scaffold->Find("builder");
  ASSERT_TRUE(builder);
  // Animations are named by the number of the pose, written as text.
  EXPECT_EQ(builder->Get<Animator>()->Playing(), std::to_string(int(NpcPose::Hammer)));
  looks.DestroyTempObjectForBuilding();
  bakery.Get<Buildable>()->HandleFirshBuildAction();
  test.Play(1);
  EXPECT_FALSE(bakery.Find("TempBuilding"));
}

TEST_F(BuildEditTest, TheEditModeTakesOneBuildingAfterTheOther) {
  const Object& bakery = *GameManager::UserResourceManager().GetConstructionAssets(kBakery).front();
  const auto sleeps = [&bakery] {
    const Object* mark = bakery.Find("IdleMark");
    // The mark may still be there without drawing anything. It only counts as shown when some part
    // of it is drawn.
    return mark && !mark->GetAllInChildren<Drawable>().empty();
  };
  EXPECT_TRUE(sleeps()) << "it has no work";
  ASSERT_TRUE(person.Tap("editBtn"));
  test.Play(1);
  album.Add("editing");
  EXPECT_FALSE(sleeps()) << "no signs over what is moved";
  TapCell({61, 0, 60});
  EXPECT_FALSE(Held()) << "the harbour stays";

  // A tap on the next building puts the first one down.
  TapCell(kBakeryCell);
  ASSERT_TRUE(Held());
  TapCell(kMeadow);
  // This one tap does two things: it puts the bakery down on the meadow and picks up the plot at
  // the new cell.
  TapCell({52, 0, 56});
  ASSERT_TRUE(Held());
  EXPECT_EQ(Held()->unitId, kPlowland);
  EXPECT_EQ(Held()->Cell(), IVec3(52, 0, 56));
  EXPECT_EQ(map.GetUnits(kBakery).front()->pos, kMeadow);

  // The back key gives up what is held, not the mode.
  person.PressBack();
  test.Play(0.5);
  EXPECT_FALSE(Held());
  // The frame is still there, so the player is still in the edit mode with empty hands.
  ASSERT_TRUE(BuildEdit::Find());
  TapCell({52, 0, 56});
  ASSERT_TRUE(Held());

  // A building that doesn't fit there stays in hand, until the player gives up.
  TapCell({40, 0, 40});
  Press("confirmButton");
  EXPECT_TRUE(Held());
  // A building that doesn't fit goes back to where it was, so both sides agree afterwards.
  Press("cancelButton");
  EXPECT_FALSE(Held());
  EXPECT_EQ(OfClient(), OfServer());

  Press("roadButton");
  ASSERT_TRUE(person.Tap("RoadEdit/closeButton"));
  test.Play(1);
  Press("returnButton");
  EXPECT_FALSE(GameManager::UIModule().HasFrameOpen());
  // The button of the normal view answers again, which shows that the edit mode is really over.
  EXPECT_TRUE(person.Tap("craftBtn"));
}

// Those buttons only come with the selection.
TEST_F(BuildEditTest, WhatIsPickedUnderTheButtonsComesIntoSight) {
  ASSERT_TRUE(person.Tap("editBtn"));
  test.Play(1);
  // A point on the right near the lower edge of the window, where the buttons appear once
  // something is selected.
  const Vec2 below = engine::Run::Get<Canvases>().Window() * Vec2(0.75f, 0.12f);
  LookAt(kBakeryCell);
  Vec3 ground(0);
  ASSERT_TRUE(PlayerControlsMouse::RaycastFloor(below, ground));
  // Shifts the view by the way from that ground point to the bakery. With the bakery at 10 and the
  // point at 14 the camera looks at 6, and the bakery is 4 from the middle, as the point was.
  Farm::LookAt(At(kBakeryCell) * 2.f - ground);
  person.TapAt(OnScreen(At(kBakeryCell)));
  test.Play(2);
  album.Add("picked-below");
  ASSERT_TRUE(Held());
  EXPECT_EQ(Held()->Cell(), kBakeryCell);
  const Vec2 now = OnScreen(*Held()->object);
  // No part of the interface covers the bakery now, and it stands higher in the picture than
  // before.
  EXPECT_FALSE(engine::Run::Get<Canvases>().Touched(now));
  EXPECT_GT(now.y, below.y);

  // Who moves the view on from there keeps it.
  person.DragMouse(MouseButton::Right, now, now + Vec2(60, 0));
  const Vec2 turned = OnScreen(*Held()->object);
  test.Play(1);
  EXPECT_NEAR(OnScreen(*Held()->object).x, turned.x, 20);
}

TEST_F(BuildEditTest, WhatBelongsToTheIslandSaysThatItStays) {
  ASSERT_TRUE(person.Tap("editBtn"));
  const Object* land = engine::Run::Get<World>().FindByType<HomeLand>()->object;
  // The harbour, a palm and the fountain. The last two are taken from the land's own model and
  // aimed at one unit above their foot.
  for (const Vec3 place : {At({61, 0, 60}), land->Find("palm")->Position() + Vec3(0, 1, 0),
                           land->Find("fountain")->Position() + Vec3(0, 1, 0)}) {
    test.Play(4);  // the last notice is gone
    Farm::LookAt(place);
    person.TapAt(OnScreen(place));
    test.Play(0.3);
    EXPECT_TRUE(person.Sees("TipManager/textDescrip"));
    EXPECT_EQ(person.Read("TipManager/textDescrip"), Says("building_immobile_toast"));
    EXPECT_FALSE(Held());
  }
  test.Play(4);
  TapCell(kMeadow);
  // Bare ground gives no notice, so the one above comes from the thing that was tapped.
  EXPECT_FALSE(person.Sees("TipManager/textDescrip")) << "there is nothing to be moved";
}

TEST_F(BuildEditTest, ABuildingStaysWhereItIsTakenWhileItStillRises) {
  Selectable& bakery = *map.GetConstruction(map.GetUnits(kBakery).front()->uid)->object->Get<Selectable>();
  // Starts picking the bakery up. After a single frame it is still on its way up when it is moved.
  engine::Run::Get<BuildManager>().OnLongClick(bakery);
  test.Frame();
  bakery.object->Get<Buildable>()->FindAutoPosition(At(kMeadow));
  test.Play(1);
  // The rising must not carry it back to the place where it was taken.
  EXPECT_EQ(bakery.object->Position().x, At(kMeadow).x);
}

TEST_F(BuildEditTest, TheFrameMayBeClosedFromOutside) {
  ASSERT_NO_FATAL_FAILURE(Buy(kFarmhouse));
  // Closes the frame without its own buttons. The house in hand has to vanish with it and must not
  // remain on the client.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  EXPECT_EQ(OfClient(), OfServer());
  TapCell(kBakeryCell, 1.5);
  EXPECT_TRUE(Held()) << "buildings can be picked up again";
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  // The camera is held still while something is carried. If closing didn't release it, the player
  // could no longer move the view.
  EXPECT_FALSE(engine::Run::Get<TheCamera>().GetCameraStatic());
  EXPECT_TRUE(person.Tap("craftBtn"));
}

TEST_F(BuildEditTest, TheServersStateArrivesWhileABuildingIsHeld) {
  TapCell(kBakeryCell, 1.5);
  TapCell(kMeadow);
  ASSERT_TRUE(Held());
  // The bakery has been moved but not confirmed. The new state ends the move, and there has to be
  // one bakery and not a second from the hand.
  ReloadState();
  EXPECT_FALSE(BuildEdit::Find());
  EXPECT_EQ(Count(kBakery), 1);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, WhatThePlayersStateLacksIsAskedForWhenItIsPutDown) {
  TapCell(kBakeryCell, 1.5);
  TapCell(kMeadow);
  ASSERT_TRUE(Held());
  // Takes the record away while the building is still in hand, so the confirmation finds nothing
  // to move.
  map.RemoveConstruction(Held()->uid);
  Press("confirmButton");
  test.Play(1);
  EXPECT_EQ(Count(kBakery), 1);
  // The client gets the state from the server again. As the move never took place there, the
  // bakery is back on its old cell.
  EXPECT_EQ(map.GetUnits(kBakery).front()->pos, kBakeryCell);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, ALateAnswerIsNotTakenForTheNextOneOnThatCell) {
  const Uid lamp = map.GetUnits(kLamp).front()->uid;
  // An answer that no request is waiting for. It puts the lamp on the cell of the bakery, and
  // nothing may come of it.
  ws::MultiOperateUnitResp late;
  *late.add_unitlist() = ws::Unit({.id = lamp, .unitid = kLamp, .gridpos = GridUtil::GetPosStr(kBakeryCell)});
  GameManager::BuildDataModule().PushMultiOperateUnitResp(late);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, FieldsAreWorkedWithoutAFingerToo) {
  Soil& plot = *Soil::GetSoils().front();
  const int wheat = GameManager::PlayerData().GetItemNum(kWheat);
  engine::Run::Get<BuildManager>().PlantByNpc(plot, kWheat);
  test.Play(0.5);
  // Moves the clock on by 60 without playing that time, so that the wheat is ripe for the harvest.
  test.clock.Step(60);
  test.Play(0.5);
  engine::Run::Get<BuildManager>().HarvestByNpc(plot);
  test.Play(1);
  // More than before the sowing, so the harvest brings in more than was put into the field.
  EXPECT_GT(GameManager::PlayerData().GetItemNum(kWheat), wheat);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(BuildEditTest, AnAccountThatWasFoundIsOfferedOnce) {
  const std::string own = LoginHelper::GetUserId();
  const auto found = std::make_shared<LoginUserInfo>();
  found->userId = 4711;
  Publish(EventBindLink{found});
  ASSERT_TRUE(person.WaitFor("ChoiceDialog"));
  // The question alone changes nothing. The player stays in the own account until it is answered.
  EXPECT_EQ(LoginHelper::GetUserId(), own) << "until the player has said yes";
  GameManager::UIModule().CloseAllDialogs();
  // The same account is reported again after the dialog was closed, and the player isn't asked a
  // second time.
  Publish(EventBindLink{found});
  test.Play(1);
  EXPECT_FALSE(person.Sees("ChoiceDialog"));
  EXPECT_EQ(LoginHelper::GetUserId(), own);
}

}  // namespace
}  // namespace game
