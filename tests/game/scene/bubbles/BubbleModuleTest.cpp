// Which bubbles there are, and where.
#include "game/scene/bubbles/BubbleModule.h"

#include "engine/core/EventBus.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/npc/ui/NpcBubbles.h"
#include "game/orders/OrderBoard.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderSigns.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/fields/PlantPanel.h"
#include "game/protocol/Game.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleBase.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/scene/world/Soil.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/gifts/GiftBubbles.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/Celebration.h"
#include "server/features/Production.h"
#include "tests/game/scene/bubbles/BubbleFarm.h"

namespace game {
namespace {

// Plays the game on a test farm and checks which bubbles hang over things, where they lie on the
// screen and how they answer touches. Most tests put buildings into the server's island with Stand
// before Enter, find the client's object through Building, bring the camera to it with LookAt and
// then ask the shared BubbleModule what is over it. Both sides of a comparison are screen
// rectangles or projected world points, with y growing upwards. Much of what bubbles do needs
// played frames, so the time played between an action and its check is part of what a test claims.
// Where a check follows an action with no frame between, the effect has to be immediate.
constexpr int kTownhouse = 405;

using BubbleModuleTest = BubbleFarm;

// The settings button is moved onto a sign to take away its room. Within 30 frames the sign must
// be caught at least once with an alpha strictly between 0 and 1, and it must end at 0.
TEST_F(BubbleModuleTest, ASignLeavesTheScreenInSteps) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 100, 0);
  Enter();
  Object& house = LookAt(Building(uid));
  auto* bubble = bubbles.Get<BubbleBuildStatePrefab>(house);
  ASSERT_TRUE(bubble);
  // Close destroys the sign, so the raw bubble pointer can't be used after it. The Ref turns false
  // once its object is gone, which lets the test ask about it at the end.
  const Ref<Object> sign = bubble->object;
  const auto isHalfGone = [&] {
    const float alpha = sign ? sign->Get<Group>()->alpha : 0;
    return alpha > 0 && alpha < 1;
  };
  // Each pass looks at the sign first and plays a frame afterwards, so the state before the first
  // frame counts too. Calling this also moves the game on by 30 frames.
  const auto steps = [&] {
    int count = 0;
    for (int frame = 0; frame < 30; ++frame, test.Frame()) count += isHalfGone();
    return count;
  };
  Box& button = *Box::Of(person.Find("settingBtn"));
  const Vec2 place = button.Position();
  button.MoveTo(Shown(*bubble).Center());
  EXPECT_GE(steps(), 1) << "something has come up there";
  EXPECT_EQ(sign->Get<Group>()->alpha, 0);
  // With the button back in its old place the sign has a second to return, so Close meets a sign
  // that has room. No frame is played between Close and the last check, so the object must go at
  // once.
  button.SetPosition(place);
  test.Play(1);
  bubble->Close();
  EXPECT_FALSE(sign) << "only its last picture takes steps";
}

TEST_F(BubbleModuleTest, SignsMakeWayForTheNameOfWhatIsCelebrated) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 100, 0);
  Enter();
  Object& house = LookAt(Building(uid));
  const auto* sign = bubbles.Get<BubbleBuildStatePrefab>(house);
  ASSERT_TRUE(sign);
  test.Play(1);
  const auto isSeen = [&] { return sign->object->Get<Group>()->alpha > 0; };
  ASSERT_TRUE(isSeen());
  // The board names the house itself, so it comes up near the sign that hangs over that house.
  Celebration::Announce({.text = "As good as new!", .thing = &house});
  test.Play(1);
  album.Add("bubble-under-a-board");
  const Rect board = Box::Of(person.Find("TipManager/layoutRect"))->OnScreen();
  // Two outcomes pass: the sign is hidden, or it is still seen but lies clear of the board.
  EXPECT_FALSE(isSeen() && board.Overlaps(Shown(*sign)));
  test.Play(6);
  EXPECT_TRUE(isSeen());
}

TEST_F(BubbleModuleTest, ASignWaitsForTheFingerThatIsAtWork) {
  const Uid uid = Stand(kFarmhouse, kMeadow);
  Enter();
  Object& house = LookAt(Building(uid));
  test.Play(1);
  // Events are pushed one by one instead of using a whole tap, so the finger stays down between
  // the two calls. It lies 8 units beside the house, which keeps it from being a tap on the house.
  const auto touch = [&](InputEvent::Kind kind) {
    Run::Get<Input>().Push(InputEvent::Finger(kind, 0, OnScreen(house.Position() + Vec3(8, 0, 0))));
    test.Frame();
  };
  touch(InputEvent::Kind::FingerDown);
  bubbles.ShowReady(house, true, "wheat");
  const auto* sign = bubbles.Get<BubbleOrderStatePrefab>(house);
  ASSERT_TRUE(sign);
  // The sign exists from the moment ShowReady is called, but for 50 frames it must stay unseen
  // while the finger is down. The assertion ends the test at the first failing frame and prints
  // its number.
  for (int frame = 0; frame < 50; ++frame, test.Frame()) ASSERT_FALSE(sign->IsSeen()) << frame;
  touch(InputEvent::Kind::FingerUp);
  test.Play(0.5);
  EXPECT_TRUE(sign->IsSeen());
}

// --- Places ---

