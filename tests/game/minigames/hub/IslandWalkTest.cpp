// The expedition as a player meets it: from the list of events to another island, with fingers, and home
// again.
#include "engine/core/EventBus.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Terrain.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/art/ModelView.h"
#include "game/events/ActivityModule.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/minigames/hub/island/IsLandTask3DArrow.h"
#include "game/minigames/hub/island/IsLandUi.h"
#include "game/minigames/hub/island/IslandCardConfig.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/minigames/hub/island/IslandSelectable.h"
#include "game/minigames/hub/island/RoleController.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/GameBubbles.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/VisitHomeModule.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "tests/game/minigames/hub/FirstIsland.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Places in the layout of the island, as GetConstruction and Touch take them, not item ids. What
// stands on kGrassBeforeIdol blocks the way to kIdol, so a test that wants to repair the idol has
// to clear that place first.
constexpr int kBoulder = 10, kIdol = 26, kGrassBeforeIdol = 20, kWorkshop = 25;

// The tests act in three ways: through person, who taps, drags and presses Back as a player would;
// through test.Play, which lets the game run on for so many seconds; and through realm.Do, which
// changes the server's side directly. After a change on the server some play has to follow before
// the client knows of it. A fatal assertion in a helper returns from that helper alone, so calls
// of the helpers are wrapped in ASSERT_NO_FATAL_FAILURE, without which a test would go on from a
// state it never reached.
class IslandWalkTest : public testing::Test, protected Farm {
 protected:
  IslandWalkTest() : Farm(Level{12}) { test.PlayToHome(); }

  static IslandModule& Island() { return GameManager::IslandModule(); }
  static int Has(int item) { return GameManager::PlayerData().GetItemNum(item); }
  // Looks the id up in the server's own sheets, so that the tests name items and don't depend on
  // their numbers.
  static int ItemOf(std::string_view name) {
    return Run::Get<server::Content>().sheets.names.Get(std::string(name));
  }

  // Has to start at home, where activityBtn can be tapped. It returns with the island loaded and
  // the picture of the way given time to go, so that a caller can tap at once.
  void Sail() {
    ASSERT_TRUE(person.Tap("activityBtn"));
    ASSERT_TRUE(person.WaitFor("ActivityDialog"));
    test.Play(1);
    album.Add("expedition-0-events");
    auto* events = GameManager::UIModule().FindDialog<ActivityDialog>();
    // Leftovers of events that have ended lie over the list of events.
    for (int i = 0; i < 5 && GameManager::UIModule().GetTopDialog() != events; ++i) {
      // One window is closed per turn until the list is on top. The limit of five keeps a window
      // that won't close from holding the test for ever; the taps below would fail then.
      person.PressBack();
      test.Play(1);
    }
    const std::vector<int> ids = GameManager::ActivityModule().GetActivityList();
    const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
    ASSERT_TRUE(event);
    // The rows are named by their position in the list: with ids {7, 3, 9} and the event 9, the
    // row is 2. An event that isn't listed would give ids.size(), one past the last row.
    const int row = int(std::ranges::find(ids, event->id()) - ids.begin());
    // A finger reaches just what is on the screen, so the row is scrolled into view and given a
    // moment to come to rest before its button is tapped.
    events->rows->ScrollTo(row);
    test.Play(0.3);
    ASSERT_TRUE(person.Tap(fmt::format("ActivityDialog/rows/{}/goButton", row)));
    // Arriving takes two waits, in this order: first for the scene to change, then for the island
    // in it to be loaded. The second one uses IsLandUi::Get() without a check, so it can't begin
    // before the scene and its UI are there.
    ASSERT_TRUE(
        test.PlayUntil([] { return Run::Get<World>().ActiveScene().name == GameSceneManager::kIsland; }));
    test.Play(0.5);
    ASSERT_TRUE(test.PlayUntil([] { return !IsLandUi::Get()->IsLoad(); }, 20));
    // Has to be asked right here, between the end of loading and the next stretch of play. Later
    // the cover may rightly be gone, and earlier it proves nothing.
    EXPECT_TRUE(Run::Get<CloudMaskUI>().IsCovering()) << "the picture of the way has given way in the open";
    test.Play(0.5);
  }
  // Taps half a unit above the foot of the thing. It doesn't check what took the tap: that may be
  // a sign or something in front. A place that was cleared has no construction, which fails here
  // and not at the use of a null pointer.
  void Touch(int place) {
    const Object* thing = Island().GetConstruction(place);
    ASSERT_TRUE(thing) << place;
    // With seconds = 0 the view jumps instead of gliding. The point on the screen is worked out
    // after the play that follows, since one taken before the move would belong to the old view.
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(thing->Position(), {.distance = 40, .seconds = 0});
    test.Play(0.3);
    person.TapAt(OnScreen(thing->Position() + Vec3(0, 0.5f, 0)));
    test.Play(0.3);
  }
  // The thing that a finger there would take.
  const SelectableBase* MeantAt(Vec2 point) {
    // Just a move is sent and no press, so asking doesn't set off what a tap would. The frame in
    // between lets the game take in the new position before the ray is cast; without it the answer
    // would be for the previous point.
    Run::Get<Input>().Push(InputEvent::Move(point));
    test.Frame();
    auto& finger = Run::Get<PlayerControlsMouse>();
    finger.MobileCheckRaycast();
    return finger.GetCurSelectObject();
  }
  // A price counts when its bubble exists and is active. A bubble that is kept but hidden counts
  // as no price.
  static bool TellsPrice(const Object& thing) {
    const auto* price = GameManager::BubbleModule().Get<BubblePowerPrice>(thing);
    return price && price->object->Active();
  }
  // Whatever stands before its thing, a finger on a sign means that. Returns how many signs there are.
  int ExpectSignsTakeTheirTaps() {
    // All signs are gathered before the first is probed, because MeantAt plays a frame, and that
    // shouldn't happen in the middle of a walk through the canvases.
    std::vector<const BubblePrefabBase*> signs;
    for (const Canvas* canvas : Run::Get<Canvases>().InOrder(true))
      canvas->object->ForEach<BubblePrefabBase>([&](const BubblePrefabBase* sign) {
        // A sign counts when it is seen and belongs to something that can be selected. Arrows are
        // left out, as they point at a thing and aren't held to this rule.
        const bool isSign = sign->IsSeen() && sign->Target() && sign->Target()->Get<SelectableBase>() &&
                            !dynamic_cast<const BubbleArrow*>(sign);
        if (isSign) signs.push_back(sign);
        return true;
      });
    for (const BubblePrefabBase* sign : signs) {
      const Rect place = Box::Of(sign->object)->OnScreen();
      std::vector<Vec2> fingers;
      // Three points on the middle line of the sign: one that begins at y = 100 and is 50 high is
      // probed at 110, 125 and 140.
      for (const float height : {0.2f, 0.5f, 0.8f})
        fingers.emplace_back(place.Center().x, place.y + height * place.height);
      // Numbers may reach out beyond the box of the sign, so the right end of each text is probed
      // as well. One unit is taken off to stay inside: an edge at 240 gives 239. A text without
      // width shows nothing to put a finger on.
      for (const Text* number : sign->object->GetAllInChildren<Text>()) {
        const Rect seen = number->GetBox().OnScreen();
        if (seen.width > 0) fingers.emplace_back(seen.Right() - 1, seen.Center().y);
      }
      for (const Vec2 finger : fingers) {
        // Canvases come before the world. If a canvas has something under the finger, it has to be
        // part of this sign; if not, the finger goes through to the world and has to find the very
        // thing the sign belongs to. Another thing's sign in front is therefore a failure.
        const Object* touched = Run::Get<Canvases>().Touched(finger);
        const SelectableBase* meant = touched ? nullptr : MeantAt(finger);
        EXPECT_TRUE(touched ? touched->IsChildOf(sign->object) : meant && meant->object == sign->Target())
            << PathOf(*sign->object) << " over " << sign->Target()->name << " at " << finger.x - place.x << ", "
            << finger.y - place.y << " of " << place.width << " x " << place.height;
      }
    }
    // Without a sign the loop above checks nothing and passes, so callers compare this count with
    // a minimum.
    return int(signs.size());
  }
  // So many puffs of clouds are before that point, and the player looks through each of them.
  int LooksThrough(Vec3 point) {
    // Casts a ray from the eye through the place where the point appears on the screen, and checks
    // the cloud parts that the ray meets before it gets to the point.
    const Camera& eye = *Run::Get<Stage>().MainCamera();
    const Ray sight = eye.RayThrough(OnScreen(point));
    int inTheWay = 0;
    for (const ModelView* puff :
         Run::Get<World>().Find("IslandBuildingParent")->GetAllInChildren<ModelView>()) {
      if (puff->Model() != "land_cloud") continue;
      puff->object->ForEach<Drawable>([&](const Drawable* part) {
        const float distance = part->DistanceAlong(sight);
        // A negative distance means that the ray misses the part, and a part farther away than the
        // point hides nothing. Returning true goes on to the next part. Parts are counted, so a
        // puff with two of them in the way adds 2.
        if (distance < 0 || distance > glm::distance(eye.object->Position(), point)) return true;
        ++inTheWay;
        // Less than half opaque is what passes for seen through.
        EXPECT_LT(puff->GetLook().tint.a, 0.5f);
        return true;
      });
    }
    return inTheWay;
  }
  // Where no price stands, the first tap shows it.
  void Send(int place) {
    // Touch alone sends the figure if the thing tells its price already. Otherwise it brings up
    // BubbleIsLandStatePrefab, and the button in that does the sending. Send returns while the
    // figure may still be on its way; Clear also waits for the end of the work.
    ASSERT_NO_FATAL_FAILURE(Touch(place));
    if (person.Sees("BubbleIsLandStatePrefab")) ASSERT_TRUE(person.Tap("BubbleIsLandStatePrefab/onClickBtn"));
  }
  void Clear(int place) {
    ASSERT_NO_FATAL_FAILURE(Send(place));
    // The limit has to leave room for the walk as well as for the work, which is why it is far
    // longer than for a window.
    ASSERT_TRUE(test.PlayUntil([place] { return !Island().GetConstruction(place); }, 40)) << place;
  }
  // Repairs the pier with the logs that the player has.
  void RepairPier() {
    // Raises the action that a finished repair raises, with no tap, walk or material window. The
    // logs must be on the server and known to the client beforehand, so callers give them and play
    // a little first.
    Island().OnGoodsStateChangedAction.Raise(kPier, {});
    test.Play(5);
    // Closing one talk may let another one open, so this asks again after a second of play until
    // none is left.
    while (person.Sees("IslandInteractChatDialog")) {
      GameManager::UIModule().CloseAllUIDialogAndFrame();
      test.Play(1);
    }
  }
  // It stands behind the pier. The player has what it takes to make something.
  void OpenWorkshop() {
    // The order matters: goods first, as the pier is paid with the logs, then the pier, then the
    // workshop beyond it. What is left over goes into the products. On return the tests find
    // ProductDialog open.
    test.server.realm.Do([&] {
      server::GiveItems(ServerPlayer(), {{ItemOf("island_log"), 10},
                                         {ItemOf("island_fruit"), 20},
                                         {ItemOf("island_vine"), 20},
                                         {ItemOf("island_grass"), 20}});
    });
    test.Play(0.5);
    RepairPier();
    ASSERT_NO_FATAL_FAILURE(Touch(kWorkshop));
    test.Play(1);
  }
  // The one with the idol.
  void SailToNextMeadow() {
    ASSERT_NO_FATAL_FAILURE(Sail());
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{ItemOf("island_log"), 10}}); });
    test.Play(0.5);
    RepairPier();
  }
  // What client and server disagree on, once all messages have arrived.
  std::string Settled() {
    // An empty string means that both sides agree, which is why the tests compare it with "".
    test.Play(0.5);
    return Differences();
  }
  // Needs all windows closed, because Back is meant for an open window before it is meant for
  // leaving the island.
  void GoHome() {
    test.Play(1);  // until the key can't be meant for a window any more
    person.PressBack();
    ASSERT_TRUE(test.PlayUntil([] { return GameSceneManager::IfInMainScene(); }));
    test.Play(2);
  }
};

