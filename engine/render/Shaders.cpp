#include "engine/render/Shaders.h"

#include <fstream>
#include <iterator>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

std::string ReadShader(std::string_view file) {
  std::ifstream in(Files::Project(fmt::format("assets/shaders/{}", file)), std::ios::binary);
  if (!in) LogError("the shader {} is missing", file);
  return {std::istreambuf_iterator<char>(in), {}};
}

}  // namespace

const gl::Program& Shaders::Use(std::string_view name, std::string_view defines) {
  return Use(name, defines, name);
}

const gl::Program& Shaders::Use(std::string_view name, std::string_view defines, std::string_view vertex) {
  gl::Program& program = programs_[fmt::format("{}\n{}", name, defines)];
  if (program) {
    program.Use();
    return program;
  }
  const std::string shared = std::string(defines) + ReadShader("frame.glsl");
  program = gl::Program(name, shared + ReadShader(fmt::format("{}.vert", vertex)),
                        shared + ReadShader("light.glsl") + ReadShader(fmt::format("{}.frag", name)));
  program.Use();
  program.Set("shadowMap", ShadowMap);
  program.Set("lampMap", LampMap);
  program.Set("groundMap", GroundMap);
  program.Set("grain", Grain);
  return program;
}

}  // namespace engine