TEST_F(BubbleModuleTest, ABubbleFollowsItsTargetAndIsAtRestOutOfSight) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 100, 0);
  Enter();
  Object& house = LookAt(Building(uid));
  const Ref bubble = bubbles.Get<BubbleBuildStatePrefab>(house);
  ASSERT_TRUE(bubble);
  // The offset is measured from the projected house to the middle of the bubble: less than 40
  // pixels to either side, and between 100 and 550 above. An inactive bubble fails regardless of
  // its place.
  const auto isOverHouse = [&] {
    const Vec2 off = Shown(*bubble).Center() - OnScreen(house);
    return bubble->object->Active() && std::abs(off.x) < 40 && off.y > 100 && off.y < 550;
  };
  EXPECT_TRUE(isOverHouse());
  house.SetPosition(house.Position() + Vec3(6, 0, 0));
  // One frame has to be enough, since a bubble that lags behind its moving target would be seen to
  // drag.
  test.Frame();
  EXPECT_TRUE(isOverHouse()) << "the house has moved";
  LookAt(house.Position() + Vec3(4, 0, 2));
  EXPECT_TRUE(isOverHouse()) << "the camera has";

  // While house, camera and buttons stand still, the bubble isn't placed again.
  test.Play(2);
  const Vec2 place = Box::Of(bubble->object)->Position();
  // The shift of 7 is a marker. If the bubble were placed again during the next second, its
  // computed position would overwrite the shift and the comparison below would fail.
  Box::Of(bubble->object)->SetPosition(place + 7.f);
  test.Play(1);
  EXPECT_EQ(Box::Of(bubble->object)->Position(), place + 7.f);

  // Out of sight the object is switched off, not merely made transparent, so this check reads
  // Active and not the alpha.
  LookAt(house.Position() + Vec3(50, 0, 50));
  EXPECT_FALSE(bubble->object->Active());
  LookAt(house);
  EXPECT_TRUE(isOverHouse());
  // Switching the house off and on must reach the bubble without a frame between.
  house.SetActive(false);
  EXPECT_FALSE(bubble->object->Active());
  house.SetActive(true);
  EXPECT_TRUE(isOverHouse());
  house.Destroy();
  // The bubble goes with its target, though not necessarily in the same frame, hence the short
  // wait. The Ref makes it possible to ask about it afterwards.
  test.Play(0.3);
  EXPECT_FALSE(bubble);
}

TEST_F(BubbleModuleTest, WordsKeepTheirPlaceUntilSomethingLiesOnThemAndThenGlide) {
  Enter();
  Object* fairy = Object::Create("fairy");
  fairy->SetPosition(GridUtil::GetCellPositionFromGridCellIndex(kMeadow));
  LookAt(fairy->Position());
  BubbleGuideTip::SetBubbleInfo(
      *fairy, {.key = "GuideTypeForHarvestNew", .confType = SoftGuideType::NewGuide}, nullptr);
  test.Play(2);
  const auto* words = BubbleGuideTip::On(*fairy);
  ASSERT_TRUE(words && words->IsSeen());
  const Rect place = Shown(*words);
  Box& button = *Box::Of(person.Find("settingBtn"));
  const Vec2 half = button.OnScreen().Size() / 2.f;
  // The button's middle goes half its width plus 5 to the right of the words' edge, which leaves a
  // gap of 5 pixels. That is close but no overlap, so the words may not move by even one pixel.
  button.MoveTo({place.Right() + half.x + 5, place.Center().y});
  test.Play(1);
  EXPECT_LT(glm::distance(Shown(*words).Center(), place.Center()), 1) << "there is only less air";
  button.MoveTo(place.Center());
  // Keeps the largest step between two neighbouring frames. A jump would cover the whole way in
  // one step and give a ratio of 1. With a way of 100 pixels, a single frame has to stay under 70.
  float longest = 0;
  for (int frame = 0; frame < 60; ++frame) {
    const Vec2 before = Shown(*words).Center();
    test.Frame();
    longest = std::max(longest, glm::distance(Shown(*words).Center(), before));
  }
  const float way = glm::distance(Shown(*words).Center(), place.Center());
  EXPECT_FALSE(Shown(*words).Overlaps(button.OnScreen()));
  EXPECT_GT(way, 40);
  EXPECT_LT(longest, 0.7f * way) << "in the few pictures of a slow device";
}

TEST_F(BubbleModuleTest, ASignShrinksWithTheIslandAndStandsAboveItsHouse) {
  Enter();
  // Finished buildings all get a sign, so the bakery's sign is measured among neighbours that also
  // want room. Unfinished ones are left out.
  for (const auto& [uid, unit] : engine::Run::Get<BuildDataManager>().builtConstructions)
    if (unit.buildState == BuildState::BuildComplete) bubbles.ShowReady(Building(uid), true, "cart");
  const Object& bakery = Building(First(kBakery));
  const Bounds house = bakery.Get<Collider>()->GetBounds();
  std::map<int, float> widths;
  // Up to a distance of 38 the width stays the same, and beyond that it falls in inverse
  // proportion to the distance. A sign 100 pixels wide at 38 should be about 63 wide at 60 and
  // about 42 at 90.
  for (const int distance : {22, 38, 60, 90}) {
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(
        bakery.Position(), {.distance = float(distance), .seconds = 0});
    test.Play(0.5);
    album.Add(fmt::format("signs-{}", distance));
    const Rect sign = Shown(*bubbles.Get<BubbleOrderStatePrefab>(bakery));
    widths[distance] = sign.width;
    // The roof is the middle of the top face of the collider's bounds, projected onto the screen.
    const float roof = OnScreen({house.Center().x, house.max.y, house.Center().z}).y;
    EXPECT_GT(sign.y, roof) << distance;
    // The gap between roof and sign is limited to half the sign's height, so a sign 80 pixels high
    // may hang less than 40 above the roof. As the sign shrinks, the permitted gap shrinks with
    // it.
    EXPECT_LT(sign.y, roof + sign.height / 2) << distance << ": it floats away from its house";
  }
  EXPECT_NEAR(widths[22], widths[38], 3);
  EXPECT_NEAR(widths[60], widths[38] * 38 / 60, 5);
  EXPECT_NEAR(widths[90], widths[38] * 38 / 90, 5);
}

