// Snow lies deep on the island, and yet each field tells what it bears, and each roof whose it is.
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"

namespace game {
namespace {

// The tests compare the mean colors of pictures, so a distance here is one between two RGB means
// from 0 to 255. Look draws over the one shared picture each time.
struct SnowTest : testing::Test {
  engine::Run run;
  Renderer& renderer = run.Get<Renderer>();
  gl::Framebuffer picture;

  void SetUp() override {
    const IVec2 size(48, 48);
    ASSERT_TRUE(run.Get<Window>().Open({.size = size, .headless = true}));
    // A framebuffer needs a graphics context, so the member starts empty and gets its size once
    // the window is open. If Open fails, the ASSERT ends SetUp and the test body doesn't run.
    picture = gl::Framebuffer(size, gl::Format::Rgba8);
  }

  // How a field with that on it looks on average.
  Vec3 Field(std::string_view crop, const Ambience& air) {
    return crop.empty() ? Look({"farmland"}, air, 0, 0.8f) : Look({"farmland", crop}, air, 0, 0.8f);
  }

  // From above, so far behind their middle.
  Vec3 Look(std::initializer_list<std::string_view> names, const Ambience& air, float behind, float reach) {
    RenderWorld world;
    for (const std::string_view name : names) run.Get<ModelLibrary>().Get(name).AddTo(world, Mat4(1));
    // The eye looks along its own +z, which a quarter turn about x points straight down. As the
    // view is orthographic, the height of 20 doesn't change the scale: a reach of 0.8 shows a
    // square 1.6 wide, centered on z = behind.
    const Eye above{.position = {0, 20, behind},
                    .rotation = glm::angleAxis(glm::radians(90.f), Vec3(1, 0, 0)),
                    .orthographic = true,
                    .halfHeight = reach};
    renderer.Draw(world, {.eye = above, .ambience = air}, picture);
    const engine::Bitmap seen = picture.Read();
    Vec3 sum(0);
    for (size_t at = 0; at < seen.pixels.size(); at += 4)
      sum += Vec3(seen.pixels[at], seen.pixels[at + 1], seen.pixels[at + 2]);
    // Four bytes make a pixel, so 9216 bytes are 2304 pixels. Those that no model covers count
    // too.
    return sum / float(seen.pixels.size() / 4);
  }
};

TEST_F(SnowTest, FieldsShowWhatTheyBearAsWellAsInSummer) {
  constexpr float kSeenFromAfar = 15;  // of 255: the eye takes in a whole field
  for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier});
    for (const Ambience& summer : {Ambience::Noon(), Ambience::Night()}) {
      Ambience winter = summer;
      winter.snow = 1;
      for (const CropEntry& crop : Crops()) {
        SCOPED_TRACE(fmt::format("{}, moonlight {}", crop.name, summer.moonlight));
        const std::string growing = fmt::format("{}/1", crop.name), ripe = fmt::format("{}/2", crop.name);
        const auto differ = [&](std::string_view one, std::string_view other) {
          // Two fields 20 apart in summer must stay more than 16 apart under snow.
          EXPECT_GT(glm::distance(Field(one, winter), Field(other, winter)),
                    0.8f * glm::distance(Field(one, summer), Field(other, summer)));
        };
        // The ratio alone would let two fields pass that hardly differ in summer. With this floor,
        // growing and ripe have to be more than 0.8 * 15 = 12 apart in winter as well.
        EXPECT_GT(glm::distance(Field(growing, summer), Field(ripe, summer)), kSeenFromAfar);
        differ("", growing);
        differ("", ripe);
        differ(growing, ripe);
      }
    }
  }
}

TEST_F(SnowTest, LiesOnLowPlantsAsOnTrees) {
  const Ambience summer = Ambience::Noon();
  Ambience winter = summer;
  winter.snow = 1;
  for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier});
    for (const ModelEntry& plant : Plants()) {
      const MeshData shape = ModelLibrary::Shape(plant.name, 0, Detail::Plain).Whole();
      // A vertex with snow at 1 stays bare, as on the living models below. Counted are the leaf
      // vertices that can be covered: of 100 vertices, 49 skip the plant and 50 keep it in.
      const auto bears = std::ranges::count_if(
          shape.vertices, [](const Vertex& v) { return v.surface == Surface::Leaf && v.snow != 1; });
      if (bears * 2 < std::ssize(shape.vertices)) continue;  // dead wood, stones and flowers
      EXPECT_GT(glm::distance(Look({plant.name}, summer, 0, 0.4f), Look({plant.name}, winter, 0, 0.4f)), 5)
          << plant.name;
    }
  }
}

