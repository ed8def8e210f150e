#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

#include <fmt/format.h>

#include <glm/gtc/matrix_transform.hpp>
#include <set>

#include "engine/render/AccentDrawer.h"
#include "engine/render/Blur.h"
#include "engine/render/FrameData.h"
#include "engine/render/InstanceDrawer.h"
#include "engine/render/Sight.h"
#include "engine/render/Terrain.h"
#include "engine/render/TerrainDrawer.h"

namespace engine {

namespace {

using Which = InstanceDrawer::Which;

constexpr float kShadowBlur = 0.15f;  // units
// How far apart shadows fall in pictures that are drawn a pixel apart, in units. From the usual distance the
// looks of one picture (see SoftlySunlit) then lie halfway between those of the others.
constexpr float kShadowAside = 0.33f;
constexpr int kOutlineSamples = 4;
constexpr int kOutlineStep = 128;  // pixels by which the mask of outlined things grows
constexpr int kGlowPasses = 5;
constexpr float kPlainDetail = 0.2f;         // plain pictures make do with fewer triangles,
constexpr float kShadowDetail = 0.4f;        // and so do shadows: in fine pictures,
constexpr float kPlainShadowDetail = 0.08f;  // and in plain ones, where no shadow shows a face
constexpr float kOutline = 1 / 240.f;        // how wide outlines are, as a part of the picture's height
constexpr Vec3 kUnseen(0, -1000, 0);

// One view that is being drawn: where it lies in the target, and how it is drawn.
struct Frame {
  RenderWorld& world;
  const Shot& shot;
  const gl::Framebuffer& target;
  IVec2 corner, shown;
  bool high;
  Mat4 toClip;
  std::string defines;  // for the programs that light things
  // Drivers finish a program when it is first used, and hold up that picture. So that it isn't the one in
  // which the player lifts a building, whatever comes with that is drawn once before, where nobody sees it.
  bool rehearses = false;

  // A fine picture keeps light instead of colours until the end, so that light can spread and corners can
  // lack it. That leaves no room for alpha nor for a colour that is meant as it is.
  bool IsFine() const { return high && !shot.background; }
  // What is drawn next goes to the view's place in the target.
  void BindTarget() const {
    target.Bind();
    glViewport(corner.x, corner.y, shown.x, shown.y);
  }
  Vec4 LampArea() const {
    return LampMap::AreaRound(shot.eye.position + shot.eye.Forward() * shot.middle, shot.middle);
  }
  // False while even the top of the picture is full of land and sea.
  bool MaySeeSky() const {
    if (!world.terrain || !(world.terrain->layers & shot.layers)) return true;
    const Ray top = shot.eye.Through({0, 1}, float(shown.x) / float(shown.y));
    return top.origin.y + top.direction.y * shot.eye.farthest * 0.5f > Terrain::kSeaLevel;
  }
};

// The same view, drawn that much aside: -1 to 1 is the whole width or height.
Mat4 Aside(const Mat4& toClip, Vec2 by) { return glm::translate(Mat4(1), Vec3(by, 0)) * toClip; }

// What the programs that light things are built with.
std::string DefinesFor(const Frame& f, bool hasShadows) {
  std::string defines;
  if (hasShadows) defines += f.high ? "#define SHADOWS 20\n" : "#define SHADOWS 1\n";
  // How far out surfaces look for their shade, so that none falls on what throws it: more than a pixel of the
  // map.
  defines += f.high ? "#define SHADOW_GAP .05\n" : "#define SHADOW_GAP .11\n";
  if (f.high) defines += "#define GLOSS\n";
  if (!f.IsFine()) defines += "#define FINISH\n";
  if (f.shot.ambience.lamps > 0) defines += "#define LAMPS\n";
  return defines;
}

}  // namespace

struct Renderer::Parts {
  Shaders shaders;
  Sights sights;
  gl::Buffer frame;
  gl::VertexArray none;
  gl::Framebuffer outlines, smoothOutlines;
  InstanceDrawer lively, outlined;
  TerrainDrawer terrain;
  AccentDrawer accents;
  engine::Blur glow, blur;
  int drawn = 0, triangles = 0;
  std::set<std::string> rehearsed;  // with these defines

