#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

#include <fmt/format.h>

#include <glm/gtc/matrix_transform.hpp>
#include <set>

#include "engine/core/Ahead.h"
#include "engine/core/Run.h"
#include "engine/render/AccentDrawer.h"
#include "engine/render/Backdrop.h"
#include "engine/render/Blur.h"
#include "engine/render/CloseUp.h"
#include "engine/render/FrameData.h"
#include "engine/render/InstanceDrawer.h"
#include "engine/render/Sight.h"
#include "engine/render/Terrain.h"
#include "engine/render/TerrainDrawer.h"

namespace engine {

namespace {

using Which = InstanceDrawer::Which;
using enum ShadowMap::Lively;

constexpr float kShadowBlur = 0.15f;  // units
// How far apart shadows fall in pictures that are drawn a pixel apart, as a part of the shadow map. The looks
// of one picture (see SoftlySunlit) then lie halfway between those of the others. From near by, the same way
// on the ground would show each shadow five times.
constexpr float kShadowAside = 0.0056f;
constexpr int kOutlineSamples = 4;
constexpr int kOutlineStep = 128;  // pixels by which the mask of outlined things grows
constexpr int kGlowPasses = 5;
constexpr float kPlainDetail = 0.12f;        // plain pictures make do with fewer triangles,
constexpr float kShadowDetail = 0.4f;        // and so do shadows: in fine pictures,
constexpr float kPlainShadowDetail = 0.08f;  // and in plain ones, where no shadow shows a face
constexpr float kOutline = 1 / 240.f;        // how wide outlines are, as a part of the picture's height
constexpr Vec3 kUnseen(0, -1000, 0);

// One view that is being drawn: where it lies in the target, and how it is drawn.
struct Frame {
  const RenderWorld& world;
  const Shot& shot;
  const gl::Framebuffer& target;
  IVec2 corner, shown;
  bool high;
  Mat4 toClip;
  Mat4 toPart = toClip;  // the same for the part of the view that is drawn
  std::string defines;   // for the programs that light things
  bool isBackdrop = false;
  bool growsFine = false;  // see Quality; only whole plain views do
  // Drivers finish a program when it is first used, and hold up that picture. So that it isn't the one in
  // which the player lifts a building, whatever comes with that is drawn once before, where nobody sees it.
  bool rehearses = false;

