// The expedition: an island on which things are cleared away for power and repaired for materials. Each run
// of its event begins anew; power, materials, cards and what is in the workshops are the player's for good.
#include "server/features/Expedition.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ExpeditionWorkshops.h"
#include "game/rules/ItemIds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/LiveEvents.h"
#include "server/features/Mail.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"
#include "server/features/Tasks.h"
#include "server/features/Tracks.h"

namespace server {
namespace {

using game::IslandGoodsData;
using game::IslandGoodsType;
using game::IslandLayoutConfData;
using game::kIsLandPowerKey;
using game::NetWorkErrorCode;

// Picks the expedition's row out of the LiveEvent sheet, see ExpeditionEvent().
constexpr int kEventType = 6;
constexpr const char* kRegrowth = "expedition regrowth";
constexpr const char* kPowerGrows = "expedition power";
// Both the key of the track and the value by which rows of the chest sheet belong to it.
constexpr const char* kTaskTrack = "islandtask";

// Only the first row of the sheet is used. Grow() divides by refill, so it must be above 0 and in
// the unit of Moment.
struct PowerLimits {
  static constexpr auto kSheet = "island_power";
  int most = 0, refill = 0;  // how much grows back, and how long a point takes
  FIELDS(most, refill)
};
const PowerLimits& Limits() { return Rows<PowerLimits>().front(); }

struct PowerChest {
  static constexpr auto kSheet = "island_chests";
  std::string track;
  int prog = 0;
  std::vector<ItemConf> rewards;
  FIELDS(track, prog, rewards)
};

// The goal's count is what the progress is capped at and what makes the task claimable. The type
// only goes into the condition that the game is told.
struct IslandTask {
  static constexpr auto kSheet = "island_daily_tasks";
  int id = 0, type = 0;
  Deed goal;
  bool isWhole = false;  // of the whole expedition, not of a day
  std::vector<ItemConf> rewards;
  FIELDS(id, type, goal, isWhole, rewards)
};

// Of the power that grows back.
struct PowerGrowth {
  // It moves on by whole points, so it also holds what has passed of the next one. The 0 of a new
  // player counts as very long ago: the first Grow() on an open expedition then fills the power
  // up.
  Moment since = 0;  // the last point came then
  FIELDS(since)
};

const game::ActivityLandConfig& Islands() { return Data().islands; }

// The feature asks for it while it is added, so a sheet without such an event stops the start and
// not a player's request.
const LiveEvent& ExpeditionEvent() {
  const LiveEvent* event = game::FindRow(Rows<LiveEvent>(), &LiveEvent::type, kEventType);
  if (!event) throw std::logic_error("there is no expedition among the events");
  return *event;
}
// Goes by the latest run and doesn't ask whether it is still on. Whoever acts on the island asks
// CanExplore() besides.
int IslandNow() { return ExpeditionEvent().IslandOf(ExpeditionEvent().LatestRun()); }
const game::IslandConfData& TheIsland() { return Islands().islandInfo.at(IslandNow()); }

bool CanExplore(Player& player) {
  return ExpeditionEvent().IsRunning() && HasPassed(player, Gate(ExpeditionEvent().feature));
}
// The game names the island that it shows. One that still shows the island of an earlier run is
// refused here, before its place ids are looked up on the present one.
void CheckVisit(Player& player, int island) {
  if (!CanExplore(player)) throw Refusal{NetWorkErrorCode::StateError, "there is no expedition now"};
  if (island != IslandNow()) throw Refusal{NetWorkErrorCode::ParamError, "it goes to another island"};
}

// --- Power ---

// With what has grown until now.
int Grow(Player& player) {
  const int power = CountItem(player, kIsLandPowerKey), room = Limits().most - power;
  // Whole points only. With a refill of 300, a since of 1000 and a time of 1950 there are 3
  // points, and since becomes 1900: the 50 left over count towards the fourth.
  const int64_t since = player.Get<PowerGrowth>().since, points = (Now() - since) / Limits().refill;
  // Since stays as it is here. At full power Spend() sets it anew; time that passes without an
  // expedition counts once the player can explore again.
  if (room <= 0 || points <= 0 || !CanExplore(player)) return power;
  // Moves by all the points that were due, also by those for which there was no room, so they
  // can't be claimed later. It moves before anything is given: a further call from within
  // GiveItems() would find nothing left to count.
  player.Edit<PowerGrowth>().since = since + points * Limits().refill;
  // The smaller of the two is taken in 64 bits, since after a long absence the points alone might
  // not fit an int.
  const int grown = int(std::min<int64_t>(points, room));
  GiveItems(player, {{kIsLandPowerKey, grown}});
  return power + grown;
}

// A player who is online sees each point come.
void KeepGrowing(Player& player) {
  // Grow() comes first because it brings since up to date, from which the next deadline is
  // reckoned. That deadline calls this function again, and so on until the power is full, the
  // player leaves or the expedition closes. Entering, spending and a new level start the chain
  // again.
  if (Grow(player) < Limits().most && player.IsOnline() && CanExplore(player))
    SetDeadline(player, kPowerGrows, 0, player.Get<PowerGrowth>().since + Limits().refill);
}

// Full power doesn't grow, so its since may be long past. The clock starts when the first point is
// spent; otherwise the hours spent at full power would give back at once what is paid here.
void Spend(Player& player, int power) {
  if (Grow(player) >= Limits().most) {
    // What is done as of an earlier time may find points that have grown since: they don't grow again.
    Moment& since = player.Edit<PowerGrowth>().since;
    since = std::max(since, Now());
  }
  PayItems(player, {{kIsLandPowerKey, power}});
  KeepGrowing(player);
}

// Points that are due must be added while there is room. With a limit of 100, a power of 95 and 3
// points due, Grow() makes it 98 before a gift of 10 comes on top. The other way round the gift
// would leave no room, and Spend() would later drop the 3 points.
std::vector<ItemConf> GivePower(Player& player, ItemConf reward) {
  Grow(player);  // what is given may fill it
  return {reward};
}

// --- The island ---

bool IsAreaOpen(const Expedition& expedition, int area) {
  // Area 0 is open from the start. Another one is open as long as a place that unlocks it is among
  // those done; ids that the present island doesn't have are passed over.
  return area == 0 || std::ranges::any_of(expedition.done, [area](const auto& done) {
           const IslandLayoutConfData* place = TheIsland().layoutDic.Find(done.first);
           return place && place->unlockArea == area;
         });
}

// Worked out once, since whatever any building makes asks for it. All islands have the same.
struct WorkshopPlaces {
  struct Place {
    int id = 0, unit = 0, area = 0;
  };
  // Taken from the island of the first call and kept through later runs, so it holds only while
  // the islands share their layout. Whether an area is open differs by player and is left to
  // ListWorkshops().
  std::vector<Place> all;
  WorkshopPlaces() {
    for (const IslandLayoutConfData& place : TheIsland().layout) {
      const IslandGoodsData* goods =
          game::FindRow(Islands().islandGoods, &IslandGoodsData::goodId, place.goodId);
      if (goods->type == IslandGoodsType::ProductBuilding)
        all.push_back({place.id, goods->buildingId, place.areaId});
    }
  }
};

// The key is made of the island and the place, so the same place has another id on another island.
// Without an expedition the list is empty.
std::map<int64_t, int> ListWorkshops(Player& player) {
  std::map<int64_t, int> workshops;
  if (!CanExplore(player)) return workshops;
  for (const WorkshopPlaces::Place& place : engine::Run::Get<WorkshopPlaces>().all)
    if (IsAreaOpen(player.Get<Expedition>(), place.area))
      workshops[game::WorkshopId(IslandNow(), place.id)] = place.unit;
  return workshops;
}

void DescribeIsland(Player& player, const ws::GetIslandInfoReq& request, ws::GetIslandInfoResp& reply) {
  CheckVisit(player, request.islandid());
  for (const auto& [id, growsAt] : player.Get<Expedition>().done) {
    *reply.add_islandgoodinfos() = ws::IslandGoodInfo({.id = id, .finishtime = growsAt});
  }
  ws::EnergyInfo& power = *reply.mutable_energy();
  // Must come before since is read below: Grow() moves it, and the start time sent is when the
  // next point is due.
  power.set_energy(Grow(player));
  power.set_maxbait(Limits().most);
  power.set_recoverytime(Limits().refill);
  power.set_starttime(player.Get<PowerGrowth>().since + Limits().refill);
  for (const auto& [id, unit] : ListWorkshops(player))
    EditProduct(player, id).ToMessage(*reply.add_userproductinfos());
}

// What the player says is missing is paid for in gems.
void PayForRepair(Player& player, const std::vector<ItemConf>& costs,
                  const game::Repeated<ws::CommonItemInfo>& bought) {
  // What remains to be paid in materials. Each thing bought lowers it, so an item listed twice is
  // held against the rest: of a price of 5, buying 3 and then 3 again is refused, as only 2 are
  // left.
  ItemCounts price = Sum(costs), gems;
  for (const ws::CommonItemInfo& item : bought) {
    const auto part = price.find(item.itemid());
    if (part == price.end() || item.itemcnt() < 1 || item.itemcnt() > part->second)
      throw Refusal{NetWorkErrorCode::ParamError, "that isn't part of the price"};
    part->second -= item.itemcnt();
    // Kept apart from the price until the loop is over. Were the gems added at once, a later entry
    // could name them as a part of the price and be let through.
    AddCount(gems, game::kDiamondKey, GemPrice(item.itemid(), item.itemcnt()));
  }
  for (const auto& [item, count] : gems) AddCount(price, item, count);
  PayItems(player, price);
}

// The player keeps the one that they have chosen when there is less power.
void CheckMultiple(int multiply) {
  // Starts at 1, so that doing a thing once is allowed even if the sheet offers nothing. The
  // largest offer of any row counts, not that of the player's present power: with rows of 1, 2 and
  // 1, 5 everything from 1 to 5 passes.
  int most = 1;
  for (const game::EnergyRecommend& row : Data().activities.isLandEnergyConfig.energyRecommend)
    for (const int offered : row.recommendMultiply) most = std::max(most, offered);
  if (multiply < 1 || multiply > most)
    throw Refusal{NetWorkErrorCode::ParamError, "so much at once can't be done"};
}

// Tells of the workshops that the area opened last has brought.
void TellNewWorkshops(Player& player, const std::map<int64_t, int>& known) {
  // Compares with the list from before the place was done; what is not in it has just opened.
  for (const auto& [id, unit] : ListWorkshops(player)) {
    if (known.contains(id)) continue;
    ws::UserProductInfo info;
    EditProduct(player, id).ToMessage(info);
    player.Push("game.product.info", info);
  }
}

// Handles both kinds of place: those that cost power and those that cost materials, or both. Once
// the checks are through, it takes the price, marks the place as done, sets the time of its
// regrowth, and gives the rewards last.
void ClearOrRepair(Player& player, const ws::IslandMakeCollectReq& request,
                   ws::IslandMakeCollectResp& reply) {
  // Set before the checks, so that the reply already has the place and the power when one of them
  // throws.
  reply.set_id(request.id());
  reply.set_energy(Grow(player));
  CheckVisit(player, request.islandid());
  const IslandLayoutConfData* place = TheIsland().layoutDic.Find(request.id());
  const IslandGoodsData* goods =
      place ? game::FindRow(Islands().islandGoods, &IslandGoodsData::goodId, place->goodId) : nullptr;
  // Workshops are never cleared or repaired: they are there as soon as their area is open.
  if (!goods || goods->type == IslandGoodsType::ProductBuilding)
    throw Refusal{NetWorkErrorCode::ParamError, "nothing is to be done there"};
  const Expedition& expedition = player.Get<Expedition>();
  const auto isDone = [&](int id) { return expedition.done.contains(id); };
  if (isDone(place->id)) throw Refusal{NetWorkErrorCode::StateError, "that is done already"};
  // A place without forerunners passes the second test. One that has grown back is no longer done
  // and bars the way again.
  if (!IsAreaOpen(expedition, place->areaId) || !std::ranges::all_of(place->beforeIds, isDone))
    throw Refusal{NetWorkErrorCode::StateError, "there is no way there yet"};

  const int times = goods->Times(request.multiply());
  // Before anything is paid, since the multiple scales both the power and the rewards.
  CheckMultiple(times);
  // Multiplied in 64 bits, so that ValidCount() gets to see the true product and not one that has
  // wrapped around.
  if (goods->needEnergy > 0) Spend(player, ValidCount(int64_t{goods->needEnergy} * times));
  if (!goods->costs.empty()) PayForRepair(player, goods->costs, request.gemexchangeitem());
  // Has to be listed before the place is marked as done, or TellNewWorkshops() would find no
  // difference.
  const std::map<int64_t, int> workshops = ListWorkshops(player);
  // A time of 0 means that the place stays cleared: no deadline is set, and GrowBack() leaves it
  // alone.
  const int64_t growsAt = goods->time > 0 ? Now() + goods->time : 0;
  player.Edit<Expedition>().done[place->id] = growsAt;
  if (growsAt > 0) SetDeadline(player, kRegrowth, place->id, growsAt);
  if (place->unlockArea > 0) {
    Did(player, {Verb::Explored, place->unlockArea});
    TellNewWorkshops(player, workshops);
  }
  GiveRewards(player, Sum(goods->rewards, times));
  // Read again, because the price and perhaps the rewards have changed the power since the reply
  // was begun.
  reply.set_energy(CountItem(player, kIsLandPowerKey));
}

void GrowBack(Player& player, int64_t id) {
  const auto& done = player.Get<Expedition>().done;
  const auto place = done.find(int(id));
  // BeginRun() empties the list but doesn't take back deadlines. One that still comes may find the
  // place gone, or done anew with a later time, and mustn't clear it early.
  if (place == done.end() || place->second == 0 || place->second > Now()) return;  // of an earlier run
  player.Edit<Expedition>().done.erase(int(id));
  ws::PushIsLandGenItem message;
  message.add_idlist(int(id));
  player.Push("game.island.gen.item", message);
}

// --- Tasks ---

void DescribeIslandTask(Player& player, const IslandTask& task, ws::TaskCommonInfo& message) {
  const auto& all = player.Get<Expedition>().tasks;
  const auto own = all.find(task.id);
  // Tasks get an entry only with their first progress; without one the count is 0 and nothing is
  // claimed.
  const Expedition::Progress progress = own == all.end() ? Expedition::Progress() : own->second;
  message.set_taskid(task.id);
  message.mutable_taskinfo()->set_medaltaskprogress(progress.count);
  // Claimed is asked first, because a claimed task has reached its goal too and would otherwise
  // show as ready to be claimed.
  message.mutable_taskinfo()->set_medaltaskstatus(progress.isClaimed                  ? ws::Status_AlGet
                                                  : progress.count >= task.goal.count ? ws::Status_CanGet
                                                                                      : ws::Status_NotGet);
  *message.add_taskcondinfo() = ConditionOf(task.type, task.goal, progress.count);
  game::WriteItems(WorthFor(player, task.rewards), *message.mutable_taskrewardlist());
}

void TellIslandTasks(Player& player) {
  if (!player.IsOnline() || !CanExplore(player)) return;
  ws::PushIslandDailyTask message;
  for (const IslandTask& task : Rows<IslandTask>()) DescribeIslandTask(player, task, *message.add_list());
  player.Push("game.island.task", message);
}

void CountForExpedition(Player& player, DeedList deeds) {
  // Before the check below: a new level may be what opens the expedition, and then the power has
  // to start growing.
  if (CountDeeds(deeds, {Verb::Earned, game::kLevelKey}) > 0) KeepGrowing(player);
  if (!CanExplore(player)) return;
  ws::PushIslandDailyTask changes;
  for (const IslandTask& task : Rows<IslandTask>()) {
    const int done = CountDeeds(deeds, task.goal);
    if (done <= 0) continue;
    const auto& all = player.Get<Expedition>().tasks;
    const auto* own = engine::FindValue(all, task.id);
    const int before = own ? own->count : 0;
    // A task at its goal is left out, so the game isn't told of it again with every further deed.
    if (before >= task.goal.count) continue;
    // Never beyond the goal: with 8 of 10 done, a deed that counts 5 makes it 10.
    player.Edit<Expedition>().tasks[task.id].count = std::min(task.goal.count, before + done);
    DescribeIslandTask(player, task, *changes.add_list());
  }
  if (!changes.list().empty()) player.Push("game.island.task.change", changes);
}

// What the game claims, as its letter knows it.
std::string ClaimOfTask(int id) { return fmt::format("expedition task {}", id); }

// A finished task is claimed from the running list. Any other is looked for in the letter to which
// EndIslandTasks() moved it, so a game that still shows yesterday's tasks can claim them.
void ClaimIslandTasks(Player& player, const ws::GetDailyTaskRwdReq& request) {
  for (const int id : request.taskids()) {
    const IslandTask* task = game::FindRow(Rows<IslandTask>(), &IslandTask::id, id);
    if (!task) throw Refusal{NetWorkErrorCode::ParamError, "there is no such task"};
    auto* progress = engine::FindValue(player.Edit<Expedition>().tasks, id);
    if (progress && progress->count >= task->goal.count && !progress->isClaimed) {
      // Marked before the rewards are given. An id that is listed twice thus takes the other
      // branch the second time.
      progress->isClaimed = true;
      GiveRewards(player, task->rewards);
    } else {
      GiveRewards(player, TakeOutOfLetter(player, ClaimOfTask(id)));
    }
  }
}

// --- Time ---

// What was done for tasks of that run that are over, and not claimed, is sent. Their points count for its
// chests.
void EndIslandTasks(Player& player, int run) {
  std::vector<LeftReward> left;
  int points = 0;
  for (const IslandTask& task : Rows<IslandTask>()) {
    // The daily change passes the current run, so tasks of the whole expedition stay. BeginRun()
    // passes the run before, and they end as well.
    if (task.isWhole && run == ExpeditionEvent().Runs().Current()) continue;
    // Takes the entry out whatever its state, so the task begins again at 0. What is finished and
    // unclaimed lives on in the letter.
    const auto own = player.Edit<Expedition>().tasks.extract(task.id);
    if (!own || own.mapped().isClaimed || own.mapped().count < task.goal.count) continue;
    ItemCounts rewards = Sum(task.rewards);
    // Taken out of the letter: a task worth 20 points and 3 coins adds 20 to the track and sends
    // the 3 coins.
    if (const auto scored = rewards.extract(game::kIslandTaskScoreKey)) points += scored.mapped();
    left.push_back({ClaimOfTask(task.id), std::move(rewards)});
  }
  // The run is passed along, so that the points reach the chests of the run in which they were
  // earned, though another may have begun.
  AdvanceTrack(player, kTaskTrack, points, run);
  SendWhatIsLeft(player, "tasks_left", std::move(left));
}

// The old tasks end first, so that the list sent shows the new day's.
void BeginExpeditionDay(Player& player, int) {
  EndIslandTasks(player, ExpeditionEvent().Runs().Current());
  TellIslandTasks(player);
}

// With 0 there is no run to wind up. Otherwise the tasks must be ended before the expedition is
// emptied, since their progress lies in it. PowerGrowth is kept apart and goes on.
void BeginRun(Player& player, int last) {
  if (last == 0) return;
  EndIslandTasks(player, last);
  player.Edit<Expedition>() = {};
  TellIslandTasks(player);
}

// The track goes by the runs of the event, so it starts anew with each. Its stages keep the order
// of the sheet.
void AddChests(Service& game, std::string key, Deed counts) {
  Track track{.key = key, .cycle = ExpeditionEvent().Runs(), .counts = counts};
  for (const PowerChest& chest : Rows<PowerChest>())
    if (chest.track == key) track.stages.push_back({.prog = chest.prog, .rewardList = chest.rewards});
  AddTrack(game, std::move(track));
}

}  // namespace

FEATURE(Expedition) {
  // The results of these two are dropped: the sheets are asked for once while the feature is
  // added, before any player needs them.
  Limits();
  Rows<IslandTask>();
  game.Answer("activity.island.info", DescribeIsland);
  game.Answer("activity.island.collect", ClearOrRepair);
  game.Answer("task.island.reward", ClaimIslandTasks);
  AddChests(game, "energyConsume", {Verb::Spent, kIsLandPowerKey});
  AddChests(game, kTaskTrack, {Verb::Earned, game::kIslandTaskScoreKey});
  on.NewPeriod("expedition", ExpeditionEvent().Runs(), BeginRun);
  on.NewPeriod("expedition tasks", kDays, BeginExpeditionDay);
  game.OnEnter(KeepGrowing);
  on.Deadline(kPowerGrows, [](Player& player, int64_t) { KeepGrowing(player); });
  on.Deadline(kRegrowth, GrowBack);
  on.Deeds(CountForExpedition);
  on.Reward(kIsLandPowerKey, GivePower);
  on.State(TellIslandTasks);
  on.Workshops(ListWorkshops);
}

}  // namespace server
