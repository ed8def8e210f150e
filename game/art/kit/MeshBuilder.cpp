#include "game/art/kit/MeshBuilder.h"

#include <glm/gtc/matrix_transform.hpp>

#include "game/art/kit/Shade.h"

namespace game {
namespace {

// Leaves out the points that a line can do without, for plain models.
template <class Point>
std::vector<Point> Simpler(std::span<const Point> line, float tolerance) {
  if (line.size() < 3) return {line.begin(), line.end()};
  size_t farthest = 0;
  float distance = tolerance;
  const Point along = line.back() - line.front();
  for (size_t i = 1; i + 1 < line.size(); i++) {
    const Point from = line[i] - line.front();
    const float t = glm::clamp(glm::dot(from, along) / std::max(glm::dot(along, along), 1e-9f), 0.f, 1.f);
    if (const float d = glm::length(from - along * t); d > distance) {
      farthest = i;
      distance = d;
    }
  }
  if (!farthest) return {line.front(), line.back()};
  std::vector<Point> result = Simpler(line.subspan(0, farthest + 1), tolerance);
  const std::vector<Point> rest = Simpler(line.subspan(farthest), tolerance);
  result.insert(result.end(), rest.begin() + 1, rest.end());
  return result;
}

constexpr float PlainTolerance = 0.035f;

// The direction of a line at each of its points.
template <class Point>
Vec3 Along(std::span<const Point> line, size_t i) {
  return glm::normalize(Vec3(line[std::min(i + 1, line.size() - 1)]) - Vec3(line[i ? i - 1 : 0]));
}

// The same line with soft bends. Where its points lie close together it stays sharp.
template <class Point>
std::vector<Point> Rounder(std::span<const Point> line) {
  constexpr int kSteps = 3;
  const auto slope = [&](size_t i) {
    const Point &before = line[i ? i - 1 : 0], &after = line[std::min(i + 1, line.size() - 1)];
    return (after - before) / (glm::distance(before, line[i]) + glm::distance(line[i], after) + 1e-6f);
  };
  std::vector<Point> round;
  for (size_t i = 0; i + 1 < line.size(); i++) {
    const float length = glm::distance(line[i], line[i + 1]);
    for (int step = 0; step < kSteps; step++) {
      const float t = float(step) / kSteps, u = 1 - t;
      round.push_back(line[i] * (u * u * (1 + 2 * t)) + line[i + 1] * (t * t * (3 - 2 * t)) +
                      (slope(i) * (u * u * t) - slope(i + 1) * (t * t * u)) * length);
    }
  }
  round.push_back(line.back());
  return round;
}

// A box whose edges are cut off. Faces are known by the axis across them and the side on which they lie.
struct Block {
  Vec3 middle, half;
  float bevel;

