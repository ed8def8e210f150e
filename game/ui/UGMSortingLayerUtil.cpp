/*
 * The setters only store the offset and the target and mark the component as due; LateUpdate then
 * copies the target's order and rank once, so a later change of the target needs a new mark.
 */
#include "game/ui/UGMSortingLayerUtil.h"

#include "engine/ui/View.h"

namespace game {

WIDGET(UGMSortingLayerUtil)

void UGMSortingLayerUtil::ResetOffsetSorting(Object* below) {
  if (!below) return;
  for (auto* follower : below->GetAllInChildren<UGMSortingLayerUtil>(true)) follower->ResetOffsetSorting();
}

void UGMSortingLayerUtil::SetTargetCanvas(Object* below, Canvas* target) {
  if (!below || !target) return;
  for (auto* follower : below->GetAllInChildren<UGMSortingLayerUtil>(true)) follower->SetTargetCanvas(target);
}

void UGMSortingLayerUtil::SetTargetCanvas(Canvas* target) { SetOffsetSorting(offsetSorting, target); }

void UGMSortingLayerUtil::SetOffsetSorting(int offset) { SetOffsetSorting(offset, target_); }

void UGMSortingLayerUtil::SetOffsetSorting(int offset, Canvas* target) {
  offsetSorting = offset;
  target_ = target;
  ResetOffsetSorting();
}

void UGMSortingLayerUtil::LateUpdate() {
  // The mark is spent even without a target, but setting one marks it again.
  if (!std::exchange(isDue_, false) || !target_) return;
  if (Canvas* own = object->Get<Canvas>()) {
    // A target at 2 with an offset of -1 gives 1.
    own->order = target_->order + offsetSorting;
    own->rank = target_->rank;
  }
}

}  // namespace game
