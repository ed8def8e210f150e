/*
 * Tests what ends up on the screen, by drawing into a small headless window and reading pixels
 * back. The fixture looks straight down at black ground, so that a place in the world maps to a
 * pixel by simple sums, and Seen runs one frame and returns the color at such a place. Later tests
 * change the quality, hold pictures back through Stage and HiddenWork, or replace the clock's
 * watch to control how long work seems to take.
 */
#include "engine/stage/Stage.h"

#include <atomic>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/HiddenWork.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Input.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/LastBlur.h"
#include "engine/stage/Particles.h"
#include "engine/stage/SceneImage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "tests/engine/BoxMesh.h"

namespace engine {
namespace {

struct StageTest : testing::Test {
  engine::Run run;
  Engine& engine = run.Get<Engine>();
  Camera* camera = nullptr;

  void SetUp() override {
    ASSERT_TRUE(run.Get<Window>().Open({.size = {200, 100}, .headless = true}));
    // The plain tier keeps the pictures simple; tests about blurring choose another quality
    // themselves.
    run.Get<Renderer>().SetQuality({.tier = Quality::Tier::Plain});
    // From above, x to the right and z up; 20 units wide and 10 high.
    Object* eye = Object::Create("camera");
    eye->SetPosition({0, 20, 0});
    eye->SetRotation(glm::angleAxis(glm::radians(90.f), Vec3(1, 0, 0)));
    camera = eye->Add<Camera>();
    camera->orthographic = true;
    camera->background = Color{0, 0, 0};
  }
  // Covers 2 by 2 units around its object, which is 20 by 20 pixels.
  std::shared_ptr<Mesh> Box(Color color) {
    return std::make_shared<Mesh>(BoxMesh({-1, 0, -1}, {1, 1, 1}, color));
  }
  // One unit is 10 pixels and the middle is (100, 50), so (-4, 2) is read at column 60, row 70. x
  // must stay from -10 to below 10 and z from -5 to below 5, or the read leaves the picture. Each
  // call also moves the clock by 0.01 and draws, which matters where tests count time or frames.
  Color Seen(float x, float z) {
    engine.Step(0.01);
    engine.Draw();
    const Bitmap image = engine.Picture().Read();
    const uint8_t* pixel = &image.pixels[(size_t(50 + z * 10) * 200 + size_t(100 + x * 10)) * 4];
    return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255};
  }
};

TEST_F(StageTest, DrawablesFollowTheirObjects) {
  Object* cart = Object::Create("cart");
  Object* wheel = Object::Create("wheel", cart);
  auto* drawable = wheel->Add<Drawable>(Box(Color::Hex(0xE8694A)));
  wheel->SetLocalPosition({2, 0, 0});
  EXPECT_GT(Seen(2, 0).r, 0.5f);
  // The wheel sits 2 to the right of the cart, so it shows at -6 + 2 = -4.
  cart->SetPosition({-6, 0, 2});
  EXPECT_GT(Seen(-4, 2).r, 0.5f);
  EXPECT_LT(Seen(2, 0).r, 0.1f);
  cart->SetActive(false);
  EXPECT_LT(Seen(-4, 2).r, 0.1f);
  cart->SetActive(true);
  EXPECT_GT(Seen(-4, 2).r, 0.5f);
  drawable->SetMesh(Box(Color::Hex(0x2020FF)));
  EXPECT_GT(Seen(-4, 2).b, 0.5f);

  Object* copy = Object::Instantiate(*cart);
  copy->SetPosition({-2, 0, 0});
  // The copy must go on drawing its mesh after the original is gone.
  cart->DestroyNow();
  EXPECT_GT(Seen(0, 0).b, 0.5f);
  EXPECT_LT(Seen(-4, 2).b, 0.1f);
  copy->DestroyNow();
  EXPECT_EQ(run.Get<Stage>().world.InstanceCount(), 0);
}

TEST_F(StageTest, CamerasFindPlacesAndPixels) {
  engine.Step(0.01);
  for (bool orthographic : {true, false}) {
    camera->orthographic = orthographic;
    for (Vec3 place : {Vec3(0, 0, 0), Vec3(3, 1, -2), Vec3(-4, 5, 1)}) {
      const Vec3 seen = camera->ToWindow(place);
      // The third number is the depth below the camera, which hangs at height 20. ToWorld needs it
      // to find the way back.
      EXPECT_NEAR(seen.z, 20 - place.y, 1e-3f);
      EXPECT_LT(glm::distance(camera->ToWorld(seen), place), 1e-3f);
      const Ray ray = camera->RayThrough(Vec2(seen));
      // The cross product vanishes just when the place lies on the line of the ray.
      EXPECT_LT(glm::length(glm::cross(ray.direction, place - ray.origin)), 1e-3f);
    }
  }
  camera->orthographic = true;
  EXPECT_LT(glm::distance(Vec2(camera->ToWindow({5, 0, 2})), Vec2(150, 70)), 1e-3f);
  // The camera now fills the right half, from 100 to 200, with its middle at 150.
  camera->viewport = {0.5f, 0, 0.5f, 1};
  EXPECT_LT(glm::distance(Vec2(camera->ToWindow({0, 0, 0})), Vec2(150, 50)), 1e-3f);
}

TEST_F(StageTest, FingersReachThingsInTheScene) {
  struct Mover : Component, DragTarget {
    Vec2 moved{0};
    void OnDrag(const PointerEvent& event) override { moved += event.delta; }
  };
  Object* barn = Object::Create("barn");
  barn->SetPosition({5, 0, 0});
  barn->Add<BoxCollider>(Vec3(2));
  auto* mover = barn->Add<Mover>();
  auto drag = [&] {
    Input& input = run.Get<Input>();
    // The press at (150, 50) lands on the barn at x = 5. The moves add 20 and then (10, 5),
    // together (30, 5). They go on counting although the pointer has left the barn, which ends at
    // pixel 160.
    for (auto event : {InputEvent::Mouse({150, 50}, true), InputEvent::Move({170, 50}),
                       InputEvent::Move({180, 55}), InputEvent::Mouse({180, 55}, false)}) {
      input.Push(event);
      engine.Step(0.01);
      EXPECT_FALSE(run.Get<Pointers>().BeganOverUi(PointerEvent::kMouseLeft));
    }
    return std::exchange(mover->moved, Vec2(0));
  };
  engine.Step(0.01);
  EXPECT_EQ(drag(), Vec2(0));
  // The same drag did nothing before: a camera passes pointers to the scene only when told to.
  camera->takesPointers = true;
  EXPECT_EQ(drag(), Vec2(30, 5));
}

TEST_F(StageTest, BlurredPicturesAreDrawnNowAndThen) {
  run.Get<Renderer>().SetQuality({});
  Object* barn = Object::Create("barn");
  barn->Add<Drawable>(Box(Color::Hex(0xE8694A)));
  // The box ends at x = 1, so 1.6 is dark in a sharp picture and gets color only from blurring.
  EXPECT_LT(Seen(1.6f, 0).r, 0.02f);
  const Hold blurred = run.Get<Stage>().blurred.Take();
  const float soft = Seen(1.6f, 0).r;
  EXPECT_GT(soft, 0.05f);
  EXPECT_LT(soft, 0.6f);
  barn->SetPosition({6, 0, 0});
  // The barn has moved, yet the old blurred picture is still shown; it is drawn anew only after
  // the 0.1 seconds below.
  EXPECT_EQ(Seen(1.6f, 0).r, soft);
  engine.Step(0.1);
  const float without = Seen(1.6f, 0).r;
  EXPECT_LT(without, soft / 2);

  // While the pointer moves, no blurred picture is drawn anew: a list that is being scrolled would stutter.
  barn->SetPosition(Vec3(0));
  // These frames add up to 0.2 seconds, more than was enough for a new picture above, so it is the
  // pointer that holds it back.
  for (int frame = 0; frame < 20; ++frame) {
    run.Get<Input>().Push(InputEvent::Move({float(frame), 50}));
    EXPECT_EQ(Seen(1.6f, 0).r, without);
  }
  engine.Step(2);
  EXPECT_GT(Seen(1.6f, 0).r, without);

  // A plain picture is for machines on which each takes long.
  run.Get<Renderer>().SetQuality({.tier = Quality::Tier::Plain});
  barn->SetPosition({6, 0, 0});
  const float before = Seen(1.6f, 0).r;
  // After 5 seconds the plain tier still shows the old picture; 6 more bring a new one.
  engine.Step(5);
  EXPECT_EQ(Seen(1.6f, 0).r, before);
  engine.Step(6);
  EXPECT_LT(Seen(1.6f, 0).r, before / 2);
}

TEST_F(StageTest, HoldsStillUntilAWindowCoversIt) {
  Stage& stage = run.Get<Stage>();
  Object* barn = Object::Create("barn");
  barn->Add<Drawable>(Box(Color::Hex(0xE8694A)));
  const float sharp = Seen(0, 0).r;
  stage.holdsStill = stage.blursSoon = true;
  EXPECT_NEAR(Seen(0, 0).r, sharp, 0.02f);
  EXPECT_TRUE(run.Get<LastBlur>().picture) << "it comes up over the sharp one";
  // The barn is gone from the middle, but the held picture must go on showing it until
  // `holdsStill` is cleared.
  barn->SetPosition({6, 0, 0});
  EXPECT_NEAR(Seen(0, 0).r, sharp, 0.02f);
  stage.holdsStill = false;
  EXPECT_LT(Seen(0, 0).r, sharp / 2);

  // Holds the picture without the barn. When the barn comes back behind clouds, the held picture
  // has to be replaced although `holdsStill` stays set.
  stage.holdsStill = true;
  EXPECT_LT(Seen(0, 0).r, sharp / 2);
  run.Get<HiddenWork>().isHidden = true;
  barn->SetPosition(Vec3(0));
  Seen(0, 0);
  run.Get<HiddenWork>().isHidden = false;
  EXPECT_NEAR(Seen(0, 0).r, sharp, 0.02f) << "clouds have hidden what came since";
}

TEST_F(StageTest, CloudsPartOverNoTraceOfAnotherPlace) {
  run.Get<Renderer>().SetQuality({.tier = Quality::Tier::Plain, .scale = 0.5f});
  camera->background = std::nullopt;
  const auto placeOf = [&](Color color, float size) {
    Object* place = Object::Create("place");
    place->Add<Drawable>(Box(color));
    place->SetLocalScale({size, 1, size});
    return place;
  };
  std::vector<Bitmap> seen;
  // Both rounds end with the same white place and differ just in the color of the one before it.
  // If a single pixel kept something of that, the two pictures would differ.
  for (const Color before : {Color::Hex(0xE8694A), Color::Hex(0x2020FF)}) {
    Object* left = placeOf(before, 10);
    for (int frame = 0; frame < 3; ++frame) Seen(0, 0);
    run.Get<HiddenWork>().isHidden = true;
    // Destroyed while hidden, so the change of place happens where the clouds cover it.
    left->Destroy();
    Object* entered = placeOf(Color::Hex(0xFFFFFF), 2.3f);
    Seen(0, 0);
    run.Get<HiddenWork>().isHidden = false;
    Seen(0, 0);
    seen.push_back(engine.Picture().Read());
    entered->Destroy();
  }
  EXPECT_TRUE(seen[0].pixels == seen[1].pixels);
}

TEST_F(StageTest, BehindTheFirstWindowTheIslandGetsFine) {
  run.Get<Renderer>().SetQuality({.tier = Quality::Tier::Plain, .scale = 0.5f, .growsFine = true});
  camera->background = std::nullopt;
  Object::Create("barn")->Add<Drawable>(Box(Color::Hex(0xE8694A)));
  Seen(0, 0);
  {
    // The hold ends with this block, so the last picture is drawn without a window over it. The
    // hundred frames inside give Refine its chances to work.
    const Hold window = run.Get<Stage>().blurred.Take();
    for (int frame = 0; frame < 100; ++frame) {
      Seen(0, 0);
      engine.Refine([] { return 0.; });
    }
  }
  Seen(0, 0);
  EXPECT_TRUE(run.Get<Renderer>().HadBackdrop());
}

TEST_F(StageTest, AnIslandThatFillsBehindAWindowIsSeenSoon) {
  const Hold blurred = run.Get<Stage>().blurred.Take();
  const float empty = Seen(0, 0).r;
  const std::shared_ptr<Mesh> box = Box(Color::Hex(0xE8694A));
  for (int i = 0; i < 20; ++i) Object::Create("barn")->Add<Drawable>(box);
  engine.Step(0.5);
  // A moving pointer puts off new blurred pictures, as an earlier test shows. Here the scene has
  // filled up since the last one, and it must come all the same once `isCrossed` is cleared.
  run.Get<Input>().Push(InputEvent::Move({20, 50}));
  run.Get<Stage>().isCrossed = true;
  EXPECT_NEAR(Seen(0, 0).r, empty, 0.02f) << "but not before that is open";
  run.Get<Stage>().isCrossed = false;
  EXPECT_GT(Seen(0, 0).r, empty + 0.3f);
}

// What hides them must go on moving.
TEST_F(StageTest, BehindCloudsNoPictureWaitsForWhatIsYetToBeMade) {
  const auto here = std::this_thread::get_id();
  // Atomic, because `make` may run on another thread while this one draws.
  std::atomic<int> madeHere = 0, madeAside = 0;
  std::vector<Mesh::Level> levels(2);
  // The first level has to be made, the second brings its data along. Counting by thread shows
  // where the making happened: it must be once, and not on the thread that draws.
  levels[0].make = [&] {
    ++(std::this_thread::get_id() == here ? madeHere : madeAside);
    return BoxMesh({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A));
  };
  levels[0].height = 0.001f;
  levels[1].data = BoxMesh({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A));
  Object::Create("barn")->Add<Drawable>(std::make_shared<Mesh>(std::move(levels)));

  constexpr int kIcons = 5;
  // Static, so that the watch's lambda can read it without a capture. Time passes only where the
  // test adds to it.
  static double watch = 0;
  run.Get<Clock>().SetWatch([] { return watch; });
  int painted = 0;
  run.Get<Pictures>().SetMaker([&](std::string_view) {
    // Each picture seems to take 0.02 seconds, which uses up a frame's time for hidden work. So
    // one icon is painted per frame.
    watch += 0.02, ++painted;
    return Pictures::Drawing{Bitmap::Missing()};
  });
  Canvas* canvas = Canvas::Create("canvas", 0, nullptr, {200, 100});
  // Each icon gets a sprite name of its own, or one painting could serve them all.
  for (int i = 0; i < kIcons; ++i)
    engine::Box::Create("icon", canvas->object, {20, 20})->object->Add<Image>()->sprite =
        fmt::format("{}", i);

  auto& work = run.Get<HiddenWork>();
  work.isHidden = true;
  for (int frame = 1; frame <= kIcons; ++frame) {
    engine.Step(0.01);
    // Cleared after Step, so that the value checked below comes from Draw alone. It stays set
    // until the fifth icon is painted.
    work.lacks = false;
    engine.Draw();
    EXPECT_EQ(painted, frame) << "each of them is enough for one";
    EXPECT_EQ(work.lacks, frame < kIcons);
  }
  EXPECT_FALSE(run.Get<Stage>().IsReady());
  while (!run.Get<Stage>().IsReady()) std::this_thread::yield();
  work.isHidden = false;
  EXPECT_GT(Seen(0, 0).r, 0.5f);
  EXPECT_EQ(madeHere, 0);
  EXPECT_EQ(madeAside, 1);
}

TEST_F(StageTest, WhatSlowCloudsHideGetsAsMuchTimeAsTheyTake) {
  constexpr double kPiece = 0.01;
  static double watch = 0;
  run.Get<Clock>().SetWatch([] { return watch; });
  auto& work = run.Get<HiddenWork>();
  work.isHidden = true;
  // Pairs of what the clouds take and what the work beside them may take. The middle one gets the
  // same time, 0.06; quick clouds still leave 0.015, and very slow ones no more than 0.1.
  for (const auto& [clouds, expected] : {std::pair(0.005, 0.015), {0.06, 0.06}, {30., 0.1}}) {
    double worked = 0;
    // The clouds' time is added at the end of a frame, so it can affect only the next one.
    // `worked` starts anew each time and the last frame counts.
    for (int frame = 0; frame < 3; ++frame) {
      engine.Step(0.01);
      // Works in pieces until the time is up, so the result can miss the limit by one piece, which
      // is the tolerance below.
      for (worked = 0; work.HasTime(); worked += kPiece) watch += kPiece;
      watch += clouds;
    }
    EXPECT_NEAR(worked, expected, kPiece) << clouds;
  }
  work.isHidden = false;
}

TEST_F(StageTest, ParticlesRiseLiveAndGo) {
  auto* smoke = Object::Create("chimney")->Add<Particles>(
      Spray{.rate = 20, .burst = 3, .seconds = 1, .life = {0.5f, 0.5f}, .velocity = {4, 0, 0}});
  auto step = [&](int frames) {
    for (int i = 0; i < frames; ++i) engine.Step(0.05);
  };
  step(2);
  EXPECT_GE(smoke->Count(), 3);
  step(14);
  EXPECT_NEAR(smoke->Count(), 10, 1);
  engine.Draw();
  float farthest = 0;
  for (const Dot& dot : run.Get<Stage>().world.dots) farthest = std::max(farthest, dot.position.x);
  EXPECT_NEAR(farthest, 2, 0.3f);

  smoke->Pause();
  const int held = smoke->Count();
  // Two seconds would be enough to end the spray if the pause didn't stop its time.
  step(40);
  EXPECT_EQ(smoke->Count(), held);
  smoke->Pause(false);
  // One more second makes 1.8 in all. The last particles leave at 1 and die by 1.5, so none is
  // left.
  step(20);
  EXPECT_EQ(smoke->Count(), 0);
  EXPECT_FALSE(smoke->IsPlaying());
  smoke->Play();
  step(2);
  EXPECT_GE(smoke->Count(), 3);
}

TEST_F(StageTest, CamerasShowLayersOverEachOtherAndInTheInterface) {
  Object* barn = Object::Create("barn");
  barn->SetPosition({-2, 0, 0});
  barn->Add<Drawable>(Box(Color::Hex(0xE8694A)));
  Object* prize = Object::Create("prize");
  prize->layer = 3;
  prize->Add<Drawable>(Box(Color::Hex(0x2020FF)));
  // Leaves out layer 3 alone, so the prize is hidden from the first camera.
  camera->layers = ~(1u << 3);
  EXPECT_LT(Seen(0, 0).b, 0.1f);

  Object* second = Object::Instantiate(*camera->object);
  auto* closer = second->Get<Camera>();
  closer->layers = 1u << 3;
  // Clear rather than black, so the first camera's picture with the barn stays visible under the
  // prize.
  closer->background = Color{0, 0, 0, 0};
  EXPECT_GT(Seen(0, 0).b, 0.5f);
  EXPECT_GT(Seen(-2, 0).r, 0.5f);

  closer->SetEnabled(false);
  EXPECT_LT(Seen(0, 0).b, 0.1f);
  // A square of 20 pixels, 4 units above the middle, shows the prize alone.
  closer->halfHeight = 2;
  engine::Box* box =
      engine::Box::Create("image", Canvas::Create("canvas", 0, nullptr, {200, 100})->object, {20, 20});
  box->SetPosition({0, 40});
  // The camera is still switched off as a layer over the window, but the image can show what it
  // sees.
  box->object->Add<SceneImage>()->camera = closer;
  EXPECT_GT(Seen(0, 4).b, 0.5f);
  EXPECT_LT(Seen(0.8f, 4).b, 0.1f);
  EXPECT_LT(Seen(0, 0).b, 0.1f);
}

}  // namespace
}  // namespace engine
