// The walk over the island, and the camera's sway while nobody plays.
#include "engine/physics/Physics.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "game/art/ModelView.h"
#include "game/map/Placement.h"
#include "game/map/plots/AreaModule.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/IdleCameraMover.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/walk/ThirdPersonModule.h"
#include "game/scene/walk/ThirdPersonNpcController.h"
#include "game/scene/walk/ThirdPersonUI.h"
#include "game/scene/world/BuildInfoShow.h"
#include "game/scene/world/Construction.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

// Begin has to come before Cell and Walk, because it is what finds the avatar they use. The
// helpers contain ASSERTs, which only leave the helper itself, so tests wrap Begin and LeaveAlone
// in ASSERT_NO_FATAL_FAILURE to stop as well.
class WalkTest : public Builder {
 protected:
  static constexpr Vec2 kGrass{1000, 400};  // on the screen

  // Only taps: whether a walk begins depends on the level, and the caller has to check it.
  void TapWalk() {
    ASSERT_TRUE(person.Tap("PlayerUI/settingBtn"));
    test.Play(0.6);
    ASSERT_TRUE(person.Tap("SettingBubble/thirdPersonBtn"));
  }
  // The level must come first, as the walk is locked without it, and the view must be on the place
  // before the tap, since the walk begins where the player looks.
  void Begin(IVec3 near) {
    Give({{kExpKey, 9460}});  // level 13
    test.Play(20);            // until the new buttons have been introduced
    LookAt(near);
    TapWalk();
    test.Play(1.5);
    avatar = GameManager::InitGameModule().npcParent->Find("ThirdPersonNpc");
    ASSERT_TRUE(avatar);
  }
  IVec3 Cell() const { return GridUtil::GetCellIndexFromWorldPosition(avatar->Position()); }
  // Touches grass until nobody needs the screen: windows that open by themselves go at that.
  void LeaveAlone() {
    // Up to five rounds, so at most 375 seconds of play; if something still needs the screen then,
    // the check below fails.
    for (int i = 0; i < 5 && engine::Run::Get<TheUI>().State() != PlayerUIState::Nothing; ++i) {
      person.TapAt(kGrass);
      test.Play(75);
    }
    ASSERT_EQ(engine::Run::Get<TheUI>().State(), PlayerUIState::Nothing);
  }
  // Pushes the stick that way over the ground, and calls `watch` in each frame.
  void Walk(Vec3 way, double seconds, const std::function<void()>& watch) {
    const auto& camera = engine::Run::Get<TheCamera>();
    // Turns a way over the ground into a push as the camera sees it. If the camera's right is (1,
    // 0, 0), the way (1, 0, 0) becomes the push (1, 0), and the finger goes down 90 pixels to the
    // right of the stick's middle. This is worked out once, before the first frame.
    const Vec2 push(glm::dot(way, camera.GetFacingRight()), glm::dot(way, camera.GetFacingFront()));
    const Vec2 at = Box::Of(person.Find("joystick"))->OnScreen().Center() + push * 90.f;
    engine::Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerDown, 0, at));
    // The frame comes before the watching, so each call sees where that frame has taken the
    // figure.
    for (const double end = test.clock.RealTime() + seconds; test.clock.RealTime() < end; watch())
      test.Frame();
    engine::Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, at));
    // One more frame, so that the lifted finger is noticed before the caller goes on.
    test.Frame();
  }
  Ref<Object> avatar;
};

// The walk is tried without the experience that Begin gives.
TEST_F(WalkTest, ABeginnerIsToldToWait) {
  TapWalk();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("ThirdPersonUI"));
  EXPECT_TRUE(person.Sees("TipManager/textDescrip"));
}