  // The corner with the given signs, as the face across that axis has it.
  Vec3 Corner(Vec3 sign, int axis) const {
    Vec3 inset(bevel);
    inset[axis] = 0;
    return middle + sign * (half - inset);
  }
  void AddFace(Solid& box, int axis, float side) const {
    const auto at = [&](float u, float v) {
      Vec3 sign;
      sign[axis] = side;
      sign[(axis + 1) % 3] = u * side;
      sign[(axis + 2) % 3] = v;
      return Corner(sign, axis);
    };
    box.Quad(at(-1, -1), at(1, -1), at(1, 1), at(-1, 1));
  }
  // That which the face shares with a face across the next axis, on its side `other`.
  void AddEdge(Solid& box, int axis, float side, float other) const {
    const int next = (axis + 1) % 3, along = (axis + 2) % 3;
    Vec3 low, high;
    low[axis] = high[axis] = side;
    low[next] = high[next] = other;
    low[along] = -1;
    high[along] = 1;
    const Vec3 strip[] = {Corner(low, axis), Corner(high, axis), Corner(high, next), Corner(low, next)};
    side* other > 0 ? box.Quad(strip[3], strip[2], strip[1], strip[0])
                    : box.Quad(strip[0], strip[1], strip[2], strip[3]);
  }
  void AddTip(Solid& box, int number) const {
    const Vec3 sign(number & 1 ? 1 : -1, number & 2 ? 1 : -1, number & 4 ? 1 : -1);
    const bool even = sign.x * sign.y * sign.z > 0;
    box.Triangle(Corner(sign, 0), Corner(sign, even ? 1 : 2), Corner(sign, even ? 2 : 1));
  }
};

// Each face of an icosahedron, cut into n * n triangles.
template <class Take>
void CutIcosahedron(int n, const Take& take) {
  constexpr float g = 1.618034f;
  constexpr Vec3 tips[] = {{-1, g, 0},  {1, g, 0},  {-1, -g, 0}, {1, -g, 0}, {0, -1, g},  {0, 1, g},
                           {0, -1, -g}, {0, 1, -g}, {g, 0, -1},  {g, 0, 1},  {-g, 0, -1}, {-g, 0, 1}};
  constexpr uint8_t faces[][3] = {{0, 11, 5}, {0, 5, 1},  {0, 1, 7},   {0, 7, 10}, {0, 10, 11},
                                  {1, 5, 9},  {5, 11, 4}, {11, 10, 2}, {10, 7, 6}, {7, 1, 8},
                                  {3, 9, 4},  {3, 4, 2},  {3, 2, 6},   {3, 6, 8},  {3, 8, 9},
                                  {4, 9, 5},  {2, 4, 11}, {6, 2, 10},  {8, 6, 7},  {9, 8, 1}};
  for (const auto& face : faces) {
    const Vec3 a = tips[face[0]], b = (tips[face[1]] - a) / float(n), c = (tips[face[2]] - a) / float(n);
    const auto at = [&](int i, int j) { return a + b * float(i) + c * float(j); };
    for (int i = 0; i < n; i++) {
      for (int j = 0; i + j < n; j++) {
        take(at(i, j), at(i + 1, j), at(i, j + 1));
        if (i + j + 1 < n) take(at(i + 1, j), at(i + 1, j + 1), at(i, j + 1));
      }
    }
  }
}

}  // namespace

float LumpyRadius(Vec4 ball, Vec3 direction, float lumps) {
  if (lumps == 0) return ball.w;
  // A few waves across the ball, others for each place and size.
  float size = ball.w;
  for (int i = 0; i < 4; i++) {
    const float seed = glm::dot(ball, Vec4(37, 53, 71, 97)) + float(i) * 2.4f;
    const Vec3 wave =
        Vec3(std::sin(seed * 1.3f), std::sin(seed * 2.1f + 1), std::sin(seed * 3.7f + 2)) * 3.2f;
    size *= 1 + lumps * 0.5f * std::sin(glm::dot(wave, direction) + seed);
  }
  return size;
}

MeshBuilder::MeshBuilder(std::string_view seed, Detail detail)
    : dice(seed), detail(detail), full(detail != Detail::Plain), origins_{Vec3(0)} {
  model_.parts.push_back({"Body", -1, Vec3(0), {}});
}

MeshBuilder::Frame MeshBuilder::At(Vec3 position, float turn, float scale) {
  return Tilted(position, {0, turn, 0}, Vec3(scale));
}

MeshBuilder::Frame MeshBuilder::Tilted(Vec3 position, Vec3 angles, Vec3 scale) {
  Frame frame(this);
  matrix_ = glm::translate(matrix_, position);
  matrix_ = glm::rotate(matrix_, glm::radians(angles.y), {0, 1, 0});
  matrix_ = glm::rotate(matrix_, glm::radians(angles.z), {0, 0, 1});
  matrix_ = glm::rotate(matrix_, glm::radians(angles.x), {1, 0, 0});
  matrix_ = glm::scale(matrix_, scale);
  return frame;
}

MeshBuilder::Frame MeshBuilder::Part(std::string name, Vec3 pivot) {
  Frame frame = At(pivot);
  if (depth_ > 1) return frame;
  const Vec3 origin(matrix_[3]);
  model_.parts.push_back({std::move(name), part_, (origin - origins_[part_]) * UnitsPerCell, {}});
  origins_.push_back(origin);
  part_ = int(model_.parts.size()) - 1;
  return frame;
}

void MeshBuilder::Point(std::string name, Vec3 position) {
  if (depth_ > 1) return;
  model_.points.push_back(
      {std::move(name), part_, (Vec3(matrix_ * Vec4(position, 1)) - origins_[part_]) * UnitsPerCell});
}

int MeshBuilder::Sides(float radius) const {
  radius *= Scale();
  if (detail == Detail::Fine) return std::clamp(int(10 + radius * 60), 10, 40);
  return full ? std::clamp(int(6 + radius * 40), 6, 24)
              : std::clamp(int(7 + radius * 14), 6, radius > 0.9f ? 18 : 10);
}

void MeshBuilder::Box(Vec3 foot, Vec3 size, Paint paint, float bevel) {
  const Vec3 half = size * 0.5f;
  const Block block{foot + Vec3(0, half.y, 0), half,
                    full ? std::min({bevel, half.x * 0.8f, half.y * 0.8f, half.z * 0.8f}) : 0};
  const bool isUpright = matrix_[1].y > 0.9f * glm::length(Vec3(matrix_[1]));
  Solid box;
  for (int axis = 0; axis < 3; axis++) {
    for (const float side : {-1.f, 1.f}) {
      if (!full && axis == 1 && side < 0 && isUpright) continue;  // nobody looks at it from below
      block.AddFace(box, axis, side);
      if (block.bevel == 0) continue;
      for (const float other : {-1.f, 1.f}) block.AddEdge(box, axis, side, other);
    }
  }
  if (block.bevel > 0)
    for (int tip = 0; tip < 8; tip++) block.AddTip(box, tip);
  Add(box, paint);
}

void MeshBuilder::Beam(Vec3 from, Vec3 to, float width, float thickness, Paint paint, Vec3 up, float bevel) {
  const float length = glm::distance(from, to);
  const Vec3 along = (to - from) / length;
  if (std::abs(glm::dot(along, up)) > 0.99f) up = {0, 0, -1};
  const Vec3 side = glm::normalize(glm::cross(up, along));
  Frame frame(this);
  matrix_ *=
      Mat4(Vec4(side, 0), Vec4(glm::cross(along, side), 0), Vec4(along, 0), Vec4((from + to) * 0.5f, 1));
  Box({0, -thickness / 2, 0}, {width, thickness, length}, paint, bevel);
}

void MeshBuilder::Band(std::span<const Vec3> path, Vec3 up, float width, float thickness, Paint paint) {
  std::vector<Vec3> line(path.begin(), path.end());
  if (!full) line = Simpler(path, PlainTolerance);
  const float w = width / 2, t = thickness / 2, b = full ? std::min({0.02f, w * 0.6f, t * 0.6f}) : 0;
  std::vector<std::vector<Vec3>> rings;
  auto ring = [&](size_t i, float shift, float inset) {
    const Vec3 along = Along(std::span<const Vec3>(line), i), side = glm::normalize(glm::cross(up, along)),
               top = glm::cross(along, side), middle = line[i] + along * shift;
    auto at = [&](float x, float y) { return middle + side * x + top * y; };
    const float x = w - inset, y = t - inset;
    if (b == 0) return std::vector{at(-x, -y), at(x, -y), at(x, y), at(-x, y)};
    return std::vector{at(-x + b, -y), at(x - b, -y), at(x, -y + b), at(x, y - b),
                       at(x - b, y),   at(-x + b, y), at(-x, y - b), at(-x, -y + b)};
  };
  if (b > 0) rings.push_back(ring(0, 0, b));
  for (size_t i = 0; i < line.size(); i++)
    rings.push_back(ring(i, i == 0 ? b : i + 1 == line.size() ? -b : 0, 0));
  if (b > 0) rings.push_back(ring(line.size() - 1, 0, b));
  Solid band;
  band.Loft(rings);
  Add(band, paint);
}

void MeshBuilder::Tube(std::span<const Vec4> path, Paint paint, int sides) {
  std::vector<Vec4> line(path.begin(), path.end());
  if (!full) line = Simpler(path, PlainTolerance);
  if (detail == Detail::Fine) line = Rounder(path);
  float widest = 0;
  for (const Vec4& p : line) widest = std::max(widest, p.w);
  if (!sides || detail == Detail::Fine) sides = Sides(widest);
  if (detail == Detail::Plain) sides = std::min(sides, widest * Scale() < 0.06f ? 4 : Sides(widest));
  // Each ring is turned no more than it must, so that the tube does not twist.
  Vec3 along = Along(std::span<const Vec4>(line), 0);
  Vec3 side = glm::normalize(glm::cross(along, std::abs(along.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0)));
  std::vector<std::vector<Vec3>> rings;
  for (size_t i = 0; i < line.size(); i++) {
    along = Along(std::span<const Vec4>(line), i);
    side = glm::normalize(side - along * glm::dot(side, along));
    const Vec3 other = glm::cross(along, side);
    std::vector<Vec3>& ring = rings.emplace_back();
    for (int s = 0; s < sides; s++) {
      const float angle = glm::radians(360.f * float(s) / float(sides));
      ring.push_back(Vec3(line[i]) + (side * std::cos(angle) + other * std::sin(angle)) * line[i].w);
    }
  }
  Solid tube;
  tube.round = sides < 6;  // or posts and trunks would have edges, and a dark side
  tube.Loft(rings);
  Add(tube, paint);
}

void MeshBuilder::Lathe(Vec3 foot, std::span<const Vec2> profile, Paint paint, int sides) {
  std::vector<Vec2> line(profile.begin(), profile.end());
  float widest = 0;
  for (Vec2 p : line) widest = std::max(widest, p.x);
  // Slender things are simplified less, or they would lose their bulges.
  if (!full) line = Simpler(std::span<const Vec2>(line), std::min(PlainTolerance, widest * 0.4f));
  if (detail == Detail::Fine) line = Rounder(profile);
  if (!sides || (sides > 8 && detail != Detail::Full)) sides = Sides(widest);
  std::vector<std::vector<Vec3>> rings;
  for (Vec2 p : line) {
    std::vector<Vec3>& ring = rings.emplace_back();
    for (int s = 0; s < sides; s++) {
      const float angle = glm::radians(360.f * (float(s) + 0.5f) / float(sides));
      ring.push_back(foot + Vec3(std::cos(angle) * p.x, p.y, std::sin(angle) * p.x));
    }
  }
  Solid turned;
  turned.Loft(rings);
  Add(turned, paint);
}

void MeshBuilder::Ring(Vec3 middle, float radius, float thickness, Paint paint) {
  std::vector<Vec4> line;
  const int pieces = Sides(radius) + 2;
  for (int i = 0; i <= pieces; i++) {
    const float angle = glm::radians(360.f * float(i) / float(pieces));
    line.push_back(
        {middle.x + std::cos(angle) * radius, middle.y, middle.z + std::sin(angle) * radius, thickness});
  }
  Tube(line, paint, 6);
}

void MeshBuilder::Ball(Vec3 middle, Vec3 radii, Paint paint, float lumps) {
  auto frame = Tilted(middle, Vec3(0), radii / radii.x);
  const Vec4 ball(0, 0, 0, radii.x);
  Puffs({&ball, 1}, paint, lumps);
}

void MeshBuilder::Puffs(std::span<const Vec4> balls, Paint paint, float lumps, int mostCuts) {
  Solid solid;
  solid.round = true;
  for (const Vec4& ball : balls) {
    const float radius = ball.w * Scale();
    const float small = IsOrnament() ? 0.25f : 0.135f;  // bushes and heads of their own are round
    const int cuts = std::min(mostCuts, detail == Detail::Fine ? std::clamp(int(3 + radius * 14), 3, 12)
                                        : full                 ? std::clamp(int(1.7f + radius * 9), 1, 7)
                                        : radius < small       ? 1
                                                               : std::clamp(int(1.7f + radius * 4), 2, 3));
    // A ball of twenty triangles would lie inside the round one: a head would leave its neck.
    const float swelling = !full && cuts == 1 ? 1.1f : 1;
    const auto point = [&](Vec3 direction) {
      direction = glm::normalize(direction);
      return Vec3(ball) + direction * LumpyRadius(ball, direction, lumps) * swelling;
    };
    const auto isHidden = [&](Vec3 p) {
      return std::ranges::any_of(balls, [&](const Vec4& other) {
        return &other != &ball && glm::distance(p, Vec3(other)) < other.w * 0.85f;
      });
    };
    CutIcosahedron(cuts, [&](Vec3 a, Vec3 b, Vec3 c) {
      a = point(a);
      b = point(b);
      c = point(c);
      if (!isHidden(a) || !isHidden(b) || !isHidden(c)) solid.Triangle(a, b, c);
    });
  }
  Add(solid, paint);
}

void MeshBuilder::Plate(std::span<const Vec2> outline, float thickness, Paint paint, float bevel) {
  const size_t count = outline.size();
  float turn = 0;  // twice the area: its sign tells which side of an edge is inside
  for (size_t i = 0; i < count; i++) {
    const Vec2 a = outline[i], b = outline[(i + 1) % count];
    turn += a.x * b.y - a.y * b.x;
  }
  auto ring = [&](float z, float inset) {
    std::vector<Vec3> points;
    for (size_t i = 0; i < count; i++) {
      const Vec2 in = glm::normalize(outline[i] - outline[(i + count - 1) % count]),
                 out = glm::normalize(outline[(i + 1) % count] - outline[i]);
      const Vec2 inward = glm::normalize(Vec2(-in.y - out.y, in.x + out.x)) * (turn > 0 ? 1.f : -1.f);
      const float miter = std::max(0.4f, glm::dot(inward, Vec2(-in.y, in.x) * (turn > 0 ? 1.f : -1.f)));
      points.push_back(Vec3(outline[i] + inward * (inset / miter), z));
    }
    return points;
  };
  std::vector<std::vector<Vec3>> rings{ring(0, 0)};
  if (full && bevel > 0) {
    const float b = std::min(bevel, thickness * 0.8f);
    rings.push_back(ring(b - thickness, 0));
    rings.push_back(ring(-thickness, b));
  } else {
    rings.push_back(ring(-thickness, 0));
  }
  Solid plate;
  plate.Loft(rings);
  Add(plate, paint);
}

void MeshBuilder::Pane(Vec3 middle, Vec2 size, Paint paint) {
  const Vec3 x(size.x / 2, 0, 0), y(0, size.y / 2, 0);
  Solid pane;
  pane.Quad(middle - x - y, middle - x + y, middle + x + y, middle + x - y);
  Add(pane, paint);
}

void MeshBuilder::Blade(Vec3 root, Vec3 reach, float width, float droop, Paint paint) {
  const float length = glm::length(reach);
  Vec3 side = glm::cross(reach, Vec3(0, 1, 0));
  side = glm::length(side) < 0.01f * length ? Vec3(1, 0, 0) : glm::normalize(side);
  auto at = [&](float t, float across) {
    const Vec3 sag(0, -droop * length * t * t, 0);
    return root + reach * t + sag + side * (width / 2 * across);
  };
  Solid blade;
  if (!full && droop < 0.5f) {
    // Pointed at both ends, it covers as much.
    width *= 1.22f;
    blade.Quad(at(0.45f, -1), at(1, 0), at(0.45f, 1), at(0, 0));  // folded where it bends
  } else if (!full || droop < 0.5f) {
    blade.Triangle(at(0, 0), at(0.35f, -1), at(0.35f, 1));
    blade.Quad(at(0.35f, -1), at(0.7f, -0.8f), at(0.7f, 0.8f), at(0.35f, 1));
    blade.Triangle(at(0.7f, -0.8f), at(1, 0), at(0.7f, 0.8f));
  } else {
    blade.Triangle(at(0, 0), at(0.2f, -0.7f), at(0.2f, 0.7f));
    blade.Quad(at(0.2f, -0.7f), at(0.45f, -1), at(0.45f, 1), at(0.2f, 0.7f));
    blade.Quad(at(0.45f, -1), at(0.72f, -0.8f), at(0.72f, 0.8f), at(0.45f, 1));
    blade.Triangle(at(0.72f, -0.8f), at(1, 0), at(0.72f, 0.8f));
  }
  Add(blade, paint, true);
}

void MeshBuilder::LayBlanket(std::function<float(Vec3)> thickness) {
  blanket_ = [thickness = std::move(thickness), toFrame = glm::inverse(matrix_)](Vec3 place) {
    return thickness(Vec3(toFrame * Vec4(place, 1)));
  };
}

void MeshBuilder::LaySnowOnLeaves(std::vector<size_t> before) {
  constexpr float kBare = 0.72f;  // the part of a plant's height up to which there is none
  before.resize(model_.parts.size());
  float low = 1e9f, high = -1e9f;
  const auto forEachLeaf = [&](const auto& use) {
    for (size_t part = 0; part < before.size(); part++)
      for (Vertex& v : std::span(model_.parts[part].mesh.vertices).subspan(before[part]))
        if (v.surface == Surface::Leaf && v.snow == 0) use(v, v.position.y + origins_[part].y * UnitsPerCell);
  };
  forEachLeaf([&](const Vertex&, float height) {
    low = std::min(low, height);
    high = std::max(high, height);
  });
  forEachLeaf([&](Vertex& v, float height) {
    const float up = (height - low) / std::max(high - low, 1e-6f);
    v.snow = uint8_t(1.5f + 253 * 0.5f * (1 + (up - kBare) / kBare));
  });
}

void MeshBuilder::Add(const Solid& solid, const Paint& own, bool sheet) {
  const auto flat = [](const auto& place) { return Vec2(place.x, place.z); };
  const Paint& paint = marble ? *marble : own;
  const Solid::Surface shape = solid.Finish(matrix_, sheet);
  float low = 1e9f, high = -1e9f;
  for (const Solid::Corner& c : shape.corners) {
    low = std::min(low, c.position.y);
    high = std::max(high, c.position.y);
  }
  MeshData& mesh = model_.parts[part_].mesh;
  const uint32_t first = uint32_t(mesh.vertices.size());
  for (const Solid::Corner& c : shape.corners) {
    const Color color = Lerp(paint.color, paint.top, (c.position.y - low) / std::max(high - low, 1e-6f));
    Vertex& v = mesh.vertices.emplace_back();
    v.position = (c.position - origins_[part_]) * UnitsPerCell;
    // Thin leaves let light through: neither of their sides is ever quite dark.
    v.normal =
        sheet && paint.surface == Surface::Leaf ? glm::normalize(c.normal + Vec3(0, 1.2f, 0)) : c.normal;
    const float channels[] = {color.r, color.g, color.b, color.a};
    for (int i = 0; i < 4; i++) v.color[i] = uint8_t(std::clamp(channels[i], 0.f, 1.f) * 255 + 0.5f);
    v.surface = paint.surface;
    const float blanket = blanket_ ? blanket_(c.position) : 0;
    v.snow = blanket > 1 ? 255 : snowless ? 1 : blanket_ ? uint8_t(1.5f + 253 * blanket) : 0;
    const float loose = paint.surface == Surface::Leaf    ? c.position.y * sway
                        : paint.surface == Surface::Cloth ? glm::distance(flat(c.position), flat(matrix_[3]))
                                                          : 0;
    v.sway = uint8_t(std::clamp(loose, 0.f, 1.f) * 255);
  }
  for (uint32_t i : shape.indices) mesh.indices.push_back(first + i);
}

Color MeshBuilder::Vary(Color color, float amount) {
  const float light = 1 + dice.Around(0.08f) * amount, warmth = dice.Around(0.04f) * amount;
  return {color.r * (light + warmth), color.g * light, color.b * (light - warmth), color.a};
}

ModelParts MeshBuilder::Finish() {
  BakeShade(model_);
  return std::move(model_);
}

}  // namespace game
