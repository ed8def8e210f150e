#include "game/art/kit/Solid.h"

namespace game {
namespace {

constexpr float SoftEdge = 0.47f;  // cosine of the steepest angle that still looks round

// Gives corners at the same place the same number.
std::vector<uint32_t> Weld(const std::vector<Vec3>& points, size_t& places) {
  size_t size = 16;
  while (size < points.size() * 2) size *= 2;
  std::vector<int32_t> table(size, -1);  // open addressing: an index into points
  std::vector<uint32_t> place(points.size());
  places = 0;
  for (size_t i = 0; i < points.size(); i++) {
    const IVec3 key(glm::round(points[i] * 16384.f));
    size_t slot = (uint32_t(key.x) * 73856093u ^ uint32_t(key.y) * 19349663u ^ uint32_t(key.z) * 83492791u) &
                  (size - 1);
    while (table[slot] >= 0 && IVec3(glm::round(points[table[slot]] * 16384.f)) != key)
      slot = (slot + 1) & (size - 1);
    if (table[slot] < 0) {
      table[slot] = int32_t(i);
      place[i] = uint32_t(places++);
    } else {
      place[i] = place[table[slot]];
    }
  }
  return place;
}

// A normal for each triangle, as long as the triangle is large.
std::vector<Vec3> FacesOf(const std::vector<Vec3>& points) {
  std::vector<Vec3> faces(points.size() / 3);
  for (size_t t = 0; t < faces.size(); t++) {
    const Vec3* p = &points[t * 3];
    faces[t] = glm::cross(p[1] - p[0], p[2] - p[0]);
  }
  return faces;
}

// A shape whose volume comes out negative was wound the other way round.
bool IsInsideOut(const std::vector<Vec3>& points, const std::vector<Vec3>& faces) {
  Vec3 middle(0);
  for (Vec3 p : points) middle += p / float(points.size());
  float volume = 0, flat = 0;
  for (size_t t = 0; t < faces.size(); t++) {
    const Vec3 corner = points[t * 3];
    volume += glm::dot(faces[t], corner - middle);
    flat += glm::length(faces[t]) * glm::distance(corner, middle) * 1e-4f;  // a flat piece has no volume
  }
  return volume < -flat;
}

// The triangles round each place.
class Neighbours {
 public:
  // Of three corners after the other, the place of each.
  Neighbours(const std::vector<uint32_t>& place, size_t places)
      : start_(places + 1), triangles_(place.size()) {
    for (uint32_t p : place) start_[p + 1]++;
    for (size_t i = 0; i < places; i++) start_[i + 1] += start_[i];
    std::vector<uint32_t> free(start_.begin(), start_.end() - 1);
    for (size_t i = 0; i < place.size(); i++) triangles_[free[place[i]]++] = uint32_t(i / 3);
  }
  std::span<const uint32_t> Round(uint32_t place) const {
    return std::span(triangles_).subspan(start_[place], start_[place + 1] - start_[place]);
  }

 private:
  std::vector<uint32_t> start_, triangles_;  // where those of each place begin; all of them
};

// Triangles share the corners that have the same place and the same normal.
class SharedCorners {
 public:
  explicit SharedCorners(size_t places) : newest_(places, -1) {}

  // The number of such a corner, which is made if there is none.
  uint32_t Find(uint32_t place, const Solid::Corner& wanted) {
    for (int32_t other = newest_[place]; other >= 0; other = older_[size_t(other)])
      if (glm::dot(corners_[size_t(other)].normal, wanted.normal) > 0.999f) return uint32_t(other);
    older_.push_back(newest_[place]);
    newest_[place] = int32_t(corners_.size());
    corners_.push_back(wanted);
    return uint32_t(newest_[place]);
  }
  std::vector<Solid::Corner> Take() { return std::move(corners_); }

 private:
  std::vector<Solid::Corner> corners_;
  std::vector<int32_t> newest_, older_;  // those of a place are a chain, from the newest one on
};

}  // namespace

void Solid::Triangle(Vec3 a, Vec3 b, Vec3 c) { points_.insert(points_.end(), {a, b, c}); }

void Solid::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d) { points_.insert(points_.end(), {a, b, c, a, c, d}); }

void Solid::Loft(std::span<const std::vector<Vec3>> rings) {
  const size_t count = rings.front().size();
  for (size_t r = 0; r + 1 < rings.size(); r++) {
    for (size_t i = 0; i < count; i++) {
      const size_t next = (i + 1) % count;
      Quad(rings[r][i], rings[r][next], rings[r + 1][next], rings[r + 1][i]);
    }
  }
  auto lid = [&](const std::vector<Vec3>& ring, bool turned) {
    Vec3 middle(0);
    for (Vec3 p : ring) middle += p / float(count);
    for (size_t i = 0; i < count; i++) {
      const size_t next = (i + 1) % count;
      turned ? Triangle(middle, ring[next], ring[i]) : Triangle(middle, ring[i], ring[next]);
    }
  };
  lid(rings.front(), true);
  lid(rings.back(), false);
}

Solid::Surface Solid::Finish(const Mat4& frame, bool sheet) const {
  std::vector<Vec3> points;
  points.reserve(points_.size());
  for (Vec3 p : points_) points.push_back(Vec3(frame * Vec4(p, 1)));
  size_t places = 0;
  const std::vector<uint32_t> place = Weld(points, places);
  const std::vector<Vec3> faces = FacesOf(points);
  const bool inverted = !sheet && !wound && IsInsideOut(points, faces);
  const Neighbours neighbours(place, places);
  const Vec3 above = sunny == Vec3(0) ? sunny : glm::normalize(glm::mat3(frame) * sunny);

  // All faces round a place that go on smoothly from this one, by their size.
  const auto softNormal = [&](size_t triangle, uint32_t place) {
    const Vec3 own = faces[triangle];
    const float area = glm::length(own), edge = cut ? 0.9999f : SoftEdge;
    Vec3 normal(0);
    for (const uint32_t other : neighbours.Round(place)) {
      const Vec3 face = faces[other];
      const float size = glm::length(face);
      if (round || glm::dot(face, own) >= edge * size * area) normal += face * size;
    }
    normal = glm::normalize(normal) * (inverted ? -1.f : 1.f);
    return normal - above * (2 * std::min(glm::dot(normal, above), 0.f));
  };

  SharedCorners corners(places);
  Surface out;
  for (size_t t = 0; t < faces.size(); t++) {
    if (glm::length(faces[t]) < 1e-9f) continue;
    uint32_t index[3], back[3];
    for (size_t k = 0; k < 3; k++) {
      const size_t i = t * 3 + k;
      const Vec3 normal = softNormal(t, place[i]);
      index[k] = corners.Find(place[i], {points[i], normal});
      if (sheet) back[k] = corners.Find(place[i], {points[i], -normal});
    }
    // In a world whose z points away, counter-clockwise triangles have their cross product on the inside.
    if (!inverted) std::swap(index[1], index[2]);
    out.indices.insert(out.indices.end(), index, index + 3);
    if (sheet) out.indices.insert(out.indices.end(), back, back + 3);
  }
  out.corners = corners.Take();
  return out;
}

}  // namespace game
