/*
 * Shows what the next level of a warehouse holds and costs, and carries out the upgrade.
 * ShowForGoods and ShowDialog choose between this window and two others: the tip for players who
 * can't pay, and the notice for a warehouse at its last level. The upgrade itself runs as a
 * callback, once MissingResources has seen to the materials.
 */
#include "game/player/warehouse/StashUpgradeDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashFullDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/StashUpTipDialog.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StashUpgradeDialog, UI::Dialog)

namespace {

Phrase TitleOf(StashType type, bool goodsWait) {
  // Only a window opened for waiting goods gets a special title, and only for three types; the
  // others keep the name of the warehouse.
  if (!goodsWait) return LanguageHelper::Text(GetStashLanguageKeyByStashType(type));
  return LanguageHelper::Text(type == StashType::Crop      ? "barn_bf_title"
                              : type == StashType::Product ? "insufficient_warehouse"
                              : type == StashType::Fish    ? "fish_warehouse"
                                                           : GetStashLanguageKeyByStashType(type));
}

}  // namespace

void StashUpgradeDialog::ShowDialog(StashType type, bool goodsWait) {
  // Asks for the level, not for room. The window reads the capacity of the level after the current
  // one, so there must be one.
  if (GameManager::StashModule().IsStashFull(type))
    UI::Show<StashFullDialog>({type});
  else
    UI::Show<StashUpgradeDialog>({type, goodsWait});
}
void StashUpgradeDialog::ShowForGoods(StashType type) {
  // The price is checked first, so a player who lacks materials gets the tip and doesn't reach the
  // check for the last level in ShowDialog.
  if (!GameManager::PlayerData().CheckItemsIsEnough(GameManager::StashModule().GetUpgradeCost(type)))
    return StashUpTipDialog::ShowDialog(type);
  ShowDialog(type, true);
}

void StashUpgradeDialog::Awake() {
  upgrade->onClick.Add([this] { Upgrade(); });
}

void StashUpgradeDialog::ShowStart() {
  const StashModule& stash = GameManager::StashModule();
  // The level to be reached, not the present one: at level 3 the window shows the capacity of
  // level 4.
  const int next = GameManager::PlayerData().GetStashLevelByStashType(dialogContext.stashType) + 1;
  title->Set(TitleOf(dialogContext.stashType, dialogContext.goodsWait));
  icon->sprite = GetStashIcon(dialogContext.stashType);
  capacity->Set(
      LanguageHelper::Format("barn_button", stash.GetCapacityByLevel(next, dialogContext.stashType)));
  passTip->SetActive(IsOpen(UnlockModuleType::GoldenPassModule));
  // Only the cost row and the button follow changes of the player's goods. Title, icon and
  // capacity are set once for each opening.
  Listen<PlayerDataChangeEvent>([this] { ShowMaterials(); });
  ShowMaterials();
}

void StashUpgradeDialog::ShowMaterials() {
  const std::vector<ItemConf> tools = GameManager::StashModule().GetUpgradeCost(dialogContext.stashType);
  MissingResources::ShowOn(*upgrade, tools);
  materials.Show(tools, [](MaterialSlot& row, const ItemConf& cost) { row.SetData(cost); });
}

void StashUpgradeDialog::Upgrade() {
  // Holds a copy of the type and no pointer to the window, so it can run after the window has
  // gone. That is also why it closes the window by name.
  const auto enlarge = [type = dialogContext.stashType] {
    GameManager::StashModule().UpgradeStore(type);
    GameManager::UIModule().CloseDialog("StashUpgradeDialog");
  };
  MissingResources::Obtain(GameManager::StashModule().GetUpgradeCost(dialogContext.stashType), enlarge);
}

}  // namespace game
