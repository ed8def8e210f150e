/*
 * Computes four kinds of noise, one for each colour channel of a square picture, and uploads it as
 * textures that tile without a seam. One generator with a fixed seed feeds the lattices, points
 * and strokes in turn, so the order in which they are built decides the picture. Each kind then
 * answers for a place from 0 to 1 and wraps its lookups round the edges, and MakeGrain packs the
 * answers at the pixels' centres into bytes.
 */
#include "engine/render/Grain.h"

#include <random>

namespace engine {

namespace {

constexpr int kSize = 256;

// Random values on a lattice of `cells` by `cells`, smoothly joined.
class Patches {
 public:
  Patches(std::mt19937& random, int cells) : cells_(cells), values_(size_t(cells * cells)) {
    std::uniform_real_distribution<float> any;
    for (float& value : values_) value = any(random);
  }
  // `place` is 0 to 1 in x and y.
  float At(Vec2 place) const {
    const Vec2 at = place * float(cells_);
    const Vec2 low = glm::floor(at), part = glm::smoothstep(Vec2(0), Vec2(1), at - low);
    auto value = [&](int x, int y) {
      // With 4 cells, x = 0.9 falls at 3.6, between columns 3 and 4 % 4 = 0: the last column
      // blends into the first. A negative `place` would give a negative index.
      return values_[size_t((int(low.y) + y) % cells_ * cells_ + (int(low.x) + x) % cells_)];
    };
    return glm::mix(glm::mix(value(0, 0), value(1, 0), part.x), glm::mix(value(0, 1), value(1, 1), part.x),
                    part.y);
  }

 private:
  int cells_;
  std::vector<float> values_;
};

// Each finer lattice adds half as much.
class Cloud {
 public:
  Cloud(std::mt19937& random, int cells, int layers) {
    // Doubling the cells keeps their number whole, so every layer tiles: 4 becomes 8, 16 and 32.
    for (int i = 0; i < layers; ++i) layers_.emplace_back(random, cells << i);
  }
  float At(Vec2 place) const {
    float sum = 0, part = 1, all = 0;
    for (const Patches& layer : layers_) {
      sum += layer.At(place) * part;
      // Counts the weight, then halves it. Four layers weigh 1, 0.5, 0.25 and 0.125; dividing by
      // their sum, 1.875, keeps the result within 0 to 1.
      all += std::exchange(part, part / 2);
    }
    return sum / all;
  }

 private:
  std::vector<Patches> layers_;
};

// The distance to the borders between random points' neighbourhoods.
class Net {
 public:
  static constexpr int kCells = 8;
  explicit Net(std::mt19937& random) {
    std::uniform_real_distribution<float> any(0.12f, 0.88f);
    for (Vec2& point : points_) point = {any(random), any(random)};
  }
  float At(Vec2 place) const {
    const Vec2 at = place * float(kCells);
    const IVec2 cell(glm::floor(at));
    std::array<Vec2, 25> to;
    size_t count = 0;
    for (int y = -2; y <= 2; ++y) {
      for (int x = -2; x <= 2; ++x) {
        // Adding kCells first keeps the index from going negative: cell 0 with x = -2 takes the
        // point of cell 6. The position below uses the cell before wrapping, so distances stay
        // true across the seam.
        const IVec2 c = (cell + IVec2(x, y) + kCells) % kCells;
        to[count++] = Vec2(cell + IVec2(x, y)) + points_[size_t(c.y * kCells + c.x)] - at;
      }
    }
    const Vec2 nearest = *std::ranges::min_element(to, {}, [](Vec2 v) { return glm::dot(v, v); });
    float border = 9;
    for (Vec2 other : to) {
      const Vec2 apart = other - nearest;
      // Leaves out the nearest point itself, which has no direction to normalize. For the others,
      // the midpoint's length along the line between both points is the distance to their border:
      // points at -0.2 and 0.8 give 0.3.
      if (glm::dot(apart, apart) > 1e-6f)
        border = std::min(border, glm::dot((nearest + other) / 2.f, glm::normalize(apart)));
    }
    return border;
  }

 private:
  std::array<Vec2, kCells * kCells> points_;
};

// How bright a place is in the light of a few short strokes with soft ends and sides.
float Stroke(std::span<const Vec3> strokes, Vec2 place) {
  float most = 0;
  for (Vec3 stroke : strokes) {
    Vec2 to = place - Vec2(stroke);
    // Takes the nearest copy of the stroke across the seam: 0.9 becomes -0.1.
    to -= glm::round(to);
    const Vec2 along(std::cos(stroke.z), std::sin(stroke.z));
    const Vec2 at(glm::dot(to, along), glm::dot(to, Vec2(-along.y, along.x)));
    const Vec2 part = glm::abs(at) / Vec2(0.028f, 0.005f);
    most = std::max(most, std::max(1 - part.x * part.x, 0.f) * std::max(1 - part.y, 0.f));
  }
  return most;
}

// Each pixel is the average of four.
std::vector<uint8_t> Halved(const std::vector<uint8_t>& pixels, int size) {
  std::vector<uint8_t> half;
  const auto row = size_t(size) * 4;
  for (size_t at = 0; at < pixels.size(); at += 2 * row)
    for (size_t x = 0; x < row; x += 8)
      for (size_t i = at + x; i < at + x + 4; ++i)
        half.push_back(uint8_t((pixels[i] + pixels[i + 4] + pixels[i + row] + pixels[i + row + 4] + 2) / 4));
  return half;
}

}  // namespace

Grain MakeGrain() {
  std::mt19937 random(7);
  const Cloud wide(random, 4, 4), fine(random, 8, 4), bend(random, 6, 2);
  const Net net(random);
  std::vector<Vec3> strokes(24);
  std::uniform_real_distribution<float> any;
  // They lie as the waves do, level for those who look at the island as usual.
  for (Vec3& stroke : strokes) stroke = {any(random), any(random), 0.4f + any(random) * 0.4f};

  std::vector<uint8_t> pixels;
  pixels.reserve(kSize * kSize * 4);
  for (int y = 0; y < kSize; ++y) {
    for (int x = 0; x < kSize; ++x) {
      const Vec2 place = (Vec2(x, y) + 0.5f) / float(kSize);
      // The second sample is shifted so that x and y bend differently.
      const Vec2 bent = place + 0.05f * Vec2(bend.At(place), bend.At(glm::fract(place + 0.37f)));
      for (float value :
           {wide.At(place), fine.At(place), net.At(glm::fract(bent)) * 2, Stroke(strokes, place)})
        pixels.push_back(uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f));
    }
  }
  Grain grain;
  grain.any = gl::Texture(IVec2(kSize), gl::Format::Rgba8, pixels.data(), {.mipmaps = true, .repeat = true});
  int size = kSize;
  for (gl::Texture& level : grain.levels) {
    level = gl::Texture(IVec2(size), gl::Format::Rgba8, pixels.data(), {.repeat = true});
    pixels = Halved(pixels, size);
    size /= 2;
  }
  return grain;
}

}  // namespace engine
