/*
 * Runs timers that count seconds or frames, all from one kept component whose Update moves on
 * those that aren't paused. Registering puts a timer into the shared list and returns its number,
 * by which the other calls find it. Cancelling only marks a timer; marked ones leave the list at
 * the end of Update.
 */
#include "game/minigames/merge/framework/Timer.h"

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"

namespace game {

TimerManager& TimerManager::Instance() {
  World& world = Run::Get<World>();
  if (auto* known = world.FindByType<TimerManager>()) return *known;
  Object* object = Object::Create("TimerManager");
  world.Keep(*object);
  return *object->Add<TimerManager>();
}

TimerManager::Id TimerManager::Add(Running timer) {
  timer.id = ++lastId_;
  timers_.push_back(std::make_shared<Running>(std::move(timer)));
  return lastId_;
}

TimerManager::Id TimerManager::Register(float seconds, TimerOptions options) {
  if (seconds > 0) return Add({.options = std::move(options), .duration = seconds});
  LogError("duration must be greater than 0, duration is: {}", seconds);
  if (options.onComplete) options.onComplete();
  return kNone;
}

TimerManager::Id TimerManager::RegisterFrames(int frames, TimerOptions options, Entity* owner) {
  if (frames > 0)
    return Add(
        {.options = std::move(options), .frames = frames, .owner = owner, .hasOwner = owner != nullptr});
  LogError("framesCount must be greater than 0, framesCount is: {}", frames);
  if (options.onComplete) options.onComplete();
  return kNone;
}

TimerManager::Running* TimerManager::Find(Id id) {
  for (const auto& timer : timers_)
    if (timer->id == id) return timer.get();
  return nullptr;
}

void TimerManager::Cancel(Id id) {
  if (Running* timer = Find(id)) timer->done = true;
}
void TimerManager::Pause(Id id, bool paused) {
  if (Running* timer = Find(id)) timer->paused = paused;
}
std::optional<float> TimerManager::GetTimeElapsed(Id id) {
  const Running* timer = Find(id);
  return timer ? std::optional(float(timer->passed)) : std::nullopt;
}
void TimerManager::CancelAllTimers() {
  for (const auto& timer : timers_) timer->done = true;
}
void TimerManager::PauseAllTimers(bool paused) {
  for (const auto& timer : timers_) timer->paused = paused;
}

void TimerManager::Advance(Running& timer, float seconds) {
  const TimerOptions& options = timer.options;
  if (timer.frames > 0) {
    if (options.onUpdate) options.onUpdate(float(timer.passed));
    // Compared before passed is raised: with 2 frames, onUpdate tells 0, 1 and 2, and the third
    // call completes.
    timer.done = timer.passed >= timer.frames;
    ++timer.passed;
    if (timer.done && options.onComplete) options.onComplete();
    return;
  }
  timer.passed += seconds;
  const float passed = std::min(float(timer.passed), timer.duration);
  if (options.onUpdate) options.onUpdate(passed);
  // At most one number per call, so after a long frame the numbers catch up one by one. With short
  // frames, a countdown of 3 seconds tells 3, 2, 1 and, in the completing call, 0.
  if (passed >= float(timer.second)) {
    const int second = timer.second++;
    if (options.onPerSecond) options.onPerSecond(second);
    if (options.onCountDown) options.onCountDown(std::max(0, int(timer.duration - float(second))));
  }
  if (passed < timer.duration) return;
  if (options.onComplete) options.onComplete();  // what fails is tried again in the next frame
  if (options.isLoop) {
    // Time beyond the duration is dropped. As done isn't touched here, a Cancel from within
    // onComplete ends a loop too.
    timer.passed = 0;
    timer.second = 0;
  } else {
    timer.done = true;
  }
}

void TimerManager::Update() {
  const Clock& clock = Run::Get<Clock>();
  // hasOwner tells a timer whose owner has gone from one that never had any. The former ends
  // without its onComplete.
  const auto isOver = [](const std::shared_ptr<Running>& timer) {
    return timer->done || (timer->hasOwner && !timer->owner);
  };
  // A copy, since listeners may add timers and so move the list's storage; those start with the
  // next Update. The entries are shared, so one cancelled earlier in this pass is skipped.
  for (const auto& timer : std::vector(timers_)) {
    if (isOver(timer) || timer->paused) continue;
    const float seconds = timer->options.useRealTime ? clock.UnscaledFrameTime() : clock.FrameTime();
    Guard([&] { Advance(*timer, seconds); },
          [](const Failure& failure) { LogError("OnUpdateTime Exception, Message: {}", failure); });
  }
  std::erase_if(timers_, isOver);
}

}  // namespace game
