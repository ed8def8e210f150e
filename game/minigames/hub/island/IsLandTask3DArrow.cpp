#include "game/minigames/hub/island/IsLandTask3DArrow.h"

#include "engine/animation/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelView.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/scene/camera/CameraBase.h"
#include "game/ui/UIUtil.h"

namespace game {

void IsLandTask3DArrow::Create(const Object& target) {
  constexpr float kAbove = 0.1f, kBob = 0.5f, kSeconds = 0.5f;
  const auto* body = target.GetInChildren<BoxCollider>();
  // A pier reaches far from where it stands.
  Vec3 place = target.ToWorld(body ? body->Center() : Vec3(0));
  const float top = GetBoundsRecursive(target).max.y + kAbove;
  const auto* thing = target.Get<IslandConstruction>();
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (thing && thing->HasScaffold() && camera) {
    // Above its rails or mast the arrow would be seen before what lies behind: it hangs between the repair's
    // middle and the eye.
    const Vec3 ahead = camera->object->Forward();
    place += ahead * ((top - place.y) / std::min(ahead.y, -0.3f));
  } else {
    place.y = top;
  }
  Object* arrow = ModelView::Make("guide_marker", Run::Get<World>().Find("ArrowParent"));
  arrow->name = "IsLandArrow";
  arrow->SetPosition(place);
  arrow->Add<IsLandTask3DArrow>();
  Tween::Move(arrow, arrow->LocalPosition() + Vec3(0, kBob, 0), kSeconds,
              {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void IsLandTask3DArrow::Update() {
  // A quick tap that has brought it in this frame isn't the next one.
  if (UIUtil::WasPressed() && Run::Get<Clock>().Frame() != born_) object->Destroy();
}

}  // namespace game
