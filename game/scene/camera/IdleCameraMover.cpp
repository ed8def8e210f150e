#include "game/scene/camera/IdleCameraMover.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Seen.h"
#include "game/scene/Attention.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"

namespace game {
namespace {

constexpr float kTurnBackSeconds = 0.15f;  // until a third of the way is left
constexpr float kMaxAngle = 15, kSwaySeconds = 60;

// To one side, over to the other, and back. There it stays: a view that rests is the finest that there is.
float OffsetAfter(float seconds) {
  return kMaxAngle * std::sin(glm::two_pi<float>() * std::min(seconds / kSwaySeconds, 1.f));
}

// Also in the frame in which the finger goes: what it has tapped is looked for after this.
bool IsTapping(const Input& input) {
  return input.IsTouched() || std::ranges::any_of(input.Events(), &InputEvent::IsRelease);
}

}  // namespace

bool IdleCameraMover::IsCanIdleRotate() {
  return Run::Get<Attention>().IsFreeFor(Interruption::Detour) && !Run::Get<CameraPerspective>().disableMoves;
}

void IdleCameraMover::StopIdleRotate() {
  if (idleSeconds_ > idleTimeThreshold) Run::Get<Seen>().Wake();
  idleSeconds_ = 0;
  screen_.End();
}

void IdleCameraMover::TurnBack() {
  if (!originalRotation_) return;
  auto& camera = Run::Get<CameraPerspective>();
  const bool isTurnedByOthers =
      glm::distance(camera.PitchAndYaw(), *originalRotation_ + Vec2(0, offset_)) > 0.1f;
  offset_ *= std::exp(-Run::Get<Clock>().FrameTime() / kTurnBackSeconds);
  if (std::abs(offset_) < 0.05f) offset_ = 0;
  if (!isTurnedByOthers) camera.RotaryCamera(originalRotation_->x, originalRotation_->y + offset_, true);
  if (isTurnedByOthers || offset_ == 0) originalRotation_.reset();
}

void IdleCameraMover::Update() {
  const Input& input = Run::Get<Input>();
  const bool isUsed = !input.Events().empty() || input.IsTouched();
  hasPlayed_ |= isUsed;
  const bool isLeftAlone = !isUsed && hasPlayed_ && IsCanIdleRotate();
  if (!isLeftAlone) StopIdleRotate();
  if (idleSeconds_ <= idleTimeThreshold && !IsTapping(input)) TurnBack();
  if (!isLeftAlone) return;
  idleSeconds_ += Run::Get<Clock>().FrameTime();
  if (idleSeconds_ <= idleTimeThreshold) return;

  auto& camera = Run::Get<CameraPerspective>();
  if (!originalRotation_) {
    originalRotation_ = camera.PitchAndYaw();
    screen_ += Run::Get<TheUI>().CameraMovePlayerUIAmin();
    // The buttons are back before the press that wakes them looks for what it meets.
    screen_ += Run::Get<Pointers>().beforePress.Subscribe([this] {
      StopIdleRotate();
      Run::Get<TheUI>().PlayerUISetTriggerEnd();
    });
  }
  offset_ = OffsetAfter(idleSeconds_ - idleTimeThreshold);
  camera.RotaryCamera(originalRotation_->x, originalRotation_->y + offset_, true);
}

}  // namespace game
