/*
 * Shows the season's points against three chests and opens the one that is next. InitShow hides
 * the panel when there are fewer than three; SetChests and SetScore then do nothing, so the
 * drawing code can count on its chests. New chests or points are stored in chests_ and curPoint_
 * and drawn from there by UpdateSliders. CurChest picks the chest that the button, its picture and
 * the written number all refer to.
 */
#include "game/minigames/merge/merge/MergeRewardPanel.h"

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
  // A list that is too short is dropped and the old one stays, because UpdateSliders reads a chest
  // for each button without checking.
  if (!object->ActiveSelf() || chests.size() < btn_chest.size()) return;
  chests_ = std::move(chests);
  UpdateSliders();
  ShowProgress(curPoint_);
}

// The first that isn't claimed, or the last.
size_t MergeRewardPanel::CurChest() const {
  const auto isOpen = [](const ChestInfo& chest) { return chest.chestStatus != ChestInfo::kClaimed; };
  // The search leaves out the last chest, so if it finds nothing it ends on that one: with three
  // claimed chests the result is 2. The list must not be empty.
  return size_t(std::ranges::find_if(chests_.begin(), chests_.end() - 1, isOpen) - chests_.begin());
}

void MergeRewardPanel::UpdateSliders() {
  for (size_t i = 0; i < btn_chest.size(); ++i) {
    const int from = chests_[i].from, need = chests_[i].PointsNeeded();
    txt_target[i]->Set(std::to_string(need));
    btn_chest[i]->sprite = chests_[i].icon;
    // Each bar covers only its own stretch: from 100 to 300, 150 points fill a quarter. The max
    // keeps an empty stretch from dividing by zero.
    sld_chest[i]->value = std::clamp(float(curPoint_ - from) / float(std::max(1, need - from)), 0.f, 1.f);
    effect_tick[i]->object->SetActive(chests_[i].chestStatus == ChestInfo::kClaimed);
  }
  const ChestInfo& current = chests_[CurChest()];
  curChestImage->sprite = current.icon;
  // Claimed comes up only when all chests are claimed, since CurChest passes over claimed ones
  // before the last.
  look->SetCurrentState(current.chestStatus == ChestInfo::kClaimed ? "Claimed"
                        : current.IsReady(curPoint_)               ? "Ready"
                                                                   : "Closed");
}

void MergeRewardPanel::ShowProgress(int points) {
  txt_progress->Set(fmt::format("{}/{}", points, chests_[CurChest()].PointsNeeded()));
}

void MergeRewardPanel::SetScore(int score) {
  if (!object->ActiveSelf()) return;
  roll_.Kill();
  // The number rolls from the old points, so curPoint_ may change only after this and the
  // comparison below. The bars don't roll; they jump at once.
  roll_ = Tween::Value<float>(this, float(curPoint_), float(score), 1,
                              [this](float points) { ShowProgress(int(points)); });
  if (score > curPoint_) Tween::PunchScale(txt_progress->object, Vec3(0.2f, 0.2f, 0), 0.6f, 3);
  curPoint_ = score;
  UpdateSliders();
}

void MergeRewardPanel::OnBtnCurChestClick() {
  const size_t current = CurChest();
  if (!chests_[current].IsReady(curPoint_)) return ShowBubble(*btn_curChest->object, current);
  GameManager::CollectModule().OpenChest(GameModuleId::Merge, current);
  // Fetched again at once, so the ticks and the next chest follow what OpenChest has changed.
  SetChests(GameManager::CollectModule().GetSortedChestList(GameModuleId::Merge));
}

void MergeRewardPanel::ShowBubble(Object& at, size_t chest) {
  CommonBaseBubble::Open<MergeChestBubble>(at, chests_[chest].rewards);
}

}  // namespace game
