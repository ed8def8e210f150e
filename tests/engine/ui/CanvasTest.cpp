#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "tests/engine/ui/Touch.h"

namespace engine {
namespace {

class CanvasTest : public testing::Test {
 protected:
  template <class T>
  T* Make(Vec2 position, Vec2 size, Object* parent = nullptr) {
    Box* box = Box::Create("made", parent ? parent : canvas->object, size);
    box->SetPosition(position);
    return box->object->Add<T>();
  }
  Vec2 OnScreen(const Component* c) { return Box::Of(c->object)->OnScreen().Center(); }
  void TapLater(Vec2 at) {
    run.Get<Clock>().Step(1);
    touch.Tap(at);
  }

  engine::Run run;
  Canvas* canvas = Canvas::Create("ui");
  Touch touch;
};

TEST_F(CanvasTest, AnchorsHoldThePlaceInEveryWindow) {
  Box* corner = Box::Create("corner", canvas->object);
  corner->Hang({1, 1}, {-20, -10}, {100, 50});
  Box* bar = Box::Create("bar", canvas->object);
  bar->SetAnchors({0, 0}, {1, 0});
  bar->SetPivot({0.5f, 0});
  bar->SetSizeDelta({-200, 80});
  Box* inBar = Box::Create("inBar", bar->object);
  inBar->Stretch(10, 10, 10, 10);

  for (Vec2 window : {Vec2(1920, 1080), Vec2(960, 540), Vec2(2400, 1080), Vec2(1080, 1920)}) {
    Run::Get<Canvases>().SetWindow(window);
    const float scale = std::min(window.x / 1920, window.y / 1080);
    EXPECT_NEAR(corner->OnScreen().Right(), window.x - 20 * scale, 0.01);
    EXPECT_NEAR(corner->OnScreen().Top(), window.y - 10 * scale, 0.01);
    EXPECT_NEAR(bar->OnScreen().width, window.x - 200 * scale, 0.01);
    EXPECT_NEAR(bar->OnScreen().y, 0, 0.01);
    EXPECT_NEAR(inBar->Size().x, bar->Size().x - 20, 0.01);
  }
}

TEST_F(CanvasTest, TheTopmostThingThatCatchesTouchesGetsTheClick) {
  int under = 0, over = 0;
  auto* below = Make<Button>({0, 0}, {200, 100});
  below->onClick.Add([&] { ++under; });
  auto* above = Make<Button>({50, 0}, {200, 100});
  above->onClick.Add([&] { ++over; });
  const Vec2 both = OnScreen(below) + Vec2(40, 0);

  TapLater(both);
  EXPECT_EQ(std::pair(under, over), std::pair(0, 1));

  above->interactable = false;  // still in the way
  TapLater(both);
  EXPECT_EQ(std::pair(under, over), std::pair(0, 1));

  auto* group = above->object->Add<Group>();
  group->takesTouches = false;
  TapLater(both);
  EXPECT_EQ(std::pair(under, over), std::pair(1, 1));

  Make<Blocker>({0, 0}, {500, 500});
  TapLater(both);
  EXPECT_EQ(std::pair(under, over), std::pair(1, 1));

  // A canvas of a higher order lies above all of them, whatever the order of the tree is.
  Canvas* popup = Canvas::Create("popup");
  popup->order = 10;
  Make<Button>({0, 0}, {300, 300}, popup->object)->onClick.Add([&] { over = 100; });
  TapLater(both);
  EXPECT_EQ(over, 100);
}

TEST_F(CanvasTest, TheSecondOfTwoQuickTapsIsMeantForWhatTookTheFirst) {
  int under = 0, over = 0;
  auto* below = Make<Button>({0, 0}, {200, 100});
  below->onClick.Add([&] { ++under; });
  auto* above = Make<Button>({0, 0}, {200, 100});
  Canvas* popup = Canvas::Create("popup");
  popup->order = 10;
  Make<Button>({0, 0}, {200, 100}, popup->object)->onClick.Add([&] {
    ++over;
    popup->object->SetActive(false);
  });
  popup->object->SetActive(false);
  above->onClick.Add([&] {
    above->object->SetActive(false);
    popup->object->SetActive(true);
  });

  const Vec2 at = OnScreen(below);
  TapLater(at);
  touch.Tap(at);
  EXPECT_EQ(over, 0) << "the first has only just opened it";
  TapLater(at);
  touch.Tap(at);
  EXPECT_EQ(std::pair(under, over), std::pair(0, 1));
  TapLater(at);
  EXPECT_EQ(under, 1);
}

TEST_F(CanvasTest, WhoGoesOnTappingMeetsNothingThatHasComeToLightThere) {
  int behind = 0;
  Make<Button>({0, 0}, {200, 100})->onClick.Add([&] { ++behind; });
  Canvas* window = Canvas::Create("window");
  window->order = 10;
  auto* closing = Make<Button>({0, 0}, {200, 100}, window->object);
  closing->onClick.Add([&] { window->object->SetActive(false); });
  const Vec2 at = OnScreen(closing);
  TapLater(at);
  for (int tap = 0; tap < 10; ++tap) {
    run.Get<Clock>().Step(0.3);
    touch.Tap(at);
  }
  EXPECT_EQ(behind, 0);
  TapLater(at);
  EXPECT_EQ(behind, 1);
}

TEST_F(CanvasTest, WhoTapsThroughATextMayTapOnceTooOften) {
  int behind = 0;
  Make<Button>({0, 0}, {200, 100})->onClick.Add([&] { ++behind; });
  Canvas* talk = Canvas::Create("talk");
  talk->order = 10;
  auto* anywhere = Make<Button>({0, 0}, {4000, 3000}, talk->object);
  anywhere->onClick.Add([&] {
    run.Get<Pointers>().NoteReading();
    talk->object->SetActive(false);
  });
  const Vec2 at = OnScreen(anywhere);
  TapLater(at);
  TapLater(at);
  EXPECT_EQ(behind, 0);
  TapLater(at);
  EXPECT_EQ(behind, 1);
}

TEST_F(CanvasTest, ASlowFrameMakesNoNewTapOfTheSecondOfTwo) {
  int behind = 0, rows = 0;
  auto* below = Make<Button>({0, 0}, {200, 100});
  below->onClick.Add([&] { ++behind; });
  auto* closing = Make<Button>({0, 0}, {200, 100});
  closing->onClick.Add([&] { closing->object->SetActive(false); });
  auto* row = Make<Button>({0, 200}, {200, 100});
  row->onClick.Add([&] { row->about = ++rows; });

  touch.doubt = 0.9;
  const auto tapInNextFrame = [&](const Vec2 at) {
    run.Get<Clock>().Step(touch.doubt);
    touch.Tap(at);
  };
  const Vec2 window = OnScreen(closing), list = OnScreen(row);
  for (int tap = 0; tap < 2; ++tap) tapInNextFrame(window);
  EXPECT_EQ(behind, 0);
  tapInNextFrame(window);
  EXPECT_EQ(behind, 1);
  for (int tap = 0; tap < 2; ++tap) tapInNextFrame(list);
  EXPECT_EQ(rows, 1) << "it is about the next one by now";
  touch.doubt = 0;
  TapLater(list);
  EXPECT_EQ(rows, 2);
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
    Box::Of(sign->object)->SetPosition({300, 0});
    touch.Lift(at);
    EXPECT_EQ(taps, isOfScene) << "what slips away in a window has been dragged off";
    sign->object->DestroyNow();
  }
}

TEST_F(CanvasTest, ATapThatAnAnswerHasOvertakenReachesNobody) {
  bool isAsking = false;
  int asked = 0, next = 0;
  auto* ask = Make<Button>({0, 0}, {200, 100});
  auto* beside = Make<Button>({0, 200}, {200, 100});
  ask->onClick.Add([&] { isAsking = true, ++asked; });
  ask->busyWhile = [&] { return isAsking; };
  beside->onClick.Add([&] { ++next; });
  const Vec2 at = OnScreen(ask), elsewhere = OnScreen(beside);
  const auto wait = [&](double seconds) {
    for (double waited = 0; waited < seconds; waited += 0.05) run.Get<Clock>().Step(0.05), ask->Update();
  };

  TapLater(at);
  wait(2);
  isAsking = false;
  wait(0.1);
  touch.Tap(at + Vec2(30, 0));
  EXPECT_EQ(asked, 1) << "the same button offers something else by now";
  touch.Tap(elsewhere);
  EXPECT_EQ(next, 1);
  wait(1);
  touch.Tap(at);
  EXPECT_EQ(asked, 2);

  wait(2);
  isAsking = false;
  ask->object->SetActive(false);
  Box::Of(beside->object)->SetPosition({0, 0});
  touch.Tap(at);
  EXPECT_EQ(next, 1) << "another one has taken its place";
  wait(1);
  touch.Tap(at);
  EXPECT_EQ(next, 2);
}

TEST_F(CanvasTest, ASlowFrameWithTheAnswerEndsNoPauseBeforeItIsSeen) {
  bool isAsking = true;
  int asked = 0;
  auto* ask = Make<Button>({0, 0}, {200, 100});
  ask->onClick.Add([&] { ++asked; });
  ask->busyWhile = [&] { return isAsking; };
  const Vec2 at = OnScreen(ask);
  const auto slowFrame = [&] {
    run.Get<Clock>().Step(0.6);
    touch.Move(at);
    ask->Update();
  };
  slowFrame();
  isAsking = false;
  slowFrame();
  run.Get<Clock>().Step(0.6);
  touch.Tap(at);
  EXPECT_EQ(asked, 0) << "the button still looked busy";
  TapLater(at);
  EXPECT_EQ(asked, 1);
}

TEST_F(CanvasTest, AButtonThatDestroysItselfOrFailsHarmsNobody) {
  int clicks = 0;
  auto* closing = Make<Button>({0, 0}, {200, 100});
  closing->onClick.Add([&] { closing->object->DestroyNow(), ++clicks; });
  closing->onClick.Add([&] { ++clicks; });
  const Vec2 at = OnScreen(closing);
  touch.Tap(at);
  touch.Tap(at);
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
  Run::Get<LayoutQueue>().Run();
  EXPECT_EQ(row->Size().x, 330);
  EXPECT_NEAR(boxes[1]->OnScreen().x - row->OnScreen().x, 115, 0.01);

  boxes[0]->object->SetActive(false);
  boxes[1]->SetSize({50, 40});
  Run::Get<LayoutQueue>().Run();
  EXPECT_EQ(row->Size().x, 170);
  EXPECT_NEAR(boxes[2]->OnScreen().x - row->OnScreen().x, 65, 0.01);
}

TEST_F(CanvasTest, TypedTextGoesWhereTheCaretIs) {
  auto* field = Make<InputField>({0, 0}, {400, 60});
  field->limit = 6;
  touch.Tap(OnScreen(field));
  auto send = [&](const InputEvent& event) {
    Run::Get<Input>().Push(event);
    Run::Get<Input>().NextFrame();
    field->Update();
  };
  send(InputEvent::Type("caf\u00e9!"));
  send(InputEvent::Press(Key::Left, true));
  send(InputEvent::Press(Key::Backspace, true));
  EXPECT_EQ(field->text, "caf!");
  send(InputEvent::Type("\u2603\u2603\u2603\u2603"));
  EXPECT_EQ(field->text, "caf\u2603\u2603!");
}

TEST_F(CanvasTest, SlidersAndToggleGroupsTellWhatChanged) {
  auto* slider = Make<Slider>({0, 0}, {400, 40});
  slider->interactable = true;
  float told = -1;
  slider->onChanged.Add([&](float value) { told = value; });
  const Vec2 middle = OnScreen(slider);
  touch.Drag(middle, middle + Vec2(1000, 0));
  EXPECT_EQ(told, 1);
  EXPECT_EQ(slider->value, 1);

  canvas->object->Add<ToggleGroup>();
  auto* one = Make<Toggle>({-100, 200}, {80, 80});
  auto* two = Make<Toggle>({100, 200}, {80, 80});
  touch.Tap(OnScreen(one));
  touch.Tap(OnScreen(two));
  EXPECT_TRUE(!one->isOn && two->isOn);
  touch.Tap(OnScreen(two));  // one of a group stays on
  EXPECT_TRUE(two->isOn);
}

TEST_F(CanvasTest, AGroupFadesItsOwnPictureToo) {
  auto* picture = Make<Image>({0, 0}, {200, 200});
  picture->color = Color::Hex(0xFF0000);
  picture->object->Add<Group>()->alpha = 0.5f;
  ASSERT_TRUE(run.Get<Window>().Open({.size = {100, 100}, .headless = true}));
  run.Get<Canvases>().SetWindow({100, 100});
  gl::Framebuffer target(IVec2(100), gl::Format::Rgba8);
  Painter& painter = run.Get<Painter>();
  painter.Begin(target, {0, 0, 100, 100});
  painter.Box({0, 0, 100, 100}, 0, Color::Hex(0));
  run.Get<Canvases>().Paint(painter);
  painter.End();
  EXPECT_NEAR(target.Read().pixels[(50 * 100 + 50) * 4], 128, 2);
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
  EXPECT_GT(lines.x, 200);
  EXPECT_GE(lines.y, word.y * 2);
}

}  // namespace
}  // namespace engine
