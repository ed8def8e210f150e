// What fingers do to the things on the island: taps, long presses, and moving what has been picked up.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "game/art/land/HomeLand.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/player/LastDeed.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/friends.pb.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/TheGame.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/VisitedIsland.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/VisitHomeModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

using InputEvent::Kind::FingerDown, InputEvent::Kind::FingerMove, InputEvent::Kind::FingerUp;

// Sends fingers and mouse buttons to the island and checks what they pick, tap, pick up or move.
// Push hands over one event and plays one frame, while tests about slow frames push several events
// before a frame or give them an age. The subscription made in SetUp fills taps with whatever the
// pointer reports as tapped, and PickAt asks what would be taken without causing a tap. Held()
// reads what the editor carries. Show moves the view, so screen places are worked out after it and
// not before.
class FarmTouchTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
    watch_ =
        pointer.onClickSelectable.Subscribe([this](Vec3, SelectableBase* picked) { taps.push_back(picked); });
  }
  // Shows the first building of this kind in the middle of the screen, and returns it.
  Object& Show(int unitId) {
    // at(0) throws when the farm has no such unit, so a test ends there instead of going on with
    // nothing.
    auto& map = engine::Run::Get<BuildDataManager>();
    Object& unit = *map.GetConstruction(map.GetUnits(unitId).at(0)->uid)->object;
    LookAt(unit.Position());
    return unit;
  }
  void Push(InputEvent::Kind kind, Vec2 at, int finger = 0) {
    engine::Run::Get<Input>().Push(InputEvent::Finger(kind, finger, at));
    test.Frame();
  }
  // The thing that a finger at this place would take.
  const Object* PickAt(Vec2 at) {
    Push(FingerDown, at);
    // Has to be read while the finger is down.
    const SelectableBase* picked = pointer.GetCurSelectObject();
    Push(FingerDown, Vec2(900, 300), 1);  // a second finger: a tap would open a window
    engine::Run::Get<Input>().ReleaseAll();
    test.Frame();
    return picked ? picked->object : nullptr;
  }
  Vec2 Over(IVec3 cell) const { return OnScreen(GridUtil::GetCellPositionFromGridCellIndex(cell)); }
  // Needs an open editor with something selected in it, as neither step is checked.
  static Craftable& Held() { return GameManager::UIModule().FindFrame<BuildEdit>()->selectObject->Craft(); }
  static Vec3 View() { return engine::Run::Get<TheCamera>().ViewCenter(); }
  void TakeHouseFromStore() {
    // Starts as the store would, without its windows. The wait lets the editor and the view settle
    // before places are measured.
    engine::Run::Get<BuildManager>().StartBuilding(kFarmhouse, BuildUseType::Normal);
    test.Play(1.5);
  }

  PlayerControlsMouse& pointer = engine::Run::Get<PlayerControlsMouse>();
  std::vector<SelectableBase*> taps;

 private:
  // Declared after taps, so that it is destroyed first and its callback can't write into a list
  // that is gone.
  Subscription watch_;
};

// --- Taps ---

TEST_F(FarmTouchTest, WhatIsLetGoInItsPlaceIsATap) {
  const Vec2 at = OnScreen(Show(kTree));
  // One finger rests on the tree, and the other slides away from it by 9 pixels for each unit of
  // t.
  const auto pinch = [&](float t) { return std::array{at, at + Vec2(100 + 9 * t, 0)}; };
  // The first finger never moves and is lifted last. It is still no tap, because a second one was
  // down in between.
  const auto oneFingerFirst = [&] {
    Push(FingerDown, at);
    Push(FingerDown, at + Vec2(100, 0), 1);
    Push(FingerUp, at + Vec2(100, 0), 1);
    Push(FingerUp, at);
  };
  struct Case {
    const char* name;
    std::function<void()> touch;
    size_t taps;
  };
  // The cases enclose the limits: a slip of 14 pixels is still a tap and 16 is a drag, half a
  // second is still a tap and 0.7 is a long press. Going 30 pixels away and back stays a drag, so
  // the farthest point counts and not only the last.
  for (const Case& c : {Case{"tap", [&] { person.HoldAt(at, 0.1); }, 1},
                        {"pinch after a tap", [&] { person.MoveTwoFingers(pinch); }, 0},
                        {"second finger", oneFingerFirst, 0},
                        {"click", [&] { person.DragMouse(MouseButton::Left, at, at, 0); }, 1},
                        {"right click", [&] { person.DragMouse(MouseButton::Right, at, at, 0); }, 0},
                        {"slow tap", [&] { person.HoldAt(at, 0.5); }, 1},
                        {"slow tap that slips", [&] { person.DragAt(at, at + Vec2(14, 0), 0.4); }, 1},
                        {"drag", [&] { person.DragAt(at, at + Vec2(16, 0), 0); }, 0},
                        {"drag there and back",
                         [&] {
                           person.DragAlong({at, at + Vec2(30, 0), at}, 0);
                         },
                         0},
                        {"long press", [&] { person.HoldAt(at, 0.7); }, 0}}) {
    taps.clear();
    // The tap of an earlier case can leave a bubble over the tree, which would take the next
    // touch.
    GameManager::BubbleModule().DisableAllBuildingBubbleObject();
    c.touch();
    EXPECT_EQ(taps.size(), c.taps) << c.name;
  }
}

