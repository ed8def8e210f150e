// The seeds that the player can sow, in a strip. One is dragged out of it over the field.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "game/production/PlantBaseDialog.h"

namespace game {

class PlantPanel;

class PlantButton : public View, public PressTarget, public DragTarget {
 public:
  Part<Image> plantBg, plantSprite;
  Part<Text> priceText, levelText;
  FIELDS(plantBg, plantSprite, priceText, levelText)

  void Show(int itemId, PlantPanel& panel);
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  // Within the strip they leaf through the seeds, when there are more than fit.
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  int itemId_ = 0;
  bool isLocked_ = false;
  Ref<PlantPanel> panel_;
};

class PlantPanel : public PlantBaseDialog {
 public:
  static void ShowFrame(Soil& soil);
  // Crops by the level that unlocks them, up to the next one that the player doesn't have.
  static std::vector<int> Seeds();

  List<PlantButton> seeds;
  // About the seed that is pressed.
  Part<Object> info;
  Part<Text> nameTitleText, priceDetailText, timeDetailText, inventoryText;
  FIELDS_OF(PlantBaseDialog, seeds, info, nameTitleText, priceDetailText, timeDetailText, inventoryText)

  void ShowStart() override;

  void Press(int itemId);
  // False when the drag is one of the strip.
  bool Drag(int itemId, Vec2 pointer);
  void Release();
};

}  // namespace game
