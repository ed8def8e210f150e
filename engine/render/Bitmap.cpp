/*
 * Turns PNG and JPEG bytes into pixels and pixels into PNG files with the stb libraries, whose
 * code is compiled in here. stb counts rows from the top and a Bitmap from the bottom, so FlipRows
 * stands between them in both directions. Load only reads the bytes and leaves the rest to Decode.
 */
#include "engine/render/Bitmap.h"

#include <cstring>
#include <fstream>
#include <iterator>

#include "engine/core/Log.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace engine {

namespace {

// Swaps the outermost rows and moves inwards: of 5 rows, 0 and 4 change places, then 1 and 3, and
// row 2 stays.
void FlipRows(std::vector<uint8_t>& pixels, IVec2 size) {
  const size_t row = size_t(size.x) * 4;
  for (int low = 0, high = size.y - 1; low < high; ++low, --high) {
    std::swap_ranges(&pixels[size_t(low) * row], &pixels[size_t(low) * row] + row,
                     &pixels[size_t(high) * row]);
  }
}

}  // namespace

Bitmap Bitmap::Decode(std::span<const uint8_t> file, std::string_view name) {
  Bitmap image;
  int channels = 0;
  // The 4 asks for red, green, blue and alpha whatever the file holds, so the copy below needn't
  // look at `channels`.
  uint8_t* pixels = stbi_load_from_memory(file.data(), Low32(int64_t(file.size())), &image.size.x,
                                          &image.size.y, &channels, 4);
  if (!pixels) {
    LogError("the picture {} is broken: {}", name, stbi_failure_reason());
    return {};
  }
  image.pixels.assign(pixels, pixels + size_t(image.size.x) * size_t(image.size.y) * 4);
  stbi_image_free(pixels);
  FlipRows(image.pixels, image.size);
  return image;
}

Bitmap Bitmap::Load(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) {
    LogError("the picture {} is missing", path);
    return {};
  }
  std::vector<uint8_t> bytes{std::istreambuf_iterator<char>(file), {}};
  return Decode(bytes, path);
}

Bitmap Bitmap::Missing() {
  Bitmap image{{8, 8}, {}};
  for (int i = 0; i < 64; ++i) {
    // Adds the half that the row is in to the half that the column is in: i = 4 gives 0 + 1, plum;
    // i = 36 gives 1 + 1, peach.
    const bool dark = (i / 32 + i % 8 / 4) % 2;
    const uint8_t peach[] = {0xFC, 0xD9, 0xB0, 255}, plum[] = {0x7D, 0x5A, 0x80, 255};
    image.pixels.insert(image.pixels.end(), dark ? plum : peach, (dark ? plum : peach) + 4);
  }
  return image;
}

bool Bitmap::SavePng(const std::string& path) const {
  std::vector<uint8_t> topDown = pixels;
  FlipRows(topDown, size);
  if (stbi_write_png(path.c_str(), size.x, size.y, 4, topDown.data(), size.x * 4)) return true;
  LogError("can't write the picture {}", path);
  return false;
}

}  // namespace engine
