// The view of the island, moved by real fingers and a real mouse, and judged by what is seen.
#include <gtest/gtest.h>

#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

using Fingers = std::array<Vec2, 2>;

// Most tests note a point of the ground with Ground(), move fingers or the mouse, and look with
// OnScreen() where that point has gone. `home` is the place looked at after the start, and Away()
// measures from there.
class CameraTest : public testing::Test, protected Farm {
 protected:
  using Farm::Farm;
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
    window = engine::Run::Get<Canvases>().Window();
    middle = window / 2.f;
    home = camera.FinalOffset();
    // Bubbles would catch the fingers.
    GameManager::BubbleModule().DisableAllBuildingBubbleObject();
  }
  // If the ray misses the floor, the test fails but goes on with the origin.
  static Vec3 Ground(Vec2 at) {
    Vec3 place(0);
    EXPECT_TRUE(PlayerControlsMouse::RaycastFloor(at, place));
    return place;
  }
  // Two fingers, each `pixels` away from the middle, on a line that is turned counter-clockwise.
  Fingers Apart(float pixels, float degrees = 0) const {
    // Apart(100) puts the fingers 100 pixels left and right of the middle, so the gap between them
    // is 200.
    const Vec2 half = pixels * Vec2(std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees)));
    return {middle - half, middle + half};
  }
  // A frame follows each event. Events that have to share a frame must go to Input directly.
  void Push(InputEvent::Kind kind, int finger, Vec2 at) {
    engine::Run::Get<Input>().Push(InputEvent::Finger(kind, finger, at));
    test.Frame();
  }
  float Away() const { return glm::distance(camera.FinalOffset(), home); }

  CameraPerspective& camera = engine::Run::Get<CameraPerspective>();
  Vec2 window{0}, middle{0};
  Vec3 home{0};
};

// Many plots join to one field.
class LargeFieldCameraTest : public CameraTest {
 protected:
  LargeFieldCameraTest() : CameraTest(Level{30}) {}
};

TEST_F(CameraTest, TheGroundStaysUnderWhatDragsIt) {
  const Vec2 from = middle + Vec2(-150, -100), to = middle + Vec2(150, 60);
  const std::string_view slow = "slow finger";
  const std::pair<std::string_view, std::function<void(Person&)>> ways[] = {
      {"finger", [&](Person& p) { p.DragAt(from, to); }},
      {slow, [&](Person& p) { p.DragAt(from, to, 5); }},
      {"left button", [&](Person& p) { p.DragMouse(MouseButton::Left, from, to); }},
      {"middle button", [&](Person& p) { p.DragMouse(MouseButton::Middle, from, to); }}};
  for (const auto& [name, drag] : ways) {
    SCOPED_TRACE(name);
    LookAt(home);
    const Vec3 held = Ground(from);
    // The ground has to be under the goal in some frame of the drag. Looking just at the end would
    // not do, since a thrown view has moved on by then.
    bool wasThere = false;
    Person watched([&](double) {
      test.Frame();
      wasThere |= glm::distance(OnScreen(held), to) < 1;
    });
    drag(watched);
    EXPECT_TRUE(wasThere);

    // A view that was thrown glides on the same way, and comes to rest.
    test.Play(2.5);
    const Vec2 rest = OnScreen(held);
    // The way travelled after the release, measured along the direction of the drag: positive when
    // the view glides on, negative when it slides back.
    const float glided = glm::dot(rest - to, glm::normalize(to - from));
    EXPECT_THAT(glided, name == slow ? testing::Matcher<float>(testing::Lt(3)) : testing::Gt(10));
    test.Play(0.5);
    EXPECT_LT(glm::distance(OnScreen(held), rest), 0.1f);
    EXPECT_FALSE(camera.GetCameraMove());
  }
}

