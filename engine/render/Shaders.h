// The programs' sources: assets/shaders/NAME.vert and NAME.frag behind the files that all share.
#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/render/Gl.h"

namespace engine {

class Shaders {
 public:
  // Where the programs look for textures that several share.
  enum Unit { ShadowMap, LampMap, GroundMap, Grain, GrainLevels, Own = GrainLevels + 2 };

  // The program, in use. `defines` are lines like "#define SHADOWS 20\n"; each set makes a program of its
  // own. A missing or broken file is logged; a plain colour stands in.
  const gl::Program& Use(std::string_view name, std::string_view defines = {});
  // The same for a program that fills its target with three corners and no inputs.
  const gl::Program& UseOnScreen(std::string_view name, std::string_view defines = {}) {
    return Use(name, defines, "screen");
  }

 private:
  const gl::Program& Use(std::string_view name, std::string_view defines, std::string_view vertex);

  std::map<std::string, gl::Program, std::less<>> programs_;
};

}  // namespace engine