// Two answers to the same question are compared: what the game picks under a finger, and which
// drawn thing a ray through that point meets first.
TEST_F(IslandWalkTest, ATapMeansWhatIsSeenThere) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  std::vector<const IslandSelectable*> things;
  // The comma expression returns true after each push, which keeps ForEach going.
  for (const Object* root : Run::Get<World>().ActiveScene().Roots())
    root->ForEach<IslandSelectable>(
        [&](const IslandSelectable* thing) { return things.push_back(thing), true; });
  int seenThings = 0;
  // The view goes to every second thing, which halves the work. All of them stay in the list that
  // the ray is tested against, so a neighbour that was passed over can still be the one in front.
  for (size_t i = 0; i < things.size(); i += 2) {
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(things[i]->object->Position(),
                                                          {.distance = 40, .seconds = 0});
    test.Play(0.1);
    // Above and below a thing's foot: its crown, and what stands before it.
    for (float height = -60; height <= 120; height += 20) {
      // Ten points on a vertical line through the foot, from -60 to 120 in steps of 20.
      const Vec2 point = OnScreen(*things[i]->object) + Vec2(0, height);
      const Ray ray = Run::Get<Stage>().MainCamera()->RayThrough(point);
      // A map keeps its keys in order, so begin() is the nearest hit: of distances 12.5 and 9, the
      // thing at 9 comes first.
      std::map<float, const SelectableBase*> seen;
      for (const IslandSelectable* thing : things)
        thing->object->ForEach<Drawable>([&](const Drawable* part) {
          if (const float distance = part->DistanceAlong(ray); distance >= 0) seen[distance] = thing;
          return true;
        });
      const SelectableBase* meant = MeantAt(point);
      // Left out are points where the ray meets nothing, where the game picks nothing, and where
      // it picks a figure, since figures may win over what is nearer.
      if (seen.empty() || !meant || meant->Rank() == TapRank::Figure) continue;
      ++seenThings;
      EXPECT_EQ(meant, seen.begin()->second) << things[i]->object->name << " at " << height;
    }
  }
  // Keeps the test from passing because nearly every point was left out above.
  EXPECT_GT(seenThings, 20);
}

TEST_F(IslandWalkTest, TheFigureWalksOnlyWhereTheIslandIsOpen) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  std::string said;
  // The subscription lasts as long as this handle. It writes to said, which is declared before it
  // and so is destroyed after it.
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said = tip.Message.Str(); });
  for (const IsLandAreaConfData& area : IslandConfig::TryGetIslandAreaConf()) {
    const bool isOpen = Island().islandVModel.IsUnlocked(area.areaId);
    // Asks for the position of each area in the config as if the player had tapped the ground
    // there. The answer has to be the same as whether the area is unlocked.
    EXPECT_EQ(
        Island().CheckRoleClickEvent(GridUtil::GetCellPositionFromGridCellIndex(GridUtil::GetPos(area.pos))),
        isOpen);
    // exchange hands over the message and empties it in one step. Otherwise the refusal of a
    // closed area would still be there when the next open area is checked.
    EXPECT_EQ(std::exchange(said, ""), isOpen ? "" : "To get further, repair what is broken.") << area.areaId;
  }
}

// A thing that is seen at the edge of a cloud would look open.
TEST_F(IslandWalkTest, AClosedMeadowShowsItsThingsWhenItsCloudParts) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  // Counts the constructions that are switched on in areas that are open, or in areas that are
  // closed. Both counts are needed: the repair has to bring up new things, and none of them may
  // lie where clouds remain.
  const auto seenIn = [](bool isOpen) {
    return std::ranges::count_if(Island().islandVModel.GetConstructions(), [&](const auto* thing) {
      const int area = IslandConfig::TryGetIslandLayoutConf(thing->id)->areaId;
      return thing->object->ActiveSelf() && Island().islandVModel.IsUnlocked(area) == isOpen;
    });
  };
  EXPECT_EQ(seenIn(false), 0);
  // Taken before the repair, so that the later count can be held against it: with 8 things before,
  // at least 14 have to be seen afterwards.
  const auto before = seenIn(true);
  EXPECT_GT(before, 5);
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{ItemOf("island_log"), 10}}); });
  test.Play(0.5);
  RepairPier();
  EXPECT_GT(seenIn(true), before + 5);
  EXPECT_EQ(seenIn(false), 0);
}

