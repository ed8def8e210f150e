/*
 * Harvests ripe plots with a drag that starts either at the collect button or on the tapped plot
 * itself. Both ways go through Begin and End, which hide the button's icon while it is carried and
 * bring it back afterwards. The window closes when drag_.End() returns true.
 */
#include "game/production/HarvestDialog.h"

#include "engine/core/Run.h"
#include "game/home/PlayerControlsMouse.h"
#include "game/home/Selectable.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

WIDGET(CollectButton)
VIEW(HarvestDialog, UIFrame, "Edit/Prefabs/HarvestDialog")

void HarvestDialog::ShowFrame(Soil& soil) {
  UIModule& ui = GameManager::UIModule();
  if (!ui.HasShowMainUiFrameOpen()) ui.ShowUIFrame<HarvestDialog>(Ref<Soil>(&soil));
}

// False too when the window isn't open.
bool HarvestDialog::IsHarvestMode() {
  const auto* open = GameManager::UIModule().FindFrame<HarvestDialog>();
  return open && open->drag_.IsActive();
}

void HarvestDialog::Awake() {
  PlantBaseDialog::Awake();
  collectButton->onPress.Add([this] { Begin(); });
  collectButton->onRelease.Add([this] { End(); });
}

void HarvestDialog::Begin() {
  collectButton->collectIcon->object->SetActive(false);
  drag_.Begin(FieldDrag::Kind::Harvest, collectButton->collectIcon->sprite);
}

void HarvestDialog::End() {
  collectButton->collectIcon->object->SetActive(true);
  if (drag_.End()) Close();
}

void HarvestDialog::Update() {
  // On the tapped plot itself.
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // A press on the UI or with a second finger doesn't count, and the object under the pointer must
  // belong to the tapped plot.
  if (pointer.WasPressed() && !pointer.IsMouseOverUI() && !PlayerControlsMouse::IsDoubleTouch()) {
    const SelectableBase* under = pointer.GetCurSelectObject();
    if (under && ClickedSoil() && under->object->IsChildOf(ClickedSoil()->object)) Begin();
  } else if (pointer.WasReleased() && drag_.IsActive()) {
    // Returns before the base class's Update, as End may have closed the window.
    return End();
  }
  PlantBaseDialog::Update();
}

}  // namespace game
