#include "game/minigames/hub/island/IsLandTask3DArrow.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/art/ModelView.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/CameraBase.h"

namespace game {

void IsLandTask3DArrow::Create(const Object& target) {
  // Seen from above, an arrow that hangs higher points at what lies behind.
  constexpr float kAbove = 0.1f, kBob = 0.5f, kSeconds = 0.5f;
  const auto* body = target.GetInChildren<BoxCollider>();
  // A pier reaches far from where it stands.
  Vec3 place = target.ToWorld(body ? body->Center() : Vec3(0));
  place.y = GetBoundsRecursive(target).max.y + kAbove;  // a scaffold is higher than what it stands round
  Object* arrow = ModelView::Make("guide_marker", Run::Get<World>().Find("ArrowParent"));
  arrow->name = "IsLandArrow";
  arrow->SetPosition(place);
  arrow->Add<IsLandTask3DArrow>();
  Tween::Move(arrow, arrow->LocalPosition() + Vec3(0, kBob, 0), kSeconds,
              {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void IsLandTask3DArrow::Awake() {
  auto& pointer = Run::Get<PlayerControlsMouse>();
  // The scene may hear only after it of the quick tap that brought it.
  const auto go = [this, born = Run::Get<Clock>().Frame()] {
    if (Run::Get<Clock>().Frame() != born) object->Destroy();
  };
  taps_ += pointer.onClick.Subscribe([go](Vec3) { go(); });
  taps_ += pointer.onUIClick.Subscribe([go](Vec2) { go(); });
}

}  // namespace game