TEST_F(CameraTest, AQuickSwipeMovesTheIslandAlikeHoweverSlowTheFrames) {
  const Vec2 from = middle + Vec2(200, -60), to = middle + Vec2(-100, -60);
  constexpr int kReports = 12;  // of the finger, a hundredth of a second apart
  std::vector<float> thrown;
  for (const int inFrame : {2, 4, 7, 12, 20}) {
    // The second value shifts the reports by half a frame, so that the finger also comes down in
    // the middle of one.
    for (const int before : {0, inFrame / 2}) {  // when it comes down, the frame is as old
      SCOPED_TRACE(fmt::format("{} in a frame, from {}", inFrame, before));
      LookAt(home);
      const Vec3 held = Ground(from);
      for (int report = 0; report <= kReports; ++report) {
        const auto kind = report == 0          ? InputEvent::Kind::FingerDown
                          : report == kReports ? InputEvent::Kind::FingerUp
                                               : InputEvent::Kind::FingerMove;
        const Vec2 at = glm::mix(from, to, float(report) / kReports);
        engine::Run::Get<Input>().Push(InputEvent::Finger(kind, 0, at));
        // With 4 in a frame and 2 before, the frames end after reports 1, 5, 9 and 12. With 20 in
        // a frame and none before, the whole swipe falls into a single frame. The last report
        // always ends one.
        if (report == kReports || (before + report + 1) % inFrame == 0)
          engine::Run::Get<engine::Engine>().Step(inFrame * 0.01);
      }
      // Even when press, moves and release come together, no part of the way may be lost.
      EXPECT_LT(glm::distance(OnScreen(held), to), 1);
      test.Play(2.5);
      // The swipe goes to the left, so what has glided on lies left of its goal and the difference
      // is positive.
      const float glided = to.x - OnScreen(held).x;
      EXPECT_GT(glided, 100);
      // Longer frames don't tell how quick it was.
      if (inFrame < 10) thrown.push_back(glided);
    }
  }
  const auto [least, most] = std::ranges::minmax(thrown);
  // Six throws are compared, from frames of 2, 4 and 7 reports, each with two starts.
  EXPECT_LT(most, 1.5f * least) << testing::PrintToString(thrown);
}

TEST_F(CameraTest, WhoPullsAtASignMovesTheIslandAllTheWay) {
  Canvas* signs = Canvas::Create("Signs");
  // The sign lies exactly under the finger, so the press begins on a button of the scene and not
  // on open ground.
  signs->isOfScene = true;
  Object* sign = Object::Create("sign", signs->object);
  sign->Add<Box>()->SetSize({60, 60});
  Box::Of(sign)->MoveTo(middle);
  sign->Add<Button>();
  test.Play(1);
  const Vec3 held = Ground(middle);
  Push(InputEvent::Kind::FingerDown, 0, middle);
  Push(InputEvent::Kind::FingerMove, 0, middle + Vec2(200, 0));
  // The whole 200 pixels count, including those that were needed to tell a pull from a tap.
  EXPECT_LT(glm::distance(OnScreen(held), middle + Vec2(200, 0)), 1);
}

TEST_F(CameraTest, ATremblingFingerMovesNothing) {
  person.DragAt(middle + Vec2(0, -200), middle + Vec2(4, -200));
  test.Play(1);
  EXPECT_EQ(Away(), 0);
}

TEST_F(CameraTest, TwoPressesInASlowFrameAreNoDragFromOneToTheOther) {
  const Vec2 first = middle + Vec2(-200, -100), second = middle + Vec2(200, -100);
  using enum InputEvent::Kind;
  // All three events carry the same finger number. Taken for one movement, they would drag the
  // island by 400 pixels.
  for (const auto& [kind, at] : {std::pair(FingerDown, first), {FingerUp, first}, {FingerDown, second}})
    engine::Run::Get<Input>().Push(InputEvent::Finger(kind, 0, at));
  test.Frame();
  test.Frame();
  Push(FingerUp, 0, second);
  test.Play(1);
  EXPECT_EQ(Away(), 0);
}

TEST_F(CameraTest, PinchAndWheelZoomWithinLimits) {
  const float first = camera.FinalDistance(), yaw = camera.PitchAndYaw().y;
  // The line between real fingers wobbles.
  person.MoveTwoFingers([&](float t) { return Apart(100 + 100 * t, 5 * t); });
  EXPECT_NEAR(camera.FinalDistance(), first / 2, 0.01);
  EXPECT_EQ(camera.PitchAndYaw().y, yaw);
  person.MoveTwoFingers([&](float t) { return Apart(200 - 100 * t); });
  EXPECT_NEAR(camera.FinalDistance(), first, 0.01);
  EXPECT_LT(Away(), 0.01);

  const auto turn = [&](float notches) {
    person.TurnWheel(middle, notches);
    test.Play(0.5);
    return camera.FinalDistance();
  };
  EXPECT_NEAR(turn(1), first * 0.9, 0.01);
  // Thirty notches of 0.9 each would leave about 4% of the distance, so the nearer limit is
  // reached. As many the other way lead to the farther one.
  EXPECT_NEAR(turn(30), camera.Distances().x, 1e-3);
  EXPECT_NEAR(turn(-30), camera.Distances().y, 1e-3);
}

