// Snow lies deep on the island, and yet each field tells what it bears.
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"

namespace game {
namespace {

struct SnowTest : testing::Test {
  engine::Run run;
  Renderer& renderer = run.Get<Renderer>();
  gl::Framebuffer picture;

  void SetUp() override {
    const IVec2 size(48, 48);
    ASSERT_TRUE(run.Get<Window>().Open({.size = size, .headless = true}));
    picture = gl::Framebuffer(size, gl::Format::Rgba8);
  }

  // How a field with that on it looks on average.
  Vec3 Look(std::string_view crop, const Ambience& air) {
    RenderWorld world;
    auto& models = run.Get<ModelLibrary>();
    models.Get("farmland").AddTo(world, Mat4(1));
    if (!crop.empty()) models.Get(crop).AddTo(world, Mat4(1));
    const Eye above{.position = {0, 20, 0},
                    .rotation = glm::angleAxis(glm::radians(90.f), Vec3(1, 0, 0)),
                    .orthographic = true,
                    .halfHeight = 0.8f};
    renderer.Draw(world, {.eye = above, .ambience = air}, picture);
    const engine::Bitmap seen = picture.Read();
    Vec3 sum(0);
    for (size_t at = 0; at < seen.pixels.size(); at += 4)
      sum += Vec3(seen.pixels[at], seen.pixels[at + 1], seen.pixels[at + 2]);
    return sum / float(seen.pixels.size() / 4);
  }
};

TEST_F(SnowTest, FieldsShowWhatTheyBearAsWellAsInSummer) {
  for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier});
    for (const Ambience& summer : {Ambience::Noon(), Ambience::Night()}) {
      Ambience winter = summer;
      winter.snow = 1;
      for (const CropEntry& crop : Crops()) {
        SCOPED_TRACE(fmt::format("{}, moonlight {}", crop.name, summer.moonlight));
        const std::string growing = fmt::format("{}/1", crop.name), ripe = fmt::format("{}/2", crop.name);
        const auto differ = [&](std::string_view one, std::string_view other) {
          EXPECT_GT(glm::distance(Look(one, winter), Look(other, winter)),
                    0.8f * glm::distance(Look(one, summer), Look(other, summer)));
        };
        differ("", growing);
        differ("", ripe);
        differ(growing, ripe);
      }
    }
  }
}

}  // namespace
}  // namespace game