  // A fine picture keeps light instead of colours until the end, so that light can spread and corners can
  // lack it. That leaves no room for alpha nor for a colour that is meant as it is.
  bool IsFine() const { return high && !shot.background; }
  // The same for another view of the world, which fills that target.
  Frame Of(const Shot& other, const gl::Framebuffer& whole) const {
    Frame frame{world, other, whole, IVec2(0), whole.Size(), high, other.eye.ToClip(Aspect())};
    frame.defines = defines;
    return frame;
  }
  // What is drawn next goes to the view's place in the target.
  void BindTarget() const {
    target.Bind();
    glViewport(corner.x, corner.y, shown.x, shown.y);
  }
  bool IsPlainView() const { return !high && !shot.background; }
  bool HasShadows() const { return defines.find("SHADOWS") != defines.npos; }
  float Aspect() const { return float(shown.x) / float(shown.y); }
  bool HasTerrain() const { return world.terrain && world.terrain->layers & shot.layers; }
  Vec4 LampArea() const {
    return LampMap::AreaRound(shot.eye.position + shot.eye.Forward() * shot.middle, shot.middle);
  }
  // False while even the top of the picture is full of land and sea.
  bool MaySeeSky() const {
    if (!HasTerrain()) return true;
    const Ray top = shot.eye.Through({0, 1}, float(shown.x) / float(shown.y));
    return top.origin.y + top.direction.y * shot.eye.farthest * 0.5f > Terrain::kSeaLevel;
  }
};

// The same view, drawn that much aside: -1 to 1 is the whole width or height.
Mat4 Aside(const Mat4& toClip, Vec2 by) { return glm::translate(Mat4(1), Vec3(by, 0)) * toClip; }

bool ChangesColors(const Ambience& air) {
  const glm::mat3 change = air.mixer - glm::mat3(1);
  return glm::length(change[0]) + glm::length(change[1]) + glm::length(change[2]) > 1e-3f;
}

// What the programs that light things are built with.
std::string DefinesFor(const Frame& f, bool hasShadows) {
  std::string defines;
  if (hasShadows) defines += f.high ? "#define SHADOWS 20\n" : "#define SHADOWS 1\n";
  // A figure that stands free covers few pixels.
  if (f.shot.background) defines += "#define SOFT_SHADOWS\n";
  if (f.high) defines += "#define GLOSS\n";
  if (!f.IsFine()) defines += "#define FINISH\n";
  if (f.shot.eye.orthographic) defines += "#define PARALLEL\n";
  if (f.shot.ambience.lamps > 0 || f.isBackdrop) defines += "#define LAMPS\n";
  if (f.shot.ambience.snow > 0 || f.isBackdrop) defines += "#define SNOW\n";
  // Only clear weather leaves all colours what they are.
  if (f.shot.ambience.rain > 0 || ChangesColors(f.shot.ambience) || f.isBackdrop) defines += "#define RAIN\n";
  // One program serves all year, by day and by night: each takes drivers long to finish.
  if (f.isBackdrop) defines += "#define BACKDROP\n";
  return defines;
}

// What is drawn next replaces that much of what is there.
void BlendIn(float share) {
  if (share == 1) return;
  glEnable(GL_BLEND);
  glBlendColor(0, 0, 0, share);
  glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
}

Frame FrameOf(const RenderWorld& world, const Shot& shot, const gl::Framebuffer& target,
              const Quality& quality) {
  const IVec2 shown = glm::max(IVec2(shot.viewport.Size() * Vec2(target.Size()) + 0.5f), IVec2(1));
  Frame f{world,
          shot,
          target,
          Vec2(shot.viewport.x, shot.viewport.y) * Vec2(target.Size()) + 0.5f,
          shown,
          quality.tier == Quality::Tier::High,
          shot.eye.ToClip(float(shown.x) / float(shown.y))};
  f.defines = DefinesFor(f, quality.shadows);
  f.growsFine = quality.growsFine && f.IsPlainView();
  return f;
}

}  // namespace

struct Renderer::Parts {
  Shaders shaders;
  Sights sights;
  gl::Buffer frame;
  gl::VertexArray none;
  gl::Framebuffer outlines, smoothOutlines;
  InstanceDrawer lively, outlined, ahead;
  Ahead<MeshData> meshes;
  TerrainDrawer terrain;
  AccentDrawer accents;
  engine::Blur glow, blur;
  int drawn = 0, triangles = 0;
  Backdrop backdrop;  // of the last plain view
  bool hadBackdrop = false;
  bool isSeen = false;              // that view, and not what covers it
  std::set<std::string> rehearsed;  // with these defines