TEST_F(BubbleModuleTest, OneOfTwoNeighboursCallsAtATimeWhileWhatIsReadyIsShownOnBoth) {
  const Uid one = Stand(kFarmhouse, kMeadow), other = Stand(kFarmhouse, kMeadow + IVec3(0, 0, 4));
  Enter();
  engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(Building(one).Position(),
                                                                {.distance = 50, .seconds = 0});
  // Plays half a second before counting so that places can be given out anew. It counts houses
  // with at least one visible bubble, not the bubbles themselves.
  const auto count = [&] {
    test.Play(0.5);
    return std::ranges::count_if(std::array{one, other}, [&](Uid uid) {
      return std::ranges::any_of(bubbles.Over(Building(uid)), &BubblePrefabBase::IsSeen);
    });
  };
  for (const Uid uid : {one, other}) bubbles.ShowReady(Building(uid), true, "cart");
  EXPECT_EQ(count(), 1);
  // Which of the two gets the place is left open. The test finds the visible one and withdraws
  // exactly that, so the count can stay at 1 only if the other moves up.
  const bool isOneSeen = bubbles.Over(Building(one)).at(0)->IsSeen();
  bubbles.ShowReady(Building(isOneSeen ? one : other), false, "");
  EXPECT_EQ(count(), 1) << "now it is the other's turn";
  // The calls are withdrawn and replaced by product signs on both houses. Unlike calls these don't
  // take turns, so the same two neighbours now count as 2.
  for (const Uid uid : {one, other}) {
    bubbles.ShowReady(Building(uid), false, "");
    bubbles.Create<BubbleProductStatePrefab>(Building(uid))->InitProductData({kBread}, [](Object&) {});
  }
  EXPECT_EQ(count(), 2);
}

TEST_F(BubbleModuleTest, TheNearerOfTwoLiesOnTop) {
  const Uid one = Stand(kFarmhouse, kMeadow, 100, 0),
            other = Stand(kFarmhouse, kMeadow + IVec3(0, 0, 3), 100, 0);
  Enter();
  LookAt(Building(one));
  // A later sibling is drawn over an earlier one, so the larger index means lying on top.
  const auto orderOf = [&](Uid uid) { return bubbles.Over(Building(uid)).at(0)->object->SiblingIndex(); };
  EXPECT_GT(orderOf(one), orderOf(other));
  // At first the other house stands 3 cells further back in z. Now it moves to 6 units in front of
  // the first, so the order has to turn round, which shows that it follows the positions and not
  // the order of creation.
  Building(other).SetPosition(Building(one).Position() - Vec3(0, 0, 6));
  LookAt(Building(other));
  EXPECT_LT(orderOf(one), orderOf(other));
}

TEST_F(BubbleModuleTest, WhoStandsBeforeFieldsOrClosedLandDoesntSpeakOverThem) {
  Enter();
  LookAt(Building(First(kPlowland)));
  std::vector<const Object*> fields, land;
  for (const Soil* plot : Soil::GetSoils()) fields.push_back(plot->object);
  for (const auto& [id, site] : GameManager::MapLockModule().unlockPrefabs) land.push_back(site->object);
  for (const std::vector<const Object*>& ground : {fields, land}) {
    // Where most of it lies right behind.
    const Object& plot = **std::ranges::max_element(ground, {}, [&](const Object* one) {
      // Counts the pieces of ground whose projection lies less than 100 pixels to the side and up
      // to 400 above this one. The piece itself drops out because its own offset is 0. The plot
      // with the highest count is the hardest place for a remark.
      return std::ranges::count_if(ground, [&](const Object* other) {
        const Vec2 way = OnScreen(other->Position()) - OnScreen(one->Position());
        return std::abs(way.x) < 100 && way.y > 0 && way.y < 400;
      });
    });
    LookAt(plot.Position());
    bubbles.DisableAllBuildingBubbleObject();
    std::vector<BubbleNpcTipCommon*> remarks;
    // Five speakers share one point, so their remarks compete for the same place. One can have it,
    // and the other four would have to rise over the ground behind, which is what must not happen.
    for (int i = 0; i < 5; ++i) {
      Object* speaker = Object::Create("speaker", plot.Parent());
      speaker->SetPosition(plot.Position());
      remarks.push_back(bubbles.Create<BubbleNpcTipCommon>(*speaker));
      remarks.back()->SetLabel("What a day!", 0);
    }
    bubbles.RecoverAllBuildingBubbleObject();
    test.Play(3);
    album.Add(fmt::format("remarks-before-{}", plot.name));
    const auto isSeen = [](const BubbleNpcTipCommon* remark) {
      return remark->object->Get<Group>()->alpha > 0;
    };
    EXPECT_EQ(std::ranges::count_if(remarks, isSeen), 1) << "where it belongs, and none above that";
    // Without this the remarks of the first ground would still be there, and could compete for
    // room, when the second ground is tried.
    for (BubbleNpcTipCommon* remark : remarks) remark->Close();
  }
}

// The letter box stands under the level bar in the view that the game begins with.
TEST_F(BubbleModuleTest, NewsOfOthersIsSeenBesideWhateverCoversItsPlace) {
  Enter();
  Object* thing = Object::Create("thing");
  const Camera& camera = *engine::Run::Get<Stage>().MainCamera();
  const BubblePrefabBase* all[] = {bubbles.Create<BubbleEmailTip>(*thing),
                                   bubbles.Create<WorldTradeBubble>(*thing)};
  for (const BubblePrefabBase* shown : all) {
    // One bubble is on at a time, so the two don't compete for the same free place. The cast is
    // legal because the bubbles were created as non-const objects and the array merely views them
    // as const.
    for (const BubblePrefabBase* bubble : all) const_cast<BubblePrefabBase*>(bubble)->Toggle(bubble == shown);
    for (const std::string_view part : {"levelButton", "people", "coin", "settingBtn"}) {
      const Vec2 middle = Box::Of(person.Find(part))->OnScreen().Center();
      const Ray sight = camera.RayThrough(middle);
      // Follows the ray to the ground plane at y = 0, so that the thing is seen exactly behind the
      // middle of the button. With an origin 20 high and a direction of -0.5 in y, the quotient is
      // -40, and subtracting it goes 40 steps forward.
      thing->SetPosition(sight.origin - sight.direction * (sight.origin.y / sight.direction.y));
      test.Play(0.5);
      EXPECT_TRUE(shown->object->Active() && shown->object->Get<Group>()->alpha == 1)
          << shown->object->name << " under " << part;
      // Three things together make the news useful: it is fully opaque, it lies where nothing else
      // covers it, and it is still within 400 pixels of the place it is about.
      EXPECT_TRUE(engine::Run::Get<BubbleRoom>().IsFree(Shown(*shown))) << part;
      EXPECT_LT(glm::distance(Shown(*shown).Center(), middle), 400) << part;
      album.Add(fmt::format("news-{}-{}", shown->object->name, part));
    }
  }
}

