/*
 * Reckons energy from the time that has passed, with no timer: the model holds a number and the
 * moment from which the next point counts. Whoever asks goes through GetCurrentEnergy, which first
 * books the points that came back, and changes then go through Set and SetClock, which tell the
 * hub only of new values.
 */
#include "game/minigames/merge/merge/EnergySystem.h"

#include <cmath>

#include "engine/core/Run.h"
#include "game/minigames/merge/merge/MainGameController.h"
#include "game/minigames/merge/merge/MergeValues.h"

namespace game {
void EnergySystem::Set(int energy) {
  if (MergeRules().Model().energyNum == energy) return;
  MergeRules().Model().energyNum = energy;
  MergeRules().Hub().SendEnergyNum(energy);
}

void EnergySystem::SetClock(DateTime time) {
  if (MergeRules().Model().lastUpdateTime == time) return;
  MergeRules().Model().lastUpdateTime = time;
  MergeRules().Hub().SendLastUpdateTime(time);
}

// With 120 seconds for a point and 310 passed, 2 points are booked and the clock moves on by 240,
// so 70 seconds stay counted. At the most or above it, the clock stands still.
int EnergySystem::GetCurrentEnergy() {
  const MergeGameModel& model = MergeRules().Model();
  if (model.energyNum >= model.conf->maxEnergy) return model.energyNum;
  const double step = model.conf->energyRecoverTime;
  const double points = std::floor(MergeTime::SecondsSince(model.lastUpdateTime) / step);
  if (points >= 1) {
    // What has passed of the next point still counts.
    SetClock(model.lastUpdateTime + std::chrono::milliseconds(std::llround(step * points * 1000)));
    Set(int(std::min<double>(model.energyNum + points, model.conf->maxEnergy)));
  }
  return model.energyNum;
}

bool EnergySystem::IsFullEnergy() { return GetCurrentEnergy() >= MergeRules().Model().conf->maxEnergy; }

int EnergySystem::GetCurrentCountDown() {
  if (IsFullEnergy()) return 0;
  const double step = MergeRules().Model().conf->energyRecoverTime;
  return int(step - std::fmod(MergeTime::SecondsSince(MergeRules().Model().lastUpdateTime), step));
}

int EnergySystem::GetFullTime() {
  const ChessBoardConf& conf = *MergeRules().Model().conf;
  // The next point is left out here because the countdown covers it. With 3 missing, 120 seconds
  // each and 50 to the next, it is 50 + 2 * 120 = 290.
  const int missing = std::max(0, conf.maxEnergy - GetCurrentEnergy() - 1);
  return DateUtil::NewDate() + GetCurrentCountDown() + int(conf.energyRecoverTime * float(missing));
}

bool EnergySystem::ConsumeEnergy(int amount) {
  const int energy = GetCurrentEnergy();
  if (energy < amount) return false;
  // The clock stood still while it was full. Without a new start, all that time would at once
  // bring back what is spent here.
  if (IsFullEnergy()) SetClock(MergeTime::Now());
  // Somebody may hold more than the most, from when that was higher: they keep it.
  Set(std::min(energy - amount, std::max(energy, MergeRules().Model().conf->maxEnergy)));
  return true;
}

bool EnergySystem::RecoverAllEnergy() {
  if (IsFullEnergy()) return false;
  Set(MergeRules().Model().conf->maxEnergy);
  return true;
}

}  // namespace game
