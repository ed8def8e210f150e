/*
 * Turns a medal's progress into its stage, and a stage into text and picture, with the
 * configuration as the source of thresholds and names. The map of medals starts out with an entry
 * for each configured one, without progress.
 */
#include "game/events/achievements/NewMedalModel.h"

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

const AchievementConfig& Config() { return *GameManager::ConfigModule().newConfigTable.achievementConfig; }

}  // namespace

std::vector<ws::MedalInfoV2> NewMedalModel::All() {
  std::vector<ws::MedalInfoV2> all;
  for (const MedalInfoConfData& row : Config().medalShowConfig) all.emplace_back().set_medalid(row.medalId);
  return all;
}

void NewMedalModel::Init() {
  // Starts over: progress that was held in the map is lost.
  MedalDataDic.clear();
  for (const ws::MedalInfoV2& medal : All()) MedalDataDic[medal.medalid()] = medal;
}

const MedalInfoConfData* NewMedalModel::GetMedalInfoConfData(int medalId) {
  return Config().GetMedalInfoConfData(medalId);
}

int NewMedalModel::GetMedalStage(MedalType type, int progress, const std::vector<int>& thresholds,
                                 int& nextProgress) {
  nextProgress = 0;
  // Progress 0 means none yet. For a rank this check is essential, since 0 would be below every
  // positive threshold and reach all stages.
  if (progress == 0 || thresholds.empty()) return 0;
  const auto isReached = [&](int threshold) {
    // For a rank, smaller is better.
    return type == MedalType::RankCount ? progress <= threshold : progress >= threshold;
  };
  // With thresholds 10, 50, 100 and progress 60, two are reached: stage 2, and next is
  // thresholds[2] = 100. At 100 the stage is 3 and the index is held at 2. This relies on
  // ascending thresholds.
  const auto stage = size_t(std::ranges::count_if(thresholds, isReached));
  if (type != MedalType::RankCount) nextProgress = thresholds[std::min(stage, thresholds.size() - 1)];
  return int(stage);
}

Phrase NewMedalModel::TextOf(const MedalInfoConfData& medal, int stage) {
  constexpr int kMinutesPerDay = 1440;
  if (medal.pointStage.empty()) return {};
  // Stages count from 1 and the list from 0. Stage 0 reads the first threshold, and a stage past
  // the end the last.
  const int threshold = medal.pointStage[size_t(std::clamp(stage, 1, int(medal.pointStage.size())) - 1)];
  // The limit is in minutes and is shown in whole days: 10080 / 1440 = 7.
  return medal.timeLimit < 1
             ? LanguageHelper::Format(medal.languageKey, threshold)
             : LanguageHelper::Format(medal.languageKey, medal.timeLimit / kMinutesPerDay, threshold);
}

std::string NewMedalModel::GetMedalStageIcon(int medalId, int stage, bool isUnLock) {
  const MedalInfoConfData* row = GetMedalInfoConfData(medalId);
  // Stage 0 borrows the first stage's picture, so even that needs one threshold to exist.
  if (!row || std::max(stage, 1) > std::ssize(row->pointStage)) return "";
  return fmt::format("Medal/{}_{}{}", row->imageName, std::max(stage, 1),
                     isUnLock && stage > 0 ? "" : "_Locked");
}

}  // namespace game
