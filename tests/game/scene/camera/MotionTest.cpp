// What the hand moves, moves like a thing: frame by frame, in pixels of a screen that is 1080 high. MOTION=1
// prints the frames of each gesture, with a bar where the hand has let go. With an ALBUM as well it draws
// them, prints how long that took while the thing moved and while it stood, and keeps a strip of pictures in
// which mill and fountain turn and flow.
#include <gtest/gtest.h>

#include <chrono>
#include <ctime>
#include <numeric>
#include <thread>

#include "engine/core/Clock.h"
#include "engine/net/Network.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Construction.h"
#include "game/shell/VantorQualitySettings.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

// Pushes mouse events into the input, steps the engine by fixed frames and notes how far a watched
// point goes on the screen in each of them. The thing watched is a function that returns its place
// in the window, so the same checks serve the island, a list and a carried building. Drag and Turn
// play a gesture through Step and Watch and hand back a Motion, whose numbers ExpectThingIn and
// ExpectEased hold against limits. All of them rely on `middle` and `pixel`, which Measure must
// set again whenever the window gets another size.
class MotionTest : public Builder {
 protected:
  // In seconds. Times 1000 it turns a hand's speed into pixels a frame: 0.6 px/ms makes 10 pixels.
  static constexpr double kFrame = 1 / 60.;
  using Where = std::function<Vec2()>;
  // How far a thing has moved in each frame, before and after the hand let go.
  struct Motion {
    // One entry a frame, in pixels of a 1080 high screen. The frame of the press and those of a
    // rest count as held.
    std::vector<float> held, after;
    // Adds up the lengths of all steps, so going forth and back counts twice and doesn't cancel
    // out.
    float Slid() const { return std::accumulate(after.begin(), after.end(), 0.f); }
  };
  struct Hand {
    float speed;       // pixels a millisecond
    float way = 300;   // pixels
    // With 0 the button goes up right after the last move, which makes it a throw.
    double rests = 0;  // seconds, before it lets go
  };

  void SetUp() override {
    Builder::SetUp();
    GameManager::BubbleModule().DisableAllBuildingBubbleObject();
    if (isTimed) {
      engine::Run::Get<Window>().Resize({1280, 720});
      const auto level = VantorQualitySettings::GetCustomPerformanceLevel(Device::Detect());
      engine::Run::Get<Renderer>().SetQuality(VantorQualitySettings::GetQuality(level));
      for (int frame = 0; frame < 30; ++frame) Frame();  // until all has reached the card
      // The frames of loading would otherwise be counted with those of the first gesture.
      costs.clear();
    }
    // Comes last because a timed run has just changed the size of the window.
    Measure();
  }
  // Half the window's height is 540 on a 1080 high screen; at a height of 720 it is 360, so
  // `pixel` becomes 0.67 and gestures shrink with the window.
  void Measure() {
    middle = engine::Run::Get<Canvases>().Window() / 2.f;
    pixel = middle.y / 540;
  }
  void Frame() {
    test.server.Update();
    test.web.Settle(engine::Network::Get());
    auto& engine = engine::Run::Get<engine::Engine>();
    // The clocks start behind the server and the network, so a cost holds only the engine's step,
    // the drawing and the reading back.
    const auto start = std::chrono::steady_clock::now();
    const std::clock_t work = std::clock();
    engine.Step(kFrame);
    if (!isTimed) return;
    engine.Draw();
    engine.Picture().Read();  // waits for the last pixel
    const double cores = std::thread::hardware_concurrency();
    // std::clock adds up the processor time of the whole process, so it is shared out among the
    // cores: 16 ms of work on 8 cores is noted as 2.
    costs.push_back(
        {std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count(),
         double(std::clock() - work) * 1000 / CLOCKS_PER_SEC / cores});
  }
  void Push(InputEvent event) { engine::Run::Get<Input>().Push(std::move(event)); }

