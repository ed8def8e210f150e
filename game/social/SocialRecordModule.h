// The feed of what other players did.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class SocialRecordModule : public BaseModule {
 public:
  SocialRecordModule() : BaseModule(ModuleType::Farm) {}

  void AcceptSocialNotifyList(const ws::GetSocialNotifyListResp& message) {}
  void AcceptSocialNotifyUpdate(const ws::PushNewSocialNotify& message) {}
  void InitNotifyTypeSpriteDic() {}
};

}  // namespace game
