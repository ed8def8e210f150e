// The seeds that the player can sow, in a strip. One is dragged out of it over the field.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/state/StateRoot.h"
#include "game/production/factories/ProductUIBubble.h"
#include "game/production/fields/PlantBaseDialog.h"

namespace game {

class PlantButton : public View, public PressTarget, public DragTarget {
 public:
  Part<StateRoot> look;
  Part<Image> plantSprite;
  Part<Text> timeText, priceText, levelText, stockText;
  FIELDS(look, plantSprite, timeText, priceText, levelText, stockText)

  void Awake() override;
  void Show(int itemId);
  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

  int ItemId() const { return itemId_; }

 private:
  void ShowStock();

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
  Part<Object> buffCrop;  // how the season pass hastens crops
  FIELDS_OF(PlantBaseDialog, seeds, leftButton, rightButton, info, buffCrop)

  void Awake() override;
  void ShowStart() override;
  void CloseStart() override;
  void Update() override;

  // --- A finger on a seed ---
  void Press(PlantButton& seed, double time);
  // One that has rested on the seed takes it along. Else, within the strip, it leafs through the seeds when
  // there are more than fit.
  void BeginDrag(const PointerEvent& event);
  void Drag(const PointerEvent& event);

 protected:
  bool IsFor(const Soil& plot) const override;
  void Release() override;

 private:
  void AdjustPanelWidth(int count);
  float Step() const { return seeds->cell.x + seeds->spacing.x; }
  void Leaf(int by);
  // The finger's way from a place in the panel to one outside: did it leave beside the seed?
  bool LeavesSideways(Vec2 from, Vec2 to) const;

  Tween leafing_;
  float leafsTo_ = 0;  // the strip's offset in the end
  Ref<PlantButton> pressed_;
  int seed_ = 0;           // that the press may still sow; 0: it only leafs
  bool canLeaf_ = false;   // that finger
  Vec2 pressedOffset_{0};  // the strip's, when the press began
};

}  // namespace game