TEST_F(IslandWalkTest, CloudsInFrontOfTheFigureAreSeenThrough) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  const Vec3 ahead = Run::Get<Stage>().MainCamera()->object->Forward();
  int seenThrough = 0;
  for (const ModelView* puff :
       Run::Get<World>().Find("IslandBuildingParent")->GetAllInChildren<ModelView>()) {
    if (puff->Model() != "land_cloud") continue;
    const Vec3 place = puff->object->Position();
    // Follows the view from the puff down to the ground at y = 0, where a figure would be hidden
    // by it. A puff at (0, 3, 0) and a view along (0, -0.6, 0.8) give 3 / -0.6 = -5 and so the
    // point (0, 0, 4). The camera must look downwards, or ahead.y would be zero.
    const Vec3 behind = place - ahead * (place.y / ahead.y);
    // The point behind the puff may be water or overgrown, so the figure gets the nearest place it
    // can walk to. Puffs for which that is too far off are passed over.
    const auto open =
        Run::Get<Navigation>().NearestReachable(IslandController::IsLandRole()->object->Position(), behind);
    if (!open || glm::distance(*open, behind) > 2.2f) continue;  // the figure can't be there
    // Puts the figure there without a walk. The short play afterwards gives the puff time to fade.
    IslandController::IsLandRole()->SetPos(*open);
    test.Play(0.2);
    if (seenThrough++ == 0) album.Add("expedition-behind-clouds");
    EXPECT_LT(puff->GetLook().tint.a, 0.5f);
  }
  // Every puff might have been passed over, and then nothing would have been checked.
  EXPECT_GT(seenThrough, 0);
}

TEST_F(IslandWalkTest, AWalkLeadsFromTheEventsToTheIslandAndHome) {
  // Kept for the end of the walk, where the view has to be back at the same centre.
  const CameraPerspective::Pose home = Run::Get<CameraPerspective>().GetPose();
  ASSERT_NO_FATAL_FAILURE(Sail());
  album.Add("expedition-1-arrived");
  ASSERT_TRUE(person.Tap("isLandTaskButton/rows/0/pill"));
  test.Play(1.5);
  EXPECT_TRUE(Run::Get<World>().Find("IsLandArrow")) << "it leads to the task";
  // Read before the tree is sent for, as the checks below are about the difference.
  const int power = Has(kIsLandPowerKey), log = ItemOf("island_log"), logs = Has(log);
  const auto& tree = *IslandConfig::TryGetIslandGoodsById(kFirstTree);
  ASSERT_NO_FATAL_FAILURE(Send(kFirstTree));
  test.Play(1.5);
  album.Add("expedition-3-walks");
  // The wait is written out here, in place of a call of Clear, so that the picture of the walk can
  // be taken in between.
  ASSERT_TRUE(test.PlayUntil([] { return !Island().GetConstruction(kFirstTree); }, 40));
  album.Add("expedition-4-cleared");
  EXPECT_EQ(Has(kIsLandPowerKey), power - tree.needEnergy);
  EXPECT_GT(Has(log), logs);
  // Counts after the work, when the figure stands among its neighbours. Some of them have to show
  // a price unasked, but fewer than 15 at the same time.
  const auto priced = std::ranges::count_if(Island().islandVModel.GetConstructions(),
                                            [](const auto* thing) { return TellsPrice(*thing->object); });
  EXPECT_GT(priced, 0) << "what is beside the figure tells its price by itself";
  EXPECT_LT(priced, 15) << "a thicket of them";

  // Five times the power, and the logs.
  constexpr int kJungleTree = 1;
  // Two taps take the multiple from where it starts to 5. The check after the loop holds this, as
  // the sums below rely on it.
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(person.Tap("IsLandUi/multiplyButton"));
    test.Play(0.3);
  }
  EXPECT_EQ(Island().IslandMultiply(), 5);
  const IslandGoodsData& jungle = *IslandConfig::TryGetIslandGoodsById(kJungleTree);
  const int had = Has(log), left = Has(kIsLandPowerKey), each = jungle.rewards.front().num;
  ASSERT_NO_FATAL_FAILURE(Send(kJungleTree));
  // The multiple is changed while the figure walks. The errand has to keep the one it was sent
  // with, so the sums further down still use 5.
  ASSERT_TRUE(person.Tap("IsLandUi/multiplyButton"));
  test.Play(0.1);
  EXPECT_NE(Island().IslandMultiply(), 5);
  ASSERT_TRUE(Island().GetConstruction(kJungleTree)) << "the figure is still on its way, for the price shown";
  ASSERT_TRUE(test.PlayUntil([] { return !Island().GetConstruction(kJungleTree); }, 40));
  // With a reward of 2 and a need of 3, the player gets 10 logs and pays 15 power. If the multiple
  // were read at the end of the walk, both numbers would come out differently.
  EXPECT_EQ(Has(log) - had, 5 * each);
  EXPECT_EQ(left - Has(kIsLandPowerKey), 5 * jungle.needEnergy);
  EXPECT_EQ(Settled(), "");

  ASSERT_NO_FATAL_FAILURE(Touch(kPier));
  ASSERT_TRUE(person.WaitFor("IslandMaterialDialog"));
  test.Play(0.6);
  album.Add("expedition-5-pier");
  EXPECT_EQ(ItemJumps::JumpLabel(log), "material_popup_jump_obtain") << "the player is on the expedition";
  ASSERT_TRUE(person.Tap("IslandMaterialDialog/confirm"));
  // This check and the wait after it go together: no talk yet after 2.5 seconds, but one soon
  // after. Either alone would accept a talk that opens too early or not at all.
  test.Play(2.5);
  EXPECT_FALSE(person.Sees("IslandInteractChatDialog")) << "the player looks at the new pier";
  ASSERT_TRUE(person.WaitFor("IslandInteractChatDialog"));
  test.Play(2);
  EXPECT_FALSE(bool(Run::Get<engine::Stage>().blurred)) << "the talk is about what is seen there";
  album.Add("expedition-6-talk");
  // A talk has several steps. Where it offers a button that is tapped, otherwise a free spot on
  // the screen moves it on, until the window is gone.
  while (person.Sees("IslandInteractChatDialog")) {
    if (person.Sees("IslandInteractChatDialog/nextButton"))
      ASSERT_TRUE(person.Tap("IslandInteractChatDialog/nextButton"));
    else
      person.TapAt({800, 860});
    test.Play(1.5);
  }
  EXPECT_TRUE(Island().islandVModel.IsUnlocked(1));
  const Vec3 beyond = GridUtil::GetCellPositionFromGridCellIndex({10, 0, 17});
  // The path has to end within one unit of the goal. That it isn't empty wouldn't be enough, as a
  // path may also end short of where it was meant to go.
  const std::vector<Vec3> way =
      Run::Get<Navigation>().FindPath(IslandController::IsLandRole()->object->Position(), beyond);
  ASSERT_FALSE(way.empty());
  EXPECT_LT(glm::distance(way.back(), beyond), 1) << "the figure can go where the cloud was";
  test.Play(1);
  album.Add("expedition-7-open");
  EXPECT_EQ(Settled(), "");

  // Pairs of a button and the window it opens. Every window is closed by its own button before the
  // next turn, or it would lie over the next button.
  for (const auto& [button, window] : {std::pair("isLandTaskButton/button/button", "IsLandTaskDialog"),
                                       {"islandCardBtn/button", "IsLandCardSeasonDialog"},
                                       {"progressRewardBut/button", "IsLandProgressRewardDialog"}}) {
    ASSERT_TRUE(person.Tap(fmt::format("IsLandUi/{}", button)));
    ASSERT_TRUE(person.WaitFor(window));
    test.Play(0.8);
    album.Add(fmt::format("expedition-8-{}", window));
    ASSERT_TRUE(person.Tap(fmt::format("{}/CloseButton", window)));
    test.Play(0.6);
  }
  // All windows have just been closed, so this press has nothing to close. It mustn't take the
  // player off the island either, which the tap on the island's own button shows. The next Back
  // then closes the window that this tap opened.
  person.PressBack();
  test.Play(1);
  EXPECT_TRUE(person.Tap("IsLandUi/isLandTaskButton/button/button")) << "one press too many for a window";
  test.Play(0.8);
  person.PressBack();

  ASSERT_NO_FATAL_FAILURE(GoHome());
  album.Add("expedition-9-home");
  EXPECT_FALSE(bool(Run::Get<engine::Stage>().blurred)) << "no window is open any more";
  // Coming home has to bring back the view that was left, and with it the freedom to turn the
  // camera, in case the island changed either.
  EXPECT_LT(glm::distance(Run::Get<CameraPerspective>().GetPose().center, home.center), 0.1f);
  EXPECT_TRUE(Run::Get<CameraPerspective>().allowYawRotation);
  EXPECT_EQ(Settled(), "");

  // The island is as the player left it.
  ASSERT_NO_FATAL_FAILURE(Sail());
  // Asks after a second arrival, so what is seen comes from the state that was kept and not from
  // the scene as it was left.
  EXPECT_FALSE(Island().GetConstruction(kFirstTree));
  EXPECT_FALSE(Island().GetConstruction(kPier)) << "repaired";
  EXPECT_TRUE(Island().islandVModel.IsUnlocked(1));
  album.Add("expedition-again");
  EXPECT_EQ(Settled(), "");
}

