/*
 * Offers two ways out when goods don't fit: one button opens the window for enlarging the same
 * warehouse, the other leads to a place where goods can go. The text names what the player can
 * best spare, and is made anew at each PlayerDataChangeEvent, so it follows sales and harvests.
 * Both ways close windows before they open the next.
 */
#include "game/player/warehouse/StashUpTipDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/orders/TradingDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StashUpTipDialog, UI::Dialog)

void StashUpTipDialog::Awake() {
  sell->onClick.Add([this] { Sell(); });
  upgrade->onClick.Add([this] {
    // Read before Close, so the next window gets the type this one was opened for, whatever
    // closing does to the context.
    const StashType type = dialogContext.stashType;
    Close();
    StashUpgradeDialog::ShowDialog(type, true);
  });
  Listen<PlayerDataChangeEvent>([this] { ShowSpare(); });
}

void StashUpTipDialog::ShowStart() {
  const Phrase name = LanguageHelper::Text(GetStashLanguageKeyByStashType(dialogContext.stashType));
  title->Set(LanguageHelper::Format("StashUpTitle", name));
  icon->sprite = GetStashIcon(dialogContext.stashType);
  ShowSpare();
}

void StashUpTipDialog::ShowSpare() {
  const ItemConf spare =
      NeededItems::OfAll().MostSpare(GameManager::PlayerData().GetProductList(dialogContext.stashType));
  // An id of 0 means that there is nothing to spare; the general text stands in then.
  desc->Set(spare.id ? LanguageHelper::Format("StashUpSpare", spare.num, ItemInfo::GetNameByUnitId(spare.id))
                     : LanguageHelper::Text("StashUpDesc"));
}

void StashUpTipDialog::Sell() {
  TaskModule& tasks = GameManager::TaskModule();
  const StashType type = dialogContext.stashType;
  const int order = tasks.IsCreateNpcOrderTask(type);
  // The first case that applies wins: the trading post, then the bubble of an order if its number
  // is above 0, and otherwise the warehouse itself.
  if (tasks.IsCreateTradingAdd()) {
    GameManager::UIModule().CloseAll();
    tasks.isTask = true;
    tasks.JumpToUnit(kTradingPost, false, [] { TradingDialog::ShowDialog(); });
  } else if (order > 0) {
    GameManager::UIModule().CloseAll();
    tasks.JumpToNpcBubble(order);
  } else {
    // The window of the temporary store lies below, and would keep that of the warehouse from opening.
    GameManager::UIModule().CloseAllDialogs();
    tasks.JumpStash(type);
  }
}

}  // namespace game
