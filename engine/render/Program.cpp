/*
 * Builds a shader program from two pieces of code and sets its uniforms by name. The constructor
 * compiles both stages, links them and lists the active uniforms with their locations. Use makes
 * the program current, and the Set methods look up a name in that list and write to whichever
 * program is current, so Use has to come first.
 */
#include <epoxy/gl.h>

#include "engine/core/Log.h"
#include "engine/render/Gl.h"

namespace engine::gl {

namespace {

constexpr std::string_view kVersion = "#version 330 core\n";
constexpr std::string_view kPlainColor = "out vec4 color;\nvoid main() { color = vec4(.49, .35, .5, 1); }\n";

// 0 when it doesn't compile.
GLuint Compile(std::string_view name, GLenum stage, std::string_view code) {
  const GLuint shader = glCreateShader(stage);
  // The version line goes ahead as a piece of its own, so the code passed in must not have one.
  // Lengths are given because a string_view needn't end in a zero.
  const char* parts[] = {kVersion.data(), code.data()};
  const GLint lengths[] = {GLint(kVersion.size()), GLint(code.size())};
  glShaderSource(shader, 2, parts, lengths);
  glCompileShader(shader);
  GLint compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (compiled) return shader;
  char words[1024] = "";
  glGetShaderInfoLog(shader, sizeof words, nullptr, words);
  LogError("the {} stage of the shader {} is broken: {}", stage == GL_VERTEX_SHADER ? "vertex" : "fragment",
           name, words);
  glDeleteShader(shader);
  return 0;
}

}  // namespace

Program::Program(std::string_view name, std::string_view vertex, std::string_view fragment) {
  const GLuint v = Compile(name, GL_VERTEX_SHADER, vertex);
  GLuint f = Compile(name, GL_FRAGMENT_SHADER, fragment);
  if (!f) f = Compile(name, GL_FRAGMENT_SHADER, kPlainColor);
  const GLuint id = glCreateProgram();
  name_ = Name<DeleteProgram>(id);
  for (GLuint shader : {v, f}) {
    if (!shader) continue;
    glAttachShader(id, shader);
    // Only marks it: the card's driver keeps an attached shader until the program is gone.
    glDeleteShader(shader);  // with the program
  }
  glLinkProgram(id);
  GLint linked = 0;
  glGetProgramiv(id, GL_LINK_STATUS, &linked);
  if (!linked) {
    char words[1024] = "";
    glGetProgramInfoLog(id, sizeof words, nullptr, words);
    // Without a vertex stage, Compile has already logged the cause.
    if (v) LogError("the stages of the shader {} don't fit: {}", name, words);
    name_ = {};
    return;
  }
  GLint count = 0;
  glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
  for (GLint i = 0; i < count; ++i) {
    char text[128];
    GLint size;
    GLenum type;
    glGetActiveUniform(id, GLuint(i), sizeof text, nullptr, &size, &type, text);
    std::string uniform = text;
    uniform = uniform.substr(0, uniform.find('['));  // arrays are called "name[0]"
    // Asked for by the full name, so an array "lights[0]" is listed as "lights" with the location
    // of its first element.
    uniforms_.push_back({uniform, glGetUniformLocation(id, text)});
  }
}

void Program::Use() const { glUseProgram(name_.Get()); }

int Program::Find(std::string_view uniform) const {
  for (const Uniform& u : uniforms_)
    if (u.name == uniform) return u.location;
  // OpenGL ignores a value for location -1, so a uniform that the compiler dropped can still be
  // set.
  return -1;
}

void Program::Set(std::string_view uniform, int value) const { glUniform1i(Find(uniform), value); }
void Program::Set(std::string_view uniform, float value) const { glUniform1f(Find(uniform), value); }
void Program::Set(std::string_view uniform, Vec2 value) const {
  glUniform2f(Find(uniform), value.x, value.y);
}
void Program::Set(std::string_view uniform, Vec3 value) const {
  glUniform3f(Find(uniform), value.x, value.y, value.z);
}
void Program::Set(std::string_view uniform, Vec4 value) const {
  glUniform4f(Find(uniform), value.x, value.y, value.z, value.w);
}
void Program::Set(std::string_view uniform, const Mat4& value) const {
  glUniformMatrix4fv(Find(uniform), 1, GL_FALSE, &value[0][0]);
}
// Needs at least one value, as the address of the first is taken.
void Program::Set(std::string_view uniform, std::span<const Vec4> values) const {
  glUniform4fv(Find(uniform), GLsizei(values.size()), &values[0].x);
}

}  // namespace engine::gl