  // Runs one frame and returns how far the thing went in it. The exchange leaves the new place in
  // `last` for the next call, so a caller must keep passing the same variable.
  float Step(const Where& thing, Vec2& last) {
    Frame();
    const Vec2 now = thing();
    const float way = glm::distance(now, std::exchange(last, now)) / pixel;
    // Frame has just added the cost of this very frame, so the last entry is the one to mark.
    if (isTimed) costs.back().isMoving = way > 0.1f;
    return way;
  }
  void Watch(const Where& thing, double seconds, std::vector<float>& steps) {
    Vec2 last = thing();
    // With 0 seconds no frame runs and nothing is added.
    for (double t = 0; t < seconds; t += kFrame) steps.push_back(Step(thing, last));
  }
  // Expects `direction` to have length 1, as the way in pixels is multiplied by it.
  Motion Drag(const std::string& name, const Where& thing, Vec2 from, Vec2 direction, const Hand& hand) {
    Motion motion;
    Push(InputEvent::Move(from));
    Push(InputEvent::Mouse(from, true));
    Vec2 last = thing(), at = from;
    motion.held.push_back(Step(thing, last));
    for (float way = 0; way < hand.way;) {
      // The way grows before it is used, so the last move may pass `hand.way` by less than one
      // frame's step. At 0.6 px/ms the 300 pixels take about 30 frames.
      way += hand.speed * float(kFrame) * 1000;
      // Each place is reckoned from the start and not from the place before, so rounding doesn't
      // pile up.
      Push(InputEvent::Move(at = from + direction * way * pixel));
      motion.held.push_back(Step(thing, last));
    }
    // No move is pushed here: the hand stays where it was while the frames go on.
    Watch(thing, hand.rests, motion.held);
    // Lets go exactly where the last move ended, so the release adds no motion of its own.
    Push(InputEvent::Mouse(at, false));
    Watch(thing, 2.5, motion.after);
    return Print(name, motion);
  }
  // A wheel has no hand that lets go, so `held` stays empty and all motion is found in `after`.
  Motion Turn(const std::string& name, const Where& thing, Vec2 at) {
    Motion motion;
    Push(InputEvent::Turn(at, {0, -1}));
    Watch(thing, 0.5, motion.after);
    return Print(name, motion);
  }
  Motion Print(const std::string& name, const Motion& motion) {
    // Gestures without a name stay silent. The motion is passed through in either case, so callers
    // can return the result directly.
    if (!std::getenv("MOTION") || name.empty()) return motion;
    std::string line = name + ":";
    for (const float step : motion.held) line += fmt::format(" {:.0f}", step);
    line += " |";
    for (const float step : motion.after) line += fmt::format(" {:.0f}", step);
    std::puts(line.substr(0, line.find_last_not_of(" 0") + 1).c_str());
    PrintCosts("moving", true);
    PrintCosts("standing", false);
    // What follows starts its own count, or the next gesture would be printed with this one's
    // frames.
    costs.clear();
    return motion;
  }

  void PrintCosts(std::string_view what, bool isMoving) const {
    std::vector<double> times, works;
    for (const Cost& cost : costs) {
      if (cost.isMoving != isMoving) continue;
      times.push_back(cost.time);
      works.push_back(cost.work);
    }
    // Without a frame of this kind there is no middle or last element to print.
    if (times.empty()) return;
    // Times and works are sorted apart from each other, so the middle and the longest of each may
    // come from different frames.
    std::ranges::sort(times);
    std::ranges::sort(works);
    fmt::print("  {}: {} frames took {:.0f} ms, the longest {:.0f}; of all cores' time {:.0f} and {:.0f}\n", what,
               times.size(), times[times.size() / 2], times.back(), works[works.size() / 2], works.back());
  }

