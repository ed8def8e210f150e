/*
 * Builds a sticker from the alpha of an icon. ShapeOf copies that alpha into a mask with room
 * round it, Grow widens it to the white edge, and Soften blurs a copy of the edge into the shadow.
 * MakeSticker then lays shadow, edge and icon over each other pixel by pixel in Layers. The
 * result's colours are not multiplied by alpha. StickerMargin must agree with the blur and the
 * shadow's step, or the shadow would be cut off.
 */
#include "engine/render/Sticker.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Palette.h"

#define STB_IMAGE_RESIZE_IMPLEMENTATION
#define STB_IMAGE_RESIZE_STATIC
// The library reads this while its implementation is compiled, so it must stand above the include.
#define STBIR_DEFAULT_FILTER_UPSAMPLE STBIR_FILTER_MITCHELL
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image_resize.h>
#pragma clang diagnostic pop

namespace engine {
namespace {

constexpr Color kEdge = palette::Paper;
constexpr Color kShadow = palette::Shadow.WithAlpha(0.34f);

// One number for each pixel, 0 to 1.
struct Mask {
  IVec2 size;
  std::vector<float> values;

  float At(int x, int y) const {
    // Outside the mask nothing is covered, so callers may ask beyond its edges, as the shifted
    // shadow does.
    return x < 0 || y < 0 || x >= size.x || y >= size.y ? 0 : values[size_t(y) * size_t(size.x) + size_t(x)];
  }
};

// Grows by a disc of that radius, its rim smooth.
Mask Grow(const Mask& from, float radius) {
  struct Step {
    int x, y;
    float weight;
  };
  std::vector<Step> disc;
  const int reach = static_cast<int>(std::ceil(radius));
  for (int y = -reach; y <= reach; ++y) {
    for (int x = -reach; x <= reach; ++x) {
      // With a radius of 2, a pixel 1 away gets the full 1, one 2 away gets 0.5, and one 2.24 away
      // 0.26.
      const float weight = std::min(radius + 0.5f - std::hypot(float(x), float(y)), 1.f);
      if (weight > 0) disc.push_back({x, y, weight});
    }
  }
  Mask grown{from.size, std::vector<float>(from.values.size())};
  for (int y = 0; y < from.size.y; ++y) {
    for (int x = 0; x < from.size.x; ++x) {
      const float value = from.At(x, y);
      if (value <= 0) continue;
      for (const Step& step : disc) {
        const int toX = x + step.x, toY = y + step.y;
        if (toX < 0 || toY < 0 || toX >= from.size.x || toY >= from.size.y) continue;
        float& to = grown.values[size_t(toY) * size_t(from.size.x) + size_t(toX)];
        // The largest value wins, not the sum, so overlapping discs stay within 0 to 1.
        to = std::max(to, value * step.weight);
      }
    }
  }
  return grown;
}

// Two passes of a running mean in each direction come close to a true blur.
void Soften(Mask& mask, int radius) {
  std::vector<float> line;
  const auto run = [&](size_t start, size_t stride, int length) {
    line.resize(size_t(length));
    for (int pass = 0; pass < 2; ++pass) {
      for (int i = 0; i < length; ++i) line[size_t(i)] = mask.values[start + size_t(i) * stride];
      float sum = 0;
      for (int i = -radius; i < length; ++i) {
        if (i + radius < length) sum += line[size_t(i + radius)];
        if (i - radius - 1 >= 0) sum -= line[size_t(i - radius - 1)];
        // Adding and subtracting fractions can leave a sum just below 0, hence the max.
        if (i >= 0) mask.values[start + size_t(i) * stride] = std::max(sum, 0.f) / float(2 * radius + 1);
      }
    }
  };
  for (int y = 0; y < mask.size.y; ++y) run(size_t(y) * size_t(mask.size.x), 1, mask.size.x);
  for (int x = 0; x < mask.size.x; ++x) run(size_t(x), size_t(mask.size.x), mask.size.y);
}

int BlurRadius(float edge) { return std::max(1, static_cast<int>(std::lround(edge * 0.5f))); }
// Rows run upwards, so a negative y moves the shadow down. An edge of 4 gives 3 to the right and 5
// down.
IVec2 ShadowStep(float edge) { return {std::lround(edge * 0.7f), -std::lround(edge * 1.2f)}; }

// How much of each pixel the picture covers, with so much room round it.
Mask ShapeOf(const Bitmap& icon, int margin) {
  const IVec2 size = icon.size + 2 * margin;
  Mask shape{size, std::vector<float>(size_t(size.x) * size_t(size.y))};
  for (int y = 0; y < icon.size.y; ++y) {
    for (int x = 0; x < icon.size.x; ++x) {
      shape.values[size_t(y + margin) * size_t(size.x) + size_t(x + margin)] =
          icon.pixels[(size_t(y) * size_t(icon.size.x) + size_t(x)) * 4 + 3] / 255.f;
    }
  }
  return shape;
}

// A pixel's colours, each over those below it. They are weighted by alpha until the end.
class Layers {
 public:
  void Cover(Vec3 color, float alpha) {
    color_ = color_ * (1 - alpha) + color * alpha;
    alpha_ = alpha_ * (1 - alpha) + alpha;
  }
  void Write(uint8_t* pixel) const {
    // A pixel that nothing covers keeps its zeros, and the division below never meets an alpha of
    // 0.
    if (alpha_ <= 0) return;
    for (int i = 0; i < 3; ++i) pixel[i] = static_cast<uint8_t>(std::lround(color_[i] / alpha_ * 255));
    pixel[3] = static_cast<uint8_t>(std::lround(alpha_ * 255));
  }