TEST_F(CameraTest, TheWheelLeavesWhatIsUnderThePointerWhereItIs) {
  const Vec2 at = middle + Vec2(300, -150);
  const Vec3 aimedAt = Ground(at);
  person.TurnWheel(at, 3);
  test.Play(1);
  EXPECT_LT(glm::distance(OnScreen(aimedAt), at), 3);
}

TEST_F(CameraTest, AFieldInFullViewStaysWhereItIsWhenItIsTapped) {
  const Object& field = *Soil::GetSoils().front()->object;
  // The field is a little off the middle and the camera already has its target distance, so a tap
  // gives no reason to move. That is why the positions are compared exactly.
  LookAt(field.Position() + Vec3(4, 0, 0));
  camera.SetPositionByDistance(CameraPerspective::kTargetDistance);
  test.Frame();
  const Vec2 before = OnScreen(field);
  person.TapAt(before);
  test.Play(1.5);
  EXPECT_EQ(OnScreen(field), before);
}

// The hand is on its way to where it has seen the plots before the tap.
TEST_F(CameraTest, AFieldAtTheEdgeMovesNoFurtherThanItMust) {
  const Object& field = *Soil::GetSoils().front()->object;
  for (const Vec2 edge : {Vec2(0.35f, 0.88f), {0.5f, 0.88f}}) {
    SCOPED_TRACE(fmt::format("{} {}", edge.x, edge.y));
    LookAt(field.Position());
    camera.SetPositionByDistance(CameraPerspective::kTargetDistance);
    test.Frame();
    // The view is shifted by the ground between the middle and the edge, which brings the field to
    // that edge. Both points must be measured at the final distance, hence the distance and the
    // frame before it.
    LookAt(field.Position() + Ground(middle) - Ground(edge * window));
    test.Play(1);
    const Vec2 before = OnScreen(field);
    person.TapAt(before);
    test.Play(1.5);
    EXPECT_TRUE(GameManager::UIModule().GetTopUIFrame());
    // Some movement is allowed, as the strip may need room, but no more than an eighth of the
    // height of the window.
    EXPECT_LT(glm::distance(OnScreen(field), before), window.y / 8);
    GameManager::UIModule().CloseAllUIFrames();
    test.Play(1);
  }
}

TEST_F(CameraTest, TheStripOfSeedsHidesNoneOfTheFieldThatItIsFor) {
  const auto isLower = [this](const Soil* a, const Soil* b) {
    return OnScreen(*a->object).y < OnScreen(*b->object).y;
  };
  const auto plots = Soil::GetSoils();
  const Soil &low = **std::ranges::min_element(plots, isLower),
             &high = **std::ranges::max_element(plots, isLower);
  // The view goes beyond the upper plot by the extent of the field, so the field lies in the lower
  // half, where the strip comes up.
  LookAt(high.object->Position() + (high.object->Position() - low.object->Position()));
  person.TapAt(OnScreen(*high.object));
  test.Play(1.5);
  const UIFrame* strip = GameManager::UIModule().GetTopUIFrame();
  ASSERT_TRUE(strip);
  const Object* panel = person.Find(strip->object->name + "/maskBg");
  album.Add("camera-strip");
  // The two lower corners of the lowest plot are checked, one unit to each side of its center and
  // one towards the viewer.
  for (const float side : {-1.f, 1.f})
    EXPECT_GT(OnScreen(low.object->Position() + Vec3(side, 0, -1)).y, Box::Of(panel)->OnScreen().Top());
}

