/*
 * Drives the road editor by drags and taps on the screen and compares the tiles of the client with
 * those of the server. A stroke is only a plan until it is confirmed; then the tiles are laid in
 * the client's layers and sent, which is why tests play on before they compare the two sides.
 * Other tests call the road manager directly, for reloads, refusals and visits to friends. The
 * numbers of pieces and the packed ids are checked first, since the rest builds on them.
 */
#include "game/map/roads/RoadEditor.h"

#include <gtest/gtest.h>

#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/Placement.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/friends.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/RoadEdit.h"
#include "game/shell/Reconnection.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "tests/Album.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// For a road that joins its neighbours this is the first of its types: the piece is added to it,
// so the end piece of brick is 101 + 4 = 105.
constexpr int kPlanks = 11, kBrick = 101, kGravel = 116, kWater = 201;

TEST(Tile, PiecesFollowTheSidesThatTheyJoin) {
  // One bit for each side, so neighbours add up: down and left are 4 + 8 = 12, and 15 is a
  // crossing.
  enum { kUp = 1, kRight = 2, kDown = 4, kLeft = 8 };
  // The number of sides and their position choose the piece: 4 for one side, 0 for none or two
  // opposite ones, 1 for a corner, 2 for three sides, 3 for four. The direction turns it: one side
  // up gives direction 0, one side left gives 3.
  const struct {
    int sides, piece, dir;
  } cases[] = {{0, 0, 0},
               {kUp, 4, 0},
               {kLeft, 4, 3},
               {kLeft | kRight, 0, 1},
               {kDown | kLeft, 1, 0},
               {kDown | kRight, 1, 3},
               {kUp | kDown | kLeft, 2, 2},
               {15, 3, 0}};
  for (const auto& c : cases)
    EXPECT_EQ(Tile::Joining(kGravel, c.sides), (Tile{kGravel + c.piece, c.dir})) << c.sides;
  // An id packs x, direction and z in groups of three digits: 53'002'066 is x = 53, direction 2, z
  // = 66. A tile that turns therefore gets another id.
  EXPECT_EQ(Tile::CellOf(53'002'066), IVec3(53, 0, 66));
  EXPECT_EQ(Tile::DirOf(53'002'066), 2);
  EXPECT_EQ(Tile::Id({53, 0, 66}, 1), 53'001'066);
  EXPECT_EQ(Tile::Model(125), "Road_Soil_01_End");
  EXPECT_EQ(Tile::Model(126), "");
}

// Holds a game with its server, a person who acts on the screen, and two views of the tiles in the
// same form, so that they can be compared as maps.
class RoadEditorTest : public testing::Test {
 protected:
  RoadEditorTest() {
    test.SignUp();
    test.game.Start();
  }
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
    // The tests use cells near this one, which must be on the screen to be dragged over. The move
    // takes no time, and the frame after it lets the camera settle before positions are computed.
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(At({42, 0, 45}), {.seconds = 0});
    test.Frame();
  }
  static Vec3 At(IVec3 cell) { return GridUtil::GetCellPositionFromGridCellIndex(cell); }
  // The result holds for the camera as it is now. After the view has moved it must be computed
  // again.
  static Vec2 OnScreen(IVec3 cell) {
    return Vec2(engine::Run::Get<Stage>().MainCamera()->ToWindow(At(cell)));
  }
  void Drag(IVec3 from, IVec3 to, double seconds = 1) {
    person.DragAt(OnScreen(from), OnScreen(to), seconds);
    test.Frame();
  }
  // Copies the tiles out of the server inside `Do`, keyed by the packed id. Comparing with the
  // client's map thus covers cell, direction and type at once.
  std::map<int, int> OfServer(MapType kind) {
    std::map<int, int> tiles;
    test.server.realm.Do([&] {
      const auto& island =
          test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())).Get<server::Island>();
      tiles = kind == MapType::Floor ? island.floors : island.terrain;
    });
    return tiles;
  }
  std::map<int, int> OfClient(MapType kind) {
    std::map<int, int> tiles;
    // The client keeps cell and direction apart, so they are packed here into the key that the
    // server uses.
    for (const auto& [cell, tile] : roads.Layer(kind).Tiles()) tiles[Tile::Id(cell, tile.dir)] = tile.type;
    return tiles;
  }

  TestGame test;
  Album album;
  // The callback runs the game's frames while the person acts, so a gesture that takes time
  // reaches the game as it goes on.
  Person person{[this](double) { test.Frame(); }};
  RoadManager& roads = GameManager::RoadManager();
  RoadEditor& editor = engine::Run::Get<RoadEditor>();
};

