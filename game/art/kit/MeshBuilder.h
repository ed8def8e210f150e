// A carpenter's tool box: a model is a short list of boxes, balls, tubes and boards in frames.
// Lengths are in cells (the finished model is in units), y is up, the front looks to -z, angles are in
// degrees.
#pragma once
#include <functional>
#include <optional>
#include <span>
#include <utility>

#include "engine/render/Palette.h"
#include "game/art/kit/Dice.h"
#include "game/art/kit/ModelParts.h"
#include "game/art/kit/Solid.h"

namespace game {

inline constexpr float UnitsPerCell = 2;

// What a shape is painted with. With a second colour the paint runs from the shape's foot to its top.
struct Paint {
  constexpr Paint(engine::Color color, engine::Surface surface = engine::Surface::Plain)
      : color(color), top(color), surface(surface) {}
  constexpr Paint(engine::Color foot, engine::Color top, engine::Surface surface = engine::Surface::Plain)
      : color(foot), top(top), surface(surface) {}
  engine::Color color, top;
  engine::Surface surface;
};

// A line that bends softly through all points, `steps` pieces from each to the next.
template <class Point>
std::vector<Point> Curve(std::initializer_list<Point> points, int steps = 4) {
  const Point* p = points.begin();
  const int last = int(points.size()) - 1;
  std::vector<Point> line;
  for (int i = 0; i < last; i++) {
    const Point a = p[i], b = p[i + 1], in = (b - p[std::max(i - 1, 0)]) * 0.5f,
                out = (p[std::min(i + 2, last)] - a) * 0.5f;
    for (int s = 0; s < steps; s++) {
      const float t = float(s) / float(steps), u = 1 - t;
      line.push_back(a * (u * u * (1 + 2 * t)) + in * (u * u * t) + b * (t * t * (3 - 2 * t)) -
                     out * (t * t * u));
    }
  }
  line.push_back(p[last]);
  return line;
}

// The radius of a ball (x, y, z, radius) in a direction: `lumps` 0 is round, 0.2 a stone.
float LumpyRadius(engine::Vec4 ball, engine::Vec3 direction, float lumps);

class MeshBuilder {
 public:
  MeshBuilder(std::string_view seed, Detail detail);

  Dice dice;
  const Detail detail;
  bool full;                    // false: build the plain model
  engine::Color weather;        // how this copy's roof differs from others of its kind
  std::optional<Paint> marble;  // when set, all is made of this: a statue
  // How much leaves move in the wind, for each cell that they stand above the ground. Cloth flies from the
  // axis of its frame.
  float sway = 0.5f;
  // What is built in the current frame slides or shakes off the snow.
  bool snowless = false;
  // Over a roof, snow lies as one blanket, whatever the tiles below it are like: so thick, from 0 to 1, at
  // each place of the current frame. Without a blanket it lies on the tops of leafy plants, and on all else
  // that faces the sky. What is lower than deep snow has more than 1, and sinks into it.
  void LayBlanket(std::function<float(engine::Vec3)> thickness);
  void EndBlanket() { blanket_ = nullptr; }

  // What is built stands in the current frame. A frame ends with its scope, and the one before it is back.
  class Frame {
   public:
    Frame(Frame&& other) noexcept
        : builder_(std::exchange(other.builder_, nullptr)),
          matrix_(other.matrix_),
          part_(other.part_),
          snowless_(other.snowless_) {}
    ~Frame() {
      if (builder_) builder_->matrix_ = matrix_, builder_->part_ = part_, builder_->snowless = snowless_;
    }