TEST_F(IslandWalkTest, ATapSendsTheFigureWhereThePriceStands) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  // Plenty of power, so that none of the taps below ends in an offer to buy some.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kIsLandPowerKey, 500}}); });
  test.Play(1);
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(Island().GetConstruction(kFirstTree)->Position(),
                                                        {.distance = 40, .seconds = 0});
  test.Play(0.5);
  int sent = 0, told = 0;
  for (int place = 1; place <= kBoulder; ++place) {
    const Object& thing = *Island().GetConstruction(place);
    const Vec2 point = OnScreen(thing.Position() + Vec3(0, 0.5f, 0));
    const SelectableBase* meant = MeantAt(point);
    // Passed over if a finger there wouldn't mean this thing: a canvas is in the way, or the game
    // would pick nothing or something else. The rest of the turn is about taps that do arrive.
    if (Run::Get<Canvases>().Touched(point) || !meant || meant->object != &thing) continue;
    const RoleController& figure = *IslandController::IsLandRole();
    const auto& tapped = *thing.Get<IslandConstruction>();
    // Has to be read before the tap, because the tap itself may change what is shown.
    const bool isTold = TellsPrice(thing);
    person.TapAt(point);
    test.Play(0.5);
    // A thing that tells its price is taken by the first tap and opens no bubble. One without a
    // price opens the bubble and sends nobody, and the second tap on the same point sends the
    // figure. After that both cases have to look the same.
    EXPECT_EQ(person.Sees("BubbleIsLandStatePrefab"), !isTold) << place;
    EXPECT_EQ(figure.IsAfter(tapped), isTold) << place;
    if (!isTold) person.TapAt(point);
    test.Play(0.5);
    EXPECT_TRUE(figure.IsAfter(tapped)) << place;
    told += isTold;
    EXPECT_FALSE(person.Sees("BubbleIsLandStatePrefab")) << place;
    test.Play(1.5);
    ++sent;
  }
  // The loop may pass over places, so both counts need a minimum: taps that arrived, and among
  // them taps on things that had told their price.
  EXPECT_GT(sent, 3);
  EXPECT_GT(told, 3);
}

TEST_F(IslandWalkTest, AnotherTapOnTheSameThingOnlyMakesSureOfTheFirst) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Clear(kFirstTree));  // the lesson's
  const auto& tree = *Island().GetConstruction(1)->Get<IslandConstruction>();
  const RoleController& figure = *IslandController::IsLandRole();
  ASSERT_NO_FATAL_FAILURE(Send(tree.id));
  // Taps again on a thing the figure is already after. Neither a quick nor a later repeat may call
  // the figure off or send it elsewhere. The tree is held by reference, so it must still stand
  // when this loop ends.
  for (const float seconds : {0.2f, 1.f}) {
    person.TapAt(OnScreen(tree.object->Position() + Vec3(0, 0.5f, 0)));
    test.Play(seconds);
    EXPECT_TRUE(figure.IsAfter(tree));
  }
  EXPECT_EQ(Settled(), "");
}

// Holds the whole order of a repair that pays: the repaired thing is seen, the chest opens, the
// talk follows, and the clouds lift once no window is left.
TEST_F(IslandWalkTest, NothingCoversARepairNorTheCloudsThatLiftByIt) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  test.server.realm.Do([&] {
    server::GiveItems(ServerPlayer(), {{ItemOf("island_log"), 40},
                                       {ItemOf("island_stone"), 20},
                                       {ItemOf("island_grass"), 20},
                                       {ItemOf("island_fruit"), 20}});
  });
  test.Play(0.5);
  RepairPier();
  // Clears the grass by its action, at a multiple of 1 and without a walk. While it stands, a tap
  // on the idol brings an arrow and not the material window.
  Island().OnGoodsDestroyAction.Raise(kGrassBeforeIdol, 1);
  test.Play(1);
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(Island().GetConstruction(kIdol)->Position(),
                                                        {.distance = 40, .seconds = 0});
  ASSERT_NO_FATAL_FAILURE(Touch(kIdol));
  test.Play(1);
  album.Add("expedition-fork");
  ASSERT_TRUE(person.Tap("IslandMaterialDialog/confirm"));
  test.Play(2.5);
  EXPECT_FALSE(person.Sees("CloverChestAnimDialog")) << "it would cover what was repaired";
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog"));
  // The chest has to show the first reward that the config names for this place.
  const int promised = IslandConfig::TryGetIslandGoodsById(kIdol)->rewards.front().id;
  EXPECT_EQ(GameManager::UIModule().FindDialog<CloverChestAnimDialog>()->chestIcon->sprite,
            ItemArt::GetItemSprite(promised));
  // Three seconds with the chest open are long enough for clouds to start lifting by mistake.
  test.Play(3);
  EXPECT_FALSE(Island().islandVModel.AreCloudsLifting()) << "nobody would see it";
  ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
  ASSERT_TRUE(person.WaitFor("IslandInteractChatDialog"));
  test.Play(1);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  // Closing the talk is what sets the clouds off, so they have to be caught while they lift; a
  // wait that is too long would find them gone.
  ASSERT_TRUE(test.PlayUntil([] { return Island().islandVModel.AreCloudsLifting(); }, 3));
  test.Play(1);
  album.Add("expedition-clouds-lift");
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
}

TEST_F(IslandWalkTest, ThePlayerSeesWhatWasRepairedUntilItWasSpokenOfAndThenTheLandBehindIt) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{ItemOf("island_log"), 10}}); });
  test.Play(0.5);
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(Island().GetConstruction(kPier)->Position(),
                                                        {.distance = 30, .seconds = 0});
  // Uses the workshop, which lies behind the pier, to tell whether the view has moved on to the
  // new land.
  const auto seesMeadow = [] {
    return Run::Get<BubbleRoom>().Shows(Island().GetConstruction(kWorkshop)->Position());
  };
  test.Play(0.5);
  // If the workshop were in view from the start, the later change would prove nothing, so the test
  // stops here.
  ASSERT_FALSE(seesMeadow());
  // The position is copied before the repair, so that the check during the talk doesn't depend on
  // the construction still being found.
  const Vec3 pier = Island().GetConstruction(kPier)->Position();
  Island().OnGoodsStateChangedAction.Raise(kPier, {});
  ASSERT_TRUE(person.WaitFor("IslandInteractChatDialog"));
  test.Play(2);
  album.Add("expedition-spoken-of");
  EXPECT_TRUE(Run::Get<BubbleRoom>().Shows(pier));
  EXPECT_FALSE(seesMeadow());
  EXPECT_FALSE(Island().islandVModel.AreCloudsLifting());
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  ASSERT_TRUE(test.PlayUntil(seesMeadow, 3));
  EXPECT_TRUE(Island().islandVModel.AreCloudsLifting());
}