TEST_F(RoadEditorTest, ADragLaysARoadThatTheServerKeeps) {
  const size_t before = roads.floors.Tiles().size();
  editor.EnablePlaceRoad(MapType::Floor, kBrick);
  Drag({39, 0, 45}, {44, 0, 45});
  EXPECT_FALSE(roads.floors.Get({39, 0, 45})) << "until the player confirms";
  editor.Confirm();
  test.Play(0.5);
  // From x = 39 to 44 are six cells, both ends included.
  EXPECT_EQ(roads.floors.Tiles().size(), before + 6);
  // The first tile has a neighbour on its right alone, which makes it an end piece turned once.
  // The tile at 41 has one on either side and is a straight piece.
  EXPECT_EQ(*roads.floors.Get({39, 0, 45}), (Tile{kBrick + 4, 1}));
  EXPECT_EQ(*roads.floors.Get({41, 0, 45}), (Tile{kBrick, 1}));

  // A second road joins the first in the middle.
  editor.EnablePlaceRoad(MapType::Floor, kGravel);
  Drag({42, 0, 46}, {42, 0, 49});
  editor.Confirm();
  test.Play(0.5);
  album.Add("roads");
  // The gravel begins one cell beside the brick, yet the brick tile becomes a piece with three
  // sides, 101 + 2 = 103. Different kinds join, and a tile that wasn't drawn over changes with its
  // new neighbour.
  EXPECT_EQ(roads.floors.Get({42, 0, 45})->type, kBrick + 2);
  EXPECT_EQ(OfClient(MapType::Floor), OfServer(MapType::Floor));

  editor.EnableDestroyRoad(MapType::Floor);
  Drag({42, 0, 46}, {42, 0, 49});
  editor.Confirm();
  test.Play(0.5);
  // The four gravel tiles are gone, and the brick is straight again as it lost its third side.
  // Both sides must agree on this change of a neighbour too.
  EXPECT_EQ(roads.floors.Tiles().size(), before + 6);
  EXPECT_EQ(*roads.floors.Get({42, 0, 45}), (Tile{kBrick, 1}));
  EXPECT_EQ(OfClient(MapType::Floor), OfServer(MapType::Floor));
}

TEST_F(RoadEditorTest, AFastFingerLeavesNoGaps) {
  const size_t before = roads.floors.Tiles().size();
  editor.EnablePlaceRoad(MapType::Floor, kPlanks);
  // Eight cells in a twentieth of a second: the finger skips cells between two frames, and the
  // stroke has to fill them in.
  Drag({39, 0, 45}, {46, 0, 45}, 0.05);
  editor.Confirm();
  EXPECT_EQ(roads.floors.Tiles().size(), before + 8);
}

TEST_F(RoadEditorTest, ATapWhereNoStrokeBeginsIsExplainedAndMovingTheViewIsNot) {
  roads.Change(MapType::Floor, {}, {{{41, 0, 45}, Tile{kPlanks, 0}}});
  // Walks to the left until it meets a cell that isn't among the player's build cells, so the test
  // needs no fixed border of the land.
  IVec3 foreign(42, 0, 45);
  while (GameManager::MapLockModule().buildCells.Has(foreign)) --foreign.x;
  RoadEdit::ShowFrame(RoadEdit::kRoad);
  test.Play(1);
  // Laying on an existing road, laying on land of others, and removing where no road lies each
  // have a text of their own.
  const struct {
    bool removes;
    IVec3 cell;
    const char* why;
  } cases[] = {{false, {41, 0, 45}, "Unbuildable_road"},
               {false, foreign, "building_not_your_land"},
               {true, {41, 0, 47}, "Valid_only_on"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.why);
    c.removes ? editor.EnableDestroyRoad(MapType::Floor) : editor.EnablePlaceRoad(MapType::Floor, kPlanks);
    // The drag below may move the view, so the camera is brought back to the cell before the tap.
    // Otherwise the tap could land elsewhere.
    const auto look = [&] {
      engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(At(c.cell), {.seconds = 0});
      test.Frame();
    };
    look();
    person.DragAt(OnScreen(c.cell), OnScreen(c.cell + IVec3(3, 0, 0)));
    test.Play(0.3);
    EXPECT_FALSE(person.Sees("TipManager/textDescrip"));
    test.Play(2);

    look();
    person.TapAt(OnScreen(c.cell));
    test.Play(0.3);
    EXPECT_EQ(person.Read("TipManager/textDescrip"), LanguageHelper::Text(c.why));
    // The tip has to be gone before the next case expects to see none.
    test.Play(5);
  }
}