   private:
    friend class MeshBuilder;
    explicit Frame(MeshBuilder* builder)
        : builder_(builder), matrix_(builder->matrix_), part_(builder->part_), snowless_(builder->snowless) {}
    MeshBuilder* builder_;
    engine::Mat4 matrix_;
    int part_;
    bool snowless_;
  };
  [[nodiscard]] Frame At(engine::Vec3 position, float turn = 0, float scale = 1);
  // Leans by the angles' x and z, then turns by y.
  [[nodiscard]] Frame Tilted(engine::Vec3 position, engine::Vec3 angles,
                             engine::Vec3 scale = engine::Vec3(1));
  // What is built in this frame can move of its own round the pivot.
  [[nodiscard]] Frame Part(std::string name, engine::Vec3 pivot);
  void Point(std::string name, engine::Vec3 position);
  // Marks a scope that builds a whole model. Those inside another one are ornaments: their parts stand still,
  // and small ones are plain.
  [[nodiscard]] auto Model() {
    struct Scope {
      explicit Scope(MeshBuilder& m) : m(m), full(m.full) {
        for (const ModelParts::Part& one : m.model_.parts) before.push_back(one.mesh.vertices.size());
        if (m.depth_++ && m.detail == Detail::Full && m.Scale() < 0.42f) m.full = false;
      }
      ~Scope() { m.LaySnowOnLeaves(before), m.depth_--, m.full = full; }
      MeshBuilder& m;
      const bool full;
      std::vector<size_t> before;  // corners of each part
    };
    return Scope(*this);
  }

  // Whether another model is being built round this one.
  bool IsOrnament() const { return depth_ > 1; }

  // `foot` is the middle of the underside.
  void Box(engine::Vec3 foot, engine::Vec3 size, Paint paint, float bevel = 0.025f);
  // A board or post between two places. `up` is the side that `thickness` measures.
  void Beam(engine::Vec3 from, engine::Vec3 to, float width, float thickness, Paint paint,
            engine::Vec3 up = {0, 1, 0}, float bevel = 0.015f);
  // The same along a bent line.
  void Band(std::span<const engine::Vec3> line, engine::Vec3 up, float width, float thickness, Paint paint);
  // Round along a line: x, y, z and the radius there.
  void Tube(std::span<const engine::Vec4> line, Paint paint, int sides = 0);
  void Tube(std::initializer_list<engine::Vec4> line, Paint paint, int sides = 0) {
    Tube(std::span(line.begin(), line.size()), paint, sides);
  }
  // Turned on a lathe: radius and height, from the foot to the top.
  void Lathe(engine::Vec3 foot, std::span<const engine::Vec2> profile, Paint paint, int sides = 0);
  void Lathe(engine::Vec3 foot, std::initializer_list<engine::Vec2> profile, Paint paint, int sides = 0) {
    Lathe(foot, std::span(profile.begin(), profile.size()), paint, sides);
  }
  // A ring round y.
  void Ring(engine::Vec3 middle, float radius, float thickness, Paint paint);
  void Ball(engine::Vec3 middle, engine::Vec3 radii, Paint paint, float lumps = 0);
  // Balls that grow into each other: x, y, z and radius. What is inside of them is left out. White ones
  // before each other show no corners, and need fewer cuts.
  void Puffs(std::span<const engine::Vec4> balls, Paint paint, float lumps = 0, int mostCuts = 12);
  // Cut along a star-shaped outline in x and y: its middle sees every corner. The back lies at z = 0.
  void Plate(std::span<const engine::Vec2> outline, float thickness, Paint paint, float bevel = 0.02f);
  // A flat pane that looks to -z.
  void Pane(engine::Vec3 middle, engine::Vec2 size, Paint paint);
  // A leaf or petal, seen from both sides. Its tip droops by that share of its length.
  void Blade(engine::Vec3 root, engine::Vec3 reach, float width, float droop, Paint paint);
  void Add(const Solid& solid, const Paint& paint, bool sheet = false);

  // The colour a little lighter or darker, warmer or cooler: no two boards are alike.
  engine::Color Vary(engine::Color color, float amount = 1);

  // Hands over the model, its corners shaded.
  ModelParts Finish();

 private:
  // On what was built after the parts had so many corners. Shapes of many and of few triangles have the same
  // snow, as only the height counts.
  void LaySnowOnLeaves(std::vector<size_t> before);
  float Scale() const { return glm::length(engine::Vec3(matrix_[0])); }
  int Sides(float radius) const;

  ModelParts model_;
  std::vector<engine::Vec3> origins_;           // of the parts, in cells
  engine::Mat4 matrix_{1};                      // from the current frame to the model
  std::function<float(engine::Vec3)> blanket_;  // by places in the model
  int part_ = 0;
  int depth_ = 0;  // models that are being built inside each other
};

}  // namespace game