  void FillScreen() {
    none.Bind();
    glDrawArrays(GL_TRIANGLES, 0, 3);
  }
  Sight& FindSight(const Frame& f, const Quality& quality);
  void Share(const Frame& f, const Sight& sight, Vec2 aside);
  void Light(const Frame& f, Sight& sight);
  void DrawStill(const Frame& f, Sight& sight);
  void DrawSea(const Frame& f);
  void DrawLively(const Frame& f, const std::string& meshDefines = "");
  void DrawAll(const Frame& f, Sight& sight, float detail);
  void DrawBefore(const Frame& f, Sight& sight, Backdrop& backdrop);
  void ShowBackdrop(const Frame& f, const Sight& sight, const Backdrop& backdrop);
  void Rehearse(const Frame& f);
  void Paint(const Frame& f, Backdrop& backdrop, const Backdrop::Task& task);
  void PaintPart(const Frame& fine, Backdrop& backdrop, const PicturePart& part);
  void PaintStrips(const Frame& fine, Sight& sight, const PicturePart& part);
  void Mend(const Frame& fine, Backdrop& backdrop, const PicturePart& part);
  void Finish(const Frame& f, Sight& sight);
  void FindCorners(const Frame& f, const gl::Texture& depth, const gl::Framebuffer& open);
  void Smooth(const Frame& f, Sight& sight);
  void LayOver(const Frame& f, const Sight& sight);
  void Show(const Frame& f, const gl::Framebuffer& picture);
  void ShowPlain(const Frame& f, Sight& sight);
  void ShowTogether(const Sight& sight, float share);
  void FinishPlain(const Frame& f, Sight& sight, const Rect& rough);
  void ShowFinished(const Frame& f, Sight& sight);
  void FinishFine(const Frame& f, Sight& sight);
  void ShowLight(const Frame& f, const Sight& sight);
  void DrawOutlines(const Frame& f, const Sight& sight);
  void DrawOutlines(const Frame& f, IVec2 low, IVec2 high);
};

Renderer::Renderer() : parts_(std::make_unique<Parts>()) {}
Renderer::~Renderer() = default;

bool Renderer::HadBackdrop() const { return parts_->hadBackdrop; }
void Renderer::Forget() { parts_->sights = {}; }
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

bool Renderer::HasMeshes(const RenderWorld& world, const Shot& shot, IVec2 size) {
  Parts& p = *parts_;
  const bool isHigh = quality_.tier == Quality::Tier::High;
  const Mat4 toClip = shot.eye.ToClip(float(size.x) / float(size.y));
  const Mat4 withSides = glm::scale(Mat4(1), {0.5f, 0.5f, 1}) * toClip;  // from where shadows fall into it
  if (p.meshes.IsBusy()) return false;
  std::vector<std::shared_future<MeshData>> unmade;
  const auto look = [&](const InstanceDrawer::Choice& choice) {
    p.ahead.Gather(world, choice.shadowsOnly ? withSides : toClip, shot.eye, choice);
    std::ranges::move(p.ahead.Unmade(), std::back_inserter(unmade));
  };
  for (const Which which : {Which::Still, Which::Lively}) {
    look({.which = which, .layers = shot.layers, .detail = isHigh ? 1 : kPlainDetail});
    if (quality_.shadows)
      look({.which = which,
            .layers = shot.layers,
            .detail = isHigh ? kShadowDetail : kPlainShadowDetail,
            .shadowsOnly = true});
  }
  return p.meshes.HasAll(std::move(unmade));
}

void Renderer::Draw(RenderWorld& world, const Shot& shot, gl::Framebuffer& target) {
  Parts& p = *parts_;
  Shot seen = shot;
  Frame f = FrameOf(world, seen, target, quality_);
  f.rehearses = !shot.background && p.rehearsed.insert(f.defines).second;
  Sight& sight = p.FindSight(f, quality_);
  // What comes to rest before a backdrop is painted into it.
  world.NextPicture([&](const Bounds& box) {
    return f.growsFine ? p.backdrop.TakesIn(box, world, shot) : f.high || !p.backdrop.IsWhole();
  });
  if (f.growsFine) p.backdrop.LookAt(world, shot, f.toClip, f.shown, p.terrain.Version());
  p.isSeen |= f.growsFine;
  p.hadBackdrop = f.growsFine && p.backdrop.IsWhole();
  if (f.growsFine) seen.ambience = p.backdrop.LightAt(shot.ambience);
  if (f.growsFine && !p.backdrop.sight) p.Rehearse(f);
  const float detail = f.high ? 1 : kPlainDetail;
  p.lively.Gather(world, f.toClip, shot.eye,
                  {.which = Which::Lively, .layers = shot.layers, .detail = detail});
  p.drawn = p.lively.Count();
  p.triangles = p.lively.TriangleCount();

  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glDepthFunc(GL_LEQUAL);
  if (quality_.shadows)
    sight.shadows.Draw(p.shaders, world, shot.eye, f.Aspect(), seen.ambience.sunDirection,
                       {f.high ? 2048 : 1024, shot.layers, f.high ? kShadowDetail : kPlainShadowDetail,
                        p.hadBackdrop ? Apart : Together, !f.IsPlainView()});
  p.hadBackdrop ? p.DrawBefore(f, sight, p.backdrop) : p.DrawAll(f, sight, detail);
  if (f.rehearses) {
    p.outlined.Gather(world, f.toClip, shot.eye, {.layers = shot.layers, .detail = kPlainShadowDetail});
    p.DrawOutlines(f, IVec2(0), IVec2(1));
  }
  p.DrawOutlines(f, sight);
}

bool Renderer::Repeat(const RenderWorld& world, const Shot& shot, gl::Framebuffer& target) {
  const Frame f = FrameOf(world, shot, target, quality_);
  if (!f.IsPlainView()) return false;
  Sight& sight = parts_->FindSight(f, quality_);
  if (!sight.moving.Shows(f.toClip, Backdrop::SizeFor(f.shown))) return false;
  parts_->ShowFinished(f, sight);
  parts_->DrawOutlines(f, sight);
  return true;
}

void Renderer::Refine(RenderWorld& world, const Shot& shot, gl::Framebuffer& target,
                      const std::function<double()>& secondsLeft) {
  Parts& p = *parts_;
  const Frame f = FrameOf(world, shot, target, quality_);
  if (!f.growsFine) return;
  Sight& sight = p.FindSight(f, quality_);
  Backdrop& backdrop = p.backdrop;
  const bool isSeen = std::exchange(p.isSeen, false);
  // The plain picture gets smooth within a few pictures, if no work holds them up.
  if (isSeen && !backdrop.IsWhole() && sight.resting.Strength() < 1) return;
  backdrop.LookAt(world, shot, f.toClip, f.shown, p.terrain.Version());
  backdrop.MakeRoom(world, shot.layers);
  if (!backdrop.HasWork()) return;
  if (!backdrop.HasBegun() && !backdrop.HasMeshes(world, shot, {IVec2(0), backdrop.colors.Size()})) return;
  if (!backdrop.NextPicture(shot.ambience, shot.time, isSeen) && secondsLeft() <= 0) return;
  glFinish();
  double left = secondsLeft();
  while (const auto task = backdrop.Next(left)) {
    p.Paint(f, backdrop, *task);
    glFinish();
    const double before = std::exchange(left, secondsLeft());
    backdrop.Done(*task, before - left, shot.time);
  }
}

Sight& Renderer::Parts::FindSight(const Frame& f, const Quality& quality) {
  // A figure that stands free among sharp widgets costs few pixels, and its steps would show.
  const bool isCutOut = f.shot.background && f.shot.background->a == 0;
  const float scale = isCutOut ? 1 : quality.ScaleFor(f.shown);
  return sights.Find(f.world,
                     {&f.world, glm::max(IVec2(Vec2(f.shown) * scale), IVec2(1)), f.shot.layers, quality.tier,
                      !f.shot.background, quality.smoothing, false, Run::Get<CloseUp>().SubjectIn(f.world)});
}

// What moves, and what stands still: the latter as it was in the last picture if that still serves.
void Renderer::Parts::DrawAll(const Frame& f, Sight& sight, float detail) {
  const bool isNew = sight.Gather(f.world, f.toClip, f.shot.eye, detail);
  hadBackdrop = !isNew && sight.keepsStill && !sight.shadows.HasLeapt();
  if (f.IsPlainView() && !hadBackdrop) sight.resting.Next(f.toClip, sight.purpose.size);
  drawn += sight.still.Count();
  triangles += sight.still.TriangleCount();
  Share(f, sight, sight.resting.Aside());
  Light(f, sight);
  if (hadBackdrop) {
    sight.TakeStill();
  } else {
    sight.picture.Clear(f.shot.background.value_or(Color{0, 0, 0, 1}));
    DrawStill(f, sight);
  }
  DrawSea(f);
  if (!f.IsPlainView()) {
    DrawLively(f);
    return Finish(f, sight);
  }
  Smooth(f, sight);
  ShowPlain(f, sight);
  Share(f, sight, Vec2(0));
  FinishPlain(f, sight, {});
}

// Works on the fine picture that stands behind `f`.
void Renderer::Parts::Paint(const Frame& f, Backdrop& backdrop, const Backdrop::Task& task) {
  Sight& sight = *backdrop.sight;
  Shot shot = f.shot;
  shot.ambience = backdrop.LightOf(task.work);
  Frame fine{f.world, shot, backdrop.colors, IVec2(0), backdrop.colors.Size(), true, f.toClip};
  fine.isBackdrop = true;
  fine.defines = DefinesFor(fine, f.HasShadows());
  using enum Backdrop::Work;
  if (task.work == Mending) return Mend(fine, backdrop, task.part);
  if (task.work == Shadows || task.work == Pieces) return PaintPart(fine, backdrop, task.part);
  Share(fine, sight, Vec2(0));
  if (task.work == Corners) FindCorners(fine, sight.resolved.Depth(), sight.open);
  if (task.work == Glow) glow.Apply(shaders, sight.resolved.Color(), kGlowPasses);
  if (task.work != Colors) return;
  BlendIn(backdrop.NewShare());
  ShowLight(fine, sight);
  glDisable(GL_BLEND);
}

// The shadows of an empty part are drawn all the same.
void Renderer::Parts::PaintPart(const Frame& fine, Backdrop& backdrop, const PicturePart& part) {
  Sight& sight = *backdrop.sight;
  const Shot& shot = fine.shot;
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glDepthFunc(GL_LEQUAL);
  if (fine.HasShadows())
    sight.shadows.Draw(shaders, fine.world, shot.eye, fine.Aspect(), shot.ambience.sunDirection,
                       {2048, shot.layers, kPlainShadowDetail, StillOnly});
  Share(fine, sight, Vec2(0));
  Light(fine, sight);
  if (!part.IsEmpty()) {
    Frame seen = fine;
    seen.toPart = part.Of(fine.toClip, fine.shown);
    if (!backdrop.HasMeshes(fine.world, shot, part)) {
      backdrop.MendLater(part);
      sight.still.Gather(fine.world, seen.toPart, shot.eye, {Which::Still, shot.layers, kPlainDetail});
    }
    PaintStrips(seen, sight, part);
  }
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
}

// One after the other, as the picture in which edges get smooth has room for a single strip.
void Renderer::Parts::PaintStrips(const Frame& fine, Sight& sight, const PicturePart& part) {
  for (PicturePart strip = part; strip.low.y < part.high.y; strip.low.y = strip.high.y) {
    strip.high.y = std::min(strip.low.y + Sight::Purpose::kStrip, part.high.y);
    {
      const OnlyPart room({{strip.low.x, 0}, {strip.high.x, strip.Size().y}});
      sight.picture.Clear({0, 0, 0, 1});
      glViewport(0, -strip.low.y, fine.shown.x, fine.shown.y);
      DrawStill(fine, sight);
      sight.picture.CopyTo(sight.strip, true);  // drivers smooth edges only where nothing changes its place
    }
    const OnlyPart only(strip);
    sight.strip.CopyTo(sight.resolved, {0, strip.low.y}, sight.strip.Size(), true);
  }
}

// Paints again what has changed. The glow round it stays as it was.
void Renderer::Parts::Mend(const Frame& fine, Backdrop& backdrop, const PicturePart& part) {
  PaintPart(fine, backdrop, part);
  const Sight& sight = *backdrop.sight;
  {
    const OnlyPart half({part.low / 2, part.high / 2});
    FindCorners(fine, sight.resolved.Depth(), sight.open);
  }
  const OnlyPart only(part);
  ShowLight(fine, sight);
}

// Draws a glimpse of the view before a backdrop, so that no frame is held up when that is first done.
void Renderer::Parts::Rehearse(const Frame& f) {
  constexpr float kGlimpse = 0.15f;
  Shot shot = f.shot;
  shot.eye.fieldOfView *= kGlimpse;
  shot.eye.halfHeight *= kGlimpse;
  shot.time = 0;  // while the backdrop comes up
  // Like a window's, its sides are no powers of two, nor are they when halved: drivers tell the difference.
  gl::Framebuffer target({160, 96}, gl::Format::Rgba8);
  Frame glimpse = f.Of(shot, target);
  glimpse.rehearses = true;
  Sight sight({&f.world, target.Size(), shot.layers, Quality::Tier::Plain, true, 1}, {});
  Backdrop small;
  while (!sight.resting.IsComplete()) sight.resting.Next(glimpse.toClip, target.Size());
  if (f.HasShadows())
    sight.shadows.Draw(shaders, f.world, shot.eye, f.Aspect(), shot.ambience.sunDirection,
                       {1024, shot.layers, kPlainShadowDetail, Apart});
  small.LookAt(f.world, shot, glimpse.toClip, target.Size(), 0);
  small.MakeRoom(f.world, shot.layers);
  const PicturePart all{IVec2(0), target.Size()};
  using enum Backdrop::Work;
  for (const auto work : {Pieces, Corners, Glow, Colors}) Paint(glimpse, small, {work, all});
  DrawBefore(glimpse, sight, small);
  sight.KeepStill(true);
  sight.TakeStill();
  // Much memory takes long to get.
  backdrop.MakeRoom(f.world, f.shot.layers);
  Paint(f, backdrop, {Shadows, {}});
}

// What moves, before the fine picture of all that stands still.
void Renderer::Parts::DrawBefore(const Frame& f, Sight& sight, Backdrop& backdrop) {
  sight.resting.Forget();  // its pictures grow old meanwhile
  sight.keepsStill = false;
  for (const PicturePart& part : backdrop.TakeChanges()) Paint(f, backdrop, {Backdrop::Work::Mending, part});
  Share(f, sight, Vec2(0));
  Light(f, sight);
  sight.moving.Next(f.toClip, backdrop.colors.Size());
  ShowBackdrop(f, sight, backdrop);
  glEnable(GL_CULL_FACE);
  DrawSea(f);
  glDisable(GL_DEPTH_TEST);
  const float strength = backdrop.Strength(f.shot.time);
  if (strength < 1 && sight.resting.IsComplete()) ShowTogether(sight, 1 - strength);
  for (const auto& [part, left] : backdrop.TakeSoftChanges(f.shot.time)) {
    const OnlyPart only(part);
    BlendIn(left);
    sight.moving.Before().Color().Bind(Shaders::Own);
    shaders.UseOnScreen("copy").Set("source", Shaders::Own);
    FillScreen();
    glDisable(GL_BLEND);
  }
  glEnable(GL_DEPTH_TEST);
  FinishPlain(f, sight, {0, 0, 1, 1});  // the sea has stairs where it meets the land
}

// With the shadows that now fall on it, and its depth, so that things can stand behind others.
void Renderer::Parts::ShowBackdrop(const Frame& f, const Sight& sight, const Backdrop& backdrop) {
  const Mat4 fromClip = glm::inverse(f.toClip);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_ALWAYS);
  backdrop.colors.Color().Bind(Shaders::Own);
  backdrop.sight->resolved.Depth().Bind(Shaders::Own + 1);
  sight.shadows.LivelyMap().Bind(Shaders::Own + 2);
  backdrop.colors.Second().Bind(Shaders::Own + 3);
  const auto show = [&](const std::vector<PicturePart>& parts, std::string_view defines) {
    const gl::Program& behind = shaders.UseOnScreen("backdrop", defines);
    behind.Set("backdrop", Shaders::Own);
    behind.Set("depthMap", Shaders::Own + 1);
    behind.Set("livelyShadows", Shaders::Own + 2);
    behind.Set("shaded", Shaders::Own + 3);
    behind.Set("fromClip", fromClip);
    behind.Set("toShadowFromClip", sight.shadows.ToMap() * fromClip);
    for (const PicturePart& part : parts) {
      const OnlyPart only(part);
      FillScreen();
    }
  };
  // A software renderer needs three times as long where shadows may have changed.
  PictureTiles shaded(sight.moving.Newest().Size());
  if (f.HasShadows()) {
    if (f.rehearses) shaded.Mark({0, 0, 0.5f, 1});
    for (const Rect& part : sight.shadows.LivelyParts(f.world, f.shot.eye, f.Aspect())) shaded.Mark(part);
    show(shaded.Find(true), "#define SHADOWS 1\n");
  }
  show(shaded.Find(false), "");
  glDepthFunc(GL_LEQUAL);
}

