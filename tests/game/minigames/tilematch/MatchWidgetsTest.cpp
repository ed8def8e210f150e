// The smaller parts of the tile-match game, each by itself.
#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Scheduler.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/art/ModelView.h"
#include "game/minigames/tilematch/app/ApplicationStatus.h"
#include "game/minigames/tilematch/app/SceneManagerTool.h"
#include "game/minigames/tilematch/board/AnimalModelView.h"
#include "game/minigames/tilematch/board/CameraViewController.h"
#include "game/minigames/tilematch/config/ConfigLoader.h"
#include "game/minigames/tilematch/config/UserData.h"
#include "game/minigames/tilematch/shell/CameraFade.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/minigames/tilematch/ui/MatchWidgets.h"
#include "tests/engine/ui/Touch.h"

namespace game::AnimalMatch {
namespace {

// Tries out small pieces of the tile-match game one at a time, with simulated time in place of
// real waiting. A test sets up its own objects or services, acts on them, lets time run through
// Pass where the effect needs it, and then checks what can be seen from outside. The fixture's Run
// holds the services that the tests and the tested code share, and googletest builds a new fixture
// for each test.
struct MatchWidgetsTest : testing::Test {
  engine::Run run;
  // Splits the time evenly, so Pass(0.5) makes 20 frames of 0.025 seconds. The clock goes first in
  // each frame, so that the other services work with the new time.
  void Pass(double seconds, int frames = 20) {
    for (int i = 0; i < frames; ++i) {
      run.Get<Clock>().Step(seconds / frames);
      run.Get<Scheduler>().Step();
      run.Get<Input>().NextFrame();
      run.Get<World>().Update();
      run.Get<Tweens>().Step();
    }
  }
};

TEST_F(MatchWidgetsTest, AFreedAnimalBrightensInSteps) {
  auto& tables = run.Get<ConfigLoader>();
  tables.configPath = Files::Project("server/content/tilematch");
  tables.LoadCommonConfig();
  ChessControl piece(0, {1, {}});
  // The view is made while the piece counts as covered, so that the later Refresh has a change to
  // show.
  piece.isNotHide = false;
  auto* view = AnimalModelView::Create(piece, nullptr);
  const auto light = [&] { return view->object->GetInChildren<ModelView>()->GetLook().outline.a; };
  piece.isNotHide = true;
  view->Refresh(piece, false);
  float before = 0;
  // A jump from 0 straight to 1 would break the 0.4 limit between two readings. Five frames of
  // 0.08 seconds make 0.4 seconds, by which time the outline must be fully opaque.
  for (int step = 0; step < 5; ++step) {
    EXPECT_NEAR(light(), before, 0.4f);
    before = light();
    Pass(0.08, 1);
  }
  EXPECT_EQ(light(), 1);
}

TEST_F(MatchWidgetsTest, AFadeGoesOnFromWhereTheLastOneWasCutShort) {
  CameraFade fade;
  int dark = 0, clear = 0;
  fade.FadeIn(1, [&] { ++dark; });
  Pass(0.5);
  EXPECT_NEAR(fade.Alpha(), 0.5f, 0.01f);
  // The fade out starts at 0.5, not at 1, and has only half the way to go. That is why 0.55
  // seconds are enough for a fade given a full second.
  fade.FadeOut(
      1, [&] { ++clear; }, false, 10);
  EXPECT_EQ(dark, 1) << "whoever waited for it goes on at once";
  Pass(0.55);
  EXPECT_EQ(fade.Alpha(), 0);
  EXPECT_EQ(clear, 1);
  EXPECT_FALSE(fade.IsFading());

  // The phases last 0.2, 1 and 0.2 seconds. At 0.6 the screen is in the dark stretch, and at 1.6
  // the whole 1.4 seconds are over.
  fade.FadeInToOut(
      0.2f, 1, 0.2f, [&] { ++dark; }, [&] { ++clear; });
  Pass(0.6);
  EXPECT_EQ(fade.Alpha(), 1);
  Pass(1, 20);
  EXPECT_EQ(fade.Alpha(), 0);
  EXPECT_EQ(dark, 2);
  EXPECT_EQ(clear, 2);

  // Cutting this fade short runs its callback, which asks for a fade out in the middle of the
  // second FadeIn call. The second FadeIn must still win, so the nested callback never raises
  // clear above 2.
  fade.FadeIn(1, [&] { fade.FadeOut(0.1f, [&] { ++clear; }); });
  fade.FadeIn(1, [&] { ++dark; });
  Pass(1.1, 20);
  EXPECT_EQ(fade.Alpha(), 1) << "the one that was asked for last counts";
  EXPECT_EQ(dark, 3);
  EXPECT_EQ(clear, 2);
}

TEST_F(MatchWidgetsTest, AnArrowSwingsSidewaysOnTheFirstLevelAlone) {
  UserData& user = run.Get<SaveSystem>().LoadUserData("device");
  for (const int level : {1, 2}) {
    user.currentlevel = level;
    Object* arrow = Object::Create("arrow");
    arrow->Add<TipLevitate>();
    Pass(0.2);
    // Comparing with the level checks both directions at once: on level 1 x must pass 10 and y
    // must not, and on level 2 the other way round.
    EXPECT_EQ(arrow->LocalPosition().x > 10, level == 1);
    EXPECT_EQ(arrow->LocalPosition().y > 10, level == 2);
  }
}

TEST_F(MatchWidgetsTest, ASwitchTakesNoTapsWhileItsHandleSlides) {
  Object* object = Box::Create("switch", Canvas::Create("canvas")->object)->object;
  // The switch stays inactive until its handle and button are in place, so it doesn't start half
  // assembled.
  object->SetActive(false);
  Box* handle = Box::Create("handle", object);
  handle->SetPosition({-30, 4});
  auto* toggle = object->Add<SwitchToggle>();
  toggle->handle = handle->object;
  const auto* button = object->Add<Button>();
  object->SetActive(true);
  // Without the slide the handle is at its place at once. Being on mirrors x from -30 to 30 and
  // leaves y alone.
  toggle->OnSwitch(true, false);
  EXPECT_TRUE(button->interactable);
  EXPECT_EQ(handle->Position(), Vec2(30, 4));
  toggle->OnSwitch(false, true);
  EXPECT_FALSE(button->interactable);
  Pass(0.6);
  EXPECT_TRUE(button->interactable);
  EXPECT_EQ(handle->Position(), Vec2(-30, 4));
}

TEST_F(MatchWidgetsTest, ABoxFollowsTheFingerThatDragsIt) {
  const Box* box = Box::Create("panel", Canvas::Create("canvas")->object);
  box->object->Add<Blocker>();
  const auto* panel = box->object->Add<DragMove>();
  const Vec2 from = box->OnScreen().Center(), way(200, 50), to = from + way;
  Touch touch;
  touch.Press(from);
  touch.Move(from + way / 2.f);  // the drag begins here
  touch.Move(to);
  EXPECT_TRUE(panel->IsDrag());
  touch.Lift(to);
  EXPECT_FALSE(panel->IsDrag());
  // Movement counts from where the drag began, so the box travels (100, 25) and not the finger's
  // full (200, 50).
  EXPECT_LT(glm::distance(box->OnScreen().Center(), from + way / 2.f), 1);
}

TEST_F(MatchWidgetsTest, AConclusionUnfolds) {
  Object* object = Object::Create("conclusion");
  object->Add<ConclusionController>();
  Pass(0.2);
  EXPECT_NEAR(object->LocalScale().y, 0.5f, 0.11f);
  Pass(0.3);
  // The comparison is exact, so the unfolding has to end on full scale and not merely close to it.
  EXPECT_EQ(object->LocalScale(), Vec3(1));
}

TEST_F(MatchWidgetsTest, AnItemChoosesTheOneThatItNames) {
  Canvas* canvas = Canvas::Create("choice", 1);
  // An index names the position to choose, not the item's own. The second item carries 0, so
  // clicking it selects the first.
  for (const int index : {0, 0, 2}) {
    Object* object = Box::Create("item", canvas->object)->object;
    auto* item = object->Add<ToggleItem>();
    item->index = index;
    item->itemImage = object->Add<Image>();
    item->button = object->Add<Button>();
  }
  const auto& items = canvas->object->Add<ToggleItemGroup>()->allToggleItem;
  EXPECT_TRUE(items[1]->IsOn());
  items[1]->button->onClick.Raise();
  EXPECT_TRUE(items[0]->IsOn());
  EXPECT_FALSE(items[1]->IsOn());
  EXPECT_EQ(items[0]->itemImage->color, items[0]->selectedColor);
}

TEST_F(MatchWidgetsTest, TheCameraFollowsAFingerWithinItsRangeAndGlidesToAStop) {
  Object* eye = Object::Create("eye");
  auto* pan = eye->Add<CameraViewController>();
  pan->camera = eye->Add<Camera>();
  // No frame follows the release, so a position read right after a drag doesn't include any
  // gliding yet.
  const auto drag = [&](float to) {
    Input& input = run.Get<Input>();
    input.Push(InputEvent::Mouse({500, 500}, true));
    Pass(0.05, 1);
    input.Push(InputEvent::Move({500, to}));
    Pass(0.05, 1);
    input.Push(InputEvent::Mouse({500, to}, false));
  };
  drag(300);
  EXPECT_EQ(eye->LocalPosition().z, 0) << "there is no room";
  pan->maxZ = 20;
  Publish(CameraEvent{CameraEventType::CanNotMoveCamera});
  drag(300);
  EXPECT_EQ(eye->LocalPosition().z, 0) << "somebody else moves it";
  Publish(CameraEvent{CameraEventType::CanMoveCamera});
  // The finger moves only 5 here, against 200 in the other drags.
  drag(495);
  EXPECT_EQ(eye->LocalPosition().z, 0) << "a tap that wavers";
  drag(300);
  const float dragged = eye->LocalPosition().z;
  EXPECT_GT(dragged, 0);
  // The glide must carry the camera past the point where the finger left it, yet stay within maxZ
  // and come to a complete stop.
  Pass(5, 100);
  EXPECT_GT(eye->LocalPosition().z, dragged);
  EXPECT_LE(eye->LocalPosition().z, 20);
  EXPECT_EQ(pan->Speed(), 0);
}

TEST_F(MatchWidgetsTest, AStatusIsLeftBeforeTheNextBeginsAndFailuresStopNobody) {
  // Member functions of a local class can't use the enclosing function's ordinary variables, hence
  // the static, which has to be cleared in case the test is repeated.
  static std::string told;
  told.clear();
  struct Resting : ApplicationStatusBase {
    void OnCreate() override { told += "made "; }
    void OnEnterStatus() override { told += "rests "; }
    void OnExitStatus() override { told += "wakes "; }
  };
  struct Playing : ApplicationStatusBase {
    void OnEnterStatus() override { told += "plays "; }
  };
  auto& statuses = run.Get<ApplicationStatusManager>();
  statuses.DoEnterStatus<Resting>();
  statuses.DoEnterStatus<Playing>();
  // Resting is entered again without a second "made", because a status is created once and then
  // kept.
  statuses.DoEnterStatus<Resting>();
  EXPECT_EQ(told, "made rests wakes plays rests ");
  EXPECT_EQ(&statuses.Current(), &statuses.GetStatus<Resting>());

  struct Failing : ApplicationGlobalLogicBase {
    void Update() override { throw std::runtime_error("it can't go on"); }
  };
  struct Counting : ApplicationGlobalLogicBase {
    int updates = 0;
    void Update() override { ++updates; }
  };
  GlobalLogicManager logics;
  logics.InitLogic<Failing>();
  logics.InitLogic<Counting>();
  Counting* counting = logics.GetLogic<Counting>();
  // Registering the same type again must keep the first instance. A second one would change the
  // pointer or count an extra update.
  logics.InitLogic<Counting>();
  logics.OnUpdate();
  EXPECT_EQ(logics.GetLogic<Counting>(), counting);
  EXPECT_EQ(counting->updates, 1);
}

TEST_F(MatchWidgetsTest, ASceneSaysWhenItIsThereAndTheWayBackIsRemembered) {
  World& world = run.Get<World>();
  // The name is captured by value because the builder runs after the loop variable is gone.
  for (const char* name : {"Yard", "Barn", "DevelopmentScene"})
    world.DefineScene(name, [name] { Object::Create(name); });
  SceneManagerTool scenes;
  int loaded = 0;
  const auto load = [&](const char* name) {
    scenes.LoadScene(name, [&] { ++loaded; });
    Pass(0.2);
  };
  load("Yard");
  load("Barn");
  EXPECT_EQ(loaded, 2);
  EXPECT_FALSE(world.FindScene("Yard"));
  scenes.ReturnToPreviousScene();
  Pass(0.2);
  EXPECT_EQ(world.ActiveScene().name, "Yard");
  scenes.LoadScene("Barn", nullptr, SceneManagerTool::Mode::Additive);
  Pass(0.2);
  EXPECT_TRUE(world.FindScene("Yard"));
  // No time passes before the checks, so unloading and its callback must both be done when the
  // call returns.
  scenes.UnloadScene("Barn", [&] { ++loaded; });
  EXPECT_EQ(loaded, 3);
  EXPECT_FALSE(world.FindScene("Barn"));

  run.Get<ApplicationStatusManager>().DoEnterStatus<DevelopmentStatus>();
  Pass(0.2);
  EXPECT_EQ(world.ActiveScene().name, "DevelopmentScene");
}

TEST_F(MatchWidgetsTest, ASaveOutlivesTheRunAndADamagedOneIsPutAside) {
  {
    UserData& user = run.Get<SaveSystem>().LoadUserData("device");
    EXPECT_EQ(user.currentlevel, 1);
    EXPECT_EQ(user.allPropsItem.balloonNum, 2);
    user.currentlevel = 7;
    run.Get<SaveSystem>().SaveUserData();
  }
  // A separate SaveSystem has nothing in memory from the first, so the 7 can only come from the
  // saved file.
  SaveSystem again;
  EXPECT_EQ(again.LoadUserData("device").currentlevel, 7);
  const std::string file = SaveSystem::UserPath() + "device.json";
  // The JSON breaks off before its value. Loading must then fall back to level 1 and keep the
  // unreadable file under another name.
  Files::Write(file, "{\"Currentlevel\": ");
  SaveSystem third;
  EXPECT_EQ(third.LoadUserData("device").currentlevel, 1);
  EXPECT_TRUE(Files::Exists(file + ".broken"));
}

}  // namespace
}  // namespace game::AnimalMatch