  // How light the picture is round a point of the window, from 0 to 1.
  float LightAt(Vec2 point) const {
    auto& engine = engine::Run::Get<engine::Engine>();
    // In a timed run Frame has already drawn this picture.
    if (!isTimed) engine.Draw();
    const Bitmap picture = engine.Picture().Read();
    const IVec2 reach(36 * pixel), most = picture.size - 1;
    // Cuts the square off at the picture's edges. As `high` is never below `low`, at least one
    // pixel is left and the division at the end is by no less than 1.
    const IVec2 low = glm::clamp(IVec2(point) - reach, IVec2(0), most),
                high = glm::clamp(IVec2(point) + reach, low, most);
    double light = 0;
    for (int y = low.y; y <= high.y; ++y)
      for (int x = low.x; x <= high.x; ++x)
        for (int part = 0; part < 3; ++part)
          light += picture.pixels[size_t((y * picture.size.x + x) * 4 + part)];
    // The sum holds three parts of up to 255 for each pixel; the fourth byte is left out.
    return float(light / (3 * 255) / double((high.x - low.x + 1) * (high.y - low.y + 1)));
  }

  // Six moments side by side, a row for each thing, cut out of the picture round it.
  Bitmap Strip(const std::vector<const Object*>& things) {
    // Works only in a timed run, since it reads the picture that Frame draws there.
    constexpr int kMoments = 6, kSide = 200;
    Bitmap strip{{kMoments * kSide, int(things.size()) * kSide}, {}};
    strip.pixels.resize(size_t(strip.size.x) * size_t(strip.size.y) * 4);
    for (int moment = 0; moment < kMoments; ++moment) {
      // Eight frames lie between two moments, about 0.13 seconds, so that slow turning shows.
      for (int frame = 0; frame < 8; ++frame) Frame();
      const Bitmap all = engine::Run::Get<engine::Engine>().Picture().Read();
      for (size_t thing = 0; thing < things.size(); ++thing) {
        const Vec2 at = OnScreen(things[thing]->Position() + Vec3(0, 2, 0)) - Vec2(kSide / 2);
        // Keeps the cut-out inside the picture, even for a thing at its edge. The picture must be
        // at least 200 pixels wide and high for that.
        const IVec2 corner = glm::clamp(IVec2(at), IVec2(0), all.size - kSide);
        // Copies row by row, four bytes a pixel. Row y of the second thing in the third moment
        // starts at pixel (200 + y) * 1200 + 400 of the strip.
        for (int y = 0; y < kSide; ++y)
          std::copy_n(&all.pixels[size_t((corner.y + y) * all.size.x + corner.x) * 4], kSide * 4,
                      &strip.pixels[size_t((int(thing) * kSide + y) * strip.size.x + moment * kSide) * 4]);
      }
    }
    return strip;
  }

  // Checks how the thing moves under a hand that throws it, one that puts it down, and one that rests before
  // it lets go.
  void ExpectThingIn(const std::string& name, const Where& thing, Vec2 from, Vec2 direction,
                     const std::function<void()>& putBack) {
    for (const float speed : {0.2f, 0.6f, 2.f}) {
      // Each throw must start from the same place, not from where the one before has ended.
      putBack();
      SCOPED_TRACE(fmt::format("{} px/ms", speed));
      const float step = speed * float(kFrame) * 1000;
      const Motion thrown = Drag(fmt::format("{}, {} px/ms", name, speed), thing, from, direction, {speed});
      // No frame after the release may be much longer than the hand's own step: at 2 px/ms that
      // step is 33 pixels and the limit 38.
      EXPECT_LT(*std::ranges::max_element(thrown.after), step * 1.15f) << "it leaps";
      // The steps must shrink, give or take a little: after one of 10 pixels the next has to stay
      // below 11.9. The 0.9 keeps tiny steps at the end from failing.
      for (size_t i = 1; i < thrown.after.size(); ++i)
        EXPECT_LT(thrown.after[i], thrown.after[i - 1] * 1.1f + 0.9f) << "it hops in frame " << i;
      // Only the fast throw is asked to keep its speed: in the second frame it must still go more
      // than 23 pixels.
      if (speed > 1) EXPECT_GT(thrown.after[1], step * 0.7f) << "it is held up";
      // The limit grows with the speed: 90 pixels in all for the slowest throw, 270 for the middle
      // one and 900 for the fastest.
      EXPECT_LT(thrown.Slid(), speed * 450) << "it slides away";
    }
    putBack();
    const Motion rested = Drag(name + ", rests", thing, from, direction, {.speed = 0.6f, .rests = 0.1});
    EXPECT_LT(rested.Slid(), 8) << "it leaves a hand that rests";
  }
  void ExpectEased(const std::string& name, const Where& thing, Vec2 at) {
    const Motion turned = Turn(name, thing, at);
    EXPECT_GT(turned.Slid(), 5);
    // The way must be spread over at least three frames, as none may hold 40 % of it.
    EXPECT_LT(*std::ranges::max_element(turned.after), turned.Slid() * 0.4f) << "it jumps";
    // The first 9 of the frames Turn has watched. They must hold nine tenths of the way, so the
    // easing may not drag on.
    const std::span inTime = std::span(turned.after).first(size_t(0.15 / kFrame));
    EXPECT_GT(std::accumulate(inTime.begin(), inTime.end(), 0.f), turned.Slid() * 0.9f) << "it lags";
  }

