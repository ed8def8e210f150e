/*
 * Wraps textures, buffers, vertex arrays and framebuffers of OpenGL in objects that own their
 * names. A Framebuffer makes the textures it draws into and keeps them, so they can be read once
 * drawing is done. Calls leave what they bind bound, and callers bind what they need before they
 * draw. Buffers and vertex arrays get their name at first use, textures and framebuffers when they
 * are constructed.
 */
#include "engine/render/Gl.h"

#include <epoxy/gl.h>

#include "engine/core/Log.h"
#include "engine/platform/Sdl.h"
#include "engine/render/Bitmap.h"

namespace engine::gl {

namespace {

// Textures are filled on a unit that no program reads, so that filling one never takes another's place.
constexpr GLenum kFillUnit = GL_TEXTURE0 + 15;

// The order is that of `color_` and `second_`: CopyTo picks one of them by its index.
constexpr GLenum kBoth[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};

// A closed window has taken everything on the card with it.
bool HasWindow() { return Sdl().SDL_GL_GetCurrentContext() != nullptr; }

}  // namespace

// This and the four functions below are template arguments of Name, one for each kind of object.
void DeleteTexture(unsigned id) {
  if (HasWindow()) glDeleteTextures(1, &id);
}
void DeleteProgram(unsigned id) {
  if (HasWindow()) glDeleteProgram(id);
}
void DeleteFramebuffer(unsigned id) {
  if (HasWindow()) glDeleteFramebuffers(1, &id);
}
void DeleteBuffer(unsigned id) {
  if (HasWindow()) glDeleteBuffers(1, &id);
}
void DeleteVertexArray(unsigned id) {
  if (HasWindow()) glDeleteVertexArrays(1, &id);
}

namespace {

// `internal` is how the card stores a pixel; `channels` and `type` tell how it lies in the memory
// that is handed over.
struct PixelFormat {
  GLint internal;
  GLenum channels, type;
};

// The two float formats take full 32-bit floats from memory, though the card stores them smaller.
// Both depth formats are stored alike and differ only in how the Texture constructor lets them be
// read.
PixelFormat Describe(Format format) {
  switch (format) {
    case Format::R8:
      return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case Format::Rgba8:
      return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case Format::Srgb8:
      return {GL_SRGB8_ALPHA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case Format::Rgba16F:
      return {GL_RGBA16F, GL_RGBA, GL_FLOAT};
    case Format::Rg11B10F:
      return {GL_R11F_G11F_B10F, GL_RGB, GL_FLOAT};
    case Format::Depth:
    case Format::DepthCompared:
      return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT};
  }
  return {};
}

}  // namespace

// With null for `pixels` the storage is only reserved, and its contents are undefined until
// something is drawn or written there.
Texture::Texture(IVec2 size, Format format, const void* pixels, Options options)
    : size_(size), format_(format), mipmaps_(options.mipmaps) {
  GLuint id;
  glGenTextures(1, &id);
  name_ = Name<DeleteTexture>(id);
  glActiveTexture(kFillUnit);
  glBindTexture(GL_TEXTURE_2D, id);
  const PixelFormat f = Describe(format);
  // Rows lie close together in memory. By default OpenGL expects each to start at a multiple of 4
  // bytes, which would skew an R8 picture 5 pixels wide.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexImage2D(GL_TEXTURE_2D, 0, f.internal, size.x, size.y, 0, f.channels, f.type, pixels);
  const GLint filter = options.smooth ? GL_LINEAR : GL_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  // This must be set even without mipmaps: the default filter expects them, and a texture that
  // lacks them would count as incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, options.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : filter);
  const GLint wrap = options.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  // Reading such a texture gives the result of a comparison, not a depth: 0.4 against a stored 0.5
  // passes, 0.6 doesn't. The border's depth of 1 lets all depths up to 1 pass.
  if (format == Format::DepthCompared) {
    const GLfloat farthest[] = {1, 1, 1, 1};  // outside the map nothing throws a shadow
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_BORDER);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_BORDER);
    glTexParameterfv(GL_TEXTURE_2D, GL_TEXTURE_BORDER_COLOR, farthest);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
  }
  // Without pixels there is nothing to shrink yet; Update makes the smaller levels later.
  if (mipmaps_ && pixels) glGenerateMipmap(GL_TEXTURE_2D);
}

Texture::Texture(const Bitmap& image, bool mipmaps)
    : Texture(image.size, Format::Rgba8, image.pixels.data(), {.mipmaps = mipmaps}) {}

