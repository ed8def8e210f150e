// The season pass: its score, levels, rewards and tasks.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class GoldenPassModule : public BaseModule {
 public:
  GoldenPassModule() : BaseModule(ModuleType::Farm) {}

  void DailyRefresh() {}
  void PushPushBpInfo(const ws::Resp& resp) {}
  void OnPushBuffInfo(const ws::PushBuffInfo& message) {}
  void PushPushChangeTaskInfo(const ws::Resp& resp) {}
  void GetBpChestOpenResp(const ws::BpChestOpenResp& message) {}
};

}  // namespace game
