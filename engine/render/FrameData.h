// What all programs of one picture share, as it lies on the card: frame.glsl declares the same.
#pragma once
#include "engine/core/Math.h"

namespace engine {

struct FrameData {
  Mat4 toClip;
  Mat4 toShadow;
  Vec4 eye;
  Vec4 forward;
  Vec4 sun;
  Vec4 sunLight;
  Vec4 skyLight;
  Vec4 groundLight;
  Vec4 haze;
  Vec4 lampLight;
  Vec4 lampArea;
  Vec4 mixer[3];
  Vec4 zenith;
  Vec4 groundShadow;
};

}  // namespace engine