// A thing whose tap throws, to show that the pointer still finishes the press. Its rank lets it
// win against the tree that it stands in.
class BrokenThing : public SelectableBase {
 public:
  TapRank Rank() const override { return TapRank::Figure; }

 protected:
  void OnShortClickEvent() override { throw std::runtime_error("broken"); }
};

TEST_F(FarmTouchTest, APressEndsAlsoWhereItsTapFails) {
  Object* thing = Object::Create("thing");
  thing->SetPosition(Show(kTree).Position());
  thing->Add<BoxCollider>(Vec3(3));
  thing->Add<BrokenThing>();
  test.Play(1);
  int releases = 0, steps = 0;
  const Subscription released = pointer.onRelease.Subscribe([&](Vec3) { ++releases; });
  // Announced beforehand, since this failure is meant to be reported.
  test.critic.Expect("a tap on the island failed");
  person.HoldAt(OnScreen(*thing), 0.1);
  // The tap was passed on once and the release came once, although the handler threw in between.
  EXPECT_EQ(std::pair(taps.size(), releases), std::pair(size_t(1), 1));
  // Subscribed after the finger has gone. A press that was still open would report movement during
  // the next second.
  const Subscription moves = pointer.onMoving.Subscribe([&](Vec3) { ++steps; });
  test.Play(1);
  EXPECT_EQ(steps, 0);
}

TEST_F(FarmTouchTest, ASlowTapIsForWhatWasThereBeforeASignCame) {
  const Vec2 at = OnScreen(Show(kTree));
  Push(FingerDown, at);
  // Longer than a quick tap, but too short to pick the tree up.
  test.Play(0.3);
  Canvas* signs = Canvas::Create("Signs");
  signs->isOfScene = true;
  int clicks = 0;
  Object* sign = Object::Create("sign", signs->object);
  // Covers the whole canvas, so the finger is certain to lift over the sign.
  sign->Add<Box>()->Stretch();
  sign->Add<Button>()->onClick.Add([&] { ++clicks; });
  test.Frame();
  Push(FingerUp, at);
  // The place of the press decides, not what lies there at the release.
  EXPECT_EQ(std::pair(taps.size(), clicks), std::pair(size_t(1), 0));
}

TEST_F(FarmTouchTest, APressIsAsLongAsItWasHoweverSlowTheFrames) {
  const Vec2 at = OnScreen(Show(kTree));
  const auto frame = [&](InputEvent::Kind kind, double age) {
    InputEvent event = InputEvent::Finger(kind, 0, at);
    // How long before its frame the event happened. The length of a press must come from this and
    // not from the number of frames.
    event.age = age;
    engine::Run::Get<Input>().Push(event);
    engine::Run::Get<Engine>().Step(1);
  };
  // Pressed 0.04 seconds before the first frame and released 0.9 before the next, which is one
  // second later: 0.04 + 1 - 0.9 = 0.14 seconds.
  frame(FingerDown, 0.04);
  frame(FingerUp, 0.9);
  EXPECT_EQ(taps.size(), 1u) << "140 ms";
  // Here it is 0.7 + 1 - 0 = 1.7 seconds, which is a long press, so the number of taps stays at
  // one.
  frame(FingerDown, 0.7);
  frame(FingerUp, 0);
  EXPECT_EQ(taps.size(), 1u) << "picked up";
}

