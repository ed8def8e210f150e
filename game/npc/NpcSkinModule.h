// The workers' clothes.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NpcSkinModule : public BaseModule {
 public:
  NpcSkinModule() : BaseModule(ModuleType::Farm) {}

  void PushPushNpcResInfo(const ws::Resp& resp) {}
  void PushAcceptNpcLevelUpResp(const ws::Resp& resp) {}
  void AcceptNpcSkinSaveResp(const ws::Resp& resp) {}
  void AcceptNpcBuySkinResp(const ws::Resp& resp) {}
  void InitNpcFashionBoxAsset() {}
  // While the window of a pen is open.
  void ShowNpcModel(bool show) {}
};

}  // namespace game