TEST_F(IslandWalkTest, AWishLeadsToTheNearestSource) {
  constexpr int kTree = 16;
  ASSERT_NO_FATAL_FAILURE(SailToNextMeadow());
  // The figure is set down at this tree, which makes it the nearest source of logs.
  IslandController::IsLandRole()->SetPos(Island().GetConstruction(kTree)->Position());
  Island().JumpByItemGoodId(ItemOf("island_log"));
  const Object* arrow = Run::Get<World>().Find("IsLandArrow");
  ASSERT_TRUE(arrow);
  // The arrow floats above its thing, so height is left out: an offset of (0.3, 4, 0.4) counts as
  // 0.5 and passes.
  const Vec3 off = arrow->Position() - Island().GetConstruction(kTree)->Position();
  EXPECT_LT(glm::length(Vec2(off.x, off.z)), 1);
}

TEST_F(IslandWalkTest, WhatCantBeDoneYetTellsNoPrice) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  int locked = 0;
  for (const IslandConstruction* thing : Island().islandVModel.GetConstructions()) {
    // Of interest are things that cost something and can't be done yet. Each is brought into view
    // first, since a missing price would mean little for a thing that is off the screen.
    if (thing->Goods().costs.empty() || Island().IfUnlocked(thing->id, false)) continue;
    ++locked;
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(thing->object->Position(),
                                                          {.distance = 40, .seconds = 0});
    test.Play(0.5);
    EXPECT_FALSE(TellsPrice(*thing->object)) << thing->Goods().key << " " << thing->id;
  }
  EXPECT_GT(locked, 0);
}

TEST_F(IslandWalkTest, WhatIsRepairedTellsNoPriceAnyMore) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{ItemOf("island_log"), 10}}); });
  // A Ref can be asked later whether the object still exists. The pier has to be there after its
  // repair, or the last check would look at an object that is gone.
  const Ref<Object> pier = Island().GetConstruction(kPier);
  // Beside the figure the price comes up by itself. It has to be seen once before the repair,
  // otherwise its absence afterwards says nothing.
  IslandController::IsLandRole()->SetPos(pier->Position());
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(pier->Position(), {.distance = 40, .seconds = 0});
  ASSERT_TRUE(test.PlayUntil([&] { return TellsPrice(*pier); }));
  RepairPier();
  ASSERT_TRUE(pier);
  EXPECT_FALSE(TellsPrice(*pier));
}

// The ranking of the expedition shows other players, whose cards offer a visit.
TEST_F(IslandWalkTest, OnlyTreesFallOver) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  for (const IslandConstruction* thing : Island().islandVModel.GetConstructions()) {
    const IslandGoodsData& goods = thing->Goods();
    if (goods.type != IslandGoodsType::Common) continue;
    // Compared for equality, so it holds both ways: these three kinds have to be trees, and no
    // other common thing may be one. Goods of other types aren't asked.
    const bool isTree = goods.key == "jungle_tree" || goods.key == "coconut_palm" || goods.key == "bamboo";
    EXPECT_EQ(thing->IsTree(), isTree) << goods.key;
  }
}

TEST_F(IslandWalkTest, NobodyIsVisitedFromTheExpedition) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ws::UserInfo neighbour;
  server::GetPerson(test.server.realm, 90003).ToMessage(neighbour);
  // Goes straight to the module that starts a visit. The five seconds give a visit time to begin
  // if it were let through, and GoHome then shows that the expedition still works.
  GameManager::VisitHomeModule().CallOnPerson(neighbour);
  test.Play(5);
  EXPECT_FALSE(IsVisiting());
  ASSERT_NO_FATAL_FAILURE(GoHome());
}

// The scene of the expedition outlives a sign-in. So the figure in it has to hear anew when the player
// leaves.
TEST_F(IslandWalkTest, AnErrandEndsBeforeANewSignIn) {
  // The world is paused while the clock runs on for a long time. Coming back then means signing in
  // again, so PlayToHome has to be gone through once more, and client and server have to agree
  // afterwards.
  const auto signInAnew = [this] {
    Run::Get<World>().Pause(true);
    test.clock.Sleep(400);
    Run::Get<World>().Pause(false);
    test.Play(1);
    ASSERT_TRUE(test.PlayToHome());
    EXPECT_EQ(Settled(), "");
  };
  // The first sign-in happens at home after a visit, the second on the island with an errand under
  // way. The visit between them uses a scene that has already been through one sign-in.
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(GoHome());
  ASSERT_NO_FATAL_FAILURE(signInAnew());
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Send(kFirstTree));
  test.Play(0.5);
  ASSERT_NO_FATAL_FAILURE(signInAnew());
}

// A whole album, a task of the day and a chest of spent power are claimed, each once.
TEST_F(IslandWalkTest, AlbumsTasksAndChestsPay) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  const ThemeInfo& season = IslandCardConfig::GetCurMainThemeInfoConfig();
  const std::vector<const ThemeInfo*> albums = IslandCardConfig::GetSubThemeInfosByThemeId(season.themeId);
  ASSERT_FALSE(albums.empty());
  test.server.realm.Do([&] {
    // Gives the whole first album: for cards a, b and c the player gets 3, 1 and 1. No card is
    // missing, so the chest can be claimed, and one card is there more than once.
    server::ItemCounts found{{ItemOf("island_log"), 10}};
    for (const int card : albums.front()->cardIds)
      found[card] = card == albums.front()->cardIds.front() ? 3 : 1;
    server::GiveItems(ServerPlayer(), found);
  });
  test.Play(1);
  EXPECT_TRUE(person.Sees("islandCardBtn/redPointUI/redCount"));
  ASSERT_TRUE(person.Tap("IsLandUi/islandCardBtn/button"));
  ASSERT_TRUE(person.WaitFor("IsLandCardSeasonDialog"));
  test.Play(0.8);
  album.Add("albums-1-season");
  ASSERT_TRUE(person.Tap("IsLandCardSeasonDialog/seasonBut"));
  test.Play(0.5);
  album.Add("albums-2-seasons");
  ASSERT_TRUE(person.Tap("IsLandCardSeasonDialog/albums/0/button"));
  ASSERT_TRUE(person.WaitFor("IsLandSubDialog"));
  test.Play(0.8);
  album.Add("albums-3-cards");
  ASSERT_TRUE(person.Tap("IsLandSubDialog/chestItem/button"));
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog"));
  test.Play(4);
  album.Add("albums-4-chest");
  ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
  test.Play(2);
  EXPECT_EQ(Settled(), "");
  // The album lies over the season, so it is closed first. With either still open, the button for
  // the tasks couldn't be reached.
  ASSERT_TRUE(person.Tap("IsLandSubDialog/CloseButton"));
  test.Play(0.6);
  ASSERT_TRUE(person.Tap("IsLandCardSeasonDialog/CloseButton"));
  test.Play(0.6);

  ASSERT_TRUE(person.Tap("IsLandUi/isLandTaskButton/button/button"));
  ASSERT_TRUE(person.WaitFor("IsLandTaskDialog"));
  test.Play(0.8);
  album.Add("albums-5-tasks");
  ASSERT_TRUE(person.Tap("IsLandTaskDialog/isLandDailyTaskPanel/rows/0/completedButton"));
  test.Play(1.5);
  album.Add("albums-6-claimed");
  EXPECT_EQ(Settled(), "");
}

// A player who is there when the event ends is told so and goes home. At the next event the island is wild
// again.
TEST_F(IslandWalkTest, TheNextEventBeginsAnew) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Clear(kFirstTree));
  test.Play(0.5);
  const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
  // Moves the clock to 5 past the end of the event: with an end at 1000 and the time at 400, the
  // step is 605. The game then has to notice the end by itself.
  test.clock.Step(double(event->endtime() - DateUtil::NewDate() + 5));
  ASSERT_TRUE(person.WaitFor("StealInfoDialog"));
  test.Play(0.6);
  album.Add("expedition-over");
  ASSERT_TRUE(person.Tap("StealInfoDialog/confirm"));
  ASSERT_TRUE(test.PlayUntil([] { return GameSceneManager::IfInMainScene(); }));
  test.Play(4);
  // What greets the player at home would lie over the button that Sail taps first.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  ASSERT_NO_FATAL_FAILURE(Sail());
  // This tree was cleared before the event ended, so it shows that nothing was carried over.
  EXPECT_TRUE(Island().GetConstruction(kFirstTree));
  EXPECT_EQ(Settled(), "");
}