TEST_F(BubbleModuleTest, NewsOfAHouseWhoseRoofIsBeyondTheScreenPointsThere) {
  const Uid uid = Stand(kFarmhouse, kMeadow);
  Enter();
  const Vec2 window = engine::Run::Get<Canvases>().Window();
  // The ray passes 5 pixels below the upper edge of the window. The house's foot is put where it
  // meets the ground, so the foot is barely on the screen and the roof is beyond it.
  const Ray sight = engine::Run::Get<Stage>().MainCamera()->RayThrough({window.x / 2, window.y - 5});
  Building(uid).SetPosition(sight.origin - sight.direction * (sight.origin.y / sight.direction.y));
  const auto* news = bubbles.Create<BubbleEmailTip>(Building(uid));
  test.Play(0.5);
  ASSERT_TRUE(news->IsSeen());
  // Since the news can't hang over the roof, its picture has to carry a target to point at.
  EXPECT_TRUE(news->object->GetExact<engine::Image>()->pointsAt);
}

TEST_F(BubbleModuleTest, InACrowdNobodysSignRisesFarAboveThem) {
  Enter();
  // On the sea, where no land that can be tapped keeps signs low.
  const Vec2 window = engine::Run::Get<Canvases>().Window();
  // At nine tenths of the width and about a third of the height, followed down to the ground plane
  // as for a thing under a button.
  const Ray sight = engine::Run::Get<Stage>().MainCamera()->RayThrough(window * Vec2(0.9f, 0.35f));
  const Vec3 place = sight.origin - sight.direction * (sight.origin.y / sight.direction.y);
  std::vector<BubbleNpcTask*> signs;
  for (int i = 0; i < 6; ++i) {
    Object* somebody = Object::Create("somebody");
    somebody->SetPosition(place);
    signs.push_back(bubbles.Create<BubbleNpcTask>(*somebody));
  }
  test.Play(3);
  album.Add("crowd");
  // Signs that found no room are dropped first, because the limit on height concerns the visible
  // ones. At least two must remain, or the crowd would have been reduced to a single sign.
  std::erase_if(signs, [](const BubbleNpcTask* sign) { return !sign->IsSeen(); });
  EXPECT_GE(signs.size(), 2u);
  // Measured from the shared spot to the lower edge of the sign. For a sign 60 pixels high the
  // limit is 180.
  for (const BubbleNpcTask* sign : signs)
    EXPECT_LT(Shown(*sign).y - OnScreen(place).y, 3 * Shown(*sign).height);
}

TEST_F(BubbleModuleTest, WhatTheCameraFliesToIsPointedAtOnceItHasLanded) {
  const Uid uid = Stand(kFarmhouse, kMeadow, 100, 0);
  Enter();
  Object& house = LookAt(Building(uid));
  // A state sign and a guide arrow are watched together, so the rule is checked for both kinds of
  // bubble over one house.
  const Component* const signs[] = {bubbles.Get<BubbleBuildStatePrefab>(house),
                                    bubbles.CreateNewGuideBubble(house, {0, -50})};
  const auto seen = [&] {
    return std::ranges::count_if(signs, [](const Component* sign) {
      return sign->object->Active() && sign->object->Get<Group>()->alpha > 0;
    });
  };
  test.Play(0.5);
  ASSERT_EQ(seen(), 2);
  // Far enough away that neither is visible, which gives the flight back a known start of 0.
  LookAt(house.Position() + Vec3(60, 0, 60));
  ASSERT_EQ(seen(), 0);
  auto& camera = engine::Run::Get<CameraPerspective>();
  camera.FocusCameraOnGameObject(house.Position(), {.seconds = 1});
  // A frame is played before the first question so that the flight is under way. From then on each
  // frame in which the camera still moves is checked, and a sign that comes up early fails there
  // and then.
  for (test.Frame(); camera.GetCameraMove(); test.Frame()) ASSERT_EQ(seen(), 0);
  test.Play(0.5);
  EXPECT_EQ(seen(), 2);
}

TEST_F(BubbleModuleTest, AnArrowAtATowerIsOnTheScreen) {
  Enter();
  constexpr int kCityHall = int(SpecialBuildingUnitId::CityHall);
  Object& hall = LookAt(Building(engine::Run::Get<BuildDataManager>().GetUnits(kCityHall).front()->uid));
  const BubblePrefabBase* arrow = bubbles.CreateNewGuideBubble(hall, {0, -50});
  test.Frame();
  album.Add("arrow-tower");
  // Over a tall building the usual place may lie above the window, so the arrow has to come down.
  // The next check keeps it from sinking below the hall's own position.
  EXPECT_LE(Shown(*arrow).Top(), engine::Run::Get<Canvases>().Window().y);
  EXPECT_GT(Shown(*arrow).y, OnScreen(hall).y);
}