// Replaces a rectangle within the texture. The pixels must be tightly packed and in the layout
// that Describe gives for its format. With mipmaps, all smaller levels are made again, however
// small the rectangle.
void Texture::Update(IVec2 corner, IVec2 size, const void* pixels) {
  glActiveTexture(kFillUnit);
  glBindTexture(GL_TEXTURE_2D, Id());
  const PixelFormat f = Describe(format_);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, corner.x, corner.y, size.x, size.y, f.channels, f.type, pixels);
  if (mipmaps_) glGenerateMipmap(GL_TEXTURE_2D);
}

// The unit stays the active one. Unit 15 is the one used for filling, so a texture bound there is
// displaced by the next that is made or updated.
void Texture::Bind(int unit) const {
  glActiveTexture(GL_TEXTURE0 + GLenum(unit));
  glBindTexture(GL_TEXTURE_2D, Id());
}

// Replaces the whole contents, whatever their size was. The name stays the same, so vertex arrays
// that were attached to this buffer go on working.
void Buffer::WriteBytes(const void* data, size_t size) {
  if (!Id()) {
    GLuint id;
    glGenBuffers(1, &id);
    name_ = Name<DeleteBuffer>(id);
  }
  // The copy target belongs to no vertex array, so writing never disturbs one that is bound.
  glBindBuffer(GL_COPY_WRITE_BUFFER, Id());
  glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(size), data, GL_DYNAMIC_DRAW);
  size_ = size;
}

// Changes a part in place. The range must lie within what WriteBytes last reserved, for this call
// can't make the buffer grow.
void Buffer::Update(size_t offset, const void* data, size_t size) {
  glBindBuffer(GL_COPY_WRITE_BUFFER, Id());
  glBufferSubData(GL_COPY_WRITE_BUFFER, GLintptr(offset), GLsizeiptr(size), data);
}

// Made at first use, so an object can exist before there is a window, and one that is never
// attached to anything still serves for draws without attributes.
void VertexArray::Bind() {
  if (!name_.Get()) {
    GLuint id;
    glGenVertexArrays(1, &id);
    name_ = Name<DeleteVertexArray>(id);
  }
  glBindVertexArray(name_.Get());
}

// Can be called several times for one vertex array, say with a buffer of vertices and then one of
// instances: each attribute remembers the buffer that is bound when its pointer is set. The buffer
// must have been written before, since it has no name until then.
void VertexArray::Attach(const Buffer& buffer, size_t stride, std::initializer_list<Attribute> attributes,
                         bool perInstance, size_t start) {
  Bind();
  glBindBuffer(GL_ARRAY_BUFFER, buffer.Id());
  for (const Attribute& a : attributes) {
    const auto location = GLuint(a.location);
    const bool isFloat = a.type == Attribute::Type::Float;
    glEnableVertexAttribArray(location);
    // A Fraction reaches the program as 0 to 1, so that the byte 51 becomes 0.2. Other bytes keep
    // their value, 51 becoming 51.0.
    glVertexAttribPointer(location, a.count, isFloat ? GL_FLOAT : GL_UNSIGNED_BYTE,
                          a.type == Attribute::Type::Fraction, GLsizei(stride),
                          reinterpret_cast<const void*>(start + a.offset));
    // True counts as 1, a step for each instance; false as 0, a step for each vertex.
    glVertexAttribDivisor(location, perInstance);
  }
}

// The vertex array itself stores which index buffer is bound, so it has to be bound first, or
// another one would be changed.
void VertexArray::AttachIndices(const Buffer& indices) {
  Bind();
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.Id());
}

Framebuffer::Framebuffer(IVec2 size, std::optional<Format> color, std::optional<Format> depth, int samples,
                         std::optional<Format> second)
    : size_(size) {
  GLuint id;
  glGenFramebuffers(1, &id);
  name_ = Name<DeleteFramebuffer>(id);
  glBindFramebuffer(GL_FRAMEBUFFER, id);
  auto attach = [&](std::optional<Format> format, GLenum place) -> Texture {
    if (!format) return {};
    // Making a texture binds it as a texture only, so the new framebuffer is still bound when the
    // texture is attached to it.
    Texture texture = samples > 1 ? Texture::Multisampled(size, *format, samples) : Texture(size, *format);
    glFramebufferTexture2D(GL_FRAMEBUFFER, place, samples > 1 ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D,
                           texture.Id(), 0);
    return texture;
  };
  color_ = attach(color, GL_COLOR_ATTACHMENT0);
  second_ = attach(second, GL_COLOR_ATTACHMENT1);
  if (second) glDrawBuffers(std::size(kBoth), kBoth);
  depth_ = attach(depth, GL_DEPTH_ATTACHMENT);
  // With depth alone, as for a shadow map, there is no colour to write or read, and some versions
  // of OpenGL call the framebuffer incomplete unless told so.
  if (!color) {
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
  }
  if (const GLenum status = glCheckFramebufferStatus(GL_FRAMEBUFFER); status != GL_FRAMEBUFFER_COMPLETE)
    LogError("the card refuses a picture of {}x{} with {} samples ({:#x})", size.x, size.y, samples, status);
}

