#include "game/minigames/hub/island/IslandMaterialDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(IslandMaterialDialog, MaterialDialog)

void IslandMaterialDialog::ShowDialog(int layoutId, std::vector<ItemConf> costs,
                                      std::function<void()> onSure) {
  UI::Show<IslandMaterialDialog>(
      {.unitId = layoutId, .costs = std::move(costs), .onSure = std::move(onSure)});
}

void IslandMaterialDialog::InitData() {
  std::erase_if(dialogContext.costs, [](const ItemConf& cost) { return cost.num <= 0; });
  people->SetActive(false);
  const IslandGoodsData* building = IslandConfig::TryGetIslandGoodsById(dialogContext.unitId);
  if (!building) return;
  title->Set(LanguageHelper::Text(building->key));
  rewards.Show(
      WorthAt(GameManager::PlayerData().Level(), building->rewards),
      [](CommonRewardItem& cell, const ItemConf& reward) { cell.SetRewardItemInfo(reward.id, reward.num); });
}

void IslandMaterialDialog::JumpLackAllMaterial() {
  OrderMaterialPopupContext missing = MissingResources::ToBuy(dialogContext.costs);
  missing.isSendBuyGem = false;
  std::vector<ItemConf> bought;
  for (const OrderMaterialItemData& item : missing.itemList) bought.push_back(item.ToBuy());
  missing.onSure = [self = Ref(this), id = dialogContext.unitId, bought](bool paid) {
    if (!paid) return;
    GameManager::IslandModule().OnGoodsStateChangedAction.Raise(id, bought);
    if (self) self->Close();
  };
  OrderMaterialPopup::ShowDialog(std::move(missing));
}

}  // namespace game
