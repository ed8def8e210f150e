/*
 * Reckons how long production and construction take once boosts are counted, and when a running
 * job ends. Percentages from skills, blessings and general boosts are added up and shorten the
 * length of a job, while a worker's rate takes further seconds off as the job runs. Which worker
 * counts is looked up by building type, by maker or by the item itself. For production, At() joins
 * both steps: the shortened length tells Finish() when the job began.
 */
#include "game/rules/Pace.h"

#include "engine/core/Lookup.h"
#include "game/config/records/BuildingConfig.h"
#include "game/config/records/ItemConfig.h"
#include "game/rules/ProductRecords.h"

namespace game {
namespace {

constexpr int kMaxRate = 99;  // percent, of all reductions together and of a worker's help

// At least a hundredth of the time remains, and fractions of a second are dropped: 200 seconds at
// 25 percent become 150.
int Shortened(int seconds, float percent) {
  // Single precision can't hold every long time.
  if (percent <= 0) return seconds;
  return static_cast<int>(float(seconds) * (1 - std::min<float>(percent, kMaxRate) / 100));
}

// A worker who was at the building before the job has only helped since the job began.
int64_t HelpBegins(const Boosts::Worker& worker, const Pace::Job& job) {
  return std::max(worker.since, job.finish - job.takes);
}

}  // namespace

bool Boosts::Blessing::IsFor(int itemId) const {
  return items.empty() || std::ranges::count(items, itemId) > 0;
}

// Works on a copy, so times with and without the worker at `target` can be compared.
Pace Pace::Without(int target) const {
  Pace other = *this;
  other.boosts_.workers.erase(target);
  return other;
}

// The first building that lists the item wins; 0 if none does.
int Pace::MakerOf(int itemId) const {
  for (const BuildingConfData& building : buildings_.buildingDetailV2.detailList)
    if (std::ranges::count(building.productIdList, itemId) > 0) return building.id;
  return 0;
}

bool Pace::IsCrop(int itemId) const {
  const ItemConfData* item = items_.GetOrDefault(itemId);
  return item && item->type == ItemUseingType::AgriculturalPdt;
}

Boosts::Worker Pace::WorkerFor(int target) const {
  const auto found = boosts_.workers.find(target);
  Boosts::Worker worker = found == boosts_.workers.end() ? Boosts::Worker() : found->second;
  // Finish() divides by 100 plus this rate, so the divisor never falls below 100.
  worker.rate = std::clamp(worker.rate, 0, kMaxRate);
  return worker;
}

Boosts::Worker Pace::BuilderOf(int unitId) const {
  const BuildingConfData* kind =
      TypeOfItem(unitId) == ItemType::Build ? buildings_.GetOrDefault(unitId) : nullptr;
  return kind ? WorkerFor(ItemId(kind->buildingType)) : Boosts::Worker();
}

Boosts::Worker Pace::WorkerAt(int itemId) const {
  if (boosts_.workers.empty()) return {};
  if (const Boosts::Worker builder = BuilderOf(itemId); builder.npcId != 0) return builder;
  // A crop's worker is kept under the crop's own id, even if a building lists it.
  const int maker = IsCrop(itemId) ? 0 : MakerOf(itemId);
  return WorkerFor(maker != 0 ? maker : itemId);
}

float Pace::CommonPercent(int unitId) const { return WorkerFor(unitId).skill + float(boosts_.everything); }

int Pace::BlessedPercent(int itemId) const {
  int percent = 0;
  for (const Boosts::Blessing& blessing : boosts_.blessings)
    if (blessing.IsFor(itemId)) percent += blessing.percent;
  return std::max(percent, 0);
}

int Pace::ProductTime(int itemId, int unitId) const {
  const ItemConfData* item = items_.GetOrDefault(itemId);
  if (!item) return 0;
  // Without workers the maker changes nothing, which spares the search through the buildings.
  if (unitId == 0 && !boosts_.workers.empty()) unitId = MakerOf(itemId);
  const int buffs = BlessedPercent(itemId) + (IsCrop(itemId) ? boosts_.crops : 0);
  return Shortened(item->buildTime, CommonPercent(unitId) + WorkerFor(itemId).skill + float(buffs));
}

int Pace::ConstructionTime(int unitId, int usualSeconds) const {
  return Shortened(usualSeconds, CommonPercent(unitId) + BuilderOf(unitId).skill);
}

float Pace::Help(const Job& job, int64_t now) const {
  const Boosts::Worker worker = WorkerAt(job.itemId);
  const int64_t worked = worker.since > 0 ? std::max<int64_t>(now - HelpBegins(worker, job), 0) : 0;
  return float(worker.rate * (worked + job.credited)) / 100;
}

// Each second of help counts as 100 plus the rate in hundredths. A job of 300 seconds due at 1000,
// with a rate of 50 from its start and 30 seconds credited, has 28500 left at 700 and ends 190
// seconds later, at 890.
int64_t Pace::Finish(const Job& job) const {
  const Boosts::Worker worker = WorkerAt(job.itemId);
  const int64_t credit = int64_t{worker.rate} * job.credited;  // in hundredths of a second, as `left` is
  const int64_t begin = HelpBegins(worker, job), left = (job.finish - begin) * 100 - credit;
  // With nobody at work, or nothing left to help with, only the credit comes off.
  if (worker.since <= 0 || left <= 0) return job.finish - credit / 100;
  // A moment of its own, not one that depends on when somebody looks: a factory's next product begins at it.
  const int perSecond = 100 + worker.rate;
  return begin + (left + perSecond - 1) / perSecond;
}

ProductPace Pace::At(int64_t now) const {
  // Both functions share this copy and so don't depend on how long the original lives.
  const auto pace = std::make_shared<const Pace>(*this);
  return {.now = now,
          .timeOf = [pace](int itemId) { return pace->ProductTime(itemId); },
          .finishes =
              [pace](const ProductSlot& slot) {
                return pace->Finish(
                    {slot.itemId, pace->ProductTime(slot.itemId), slot.finishTime, slot.buffTime});
              }};
}

// Rounds up, so even a small bonus adds a place: 10 with 5 percent become 11.
int Pace::Capacity(int usual) const {
  return static_cast<int>(std::ceil(float(usual) * (1 + float(boosts_.room) / 100)));
}

int Pace::ExtraSlots(int unitId) const { return ValueOr(boosts_.slots, unitId); }

}  // namespace game
