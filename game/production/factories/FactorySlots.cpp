/*
 * Draws a factory's places from the slots that the window passes in, and animates what has changed
 * since the last draw. The boxes of the queue keep no state of their own. The middle place holds
 * on to its tweens, so that a redraw doesn't start them over, and the last one keeps a copy of its
 * slot, by which it tells a new product from one already shown. A stroke over the last one goes
 * back up to the window, which does the harvest.
 */
#include "game/production/factories/FactorySlots.h"

#include "engine/ui/Box.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/production/ProductionGuide.h"
#include "game/production/factories/ProductDialog.h"

namespace game {

WIDGET(ProductQueueWaitSlot)
WIDGET(FactoryWaitSlot)
WIDGET(ProductCompleteWaitSlot)

// --- In the queue ---

void ProductQueueWaitSlot::Show(int itemId, bool isPale) {
  expand->Show(0);
  look->SetCurrentState(itemId == 0 ? "Empty" : isPale ? "Pale" : "Waiting");
  if (itemId != 0) productImage->sprite = ghost->sprite = ItemArt::GetItemSprite(itemId);
}

void ProductQueueWaitSlot::ShowForSale(Uid uid) {
  look->SetCurrentState("ForSale");
  expand->Show(uid);
}

void ProductQueueWaitSlot::PlayFallAnimator() {
  constexpr float kHeight = 60;
  Box* box = Box::Of(back->object);
  box->SetPosition({0, kHeight});
  Tween::To<&Box::Position, &Box::SetPosition>(box, Vec2(0), 0.5f, {.ease = Ease::OutBounce});
}

// --- Being made ---

void FactoryWaitSlot::Show(const ProductSlot* slot, bool isBlocked) {
  const bool isWorking = slot && !isBlocked;
  look->SetCurrentState(slot ? "Making" : "Idle");
  blocked->SetActive(slot && isBlocked);
  productImage->object->SetActive(slot);
  if (slot) productImage->sprite = ItemArt::GetItemSprite(slot->itemId);
  timer->Show(isWorking ? slot : nullptr);
  // Drawn again in the same state, the picture keeps swaying without a jump. What follows runs
  // just when work begins or ends.
  if (isWorking == work_.Running()) return;
  work_.Kill();
  // The killed tween may have left it squashed, as far as 1.06 by 0.94.
  productImage->object->SetLocalScale(1);
  if (isWorking)
    work_ = Tween::Scale(productImage->object, Vec3(1.06f, 0.94f, 1), 0.6f,
                         {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void FactoryWaitSlot::MoveIn(Vec2 from) {
  constexpr float kSeconds = 0.3f;
  // Two moves must not set the same position.
  StopMoving();
  Box* box = Box::Of(productImage->object);
  // `from` is a point of the window, while the tween works in the picture's own coordinates, where
  // 0 is its place at rest.
  box->MoveTo(from);
  move_ = Tween::To<&Box::Position, &Box::SetPosition>(
      box, Vec2(0), kSeconds, {.ease = Ease::OutCubic, .onComplete = ProductionGuide::OnFactoryStep});
}

void FactoryWaitSlot::StopMoving() {
  move_.Kill();
  Box::Of(productImage->object)->SetPosition(Vec2(0));
}

// --- Done ---

void ProductCompleteWaitSlot::Show(const ProductSlot& slot) {
  // The old state has to be read before the new slot replaces it.
  const bool wasDone = std::exchange(slot_, slot).state == SlotStatus::Complete;
  const bool isDone = slot.state == SlotStatus::Complete;
  look->SetCurrentState(isDone ? "Done" : "Empty");
  if (!isDone) return;
  productImage->sprite = ItemArt::GetItemSprite(slot.itemId);
  // From done to done, as when another product takes the place, just the picture changes: no
  // bounce, and the guide isn't told again.
  if (wasDone) return;
  productImage->object->SetLocalScale(0.5f);
  Tween::Scale(productImage->object, 1, 0.5f, {.ease = Ease::OutBounce});
  ProductionGuide::PointAt(*object, slot.itemId);
  ProductionGuide::OnProductWaits();
}

void ProductCompleteWaitSlot::OnSlide() { object->GetInParent<ProductDialog>()->Harvest(*this); }

}  // namespace game
