// What the picture of a machine without a graphics card keeps of the models when they are seen from the usual
// distance. Ears, fruit and faces may not grow coarse there.
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"
#include "game/art/land/SampleIsland.h"

namespace game {
namespace {

struct PlainPictureTest : testing::Test {
  engine::Run run;
  ModelLibrary& models = run.Get<ModelLibrary>();
  Renderer& renderer = run.Get<Renderer>();
  gl::Framebuffer picture;

  void SetUp() override {
    const IVec2 size(320, 180);
    ASSERT_TRUE(run.Get<Window>().Open({.size = size, .headless = true}));
    picture = gl::Framebuffer(size, gl::Format::Rgba8);
    renderer.SetQuality({.tier = Quality::Tier::Plain});
  }

  // The part of the plain shape's triangles that is drawn, more than 1 where a finer shape is.
  float PartKept(const std::shared_ptr<engine::Mesh>& mesh, const MeshData& plain) {
    RenderWorld world;
    world.Add(mesh, Mat4(1));
    renderer.Draw(world, {.eye = IslandEye(), .ambience = Ambience::Noon()}, picture);
    return float(renderer.TriangleCount()) / (float(plain.indices.size()) / 3);
  }
};

TEST_F(PlainPictureTest, CropsKeepTheirShapes) {
  for (const CropEntry& crop : Crops()) {
    for (const int stage : {0, 1, 2}) {
      const std::string name = fmt::format("{}/{}", crop.name, stage);
      const ModelParts plain = ModelLibrary::Shape(name, 0, Detail::Plain);
      EXPECT_GT(PartKept(models.Get(name).parts[0].mesh, plain.parts[0].mesh), 0.45f) << name;
    }
  }
}

TEST_F(PlainPictureTest, FiguresKeepTheirHeadsAndEyes) {
  int heads = 0;
  for (const ModelList family : {People(), Animals()}) {
    for (const ModelEntry& entry : family) {
      const ModelParts plain = ModelLibrary::Shape(entry.name, 0, Detail::Plain);
      for (size_t i = 0; i < plain.parts.size(); ++i) {
        const ModelParts::Part& part = plain.parts[i];
        if (part.name != "Head" && part.name != "Eyes") continue;
        EXPECT_GT(PartKept(models.Get(entry.name).parts[i].mesh, part.mesh), 0.5f) << entry.name;
        heads += part.name == "Head";
      }
    }
  }
  EXPECT_GT(heads, 20);
}

}  // namespace
}  // namespace game
