// On a machine without a graphics card an island that rests grows into its fine picture, whatever the player
// has just done, and though no frame has time to spare.
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/scene/world/Plant.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

class RestingIslandTest : public Builder {
 protected:
  // Frames. It takes about 50, but another thread that makes fine meshes may have to wait for a processor.
  static constexpr int kMost = 240;

  void SetUp() override {
    Builder::SetUp();
    ASSERT_TRUE(engine::Run::Get<Window>().Open({.size = {1280, 720}, .headless = true}));
    picture = engine::gl::Framebuffer({384, 216}, engine::gl::Format::Rgba8);
    test.Frame();  // lays the interface out
    renderer.SetQuality({.tier = engine::Quality::Tier::Plain, .growsFine = true});
  }
  // Each piece of work takes 5 ms, and each frame comes 10 ms late.
  void Frame() {
    test.Frame();
    double left = -0.010;
    auto& stage = engine::Run::Get<engine::Stage>();
    stage.Draw(picture);
    stage.Refine(picture, [&] { return std::exchange(left, left - 0.005); });
  }
  // Until only what moves is drawn, several times in a row: now and then that is so before, too.
  int FramesUntilFine() {
    int frames = 0;
    for (int fine = 0; fine < 3 && frames < 2 * kMost; ++frames) {
      Frame();
      fine = renderer.HadBackdrop() ? fine + 1 : 0;
    }
    return frames;
  }

  engine::Renderer& renderer = engine::Run::Get<engine::Renderer>();
  engine::gl::Framebuffer picture;
  Person hand{[this](double) { Frame(); }};
};

TEST_F(RestingIslandTest, GrowsFineAgainAfterAllThatAPlayerDoes) {
  const std::vector<Soil*> plots = Soil::GetSoils();
  const Vec2 middle = engine::Run::Get<Canvases>().Window() / 2.f;
  struct Deed {
    const char* name;
    std::function<void()> done;
  };
  const auto drag = [&](MouseButton button, Vec2 way) { hand.DragMouse(button, middle, middle + way); };
  for (const Deed& deed : {
           Deed{"the game has begun", [] {}},
           {"a drag",
            [&] {
              drag(MouseButton::Left, {-110, 0});
            }},
           {"another drag",
            [&] {
              drag(MouseButton::Left, {60, 90});
            }},
           {"a look from nearer by", [&] { hand.TurnWheel(middle, 2); }},
           {"a turn",
            [&] {
              drag(MouseButton::Right, {80, 0});
            }},
           {"a window",
            [&] {
              OpenStore(BuildingType::Garnish);
              hand.Wait(2);
              GameManager::UIModule().CloseAllDialogs();
            }},
           {"sowing",
            [&] {
              Farm::LookAt(plots[0]->object->Position());
              test.Play(0.5);
              person.TapAt(OnScreen(*plots[0]->object));
              test.Play(1.2);
              DragOver("PlantPanel/seeds/0", plots);
            }},
           {"building",
            [&] {
              LookAt(kMeadow);
              Buy(kPlowland);
              Press("confirmButton");
            }},
           {"nightfall", [] { GameManager::WeatherModule().OpenSwitchWeather(EnvironmentType::Night); }},
       }) {
    deed.done();
    const int frames = FramesUntilFine();
    EXPECT_LE(frames, kMost) << "after " << deed.name;
  }
}

TEST_F(RestingIslandTest, StaysFineThroughAHarvest) {
  const std::vector<Soil*> plots = Soil::GetSoils();
  const auto tapField = [&] {
    Farm::LookAt(plots[0]->object->Position());
    test.Play(0.5);
    person.TapAt(OnScreen(*plots[0]->object));
    test.Play(1.2);
  };
  tapField();
  DragOver("PlantPanel/seeds/0", plots);
  test.clock.Step(3600);
  tapField();
  FramesUntilFine();
  std::vector<Vec2> way{Box::Of(person.Find("HarvestDialog/collectIcon"))->OnScreen().Center()};
  for (const Soil* plot : plots) way.push_back(OnScreen(*plot->object));
  int coarse = 0;
  Person reaper{[&](double) {
    Frame();
    coarse += !renderer.HadBackdrop();
  }};
  reaper.DragAlong(way, 0.1);
  EXPECT_TRUE(std::ranges::none_of(plots, [](const Soil* plot) { return bool(plot->plant); }));
  EXPECT_EQ(coarse, 0);
}

TEST_F(RestingIslandTest, IsFineAsSoonAsAWindowCloses) {
  FramesUntilFine();
  {
    const auto window = engine::Run::Get<engine::Stage>().blurred.Take();
    GameManager::WeatherModule().OpenSwitchWeather(EnvironmentType::Night);
    hand.Wait(15);
  }
  Frame();
  EXPECT_TRUE(renderer.HadBackdrop());
}

}  // namespace
}  // namespace game
