// The window of a workshop: its queue, what is being made, and what waits to be collected.
#pragma once
#include "engine/core/StopScope.h"
#include "game/production/factories/FactorySlots.h"
#include "game/production/factories/ProductionDialog.h"

namespace game {

class ProductDialog : public ProductionDialog {
 public:
  Part<Object> productArea;  // a product that is dragged out of it is made
  Part<FactoryWaitSlot> inProduction;
  Part<Text> queueText;  // says how many places are taken
  List<ProductQueueWaitSlot> waitSlots;
  List<ProductCompleteWaitSlot> harvest;
  Part<Object> tapTip, collectTip;
  FIELDS_OF(ProductionDialog, productArea, inProduction, queueText, waitSlots, harvest, tapTip, collectTip)

  void ShowStart() override;
  void CloseStart() override;
  void Harvest(const ProductCompleteWaitSlot& met);

 protected:
  void Reset() override;
  void Draw() override;
  void OnDrag(Vec2 pointer) override;
  void CountFinished(const ProductSlot& slot) override;
  void MakeNext(int itemId) override;

 private:
  // What the boxes show. The one that is being made keeps its box, so that no other place moves.
  std::span<const ProductSlot> Queue() const;
  void DrawBox(size_t index, ProductQueueWaitSlot& box) const;
  // Where the box of that product is in the window.
  Vec2 PlaceOf(int64_t productId) const;
  void Make(int itemId);
  Task<> PutInMaterials(int64_t productId, int itemId, std::stop_token stop);

  int64_t shown_ = 0;  // the product that is seen being made
  StopScope movements_;
};

}  // namespace game