TEST_F(WalkTest, NeitherAHouseNorTheSeaIsWalkedInto) {
  const BuiltConstructionData house = *map.GetUnits(kFarmhouse).front();
  const CellRect walls = Placement::GetCells(kFarmhouse, house.pos, house.dir);
  ASSERT_NO_FATAL_FAILURE(Begin(house.pos - IVec3(0, 0, 3)));
  album.Add("walk");
  EXPECT_EQ(avatar->Get<ModelView>()->Model(), FigureOf(FriendsDataManager::MyInfo()))
      << "as friends see them when they visit";
  // The walk may have begun a little way off, so the figure is put exactly three cells before the
  // house.
  avatar->SetPosition(At(house.pos - IVec3(0, 0, 3)));
  // A failed ASSERT in here leaves only this function, and the walk goes on to its end.
  const auto watch = [&] {
    ASSERT_FALSE(walls.Contains(Cell()));
    ASSERT_TRUE(places::IsFirmGround(Cell()));
  };
  Walk({0, 0, 1}, 2, watch);
  // It has come as far as it can: if the walls begin at z = 40, it stands in the cell at 39.
  EXPECT_EQ(Cell().z, walls.min.z - 1);
  Walk({0, 0, -1}, 0.3, watch);
  avatar->SetPosition(At({44, 0, 46}));
  Walk({1, 0, 0}, 4, watch);
  // The next cell isn't firm, so the figure was stopped by the shore and not by something before
  // it.
  EXPECT_FALSE(places::IsFirmGround(Cell() + IVec3(1, 0, 0))) << "it has come to the beach";
  album.Add("walk-beach");
}

// Also behind fences, where the player looks at a house that isn't theirs yet.
TEST_F(WalkTest, ItBeginsWithAnOpenViewWhereverThePlayerLooks) {
  Give({{kExpKey, 9460}});  // level 13
  std::vector<Vec3> places;
  // Only buildings higher than 3 are tried, as they could block the view. Entries without a
  // building are passed over.
  for (const auto& [uid, building] : map.constructions)
    if (const auto* body = building ? building->object->Get<BoxCollider>() : nullptr;
        body && body->GetBounds().Size().y > 3)
      places.push_back(building->object->Position());
  for (const MapArea& area : GameManager::AreaModule().ListArea())
    if (const AreaSelectable* fenced = GameManager::AreaModule().GetArea(area.regionId))
      places.push_back(fenced->object->Position());
  // Without this the test could pass with hardly a place tried.
  ASSERT_GT(places.size(), 5u);
  auto& figure = *GameManager::ThirdPersonModule().ThirdPersonNpc();
  int ghosts = 0;
  for (const Vec3 place : places) {
    Farm::LookAt(place);
    // The camera is opened directly, without the buttons, so that each place needs only a moment.
    // It has to be closed again before the next one.
    figure.OpenCam();
    test.Play(1.2);
    const Vec3 head = figure.object->Position() + Vec3(0, 1.5f, 0);
    const Vec3 way = engine::Run::Get<Stage>().MainCamera()->GetEye().position - head;
    std::vector<RayHit> hits;
    // The ray runs from the figure's head to the camera and ends there, so that what stands behind
    // the camera doesn't count.
    engine::Run::Get<Physics>().CastAll({head, glm::normalize(way)}, hits, {.farthest = glm::length(way)});
    for (const RayHit& hit : hits)
      EXPECT_FALSE(hit.collider->object->Get<Construction>()) << hit.collider->object->name;
    // The view must not be kept open by moving the camera close to the figure.
    EXPECT_GT(glm::length(way), 13);
    for (const auto& [uid, building] : map.constructions)
      ghosts += building && building->object->Get<ModelView>()->GetLook().tint.a < 0.9f;
    figure.CloseCam();
  }
  // The ghosts of all places are added up, so this limits the average: with 10 places there must
  // be fewer than 25.
  EXPECT_LT(ghosts, 2.5 * double(places.size())) << "the camera could stand where less hides the ground";
  album.Add("walk-begins");
}

