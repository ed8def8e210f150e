// One worker's stamina. The server tells how it stood when its phase began; from there it goes on by the
// clock, point by point.
#pragma once
#include "game/config/records/NpcConfig.h"

namespace game {

enum class NpcStaminaDateState { Full, Resumed, Consumed };  // nothing runs, resting, working

// Published on the event bus.
struct NpcStaminaStateChangeEvent {
  NpcStaminaDateState state;
  bool isWork;
  int npcId;
};

class NpcStaminaData {
 public:
  explicit NpcStaminaData(int npcId) : npcId(npcId) {}

  const int npcId;
  // Something below may have changed: once a second while a phase runs.
  Signal<> timeCountdownEvent;

  NpcStaminaDateState CurrentState() const { return state_; }
  bool IsWork() const { return state_ == NpcStaminaDateState::Consumed; }
  // Whether they are at work, or would be as soon as there is some.
  bool CanWork() const;
  // Of the phase, in Unix seconds; 0 unless the server has begun it.
  int64_t StartTime() const { return startTime_; }
  int CurrentStamina() const { return stamina_; }
  int MaxStamina() const;
  int CountDownTime() const;  // seconds until the next point
  int SecondsToFull() const;
  LevelStage LevelConf() const;

  void UpdateStaminaDataState(NpcStaminaDateState state, int value, int64_t start);
  void Tick();

 private:
  void CatchUp();
  void Tell(NpcStaminaDateState before);
  int Interval() const;

  NpcStaminaDateState state_ = NpcStaminaDateState::Full;
  int stamina_ = 0;
  int64_t startTime_ = 0, nextPoint_ = 0;
};

}  // namespace game