TEST_F(FarmTouchTest, TheSecondOfTwoQuickClicksStaysWithTheButtonThatTheFirstOneCloses) {
  const Vec2 at = OnScreen(Show(kTree));
  Canvas* view = Canvas::Create("View");
  Object* cover = Object::Create("button", view->object);
  cover->Add<Box>()->Stretch();
  // The button closes its own view, so from the second click on only the tree is left at this
  // place.
  cover->Add<Button>()->onClick.Add([&] { view->object->SetActive(false); });
  test.Play(0.5);
  const auto click = [&] {
    // Down and up arrive in the same frame, the hardest case for telling what was met.
    for (const bool down : {true, false}) engine::Run::Get<Input>().Push(InputEvent::Mouse(at, down));
    test.Frame();
    EXPECT_FALSE(view->object->ActiveSelf());
    return taps.size();
  };
  // The first click closes the view. The second follows at once and the third half a second later,
  // and neither may reach the tree.
  for (const double wait : {0., 0., 0.5}) {
    test.Play(wait);
    EXPECT_EQ(click(), 0u) << "nobody has noticed the tree yet";
  }
  test.Play(1.2);
  // After a longer pause the same click is meant for the tree. taps was never cleared, so this is
  // the first one of the whole test.
  EXPECT_EQ(click(), 1u);
}

TEST_F(FarmTouchTest, InSlowFramesEachTapIsForWhatItMet) {
  // 150 pixels away, well outside the button, which reaches 30 pixels from its middle.
  const Vec2 at = OnScreen(Show(kTree)), beside = at + Vec2(0, 150);
  Canvas* view = Canvas::Create("View");
  Object* button = Object::Create("button", view->object);
  button->Add<Box>()->SetSize({60, 60});
  Box::Of(button)->MoveTo(at);
  button->Add<Button>()->onClick.Add([&] { view->object->SetActive(false); });
  struct Step {
    Vec2 where;
    // endsFrame tells whether a frame is played after this event or the next one joins it.
    bool down, endsFrame;
  };
  // In the first way, the release beside the button shares a frame with the press on it. In the
  // second, both taps fall into a single frame, the button's first.
  const std::vector<Step> ways[] = {
      {{beside, true, true}, {beside, false, false}, {at, true, true}, {at, false, true}},
      {{at, true, false}, {at, false, false}, {beside, true, false}, {beside, false, true}},
  };
  for (const std::vector<Step>& way : ways) {
    taps.clear();
    // The button has closed the view in the round before.
    view->object->SetActive(true);
    test.Play(1);
    for (const Step& step : way) {
      engine::Run::Get<Input>().Push(InputEvent::Mouse(step.where, step.down));
      if (step.endsFrame) test.Frame();
    }
    EXPECT_FALSE(view->object->ActiveSelf());
    EXPECT_EQ(taps.size(), 1u) << "the one beside, and not the tree behind the button";
  }
}

TEST_F(FarmTouchTest, AButtonTakesTwoQuickTapsForOneHoweverSlowTheFrames) {
  int clicks = 0;
  Object* button = Object::Create("button", Canvas::Create("View")->object);
  button->Add<Box>()->Stretch();
  button->Add<Button>()->onClick.Add([&] { ++clicks; });
  test.Frame();
  // Press and release get the same age, and then one frame of half a second is played.
  const auto tap = [](double age) {
    for (const auto kind : {FingerDown, FingerUp}) {
      InputEvent event = InputEvent::Finger(kind, 0, {600, 300});
      event.age = age;
      engine::Run::Get<Input>().Push(event);
    }
    engine::Run::Get<Engine>().Step(0.5);
  };
  // The second tap is 0.5 - 0.4 = 0.1 seconds after the first, and counts as the same one. The
  // third comes 0.4 + 0.5 - 0.1 = 0.8 seconds after the second and is a new click.
  tap(0);
  tap(0.4);
  EXPECT_EQ(clicks, 1);
  tap(0.1);
  EXPECT_EQ(clicks, 2);
}