// It ends while the player is there and something is being made. The next one leads to another island, where
// the workshop has it ready.
TEST_F(IslandWalkTest, WhatWasLeftInAWorkshopWaitsOnTheNextIsland) {
  const int basket = ItemOf("island_fruit_basket");
  // The first run leaves something in the workshop when its event ends. The second run, at the
  // next event, harvests it before it puts in something new.
  for (int run = 0; run < 2; ++run) {
    SCOPED_TRACE(run);
    ASSERT_NO_FATAL_FAILURE(Sail());
    const int island = Island().GetCurrentIslandId();
    ASSERT_NO_FATAL_FAILURE(OpenWorkshop());
    album.Add(fmt::format("expedition-run-{}", run));
    const int baskets = Has(basket);
    if (run > 0) {
      ASSERT_TRUE(person.Tap("ProductDialog/harvest/0"));
      test.Play(1);
      EXPECT_EQ(Has(basket), baskets + 1);
    }
    ASSERT_TRUE(person.Drag("ProductDialog/products/0", "ProductDialog/waitSlots/0"));
    test.Play(1);
    EXPECT_EQ(Settled(), "");

    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
    ASSERT_NO_FATAL_FAILURE(Send(kFirstTree));  // too late
    const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
    test.clock.Step(double(event->endtime() - DateUtil::NewDate() + 5));
    ASSERT_TRUE(person.WaitFor("StealInfoDialog"));
    // Counts the answers so far. The event sent next makes the module bring its state up to date,
    // and the count has to stay the same, since the island of an event that is over mustn't be
    // asked for.
    const int asked = test.server.game.answered["activity.island.info"];
    WebsocketClient::SendEvent(Underway::kState, ws::Resp());  // the module asks for its island, too
    test.Play(3);
    EXPECT_EQ(test.server.game.answered["activity.island.info"], asked) << "it may lead elsewhere by now";
    ASSERT_TRUE(person.Tap("StealInfoDialog/confirm"));
    ASSERT_TRUE(test.PlayUntil([] { return GameSceneManager::IfInMainScene(); }));
    test.Play(12);  // the new day's greetings wait until the player has looked round
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
    EXPECT_EQ(Settled(), "");
    // Looked up anew: the event found before the clock was moved is the one that has ended.
    event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
    ASSERT_TRUE(event);
    EXPECT_NE(event->openislandid(), island);
  }
}

// What the travellers want is made on the island itself.
TEST_F(IslandWalkTest, AWorkshopOfTheIslandMakesThings) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(OpenWorkshop());
  album.Add("expedition-workshop");
  const int basket = ItemOf("island_fruit_basket"), baskets = Has(basket);
  ASSERT_TRUE(person.Drag("ProductDialog/products/0", "ProductDialog/waitSlots/0"));
  test.Play(1);
  EXPECT_EQ(Settled(), "");
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  ASSERT_NO_FATAL_FAILURE(GoHome());
  // The time passes while the player is at home, so the basket has to be ready without anybody on
  // the island.
  test.clock.Step(600);
  test.Play(1);
  ASSERT_NO_FATAL_FAILURE(Sail());
  album.Add("expedition-ready");
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(Island().GetConstruction(kWorkshop)->Position(),
                                                        {.distance = 40, .seconds = 0});
  test.Play(0.5);
  // A finished product shows its own bubble. A tap on that collects at once, and the workshop's
  // window has to stay closed.
  ASSERT_TRUE(person.Tap("BubbleProductStatePrefab/onClickBtn"));
  test.Play(1);
  EXPECT_FALSE(person.Sees("ProductDialog"));
  album.Add("expedition-collected");
  EXPECT_GT(Has(basket), baskets);
  EXPECT_EQ(Settled(), "");
}

TEST_F(IslandWalkTest, NoCloudHidesWhatTheViewIsLedTo) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  // Opens the area on the client alone. The id goes into the list that IsUnlocked is about, and
  // RemoveArea takes the clouds away; the server hears nothing of it, so this test doesn't compare
  // the two sides.
  Island().islandVModel.unlockedAreaId.push_back(1);
  Island().islandVModel.RemoveArea(1);
  test.Play(4);
  int inTheWay = 0;
  for (const IslandConstruction* thing : Island().islandVModel.GetConstructions()) {
    if (!thing->object->Active()) continue;
    SCOPED_TRACE(fmt::format("{} {}", thing->Goods().key, thing->id));
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(thing->object->Position(),
                                                          {.distance = 40, .seconds = 0});
    // In a closed area only an arrow leads there.
    const auto* place = IslandConfig::TryGetIslandLayoutConf(thing->id);
    const bool isClosed = !Island().islandVModel.IsUnlocked(place->areaId);
    if (isClosed) IslandController::AddArrow(*thing->object);
    test.Play(0.1);
    // Aims at the middle of the model's box, brought from the model's own space into the world.
    // The foot may lie low in the clouds while most of the thing stands clear of them.
    inTheWay += LooksThrough(thing->object->ToWorld(thing->object->Get<ModelView>()->Size().Center()));
    if (thing->goodId == IslandConstruction::kPerson) album.Add("expedition-traveller");
    // The arrow goes before the next turn. It is found by name, and one left behind would also
    // keep leading to the previous thing.
    if (isClosed) Run::Get<World>().Find("IsLandArrow")->DestroyNow();
  }
  EXPECT_GT(inTheWay, 0);
}

TEST_F(IslandWalkTest, ACloudDoesntCloseOverWhatWasCleared) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kIsLandPowerKey, 500}}); });
  test.Play(1);
  int inTheWay = 0;
  for (const IslandConstruction* thing : Island().islandVModel.GetConstructions()) {
    if (!thing->object->Active() || thing->Goods().type != IslandGoodsType::Common) continue;
    // The place and the ground are copied out, because they are still needed after the thing
    // itself has been cleared away.
    const int place = thing->id;
    SCOPED_TRACE(place);
    const Vec3 ground = thing->object->Position();
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(ground, {.distance = 40, .seconds = 0});
    Island().OnGoodsDestroyAction.Raise(place, 1);
    ASSERT_TRUE(test.PlayUntil([place] { return !Island().GetConstruction(place); }, 5));
    test.Play(0.1);
    // Looks half a unit above the bare ground, as there is no model left to take a middle from.
    inTheWay += LooksThrough(ground + Vec3(0, 0.5f, 0));
  }
  EXPECT_GT(inTheWay, 0);
}

TEST_F(IslandWalkTest, SignsOfAllKindsTakeTheTapsOnThem) {
  test.Play(2);
  // The rule is first checked at home, where other kinds of bubbles stand, and then on the island.
  EXPECT_GT(ExpectSignsTakeTheirTaps(), 1);
  ASSERT_NO_FATAL_FAILURE(Sail());
  constexpr int kCrystal = 11;
  const Vec3 gift = Island().GetConstruction(kCrystal)->Position();
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(gift, {.distance = 40, .seconds = 0});
  test.Play(1);
  const Vec3 sight = Run::Get<Stage>().MainCamera()->object->Position() - gift;
  // A point 1.5 units from the gift towards the camera, at the same height. With sight = (3, 9, 4)
  // the flat direction is (0.6, 0, 0.8), which moves the point by (0.9, 0, 1.2).
  const Vec3 before = gift + 1.5f * glm::normalize(Vec3(sight.x, 0, sight.z));
  // A tree without a sign of its own.
  const IslandGoodsData& goods = Island().GetConstruction(kFirstTree)->Get<IslandConstruction>()->Goods();
  // The tree is made with a neutral layout entry and then moved by hand, so that it stands between
  // the eye and the gift. A finger on the sign of the gift must still mean the gift, although the
  // tree is nearer.
  IslandConstruction::Spawn({.id = 0, .pos = {0, 0, 0}}, goods, IslandConstruction::Locked,
                            Run::Get<World>().Find("IslandRoleParent"))
      ->object->SetPosition(before);
  test.Play(1);
  EXPECT_GT(ExpectSignsTakeTheirTaps(), 3);
}