TEST_F(RoadEditorTest, EveryStrokeLaysWhatIsMissingOnItsWay) {
  const IVec3 old(41, 0, 45);
  roads.Change(MapType::Floor, {}, {{old, Tile{kBrick, 0}}});
  // Counted after the old tile was laid, so that tile isn't part of the sum at the end.
  const size_t before = roads.floors.Tiles().size();
  const Vec3 view = engine::Run::Get<TheCamera>().ViewCenter();
  editor.EnablePlaceRoad(MapType::Floor, kPlanks);
  Drag(old, {44, 0, 45});          // from the end of an old road
  Drag({44, 0, 45}, {44, 0, 47});  // on from its own end
  Drag({39, 0, 47}, {46, 0, 47});  // elsewhere, and across what is planned
  Drag({41, 0, 43}, {41, 0, 46});  // across the old one
  // A drag that begins no stroke would move the view. An unchanged centre shows that all four were
  // taken as strokes.
  EXPECT_EQ(engine::Run::Get<TheCamera>().ViewCenter(), view);
  EXPECT_FALSE(person.Sees("TipManager/textDescrip"));
  editor.Confirm();
  EXPECT_EQ(roads.floors.Get(old)->type, kBrick);
  // The first stroke adds x = 42 to 44, the second z = 46 and 47. The third covers eight cells, of
  // which the one at x = 44 is planned already, and the last covers four, of which one is the old
  // road.
  EXPECT_EQ(roads.floors.Tiles().size(), before + 3 + 2 + 7 + 3);
}

TEST_F(RoadEditorTest, ARoadThatMeetsABuildingTellsWhyItStops) {
  const IVec3 cell(41, 0, 45);
  editor.EnablePlaceRoad(MapType::Floor, kPlanks);
  // The cell is marked as taken by hand, so no building has to be placed on the way of the stroke.
  GameManager::MapLockModule().floorCells.Set(cell, false);
  // The finger passes the taken cell early in these ten seconds, and the explanation must still be
  // there after the end.
  Drag({39, 0, 45}, {46, 0, 45}, 10);
  test.Play(0.3);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), LanguageHelper::Text("Unbuildable_road"));
}

TEST_F(RoadEditorTest, SlowFramesTakeNothingOffTheEndsOfAStroke) {
  const size_t before = roads.floors.Tiles().size();
  editor.EnablePlaceRoad(MapType::Floor, kPlanks);
  auto& input = engine::Run::Get<engine::Input>();
  // Press and first move fall into one frame, last move and release into another. An editor that
  // looked only at the state at the end of a frame would lose the cells at 39 or 46.
  input.Push(engine::InputEvent::Mouse(OnScreen({39, 0, 45}), true));
  input.Push(engine::InputEvent::Move(OnScreen({42, 0, 45})));
  test.Frame();
  input.Push(engine::InputEvent::Move(OnScreen({46, 0, 45})));
  input.Push(engine::InputEvent::Mouse(OnScreen({46, 0, 45}), false));
  test.Frame();
  editor.Confirm();
  EXPECT_EQ(roads.floors.Tiles().size(), before + 8);
}

