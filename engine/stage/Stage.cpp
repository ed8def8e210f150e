#include "engine/stage/Stage.h"

#include "engine/core/Clock.h"
#include "engine/core/HiddenWork.h"
#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Input.h"
#include "engine/platform/Window.h"
#include "engine/stage/Accent.h"
#include "engine/stage/Camera.h"
#include "engine/stage/LastBlur.h"

namespace engine {

namespace {

// Seconds between pictures that nobody sees sharply, and how long the hand must have rested before a new one:
// whoever scrolls a list would feel each of them.
constexpr double kBlurredInterval = 0.1, kHandRests = 1.5;
// Where each picture holds everything up there is one as the hand comes to rest, and then one now and then.
constexpr double kPlainInterval = 10;
// Behind a window that opens early, an island may still be filling: so many things that have come or gone are
// seen that soon, whatever the hand does.
constexpr int kMany = 10;
constexpr double kFillingInterval = 0.4;
constexpr int kBlurPasses = 2;         // out of focus, but still to be recognised
constexpr float kBlurredScale = 0.5f;  // of the usual number of pixels, each way
constexpr float kUsualDistance = 60;

// How far away the ground in the middle of the picture is.
float DistanceToGround(const Eye& eye) {
  const float fall = -eye.Forward().y;
  return fall > 0.05f ? std::clamp(eye.position.y / fall, 0.f, eye.farthest) : kUsualDistance;
}

// Fills the world's lists with what this camera sees.
void ShowAccents(const std::vector<Accent*>& accents, const Camera& camera, RenderWorld& world) {
  world.lamps.clear();
  world.lines.clear();
  world.marks.clear();
  world.dots.clear();
  for (const Accent* accent : accents)
    if (camera.layers >> accent->object->layer & 1) accent->Show(world);
}

// For a picture that will be blurred: nobody sees there how coarse it is.
void DrawCoarsely(RenderWorld& world, Shot shot, gl::Framebuffer& target) {
  Renderer& renderer = Run::Get<Renderer>();
  const Quality usual = renderer.GetQuality();
  Quality coarse = usual;
  coarse.scale = usual.ScaleFor(target.Size()) * kBlurredScale;
  coarse.growsFine = false;
  renderer.SetQuality(coarse);
  shot.viewport = {0, 0, 1, 1};
  renderer.Draw(world, shot, target);
  renderer.SetQuality(usual);
}

}  // namespace

bool Stage::IsReady() const {
  const Window& window = Run::Get<Window>();
  return !window.IsOpen() || std::ranges::all_of(cameras_, [&](const Camera* camera) {
    const IVec2 size = Vec2(window.Size()) * camera->viewport.Size();
    return Run::Get<Renderer>().HasMeshes(world, ShotOf(*camera), glm::max(size, IVec2(1)));
  });
}

bool Stage::Draw(gl::Framebuffer& target) {
  if (Run::Get<HiddenWork>().HidesScene()) {
    ForgetStill();  // another place may come into view
    Run::Get<Renderer>().Forget();
    return false;
  }
  for (const Camera* camera : cameras_) Draw(*camera, target);
  return !cameras_.empty();
}

void Stage::Draw(const Camera& camera, gl::Framebuffer& target) {
  ShowAccents(accents_, camera, world);
  if (&camera == MainCamera()) {
    const IVec2 size = Vec2(target.Size()) * camera.viewport.Size() + 0.5f;
    if (blurred || holdsStill) {
      // Each picture behind closed clouds is finer than the one before.
      const bool getsFiner = Run::Get<HiddenWork>().isHidden && !blurred;
      if (!std::exchange(hasStill_, true) || getsFiner) MakeStill(camera, size, getsFiner);
      if (blurred || (blursSoon && blurredAt_ < 0)) MakeBlurred(camera, size);
      return (blurred ? blurred_ : still_)
          .CopyTo(target, Vec2(camera.viewport.x, camera.viewport.y) * Vec2(target.Size()) + 0.5f, size);
    }
    ForgetStill();
  }
  Run::Get<Renderer>().Draw(world, ShotOf(camera), target);
}

void Stage::Refine(gl::Framebuffer& target, const std::function<double()>& secondsLeft) {
  const Camera* camera = MainCamera();
  if (!camera || isCrossed || Run::Get<HiddenWork>().isHidden) return;
  // Behind a window, too, while the hand rests: the island is sharp as soon as that closes.
  if (blurred && Run::Get<Clock>().UnscaledTime() < handRestsAt_) return;
  ShowAccents(accents_, *camera, world);  // another camera may have drawn since
  Run::Get<Renderer>().Refine(world, ShotOf(*camera), target, secondsLeft);
}

Object* Stage::Touched(Vec2 windowPoint) const {
  const Camera* camera = MainCamera();
  if (!camera || !camera->takesPointers) return nullptr;
  const RayHit hit = Run::Get<Physics>().Cast(camera->RayThrough(windowPoint), {.layers = camera->layers});
  return hit ? hit.collider->object : nullptr;
}

Shot Stage::ShotOf(const Camera& camera) const {
  const Eye eye = camera.GetEye();
  return {.eye = eye,
          .ambience = camera.light.value_or(ambience),
          .viewport = camera.viewport,
          .middle = DistanceToGround(eye),
          .time = Run::Get<Clock>().Time(),
          .layers = camera.layers,
          .background = camera.background};
}

void Stage::ForgetStill() {
  hasStill_ = false;
  blurredAt_ = -1;
}

void Stage::MakeStill(const Camera& camera, IVec2 size, bool anew) {
  if (still_.Size() != size) still_ = gl::Framebuffer(size, gl::Format::Rgba8);
  Shot shot = ShotOf(camera);
  shot.viewport = {0, 0, 1, 1};
  Renderer& renderer = Run::Get<Renderer>();
  if (anew || !renderer.Repeat(world, shot, still_)) renderer.Draw(world, shot, still_);
}

void Stage::MakeBlurred(const Camera& camera, IVec2 size) {
  const double now = Run::Get<Clock>().UnscaledTime();
  if (!Run::Get<Input>().Events().empty()) handRestsAt_ = now + kHandRests;
  const Eye eye = camera.GetEye();
  Renderer& renderer = Run::Get<Renderer>();
  const bool hasTurned = eye.position != blurredFrom_.position || eye.rotation != blurredFrom_.rotation;
  const bool isStill = !hasTurned && blurredAt_ >= handRestsAt_;
  const double lasts =
      isStill && renderer.GetQuality().tier == Quality::Tier::Plain ? kPlainInterval : kBlurredInterval;
  const int things = world.InstanceCount();
  const bool isFilling = std::abs(things - blurredThings_) >= kMany && now - blurredAt_ >= kFillingInterval;
  const bool isDue = isFilling || ((hasTurned || now >= handRestsAt_) && now - blurredAt_ >= lasts);
  const bool isFirst = blurredAt_ < 0;
  if (blurred_.Size() != size || isFirst || (isDue && !isCrossed)) {
    if (blurred_.Size() != size) blurred_ = gl::Framebuffer(size, gl::Format::Rgba8);
    blurredAt_ = now;
    blurredFrom_ = eye;
    blurredThings_ = things;
    // The player waits for the window that comes over it: the sharp picture is there already.
    if (isFirst)
      still_.CopyTo(blurred_);
    else
      DrawCoarsely(world, ShotOf(camera), blurred_);
    if (onBlur) onBlur(blurred_);
    renderer.Blur(blurred_, kBlurPasses);
    Run::Get<LastBlur>().picture = &blurred_;
  }
}

}  // namespace engine
