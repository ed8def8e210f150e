// Chance as a picture: what paint, clouds and waves get their uneven edges from. It repeats without a seam.
#pragma once
#include <array>

#include "engine/render/Gl.h"

namespace engine {

// Red: wide soft patches. Green: finer ones. Blue: a net with cells of an eighth of the side, 0 on its
// threads. Alpha: sparse short strokes.
struct Grain {
  gl::Texture any;  // from whatever distance it is seen
  // As it is, and at half its size. A software renderer reads these much faster than the same levels of
  // `any`.
  std::array<gl::Texture, 2> levels;
};
Grain MakeGrain();

}  // namespace engine