// Its name stays 0, which OpenGL takes for the window's own framebuffer. It owns no textures.
Framebuffer Framebuffer::OfWindow(IVec2 size) {
  Framebuffer window;
  window.size_ = size;
  return window;
}

// Takes no filters or wrapping, since OpenGL has none for multisampled textures. Bind doesn't fit
// it, as that binds to the target for plain ones; CopyTo gets the picture out.
Texture Texture::Multisampled(IVec2 size, Format format, int samples) {
  Texture texture;
  GLuint id;
  glGenTextures(1, &id);
  texture.name_ = Name<DeleteTexture>(id);
  texture.size_ = size;
  texture.format_ = format;
  glActiveTexture(kFillUnit);
  glBindTexture(GL_TEXTURE_2D_MULTISAMPLE, id);
  int mostColor = 1, mostDepth = 1;
  glGetIntegerv(GL_MAX_COLOR_TEXTURE_SAMPLES, &mostColor);
  glGetIntegerv(GL_MAX_DEPTH_TEXTURE_SAMPLES, &mostDepth);
  // Both limits apply to colour and depth alike, because all attachments must have the same number
  // of samples. If 8 are asked for and the card allows 8 for colour but 4 for depth, both get 4.
  samples = std::min({samples, mostColor, mostDepth});
  glTexImage2DMultisample(GL_TEXTURE_2D_MULTISAMPLE, samples, GLenum(Describe(format).internal), size.x,
                          size.y, GL_TRUE);
  return texture;
}

// OpenGL keeps one viewport for all framebuffers, so it has to follow each change to a target of
// another size.
void Framebuffer::Bind() const {
  glBindFramebuffer(GL_FRAMEBUFFER, name_.Get());
  glViewport(0, 0, size_.x, size_.y);
}

void Framebuffer::Clear(engine::Color color) const {
  Bind();
  // The colour is multiplied by its alpha: full red at alpha 0.5 is stored as 0.5, 0, 0, 0.5.
  glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Framebuffer::CopyTo(const Framebuffer& target, bool depth) const {
  CopyTo(target, IVec2(0), target.size_, depth);
}

// Stretches the whole picture into a rectangle of the target. OpenGL refuses to smooth depth and
// to stretch a multisampled picture, so in both cases `size` must equal this one's size.
void Framebuffer::CopyTo(const Framebuffer& target, IVec2 corner, IVec2 size, bool depth) const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, name_.Get());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target.name_.Get());
  const auto copy = [&](GLbitfield what) {
    glBlitFramebuffer(0, 0, size_.x, size_.y, corner.x, corner.y, corner.x + size.x, corner.y + size.y, what,
                      size_ == size ? GL_NEAREST : GL_LINEAR);
  };
  if (!second_ || !target.second_) return copy(GL_COLOR_BUFFER_BIT | (depth ? GL_DEPTH_BUFFER_BIT : 0u));
  // A copy goes from one picture to all that are drawn into.
  glReadBuffer(kBoth[1]);
  // The first place is switched off, so that the second picture lands in the second texture alone.
  glDrawBuffers(2, std::array<GLenum, 2>{GL_NONE, kBoth[1]}.data());
  copy(GL_COLOR_BUFFER_BIT);
  glReadBuffer(kBoth[0]);
  glDrawBuffer(kBoth[0]);
  // Depth goes along only here, as one copy of it is enough.
  copy(GL_COLOR_BUFFER_BIT | (depth ? GL_DEPTH_BUFFER_BIT : 0u));
  // Later draws into the target fill both textures again, as the constructor had set it up. The
  // source already reads from its first one, which Read relies on.
  glDrawBuffers(std::size(kBoth), kBoth);
}

// OpenGL hands out rows from the bottom up, just as a Bitmap keeps them, so nothing is flipped.
// The call waits until the card has finished drawing. A multisampled framebuffer can't be read
// this way and must first be copied to a plain one.
Bitmap Framebuffer::Read() const {
  Bitmap image{size_, std::vector<uint8_t>(size_t(size_.x) * size_t(size_.y) * 4)};
  glBindFramebuffer(GL_READ_FRAMEBUFFER, name_.Get());
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, size_.x, size_.y, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
  return image;
}

}  // namespace engine::gl