  void FillScreen() {
    none.Bind();
    glDrawArrays(GL_TRIANGLES, 0, 3);
  }
  void Share(const Frame& f, const Sight& sight, Vec2 aside);
  void Light(const Frame& f, Sight& sight);
  void DrawScene(const Frame& f, Sight& sight);
  void Finish(const Frame& f, Sight& sight);
  void FindCorners(const Frame& f, const gl::Texture& depth, const gl::Framebuffer& open);
  void Smooth(const Frame& f, Sight& sight);
  void LayOver(const Frame& f, const Sight& sight);
  void FinishPlain(const Frame& f, const Sight& sight);
  void FinishFine(const Frame& f, Sight& sight);
  void DrawOutlines(const Frame& f);
  void DrawOutlines(const Frame& f, IVec2 low, IVec2 high);
};

Renderer::Renderer() : parts_(std::make_unique<Parts>()) {}
Renderer::~Renderer() = default;

int Renderer::DrawnCount() const { return parts_->drawn; }
int Renderer::TriangleCount() const { return parts_->triangles; }

void Renderer::Blur(gl::Framebuffer& picture, int passes, float radius) {
  Parts& p = *parts_;
  const gl::Texture& blurred = p.blur.Apply(p.shaders, picture.Color(), passes, radius);
  picture.Bind();
  blurred.Bind(Shaders::Own);
  const gl::Program& up = p.shaders.UseOnScreen("blur_up");
  up.Set("source", Shaders::Own);
  up.Set("reach", radius / Vec2(blurred.Size()));
  p.FillScreen();
}

void Renderer::Draw(RenderWorld& world, const Shot& shot, gl::Framebuffer& target) {
  Parts& p = *parts_;
  const IVec2 shown = glm::max(IVec2(shot.viewport.Size() * Vec2(target.Size()) + 0.5f), IVec2(1));
  const float aspect = float(shown.x) / float(shown.y);
  const bool high = quality_.tier == Quality::Tier::High;
  Frame f{world,
          shot,
          target,
          Vec2(shot.viewport.x, shot.viewport.y) * Vec2(target.Size()) + 0.5f,
          shown,
          high,
          shot.eye.ToClip(aspect)};
  f.defines = DefinesFor(f, quality_.shadows);
  f.rehearses = !shot.background && p.rehearsed.insert(f.defines).second;

  const float detail = high ? 1 : kPlainDetail;
  // A figure that stands free among sharp widgets costs few pixels, and its steps would show.
  const bool isCutOut = shot.background && shot.background->a == 0;
  const float scale = isCutOut ? 1 : quality_.ScaleFor(shown);
  world.NextPicture();
  Sight& sight = p.sights.Find(world, {&world, glm::max(IVec2(Vec2(shown) * scale), IVec2(1)), shot.layers,
                                       quality_.tier, !shot.background, quality_.smoothing});
  if (!high && !shot.background) sight.resting.Next(f.toClip, sight.purpose.size);
  sight.Gather(world, f.toClip, shot.eye, detail);
  p.lively.Gather(world, f.toClip, shot.eye, {Which::Lively, shot.layers, detail});
  p.drawn = sight.still.Count() + p.lively.Count();

  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glDepthFunc(GL_LEQUAL);
  if (quality_.shadows)
    sight.shadows.Draw(p.shaders, world, shot.eye, aspect, shot.ambience.sunDirection,
                       {high ? 2048 : 1024, shot.layers, high ? kShadowDetail : kPlainShadowDetail});
  p.Share(f, sight, sight.resting.Aside());
  p.Light(f, sight);
  p.DrawScene(f, sight);
  p.triangles = sight.still.TriangleCount() + p.lively.TriangleCount();
  p.Finish(f, sight);
  if (f.rehearses) {
    p.outlined.Gather(world, f.toClip, shot.eye, {.layers = shot.layers, .detail = kPlainShadowDetail});
    p.DrawOutlines(f, IVec2(0), IVec2(1));
  }
  p.outlined.Gather(world, f.toClip, shot.eye,
                    {.which = Which::Lively, .layers = shot.layers, .outlinedOnly = true});
  if (p.outlined.Count() == 0) return;
  p.Share(f, sight, Vec2(0));
  p.DrawOutlines(f);
}

// Tells all programs what they share. The picture is drawn `aside` by that many pixels.
void Renderer::Parts::Share(const Frame& f, const Sight& sight, Vec2 aside) {
  const Eye& eye = f.shot.eye;
  const Ambience& air = f.shot.ambience;
  // Shadows move as well, farther: together such pictures have soft ones.
  const float blur = kShadowBlur / sight.shadows.UnitsAcross();
  const Vec3 shadowAside = sight.shadows.OnGround(aside * kShadowAside);
  const FrameData data{.toClip = Aside(f.toClip, aside * 2.f / Vec2(sight.purpose.size)),
                       .toShadow = glm::translate(sight.shadows.ToMap(), shadowAside / 2.f),
                       .eye = Vec4(eye.position, float(std::fmod(f.shot.time, 3600))),
                       .forward = Vec4(eye.Forward(), f.shot.middle),
                       .sun = Vec4(air.sunDirection, blur),
                       .sunLight = Vec4(air.sun, air.saturation),
                       .skyLight = Vec4(air.sky, air.exposure),
                       .groundLight = Vec4(air.ground, air.lamps),
                       .haze = Vec4(air.haze, air.hazeDensity),
                       .lampLight = Vec4(air.lampLight, eye.farthest),
                       .lampArea = f.LampArea(),
                       .mixer = {Vec4(air.mixer[0], 0), Vec4(air.mixer[1], 0), Vec4(air.mixer[2], 0)},
                       .zenith = Vec4(air.zenith, air.snow),
                       .groundShadow = Vec4(shadowAside / 2.f, 0)};
  frame.WriteBytes(&data, sizeof data);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, frame.Id());
}