  Vec2 middle{0};
  float pixel = 1;
  // Needs both variables. It decides whether Frame itself draws, waits for the picture and notes
  // costs.
  const bool isTimed = std::getenv("MOTION") && std::getenv("ALBUM");
  // Of one frame of a gesture, in milliseconds.
  struct Cost {
    double time, work;
    // Set by Step alone, so frames run directly through Frame count as standing.
    bool isMoving = false;
  };
  std::vector<Cost> costs;
};

TEST_F(MotionTest, TheIslandGoesWithTheHandAndOnFromThere) {
  auto& camera = engine::Run::Get<CameraPerspective>();
  const CameraBase::Pose home = camera.GetPose();
  const auto putBack = [&] {
    camera.SetPose(home);
    Frame();
  };
  Vec3 held(0);
  const Vec2 from = middle + Vec2(150, 40) * pixel;
  // `held` is a point of the ground that stays where it is in the world, so its place on the
  // screen shows how the camera moves.
  ASSERT_TRUE(PlayerControlsMouse::RaycastFloor(from, held));
  const Where place = [&] { return OnScreen(held); };
  ExpectThingIn("island", place, from, {-1, 0}, putBack);
  putBack();
  ExpectEased("island, wheel", place, middle);
}

// Without a graphics card a view gets smooth edges only while the eye doesn't move at all.
TEST_F(MotionTest, TheViewComesToRest) {
  const auto view = [] { return engine::Run::Get<Stage>().MainCamera()->GetEye().ToClip(1); };
  const Where none = [] { return Vec2(0); };
  // Kept to prove that a gesture has had an effect: a view that never moved would pass as being at
  // rest.
  const Mat4 atFirst = view();
  const auto expectRest = [&](std::string_view after) {
    const Mat4 now = view();
    EXPECT_NE(now, atFirst) << after;
    for (int frame = 0; frame < 5; ++frame) {
      Frame();
      // Compares exactly, since even the smallest drift would count as a moving eye.
      EXPECT_EQ(view(), now) << after;
    }
  };
  // Drag runs 2.5 seconds of frames after the release and Turn half a second, which is all the
  // time the view gets to settle. The motion itself doesn't matter here, so the thing is a fixed
  // point.
  Drag("", none, middle + Vec2(150, 40) * pixel, {-1, 0}, {.speed = 0.6f});
  expectRest("a throw");
  Turn("", none, middle);
  expectRest("a turn of the wheel");
}

