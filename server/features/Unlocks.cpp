/*
 * Works out from the sheets what is open to a player, and stores just which buildings they have
 * looked at and which prizes they haven't. ListUnlocks turns the row of one level into locks:
 * TellUnlocks pushes those of a level just reached, AddUnlocks puts those of all levels and the
 * unseen prizes into the snapshot. MarkAsSeen checks its request against that same list. Buildings
 * open by level alone, goods by any of the ways in Knows.
 */
#include "server/features/Unlocks.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Mastery.h"

namespace server {
namespace {

struct SeenUnlocks {
  std::vector<int> units;
  bool Has(int unit) const { return std::ranges::find(units, unit) != units.end(); }
  FIELDS(units)
};

// Buildings that the player has won, and hasn't looked at in the store yet.
struct UnseenPrizes {
  std::vector<int> units;
  FIELDS(units)
};

ws::UnitLock NewsOf(int prize) { return ws::UnitLock({.unitid = prize, .newlocked = 1}); }

const game::UserBaseConfig& Levels() { return Data().levels; }

// What opens goods to a player, by item.
struct Openings {
  Openings() {
    // Must run before the loop over the workshops, which reads `levels`. The first row that names
    // an item counts; later ones don't replace it.
    for (const game::LevelConfData& row : Levels().growConfig.levelConfig)
      for (const int opened : row.unlockItems) levels.try_emplace(opened, row.level);
    for (const game::BuildingConfData& workshop : Data().buildings.buildingDetailV2.detailList) {
      // The condition on the first copy tells from which level the workshop can be had. Without
      // one, the workshop opens no goods here.
      const game::BuildConfig* first = workshop.Copy(1);
      const auto* level =
          first ? game::FindRow(first->unlockCondition, &game::UnlockCondition::id, game::kLevelKey)
                : nullptr;
      // For a workshop of level 8, goods of level 5 come with it, but goods of level 12 don't:
      // owning it must not open them early. Goods that no row names count as level 0.
      for (const int item : workshop.productIdList)
        if (level && engine::ValueOr(levels, item) <= level->num) workshops[item].insert(workshop.id);
    }
  }
  std::map<int, int> levels;               // none for what every level has
  std::map<int, std::set<int>> workshops;  // those that they come with
};

// One more of a building that the player has is no news.
bool BringsFirst(const game::LevelConfData& level, int unit) {
  // Some row must name the building, since the result is used unchecked. ListUnlocks passes units
  // from the row itself.
  const auto first = std::ranges::find_if(Levels().growConfig.levelConfig, [unit](const auto& row) {
    return std::ranges::count(row.unlockBuilds, unit) > 0;
  });
  return first->level == level.level;
}

void ListUnlocks(Player& player, const game::LevelConfData& level,
                 google::protobuf::RepeatedPtrField<ws::UnitLock>& list) {
  const bool isOpen = level.level <= CountItem(player, game::kLevelKey);
  // Goods can be open before their level, so they ask Knows and not `isOpen`.
  for (const int item : level.unlockItems)
    *list.Add() = ws::UnitLock({.unitid = item, .locked = !Knows(player, item)});
  // What everybody begins with is no news.
  for (const int unit : level.unlockBuilds)
    if (BringsFirst(level, unit))
      *list.Add() =
          ws::UnitLock({.unitid = unit,
                        .locked = !isOpen,
                        .newlocked = isOpen && level.level > 1 && !player.Get<SeenUnlocks>().Has(unit)});
}

void MarkAsSeen(Player& player, const ws::ReadNewUnlockUnitReq& request) {
  ws::GetUserAssetResp state;
  // Level rows come before prizes in this list, so the search below meets the lock of the level
  // first. A prize whose level isn't reached is therefore found locked, and passes by `isPrize`.
  AddUnlocks(player, state);
  for (const int unit : request.unitidlist()) {
    const bool isPrize = std::ranges::count(player.Get<UnseenPrizes>().units, unit) > 0;
    if (isPrize) std::erase(player.Edit<UnseenPrizes>().units, unit);
    const auto lock = std::ranges::find(state.unitlocklist(), unit, &ws::UnitLock::unitid);
    const bool isOpen = lock != state.unitlocklist().end() && !lock->locked();
    if (!isOpen && !isPrize)
      throw Refusal{game::NetWorkErrorCode::ErrUnlock, fmt::format("{} isn't open", unit)};
    // Added once at most, as the list is stored and searched from end to end.
    if (isOpen && !player.Get<SeenUnlocks>().Has(unit)) player.Edit<SeenUnlocks>().units.push_back(unit);
  }
}

}  // namespace

bool Knows(Player& player, int item) {
  const auto& openings = engine::Run::Get<Openings>();
  if (engine::ValueOr(openings.levels, item) <= CountItem(player, game::kLevelKey)) return true;
  if (player.Get<Mastery>().byItem.contains(item)) return true;
  // Null for goods that come with no workshop; then nothing else can open them.
  const std::set<int>* workshops = engine::FindValue(openings.workshops, item);
  return workshops && std::ranges::any_of(player.Get<Island>().buildings, [workshops](const auto& entry) {
           return workshops->contains(entry.second.unit);
         });
}

void TellUnlocks(Player& player, int level) {
  ws::PushUnitLockListChange change;
  // A level without a row in the sheet brings no push.
  if (const game::LevelConfData* reached = Levels().GetOrDefault(level))
    ListUnlocks(player, *reached, *change.mutable_unitlocklist());
  if (change.unitlocklist_size() > 0) player.Push("game.unit.lock.change", change);
}

void AddUnlocks(Player& player, ws::GetUserAssetResp& state) {
  for (const game::LevelConfData& level : Levels().growConfig.levelConfig)
    ListUnlocks(player, level, *state.mutable_unitlocklist());
  for (const int prize : player.Get<UnseenPrizes>().units) *state.add_unitlocklist() = NewsOf(prize);
}

void TellPrize(Player& player, int unit) {
  std::vector<int>& unseen = player.Edit<UnseenPrizes>().units;
  // The same building won twice waits once, though each win is pushed.
  if (std::ranges::count(unseen, unit) == 0) unseen.push_back(unit);
  ws::PushUnitLockListChange change;
  *change.add_unitlocklist() = NewsOf(unit);
  player.Push("game.unit.lock.change", change);
}

FEATURE(Unlocks) {
  game.Answer("resource.unlock.review", MarkAsSeen);
  on.Snapshot(AddUnlocks);
}

}  // namespace server