TEST_F(CameraTest, TheStripOfSeedsHidesNoneOfALongField) {
  constexpr float kCell = 2;
  const auto plots = Soil::GetSoils();
  // The direction on the ground that leads straight down the screen, found from two points 100
  // pixels apart.
  const Vec3 down = glm::normalize(Ground(middle - Vec2(0, 100)) - Ground(middle));
  // The plots form a row down the screen: the first at home, the second 2 units below it, the
  // third 4, and so on.
  for (size_t i = 0; i < plots.size(); ++i) plots[i]->object->SetPosition(home + down * (kCell * float(i)));
  LookAt(home + down * kCell);
  person.TapAt(OnScreen(*plots.front()->object));
  test.Play(1.5);
  const UIFrame* strip = GameManager::UIModule().GetTopUIFrame();
  ASSERT_TRUE(strip);
  album.Add("camera-strip-long");
  const float top = Box::Of(person.Find(strip->object->name + "/maskBg"))->OnScreen().Top();
  // Both ends must fit between the strip and the upper edge, so moving the field up is not enough
  // if its top leaves the window.
  EXPECT_GT(OnScreen(*plots.back()->object).y, top);
  EXPECT_LT(OnScreen(*plots.front()->object).y, window.y);
}

TEST_F(CameraTest, ATapOnAPlotBringsAllOfItsFieldIntoView) {
  constexpr float kCell = 2;
  const auto plots = Soil::GetSoils();
  for (const Vec2 side : {Vec2(1, 0), {-1, 0}}) {
    SCOPED_TRACE(fmt::format("{} {}", side.x, side.y));
    LookAt(home);
    // A quarter of the window from the middle. The first plot can be tapped there, and the others
    // run on outwards from it.
    const Vec3 atEdge = Ground(middle + 0.25f * side * window);
    const Vec3 away = glm::normalize(atEdge - Ground(middle));
    for (size_t i = 0; i < plots.size(); ++i)
      plots[i]->object->SetPosition(atEdge + away * (kCell * float(i)));
    test.Frame();
    const auto isSeen = [this](const Soil* plot) {
      return Rect{0, 0, window.x, window.y}.Contains(OnScreen(*plot->object));
    };
    // If all plots were in view before the tap, the test would prove nothing.
    ASSERT_FALSE(std::ranges::all_of(plots, isSeen));
    person.TapAt(OnScreen(*plots.front()->object));
    test.Play(1.5);
    EXPECT_TRUE(GameManager::UIModule().GetTopUIFrame());
    EXPECT_TRUE(std::ranges::all_of(plots, isSeen));
    GameManager::UIModule().CloseAllUIFrames();
    test.Play(1);
  }
}

TEST_F(LargeFieldCameraTest, ATappedPlotStaysInSightHoweverNearItIs) {
  constexpr float kNearest = 22;
  for (const Soil* plot : Soil::GetSoils()) {
    const Vec3 place = plot->object->Position();
    SCOPED_TRACE(fmt::format("{} {}", place.x, place.z));
    // With no seconds to take, the camera is at its place at once and starts each round this
    // close.
    camera.FocusCameraOnGameObject(place, {.distance = kNearest, .seconds = 0});
    test.Frame();
    camera.FocusOnPlot(*plot->object);
    test.Play(1);
    // Just the plot itself is demanded here, not its whole field, which may not fit into so near a
    // view.
    const Vec2 seen = OnScreen(place);
    EXPECT_TRUE((Rect{0, 0, window.x, window.y}.Contains(seen))) << seen.x << " " << seen.y;
  }
}

TEST_F(CameraTest, WhoIsLedToAPlotSeesAllOfItsField) {
  for (const Soil* plot : Soil::GetSoils()) {
    LookAt(Vec3(0));
    camera.FocusCameraOnGameObject(*plot->object, {});
    // The second request follows at once, while the first has not moved the camera yet, and its
    // result is what counts.
    camera.FocusOnPlot(*plot->object);
    test.Play(1);
    for (const Soil* other : Soil::GetSoils()) {
      // Plots more than 3 units away are not asked for. The plot itself, at distance 0, is.
      if (glm::distance(other->object->Position(), plot->object->Position()) > 3) continue;
      const Vec2 seen = OnScreen(*other->object) / window;
      // In parts of the window, x must lie between 0.1 and 0.9 and y between 0.3 and 0.9, so the
      // lower 30% stay free.
      EXPECT_TRUE((Rect{0.1f, 0.3f, 0.8f, 0.6f}.Contains(seen))) << seen.x << " " << seen.y;
    }
  }
}