TEST_F(MotionTest, NoThrowLosesSightOfTheIsland) {
  auto& camera = engine::Run::Get<CameraPerspective>();
  const CameraBase::Pose home = camera.GetPose();
  for (float turn = 0; turn < 360; turn += 45) {
    camera.SetPose(home);
    Frame();
    const Vec2 way(std::cos(glm::radians(turn)), std::sin(glm::radians(turn)));
    // Each throw begins 150 pixels before the middle and ends 150 behind it. Three in a row add
    // up, so the camera gets as far as it can be thrown that way.
    for (int times = 0; times < 3; ++times)
      Drag("", [] { return Vec2(0); }, middle - way * 150.f * pixel, way, {.speed = 2});
    // What of the screen is land.
    int land = 0, all = 0;
    for (Vec2 at(0); at.y <= 2 * middle.y; at.y += middle.y / 10)
      for (at.x = 0; at.x <= 2 * middle.x; at.x += middle.x / 10, ++all) {
        // A point whose ray meets no floor counts in `all` but not as land.
        Vec3 ground(0);
        land += PlayerControlsMouse::RaycastFloor(at, ground) &&
                places::IsFirmGround(GridUtil::GetCellIndexFromWorldPosition(ground));
      }
    if (std::getenv("MOTION")) fmt::print("thrown to {}: {} % land\n", turn, 100 * land / all);
    // Dividing whole numbers rounds down: of 441 points, more than 22 must be land.
    EXPECT_GT(land, all / 20) << "thrown to " << turn;
  }
}

TEST_F(MotionTest, AListGoesWithTheHandAndOnFromThere) {
  ASSERT_TRUE(person.Tap("craftBtn"));
  test.Play(1);
  Object* rows = person.Find("BuildStoreDialog/rows");
  ASSERT_TRUE(rows);
  auto* list = rows->Get<ScrollView>();
  const Vec2 at = Box::Of(rows)->OnScreen().Center();
  // Watches what is scrolled and not the list's own box, which stays in its place.
  const Where content = [&] { return Box::Of(list->Content().object)->OnScreen().Center(); };
  const auto putBack = [&] {
    list->SetOffset(Vec2(0));
    Frame();
  };
  ExpectThingIn("list", content, at + Vec2(0, -150) * pixel, {0, 1}, putBack);
  putBack();
  ExpectEased("list, wheel", content, at);
}

TEST_F(MotionTest, TheFirstViewIsNoPhotograph) {
  const Object* ground = GameManager::InitGameModule().sceneBasePrefab.Get();
  for (const auto& [thing, part] : {std::pair("windmill", "Sails"), {"buoy", "Body"}, {"rowboat", "Body"}}) {
    const Object* model = ground->FindDeep(thing);
    ASSERT_TRUE(model) << thing;
    const Object* moving = model->FindDeep(part);
    // A copy, as the matrix is read again after a second and must differ.
    const Mat4 before = moving->WorldMatrix();
    test.Play(1);
    EXPECT_NE(moving->WorldMatrix(), before) << thing;
  }
  if (isTimed)
    Strip({ground->FindDeep("fountain"), ground->FindDeep("windmill")})
        .SavePng(fmt::format("{}/FirstView.png", std::getenv("ALBUM")));
}

