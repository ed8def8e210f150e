/*
 * Shows an event's rewards as chests on a slider. GetSliderRewardData packs the module's rows into
 * the slider's own records, and ChestButton unpacks them again to ask the module for a chest's
 * state or to claim. EventProgress fills the slider once and then updates it at each
 * PushActivityInfoUpdate; the dialog adds its buttons around that.
 */
#include "game/events/liveevents/ProgressRewardDialog.h"

#include "engine/core/Phrase.h"
#include "game/config/language/LanguageHelper.h"
#include "game/net/Underway.h"
#include "game/tasks/TaskChestBubble.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

VIEW(ChestButton, View)
VIEW(EventProgress, View)
VIEW(ProgressRewardDialog, UI::Dialog)

namespace {

SliderRewardData GetSliderRewardData(int event) {
  const int top = LiveEvents().GetTopReward(event).value;
  SliderRewardData data{LiveEvents().GetActivityScore(event)};
  // Each chest carries the event's id and the top threshold beside its own level, so it can be
  // filled from its record alone. The values go by position and must keep the order of the
  // record's members.
  for (const ActivityRewardRow& row : LiveEvents().GetActivityRewardConfAllByTemplateId(event))
    data.ChestDatas.push_back(
        {data.CruCount, row.level, row.value, row.rewardList, event, top, row.valuePercent});
  return data;
}

}  // namespace

void ChestButton::Awake() {
  button->onClick.Add([this] { OnClick(); });
  button->busyWhile = [] { return Underway::Has("activity.get.reward"); };
}

void ChestButton::SetInfo(const SliderRewardChestData& chest) {
  activityId_ = chest.ActivityId;
  // Filled by position too, but in another order: here the percent comes before the items.
  row_ = {chest.Level, chest.Value, chest.ValuePercent, chest.ItemConfs};
  look->SetCurrentState(LiveEvents().GetBoxState(activityId_, row_));
  // Level 1 and below get the plain chest, 2 the silver one, and 3 and above the golden one.
  icon->sprite = chest.Level <= 1 ? "chest" : chest.Level == 2 ? "silver_chest" : "golden_chest";
  percentText->Set(fmt::format("{}%", chest.ValuePercent));
}

void ChestButton::OnClick() {
  // The chest's current sprite goes along with the claim. A chest that can't be claimed shows its
  // contents instead.
  if (LiveEvents().GetBoxCanDraw(activityId_, row_)) return LiveEvents().AddReward(activityId_, icon->sprite);
  CommonBaseBubble::Open<TaskChestBubble>(*object, row_.rewardList);
}

void EventProgress::Show(const ActivityConf& event, std::function<void()> onEnd) {
  timeText->Until(event.endtime(), std::move(onEnd));
  sliderReward->InitSliderInfo(GetSliderRewardData(event.id()));
  Listen<PushActivityInfoUpdate>(
      [this, id = event.id()] { sliderReward->UpdateSliderInfo(GetSliderRewardData(id)); });
}

void ProgressRewardDialog::ShowStart() {
  const ActivityConf* event = LiveEvents().GetActivityConfById(dialogContext.ActivityId);
  if (!event) return Close();
  progress->Show(*event, [this] { Close(); });
  infoButton->onClick.Add([this] { PercentClick(); });
  goButton->onClick.Add([this] { LiveEvents().JumpActivity(dialogContext.ActivityId, 0); });
}

void ProgressRewardDialog::PercentClick() {
  const int id = dialogContext.ActivityId, top = LiveEvents().GetTopReward(id).value;
  // A score of 45 with a top of 60 gives 75, and fractions are dropped. Widening to 64 bits before
  // the product avoids an overflow, and an event without a top reward reads 0%.
  const int64_t percent = top > 0 ? int64_t{LiveEvents().GetActivityScore(id)} * 100 / top : 0;
  CommonBaseBubble::Open<TaskTipsChestBubble>(
      *infoButton->object, LanguageHelper::Format("Exploration_progress", fmt::format("{}%", percent)));
}

}  // namespace game
