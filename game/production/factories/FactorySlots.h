// The three kinds of places in a factory's window: a product waits in one, is made in the next, and is
// collected from the last.
#pragma once
#include "engine/animation/Tween.h"
#include "game/production/factories/ProductWidgets.h"
#include "game/production/factories/SlideDetector.h"

namespace game {

class ProductQueueWaitSlot : public View {
 public:
  Part<StateRoot> look;
  Part<Image> back, productImage, ghost;
  Part<ExpandSlotPrefab> expand;
  FIELDS(look, back, productImage, ghost, expand)

  // Pale for one that is about to go there, or that is being made. 0: it is empty.
  void Show(int itemId, bool isPale);
  void ShowForSale(Uid uid);
  // A product has left the queue, and an empty box drops in for it.
  void PlayFallAnimator();
};

class FactoryWaitSlot : public View {
 public:
  Part<StateRoot> look;  // Making, Idle: not a place of the queue then, all of which are free boxes
  Part<Image> productImage, building;
  Part<ProductTimer> timer;
  Part<Object> blocked;
  FIELDS(look, productImage, building, timer, blocked)

  // Null: the factory stands still. `isBlocked`: there is no room for what it would make.
  void Show(const ProductSlot* slot, bool isBlocked);
  // The picture of what is shown comes from that point of the window.
  void MoveIn(Vec2 from);
  void StopMoving();

 private:
  Tween move_, work_;
};

// A tap or a stroke over it takes its product in.
class ProductCompleteWaitSlot : public View, public SlideTarget {
 public:
  Part<StateRoot> look;
  Part<Image> productImage;
  FIELDS(look, productImage)

  void Show(const ProductSlot& slot);
  const ProductSlot& Slot() const { return slot_; }
  void OnSlide() override;

 private:
  ProductSlot slot_;
};

}  // namespace game