TEST_F(BubbleModuleTest, AnArrowCoversNoSignOfWhatTheThingBelongsTo) {
  Enter();
  Object& bakery = LookAt(Building(First(kBakery)));
  const Bounds house = bakery.Get<Collider>()->GetBounds();
  // The area is an object of its own on the bakery's roof, so its sign isn't among the bakery's
  // bubbles. The arrow has to respect it all the same, and both must stay visible.
  Object& area = *Object::Create("area");
  area.SetPosition({house.Center().x, house.max.y, house.Center().z});
  const BubblePrefabBase* sign = bubbles.Create<BubbleOrderStatePrefab>(area);
  const BubblePrefabBase* arrow = bubbles.CreateNewGuideBubble(bakery, {0, -10});
  test.Play(1);
  album.Add("arrow-under-a-sign");
  ASSERT_TRUE(sign->IsSeen() && arrow->IsSeen());
  // A negative air makes the arrow's rectangle a little smaller, so edges that merely touch don't
  // count as an overlap.
  EXPECT_FALSE(WithAir(Shown(*arrow), -1).Overlaps(Shown(*sign)));
}

TEST_F(BubbleModuleTest, OneHandPointsAtAThingWhoeverPointsFirst) {
  const Uid uid = Stand(kFarmhouse, kMeadow);
  Enter();
  Object& house = LookAt(Building(uid));
  ASSERT_TRUE(bubbles.CreateGuideBubble(house));
  BubblePrefabBase* lesson = bubbles.CreateNewGuideBubble(house, {0, 0});
  // The first round checks that the lesson's arrow has replaced the earlier hint, and the second
  // that a hint asked for later neither joins nor replaces the lesson's arrow.
  for (int hints = 0; hints < 2; ++hints) {
    test.Play(0.5);
    EXPECT_EQ(bubbles.Over(house), std::vector{lesson});
    bubbles.CreateGuideBubble(house);
  }
}

TEST_F(BubbleModuleTest, AnEditorHidesThePlayersBubblesButNoArrow) {
  const Uid uid = Stand(kFarmhouse, kMeadow);
  Enter();
  Object& house = LookAt(Building(uid));
  // Hiding comes before the bubbles are created, so it must also hold for those made while it
  // lasts. The bubble for visits and the arrow are exempt.
  bubbles.DisableAllBuildingBubbleObject();
  bubbles.Create<WorldTradeBubble>(house);
  bubbles.Create<BubbleOrderHelpTip>(house, BubblePlace::Visit);
  bubbles.CreateNewGuideBubble(house, {0, 140});
  test.Play(0.3);
  EXPECT_FALSE(person.Sees("WorldTradeBubble"));
  EXPECT_TRUE(person.Sees("BubbleOrderHelpTip"));
  EXPECT_TRUE(person.Sees("NewGuideBubbleArrow"));
  album.Add("bubble-visit");

  bubbles.RecoverAllBuildingBubbleObject();
  test.Play(0.3);
  EXPECT_TRUE(person.Sees("WorldTradeBubble"));
  EXPECT_FALSE(person.Sees("BubbleOrderHelpTip"));
  // Three bubbles were created over the house. Clearing the visit canvas takes away one of them
  // for good, not just from view, so two remain.
  bubbles.ClearVisitBubbleCanvas();
  EXPECT_EQ(bubbles.Over(house).size(), 2u);
  // Removal by uid takes the trade bubble but spares the arrow, and the tap on the grass doesn't
  // close the arrow either.
  bubbles.RemoveAllBubbleFromObject(uid);
  TapBeside();
  ASSERT_EQ(bubbles.Over(house).size(), 1u);
  EXPECT_TRUE(person.Sees("NewGuideBubbleArrow"));
}

// --- Taps ---

TEST_F(BubbleModuleTest, ATappedBuildingSaysWhatItIsUntilSomethingElseIsTouched) {
  const Uid uid = Stand(kFarmhouse, kMeadow), tree = Stand(kTree, kMeadow + IVec3(-3, 0, -3));
  Enter();
  Object& house = LookAt(Building(uid));
  // The second tap on the same house must not stack another bubble over it, so the count below is
  // 1.
  Tap(house);
  Tap(house);
  album.Add("bubble-info");
  EXPECT_EQ(bubbles.Over(house).size(), 1u);
  EXPECT_EQ(person.Read("BubbleBuildShowPerfab/NameAuto"), ItemInfo::GetNameByUnitId(kFarmhouse));
  EXPECT_EQ(person.Read("BubbleBuildShowPerfab/PeopleAuto"), "5");

  // The bubble stays inside the screen.
  LookAt(house.Position() + Vec3(30, 0, 0));
  const Rect shown = Shown(*bubbles.Over(house).at(0));
  EXPECT_TRUE(person.Sees("BubbleBuildShowPerfab"));
  EXPECT_GE(shown.x, 0);
  EXPECT_LE(shown.Top(), engine::Run::Get<Canvases>().Window().y);

  // The view has to return first, because the tree and the grass tapped next must be on the
  // screen.
  LookAt(house);
  Tap(Building(tree));
  album.Add("bubble-tree");
  // The same kind of bubble is now over the tree and none is left over the house. A tree has no
  // people to show, so that part is hidden and a text for decorations stands there.
  EXPECT_TRUE(bubbles.Over(house).empty());
  EXPECT_EQ(person.Read("BubbleBuildShowPerfab/NameAuto"), ItemInfo::GetNameByUnitId(kTree));
  EXPECT_FALSE(person.Sees("BubbleBuildShowPerfab/people"));
  EXPECT_EQ(person.Read("BubbleBuildShowPerfab/useText"), LanguageHelper::Text("bubble_decorative"));
  TapBeside();
  EXPECT_FALSE(person.Sees("BubbleBuildShowPerfab"));
}

