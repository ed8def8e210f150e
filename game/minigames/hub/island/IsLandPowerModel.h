// The power that clearing things on the expedition takes. It is an item of the player's, and grows back a
// point at a time up to its maximum. The server reckons the same by itself. A part of IslandModule.
#pragma once
#include <string_view>

#include "game/protocol/GameFwd.h"

namespace game {

class IsLandPowerModel {
 public:
  static constexpr std::string_view kCountdown = "RecoverTimeIntervalKey";

  int GetCruPowerCount() const;
  int GetMaxPower() const { return maxCount_; }
  bool GetPowerIsMax() const { return GetCruPowerCount() >= maxCount_; }
  int GetCruRecoverTime() const { return recoverTime_; }  // seconds until the next point

  bool IsPowerEnough(int needed) const { return GetCruPowerCount() >= needed; }
  // False, with nothing spent, when there is too little.
  bool ExpendPower(int power);
  void SetPower(int power);  // as the server has it
  // The next point comes after so many seconds, and more after it.
  void RecoverPower(int seconds);
  // The server's word.
  void InitRecoverPower(const ws::EnergyInfo& info);

 protected:
  static void Stop();

 private:
  void Grow();

  int maxCount_ = 30, recoverTimeInterval_ = 10;  // until the server tells
  int recoverTime_ = 0;
  int64_t nextPoint_ = 0;
  int counted_ = 0;  // when the countdown began, or the player last used some
};

}  // namespace game
