/*
 * Builds houses and trees out of boxes and checks what is left of them after Simplify, which makes
 * a coarse mesh, and WithoutHidden, which drops faces that can't be seen. The results are judged
 * by size, colour, normals and surface, not by exact vertices.
 */
#include "engine/render/Simplify.h"

#include <set>

#include "tests/engine/BoxMesh.h"

namespace engine {
namespace {

TEST(SimplifyTest, KeepsWhatIsSeenFromAfar) {
  // A red house of many bricks, with blue furniture in it.
  MeshData house;
  for (float x = -4; x < 4; ++x) {
    for (float y = 0; y < 6; ++y) {
      // Blue fills x and z from -3 to 3 below y = 5, so red is one brick thick in the walls and
      // the roof.
      for (float z = -4; z < 4; ++z)
        AddBox(house, {x, y, z}, Vec3(x, y, z) + 1.f,
               std::abs(x + .5f) < 3 && std::abs(z + .5f) < 3 && y < 5 ? Color::Hex(0x2020FF)
                                                                       : Color::Hex(0xFF2020));
    }
  }
  const MeshData far = Simplify(house, 2);
  EXPECT_LT(far.indices.size(), house.indices.size() / 20);
  EXPECT_LT(glm::distance(far.GetBounds().Size(), Vec3(8, 6, 8)), 2);
  Vec3 outward(0);
  for (const Vertex& v : far.vertices) {
    // An even mix of both colours has as much blue as red, so this fails if furniture bleeds into
    // the walls.
    EXPECT_GT(v.color[0], v.color[2] * 2);
    // Multiplied per axis from the middle of the house, the sum is positive when normals point
    // away from it.
    outward += v.normal * (v.position - Vec3(0, 3, 0));
  }
  EXPECT_GT(outward.x, 0);
  EXPECT_GT(outward.z, 0);

  const MeshData pole = BoxMesh({0, 0, 0}, {0.2f, 6, 0.2f}, {});
  EXPECT_EQ(Simplify(pole, 2).indices.size(), pole.indices.size());
}

TEST(SimplifyTest, OnlyWhatNobodySeesIsTakenFromAHouse) {
  const Color red = Color::Hex(0xFF0000), green = Color::Hex(0x00FF00), blue = Color::Hex(0x0000FF);
  MeshData house = BoxMesh({-4, 0, -4}, {4, 6, 4}, red);
  AddBox(house, {-1, 0, -1}, {1, 2, 1}, green);           // a table in it
  AddBox(house, {-0.5f, 2, -4.1f}, {0.5f, 3, -4}, blue);  // a window
  const MeshData left = WithoutHidden(house, 128);
  std::array<int, 3> corners{};
  // Counts triangle corners for each colour channel, so one square face of two triangles counts
  // six.
  for (const uint32_t corner : left.indices)
    for (size_t i = 0; i < corners.size(); ++i) corners[i] += left.vertices[corner].color[i] > 0;
  EXPECT_EQ(corners[0], 5 * 6) << "four walls and a roof";
  EXPECT_EQ(corners[1], 0);
  EXPECT_GE(corners[2], 6);
}

TEST(SimplifyTest, NothingIsHalfALeafAndHalfAnApple) {
  MeshData tree;
  for (float x = -4; x < 4; ++x) {
    for (float z = -4; z < 4; ++z)
      AddBox(tree, {x, 0, z}, {x + 1, 4, z + 1}, {}, int(x + z) % 3 ? Surface::Leaf : Surface::Glossy);
  }
  const MeshData far = Simplify(tree, 2);
  ASSERT_LT(far.indices.size(), tree.indices.size());
  std::set<Surface> kept;
  for (size_t i = 0; i < far.indices.size(); i += 3) {
    const auto surface = [&](size_t corner) { return far.vertices[far.indices[i + corner]].surface; };
    // A surface is a kind and can't be blended, so the corners of a triangle have to agree.
    EXPECT_TRUE(surface(0) == surface(1) && surface(1) == surface(2));
    kept.insert(surface(0));
  }
  EXPECT_EQ(kept.size(), 2);
  for (const Vertex& one : far.vertices)
    for (const Vertex& other : far.vertices)
      if (one.surface == Surface::Leaf && other.surface == Surface::Leaf && one.position == other.position)
        EXPECT_EQ(one.normal, other.normal) << "a crown has no edges";
}

}  // namespace
}  // namespace engine
