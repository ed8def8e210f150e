// Visits to other players' islands.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class VisitHomeModule : public BaseModule {
 public:
  VisitHomeModule() : BaseModule(ModuleType::Farm) {}

  void OnGetFriendBaseInfoResp(const ws::VisitUserSelfInfoResp& message) {}
  void OnGetPersonAsset(const ws::GetFriendAssetResp& message) {}
  bool IsVisitingFriend() const { return false; }
  // The visited player's clock.
  int64_t TimeZoneTime() const { return 0; }
};

}  // namespace game