// Picks up the bakery by its roof, carries it away from the sun, rests on the way, and lets go.
TEST_F(MotionTest, WhatIsCarriedStaysInTheHand) {
  auto& window = engine::Run::Get<Window>();
  if (!window.IsOpen()) ASSERT_TRUE(window.Open({.size = {640, 360}, .headless = true}));
  if (!isTimed) engine::Run::Get<Renderer>().SetQuality({.tier = Quality::Tier::Plain});
  Frame();
  // The window may have been opened only now, after SetUp had measured.
  Measure();
  const auto& bakery = *map.GetUnits(kBakery).front();
  LookAt(bakery.pos);
  auto& camera = engine::Run::Get<CameraPerspective>();
  CameraBase::Pose view = camera.GetPose();
  view.distance = 85;  // from afar: there not all shadows are drawn in each picture
  camera.SetPose(view);
  for (double seen = 0; seen < 0.5; seen += kFrame) Frame();
  const Object& house = *map.GetConstruction(bakery.uid)->object;
  const Vec2 from = OnScreen(house.Position() + Vec3(0, 2, 0)), way = glm::normalize(Vec2(2, 1)) * pixel;
  // Leaves out the height, so lifting the house doesn't count as moving it.
  const auto foot = [&] { return house.Position() * Vec3(1, 0, 1); };
  const Where body = [&] { return OnScreen(*house.Find("Body")); };
  Push(InputEvent::Move(from));
  Push(InputEvent::Mouse(from, true));
  costs.clear();
  // Holds the button for 1.5 seconds without moving, which is what picks the building up.
  for (double held = 0; held < 1.5; held += kFrame) Frame();
  Print("lifted bakery", {});
  ASSERT_TRUE(Held());

  constexpr float kSpeed = 8, kWay = 400;  // pixels: in a frame, and in all
  constexpr int kRests = 15;               // frames
  constexpr size_t kWatched = 12;          // pictures: each takes as long as many frames without
  Motion motion;
  Vec2 last = body();
  // Where the foot lies as seen from the hand at the start. Later only the change of this counts,
  // so it doesn't matter where on the roof the hand took hold.
  const Vec2 grip = OnScreen(foot()) - from;
  // The foot need not stand on the point its cell stands for. This offset is added back later, so
  // the distance to the cells starts at 0.
  const Vec3 stands = foot() - At(Held()->Cell());
  std::vector<float> lights;
  const auto watch = [&](Vec2 hand) {
    // Runs the frame, so it must come before all that is measured below.
    motion.held.push_back(Step(body, last));
    // The first call always takes a picture, so `lights` has a last element when it is printed.
    const bool isWatched = isTimed || lights.size() < kWatched;
    if (isWatched) lights.push_back(LightAt(OnScreen(house.Position() + Vec3(0, 1, 0))));
    const float climbed = glm::distance(OnScreen(foot()) - hand, grip) / pixel;
    const float cellsAway = glm::distance(At(Held()->Cell()) + stands, foot());
    if (std::getenv("MOTION"))
      fmt::print("{:.0f} px, {:.1f} units, {:.3f}\n", climbed, cellsAway, lights.back());
    EXPECT_LT(climbed, 30) << "it leaves the hand";
    EXPECT_LT(cellsAway, 2) << "its cells stay behind";
  };
  if (std::getenv("MOTION")) std::puts("carried bakery: how far from the hand, and from its cells; its light");
  for (float gone = kSpeed; gone <= kWay; gone += kSpeed) {
    Push(InputEvent::Move(from + way * gone));
    watch(from + way * gone);
    // Rests once, at 200 pixels. Steps of 8 are exact in a float, so the comparison meets that
    // value.
    for (int frame = 0; gone == kWay / 2 && frame < kRests; ++frame) watch(from + way * gone);
  }
  // Noted before the release, to compare it with the cell the building lands in.
  const IVec3 cell = Held()->Cell();
  Push(InputEvent::Mouse(from + way * kWay, false));
  Watch(body, 0.5, motion.after);
  Print("carried bakery", motion);
  EXPECT_EQ(Held()->Cell(), cell) << "it lands where its cells were seen";
  EXPECT_NE(cell, bakery.pos);
  // The hand goes 8 pixels a frame, so the body may go less than 12 in any frame while carried,
  // and less than 24 when it drops into its cell.
  EXPECT_LT(*std::ranges::max_element(motion.held), 1.5f * kSpeed) << "it hops";
  EXPECT_LT(*std::ranges::max_element(motion.after), 3 * kSpeed) << "it hops into its cell";
  // Standing in its own old shadow would change the light by 0.13, the lines between its roof's tiles by 0.02.
  for (size_t i = 1; i + 1 < lights.size(); ++i)
    EXPECT_NEAR(lights[i], (lights[i - 1] + lights[i + 1]) / 2, 0.05f) << "it flashes in frame " << i;
}

}  // namespace
}  // namespace game
