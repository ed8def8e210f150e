#include "game/minigames/hub/island/IsLandTask3DArrow.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/art/ModelView.h"
#include "game/scene/PlayerControlsMouse.h"

namespace game {

void IsLandTask3DArrow::Create(const Object& target) {
  constexpr float kAboveMiddle = 2.2f, kBob = 0.5f, kSeconds = 0.5f;
  const auto* body = target.GetInChildren<BoxCollider>();
  const float height = body ? body->Center().y * kAboveMiddle : 0;
  Object* arrow = ModelView::Make("guide_marker", Run::Get<World>().Find("ArrowParent"));
  arrow->name = "IsLandArrow";
  arrow->SetPosition(target.ToWorld({0, height, 0}));
  arrow->Add<IsLandTask3DArrow>();
  Tween::Move(arrow, arrow->LocalPosition() + Vec3(0, kBob, 0), kSeconds,
              {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void IsLandTask3DArrow::Awake() {
  auto& pointer = Run::Get<PlayerControlsMouse>();
  taps_ += pointer.onClick.Subscribe([this](Vec3) { object->Destroy(); });
  taps_ += pointer.onUIClick.Subscribe([this](Vec2) { object->Destroy(); });
}

}  // namespace game