TEST_F(FarmTouchTest, TheBackKeyIsForTheWindowThatHasComeOverABubble) {
  person.TapAt(OnScreen(Show(kTree)));
  ASSERT_TRUE(person.WaitFor("BubbleBuildShowPerfab"));
  BuildStoreDialog::ShowDialog();
  ASSERT_TRUE(person.WaitFor("BuildStoreDialog"));
  test.Play(1);
  // Closes only the uppermost window. The bubble has been there longer and waits for the next
  // press.
  person.PressBack();
  test.Play(1);
  EXPECT_FALSE(person.Sees("BuildStoreDialog"));
  EXPECT_TRUE(person.Sees("BubbleBuildShowPerfab"));
  person.PressBack();
  test.Play(1);
  EXPECT_FALSE(person.Sees("BubbleBuildShowPerfab"));
  // The second press was used up by the bubble, so it must not also ask about leaving the game.
  EXPECT_FALSE(person.Sees("QuitGameDialog"));
}

TEST_F(FarmTouchTest, ATapMeansWhatIsSeenThere) {
  Object& barn = Show(kProductStash);
  const Bounds box = barn.Get<Collider>()->GetBounds();
  const auto pickAt = [&](Vec3 place) { return PickAt(OnScreen(place)); };
  // A bubble over the barn would be picked instead of it.
  GameManager::BubbleModule().DisableAllBuildingBubbleObject();
  EXPECT_EQ(pickAt(box.Center()), &barn);
  // A point just inside the upper corner of the bounding box. The box contains it, the building
  // doesn't, so picking by the box alone would fail here.
  EXPECT_NE(pickAt({box.min.x + 0.2f, box.max.y - 0.2f, box.max.z - 0.2f}), &barn)
      << "the air over its eaves";

  // A gift box counts even from behind, and a figure before that.
  const Vec3 hidden = box.Center() + engine::Run::Get<TheCamera>().GetCamera()->Forward() * 1.f;
  Object* gift = Construction::InstantiateGiftBox(hidden - Vec3(0, 0.3f, 0), {})->object;
  test.Frame();
  EXPECT_EQ(pickAt(hidden), gift);
  // A gift that is switched off must not be picked either, so the barn is met again.
  TheGame::ShowOrHideGiftObj(false);
  EXPECT_EQ(pickAt(hidden), &barn);
  // Brought back, so that the figure has to win against both the gift and the barn.
  TheGame::ShowOrHideGiftObj(true);
  Object* figure = Object::Create("figure");
  figure->SetPosition(hidden);
  figure->Add<BallCollider>(0.1f);
  struct Figure : SelectableBase {
    TapRank Rank() const override { return TapRank::Figure; }
  };
  figure->Add<Figure>();
  test.Frame();
  EXPECT_EQ(pickAt(hidden), figure);
}

TEST_F(FarmTouchTest, WhoStandsInAFieldDoesntTakeTheTapsOfThoseAtWork) {
  // Counts as a figure, which normally goes before what it stands on.
  struct Passer : SelectableBase {
    SelectableType SelectType() const override { return SelectableType::Npc; }
    TapRank Rank() const override { return TapRank::Figure; }
  };
  const Object& plot = Show(kPlowland);
  Object* passer = Object::Create("passer");
  passer->SetPosition(plot.Position());
  passer->Add<BoxCollider>(Vec3(1));
  passer->Add<Passer>();
  test.Frame();
  EXPECT_EQ(PickAt(OnScreen(plot)), passer);
  // Notes that the player has just done something. For a while the field goes before the passer.
  engine::Run::Get<LastDeed>().Note();
  const Object* picked = PickAt(OnScreen(plot));
  // What is picked may be a part of the plot, so its ancestry is checked and not its identity.
  EXPECT_TRUE(picked && picked->IsChildOf(&plot));
  // 11 seconds without a deed are enough for the passer to be tapped again.
  test.Play(11);
  EXPECT_EQ(PickAt(OnScreen(plot)), passer);
}