TEST_F(RoadEditorTest, WaterKeepsBuildingsAwayAndLeavesNothingWhenCancelled) {
  test.server.realm.Do([&] {
    server::GiveItems(test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())), {{kLevelKey, 2}});
  });
  editor.EnablePlaceRoad(MapType::Terrain, kWater);
  Drag({40, 0, 45}, {42, 0, 45});
  // Nothing may remain of the cancelled plan, neither tiles nor a mark that would get in the way
  // of the same stroke below.
  editor.Cancel();
  EXPECT_TRUE(roads.terrain.Tiles().empty());

  editor.EnablePlaceRoad(MapType::Terrain, kWater);
  Drag({40, 0, 45}, {42, 0, 45});
  editor.Confirm();
  test.Play(0.5);
  EXPECT_EQ(OfClient(MapType::Terrain), OfServer(MapType::Terrain));
  EXPECT_EQ(roads.terrain.Tiles().size(), 3u);
  const auto& land = engine::Run::Get<Placement>();
  // True means that the place is taken: a tree collides with the water at z = 45 but not one cell
  // further.
  EXPECT_TRUE(land.CheckBuildIsOverLay(kTree, {41, 0, 45}, 0));
  EXPECT_FALSE(land.CheckBuildIsOverLay(kTree, {41, 0, 46}, 0));
  EXPECT_FALSE(land.CheckRoadPlace({41, 0, 45}, true, kBrick, 0));

  // People's ways lead round the water: there is none onto it.
  EXPECT_EQ(editor.GetPathBetween({41, 0, 44}, {41, 0, 45}).size(), 0u);
}

TEST_F(RoadEditorTest, NoWaterUnderAnyCellOfAWideBuilding) {
  // The rectangle comes from the same rule that places the building, so each of its cells is
  // checked and not just the one it is placed by. The cell past the far corner shows that the
  // refusal ends there.
  const CellRect harbour = Placement::GetCells(kHarbor, {61, 0, 60}, 0);
  for (const IVec3 cell : harbour) EXPECT_FALSE(roads.TerrainIsCanBuildInTerrain(cell, kWater));
  EXPECT_TRUE(roads.TerrainIsCanBuildInTerrain(harbour.max + IVec3(1, 0, 0), kWater));
}

TEST_F(RoadEditorTest, TheRoadsStayInSightWhenTheStateComesAnew) {
  // Counts objects in the scene and not entries in the layers, so a tile that is known but no
  // longer shown is noticed.
  const auto shown = [] { return GameManager::InitGameModule().spawnTransform->Children().Count(); };
  const int before = shown();
  const IVec3 lost = roads.floors.Tiles().begin()->first;
  test.server.realm.Do([&] {
    auto& floors =
        test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())).Edit<server::Island>().floors;
    // The server's key contains the direction, so the tile's present one is needed to find the
    // entry.
    floors.erase(Tile::Id(lost, roads.floors.Get(lost)->dir));
  });
  engine::Run::Get<Reconnection>().ReloadData();
  // One more tile is laid while the server's state is under way.
  roads.Change(MapType::Floor, {}, {{{40, 0, 45}, Tile{kPlanks, 0}}});
  test.Play(1);
  // One tile was lost on the server and one was laid meanwhile, so the number is the same as
  // before: - 1 + 1 = 0.
  EXPECT_EQ(shown(), before);
  EXPECT_TRUE(engine::Run::Get<Placement>().CheckRoadPlace(lost, true, kBrick, 0));
  EXPECT_EQ(OfClient(MapType::Floor), OfServer(MapType::Floor));
}

TEST_F(RoadEditorTest, ARefusedRoadGoesAgain) {
  // The server answers the request for the map with an error, and the client must take back the
  // tile that it has laid.
  test.server.game.refused["building.operate.map"] = NetWorkErrorCode::StateError;
  roads.Change(MapType::Floor, {}, {{{40, 0, 45}, Tile{kPlanks, 0}}});
  test.Play(1);
  EXPECT_FALSE(roads.floors.Get({40, 0, 45}));
  EXPECT_EQ(OfClient(MapType::Floor), OfServer(MapType::Floor));
}