TEST_F(SnowTest, PlantedFlowersLookOutOfIt) {
  const Ambience summer = Ambience::Noon();
  Ambience winter = summer;
  winter.snow = 1;
  // Each pair is measured against its own summer distance, so snow may dim both beds as long as
  // 70% of it remains: 40 apart in summer needs more than 28 in winter.
  constexpr std::pair<std::string_view, std::string_view> kUnlike[] = {
      {"flower_bed", "sunny_bed"}, {"flower_bed", "tulip_bed"}, {"flower_pot", "blue_pot"}};
  for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier});
    for (const auto& [one, other] : kUnlike) {
      const auto differ = [&](const Ambience& air) {
        return glm::distance(Look({one}, air, 0, 0.8f), Look({other}, air, 0, 0.8f));
      };
      EXPECT_GT(differ(winter), 0.7f * differ(summer)) << one << " and " << other;
    }
  }
}

TEST_F(SnowTest, MarksInTheAirStayAsTheyAre) {
  const Ambience summer = Ambience::Noon();
  Ambience winter = summer;
  winter.snow = 1;
  const auto changes = [&](std::string_view model) {
    return glm::distance(Look({model}, summer, 0, 0.4f), Look({model}, winter, 0, 0.4f));
  };
  for (const std::string_view mark : {"idle_mark", "guide_marker"}) EXPECT_LT(changes(mark), 2) << mark;
  // The building is the counterpart: it has to change, which shows that snow reaches this picture
  // at all and that the marks don't pass merely because none was drawn.
  EXPECT_GT(changes("dairy"), 20);
}

TEST_F(SnowTest, NoneLiesOnWhoLives) {
  for (const ModelList living : {People(), Animals()})
    for (const ModelEntry& one : living) {
      const MeshData shape = ModelLibrary::Shape(one.name, 0, Detail::Plain).Whole();
      EXPECT_TRUE(std::ranges::all_of(shape.vertices, [](const auto& v) { return v.snow == 1; })) << one.name;
    }
}

TEST_F(SnowTest, DriftsIntoPensAsFarAsNobodyTreads) {
  // A reach of 0.25 shows z from -2.75 to -2.25 at the gate, and from -0.25 to 0.25 in the middle.
  constexpr float kGate = -2.5f, kReach = 0.25f;
  const Ambience summer = Ambience::Noon();
  Ambience winter = summer;
  winter.snow = 1;
  for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier});
    for (const std::string_view pen : {"cow_pasture", "chicken_coop", "sheep_pasture", "pigsty"}) {
      const auto covered = [&](float behind) {
        return glm::distance(Look({pen}, winter, behind, kReach), Look({pen}, summer, behind, kReach));
      };
      EXPECT_GT(covered(kGate), 30) << pen;
      EXPECT_LT(covered(0), 10) << pen;
    }
  }
}

TEST_F(SnowTest, RoofsShowTheirColorAtTheEaves) {
  // With a reach of 0.3 the two views span z from 0.6 to 1.2 and from 1.8 to 2.4, so they share no
  // part of the roof.
  constexpr float kNearRidge = 0.9f, kAtEaves = 2.1f, kReach = 0.3f;
  const Ambience summer = Ambience::Noon();
  Ambience winter = summer;
  winter.snow = 1;
  for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier});
    const auto covered = [&](float behind) {
      return glm::distance(Look({"townhouse"}, winter, behind, kReach),
                           Look({"townhouse"}, summer, behind, kReach));
    };
    EXPECT_GT(covered(kNearRidge), 60);
    EXPECT_LT(covered(kAtEaves), 10);
  }
}

}  // namespace
}  // namespace game
