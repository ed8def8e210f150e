#include "game/map/edit/SellDecorationDialog.h"

#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(SellDecorationDialog, UI::Dialog, "ContentRelease/SellDecorationDialog")

void SellDecorationDialog::ShowDialog(int unitId, std::function<void()> sureAction) {
  GameManager::UIModule().ShowDialog<SellDecorationDialog>(Context{unitId, std::move(sureAction)});
}

int SellDecorationDialog::Price(int unitId) {
  const NewPlayerData& player = GameManager::PlayerData();
  int price = 0;
  for (const ItemConf& cost : BuildingInfo::GetBuildCostById(unitId, 1)) {
    const int part = static_cast<int>(player.decorationDiscount * float(cost.num));
    if (cost.id == kCoinKey)
      price = part;
    else if (cost.id == kDiamondKey || cost.id == kCrystalKey)
      price = player.GetItemToGoldRate(cost.id) * part;
  }
  return price;
}

void SellDecorationDialog::Awake() {
  sureBtn->onClick.Add([this] { SellDecoration(); });
  closeBtn->onClick.Add([this] { Close(); });
}

void SellDecorationDialog::ShowStart() {
  UI::Dialog::ShowStart();
  const int unitId = UI::Dialog::Context<Context>()->unitId;
  costNumText->Set(std::to_string(Price(unitId)));
  decorationIcon->sprite = ItemArt::GetItemSprite(unitId);
}

void SellDecorationDialog::SellDecoration() {
  const Context context = *UI::Dialog::Context<Context>();
  GameManager::PlayerData().AddPlayerResources({.itemList = {{kCoinKey, Price(context.unitId)}},
                                                .startObject = sureBtn->object,
                                                .webSendCallBack = context.sureAction});
  Close();
}

}  // namespace game