// Tells all programs what they share. The picture is drawn `aside` by that many pixels.
void Renderer::Parts::Share(const Frame& f, const Sight& sight, Vec2 aside) {
  const Eye& eye = f.shot.eye;
  const Ambience& air = f.shot.ambience;
  // Shadows move as well, farther: together such pictures have soft ones. One by one they would be torn.
  const float blur = kShadowBlur / sight.shadows.UnitsAcross();
  const float softness = sight.resting.Strength() * kShadowAside * sight.shadows.UnitsAcross();
  const Vec3 shadowAside = sight.shadows.OnGround(aside * softness);
  const FrameData data{.toClip = Aside(f.toClip, aside * 2.f / Vec2(sight.purpose.size)),
                       .toShadow = glm::translate(sight.shadows.ToMap(), shadowAside / 2.f),
                       .eye = Vec4(eye.position, float(std::fmod(f.shot.time, 3600))),
                       .forward = Vec4(eye.Forward(), f.shot.middle),
                       .sun = Vec4(air.sunDirection, blur),
                       .sunLight = Vec4(air.sun, air.moonlight),
                       .skyLight = Vec4(air.sky, air.exposure),
                       .groundLight = Vec4(air.ground, air.lamps),
                       .haze = Vec4(air.haze, air.hazeDensity),
                       .lampLight = Vec4(air.lampLight, eye.farthest),
                       .lampArea = f.LampArea(),
                       .mixer = {Vec4(air.mixer[0], 0), Vec4(air.mixer[1], 0), Vec4(air.mixer[2], 0)},
                       .zenith = Vec4(air.zenith, air.snow),
                       .groundShadow = Vec4(shadowAside / 2.f, air.rain)};
  frame.WriteBytes(&data, sizeof data);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, frame.Id());
}

