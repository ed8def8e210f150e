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
  const size_t count = points.size() / 3;

  // Area-weighted face normals; a shape whose volume comes out negative was wound the other way round.
  std::vector<Vec3> faces(count);
  Vec3 middle(0);
  for (Vec3 p : points) middle += p / float(points.size());
  float volume = 0, flat = 0;
  for (size_t t = 0; t < count; t++) {
    const Vec3* p = &points[t * 3];
    faces[t] = glm::cross(p[1] - p[0], p[2] - p[0]);
    volume += glm::dot(faces[t], p[0] - middle);
    flat += glm::length(faces[t]) * glm::distance(p[0], middle) * 1e-4f;  // a flat piece has no volume
  }
  const bool inverted = volume < -flat && !sheet;

  // The triangles round each place, as one array with a start for each.
  std::vector<uint32_t> start(places + 1), around(points.size());
  for (uint32_t p : place) start[p + 1]++;
  for (size_t i = 0; i < places; i++) start[i + 1] += start[i];
  std::vector<uint32_t> fill(start.begin(), start.end() - 1);
  for (size_t i = 0; i < points.size(); i++) around[fill[place[i]]++] = uint32_t(i / 3);

  Surface out;
  std::vector<int32_t> newest(places, -1), older;  // the corners made at a place, to be shared, as a chain
  auto corner = [&](size_t i, Vec3 normal) {
    for (int32_t other = newest[place[i]]; other >= 0; other = older[other])
      if (glm::dot(out.corners[other].normal, normal) > 0.999f) return uint32_t(other);
    out.corners.push_back({points[i], normal});
    older.push_back(std::exchange(newest[place[i]], int32_t(older.size())));
    return uint32_t(newest[place[i]]);
  };
  for (size_t t = 0; t < count; t++) {
    const float area = glm::length(faces[t]);
    if (area < 1e-9f) continue;
    uint32_t index[3], back[3];
    for (size_t k = 0; k < 3; k++) {
      const size_t i = t * 3 + k;
      Vec3 normal(0);
      for (uint32_t n = start[place[i]]; n < start[place[i] + 1]; n++) {
        const Vec3 face = faces[around[n]];
        const float size = glm::length(face);
        if (round || glm::dot(face, faces[t]) >= (cut ? 0.9999f : SoftEdge) * size * area)
          normal += face * size;
      }
      normal = glm::normalize(normal) * (inverted ? -1.f : 1.f);
      index[k] = corner(i, normal);
      if (sheet) back[k] = corner(i, -normal);
    }
    // In a world whose z points away, counter-clockwise triangles have their cross product on the inside.
    if (!inverted) std::swap(index[1], index[2]);
    out.indices.insert(out.indices.end(), index, index + 3);
    if (sheet) out.indices.insert(out.indices.end(), back, back + 3);
  }
  return out;
}

}  // namespace game
