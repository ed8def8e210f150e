#include "engine/render/Shaders.h"

#include <fstream>
#include <iterator>

#include "engine/core/Log.h"

namespace engine {

namespace {

std::string ReadShader(std::string_view file) {
  std::ifstream in(fmt::format("{}/shaders/{}", BUILTIN_ASSETS, file), std::ios::binary);
  if (!in) LogError("the shader {} is missing", file);
  return {std::istreambuf_iterator<char>(in), {}};
}

}  // namespace

gl::Program LoadProgram(std::string_view name, std::string_view defines) {
  const std::string shared = std::string(defines) + ReadShader("frame.glsl");
  return gl::Program(name, shared + ReadShader(fmt::format("{}.vert", name)),
                     shared + ReadShader("light.glsl") + ReadShader(fmt::format("{}.frag", name)));
}

}  // namespace engine
