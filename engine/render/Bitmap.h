// A picture in memory, and the files it comes from and goes to.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

struct Bitmap {
  IVec2 size{0};
  std::vector<uint8_t> pixels;  // red, green, blue and alpha of each pixel; rows from the bottom up

  bool IsEmpty() const { return pixels.empty(); }

  // A PNG or JPEG file's bytes. Empty when they are broken; `name` then says in the log whose they were.
  static Bitmap Decode(std::span<const uint8_t> file, std::string_view name);
  // Empty, and logged, when the file is missing or broken.
  static Bitmap Load(const std::string& path);
  // The picture that stands where one is missing: seen at once, yet no eyesore.
  static Bitmap Missing();

  // False, and logged, when the file can't be written.
  bool SavePng(const std::string& path) const;
};

}  // namespace engine