// Tells the programs where lamps shine and shadows fall.
void Renderer::Parts::Light(const Frame& f, Sight& sight) {
  if (f.shot.ambience.lamps > 0) {
    sight.lamps.Draw(shaders, f.world, f.LampArea(), f.shot.layers);
    sight.lamps.Map().Bind(Shaders::LampMap);
  }
  if (f.defines.find("SHADOWS") != f.defines.npos) sight.shadows.Map().Bind(Shaders::ShadowMap);
}

void Renderer::Parts::DrawScene(const Frame& f, Sight& sight) {
  const RenderWorld& world = f.world;
  sight.picture.Clear(f.shot.background.value_or(Color{0, 0, 0, 1}));

  const std::string lying = f.defines + (f.shot.ambience.snow > 0 ? "#define SNOW\n" : "");
  const bool hasTerrain = world.terrain && world.terrain->layers & f.shot.layers;
  shaders.Use("mesh", lying);
  sight.still.DrawOpaque();
  if (hasTerrain) {
    // A software renderer colours it while the corners of what moves are still coming.
    terrain.DrawGround(shaders, world.terrain, lying, f.toClip);
    glFlush();
  }
  shaders.Use("mesh", f.defines);  // what moves has shaken off the snow
  lively.DrawOpaque();
  if (hasTerrain) terrain.DrawWater(shaders, world.terrain, f.defines);
  if (!f.shot.background && f.MaySeeSky()) {
    const gl::Program& sky = shaders.UseOnScreen("sky", f.defines);
    sky.Set("fromClip", glm::inverse(f.toClip));
    glDepthRange(1, 1);
    FillScreen();
    glDepthRange(0, 1);
  }

  glEnable(GL_BLEND);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glDisable(GL_CULL_FACE);
  glDepthMask(GL_FALSE);
  if (f.rehearses) {
    accents.DrawMarks(shaders, {{.center = kUnseen, .size = Vec2(1)}}, f.defines);
    accents.DrawLines(shaders, {{.points = {kUnseen, kUnseen + 1.f}}}, f.shot.eye, f.defines);
  }
  accents.DrawMarks(shaders, world.marks, f.defines);
  glDepthMask(GL_TRUE);
  glEnable(GL_CULL_FACE);
  if (lively.HasTransparent()) {
    shaders.Use("mesh", f.defines);
    lively.DrawTransparent([](bool depthOnly) {
      const GLboolean seen = !depthOnly;
      glColorMask(seen, seen, seen, seen);
    });
  }
  glDisable(GL_CULL_FACE);
  glDepthMask(GL_FALSE);
  accents.DrawLines(shaders, world.lines, f.shot.eye, f.defines);
  accents.DrawDots(shaders, world.dots, f.shot.eye, f.defines);
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
}

// Finishes the view's picture, and draws it to the view's place in the target.
void Renderer::Parts::Finish(const Frame& f, Sight& sight) {
  if (f.high) {
    sight.picture.CopyTo(sight.resolved, f.IsFine());
  } else {
    Smooth(f, sight);
  }
  if (f.shot.background) {
    LayOver(f, sight);
  } else {
    f.high ? FinishFine(f, sight) : FinishPlain(f, sight);
  }
}

// Softens the edges of a plain picture, and shades its corners: before it is enlarged, which is a third of
// the work.
void Renderer::Parts::Smooth(const Frame& f, Sight& sight) {
  const bool isWhole = sight.purpose.whole;
  const gl::Framebuffer* alike = isWhole ? sight.resting.Alike() : nullptr;
  if (isWhole) FindCorners(f, sight.picture.Depth(), sight.open);
  (isWhole ? sight.resting.Newest() : sight.resolved).Bind();
  const gl::Program& smooth = shaders.UseOnScreen(
      "smooth", fmt::format("{}{}", isWhole ? "#define CORNERS\n" : "", alike ? "#define COMPARED\n" : ""));
  sight.picture.Color().Bind(Shaders::Own);
  if (isWhole) sight.open.Color().Bind(Shaders::Own + 1);
  if (alike) alike->Color().Bind(Shaders::Own + 2);
  smooth.Set("source", Shaders::Own);
  smooth.Set("openMap", Shaders::Own + 1);
  smooth.Set("before", Shaders::Own + 2);
  FillScreen();
}

