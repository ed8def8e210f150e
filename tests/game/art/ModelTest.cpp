/*
 * Checks the shapes of the models by measuring their meshes. InsideSeen draws a mesh into a small
 * depth picture to find surfaces that show their back, and LooseLength fills a grid of cubes to
 * find pieces that float; EveryModelIsWhole holds both against limits, along with size, height
 * above the ground and triangle count. The other tests go through families of the catalogue or a
 * few named models. Several compare the Full and the Plain shape of one model, since one can take
 * the place of the other during play.
 */
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"
#include "game/art/icons/Portrait.h"

namespace game {
namespace {

// The part of the model's picture, seen from the given side and from above, in which its inside shows.
float InsideSeen(const MeshData& mesh, float turn) {
  constexpr int Size = 64;
  const float a = glm::radians(turn), down = glm::radians(35.f);
  // The view looks down by 35 degrees. Seen along forward, x grows to the right, y upwards and z
  // away from the viewer, so a smaller z is nearer.
  const Vec3 forward(std::sin(a) * std::cos(down), -std::sin(down), std::cos(a) * std::cos(down)),
      right = glm::normalize(glm::cross(Vec3(0, 1, 0), forward)), up = glm::cross(forward, right);
  const Bounds bounds = mesh.GetBounds();
  // The diagonal of the box becomes 64 pixels long. No point is further than half of it from the
  // centre, so x and y stay within 0 to 64 at every turn.
  const float scale = Size / glm::length(bounds.Size());
  auto seen = [&](uint32_t index) {
    const Vec3 p = (mesh.vertices[index].position - bounds.Center()) * scale;
    return Vec3(glm::dot(p, right) + Size / 2.f, glm::dot(p, up) + Size / 2.f, glm::dot(p, forward));
  };
  struct Pixel {
    float depth = 1e9f;
    bool inside = false;
  };
  std::vector<Pixel> pixels(Size * Size);
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const Vec3 p = seen(mesh.indices[i]), q = seen(mesh.indices[i + 1]), r = seen(mesh.indices[i + 2]);
    // Twice the area of the triangle in the picture, with a sign: corners (0,0), (1,0), (0,1) give
    // 1, and in the opposite order -1. A negative one shows its back.
    const float area = (q.x - p.x) * (r.y - p.y) - (q.y - p.y) * (r.x - p.x);
    // A triangle seen edge-on covers nothing, and the weights below are divided by the area.
    if (std::abs(area) < 1e-5f) continue;
    const Vec3 low = glm::min(p, glm::min(q, r)), high = glm::max(p, glm::max(q, r));
    for (int y = int(low.y); y <= int(high.y); y++) {
      for (int x = int(low.x); x <= int(high.x); x++) {
        const Vec2 at(float(x) + 0.5f, float(y) + 0.5f);
        // The weights of q and r at the middle of the pixel; p has the rest, 1 - v - w. All three
        // must be at least 0 for the middle to lie in the triangle, and this test also keeps
        // pixels outside the picture from being indexed.
        const float v = ((at.x - p.x) * (r.y - p.y) - (at.y - p.y) * (r.x - p.x)) / area,
                    w = ((q.x - p.x) * (at.y - p.y) - (q.y - p.y) * (at.x - p.x)) / area;
        if (v < 0 || w < 0 || v + w > 1) continue;
        const float depth = p.z + v * (q.z - p.z) + w * (r.z - p.z);
        Pixel& pixel = pixels[size_t(y) * Size + x];
        // A nearer surface replaces what was there. At equal depth the front wins whichever comes
        // first: a later front clears the mark, and a later back changes nothing.
        if (depth < pixel.depth - 1e-3f) pixel = {depth, area < 0};
        // A leaf has two sides at the same depth.
        else if (depth < pixel.depth + 1e-3f && area > 0)
          pixel.inside = false;
      }
    }
  }
  int covered = 0, inside = 0;
  for (const Pixel& pixel : pixels) {
    covered += pixel.depth < 1e9f;
    inside += pixel.inside;
  }
  // The share is taken of covered pixels, so a thin model is judged as strictly as a bulky one. If
  // nothing is covered the result is 0.
  return float(inside) / float(std::max(covered, 1));
}

// The length of the largest piece that hangs in the air: neither on the ground nor joined to what stands
// there.
float LooseLength(const MeshData& mesh) {
  const Bounds bounds = mesh.GetBounds();
  // The longest side is cut into 40 cubes, so what counts as a gap grows with the model.
  const float edge = std::max({bounds.Size().x, bounds.Size().y, bounds.Size().z}) / 40;
  // Filled cubes start at 1, and the extra 3 leaves an empty layer on either side: a side of 40
  // edges gets 43 cubes, of which 1 to 41 can be filled.
  const IVec3 size = IVec3(bounds.Size() / edge) + 3;
  const auto index = [&](IVec3 cube) { return (size_t(cube.z) * size.y + cube.y) * size.x + cube.x; };
  std::vector<char> isFull(index(size - 1) + 1);
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const Vec3 a = mesh.vertices[mesh.indices[i]].position - bounds.min,
               b = mesh.vertices[mesh.indices[i + 1]].position - bounds.min - a,
               c = mesh.vertices[mesh.indices[i + 2]].position - bounds.min - a;
    // Sample points lie less than two thirds of an edge apart, so that a triangle leaves no holes
    // in the grid. With a longest side of 4 edges there are 1 + 6 = 7 steps of 0.57 edges.
    const int steps = 1 + int(std::max({glm::length(b), glm::length(c), glm::distance(b, c)}) / edge * 1.5f);
    for (int u = 0; u <= steps; u++)
      for (int v = 0; u + v <= steps; v++)
        isFull[index(IVec3((a + (b * float(u) + c * float(v)) / float(steps)) / edge) + 1)] = true;
  }
  float loose = 0;
  std::vector<IVec3> piece;
  const auto take = [&](IVec3 cube) {
    // Taking a cube empties it, so it joins one piece only and the search comes to an end.
    if (std::exchange(isFull[index(cube)], false)) piece.push_back(cube);
  };
  for (int i = 0; i < size.x * size.y * size.z; i++) {
    piece.clear();
    // The reverse of index: in a grid of 43 by 43 by 43, number 1850 is cube (1, 0, 1).
    take({i % size.x, i / size.x % size.y, i / size.x / size.y});
    if (piece.empty()) continue;
    IVec3 low = piece.front(), high = low;
    for (size_t next = 0; next < piece.size(); next++) {
      // A copy, because take may append to the piece and move its elements in memory.
      const IVec3 cube = piece[next];
      low = glm::min(low, cube);
      high = glm::max(high, cube);
      // Offsets from -1 to 1 on each axis, so cubes that touch at a corner are joined too.
      for (int k = 0; k < 27; k++) take(cube + IVec3(k % 3, k / 3 % 3, k / 9) - 1);  // the rim is empty
    }
    // The lowest layer of the model is 1. A piece that begins in layer 4 or higher hangs: with a
    // longest side of 8 units an edge is 0.2, and that is 0.6 units or more above the lowest
    // point.
    if (low.y > 3) loose = std::max(loose, glm::length(Vec3(high - low)) * edge);
  }
  return loose;
}