TEST_F(FarmTouchTest, WhatBelongsToTheIslandSaysItsName) {
  std::vector<std::string> said;
  // Collects the tips as they are sent, so the order is checked as well and no tip has to be on
  // the screen still.
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said.push_back(tip.Message.Str()); });
  for (const char* model : {"fountain", "windmill"}) {
    // Landmarks are no units of the map. They are parts of the island's model and are found there
    // by name.
    const Object* landmark = engine::Run::Get<World>().FindByType<HomeLand>()->object->Find(model);
    const Vec3 middle = landmark->Get<Collider>()->GetBounds().Center();
    LookAt(middle);
    test.Play(1);
    person.HoldAt(OnScreen(middle), 1);  // nothing can be picked up here, so the finger may rest
    test.Play(0.5);
  }
  EXPECT_EQ(said, (std::vector<std::string>{"Fountain", "Windmill"}));
}

TEST_F(FarmTouchTest, AStallCanBeTappedBetweenItsPosts) {
  const Object& stall = Show(kFreightStation);
  const Bounds box = stall.Get<Collider>()->GetBounds();
  GameManager::BubbleModule().DisableAllBuildingBubbleObject();
  // The scan runs from the middle of the upper edge down to the foot, so it crosses the open space
  // between the posts.
  const Vec2 top = OnScreen({box.Center().x, box.max.y, box.Center().z}), foot = OnScreen(stall);
  int seen = 0, missed = 0;
  // Goes down in steps of 6 pixels, with a press of its own at each.
  for (Vec2 at = top; at.y > foot.y; at.y -= 6) {
    const bool isStall = PickAt(at) == &stall;
    seen += isStall;
    missed += seen && !isStall;  // above the awning, before the first hit, there is only air
  }
  // Guards the check below: a line that never met the stall would have missed nothing.
  EXPECT_GT(seen, 10);
  EXPECT_EQ(missed, 0);
}

TEST_F(FarmTouchTest, EveryBuildingOfAFeatureAnswers) {
  const auto tap = [&](int unitId) {
    // Gives the tip of the building before time to go, so that its text isn't read again.
    test.Play(4);
    // Calls the click directly, so nothing that stands in front of a building can take it.
    Show(unitId).Get<Selectable>()->OnShortClick();
    test.Play(0.3);
    return person.Read("TipManager/textDescrip");
  };
  // The building, the text that its tip uses, and the level that the text has to name.
  const std::tuple<int, const char*, int> gates[] = {{2305, "building_unlocklevel", 4},
                                                     {2405, "building_unlocklevel", 8},
                                                     {6405, "building_unlocklevel", 9},
                                                     {12505, "building_unlocklevel", 8},
                                                     {12705, "building_unlocklevel", 7},
                                                     {12905, "building_unlocklevel", 10},
                                                     {27805, "unlock_lv", 11}};
  // The tip begins with the building's name and a colon, so only the end is compared.
  for (const auto& [unitId, text, level] : gates)
    EXPECT_THAT(tap(unitId), testing::EndsWith(": " + LanguageHelper::Format(text, level).Str())) << unitId;
  // One tip is written out in full. The loop takes both sides from the same texts and wouldn't
  // notice a wrong wording.
  EXPECT_EQ(tap(6405), "Harbor: Opens at level 9");
}

// --- Long presses ---

TEST_F(FarmTouchTest, ALongPressFillsARingAndPicksUp) {
  const Vec2 at = OnScreen(Show(kBakery).Position() + Vec3(0, 1, 0));
  // 0.4 seconds are enough for the ring to show, but not for picking up.
  const auto pressAWhile = [&] {
    Push(FingerDown, at);
    test.Play(0.4);
    ASSERT_TRUE(person.Sees("FillLongState"));
  };
  // Plays on past the end of a long press before it looks, so a press that was only delayed would
  // be found too.
  const auto expectNothingPickedUp = [&](Vec2 finger) {
    test.Play(1);
    EXPECT_FALSE(person.Sees("FillLongState") || person.Sees("BuildEdit"));
    Push(FingerUp, finger);
  };
  pressAWhile();
  album.Add("longpress");
  // A second finger ends the press for good, even when it leaves at once and the first one stays.
  Push(FingerDown, at + Vec2(200, 0), 1);
  Push(FingerUp, at + Vec2(200, 0), 1);
  expectNothingPickedUp(at);
  pressAWhile();
  // 16 pixels make the press a drag, which ends the ring.
  Push(FingerMove, at + Vec2(16, 0));
  expectNothingPickedUp(at + Vec2(16, 0));

  // The same finger drags it on, and the view stays.
  pressAWhile();
  // Together with the 0.4 seconds before, the finger has now been down for 0.7, and the bakery is
  // picked up.
  test.Play(0.3);
  ASSERT_TRUE(person.Sees("BuildEdit"));
  const IVec3 cell = Held().Cell(), there = cell + IVec3(0, 0, -5);
  const Vec3 view = View();
  // 15 pixels are not yet a drag, so the bakery keeps its cell.
  Push(FingerMove, at + Vec2(15, 0));
  EXPECT_EQ(Held().Cell(), cell) << "a trembling finger";
  Push(FingerMove, Over(there));
  Push(FingerUp, Over(there));
  test.Play(1);
  EXPECT_EQ(Held().Cell(), there);
  // The cell on record and the place where the object stands have to agree.
  EXPECT_EQ(GridUtil::GetCellIndexFromWorldPosition(Held().object->Position()), there);
  EXPECT_EQ(View(), view);
  // The camera was kept still for the drag and must be free again once the finger has gone.
  EXPECT_FALSE(engine::Run::Get<TheCamera>().GetCameraStatic());
}