TEST_F(CameraTest, TheIslandTurnsWithTwoFingersAndWithTheRightButton) {
  const Vec3 right = Ground(middle + Vec2(200, 0));
  const float yaw = camera.PitchAndYaw().y;
  person.MoveTwoFingers([&](float t) { return Apart(200, 90 * t); });
  // The amount is checked without its sign. The direction follows from the screen: what was on the
  // right must end up above the middle.
  EXPECT_NEAR(std::abs(camera.PitchAndYaw().y - yaw), 90, 0.1);
  EXPECT_NEAR(OnScreen(right).x, middle.x, 1);
  EXPECT_GT(OnScreen(right).y, middle.y + 50) << "it goes up with the right finger";

  const Vec2 below = middle - Vec2(0, 200);
  const Vec3 near = Ground(below);
  person.DragMouse(MouseButton::Right, below, below + Vec2(120, 0));
  EXPECT_GT(OnScreen(near).x, below.x + 50) << "what is in front goes with the mouse";
  // Both turns go around the middle, so the place that is looked at stays the same.
  EXPECT_LT(Away(), 0.01);
}

TEST_F(CameraTest, TwoFingersTiltItWithinLimits) {
  // Both fingers go up or down together by `pixels`, with the gap unchanged. The result is the
  // pitch after that.
  const auto push = [&](float pixels) {
    person.MoveTwoFingers([&](float t) {
      return Fingers{middle + Vec2(-100, pixels * t), middle + Vec2(100, pixels * t)};
    });
    return camera.PitchAndYaw().x;
  };
  const float first = camera.PitchAndYaw().x;
  // Fingers going down make the view steeper. Further pushes must end exactly at 75, and those
  // upwards at 35.
  EXPECT_GT(push(-100), first + 5);
  push(-400);
  EXPECT_EQ(push(-400), 75);
  push(400);
  EXPECT_EQ(push(400), 35);

  camera.SetIslandMode();
  const Vec2 angles = camera.PitchAndYaw();
  const float distance = camera.FinalDistance();
  // In island mode the tilt starts from 35, so this push would have room to change it. The next
  // gesture turns and pinches at once, and just the pinch may have an effect.
  push(-100);
  person.MoveTwoFingers([&](float t) { return Apart(100 + 50 * t, 90 * t); });
  EXPECT_EQ(camera.PitchAndYaw(), angles);
  EXPECT_LT(camera.FinalDistance(), distance);
}

TEST_F(CameraTest, NothingJumpsWhenFingersComeAndGo) {
  using enum InputEvent::Kind;
  const auto [left, right] = Apart(200);
  const float distance = camera.FinalDistance();
  Push(FingerDown, 0, left);
  Push(FingerDown, 1, right);
  // The finger that stays is 400 pixels from the one that left. The view must not follow this
  // change of the touched point.
  Push(FingerUp, 0, left);
  // One finger lifts and another comes down within a frame.
  engine::Run::Get<Input>().Push(InputEvent::Finger(FingerUp, 1, right));
  Push(FingerDown, 0, left);
  Push(FingerUp, 0, left);
  EXPECT_EQ(Away(), 0);
  EXPECT_EQ(camera.FinalDistance(), distance);
}

