// A plant is drawn with fewer triangles when the view moves, and when it is far away. Nobody should see one
// shape take the other's place.
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"

namespace game {
namespace {

struct PlantPictureTest : testing::Test {
  static constexpr int kPixels = 48;
  engine::Run run;
  Renderer& renderer = run.Get<Renderer>();

  struct Seen {
    Vec3 color{0};      // on average, from 0 to 255
    float covered = 0;  // pixels
    int triangles = 0;
  };

  // The plant is always as large on the screen, which shows so much more than the plant.
  Seen Look(std::string_view name, const Ambience& air, int around) {
    RenderWorld world;
    const Model& model = run.Get<ModelLibrary>().Get(name);
    model.AddTo(world, Mat4(1));
    const Quat down =
        glm::angleAxis(glm::radians(35.f), Vec3(0, 1, 0)) * glm::angleAxis(glm::radians(41.f), Vec3(1, 0, 0));
    const float reach = glm::length(model.bounds.Size()) / 2;
    const Eye eye{.position = model.bounds.Center() - down * Vec3(0, 0, 30),
                  .rotation = down,
                  .orthographic = true,
                  .halfHeight = reach * float(around)};
    const int side = kPixels * around;
    gl::Framebuffer picture({side, side}, gl::Format::Rgba8);
    renderer.Draw(world, {.eye = eye, .ambience = air, .background = Color{0, 0, 0, 0}}, picture);
    Seen seen{.triangles = renderer.TriangleCount()};
    const engine::Bitmap all = picture.Read();
    for (size_t at = 0; at < all.pixels.size(); at += 4) {
      const float part = float(all.pixels[at + 3]) / 255;
      seen.color += Vec3(all.pixels[at], all.pixels[at + 1], all.pixels[at + 2]);
      seen.covered += part;
    }
    seen.color /= std::max(seen.covered, 1.f);
    return seen;
  }
};

TEST_F(PlantPictureTest, LooksTheSameWithFewerTriangles) {
  constexpr float kNobodySees = 20;      // of 255
  constexpr float kSameOutline = 0.16f;  // of the pixels
  ASSERT_TRUE(run.Get<Window>().Open({.size = {kPixels, kPixels}, .headless = true}));
  renderer.SetQuality({.tier = Quality::Tier::Plain});
  Ambience winter = Ambience::Noon();
  winter.snow = 1;
  for (const Ambience& air : {Ambience::Noon(), winter}) {
    for (const ModelEntry& plant : Plants()) {
      const MeshData shape = ModelLibrary::Shape(plant.name, 0, Detail::Plain).Whole();
      if (air.snow > 0 && std::ranges::count(shape.vertices, 255, &Vertex::snow) > 0) continue;  // buried
      const Seen fine = Look(plant.name, air, 1);
      for (const int around : {4, 7, 12}) {
        const Seen coarse = Look(plant.name, air, around);
        SCOPED_TRACE(fmt::format("{}, snow {}, {} triangles in place of {}", plant.name, air.snow,
                                 coarse.triangles, fine.triangles));
        EXPECT_LT(coarse.triangles, fine.triangles);
        EXPECT_LT(glm::distance(coarse.color, fine.color), kNobodySees);
        EXPECT_NEAR(coarse.covered / fine.covered, 1, kSameOutline);
      }
    }
  }
}

}  // namespace
}  // namespace game
