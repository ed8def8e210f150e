// Closed areas, through real touches and sockets.
#include "game/art/ModelView.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/plots/UpAreaDialog.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/island.pb.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraBase.h"
#include "game/shell/Reconnection.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskTitles.h"
#include "game/ui/Words.h"
#include "server/features/Island.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

// Follows one closed area from its price through the waiting time to the tap that opens it and
// brings its house. The fixture closes the area on the server before the game starts and gives
// enough to pay for it. Pay starts the waiting, a bubble shows when it is over, and Area() turns
// null once the area is open. Around this path the tests cover camera, tips, hints and store, what
// the server refuses, changes made elsewhere, and what guests see.
constexpr int kArea = places::kFarmhouseArea, kWoods = 2;

class AreaTest : public Builder {
 protected:
  // Without its entry in areas the area counts as closed. This has to be done before
  // Builder::SetUp, so that the game starts from that state.
  void SetUp() override {
    test.server.realm.Do([&] {
      ServerPlayer().Edit<server::Island>().areas.erase(kArea);
      server::GiveItems(ServerPlayer(), {{kCoinKey, 100}, {kDiamondKey, 20}});
    });
    Builder::SetUp();
  }
  // Gives null once the area is open, which the tests take as the sign of it. It is looked up anew
  // on each call, so a result should not be kept across an opening.
  static AreaSelectable* Area(int id = kArea) { return GameManager::AreaModule().GetArea(id); }
  // What the tap does depends on the state: it asks the price of a closed area, shows the bubble
  // of one that is waiting, and opens one whose time is over.
  void TapArea(int id = kArea) { TapCell(MapArea{id}.DetailList().Pos()); }
  // Expects the area to be closed and unpaid, or no MaterialDialog appears. Callers wrap it in
  // ASSERT_NO_FATAL_FAILURE, as a failure here would not stop them.
  void Pay() {
    TapArea();
    ASSERT_TRUE(person.Tap("MaterialDialog/confirm"));
    test.Play(1);
  }
  // Sends the request straight through the socket, past the game's own checks, so that the server
  // alone has to decide.
  void Ask(std::string_view event, int id) {
    ws::UnlockRegionReq request;
    request.add_regionidlist(id);
    WebsocketClient::SendEvent(event, request);
    test.Play(1);
  }
  const NewPlayerData& player = GameManager::PlayerData();
};

TEST_F(AreaTest, ItIsPaidForWaitedForAndBringsItsHouse) {
  const int coins = player.Coin(), people = player.Population();
  const size_t houses = map.GetUnits(kFarmhouse).size();
  // A corner cell of the area, which can't be built on while it is closed and is free afterwards.
  const IVec3 bare = MapArea{kArea}.Cells().min;
  EXPECT_FALSE(GameManager::MapLockModule().buildCells.IsFree(bare));
  LookAt(MapArea{kArea}.DetailList().Pos());
  test.Play(4);
  album.Add("area-closed");

  ASSERT_NO_FATAL_FAILURE(Pay());
  // Takes for granted that the first material of this area is coins.
  EXPECT_EQ(player.Coin(), coins - MapArea{kArea}.Materials().front().num);
  // A tap during the waiting time must not open it.
  TapArea();
  album.Add("area-opening");
  ASSERT_TRUE(Area()) << "its time isn't over";

  ASSERT_TRUE(person.WaitFor("BubbleBuildStatePrefab", 30));
  test.Play(0.5);
  // The raw events below need a point on the screen, so the button's middle is worked out by hand.
  const Vec2 hammer = Box::Of(person.Find("BubbleBuildStatePrefab/onClickBtn"))->OnScreen().Center();
  for (const bool down : {true, false})  // a quick tap, within one frame
    engine::Run::Get<Input>().Push(InputEvent::Mouse(hammer, down));
  test.Play(0.6);
  album.Add("area-open");
  EXPECT_TRUE(person.Sees("TipManager/prize")) << "it is celebrated";
  EXPECT_FALSE(Area());
  EXPECT_TRUE(GameManager::MapLockModule().buildCells.IsFree(bare));
  EXPECT_EQ(map.GetUnits(kFarmhouse).size(), houses + 1);
  EXPECT_GT(player.Population(), people);
  EXPECT_EQ(Differences(), "");
}

