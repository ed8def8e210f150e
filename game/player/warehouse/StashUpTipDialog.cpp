#include "game/player/warehouse/StashUpTipDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/ItemCells.h"
#include "game/orders/TradingDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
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
    const StashType type = dialogContext.stashType;
    Close();
    StashUpgradeDialog::ShowDialog(type, true);
  });
  use->onClick.Add([this] {
    const TaskCondition way = way_;
    GameManager::UIModule().CloseAll();
    GameManager::TaskModule().PerformTask(way);
  });
}

void StashUpTipDialog::ShowStart() {
  const Phrase name = LanguageHelper::Text(GetStashLanguageKeyByStashType(dialogContext.stashType));
  title->Set(LanguageHelper::Format("StashUpTitle", name));
  icon->sprite = GetStashIcon(dialogContext.stashType);
  Listen<PlayerDataChangeEvent>([this] { ShowWhatFillsIt(); });
  ShowWhatFillsIt();
}

void StashUpTipDialog::ShowWhatFillsIt() {
  const std::vector<ItemConf> goods =
      NeededItems::ToSpare(GameManager::PlayerData().GetProductList(dialogContext.stashType));
  const ItemConf most = goods.empty() || goods.front().num < 1 ? ItemConf() : goods.front();
  way_ = NeededItems().WayToUse(most.id);
  const bool isUsed = TypeOf(way_) != TaskType::None;
  use->object->SetActive(isUsed);
  const Phrase advice = LanguageHelper::Text("StashUpDesc");
  if (most.id == 0) return desc->Set(advice);  // orders take it all, or there is too much to move in
  const Phrase toSpare = isUsed ? LanguageHelper::Format("stash_to_spare_used", ListOf({most}),
                                                         TaskTitles::GetNeedIdName(way_.unitid()))
                                : LanguageHelper::Format("stash_to_spare", ListOf({most}));
  desc->Set(LanguageHelper::Format("TaskReasons", toSpare, advice));
}

void StashUpTipDialog::Sell() {
  TaskModule& tasks = GameManager::TaskModule();
  const StashType type = dialogContext.stashType;
  const int order = tasks.IsCreateNpcOrderTask(type);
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
