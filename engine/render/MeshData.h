// A mesh as code builds it, before the graphics card has it.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// How a surface answers light.
enum class Surface : uint8_t {
  Plain,
  Leaf,    // light wraps round it, and wind moves it by `sway`
  Glow,    // shines by itself at night: windows, lamps
  Glossy,  // fruit, glazed tiles, metal
  Cloth,   // flies in the wind, by `sway`
  Flowing  // a fountain's water: light runs outwards and down it
};

struct Vertex {
  Vec3 position;
  Vec3 normal;
  uint8_t color[4];  // sRGB as the palette names it; alpha below 255 is drawn as transparent
  Surface surface = Surface::Plain;
  uint8_t sway = 0;     // 0 stands still, 255 moves most
  uint8_t shade = 255;  // baked occlusion: 0 is a deep corner
  // 0: it lies on what faces the sky. Else it lies like a blanket, from 1, where it slides off, to 254. What
  // has 255 sinks into it. On leaves its edge is so much steeper that a whole plant needs no other numbers
  // between its foot and its top: then it looks the same with any triangles.
  uint8_t snow = 0;
};

// Triangles wind counter-clockwise seen from outside. The model stands on y = 0 round the origin, its front
// to -z.
struct MeshData {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;

  Bounds GetBounds() const {
    if (vertices.empty()) return {};
    Bounds b{vertices[0].position, vertices[0].position};
    for (const Vertex& v : vertices) b = b.With(v.position);
    return b;
  }
};

}  // namespace engine
