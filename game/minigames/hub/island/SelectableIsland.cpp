/*
 * Sorts a tap by the kind of goods behind the thing: a target building shows its materials or its
 * info, a product building raises an event, and the rest can be cleared for power. Clearing
 * usually takes two taps, one to open a bubble and one to confirm, and both ways of confirming run
 * the same closure.
 */
#include "game/minigames/hub/island/SelectableIsland.h"

#include "game/config/records/ActivityLandConfig.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/minigames/hub/island/IslandMaterialDialog.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/GameBubbles.h"
#include "game/shell/GameManager.h"
#include "game/shop/currency/OfferTipDialog.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

void IslandTargetBuildingSelectable(IslandConstruction& tapped, const IslandGoodsData& goods) {
  if (tapped.state == IslandConstruction::Locked) {
    // The id is copied into the callback, which then doesn't depend on the tapped thing.
    return IslandMaterialDialog::ShowDialog(
        tapped.id, goods.costs, [id = tapped.id] { IslandGame().OnGoodsStateChangedAction.Raise(id, {}); });
  }
  GameManager::BubbleModule()
      .Keep<BubbleIsLandInfo>(*tapped.object, true, BubblePlace::IsLand)
      ->InitData(goods);
}

// A tap sends the player's figure there, once the price is up. Where none stands on the thing, as far from
// the middle of the view and in the lesson, the first tap shows it.
void IslandCommonSelectable(IslandConstruction& tapped, const IslandGoodsData& goods) {
  // Holds its own copies, because the bubble's button can run it after this function has returned.
  const auto clear = [target = Ref(&tapped), goods] {
    RoleController* role = IslandController::IsLandRole();
    // Asked before Stop, which would otherwise finish the errand at once on a repeated tap.
    if (role && target && role->IsAfter(*target)) return;
    // The figure's last errand counts as done, and takes its power first.
    if (role) role->Stop();
    if (!role || !target || IslandGame().islandVModel.IsCollected(target->id)) return;
    const int times = IslandGame().IslandMultiply();
    // With 10 energy, 3 times and 25 power in hand, 5 are missing: the offer opens for 5 and the
    // figure stays.
    if (const int missing = goods.needEnergy * times - IslandGame().GetCruPowerCount(); missing > 0)
      return OfferTipDialog::ShowDialog(ShopItemType::IslandPower, missing, false);
    // The goal is the thing's own position, which its obstacle would block.
    target->SetNavMeshObstacle(false);
    role->MoveTarget({target->object->Position(), target, times});
  };
  BubbleModule& bubbles = GameManager::BubbleModule();
  if (const auto* price = bubbles.Get<BubblePowerPrice>(*tapped.object); price && price->IsSeen())
    return clear();
  // A second tap on the thing counts as a press of the bubble's button.
  if (auto* open = bubbles.Get<BubbleIsLandStatePrefab>(*tapped.object))
    return open->onClickBtn->onClick.Raise();
  bubbles.Create<BubbleIsLandStatePrefab>(*tapped.object, BubblePlace::IsLand)->InitData(goods, clear);
}

}  // namespace

void SelectableIsland::OnShortClick(IslandConstruction& tapped) {
  const IslandGoodsData* goods = IslandConfig::TryGetIslandGoods(tapped.goodId);
  if (!goods) return Toast("building_has_been_unlocked");
  if (goods->type == IslandGoodsType::TargetGoods) return IslandTargetBuildingSelectable(tapped, *goods);
  if (goods->type != IslandGoodsType::ProductBuilding) return IslandCommonSelectable(tapped, *goods);
  IslandGame().OnOpenProductAction.Raise(tapped.id);
}

}  // namespace game
