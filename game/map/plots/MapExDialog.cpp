/*
 * Shows what the next plot takes and starts its unlocking. Costs builds one list, the items first
 * and the people last; RefreshData shows it and ExtendMap hands it to MissingResources::Obtain,
 * whose callback calls UnlockMap. The price depends on how many plots were begun, while the mapId
 * in the dialog's context decides which plot is unlocked.
 */
#include "game/map/plots/MapExDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/map/plots/MapLockModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/protocol/game/shop.pb.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(MapExDialog, UI::Dialog)

namespace {

// What the next plot takes: what is paid, and the people that have to live here.
std::vector<ItemConf> Costs() {
  const int next = GameManager::MapLockModule().NextPlot();
  std::vector<ItemConf> costs = MapLockModule::GetCostList(next);
  // Has to stay the last row, since RefreshData reads the people from lines.back().
  costs.push_back({kPopulationKey, MapLockModule::GetPeopleCost(next)});
  return costs;
}

// The first level whose homes and community buildings are enough for so many people; 0 if none is.
int LevelForPeople(int people) {
  // Sorted by level, which the running subtraction below relies on.
  std::map<int, int> byLevel;  // how many more can live here from that level on
  for (const BuildingConfData& building : BuildingInfo::GetAllBuildConf()) {
    for (const BuildConfig& copy : building.buildConfig) {
      const UnlockCondition* level = FindRow(copy.unlockCondition, &UnlockCondition::id, kLevelKey);
      const ItemConf* brought = FindRow(copy.rewardList, &ItemConf::id, kPopulationKey);
      if (level && brought) byLevel[level->num] += brought->num;
    }
  }
  // For 10 people, with 4 more from level 2 and 8 more from level 3, 10 falls to 6 and then to -2,
  // so the answer is 3.
  for (const auto& [level, more] : byLevel) {
    people -= more;
    if (people <= 0) return level;
  }
  return 0;
}

}  // namespace

void MapExDialog::ShowDialog(int mapId) {
  MissingResources::AskForOffer(MapLockModule::GetCostList(GameManager::MapLockModule().NextPlot()),
                                ws::ReportActionTypeUnlockMap);
  UI::Show<MapExDialog>({mapId});
}

void MapExDialog::Awake() {
  extendBtn->onClick.Add([this] { ExtendMap(); });
}

void MapExDialog::ShowStart() {
  Listen<PlayerDataChangeEvent>([this] { RefreshData(); });
  RefreshData();
}

void MapExDialog::RefreshData() {
  const std::vector<ItemConf> lines = Costs();
  time->Set(DateUtil::Duration(MapLockModule::GetUnlockTime(GameManager::MapLockModule().NextPlot())));
  UIUtil::WidenFor(*this, *costs, static_cast<int>(lines.size()));
  MissingResources::ShowOn(*extendBtn, lines);
  const int level = LevelForPeople(lines.back().num);
  const bool hasPeople = GameManager::PlayerData().CheckItemsIsEnough({lines.back()});
  // If no level brings enough homes, level is 0, this is false and the note stays empty.
  const bool mustWait = !hasPeople && level > GameManager::PlayerData().Level();
  peopleNote->Set(mustWait ? LanguageHelper::Format("expansion_people_level", level) : "");
  costs.Show(lines, [](MaterialSlot& slot, const ItemConf& cost) { slot.SetData(cost); });
}

void MapExDialog::ExtendMap() {
  // The callback may run after the dialog has gone, so it holds its own copy of the plot id and
  // checks self before closing. The unlocking doesn't depend on the dialog.
  MissingResources::Obtain(Costs(), [self = Ref(this), plot = dialogContext.mapId] {
    GameManager::MapLockModule().UnlockMap(plot);
    if (self) self->Close();
  });
}

}  // namespace game
