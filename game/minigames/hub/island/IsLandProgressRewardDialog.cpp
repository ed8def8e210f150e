/*
 * Shows one chest at a time from the track of spent power. InitUi picks the stage and draws it, at
 * the start and on every progress change. The go button follows that chest: it claims when there
 * is something to claim and otherwise leads to the island's main task. A separate button view
 * opens the window and counts the claimable stages of the same track.
 */
#include "game/minigames/hub/island/IsLandProgressRewardDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(IsLandProgressRewardDialog, UI::Dialog)
VIEW(ProgressRewardBut, View)

namespace {

const ProgDataItem& Spent() { return ProgressTracks().GetProgDataItem(ProgKey::energyConsume); }

}  // namespace

void IsLandProgressRewardDialog::ShowStart() {
  // Added once; the chest's state is asked at the click, so the handler stays right when InitUi
  // puts another stage into the chest.
  goButton->onClick.Add([this] {
    if (chestItem->IsClaimable())
      chestItem->OnClickChest();
    else
      JumpIsLand();
  });
  subscriptions_ += ProgressTracks().OnProgChange.Subscribe([this] { InitUi(); });
  InitUi();
}

void IsLandProgressRewardDialog::InitUi() {
  const ProgDataItem& track = Spent();
  countdownTimer->Until(track.endTime, [this] { Close(); });
  if (track.stageInfo.empty()) return;
  // The first that isn't claimed, or else the last.
  size_t shown = 0;
  while (shown + 1 < track.stageInfo.size() &&
         track.StateOf(track.stageInfo[shown].prog) == ProgState::Claimed)
    ++shown;
  const ProgDataItem::Stage& stage = track.stageInfo[shown];
  // Each chest counts from the threshold before it. With thresholds 50 and 120, the first claimed
  // and 70 spent, the second shows 20/70.
  const int base = shown ? track.stageInfo[shown - 1].prog : 0;
  const int needed = stage.prog - base, done = track.prog - base;
  chestProgressText->Set(LanguageHelper::Format("island_spend_power", needed));
  slider->value = needed > 0 ? std::clamp(float(done) / float(needed), 0.f, 1.f) : 0;
  slider->text = fmt::format("{}/{}", done, needed);
  chestItem->SetChestState(
      track.StateOf(stage.prog), stage.rewards,
      [self = Ref(this), threshold = stage.prog, sid = track.sid] {
        if (self) self->Close();
        GetReward(threshold, sid);
      },
      CommonBaseBubble::Side::Down);
  // Reads the state from the chest, so it has to come after SetChestState.
  goButton->text = LanguageHelper::Text(chestItem->IsClaimable() ? "task_claim" : "go");
}

// What was shown is claimed, even when the window has closed by itself meanwhile.
void IsLandProgressRewardDialog::GetReward(int threshold, int sid) {
  ProgressTracks().SendProgClaimReq(threshold, sid, ProgKey::energyConsume);
  ProgressTracks().SetProgClaim(threshold, sid, ProgKey::energyConsume);
}

void IsLandProgressRewardDialog::JumpIsLand() {
  // Fetched into a copy before the windows close, this one among them; the jump comes last.
  const std::optional<TaskData> main = GameManager::IslandModule().GetMainTask();
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  if (main) GameManager::IslandModule().TaskJump(*main);
}

void ProgressRewardBut::Awake() {
  button->onClick.Add([] { IsLandProgressRewardDialog::ShowDialog(); });
  redPointUI->Follow([] {
    const auto isClaimable = [](const auto& stage) { return stage.second == ProgState::Claimable; };
    return Waiting{.toCollect = int(std::ranges::count_if(Spent().status, isClaimable))};
  });
}

}  // namespace game
