/*
 * Keeps the expedition's power and lets it grow back between the server's messages. A countdown to
 * nextPoint_ ends in Grow, which adds the points due and starts the next countdown as long as the
 * maximum isn't reached. Spending from a full store starts this chain, and InitRecoverPower sets
 * everything to the server's figures.
 */
#include "game/minigames/hub/island/IsLandPowerModel.h"

#include "engine/core/EventBus.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/protocol/game/events.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"

namespace game {

int IsLandPowerModel::GetCruPowerCount() const {
  return GameManager::PlayerData().GetItemNum(kIsLandPowerKey);
}

void IsLandPowerModel::SetPower(int power) {
  GameManager::PlayerData().SetItems({{kIsLandPowerKey, std::max(power, 0)}});
  counted_ = GetCruPowerCount();
}

bool IsLandPowerModel::ExpendPower(int power) {
  if (!IsPowerEnough(power)) return false;
  // Has to be asked before the points are taken, since afterwards the store is no longer full.
  // Below the maximum the countdown already under way keeps its time.
  if (GetPowerIsMax()) RecoverPower(recoverTimeInterval_);
  GameManager::PlayerData().SubItem(kIsLandPowerKey, power);
  counted_ = GetCruPowerCount();
  Publish(PlayerDataChangeEvent());
  return true;
}

void IsLandPowerModel::Stop() { CountDownCenter::StopCountdown(kCountdown); }

void IsLandPowerModel::RecoverPower(int seconds) {
  nextPoint_ = int64_t{DateUtil::NewDate()} + seconds;
  counted_ = GetCruPowerCount();
  CountDownCenter::StartCountdownWithListener(seconds, kCountdown, this, [this](int left) {
    recoverTime_ = left;
    if (left <= 0) Grow();
  });
}

// Several points may be due at once: the game was put away meanwhile.
void IsLandPowerModel::Grow() {
  const int64_t now = DateUtil::NewDate();
  const int interval = std::max(recoverTimeInterval_, 1);
  // With 25 seconds gone since nextPoint_ and an interval of 10, 25 / 10 + 1 = 3 points are due.
  // The next follows at nextPoint_ + 30, which is 5 seconds from now.
  const int due = int((now - nextPoint_) / interval) + 1;
  // When the count has changed, the server has already told of these points.
  if (GetCruPowerCount() == counted_ && !GetPowerIsMax()) {
    GameManager::PlayerData().SetItem(kIsLandPowerKey, std::min(counted_ + due, maxCount_));
    Publish(PlayerDataChangeEvent());
  }
  if (!GetPowerIsMax()) RecoverPower(int(nextPoint_ + int64_t{due} * interval - now));
}

void IsLandPowerModel::InitRecoverPower(const ws::EnergyInfo& info) {
  maxCount_ = info.maxbait();
  recoverTimeInterval_ = info.recoverytime();
  SetPower(info.energy());
  if (info.energy() < info.maxbait())
    RecoverPower(int(info.starttime() - DateUtil::NewDate()));
  else
    Stop();
}

}  // namespace game
