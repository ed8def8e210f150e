#include "game/art/kit/Shade.h"

namespace game {
namespace {

constexpr float Reach = 0.9f;  // units within which things darken each other
constexpr int Steps = 4;

// How full space is, in cubes, softly read between them.
class Fullness {
 public:
  explicit Fullness(const Bounds& bounds)
      : edge_(std::max(0.16f, std::max({bounds.Size().x, bounds.Size().y, bounds.Size().z}) / 56)),
        low_(bounds.min - Vec3(2 * edge_)),
        size_(IVec3(bounds.Size() / edge_) + 5),
        cubes_(size_t(size_.x) * size_.y * size_.z) {}

  void Fill(Vec3 a, Vec3 b, Vec3 c) {
    const float longest = std::max({glm::distance(a, b), glm::distance(b, c), glm::distance(c, a)});
    const int n = int(longest / edge_ * 1.5f) + 1;
    for (int i = 0; i <= n; i++)
      for (int j = 0; i + j <= n; j++)
        Fill(IVec3((a + (b - a) * (float(i) / n) + (c - a) * (float(j) / n) - low_) / edge_));
  }

  float At(Vec3 p) const {
    if (p.y < 0) return 1;  // the ground
    const Vec3 q = (p - low_) / edge_ - 0.5f;
    const IVec3 cube(glm::floor(q));
    if (glm::any(glm::lessThan(cube, IVec3(0))) || glm::any(glm::greaterThanEqual(cube + 1, size_))) return 0;
    if (!(cubes_[Index(cube)] & kNear)) return 0;
    const Vec3 t = q - Vec3(cube);
    auto row = [&](int y, int z) {
      const size_t i = Index(cube + IVec3(0, y, z));
      return glm::mix(float(cubes_[i] & kFull), float(cubes_[i + 1] & kFull), t.x);
    };
    return glm::mix(glm::mix(row(0, 0), row(1, 0), t.y), glm::mix(row(0, 1), row(1, 1), t.y), t.z);
  }
  float Edge() const { return edge_; }

 private:
  // Most of space is empty. A cube without kNear says so for all eight that At reads there.
  static constexpr uint8_t kFull = 1, kNear = 2;

  void Fill(IVec3 cube) {
    uint8_t& own = cubes_[Index(cube)];
    if (own & kFull) return;
    own |= kFull;
    for (int i = 0; i < 8; ++i) cubes_[Index(cube - IVec3(i & 1, i >> 1 & 1, i >> 2))] |= kNear;
  }
  size_t Index(IVec3 c) const { return (size_t(c.z) * size_.y + c.y) * size_.x + c.x; }

  float edge_;
  Vec3 low_;
  IVec3 size_;
  std::vector<uint8_t> cubes_;
};

// How open the space is on a vertex's side: straight ahead, and slanting to four sides.
float LightAt(const Vertex& at, const Fullness& space) {
  const Vec3 side =
      glm::normalize(glm::cross(at.normal, std::abs(at.normal.y) < 0.8f ? Vec3(0, 1, 0) : Vec3(1, 0, 0)));
  const Vec3 other = glm::cross(at.normal, side);
  const Vec3 ways[] = {at.normal, at.normal + side, at.normal - side, at.normal + other, at.normal - other};
  float light = 0;
  for (Vec3 way : ways) {
    way = glm::normalize(way);
    float open = 1;
    for (int step = 0; step < Steps; step++) {
      const float distance = space.Edge() * 1.3f + Reach * float(step) / Steps;
      open *= 1 - space.At(at.position + way * distance) * (0.7f - 0.4f * float(step) / Steps);
    }
    light += open / float(std::size(ways));
  }
  return light;
}

}  // namespace

void BakeShade(ModelParts& model) {
  const MeshData whole = model.Whole();
  if (whole.vertices.empty()) return;
  Fullness space(whole.GetBounds());
  for (size_t i = 0; i < whole.indices.size(); i += 3) {
    const Vec3 a = whole.vertices[whole.indices[i]].position,
               b = whole.vertices[whole.indices[i + 1]].position,
               c = whole.vertices[whole.indices[i + 2]].position;
    space.Fill(a, b, c);
  }
  size_t v = 0;  // the parts' vertices follow each other in the whole
  for (ModelParts::Part& part : model.parts) {
    for (Vertex& vertex : part.mesh.vertices)
      vertex.shade = uint8_t(255 * std::min(1.f, 0.25f + LightAt(whole.vertices[v++], space) * 0.85f));
  }
}

}  // namespace game