// Tells the programs where lamps shine and shadows fall.
void Renderer::Parts::Light(const Frame& f, Sight& sight) {
  if (f.shot.ambience.lamps > 0) {
    sight.lamps.Draw(shaders, f.world, f.LampArea(), f.shot.layers);
    sight.lamps.Map().Bind(Shaders::LampMap);
  }
  if (f.HasShadows()) sight.shadows.Map().Bind(Shaders::ShadowMap);
}

void Renderer::Parts::DrawStill(const Frame& f, Sight& sight) {
  shaders.Use("mesh", f.defines);
  sight.still.DrawOpaque();
  if (f.HasTerrain()) terrain.DrawGround(shaders, f.world.terrain, f.defines, f.toPart);
  sight.KeepStill(f.growsFine && sight.resting.IsSettled());
  // A software renderer colours all this while the corners of what moves are still coming.
  glFlush();
}

void Renderer::Parts::DrawSea(const Frame& f) {
  if (f.HasTerrain()) terrain.DrawWater(shaders, f.world.terrain, f.defines);
  if (f.shot.background || !f.MaySeeSky()) return;
  const gl::Program& sky = shaders.UseOnScreen("sky", f.defines);
  sky.Set("fromClip", glm::inverse(f.toClip));
  glDepthRange(1, 1);
  FillScreen();
  glDepthRange(0, 1);
}