TEST_F(BubbleModuleTest, ThePlayerIsLedToAFinishedConstructionBeforeOneUnderWay) {
  // All 1000 seconds remain, so this one has just begun. It stands first in the island's list, so
  // an arrow that took the first construction would choose wrongly.
  Stand(kFarmhouse, kMeadow, 1000, 1000);
  const Uid finished = Stand(kFarmhouse, {66, 0, 48}, 100, 0);
  Enter();
  EXPECT_TRUE(bubbles.GetJumpBuildFromBubble(BuildingType::Factory, true));
  // With false as the second argument the question is answered but no arrow is put up. The same
  // question with true gives the same answer and shows the arrow.
  EXPECT_FALSE(bubbles.GetJumpBuildFromBubble(BuildingType::Tenement, false));
  test.Play(0.1);
  EXPECT_FALSE(person.Sees("BubbleArrow"));

  EXPECT_FALSE(bubbles.GetJumpBuildFromBubble(BuildingType::Tenement, true));
  // The coin itself doesn't matter. It changes what the player owns, which makes the states be
  // worked out again, and the arrow must survive that.
  Give({{kCoinKey, 1}});
  test.Play(1);
  album.Add("bubble-arrow");
  EXPECT_TRUE(bubbles.Get<BubbleArrow>(Building(finished))) << "also after the states were worked out anew";
  EXPECT_TRUE(person.Sees("BubbleArrow"));
  person.TapAt({300, 500});
  EXPECT_FALSE(person.Sees("BubbleArrow"));

  const BubblePrefabBase* again = bubbles.CreateGuideBubble(Building(finished), 0);
  test.Play(0.5);
  ASSERT_TRUE(person.Sees("BubbleArrow"));
  person.TapAt(Shown(*again).Center());
  EXPECT_FALSE(person.Sees("BubbleArrow")) << "it has done its work";
}

TEST_F(BubbleModuleTest, APopupHidesAtATouchBesideItAndItsButton) {
  Enter();
  Object* canvas = Canvas::Create("panel")->object;
  auto* popup = Box::Create("popup", canvas)->object->Add<BubbleBase>();
  Box* button = Box::Create("opener", canvas);
  button->SetPosition({300, 0});
  popup->object->Add<Blocker>();
  // A touch on this object doesn't count as a touch beside the popup, so the opener doesn't close
  // what it has opened.
  popup->activeButton = button->object;
  popup->CloseBubble();
  popup->timeOn = popup->timeOff = 0.5f;

  // Showing and hiding each take half a second here. The popup is not seen at once, and the 0.6
  // seconds that follow are just past the delay.
  popup->ShowBubble();
  EXPECT_FALSE(person.Sees("popup"));
  test.Play(0.6);
  EXPECT_TRUE(person.Tap("popup"));
  person.TapAt(button->OnScreen().Center());  // also where the button lets touches pass
  test.Play(1);
  // The second before this tap is longer than the hiding delay, so had the opener's tap closed the
  // popup, it would be gone by now. It is still seen right after this tap because its own delay
  // has just begun.
  person.TapAt({300, 500});
  EXPECT_TRUE(person.Sees("popup"));
  test.Play(0.6);
  EXPECT_FALSE(person.Sees("popup"));
}

// --- States ---

TEST_F(BubbleModuleTest, AWarehouseSaysThatItIsFullOrRatherThatItCanGrow) {
  Enter();
  Object& barn = LookAt(Building(First(kCropStash)));
  const StashModule& stashes = GameManager::StashModule();
  const ItemConf cost = stashes.GetUpgradeCost(StashType::Crop).at(0);
  EXPECT_FALSE(bubbles.Get<BubbleBuildCanUpgrade>(barn)) << "a new player's eyes belong on the fields";
  // Gives the whole cost of the upgrade, item by item. This alone brings up the bubble, before the
  // warehouse is full.
  for (const ItemConf& one : stashes.GetUpgradeCost(StashType::Crop)) Give({{one.id, one.num}});
  const Ref bubble = bubbles.Get<BubbleBuildCanUpgrade>(barn);
  ASSERT_TRUE(bubble);
  // Despite its name the call is used as an amount: the wheat that still fits. Giving exactly that
  // fills the warehouse, and being able to grow still takes precedence over being full.
  Give({{kWheat, stashes.IsStashMargin(StashType::Crop)}});
  ASSERT_TRUE(bubble) << "the same one";
  EXPECT_TRUE(bubble->Upgrade->Active());
  EXPECT_FALSE(bubble->StashFull->Active());
  album.Add("bubble-upgrade");

  // Leaves one less than the upgrade needs. With 7 owned and a cost of 5 it takes 3 and leaves 4,
  // so the bubble changes over to saying that it is full.
  Take({{cost.id, player.GetItemNum(cost.id) - cost.num + 1}});
  EXPECT_FALSE(bubble->Upgrade->Active());
  EXPECT_TRUE(bubble->StashFull->Active());
  album.Add("bubble-full");
  // One free place is enough to end the full state, and as the upgrade can't be paid either, no
  // reason for a bubble is left.
  Take({{kWheat, 1}});
  EXPECT_FALSE(bubble);
}

TEST_F(BubbleModuleTest, AFinishedConstructionFlashesWhileItsMaterialsAreThere) {
  const Uid uid = Stand(kTownhouse, kMeadow, 100, 0);
  Enter();
  const Ref bubble = bubbles.Get<BubbleBuildStatePrefab>(LookAt(Building(uid)));
  ASSERT_TRUE(bubble);
  // Compares the icon's scale before and after 0.15 seconds, so an icon at rest gives false. Each
  // call also lets that time pass.
  const auto moves = [&] {
    const Vec3 before = bubble->buildIcon->object->LocalScale();
    test.Play(0.15);
    return bubble->buildIcon->object->LocalScale() != before;
  };
  EXPECT_FALSE(bubble->icon->object->Active());
  const std::vector<ItemConf>& costs = BuildingInfo::GetBuildCostAfterById(kTownhouse, 1);
  EXPECT_EQ(bubble->buildIcon->sprite, ItemArt::GetItemSprite(costs.at(0).id)) << "it tells what is missing";
  album.Add("bubble-lacks");

  const server::ItemCounts materials = server::Sum(costs);
  // Giving plays half a second, after which the new picture is there but the flashing hasn't
  // started. It is expected after a further second.
  Give(materials);
  EXPECT_EQ(bubble->buildIcon->sprite, ItemArt::GetItemSprite(kPopulationKey)) << "who waits to move in";
  EXPECT_TRUE(bubble->icon->object->Active());
  EXPECT_FALSE(moves()) << "not yet";
  album.Add("bubble-finished");
  test.Play(1);
  EXPECT_TRUE(moves());

  // Without the materials the bubble must fall back to its first state and stop flashing at once,
  // with no pause as at the start.
  Take(materials);
  EXPECT_FALSE(bubble->icon->object->Active());
  EXPECT_FALSE(moves());
}