// From the first blow of the hammer on, also when only its roof was behind the counters.
TEST_F(AreaTest, WhatIsRepairedComesIntoFullView) {
  // The reference is used until the end, after DestroyArea too, so the test depends on the house
  // keeping its object when the area opens.
  const Object& house = *Area()->Buildings().front()->object;
  // Screen height grows upwards here, and the counters cover the top. In a window 1080 high their
  // lower edge lies at 1080 - kBars.
  const float counters = engine::Run::Get<engine::Canvases>().Window().y * (1 - BubbleRoom::kBars / 1080);
  const Vec3 top(house.Position().x, GetBoundsRecursive(house).max.y, house.Position().z);
  const auto roof = [&] { return OnScreen(top).y; };
  // Moves the view away from the house in steps of 0.5 until the roof is at least 1 above the
  // counters' edge, giving up when away reaches 30. The house's own position must still be below
  // that edge, so that just its upper part is hidden.
  const auto hideRoof = [&] {
    float away = 0;
    do Farm::LookAt(house.Position() - Vec3(away, 0, away));
    while (roof() < counters + 1 && (away += 0.5f) < 30);
    ASSERT_LT(OnScreen(house).y, counters);
  };

  ASSERT_NO_FATAL_FAILURE(hideRoof());
  GameManager::AreaModule().UnLockArea(kArea);
  Tap("MaterialDialog/confirm", 1.5);
  EXPECT_LT(roof(), counters);

  ASSERT_TRUE(person.WaitFor("BubbleBuildStatePrefab", 30));
  // Paying has moved the view, so the roof is hidden again to test the opening on its own.
  ASSERT_NO_FATAL_FAILURE(hideRoof());
  GameManager::AreaModule().DestroyArea(kArea);
  test.Play(1.5);
  album.Add("area-celebrated");
  EXPECT_LT(roof(), counters);
  EXPECT_FALSE(PlaceOfThing(&house)->Overlaps(Box::Of(person.Find("TipManager/layoutRect"))->OnScreen()));
}

TEST_F(AreaTest, TheRestOfItsTimeCanBeBought) {
  ASSERT_NO_FATAL_FAILURE(Pay());
  // While it waits, a tap brings up the bubble with the button that ends the time. Buying does not
  // open the area yet, so it takes another tap below.
  TapArea();
  ASSERT_TRUE(person.Tap("BubbleAreaUnLocking/FinishNowBtn"));
  test.Play(0.5);
  TapArea();
  EXPECT_FALSE(Area());
  EXPECT_EQ(Differences(), "");
}

TEST_F(AreaTest, ATipOverItLeadsToItsPrice) {
  LookAt(MapArea{kArea}.DetailList().Pos());
  ASSERT_TRUE(person.WaitFor("BubbleNpcTipCommon/icon", 45));
  test.Play(1);
  album.Add("area-tip");
  ASSERT_TRUE(person.Tap("BubbleNpcTipCommon/onClickBtn"));
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("MaterialDialog"));
  album.Add("area-price");
}

TEST_F(AreaTest, AFrameOfAMinuteDoesNotTrapTheGameInItsNextTip) {
  LookAt(MapArea{kArea}.DetailList().Pos());
  ASSERT_TRUE(person.WaitFor("BubbleNpcTipCommon/icon", 45));
  // One single step of 60 seconds, where Play would let the time pass in pieces. A new tip must
  // still come afterwards.
  engine::Run::Get<engine::Clock>().Step(60);
  test.Play(1);
  EXPECT_TRUE(person.WaitFor("BubbleNpcTipCommon/icon", 45));
}

TEST_F(AreaTest, OneOfAHigherLevelSaysSo) {
  // The level is checked before the price, so a tip names the level needed and no dialog opens.
  TapArea(kWoods);
  EXPECT_EQ(person.Read("TipManager/textDescrip"),
            LanguageHelper::Format("building_unlocklevel", MapArea{kWoods}.Level()));
  EXPECT_FALSE(person.Sees("MaterialDialog"));
}

TEST_F(AreaTest, AHintThatLeadsThereSpeaksOfARepair) {
  // The three hints differ only in their unit, so the title must come from the state of the
  // island. The farmhouse is a repair because its area is closed in this fixture.
  const auto titleFor = [](int unitId) {
    TaskCondition hint;
    hint.set_condtype(int(TaskType::NewBuild));
    hint.set_condneedid(unitId);
    return TaskTitles::GetTaskTitle(hint).Str();
  };
  EXPECT_EQ(titleFor(kFarmhouse), "Repair: Farmhouse");
  EXPECT_EQ(titleFor(kFeedMill), "Feed mill: 5 more people");
  EXPECT_EQ(titleFor(kPlowland), "Build another field");
}

TEST_F(AreaTest, NoHintAsksForARepairThatIsPaidFor) {
  // Has the hints made anew on each call, so the answer fits the present state and not an older
  // list.
  const auto isAskedFor = [] {
    TaskModule& hints = GameManager::TaskModule();
    hints.CreateTaskByTypes({TaskType::AreaUnlock, TaskType::NewBuild});
    return std::ranges::any_of(hints.TaskConditionInfos, [](const TaskCondition& hint) {
      return TaskTitles::GetTaskTitle(hint).Str() == "Repair: Farmhouse";
    });
  };
  EXPECT_TRUE(isAskedFor());
  ASSERT_NO_FATAL_FAILURE(Pay());
  EXPECT_FALSE(isAskedFor());
  ASSERT_TRUE(person.WaitFor("BubbleBuildStatePrefab", 30));
  EXPECT_FALSE(isAskedFor()) << "only a tap is missing";
}

