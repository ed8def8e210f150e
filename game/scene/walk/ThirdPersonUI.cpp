/*
 * Runs the walk for as long as its panel is shown. OnEnable fetches the figure, starts its camera
 * and takes holds on the screen and on clicks; Update passes stick and keys to the figure; Close
 * gives everything back and hides the panel. The exit button and the back action reach Close
 * through the clouds. SlidingPanel knows nothing of the camera: it publishes its drags, and
 * CamController listens.
 */
#include "game/scene/walk/ThirdPersonUI.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/walk/ThirdPersonModule.h"
#include "game/scene/walk/ThirdPersonNpcController.h"
#include "game/shell/GameManager.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"

namespace game {

WIDGET(JoystickController)
WIDGET(SlidingPanel)
VIEW(ThirdPersonUI, View)

namespace {

constexpr float kDeadZone = 0.12f;
constexpr float kKnobReach = 0.32f;  // of the stick's width

Vec2 KeyboardWay(const Input& input) {
  // Opposite keys cancel out, since each counts as 1 or 0.
  const auto held = [&](Key letter, Key arrow) { return float(input.IsHeld(letter) || input.IsHeld(arrow)); };
  return {held(Key::D, Key::Right) - held(Key::A, Key::Left),
          held(Key::W, Key::Up) - held(Key::S, Key::Down)};
}

}  // namespace

// --- The stick ---

void JoystickController::OnDrag(const PointerEvent& event) {
  const Rect area = Box::Of(object)->OnScreen();
  // On a stick 200 pixels wide the reach is 64: a finger 32 to the right gives 0.5, one 128 to the
  // right gives 2, which is cut to 1 below.
  const Vec2 way = (event.position - area.Center()) / (area.Size().x * kKnobReach);
  const float length = glm::length(way);
  Set(length < kDeadZone ? Vec2(0) : way / std::max(length, 1.f));
}

void JoystickController::Set(Vec2 value) {
  value_ = value;
  // The same reach in the stick's own units, so that the knob follows the finger up to its limit.
  if (knob) Box::Of(knob)->SetPosition(value * Box::Of(object)->Size().x * kKnobReach);
}

// --- Looking around ---

void SlidingPanel::OnBeginDrag(const PointerEvent& event) {
  if (!pointer_) pointer_ = event.pointer;
}

void SlidingPanel::OnDrag(const PointerEvent& event) {
  // A second finger stays without effect even after the first has let go, until it begins a drag
  // of its own.
  if (pointer_ == event.pointer) Publish(CamMovePosData{event.delta});
}

void SlidingPanel::OnEndDrag(const PointerEvent& event) {
  if (pointer_ == event.pointer) pointer_.reset();
}

// --- The panel ---

void ThirdPersonUI::Awake() {
  jumpButton->onPointDown.Add([this] { JumpButtonDown(); });
  exitButton->onClick.Add([this] { GoHome(); });
}

void ThirdPersonUI::OnEnable() {
  avatar_ = GameManager::ThirdPersonModule().ThirdPersonNpc();
  // Nothing has been taken yet; Update finds no figure and closes the panel.
  if (!avatar_) return;
  avatar_->OpenCam();
  Run::Get<OpenThings>().Add(*object, {.onBack = [this] { GoHome(); }, .isPlace = true});
  subscriptions_ += Run::Get<TheUI>().EditModeShow();
  subscriptions_ += Run::Get<PlayerControlsMouse>().clicksBlocked.Take();
  GameManager::BubbleModule().DisableAllBuildingBubbleObject();
}

void ThirdPersonUI::GoHome() {
  // The panel may be gone when the clouds call back, so the Ref is tested first.
  Forget(Run::Get<CloudMaskUI>().Pass([self = Ref(this)] {
    if (self) self->Close();
  }));
}

void ThirdPersonUI::Close() {
  if (avatar_) avatar_->CloseCam();
  avatar_ = nullptr;
  // Gives back the room on the screen and the blocked clicks, also when the figure is already
  // gone.
  subscriptions_.End();
  GameManager::ThirdPersonModule().ThirdPersonNpcHide();
  GameManager::BubbleModule().RecoverAllBuildingBubbleObject();
  object->SetActive(false);
}

void ThirdPersonUI::JumpButtonDown() {
  if (avatar_) avatar_->Move().Jump();
}

void ThirdPersonUI::Update() {
  if (!avatar_) return Close();  // it has gone with the island
  // Zero has to be set, not just left unsent: the mover keeps its last input and would walk on
  // behind the dialog.
  if (GameManager::UIModule().HasDialogOpen()) return avatar_->Move().SetInputHorizontalVertical(Vec2(0));
  const Input& input = Run::Get<Input>();
  // Stick and keys together may exceed 1; the mover shortens the sum.
  avatar_->Move().SetInputHorizontalVertical(joystick->Value() + KeyboardWay(input));
  if (input.WasPressed(Key::Space)) JumpButtonDown();
}

}  // namespace game
