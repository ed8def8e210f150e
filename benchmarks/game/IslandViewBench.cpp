// Whole frames of the real game at 1280x720, on the tier that it picks for this machine, while the player
// drags the view about or lets it rest. With ALBUM=FOLDER each keeps a picture there; TIER=0..3 overrules the
// machine.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>

#include "benchmarks/Measure.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "game/art/icons/Icons.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/VantorQualitySettings.h"
#include "game/ui/UIModule.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Every copy of all that the store has, as near to the first view as there is room, and all crops ripe.
void BuildEverything(server::Player& player) {
  const auto& content = engine::Run::Get<server::Content>();
  // As much experience as the last level in the table asks for.
  server::GiveItems(player, {{kExpKey, content.levels.growConfig.levelConfig.back().exp}});
  auto& island = player.Edit<server::Island>();
  std::vector<IVec3> cells;
  for (const IVec3 cell : places::kFirstLand) cells.push_back(cell);
  // Nearest cells first, so that the first fit found below is also the closest. Being stable, the
  // sort keeps cells at equal distance in their given order, and the layout repeats.
  std::ranges::stable_sort(cells, {}, [](IVec3 cell) {
    return glm::distance(GridUtil::GetCellPositionFromGridCellIndex(cell), places::kFirstView);
  });
  const std::vector<int>& crops = content.buildings.GetOrDefault(kPlowland)->productIdList;
  for (const BuildingConfData& kind : content.buildings.buildingDetailV2.detailList) {
    const bool isDecoration = kind.buildingType == BuildingType::Garnish && kind.bounds.x > 1;
    // Garnish wider than one cell is placed at least once, even with a count of 0: max(0, 1) is 1.
    // Other kinds with a count of 0 are left out.
    for (int copy = 0; copy < std::max(kind.count, int(isDecoration)); ++copy) {
      // Worked out anew for each copy, since the one before has taken some of the land.
      const CellSet land = server::Land(island);
      const auto room = std::ranges::find_if(cells, [&](IVec3 at) {
        // Each cell that the building would cover must be free, firm ground and without a floor
        // tile; one bad cell rules the place out.
        for (const IVec3 cell : server::Cells({.unit = kind.id, .cell = at}))
          if (!land.IsFree(cell) || !places::IsFirmGround(cell) || server::TileAt(island.floors, cell))
            return false;
        return true;
      });
      // Where one copy finds no room, the next of its kind won't either. Later kinds still get
      // their turn, as they may be smaller.
      if (room == cells.end()) break;
      island.buildings[++island.lastId] = {.unit = kind.id, .cell = *room};
      if (kind.id != kPlowland) continue;
      ProductSlot& slot = server::EditProduct(player, island.lastId).output.front();
      // Goes round the crops by copy: with three of them, copy 4 gets the one at index 1.
      slot.itemId = crops[size_t(copy) % crops.size()];
      slot.state = SlotStatus::Complete;
    }
  }
}

// What one benchmark looks at. FRAME fills it with designated initialisers, which must follow the
// order of the fields here.
struct Sight {
  std::string name;
  Vec3 middle = places::kFirstView;
  float distance = 0;  // 0: as at first
  bool isGrown = false, isNight = false, rests = false;
};

