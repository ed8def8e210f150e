#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

#include "engine/render/AccentDrawer.h"
#include "engine/render/Blur.h"
#include "engine/render/FrameData.h"
#include "engine/render/InstanceDrawer.h"
#include "engine/render/LampMap.h"
#include "engine/render/ShadowMap.h"
#include "engine/render/TerrainDrawer.h"

namespace engine {

namespace {

using Which = InstanceDrawer::Which;

constexpr float kShadowBlur = 0.15f;   // units
constexpr int kSmoothing = 4;          // samples of a pixel along edges
constexpr float kPlainDetail = 0.2f;   // plain pictures make do with fewer triangles,
constexpr float kShadowDetail = 0.4f;  // and shadows with fewer still
constexpr float kOutline = 1 / 240.f;  // how wide outlines are, as a part of the picture's height

}  // namespace

struct Renderer::Parts {
  Shaders shaders;
  gl::Buffer frame;
  gl::VertexArray none;
  gl::Framebuffer picture, resolved, open, outlines, smoothOutlines;
  InstanceDrawer still, lively, outlined;
  ShadowMap shadows;
  LampMap lamps;
  TerrainDrawer terrain;
  AccentDrawer accents;
  engine::Blur glow, blur;

  Quality::Tier forTier = Quality::Tier::High;

  // What the picture of still things shows.
  struct Seen {
    const RenderWorld* world = nullptr;
    uint32_t version = 0, layers = 0;
    float detail = 0;
    Mat4 toClip{0};
    bool operator==(const Seen&) const = default;
  } seen;

  void FillScreen() {
    none.Bind();
    glDrawArrays(GL_TRIANGLES, 0, 3);
  }
  void DrawScene(RenderWorld& world, const Shot& shot, const std::string& defines, const Mat4& toClip);
  void DrawOpenness(const Mat4& toClip);
  void DrawOutlines(const gl::Framebuffer& target, IVec2 corner, IVec2 size);
};

Renderer::Renderer() : parts_(std::make_unique<Parts>()) {}
Renderer::~Renderer() = default;

int Renderer::DrawnCount() const { return parts_->still.Count() + parts_->lively.Count(); }

void Renderer::Blur(gl::Framebuffer& picture, int passes, float radius) {
  Parts& p = *parts_;
  const gl::Texture& blurred = p.blur.Apply(p.shaders, picture.Color(), passes, radius);
  picture.Bind();
  blurred.Bind(Shaders::Own);
  p.shaders.UseOnScreen("blur_up").Set("source", Shaders::Own);
  p.shaders.UseOnScreen("blur_up").Set("reach", radius / Vec2(blurred.Size()));
  p.FillScreen();
}

void Renderer::Draw(RenderWorld& world, const Shot& shot, gl::Framebuffer& target) {
  Parts& p = *parts_;
  const Ambience& air = shot.ambience;
  const IVec2 corner = Vec2(shot.viewport.x, shot.viewport.y) * Vec2(target.Size()) + 0.5f;
  const IVec2 shown = glm::max(IVec2(shot.viewport.Size() * Vec2(target.Size()) + 0.5f), IVec2(1));
  const IVec2 size = glm::max(IVec2(Vec2(shown) * quality_.scale), IVec2(1));
  const float aspect = float(shown.x) / float(shown.y);
  const bool seeThrough = shot.background && shot.background->a < 1;
  const bool high = quality_.tier == Quality::Tier::High;
  // Light is kept as light until the end, so that it can spread and be denied. That leaves no room for alpha.
  const bool fine = high && !seeThrough;
  const gl::Format format = fine ? gl::Format::Rg11B10F : gl::Format::Rgba8;
  if (p.resolved.Size() != size || p.resolved.Color().GetFormat() != format || p.forTier != quality_.tier) {
    p.forTier = quality_.tier;
    p.picture = gl::Framebuffer(size, format, gl::Format::Depth, high ? kSmoothing : 1);
    p.resolved = gl::Framebuffer(size, format, gl::Format::Depth);
    if (fine) p.open = gl::Framebuffer(glm::max(size / 2, IVec2(1)), gl::Format::R8);
  }

  const float detail = high ? 1 : kPlainDetail;
  world.NextPicture();
  const Mat4 toClip = shot.eye.ToClip(aspect);
  if (const Parts::Seen now{&world, world.version_, shot.layers, detail, toClip}; now != p.seen) {
    p.seen = now;
    p.still.Gather(world, toClip, shot.eye, {Which::Still, shot.layers, detail});
  }
  p.lively.Gather(world, toClip, shot.eye, {Which::Lively, shot.layers, detail});

  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glDepthFunc(GL_LEQUAL);
  if (quality_.shadows)
    p.shadows.Draw(p.shaders, world, shot.eye, aspect, air.sunDirection,
                   {high ? 2048 : 1024, shot.layers, detail * kShadowDetail});

  const FrameData frame{.toClip = toClip,
                        .toShadow = p.shadows.ToMap(),
                        .eye = Vec4(shot.eye.position, float(std::fmod(shot.time, 3600))),
                        .forward = Vec4(shot.eye.Forward(), shot.middle),
                        .sun = Vec4(air.sunDirection, kShadowBlur / p.shadows.UnitsAcross()),
                        .sunLight = Vec4(air.sun, air.saturation),
                        .skyLight = Vec4(air.sky, air.exposure),
                        .groundLight = Vec4(air.ground, air.lamps),
                        .haze = Vec4(air.haze, air.hazeDensity),
                        .lampLight = Vec4(air.lampLight, 0),
                        .lampArea = LampMap::AreaRound(shot.eye.position + shot.eye.Forward() * shot.middle),
                        .mixer = {Vec4(air.mixer[0], 0), Vec4(air.mixer[1], 0), Vec4(air.mixer[2], 0)}};
  p.frame.WriteBytes(&frame, sizeof frame);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, p.frame.Id());

