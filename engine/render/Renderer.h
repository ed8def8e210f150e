// Draws a world as an eye sees it.
#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "engine/render/Ambience.h"
#include "engine/render/Eye.h"

namespace engine {

class RenderWorld;
namespace gl {
class Framebuffer;
}

struct Shot {
  Eye eye;
  Ambience ambience;
  Rect viewport{0, 0, 1, 1};  // the part of the target that it fills
  float middle = 0;           // how far away the middle of interest is: haze begins behind it
  double time = 0;            // seconds, for wind and waves
  uint32_t layers = ~0u;
  std::optional<Color> background;  // the sky when not set; the target shows through a transparent one
};

// What the machine can bear.
struct Quality {
  enum class Tier : uint8_t {
    Plain,  // for software and old phones
    High
  };
  Tier tier = Tier::High;
  bool shadows = true;
  float scale = 1;          // of the picture's width and height, below 1 for fewer pixels
  float mostPixels = 1e9f;  // a window that grows beyond them gets a smaller scale
  int smoothing = 4;        // samples of a pixel along edges, but for the plain tier
  bool growsFine = false;   // for a plain view that is given time to Refine while it rests

  float ScaleFor(IVec2 size) const {
    return std::min(scale, std::sqrt(mostPixels / (float(size.x) * float(size.y))));
  }
};

class Renderer {
 public:
  Renderer();
  ~Renderer();

  void SetQuality(const Quality& quality) { quality_ = quality; }
  const Quality& GetQuality() const { return quality_; }

  // These need an open window.
  // Whether Draw has all meshes for such a picture of that size. Another thread makes what is missing.
  bool HasMeshes(const RenderWorld& world, const Shot& shot, IVec2 size);
  void Draw(RenderWorld& world, const Shot& shot, gl::Framebuffer& target);
  // The last picture once more, which takes far less time than a new one. False where that isn't kept, or
  // shows another view.
  bool Repeat(const RenderWorld& world, const Shot& shot, gl::Framebuffer& target);
  // Another place comes into view: its pictures have nothing in common with those before.
  void Forget();
  // Makes the plain picture of a view that rests finer, after Draw was given the same. `secondsLeft` tells
  // until when.
  void Refine(RenderWorld& world, const Shot& shot, gl::Framebuffer& target,
              const std::function<double()>& secondsLeft);
  // Whether only what moves was drawn in the last picture, the rest having been painted before.
  bool HadBackdrop() const;
  // Copies of meshes in the last picture.
  int DrawnCount() const;
  int TriangleCount() const;

  // Blurs a picture that nobody shall look at, such as what is behind a window. Each pass doubles how far.
  void Blur(gl::Framebuffer& picture, int passes = 4, float radius = 1);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
  Quality quality_;
};

}  // namespace engine
