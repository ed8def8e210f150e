// Chance as a picture: what paint, clouds and waves get their uneven edges from. It repeats without a seam.
#pragma once
#include "engine/render/Gl.h"

namespace engine {

// Red: wide soft patches. Green: finer ones. Blue: a net with cells of an eighth of the side, 0 on its
// threads. Alpha: sparse short strokes.
gl::Texture MakeGrain();

}  // namespace engine
