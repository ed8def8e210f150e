/*
 * Checks the canvas, its controls and the rules for when a press counts, with scripted fingers on
 * a clock that the tests advance themselves. CanvasTest builds a Run, one canvas and a Touch for
 * each test; SeenTest adds buttons that count their taps and measures how long after a change a
 * place takes them; PictureTest paints into a framebuffer and reads the pixels. The services come
 * from one Run, so taps, waits and pictures share its clock and input. The order of waits and
 * changes is therefore part of what is tested: what changes before a long wait has been seen, what
 * changes after it is new.
 */
#include "engine/animation/Tweens.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LastPicture.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Seen.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "tests/engine/ui/Touch.h"

namespace engine {
namespace {

class CanvasTest : public testing::Test {
 protected:
  // Puts a new box under `parent`, or straight under the fixture's canvas if there is none, adds a
  // T to its object and returns the T. The boxes share the name "made", so they can't be told
  // apart by name. Those made later under the same parent lie above the earlier ones, which
  // several tests rely on.
  template <class T>
  T* Make(Vec2 position, Vec2 size, Object* parent = nullptr) {
    Box* box = Box::Create("made", parent ? parent : canvas->object, size);
    box->SetPosition(position);
    return box->object->Add<T>();
  }
  Vec2 OnScreen(const Component* c) { return Box::Of(c->object)->OnScreen().Center(); }
  // Later than anybody who isn't sure that the last tap was taken.
  void TapLater(Vec2 at) {
    // The longest wait that these tests expect of a button is 1.5 seconds after the last tap, so
    // 1.6 is just beyond it.
    touch.Wait(1.6);
    touch.Tap(at);
  }

