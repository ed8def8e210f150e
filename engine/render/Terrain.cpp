/*
 * Keeps the ground as a grid of samples, each with one depth per Kind: positive inside, negative
 * outside, in units from the edge. Area, Band, Disc and Box make shapes, which are bounds with a
 * function that tells the depth at a place. Apply joins a shape to one kind, or cuts it out, for
 * the samples within those bounds. Depths reads between the samples, and HeightAt turns the depth
 * in Land into the fall of the beach.
 */
#include "engine/render/Terrain.h"

#include <glm/gtx/norm.hpp>

namespace engine {

namespace {

constexpr float kFarthest = 16;   // deeper than this is all the same
constexpr float kSlope = 2.4f;    // how far inland the beach begins to fall
constexpr float kSeabed = -2.2f;  // where the fall ends
constexpr float kSoftness = 4;    // of the corners where two coasts meet: no bay ends in a ditch

float DistanceToLine(Vec2 p, Vec2 a, Vec2 b) {
  const Vec2 along = b - a;
  // The lower limit keeps a piece of no length from dividing by zero; the distance is then that to
  // `a`.
  const float t = std::clamp(glm::dot(p - a, along) / std::max(glm::length2(along), 1e-9f), 0.f, 1.f);
  return glm::distance(p, a + along * t);
}

Rect RoundPoints(std::span<const Vec2> points, float margin) {
  Vec2 low(1e9f), high(-1e9f);
  for (Vec2 p : points) {
    low = glm::min(low, p);
    high = glm::max(high, p);
  }
  return {low.x - margin, low.y - margin, high.x - low.x + 2 * margin, high.y - low.y + 2 * margin};
}

// Points on a smooth line through all of `points`.
std::vector<Vec2> Smooth(std::span<const Vec2> points, bool closed) {
  constexpr int kPieces = 8;
  const int count = int(points.size());
  if (count == 2 && !closed) return {points[0], points[1]};  // straight
  // A closed line wraps round, an open one repeats its end points, so that each piece has four
  // points to bend by.
  auto at = [&](int i) { return points[size_t(closed ? (i + count) % count : std::clamp(i, 0, count - 1))]; };
  std::vector<Vec2> line;
  for (int i = 0; i < (closed ? count : count - 1); ++i) {
    const Vec2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
    for (int piece = 0; piece < kPieces; ++piece) {
      const float t = float(piece) / kPieces;
      // A Catmull-Rom curve from b to c. At t = 0 it is exactly b, and c is left to the next
      // piece, so an open line needs its last point added: 4 points give 3 * 8 + 1 = 25.
      line.push_back(0.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t +
                             (3.f * b - a - 3.f * c + d) * t * t * t));
    }
  }
  if (!closed) line.push_back(points.back());
  return line;
}

// What a grid of values, row by row, has at a place between them.
template <class Value>
Value Between(const std::vector<Value>& grid, IVec2 count, Vec2 place) {
  const Vec2 at = glm::clamp(place, Vec2(0), Vec2(count - 1));
  // Stopping at count - 2 keeps the right and upper neighbours inside the grid, which must have
  // two values each way. With 5 values, place 4 is read from 3 with a part of 1.
  const IVec2 low = glm::min(IVec2(at), count - 2);
  const Vec2 part = at - Vec2(low);
  const Value* s = &grid[size_t(low.y * count.x + low.x)];
  return glm::mix(glm::mix(s[0], s[1], part.x), glm::mix(s[count.x], s[count.x + 1], part.x), part.y);
}

}  // namespace

float Terrain::Grown(float one, float other, float softness) {
  // Where both are equal the result rises by a quarter of the softness; once they differ by the
  // softness or more, it is the plain maximum. With a softness of 4, depths 3 and 1 give 3.25.
  const float near = std::max(softness - std::abs(one - other), 0.f) / softness;
  return std::max(one, other) + near * near * softness / 4;
}

Terrain::Shape Terrain::Area(std::span<const Vec2> outline, float margin) {
  // Asking every piece of a long coast about every sample would take longer than the rest of the game's
  // start. So each piece marks what is near it on a grid of whole units, from which the shape is read.
  const float reach = kFarthest + margin;
  const Rect bounds = RoundPoints(outline, reach);
  const Vec2 origin(bounds.x, bounds.y);
  const IVec2 count = IVec2(bounds.Size()) + 2;
  std::vector<float> depths(size_t(count.x * count.y), reach);
  std::vector<std::vector<float>> crossings(size_t(count.y));
  const std::vector<Vec2> line = Smooth(outline, true);
  for (size_t i = 0, j = line.size() - 1; i < line.size(); j = i++) {
    const Vec2 a = line[i] - origin, b = line[j] - origin;
    const IVec2 low = glm::max(IVec2(glm::min(a, b) - reach), IVec2(0)),
                high = glm::min(IVec2(glm::max(a, b) + reach) + 1, count);
    for (int y = low.y; y < high.y; ++y) {
      // Testing only one end with "above" counts a corner that lies on a row once as the coast
      // passes through it, and skips level pieces, which would divide by zero. The reach round the
      // piece makes sure that all rows it crosses are visited.
      if ((a.y > float(y)) != (b.y > float(y)))
        crossings[size_t(y)].push_back(a.x + (b.x - a.x) * (float(y) - a.y) / (b.y - a.y));
      float* row = &depths[size_t(y * count.x)];
      for (int x = low.x; x < high.x; ++x) row[x] = std::min(row[x], DistanceToLine(Vec2(x, y), a, b));
    }
  }
  for (int y = 0; y < count.y; ++y) {
    for (int x = 0; x < count.x; ++x) {
      int crossed = 0;
      // An odd number of crossings to the right means inside. With crossings at 5 and 12, x = 8
      // has one and is inside, while x = 3 has two and is outside.
      for (const float at : crossings[size_t(y)]) crossed += float(x) < at;
      float& depth = depths[size_t(y * count.x + x)];
      depth = margin + (crossed % 2 ? depth : -depth);
    }
  }
  // The grid moves into the function, so the shape needs neither `outline` nor `line` afterwards.
  // Places beyond the grid read its border.
  return {bounds, [=, depths = std::move(depths)](Vec2 p) { return Between(depths, count, p - origin); }};
}

