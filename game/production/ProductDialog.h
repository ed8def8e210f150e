// The window of a factory: its queue, what is being made, and what waits to be collected.
#pragma once
#include "game/production/ProductionDialog.h"
#include "game/production/SlideDetector.h"
#include "game/ui/CostButton.h"

namespace game {

class ProductDialog;

// A product in the queue.
class QueueBox : public View {
 public:
  Part<Image> back, icon;
  FIELDS(back, icon)
};

// A finished product. A tap or a stroke over it takes it in.
class HarvestBox : public View, public SlideTarget {
 public:
  Part<Image> back, icon;
  FIELDS(back, icon)

  void Show(const ProductSlot& slot, ProductDialog& dialog);
  void OnSlide() override;

 private:
  ProductSlot slot_;
  Ref<ProductDialog> dialog_;
};

class ProductDialog : public ProductionDialog {
 public:
  List<QueueBox> waitSlots;
  List<HarvestBox> harvest;
  Part<Object> productArea;  // a product that is dragged out of it is made
  // What is being made.
  Part<Image> productImage;
  Part<Text> timeleft;
  Part<Button> finishButton, expandButton;
  Part<CostButton> finishCost, expandCost;
  FIELDS_OF(ProductionDialog, waitSlots, harvest, productArea, productImage, timeleft, finishButton,
            expandButton, finishCost, expandCost)

  void Awake() override;
  void Update() override;
  bool DragProduct(int productId, Vec2 pointer) override;
  void Harvest(const ProductSlot& slot);

 protected:
  void Draw() override;

 private:
  // Null when nothing is.
  const ProductSlot* InProduction() const;
  void ShowTime();
};

}  // namespace game
