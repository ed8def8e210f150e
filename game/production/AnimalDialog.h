// The window of a pen: each animal is fed by itself, and gives something for it.
#pragma once
#include "game/production/ProductionDialog.h"
#include "game/production/SlideDetector.h"
#include "game/ui/CostButton.h"

namespace game {

class AnimalDialog;

// An animal. Food that is dragged over it is eaten; a stroke over what it gives takes that in.
class WaitSlot : public View, public SlideTarget {
 public:
  Part<Image> back, animal, icon;
  Part<Text> timeleft;
  Part<Button> finishButton, expandButton;
  Part<CostButton> finishCost;
  FIELDS(back, animal, icon, timeleft, finishButton, expandButton, finishCost)

  void Awake() override;
  void Update() override;
  void OnSlide() override;
  // Without a slot it is for sale.
  void Show(const ProductSlot* slot, AnimalDialog& dialog);

 private:
  ProductSlot slot_;
  bool isForSale_ = false;
  Ref<AnimalDialog> dialog_;
};

class AnimalDialog : public ProductionDialog {
 public:
  // The window that fits the building.
  static void ShowDialog(Uid uid);

  List<WaitSlot> slots;
  FIELDS_OF(ProductionDialog, slots)

  void Feed(const ProductSlot& slot);
  void Harvest(const ProductSlot& slot);
  void Finish(const ProductSlot& slot) { FinishNow(slot, false); }
  void Extend();

 protected:
  void Draw() override;
};

}  // namespace game