// A background may let the target show through.
void Renderer::Parts::LayOver(const Frame& f, const Sight& sight) {
  f.BindTarget();
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  sight.resolved.Color().Bind(Shaders::Own);
  shaders.UseOnScreen("copy").Set("source", Shaders::Own);
  FillScreen();
  glDisable(GL_BLEND);
}

void Renderer::Parts::FinishPlain(const Frame& f, const Sight& sight) {
  if (sight.resting.IsFirst()) {
    sight.resting.Newest().CopyTo(f.target, f.corner, f.shown);
    return f.BindTarget();
  }
  f.BindTarget();
  sight.resting.UseTogether(shaders);
  FillScreen();
}

// How open each place lies, by the depth of a picture.
void Renderer::Parts::FindCorners(const Frame& f, const gl::Texture& depth, const gl::Framebuffer& open) {
  open.Bind();
  const gl::Program& occlusion = shaders.UseOnScreen("occlusion", f.high ? "" : "#define SAMPLES 6\n");
  depth.Bind(Shaders::Own);
  occlusion.Set("depthMap", Shaders::Own);
  occlusion.Set("fromClip", glm::inverse(f.toClip));
  FillScreen();
}

// With shade in corners, and a glow round what is bright.
void Renderer::Parts::FinishFine(const Frame& f, Sight& sight) {
  FindCorners(f, sight.resolved.Depth(), sight.open);
  const gl::Texture& spread = glow.Apply(shaders, sight.resolved.Color(), kGlowPasses);
  f.BindTarget();
  const gl::Program& finish = shaders.UseOnScreen("finish");
  sight.resolved.Color().Bind(Shaders::Own);
  sight.open.Color().Bind(Shaders::Own + 1);
  spread.Bind(Shaders::Own + 2);
  finish.Set("lightMap", Shaders::Own);
  finish.Set("openMap", Shaders::Own + 1);
  finish.Set("glowMap", Shaders::Own + 2);
  finish.Set("bloom", f.shot.ambience.bloom);
  FillScreen();
}

void Renderer::Parts::DrawOutlines(const Frame& f) {
  // Only round the things: each pixel looks at many others, and a large mask takes long to make.
  const Vec2 size(f.shown);
  const float reach = size.y * kOutline, margin = 2 * reach + 3;
  const Rect area = outlined.AreaIn(f.world, f.shot.eye, size.x / size.y);
  const IVec2 low = glm::max(IVec2(Vec2(area.x, area.y) * size - margin), IVec2(0));
  const IVec2 high =
      glm::min(IVec2(Vec2(area.x + area.width, area.y + area.height) * size + margin), f.shown);
  if (low.x < high.x && low.y < high.y) DrawOutlines(f, low, high);
}

// Those in that part of the picture.
void Renderer::Parts::DrawOutlines(const Frame& f, IVec2 low, IVec2 high) {
  const IVec2 needed = high - low;
  if (needed.x > outlines.Size().x || needed.y > outlines.Size().y) {
    // Room to spare, as things look larger where they come near.
    const IVec2 room = glm::max(outlines.Size(), (needed / kOutlineStep + 1) * kOutlineStep);
    outlines = gl::Framebuffer(room, gl::Format::Rgba8, {}, kOutlineSamples);
    smoothOutlines = gl::Framebuffer(room, gl::Format::Rgba8);
  }
  const IVec2 room = outlines.Size();
  outlines.Clear();
  glViewport(-low.x, -low.y, f.shown.x, f.shown.y);
  shaders.Use("mask");
  outlined.DrawOpaque();
  outlines.CopyTo(smoothOutlines);

  f.target.Bind();
  const IVec2 corner = f.corner + low;
  glViewport(corner.x, corner.y, room.x, room.y);
  glScissor(corner.x, corner.y, needed.x, needed.y);
  glEnable(GL_SCISSOR_TEST);
  glEnable(GL_BLEND);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  const gl::Program& outline = shaders.UseOnScreen("outline");
  smoothOutlines.Color().Bind(Shaders::Own);
  outline.Set("mask", Shaders::Own);
  outline.Set("reach", float(f.shown.y) * kOutline / Vec2(room));
  FillScreen();
  glDisable(GL_BLEND);
  glDisable(GL_SCISSOR_TEST);
}

}  // namespace engine
