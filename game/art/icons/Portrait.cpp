#include "game/art/icons/Portrait.h"

#include "engine/render/Ambience.h"

namespace game {
namespace {

constexpr int Fine = 2;  // pixels of the drawing along each side of a pixel of the picture
constexpr int ShadowSize = 512;
constexpr int Rays = 6;            // towards the sun, from each place of the drawing
constexpr uint32_t Nothing = ~0u;  // no triangle
const Vec3 CornerTint(0.48f, 0.36f, 0.44f);

// The nearest triangle behind each place of a square, as seen along z.
class Sight {
 public:
  explicit Sight(int size) : size_(size), depth_(size_t(size) * size, 1e9f), face_(depth_.size(), Nothing) {}

  // The corners' x and y are in places, z is the distance.
  void Triangle(uint32_t face, Vec3 a, Vec3 b, Vec3 c) {
    const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    if (area < 1e-6f) return;  // turned away
    const int left = std::max(0, int(std::min({a.x, b.x, c.x}))),
              right = std::min(size_ - 1, int(std::max({a.x, b.x, c.x}))),
              low = std::max(0, int(std::min({a.y, b.y, c.y}))),
              high = std::min(size_ - 1, int(std::max({a.y, b.y, c.y})));
    for (int y = low; y <= high; y++) {
      for (int x = left; x <= right; x++) {
        const Vec3 share = Shares(a, b, c, Vec2(float(x) + 0.5f, float(y) + 0.5f));
        if (share.x < 0 || share.y < 0 || share.z < 0) continue;
        const float z = share.x * a.z + share.y * b.z + share.z * c.z;
        const size_t i = size_t(y) * size_ + x;
        if (z < depth_[i]) {
          depth_[i] = z;
          face_[i] = face;
        }
      }
    }
  }
  // How much of each corner there is at a place.
  static Vec3 Shares(Vec3 a, Vec3 b, Vec3 c, Vec2 p) {
    const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    const float v = ((p.x - a.x) * (c.y - a.y) - (p.y - a.y) * (c.x - a.x)) / area,
                w = ((b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x)) / area;
    return {1 - v - w, v, w};
  }
  uint32_t Face(int x, int y) const { return face_[size_t(y) * size_ + x]; }
  bool Covers(Vec3 p) const {
    const int x = int(p.x), y = int(p.y);
    return x >= 0 && y >= 0 && x < size_ && y < size_ && depth_[size_t(y) * size_ + x] < p.z;
  }

 private:
  int size_;
  std::vector<float> depth_;
  std::vector<uint32_t> face_;
};

// Looks along `forward` at all points and fits them into a square.
struct Camera {
  Camera(const MeshData& model, Vec3 forward, int size) : forward(forward) {
    right = glm::normalize(glm::cross(Vec3(0, 1, 0), forward));
    up = glm::cross(forward, right);
    Vec2 low(1e9f), high(-1e9f);
    for (const Vertex& v : model.vertices) {
      const Vec2 p(glm::dot(v.position, right), glm::dot(v.position, up));
      low = glm::min(low, p);
      high = glm::max(high, p);
    }
    const Vec2 extent = high - low;
    scale = float(size - 4) / std::max({extent.x, extent.y, 1e-3f});
    shift = Vec2(float(size) / 2) - (low + high) * (scale / 2);
  }
  Vec3 Seen(Vec3 p) const {
    return {glm::dot(p, right) * scale + shift.x, glm::dot(p, up) * scale + shift.y,
            glm::dot(p, forward) * scale};
  }
  // Returns where it sees the corners.
  std::vector<Vec3> Look(const MeshData& model, Sight& sight) const {
    std::vector<Vec3> seen;
    seen.reserve(model.vertices.size());
    for (const Vertex& v : model.vertices) seen.push_back(Seen(v.position));
    for (size_t i = 0; i < model.indices.size(); i += 3)
      sight.Triangle(uint32_t(i), seen[model.indices[i]], seen[model.indices[i + 1]],
                     seen[model.indices[i + 2]]);
    return seen;
  }

  Vec3 forward, right, up;
  float scale;
  Vec2 shift;
};

float ToneCurve(float x) { return x * (2.51f * x + 0.03f) / (x * (2.43f * x + 0.59f) + 0.14f); }

// Light as the eye takes it in; half of it by the brightest channel alone keeps strong colours strong.
Vec3 Developed(Vec3 light) {
  const float most = std::max({light.x, light.y, light.z, 1e-4f});
  const Vec3 each(ToneCurve(light.x), ToneCurve(light.y), ToneCurve(light.z));
  const Vec3 color = glm::mix(each, light * (ToneCurve(most) / most), 0.6f);
  return glm::pow(glm::clamp(color, 0.f, 1.f), Vec3(1 / 2.2f));
}

Vec3 Linear(const uint8_t (&color)[4]) {
  static const std::array<float, 256> light = [] {
    std::array<float, 256> all{};
    for (int i = 0; i < 256; i++) all[i] = ToLinear({float(i) / 255, 0, 0}).x;
    return all;
  }();
  return {light[color[0]], light[color[1]], light[color[2]]};
}

// Soft shadows: the places of one pixel look at different spots of the sun, spread evenly over its disc.
std::vector<Vec3> ShadowRays() {
  constexpr int Count = Fine * Fine * Rays;
  std::vector<Vec3> rays(Count);
  for (int i = 0; i < Count; i++) {
    const float angle = float(i) * 2.39996f, reach = 6 * std::sqrt((float(i) + 0.5f) / Count);
    // Neighbours in the list go to different places.
    rays[i * 7 % Count] = {std::cos(angle) * reach, std::sin(angle) * reach, 0};
  }
  return rays;
}

// A model in the sun, as the eye of a portrait sees it.
class Sitting {
 public:
  Sitting(const MeshData& model, Vec3 forward, int size)
      : model_(model),
        eye_(model, forward, size),
        sun_(glm::normalize(eye_.up * 0.72f - eye_.right * 0.62f - eye_.forward * 0.66f)),
        halfway_(glm::normalize(sun_ - eye_.forward)),
        light_(model, -sun_, ShadowSize),
        sight_(size),
        shadows_(ShadowSize),
        corners_(eye_.Look(model, sight_)) {
    light_.Look(model, shadows_);
    colors_.reserve(model.vertices.size());
    for (const Vertex& v : model.vertices) colors_.push_back(Linear(v.color));
  }

