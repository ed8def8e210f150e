/*
 * Plays with the widgets of the interface as a finger would and checks what they show and tell. A
 * test hangs its widgets on the fixture's canvas, touches them or calls them directly, and lets
 * time go by with Pass, which moves the clock, the world and the tweens together. What a widget
 * does at once is checked before Pass, and what it does by sliding or scaling after it. The tests
 * of pages add a view of their own that counts how often it is made, entered and reached.
 */
#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/scene/World.h"
#include "engine/ui/ViewBuilder.h"
#include "game/ui/general/AdjustScreenSafeArea.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/general/TabBarController.h"
#include "game/ui/general/TabButtonHub.h"
#include "game/ui/reddot/RedDotBind.h"
#include "game/ui/reddot/RedDotConst.h"
#include "game/ui/widgets/EditorOption.h"
#include "game/ui/widgets/RingProcess.h"
#include "game/ui/widgets/SlideList.h"
#include "game/ui/widgets/TogglePanel.h"
#include "tests/engine/ui/Touch.h"

namespace game {
namespace {

// Members are built in the order they are declared, so the Run exists before the canvas and the
// touch are made, and it goes last.
struct WidgetTest : testing::Test {
  engine::Run run;
  Canvas* canvas = Canvas::Create("ui");
  Touch touch;

