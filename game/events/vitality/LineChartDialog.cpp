#include "game/events/vitality/LineChartDialog.h"

#include "engine/core/Phrase.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/LifeSystemConfig.h"
#include "game/events/ActivityModule.h"
#include "game/events/VitalityModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/LifeStages.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/StealInfoDialog.h"

// Pending: SpriteLine, and the stages' toggles and colours.
namespace game {

VIEW(BarChartItem, View, "Vitality/BarChartItem")
VIEW(ActBuffItem, View, "Vitality/ActBuffItem")
VIEW(LineChartBuffItem, View, "Vitality/LineChartBuffItem")
VIEW(LineChartDialog, UI::Dialog, "Vitality/LineChartDialog")
VIEW(LifeTreeActivityInfoDialog, UI::Dialog, "Vitality/LifeTreeActivityInfoDialog")

namespace {

constexpr std::string_view kPurple = "#8A4B97", kGreen = "#1F9D03";

const LifeStageItem* CurrentStage() {
  return StageAt(VitalityModule::Config(), GameManager::PlayerData().Vitality());
}

}  // namespace

void BarChartItem::SetData(const ws::LifeRecord& record, bool isLast) {
  constexpr float kLowest = 20;
  const LifeSystemConfig& range = VitalityModule::Config();
  const float share =
      float(record.lifeval() - range.lifeMin) / float(std::max(range.lifeMax - range.lifeMin, 1));
  look->SetCurrentState(isLast ? "Now" : "Past");
  bar->GetBox().SetSize({bar->GetBox().Size().x, kLowest + barHigh * std::clamp(share, 0.f, 1.f)});
  recordText->Set(std::to_string(record.lifeval()));
  timeText->Set(isLast ? LanguageHelper::Text("now")
                       : Phrase(DateUtil::ToLocalHHmmFormat(int(record.recordtime()))));
}

void ActBuffItem::ShowStages(const List<ActBuffItem>& list) {
  list->Show(std::max(int(VitalityModule::Config().lifeStage.size()) - 1, 0), [](int place, Object& cell) {
    const std::vector<LifeStageItem>& all = VitalityModule::Config().lifeStage;
    const LifeStageItem &before = all.at(size_t(place)), &stage = all.at(size_t(place) + 1);
    ActBuffItem& row = *cell.Get<ActBuffItem>();
    row.look->SetCurrentState(&stage == CurrentStage() ? "Current" : "Other");
    row.icon->sprite = VitalityModule::TreeOf(stage);
    row.vitalityText->Set(fmt::format("> {}", before.maxVal));
    row.bonusText->Set(fmt::format("+{}%", VitalityModule::GetCropSpeedUpBuff(stage)));
  });
}

void LineChartDialog::ShowStart() {
  infoButton->onClick.Add([] {
    StealInfoDialog::ShowDialog({LanguageHelper::Text("VitalityInfoTitle"),
                                 LanguageHelper::Text("VitalityInfoDesc"), LanguageHelper::Text("confirm")});
  });
  look->SetCurrentState(
      GameManager::ActivityModule().GetActivityListConfigConfDataByType(ActivityType::LifeTree) ? "Blessed"
                                                                                                : "Resting");
  crops.Show(VitalityModule::GetTargetIds(),
             [](LineChartBuffItem& cell, int crop) { cell.icon->sprite = ItemArt::GetItemSprite(crop); });
  subscriptions_ += GameManager::VitalityModule().RefreshLifeInfo.Subscribe([this] { RefreshUi(); });
  Listen<PlayerDataChangeEvent>([this] { RefreshUi(); });
  RefreshUi();
}

void LineChartDialog::RefreshUi() {
  vitalityText->Set(std::to_string(GameManager::PlayerData().Vitality()));
  if (const LifeStageItem* stage = CurrentStage()) {
    icon->sprite = VitalityModule::TreeOf(*stage);
    bonusText->Set(LanguageHelper::Format(
        "Vitality_Bonus_Crops_Grow",
        Phrase::Colored(kGreen, fmt::format("{}%", VitalityModule::GetCropSpeedUpBuff(*stage)))));
  }
  ActBuffItem::ShowStages(stages);
  const auto& records = GameManager::VitalityModule().lifeInfo.liferecords();
  bars->Show(records.size(), [records](int place, Object& cell) {
    cell.Get<BarChartItem>()->SetData(records[place], place + 1 == records.size());
  });
}

void LifeTreeActivityInfoDialog::ShowStart() {
  ActBuffItem::ShowStages(stages);
  blessingText->Set(LanguageHelper::Format("Rain_Blessing_Desc",
                                           Phrase::Colored(kPurple, VitalityModule::GetTargetString())));
  goldenCropsText->Set(LanguageHelper::Format(
      "Golden_Crops_Desc", Phrase::Colored(kPurple, LanguageHelper::Text("Golden_Crops"))));
  goButton->onClick.Add([this] { ActivityModule::CommonJump(dialogContext.event); });
}

}  // namespace game
