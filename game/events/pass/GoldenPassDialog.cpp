/*
 * Runs the window of the season pass: header, three tabs with a panel each, and the bar of points.
 * ShowStart settles the first page, subscribes the tabs and opens that page; each switch closes
 * the panels before one is opened. The pass module holds the state, and its changes redraw the
 * header. The mask over the page is on a timer that is set anew with each switch.
 */
#include "game/events/pass/GoldenPassDialog.h"

#include "engine/core/Phrase.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/packs/ShopGoldenPassDialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

VIEW(BpResourceBarPage, ResourceBarBase)
VIEW(GoldenPassDialog, UI::Dialog)

void BpResourceBarPage::SetDigitalDataShow(int score) {
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  const int level = pass.GetCurLevel(score);
  // 0 means that nothing was shown yet, so the first drawing doesn't burst.
  if (level_ != 0 && level > level_) effect->Burst();
  level_ = level;

  const GoldenPassRewardLevel *reached = pass.GetPassConfigDataByIndex(level),
                              *next = pass.GetPassConfigDataByIndex(level + 1);
  // Between levels at 300 and 400 points, a score of 340 shows 40/100. After a last level at 500
  // with boxes of 50, a score of 620 leaves 120, which shows as 20/50. Without a next level or a
  // box, step is 0 and the bar is shown full.
  const int from = reached ? reached->needPoints : 0,
            step = next ? next->needPoints - from : pass.GetBpFindBoxScore();
  const int within = step > 0 ? std::max(score - from, 0) % step : 0;
  look->SetCurrentState(!next && step > 0 ? "Box" : "Level");
  levelText->Set(level + 1 < pass.GetCurPassMaxLevel() ? Phrase(std::to_string(level + 1))
                                                       : LanguageHelper::Text("bp_level_max_short"));
  number->Set(step > 0 ? Phrase(fmt::format("{}/{}", within, step))
                       : LanguageHelper::Text("bp_level_max_label"));
  slider->value = step > 0 ? float(within) / float(step) : 1;
}

void GoldenPassDialog::OfferPremium(int buffId) { ShopGoldenPassDialog::ShowDialog(false, buffId); }

void GoldenPassDialog::ShowStart() {
  using enum GoldenPassType;
  GoldenPassModule& pass = GameManager::GoldenPassModule();
  subscriptions_ += pass.onChanged.Subscribe([this] { ShowHeader(); });
  ShowHeader();
  missionPoint->Follow([&pass] { return Waiting{.toCollect = pass.CompleteTaskCount()}; });
  rewardPoint->Follow([&pass] { return Waiting{.toCollect = pass.UnclaimedAwardCount}; });
  lockState->onClick.Add([] { OfferPremium(); });

  GoldenPassType first = dialogContext.Type;
  // Default is -1 and has to be replaced before it serves as an index below. Finished tasks go
  // before waiting rewards.
  if (first == Default)
    first = pass.CompleteTaskCount() == 0 && pass.UnclaimedAwardCount > 0 ? Reward : Mission;
  // Must come before the page is opened, since the reward panel uses up the jump in OpenPanel.
  rewardPanel->SetRewardJumpContent(dialogContext.RewardIndex);
  Toggle* const tabs[] = {missionTab.Get(), rewardTab.Get(), benefitTab.Get()};
  // Set before the tabs are subscribed, so that the first page is opened once, by the call at the
  // end. The values of the enum are the places in this array.
  tabs[int(first)]->Set(true);
  for (const GoldenPassType page : {Mission, Reward, Benefit}) {
    subscriptions_ += tabs[int(page)]->onChanged.Subscribe([this, page](bool isOn) {
      if (isOn) PanelShowForType(page);
    });
  }
  PanelShowForType(first);
}

void GoldenPassDialog::PanelShowForType(GoldenPassType page) {
  // Closes the three panels whichever was open, so this needs no record of the former page.
  ClosePanels();
  TabPanelBase* const panels[] = {missionPanel.Get(), rewardPanel.Get(), benefitPanel.Get()};
  RefreshTaskMaskForMission(page == GoldenPassType::Mission);
  panels[int(page)]->OpenPanel();
}

void GoldenPassDialog::RefreshTaskMaskForMission(bool isMission) {
  const int waiting = isMission ? GameManager::GoldenPassModule().CompleteTaskCount() : 0;
  taskMask->SetActive(waiting > 0);
  // The timer of an earlier visit would lift the new mask too soon. On other pages waiting is 0,
  // so the mask goes off at once and no timer starts.
  unmask_.Kill();
  if (waiting > 0)
    unmask_ = Tween::Chain(taskMask, {Tween::Pause(float(waiting * MissionPanel::kSecondsPerTask)),
                                      Tween::Call([this] { taskMask->SetActive(false); })});
}

void GoldenPassDialog::CloseStart() {
  ClosePanels();
  if (dialogContext.OpenShop) UI::Show<RechargeStoreDialog>({});
}

void GoldenPassDialog::ClosePanels() {
  missionPanel->ClosePanel();
  rewardPanel->ClosePanel();
  benefitPanel->ClosePanel();
}

void GoldenPassDialog::ShowHeader() {
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  look->SetCurrentState(pass.isBuy ? "Premium" : "Free");
  desEndTime->Until(pass.GetPassOverTime());
}

}  // namespace game
