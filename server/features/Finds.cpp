// Things to pick up: each day a few of them lie beside the island's trees.
#include <random>

#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/protocol/game/island.pb.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Tile.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Island.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using engine::IVec3;

// At most so many are added in a day, and none that would bring those lying about above the second
// number.
constexpr int kFindsADay = 4, kMostFinds = 8;

struct FindsScattered {
  int day = 0;
  FIELDS(day)
};

const std::vector<game::ResourceBuilding>& Kinds() {
  return Data().buildings.buildingDetailV2.resourceBuildings;
}
// Null for a building that isn't a find, so it also serves as the test for one.
const game::ResourceBuilding* FindKindOf(int unit) {
  return game::FindRow(Kinds(), &game::ResourceBuilding::buildingId, unit);
}

// Bare ground in front of a tree, where the player can see it.
std::vector<IVec3> Places(const Island& island) {
  game::CellSet land = Land(island);
  std::vector<IVec3> places;
  for (const auto& [id, building] : island.buildings) {
    const game::BuildingConfData* kind = Data().buildings.GetOrDefault(building.unit);
    // Any building of the same garnish type as kTree counts as a tree; units that the config
    // doesn't know are passed over.
    if (!kind || kind->garnishType != Data().buildings.GetOrDefault(game::kTree)->garnishType) continue;
    for (const IVec3 cell : {building.cell + IVec3(1, 0, 0), building.cell - IVec3(0, 0, 1)}) {
      if (!land.IsFree(cell) || !game::places::IsFirmGround(cell) || TileAt(island.floors, cell) ||
          TileAt(island.terrain, cell))
        continue;
      // Taken cells are marked in this copy of the land, so that two trees beside the same cell
      // don't offer it twice.
      land.Set(cell, false);
      places.push_back(cell);
    }
  }
  return places;
}

void Scatter(Player& player) {
  const int today = kDays.Current();
  // The day isn't noted when the gate is still closed, so a level that opens it later that day can
  // still bring the first finds.
  if (Kinds().empty() || !HasPassed(player, Gate::Collect) || player.Get<FindsScattered>().day == today)
    return;
  player.Edit<FindsScattered>().day = today;

  Island& island = player.Edit<Island>();
  const auto lying = std::ranges::count_if(
      island.buildings, [](const auto& entry) { return FindKindOf(entry.second.unit) != nullptr; });
  // Seeded by player and day: the same island gives the same finds on that day.
  std::mt19937 dice(unsigned(player.id) * 7919 + unsigned(today));
  std::vector<IVec3> places = Places(island);
  std::ranges::shuffle(places, dice);
  // With 6 lying there are 2 more, with 8 or more none. The number of places is a limit too,
  // because resize() would otherwise add cells of its own.
  places.resize(std::min(places.size(), size_t(std::clamp<int64_t>(kMostFinds - lying, 0, kFindsADay))));

  ws::BuildingUpdate update;
  for (const IVec3 cell : places) {
    const int64_t id = ++island.lastId;
    island.buildings[id] = {.unit = Kinds()[dice() % Kinds().size()].buildingId, .cell = cell};
    ToMessage(player, id, island.buildings[id], *update.add_unitlist());
  }
  if (!places.empty()) player.Push("game.building.update", update);
}

void PickUp(Player& player, const ws::BuildingResourceCollect& request) {
  const int64_t id = int64_t(request.buildingid());
  const game::ResourceBuilding* kind = FindKindOf(GetBuilding(player, id).unit);
  if (!kind) throw Refusal{game::NetWorkErrorCode::ParamError, "this can't be picked up"};
  // The kind belongs to the config and not to the building, so it can still be used below.
  player.Edit<Island>().buildings.erase(id);

  // Exactly one group of rewards is drawn, by its weight; the weights keep the order of the
  // groups, since the result is used as an index.
  std::vector<int> weights;
  for (const game::CollectReward& group : kind->collectRewards) weights.push_back(group.prob);
  GiveRewards(player,
              kind->collectRewards[size_t(engine::Run::Get<engine::Random>().Weighted(weights))].rewards);
}

// The first ones come with the level that opens them.
void ScatterOnNewLevel(Player& player, DeedList deeds) {
  // Further levels on the same day change nothing, as Scatter() has noted the day by then.
  if (player.IsOnline() && CountDeeds(deeds, {Verb::Earned, game::kLevelKey}) > 0) Scatter(player);
}

}  // namespace

FEATURE(Finds) {
  game.Answer("building.resource.collect", PickUp);
  on.NewPeriod("finds", kDays, [](Player& player, int) { Scatter(player); });
  on.Deeds(ScatterOnNewLevel);
}

}  // namespace server
