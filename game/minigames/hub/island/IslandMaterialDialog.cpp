/*
 * Shows what a repair on the island costs and gives, and which treasures wait in the area that it
 * opens. ShowDialog passes the place's id on as unitId, by which InitData finds the goods and that
 * area. When materials are missing, JumpLackAllMaterial offers them for purchase and, once they
 * are paid for, raises the island module's OnGoodsStateChangedAction with the place and what was
 * bought.
 */
#include "game/minigames/hub/island/IslandMaterialDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(IslandMaterialDialog, MaterialDialog)

namespace {

// What makes one way better than another: all but the materials and coins, which are everywhere.
std::vector<ItemConf> TreasuresIn(int area) {
  std::vector<ItemConf> treasures;
  if (area == 0) return treasures;
  // The area goes in as a vector; IslandModule passes a plain int to the same call for a whole
  // island.
  for (const auto& [place, goods] : IslandConfig::TryGetAllIslandLayoutConf(std::vector{area}))
    for (const ItemConf& reward : goods->rewards)
      if (goods->type == IslandGoodsType::Common && reward.id != kWorkKey &&
          ItemInfo::GetItemTypeById(reward.id) != ItemUseingType::IsLand)
        treasures.push_back(reward);
  return MergeItem(treasures);
}

}  // namespace

void IslandMaterialDialog::ShowDialog(int layoutId, std::vector<ItemConf> costs,
                                      std::function<void()> onSure) {
  UI::Show<IslandMaterialDialog>(
      {.unitId = layoutId, .costs = std::move(costs), .onSure = std::move(onSure)});
}

void IslandMaterialDialog::InitData() {
  // JumpLackAllMaterial reads this same list later, so entries that cost nothing stay out of the
  // purchase, too.
  std::erase_if(dialogContext.costs, [](const ItemConf& cost) { return cost.num <= 0; });
  people->SetActive(false);
  const IslandGoodsData* building = IslandConfig::TryGetIslandGoodsById(dialogContext.unitId);
  if (!building) return;
  title->Set(LanguageHelper::Text(building->key));
  rewards.Show(WorthAt(GameManager::PlayerData().Level(), building->rewards),
               &CommonRewardItem::SetRewardItemInfo);
  const std::vector<ItemConf> treasures = TreasuresIn(IslandVModel::GetUnlockAreaId(dialogContext.unitId));
  behind->SetActive(!treasures.empty());
  finds.Show(treasures, &CommonRewardItem::SetRewardItemInfo);
}

void IslandMaterialDialog::JumpLackAllMaterial() {
  OrderMaterialPopupContext missing = MissingResources::ToBuy(dialogContext.costs);
  missing.isSendBuyGem = false;
  std::vector<ItemConf> bought;
  // Has to be collected before missing is moved into the popup below.
  for (const OrderMaterialItemData& item : missing.itemList) bought.push_back(item.ToBuy());
  // Holds the id and the bought items by value, so a paid purchase still counts when this dialog
  // is gone by then; only closing it needs self.
  missing.onSure = [self = Ref(this), id = dialogContext.unitId, bought](bool paid) {
    if (!paid) return;
    GameManager::IslandModule().OnGoodsStateChangedAction.Raise(id, bought);
    if (self) self->Close();
  };
  OrderMaterialPopup::ShowDialog(std::move(missing));
}

}  // namespace game
