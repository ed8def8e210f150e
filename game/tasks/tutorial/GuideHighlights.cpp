/*
 * Adds and removes the components that make an object blink, swell or shine. What has to be undone
 * is kept on the object itself, as a GuidePulse, a SetGameObjMat or a child named GuideShine, so
 * the Resume functions find it there and need no list of their own. Focusing an interface object
 * combines swelling and shine, and its Resume reads the size to return to from the pulse.
 */
#include "game/tasks/tutorial/GuideHighlights.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/SetGameObjMat.h"
#include "game/ui/general/Shine.h"

namespace game {
namespace {

// Remembers the size that its object had, so that several can swell at once.
class GuidePulse : public Component {
 public:
  void Begin(float from, float to) {
    pulse_.Kill();
    // Zero means not yet taken. The size is read before the first change and not again, so a
    // restart in the middle of a swell doesn't take the swollen size for the real one.
    if (rest_ == Vec3(0)) rest_ = object->LocalScale();
    object->SetLocalScale(from);
    pulse_ = Tween::Scale(object, to, 0.6f, {.loops = Tween::kForever, .alternate = true, .unscaled = true});
  }
  // The endless tween writes to the object's scale, so it must not outlive the component.
  void OnDestroy() override { pulse_.Kill(); }
  Vec3 Rest() const { return rest_; }

 private:
  Tween pulse_;
  Vec3 rest_{0};
};

bool IsFarmObject(const Object& object) { return object.Get<Plant>() || object.Get<Soil>(); }

}  // namespace

void GuideHighlights::SetGuideObjBlink(Object& object) {
  if (IsFarmObject(object)) return;
  const auto* building = object.Get<Selectable>();
  if (building && building->IsBuildingState() != BuildState::InBuilding)
    return object.GetOrAdd<BuildPerformance>()->IsStartChangerColor(true);
  auto* blink = object.GetOrAdd<SetGameObjMat>();
  blink->SetTargetMat({1, 1, 1, 0.5f});
  blink->StartUpdate(true, 1, 0, 1);
}

void GuideHighlights::ResumeGuideObjBlink(Object& object) {
  if (IsFarmObject(object)) return;
  // Both ways of blinking are undone, as the building's state may have changed since the blinking
  // began.
  if (auto* looks = object.Get<BuildPerformance>()) looks->IsStartChangerColor(false);
  if (auto* blink = object.Get<SetGameObjMat>()) object.Remove(blink);
}

void GuideHighlights::SetGuideObjScale(Object& object, float scale) {
  const GuideModule& guide = GameManager::GuideModule();
  const bool isWide = guide.IsInGuide(GuideTypeForHarbor, 2) || guide.IsInGuide(GuideTypeForHarbor, 3) ||
                      guide.IsInGuide(GuideTypeForHarbor, 4);
  float more = isWide ? 0.05f : 0.1f;
  // A row as wide as its window would stick out of that, and a wide button would lie over the next one.
  constexpr float kMost = 14;  // units of the canvas
  // A button 200 wide grows by 14 / 200 = 0.07 instead of 0.1; up to a width of 140 the full 0.1
  // holds. The lower bound of 1 avoids a division by zero.
  if (const Box* box = Box::Of(&object)) more = std::min(more, kMost / std::max(box->Size().x, 1.f));
  object.GetOrAdd<GuidePulse>()->Begin(scale, scale + more);
}

void GuideHighlights::ResumeGuideObjScale(Object& object, float scale) {
  if (object.Get<SelectableBase>()) return;
  // The pulse goes before the scale is set, since its tween writes the same value.
  if (auto* pulse = object.Get<GuidePulse>()) object.Remove(pulse);
  object.SetLocalScale(scale);
}

void GuideHighlights::SetGuideUiFlash(Object& object) {
  auto* picture = object.GetInChildren<Image>(true);
  // One shine is enough: a second call finds the first by its name and adds nothing.
  if (!picture || picture->object->Find("GuideShine")) return;
  Box* shine = Box::Create("GuideShine", picture->object);
  shine->Stretch();
  auto* light = shine->object->Add<UIScanLight>();
  light->Upset = 400;
}

void GuideHighlights::ResumeGuideUiFlash(Object& object) {
  if (Object* shine = object.FindDeep("GuideShine")) shine->Destroy();
}

void GuideHighlights::FocusUIGuideObj(Object& object) {
  SetGuideObjScale(object, object.LocalScale().x);
  SetGuideUiFlash(object);
}

void GuideHighlights::ResumeFocusUIGuideObj(Object& object) {
  // Without a pulse the size was not changed here and stays as it is. The size is passed by value,
  // as the call removes the pulse that holds it.
  if (const auto* pulse = object.Get<GuidePulse>()) ResumeGuideObjScale(object, pulse->Rest().x);
  ResumeGuideUiFlash(object);
}

}  // namespace game