  // The light from that place of the drawing, and 1; nothing where the model isn't. The rays look for what
  // stands in the sun.
  Vec4 At(int x, int y, std::span<const Vec3> rays) const {
    const uint32_t face = sight_.Face(x, y);
    if (face == Nothing) return Vec4(0);
    const uint32_t* corner = &model_.indices[face];
    const Vertex &a = model_.vertices[corner[0]], &b = model_.vertices[corner[1]],
                 &c = model_.vertices[corner[2]];
    const Vec3 share = Sight::Shares(corners_[corner[0]], corners_[corner[1]], corners_[corner[2]],
                                     Vec2(float(x) + 0.5f, float(y) + 0.5f));
    const auto mixed = [&](const auto& a, const auto& b, const auto& c) {
      return a * share.x + b * share.y + c * share.z;
    };
    const Vec3 normal = glm::normalize(mixed(a.normal, b.normal, c.normal) + Vec3(0, 1e-6f, 0));
    const Vec3 color = mixed(colors_[corner[0]], colors_[corner[1]], colors_[corner[2]]);
    const float open = mixed(float(a.shade), float(b.shade), float(c.shade)) / 255;

    const float wrap = a.surface == Surface::Leaf ? 0.35f : 0.12f;
    float facing = std::max(0.f, (glm::dot(normal, sun_) + wrap) / (1 + wrap));
    if (facing > 0) facing *= Sunlit(mixed(a.position, b.position, c.position) + normal * 0.02f, rays);

    const Vec3 sky(0.9f, 0.9f, 1), ground(0.84f, 0.7f, 0.64f);
    Vec3 shine =
        color * (Vec3(1, 0.93f, 0.82f) * (1.55f * facing) +
                 glm::mix(ground, sky, normal.y * 0.5f + 0.5f) * glm::mix(CornerTint, Vec3(1), open) * 0.66f);
    if (a.surface == Surface::Glossy && facing > 0) shine += Vec3(1, 0.95f, 0.85f) * (0.4f * Gloss(normal));
    return Vec4(shine * 0.7f, 1);
  }

 private:
  // The part of the rays that get through to the sun.
  float Sunlit(Vec3 place, std::span<const Vec3> rays) const {
    const Vec3 inLight = light_.Seen(place) - Vec3(0, 0, 0.02f * light_.scale);
    int lit = 0;
    for (const Vec3& ray : rays) lit += !shadows_.Covers(inLight + ray);
    return float(lit) / float(rays.size());
  }
  float Gloss(Vec3 normal) const {
    float gloss = std::max(0.f, glm::dot(normal, halfway_));
    for (int i = 0; i < 5; i++) gloss *= gloss;
    return gloss;
  }

  const MeshData& model_;
  Camera eye_;
  Vec3 sun_, halfway_;  // the ways to the sun, and between it and the eye
  Camera light_;
  Sight sight_, shadows_;
  std::vector<Vec3> corners_;  // of the model, where the eye sees them
  std::vector<Vec3> colors_;   // of its corners
};

}  // namespace

Bitmap Portrait(const MeshData& model, int size, const PortraitView& view) {
  Bitmap picture{IVec2(size), std::vector<uint8_t>(size_t(size) * size * 4)};
  if (model.indices.empty()) return picture;
  const float turn = glm::radians(-view.turn), down = glm::radians(view.down);
  const Vec3 forward(std::sin(turn) * std::cos(down), -std::sin(down), std::cos(turn) * std::cos(down));
  const Sitting sitting(model, forward, size * Fine);
  const std::vector<Vec3> rays = ShadowRays();
  for (int y = 0; y < size; y++) {
    for (int x = 0; x < size; x++) {
      Vec4 sum(0);
      for (int i = 0; i < Fine * Fine; i++)
        sum += sitting.At(x * Fine + i % Fine, y * Fine + i / Fine, std::span(rays).subspan(i * Rays, Rays));
      if (sum.w == 0) continue;
      const Vec3 color = Developed(Vec3(sum) / sum.w);
      uint8_t* pixel = &picture.pixels[(size_t(y) * size + x) * 4];
      for (int i = 0; i < 3; i++) pixel[i] = uint8_t(color[i] * 255 + 0.5f);
      pixel[3] = uint8_t(sum.w / float(Fine * Fine) * 255 + 0.5f);
    }
  }
  return picture;
}

}  // namespace game
