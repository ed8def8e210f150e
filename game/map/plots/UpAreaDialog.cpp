/*
 * Fills the dialog from its context with an area's building and costs, and leaves confirming to
 * MissingResources, whose callback closes the dialog and then runs the action.
 */
#include "game/map/plots/UpAreaDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/map/plots/MapArea.h"
#include "game/player/MissingResources.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"

namespace game {

VIEW(UpAreaDialog, UI::Dialog)

void UpAreaDialog::ShowStart() {
  const int unitId = MapArea{dialogContext.areaId}.BuildId();
  descText->Set(LanguageHelper::Format("Unlock_building", ItemInfo::GetNameByUnitId(unitId)));
  buildIcon->sprite = ItemArt::GetItemSprite(unitId);
  const std::vector<ItemConf>& costs = dialogContext.itemConfs;
  cofText->SetActive(costs.empty());
  for (size_t i = 0; i < cost.size(); ++i) {
    cost[i]->object->SetActive(i < costs.size());
    if (i < costs.size()) cost[i]->SetRewardItemInfo(costs[i]);
  }
  confirm->onClick.Add([this] { OnClickConfirm(); });
}

void UpAreaDialog::OnClickConfirm() {
  // The callback holds its own copy of the action and tests the Ref, so it works even when the
  // dialog is gone by then.
  MissingResources::Obtain(dialogContext.itemConfs, [self = Ref(this), action = dialogContext.action] {
    if (self) self->Close();
    if (action) action();
  });
}

}  // namespace game