TEST_F(FarmTouchTest, WhatHasToStaySaysSo) {
  const Vec2 at = OnScreen(Show(2305).Position() + Vec3(0, 1, 0));
  Push(FingerDown, at);
  test.Play(0.5);
  // After half a second neither ring nor tip is there: a building that can't be moved must not
  // promise it by a ring.
  EXPECT_FALSE(person.Sees("TipManager/textDescrip") || person.Sees("FillLongState"));
  // At 0.65 seconds the long press is complete and the tip tells why nothing happens. Lifting the
  // finger then is no tap.
  test.Play(0.15);
  Push(FingerUp, at);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), LanguageHelper::Text("building_immobile_toast").Str());
  EXPECT_FALSE(person.Sees("BuildEdit"));
  EXPECT_TRUE(taps.empty());
}

// --- Placing ---

TEST_F(FarmTouchTest, ANewHouseIsDraggedOrTappedToItsPlace) {
  TakeHouseFromStore();
  const IVec3 first = Held().Cell();
  const Vec3 view = View();
  person.TapAt(Over(first + IVec3(-4, 0, -2)));
  EXPECT_EQ(Held().Cell(), first + IVec3(-4, 0, -2)) << "the very first tap";
  person.DragAt(Over(Held().Cell()), Over(first + IVec3(2, 0, 0)));
  EXPECT_EQ(Held().Cell(), first + IVec3(2, 0, 0));
  // Seen from the camera, the roof lies in front of ground farther back. The tap has to count for
  // the house and not send it to that ground.
  person.TapAt(OnScreen(Held().object->Position() + Vec3(0, 3, 0)));
  EXPECT_EQ(Held().Cell(), first + IVec3(2, 0, 0)) << "a tap on its roof";
  album.Add("dragged");
  person.DragMouse(MouseButton::Left, Over(Held().Cell()), Over(first));
  EXPECT_EQ(Held().Cell(), first);
  EXPECT_EQ(View(), view);
  // The house follows the finger to its last place, also when the finger lifts within the same slow frame.
  Input& input = engine::Run::Get<Input>();
  // Movement and button arrive in one frame. The house must follow the movement before the release
  // ends the drag.
  const auto go = [&](bool down, IVec3 cell) {
    input.Push(InputEvent::Move(Over(cell)));
    input.Push(InputEvent::Mouse(Over(cell), down));
    test.Frame();
  };
  go(true, first);
  go(false, first + IVec3(-8, 0, -4));
  EXPECT_EQ(Held().Cell(), first + IVec3(-8, 0, -4));
  // Brings the house back, as the checks below expect it on its first cell.
  person.TapAt(Over(first));

  // A finger beside the house, or two fingers anywhere, move the view and not the house.
  const Vec2 on = OnScreen(*Held().object);
  const float distance = engine::Run::Get<CameraPerspective>().FinalDistance();
  // The first finger starts on the house, so this could begin as a drag of it. The second finger
  // has to turn it into a zoom.
  Push(FingerDown, on);
  // The fingers begin 200 pixels apart and spread by 60 for each unit of t, so the camera comes
  // closer.
  person.MoveTwoFingers([&](float t) { return std::array{on - Vec2(60 * t, 0), on + Vec2(200, 0)}; });
  EXPECT_LT(engine::Run::Get<CameraPerspective>().FinalDistance(), distance);
  person.DragAt(on + Vec2(500, 0), on + Vec2(500, 200));
  EXPECT_NE(View(), view);
  EXPECT_EQ(Held().Cell(), first);

  // However short the way is.
  for (const float way : {15, 40, 90}) {
    const Vec3 before = View();
    person.DragAt(on + Vec2(400, 0), on + Vec2(400, way));
    EXPECT_NE(View(), before) << way;
    EXPECT_EQ(Held().Cell(), first) << "after a drag of the island by " << way << " pixels";
  }

  // Who only looks round comes back to where they began, and that is no tap.
  const Vec2 ground = on + Vec2(300, 0);
  Push(FingerDown, ground);
  test.Frame();
  // Ends exactly where it began. If only the start and the end were compared, this would be a tap
  // on the ground, and the house would jump there.
  for (const float away : {60, 150, 60, 0}) {
    Push(FingerMove, ground + Vec2(0, away));
    test.Frame();
  }
  Push(FingerUp, ground);
  test.Frame();
  EXPECT_EQ(Held().Cell(), first);
}

