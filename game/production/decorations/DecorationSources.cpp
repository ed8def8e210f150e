/*
 * Finds a way to get a decoration and packs it as a name, an end time and a jump that leads there.
 * Each source function answers for one feature, and gives nothing when that feature is closed or
 * doesn't offer the unit. DecorationSource::Of asks the factory first, then the others in turn,
 * and keeps the answer that ends soonest.
 */
#include "game/production/decorations/DecorationSources.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ResourceWheelModule.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/decorations/DecorationFactoryDialog.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

using Source = std::optional<DecorationSource>;
using Feature = UnlockModuleType;

constexpr int kPaidRanks = 3;
constexpr LeagueMatchRangeType kRanges[] = {LeagueMatchRangeType::RoomLeague,
                                            LeagueMatchRangeType::GlobalLeague};

bool Has(const std::vector<ItemConf>& rewards, int unitId) { return FindRow(rewards, &ItemConf::id, unitId); }

// Looks through ranks 1 to 3 in both ranges, so up to six reward lists for a league.
bool IsRankReward(int unitId, LeagueMatchType league) {
  for (int rank = 1; rank <= kPaidRanks; ++rank) {
    for (const LeagueMatchRangeType range : kRanges) {
      if (Has(LeagueMatches().GetRewardListByRank(league, range, rank), unitId)) return true;
    }
  }
  return false;
}

Source BuildStore(int unitId) {
  const BuildingConfData* unit = BuildingInfo::GetBuildConfById(unitId);
  if (!unit || unit->isShow == BuildOpenType::Close || !BuildingInfo::CheckGarnishActivityTime(unitId))
    return {};
  const auto go = [unitId] { GameManager::TaskModule().JumpToBuildUI(unitId); };
  // A unit without an end time gets kNever. That puts it behind each source with an earlier end,
  // and makes IsJump answer false for it.
  return DecorationSource{LanguageHelper::Text("building_1title"),
                          unit->endTime ? unit->endTime : DecorationSource::kNever, go};
}

Source SeasonPass(int unitId) {
  if (!IsOpen(Feature::GoldenPassModule)) return {};
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  // The first level that has the unit wins, whether among its free or its paid rewards, and the
  // jump opens the rewards at that level.
  for (const GoldenPassRewardLevel& level : pass.GetConfigDataList()) {
    if (!Has(level.freeRewardList, unitId) && !Has(level.paidRewardList, unitId)) continue;
    const auto go = [index = level.index] { GameManager::GoldenPassModule().ShowRewardDialog(index); };
    return DecorationSource{LanguageHelper::Text("home_ticket"), pass.GetPassOverTime(), go};
  }
  return {};
}

Source LiveEvent(int unitId) {
  if (!IsOpen(Feature::Activity)) return {};
  const ActivityModule& events = GameManager::ActivityModule();
  for (const int id : events.GetActivityList()) {
    for (const ActivityRewardRow& row : events.GetActivityRewardConfAllByTemplateId(id)) {
      // A row whose box has been drawn no longer counts, so an event is a source only while an
      // undrawn row holds the unit.
      if (events.GetBoxIsDraw(id, row.level) || !Has(row.rewardList, unitId)) continue;
      const ActivityConf& event = *events.GetActivityConfById(id);
      return DecorationSource{LanguageHelper::Text(event.title()), event.endtime(),
                              [id, unitId] { GameManager::ActivityModule().JumpActivity(id, unitId); }};
    }
  }
  return {};
}

void GoToWheel() {
  GameManager::TaskModule().JumpToUnit(int(SpecialBuildingUnitId::Turntable), false, ResourceWheelUI::Open);
}

// The first wheel with the unit in one of its slots gives the end time. The jump is the same
// whichever wheel that is.
Source Wheel(int unitId) {
  if (!IsOpen(Feature::ResourceWheel)) return {};
  const ResourceWheelModule& wheels = GameManager::ResourceWheelModule();
  for (const ws::PushTurntableInfo& wheel : wheels.TurntableInfos.turnlist())
    for (const ws::TurnRwd& slot : wheel.turnconfig().turnreward().rewardconfig())
      for (const ws::CommonItemInfo& item : slot.rewardlist())
        if (item.itemid() == unitId)
          return DecorationSource{LanguageHelper::Text("spin_boat"), wheel.turnconfig().endtime(), GoToWheel};
  return {};
}

Source League(int unitId) {
  if (!IsOpen(Feature::LeagueMatchModule)) return {};
  LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  // The ids run from 1 up to and including LaborUnion. An id that yields None is passed over.
  for (int id = 1; id <= int(LeagueMatchType::LaborUnion); ++id) {
    const LeagueMatchType type = leagues.GetLeagueMatchType(id);
    if (type == LeagueMatchType::None || !IsRankReward(unitId, type)) continue;
    // The jump refers to the module itself and not to the local name for it, so it can be called
    // after this function has returned.
    return DecorationSource{leagues.GetLeagueMatchNameByMatchType(type), leagues.GetLeagueMatchEndTime(type),
                            [&leagues, type] { leagues.ShowLeagueMatchDialog(type); }};
  }
  return {};
}

}  // namespace

// The factory wins outright when its current event has the unit, even if another source would end
// sooner.
std::optional<DecorationSource> DecorationSource::Of(int unitId) {
  const ActivityProductDetailList* event = DecorationFactoryModule::GetActivityProductDetailList();
  if (event && event->Find(unitId))
    return DecorationSource{LanguageHelper::Text("Decoration_Work"), event->endTime,
                            DecorationFactoryDialog::ShowDialog};
  Source first;
  for (const auto ask : {BuildStore, SeasonPass, LiveEvent, Wheel, League}) {
    Source source = ask(unitId);
    // With a pass that ends at 500 and an event that ends at 400, the event is kept. The
    // comparison is strict, so at equal times the source asked earlier stays, and the order of the
    // list decides.
    if (source && (!first || source->endTime < first->endTime)) first = std::move(source);
  }
  return first;
}

}  // namespace game
