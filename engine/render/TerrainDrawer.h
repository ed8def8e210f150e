// Draws a terrain: the land before everything else, the water after all that isn't seen through.
#pragma once
#include <vector>

#include "engine/render/Grain.h"
#include "engine/render/Shaders.h"
#include "engine/render/Terrain.h"

namespace engine {

class TerrainDrawer {
 public:
  // Both want the frame's data, its textures and the depth test in place. `defines` choose the programs.
  void DrawGround(Shaders& shaders, const std::shared_ptr<Terrain>& terrain, std::string_view defines,
                  const Mat4& toClip);
  void DrawWater(Shaders& shaders, const std::shared_ptr<Terrain>& terrain, std::string_view defines);
  // Of the terrain that was drawn last: grows with each stroke.
  uint32_t Version() const { return version_; }

 private:
  struct Corner {
    Vec3 position, normal;
  };
  // A square of land: its indices, and a sphere round it with its radius in w.
  struct Block {
    int first, count;
    Vec4 sphere;
  };
  // What the buffers hold: the land as triangles, the sea as pairs of them.
  struct Mesh {
    std::vector<Corner> corners;
    std::vector<uint32_t> indices;
    std::vector<Vec3> sea;
  };
  void Refresh(const std::shared_ptr<Terrain>& terrain);
  void Shape(const Terrain& terrain);
  // A block with its low corner there, in so many squares along each side.
  void AddBlock(const Terrain& terrain, Vec2 low, int steps, Mesh& mesh);
  void Fill(const Mesh& mesh);
  void Prepare(const gl::Program& program, const Terrain& terrain);

  gl::Texture map_;
  Grain grain_;
  gl::Buffer corners_, indices_, seaCorners_;
  gl::VertexArray inputs_, seaInputs_;
  std::vector<Block> blocks_;  // in the order of their indices
  int seaCount_ = 0;
  std::weak_ptr<Terrain> shown_;
  uint32_t version_ = 0;
};

}  // namespace engine
