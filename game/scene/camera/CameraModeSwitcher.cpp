/*
 * Runs two cameras on one object, and updates the active one only while it is in charge. A toggle
 * takes charge from the old mode, hands its centre and distance to the new one, and lets a tween
 * move the object meanwhile. When the tween ends, the new mode is put in charge. How far the blend
 * has come is kept, so a toggle halfway turns back from there.
 */
#include "game/scene/camera/CameraModeSwitcher.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "game/scene/camera/Inputs.h"

namespace game {

WIDGET(ActionButton)

using CameraEvents::Action;

void CameraModeSwitcher::Awake() {
  // Read before a blend narrows the lens, as each blend mixes towards this value.
  fieldOfView_ = object->Get<Camera>()->fieldOfView;
  ortho_->Init(*object, area_);
  perspective_.Init(*object, area_);
  blended_ = orthoMode_ ? 0 : 1;
  HandOver();
  subscriptions_ += Subscribe<CameraEvents::OnRequestButtonAction>([this](const auto& request) {
    if (request.action == Action::SwitchPerspective ||
        (request.action == Action::ForcePerspectiveMode && orthoMode_))
      TogglePerspective();
  });
}

void CameraModeSwitcher::Update() {
  if (Inputs::ChangePlanMode()) TogglePerspective();
  if (Active().isInCharge) Active().Update(Run::Get<Clock>().FrameTime());
}

void CameraModeSwitcher::TogglePerspective() {
  const CameraBase::Pose from = Active().GetPose();
  Active().isInCharge = false;
  orthoMode_ = !orthoMode_;
  // Pitch and yaw stay those of the mode that takes over.
  Active().SetPose({from.center, Active().GetPose().pitch, Active().GetPose().yaw, from.distance});
  Publish(CameraEvents::OnBeforeSwitchPerspective{orthoMode_});
  blend_.Kill();
  blend_ =
      Tween::Value<float>(this, blended_, orthoMode_ ? 0 : 1, 1, [this](const float& now) { Blend(now); },
                          {.ease = Ease::InOutCubic, .onComplete = [this] { HandOver(); }});
}

// A narrower lens from further away shows as much, with less and less perspective.
void CameraModeSwitcher::Blend(float perspective) {
  constexpr float kNarrowest = 8;  // degrees; beyond that the ground would leave the camera's reach
  blended_ = perspective;
  Camera& camera = *object->Get<Camera>();
  camera.orthographic = false;
  camera.fieldOfView = glm::mix(kNarrowest, fieldOfView_, perspective);
  const float seen = glm::mix(
      ortho_->Size(), perspective_.FinalDistance() * std::tan(glm::radians(fieldOfView_ / 2)), perspective);
  CameraBase::Pose pose = ortho_->GetPose().Towards(perspective_.GetPose(), perspective);
  // Half the height that is seen, over the tangent of half the lens: 12 units at 8 degrees need
  // about 172 units. The mixed distance is replaced, since it means something else in each mode.
  pose.distance = seen / std::tan(glm::radians(camera.fieldOfView / 2));
  object->SetPosition(pose.Position());
  object->SetRotation(pose.Rotation());
}

void CameraModeSwitcher::HandOver() {
  ortho_->isInCharge = orthoMode_;
  perspective_.isInCharge = !orthoMode_;
  Active().SetPose(Active().GetPose());
  // Told last, when the new mode is already in charge. Awake comes through here too, so listeners
  // also hear of the first mode.
  Publish(CameraEvents::OnAfterSwitchPerspective{orthoMode_});
}

void ActionButton::Start() {
  object->Get<Button>()->onClick.Add([this] { Publish(CameraEvents::OnRequestButtonAction{action}); });
}

}  // namespace game