constexpr float Smallest = 0.08f, Largest = 16;  // units
constexpr size_t MostTriangles = 26000;

TEST(ModelTest, EveryModelIsWhole) {
  auto isSign = [](std::string_view name) {
    const ModelList signs = Signs();
    return std::any_of(signs.begin(), signs.end(), [&](const ModelEntry& e) { return e.name == name; });
  };
  for (const std::string& name : ModelNames()) {
    SCOPED_TRACE(name);
    // A halo, and pictures that nobody walks round.
    const bool mayHang = name.ends_with("fairy") || name == "idle_mark" || isSign(name) ||
                         IsOneOf(Symbols(), name) || IsOneOf(Prizes(), name) || IsOneOf(Harvest(), name) ||
                         IsOneOf(Food(), name);
    for (const Detail detail : {Detail::Full, Detail::Plain}) {
      const MeshData mesh = ModelLibrary::Shape(name, 0, detail).Whole();
      const Bounds bounds = mesh.GetBounds();
      const Vec3 size = bounds.Size();
      // Stands on the ground or on the ridges of a plot. The pieces of a board stand on its tiles, and tools
      // are held.
      if (name != "gull" && !isSign(name) && !name.starts_with("match_") && !name.starts_with("tool_")) {
        const bool isInWater = name.ends_with("pier") || name == "land_cloud";
        const bool isLift = name.starts_with("Lift_");  // jumps out of its shaft
        EXPECT_GE(bounds.min.y, isLift ? -2.3f : isInWater ? -1.7f : -0.4f);
        EXPECT_LE(bounds.min.y, 0.35f);
      }
      EXPECT_GE(std::max({size.x, size.y, size.z}), Smallest);
      EXPECT_LE(std::max({size.x, size.y, size.z}), Largest);
      // A plain shape may have a quarter of the triangles, 6500.
      EXPECT_LE(mesh.indices.size() / 3, detail == Detail::Full ? MostTriangles : MostTriangles / 4);
      // Plain boxes are open below, so that nothing would join them to their legs.
      if (detail == Detail::Full && !mayHang) EXPECT_LT(LooseLength(mesh), 0.4f);
      // ASSERT ends the whole test at the first bad normal, whereas the other limits let it go on
      // to further models.
      for (const Vertex& v : mesh.vertices) ASSERT_NEAR(glm::length(v.normal), 1, 1e-3f);
      // Quarter turns starting at 20 degrees show each upright side of a box in two of the four
      // views.
      for (float turn : {20.f, 110.f, 200.f, 290.f}) EXPECT_LT(InsideSeen(mesh, turn), 0.025f) << turn;
    }
  }
}

