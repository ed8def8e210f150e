// Countdowns and delays that can be paused, by their numbers. For a plain delay see Component::Invoke.
//
//   const auto id = Timer::Countdown(3, [] { Start(); }, [](int left) { Show(left); });
//   Timer::Pause(id);
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/scene/Component.h"

namespace game {

struct TimerOptions {
  std::function<void()> onComplete;
  std::function<void(float)> onUpdate;   // in each frame: the seconds, or the frames, that have passed
  std::function<void(int)> onPerSecond;  // 0 at first, then each second's number
  std::function<void(int)> onCountDown;  // likewise, with the whole seconds that are left
  bool isLoop = false;
  bool useRealTime = false;  // goes on while the game's time stands still
};

class TimerManager : public engine::Component {
 public:
  using Id = int64_t;
  static constexpr Id kNone = -1;

  static TimerManager& Instance();

  // With a duration of 0 or less it completes at once, and there is none.
  Id Register(float seconds, TimerOptions options);
  // Completes in the frame after that many.
  Id RegisterFrames(int frames, TimerOptions options, engine::Entity* owner = nullptr);
  // These do nothing for a timer that has ended.
  void Cancel(Id id);
  void Pause(Id id, bool paused);
  // Seconds, or frames; nothing for a timer that has ended.
  std::optional<float> GetTimeElapsed(Id id);
  void CancelAllTimers();
  void PauseAllTimers(bool paused);

  void Update() override;

 private:
  struct Running {
    TimerOptions options;
    float duration = 0;
    int frames = 0;  // 0: it counts seconds
    engine::Ref<engine::Entity> owner;
    bool hasOwner = false;
    Id id = kNone;
    bool paused = false, done = false;
    double passed = 0;
    int second = 0;  // that is told next
  };
  Id Add(Running timer);
  Running* Find(Id id);
  static void Advance(Running& timer, float seconds);

  std::vector<std::shared_ptr<Running>> timers_;  // their listeners may add and end any of them
  Id lastId_ = 0;
};

struct Timer {
  using Id = TimerManager::Id;
  static Id Register(float seconds, TimerOptions options) {
    return TimerManager::Instance().Register(seconds, std::move(options));
  }
  static Id WaitTime(float seconds, std::function<void()> onComplete,
                     std::function<void(float)> onUpdate = nullptr) {
    return Register(seconds, {.onComplete = std::move(onComplete), .onUpdate = std::move(onUpdate)});
  }
  static Id WaitFrame(int frames, std::function<void()> onComplete, engine::Entity* owner = nullptr) {
    return TimerManager::Instance().RegisterFrames(frames, {.onComplete = std::move(onComplete)}, owner);
  }
  static Id Countdown(float seconds, std::function<void()> onComplete, std::function<void(int)> onCountDown) {
    return Register(seconds, {.onComplete = std::move(onComplete), .onCountDown = std::move(onCountDown)});
  }
  static Id PerSecond(float seconds, std::function<void()> onComplete, std::function<void(int)> onPerSecond) {
    return Register(seconds, {.onComplete = std::move(onComplete), .onPerSecond = std::move(onPerSecond)});
  }
  static void Cancel(Id id) { TimerManager::Instance().Cancel(id); }
  static void Pause(Id id) { TimerManager::Instance().Pause(id, true); }
  static void Resume(Id id) { TimerManager::Instance().Pause(id, false); }
  static void CancelAllRegisteredTimers() { TimerManager::Instance().CancelAllTimers(); }
  static void PauseAllRegisteredTimers() { TimerManager::Instance().PauseAllTimers(true); }
  static void ResumeAllRegisteredTimers() { TimerManager::Instance().PauseAllTimers(false); }
};

}  // namespace game
