// The basket that the player drags over ripe plots. They may also just drag from the plot that they tapped.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "game/production/fields/PlantBaseDialog.h"

namespace game {

// Begins a drag at itself.
class CollectButton : public View, public PressTarget, public DragTarget {
 public:
  Part<Image> collectIcon;
  FIELDS(collectIcon)

  Signal<> onPress;
  void OnPointerDown(const PointerEvent&) override { onPress.Raise(); }
};

class HarvestDialog : public PlantBaseDialog {
 public:
  static void ShowFrame(Soil& soil) { PlantBaseDialog::ShowFrame("HarvestDialog", &soil); }
  // The player is harvesting: taps on plots mean nothing.
  static bool IsHarvestMode();

  Part<CollectButton> collectButton;
  FIELDS_OF(PlantBaseDialog, collectButton)

  void Awake() override;
  void Update() override;

 protected:
  bool IsFor(const Soil& plot) const override;
  void Release() override;

 private:
  void Begin();
};

}  // namespace game
