#include "game/player/warehouse/StashUpTipDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/orders/TradingDialog.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StashUpTipDialog, UI::Dialog, "Stash/StashUpTipDialog")

void StashUpTipDialog::ShowDialog(StashType type) {
  GameManager::UIModule().ShowDialog<StashUpTipDialog>(StashUpTipDialogContext{type});
}

void StashUpTipDialog::Awake() {
  close->onClick.Subscribe([this] { Close(); }).Keep();
  sell->onClick.Subscribe([this] { Sell(); }).Keep();
  upgrade->onClick
      .Subscribe([this] {
        const StashType type = stashType_;
        Close();
        StashUpgradeDialog::ShowDialog(type, true);
      })
      .Keep();
}

void StashUpTipDialog::ShowStart() {
  UI::Dialog::ShowStart();
  const auto* context = Context<StashUpTipDialogContext>();
  stashType_ = context ? context->stashType : StashType::Crop;
  const Phrase name = LanguageHelper::Text(GetStashLanguageKeyByStashType(stashType_));
  title->Set(LanguageHelper::Format("StashUpTitle", name));
  desc->Set(LanguageHelper::Format("StashUpDesc", name));
  icon->sprite = GetStashIcon(stashType_);
}

void StashUpTipDialog::Sell() {
  TaskModule& tasks = GameManager::TaskModule();
  const StashType type = stashType_;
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
