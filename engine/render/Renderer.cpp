#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

#include "engine/render/FrameData.h"
#include "engine/render/InstanceDrawer.h"
#include "engine/render/Shaders.h"
#include "engine/render/ShadowMap.h"

namespace engine {

struct Renderer::Parts {
  gl::Program mesh;
  gl::Framebuffer picture, resolved;
  gl::Buffer frame;
  InstanceDrawer instances;
  ShadowMap shadows;
};

Renderer::Renderer() : parts_(std::make_unique<Parts>()) {}
Renderer::~Renderer() = default;

int Renderer::DrawnCount() const { return parts_->instances.Count(); }

void Renderer::Draw(RenderWorld& world, const View& view, gl::Framebuffer& target) {
  Parts& p = *parts_;
  const Ambience& air = view.ambience;
  const Vec2 pixels = view.viewport.Size() * Vec2(target.Size());
  const IVec2 size = glm::max(IVec2(pixels * quality_.scale), IVec2(1));
  const float aspect = pixels.x / pixels.y;
  if (p.picture.Size() != size) {
    p.picture = gl::Framebuffer(size, gl::Format::Rgba8, gl::Format::Depth, 4);
    p.resolved = gl::Framebuffer(size, gl::Format::Rgba8);
  }
  if (!p.mesh) p.mesh = LoadProgram("mesh", "#define SHADOWS 1\n#define FINISH\n");

  const Mat4 toClip = view.eye.ToClip(aspect);
  p.instances.Gather(world, Frustum(toClip), view.eye, {.layers = view.layers});
  p.shadows.Fit(view.eye, aspect, air.sunDirection, p.instances.Spheres(), 1024);

  FrameData frame{.toClip = toClip,
                  .toShadow = p.shadows.ToMap(),
                  .eye = Vec4(view.eye.position, float(std::fmod(view.time, 3600))),
                  .forward = Vec4(view.eye.Forward(), view.middle),
                  .sun = Vec4(air.sunDirection, 0.15f / p.shadows.UnitsAcross()),
                  .sunLight = Vec4(air.sun, air.saturation),
                  .skyLight = Vec4(air.sky, air.exposure),
                  .groundLight = Vec4(air.ground, air.lamps),
                  .haze = Vec4(air.haze, air.hazeDensity),
                  .lampLight = Vec4(air.lampLight, 0),
                  .mixer = {Vec4(air.mixer[0], 0), Vec4(air.mixer[1], 0), Vec4(air.mixer[2], 0)}};
  p.frame.WriteBytes(&frame, sizeof frame);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, p.frame.Id());

  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  p.shadows.Draw(world, view.eye, view.layers, 1);

  p.picture.Bind();
  glClearColor(0.7f, 0.8f, 0.9f, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  p.mesh.Use();
  p.mesh.Set("shadowMap", 0);
  p.shadows.Map().Bind(0);
  p.instances.DrawOpaque();
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);

  p.picture.CopyTo(p.resolved);
  p.resolved.CopyTo(target);
}

}  // namespace engine