// The camera doesn't come nearer: that filled the screen with the figure's hair.
TEST_F(WalkTest, WhatHidesTheWalkerIsSeenThrough) {
  ASSERT_NO_FATAL_FAILURE(Begin({42, 0, 47}));
  // The camera's direction without its tilt, so that the figure is moved along the ground.
  const Vec3 front = engine::Run::Get<TheCamera>().GetCamera()->Forward() * Vec3(1, 0, 1);
  for (const auto& [uid, building] : map.constructions) {
    const auto* body = building ? building->object->Get<BoxCollider>() : nullptr;
    // Of the clan's league hall only flags are high: nobody is hidden behind it.
    if (!body || body->GetBounds().Size().y < 4 || building->object->name == "clan_league_hall") continue;
    const Bounds walls = body->GetBounds();
    const Vec3 middle(walls.Center().x, 0, walls.Center().z);
    // Puts the figure beyond the building as the camera sees it. Half the diagonal of the ground
    // it covers reaches its corners, whatever the direction: for 6 by 8 that is 5, and with the
    // half added the figure stands 5.5 from the middle.
    avatar->SetPosition(middle +
                        glm::normalize(front) * (glm::length(walls.Size() * Vec3(1, 0, 1)) / 2 + 0.5f));
    test.Play(0.6);
    album.Add("walk-behind-" + building->object->name);
    EXPECT_LT(building->object->Get<ModelView>()->GetLook().tint.a, 0.5f) << building->object->name;
    const Vec3 eye = engine::Run::Get<Stage>().MainCamera()->GetEye().position;
    EXPECT_NEAR(glm::distance(eye, avatar->Position() + Vec3(0, 1.5f, 0)), 14, 0.1);

    // Now to the wall that faces the camera: when it looks towards greater z, that is the one with
    // the smallest z. Here the building hides nothing and must be fully solid.
    avatar->SetPosition({middle.x, 0, front.z > 0 ? walls.min.z : walls.max.z});
    test.Play(0.6);
    EXPECT_EQ(building->object->Get<ModelView>()->GetLook().tint.a, 1)
        << building->object->name << " stands behind who leans against it";
  }
  ASSERT_TRUE(person.Tap("exitButton"));
  test.Play(2);
  for (const auto& [uid, building] : map.constructions)
    if (building) EXPECT_EQ(building->object->Get<ModelView>()->GetLook().tint.a, 1) << "solid again";
}

TEST_F(WalkTest, ItJumpsLooksAroundAndGivesTheCameraBack) {
  ASSERT_NO_FATAL_FAILURE(Begin({42, 0, 47}));
  const auto& camera = engine::Run::Get<TheCamera>();
  // Kept from before the look around, to compare with the view after the walk.
  const Vec3 front = camera.GetFacingFront();
  ASSERT_TRUE(person.Tap("jumpButton"));
  test.Play(0.2);
  EXPECT_GT(avatar->Position().y, 0.5f);
  test.Play(1);
  // Exactly on the ground again, not just near it.
  EXPECT_EQ(avatar->Position().y, 0);

  person.DragAt({700, 600}, {1000, 600});
  // Below 0.8 the view has turned by more than about 37 degrees.
  EXPECT_LT(glm::dot(camera.GetFacingFront(), front), 0.8f);
  ASSERT_TRUE(person.Tap("exitButton"));
  test.Play(1.5);
  EXPECT_FALSE(avatar->Active());
  EXPECT_FALSE(camera.GetCameraStatic());
  // This allows less than one degree between the view now and the one before.
  EXPECT_NEAR(glm::dot(camera.GetFacingFront(), front), 1, 1e-4);
  // The tap shows that the buttons of the home screen are back and can be reached.
  EXPECT_TRUE(person.Tap("craftBtn"));
}

TEST_F(WalkTest, ABarThatGainsSomethingOutOfSightLeavesTheWayOut) {
  ASSERT_NO_FATAL_FAILURE(Begin({42, 0, 47}));
  // The experience is gained in the middle of the walk, when its bar isn't in sight. Whatever that
  // shows must leave the exit free to be tapped.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kExpKey, 5}}, .addData = AddData::Done, .startPos = {300, 300}});
  test.Play(4);
  ASSERT_TRUE(person.Tap("exitButton"));
  test.Play(1);
  EXPECT_FALSE(avatar->Active());
}

TEST_F(WalkTest, BackEndsItAndOnlyThenAsksToQuit) {
  ASSERT_NO_FATAL_FAILURE(Begin({42, 0, 47}));
  test.Play(1);  // until the key can't be meant for the clouds any more
  person.PressBack();
  // Nor can it after the way back. While the hand moves, nothing new calls.
  for (int frame = 0; frame < 45; ++frame) {
    engine::Run::Get<Input>().Push(InputEvent::Move(kGrass + Vec2(frame, 0)));
    test.Frame();
  }
  EXPECT_FALSE(avatar->Active());
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
  // The same key means something else now that the walk is over.
  person.PressBack();
  EXPECT_TRUE(person.Sees("QuitGameDialog"));
}