 private:
  Vec3 color_{0};
  float alpha_ = 0;
};

}  // namespace

Bitmap Resize(const Bitmap& image, IVec2 size) {
  if (image.size == size) return image;
  Bitmap out{size, std::vector<uint8_t>(size_t(size.x) * size_t(size.y) * 4)};
  // The zeros after the sizes say that rows follow each other without gaps. Naming channel 3 as
  // alpha makes the library weight colours by it, so that clear pixels don't tint the edges.
  stbir_resize_uint8_srgb(image.pixels.data(), image.size.x, image.size.y, 0, out.pixels.data(), size.x,
                          size.y, 0, 4, 3, 0);
  return out;
}

int StickerMargin(float edge) {
  // Reckoned for the lower side, where the shadow reaches farthest: for an edge of 4 that is 4 + 5
  // + 2 * 2 = 13.
  return static_cast<int>(std::ceil(edge)) - ShadowStep(edge).y + 2 * BlurRadius(edge);
}

Bitmap MakeSticker(const Bitmap& icon, float edge) {
  const int margin = StickerMargin(edge);
  const IVec2 size = icon.size + 2 * margin;
  const Mask shape = ShapeOf(icon, margin), rim = Grow(shape, edge);
  Mask shadow = rim;
  Soften(shadow, BlurRadius(edge));

  const IVec2 step = ShadowStep(edge);
  Bitmap sticker{size, std::vector<uint8_t>(size_t(size.x) * size_t(size.y) * 4)};
  for (int y = 0; y < size.y; ++y) {
    for (int x = 0; x < size.x; ++x) {
      Layers layers;
      // To move the shadow by `step`, each pixel looks back by it: with a step of (3, -5), pixel
      // (20, 10) reads (17, 15).
      layers.Cover({kShadow.r, kShadow.g, kShadow.b}, shadow.At(x - step.x, y - step.y) * kShadow.a);
      layers.Cover({kEdge.r, kEdge.g, kEdge.b}, rim.At(x, y));
      // Above 0 only inside the icon, so the index below can't leave its pixels.
      if (const float own = shape.At(x, y); own > 0) {
        const uint8_t* pixel =
            &icon.pixels[(size_t(y - margin) * size_t(icon.size.x) + size_t(x - margin)) * 4];
        layers.Cover(Vec3(pixel[0], pixel[1], pixel[2]) / 255.f, own);
      }
      layers.Write(&sticker.pixels[(size_t(y) * size_t(size.x) + size_t(x)) * 4]);
    }
  }
  return sticker;
}

}  // namespace engine
