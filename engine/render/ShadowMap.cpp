#include "engine/render/ShadowMap.h"

#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Shaders.h"

namespace engine {

namespace {

constexpr float kReach = 160;  // farther from the eye there are no shadows
constexpr float kTallest =
    40;  // what stands outside the picture still throws its shadow into it from that far

// The corners of what the eye sees up to `reach`.
Bounds SeenFrom(const Eye& eye, float aspect, const Mat4& toSun) {
  Bounds box{Vec3(1e9f), Vec3(-1e9f)};
  for (Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
    const Ray ray = eye.Through(corner, aspect);
    for (float distance : {eye.nearest, std::min(kReach, eye.farthest)})
      box = box.With(Vec3(toSun * Vec4(ray.origin + ray.direction * distance, 1)));
  }
  return box;
}

}  // namespace

void ShadowMap::Fit(const Eye& eye, float aspect, Vec3 sunDirection, const std::vector<Vec4>& seen,
                    int size) {
  if (target_.Size().x != size) target_ = gl::Framebuffer(IVec2(size), {}, gl::Format::DepthCompared);

  const Vec3 up = std::abs(sunDirection.y) > 0.99f ? Vec3(0, 0, 1) : Vec3(0, 1, 0);
  const Mat4 toSun = glm::lookAtLH(Vec3(0), -sunDirection, up);
  Bounds things{Vec3(1e9f), Vec3(-1e9f)};
  for (const Vec4& sphere : seen) {
    const Vec3 middle = Vec3(toSun * Vec4(Vec3(sphere), 1));
    things = things.With({middle - sphere.w, middle + sphere.w});
  }
  Bounds box = SeenFrom(eye, aspect, toSun);
  if (!seen.empty()) box = {glm::max(box.min, things.min), glm::min(box.max, things.max)};

  // Whole steps in size and place, so that the shadows' edges don't crawl when the eye moves.
  unitsAcross_ = std::ceil(std::max(box.Size().x, box.Size().y) / 4 + 1) * 4;
  const float texel = unitsAcross_ / float(size);
  const Vec2 corner = glm::floor((Vec2(box.Center()) - unitsAcross_ / 2) / texel) * texel;
  toClip_ = glm::orthoLH_NO(corner.x, corner.x + unitsAcross_, corner.y, corner.y + unitsAcross_,
                            box.min.z - kTallest, box.max.z + 1) *
            toSun;
  toMap_ = glm::translate(Mat4(1), Vec3(0.5f)) * glm::scale(Mat4(1), Vec3(0.5f)) * toClip_;
}

void ShadowMap::Draw(const RenderWorld& world, const Eye& eye, uint32_t layers, float detail) {
  if (!program_) program_ = LoadProgram("shadow");
  casters_.Gather(world, Frustum(toClip_), eye, {layers, detail, true});
  target_.Bind();
  glClear(GL_DEPTH_BUFFER_BIT);
  program_.Use();
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(1.5f, 2);
  casters_.DrawOpaque();
  glDisable(GL_POLYGON_OFFSET_FILL);
}

}  // namespace engine