  std::string defines;
  if (quality_.shadows) defines += high ? "#define SHADOWS 20\n" : "#define SHADOWS 1\n";
  if (high) defines += "#define GLOSS\n";
  if (!fine) defines += "#define FINISH\n";
  if (air.lamps > 0) {
    defines += "#define LAMPS\n";
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    p.lamps.Draw(p.shaders, world.lamps);
    p.lamps.Map().Bind(Shaders::LampMap);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
  }
  if (quality_.shadows) p.shadows.Map().Bind(Shaders::ShadowMap);
  p.picture.Bind();
  p.DrawScene(world, shot, defines, toClip);

  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  if (fine) {
    p.picture.CopyTo(p.resolved, true);
    p.DrawOpenness(toClip);
    const gl::Texture& glow = p.glow.Apply(p.shaders, p.resolved.Color(), 5);
    target.Bind();
    glViewport(corner.x, corner.y, shown.x, shown.y);
    const gl::Program& finish = p.shaders.UseOnScreen("finish");
    p.resolved.Color().Bind(Shaders::Own);
    p.open.Color().Bind(Shaders::Own + 1);
    glow.Bind(Shaders::Own + 2);
    finish.Set("lightMap", Shaders::Own);
    finish.Set("openMap", Shaders::Own + 1);
    finish.Set("glowMap", Shaders::Own + 2);
    finish.Set("bloom", air.bloom);
    p.FillScreen();
  } else if (high) {
    p.picture.CopyTo(p.resolved);
    p.resolved.CopyTo(target, corner, shown);
  } else {
    target.Bind();
    glViewport(corner.x, corner.y, shown.x, shown.y);
    p.picture.Color().Bind(Shaders::Own);
    p.shaders.UseOnScreen("smooth").Set("source", Shaders::Own);
    p.FillScreen();
  }

  p.outlined.Gather(world, toClip, shot.eye,
                    {.which = Which::Lively, .layers = shot.layers, .outlinedOnly = true});
  if (p.outlined.Count() > 0) p.DrawOutlines(target, corner, shown);
}

void Renderer::Parts::DrawScene(RenderWorld& world, const Shot& shot, const std::string& defines,
                                const Mat4& toClip) {
  const Color back = shot.background.value_or(Color{0, 0, 0, 1});
  glClearColor(back.r, back.g, back.b, back.a);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);

  shaders.Use("mesh", defines);
  still.DrawOpaque();
  lively.DrawOpaque();
  if (world.terrain) {
    terrain.DrawGround(shaders, *world.terrain, defines);
    terrain.DrawWater(shaders, *world.terrain, defines);
  }
  if (!shot.background) {
    const gl::Program& sky = shaders.UseOnScreen("sky", defines);
    sky.Set("fromClip", glm::inverse(toClip));
    sky.Set("zenith", shot.ambience.sky * shot.ambience.haze);
    glDepthRange(1, 1);
    FillScreen();
    glDepthRange(0, 1);
  }

  glEnable(GL_BLEND);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glDisable(GL_CULL_FACE);
  glDepthMask(GL_FALSE);
  accents.DrawMarks(shaders, world.marks, defines);
  glDepthMask(GL_TRUE);
  glEnable(GL_CULL_FACE);
  if (lively.HasTransparent()) {
    shaders.Use("mesh", defines);
    lively.DrawTransparent([](bool depthOnly) {
      const GLboolean seen = !depthOnly;
      glColorMask(seen, seen, seen, seen);
    });
  }
  glDisable(GL_CULL_FACE);
  glDepthMask(GL_FALSE);
  accents.DrawLines(shaders, world.lines, shot.eye, defines);
  accents.DrawDots(shaders, world.dots, shot.eye, defines);
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
}

void Renderer::Parts::DrawOpenness(const Mat4& toClip) {
  open.Bind();
  const gl::Program& program = shaders.UseOnScreen("occlusion");
  resolved.Depth().Bind(Shaders::Own);
  program.Set("depthMap", Shaders::Own);
  program.Set("fromClip", glm::inverse(toClip));
  FillScreen();
}

void Renderer::Parts::DrawOutlines(const gl::Framebuffer& target, IVec2 corner, IVec2 size) {
  if (outlines.Size() != size) {
    outlines = gl::Framebuffer(size, gl::Format::Rgba8, {}, kSmoothing);
    smoothOutlines = gl::Framebuffer(size, gl::Format::Rgba8);
  }
  outlines.Bind();
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  shaders.Use("mask");
  outlined.DrawOpaque();
  outlines.CopyTo(smoothOutlines);

  target.Bind();
  glViewport(corner.x, corner.y, size.x, size.y);
  glEnable(GL_BLEND);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  const gl::Program& outline = shaders.UseOnScreen("outline");
  smoothOutlines.Color().Bind(Shaders::Own);
  outline.Set("mask", Shaders::Own);
  outline.Set("reach", float(size.y) * kOutline / Vec2(size));
  FillScreen();
  glDisable(GL_BLEND);
}

}  // namespace engine