void Renderer::Parts::DrawLively(const Frame& f, const std::string& meshDefines) {
  const RenderWorld& world = f.world;
  shaders.Use("mesh", f.defines + meshDefines);
  lively.DrawOpaque();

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
    shaders.Use("mesh", f.defines + meshDefines);
    lively.DrawTransparent([](bool depthOnly) {
      const GLboolean seen = !depthOnly;
      glColorMask(seen, seen, seen, seen);
    });
  }
  glDisable(GL_CULL_FACE);
  glDepthMask(GL_FALSE);
  accents.DrawLines(shaders, world.lines, f.shot.eye, f.defines);
  accents.DrawDots(shaders, world, f.shot.eye, f.defines);
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
  glDisable(GL_DEPTH_TEST);
}

// Finishes the view's picture, and draws it to the view's place in the target.
void Renderer::Parts::Finish(const Frame& f, Sight& sight) {
  f.high ? sight.picture.CopyTo(sight.resolved, f.IsFine()) : Smooth(f, sight);
  f.shot.background ? LayOver(f, sight) : FinishFine(f, sight);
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
  smooth.Set("enlarged", float(f.shown.y) / float(sight.purpose.size.y) - 1);
  FillScreen();
}

// A background may let the target show through.
void Renderer::Parts::LayOver(const Frame& f, const Sight& sight) {
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  Show(f, sight.resolved);
  glDisable(GL_BLEND);
}