  // Splits the time into 20 equal frames, so Pass(1) makes steps of 0.05 s. The clock moves first
  // so that the updates and tweens of a frame see its new time.
  void Pass(double seconds) {
    for (int i = 0; i < 20; ++i) {
      run.Get<Clock>().Step(seconds / 20);
      run.Get<World>().Update();
      run.Get<Tweens>().Step();
    }
  }
  // `at` is the corner of the widget, not its middle: one made at {0, 0} with the usual size is
  // hit at {50, 50} and ends at 100.
  template <class T>
  T* Make(Vec2 at, Vec2 size = {100, 100}) {
    Box* box = Box::Create("widget", canvas->object, size);
    box->Hang({0, 0}, at, size);
    return box->object->Add<T>();
  }
};

TEST_F(WidgetTest, AButtonTakesOneTapAtATimeAndComesBackToItsSize) {
  auto* button = Make<Button>({0, 0});
  auto* quick = Make<Button>({200, 0});
  quick->quickClick = true;
  int taps = 0, quickTaps = 0, sounds = 0;
  button->onClick.Add([&] { ++taps; });
  quick->onClick.Add([&] { ++quickTaps; });
  run.Get<ButtonPresses>().onUp.Add([&](Button&) { ++sounds; });
  // The second round comes 0.2 s after the first, too soon for the plain button but not for the
  // quick one. So onUp is heard 1 + 2 = 3 times.
  for (int i = 0; i < 2; ++i) {
    touch.Tap(button->object);
    touch.Tap(quick->object);
    Pass(0.2);
  }
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(quickTaps, 2);
  EXPECT_EQ(sounds, 3) << "a tap that doesn't count makes none";
  Pass(1);
  EXPECT_EQ(button->object->LocalScale(), Vec3(1));
}

TEST_F(WidgetTest, AButtonThatWasHeldComesBackToItsSize) {
  auto* button = Make<Button>({0, 0});
  touch.Press({50, 50});
  Pass(0.2);
  EXPECT_FLOAT_EQ(button->object->LocalScale().x, 0.9f);
  touch.Lift({50, 50});
  Pass(1);
  EXPECT_EQ(button->object->LocalScale(), Vec3(1));

  touch.Press({50, 50});
  Pass(0.2);
  // No time passes between hiding and the check, so the size has to be put back at once and not by
  // a tween, which would have no frames to run in.
  button->object->SetActive(false);
  EXPECT_EQ(button->object->LocalScale(), Vec3(1)) << "hidden under the finger";
}

TEST_F(WidgetTest, AButtonThatPulsesKeepsItsSize) {
  auto* button = Make<Button>({0, 0});
  // The tap comes while this tween has the button above its own size. Were that passing size taken
  // as the one to return to, the button would stay too big after Kill.
  Tween pulse = Tween::Scale(button->object, 1.2f, 0.5f, {.loops = Tween::kForever, .alternate = true});
  Pass(0.3);
  touch.Tap(button->object);
  pulse.Kill();
  Pass(1);
  EXPECT_EQ(button->object->LocalScale(), Vec3(1));
}

TEST_F(WidgetTest, AButtonStaysUnderAFingerAtItsEdge) {
  int taps = 0;
  Make<Button>({0, 0})->onClick.Add([&] { ++taps; });
  // Held, the button shrinks to 0.9 and is 90 high, so a finger at 98 may lie outside what is
  // drawn. The tap has to count all the same.
  touch.Press({50, 98});
  Pass(0.2);
  touch.Lift({50, 98});
  EXPECT_EQ(taps, 1);
  Pass(1);
  touch.Press({50, 98});
  Pass(0.2);
  // The finger ends 8 above where it went down and 6 past the edge, which still counts. Below, 116
  // is 18 away and doesn't.
  touch.Lift({50, 106});
  EXPECT_EQ(taps, 2) << "it has only rolled";
  Pass(1);
  touch.Press({50, 98});
  touch.Lift({50, 116});
  EXPECT_EQ(taps, 2) << "but not farther";
}

TEST_F(WidgetTest, AButtonWhoseWindowClosesUnderTheFingerIsNotPressed) {
  int taps = 0;
  auto* button = Make<Button>({0, 0});
  button->onClick.Add([&] { ++taps; });
  touch.Press({50, 50});
  // The group is added while the finger is down, so the button has to look again at the lift
  // whether it may be touched.
  button->object->Add<Group>()->takesTouches = false;
  Pass(0.1);
  touch.Lift({50, 50});
  EXPECT_EQ(taps, 0);
}

TEST_F(WidgetTest, ASecondTapDoesNotPassAButtonThatShrinksAway) {
  int taps = 0;
  Make<Button>({0, 0})->onClick.Add([&] { ++taps; });
  auto* above = Make<Button>({0, 0});
  // The higher order puts this button in front of the one at the same place, so it gets the first
  // tap.
  above->object->Add<Canvas>()->order = 1;
  Pass(1);
  above->onClick.Add([&] { Tween::Scale(above->object, 0, 0.5f); });
  touch.Tap({80, 50});
  Pass(0.35);
  // The shrinking takes 0.5 s and is still going on at 0.35 s. The tap must not fall through to
  // the button below, which gets its first one after two more seconds.
  touch.Tap({80, 50});
  EXPECT_EQ(taps, 0);
  Pass(2);
  touch.Tap({80, 50});
  EXPECT_EQ(taps, 1);
}

TEST_F(WidgetTest, AButtonInAListGivesWayOnlyToDragsInItsDirection) {
  auto* list = Make<ScrollView>({0, 0}, {400, 400});
  auto* button = Box::Create("button", list->object, {400, 400})->object->Add<Button>();
  int taps = 0;
  button->onClick.Add([&] { ++taps; });
  // The list scrolls up and down. A drag of 8 along it is still a tap and one of 15 is a scroll,
  // while 60 across it leaves the tap to the button.
  for (const auto& [way, counts] : {std::pair{Vec2(0, 8), 1}, {Vec2(0, 15), 0}, {Vec2(60, 0), 1}}) {
    taps = 0;
    touch.Drag({200, 200}, Vec2(200) + way);
    EXPECT_EQ(taps, counts) << way.x << "," << way.y;
    // A button passes over a second tap that comes too soon, so without this wait the next case
    // could fail for the wrong reason.
    Pass(1);
  }
}

TEST_F(WidgetTest, PanelsKeepClearOfTheEdgesOfWideScreens) {
  auto* panel = Make<AdjustScreenSafeArea>({0, 0});
  // The insets are four numbers in a string. On the 1600 x 1200 screen they change nothing. On the
  // wide one the fourth sets the top, 1 - 60 / 1200 = 0.95, and the second, 30, leaves the bottom
  // at 0. An empty string gives margins of 0.04, but four zeros give none.
  const struct {
    Vec2 screen;
    const char* insets;
    float left, top;
  } kCases[] = {{{1600, 1200}, "96,0,96,0", 0, 1},
                {{2400, 1200}, "", 0.04f, 1},
                {{2400, 1200}, "96,30,0,60", 0.035f, 0.95f},
                {{2400, 1200}, "0,0,0,0", 0, 1}};
  for (const auto& [screen, insets, left, top] : kCases) {
    run.Get<Canvases>().SetWindow(screen);
    Pass(0.1);
    panel->ApplySafeArea(insets);
    const Box& box = *Box::Of(panel->object);
    EXPECT_LT(glm::distance(box.AnchorMin(), Vec2(left, 0)), 1e-4) << insets;
    // The right edge mirrors the left one, even in the case where the insets of the two sides are
    // 96 and 0.
    EXPECT_LT(glm::distance(box.AnchorMax(), Vec2(1 - left, top)), 1e-4) << insets;
  }
}

TEST_F(WidgetTest, OfAPanelsTogglesTheTappedOneAloneIsChosen) {
  Object* panel = Make<TogglePanel>({0, 0}, {800, 400})->object;
  auto *first = run.Get<Views>().Open<ToggleButton>(panel),
       *second = run.Get<Views>().Open<ToggleButton>(panel);
  // Moved aside, because both toggles open at the same place and the later one would take the taps
  // meant for the first.
  Box::Of(second->object)->SetPosition({250, 0});
  touch.Tap(first->object);
  EXPECT_TRUE(first->selectGameObject->Active() && !first->unSelectGameObject->Active());
  touch.Tap(second->object);
  EXPECT_TRUE(second->selectGameObject->Active() && !first->selectGameObject->Active());

  auto* outside = run.Get<Views>().Open<ToggleButton>(canvas->object);
  // As a member, the outside toggle is switched off by the tap on the first. Once it has left the
  // group, the same tap leaves it chosen.
  for (const bool joins : {true, false}) {
    TogglePanel& group = *panel->Get<TogglePanel>();
    joins ? group.RegisterToggleItem(*outside) : group.UnRegisterToggleItem(*outside);
    outside->Select();
    touch.Tap(first->object);
    EXPECT_EQ(outside->selectGameObject->ActiveSelf(), !joins);
  }
}

TEST_F(WidgetTest, LongPressesAreToldWhileTheyLastAndOnTheirEnd) {
  auto* button = Make<UGMButton>({0, 0});
  std::string heard;
  button->onClick.Add([&] { heard += "click "; });
  button->onLongPress.Add([&] { heard += "press "; });
  button->onLongClick.Add([&] { heard += "long "; });
  // The time to hold lies between the two lengths tried: 0.4 s gives a click, 0.6 s gives a press
  // and then a long click, with no click besides.
  const auto hold = [&](double seconds) {
    const Vec2 at = Box::Of(button->object)->OnScreen().Center();
    touch.Press(at);
    Pass(seconds);
    touch.Lift(at);
    Pass(0.4);
  };
  hold(0.4);
  EXPECT_EQ(heard, "click ");
  hold(0.6);
  EXPECT_EQ(heard, "click press long ");
}

TEST_F(WidgetTest, ACountOfNewsLightsTheBadgesAboveIt) {
  // The path has to be set before RegisterRedDot, which ties the badge to that place in the tree.
  const auto badge = [&](std::string_view path) {
    auto* bind = run.Get<Views>().Open<RedDotBind>(canvas->object);
    bind->redDotPath = path;
    bind->RegisterRedDot();
    return bind->redDot->redCount.Get();
  };
  const Text* account = badge(RedDotConst::BindAccount);
  const Text* menu = badge(RedDotConst::GetPath(RedDotType::HomeTabMainMenu));
  // Writes a hidden badge as "-" and a lit one as its text in brackets, so "()" is a dot without a
  // number.
  const auto seen = [&] {
    const auto one = [](const Text* text) {
      return text->object->ActiveSelf() ? "(" + text->text + ")" : "-";
    };
    return one(account) + one(menu);
  };
  RedDotManager& tree = run.Get<RedDotManagerExt>().Manager;
  EXPECT_EQ(seen(), "--");
  tree.SetInvoke(RedDotConst::BindAccount, 1);
  EXPECT_EQ(seen(), "()()") << "a plain dot";
  // The mail lies under the menu but not under the account, so only the menu's badge changes. Its
  // count is past 99 and is shown as "99+".
  tree.SetInvoke(RedDotConst::MailEntry, 120);
  EXPECT_EQ(seen(), "()(99+)");
  tree.ResetData();
  EXPECT_EQ(seen(), "--");
}

TEST_F(WidgetTest, OptionsAreChosenAloneOrTogether) {
  for (bool many : {false, true}) {
    EditorOptionGroup* group = Make<EditorOptionGroup>({0, 0});
    group->multiSelect = many;
    std::vector<EditorOption*> options;
    for (int i = 0; i < 4; ++i) options.push_back(run.Get<Views>().Open<EditorOption>(canvas->object));
    std::vector<int> told;
    group->onValueChanged.Add([&](int value) { told.push_back(value); });
    // The start value is a set of bits when many may be chosen, so 0 means none; otherwise it is
    // an index, and none is -1. The listener is already there, so the counts below also show that
    // Register tells nothing.
    group->Register(options, many ? 0 : -1);
    for (int index : {0, 3, 0}) group->Select(index);
    // With many, the value has one bit per option: 0 gives 1, adding 3 gives 1 + 8 = 9, and
    // choosing 0 again takes it out and leaves 8. Alone, it is the index itself.
    EXPECT_EQ(told, many ? std::vector({1, 9, 8}) : std::vector({0, 3, 0}));
    group->Clear(true);
    EXPECT_EQ(told.size(), 3u);
  }
}

TEST_F(WidgetTest, TabsShowTheirContentAlone) {
  Object* hub = Box::Create("hub", canvas->object, {800, 600})->object;
  auto* tabs = hub->Add<TabButtonHubSample>();
  std::vector<TabContentSample*> contents;
  std::vector<TabButtonSample*> buttons;
  for (int i = 0; i < 3; ++i) {
    Box* tab = Box::Create("tab", hub, {100, 50});
    // Tabs are 100 wide and stand 120 apart, so a tap in the middle of one can't touch its
    // neighbour.
    tab->Hang({0, 1}, {float(i) * 120, 0}, {100, 50});
    buttons.push_back(tab->object->Add<TabButtonSample>());
    contents.push_back(Box::Create("content", hub)->object->Add<TabContentSample>());
  }
  tabs->Init();
  tabs->Select(0);
  touch.Tap(buttons[2]->object);
  EXPECT_EQ(tabs->SelectedIndex, 2);
  EXPECT_TRUE(buttons[2]->isOn && !buttons[0]->isOn);
  EXPECT_TRUE(contents[2]->object->ActiveSelf() && !contents[0]->object->ActiveSelf());
  // An index past the last tab turns the chosen one off, yet SelectedIndex keeps the last one that
  // was valid.
  tabs->Select(7);
  EXPECT_FALSE(buttons[2]->isOn || contents[2]->object->ActiveSelf());
  EXPECT_EQ(tabs->SelectedIndex, 2);
}

TEST_F(WidgetTest, TheChosenTabLiesInFrontAndAnUnseenContentMayGoOn) {
  Object* hub = Box::Create("hub", canvas->object, {800, 600})->object;
  auto* tabs = hub->Add<TabButtonHubSample>();
  // Nothing hands the two containers to the hub, so it has to find them itself, and it sets itself
  // up on the first Select, as Init isn't called here.
  Object* back = Box::Create("backContainer", hub)->object;
  Object* front = Box::Create("frontContainer", hub)->object;
  std::vector<TabButton2Sample*> buttons;
  std::vector<TabContentSample*> contents;
  for (int i = 0; i < 3; ++i) {
    buttons.push_back(Box::Create("tab", back)->object->Add<TabButton2Sample>());
    contents.push_back(Box::Create("content", hub)->object->Add<TabContentSample>());
    // The content then stays active when its tab is left, and is hidden through its Group instead,
    // with alpha 0 and no touches. That way its updates can go on.
    contents.back()->isGameObjectActive = false;
  }
  for (const int chosen : {1, 0, 2}) {
    tabs->Select(chosen);
    for (int i = 0; i < 3; ++i) {
      EXPECT_EQ(buttons[size_t(i)]->object->Parent(), i == chosen ? front : back) << chosen << i;
      const auto* group = contents[size_t(i)]->object->Get<Group>();
      EXPECT_TRUE(contents[size_t(i)]->object->Active() && group->takesTouches == (i == chosen));
      EXPECT_EQ(group->alpha, i == chosen ? 1 : 0);
    }
  }
}

TEST_F(WidgetTest, ATabsContentMayHaveTabsOfItsOwn) {
  // A hub with two tabs and two contents beneath it. The inner one is built inside a content of
  // the outer, so a hub that gathered all tabs below it would take the inner ones too.
  struct Tabs {
    explicit Tabs(Object* parent) : hub(Box::Create("hub", parent)->object->Add<TabButtonHubSample>()) {
      for (int i = 0; i < 2; ++i) {
        tabs[i] = Box::Create("tab", hub->object)->object->Add<TabButtonSample>();
        contents[i] = Box::Create("content", hub->object)->object->Add<TabContentSample>();
      }
    }
    TabButtonHubSample* hub;
    TabButtonSample* tabs[2];
    TabContentSample* contents[2];
  };
  const Tabs outer(canvas->object), inner(outer.contents[0]->object);
  inner.hub->Select(0);
  outer.hub->Select(1);
  EXPECT_TRUE(outer.tabs[1]->isOn && outer.contents[1]->object->ActiveSelf());
  // ActiveSelf and not Active: the content around the inner hub is hidden by now, but the inner
  // choice itself has to be kept.
  EXPECT_TRUE(inner.tabs[0]->isOn && inner.contents[0]->object->ActiveSelf());
}

TEST_F(WidgetTest, ACarouselMovesOneCardAtATime) {
  auto* list = run.Get<Views>().Open<SlideList>(canvas->object);
  list->moveDistance = 100;
  std::vector<SlidingNode*> cards;
  for (int i = 0; i < 4; ++i)
    cards.push_back(Box::Create("card", list->cardItemParent.Get())->object->Add<SlidingNode>());
  list->InitCardList(0, cards);
  // Four cards at a distance of 100 are centred, so the row starts at 3 * 100 / 2 = 150 and moves
  // 100 to the left per card.
  EXPECT_EQ(list->cardItemParent->LocalPosition().x, 150);
  EXPECT_FALSE(list->leftButton->object->ActiveSelf());
  EXPECT_EQ(cards[1]->object->LocalScale().x, 0.8f);

  // Two OnDrag calls in one drag, since a finger sends many and they may move the list by one card
  // at most.
  const auto drag = [&](float by) {
    PointerEvent event;
    event.position.x = by;
    list->OnBeginDrag(event);
    list->OnDrag(event);
    list->OnDrag(event);
  };
  drag(6);
  EXPECT_EQ(list->CurSelectIndex(), 0) << "there is no card before the first";
  drag(-6);
  EXPECT_EQ(list->CurSelectIndex(), 1);
  // The index changes as soon as a slide begins. Until the slide is over, further drags are passed
  // over, hence the waits of 0.6 s below.
  drag(-6);
  EXPECT_EQ(list->CurSelectIndex(), 1) << "it still moves";
  Pass(0.6);
  drag(-6);
  Pass(0.6);
  drag(-6);
  EXPECT_EQ(list->CurSelectIndex(), 3);
  EXPECT_FALSE(list->rightButton->object->ActiveSelf());
  Pass(0.6);
  EXPECT_EQ(cards[3]->object->LocalScale().x, 1);

  list->SetCurSelectIndex(1);
  // Set without a slide: 150 - 1 * 100 = 50 with no time passed.
  EXPECT_EQ(list->cardItemParent->LocalPosition().x, 50);
  list->ToggleCardItem(2);
  Pass(0.1);
  // Filling the list has to stop the slide begun by ToggleCardItem, or that slide would carry the
  // row away from 150 afterwards.
  list->InitCardList(0, cards);
  Pass(0.6);
  EXPECT_EQ(list->cardItemParent->LocalPosition().x, 150) << "filled anew while it moved";
}

TEST_F(WidgetTest, ARingRisesToItsTargetAndNeverCountsDown) {
  auto* ring = run.Get<Views>().Open<RingProcess>(canvas->object);
  ring->speed = 0.5f;
  ring->InitTargetProcess(50);
  ring->SetTargetProcess(80.9f);
  ring->Update();
  // One Update adds the speed in percent: 50 + 0.5 = 50.5, and amount is a hundredth of it.
  EXPECT_FLOAT_EQ(ring->mImage->amount, 0.505f);
  for (int i = 0; i < 100; ++i) ring->Update();
  // A hundred steps of 0.5 are more than the 30 still to go, so the ring has stopped at its
  // target. The fraction of 80.9 is dropped, which leaves 0.8.
  EXPECT_FLOAT_EQ(ring->mImage->amount, 0.8f);
  ring->SetTargetProcess(30);
  // A target below the present value is taken in a single step instead of being counted down to.
  ring->Update();
  EXPECT_FLOAT_EQ(ring->mImage->amount, 0.3f);
}

// --- Pages ---

int made = 0;  // how many pages there are so far

// Keeps a record of what the controller calls. `entered` follows EnterPage and ExitPage, and
// `arrivals` grows when a slide to the page has ended.
struct TestPage : TabPageBase {
  int PageType() const override { return 7; }
  void InitPage() override { ++made; }
  bool entered = false;
  void EnterPage(const std::any&) override { entered = true; }
  void ExitPage() override { entered = false; }
  int arrivals = 0;
  void PageAnimationEnd() override { ++arrivals; }
};
// Registers the page as a view, so that the controller can make it from the name "TestPage" given
// to Init.
VIEW(TestPage, TabPageBase)

TEST_F(WidgetTest, PagesAreMadeWhenTheyComeNear) {
  auto* pages = run.Get<Views>().Open<TabBarController>(canvas->object);
  // The counter is shared by the tests in this process, so it has to start from 0 here.
  made = 0;
  pages->Init(std::vector<std::string_view>(6, "TestPage"));
  EXPECT_EQ(made, 2);
  pages->SelectPageByIndex(3);
  // A page is made together with its neighbours: 0 and 1 at first, then 2, 3 and 4. Page 5 doesn't
  // exist yet.
  EXPECT_EQ(made, 5);
  auto* page = static_cast<TestPage*>(pages->Page(3));
  EXPECT_TRUE(page->entered && pages->IsCurrentPage(page));
  EXPECT_TRUE(pages->Page(0)->object->ActiveSelf()) << "until the slide has ended";
  Pass(0.5);
  EXPECT_FALSE(pages->Page(0)->object->ActiveSelf());
  EXPECT_EQ(pages->scrollRect->Offset().x, 3 * pages->scrollRect->PageWidth());
  // Leaving and entering the controller is passed on to the page that is current, without a change
  // of page.
  pages->ExitPage();
  EXPECT_FALSE(page->entered);
  pages->EnterPage();
  EXPECT_TRUE(page->entered);
}

TEST_F(WidgetTest, PagesThatWereLeftInAHurryAreHiddenToo) {
  auto* pages = run.Get<Views>().Open<TabBarController>(canvas->object);
  pages->Init(std::vector<std::string_view>(4, "TestPage"));
  pages->SelectPageByIndex(1);
  Pass(0.05);
  // Turns away after 0.05 s, before the slide to page 1 has ended. Page 1 never arrives, so hiding
  // pages can't hang on the arrival of each one.
  pages->SelectPageByIndex(2);
  Pass(0.2);
  // A finger stops the page just before its place, and lets go.
  pages->scrollRect->OnBeginDrag({});
  // The finger lets go where it went down, so the drag itself moves nothing and the page has to
  // settle on its place by itself.
  pages->scrollRect->OnEndDrag({});
  Pass(0.5);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(pages->Page(i)->object->ActiveSelf(), i == 2) << i;
  // The slide was broken off and taken up again, but the arrival may be told just once.
  EXPECT_EQ(static_cast<TestPage*>(pages->Page(2))->arrivals, 1);

  // Fewer pages than before, while page 2 is the current one: the controller has to go back to the
  // first page and its offset to 0.
  pages->Init(std::vector<std::string_view>(2, "TestPage"));
  EXPECT_TRUE(pages->Page(0)->object->ActiveSelf()) << "filled anew";
  EXPECT_EQ(pages->scrollRect->Offset().x, 0);
}

}  // namespace
}  // namespace game
