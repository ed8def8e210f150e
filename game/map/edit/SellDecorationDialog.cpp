/*
 * Shows what a decoration brings and pays it out in coins. ShowDialog puts the unit and the
 * callback into the dialog's context; ShowStart and SellDecoration both read the unit from there
 * and both ask Price, so the sum shown and the sum paid follow one rule.
 */
#include "game/map/edit/SellDecorationDialog.h"

#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(SellDecorationDialog, UI::Dialog)

void SellDecorationDialog::ShowDialog(int unitId, std::function<void()> sureAction) {
  UI::Show<SellDecorationDialog>({unitId, std::move(sureAction)});
}

int SellDecorationDialog::Price(int unitId) {
  const NewPlayerData& player = GameManager::PlayerData();
  int price = 0;
  for (const ItemConf& cost : BuildingInfo::GetBuildCostById(unitId, 1)) {
    // The fraction is dropped before the exchange rate applies: a discount of 0.5 on a cost of 5
    // leaves 2, which at a rate of 10 makes 20 coins.
    const int part = static_cast<int>(player.decorationDiscount * float(cost.num));
    // Costs in other items don't count, so a building that has only such costs brings 0.
    if (cost.id == kCoinKey)
      price = part;
    else if (cost.id == kDiamondKey || cost.id == kCrystalKey)
      price = player.GetItemToGoldRate(cost.id) * part;
  }
  return price;
}

void SellDecorationDialog::Awake() {
  sureBtn->onClick.Add([this] { SellDecoration(); });
}

void SellDecorationDialog::ShowStart() {
  costNumText->Set(std::to_string(Price(dialogContext.unitId)));
  decorationIcon->sprite = ItemArt::GetItemSprite(dialogContext.unitId);
}

void SellDecorationDialog::SellDecoration() {
  GameManager::PlayerData().AddPlayerResources({.itemList = {{kCoinKey, Price(dialogContext.unitId)}},
                                                .startObject = sureBtn->object,
                                                .webSendCallBack = dialogContext.sureAction});
  Close();
}

}  // namespace game