TEST_F(CameraTest, WhatBeginsOnTheInterfaceOrALockedCameraMovesNothing) {
  const float distance = camera.FinalDistance();
  const Vec2 angles = camera.PitchAndYaw();
  // Each kind of gesture starts at `at`. Since the results are compared with the values from the
  // beginning, a small shift by any of them would show.
  const auto tryAllFrom = [&](Vec2 at) {
    person.DragAt(at, middle);
    for (const MouseButton button : {MouseButton::Left, MouseButton::Middle, MouseButton::Right})
      person.DragMouse(button, at, middle);
    person.TurnWheel(at, 1);
    // The second finger comes down 9 pixels above the first, so both begin on the same thing.
    person.MoveTwoFingers([&](float t) { return Fingers{glm::mix(at, middle, t), at + Vec2(-20 * t, 9)}; });
    test.Play(1);
    EXPECT_EQ(Away(), 0);
    EXPECT_EQ(camera.FinalDistance(), distance);
    EXPECT_EQ(camera.PitchAndYaw(), angles);
  };
  // The button must have its final place before its center is read.
  engine::Run::Get<LayoutQueue>().Run();
  tryAllFrom(Box::Of(person.Find("craftBtn"))->OnScreen().Center());
  person.PressBack();  // the finger that stayed on the button has opened the store
  test.Play(1);

  Hold still = engine::Run::Get<TheCamera>().SetCameraStatic();
  tryAllFrom(middle + Vec2(300, 0));
  // The hold has to end here. Otherwise it would keep the camera still in the last part, where the
  // window alone has to do so.
  still.End();

  ASSERT_TRUE(person.Tap("levelButton"));
  test.Play(1);
  tryAllFrom(middle + Vec2(100, 0));
}

TEST_F(CameraTest, AllLandCanBeReachedButNotTheOpenSea) {
  std::vector<Vec3> shore = {places::kPierHead, places::kCove};
  for (const Vec2 corner : places::kLawn) shore.push_back(places::At(corner.x, corner.y));
  // The margin is 100 pixels on each side, so a place at the very edge of the window doesn't count
  // as reached.
  const Rect screen{100, 100, window.x - 200, window.y - 200};
  for (const Vec3 place : shore) {
    LookAt(place);
    // This leaves time for a view that has gone too far to be drawn back. The place must still be
    // on the screen after it.
    test.Play(2);
    EXPECT_TRUE(screen.Contains(OnScreen(place))) << place.x << " " << place.z;
  }

  for (const Vec2 way : {Vec2(400, 0), Vec2(-400, 0), Vec2(0, 300), Vec2(0, -300)}) {
    LookAt(home);
    // Eight quick swipes of 800 pixels sideways, or 600 up or down, push against the limit.
    for (int i = 0; i < 8; ++i) person.DragAt(middle - way, middle + way, 0.2);
    test.Play(3);
    // The view must have moved a good way, or land in sight would say nothing about the limit.
    EXPECT_GT(Away(), 15);
    EXPECT_TRUE(std::ranges::any_of(shore, [&](Vec3 place) { return screen.Contains(OnScreen(place)); }))
        << way.x << " " << way.y;
  }
}

TEST_F(CameraTest, TheViewOfAFieldByTheSeaIsNotTakenBack) {
  Object& field = *Soil::GetSoils().front()->object;
  for (const Vec2 corner : places::kLawn) {
    field.SetPosition(places::At(corner.x, corner.y));
    LookAt(home);
    test.Play(1);
    camera.FocusOnPlot(field);
    while (camera.GetCameraMove()) test.Frame();
    // The place where the flight has ended. In the second that follows, the limit at the shore
    // must not pull the view away from it.
    const Vec3 led = camera.FinalOffset();
    test.Play(1);
    EXPECT_LT(glm::distance(camera.FinalOffset(), led), 0.1f) << corner.x << " " << corner.y;
  }
}

TEST_F(CameraTest, AFocusFollowsItsTarget) {
  Object* walker = Object::Create("walker");
  walker->SetPosition(home + Vec3(10, 0, 0));
  int arrivals = 0;
  camera.FocusCameraOnGameObject(*walker, {.distance = 30, .onComplete = [&] { ++arrivals; }});
  test.Play(0.3);
  // The target moves in mid-flight. The camera must arrive at its new place, but without the 2
  // units of height.
  walker->SetPosition(home + Vec3(0, 2, 8));
  EXPECT_TRUE(camera.GetCameraMove());
  test.Play(1);
  EXPECT_LT(glm::distance(camera.FinalOffset(), home + Vec3(0, 0, 8)), 0.001);
  EXPECT_EQ(camera.FinalDistance(), 30);
  EXPECT_EQ(arrivals, 1);

  camera.FocusCameraOnGameObject(*walker, {.distance = 30, .onComplete = [&] { ++arrivals; }});
  // A request for what is already in view starts no flight and doesn't call onComplete, so the
  // count stays at 1.
  EXPECT_FALSE(camera.GetCameraMove()) << "it is there already";
  EXPECT_EQ(arrivals, 1);
}

