// The ground and the water round it. Kinds of ground are painted on with shapes and grow softly into each
// other:
//   terrain.Paint(Terrain::Land, Terrain::Area(outline));
//   terrain.Paint(Terrain::Path, Terrain::Band(points, 2.5f));
// Places are x and z in units.
#pragma once
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

struct GroundColors {
  // Two of a kind run into each other in wide patches.
  Color grass, sunnyGrass, path, sunnyPath, sand, sunnySand, soil;
  // From the shore outwards.
  Color shoreWater, water, deepWater;
};

// Lines between cells, over all the land.
struct GroundGrid {
  float cell = 2;
  Vec2 origin{0};
  Color color{1, 1, 1, 0};  // none while its alpha is 0
};

class Terrain {
 public:
  // Land is all that isn't water. Near the shore it is sand, elsewhere grass, unless painted otherwise.
  enum Kind : uint8_t { Land, Path, Sand, Soil };
  static constexpr float kSeaLevel = -0.45f;  // dry land lies at 0

  // How far inside a place lies, in units; negative outside. Beyond `bounds` it is never asked.
  struct Shape {
    Rect bounds;
    std::function<float(Vec2)> depth;
  };
  // The smooth outline that closes round the points, and a margin beyond it.
  static Shape Area(std::span<const Vec2> outline, float margin = 0);
  static Shape Band(std::vector<Vec2> points, float width);
  // The same, but asked only once for each unit: for what takes long to tell and bends softly.
  static Shape Rough(const Shape& shape);
  static Shape Disc(Vec2 center, float radius);
  static Shape Box(const Rect& rect, float corner);

  // The depth in two shapes that have grown together, without a notch between them. Land does by itself.
  static float Grown(float one, float other, float softness);

  // `area` is all that can ever be land. Everything is water at first. Edges are exact to about a `step`, in
  // units.
  Terrain(const Rect& area, const GroundColors& colors, float step = 0.5f);
  ~Terrain();

  void Paint(Kind kind, const Shape& shape) { Apply(kind, shape, true); }
  void Erase(Kind kind, const Shape& shape) { Apply(kind, shape, false); }
  // No trace of that kind is left there.
  void Clear(Kind kind, const Rect& rect);
  // How far inside that kind a place lies, in units; negative outside. For Land this is the distance to the
  // shore.
  float Depth(Kind kind, Vec2 place) const { return Depths(place)[kind]; }
  // The same for all kinds at once.
  Vec4 Depths(Vec2 place) const;
  float HeightAt(Vec2 place) const;

  void SetGrass(Color plain, Color sunny) { colors_.grass = plain, colors_.sunnyGrass = sunny; }
  void SetWater(Color shore, Color near, Color deep) {
    colors_.shoreWater = shore, colors_.water = near, colors_.deepWater = deep;
  }

  GroundGrid grid;
  uint32_t layers = 1;  // only eyes that share one see it

 private:
  friend class TerrainDrawer;
  void Apply(Kind kind, const Shape& shape, bool add);

  Rect area_;
  GroundColors colors_;
  float step_;  // between samples
  IVec2 count_;
  std::vector<Vec4> samples_;  // the depth of each kind
  uint32_t version_ = 1;       // grows with each stroke
  bool shoreMoved_ = true;
};

}  // namespace engine
