// What the renderer keeps from one picture of a camera to the next. Each camera has its own, so that two that
// look at different things don't undo each other's work.
#pragma once
#include "engine/render/LampMap.h"
#include "engine/render/MovingView.h"
#include "engine/render/PicturePart.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShadowMap.h"

namespace engine {

// A picture's parts whose edges have stairs, and those that are as they should be.
struct PartsToFinish {
  std::vector<PicturePart> rough, smooth;
};

struct Sight {
  struct Purpose {
    // Rows that the picture of a backdrop has room for: it is painted strip by strip.
    static constexpr int kStrip = 240;

    const RenderWorld* world;
    IVec2 size;
    uint32_t layers;
    Quality::Tier tier;
    bool whole;     // no background shows through
    int smoothing;  // see Quality
    bool isBackdrop = false;
    Vec4 subject{0};  // of a close-up
    bool operator==(const Purpose&) const = default;

    bool IsHigh() const { return tier == Quality::Tier::High; }
    bool HoldsLight() const { return IsHigh() && whole; }  // not colours
  };
  Sight(const Purpose& purpose, std::weak_ptr<const bool> world);

  // Brings `still` up to date with what the eye sees. False when that was so.
  bool Gather(const RenderWorld& world, const Mat4& toClip, const Eye& eye, float detail);

  // In a view that rests, every second picture begins with what stands still in the one before: that leaves
  // time to paint the backdrop, and nobody sees that leaves sway half as often.
  void KeepStill(bool keeps);
  void TakeStill();

  const Purpose purpose;
  gl::Framebuffer picture, open;
  gl::Framebuffer resolved;  // but for whole plain pictures
  gl::Framebuffer strip;     // of a backdrop
  gl::Framebuffer enlarged;  // a finished plain picture that has fewer pixels than the view
  PartsToFinish toFinish;    // of the last plain picture
  RestingView resting;
  MovingView moving;
  InstanceDrawer still;
  ShadowMap shadows;
  LampMap lamps;
  std::weak_ptr<const bool> worldLife;
  uint32_t drawnAt = 0;
  bool keepsStill = false;

 private:
  gl::Framebuffer kept_;
  // What `still` was gathered for.
  uint32_t version_ = 0;
  Mat4 toClip_{0};
};

// The sights in use. What no camera has looked for in a while is given up.
class Sights {
 public:
  Sight& Find(const RenderWorld& world, const Sight::Purpose& purpose);

 private:
  std::vector<std::unique_ptr<Sight>> sights_;
  uint32_t pictures_ = 0;
};

}  // namespace engine
