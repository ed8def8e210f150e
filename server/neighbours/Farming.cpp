/*
 * Plays one round on a neighbour's farm. A plan first settles what each finished building is to
 * make; then whatever is complete gets collected, the plan is begun where a building's first place
 * is free, and the stocks are cut down. Collecting and beginning go through requests to the game,
 * while ingredients and early finish times are set directly. The dice are drawn only while
 * planning.
 */
#include "server/neighbours/Farming.h"

#include "engine/core/Run.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"

namespace server {
namespace {

using game::ProductSlot;
using game::SlotStatus;

constexpr int kNeverSold = 5;  // of each product; the rest is eaten

// What that kind of building makes for a player of that level.
std::vector<int> Recipes(int unit, int level) {
  const std::vector<int>& all = Data().buildings.GetOrDefault(unit)->productIdList;
  std::vector<int> known;
  // Known items come in the order of the level rows, not of the building's own list, so moving
  // rows changes what the same roll picks.
  for (const game::LevelConfData& row : Data().levels.growConfig.levelConfig) {
    for (const int item : row.unlockItems)
      if (row.level <= level && std::ranges::count(all, item) > 0) known.push_back(item);
  }
  return known;
}

struct FarmJob {
  int64_t building;
  int item;
  bool isDone;
};

// Fields that lie side by side bear the same crop, and ripen together.
std::vector<FarmJob> Plan(Player& neighbour, engine::Random& dice) {
  std::vector<FarmJob> jobs;
  const Building* last = nullptr;
  int beds = 0;
  for (const auto& [id, building] : neighbour.Get<Island>().buildings) {
    const std::vector<int> recipes = Recipes(building.unit, CountItem(neighbour, game::kLevelKey));
    if (recipes.empty() || building.state != game::BuildState::BuildComplete) continue;
    const bool isField = building.unit == game::kPlowland;
    const engine::IVec3 step = last ? glm::abs(building.cell - last->cell) : engine::IVec3(0);
    // `last` is the building planned just before, in the order of the map. After a field at x 4, z
    // 7, one at x 6, z 8 joins its bed, and one at x 7, z 7 starts another.
    if (isField && last && last->unit == building.unit && step.x <= 2 && step.z <= 2) {
      jobs.push_back({id, jobs.back().item, jobs.back().isDone});
    } else {
      // Counts beds, not single fields: the first two are done, the third is left to grow, and so
      // on. Other buildings neither count nor are done, as `isField` is tested first.
      jobs.push_back({id, recipes[size_t(dice.Range(0, int(recipes.size())))], isField && ++beds % 3 != 0});
    }
    last = &building;
  }
  return jobs;
}

void Collect(Service& game, Player& neighbour, const std::vector<FarmJob>& jobs) {
  // Looks only at buildings in the plan; one without a known recipe keeps its output.
  ws::MultiCollectProductReq request;
  for (const FarmJob& job : jobs) {
    for (const ProductSlot& slot : EditProduct(neighbour, job.building).output) {
      if (slot.state != SlotStatus::Complete) continue;
      *request.add_list() = ws::CollectProductReq(
          {.slotid = slot.slotId, .uniqueunitid = job.building, .productid = slot.productId});
    }
  }
  if (request.list_size() > 0) game.Perform(neighbour, "produce.multi.collect", request);
}

void Begin(Service& game, Player& neighbour, std::vector<FarmJob> jobs) {
  // Busy buildings keep their work. Dropping them here also keeps the loop at the end from
  // finishing something begun in an earlier round.
  std::erase_if(jobs, [&](const FarmJob& job) {
    return EditProduct(neighbour, job.building).Places().front().itemId != 0;
  });
  ws::MultiMakeProductReq request;
  ItemCounts needs;
  for (const FarmJob& job : jobs) {
    *request.add_list() = ws::MakeProductReq({.itemid = job.item, .uniqueunitid = job.building});
    // Summed over the whole request: two jobs that cost 3 of an item each need 6.
    for (const ItemConf& cost : Data().items.GetOrDefault(job.item)->costList) needs[cost.id] += cost.num;
  }
  if (jobs.empty()) return;
  GiveItems(neighbour, needs);  // they never run out
  game.Perform(neighbour, "produce.multi.make", request);
  // Has to follow the request, which makes the output that is altered here.
  for (const FarmJob& job : jobs)
    if (job.isDone) EditProduct(neighbour, job.building).output.front().finishTime = Now();
}

// Or their warehouses would overflow within days.
void UseUp(Player& neighbour) {
  ItemCounts surplus;
  for (const game::ItemConfData& item : Data().items.productConfig.detailList)
    if (const int count = CountItem(neighbour, item.id); count > kNeverSold)
      surplus[item.id] = count - kNeverSold;
  // Of 12 pieces, 7 go and 5 stay.
  PayItems(neighbour, surplus);
}

}  // namespace

void TendFarm(Service& game, Player& neighbour, engine::Random& dice) {
  const std::vector<FarmJob> jobs = Plan(neighbour, dice);
  Collect(game, neighbour, jobs);
  Begin(game, neighbour, jobs);
  UseUp(neighbour);
}

}  // namespace server