void FrameOf(benchmark::State& state, const Sight& view) {
  TestGame test;
  Window& window = engine::Run::Get<Window>();
  if (!window.Open({.size = {1280, 720}, .headless = true})) return state.SkipWithError("no way to draw");
  engine::Run::Get<Pictures>().SetMaker(DrawIcon);
  test.SignUp();
  // The island is filled before the game starts, so the client finds it grown when it signs in.
  if (view.isGrown)
    test.server.realm.Do(
        [&] { BuildEverything(test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()))); });
  test.game.Start();
  if (!test.PlayToHome()) return state.SkipWithError("no island");
  GameManager::WeatherModule().OpenSwitchWeather(view.isNight ? EnvironmentType::Night
                                                              : EnvironmentType::Noon);
  test.Play(4);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);

  const char* tier = std::getenv("TIER");
  const auto level = tier ? CustomPerformanceLevel(std::atoi(tier))
                          : VantorQualitySettings::GetCustomPerformanceLevel(Device::Detect());
  engine::Run::Get<Renderer>().SetQuality(VantorQualitySettings::GetQuality(level));
  auto& camera = engine::Run::Get<CameraPerspective>();
  // Read once, before draw() first moves the camera, so that all frames keep the same distance.
  const float distance = view.distance > 0 ? view.distance : camera.FinalDistance();
  auto& frames = engine::Run::Get<Engine>();
  // Draws one frame with the view moved aside by the given amount. glFinish() waits until the
  // frame's commands are done, so their cost falls into this frame and not a later one. Refine()
  // is given a function that tells the seconds left of the 33 ms: 20 ms after the start it returns
  // 0.013, and past the end a negative number.
  const auto draw = [&](float aside) {
    const auto due = std::chrono::steady_clock::now() + std::chrono::milliseconds(33);
    camera.MoveCameraTo(view.middle + Vec3(aside, 0, 0), distance, 1);
    frames.Step(1 / 30.);
    frames.Draw();
    glFinish();
    frames.Refine(
        [&] { return std::chrono::duration<double>(due - std::chrono::steady_clock::now()).count(); });
  };
  // Until meshes and icons have reached the card, and the renderer knows what stands still.
  for (int frame = 0; frame < (tier ? 3 : 130); ++frame) draw(0);
  // Taken after the warm-up and before timing, so that saving the picture isn't measured. The tier
  // is part of the file's name, and pictures of several tiers can share a folder.
  if (const char* folder = std::getenv("ALBUM"))
    frames.Picture().Read().SavePng(fmt::format("{}/{}-{}.png", folder, view.name, int(level)));

  float time = 0;
  double longest = 0;
  const double before = WorkMilliseconds();
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    // Swings by up to 6 to the side. The time grows by 1/30 a frame, so 60 frames reach sin(2):
    // the view goes out to 6 and starts back, to about 5.5.
    draw(view.rests ? 0 : 6 * std::sin(time += 1 / 30.f));
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    longest = std::max(longest, took.count());
  }
  state.counters["longest_ms"] = longest;
  // The main thread's work, which no other core can take over. A software renderer also does its work on
  // corners there.
  state.counters["serial_ms"] = (WorkMilliseconds() - before) / double(state.iterations());
  state.counters["tier"] = int(level);
  state.counters["things"] = engine::Run::Get<Renderer>().DrawnCount();
  state.counters["triangles"] = engine::Run::Get<Renderer>().TriangleCount();
}

// The name serves both as the benchmark's and as the picture's. The parentheses around Sight keep
// the commas between its fields from splitting the macro's argument. With TIER set there are 2
// iterations in place of 60, which goes with the shorter warm-up in FrameOf.
#define FRAME(id, ...)                                              \
  BENCHMARK_CAPTURE(FrameOf, id, (Sight{.name = #id, __VA_ARGS__})) \
      ->Unit(benchmark::kMillisecond)                               \
      ->MeasureProcessCPUTime()                                     \
      ->UseRealTime()                                               \
      ->Iterations(std::getenv("TIER") ? 2 : 60)
FRAME(FirstView);
FRAME(FirstViewAtNight, .isNight = true);
FRAME(FirstViewAtRest, .rests = true);
FRAME(Level30, .middle = places::At(47, 62), .isGrown = true);
FRAME(NightAtRest, .isNight = true, .rests = true);
FRAME(Level30AtRest, .middle = places::At(44, 66), .distance = 90, .isGrown = true, .rests = true);
FRAME(Level30FromAfar, .middle = places::At(44, 66), .distance = 90, .isGrown = true);
FRAME(LockedLand, .middle = places::At(31, 76), .distance = 70);

// From the program's start, its server's included, until all stands and takes taps. Nothing is drawn.
void StartToPlayableIsland(benchmark::State& state) {
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    TestGame test;
    test.SignUp();
    test.game.Start();
    if (!test.PlayToHome()) state.SkipWithError("no island");
    // Set while the game still runs. It is taken down when the iteration's scope ends, after the
    // clock was read, so closing it isn't counted.
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
}
BENCHMARK(StartToPlayableIsland)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