TEST_F(BubbleModuleTest, WhoPullsAtABubbleOrAHintMovesTheView) {
  const Uid uid = Stand(kTownhouse, kMeadow, 100, 0);
  Enter();
  const Ref bubble = bubbles.Get<BubbleBuildStatePrefab>(LookAt(Building(uid)));
  ASSERT_TRUE(bubble);
  const Object* hint = person.Find("taskButton/rows/0/pill");
  ASSERT_TRUE(hint);
  // Both points are worked out before the first drag. The bubble moves with the view, but by then
  // its point has been used, and the hint belongs to the screen.
  for (const Vec2 at : {Shown(*bubble).Center(), Box::Of(hint)->OnScreen().Center()}) {
    const Vec2 before = OnScreen(Building(uid));
    person.DragAt(at, at + Vec2(200, 0));
    test.Play(1);
    // A pull of 200 pixels must shift the house by more than 150, so the press on the bubble or
    // hint doesn't swallow the movement. Nor may it count as a tap, so no dialog may open.
    EXPECT_GT(OnScreen(Building(uid)).x - before.x, 150);
    EXPECT_FALSE(GameManager::UIModule().GetDiaLogCount());
  }
}

TEST_F(BubbleModuleTest, ABubbleHearsASlowFingerToo) {
  const Uid uid = Stand(kTownhouse, kMeadow, 100, 0);
  Enter();
  ASSERT_TRUE(bubbles.Get<BubbleBuildStatePrefab>(LookAt(Building(uid))));
  ASSERT_TRUE(person.Hold("BubbleBuildStatePrefab/onClickBtn", 0.4));
  test.Play(1);
  // What the press leads to is left open: a dialog opens or the bubble has gone. Either shows that
  // a finger resting for 0.4 seconds was heard.
  EXPECT_TRUE(GameManager::UIModule().HasDialogOpen() || !bubbles.Get<BubbleBuildStatePrefab>(Building(uid)));
}

TEST_F(BubbleModuleTest, APlaneNeedsAllOfItsOrderAndAShipOneSlotThatIsEmpty) {
  Enter();
  const int now = DateUtil::NewDate();
  struct Slot {
    bool isHeld;
    int state;
  };
  // A finish time equal to now counts as being back, and one second later as still away. The ship
  // needs one open slot that can be filled, or an order that is complete, so it has work in the
  // case that is one short. With wheat missing and the rest loaded it has none.
  const struct {
    const char* what;
    int finishTime;
    std::vector<Slot> slots;
    bool plane, ship;
  } kCases[] = {
      {"all is held", 0, {{true, 0}, {true, 0}}, true, true},
      {"one is short", 0, {{false, 0}, {true, 0}}, false, true},
      {"has just come", now, {{true, 0}}, true, true},
      {"came a second ago", now - 1, {{true, 0}}, true, true},
      {"still away", now + 1, {{true, 0}}, false, false},
      {"help was asked for", 0, {{false, 0}, {true, 3}}, false, true},
      {"loaded, by the player or friends", 0, {{false, 0}, {true, 1}, {true, 4}, {true, 5}}, false, false},
      {"all loaded by friends", 0, {{true, 4}, {true, 5}}, true, true},
      {"at sea with all", now + 1, {{true, 1}, {true, 1}}, false, false},
  };
  for (const auto& c : kCases) {
    ws::UserOrderInfo order({.finishtime = c.finishTime});
    for (const Slot& slot : c.slots) {
      // The first slot asks for wheat and later ones for coins, so each kind can be held or short
      // by itself. Someone with 12 wheat is asked for 12 when it should be held and for 13 when it
      // should not.
      const int item = order.slots_size() ? kCoinKey : kWheat;
      *order.add_slots() = ws::OrderSlotInfo(
          {.itemid = item, .itemnum = player.GetItemNum(item) + !slot.isHeld, .state = slot.state});
    }
    EXPECT_EQ(OrderBoard::OrderIsSend(order), c.plane) << c.what;
    EXPECT_EQ(OrderSigns::HasWork(order), c.ship) << c.what;
  }
}

TEST_F(BubbleModuleTest, TheTradingPostShowsAnOrderUntilThereIsNone) {
  Enter();
  const Uid uid = First(kFreightStation);
  LookAt(Building(uid));
  std::vector<Uid> told;
  // The subscription is kept in a variable so that it lasts for the whole test and hears both
  // changes below.
  const Subscription listening =
      Subscribe<RefreshOrderInfoForAssetUpdata>([&](const auto& event) { told.push_back(event.uid); });
  bubbles.SetBuildStateBubble(uid, BuildState::BuildComplete, BubbleTip::kReady, false);
  test.Frame();
  EXPECT_TRUE(person.Sees("BubbleOrderStatePrefab"));
  album.Add("bubble-order");

  // An empty push means that no orders are left. The sign must be gone without a frame being
  // played, and over the whole test listeners have heard two events, both for this station.
  GameManager::OrderManager().OnPushAllOrderInfo({});
  EXPECT_FALSE(person.Sees("BubbleOrderStatePrefab"));
  EXPECT_EQ(told, std::vector({uid, uid}));
}

