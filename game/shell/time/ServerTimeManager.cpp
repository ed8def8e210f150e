#include "game/shell/time/ServerTimeManager.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/time/DateUtil.h"

namespace game {

namespace {
constexpr double kSyncInterval = 600;
}  // namespace

ServerTimeManager::ServerTimeManager() : clock_(Run::Get<Clock>()) {}

void ServerTimeManager::InitSeverTime() {
  Forget(PeriodicallySyncTime(loops_.Token()));
  Forget(CheckAcrossTheDay(loops_.Token()));
  LogInfo("-------------时间同步模块启动了");
}

void ServerTimeManager::SetTimeStamp(int32_t timestamp) {
  if (timestamp == 0) return;  // a refusal tells no time
  lastNetworkTimestamp_ = timestamp;
  lastReceived_ = clock_.RealTime();
  // The device's own date may have been any.
  if (!std::exchange(isSyncedTime_, true)) day_ = Today();
}

void ServerTimeManager::RequestServerTime() {
  WebsocketClient::SendEvent("user.server.time", ws::PushServerTimeToClientReq());
  LogInfo("RequestServerTime at {}", clock_.RealTime());
}

int32_t ServerTimeManager::GetServerTimestamp() const {
  if (!isSyncedTime_) return Low32(std::llrint(clock_.Utc()));
  return Low32(lastNetworkTimestamp_ + static_cast<int64_t>(clock_.RealTime() - lastReceived_));
}

DateTime ServerTimeManager::GetServerTime() const {
  if (isSyncedTime_) return DateUtil::GetDateTime(GetServerTimestamp());
  return DateTime(std::chrono::milliseconds(static_cast<int64_t>(clock_.Utc() * 1000)));
}

Task<> ServerTimeManager::PeriodicallySyncTime(std::stop_token stop) {
  while (true) {
    co_await Delay(kSyncInterval, stop);
    RequestServerTime();
  }
}

// A midnight that no frame saw, as in the background, is noticed afterwards.
Task<> ServerTimeManager::CheckAcrossTheDay(std::stop_token stop) {
  day_ = Today();
  while (true) {
    co_await Delay(1, stop);
    // A clock that was ahead may have been put right. One that was only a little fast brings no day twice.
    if (GetServerTime() + std::chrono::minutes(1) < day_) day_ = Today();
    if (Today() <= day_) continue;
    Publish(NewDay{});
    LogInfo(" utc 时间 {} , 进行每日刷新", DateUtil::ToCommonFormat(day_));
    day_ = Today();
  }
}

}  // namespace game
