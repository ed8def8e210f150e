// When workers work and when they rest. They work while their target is being made or built and they have
// stamina left; the game is told of each change, and reckons on from there by itself.
#include "game/rules/ItemIds.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "server/features/Production.h"
#include "server/features/Workers.h"

namespace server {
namespace {

using game::SkillType;

// A worker is stored as stamina at the moment their present phase began, and what they have at any
// later time is reckoned from that. ReviewAt compares this with the jobs of JobsAt, switches
// workers whose phase no longer fits, and notes in reviewAt when the next change is due.
// ReviewShifts sets a deadline for that moment, which leads back to it; new jobs, refills and
// retraining go through the same review. A phase is left in a fixed order: Credit first, which
// needs the old phase, then BeginPhase, which overwrites it.
constexpr const char* kReview = "shift";

// A level below 1 counts as 1. The check keeps zero out of the divisions in EnergyAt and Refill.
game::LevelStage StageOf(const Worker& worker) {
  const game::LevelStage* stage = RulesOfWorkers().GetNpcPowerLevelConfig(std::max(worker.level, 1));
  if (!stage || stage->useDuration < 1 || stage->recoverTime < 1)
    throw std::logic_error("a level without stamina");
  return *stage;
}

// Something under way that a worker is good for.
struct Job {
  int64_t building = 0, productId = 0;  // no product: the building itself
  Moment start = 0, finish = 0;         // the finish with their help
};
// By worker. Also constructions that are over, but which the player hasn't taken yet.
using Jobs = std::map<int, std::vector<Job>>;

// A job that finishes exactly at this time is no longer work, so a review at its finish sends the
// worker to rest.
bool HasWork(const std::vector<Job>& jobs, Moment time) {
  return std::ranges::any_of(jobs, [&](const Job& job) { return job.finish > time; });
}

// Goes through the products and then the buildings, and files each job under the worker whom the
// pace names for its item. Items without a worker drop out. The finishes depend on who works at
// this time, so the result is stale once a phase changes.
Jobs JobsAt(Player& player, Moment time) {
  Jobs jobs;
  const game::Pace pace = PaceOf(player);
  const game::ProductPace products = pace.At(time);
  const auto add = [&](int item, const Job& job) {
    if (const int npcId = pace.WorkerAt(item).npcId) jobs[npcId].push_back(job);
  };
  for (const auto& [id, building] : EditProducts(player, time)) {
    // In a queue just the first product is being made. Without a queue the output slots are looked
    // at, and Credit makes the same choice to find the slot again.
    for (const game::ProductSlot& slot :
         building.queue.empty() ? std::span(building.output) : std::span(building.queue).first(1)) {
      // The start is counted back from the finish without help: a product that would be finished
      // at 1000 and takes 300 was begun at 700.
      if (slot.state == game::SlotStatus::InProduct)
        add(slot.itemId,
            {id, slot.productId, slot.finishTime - products.timeOf(slot.itemId), products.finishes(slot)});
    }
  }
  for (const auto& [id, building] : player.Get<Island>().buildings) {
    if (building.state == game::BuildState::InBuilding)
      add(building.unit, {id, 0, building.start, FinishOf(player, building)});
  }
  return jobs;
}

// What they have done stays done when they stop. The game has to hear of that first, and of the credit after
// it: otherwise it counts the same work twice for a moment, and may take a product for finished.
ws::PushProductUpdateInfo Credit(Player& player, const Worker& worker, const std::vector<Job>& jobs,
                                 Moment time) {
  ws::PushProductUpdateInfo update;
  // Somebody who rests has added nothing since their phase began.
  if (!worker.isWorking) return update;
  std::map<int64_t, game::UserProduct>& products = EditProducts(player, time);
  for (const Job& job : jobs) {
    // The time that phase and job have in common. Working since 100 on a job from 150 to 400, the
    // worker has done 300 - 150 = 150 by 300, and no more than 250 however late this runs.
    const int64_t worked = std::min(time, job.finish) - std::max(worker.since, job.start);
    // Negative for a job that was over before the phase began.
    if (worked <= 0) continue;
    if (job.productId == 0) {
      // The credit adds up over phases, and the game is told the sum, not what is new.
      const int credited = player.Edit<Island>().buildings.at(job.building).buffTime += int(worked);
      *update.add_units() = ws::Unit({.id = job.building, .bufftime = credited});
    } else {
      // The jobs must come from JobsAt for the same time, or the building or slot may not be found
      // here.
      game::UserProduct& own = products.at(job.building);
      game::ProductSlot* slot = own.queue.empty() ? own.InOutput(job.productId) : own.InQueue(job.productId);
      const int credited = slot->buffTime += int(worked);
      ws::UserProductInfo& building = *update.add_products();
      building.set_uniqueunitid(job.building);
      *building.add_productinfo() = ws::ProductInfo({.productid = job.productId, .bufftime = credited});
    }
  }
  return update;
}

void TellCredit(Player& player, const ws::PushProductUpdateInfo& update) {
  if (update.units_size() + update.products_size() > 0) player.Push("game.product.update", update);
}

// Ends the present phase. A point that is begun is used up.
void BeginPhase(int npcId, Worker& worker, bool isWorking, Moment time) {
  // With 60 seconds to a point, a stop after 61 seconds is reckoned at 120 and costs two points;
  // after exactly 60 it is 119, and costs one. Someone who rests loses the point they had begun to
  // recover, as the new phase counts from now.
  const int64_t roundedUp = worker.isWorking ? time + StageOf(worker).useDuration - 1 : time;
  // Has to come before the next two lines, as EnergyAt reads the old start and the old phase.
  worker.energy = EnergyAt(npcId, worker, roundedUp);
  worker.since = time;
  worker.isWorking = isWorking;
}

void TellWorker(Player& player, int npcId, const Worker& worker) {
  player.Push("game.npc.energy.change", DescribeWorker(npcId, worker));
}

// Of somebody who has these jobs, and is in the right phase for them now.
Moment NextChange(const Worker& worker, const std::vector<Job>& jobs, Moment time) {
  const game::LevelStage stage = StageOf(worker);
  // Resting ends when the least stamina is reached: with 4 points of 10 needed and 30 seconds a
  // point, 180 seconds after the phase began.
  if (!worker.isWorking)
    return worker.since + int64_t{RulesOfWorkers().LeastStamina() - worker.energy} * stage.recoverTime;
  // Work ends when stamina is at 0, so 5 points of 60 seconds last 300, or sooner with the next
  // job that finishes. The review then finds out whether other jobs are left.
  Moment next = worker.since + int64_t{worker.energy} * stage.useDuration;
  for (const Job& job : jobs)
    if (job.finish > time) next = std::min(next, job.finish);
  return next;
}

// Brings each hired worker into the right phase for this time, then looks for the earliest next
// change.
void ReviewAt(Player& player, Moment time) {
  Workers& workers = player.Edit<Workers>();
  Jobs jobs = JobsAt(player, time);
  for (auto& [npcId, worker] : workers.hired) {
    // Who works goes on down to the last point, but who rests starts again only with the least
    // stamina. With one threshold for both they would switch at every point.
    const bool canWork =
        HasWork(jobs[npcId], time) &&
        EnergyAt(npcId, worker, time) >= (worker.isWorking ? 1 : RulesOfWorkers().LeastStamina());
    if (canWork == worker.isWorking) continue;
    const ws::PushProductUpdateInfo credit = Credit(player, worker, jobs[npcId], time);
    BeginPhase(npcId, worker, canWork, time);
    TellWorker(player, npcId, worker);
    TellCredit(player, credit);
  }
  workers.reviewAt = 0;
  // The jobs are looked up again, since the new phases change the finishes through BoostByWorkers.
  for (const auto& [npcId, own] : JobsAt(player, time)) {
    if (!HasWork(own, time)) continue;
    // At least a second later, so that the loop of CatchUpShifts moves on with each round and
    // ends.
    const Moment next = std::max(NextChange(workers.hired[npcId], own, time), time + 1);
    workers.reviewAt = workers.reviewAt == 0 ? next : std::min(workers.reviewAt, next);
  }
}

// While the server was down too, each change happens at its own moment: nobody works on without stamina.
void CatchUpShifts(Player& player) {
  // A change that is due right now is left to ReviewShifts, which reviews the present anyway.
  for (Moment next; (next = player.Get<Workers>().reviewAt) != 0 && next < Now();) ReviewAt(player, next);
}

void ReviewShifts(Player& player) {
  CatchUpShifts(player);
  ReviewAt(player, Now());
  const int64_t next = player.Get<Workers>().reviewAt;
  // Without work nothing changes by itself: who rests recovers by reckoning alone, and needs no
  // deadline.
  next == 0 ? CancelDeadline(player, kReview, 0) : SetDeadline(player, kReview, 0, next);
}

void ReviewOnNewJobs(Player& player, DeedList deeds) {
  using enum Verb;
  const auto changesJobs = [](const Deed& deed) {
    return std::ranges::count(std::array{Sowed, Harvested, Made, Collected, Placed, Built, SpedUp},
                              deed.verb) > 0;
  };
  if (!player.Get<Workers>().hired.empty() && std::ranges::any_of(deeds, changesJobs)) ReviewShifts(player);
}

// Refuses before it takes payment, and leaves the change of phase to Retrain.
void Refill(Player& player, const ws::ChangeNpcEnergyReq& request, ws::NpcInfo& reply) {
  const int npcId = request.npcid();
  const Worker& worker = EditWorker(player, npcId);
  const game::LevelStage stage = StageOf(worker);
  const int energy = EnergyAt(npcId, worker, Now()), most = MaxEnergy(npcId, worker);
  if (energy >= most) throw Refusal{game::NetWorkErrorCode::StateError, "they are well rested"};
  const int interval = worker.isWorking ? stage.useDuration : stage.recoverTime;
  // Seconds until the point under way is complete: at 60 a point and 130 seconds into the phase,
  // 60 - 10 = 50.
  const int toNextPoint = interval - int((Now() - worker.since) % interval);
  PayForTime(player, Now() + game::WorkerRules::SecondsToFull(stage, energy, most, toNextPoint),
             request.costitemnum());
  Retrain(player, npcId, [most](Worker& rested) { rested.energy = most; });
  // The reference still points to the stored worker, so this describes them after the refill and
  // the review.
  reply = DescribeWorker(npcId, worker);
}

void BoostByWorkers(Player& player, game::Boosts& boosts) {
  const game::WorkerRules rules = RulesOfWorkers();
  boosts.everything +=
      game::ProduceBuffPercent(Data().activities.GetBuffData(), CountItem(player, game::kLevelKey), Now());
  for (const auto& [npcId, worker] : player.Get<Workers>().hired) {
    if (worker.target == 0) continue;
    const int skill =
        rules.GetSkillPercent(npcId, SkillType::ReduceTime, worker.SkillLevel(SkillType::ReduceTime));
    // A start of 0 stands for somebody who is assigned here but rests now.
    boosts.workers[worker.target] = {npcId, float(skill), rules.GetRate(npcId, worker.level),
                                     worker.isWorking ? worker.since : 0};
  }
}

}  // namespace

int MaxEnergy(int npcId, const Worker& worker) {
  return game::WorkerRules::MaxStamina(
      StageOf(worker),
      RulesOfWorkers().GetSkillPercent(npcId, SkillType::PowerUp, worker.SkillLevel(SkillType::PowerUp)));
}

// Counts whole points only: 10 points after 130 seconds of work at 60 each are 8. A time before
// the phase began changes nothing, and the result stays between 0 and the worker's maximum.
int EnergyAt(int npcId, const Worker& worker, Moment time) {
  const game::LevelStage stage = StageOf(worker);
  const int64_t passed = std::max<int64_t>(time - worker.since, 0);
  const int64_t change = worker.isWorking ? -(passed / stage.useDuration) : passed / stage.recoverTime;
  return int(std::clamp<int64_t>(worker.energy + change, 0, MaxEnergy(npcId, worker)));
}

// Makes a change to a worker, such as another level or target, without letting it reach back into
// the past. Overdue reviews come first, then the work so far is credited under the old terms.
void Retrain(Player& player, int npcId, const std::function<void(Worker&)>& change) {
  CatchUpShifts(player);
  Worker& worker = EditWorker(player, npcId);
  Jobs jobs = JobsAt(player, Now());
  const ws::PushProductUpdateInfo credit = Credit(player, worker, jobs[npcId], Now());
  // What they have finished stays so, whoever works there next.
  for (const Job& job : jobs[npcId])
    if (job.productId == 0 && job.finish <= Now())
      player.Edit<Island>().buildings[job.building].finish = job.finish;
  // Puts them to rest before the change, so that the stamina used is reckoned by the old level.
  // The review below sets them to work again if there is a job for them.
  BeginPhase(npcId, worker, false, Now());
  change(worker);
  ReviewShifts(player);
  // If they work again, ReviewAt has told the game already. The credit still comes after either
  // message.
  if (!worker.isWorking) TellWorker(player, npcId, worker);
  TellCredit(player, credit);
}

FEATURE(Shifts) {
  game.Answer("npc.energy.exchange", Refill);
  on.Deadline(kReview, [](Player& player, int64_t) { ReviewShifts(player); });
  on.Deeds(ReviewOnNewJobs);
  on.Pace(BoostByWorkers);
}

}  // namespace server
