/*
 * Shows the history of the life tree's vitality as bars with a line over them, beside a scale of
 * stages and a list of what each stage gives. ShowStart builds what stays the same and subscribes
 * to changes; RefreshUi then redraws what depends on the player. The line and the scale take their
 * heights from ShareOf, so a point on the line can be read against the stages. The event's dialog
 * reuses the list of stages, without taps.
 */
#include "game/events/vitality/LineChartDialog.h"

#include "engine/core/Phrase.h"
#include "engine/ui/Box.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigRows.h"
#include "game/config/records/LifeSystemConfig.h"
#include "game/events/ActivityModule.h"
#include "game/events/VitalityModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/LifeStages.h"
#include "game/rules/Weekday.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/StealInfoDialog.h"

namespace game {

VIEW(BarChartItem, View)
VIEW(StageInfoItem, View)
VIEW(SpriteLine, View)
VIEW(ActBuffItem, View)
VIEW(LineChartBuffItem, View)
VIEW(LineChartDialog, UI::Dialog)
VIEW(LifeTreeActivityInfoDialog, UI::Dialog)

namespace {

constexpr std::string_view kPurple = "#8A4B97", kGreen = "#1F9D03";

const LifeStageItem* CurrentStage() {
  // May be null, so callers have to check.
  return StageAt(VitalityModule::Config(), GameManager::PlayerData().Vitality());
}

// Of the chart's height.
float ShareOf(int vitality) {
  const LifeSystemConfig& range = VitalityModule::Config();
  // At least 1, so that equal limits don't divide by zero. With limits of 100 and 600 a vitality
  // of 225 gives 0.25; values outside the limits stick to the nearer edge.
  const auto whole = float(std::max(range.lifeMax - range.lifeMin, 1));
  return std::clamp(float(vitality - range.lifeMin) / whole, 0.f, 1.f);
}

}  // namespace

void BarChartItem::SetData(const ws::LifeRecord& record, bool isLast, float barHigh) {
  constexpr float kLowest = 20;
  constexpr Color kNow = Color::Hex(0x2F7D12);
  const LifeStageItem* stage = StageAt(VitalityModule::Config(), record.lifeval());
  look->SetCurrentState(stage ? fmt::format("Stage{}", stage->stage) : "None");
  // Only the height changes. The least vitality still gets a bar of 20, and with barHigh at 250 a
  // share of one half gives 145.
  bar->GetBox().SetSize({bar->GetBox().Size().x, kLowest + barHigh * ShareOf(record.lifeval())});
  recordText->Set(std::to_string(record.lifeval()));
  recordText->color = isLast ? kNow : palette::Ink;
  arrow->SetActive(isLast);
  // In seconds. A record that is a full day old or more is named by its weekday, a younger one by
  // its local time, and the last one is called "now" whatever its age.
  constexpr int kDay = 86'400;
  const int time = int(record.recordtime());
  timeText->Set(isLast ? LanguageHelper::Text("now")
                : time + kDay <= DateUtil::NewDate()
                    ? LanguageHelper::Text(fmt::format("weekday_{}", WeekdayAt(time)))
                    : Phrase(DateUtil::ToLocalHHmmFormat(time)));
}

void StageInfoItem::SetData(const LifeStageItem& stage, float barHigh) {
  icon->sprite = VitalityModule::TreeOf(stage);
  valueText->Set(std::to_string(stage.maxVal));
  Box& box = *Box::Of(object);
  // Anchored to the lower left corner, so that the position counts upwards from the foot of the
  // chart, as ShareOf does.
  box.SetAnchors({0, 0}, {0, 0});
  box.SetPosition({box.Size().x / 2, barHigh * ShareOf(stage.maxVal)});
}

void SpriteLine::UpdatePositionAndRotation(Vec2 start, Vec2 end) {
  // One box is stretched and turned into the line: from (0, 0) to (30, 40) its middle lies at (15,
  // 20), it is 50 long and turned by about 53 degrees. atan2 also copes with an upright line,
  // where way.x is 0.
  const Vec2 way = end - start;
  Box& box = *Box::Of(object);
  box.SetAnchors({0, 0}, {0, 0});
  box.SetPosition((start + end) / 2.f);
  box.SetSize({glm::length(way), lineWidth});
  object->SetLocalRotation(glm::angleAxis(std::atan2(way.y, way.x), Vec3(0, 0, 1)));
}

void ActBuffItem::ShowStages(const List<ActBuffItem>& list, int chosen,
                             std::function<void(int stage)> onTap) {
  // One row fewer than stages, and none for an empty config. Row 0 shows the second stage together
  // with the first one's maxVal, the value it lies above.
  const int count = std::max(int(VitalityModule::Config().lifeStage.size()) - 1, 0);
  list->Show(count, [chosen, onTap = std::move(onTap)](int place, Object& cell) {
    const std::vector<LifeStageItem>& all = VitalityModule::Config().lifeStage;
    const LifeStageItem &before = all.at(size_t(place)), &stage = all.at(size_t(place) + 1);
    ActBuffItem& row = *cell.Get<ActBuffItem>();
    row.look->SetCurrentState(stage.stage == chosen ? "Chosen" : "Other");
    row.icon->sprite = VitalityModule::TreeOf(stage);
    row.vitalityText->Set(std::to_string(before.maxVal));
    row.bonusText->Set(fmt::format("+{}%", VitalityModule::GetCropSpeedUpBuff(stage)));
    // `Set` and not `Add`, as the same row can be filled again after each tap. The handler keeps
    // copies of the callback and the stage's number, not references into the config.
    row.button->onClick.Set([onTap, number = stage.stage] {
      // The callback may be empty: the event's dialog passes null.
      if (onTap) onTap(number);
    });
  });
}

void LineChartDialog::ShowStart() {
  infoButton->onClick.Add([] {
    StealInfoDialog::ShowDialog({LanguageHelper::Text("VitalityInfoTitle"),
                                 LanguageHelper::Text("VitalityInfoDesc"), LanguageHelper::Text("confirm")});
  });
  earnedText->Set(LanguageHelper::Format("vitality_earned", kCropsPerHeart));
  look->SetCurrentState(
      GameManager::ActivityModule().GetActivityListConfigConfDataByType(ActivityType::LifeTree) ? "Blessed"
                                                                                                : "Resting");
  crops.Show(VitalityModule::GetTargetIds(),
             [](LineChartBuffItem& cell, int crop) { cell.icon->sprite = ItemArt::GetItemSprite(crop); });
  // The scale depends only on the config, so it is built once and left out of RefreshUi.
  for (const LifeStageItem& stage : VitalityModule::Config().lifeStage)
    Run::Get<Views>().Open<StageInfoItem>(stageInfoParent)->SetData(stage, barHigh);
  // Two sources can change the chart: the history of records and the player's own data. Both lead
  // to the same refresh.
  subscriptions_ += GameManager::VitalityModule().RefreshLifeInfo.Subscribe([this] { RefreshUi(); });
  Listen<PlayerDataChangeEvent>([this] { RefreshUi(); });
  RefreshUi();
}

void LineChartDialog::RefreshUi() {
  vitalityText->Set(std::to_string(GameManager::PlayerData().Vitality()));
  const LifeStageItem* stage = CurrentStage();
  if (stage) icon->sprite = VitalityModule::TreeOf(*stage);
  // The bonus list jumps to the current stage only when that has changed. A refresh within the
  // same stage leaves the one that the player has tapped.
  if (stage && std::exchange(currentStage_, stage->stage) != stage->stage) ToggleBuffStage(stage->stage);
  const auto& records = GameManager::VitalityModule().lifeInfo.liferecords();
  // The first record has no bar. Of 10 records, place 0 shows the second and place 8 the last,
  // which is marked as the present. The records are captured by value, so the function doesn't
  // depend on lifeInfo staying as it is.
  bars->Show(std::max(records.size() - 1, 0), [records, high = barHigh](int place, Object& cell) {
    cell.Get<BarChartItem>()->SetData(records[place + 1], place + 2 == records.size(), high);
  });
  RefreshLineChart();
}

void LineChartDialog::RefreshLineChart() {
  // The old stretches are removed before new ones are made. Some may be gone already, hence the
  // check.
  for (const Ref<SpriteLine>& old : std::exchange(lines_, {}))
    if (old) old->object->Destroy();
  // Ten records have nine gaps, so a width of 900 gives steps of 100. At least one gap is assumed,
  // against division by zero.
  const float step = Box::Of(lineChartParent)->Size().x / float(std::max(lineChartCount - 1, 1));
  Vec2 last{0};
  for (int place = 0; const ws::LifeRecord& record : GameManager::VitalityModule().lifeInfo.liferecords()) {
    const Vec2 point{step * float(place), barHigh * ShareOf(record.lifeval())};
    // The first record only sets the starting point; n records make n - 1 stretches.
    if (place++ > 0) {
      lines_.emplace_back(Run::Get<Views>().Open<SpriteLine>(lineChartParent));
      lines_.back()->UpdatePositionAndRotation(last, point);
    }
    last = point;
  }
}

void LineChartDialog::ToggleBuffStage(int stage) {
  const LifeStageItem* shown = FindRow(VitalityModule::Config().lifeStage, &LifeStageItem::stage, stage);
  // An unknown stage leaves text and list as they are.
  if (!shown) return;
  bonusText->Set(LanguageHelper::Format(
      "Vitality_Bonus_Crops_Grow",
      Phrase::Colored(kGreen, fmt::format("{}%", VitalityModule::GetCropSpeedUpBuff(*shown)))));
  // Filling the list again moves the Chosen mark. A tap on a row comes back to this method with
  // that row's stage; currentStage_ isn't touched by it.
  ActBuffItem::ShowStages(stages, stage, [this](int tapped) { ToggleBuffStage(tapped); });
}

void LifeTreeActivityInfoDialog::ShowStart() {
  const LifeStageItem* current = CurrentStage();
  // 0 is passed when the player has no stage.
  ActBuffItem::ShowStages(stages, current ? current->stage : 0, nullptr);
  blessingText->Set(LanguageHelper::Format("Rain_Blessing_Desc",
                                           Phrase::Colored(kPurple, VitalityModule::GetTargetString())));
  goldenCropsText->Set(LanguageHelper::Format(
      "Golden_Crops_Desc", Phrase::Colored(kPurple, LanguageHelper::Text("Golden_Crops"))));
  goButton->onClick.Add([this] { ActivityModule::CommonJump(dialogContext.event); });
}

}  // namespace game