Terrain::Shape Terrain::Band(std::vector<Vec2> points, float width) {
  const Rect bounds = RoundPoints(points, width + 2);
  // Each call walks the whole line. With a width of 6, a place 2 from the middle line is 1 deep.
  return {bounds, [line = Smooth(points, false), width](Vec2 p) {
            float nearest = 1e9f;
            for (size_t i = 1; i < line.size(); ++i)
              nearest = std::min(nearest, DistanceToLine(p, line[i - 1], line[i]));
            return width / 2 - nearest;
          }};
}

// Reads the shape once at each whole unit and then only between these values. That makes a costly
// depth function cheap to ask, but blurs whatever is finer than a unit.
Terrain::Shape Terrain::Rough(const Shape& shape) {
  const Vec2 origin(shape.bounds.x, shape.bounds.y);
  const IVec2 count = IVec2(shape.bounds.Size()) + 2;
  std::vector<float> depths;
  for (int y = 0; y < count.y; ++y)
    for (int x = 0; x < count.x; ++x) depths.push_back(shape.depth(origin + Vec2(x, y)));
  return {shape.bounds,
          [=, depths = std::move(depths)](Vec2 p) { return Between(depths, count, p - origin); }};
}

Terrain::Shape Terrain::Disc(Vec2 center, float radius) {
  return {RoundPoints(std::array{center}, radius + kFarthest),
          [=](Vec2 p) { return radius - glm::distance(p, center); }};
}

Terrain::Shape Terrain::Box(const Rect& rect, float corner) {
  return {RoundPoints(std::array{Vec2(rect.x, rect.y), Vec2(rect.Right(), rect.Top())}, 2), [=](Vec2 p) {
            // Outside, the length rounds the corners; inside, the last term counts to the nearest
            // side. In the middle of a 10 by 6 box with a corner of 1, `out` is (-4, -2) and the
            // depth 1 - 0 + 2 = 3.
            const Vec2 out = glm::abs(p - rect.Center()) - rect.Size() / 2.f + corner;
            return corner - glm::length(glm::max(out, 0.f)) - std::min(std::max(out.x, out.y), 0.f);
          }};
}

Terrain::Terrain(const Rect& area, const GroundColors& colors, float step)
    : area_(area),
      colors_(colors),
      step_(step),
      count_(glm::ceil(area.Size() / step_)),
      samples_(size_t(count_.x) * size_t(count_.y), Vec4(-kFarthest)) {}
Terrain::~Terrain() = default;

void Terrain::Apply(Kind kind, const Shape& shape, bool add) {
  const Vec2 origin(area_.x, area_.y);
  const IVec2 low = glm::max(IVec2((Vec2(shape.bounds.x, shape.bounds.y) - origin) / step_), IVec2(0));
  const IVec2 high =
      glm::min(IVec2((Vec2(shape.bounds.Right(), shape.bounds.Top()) - origin) / step_) + 1, count_);
  for (int y = low.y; y < high.y; ++y) {
    for (int x = low.x; x < high.x; ++x) {
      float& sample = samples_[size_t(y * count_.x + x)][kind];
      // Cutting out is joining with the signs turned: a sample of 5 and a depth of 3 give max(-5,
      // 3) = 3, turned back to -3. The depth is asked at the middle of the sample's square.
      const float depth = shape.depth(origin + (Vec2(x, y) + 0.5f) * step_), side = add ? 1.f : -1.f;
      const float joined = kind == Land || kind == Sand ? Grown(sample * side, depth, kSoftness)
                                                        : std::max(sample * side, depth);
      // The limit also takes back what Grown adds beyond kFarthest.
      sample = std::clamp(joined * side, -kFarthest, kFarthest);
    }
  }
  ++version_;
  if (kind == Land) shoreMoved_ = true;
}

void Terrain::Clear(Kind kind, const Rect& rect) {
  // The same depth everywhere in `rect` gives a hard edge, with no slope towards it.
  Erase(kind, {rect, [](Vec2) { return kFarthest; }});
}

Vec4 Terrain::Depths(Vec2 place) const {
  // Samples stand in the middle of their squares, hence the half. With a step of 0.5, a place 0.75
  // from the corner is 1.5 - 0.5 = 1, exactly the second sample.
  return Between(samples_, count_, (place - Vec2(area_.x, area_.y)) / step_ - 0.5f);
}

float Terrain::HeightAt(Vec2 place) const {
  const float inland = Depth(Land, place);
  if (inland >= kSlope) return 0;
  // Flat at the top of the beach, steepest under water.
  const float fall = (kSlope - inland) / kSlope;
  // At the shore `inland` is 0 and the fall 1, which gives kSeaLevel itself; halfway up the beach,
  // at 1.2, it is a quarter of that. Farther out the square would go on growing, so kSeabed ends
  // it.
  return std::max(kSeaLevel * fall * fall, kSeabed);
}

}  // namespace engine
