/*
 * Runs a worker's stamina forward from the server's last word by counting whole intervals.
 * UpdateStaminaDataState sets the phase and Tick continues it; both go through CatchUp and then
 * Tell, which publishes a change of state at most once, however many phases were passed.
 */
#include "game/npc/stamina/NpcStaminaData.h"

#include "engine/core/EventBus.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

using enum NpcStaminaDateState;

LevelStage NpcStaminaData::LevelConf() const {
  const int level = std::max(GameManager::NpcDevelopmentModule().GetNpcLevel(npcId), 1);
  const LevelStage* stage = NpcConf().GetNpcPowerLevelConfig(level);
  return stage ? *stage : LevelStage();
}

bool NpcStaminaData::CanWork() const { return IsWork() || stamina_ >= NpcConf().LeastStamina(); }

int NpcStaminaData::MaxStamina() const {
  return WorkerRules::MaxStamina(LevelConf(), GameManager::NpcDevelopmentModule().GetNpcPowerBuff(npcId));
}

int NpcStaminaData::Interval() const {
  // At least 1, so that each round in CatchUp moves nextPoint_ forward even without a config.
  return std::max(IsWork() ? LevelConf().useDuration : LevelConf().recoverTime, 1);
}

int NpcStaminaData::CountDownTime() const {
  return state_ == Full ? 0 : std::max(int(nextPoint_ - DateUtil::NewDate()), 0);
}

int NpcStaminaData::SecondsToFull() const {
  return WorkerRules::SecondsToFull(LevelConf(), stamina_, MaxStamina(), CountDownTime());
}

void NpcStaminaData::UpdateStaminaDataState(NpcStaminaDateState state, int value, int64_t start) {
  const NpcStaminaDateState before = std::exchange(state_, state);
  stamina_ = std::clamp(value, 0, MaxStamina());
  startTime_ = start;
  // Interval() depends on state_, which must be set by now. A start of 0 counts from the present
  // moment.
  nextPoint_ = (start != 0 ? start : DateUtil::NewDate()) + Interval();
  CatchUp();
  // A worker who has no stamina left rests at once, whatever the server's last word was.
  if (IsWork() && stamina_ == 0) {
    state_ = Resumed;
    startTime_ = 0;
    nextPoint_ = DateUtil::NewDate() + Interval();
  }
  Tell(before);
}

void NpcStaminaData::Tick() {
  if (state_ == Full) return;
  const NpcStaminaDateState before = state_;
  CatchUp();
  Tell(before);
}

// Makes up for any time missed. Working with 2 points, an interval of 10, nextPoint_ 100 and now
// 125, it drops to 1 at 100 and 0 at 110, and rests from 120. The next point then comes one
// recoverTime later, since the interval is read after the change.
void NpcStaminaData::CatchUp() {
  const int maximum = MaxStamina(), now = DateUtil::NewDate();
  while (state_ != Full) {
    if (state_ == Resumed && stamina_ >= maximum) {
      state_ = Full;
      startTime_ = 0;
    } else if (nextPoint_ > now) {
      return;
    } else if (IsWork() && stamina_ == 0) {  // the server has had one more interval to say so
      state_ = Resumed;
      startTime_ = 0;
    } else {
      stamina_ += IsWork() ? -1 : 1;
    }
    nextPoint_ += Interval();
  }
}

void NpcStaminaData::Tell(NpcStaminaDateState before) {
  if (state_ != before) Publish(NpcStaminaStateChangeEvent{state_, IsWork(), npcId});
  timeCountdownEvent.Raise();
}

}  // namespace game
