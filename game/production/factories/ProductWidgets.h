// What stands in the windows of factories and pens alike.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CostButton.h"
#include "game/items/OrderClaim.h"
#include "game/production/factories/ProductUIBubble.h"
#include "game/rules/ProductRecords.h"
#include "game/ui/widgets/TakenFromList.h"

namespace game {

class NeededItems;
class ProductionDialog;

// Something that can be made. Its window does the rest of what a finger begins here.
class ProductChoice : public TakenFromList, public PressTarget {
 public:
  Part<StateRoot> look;
  Part<Image> icon;
  Part<Text> productNum, levelText;
  Part<Object> recipe;  // in factories
  Part<Text> nameText, timeText;
  std::array<Part<ProductNeed>, 4> need;
  Part<OrderClaim> claim;
  FIELDS(look, icon, productNum, levelText, recipe, nameText, timeText, need, claim)

  void Show(int productId, int unitId, const NeededItems& needs);
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

  int ProductId() const { return productId_; }

 private:
  void Take(const PointerEvent& event) override;
  void Carry(const PointerEvent& event) override;
  ProductionDialog& Window() const;
  void ShowRecipe(int unitId);

  int productId_ = 0;
};

// How long a product still takes, and the button that buys this time.
class ProductTimer : public View {
 public:
  Part<Slider> progress;
  Part<Text> timeleft;
  Part<Button> finishButton;
  Part<Text> finishText;
  Part<CostButton> finishCost;
  Part<Image> helper;    // the worker who hastens it
  Part<Text> helped;     // by how much, or that they rest
  int addedSeconds = 0;  // to the time that it shows
  FIELDS(progress, timeleft, finishButton, finishText, finishCost, helper, helped, addedSeconds)

  void Awake() override;
  void Update() override;
  // Null hides it.
  void Show(const ProductSlot* slot);

 private:
  void ShowHelper();

  ProductSlot slot_;
};

// The next place of a building, which is for sale.
class ExpandSlotPrefab : public View {
 public:
  Part<Button> expandButton;
  Part<StateRoot> look;
  Part<CostButton> expandCost;
  Part<Text> levelText;
  FIELDS(expandButton, look, expandCost, levelText)

  void Awake() override;
  // 0 hides it.
  void Show(Uid uid);

 private:
  Uid uid_ = 0;
};

}  // namespace game
