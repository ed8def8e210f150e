// The scripted tutorial: one step after another, each with its conditions.
#pragma once
#include "engine/core/Holds.h"
#include "engine/scene/Object.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/StashType.h"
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
  bool IsInGuide(int guideId) const { return false; }
  bool IsGuideUnDo(int guideId) const { return false; }
  // Breaks off the step that is running.
  void BreakSkip() {}
  void PlayGuide(int guideId, bool force) {}
  void PlayNextGuide() {}
  void PlayGuide3DArrow() {}
  void SendEndMessageToSever(int guideId) {}
  // The player's level at which it starts by itself.
  int GetGuideUnlockLevel(int guideId) const { return 0; }
  StashType stashType = StashType::Crop;  // that the tutorial about a full warehouse speaks of
  Hold openingCamera;  // keeps it still from the start of the scene until the first AutoUpdate
  bool AutoUpdate() override {
    openingCamera.End();
    return false;
  }
  bool IsLoad() const { return true; }
  bool IsInGuide(int guideId, int step) const { return false; }
  // It shows how time is bought: the camera stays.
  bool IsSkipTime() const { return false; }
  bool Is3DObjectCanClick(const Object& object) const { return true; }
  // The player has done what a step asks for.
  void CountControl() {}
  // Its arrow goes on from that plot, or from none: in the scripted tutorial, and in a new player's guide.
  void UpdateSoilArrow(bool isCollect, Object* plot, bool isFlash) {}
  void NewGuideUpdateArrow(bool isCollect, Object* plot, bool isFlash) {}
  // An empty key shows none.
  void UpdateGuideText(std::string_view key) {}
  // It pulses from that size on, or rests at it.
  void SetGuideObjScale(Object& object, float scale) {}
  void ResumeGuideObjScale(Object& object, float scale) {}
  // The pointing hand goes, or shows the way once more.
  void HideGuideAnimation() {}
  void AgainPlayUIFocusAnim() {}
  // Plays the one that was put off during a visit.
  void PlayFriendGuide() {}
};

}  // namespace game