TEST_F(IslandWalkTest, AGiftGivesAsMuchAsItsSignPromisesAtAnyMultiple) {
  constexpr int kCrystal = 11;
  ASSERT_NO_FATAL_FAILURE(Sail());
  Island().SetMultiply(2);
  ASSERT_NO_FATAL_FAILURE(Clear(kFirstTree));
  // Read after the tree was cleared, because that cost power and would spoil the difference below.
  const int power = Has(kIsLandPowerKey);
  const Object& crystal = *Island().GetConstruction(kCrystal);
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(crystal.Position(), {.distance = 40, .seconds = 0});
  test.Play(1);
  const auto* sign = GameManager::BubbleModule().Get<BubblePowerPrice>(crystal);
  ASSERT_TRUE(sign);
  // The text is copied, as clearing the crystal may take its sign away. If the power goes from 40
  // to 60, the sign must have said "+20".
  const std::string promised = sign->lines[1]->text->text.Str();
  ASSERT_NO_FATAL_FAILURE(Clear(kCrystal));
  EXPECT_EQ(promised, fmt::format("+{}", Has(kIsLandPowerKey) - power));
}

// From above, an arrow over a scaffold's rails or a mast points at what lies behind.
TEST_F(IslandWalkTest, AnArrowPointsAtTheMiddleOfEachRepair) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  // Opens the areas on the client by hand, so that all repairs of the island can be looked at
  // without paying for any.
  for (int area = 1; area < 20; ++area) {
    Island().islandVModel.unlockedAreaId.push_back(area);
    Island().islandVModel.RemoveArea(area);
  }
  test.Play(4);
  int repairs = 0;
  for (const IslandConstruction* thing : Island().islandVModel.GetConstructions()) {
    // Travellers are of the same type as repairs, but they aren't something to be repaired, so
    // they are taken out by their own id.
    if (thing->Goods().type != IslandGoodsType::TargetGoods || thing->goodId == IslandConstruction::kPerson)
      continue;
    ++repairs;
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(thing->object->Position(),
                                                          {.distance = 40, .seconds = 0});
    test.Frame();
    IslandController::AddArrow(*thing->object);
    Object* arrow = Run::Get<World>().Find("IsLandArrow");
    ASSERT_TRUE(arrow);
    const Vec3 middle = thing->object->ToWorld(thing->object->Get<ModelView>()->Size().Center());
    // Measured on the screen and not in the world, because an arrow that floats above its thing
    // can seem to point at something behind it.
    EXPECT_LT(glm::distance(OnScreen(*arrow), OnScreen(middle)), 70) << thing->Goods().key;
    test.Play(0.5);
    album.Add(fmt::format("arrow-{}-{}", thing->Goods().key, thing->id));
    // Find goes by name, so the arrow of this turn has to be gone before the next one is made.
    arrow->DestroyNow();
  }
  EXPECT_GT(repairs, 5);
}

// When something overgrown is in the way to a repair, a tap on the repair shows an arrow over the obstacle.
TEST_F(IslandWalkTest, AnArrowShowsWhatIsInTheWay) {
  ASSERT_NO_FATAL_FAILURE(SailToNextMeadow());
  ASSERT_NO_FATAL_FAILURE(Touch(kIdol));
  // The material window stays closed while the way is blocked, and the arrow has to stand over the
  // grass and not over the idol that was tapped.
  EXPECT_FALSE(person.Sees("IslandMaterialDialog"));
  const Object* arrow = Run::Get<World>().Find("IsLandArrow");
  ASSERT_TRUE(arrow);
  const Vec3 off = arrow->Position() - Island().GetConstruction(kGrassBeforeIdol)->Position();
  EXPECT_LT(glm::length(Vec2(off.x, off.z)), 1);
  test.Play(1);
  album.Add("expedition-in-the-way");
}

// Else the player pays for the first, and only then hears of the next.
TEST_F(IslandWalkTest, AllThatIsInTheWayIsNamedAtOnce) {
  constexpr int kChest = 38;
  ASSERT_NO_FATAL_FAILURE(Sail());
  Island().islandVModel.unlockedAreaId.push_back(2);
  Island().islandVModel.RemoveArea(2);
  test.Play(3);
  std::string said;
  const auto listening =
      Subscribe<EventTipMessageOnce>([&](const EventTipMessageOnce& tip) { said = tip.Message.Str(); });
  ASSERT_NO_FATAL_FAILURE(Touch(kChest));
  // Two obstacles of one kind are put together into one entry with their number. Each of them
  // still gets its own arrow, as counted below.
  EXPECT_EQ(said, "These come first: 2 × Boulder");
  test.Play(1);
  album.Add("expedition-two-in-the-way");
  int arrows = 0;
  // ForEach goes on while the result is true, and ++arrows is never zero here, so it visits all
  // arrows.
  Run::Get<World>().Find("ArrowParent")->ForEach<IsLandTask3DArrow>([&](auto*) { return ++arrows; });
  EXPECT_EQ(arrows, 2);
}

TEST_F(IslandWalkTest, ATravellerTalksOnceTheirCardsWereSeen) {
  constexpr int kTraveller = 24;
  ASSERT_NO_FATAL_FAILURE(SailToNextMeadow());
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{ItemOf("island_fruit_basket"), 1}}); });
  test.Play(0.5);
  Island().OnGoodsStateChangedAction.Raise(kTraveller, {});
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog"));
  // Leaves the cards open for a while. A talk that merely waited for some time to pass would show
  // up under them.
  test.Play(6);
  album.Add("expedition-cards");
  EXPECT_FALSE(person.Sees("IslandInteractChatDialog"));
  ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
  EXPECT_TRUE(person.WaitFor("IslandInteractChatDialog"));
}

TEST_F(IslandWalkTest, WhoLeavesBeforeATalkHearsItOnTheNextVisit) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{ItemOf("island_log"), 10}}); });
  test.Play(0.5);
  Island().OnGoodsStateChangedAction.Raise(kPier, {});
  // Long enough for the repair to be under way, and short enough that the talk hasn't opened when
  // the player leaves.
  test.Play(1);
  ASSERT_NO_FATAL_FAILURE(GoHome());
  test.Play(3);
  EXPECT_FALSE(person.Sees("IslandInteractChatDialog"));
  ASSERT_NO_FATAL_FAILURE(Sail());
  EXPECT_TRUE(person.WaitFor("IslandInteractChatDialog"));
}

TEST_F(IslandWalkTest, GrassThatIsBeingClearedIsInNobodysWay) {
  ASSERT_NO_FATAL_FAILURE(SailToNextMeadow());
  ASSERT_NO_FATAL_FAILURE(Send(kGrassBeforeIdol));
  test.Play(0.5);
  ASSERT_TRUE(Island().GetConstruction(kGrassBeforeIdol)) << "the figure is on its way";
  // The tap on the idol comes while the figure still walks to the grass. It has to finish that
  // errand at once, so that the grass is gone shortly after and no arrow is shown for it.
  ASSERT_NO_FATAL_FAILURE(Touch(kIdol));
  test.Play(0.5);
  EXPECT_FALSE(Island().GetConstruction(kGrassBeforeIdol));
  EXPECT_FALSE(Run::Get<World>().Find("IsLandArrow"));
}

