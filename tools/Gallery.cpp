// Draws to a PNG file, to be judged by eye:
//   tools/build debug gallery
//   build/debug/gallery models.png 160 cow bakery wheat/2     models side by side, that many pixels each
//   build/debug/gallery icons.png -48 Product/wheat.png Icon_BlueCoin       icons as the interface shows them
//   build/debug/gallery island.png noon                       or rain, or snow
//   HOUR=20.5 build/debug/gallery island.png noon             half past eight on the island
//   SCENE=home build/debug/gallery home.png noon              the island with which a player begins
//   SCENE=wild build/debug/gallery wild.png noon              an island as the expedition finds it
//   SCENE=poses build/debug/gallery poses.png noon            what people and animals can do
//   SCENE=rows SPACING=3 build/debug/gallery rows.png noon cow bakery wheat/2      models as the game shows
//   them
// PLAIN=1 draws such a scene as machines without a graphics card do, and PLAIN=0.6 as slow ones; FRAMES=30
// draws it more often, a thirtieth of a second apart, and tells what each time cost: a view that rests grows
// fine, unless PAN=0.1 moves it so far each time. ALBUM=FOLDER keeps all these pictures.
#include <cstdlib>
#include <ctime>

#include "engine/animation/Animator.h"
#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Json.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sticker.h"
#include "engine/render/Terrain.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelLibrary.h"
#include "game/art/ModelView.h"
#include "game/art/icons/Icons.h"
#include "game/art/icons/Portrait.h"
#include "game/art/land/HomeLand.h"
#include "game/art/land/SampleIsland.h"
#include "game/config/ConfigModule.h"
#include "game/rules/GridUtil.h"
#include "game/scene/weather/LowSun.h"
#include "game/scene/weather/WeatherController.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/GameManager.h"
#include "server/content/Content.h"

using namespace engine;

