// What the sun sees: whatever lies behind that is in the shade.
#pragma once
#include "engine/render/InstanceDrawer.h"

namespace engine {

class ShadowMap {
 public:
  // Looks from the sun at the part of the world that the picture shows. `seen` are the spheres round what is
  // in it.
  void Fit(const Eye& eye, float aspect, Vec3 sunDirection, const std::vector<Vec4>& seen, int size);
  // Draws what casts shadows; the frame's data must be on the card.
  void Draw(const RenderWorld& world, const Eye& eye, uint32_t layers, float detail);

  const Mat4& ToMap() const { return toMap_; }  // from the world to 0 to 1
  float UnitsAcross() const { return unitsAcross_; }
  const gl::Texture& Map() const { return target_.Depth(); }

 private:
  gl::Framebuffer target_;
  gl::Program program_;
  InstanceDrawer casters_;
  Mat4 toMap_{1}, toClip_{1};
  float unitsAcross_ = 1;
};

}  // namespace engine
