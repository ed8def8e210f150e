/*
 * Drives the tasks once a frame and gives a beginner without hints something to look at.
 * ModuleUpdate lets the hall renew itself and the hints work off a request; when PlayAction
 * reports that the last one is done, PlayEmptyTaskAction waits and then, if the list is empty,
 * tries the gift. Init must run first, since it fills the budgets that TakeTurn spends and
 * subscribes to requests for new hints.
 */
#include "game/tasks/TaskModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Scheduler.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/scene/Attention.h"
#include "game/scene/weather/Environment.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/tasks/PushUpdateTask.h"

namespace game {

namespace {

// True once a day, for a player of that level.
bool TakeTurn(int level, TaskType action) {
  // The budget is one a day: the first turn lowers it from 1 to 0, and later calls find nothing
  // above 0. At another level it stays unspent.
  if (GameManager::PlayerData().Level() != level || !HintBudget::GetIsCreatByTaskType(action)) return false;
  HintBudget::UpdateTaskDayData(action);
  return true;
}

void SendIdle() { WebsocketClient::SendEvent("task.idle", ws::TaskIdleReq()); }

}  // namespace

void TaskModule::Init() {
  HintBudget::InitTaskDayData();
  subscriptions_ += Subscribe<NewDay>([](const NewDay&) { HintBudget::InitTaskDayData(); });
  subscriptions_ += Subscribe<PushUpdateTask>(
      [this](const PushUpdateTask& event) { AsyncCreateTaskByType(event.taskTypes); });
}

void TaskModule::ModuleUpdate() {
  WatchPresses();
  RenewHallWhenDue();
  if (PlayAction()) Forget(PlayEmptyTaskAction(session_.Token()));
}

Task<> TaskModule::PlayEmptyTaskAction(std::stop_token stop) {
  co_await Delay(1, stop);
  // Looked at after the wait, as hints may have come in meanwhile.
  if (TaskConditionInfos.empty()) ThreeLevelAction();
}

void TaskModule::ThreeLevelAction() {
  if (TakeTurn(3, TaskType::ThreeLevelSendGift))
    WebsocketClient::SendEvent("npc.bob.gift", ws::BobSendGiftReq());
}

Task<> TaskModule::FourLevelAction() {
  if (TakeTurn(4, TaskType::FourLevelRain)) co_await HeavyRain();
}

Task<> TaskModule::HeavyRain(std::function<void()> done) {
  Publish(PushWeatherUpdate{WeatherType::HeavyRain});
  co_await Delay(15, session_.Token());
  Publish(PushWeatherUpdate{WeatherType::CloseRain});
  SendIdle();
  if (done) done();
}

Task<> TaskModule::BeforeSendHeavyRain(std::function<void()> done) {
  const std::stop_token stop = session_.Token();
  co_await WaitUntil([] { return Run::Get<Attention>().IsFreeFor(Interruption::Help); }, stop);
  Publish(PushWeatherUpdate{WeatherType::Spit});  // it ends by itself
  co_await Delay(2, stop);
  SendIdle();
  co_await Delay(2, stop);
  if (done) done();
}

}  // namespace game