TEST_F(AreaTest, TheStoreLeadsToTheHouseThatWaitsThere) {
  OpenStore(BuildingType::Tenement);
  // The row leads back to the closed area instead of handing out a new house, so nothing may be
  // held afterwards.
  ASSERT_TRUE(person.Tap(Row(kFarmhouse, "back")));
  test.Play(2);
  EXPECT_FALSE(Held());
  EXPECT_LT(glm::distance(engine::Run::Get<CameraPerspective>().FinalOffset(), Area()->object->Position()),
            1);
}

TEST_F(AreaTest, TheServerOpensNothingTooEarlyAndBuildsNothingThere) {
  test.critic.Expect("ErrorCode");
  const std::string before = OfServer();
  // Three requests to be refused: an area above the player's level, an id that belongs to none,
  // and the opening of one that isn't paid for.
  Ask("building.start.unlock.region", kWoods);
  Ask("building.start.unlock.region", 999);
  Ask("building.confirm.unlock.region", kArea);
  GameManager::BuildDataModule().BuildUnit(kTree, MapArea{kArea}.Cells().min, 0);
  test.Play(1);
  EXPECT_EQ(OfServer(), before);

  // The game takes the area over before its time, and has to give it back.
  ASSERT_NO_FATAL_FAILURE(Pay());
  const int houses = GameManager::UserResourceManager().GetOwnBuildNum(kFarmhouse);
  // The game opens the area at once, but the server refuses. Two seconds later the area must be
  // back in its waiting state, and the house must no longer be counted.
  GameManager::AreaModule().DestroyArea(kArea);
  test.Play(2);
  ASSERT_TRUE(Area());
  EXPECT_EQ(Area()->mapArea.state, BuildState::InBuilding);
  EXPECT_EQ(GameManager::UserResourceManager().GetOwnBuildNum(kFarmhouse), houses);
  EXPECT_EQ(Differences(), "");
}

TEST_F(AreaTest, OneThatWasOpenedElsewhereOpensHere) {
  // Writes both halves of an opening, the open area and its house, as another device would have
  // left them. The raised lastId gives the house an id of its own.
  test.server.realm.Do([&] {
    auto& island = ServerPlayer().Edit<server::Island>();
    island.areas[kArea].isLand = true;
    island.buildings[++island.lastId] = {.unit = kFarmhouse, .cell = MapArea{kArea}.DetailList().Pos()};
  });
  engine::Run::Get<Reconnection>().ReloadData();
  test.Play(2);
  EXPECT_FALSE(Area());
  EXPECT_EQ(Differences(), "");
}

// Or they praise a pond in which its owner sees a ruin.
TEST_F(AreaTest, GuestsSeeWhatIsYetToBeRepaired) {
  AreaModule& areas = GameManager::AreaModule();
  ws::GetFriendAssetResp host;
  host.add_lockregion()->set_regionid(kArea);
  areas.SetFriendAreaList(host.lockregion());
  areas.VisitFriend();
  LookAt(MapArea{kArea}.DetailList().Pos());
  test.Play(1);
  album.Add("area-of-a-friend");
  const std::vector<ModelView*> seen = areas.areaFriendParent->GetAllInChildren<ModelView>();
  // The host has one closed area, so exactly one model named litter is expected.
  EXPECT_EQ(std::ranges::count(seen, "litter", [](const ModelView* view) { return view->object->name; }), 1);
  areas.BackHome();
}

TEST_F(AreaTest, ItsQuestionIsAnsweredOnlyByWhoCanPay) {
  int opened = 0;
  // The 10 coins are covered by the 100 from SetUp, the 99 wheat are not. One missing material is
  // enough to lead to OrderMaterialPopup and hold the callback back.
  UpAreaDialog::ShowDialog({kArea, {{kCoinKey, 10}, {kWheat, 99}}, [&] { ++opened; }});
  test.Play(1);
  album.Add("area-question");
  ASSERT_TRUE(person.Tap("UpAreaDialog/confirm"));
  EXPECT_TRUE(person.WaitFor("OrderMaterialPopup"));
  EXPECT_EQ(opened, 0);

  GameManager::UIModule().CloseAllDialogs();
  // With no materials asked for, nothing can be missing, so the callback runs, and the count shows
  // that it does so once.
  UpAreaDialog::ShowDialog({kArea, {}, [&] { ++opened; }});
  test.Play(1);
  ASSERT_TRUE(person.Tap("UpAreaDialog/confirm"));
  EXPECT_EQ(opened, 1);
}

}  // namespace
}  // namespace game