TEST_F(RoadEditorTest, ARoadIsConfirmedWithoutAConnection) {
  RoadEdit::ShowFrame(RoadEdit::kRoad);
  test.Play(1);
  ASSERT_TRUE(person.Tap("RoadEdit/slots/0"));
  Drag({39, 0, 45}, {42, 0, 45});
  // The connection breaks between drawing and confirming. The confirmation leads to the dialog,
  // and after reconnecting both sides must hold the same tiles, whatever was sent before.
  engine::Run::Get<WebsocketClient>().Disconnect();
  ASSERT_TRUE(person.Tap("RoadEdit/buildYes"));
  ASSERT_TRUE(person.WaitFor("ReConnectDialog"));
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  test.Play(1);
  EXPECT_EQ(OfClient(MapType::Floor), OfServer(MapType::Floor));
}

TEST_F(RoadEditorTest, AFriendsTilesAreOnlyLookedAt) {
  ws::GetFriendAssetResp theirs;
  (*theirs.mutable_groundunits())[Tile::Id({40, 0, 45}, 0)] = kBrick;
  (*theirs.mutable_terrainunits())[Tile::Id({41, 0, 45}, 1)] = kWater;
  roads.SetFriendFloorAndTerrainData(theirs);
  roads.VisitFriend();
  // The friend's two tiles hang under a parent of their own, and the player's layers stay equal to
  // the server's. `BackHome` removes that parent.
  EXPECT_EQ(roads.roadFriendParent->Children().Count(), 2);
  EXPECT_EQ(OfClient(MapType::Floor), OfServer(MapType::Floor));
  roads.BackHome();
  EXPECT_FALSE(roads.roadFriendParent);
}

TEST_F(RoadEditorTest, OnlyTheTilesThatAFriendHasChangedAreLaidAnew) {
  ws::GetFriendAssetResp theirs;
  auto& floors = *theirs.mutable_groundunits();
  for (const int x : {40, 41, 42}) floors[Tile::Id({x, 0, 45}, 0)] = kBrick;
  roads.SetFriendFloorAndTerrainData(theirs);
  roads.VisitFriend();
  // A `Ref` turns false once its object is destroyed, which later tells the tiles that were kept
  // from those that were made anew.
  const std::vector<Ref<Object>> before = [&] {
    std::vector<Ref<Object>> tiles;
    for (Object* tile : roads.roadFriendParent->Children()) tiles.emplace_back(tile);
    return tiles;
  }();
  floors.erase(Tile::Id({41, 0, 45}, 0));
  floors[Tile::Id({43, 0, 45}, 0)] = kBrick;
  roads.FollowFriend(theirs);
  test.Play(0.1);
  EXPECT_EQ(roads.roadFriendParent->Children().Count(), 3);
  // The friend removed x = 41 and added 43. Three tiles are shown, and two of the old objects, 40
  // and 42, are still the same ones.
  EXPECT_EQ(std::ranges::count_if(before, [](const Ref<Object>& tile) { return bool(tile); }), 2);
  roads.BackHome();
}

TEST_F(RoadEditorTest, ThePlayerPicksARoadInTheBuildStore) {
  RoadEdit::ShowFrame(RoadEdit::kRoad);
  ASSERT_TRUE(person.WaitFor("RoadEdit/slots/0"));
  test.Play(1);
  album.Add("paving");
  ASSERT_TRUE(person.Tap("RoadEdit/slots/0"));
  Drag({39, 0, 45}, {42, 0, 45});
  album.Add("drawing");
  ASSERT_TRUE(person.Tap("RoadEdit/buildYes"));
  test.Play(0.5);
  // Planks keep their type and direction 0 even between two neighbours, where brick would lie
  // turned as a straight piece.
  EXPECT_EQ(*roads.floors.Get({40, 0, 45}), (Tile{kPlanks, 0}));
  EXPECT_EQ(OfClient(MapType::Floor), OfServer(MapType::Floor));

  ASSERT_TRUE(person.Tap("RoadEdit/destroyButton"));
  Drag({39, 0, 45}, {40, 0, 45});
  // Taking back the removal must leave the tile as it was, although the finger has passed over it.
  ASSERT_TRUE(person.Tap("RoadEdit/destroyNo"));
  EXPECT_TRUE(roads.floors.Get({40, 0, 45}));
  ASSERT_TRUE(person.Tap("RoadEdit/closeButton"));
  test.Play(1);
  EXPECT_FALSE(person.Sees("RoadEdit"));
}

}  // namespace
}  // namespace game
