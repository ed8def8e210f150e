/*
 * Holds the hall's offers and chooses which of them are on show. TypeAccessibleTask has the offers
 * in order of refreshtime, and shownIds_ names the chosen ones. OpenHall takes the ranges from the
 * server's message and the last choice and due time from local data; the offers should be in by
 * then, as a new choice is made from them. After that RenewHallWhenDue makes a new choice whenever
 * the time has come, and keeps it for the next start.
 */
#include "game/tasks/TaskHall.h"

#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"

namespace game {

namespace {

constexpr int kTaskCount = 6, kTaskTime = 60;  // where the server names none
constexpr std::string_view kDueKey = "TaskShowCd", kIdsKey = "TaskTimeIds", kKnownKey = "TaskTimeAllIds";

}  // namespace

TaskHall::Range TaskHall::Range::Of(const google::protobuf::RepeatedField<int>& bounds) {
  // The first and the last entry are the bounds: 3, 5 gives 3 to 5, and a single 4 gives 4 to 4.
  return bounds.empty() ? Range() : Range{bounds[0], bounds[bounds.size() - 1]};
}

int TaskHall::Range::Draw(int inPlaceOfZero) const {
  const int drawn = Run::Get<Random>().Range(least, most);
  // Zero means that nothing was named, so the fallback steps in; a negative number becomes 1.
  return drawn == 0 ? inPlaceOfZero : std::max(drawn, 1);
}

// --- Offers ---

const ws::TaskCommonInfo* TaskHall::GetOffer(int taskId) const {
  const auto found = std::ranges::find(TypeAccessibleTask, taskId, &ws::TaskCommonInfo::taskid);
  return found == TypeAccessibleTask.end() ? nullptr : &*found;
}

std::vector<ws::TaskCommonInfo> TaskHall::TypeAccessibleShowTask() const {
  std::vector<ws::TaskCommonInfo> shown;
  for (const ws::TaskCommonInfo& offer : TypeAccessibleTask) {
    if (std::ranges::count(shownIds_, offer.taskid()) > 0) shown.push_back(offer);
  }
  return shown;
}

void TaskHall::UpdateMissTask(const ws::TaskCommonInfo& offer) {
  const auto known = std::ranges::find(TypeAccessibleTask, offer.taskid(), &ws::TaskCommonInfo::taskid);
  (known == TypeAccessibleTask.end() ? TypeAccessibleTask.emplace_back() : *known) = offer;
  // AddTimeTask takes offers from the front, so this order decides which are chosen. Offers with
  // the same time keep their places.
  std::ranges::stable_sort(TypeAccessibleTask, {}, &ws::TaskCommonInfo::refreshtime);
}

std::optional<ws::TaskCommonInfo> TaskHall::TakeOffer(int taskId) {
  const auto found = std::ranges::find(TypeAccessibleTask, taskId, &ws::TaskCommonInfo::taskid);
  if (found == TypeAccessibleTask.end()) return {};
  ws::TaskCommonInfo offer = std::move(*found);
  TypeAccessibleTask.erase(found);
  return offer;
}

// --- The choice ---

void TaskHall::OpenHall(const ws::PushUserDailyTask& message) {
  // Both ranges must be set before the calls below, which draw from them.
  count_ = Range::Of(message.taskmaxshowcount());
  seconds_ = Range::Of(message.taskgetcd());
  due_ = GameManager::LocalDataModule().GetUserIntLocalData(kDueKey);
  // So far ahead is no gap of ours: the device's clock was wrong when it was kept.
  if (*due_ > DateUtil::NewDate() + DateUtil::OneDateTime) due_ = DateUtil::NewDate();
  InitTimeTask(message);
  RenewHallWhenDue();
}

void TaskHall::InitTimeTask(const ws::PushUserDailyTask& message) {
  shownIds_ = GameManager::LocalDataModule().Read<std::vector<int>>(kIdsKey);
  // Today's offers were all there at the last choice, also those that it has left out.
  const auto known = GameManager::LocalDataModule().Read<std::vector<int>>(kKnownKey);
  const auto isKnown = [&](const auto& task) { return std::ranges::count(known, task.taskid()) > 0; };
  // A single known offer is enough to keep the stored choice.
  const bool isNewDay = std::ranges::none_of(message.list(), isKnown);
  if (isNewDay) AddTimeTask();  // its offers needn't wait for yesterday's gaps
}

void TaskHall::AddTimeTask() {
  // Without offers the old choice and what is stored stay as they are.
  if (TypeAccessibleTask.empty()) return;
  shownIds_.clear();
  // If 6 are drawn and there are 4 offers, all 4 are shown.
  const size_t count = std::min<size_t>(count_.Draw(kTaskCount), TypeAccessibleTask.size());
  for (size_t i = 0; i < count; ++i) shownIds_.push_back(TypeAccessibleTask[i].taskid());
  std::vector<int> known;
  for (const ws::TaskCommonInfo& offer : TypeAccessibleTask) known.push_back(offer.taskid());
  GameManager::LocalDataModule().Write(kIdsKey, shownIds_);
  GameManager::LocalDataModule().Write(kKnownKey, known);
}

void TaskHall::RenewHallWhenDue() {
  // Until OpenHall has set due_, this does nothing.
  if (!due_ || *due_ > DateUtil::NewDate()) return;
  // The gap counts from now and not from the missed time, so a long absence brings one renewal and
  // not a row of them. The cap of a day keeps the stored time within what OpenHall accepts.
  due_ = DateUtil::NewDate() + std::min(seconds_.Draw(kTaskTime), DateUtil::OneDateTime);
  GameManager::LocalDataModule().SetUserIntLocalData(kDueKey, *due_);
  AddTimeTask();
  // This comes last, so that listeners such as the task window already find the new choice.
  Publish(TaskHallRenewed());
}

}  // namespace game
