// The scripted tutorial: one step after another, each with its conditions.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/AutoUpdateModule.h"

namespace game {

// Pending
class GuideModule : public BaseModule, public IAutoUpdate {
 public:
  GuideModule() : BaseModule(ModuleType::Farm) {}

  void PushExchangeTimeReq() {}
  bool isGetUserAsst = false;  // it knows how far the player is
  void SetGuideUnDoneList(const ws::GetUserAssetResp& state) { isGetUserAsst = true; }
  bool IsInGuide() const { return false; }
  bool IsGuideUnDo(int guideId) const { return false; }
  // Breaks off the step that is running.
  void BreakSkip() {}
  void PlayGuide(int guideId, bool force) {}
  void PlayGuide3DArrow() {}
  bool AutoUpdate() override { return false; }
};

}  // namespace game
