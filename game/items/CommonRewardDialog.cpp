/*
 * Shows rewards that pop up one by one. ShowStart hands the rewards and the caller's function to
 * Keep, fills the cells with growing delays, and holds back both ways to close until the last cell
 * is due.
 */
#include "game/items/CommonRewardDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/ui/general/UGMAnimUtil.h"

namespace game {

VIEW(CommonRewardDialog, UI::Dialog)

namespace {

constexpr float kBetweenCells = 0.2f, kMoment = 0.8f;  // seconds

}  // namespace

void CommonRewardDialog::ShowDialog(std::string titleKey, std::string desKey,
                                    std::vector<ItemConf> rewardList, std::function<void()> action) {
  UI::Show<CommonRewardDialog>(
      {std::move(titleKey), std::move(desKey), std::move(rewardList), std::move(action)});
}

void CommonRewardDialog::ShowStart() {
  title->Set(LanguageHelper::Text(dialogContext.TitleKey.empty() ? "ach_ui_reward" : dialogContext.TitleKey));
  des->Set(LanguageHelper::Text(dialogContext.DesKey.empty() ? "tap_to_continue" : dialogContext.DesKey));

  Keep({.itemList = dialogContext.RewardList, .webSendCallBack = dialogContext.OnCloseAction},
       *rewardLayout->object);
  // One sum times everything: three rewards pop up at 0.2, 0.4 and 0.6 seconds, the exit button
  // comes at 0.6 and the tap anywhere at 1.4. The cells must therefore be filled before the
  // buttons are scheduled.
  float delay = 0;
  rewardLayout.Show(dialogContext.RewardList, [&](CommonRewardItem& cell, ItemConf reward) {
    cell.SetRewardItemInfo(reward);
    UGMAnimUtil::PopIn(*cell.object, delay += kBetweenCells);
  });
  // An impatient tap anywhere would close it before the last reward was seen.
  for (Button* button : {exitBtn.Get(), anywhere.Get()}) {
    button->object->SetActive(false);
    Invoke(delay, [button] { button->object->SetActive(true); });
    delay += kMoment;
  }
}

}  // namespace game