TEST_F(CameraTest, AFlightIsSoftAndLongerTheFartherItGoes) {
  constexpr float kFrame = 0.05f;
  float last = 0;
  // The ways must grow from round to round, since each flight is compared with the one before.
  for (const float away : {2.f, 12.f, 25.f}) {
    LookAt(home);
    camera.SetPositionByDistance(38);
    // The distance is kept as it is, so the time depends on the way over the ground alone.
    camera.FocusCameraOnGameObject(home + Vec3(away, 0, 0), {.distance = camera.FinalDistance()});
    float seconds = 0, fastest = 0;
    for (Vec3 before = camera.FinalOffset(); camera.GetCameraMove(); seconds += kFrame) {
      test.Frame();
      // The exchange stores the new place in `before` and returns the old one, so each pass
      // measures the way of one frame.
      fastest =
          std::max(fastest, glm::distance(before, std::exchange(before, camera.FinalOffset())) / kFrame);
    }
    EXPECT_GT(seconds, last);
    // The highest speed must stay below twice the average. For 25 units in 0.8 seconds the average
    // is about 31 a second, so the peak must be under 62.5.
    EXPECT_LT(fastest, 2 * away / seconds) << "it doesn't leap";
    last = seconds;
  }
  EXPECT_GT(last, 0.6);
  EXPECT_LT(last, 0.9);
}

TEST_F(CameraTest, WhoTouchesTheSceneTakesTheCameraOver) {
  for (const auto& touch : std::initializer_list<std::function<void()>>{
           [&] { person.TurnWheel(middle, 1); }, [&] { person.DragAt(middle, middle + Vec2(200, 0)); },
           [&] { person.TapAt(middle); }}) {
    LookAt(home);
    camera.FocusCameraOnGameObject(home + Vec3(30, 0, 0), {.distance = camera.FinalDistance()});
    // The flight is still under way when the touch comes.
    test.Play(0.2);
    touch();
    EXPECT_FALSE(camera.GetCameraMove());
    test.Play(3);
    // The goal was 30 away, so a flight that was taken up again would end beyond this limit.
    EXPECT_LT(Away(), 25);
  }
}

TEST_F(CameraTest, APlaceInTheAirComesToTheMiddle) {
  const Vec3 overhead = home + Vec3(6, 5, 4);
  camera.FocusCameraOnGameObject(overhead, {.distance = 40});
  test.Play(1.1);
  EXPECT_LT(glm::distance(OnScreen(overhead), middle), 1);
  // The distance of 40 counts from the place in the air, not from the ground under it.
  EXPECT_NEAR(glm::distance(camera.GetPose().Position(), overhead), 40, 0.01);
}

TEST_F(CameraTest, OfTwoMovesTheLaterOneCountsAndBothAreTold) {
  int arrivals = 0;
  camera.FocusCameraOnGameObject(home + Vec3(10, 0, 0), {.seconds = 2, .onComplete = [&] { ++arrivals; }});
  test.Play(0.5);
  // A distance of 5 is nearer than allowed, so the camera has to stop at its lower limit,
  // Distances().x.
  camera.FocusCameraOnGameObject(home - Vec3(5, 0, 0),
                                 {.distance = 5, .seconds = 0.5, .onComplete = [&] { ++arrivals; }});
  // The turn is asked for during the flight, and both must reach their goals.
  camera.RotaryCamera(45, 99, true);
  test.Play(0.7);
  EXPECT_EQ(camera.FinalDistance(), camera.Distances().x);
  EXPECT_EQ(camera.PitchAndYaw(), Vec2(45, 99));
  const Vec3 rest = camera.FinalOffset();
  // By now 2.7 seconds have passed since the first request, which wanted 2. Had it gone on in
  // secret, the view would have moved towards +10.
  test.Play(1.5);
  EXPECT_LT(glm::distance(camera.FinalOffset(), rest), 0.5);
  EXPECT_LT(camera.FinalOffset().x, home.x);
  // The move that was replaced reports its end as well, so nobody who waits for it is left
  // waiting.
  EXPECT_EQ(arrivals, 2);
}

}  // namespace
}  // namespace game
