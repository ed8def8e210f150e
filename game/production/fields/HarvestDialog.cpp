/*
 * Begins a harvest drag from the basket button or from the tapped plot and leaves the plots to
 * drag_. Both ways go through Begin, which hides the basket's icon because the drag shows the same
 * sprite at the finger. Release brings the icon back and closes the window if Drop reports that
 * plots were worked.
 */
#include "game/production/fields/HarvestDialog.h"

#include "engine/core/Run.h"
#include "engine/ui/Seen.h"
#include "game/production/ProductionGuide.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

WIDGET(CollectButton)
VIEW(HarvestDialog, UIFrame)

bool HarvestDialog::IsHarvestMode() {
  const auto* open = GameManager::UIModule().FindFrame<HarvestDialog>();
  return open && open->drag_.IsActive();
}

bool HarvestDialog::IsFor(const Soil& plot) const { return plot.plant && plot.plant->CanHarvest(true); }

void HarvestDialog::Awake() {
  PlantBaseDialog::Awake();
  collectButton->onPress.Add([this] { Begin(); });
  ProductionGuide::PointAt(*collectButton->object, 0);
}

void HarvestDialog::Begin() {
  isPressed_ = true;
  GameManager::GuideModule().HideGuideAnimation();
  collectButton->collectIcon->object->SetActive(false);
  drag_.Begin(FieldDrag::Kind::Harvest, collectButton->collectIcon->sprite, Run::Get<Seen>().LastPress(),
              collectButton->object, maskBg.Get());
}

void HarvestDialog::Release() {
  isPressed_ = false;
  // The icon waits until the picture has glided home. The drag is asked only then, as a new one
  // may have begun meanwhile and still needs the icon hidden.
  Invoke(FieldDrag::kHome, [this] { collectButton->collectIcon->object->SetActive(!drag_.IsActive()); });
  if (drag_.Drop()) Close();
}

void HarvestDialog::Update() {
  // On the tapped plot itself.
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // Comes before the base's Update, which moves the drag, so a drag begun here gets this frame's
  // way of the finger at once.
  if (pointer.WasPressed() && !pointer.IsMouseOverUI() && !PlayerControlsMouse::IsDoubleTouch()) {
    const SelectableBase* under = pointer.GetCurSelectObject();
    if (under && ClickedSoil() && under->object->IsChildOf(ClickedSoil()->object)) Begin();
  }
  PlantBaseDialog::Update();
}

}  // namespace game
