#include "game/minigames/merge/merge/MergeRewardPanel.h"

#include "game/config/records/GamePlayConfig.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/net/Underway.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskChestBubble.h"

namespace game {

VIEW(MergeRewardPanel, View)

void MergeRewardPanel::InitShow(std::vector<ChestInfo> chests, int score, std::function<void()> onSeasonEnd) {
  chests_ = std::move(chests);
  curPoint_ = score;
  object->SetActive(chests_.size() >= btn_chest.size());
  if (!object->ActiveSelf()) return;
  for (size_t i = 0; i < btn_chest.size(); ++i)
    btn_chest[i]->onClick.Add([this, i] { ShowBubble(*btn_chest[i]->object, i); });
  btn_curChest->onClick.Add([this] { OnBtnCurChestClick(); });
  btn_curChest->busyWhile = [] { return Underway::Has("gameplay.chest.get"); };
  txt_timeCountDown->Until(GameManager::CollectModule().mergeEndTime, std::move(onSeasonEnd));
  UpdateSliders();
  ShowProgress(curPoint_);
}

void MergeRewardPanel::SetChests(std::vector<ChestInfo> chests) {
  if (!object->ActiveSelf() || chests.size() < btn_chest.size()) return;
  chests_ = std::move(chests);
  UpdateSliders();
}

bool MergeRewardPanel::CanGet(size_t chest) const { return chests_[chest].IsReady(curPoint_); }

// The one after the last that was claimed.
size_t MergeRewardPanel::CurChest() const {
  size_t current = 0;
  for (size_t i = 0; i + 1 < btn_chest.size(); ++i)
    if (chests_[i].chestStatus == ChestInfo::kClaimed) current = i + 1;
  return current;
}

void MergeRewardPanel::UpdateSliders() {
  int from = 0;
  for (size_t i = 0; i < btn_chest.size(); ++i) {
    const int need = chests_[i].PointsNeeded();
    txt_target[i]->Set(std::to_string(need));
    sld_chest[i]->value = std::clamp(float(curPoint_ - from) / float(std::max(1, need - from)), 0.f, 1.f);
    effect_tick[i]->object->SetActive(chests_[i].chestStatus == ChestInfo::kClaimed);
    from = need;
  }
  const size_t current = CurChest();
  curChestImage->sprite = ChestInfo::kIcons[current];
  look->SetCurrentState(chests_[current].chestStatus == ChestInfo::kClaimed ? "Claimed"
                        : CanGet(current)                                   ? "Ready"
                                                                            : "Closed");
}

void MergeRewardPanel::ShowProgress(int points) {
  txt_progress->Set(fmt::format("{}/{}", points, chests_[CurChest()].PointsNeeded()));
}

void MergeRewardPanel::SetScore(int score) {
  if (!object->ActiveSelf()) return;
  roll_.Kill();
  roll_ = Tween::Value<float>(this, float(curPoint_), float(score), 1,
                              [this](float points) { ShowProgress(int(points)); });
  if (score > curPoint_) Tween::PunchScale(txt_progress->object, Vec3(0.2f, 0.2f, 0), 0.6f, 3);
  curPoint_ = score;
  UpdateSliders();
}

void MergeRewardPanel::OnBtnCurChestClick() {
  const size_t current = CurChest();
  if (!CanGet(current)) return ShowBubble(*btn_curChest->object, current);
  chests_[current].chestStatus = ChestInfo::kClaimed;
  for (ChestInfo& chest : GameManager::CollectModule().mergeChestList)
    if (chest.chestId == chests_[current].chestId) chest.chestStatus = ChestInfo::kClaimed;
  const auto claim = [id = chests_[current].chestId] {
    GameManager::CollectModule().SendGetChestReward(GameModuleId::Merge, id);
  };
  CloverChestAnimDialog::ShowDialog({.rewardList = chests_[current].rewards,
                                     .boxIcon = std::string(ChestInfo::kIcons[current]),
                                     .claim = claim});
  UpdateSliders();
  ShowProgress(curPoint_);
}

void MergeRewardPanel::ShowBubble(Object& at, size_t chest) {
  CommonBaseBubble::Open<MergeChestBubble>(at, chests_[chest].rewards);
}

}  // namespace game