TEST_F(FarmTouchTest, TheViewGoesAlongAtTheEdgeOfTheScreen) {
  TakeHouseFromStore();
  const Vec3 view = View(), right = engine::Run::Get<TheCamera>().GetFacingRight();
  // 50 pixels from the right edge, at the height of the house, so the view has a reason to move to
  // the right only.
  const Vec2 on = OnScreen(*Held().object), edge(engine::Run::Get<Canvases>().Window().x - 50, on.y);
  Push(FingerDown, on);
  Push(FingerMove, edge);
  test.Play(1);
  // The product with the camera's right keeps only the part of the movement in that direction.
  EXPECT_GT(glm::dot(View() - view, right), 5);
  // The finger rests while the view moves on, and the house has to stay near it instead of being
  // left behind.
  EXPECT_LT(glm::distance(OnScreen(*Held().object), edge), 250);
}

TEST_F(FarmTouchTest, WhatIsTappedInTheEditorDoesNotStickToTheFinger) {
  ASSERT_TRUE(person.Tap("editBtn"));
  const Vec2 at = OnScreen(Show(kBakery).Position() + Vec3(0, 1, 0));
  test.Play(0.5);
  // Selects the bakery and ends there. The next finger must not carry it on.
  person.TapAt(at);
  ASSERT_EQ(Held().unitId, kBakery);
  const IVec3 cell = Held().Cell();
  const Vec3 view = View();
  // Begins well below the bakery, on open ground, so it moves the view.
  person.DragAt(at + Vec2(0, -300), at + Vec2(300, -300));
  EXPECT_EQ(Held().Cell(), cell);
  EXPECT_NE(View(), view);
}

// --- Crops, and islands of others ---

TEST_F(FarmTouchTest, ACropGrowsInStagesByItself) {
  Soil& plot = *Soil::GetSoils().front();
  const int total = ItemInfo::GetItemBuildTimeById(kWheat);
  GameManager::BuildTimeManager().Make(plot.GetUid(), kWheat, 0);
  // Its end is set 100 seconds too late at first. The refresh below has to replace that time, or
  // the stages would come late.
  Plant& crop = *Plant::SimpleSpawn(kWheat, plot.GetUid(), DateUtil::NewDate() + total + 100, plot);
  EXPECT_EQ(crop.Stage(), GrowthStage::Seed);
  crop.RefreshFinishTimeAndState(DateUtil::NewDate() + total, false, true);
  const auto stageAfter = [&](double seconds) {
    test.clock.Step(seconds);
    test.Play(0.1);
    return crop.Stage();
  };
  // The stages change at a third of the time and at the end, tried shortly before and after each.
  // With a total of 60 seconds, the jumps lead to 18, 22, 57 and 61.
  EXPECT_EQ(stageAfter(total / 3.0 - 2), GrowthStage::Seed);
  EXPECT_EQ(stageAfter(4), GrowthStage::Growing);
  EXPECT_EQ(stageAfter(total * 2 / 3.0 - 5), GrowthStage::Growing);
  EXPECT_EQ(stageAfter(4), GrowthStage::Finished);
}