TEST_F(IslandWalkTest, TheLogsComeOutOfTheFallenTree) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Send(kFirstTree));
  const Object& figure = *IslandController::IsLandRole()->object;
  const Object* axe = figure.FindDeep("tool_axe");
  // The figure holds its axe only while it works, so an active axe means that it has arrived. The
  // pointer is checked first, as the wait uses it.
  ASSERT_TRUE(axe && test.PlayUntil([&] { return axe->Active(); }, 40));
  EXPECT_LT(glm::distance(figure.Position(), Island().GetConstruction(kFirstTree)->Position()), 1.5f)
      << "the axe wouldn't reach the trunk";
  const int task = Island().GetMainTask()->itemBuildId;
  std::set<std::string> power, times;
  // The condition doesn't only end the wait, it also notes what the display shows at each look.
  // The sets keep different texts once, so four entries mean that the power went down in steps and
  // not in one jump.
  ASSERT_TRUE(test.PlayUntil(
      [&] {
        power.insert(IsLandUi::Get()->powerSlider->text.Str());
        times.insert(IsLandUi::Get()->powerTimeText->text.Str());
        return Island().islandVModel.IsCollected(kFirstTree);
      },
      40));
  EXPECT_GE(power.size(), 4u) << "each blow takes its part";
  EXPECT_FALSE(times.contains("00:00")) << "nothing grows back yet";
  EXPECT_FALSE(axe->Active());
  const Look& look = Island().GetConstruction(kFirstTree)->Get<ModelView>()->GetLook();
  EXPECT_EQ(look.outline.a, 0) << "it would shine through whatever the tree falls behind";
  Vec3 crown(0);
  const Ref<Object> felled = Island().GetConstruction(kFirstTree);
  // A tree goes in stages: it is collected, it falls while GetConstruction still finds it, it
  // leaves the list, and its object is destroyed a little later. This loop covers the fall in
  // steps of 0.1 seconds and gives up after 20 of them.
  for (int i = 0; const Object* tree = Island().GetConstruction(kFirstTree); ++i) {
    // The top of the model, taken anew in every step. After the loop it holds where the crown came
    // to lie, which the check against the clouds needs.
    crown = tree->ToWorld({0, tree->Get<ModelView>()->Size().max.y, 0});
    ASSERT_LT(i, 20);
    EXPECT_EQ(Island().GetMainTask()->itemBuildId, task) << "it is still falling";
    EXPECT_FALSE(person.Sees("ResourceFlightNode"));
    album.Add(fmt::format("expedition-fells-{:02}", i));
    test.Play(0.1);
  }
  EXPECT_TRUE(felled) << "its roots shrink, and aren't gone at once";
  EXPECT_GT(Island().islandVModel.DistanceToClouds(crown), 6) << "a cloud has swallowed it";
  EXPECT_NE(Island().GetMainTask()->itemBuildId, task);
  EXPECT_TRUE(person.Sees("ResourceFlightNode"));
  album.Add("expedition-felled");
  // Settled plays another half second, in which the remains disappear. The check on felled has to
  // come after it, as the one above wants the object still there.
  EXPECT_EQ(Settled(), "");
  EXPECT_FALSE(felled);
}

TEST_F(IslandWalkTest, ARefusedTreeStandsAgainWithItsPower) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  const int power = Has(kIsLandPowerKey), logs = Has(ItemOf("island_log"));
  // Makes the server refuse this one request. With the delay the refusal arrives late, so the
  // client has already taken the tree away and has to put it back.
  test.server.game.refused["activity.island.collect"] = 317;
  test.web.faults.delay = 1;
  ASSERT_NO_FATAL_FAILURE(Clear(kFirstTree));
  test.web.faults.delay = 0;
  EXPECT_TRUE(test.PlayUntil([] { return Island().GetConstruction(kFirstTree); }));
  EXPECT_EQ(Has(kIsLandPowerKey), power);
  EXPECT_EQ(Has(ItemOf("island_log")), logs);
  EXPECT_EQ(Settled(), "");
}

TEST_F(IslandWalkTest, ARefusalIsNotTakenForAWildIsland) {
  constexpr const char* kInfo = "activity.island.info";
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Clear(kFirstTree));
  const int told = test.server.game.answered[kInfo];
  test.server.game.refused[kInfo] = 317;
  // Has the client ask for the state of the island while that request is refused. An empty answer
  // and a refusal must not look alike, or the cleared tree would stand again.
  WebsocketClient::SendEvent(Underway::kState, ws::Resp());  // the module asks again after each
  test.Play(1);
  EXPECT_FALSE(Island().GetConstruction(kFirstTree));
  test.server.game.refused.clear();
  test.Play(3);
  // Shows that the module did ask again once it was answered; otherwise the tree might be missing
  // only because nothing had been asked.
  EXPECT_GT(test.server.game.answered[kInfo], told);
  EXPECT_FALSE(Island().GetConstruction(kFirstTree));
  EXPECT_EQ(Settled(), "");
}

TEST_F(IslandWalkTest, WhoHasTooLittlePowerBuysSomeAndGoesOn) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  test.server.realm.Do([&] {
    // Takes exactly what the player has, whatever the farm starts with, so that the power is zero.
    const int all = server::CountItem(ServerPlayer(), kIsLandPowerKey);
    server::PayItems(ServerPlayer(), {{kIsLandPowerKey, all}});
  });
  test.Play(1);
  const int gems = Has(kDiamondKey);
  // Without power the same taps lead to the offer and not to a walk. The test sends the figure
  // once more after the purchase.
  ASSERT_NO_FATAL_FAILURE(Send(kFirstTree));
  ASSERT_TRUE(person.WaitFor("OfferTipDialog"));
  test.Play(0.8);
  album.Add("expedition-power-offer");
  // The offer has to name what this tree needs, so the number is taken from its goods and looked
  // for in the text.
  const int needed = Island().islandVModel.GetConstruction(kFirstTree)->Goods().needEnergy;
  EXPECT_THAT(person.Read("OfferTipDialog/description"), testing::HasSubstr(std::to_string(needed)));
  ASSERT_TRUE(person.Tap("OfferTipDialog/rows/1/price"));
  test.Play(0.8);
  ASSERT_TRUE(person.Tap("OnSureBuyAssetDialog/price"));
  test.Play(0.5);
  album.Add("expedition-power-bought");
  test.Play(1.5);
  EXPECT_GE(Has(kIsLandPowerKey), 20);
  EXPECT_EQ(Has(kDiamondKey), gems - 8);
  ASSERT_NO_FATAL_FAILURE(Clear(kFirstTree));
  EXPECT_EQ(Settled(), "");
}

TEST_F(IslandWalkTest, PowerForOneTreeSendsNobodyToTheNextOne) {
  constexpr int kNextTree = 5;
  ASSERT_NO_FATAL_FAILURE(Sail());
  test.server.realm.Do([&] {
    // Leaves just enough for the first tree: of 50, with a need of 3, the player pays 47 and keeps
    // 3.
    const int all = server::CountItem(ServerPlayer(), kIsLandPowerKey);
    server::PayItems(ServerPlayer(),
                     {{kIsLandPowerKey, all - IslandConfig::TryGetIslandGoodsById(kFirstTree)->needEnergy}});
  });
  test.Play(1);
  ASSERT_NO_FATAL_FAILURE(Send(kFirstTree));
  EXPECT_FALSE(person.Sees("OfferTipDialog"));
  // The power for the first tree may not be spent yet at this moment, but it is already promised.
  // The second errand has to count it as gone and bring up the offer, and the first one still has
  // to be carried out.
  ASSERT_NO_FATAL_FAILURE(Send(kNextTree));
  EXPECT_TRUE(person.WaitFor("OfferTipDialog"));
  test.Play(0.5);
  EXPECT_TRUE(Island().islandVModel.IsCollected(kFirstTree));
}

// The game may never come back.
TEST_F(IslandWalkTest, WorkIsDoneAtOnceWhenTheGameIsPutAway) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Send(kFirstTree));
  // Too short for the walk, so the work is still open when the game is put away. PauseModule has
  // to finish it without waiting for the figure.
  test.Play(0.2);
  Run::Get<GameManager>().PauseModule();
  test.Play(0.5);
  EXPECT_TRUE(Island().islandVModel.IsCollected(kFirstTree));
  EXPECT_EQ(Settled(), "");
}

// The figure works while the cable is out; the player sees the island as the server has it afterwards.
TEST_F(IslandWalkTest, ACutConnectionNeitherLosesNorPaysTwice) {
  ASSERT_NO_FATAL_FAILURE(Sail());
  ASSERT_NO_FATAL_FAILURE(Send(kFirstTree));
  test.Play(1);
  test.web.Cut();
  ASSERT_TRUE(person.WaitFor("ReConnectDialog"));
  album.Add("expedition-cut");
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  // Leaves time to connect again and to fetch the state of the island. The test doesn't say
  // whether the tree stands afterwards, just that both sides hold the same.
  test.Play(12);
  album.Add("expedition-connected");
  EXPECT_EQ(Settled(), "");
}

}  // namespace
}  // namespace game
