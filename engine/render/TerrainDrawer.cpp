#include "engine/render/TerrainDrawer.h"

#include <epoxy/gl.h>

#include "engine/render/Ambience.h"
#include "engine/render/Grain.h"
#include "engine/render/InstanceDrawer.h"

namespace engine {

namespace {

constexpr float kBlock = 8;    // flat land is drawn in squares of this size,
constexpr float kFine = 0.5f;  // slopes in squares of this one
constexpr float kDeepest = 2.5f;  // no land lies lower, and none above 0
constexpr float kHorizon = 600;

}  // namespace

void TerrainDrawer::Refresh(const std::shared_ptr<Terrain>& shown) {
  if (!grain_) grain_ = MakeGrain();
  Terrain& terrain = *shown;
  const bool isNew = shown_.lock() != shown;
  if (!isNew && version_ == terrain.version_) return;
  if (std::exchange(terrain.shoreMoved_, false) || isNew) Shape(terrain);
  if (map_.Size() != terrain.count_)
    map_ = gl::Texture(terrain.count_, gl::Format::Rgba16F, terrain.samples_.data(), {});
  else
    map_.Update({0, 0}, terrain.count_, terrain.samples_.data());
  shown_ = shown;
  version_ = terrain.version_;
}

void TerrainDrawer::Shape(const Terrain& terrain) {
  std::vector<Corner> corners;
  std::vector<uint32_t> indices;
  blocks_.clear();
  auto patch = [&](Vec2 low, float size, int steps) {
    const uint32_t first = uint32_t(corners.size());
    const size_t firstIndex = indices.size();
    for (int y = 0; y <= steps; ++y) {
      for (int x = 0; x <= steps; ++x) {
        const Vec2 at = low + Vec2(x, y) * (size / float(steps));
        const float slopeX = terrain.HeightAt(at + Vec2(kFine, 0)) - terrain.HeightAt(at - Vec2(kFine, 0));
        const float slopeZ = terrain.HeightAt(at + Vec2(0, kFine)) - terrain.HeightAt(at - Vec2(0, kFine));
        corners.push_back({{at.x, terrain.HeightAt(at), at.y}, {-slopeX, 2 * kFine, -slopeZ}});
      }
    }
    const uint32_t row = uint32_t(steps) + 1;
    for (uint32_t y = 0; y < uint32_t(steps); ++y) {
      for (uint32_t x = 0; x < uint32_t(steps); ++x) {
        const uint32_t a = first + y * row + x;
        indices.insert(indices.end(), {a, a + 1, a + row, a + 1, a + row + 1, a + row});
      }
    }
    blocks_.push_back({int(firstIndex), int(indices.size() - firstIndex),
                       Vec4(low.x + size / 2, -kDeepest / 2, low.y + size / 2,
                            glm::length(Vec3(size, kDeepest, size)) / 2)});
  };
  std::vector<Vec3> sea;
  auto water = [&](Vec2 low, Vec2 high) {
    for (Vec2 p :
         {low, Vec2(high.x, low.y), Vec2(low.x, high.y), Vec2(low.x, high.y), Vec2(high.x, low.y), high})
      sea.push_back({p.x, Terrain::kSeaLevel, p.y});
  };
  const Rect& area = terrain.area_;
  const Vec2 low(area.x, area.y), blocks = glm::ceil(area.Size() / kBlock), high = low + blocks * kBlock;
  for (Vec2 at = low; at.y < high.y; at.y += kBlock) {
    for (at.x = low.x; at.x < high.x; at.x += kBlock) {
      float lowest = 0, highest = -9;
      for (float z = 0; z <= kBlock; z += 1) {
        for (float x = 0; x <= kBlock; x += 1) {
          const float height = terrain.HeightAt(at + Vec2(x, z));
          lowest = std::min(lowest, height);
          highest = std::max(highest, height);
        }
      }
      const bool flat = highest == lowest;
      // Nobody sees the bottom of the deep sea, nor water below the ground.
      if (!flat || highest >= 0) patch(at, kBlock, flat ? 1 : int(kBlock / kFine));
      if (lowest < Terrain::kSeaLevel) water(at, at + kBlock);
    }
  }
  // And from there to the horizon.
  water(low - kHorizon, {high.x + kHorizon, low.y});
  water({low.x - kHorizon, high.y}, high + kHorizon);
  water({low.x - kHorizon, low.y}, {low.x, high.y});
  water({high.x, low.y}, {high.x + kHorizon, high.y});

  corners_.Write(std::span<const Corner>(corners));
  indices_.Write(std::span<const uint32_t>(indices));
  using enum gl::Attribute::Type;
  inputs_.Attach(corners_, sizeof(Corner),
                 {{0, 3, Float, offsetof(Corner, position)}, {1, 3, Float, offsetof(Corner, normal)}});
  inputs_.AttachIndices(indices_);
  seaCorners_.Write(std::span<const Vec3>(sea));
  seaCount_ = int(sea.size());
  seaInputs_.Attach(seaCorners_, sizeof(Vec3), {{0, 3, Float, 0}});
}

void TerrainDrawer::Prepare(const gl::Program& program, const Terrain& terrain) {
  const GroundColors& c = terrain.colors_;
  std::vector<Vec4> paint;
  for (Color color : {c.grass, c.sunnyGrass, c.path, c.sunnyPath, c.sand, c.sunnySand, c.soil, c.shoreWater,
                      c.water, c.deepWater})
    paint.push_back(Vec4(ToLinear(color), 1));
  program.Set("paint", paint);
  program.Set("area",
              Vec4(terrain.area_.x, terrain.area_.y, 1 / terrain.area_.width, 1 / terrain.area_.height));
  map_.Bind(Shaders::GroundMap);
  grain_.Bind(Shaders::Grain);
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
  int end = -1;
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
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  seaInputs_.Bind();
  glDrawArrays(GL_TRIANGLES, 0, seaCount_);
  glDisable(GL_BLEND);
}

}  // namespace engine
