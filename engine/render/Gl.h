// Small owners of what lives on the graphics card. All need an open window; they may outlive it.
// Whoever draws includes <epoxy/gl.h> in the source file; headers get by without.
#pragma once
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Math.h"

namespace engine {
struct Bitmap;
}

namespace engine::gl {

// A name that the card gave out, deleted with its owner. 0 is none.
template <void (*Delete)(unsigned)>
class Name {
 public:
  Name() = default;
  explicit Name(unsigned id) : id_(id) {}
  Name(Name&& other) noexcept : id_(std::exchange(other.id_, 0)) {}
  Name& operator=(Name&& other) noexcept {
    std::swap(id_, other.id_);
    return *this;
  }
  ~Name() {
    if (id_) Delete(id_);
  }
  unsigned Get() const { return id_; }

 private:
  unsigned id_ = 0;
};
void DeleteTexture(unsigned id);
void DeleteProgram(unsigned id);
void DeleteFramebuffer(unsigned id);
void DeleteBuffer(unsigned id);
void DeleteVertexArray(unsigned id);

enum class Format : uint8_t {
  R8,
  Rgba8,
  Srgb8,  // four bytes that shaders read as linear light
  Rgba16F,
  Rg11B10F,  // three small floats: light without alpha
  Depth,
  DepthCompared  // shaders read "is this nearer?", smoothed: shadows
};

class Texture {
 public:
  struct Options {
    bool smooth = true;  // else the nearest pixel
    bool mipmaps = false;
    bool repeat = false;
  };
  Texture() = default;
  // `pixels` are bytes, or floats for the float formats, rows from the bottom up; null leaves them undefined.
  Texture(IVec2 size, Format format, const void* pixels, Options options);
  Texture(IVec2 size, Format format) : Texture(size, format, nullptr, Options()) {}
  explicit Texture(const Bitmap& image, bool mipmaps = false);
  // Only for framebuffers.
  static Texture Multisampled(IVec2 size, Format format, int samples);

  // Replaces a part of the picture.
  void Update(IVec2 corner, IVec2 size, const void* pixels);
  void Bind(int unit) const;
  IVec2 Size() const { return size_; }
  Format GetFormat() const { return format_; }
  unsigned Id() const { return name_.Get(); }
  explicit operator bool() const { return Id() != 0; }

 private:
  Name<DeleteTexture> name_;
  IVec2 size_{0};
  Format format_ = Format::Rgba8;
  bool mipmaps_ = false;
};

class Program {
 public:
  Program() = default;
  // GLSL without its #version line. A fragment stage that doesn't compile is logged with `name` and the
  // compiler's words, and a plain colour stands in for it; a broken vertex stage draws nothing.
  Program(std::string_view name, std::string_view vertex, std::string_view fragment);

  void Use() const;
  // These change the program that is in use. Names that it doesn't have are ignored: compilers drop unused
  // ones.
  void Set(std::string_view uniform, int value) const;
  void Set(std::string_view uniform, float value) const;
  void Set(std::string_view uniform, Vec2 value) const;
  void Set(std::string_view uniform, Vec3 value) const;
  void Set(std::string_view uniform, Vec4 value) const;
  void Set(std::string_view uniform, const Mat4& value) const;
  void Set(std::string_view uniform, std::span<const Vec4> values) const;
  explicit operator bool() const { return name_.Get() != 0; }

 private:
  struct Uniform {
    std::string name;
    int location;
  };
  int Find(std::string_view uniform) const;

  Name<DeleteProgram> name_;
  std::vector<Uniform> uniforms_;
};

// Bytes on the card: vertices, indices or instances.
class Buffer {
 public:
  // Replaces the whole content; the old one may still be in use by the card.
  template <class T>
  void Write(std::span<const T> items) {
    WriteBytes(items.data(), items.size_bytes());
  }
  void WriteBytes(const void* data, size_t size);
  // Replaces a part of it.
  void Update(size_t offset, const void* data, size_t size);
  unsigned Id() const { return name_.Get(); }
  size_t Size() const { return size_; }

 private:
  Name<DeleteBuffer> name_;
  size_t size_ = 0;
};

// One input of a vertex shader, as it lies in a buffer.
struct Attribute {
  enum class Type : uint8_t {
    Float,
    Fraction,  // bytes read as 0 to 1
    Byte       // bytes read as 0 to 255
  };
  int location;
  int count;
  Type type;
  size_t offset;
};

// How a program reads its buffers.
class VertexArray {
 public:
  // Adds inputs read from `buffer`, whose items are `stride` bytes apart, beginning at `start`.
  // `perInstance`: the next item for each instance, not for each vertex.
  void Attach(const Buffer& buffer, size_t stride, std::initializer_list<Attribute> attributes,
              bool perInstance = false, size_t start = 0);
  void AttachIndices(const Buffer& indices);
  // Also one with no inputs can be bound, and must be, to draw from nothing but gl_VertexID.
  void Bind();

 private:
  Name<DeleteVertexArray> name_;
};

// Something to draw into.
class Framebuffer {
 public:
  Framebuffer() = default;
  // `samples` above 1 smooths edges; such a picture must be copied to a plain one of the same formats before
  // anything reads it. Programs may write a `second` picture beside the first.
  Framebuffer(IVec2 size, std::optional<Format> color, std::optional<Format> depth = {}, int samples = 1,
              std::optional<Format> second = {});
  // The window's own, which has no textures.
  static Framebuffer OfWindow(IVec2 size);

  // Everything drawn from now on lands here, over the whole size.
  void Bind() const;
  // Fills it with one colour.
  void Clear(engine::Color color = {0, 0, 0, 0}) const;
  // Copies, and smooths when the sizes differ.
  void CopyTo(const Framebuffer& target, bool depth = false) const;
  void CopyTo(const Framebuffer& target, IVec2 corner, IVec2 size, bool depth = false) const;
  Bitmap Read() const;

  const Texture& Color() const { return color_; }
  const Texture& Second() const { return second_; }
  const Texture& Depth() const { return depth_; }
  IVec2 Size() const { return size_; }
  explicit operator bool() const { return size_.x > 0; }

 private:
  Name<DeleteFramebuffer> name_;
  Texture color_, second_, depth_;
  IVec2 size_{0};
};

}  // namespace engine::gl
