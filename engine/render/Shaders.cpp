/*
 * Builds shader programs out of their source files when they are first asked for, and hands out
 * the kept ones afterwards. Each stage is put together from the defines, the shared files and its
 * own file, in that order, so that the defines act on all that follows. Asking for a program also
 * puts it in use.
 */
#include "engine/render/Shaders.h"

#include <epoxy/gl.h>

#include <fstream>
#include <iterator>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

// Those whose few triangles cover much of the picture: see frame.glsl.
bool IsWide(std::string_view vertex) {
  constexpr int kNeeded = 108;  // numbers that a corner hands over; some old cards take 60
  int most = 0;
  glGetIntegerv(GL_MAX_VARYING_COMPONENTS, &most);
  return most >= kNeeded && (vertex == "ground" || vertex == "water" || vertex == "screen");
}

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
  // The vertex file is no part of the key, so a name with the same defines has to keep to one of
  // them. References stay good when programs are added, as a map doesn't move its elements.
  gl::Program& program = programs_[fmt::format("{}\n{}", name, defines)];
  if (program) {
    program.Use();
    return program;
  }
  const std::string shared =
      fmt::format("{}{}{}", defines, IsWide(vertex) ? "#define WIDE\n" : "", ReadShader("frame.glsl"));
  program = gl::Program(name, "#define VERTEX\n" + shared + ReadShader(fmt::format("{}.vert", vertex)),
                        shared + ReadShader("light.glsl") + ReadShader(fmt::format("{}.frag", name)));
  program.Use();
  // Once is enough: a program keeps its uniforms, so later only the textures have to be bound to
  // these units.
  program.Set("shadowMap", ShadowMap);
  program.Set("lampMap", LampMap);
  program.Set("groundMap", GroundMap);
  program.Set("grain", Grain);
  for (int i = 0; i < 2; ++i) program.Set(fmt::format("grain{}", i), GrainLevels + i);
  return program;
}

}  // namespace engine