  // Has to stay the first member. Members are initialised in the order in which they are declared
  // and destroyed in reverse, so the canvas and the touch are made while the run exists, and the
  // touch goes before it.
  engine::Run run;
  Canvas* canvas = Canvas::Create("ui");
  Touch touch;
};

TEST_F(CanvasTest, AnchorsHoldThePlaceInEveryWindow) {
  Box* corner = Box::Create("corner", canvas->object);
  // Hangs from the top right corner: its right edge stays 20 canvas units from the window's side
  // and its top 10 below the upper edge.
  corner->Hang({1, 1}, {-20, -10}, {100, 50});
  Box* bar = Box::Create("bar", canvas->object);
  // The anchors span the whole width, so the size delta of -200 means "200 less than the parent",
  // while the 80 is a plain height because both anchors have the same y. With the pivot at the
  // bottom the bar stands on the window's lower edge.
  bar->SetAnchors({0, 0}, {1, 0});
  bar->SetPivot({0.5f, 0});
  bar->SetSizeDelta({-200, 80});
  Box* inBar = Box::Create("inBar", bar->object);
  inBar->Stretch(10, 10, 10, 10);

  for (Vec2 window : {Vec2(1920, 1080), Vec2(960, 540), Vec2(2400, 1080), Vec2(1080, 1920)}) {
    Run::Get<Canvases>().SetWindow(window);
    // The canvas is laid out for 1920 by 1080 and takes the smaller of the two ratios. At 1080 by
    // 1920 that is 0.5625, so the corner's margin of 20 becomes 11.25 pixels and the bar is 1080 -
    // 112.5 = 967.5 pixels wide.
    const float scale = std::min(window.x / 1920, window.y / 1080);
    EXPECT_NEAR(corner->OnScreen().Right(), window.x - 20 * scale, 0.01);
    EXPECT_NEAR(corner->OnScreen().Top(), window.y - 10 * scale, 0.01);
    EXPECT_NEAR(bar->OnScreen().width, window.x - 200 * scale, 0.01);
    EXPECT_NEAR(bar->OnScreen().y, 0, 0.01);
    // Size() is in canvas units, unlike OnScreen(), so the two margins of 10 are taken off without
    // the scale.
    EXPECT_NEAR(inBar->Size().x, bar->Size().x - 20, 0.01);
  }
}

TEST_F(CanvasTest, TheTopmostThingThatCatchesTouchesGetsTheClick) {
  int under = 0, over = 0;
  auto* below = Make<Button>({0, 0}, {200, 100});
  below->onClick.Add([&] { ++under; });
  auto* above = Make<Button>({50, 0}, {200, 100});
  above->onClick.Add([&] { ++over; });
  // The buttons are 200 wide with their centres 50 apart, so a point 40 to the right of the lower
  // one's centre lies on both.
  const Vec2 both = OnScreen(below) + Vec2(40, 0);

  TapLater(both);
  EXPECT_EQ(std::pair(under, over), std::pair(0, 1));

  above->interactable = false;  // still in the way
  TapLater(both);
  EXPECT_EQ(std::pair(under, over), std::pair(0, 1));

  // Unlike a button that isn't interactable, a group that takes no touches lets them through to
  // what lies below.
  auto* group = above->object->Add<Group>();
  group->takesTouches = false;
  TapLater(both);
  EXPECT_EQ(std::pair(under, over), std::pair(1, 1));

  // Made last, so it lies above both buttons. It has no click of its own, yet it catches the
  // touch, and neither count moves.
  Make<Blocker>({0, 0}, {500, 500});
  TapLater(both);
  EXPECT_EQ(std::pair(under, over), std::pair(1, 1));

  // A canvas of a higher order lies above all of them, whatever the order of the tree is.
  Canvas* popup = Canvas::Create("popup");
  popup->order = 10;
  // Sets a number that counting couldn't have reached by now, which proves that the popup's button
  // took the tap.
  Make<Button>({0, 0}, {300, 300}, popup->object)->onClick.Add([&] { over = 100; });
  TapLater(both);
  EXPECT_EQ(over, 100);
}

TEST_F(CanvasTest, ATapBetweenTwoPicturesIsSeenInTheNext) {
  auto* button = Make<Button>({0, 0}, {200, 100});
  for (const auto kind : {InputEvent::Kind::FingerDown, InputEvent::Kind::FingerUp})
    run.Get<Input>().Push(InputEvent::Finger(kind, 0, OnScreen(button)));
  // Plays one picture by hand. The clock goes first and the tweens last, so a press that is read
  // in this step already shows in the size that is returned.
  const auto sizeAfter = [&](double seconds) {
    run.Get<Clock>().Step(seconds);
    run.Get<Input>().NextFrame();
    run.Get<Pointers>().Update();
    run.Get<Tweens>().Step();
    return button->object->LocalScale().x;
  };
  // The finger is up again before the first picture, but the button must still be seen shrinking
  // to 0.9. The 20 pictures after that give it 0.6 seconds to grow back to 1.
  EXPECT_NEAR(sizeAfter(0.03), 0.9f, 0.01f);
  for (int picture = 0; picture < 20; ++picture) sizeAfter(0.03);
  EXPECT_FLOAT_EQ(sizeAfter(0.03), 1);
}

// --- A press counts for what the player has seen ---

struct SeenTest : CanvasTest {
  // Keeps a reference to `taps`, so the counter has to outlive the button's last click. Several
  // buttons may share one counter where it doesn't matter which of them was hit.
  Button* Counted(Vec2 position, int& taps, Object* parent = nullptr) {
    auto* button = Make<Button>(position, {200, 100}, parent);
    button->onClick.Add([&taps] { ++taps; });
    return button;
  }
  // How long after `change` a tap on the place does something. Taps before that are lost.
  double SecondsAfter(const std::function<void()>& change, Vec2 at, const int& taps) {
    // By now whatever was there has long been seen and no earlier tap has any effect, so that
    // `change` alone decides the result. Flags that a test sets before the call are old news too.
    touch.Wait(3);
    change();
    // Results come in steps of this size, which is why the callers allow 0.06 to either side.
    constexpr double kStep = 0.05;
    // Read after `change`, because some changes are taps themselves and may raise the same
    // counter.
    const int before = taps;
    for (double waited = 0; waited < 3; waited += kStep) {
      touch.Tap(at);
      if (taps > before) return waited;
      run.Get<Clock>().Step(kStep);
    }
    // Nothing was taken within 3 seconds. No expected time is near -1, so the caller's check
    // fails.
    return -1;
  }
};

TEST_F(SeenTest, WhatIsNewTakesTapsOnceItCanHaveBeenSeen) {
  int taps = 0;
  Button* button = Counted({0, 0}, taps);
  Canvas* window = Canvas::Create("window");
  window->order = 10;
  int closed = 0;
  Counted({0, 0}, closed, window->object);
  // Lies above the button at the same place, so it has to be off, or it would take the taps in the
  // rows that don't use it.
  window->object->SetActive(false);
  const Vec2 at = OnScreen(button);
  bool isAsking = false;
  button->busyWhile = [&] { return isAsking; };

  struct Case {
    std::string_view what;
    std::function<void()> change;
    double harmless, usual, costly;  // how long a button has to be seen
  };
  const Case cases[] = {
      {"nothing", [] {}, 0, 0, 0},
      {"it comes", [&] { button->object->SetActive(false), touch.Wait(2), button->object->SetActive(true); },
       0.25, 0.25, 0.4},
      {"it moves there",
       [&] {
         // The button is 100 high, so 200 units away it has left the place altogether, and coming
         // back makes it new there.
         Box::Of(button->object)->SetPosition({0, 200}), touch.Wait(1), touch.Wait(1),
             Box::Of(button->object)->SetPosition({0, 0});
       },
       0.25, 0.25, 0.4},
      {"it wavers",
       [&] {
         // 20 units are less than half its height of 50. The point stays on the button the whole
         // time, so nothing new has come and no wait is due.
         Box::Of(button->object)->SetPosition({0, 20}), touch.Wait(2),
             Box::Of(button->object)->SetPosition({0, 0});
       },
       0, 0, 0},
      {"it goes on with another", [&, next = 0]() mutable { button->SetAbout(++next); }, 0.25, 0.25, 0.4},
      {"an answer has come", [&] { isAsking = true, touch.Wait(2), isAsking = false; }, 0, 0, 0.4},
      {"it comes to the front", [&] { ++canvas->order; }, 0.25, 0.25, 0.4},
      {"a window has gone",
       [&] { window->object->SetActive(true), touch.Wait(2), window->object->SetActive(false); }, 0.25, 0.25,
       0.4},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    // Runs the row's change anew at each call. The row that goes on with another thing therefore
    // keeps its own running number: the same number twice would be no change.
    const auto seconds = [&] { return SecondsAfter(one.change, at, taps); };
    EXPECT_NEAR(seconds(), one.usual, 0.06);
    button->isHarmless = true;
    EXPECT_NEAR(seconds(), one.harmless, 0.06);
    button->isHarmless = false;
    // Set before SecondsAfter waits its 3 seconds. A change of `costs` makes a button wait by
    // itself, and that must be over before the row's own change is measured.
    button->costs = true;
    EXPECT_NEAR(seconds(), one.costly, 0.06);
    button->costs = false;
  }
}

TEST_F(SeenTest, TheSecondOfTwoQuickTapsIsMeantForWhatTookTheFirst) {
  int under = 0, over = 0, opened = 0;
  Button* below = Counted({0, 0}, under);
  Canvas* window = Canvas::Create("window");
  window->order = 10;
  window->object->SetActive(false);
  // Tapping the window's button closes the window and tapping the one below opens it, so the two
  // take turns at one place on the screen.
  Counted({0, 0}, over, window->object)->onClick.Add([&] { window->object->SetActive(false); });
  below->onClick.Add([&] { window->object->SetActive(true), ++opened; });
  const Vec2 at = OnScreen(below);
  // Within one frame, and in two slow ones.
  const auto tapTwice = [&](bool atOnce) {
    touch.Wait(2);
    // With `atOnce` all four events are queued before a frame runs. Otherwise each tap gets a
    // frame of 0.9 seconds, longer than the 0.25 that a usual button waits, and still the second
    // tap mustn't reach what the first has uncovered.
    for (int tap = 0; tap < 2; ++tap) {
      for (const auto kind : {InputEvent::Kind::FingerDown, InputEvent::Kind::FingerUp})
        run.Get<Input>().Push(InputEvent::Finger(kind, 0, at));
      if (!atOnce) touch.Wait(0.9);
    }
    touch.Wait(0);
  };
  // Each round starts and ends with the window closed. The first pair of taps opens it, and the
  // second tap is lost; the next pair closes it, and again the second is lost instead of opening
  // it once more.
  for (const bool atOnce : {true, false}) {
    tapTwice(atOnce);
    EXPECT_EQ(std::pair(under, over), std::pair(1, 0)) << "the first has only just opened it";
    tapTwice(atOnce);
    EXPECT_EQ(std::pair(under, over), std::pair(1, 1)) << "nobody has seen yet that it has gone";
    under = over = 0;
  }
}

// Zero and minus one, alone or in both places, are the values that a mark for "about nothing"
// could most easily collide with. None of them may equal a default Topic, or a button with such a
// number would seem to have no subject.
TEST(TopicTest, WhateverNumberAThingHasItIsAboutSomething) {
  for (const Topic one : {Topic(-1), Topic(0), Topic(1), Topic(0, -1), Topic(-1, -1)})
    EXPECT_NE(one, Topic());
}

TEST_F(SeenTest, WhatAButtonCostsBelongsToWhatItMeans) {
  int taps = 0;
  Button* button = Counted({0, 0}, taps);
  const Vec2 at = OnScreen(button);
  // Switching the price on or off counts as a new meaning of the button, even though it neither
  // moves nor changes its subject. The wait is that of the new state: 0.4 seconds with a price,
  // 0.25 without.
  EXPECT_NEAR(SecondsAfter([&] { button->costs = true; }, at, taps), 0.4, 0.06);
  EXPECT_NEAR(SecondsAfter([&] { button->costs = false; }, at, taps), 0.25, 0.06);
}

TEST_F(SeenTest, WhoGoesOnTappingMeetsNothingThatHasComeToLightThere) {
  int behind = 0, closed = 0;
  Counted({0, 0}, behind);
  Canvas* window = Canvas::Create("window");
  window->order = 10;
  Button* closing = Counted({0, 0}, closed, window->object);
  closing->onClick.Add([&] { window->object->SetActive(false); });
  const Vec2 at = OnScreen(closing);
  // The tap that closes the window is either short or held for 0.7 seconds. The later taps are
  // lost in both rounds, although after the long one they come 1 and 1.3 seconds after the press:
  // the time runs from the release.
  for (const double held : {0., 0.7}) {
    window->object->SetActive(true);
    touch.Wait(2);
    touch.Press(at);
    touch.Wait(held);
    touch.Lift(at);
    // These come 0.3 and 0.6 seconds after the release. That is past the 0.25 that a usual button
    // needs when it has merely come to light, so it is the tapping at this very place that holds
    // them back.
    for (int tap = 0; tap < 2; ++tap) {
      touch.Wait(0.3);
      touch.Tap(at);
    }
    EXPECT_EQ(std::pair(std::exchange(closed, 0), behind), std::pair(1, 0)) << "held for " << held;
    TapLater(at);
    EXPECT_EQ(std::exchange(behind, 0), 1);
  }
}

TEST_F(SeenTest, WhoTapsThroughATextMayTapOnceTooOften) {
  int behind = 0;
  // Has a price, so a second tap that comes 1 second after the one that closed the talk is still
  // too early, while one that comes 1.6 seconds after the last is taken.
  Counted({0, 0}, behind)->costs = true;
  Canvas* talk = Canvas::Create("talk");
  talk->order = 10;
  // Larger than the 1920 by 1080 that the canvas is laid out for, so a tap anywhere meets it.
  auto* anywhere = Make<Button>({0, 0}, {4000, 3000}, talk->object);
  anywhere->onClick.Add([&] { talk->object->SetActive(false); });
  const Vec2 at = OnScreen(anywhere);
  TapLater(at);
  touch.Wait(1);
  touch.Tap(at);
  EXPECT_EQ(behind, 0);
  TapLater(at);
  EXPECT_EQ(behind, 1);
}

TEST_F(SeenTest, AReleaseIsForWhatWasPressed) {
  int taps = 0;
  Button* button = Counted({0, 0}, taps);
  const Vec2 at = OnScreen(button);
  for (const bool goesOn : {false, true}) {
    touch.Wait(2);
    touch.Press(at);
    touch.Wait(0.1);
    // The subject changes between press and release. The 0.3 seconds that follow would be enough
    // to see the new one, but the press was for the old one, so the release does nothing.
    if (goesOn) button->SetAbout("the next order");
    touch.Wait(0.3);
    touch.Lift(at);
    EXPECT_EQ(std::exchange(taps, 0), goesOn ? 0 : 1);
  }
}

// People tap once more if they aren't sure that the first tap was taken. A second later they mean what they
// see.
TEST_F(SeenTest, ADoubtingSecondTapIsForWhatTheFirstHasMet) {
  // Takes clicks without being a Button, so it has no price, skin or harmless flag by which the
  // first tap could be compared with it. `taps` starts as null and must be set before the first
  // click.
  struct Piece : Component, PressTarget {
    int* taps = nullptr;
    void OnPointerClick(const PointerEvent&) override { ++*taps; }
  };
  int taps = 0, first = 0;
  Button* pressed = Counted({0, 0}, first);
  Canvas* window = Canvas::Create("window");
  window->order = 10;
  Button* button = Counted({0, 0}, taps, window->object);
  Box* piece = Box::Create("piece", window->object, {200, 100});
  piece->object->Add<Blocker>();
  piece->object->Add<Piece>()->taps = &taps;
  const Vec2 at = OnScreen(pressed);
  // Shows either the piece or the button, which lie at the same place in the window, and opens the
  // window last.
  const auto comes = [&](bool isPiece) {
    piece->object->SetActive(isPiece), button->object->SetActive(!isPiece), window->object->SetActive(true);
  };
  struct Case {
    std::string_view what;
    std::function<void()> prepare, deed;  // what the first tap does
    // Seconds from the first tap until one counts for what has come; `beside` is how far from the
    // first tap the later ones land.
    double counts;
    Vec2 beside{0};
  };
  // Kept before a row changes a skin, so that `usual` can put it back.
  const std::string plain = button->skin;
  const auto usual = [&] {
    pressed->isHarmless = button->isHarmless = button->costs = false;
    pressed->skin = button->skin = plain;
  };
  // At the same place a button waits 0.8 seconds and a price 1.5. It is only 0.25 if the finger
  // aims 60 to the side, if both are crosses, if both are harmless, or if a mere piece comes. A
  // cross alone gains nothing if what was tapped before was none. The row of the next cross
  // doesn't call `usual` and so takes its flags, all false, from the row above: mind that when you
  // move rows.
  const Case cases[] = {
      {"a button of the window that it has opened", usual, [&] { comes(false); }, 0.8},
      {"the same, but the finger aims anew", usual, [&] { comes(false); }, 0.25, {60, 0}},
      {"its price", [&] { usual(), button->costs = true; }, [&] { comes(false); }, 1.5},
      {"its cross", [&] { usual(), button->skin = "close"; }, [&] { comes(false); }, 0.8},
      {"the next cross", [&] { pressed->skin = button->skin = "close"; }, [&] { comes(false); }, 0.25},
      {"the next prize to collect", [&] { usual(), pressed->isHarmless = button->isHarmless = true; },
       [&] { comes(false); }, 0.25},
      {"a piece that is merely picked", usual, [&] { comes(true); }, 0.25},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    // Closed before the 3 seconds in SecondsAfter, so that the first tap meets `pressed` and not
    // the button of the last round.
    window->object->SetActive(false);
    one.prepare();
    // Belongs to this round: it goes out of scope before the next row brings its own deed.
    const Subscription deed = pressed->onClick.Subscribe([&] { one.deed(); });
    // The first tap is the change itself, so the seconds run from it. It raises `first` and not
    // `taps`, which counts only what lies in the window.
    EXPECT_NEAR(SecondsAfter([&] { touch.Tap(at); }, at + one.beside, taps), one.counts, 0.06);
  }
  // Who feeds an animal has the price of its time under the finger that lets go.
  window->object->SetActive(false);
  usual(), button->costs = true;
  // The finger comes from 400 to the right and lets go at the place where the price then appears.
  // A release counts like a tap here, so the price waits the full 1.5 seconds.
  const auto feed = [&] { touch.Drag(at + Vec2(400, 0), at), comes(false); };
  EXPECT_NEAR(SecondsAfter(feed, at, taps), 1.5, 0.06);
  // The window's own back does nothing: they only wait for what comes there.
  auto* back = Make<Blocker>({0, 0}, {600, 600}, window->object);
  back->object->SetSiblingIndex(0);
  // The window is still open from the drag, so the next tap meets the bare back. The button still
  // has its price, but waits only the 0.4 seconds of a price that has come up, not the 1.5 after a
  // tap that did something.
  button->object->SetActive(false);
  EXPECT_NEAR(SecondsAfter([&] { touch.Tap(at), comes(false); }, at, taps), 0.4, 0.06);
  // Who closes one window after the other collects nothing on the island.
  Canvas* island = Canvas::Create("island");
  // Lies below the canvas and comes to light when that is switched off. Both buttons are harmless,
  // which made the wait 0.25 in the table, yet across the border between a window and the scene it
  // stays at 0.8.
  island->isOfScene = true, island->order = -1;
  int collected = 0;
  Counted({0, 0}, collected, island->object)->isHarmless = true;
  pressed->isHarmless = true;
  const auto close = [&] { touch.Tap(at), canvas->object->SetActive(false); };
  window->object->SetActive(false);
  EXPECT_NEAR(SecondsAfter(close, at, collected), 0.8, 0.06);
  canvas->object->SetActive(true), usual();
  // It follows a person, and would leave them again.
  const Subscription deed =
      pressed->onClick.Subscribe([&, next = 0]() mutable { pressed->SetAbout(++next); });
  // Here the button itself goes on with another subject at each click, and its own counter is
  // watched. The first tap is already in it when SecondsAfter begins to compare.
  EXPECT_NEAR(SecondsAfter([&] { touch.Tap(at); }, at, first), 0.8, 0.06);
}

TEST_F(SeenTest, WhoTapsOnceMoreWhereSomethingHasGoneForGoodSendsNoSecond) {
  int sent = 0;
  Button* send = Counted({0, 0}, sent);
  send->costs = true;
  send->onClick.Add([&, next = 0]() mutable { send->SetAbout(++next); });
  const Vec2 at = OnScreen(send);
  // The limit lies between the two waits: 0.6 seconds after the first tap the second is lost,
  // after 0.9 it is sent. The button has a price but waits less than 1.5, since it was itself what
  // the first tap met.
  for (const auto& [wait, first] : {std::pair(0.6, 1), {0.9, 2}}) {
    touch.Wait(3);
    sent = 0;
    touch.Tap(at);
    touch.Wait(0);
    EXPECT_LT(run.Get<Seen>().Waited(*send), 0.1f);
    touch.Wait(wait);
    // Waited() goes from about 0 up to 1. It must be exactly 1 when a tap counts and not before,
    // so that what the button shows agrees with what it does.
    EXPECT_EQ(run.Get<Seen>().Waited(*send) == 1, first == 2) << "it is full as soon as it takes presses";
    touch.Tap(at);
    EXPECT_EQ(sent, first) << wait;
  }
  touch.Wait(3);
  sent = 0;
  touch.Tap(at);
  touch.Wait(0.5);
  // 80 to the side is still on the button, which is 200 wide. Aiming anew shortens nothing here.
  touch.Tap(at + Vec2(80, 0));
  EXPECT_EQ(sent, 1) << "all of it waits, as it shows";
}

TEST_F(SeenTest, WhoClosesAWindowExpectsWhatTheyKnewBehindIt) {
  int expected = 0, bought = 0, closed = 0;
  Button* behind = Counted({0, 0}, expected);
  Button* dear = Counted({0, 200}, bought);
  dear->costs = true;
  auto* window = Make<Canvas>({0, 0}, {1000, 1000});
  window->order = 10;
  Button* cross = Counted({400, 0}, closed, window->object);
  cross->isHarmless = true;
  // The window hid both buttons to make room, so the cross has to bring them back itself.
  cross->onClick.Add([&] {
    window->object->SetActive(false);
    for (const Button* button : {behind, dear}) button->object->SetActive(true);
  });
  for (const bool isKey : {false, true}) {
    for (const bool isOther : {false, true}) {
      touch.Wait(1);
      window->object->SetActive(true);
      for (const Button* button : {behind, dear}) button->object->SetActive(false);  // to make room for it
      touch.Wait(2);
      // They go on with another subject while they are hidden. `isKey` is part of it, so the round
      // with the key gets a different subject from the one that the round without it left behind.
      if (isOther)
        for (Button* button : {behind, dear}) button->SetAbout({isKey, "the next one"});
      // A key goes through no pointer, so Seen has to be told which window closes, and before the
      // handler switches it off.
      if (isKey) run.Get<Seen>().Close(*window->object);
      isKey ? cross->onClick.Raise() : touch.Tap(OnScreen(cross));
      // No time passes between the closing and these taps. What the player knew takes them at
      // once, even with a price; what has changed meanwhile doesn't. Both lie away from the cross,
      // so neither is a second tap at its place.
      for (const Button* button : {behind, dear}) touch.Tap(OnScreen(button));
      EXPECT_EQ(std::exchange(closed, 0), 1);
      EXPECT_EQ(std::exchange(expected, 0), isOther ? 0 : 1);
      EXPECT_EQ(std::exchange(bought, 0), isOther ? 0 : 1);
    }
  }
}

TEST_F(SeenTest, WhoDoesSomethingInAWindowThatClosesExpectsAllButPricesBehindIt) {
  int expected = 0, bought = 0, done = 0;
  Button* behind = Counted({0, 0}, expected);
  Button* dear = Counted({0, 200}, bought);
  dear->costs = true;
  auto* window = Make<Canvas>({0, 0}, {1000, 1000});
  window->order = 10;
  Button* ok = Counted({400, 0}, done, window->object);
  // Closes the window like a cross, but this button isn't marked harmless. That makes the
  // difference: the usual button behind takes a tap at once, and the price has to wait.
  ok->onClick.Add([&] { window->object->SetActive(false); });
  touch.Wait(2);
  for (const Button* button : {ok, behind, dear}) touch.Tap(OnScreen(button));
  EXPECT_EQ(std::tuple(done, expected, bought), std::tuple(1, 1, 0));
}

TEST_F(SeenTest, WhoBuysWhatWasMissingMaySoonPayWithIt) {
  int paid = 0, bought = 0;
  Button* pay = Counted({0, 0}, paid);
  auto* window = Make<Canvas>({0, 0}, {1000, 1000});
  window->order = 10;
  Button* buy = Counted({0, 0}, bought, window->object);
  // In the first round `pay` has no price until the purchase gives it one, and a tap counts after
  // 0.8 seconds. In the second it had its price before, and the same tap has to wait 1.5.
  for (const auto& [wasMissing, counts] : {std::pair(true, 0.8), {false, 1.5}}) {
    pay->costs = !wasMissing;
    window->object->SetActive(true);
    const Subscription deed =
        buy->onClick.Subscribe([&] { window->object->SetActive(false), pay->costs = true; });
    EXPECT_NEAR(SecondsAfter([&] { touch.Tap(OnScreen(buy)); }, OnScreen(pay), paid), counts, 0.06);
  }
}

TEST_F(SeenTest, ASecondTapOnTheOtherEdgeOfACrossPaysNothingBehindIt) {
  int bought = 0, closed = 0;
  Counted({0, 0}, bought)->costs = true;
  auto* window = Make<Canvas>({0, 0}, {1000, 1000});
  window->order = 10;
  window->object->SetActive(false);
  Button* cross = Counted({0, 0}, closed, window->object);
  cross->isHarmless = true;
  cross->onClick.Add([&] { window->object->SetActive(false); });
  touch.Wait(2);
  window->object->SetActive(true);
  touch.Wait(2);
  // The two taps are 70 apart, both on the cross. Half a second is longer than the 0.4 that a
  // price needs when it has merely come up, but too short after a tap that closed what lay above
  // it.
  const Vec2 at = OnScreen(cross), half(35, 0);
  touch.Tap(at - half);
  touch.Wait(0.5);
  touch.Tap(at + half);
  EXPECT_EQ(std::pair(closed, bought), std::pair(1, 0));
  TapLater(at);
  EXPECT_EQ(bought, 1);
}

TEST_F(SeenTest, ASecondQuickTapOnACrossClosesNoSecondWindow) {
  Button* crosses[2];
  int closed = 0;
  // Both windows have their cross at the same place, and the second lies on top. Each handler
  // copies its `window`, since that variable ends with its turn of the loop.
  for (Button*& cross : crosses) {
    auto* window = Make<Canvas>({0, 0}, {1000, 1000});
    cross = Counted({400, 0}, closed, window->object);
    cross->isHarmless = true;
    cross->onClick.Add([window] { window->object->SetActive(false); });
  }
  touch.Wait(2);
  const Vec2 at = OnScreen(crosses[0]);
  // The second tap follows at once and is lost. After 0.3 seconds the next cross takes one, as a
  // cross after a cross needs only 0.25.
  for (int tap = 0; tap < 2; ++tap) touch.Tap(at);
  EXPECT_EQ(closed, 1);
  touch.Wait(0.3);
  touch.Tap(at);
  EXPECT_EQ(closed, 2);
}

TEST_F(SeenTest, WhatChangesInTheSceneTakesNoTapsFromTheRestOfIt) {
  touch.Wait(1);
  // Only the rectangle that is passed has to be seen anew; a point outside it goes on counting
  // without a pause.
  run.Get<Seen>().ChangeScene(Rect{0, 0, 20, 20});
  EXPECT_FALSE(run.Get<Pointers>().Counts({10, 10}));
  EXPECT_TRUE(run.Get<Pointers>().Counts({100, 100}));
}

TEST_F(SeenTest, RowsThatThePlayerScrollsTakeTapsAtOnceAndThoseThatMoveUpDoNot) {
  auto* list = Make<ScrollView>({0, 0}, {200, 400});
  list->Content().SetSizeDelta({0, 1000});
  int taps = 0;
  Button* rows[10];
  // Ten rows of 100 fill the content's 1000 units, with centres from 450 down to -450.
  for (int row = 0; row < 10; ++row)
    rows[row] = Counted({0, 450.f - 100 * float(row)}, taps, list->Content().object);
  const Vec2 at = OnScreen(rows[1]);
  // The drag is two rows long, so another row lies under the finger, and still the very first tap
  // must count, for the player moved it there. When the rows are shifted by one without a finger,
  // the same place has to wait.
  EXPECT_EQ(SecondsAfter([&] { touch.Drag(at, at + Vec2(0, 200)); }, at, taps), 0);
  EXPECT_GT(SecondsAfter(
                [&] {
                  for (Button* row : rows)
                    Box::Of(row->object)->SetPosition(Box::Of(row->object)->Position() + Vec2(0, 100));
                },
                at, taps),
            0.2);
}

TEST_F(SeenTest, RowsThatAListUsesAgainTakeTapsAsSoonAsItRests) {
  int taps = 0;
  for (const bool costs : {false, true}) {
    auto* list = Make<ListView>({0, 0}, {200, 400});
    Button* pattern = Counted({0, 0}, taps, list->object);
    pattern->costs = costs;
    list->SetPattern(*pattern->object);
    // The list hands the same row objects out again for other numbers. So the click is set and not
    // added, or a row used twice would count each tap twice, and SetAbout tells which number the
    // row stands for now.
    list->Show(40, [&](int number, Object& row) {
      row.Get<Button>()->SetAbout(number);
      row.Get<Button>()->onClick.Set([&] { ++taps; });
    });
    const Vec2 at = OnScreen(list);
    touch.Wait(3);
    touch.Tap(at);
    list->OnScroll({.scroll = {0, -10}});
    // The list is driven by hand for 40 frames, two thirds of a second, until it rests.
    for (int frame = 0; frame < 40; ++frame) {
      touch.Wait(1 / 60.);
      list->Update();
    }
    // More than ten rows further on, while the view holds four, so the rows under the finger stand
    // for other numbers.
    EXPECT_GT(list->Offset().y, 1000);
    touch.Tap(at);
    // One tap before the scrolling and one right after it. Both count in both rounds, with a price
    // or without.
    EXPECT_EQ(std::exchange(taps, 0), 2);
    list->object->DestroyNow();
  }
}

TEST_F(SeenTest, TheSameIsBoughtAgainSoonButNotByADoubtingTap) {
  int bought = 0;
  Button* buy = Counted({0, 0}, bought);
  buy->costs = true;
  // The same thing is bought twice, so its subject never changes. If the answer comes within 0.1
  // seconds, a second tap is lost at 0.4 and taken at 0.6. If it comes only after 1 second, a tap
  // 0.2 seconds later is lost, and one 0.5 seconds later counts.
  const struct {
    double answered, again;  // after the first tap, in seconds
    int bought;
  } cases[] = {{0, 0.4, 1}, {0, 0.6, 2}, {0.1, 0.4, 1}, {0.1, 0.6, 2}, {1, 1.2, 1}, {1, 1.5, 2}};
  for (const auto& one : cases) {
    SCOPED_TRACE(fmt::format("answered after {}, tapped after {}", one.answered, one.again));
    touch.Wait(3);
    touch.Tap(OnScreen(buy));
    constexpr double kFrame = 0.02;
    for (double time = 0; time < one.again; time += kFrame) {
      // Busy from the tap until the answer. With `answered` at 0 it is never busy at all.
      buy->busy = time < one.answered;
      touch.Wait(kFrame);
    }
    touch.Tap(OnScreen(buy));
    EXPECT_EQ(std::exchange(bought, 0), one.bought);
  }
}

TEST_F(SeenTest, AFingerThatHasMovedTheViewIsLiftedToo) {
  int taps = 0;
  canvas->isOfScene = true;
  const Vec2 sign = OnScreen(Counted({0, 0}, taps));
  Canvas* window = Canvas::Create("window");
  window->order = 10;
  Button* price = Counted({0, 0}, taps, window->object);
  price->costs = true;
  price->object->SetActive(false);
  touch.Wait(2);
  // Moves the view and so mustn't count as a tap on the sign. The price then comes up at the place
  // where the finger went down. If the release after a drag went unnoticed, the price would wait
  // on as under a resting finger, and the tap below would be lost.
  touch.Drag(sign, sign + Vec2(40, 0));
  price->object->SetActive(true);
  TapLater(sign);
  EXPECT_EQ(taps, 1);
}

TEST_F(CanvasTest, AFingerThatIsDownIsHeardUntilItLiftsAlsoWhereOnlyTheFirstIsFromThenOn) {
  int taps = 0;
  auto* button = Make<Button>({0, 0}, {100, 100});
  button->onClick.Add([&] { ++taps; });
  const auto send = [&](InputEvent::Kind kind) {
    run.Get<Input>().Push(InputEvent::Finger(kind, 1, OnScreen(button)));
    touch.Wait(2);
  };
  touch.Wait(2);
  send(InputEvent::Kind::FingerDown);
  // Taken while finger 1 is down. Its release still counts, but from then on only the first finger
  // is heard, so the next press of finger 1 does nothing.
  const Hold first = run.Get<Pointers>().singleTouch.Take();
  send(InputEvent::Kind::FingerUp);
  EXPECT_EQ(taps, 1);
  send(InputEvent::Kind::FingerDown);
  send(InputEvent::Kind::FingerUp);
  EXPECT_EQ(taps, 1);
}

// What lay there before is still in the player's mind: they tap the second card, and the third slides into
// its place.
TEST_F(SeenTest, WhatSlidesThereIsntMeantYet) {
  constexpr double kFrame = 0.02, kSlides = 0.4;
  // The card starts 220 to the right of its place; `kHalf` is half its width.
  constexpr float kWay = 220, kHalf = 100;
  int taps = 0;
  Button* card = Counted({0, 0}, taps);
  const Vec2 middle = OnScreen(card);
  for (const float side : {-80.f, 0.f, 80.f}) {
    for (const bool costs : {false, true}) {
      card->costs = costs;
      Box::Of(card->object)->SetPosition({kWay, 0});
      touch.Wait(3);
      touch.Wait(3);
      double counts = -1;
      for (double time = 0; time < 2 && counts < 0; time += kFrame) {
        // Runs evenly from 220 to 0 within 0.4 seconds and then stays at 0.
        const float left = kWay * float(std::max(0., 1 - time / kSlides));
        Box::Of(card->object)->SetPosition({left, 0});
        touch.Wait(kFrame);
        // True once the card's left edge has passed the point. At the middle that is when fewer
        // than 100 units are left, after about 0.22 seconds. Earlier the point is beside the card,
        // and an answer there would say nothing about it.
        const bool isThere = side > left - kHalf;
        if (isThere && run.Get<Pointers>().Counts(middle + Vec2(side, 0))) counts = time;
      }
      // A price counts between 0.7 and 0.85 seconds, so its wait starts about when the card comes
      // to rest. Without a price it may count while the card still slides, but not before 0.2
      // seconds. If nothing counted at all, -1 fails here.
      EXPECT_GE(counts, costs ? kSlides + 0.3 : 0.2) << side;
      EXPECT_LE(counts, kSlides + (costs ? 0.45 : 0.3)) << side;
    }
  }
}

TEST_F(SeenTest, AButtonThatCostsSomethingLooksAsIfItWaitsWhereThePlayerIsToNoticeThat) {
  int taps = 0;
  Button* cost = Counted({0, 0}, taps);
  cost->costs = true;
  // Whether the button looks as if it waits, which is not the same as whether it refuses taps: 0.1
  // seconds after it came up it does refuse one, but shows that only once it has been tapped.
  const auto waits = [&] { return run.Get<Seen>().IsWaiting(*cost); };
  touch.Wait(1);
  cost->object->SetActive(false);
  touch.Wait(1);
  cost->object->SetActive(true);
  touch.Wait(0.1);
  EXPECT_FALSE(waits()) << "each window would flicker as it opens";
  touch.Tap(OnScreen(cost));
  EXPECT_TRUE(waits()) << "it has refused a tap";
  touch.Wait(1);
  EXPECT_FALSE(waits());
  cost->SetAbout(7);
  touch.Wait(0.1);
  EXPECT_TRUE(waits()) << "it goes on with another thing";
  touch.Wait(1);
  EXPECT_FALSE(waits());
}

TEST_F(SeenTest, APriceThatComesUpUnderTheFingerNeverLooksReadyTooEarly) {
  int taps = 0;
  Counted({0, 0}, taps);
  // Lies above the other button at the same place. While it is hidden, the press meets the one
  // below.
  Button* cost = Counted({0, 0}, taps);
  cost->costs = true;
  touch.Wait(1);
  cost->object->SetActive(false);
  touch.Wait(3);
  const Vec2 at = OnScreen(cost);
  touch.Press(at);
  cost->object->SetActive(true);
  // As it is drawn at once, and while a sweep goes on.
  for (int second = 0; second < 4; ++second) {
    EXPECT_TRUE(run.Get<Seen>().IsWaiting(*cost)) << second;
    touch.Wait(1);
  }
  // The wait starts with the release, however long the finger has rested: after 1.4 seconds the
  // price still waits, after 1.6 it doesn't.
  touch.Lift(at);
  touch.Wait(1.4);
  EXPECT_TRUE(run.Get<Seen>().IsWaiting(*cost));
  touch.Wait(0.2);
  EXPECT_FALSE(run.Get<Seen>().IsWaiting(*cost));
}

TEST_F(CanvasTest, ASignOfTheSceneThatGlidesAwayFromARestingFingerIsStillTapped) {
  for (const bool isOfScene : {true, false}) {
    canvas->isOfScene = isOfScene;
    int taps = 0;
    auto* sign = Make<Button>({0, 0}, {100, 100});
    sign->onClick.Add([&] { ++taps; });
    const Vec2 at = OnScreen(sign);
    run.Get<Clock>().Step(2);
    touch.Press(at);
    // The sign is 100 wide, so it has left the finger altogether, although the finger itself
    // hasn't moved.
    Box::Of(sign->object)->SetPosition({300, 0});
    touch.Lift(at);
    EXPECT_EQ(taps, isOfScene) << "what slips away in a window has been dragged off";
    sign->object->DestroyNow();
  }
}

TEST_F(CanvasTest, AFingerRollsAsFarOnTheGlassInEveryWindow) {
  int taps = 0;
  auto* button = Make<Button>({0, 0}, {10, 10});
  button->onClick.Add([&] { ++taps; });
  // The finger may roll 15 pixels at a height of 1080 and 30 at 2160, but the limit doesn't shrink
  // to 7.5 at 540. One pixel less is a tap, one more is none. The button is only 10 units wide, so
  // at 1080 a roll of 14 ends outside it and still counts.
  for (const auto& [height, pixels] : {std::pair(540.f, 15.f), {1080, 15}, {2160, 30}}) {
    SCOPED_TRACE(height);
    Run::Get<Canvases>().SetWindow({height * 16 / 9, height});
    const Vec2 at = OnScreen(button);
    for (const float way : {pixels - 1, pixels + 1}) {
      touch.Wait(2);
      touch.Press(at);
      touch.Move(at + Vec2(0, way));
      touch.Lift(at + Vec2(0, way));
      EXPECT_EQ(std::exchange(taps, 0), way < pixels ? 1 : 0) << way;
    }
  }
}

TEST_F(CanvasTest, TheFingerThatCameFirstLeadsUntilItLifts) {
  using enum InputEvent::Kind;
  const auto finger = [](InputEvent::Kind kind, int number) {
    return InputEvent::Finger(kind, number, {100, 100});
  };
  // Finger 0 leads until it lifts. After that a new finger with the same number isn't heard, nor
  // is the mouse, as finger 1 is still on the glass; finger 1 is heard when it moves next. The
  // mouse gets its turn once no finger is left.
  const struct {
    InputEvent event;
    bool leads;
  } events[] = {{finger(FingerDown, 0), true},
                {finger(FingerDown, 1), false},
                {finger(FingerUp, 0), true},
                {finger(FingerDown, 0), false},  // another one, of that number
                {finger(FingerMove, 0), false},
                {InputEvent::Move({300, 300}), false},
                {finger(FingerUp, 0), false},
                {finger(FingerMove, 1), true},
                {finger(FingerUp, 1), true},
                {InputEvent::Move({300, 300}), true},
                {InputEvent::Mouse({9, 9}, true), true}};
  int number = 0;
  for (const auto& [event, leads] : events) {
    run.Get<Input>().Push(event);
    touch.Wait(0.1);
    EXPECT_EQ(run.Get<Pointers>().Steps().size(), leads ? 1u : 0u) << "event " << number++;
  }
}

TEST_F(CanvasTest, AButtonThatDestroysItselfOrFailsHarmsNobody) {
  int clicks = 0;
  auto* closing = Make<Button>({0, 0}, {200, 100});
  closing->onClick.Add([&] { closing->object->DestroyNow(), ++clicks; });
  closing->onClick.Add([&] { ++clicks; });
  // Read before the taps, because the first one destroys the button.
  const Vec2 at = OnScreen(closing);
  touch.Tap(at);
  touch.Tap(at);
  // It is left open whether the second handler still runs after the first has destroyed the
  // button, so one or two clicks are fine. More would mean that the second tap still reached it.
  EXPECT_GE(clicks, 1);
  EXPECT_LE(clicks, 2);
}

TEST_F(CanvasTest, LayoutsPlaceFitAndFollow) {
  Box* row = Box::Create("row", canvas->object, {0, 40});
  auto* layout = row->object->Add<Layout>();
  layout->direction = Layout::Direction::Row;
  layout->spacing = {10, 10};
  layout->left = layout->right = 5;
  layout->fitWidth = true;
  Box* boxes[3];
  for (Box*& box : boxes) box = Box::Create("child", row->object, {100, 40});
  // Sizes and places change when the queue runs, so this has to come after each change and before
  // anything is measured.
  Run::Get<LayoutQueue>().Run();
  // 5 + 3 * 100 + 2 * 10 + 5 = 330. The second box starts after the margin, one box and one gap: 5
  // + 100 + 10 = 115.
  EXPECT_EQ(row->Size().x, 330);
  EXPECT_NEAR(boxes[1]->OnScreen().x - row->OnScreen().x, 115, 0.01);

  boxes[0]->object->SetActive(false);
  boxes[1]->SetSize({50, 40});
  Run::Get<LayoutQueue>().Run();
  // A hidden child takes neither room nor a gap: 5 + 50 + 10 + 100 + 5 = 170, and the last box
  // starts at 5 + 50 + 10 = 65.
  EXPECT_EQ(row->Size().x, 170);
  EXPECT_NEAR(boxes[2]->OnScreen().x - row->OnScreen().x, 65, 0.01);

  // The layout finds the child that fills the rest by its name, so both get the same one.
  boxes[1]->object->name = layout->fills = "picture";
  layout->fitWidth = false;
  row->SetSize({400, 40});
  for (const bool hasNeighbour : {true, false}) {
    boxes[0]->object->SetActive(hasNeighbour);
    Run::Get<LayoutQueue>().Run();
    // Of the row's 400, the margins take 10. With both neighbours, 200 and two gaps go off, which
    // leaves 170; with one, 100 and one gap, which leaves 280.
    EXPECT_EQ(boxes[1]->Size(), Vec2(hasNeighbour ? 170 : 280, 40)) << "it gets what the others leave";
  }
}

TEST_F(CanvasTest, TypedTextGoesWhereTheCaretIs) {
  auto* field = Make<InputField>({0, 0}, {400, 60});
  field->limit = 6;
  // The field has to be tapped before it takes what is typed.
  touch.Tap(OnScreen(field));
  auto send = [&](const InputEvent& event) {
    Run::Get<Input>().Push(event);
    Run::Get<Input>().NextFrame();
    field->Update();
  };
  send(InputEvent::Type("caf\u00e9!"));
  send(InputEvent::Press(Key::Left, true));
  send(InputEvent::Press(Key::Backspace, true));
  // The caret stood before the exclamation mark, so Backspace takes the accented letter as a
  // whole, although it is two bytes in UTF-8.
  EXPECT_EQ(field->text, "caf!");
  send(InputEvent::Type("\u2603\u2603\u2603\u2603"));
  // The limit counts characters, not bytes: four are there, so two of the four snowmen fit, and
  // they go in at the caret.
  EXPECT_EQ(field->text, "caf\u2603\u2603!");
}

TEST_F(CanvasTest, SlidersAndToggleGroupsTellWhatChanged) {
  auto* slider = Make<Slider>({0, 0}, {400, 40});
  slider->interactable = true;
  float told = -1;
  slider->onChanged.Add([&](float value) { told = value; });
  const Vec2 middle = OnScreen(slider);
  // Goes far beyond the slider's end, so the value has to stop at 1. `told` started at -1, so a 1
  // shows that the handler was called.
  touch.Drag(middle, middle + Vec2(1000, 0));
  EXPECT_EQ(told, 1);
  EXPECT_EQ(slider->value, 1);

  // Sits on the canvas object, above both toggles in the tree, and so makes them one group.
  canvas->object->Add<ToggleGroup>();
  auto* one = Make<Toggle>({-100, 200}, {80, 80});
  auto* two = Make<Toggle>({100, 200}, {80, 80});
  TapLater(OnScreen(one));
  touch.Tap(OnScreen(two));
  EXPECT_TRUE(!one->isOn && two->isOn);
  touch.Tap(OnScreen(two));  // one of a group stays on
  EXPECT_TRUE(two->isOn);
}

TEST_F(CanvasTest, AGroupFadesItsOwnPictureToo) {
  auto* picture = Make<Image>({0, 0}, {200, 200});
  picture->color = Color::Hex(0xFF0000);
  picture->object->Add<Group>()->alpha = 0.5f;
  // The framebuffer needs a GL context, so the window has to be open before it is made.
  ASSERT_TRUE(run.Get<Window>().Open({.size = {100, 100}, .headless = true}));
  run.Get<Canvases>().SetWindow({100, 100});
  gl::Framebuffer target(IVec2(100), gl::Format::Rgba8);
  Painter& painter = run.Get<Painter>();
  painter.Begin(target, {0, 0, 100, 100});
  painter.Box({0, 0, 100, 100}, 0, Color::Hex(0));
  run.Get<Canvases>().Paint(painter);
  painter.End();
  // The first byte of the pixel in the middle, its red: half of 255 over black is about 128.
  EXPECT_NEAR(target.Read().pixels[(50 * 100 + 50) * 4], 128, 2);
}

struct PictureTest : CanvasTest {
  void SetUp() override {
    ASSERT_TRUE(run.Get<Window>().Open({.size = {160, 90}, .headless = true}));
    run.Get<Canvases>().SetWindow({160, 90});
  }
  // Paints the canvases over a plain colour and returns four bytes per pixel. The background isn't
  // black, so a half transparent picture also shows in how it mixes with it.
  std::vector<uint8_t> See() const {
    const gl::Framebuffer target(IVec2(160, 90), gl::Format::Rgba8);
    Painter& painter = run.Get<Painter>();
    painter.Begin(target, {0, 0, 160, 90});
    painter.Box({0, 0, 160, 90}, 0, Color::Hex(0x204060));
    run.Get<Canvases>().Paint(painter);
    painter.End();
    return target.Read().pixels;
  }
};

TEST_F(PictureTest, AListFadesWhereItGoesOn) {
  auto* list = Make<ScrollView>({0, 0}, {1200, 600});
  list->Content().SetSize({1200, 1200});
  Box* rows = Box::Create("rows", list->Content().object, {1200, 1200});
  rows->object->Add<Image>()->color = Color::Hex(0xFF0000);
  // Takes canvas units from the middle, upwards. The window is a twelfth of 1920 by 1080, so 290
  // becomes row 45 + 24 = 69, just inside the upper edge of the list, which is 600 high.
  const auto red = [&](float fromMiddle) {
    const int row = int(45 + fromMiddle * 90 / 1080);
    return See()[size_t(row * 160 + 80) * 4];
  };
  // The content is twice as high as the list, so the offset goes from 0 to 600. At either end the
  // list fades only on the side where more is to come.
  struct {
    float offset;
    bool fadesAbove, fadesBelow;
  } const cases[] = {{0, false, true}, {300, true, true}, {600, true, false}};
  for (const auto& [offset, fadesAbove, fadesBelow] : cases) {
    list->SetOffset({0, offset});
    SCOPED_TRACE(offset);
    EXPECT_EQ(red(290) < 200, fadesAbove);
    EXPECT_EQ(red(-290) < 200, fadesBelow);
    EXPECT_GT(red(0), 250);
  }
}

TEST_F(PictureTest, WhatHasGoneLeavesItsLastPicture) {
  auto* window = Make<Image>({120, 60}, {960, 480});
  window->color = Color::Hex(0xFF8000, 0.5f);
  Object* panel = Make<Image>({480, 240}, {240, 240}, window->object)->object;  // beyond the window's edge
  panel->Add<Canvas>()->order = 3;
  const auto before = See();
  const Vec2 middle = OnScreen(window);
  // Makes sure that the window can be seen at all; otherwise the comparison below would hold even
  // if the last picture were empty.
  ASSERT_NE(before, (window->object->SetActive(false), See()));
  window->object->SetActive(true);

  const Ref<Object> gone = window->object;
  // Has to be taken while the object still exists. The panel reaches beyond the window's edge and
  // has a canvas of its own, and it must be in the picture too.
  Object* last = LastPicture::Take(*gone);
  gone->DestroyNow();
  const auto after = See();
  int strongest = 0;
  // The bytes become int before they are subtracted, so a difference may be negative and doesn't
  // wrap round. Up to 2 is left for rounding.
  for (size_t i = 0; i < before.size(); ++i) strongest = std::max(strongest, std::abs(before[i] - after[i]));
  EXPECT_LE(strongest, 2);
  EXPECT_FALSE(run.Get<Canvases>().Touched(middle));
  last->GetExact<Group>()->alpha = 0;
  EXPECT_FALSE(LastPicture::Take(*last)) << "nothing is left to see";
}

TEST_F(CanvasTest, TextMakesItsBoxAsLargeAsItNeeds) {
  Text* text = Box::Create("text", canvas->object, {10, 10})->object->Add<Text>();
  text->fitWidth = text->fitHeight = true;
  text->maxWidth = 300;
  text->Set("Wheat");
  const Vec2 word = text->GetBox().Size();
  EXPECT_LT(word.x, 150);
  text->Set("Wheat and a good deal of everything else that grows on the island");
  const Vec2 lines = text->GetBox().Size();
  EXPECT_LE(lines.x, 300);
  // Between 200 and 300 wide and at least two words high: the long text has been broken into lines
  // at `maxWidth` instead of growing in one.
  EXPECT_GT(lines.x, 200);
  EXPECT_GE(lines.y, word.y * 2);
}

}  // namespace
}  // namespace engine
