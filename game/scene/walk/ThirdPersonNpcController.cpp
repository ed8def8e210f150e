/*
 * Walks a figure over a WalkGround and keeps a camera behind it. OpenCam starts a walk: it reads
 * the ground, picks a bare spot in open view, turns the camera and drops the figure there, with
 * walking switched off until it lands. From then on the mover turns input and gravity into steps,
 * while CamController circles by the drags it hears on the event bus and tells the mover which way
 * is forward. CloseCam undoes this and may be called when no walk is on.
 */
#include "game/scene/walk/ThirdPersonNpcController.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"

namespace game {
namespace {

// Units and seconds
constexpr float kSpeed = 5.5f, kJumpSpeed = 8.5f, kGravity = 24, kTurning = 14;
constexpr float kRadius = 0.35f, kStepHeight = 0.3f;
// A frame of 0.3 seconds counts as 0.1, so the figure moves 0.55 units instead of 1.65.
constexpr float kLongestFrame = 0.1f;  // no step crosses a whole cell
constexpr float kDropHeight = 10, kDropSeconds = 1;
constexpr std::string_view kLookingAround = "0", kWalking = "1";  // poses of Person.clips

constexpr float kFieldOfView = 42, kPitch = 27, kDistance = 14;
constexpr Vec3 kHead(0, 1.5f, 0), kBack(0, 0, -1);
constexpr Vec2 kPitchMinMax(12, 65);
constexpr float kDegreesAPixel = 0.2f;

// By something that was built there.
bool IsHidden(Vec3 place, Vec3 eye) {
  std::vector<RayHit> hits;
  // The ray ends at the eye, so what stands behind the camera doesn't count.
  Run::Get<Physics>().CastAll({place, glm::normalize(eye - place)}, hits,
                              {.farthest = glm::distance(eye, place)});
  return std::ranges::any_of(
      hits, [](const RayHit& hit) { return hit.collider->object->Get<Construction>() != nullptr; });
}

float FrameSeconds() { return std::min(Run::Get<Clock>().FrameTime(), kLongestFrame); }

}  // namespace

// --- Walking ---

void ThirdPersonNpcMoveController::Jump() {
  // Tests and clears the flag at once: a second press in the air does nothing until Update finds
  // the ground again.
  if (Enabled() && std::exchange(isOnGround_, false)) rise_ = kJumpSpeed;
}

// Each way by itself, so that the figure slides along a wall.
void ThirdPersonNpcMoveController::Walk(Vec3 step, Vec3& place) const {
  for (const Vec3 part : {Vec3(step.x, 0, 0), Vec3(0, 0, step.z)}) {
    // Ground up to 0.3 above the feet is stepped onto, and a way down has no limit. The z part is
    // tried from where the x part ended. In mid-jump the feet are higher, so higher things can be
    // reached.
    if (ground.HeightAround(place + part, kRadius) <= place.y + kStepHeight) place += part;
  }
}

void ThirdPersonNpcMoveController::Update() {
  const float seconds = FrameSeconds(), push = glm::length(input_);
  Vec3 place = object->Position();
  if (push > 0) {
    // A push longer than 1 is cut to 1, so two keys at once, (1, 1), give about (0.71, 0.71) and
    // no extra speed. A shorter push walks more slowly.
    const Vec3 way = FromEuler({0, viewYaw, 0}) * Vec3(input_.x, 0, input_.y) / std::max(push, 1.f);
    Walk(way * kSpeed * seconds, place);
    const Quat facing = FromEuler({0, glm::degrees(std::atan2(way.x, way.z)), 0});
    // Covers a share of the remaining turn, about 0.23 at 60 frames a second. At 0.1 seconds it
    // would be 1.4, hence the limit of 1.
    object->SetRotation(glm::slerp(object->Rotation(), facing, std::min(kTurning * seconds, 1.f)));
  }

  // Where the ground round the figure is far higher, as at a wall, it is lifted by one step at
  // most, not put on top.
  const float floor = std::min(ground.HeightAround(place, kRadius), place.y + kStepHeight);
  // Taking off half of this frame's loss of speed gives the exact height under steady gravity,
  // whatever the frame rate. A jump rises 8.5 * 8.5 / 48, about 1.5 units.
  place.y += (rise_ - kGravity * seconds / 2) * seconds;
  rise_ -= kGravity * seconds;
  // On level ground gravity pulls the feet just below the floor and they are put back, so this
  // stays true. Past an edge it turns false, and Jump is refused.
  isOnGround_ = place.y <= floor;
  if (isOnGround_) {
    place.y = floor;
    rise_ = 0;
  }
  object->SetPosition(place);

  const std::string_view clip = push > 0 ? kWalking : kLookingAround;
  if (auto* animator = object->Get<Animator>(); animator && animator->Playing() != clip)
    animator->Play(clip, {.fade = 0.15f});
}

// --- The camera ---

void CamController::OnEnable() {
  yaw_ = Run::Get<CameraPerspective>().PitchAndYaw().y;
  pitch_ = kPitch;
  if (Camera* camera = Run::Get<Stage>().MainCamera())
    usualFieldOfView_ = std::exchange(camera->fieldOfView, kFieldOfView);
  subscriptions_ += Run::Get<TheCamera>().SetCameraStatic();
  subscriptions_ += Subscribe<CamMovePosData>([this](const CamMovePosData& drag) {
    yaw_ += drag.pos.x * kDegreesAPixel;
    // From 27 degrees, a drag of 100 pixels in y asks for 7 and gets 12.
    pitch_ = std::clamp(pitch_ - drag.pos.y * kDegreesAPixel, kPitchMinMax.x, kPitchMinMax.y);
  });
}

// The touch camera goes back to its own pose as soon as it is free.
void CamController::OnDisable() {
  subscriptions_.End();
  seeThrough_.End();
  if (Camera* camera = Run::Get<Stage>().MainCamera()) camera->fieldOfView = usualFieldOfView_;
}

Quat CamController::Turn() const { return FromEuler({pitch_, yaw_, 0}); }

bool CamController::HasOpenView(Vec3 place) const {
  constexpr float kBody = 0.5f;
  // Three parallel lines are tested, through the middle of the body and half a unit to either
  // side.
  const Vec3 aside = FromEuler({0, yaw_, 0}) * Vec3(kBody, 0, 0), way = Turn() * kBack * kDistance;
  // Crowns of trees reach out of their cells.
  for (const float side : {-1.f, 0.f, 1.f})
    if (const Vec3 body = place + kHead + aside * side; IsHidden(body, body + way)) return false;
  return true;
}

int CamController::InTheWay(Vec3 place) const {
  const Vec3 eye = place + kHead + Turn() * kBack * kDistance;
  int hidden = 0;
  // Fifteen places, from level with the figure to 8 units nearer the camera, so the result runs
  // from 0 to 15.
  for (const float x : {-6.f, -3.f, 0.f, 3.f, 6.f})
    for (const float z : {-8.f, -4.f, 0.f})
      hidden += IsHidden(place + FromEuler({0, yaw_, 0}) * Vec3(x, kHead.y, z), eye);
  return hidden;
}

void CamController::FindView(Vec3 place) {
  float freest = yaw_;
  int least = InTheWay(place);
  for (const float turn : {45.f, -45.f, 90.f, -90.f, 135.f, -135.f, 180.f}) {
    // InTheWay and HasOpenView read yaw_, so each turn is tried on by setting it and then put
    // back.
    const float before = std::exchange(yaw_, yaw_ + turn);
    // Only a strictly better view wins, and smaller turns come first: with 4 hidden now and 2 at
    // both 45 and 90 degrees, it turns by 45.
    if (const int hidden = InTheWay(place); hidden < least && HasOpenView(place))
      least = hidden, freest = yaw_;
    yaw_ = before;
  }
  yaw_ = freest;
}

void CamController::LateUpdate() {
  Object* camera = Run::Get<TheCamera>().GetCamera();
  if (!camera) return;
  auto* figure = object->Get<ThirdPersonNpcMoveController>();
  figure->viewYaw = yaw_;
  Vec3 feet = object->Position();
  if (!figure->Enabled())
    feet.y = figure->ground.HeightAround(feet, kRadius);  // who comes down lands in view
  camera->SetPosition(feet + kHead + Turn() * kBack * kDistance);
  camera->SetRotation(Turn());
  seeThrough_.Reveal(*object);
}

// --- Coming and going ---

void ThirdPersonNpcController::Awake() { object->Add<ThirdPersonNpcMoveController>(); }

void ThirdPersonNpcController::OpenCam() {
  // Ends a walk that is still on, so that no second CamController is added.
  CloseCam();
  Move().ground = WalkGround::OfHome();
  Move().SetEnabled(false);
  // Added before the search, because HasOpenView needs the yaw and pitch that its OnEnable sets.
  auto* camera = object->Add<CamController>();
  const Vec3 place = Move().ground.NearestBare(Run::Get<TheCamera>().ViewCenter(),
                                               [&](Vec3 cell) { return camera->HasOpenView(cell); });
  camera->FindView(place);
  object->SetPosition(place + Vec3(0, kDropHeight, 0));
  landing_ = Tween::MoveInWorld(object, place, kDropSeconds,
                                {.ease = Ease::OutQuad, .onComplete = [this] { Move().SetEnabled(true); }});
  Run::Get<TheCamera>().target = object;
}

void ThirdPersonNpcController::CloseCam() {
  // A drop still under way would go on moving the figure.
  landing_.Kill();
  Run::Get<TheCamera>().target = nullptr;
  // The mover keeps its last input, which would otherwise carry over into the next walk.
  Move().SetInputHorizontalVertical(Vec2(0));
  if (auto* camera = object->Get<CamController>()) object->Remove(camera);
}

}  // namespace game
