// The seeds that the player can sow, in a strip. One is dragged out of it over the field.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/state/StateRoot.h"
#include "game/production/factories/ProductUIBubble.h"
#include "game/production/fields/PlantBaseDialog.h"
#include "game/ui/widgets/TakenFromList.h"

namespace game {

class NeededItems;

class PlantButton : public TakenFromList, public PressTarget {
 public:
  Part<StateRoot> look;
  Part<Image> plantSprite;
  Part<Text> timeText, priceText, levelText, stockText;
  FIELDS(look, plantSprite, timeText, priceText, levelText, stockText)

  void Show(int itemId, const NeededItems& needs);
  void OnPointerDown(const PointerEvent& event) override;
  void Take(const PointerEvent& event) override;

  int ItemId() const { return itemId_; }

 private:
  int itemId_ = 0;
};

class PlantPanel : public PlantBaseDialog {
 public:
  static void ShowFrame(Soil& soil) { PlantBaseDialog::ShowFrame("PlantPanel", &soil); }
  // Crops by the level that unlocks them, up to the next one that the player doesn't have.
  static std::vector<int> Seeds();

  List<PlantButton> seeds;
  Part<Button> leftButton, rightButton;
  Part<ProductUIBubble> info;
  Part<Text> hint;        // why crops grow faster today, or else what to do
  Part<Object> buffCrop;  // how the season pass hastens crops
  FIELDS_OF(PlantBaseDialog, seeds, leftButton, rightButton, info, hint, buffCrop)

  void Awake() override;
  void ShowStart() override;
  void CloseStart() override;
  void Update() override;

  // --- A finger on a seed ---
  void Press(PlantButton& seed, double time);
  void Take(const PointerEvent& event);

 protected:
  bool IsFor(const Soil& plot) const override;
  void Release() override;

 private:
  void ShowSeeds();
  void AdjustPanelWidth(int count);
  float Step() const { return seeds->cell.x + seeds->spacing.x; }
  void Leaf(int by);

  Tween leafing_;
  float leafsTo_ = 0;   // the strip's offset in the end
  bool isLed_ = false;  // a task has brought the strip to its seed
  Ref<PlantButton> pressed_;
};

}  // namespace game