TEST_F(WalkTest, TheViewSwaysWhileNobodyPlays) {
  const auto& camera = engine::Run::Get<CameraPerspective>();
  const float yaw = camera.PitchAndYaw().y;
  // The test adds the mover itself, and only then begins to wait.
  engine::Run::Get<TheCamera>().GetCamera()->Add<IdleCameraMover>();
  test.Play(90);
  EXPECT_EQ(camera.PitchAndYaw().y, yaw) << "not before the player has touched anything";
  ASSERT_NO_FATAL_FAILURE(LeaveAlone());
  person.TapAt(kGrass);
  test.Play(1);
  // With the second before it, this makes 59 seconds after the tap, and the view must still stand.
  test.Play(58);
  EXPECT_EQ(camera.PitchAndYaw().y, yaw);
  float left = 0, right = 0;
  int rests = 0;
  constexpr int kSeconds = 240;
  // Looks once a second. Two looks with exactly the same angle count as a rest, and the farthest
  // turns to either side are kept relative to the start.
  for (int second = 0; second < kSeconds; ++second) {
    const float before = camera.PitchAndYaw().y;
    test.Play(1);
    const float now = camera.PitchAndYaw().y;
    rests += now == before;
    left = std::min(left, now - yaw), right = std::max(right, now - yaw);
  }
  EXPECT_NEAR(left, -15, 0.1);
  EXPECT_NEAR(right, 15, 0.1);
  EXPECT_GT(rests, kSeconds * 0.7) << "without a graphics card, the view is coarse while it turns";
  // The 240 seconds end when the view is back in the middle, so another length could end in the
  // middle of a turn and fail here.
  EXPECT_NEAR(camera.PitchAndYaw().y, yaw, 0.01);
  EXPECT_EQ(engine::Run::Get<TheUI>().State(), PlayerUIState::Nothing);
  // Touching the wheel wakes the screen, and the sway must not leave the view turned.
  person.TurnWheel({600, 300}, 1);
  test.Play(1.5);
  EXPECT_NEAR(camera.PitchAndYaw().y, yaw, 0.01) << "the farm stands as the player had it";
  ASSERT_TRUE(person.Tap("craftBtn"));
  test.Play(90);
  EXPECT_NEAR(camera.PitchAndYaw().y, yaw, 0.01) << "not behind a window";
}

TEST_F(WalkTest, TheTapThatWakesTheScreenMeetsWhatItAimedAt) {
  engine::Run::Get<TheCamera>().GetCamera()->Add<IdleCameraMover>();
  ASSERT_NO_FATAL_FAILURE(LeaveAlone());
  Vec3 aimedAt(0), met(0);
  // The place on the ground is worked out before the tap, while the view is as the player sees it
  // when aiming.
  ASSERT_TRUE(PlayerControlsMouse::RaycastFloor(kGrass, aimedAt));
  const Subscription taps =
      engine::Run::Get<PlayerControlsMouse>().onClickNotDrag.Subscribe([&](Vec3 place) { met = place; });
  person.TapAt(kGrass);
  EXPECT_LT(glm::distance(met, aimedAt), 0.05f);
}

// Players remember where a button was.
TEST_F(WalkTest, TheTapThatWakesTheScreenPressesTheButtonThatWasThere) {
  engine::Run::Get<TheCamera>().GetCamera()->Add<IdleCameraMover>();
  // The button's place has to be taken now, before the screen is left alone and the buttons go.
  const Vec2 build = Box::Of(person.Find("craftBtn"))->OnScreen().Center();
  ASSERT_NO_FATAL_FAILURE(LeaveAlone());
  person.TapAt(build);
  test.Play(1);
  // A window has opened, so the first tap has pressed the button and not merely brought it back.
  EXPECT_FALSE(GameManager::UIModule().IsIslandInFront());
}

TEST_F(WalkTest, ALabelCountsABuildingDown) {
  Selectable& house = *map.GetConstruction(map.GetUnits(kFarmhouse).front()->uid)->object->Get<Selectable>();
  BuildInfoShow* label = BuildInfoShow::Create(house);
  label->SetCountdown(10, "House", 0);
  test.Play(5);
  // Half of the ten seconds have passed; anything from 0.49 to 0.71 is accepted, so the exact
  // moment of the last update doesn't matter.
  EXPECT_NEAR(label->slider->value, 0.6, 0.11);
  test.Play(6);
  // Eleven seconds in all, one more than the countdown: the label itself has finished the building
  // and then hidden.
  EXPECT_EQ(house.IsBuildingState(), BuildState::BuildFinish);
  EXPECT_FALSE(label->object->Active());
}

}  // namespace
}  // namespace game