TEST_F(BubbleModuleTest, AWorkshopShowsEachReadyProductOnce) {
  const Uid uid = Stand(kBakery, kMeadow);
  test.server.realm.Do([&] {
    server::BeginProduction(ServerPlayer(), uid);
    const auto ready = [](int slot, int item) {
      return ProductSlot{
          .slotId = slot, .itemId = item, .state = SlotStatus::Complete, .productId = 900 + slot};
    };
    // Bread lies in two slots with different product ids, so the three products must be merged by
    // item: two icons, bread first and egg second.
    server::EditProduct(ServerPlayer(), uid).output = {ready(0, kBread), ready(1, kEgg), ready(2, kBread)};
  });
  Enter();
  const auto* bubble = bubbles.Get<BubbleProductStatePrefab>(LookAt(Building(uid)));
  ASSERT_TRUE(bubble);
  album.Add("bubble-products");
  ASSERT_EQ(bubble->Content->Count(), 2);
  ASSERT_TRUE(bubble->Content[1]) << "there is room for the second";
  EXPECT_EQ(bubble->Content[0]->icon->sprite, ItemArt::GetItemSprite(kBread));
  EXPECT_EQ(bubble->Content[1]->icon->sprite, ItemArt::GetItemSprite(kEgg));
  // The bubble has to widen for its second icon, or the icon would stick out at the right edge.
  EXPECT_LE(Shown(*bubble->Content[1]).Right(), Shown(*bubble).Right());
}

// --- Taps ---

TEST_F(BubbleModuleTest, AnIdleWorkshopSaysSoWhereItsSignHasNoRoom) {
  const Uid uid = Stand(kBakery, kMeadow);
  test.server.realm.Do([&] {
    server::BeginProduction(ServerPlayer(), uid);
    server::EditProduct(ServerPlayer(), uid).output = {
        {.itemId = kBread, .state = SlotStatus::Complete, .productId = 900}};
  });
  Enter();
  const Object& bakery = LookAt(Building(uid));
  const auto* sign = bubbles.Get<BubbleProductStatePrefab>(bakery);
  ASSERT_TRUE(sign);
  // The mark's object is there in both states, so the test asks whether anything under it is
  // drawn.
  const auto sleeps = [&] { return !bakery.Find("IdleMark")->GetAllInChildren<Drawable>().empty(); };
  test.Play(0.5);
  EXPECT_TRUE(sign->IsSeen());
  EXPECT_FALSE(sleeps());
  // Covering the sign takes its room while the bread stays ready. The sign and the sleeping mark
  // change places: one of them tells about the workshop, not both.
  Box::Of(person.Find("settingBtn"))->MoveTo(Shown(*sign).Center());
  test.Play(0.5);
  album.Add("sign-without-room");
  EXPECT_FALSE(sign->IsSeen());
  EXPECT_TRUE(sleeps());
}

TEST_F(BubbleModuleTest, ATapOnASignWithoutButtonsIsForItsThingAndNotForWhatLiesBehind) {
  Enter();
  const int now = int(test.clock.Utc());
  const Ref sign = bubbles.Create<BubbleTime>(LookAt(Building(First(kProductStash))));
  sign->ShowBubbleTime(now, now + 1000);
  test.Play(1);
  const Rect place = Shown(*sign);
  // Two pixels below the sign's upper edge, as far from the building as the sign reaches. What
  // lies behind it there need not be the warehouse, yet the warehouse's dialog must open.
  person.TapAt({place.Center().x, place.Top() - 2});
  test.Play(1);
  EXPECT_TRUE(person.Sees("StashDialog"));
}

TEST_F(BubbleModuleTest, ATapOnTheFairysWordsClosesNothingThatTheyExplain) {
  Enter();
  Soil& soil = *Soil::GetSoils().front();
  LookAt(*soil.object);
  const auto* fairy = Construction::InstantiateAngle(
      soil.object->Position(), {.key = "GuideTypeForHarvestNew", .confType = SoftGuideType::NewGuide},
      nullptr);
  test.Play(1);
  PlantPanel::ShowFrame(soil);
  test.Play(1);
  ASSERT_TRUE(person.Sees("PlantPanel"));
  // The words lie outside the panel, so a tap on them could pass for a touch beside it and close
  // it. The panel must still be open a second later.
  person.TapAt(Box::Of(BubbleGuideTip::On(*fairy->object)->textBubbleObj)->OnScreen().Center());
  test.Play(1);
  EXPECT_TRUE(person.Sees("PlantPanel"));
}

// Starts the farm at level 20, so that more kinds of signs are likely to be found. The level is
// fixed in the constructor because the test framework creates a fixture without arguments.
class SignsTest : public testing::Test, protected Farm {
 protected:
  SignsTest() : Farm(Level{20}) {}
};

TEST_F(SignsTest, WhateverWearsASignWithAButtonTakesTapsItself) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  int signs = 0;
  for (const auto& scene : engine::Run::Get<engine::World>().Scenes()) {
    for (Object* root : scene->Roots()) {
      root->ForEach<BubblePrefabBase>(
          [&](const BubblePrefabBase* sign) {
            // Signs without a target or without a button are passed over. Returning true lets the
            // walk through the scene go on.
            if (!sign->Target() || !sign->object->GetInChildren<Button>(true)) return true;
            ++signs;
            // The selectable part may sit on the target itself or on one of its parents.
            EXPECT_TRUE(sign->Target()->GetInParent<SelectableBase>())
                << sign->object->name << " over " << sign->Target()->name;
            return true;
          },
          true);
    }
  }
  // Guards against a walk that finds nothing, in which case the checks inside would pass without
  // having been made.
  EXPECT_GT(signs, 3);
}

}  // namespace
}  // namespace game