// A building is placed by its cells: what reaches over them cuts into its neighbours.
TEST(ModelTest, BuildingsStayInTheirCells) {
  for (const auto family : {Homes, Workshops, Landmarks, Community, Pens, Garden, Ground, Sites, Stations}) {
    for (const ModelEntry& entry : family()) {
      const Bounds bounds = ModelLibrary::Shape(entry.name).Whole().GetBounds();
      // Half the footprint, with 0.1 units to spare on every side; half.y is measured along z.
      // Three cells reach 1.5 * UnitsPerCell + 0.1 from the middle.
      const Vec2 half = Vec2(entry.cells) * (UnitsPerCell / 2) + 0.1f;
      EXPECT_TRUE(bounds.min.x >= -half.x && bounds.max.x <= half.x && bounds.min.z >= -half.y &&
                  bounds.max.z <= half.y)
          << fmt::format("{}: {:.2f} to {:.2f} by {:.2f} to {:.2f} cells", entry.name, bounds.min.x / 2,
                         bounds.max.x / 2, bounds.min.z / 2, bounds.max.z / 2);
    }
  }
}

// They are put where the points are.
TEST(ModelTest, AnimalsOfAPenStandApart) {
  for (const ModelEntry& pen : Pens()) {
    std::vector<Vec3> places;
    for (const ModelParts::Point& point : ModelLibrary::Shape(pen.name).points) {
      if (point.name != "Animal") continue;
      // Each point is held against those before it, so every pair is compared once.
      for (const Vec3 other : places) EXPECT_GT(glm::distance(point.position, other), 0.9f) << pen.name;
      places.push_back(point.position);
    }
  }
}

TEST(ModelTest, PlainModelsMoveLikeFullOnes) {
  for (const std::string& name : ModelNames()) {
    SCOPED_TRACE(name);
    const ModelParts full = ModelLibrary::Shape(name), plain = ModelLibrary::Shape(name, 0, Detail::Plain);
    // The loop reads both lists by the same index, so it must not start when the counts differ.
    ASSERT_EQ(full.parts.size(), plain.parts.size());
    for (size_t i = 0; i < full.parts.size(); i++) {
      EXPECT_EQ(full.parts[i].name, plain.parts[i].name);
      EXPECT_LT(glm::distance(full.parts[i].pivot, plain.parts[i].pivot), 0.2f);
    }
    EXPECT_EQ(full.points.size(), plain.points.size());
  }
}

// Machines without a graphics card show the plain shape as soon as something is chosen.
TEST(ModelTest, PlainPlantsStandWhereTheFullOnesDo) {
  const auto top = [](const std::string& name, Detail detail) {
    const MeshData mesh = ModelLibrary::Shape(name, 0, detail).Whole();
    // The whole position of the highest vertex is compared, so a plant of the right height that
    // leans elsewhere fails too.
    return std::ranges::max(mesh.vertices, {}, [](const Vertex& v) { return v.position.y; }).position;
  };
  for (const std::string name : {"tall_grass", "bamboo", "grass", "flowers"})
    EXPECT_LT(glm::distance(top(name, Detail::Full), top(name, Detail::Plain)), 0.1f) << name;
}

// Nobody is to see how the one takes the other's place when the view begins to move.
TEST(ModelTest, FruitHangsInTheSamePlacesOnPlainTrees) {
  for (const std::string name : {"apple_tree", "orange_tree"}) {
    const auto fruit = [&](Detail detail) {
      std::vector<Vertex> vertices = ModelLibrary::Shape(name, 1, detail).Whole().vertices;
      // Only the glossy vertices of variant 1 are kept, and they stand for the fruit.
      std::erase_if(vertices, [](const Vertex& v) { return v.surface != Surface::Glossy; });
      return vertices;
    };
    const std::vector<Vertex> full = fruit(Detail::Full), plain = fruit(Detail::Plain);
    // With no glossy vertices the loop below would pass without checking anything.
    ASSERT_FALSE(plain.empty());
    // Checked one way only: the full tree may have vertices that the plain one lacks.
    for (const Vertex& v : plain)
      EXPECT_TRUE(std::ranges::any_of(full, [&](const Vertex& w) {
        return glm::distance(v.position, w.position) < 0.2f;
      })) << name;
  }
}

TEST(ModelTest, HousesOfAVillageHaveRoofsOfTheirOwn) {
  const auto color = [](std::string_view name, int variant) {
    Vec3 sum(0);
    const MeshData mesh = ModelLibrary::Shape(name, variant, Detail::Plain).Whole();
    // The mean colour over all vertices, walls included, so a different roof has to shift it by
    // more than 3 in the scale of the stored colours.
    for (const Vertex& v : mesh.vertices) sum += Vec3(v.color[0], v.color[1], v.color[2]);
    return sum / float(mesh.vertices.size());
  };
  for (const ModelEntry& home : Homes()) {
    ASSERT_GT(VariantCount(home.name), 2);
    for (int i = 0; i < VariantCount(home.name); ++i)
      for (int k = 0; k < i; ++k) EXPECT_GT(glm::distance(color(home.name, i), color(home.name, k)), 3);
  }
}

}  // namespace
}  // namespace game