// Drawn, since a software renderer's own copy takes three times as long.
void Renderer::Parts::Show(const Frame& f, const gl::Framebuffer& picture) {
  f.BindTarget();
  picture.Color().Bind(Shaders::Own);
  shaders.UseOnScreen("copy").Set("source", Shaders::Own);
  FillScreen();
}

// What stands still, and the sea, from the last few pictures with fewer pixels.
void Renderer::Parts::ShowPlain(const Frame& f, Sight& sight) {
  const float rests = sight.resting.Strength();
  sight.moving.Next(f.toClip, Backdrop::SizeFor(f.shown));
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_ALWAYS);
  if (rests < 1) {
    sight.moving.Use(shaders, sight.resting, sight.picture.Depth());
    FillScreen();
  }
  if (rests > 0) ShowTogether(sight, rests);
  glDepthFunc(GL_LEQUAL);
  glFlush();  // a software renderer colours it while the corners of what moves are still coming
}

void Renderer::Parts::ShowTogether(const Sight& sight, float share) {
  BlendIn(share);
  sight.resting.UseTogether(shaders, sight.picture.Depth());
  FillScreen();
  glDisable(GL_BLEND);
}

// What moves is drawn in all pixels of the screen, before whatever shows what stands still. Edges have stairs
// where it has one sample for each pixel, and in the `rough` part.
void Renderer::Parts::FinishPlain(const Frame& f, Sight& sight, const Rect& rough) {
  DrawLively(f, "#define SOFT_SHADOWS\n");
  PictureTiles tiles(sight.moving.Newest().Size());
  tiles.Mark(rough);
  for (const Rect& part : lively.PartsOf(f.world, f.shot.eye, f.Aspect())) tiles.Mark(part);
  sight.toFinish = {tiles.Find(true), tiles.Find(false)};
  ShowFinished(f, sight);
}

