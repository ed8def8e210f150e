// The programs' sources: assets/shaders/NAME.vert and NAME.frag behind the files that all share.
#pragma once
#include <string_view>

#include "engine/render/Gl.h"

namespace engine {

// `defines` are lines like "#define SHADOWS 20\n". A missing or broken file is logged; a plain colour stands
// in.
gl::Program LoadProgram(std::string_view name, std::string_view defines = {});

}  // namespace engine
