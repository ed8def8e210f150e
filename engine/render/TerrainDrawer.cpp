/*
 * Turns a terrain's samples into triangles for the land, a flat sheet for the sea and a texture of
 * depths, then draws them with the ground and water programs. Both draw calls start with Refresh,
 * which compares the terrain and its version with what was loaded last and rebuilds what went
 * stale. Shape cuts the area into blocks, AddBlock adds the corners and indices of each, and Fill
 * hands the result to the buffers. The ground is culled block by block, while the sea is drawn
 * whole.
 */
#include "engine/render/TerrainDrawer.h"

#include <epoxy/gl.h>

#include "engine/render/Ambience.h"
#include "engine/render/InstanceDrawer.h"

namespace engine {

namespace {

constexpr float kBlock = 8;  // flat land is drawn in squares of this size,
constexpr float kFine = 1;   // slopes in squares of this one
constexpr float kClear = 5;  // so far from the shore, whoever looks down through the water sees the ground
constexpr float kDeepest = 2.5f;  // no land lies lower, and none above 0
constexpr float kHorizon = 600;

struct Heights {
  float lowest, highest;
};

Heights HeightsOfBlock(const Terrain& terrain, Vec2 low) {
  // Heights lie between -kDeepest and 0, so the first sample replaces the -9, and a start of 0 is
  // never lower than a real height.
  Heights heights{0, -9};
  // Narrow shoals may begin between two of these places, so the neighbours' nearest ones count, too.
  for (float z = -1; z <= kBlock + 1; z += 1) {
    for (float x = -1; x <= kBlock + 1; x += 1) {
      const float height = terrain.HeightAt(low + Vec2(x, z));
      heights = {std::min(heights.lowest, height), std::max(heights.highest, height)};
    }
  }
  return heights;
}

// A rectangle of two triangles.
void AddSea(Vec2 low, Vec2 high, std::vector<Vec3>& sea) {
  for (const Vec2 p :
       {low, Vec2(high.x, low.y), Vec2(low.x, high.y), Vec2(low.x, high.y), Vec2(high.x, low.y), high})
    sea.push_back({p.x, Terrain::kSeaLevel, p.y});
}

}  // namespace

void TerrainDrawer::Refresh(const std::shared_ptr<Terrain>& shown) {
  if (!grain_.any) grain_ = MakeGrain();
  Terrain& terrain = *shown;
  // A terrain that is gone locks to null and so differs from the one given, even if a new one got
  // the same address.
  const bool isNew = shown_.lock() != shown;
  if (!isNew && version_ == terrain.version_) return;
  // The exchange stands first so that the flag is cleared for a new terrain, too; behind isNew it
  // would be skipped and cause a second rebuild. When the shore stayed put, the mesh is kept and
  // just the map is loaded again.
  if (std::exchange(terrain.shoreMoved_, false) || isNew) Shape(terrain);
  if (map_.Size() != terrain.count_)
    map_ = gl::Texture(terrain.count_, gl::Format::Rgba16F, terrain.samples_.data(), {});
  else
    map_.Update({0, 0}, terrain.count_, terrain.samples_.data());
  shown_ = shown;
  version_ = terrain.version_;
}

void TerrainDrawer::Shape(const Terrain& terrain) {
  Mesh mesh;
  blocks_.clear();
  const Rect& area = terrain.area_;
  // Rounded up to whole blocks: an area 100 wide gets 13 of them and reaches 104.
  const Vec2 low(area.x, area.y), high = low + glm::ceil(area.Size() / kBlock) * kBlock;
  for (Vec2 at = low; at.y < high.y; at.y += kBlock) {
    for (at.x = low.x; at.x < high.x; at.x += kBlock) {
      const auto [lowest, highest] = HeightsOfBlock(terrain, at);
      // Equal heights all over mean that two triangles will do; otherwise the block gets 8 by 8
      // squares.
      AddBlock(terrain, at, highest == lowest ? 1 : int(kBlock / kFine), mesh);
      // Nobody sees water below the ground.
      if (lowest < Terrain::kSeaLevel) AddSea(at, at + kBlock, mesh.sea);
    }
  }
  // And from there to the horizon.
  AddSea(low - kHorizon, {high.x + kHorizon, low.y}, mesh.sea);
  AddSea({low.x - kHorizon, high.y}, high + kHorizon, mesh.sea);
  // The two strips before hold the corners of the frame, so these fill just the gap between low.y
  // and high.y, and no water lies on other water.
  AddSea({low.x - kHorizon, low.y}, {low.x, high.y}, mesh.sea);
  AddSea({high.x, low.y}, {high.x + kHorizon, high.y}, mesh.sea);
  Fill(mesh);
}

void TerrainDrawer::AddBlock(const Terrain& terrain, Vec2 low, int steps, Mesh& mesh) {
  const auto first = uint32_t(mesh.corners.size());
  const size_t firstIndex = mesh.indices.size();
  for (int y = 0; y <= steps; ++y) {
    for (int x = 0; x <= steps; ++x) {
      const Vec2 at = low + Vec2(x, y) * (kBlock / float(steps));
      // Height differences across two units give the normal without normalizing: where land falls
      // by 1 over that distance along x, slopeX is -1 and the normal (1, 2, 0).
      const float slopeX = terrain.HeightAt(at + Vec2(kFine, 0)) - terrain.HeightAt(at - Vec2(kFine, 0));
      const float slopeZ = terrain.HeightAt(at + Vec2(0, kFine)) - terrain.HeightAt(at - Vec2(0, kFine));
      mesh.corners.push_back({{at.x, terrain.HeightAt(at), at.y}, {-slopeX, 2 * kFine, -slopeZ}});
    }
  }
  const uint32_t row = uint32_t(steps) + 1;
  for (uint32_t y = 0; y < uint32_t(steps); ++y) {
    for (uint32_t x = 0; x < uint32_t(steps); ++x) {
      const Vec2 middle = low + (Vec2(x, y) + 0.5f) * (kBlock / float(steps));
      if (terrain.Depth(Terrain::Land, middle) < -kClear) continue;
      // Corners lie row by row. With 8 steps a row has 9, so the square at x 2, y 1 starts at
      // first + 11 and its triangles are 11, 12, 20 and 12, 21, 20, counted from first.
      const uint32_t a = first + y * row + x;
      mesh.indices.insert(mesh.indices.end(), {a, a + 1, a + row, a + 1, a + row + 1, a + row});
    }
  }
  // A block wholly in clear water has no squares left and gets no entry.
  if (mesh.indices.size() == firstIndex) return;
  // The sphere encloses the whole box from -kDeepest to 0, whatever the real heights: half the
  // diagonal of 8 by 2.5 by 8, about 5.8.
  const Vec3 middle(low.x + kBlock / 2, -kDeepest / 2, low.y + kBlock / 2);
  blocks_.push_back({int(firstIndex), int(mesh.indices.size() - firstIndex),
                     Vec4(middle, glm::length(Vec3(kBlock, kDeepest, kBlock)) / 2)});
}

void TerrainDrawer::Fill(const Mesh& mesh) {
  using enum gl::Attribute::Type;
  corners_.Write(std::span<const Corner>(mesh.corners));
  indices_.Write(std::span<const uint32_t>(mesh.indices));
  inputs_.Attach(corners_, sizeof(Corner),
                 {{0, 3, Float, offsetof(Corner, position)}, {1, 3, Float, offsetof(Corner, normal)}});
  inputs_.AttachIndices(indices_);
  seaCorners_.Write(std::span<const Vec3>(mesh.sea));
  seaCount_ = int(mesh.sea.size());
  seaInputs_.Attach(seaCorners_, sizeof(Vec3), {{0, 3, Float, 0}});
}

void TerrainDrawer::Prepare(const gl::Program& program, const Terrain& terrain) {
  const GroundColors& c = terrain.colors_;
  std::vector<Vec4> paint;
  for (Color color : {c.grass, c.sunnyGrass, c.path, c.sunnyPath, c.sand, c.sunnySand, c.soil, c.shoreWater,
                      c.water, c.deepWater})
    paint.push_back(Vec4(ToLinear(color), 1));
  program.Set("paint", paint);
  // The low corner and the inverse size: subtracting the one and multiplying by the other takes a
  // place to 0..1 across the area.
  program.Set("area",
              Vec4(terrain.area_.x, terrain.area_.y, 1 / terrain.area_.width, 1 / terrain.area_.height));
  map_.Bind(Shaders::GroundMap);
  grain_.any.Bind(Shaders::Grain);
  for (int i = 0; i < 2; ++i) grain_.levels[size_t(i)].Bind(Shaders::GrainLevels + i);
}

void TerrainDrawer::DrawGround(Shaders& shaders, const std::shared_ptr<Terrain>& terrain,
                               std::string_view defines, const Mat4& toClip) {
  Refresh(terrain);
  const gl::Program& program = shaders.Use("ground", defines);
  Prepare(program, *terrain);
  const GroundGrid& grid = terrain->grid;
  program.Set("gridPlace", Vec3(grid.origin, grid.cell));
  program.Set("gridColor", Vec4(ToLinear(grid.color), grid.color.a));

  // Neighbours go together: there are hundreds of blocks, but few runs of them.
  const Frustum frustum(toClip);
  std::vector<int> counts;
  std::vector<const void*> starts;
  // No block starts at -1, so the first one seen opens a run.
  int end = -1;
  // With blocks at indices 0, 6, 12 and 18, six each, and the third out of sight, counts become 12
  // and 6, and starts 0 and 72, in bytes. This relies on blocks_ being in index order.
  for (const Block& block : blocks_) {
    if (!frustum.Sees(block.sphere)) continue;
    if (block.first != end) {
      counts.push_back(0);
      starts.push_back(reinterpret_cast<const void*>(size_t(block.first) * sizeof(uint32_t)));
    }
    counts.back() += block.count;
    end = block.first + block.count;
  }
  inputs_.Bind();
  glMultiDrawElements(GL_TRIANGLES, counts.data(), GL_UNSIGNED_INT, starts.data(), int(counts.size()));
}

void TerrainDrawer::DrawWater(Shaders& shaders, const std::shared_ptr<Terrain>& terrain,
                              std::string_view defines) {
  Refresh(terrain);
  Prepare(shaders.Use("water", defines), *terrain);
  glEnable(GL_BLEND);
  // Alpha has factors of its own so that an opaque target stays opaque: water of 0.5 over 1 gives
  // 0.5 + 0.5 = 1, where the colour's factors would leave 0.75.
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  seaInputs_.Bind();
  glDrawArrays(GL_TRIANGLES, 0, seaCount_);
  glDisable(GL_BLEND);
}

}  // namespace engine
