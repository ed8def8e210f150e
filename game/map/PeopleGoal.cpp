/*
 * Finds out which building or plot of land more inhabitants would open next, and which homes would
 * bring them. Next gathers the candidates, drops those that the population already suffices for
 * and picks the nearest. HomesFor turns a number of lacking people into a shopping list by trying
 * all combinations of homes in Cheapest. Nothing is stored: each call reads the current state of
 * the player and the units.
 */
#include "game/map/PeopleGoal.h"

#include <span>

#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildOffer.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"

namespace game {

namespace {

// The order of the fields is the order of the comparison: fewer people lacking wins first, then
// fewer coins, and the list of homes only settles a tie. Moving a field would change which plan is
// chosen.
struct HomePlan {
  int lacking = 0, coins = 0;
  std::vector<int> homes = {};
  auto operator<=>(const HomePlan&) const = default;
};

// Tries the first kind not at all, once, twice and so on up to its limit, each time with the best
// use of the other kinds. With 10 lacking, A bringing 6 for 100 coins and B bringing 12 for 150,
// two of A cost 200 and one B 150, so B wins. The work grows quickly with the number of kinds and
// copies.
HomePlan Cheapest(std::span<const int> kinds, HomePlan plan) {
  if (kinds.empty() || plan.lacking == 0) return plan;
  const int home = kinds.front(), most = BuildingInfo::GetBuildNumberForLevel(home);
  HomePlan best = Cheapest(kinds.subspan(1), plan);
  // Counts on from the copies that the player owns, since people and cost depend on which copy it
  // is.
  for (int copy = GameManager::UserResourceManager().GetOwnBuildNum(home); copy < most && plan.lacking > 0;) {
    ++copy;
    // People beyond the need count for nothing, so that coins alone decide between plans that
    // suffice.
    plan.lacking = std::max(0, plan.lacking - BuildingInfo::GetBuildPopulation(home, copy));
    // Only coins are added up; other items in the cost don't influence the choice.
    for (const ItemConf& cost : BuildingInfo::GetBuildCostById(home, copy))
      if (cost.id == kCoinKey) plan.coins += cost.num;
    plan.homes.push_back(home);
    best = std::min(best, Cheapest(kinds.subspan(1), plan));
  }
  return best;
}

}  // namespace

std::optional<PeopleGoal> PeopleGoal::Next() {
  const UserResourceManager& units = GameManager::UserResourceManager();
  const MapLockModule& land = GameManager::MapLockModule();
  std::vector<PeopleGoal> goals;
  if (!land.canUnlockPrefabs.empty()) goals.push_back({MapLockModule::GetPeopleCost(land.NextPlot())});
  for (const BuildingType type : {BuildingType::Factory, BuildingType::Till})
    for (const int unitId : BuildOffer::Units(type, GarnishType::All))
      if (!units.IsBuildExceedsNumLimit(unitId))
        goals.push_back(
            {BuildingInfo::GetBuildConditionPopulationById(unitId, units.GetNextBuildNumOrMax(unitId)),
             unitId, BuildOffer(unitId).level});
  std::erase_if(goals, [](const PeopleGoal& goal) { return goal.Lacking() == 0; });
  // Level 0, already reached, comes first, then kinds the player doesn't own, then the fewest
  // people. A new factory for 120 people therefore beats a second copy of another for 90. Land has
  // unitId 0 and counts as new; it was added first and so wins a tie.
  const auto next = std::ranges::min_element(goals, {}, [&](const PeopleGoal& goal) {
    return std::tuple(goal.level, goal.unitId && units.GetOwnBuildNum(goal.unitId) > 0, goal.people);
  });
  return next == goals.end() ? std::nullopt : std::optional(*next);
}

int PeopleGoal::Lacking() const { return std::max(0, people - GameManager::PlayerData().Population()); }

int PeopleGoal::LackingFor(int unitId) {
  const int copy = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
  return PeopleGoal{BuildingInfo::GetBuildConditionPopulationById(unitId, copy)}.Lacking();
}

std::vector<int> PeopleGoal::HomesFor(int lacking) {
  return Cheapest(BuildOffer::Units(BuildingType::Tenement, GarnishType::All), {lacking}).homes;
}

int PeopleGoal::LevelOfMoreHomes() {
  int level = 0;
  for (const BuildingType type : {BuildingType::Tenement, BuildingType::Community}) {
    // One kind of either type that is open settles it, whatever level was found before.
    if (BuildOffer::HasOpen(type)) return 0;
    // The lowest level above 0 wins. When no kind names one, the result is 0 as well.
    for (const int unitId : BuildOffer::Units(type, GarnishType::All))
      if (const int opens = BuildOffer(unitId).level; opens && (!level || opens < level)) level = opens;
  }
  return level;
}

Phrase PeopleGoal::Name() const {
  return unitId ? ItemInfo::GetNameByUnitId(unitId) : LanguageHelper::Text("more_land");
}

}  // namespace game
