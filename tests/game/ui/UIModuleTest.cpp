/*
 * Plays through the life of windows, bubbles, popups and toasts as a player meets them. The
 * fixture joins a run, the UI module and a Person whose waiting and tapping drive the engine, the
 * back key and the module in turn. Small dialogs defined here write what happens to them into a
 * string kept by the run, so tests can compare the order of events. Two kinds of dialog appear,
 * those opened through UI::Show and those stacked by DialogUtil, and some tests mix both. Many
 * waits are chosen to fall just before or after a delay, so changing a duration in the game can
 * require a change here.
 */
#include "game/ui/UIModule.h"

#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Growth.h"
#include "engine/ui/Image.h"
#include "engine/ui/LastPicture.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ViewBuilder.h"
#include "game/app/TipManager.h"
#include "game/production/fields/HarvestDialog.h"
#include "game/scene/Attention.h"
#include "game/scene/camera/Inputs.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/CloseButton.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UGMSortingLayerUtil.h"
#include "game/ui/UIMask.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/dialogs/DialogUtil.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/general/ClearWay.h"
#include "tests/Person.h"

namespace game {
namespace {

// The text lands on the dialog's button, where a test can read it; the action is called once the
// dialog has closed, after its CloseStart.
struct AlphaContext {
  std::string text;
  std::function<void()> onCloseAction;
};
// Carries no data: it only shows whether a dialog still listens.
struct Ping {};
// Writes down what happens to it.
class AlphaDialog : public UI::DialogWith<AlphaContext> {
 public:
  Part<Button> yes;
  Part<CloseButton> close;
  FIELDS(yes, close)
  void ShowStart() override {
    yes->text = dialogContext.text;
    // Each Ping leaves a word in the run's string, so a dialog that went on listening after its
    // end would be noticed there.
    Listen<Ping>([] { Run::Get<std::string>() += "ping "; });
    // The hold on the camera is kept with the dialog's subscriptions and ends with them;
    // EveryWayOutDoesTheSameOnce checks that it's released.
    subscriptions_ += Run::Get<TheCamera>().SetCameraStatic();
  }
  void CloseStart() override { Run::Get<std::string>() += "closes "; }
};
// True if UI::Show<T> compiles with arguments of these types. It lets the assertion below test
// calls that must not compile.
template <class T, class... Context>
concept Opens = requires(Context... context) {
  UI::Show<T>(context...);
};
// A dialog with a context takes just that context: neither a number nor an empty call gets
// through.
static_assert(Opens<AlphaDialog, AlphaContext> && !Opens<AlphaDialog, int> && !Opens<AlphaDialog>);

// Stays open on a tap beside it and on the back key, so only code can close it. Its onEnd runs
// inside CloseStart, which lets a test look at the screen at that very moment.
class BetaDialog : public UI::Dialog {
 public:
  bool IsCanCloseByClickMask() const override { return false; }
  void CloseStart() override {
    if (onEnd) onEnd();
  }
  std::function<void()> onEnd;
};
// A window that finds nothing to show, and closes at once.
class EmptyDialog : public UI::Dialog {
 public:
  // Closes while it is still being shown, so UI::Show has no dialog left to return.
  void ShowStart() override { Close(); }
};

VIEW(AlphaDialog, UI::Dialog)
VIEW(BetaDialog, UI::Dialog)
VIEW(EmptyDialog, UI::Dialog)

class UIModuleTest : public testing::Test {
 protected:
  // Loading is declared over and the module asks Attention whether the player is free, which the
  // tests on waiting popups depend on.
  UIModuleTest() {
    run.Get<Situation>().isLoading = false;
    ui.isPlayerFree = [] { return engine::Run::Get<Attention>().IsFreeFor(Interruption::Detour); };
  }
  // Must stay the first member: the module and the person below are built from it, and members are
  // made in order of declaration.
  engine::Run run;
  UIModule& ui = GameManager::UIModule();
  // One step of the game. The engine goes first so that pushed input has arrived when the back key
  // is read; the module updates last and sees what that key has closed.
  Person person{[this](double seconds) {
    run.Get<Engine>().Step(seconds);
    if (Inputs::EscapePressed()) run.Get<OpenThings>().GoBack([] {});
    ui.ModuleUpdate();
  }};