TEST_F(FarmTouchTest, AVisitedCropIsNotThePlayersOwnOfTheSameId) {
  // A copy, to compare with after the visit has added a plot of its own.
  const std::vector<Soil*> plots = Soil::GetSoils();
  const Uid uid = plots.front()->GetUid();
  engine::Run::Get<BuildManager>().PlantByNpc(*plots.front(), kWheat);
  test.Play(0.5);
  const Plant& own = *plots.front()->plant;
  const int64_t ripe = own.FinishTime();

  Soil& theirs =
      *Construction::SimpleSpawn(Object::Create("visit"), kPlowland, "1,0,10", 0)->object->Get<Soil>();
  // Bears the id of the player's own crop, but ripened a second ago, so any mix-up of the two
  // would show.
  Plant& crop = *Plant::SimpleSpawn(kWheat, uid, DateUtil::NewDate() - 1, theirs);
  EXPECT_EQ(Soil::GetSoils(), plots);
  EXPECT_EQ(Soil::GetSoils(OnIsland::Visited), std::vector{&theirs});
  EXPECT_TRUE(crop.CanHarvest(true));
  EXPECT_EQ(own.FinishTime(), ripe);
  // The ripe crop of the other island must not be announced as something that the player can
  // collect.
  EXPECT_EQ(GameManager::BuildTimeManager().GetFirstCompleteProduct().uid, 0);

  crop.HarvestServer();
  // Harvesting the visited crop must not remove the player's own one from the records, although
  // both have the same id.
  EXPECT_TRUE(engine::Run::Get<BuildDataManager>().GetSowedPlant(uid));
}

TEST_F(FarmTouchTest, AVisitedIslandIsBuiltFieldsFirstAndLeavesNothingBehind) {
  // The island contains one unit that the game doesn't know. It is reported and left out, and the
  // rest is still built.
  test.critic.Expect("unitID:987654");
  const auto island = std::make_shared<ws::GetFriendAssetResp>();
  // The id is 9000 + x, so a unit's column is enough to name it when something is sown on it.
  const auto add = [&](int unitId, int x) {
    *island->add_unitlist() =
        ws::Unit({.id = 9000 + x, .unitid = unitId, .gridpos = fmt::format("{},0,10", x)});
  };
  const auto sow = [&](int x, int itemId) {
    ws::UserProductInfo& product = *island->add_productlist();
    product.set_uniqueunitid(9000 + x);
    product.add_productinfo()->set_itemid(itemId);
  };
  for (int x = 10; x < 35; ++x) add(kTree, x);
  add(kPlowland, 1);
  add(kPlowland, 2);
  add(kTradingPost, 5);
  add(987654, 7);
  // Only this one gives a crop. Item 0 is nothing, 9010 is a tree and no field, and the last
  // entry, for 9002, names no product at all.
  sow(1, kWheat);
  sow(2, 0);
  sow(10, kWheat);
  island->add_productlist()->set_uniqueunitid(9002);

  const std::string own = OfClient();
  Object* root = Object::Create("PersonAsset");
  // Lives to the end of the test, so the visit isn't called off while the island is being built.
  StopScope visit;
  Forget(VisitedIsland::StartInitFriendAssetOnScene(island, root, visit.Token()));
  test.Frame();
  // The two fields come in the first frame. The crop hangs below its field and isn't counted here.
  EXPECT_EQ(root->Children().Count(), 2);
  ASSERT_EQ(root->GetAllInChildren<Plant>().size(), 1u);
  EXPECT_EQ(root->GetInChildren<Plant>()->Stage(), GrowthStage::Finished);
  test.Frame();
  // Ten more units in one frame: the work is spread, so that a large island doesn't hold up the
  // game.
  EXPECT_EQ(root->Children().Count(), 12);
  test.Play(1);
  // 25 trees, two fields and the trading post. The unknown unit is missing.
  EXPECT_EQ(root->Children().Count(), 28);
  EXPECT_EQ(root->GetAllInChildren<Collider>().size(), 29u) << "all of it answers taps, as does the crop";
  EXPECT_TRUE(GameManager::VisitHomeModule().isLoadComplete);

  root->Destroy();
  test.Frame();
  // Neither the visit nor its removal may change anything that belongs to the player.
  EXPECT_EQ(OfClient(), own);
}

}  // namespace
}  // namespace game
