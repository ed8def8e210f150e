/*
 * Two small windows that carry a context and a bare one. A static ShowDialog hands the context
 * over and ShowStart fills the parts from it, so a window's texts and its button work on the same
 * values.
 */
#include "game/shop/ShopPrompts.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/production/BuildTimeManager.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(PayRewardDialog, UI::Dialog)
VIEW(LackCoinDialog, UI::Dialog)
VIEW(ShopPanelDialog, UI::Dialog)

void PayRewardDialog::ShowDialog(std::vector<ItemConf> itemList, Phrase btnText) {
  // While one is open, a further call is dropped with its list, and the open window keeps its own.
  if (!GameManager::UIModule().FindDialog<PayRewardDialog>())
    UI::Show<PayRewardDialog>({std::move(itemList), std::move(btnText)});
}

void PayRewardDialog::ShowStart() {
  // Without a text the button keeps the one that it has.
  if (!dialogContext.btnText.empty()) confirm->text = dialogContext.btnText;
  NewpieSlot::Fill(contents, dialogContext.itemList);
  confirm->onClick.Add([this] {
    GameManager::PlayerData().AddPlayerResources(
        {.itemList = dialogContext.itemList, .addData = AddData::Done});
    Close();
  });
}

void LackCoinDialog::ShowDialog(int count) {
  if (!GameManager::UIModule().FindDialog<LackCoinDialog>()) UI::Show<LackCoinDialog>({count});
}

void LackCoinDialog::ShowStart() {
  description->Set(LanguageHelper::Format("building_toast_coin", dialogContext.lackCount));
  coinCount->Set(std::to_string(dialogContext.lackCount));
  confirm->onClick.Add([this] {
    // The prompt goes first, so that the shop doesn't open over it.
    Close();
    BuildTimeManager::OpenShop(ShopItemType::Gold);
  });
}

}  // namespace game