void Renderer::Parts::ShowFinished(const Frame& f, Sight& sight) {
  const gl::Framebuffer& frame = sight.moving.Newest();
  const bool fits = f.corner == IVec2(0) && f.shown == frame.Size();
  if (!fits && sight.enlarged.Size() != frame.Size())
    sight.enlarged = gl::Framebuffer(frame.Size(), gl::Format::Rgba8);
  fits ? f.BindTarget() : sight.enlarged.Bind();
  frame.Color().Bind(Shaders::Own);
  const auto finish = [&](std::string_view program, const std::vector<PicturePart>& parts) {
    shaders.UseOnScreen(program, "#define FRAME\n").Set("source", Shaders::Own);
    for (const PicturePart& part : parts) {
      const OnlyPart only(part);
      FillScreen();
    }
  };
  finish("smooth", sight.toFinish.rough);
  finish("copy", sight.toFinish.smooth);
  if (!fits) Show(f, sight.enlarged);
}

// How open each place lies, by the depth of a picture.
void Renderer::Parts::FindCorners(const Frame& f, const gl::Texture& depth, const gl::Framebuffer& open) {
  open.Bind();
  const gl::Program& occlusion = shaders.UseOnScreen("occlusion", f.high ? "" : "#define SAMPLES 4\n");
  depth.Bind(Shaders::Own);
  occlusion.Set("depthMap", Shaders::Own);
  occlusion.Set("fromClip", glm::inverse(f.toClip));
  FillScreen();
}

// With shade in corners, and a glow round what is bright.
void Renderer::Parts::FinishFine(const Frame& f, Sight& sight) {
  FindCorners(f, sight.resolved.Depth(), sight.open);
  glow.Apply(shaders, sight.resolved.Color(), kGlowPasses);
  ShowLight(f, sight);
}

void Renderer::Parts::ShowLight(const Frame& f, const Sight& sight) {
  f.BindTarget();
  const gl::Program& finish =
      shaders.UseOnScreen("finish", sight.purpose.isBackdrop ? "#define BACKDROP\n" : "");
  sight.resolved.Color().Bind(Shaders::Own);
  sight.open.Color().Bind(Shaders::Own + 1);
  glow.Result().Bind(Shaders::Own + 2);
  if (sight.purpose.isBackdrop) sight.resolved.Second().Bind(Shaders::Own + 3);
  finish.Set("lightMap", Shaders::Own);
  finish.Set("openMap", Shaders::Own + 1);
  finish.Set("glowMap", Shaders::Own + 2);
  finish.Set("shadeMap", Shaders::Own + 3);
  finish.Set("bloom", f.shot.ambience.bloom);
  FillScreen();
}

void Renderer::Parts::DrawOutlines(const Frame& f, const Sight& sight) {
  outlined.Gather(f.world, f.toClip, f.shot.eye,
                  {.which = Which::Lively,
                   .layers = f.shot.layers,
                   .detail = f.high ? 1 : kPlainDetail,
                   .outlinedOnly = true});
  if (outlined.Count() == 0) return;
  Share(f, sight, Vec2(0));
  // Only round the things: each pixel looks at many others, and a large mask takes long to make.
  const Vec2 size(f.shown);
  const float reach = size.y * kOutline, margin = 2 * reach + 3;
  IVec2 low = f.shown, high(0);
  for (const Rect& part : outlined.PartsOf(f.world, f.shot.eye, size.x / size.y)) {
    low = glm::min(low, glm::max(IVec2(Vec2(part.x, part.y) * size - margin), IVec2(0)));
    high = glm::max(high, glm::min(IVec2(Vec2(part.Right(), part.Top()) * size + margin), f.shown));
  }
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