  // One that has been open there begins to leave.
  void DismissPanelIn(Object& parent) {
    Object& panel = *Box::Create("panel", &parent, Vec2(200))->object;
    panel.Add<Image>()->skin = "panel";
    run.Get<OpenThings>().Add(panel, {});
    person.Wait(0.2);
    run.Get<OpenThings>().Dismiss(panel);
  }
};

TEST_F(UIModuleTest, DialogsStackAndTapsBesideThemCloseTheTopOne) {
  auto* first = UI::Show<AlphaDialog>({"Agreed"});
  ASSERT_TRUE(first);
  EXPECT_EQ(person.Read("AlphaDialog/yes"), "Agreed");
  EXPECT_TRUE(run.Get<Pointers>().singleTouch);
  EXPECT_EQ(UI::Show<AlphaDialog>({}), nullptr) << "the same is on top";

  auto* second = UI::Show<BetaDialog>();
  EXPECT_TRUE(UI::Show<AlphaDialog>({})) << "another lies between";
  // Alpha, Beta and Alpha again; the refused attempt in between added nothing.
  EXPECT_EQ(ui.GetDiaLogCount(), 3);

  // Long enough for a tap beside the dialog to count, since one that comes too early is ignored.
  person.Wait(1.5);
  person.TapAt({3, 3});
  EXPECT_EQ(ui.GetTopDialog(), second);
  // The first tap closed the upper Alpha; this one and the back key meet Beta, which refuses both.
  person.TapAt({3, 3});
  person.PressBack();
  EXPECT_EQ(ui.GetTopDialog(), second) << "it can't be closed like that";

  second->Close();
  person.Wait(0.5);
  person.PressBack();
  EXPECT_FALSE(ui.HasDialogOpen());
  EXPECT_FALSE(run.Get<Pointers>().singleTouch);
  person.Wait(0.5);
  EXPECT_EQ(run.Get<Canvases>().Touched({3, 3}), nullptr) << "the mask is gone";
  // Begins only here, so the one error counted comes from the call that finds no dialog.
  const LogCapture log;
  ui.CloseTopDialogByMask();
  EXPECT_EQ(log.Count(LogLevel::Error), 1) << "nothing is open";
}

TEST_F(UIModuleTest, ATapBesideABubbleLeavesTheDialogOpen) {
  auto* dialog = UI::Show<AlphaDialog>({});
  person.Wait(1.5);
  ASSERT_TRUE(CommonBaseBubble::CreateBubble<CommonInfoBubble>(*dialog->object));
  person.Wait(0.5);
  // This tap is used up by the bubble. The same tap a second later finds no bubble and closes the
  // dialog.
  person.TapAt({3, 3});
  EXPECT_FALSE(person.Sees("CommonInfoBubble"));
  EXPECT_EQ(ui.GetTopDialog(), dialog);
  person.Wait(1);
  person.TapAt({3, 3});
  EXPECT_FALSE(ui.HasDialogOpen());
}

TEST_F(UIModuleTest, ABubbleGoesAsSoonAsItsPanelBeginsToMakeRoom) {
  auto* dialog = UI::Show<AlphaDialog>({});
  person.Wait(0.5);
  ASSERT_TRUE(CommonBaseBubble::CreateBubble<CommonInfoBubble>(*dialog->yes->object));
  person.Wait(0.5);
  EXPECT_TRUE(person.Sees("CommonInfoBubble"));
  dialog->yes->object->GetOrAdd<Group>()->takesTouches = false;  // it has yet to fade
  // A single short frame has to be enough; the bubble must not wait for its panel to fade out.
  person.Wait(0.02);
  EXPECT_FALSE(person.Sees("CommonInfoBubble"));
}

TEST_F(UIModuleTest, WhatFliesToACounterIsSeenOverTheNextWindow) {
  // Pairs compare by order first and by rank only if the orders are equal, so a greater pair lies
  // further up.
  const auto height = [](const Object& thing) {
    const Canvas& canvas = *thing.GetInParent<Canvas>();
    return std::pair(canvas.order, canvas.rank);
  };
  const Object& sky = ClearWay::Sky();
  auto* before = UI::Show<AlphaDialog>({});
  auto* next = UI::Show<BetaDialog>();
  EXPECT_GT(height(sky), height(*next->object));
  next->Close();
  person.Wait(0.1);
  EXPECT_GT(height(sky), height(*before->object)) << "it is back";
}

TEST_F(UIModuleTest, ABubbleStaysThatTheSecondOfTwoTapsInASlowFrameHasOpened) {
  auto* dialog = UI::Show<AlphaDialog>({});
  dialog->yes->onClick.Add([&] { CommonBaseBubble::CreateBubble<CommonInfoBubble>(*dialog->object); });
  person.Wait(1.5);
  const Rect window = Box::Of(dialog->object)->OnScreen();
  // All four events are pushed before the next step and so are handled in one frame. The first tap
  // lands in a corner of the dialog, the second on the button that makes the bubble. The bubble
  // must not be closed by the tap that came before it.
  for (const Vec2 at : {Vec2(window.x + 9, window.y + 9), Box::Of(dialog->yes->object)->OnScreen().Center()})
    for (const auto kind : {InputEvent::Kind::FingerDown, InputEvent::Kind::FingerUp})
      run.Get<Input>().Push(InputEvent::Finger(kind, 0, at));
  person.Wait(0.5);
  EXPECT_TRUE(person.Sees("CommonInfoBubble"));
}

TEST_F(UIModuleTest, ADialogThatClosesItselfLeavesNothingBehind) {
  EXPECT_EQ(UI::Show<EmptyDialog>(), nullptr);
  EXPECT_FALSE(ui.HasDialogOpen());
  person.Wait(1);
  EXPECT_EQ(run.Get<Canvases>().Touched({3, 3}), nullptr);
  LogCapture log;
  EXPECT_EQ(ui.ShowDialogByName("NoSuchDialog"), nullptr);
  // This view exists, but it opens as a frame, so asking for it as a dialog gives null and leaves
  // nothing open.
  EXPECT_EQ(ui.ShowDialogByName("HarvestDialog"), nullptr) << "no dialog";
  EXPECT_FALSE(ui.HasDialogOpen());
}

TEST_F(UIModuleTest, TheMaskLiesRightUnderTheTopDialogWhileALowerOneCloses) {
  auto* lowest = UI::Show<AlphaDialog>({});
  UI::Show<BetaDialog>();
  const Ref<UI::Dialog> top = UI::Show<AlphaDialog>({});
  // The dialog that leaves is at the bottom. If the mask followed it down or rose too high, the
  // tap on the upper cross would miss or be swallowed.
  lowest->Close();
  person.Wait(0.5);
  EXPECT_TRUE(person.Tap("AlphaDialog/close"));
  EXPECT_FALSE(top);
}

// Not even while something opens that closes at once, or that fills the screen.
TEST_F(UIModuleTest, TheMaskNeverLiesOverAWindowThatLeaves) {
  ASSERT_TRUE(run.Get<Window>().Open({.size = {320, 180}, .headless = true}));
  // Changes the pattern, so each BetaDialog opened from here on fills the screen.
  Box::Of(run.Get<Views>().Pattern("BetaDialog"))->Stretch();
  // What happens right after closing: nothing, a window that closes at once, or one that fills the
  // screen.
  const std::function<void()> next[] = {[] {}, [] { UI::Show<EmptyDialog>(); },
                                        [] { UI::Show<BetaDialog>(); }};
  for (size_t i = 0; i < std::size(next); ++i) {
    SCOPED_TRACE(i);
    auto* window = UI::Show<AlphaDialog>({});
    person.Wait(1);
    window->Close();
    next[i]();
    person.Wait(0.02);
    const auto pictures = ui.DialogParent().GetAllInChildren<engine::LastPicture>();
    ASSERT_EQ(pictures.size(), 1u);
    const Canvas* mask = run.Get<World>().Find("Mask")->Get<Canvas>();
    const std::vector<Canvas*> drawn = run.Get<Canvases>().InOrder(false);
    // The list is in drawing order, so the mask must come before the picture of the leaving
    // window. A mask that isn't in the list gives the end iterator and fails too.
    EXPECT_LT(std::ranges::find(drawn, mask), std::ranges::find(drawn, pictures[0]->object->Get<Canvas>()));
    ui.CloseAllDialogs();
    person.Wait(1);
  }
}

TEST_F(UIModuleTest, TheMaskFadesAfterTheLastDialogAndLetsTapsPass) {
  const std::pair<std::string_view, std::function<void()>> ways[] = {
      {"by itself", [&] { ui.GetTopDialog()->Close(); }},
      {"with all others", [&] { ui.CloseAllDialogs(); }},
      {"in a lesson", [&] {
         // Stays set for the rest of the test, so this way has to be the last.
         run.Get<Situation>().guideId = 1;
         ui.GetTopDialog()->Close();
       }}};
  for (const auto& [how, close] : ways) {
    UI::Show<AlphaDialog>({});
    person.Wait(0.5);
    // The reference is read again after the dialog has closed: the mask has to outlive it in order
    // to fade.
    const Group& mask = *run.Get<World>().Find("Mask")->GetInChildren<UIMask>()->object->Get<Group>();
    EXPECT_GT(mask.alpha, 0.9f) << how;
    close();
    // Right after closing the mask looks as before but already lets taps through; only half a
    // second later is it invisible.
    EXPECT_GT(mask.alpha, 0.9f) << how;
    EXPECT_FALSE(mask.takesTouches) << how;
    person.Wait(0.5);
    EXPECT_EQ(mask.alpha, 0) << how;
  }
}

TEST_F(UIModuleTest, AWindowShrinksAwayUnlessAnotherTakesItsPlace) {
  ASSERT_TRUE(run.Get<Window>().Open({.size = {320, 180}, .headless = true}));
  const auto pictures = [&] { return ui.DialogParent().GetAllInChildren<engine::LastPicture>(); };
  // Checks twice, 0.4 s and 0.9 s after a change: first the window is alone but still growing,
  // then its Growth is gone.
  const auto expectAlone = [&](const UI::Dialog* window) {
    person.Wait(0.4);  // until the new one can be drawn the last one stays
    EXPECT_TRUE(pictures().empty()) << "two windows are seen at once";
    EXPECT_TRUE(window->object->Get<engine::Growth>()) << "one window jumps to the other";
    EXPECT_EQ(window->object->Get<Group>()->alpha, 1);
    person.Wait(0.5);
    EXPECT_FALSE(window->object->Get<engine::Growth>());
  };
  auto* lower = UI::Show<BetaDialog>();
  person.Wait(0.5);
  auto* upper = UI::Show<AlphaDialog>({});
  expectAlone(upper);
  // The covered window stays open but is invisible, so that two are never seen together.
  EXPECT_EQ(lower->object->Get<Group>()->alpha, 0);
  upper->Close();
  expectAlone(lower);
  // Runs during CloseStart. The picture must already have been taken by then, or it would show
  // what the closing code changes.
  lower->onEnd = [&] { EXPECT_EQ(pictures().size(), 1u) << "what its end changes would flash up"; };
  lower->Close();
  person.Wait(0.1);
  ASSERT_EQ(pictures().size(), 1u);
  EXPECT_LT(pictures()[0]->object->LocalScale().x, 0.95f);
  // Opened while the last window is still shrinking; its picture has to be gone before the new one
  // is judged.
  expectAlone(UI::Show<AlphaDialog>({}));
}

TEST_F(UIModuleTest, AMenuStaysUntilTheWindowThatItOpensCanBeDrawn) {
  ASSERT_TRUE(run.Get<Window>().Open({.size = {320, 180}, .headless = true}));
  // The panel leaves from where dialogs lie, so the new window takes its place and the panel's
  // picture waits at full size.
  DismissPanelIn(ui.DialogParent());
  const auto* growth = UI::Show<AlphaDialog>({})->object->Get<engine::Growth>();
  const auto pictures = [&] { return ui.DialogParent().GetAllInChildren<engine::LastPicture>(); };
  int still = 0;
  for (; !growth->IsWhole(); run.Get<Engine>().Step(1 / 60.), ++still) {
    ASSERT_EQ(pictures().size(), 1u);
    EXPECT_EQ(pictures()[0]->object->LocalScale(), Vec3(1)) << "picture " << still;
  }
  // At least two frames must have passed in the loop, otherwise the checks in it would say little.
  EXPECT_GT(still, 1);
  person.Wait(0.2);
  EXPECT_TRUE(pictures().empty() && growth->HasSetOff());
}

TEST_F(UIModuleTest, AWindowComesWhileTheBubbleThatOpenedItFades) {
  ASSERT_TRUE(run.Get<Window>().Open({.size = {320, 180}, .headless = true}));
  // Here the panel lies under the UI parent instead. The window needn't wait for it: growth sets
  // off within 10 frames while the picture is still there.
  DismissPanelIn(ui.GetUIParent());
  const auto* growth = UI::Show<AlphaDialog>({})->object->Get<engine::Growth>();
  for (int picture = 0; picture < 10 && !growth->HasSetOff(); ++picture) run.Get<Engine>().Step(1 / 60.);
  EXPECT_TRUE(growth->HasSetOff());
  EXPECT_EQ(ui.GetUIParent().GetAllInChildren<engine::LastPicture>().size(), 1u);
}

TEST_F(UIModuleTest, OneFrameGoesFromWindowToWindowBetweenTheContentsOfBoth) {
  constexpr engine::IVec2 kSize(320, 180);
  ASSERT_TRUE(run.Get<Window>().Open({.size = kSize, .headless = true}));
  // Gives a window a plain panel with a coloured block half as wide and high, so its contents can
  // be told from its frame by colour.
  const auto fill = [](const UI::Dialog* window, Vec2 size, uint32_t colour) {
    Box::Of(window->object)->SetSize(size);
    window->object->GetOrAdd<Image>()->skin = "panel";
    Image* contents = Box::Create("contents", window->object, size / 2.f)->object->Add<Image>();
    contents->color = Color::Hex(colour);
  };
  struct Sight {
    // Numbers of pixels: those clearly red, those clearly green and those more than half opaque.
    int red = 0, green = 0, all = 0;
    bool HasOld() const { return red > 300; }  // the cross is smaller
    bool HasNew() const { return green > 300; }
  };
  // Paints what lies under the dialog parent into a target of its own and counts the pixels read
  // back.
  const auto see = [&] {
    const engine::gl::Framebuffer target(kSize, engine::gl::Format::Rgba8);
    auto& painter = run.Get<engine::Painter>();
    painter.Begin(target, {0, 0, kSize.x, kSize.y});
    run.Get<Canvases>().PaintAlone(ui.DialogParent(), painter);
    painter.End();
    Sight sight;
    const std::vector<uint8_t> seen = target.Read().pixels;
    // Four bytes make a pixel. One of 255, 0, 0, 255 counts as red, since 255 exceeds 0 + 110, and
    // as covered, since its alpha exceeds 128.
    for (size_t i = 0; i < seen.size(); i += 4) {
      sight.red += seen[i] > seen[i + 1] + 110;
      sight.green += seen[i + 1] > seen[i] + 100;
      sight.all += seen[i + 3] > 128;
    }
    return sight;
  };
  UI::Dialog* first = UI::Show<BetaDialog>();
  fill(first, {700, 500}, 0xFF0000);
  person.Wait(1);
  const Sight before = see();
  fill(UI::Show<AlphaDialog>({}), {1200, 800}, 0x00FF00);
  int last = before.all;
  for (int frame = 0; frame < 15; ++frame) {
    run.Get<Engine>().Step(1 / 30.);
    const Sight now = see();
    EXPECT_FALSE(now.HasOld() && now.HasNew()) << "two contents at once";
    // The covered area may shrink by at most 3% from one frame to the next: after 1000 pixels, 970
    // are still accepted. A gap between the two windows would fall far below that.
    EXPECT_GE(now.all, last * 0.97f) << "two frames, or none";
    EXPECT_TRUE(now.HasOld() || now.HasNew()) << "a frame that is empty, or nearly so";
    last = now.all;
  }
  // The panels measure 700 x 500 and 1200 x 800, so the area should end about 2.7 times as large.
  EXPECT_GT(last, before.all * 2);
}

TEST_F(UIModuleTest, AWindowGrowsOutOfWhatWasTappedAndGoesBackThere) {
  ASSERT_TRUE(run.Get<Window>().Open({.size = {320, 180}, .headless = true}));
  const Vec2 tapped(40, 30);
  person.Wait(0.1);
  person.TapAt(tapped);
  auto* window = UI::Show<AlphaDialog>({});
  const Vec2 place(window->object->Position());
  const auto* growth = window->object->Get<engine::Growth>();
  ASSERT_TRUE(growth);
  // It begins at less than half its size, where the tap was, and has finished growing half a
  // second later.
  EXPECT_LT(growth->part, 0.5f);
  person.Wait(0.5);
  EXPECT_FALSE(window->object->Get<engine::Growth>());
  window->Close();
  person.Wait(0.12);
  const auto pictures = ui.DialogParent().GetAllInChildren<engine::LastPicture>();
  ASSERT_EQ(pictures.size(), 1u);
  // After 0.12 s the picture must have covered more than a fifth of the way back: if the window
  // was 500 from the tap, it is now within 400.
  EXPECT_LT(glm::distance(Vec2(pictures[0]->object->Position()), tapped),
            0.8f * glm::distance(place, tapped));
}

TEST_F(UIModuleTest, APageTurnsOnceWhatWasOnItHasLeft) {
  ASSERT_TRUE(run.Get<Window>().Open({.size = {320, 180}, .headless = true}));
  auto* window = UI::Show<AlphaDialog>({});
  person.Wait(0.5);
  // The close button serves as the page, as any object with a Group will do here.
  Object& page = *window->close->object;
  const auto* seen = page.GetOrAdd<Group>();
  WindowMotion::Turn(page, 0.4f);
  int before = 0, after = 0;
  for (int frame = 0; frame < 60; ++frame) {
    const auto pictures = window->object->GetAllInChildren<engine::LastPicture>();
    const bool isOld = !pictures.empty(), isNew = seen->alpha > 0.4f;
    // Exactly one of the two may be seen in each frame: neither both at once nor an empty page.
    // Touches are taken only once the new page shows.
    EXPECT_NE(isOld, isNew) << "one of them is always seen";
    EXPECT_EQ(seen->takesTouches, isNew);
    before += isOld, after += isNew;
    person.Wait(0.02);
  }
  EXPECT_GT(before, 5) << "what flies off it is seen to leave";
  EXPECT_GT(after, 5);
  WindowMotion::Turn(page, 0.4f);
  // Ends the turn at once: the page is visible and can be touched without another frame.
  WindowMotion::EndTurn(page);
  EXPECT_TRUE(seen->alpha == 1 && seen->takesTouches);
}

TEST_F(UIModuleTest, AThingInTheSceneIsTappedThroughTheInterfaceOnlyIfItSaysSo) {
  person.Wait(0.1);
  auto* thing = Object::Create("thing")->Add<ColliderButton>();
  // Each point of the scene leads to the thing, so only the interface above decides whether a tap
  // arrives.
  run.Get<Pointers>().inScene = [&](Vec2) { return thing->object; };
  int taps = 0;
  thing->OnClick.Add([&] { ++taps; });
  const auto tap = [&] {
    person.Wait(2);
    person.TapAt({300, 300});
    // Returns the taps since the last call and sets the count back to 0, so each expectation
    // stands for one tap.
    return std::exchange(taps, 0);
  };
  EXPECT_EQ(tap(), 1);
  // Large enough to lie over any point that is tapped.
  Box::Create("cover", Canvas::Create("ui")->object, {9000, 9000})->object->Add<Blocker>();
  EXPECT_EQ(tap(), 0);
  thing->IgnoreUIClick = true;
  EXPECT_EQ(tap(), 1);
}

TEST_F(UIModuleTest, ADialogDestroyedBehindItsBackDoesNotLockTheScreen) {
  // Goes past Close and everything that it would tidy up. The module has to notice by itself,
  // release the single touch and remove the mask.
  UI::Show<AlphaDialog>({})->object->DestroyNow();
  LogCapture log;
  person.TapAt({3, 3});
  EXPECT_FALSE(ui.HasDialogOpen());
  EXPECT_FALSE(run.Get<Pointers>().singleTouch);
  EXPECT_EQ(run.Get<Canvases>().Touched({3, 3}), nullptr);
}

TEST_F(UIModuleTest, ATallDialogMakesRoomForTheBarsAtTheTop) {
  for (const float height : {400.f, 860.f, 1000.f}) {
    // The pattern is resized, so the dialog has its height before it opens and is placed
    // accordingly.
    Box::Of(run.Get<Views>().Pattern("BetaDialog"))->SetSize({800, height});
    auto* dialog = UI::Show<BetaDialog>();
    person.Wait(0.5);
    const Rect place = Box::Of(dialog->object)->OnScreen();
    EXPECT_GE(place.y, 0) << height;
    // Only a tall dialog moves below the middle at 540. At 400 the top is at 740 and may stay. At
    // 860 a centred top would be at 970, above the limit of 1080 - 96 - 62 = 922, so it moves
    // down. At 1000 it can't fit under that limit and just has to stay on the screen.
    EXPECT_EQ(place.Center().y<540, height> 400);
    if (height < 1000) EXPECT_LE(place.Top(), 1080 - 96 - 62) << height;
    ui.CloseAllDialogs();
  }
}

TEST_F(UIModuleTest, HarvestingEndsWhenADialogOpens) {
  ASSERT_TRUE(UI::Show<HarvestDialog>({}));
  EXPECT_TRUE(ui.IfCollectUIFrame() && ui.HasShowMainUiFrameOpen() && !ui.IfPlantUIFrame());
  // An ordinary dialog ends the frame that was open for harvesting; the two don't stay open
  // together.
  UI::Show<AlphaDialog>({});
  EXPECT_FALSE(ui.HasFrameOpen());
}

TEST_F(UIModuleTest, PopupsWaitUntilThePlayerIsIdle) {
  int shown = 0;
  auto* open = UI::Show<AlphaDialog>({});
  // The second News is dropped, as a popup of that name already waits. News adds 1 and Medal 10,
  // so the sum tells which have been shown.
  for (int i = 0; i < 2; ++i) ui.ShowModuleDialogOrCache({"News", [&] { ++shown; }});
  ui.ShowModuleDialogOrCache({"Medal", [&] { shown += 10; }});
  person.Wait(1.5);
  EXPECT_EQ(shown, 0);
  EXPECT_EQ(ui.GetModulesDialogCache().size(), 2u) << "each name once";
  open->Close();
  person.Wait(1.5);
  // Only the first popup comes once the player is idle. The second still waits and is then asked
  // for by OpenCacheDialog.
  EXPECT_EQ(shown, 1);
  ui.OpenCacheDialog();
  person.Wait(1.5);
  EXPECT_EQ(shown, 11);
}

TEST_F(UIModuleTest, PopupsLeaveTheHandAtWorkInPeace) {
  bool isTold = false;
  ASSERT_TRUE(UI::Show<HarvestDialog>({}));
  ui.ShowModuleDialogOrCache({"Offer", [&] { isTold = true; }});
  person.Wait(1);
  ui.CloseAllUIFrames();
  // Six seconds after the work has ended the popup still waits; it has to come within the next
  // five.
  person.Wait(6);
  EXPECT_FALSE(isTold) << "the next field comes first";
  EXPECT_TRUE(person.WaitUntil([&] { return isTold; }, 5));
}

TEST_F(UIModuleTest, APopupTakesNoPressBeforeItIsSeen) {
  const std::pair<const char*, std::function<void()>> presses[] = {
      {"beside",
       [&] {
         person.TapAt({3, 3});
       }},
      {"its button", [&] { person.TapAt(Box::Of(person.Find("AlphaDialog/close"))->OnScreen().Center()); }},
      {"back key", [&] {
         // Pushed as separate events to hold the key for 0.1 s, like a real press that begins just
         // after the popup has come.
         run.Get<Input>().Push(InputEvent::Press(Key::Back, true));
         person.Wait(0.1);
         run.Get<Input>().Push(InputEvent::Press(Key::Back, false));
       }}};
  for (const auto& [name, press] : presses) {
    ui.ShowModuleDialogOrCache({"News", [] { UI::Show<AlphaDialog>({}); }});
    ASSERT_TRUE(person.WaitFor("AlphaDialog/close"));
    // The same press is tried twice: 0.15 s after the popup appears it does nothing, and a second
    // later it closes it.
    person.Wait(0.15);
    press();
    ASSERT_TRUE(ui.HasDialogOpen()) << name;
    person.Wait(1);
    press();
    EXPECT_FALSE(ui.HasDialogOpen()) << name;
    person.Wait(0.5);
  }
}

TEST_F(UIModuleTest, APopupWithoutAWindowBlocksNothing) {
  bool isTold = false;
  // This popup opens no window. The guard against early presses must not linger and swallow the
  // tap on the next dialog, which was opened directly.
  ui.ShowModuleDialogOrCache({"Notice", [&] { isTold = true; }});
  ASSERT_TRUE(person.WaitUntil([&] { return isTold; }, 5));
  UI::Show<AlphaDialog>({});
  person.Wait(0.4);
  person.TapAt(Box::Of(person.Find("AlphaDialog/close"))->OnScreen().Center());
  EXPECT_FALSE(ui.HasDialogOpen());
}

TEST_F(UIModuleTest, AToastReplacesTheLastOneAndGoesByItself) {
  auto* tips = run.Get<Views>().Open<TipManager>(Canvas::Create("tips")->object);
  ASSERT_TRUE(tips);
  EventTipMessage::ShowTipMessage("one");
  EventTipMessage::ShowTipMessage("two");
  // The variant called Once doesn't replace a toast that is still shown, so "two" stays. At the
  // end, with no toast left, it is shown.
  EventTipMessageOnce::ShowTipMessage("three");
  EXPECT_EQ(tips->textDescrip->text, "two");
  // The toast still shows after 2.6 s and is gone at 2.9 s.
  person.Wait(2.6);
  EXPECT_TRUE(tips->tipCanvasGroup->object->Active());
  person.Wait(0.3);
  EXPECT_FALSE(tips->tipCanvasGroup->object->Active());
  EventTipMessageOnce::ShowTipMessage("three");
  EXPECT_EQ(tips->textDescrip->text, "three");
}

class FirstDialog : public Dialogs::DialogWith<DialogContext> {};
// Refuses the back key; FirstDialog, which overrides nothing, can be closed by it.
class SecondDialog : public Dialogs::Dialog {
 public:
  bool Closable() override { return false; }
};
VIEW(FirstDialog, Dialogs::Dialog)
VIEW(SecondDialog, Dialogs::Dialog)

TEST_F(UIModuleTest, StackedDialogsHideReplaceOrCoverTheOneBelow) {
  auto& stack = run.Get<DialogUtil>();
  int closed = 0;
  const DialogContext context{[&] { ++closed; }};
  auto* chat = stack.ShowDialog<FirstDialog>(context);
  auto* team = stack.ShowDialog<SecondDialog>();
  EXPECT_FALSE(chat->object->Active());
  // True although nothing closes: the key counts as used, so it doesn't reach what lies below.
  EXPECT_TRUE(stack.ProcessEscapeRequest());
  EXPECT_EQ(stack.GetTopMostDialog(), team) << "it can't be closed by the back key";

  stack.ShowDialog<FirstDialog>(context, DialogShowOption::kReplaceCurrent);
  EXPECT_TRUE(chat->object->Active()) << "what it replaced lay on this one";
  EXPECT_FALSE(stack.IsDialogShowing<SecondDialog>());
  // Shown on a canvas but unknown to the stack, which is why IsDialogShowing denies it.
  auto* loose = stack.ShowDialog<SecondDialog>(DialogShowOption::ignoreQueue);
  EXPECT_TRUE(loose->object->GetInParent<Canvas>()) << "it is shown all the same";
  EXPECT_FALSE(stack.IsDialogShowing<SecondDialog>());
  person.Wait(0.4);
  // Closes the upper FirstDialog and leaves chat as the top; CloseAll then ends chat and brings
  // the count to 2.
  person.PressBack();
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(stack.GetTopMostDialog(), chat);
  stack.CloseAll();
  EXPECT_EQ(closed, 2);
  EXPECT_FALSE(stack.HasVisibleDialog());
}

class LastDialog : public Dialogs::Dialog {
 public:
  // Calls CloseAll while it is itself being closed. The stack has to bear this, and the dialog
  // below must still be told exactly once.
  void CloseStart() override { Run::Get<DialogUtil>().CloseAll(); }
};
VIEW(LastDialog, Dialogs::Dialog)

TEST_F(UIModuleTest, AStackedDialogMayTakeAllOthersAlong) {
  auto& stack = run.Get<DialogUtil>();
  int closed = 0;
  stack.ShowDialog<FirstDialog>({[&] { ++closed; }});
  stack.ShowDialog<LastDialog>()->Close();
  EXPECT_EQ(closed, 1);
  EXPECT_FALSE(stack.HasVisibleDialog());
}

TEST_F(UIModuleTest, TheNewestDialogOfEitherKindIsTheOneWithinReach) {
  auto& stack = run.Get<DialogUtil>();
  int closed = 0;
  // From bottom to top: Alpha, the stacked FirstDialog, Beta and another Alpha. The two kinds are
  // opened in turn so that only their age can decide which lies on top.
  UI::Show<AlphaDialog>({"lowest"});
  auto* middle = stack.ShowDialog<FirstDialog>({[&] { ++closed; }});
  UI::Show<BetaDialog>();
  UI::Show<AlphaDialog>({"top"});
  person.Wait(0.5);
  EXPECT_TRUE(person.Tap("AlphaDialog/close"));
  // The upper Alpha is gone, so the key meets Beta, which ignores it and doesn't pass it on to the
  // stacked dialog.
  person.PressBack();
  EXPECT_EQ(closed, 0) << "the back key is for what lies on top";
  ui.CloseDialog("BetaDialog");
  person.Wait(0.5);
  // The lowest Alpha still exists, but the stacked dialog lies over it until HidePrevious takes
  // that away.
  EXPECT_FALSE(person.Tap("AlphaDialog/close"));

  stack.HidePrevious();
  person.Wait(0.1);
  EXPECT_TRUE(person.Tap("AlphaDialog/yes"));
  stack.ShowPreviousDialog();
  stack.CloseDialog(*middle);
  // The second request to close the same dialog must do nothing: its context is told once.
  middle->Close();
  EXPECT_EQ(closed, 1);
  person.PressBack();
  EXPECT_FALSE(ui.HasDialogOpen());
}

TEST_F(UIModuleTest, EveryWayOutDoesTheSameOnce) {
  // Each entry closes the dialog in another way; all must leave the same trace.
  const std::pair<const char*, std::function<void(AlphaDialog&)>> ways[] = {
      {"button", [&](auto&) { EXPECT_TRUE(person.Tap("AlphaDialog/close")); }},
      {"mask",
       [&](auto&) {
         person.Wait(1);
         person.TapAt({3, 3});
       }},
      {"back key", [&](auto&) { person.PressBack(); }},
      {"twice", [](auto& dialog) { dialog.Close(), dialog.Close(); }},
      {"by name", [&](auto&) { ui.CloseDialog("AlphaDialog"); }},
      {"with all", [&](auto&) { ui.CloseAll(); }}};
  std::string& happened = run.Get<std::string>();
  for (const auto& [name, leave] : ways) {
    const Ref<AlphaDialog> dialog = UI::Show<AlphaDialog>({.onCloseAction = [&] { happened += "told"; }});
    person.Wait(0.5);
    Publish(Ping{});
    EXPECT_TRUE(run.Get<TheCamera>().GetCameraStatic());
    leave(*dialog);
    // The Ref is empty as soon as the way out has been taken, although a picture of the window may
    // still be leaving the screen.
    EXPECT_FALSE(dialog) << name << ": nothing of it goes on while it leaves the screen";
    // This second Ping must find no listener, or another "ping" would appear in the string.
    Publish(Ping{});
    EXPECT_FALSE(run.Get<TheCamera>().GetCameraStatic()) << name;
    person.Wait(0.5);
    // Exchanging also empties the string for the next way.
    EXPECT_EQ(std::exchange(happened, ""), "ping closes told") << name;
  }
}

TEST_F(UIModuleTest, ByItsNameADialogOpensWithItsOwnContextOrNone) {
  LogCapture log;
  EXPECT_EQ(ui.ShowDialogByName("AlphaDialog", 7), nullptr);
  // Beta takes no context, so one that is passed makes the call fail rather than being ignored.
  EXPECT_EQ(ui.ShowDialogByName("BetaDialog", 7), nullptr);
  EXPECT_FALSE(ui.HasDialogOpen());
  ASSERT_TRUE(ui.ShowDialogByName("AlphaDialog", AlphaContext{"Agreed"}));
  EXPECT_EQ(person.Read("AlphaDialog/yes"), "Agreed");
  EXPECT_TRUE(ui.ShowDialogByName("BetaDialog"));
}

TEST_F(UIModuleTest, ATapOnADialogsOwnBackDoesNotCloseIt) {
  auto* dialog = UI::Show<AlphaDialog>({});
  person.Wait(0.5);
  const Rect place = Box::Of(dialog->object)->OnScreen();
  // A point 10 inside the left edge, at half height, where the dialog's own background takes the
  // tap.
  person.TapAt({place.x + 10, place.Center().y});
  EXPECT_TRUE(ui.HasDialogOpen());
}

TEST_F(UIModuleTest, ATapBesideADialogThatNobodyCanHaveReadLeavesItOpen) {
  // Each round taps first and then opens the dialog, as if the player were still tapping when it
  // came up. Pauses of 0.1 and 0.2 s at the same spot, and of 0.4 s further off, are too short.
  for (const auto& [pause, place] : {std::pair(0.1, Vec2(3)), {0.2, Vec2(3)}, {0.4, Vec2(3, 500)}}) {
    person.TapAt({3, 3});
    UI::Show<AlphaDialog>({});
    person.Wait(pause);
    person.TapAt(place);
    EXPECT_TRUE(ui.HasDialogOpen()) << pause;
    // The back key closes at once a dialog that was opened directly; only the tap beside it has to
    // wait.
    person.PressBack();
    EXPECT_FALSE(ui.HasDialogOpen()) << pause;
    person.Wait(1);
  }
  // After 1.6 s at the same spot, or 0.9 s further off, the tap counts and closes the dialog.
  for (const auto& [pause, place] : {std::pair(1.6, Vec2(3)), std::pair(0.9, Vec2(3, 500))}) {
    person.TapAt({3, 3});
    UI::Show<AlphaDialog>({});
    person.Wait(pause);
    person.TapAt(place);
    EXPECT_FALSE(ui.HasDialogOpen()) << pause;
    person.Wait(1);
  }
}

TEST_F(UIModuleTest, ACanvasFollowsTheOrderThatItsTargetHasAtTheEndOfTheFrame) {
  Canvas *target = Canvas::Create("target"), *own = Canvas::Create("own");
  own->object->Add<UGMSortingLayerUtil>()->SetOffsetSorting(2, target);
  // Changed after the offset was set, so an order worked out at that time would be out of date.
  target->order = 10;
  // A null target leaves the earlier one in force: the result is still 10 + 2.
  UGMSortingLayerUtil::SetTargetCanvas(own->object, nullptr);
  person.Wait(0.1);
  EXPECT_EQ(own->order, 12);
}

}  // namespace
}  // namespace game