namespace {

float Setting(const char* name, float otherwise) {
  const char* text = std::getenv(name);
  return text ? float(std::atof(text)) : otherwise;
}

Bitmap Model(const std::string& name, int size) {
  const MeshData whole =
      game::ModelLibrary::Shape(name, int(Setting("VARIANT", 0)), game::Detail(Setting("DETAIL", 2))).Whole();
  fmt::print("{} {} triangles\n", name, whole.indices.size() / 3);
  return game::Portrait(whole, size, {.turn = Setting("TURN", 22)});
}

Bitmap Icon(const std::string& name, int size) {
  const Pictures::Drawing icon = game::DrawIcon(name);
  const Bitmap small = Resize(icon.image, IVec2(size));
  return icon.sticker ? MakeSticker(small, float(size) * 0.025f + 0.6f) : small;
}

// Draws the pictures side by side, in cells of that size.
Bitmap Sheet(int cell, const std::vector<std::string>& names,
             const std::function<Bitmap(std::string)>& draw) {
  const int columns = std::max(1, std::min(int(names.size()), 1600 / cell)),
            rows = (int(names.size()) + columns - 1) / columns;
  Bitmap sheet{{columns * cell, rows * cell}, {}};
  sheet.pixels.resize(size_t(sheet.size.x) * sheet.size.y * 4);
  for (size_t i = 0; i < sheet.pixels.size(); i++) sheet.pixels[i] = std::array{0xE9, 0xDC, 0xC0, 255}[i % 4];
  for (size_t i = 0; i < names.size(); i++) {
    const Bitmap picture = draw(names[i]);
    const int left = int(i) % columns * cell + (cell - picture.size.x) / 2,
              low = (rows - 1 - int(i) / columns) * cell + (cell - picture.size.y) / 2;
    for (int y = 0; y < picture.size.y; y++) {
      for (int x = 0; x < picture.size.x; x++) {
        const uint8_t* from = &picture.pixels[(size_t(y) * picture.size.x + x) * 4];
        uint8_t* to = &sheet.pixels[(size_t(low + y) * sheet.size.x + left + x) * 4];
        for (int c = 0; c < 3; c++) to[c] = uint8_t((from[c] * from[3] + to[c] * (255 - from[3])) / 255);
      }
    }
  }
  return sheet;
}

// Lets all animations run for so long.
void Live(float seconds) {
  for (float time = 0; time < seconds; time += 1 / 30.f) {
    Run::Get<Clock>().Step(1 / 30.);
    Run::Get<Tweens>().Step();
    Run::Get<World>().Update();
    Run::Get<World>().LateUpdate();
  }
}

void BuildLawn() {
  Run::Get<Stage>().world.terrain = game::MakeGround({-100, -100, 200, 200});
  Run::Get<Stage>().world.terrain->Paint(Terrain::Land, Terrain::Disc({0, 0}, 90));
}

// Puts the models SPACING cells apart, in lines that the camera sees from left to right. With TURN=160 people
// look at the camera.
void BuildRows(const std::vector<std::string>& names) {
  BuildLawn();
  const int columns = std::max(1, int(std::ceil(std::sqrt(float(names.size()) * 1.4f)))),
            rows = (int(names.size()) + columns - 1) / columns;
  const float step = Setting("SPACING", 4) * game::GridUtil::kCellSize;
  const auto turned = [](float degrees) { return glm::angleAxis(glm::radians(degrees), Vec3(0, 1, 0)); };
  for (int i = 0; i < int(names.size()); ++i) {
    const Vec3 place(float(i % columns) - float(columns - 1) / 2, 0,
                     (float(rows - 1) / 2 - float(i / columns)) * 1.2f);
    Object* one = game::ModelView::Make(names[size_t(i)]);
    one->SetPosition(turned(-35) * place * step);
    one->SetRotation(turned(Setting("TURN", 0)));
  }
  Live(1);
}

void BuildPoses() {
  BuildLawn();
  int row = 0;
  for (const char* model : {"Bella", "Grace", "cow", "hen", "gull"}) {
    const std::string set = game::ModelView::Make(model)->Get<Animator>()->clips;
    int column = 0;
    for (const Clip& clip : Run::Get<ClipSets>().Get(set)->clips) {
      if (row == 0 && column == 9) break;
      if (row == 1 && std::atoi(clip.name.c_str()) < 9) continue;
      Object* one = game::ModelView::Make(model);
      one->SetPosition(glm::angleAxis(glm::radians(-35.f), Vec3(0, 1, 0)) *
                       Vec3(float(column++) * 2.2f - 9, 0, float(row) * -3.2f + 6));
      one->SetRotation(glm::angleAxis(2.2f, Vec3(0, 1, 0)));
      one->Get<Animator>()->Play(clip.name);
    }
    row++;
  }
  Live(Setting("SECONDS", 0.45f));
}

void BuildHome() {
  const server::Content content;
  auto place = [](IVec3 cell, IVec3 size) {  // the middle of the cells that it covers
    const Vec3 even(size.x % 2 == 0, 0, size.z % 2 == 0);
    return game::GridUtil::GetCellPositionFromGridCellIndex(cell) - even;
  };
  std::vector<Rect> land{{-92, -70, 88, 84}};
  for (const auto& [id, cell] : content.layout.mapConfig.mapPos) {
    const Vec3 middle = place(game::ParseCell(cell), IVec3(3));
    land.push_back({middle.x - 3, middle.z - 3, 6, 6});
  }
  Object::Create("Land")->Add<game::HomeLand>(land);
  auto put = [&](std::string_view model, IVec3 cell, IVec3 size, int turns) {
    Object* object = game::ModelView::Make(model, nullptr, cell.x * 31 + cell.z * 17);
    object->SetPosition(place(cell, size));
    object->SetRotation(glm::angleAxis(glm::radians(float(turns) * 90), Vec3(0, 1, 0)));
  };
  for (const server::StartUnit& unit : content.startUnits) {
    const auto* building = content.buildings.GetOrDefault(unit.unit);
    put(building->name, game::ParseCell(unit.cell), IVec3(building->bounds), unit.dir);
  }
  for (const auto& [id, cell] : content.layout.mapConfig.mapPos)
    put(fmt::format("LockedGrid{}", 1 + id * 7 % 11), game::ParseCell(cell), IVec3(3), 0);
  Live(2);
}

// The game's own light at that hour of the island's day.
Ambience LightAt(float hour, bool snows) {
  server::Content content;
  auto& lights = content.daylight.modeConfig.detailList;
  std::erase_if(lights, [&](const game::EnvironmentMode& light) { return light.modeId != int(snows); });
  for (game::EnvironmentMode& light : lights) light.modeId = 0;
  game::NewConfigTable& config = game::GameManager::ConfigModule().newConfigTable;
  config.Put("environment_config", ToJson(content.daylight));
  config.Put("game_base_config", ToJson(content.base));
  game::WeatherModule& weather = game::GameManager::WeatherModule();
  weather.SwitchEnvironment(int(hour * 3600));
  weather.SwitchLightAngle(int(hour * 3600));
  Live(4);
  Ambience light = game::InLowSun(weather.Look(), std::min(hour - 4, 22 - hour));
  light.snow = snows;
  return light;
}

// Rain falls over whatever is built. The drops end up in the world's dots when the stage is drawn, which
// takes the lamps of things that are no objects for old ones.
void LetItRain(Shot& shot, gl::Framebuffer& picture) {
  Stage& stage = Run::Get<Stage>();
  const std::vector<Lamp> lamps = stage.world.lamps;
  game::WeatherController::Instance();
  Publish(game::PushWeatherUpdate{game::WeatherType::HeavyRain});
  Live(4);
  Object* object = Object::Create("camera");
  object->SetPosition(shot.eye.position);
  object->SetRotation(shot.eye.rotation);
  object->Add<Camera>()->fieldOfView = shot.eye.fieldOfView;
  stage.Draw(picture);
  stage.world.lamps = lamps;
  shot.ambience = stage.ambience;
}

Bitmap Island(std::string_view time, const std::vector<std::string>& names) {
  game::GameManager::ConfigModule().Init();
  const IVec2 size(int(Setting("WIDTH", 1600)), int(Setting("HEIGHT", 900)));
  if (!Run::Get<Window>().Open({.size = size, .headless = true})) return {};
  const char* setting = std::getenv("SCENE");
  const std::string_view scene = setting ? setting : "";
  RenderWorld& world = Run::Get<Stage>().world;
  scene.empty()      ? game::BuildSampleIsland(world)
  : scene == "wild"  ? game::BuildWildSample(world)
  : scene == "poses" ? BuildPoses()
  : scene == "rows"  ? BuildRows(names)
                     : BuildHome();
  Shot shot{.eye = game::IslandEye({Setting("X", 0), Setting("Z", 0)}, Setting("DISTANCE", 31)),
            .ambience = LightAt(Setting("HOUR", 12), time == "snow")};
  shot.middle = Setting("DISTANCE", 31) * 2;
  shot.time = 3;
  gl::Framebuffer picture(size, gl::Format::Rgba8);
  Renderer& renderer = Run::Get<Renderer>();
  if (const float scale = Setting("PLAIN", 0); scale > 0)
    renderer.SetQuality({.tier = Quality::Tier::Plain, .scale = scale, .growsFine = true});
  if (time == "rain") LetItRain(shot, picture);
  for (int i = 0; i < int(Setting("FRAMES", 2)); i++) {
    const std::clock_t start = std::clock();
    renderer.Draw(world, shot, picture);
    picture.Read();
    if (const char* folder = std::getenv("ALBUM"))
      picture.Read().SavePng(fmt::format("{}/{:03}.png", folder, i));
    fmt::print("{} of {} things, {} triangles, in {:.0f} ms of all cores\n", renderer.DrawnCount(),
               world.InstanceCount(), renderer.TriangleCount(),
               double(std::clock() - start) * 1000 / CLOCKS_PER_SEC);
    // A frame later, with as much time to spare as on a usual machine.
    double left = 0.013;
    renderer.Refine(world, shot, picture, [&] { return std::exchange(left, left - 0.004); });
    shot.time += 1 / 30.;
    shot.eye.position.x += Setting("PAN", 0);
  }
  return picture.Read();
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) return 2;
  Run run;
  const int size = std::atoi(arguments[2]);
  const std::vector<std::string> names(arguments + 3, arguments + count);
  const Bitmap picture =
      size > 0   ? Sheet(size, names, [&](const std::string& name) { return Model(name, size); })
      : size < 0 ? Sheet(8 - size * 5 / 4, names, [&](const std::string& name) { return Icon(name, -size); })
                 : Island(arguments[2], names);
  return !picture.IsEmpty() && picture.SavePng(arguments[1]) ? 0 : 1;
}
