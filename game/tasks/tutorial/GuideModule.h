// Lessons: the scripted tutorial. One guide plays at a time: a chain of templates, each a step that darkens
// the screen, points at something and waits until the player has done it. So a guide starts only where the
// player has gone by themselves, as in a window that they have opened. The server keeps which ones are
// unfinished.
//
// Who shows the fairy, her words and the hand:
//
//                                              | on the island                 | in windows
//   GuideModule: scripted lessons              | GuideInfo                     | GuideInfo
//   NewGuideModule: lessons of the situation   | LessonSigns                   | NewGuideInfo
//   SoftGuideModule: hints to an idle player   | itself, without a hand        |
//
// GuideStepPlayer is what both Infos have in common. BubbleGuideTip is what the fairy says on the island.
#pragma once
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Holds.h"
#include "engine/core/Run.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/ui/Canvas.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/shell/AutoUpdateModule.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/GuideCompletion.h"
#include "game/tasks/tutorial/GuideHighlights.h"
#include "game/tasks/tutorial/PlotArrow.h"

namespace game {

struct GuideData;
class GuideInfo;
struct FlyAnimation;
class IGuideCondition;

class GuideModule : public BaseModule, public IAutoUpdate, public GuideHighlights, public PlotArrow {
 public:
  GuideModule();
  ~GuideModule() override;
  void Init() override;
  void Destroy() override;

  // --- As configured. A guide without a record has no path, and its level is out of reach ---
  static const GuideData* GetGuideConf(int guideId);
  static std::string GetConfPath(int guideId);  // of its first template
  static int GetNextId(int guideId);
  // The player's level at which it starts by itself.
  static int GetGuideUnlockLevel(int guideId);
  static bool GetGuideIsAuto(int guideId);

  // --- What the player has yet to finish ---
  void SetGuideUnDoneList(const ws::GetUserAssetResp& state);
  bool IsGuideUnDo(int guideId) const { return undone_.contains(guideId); }
  // Tells the server that the lesson is finished, whether or not it has run.
  void SendEndMessageToSever(int guideId);

  // --- The guide that is running ---
  // A shielded one of the first farm's, 0 to 8 and 19, doesn't start: the island's own guides have taken
  // their place. Another guide is broken off; on somebody else's island this one waits until the player is
  // home.
  void PlayGuide(int guideId, bool isShield);
  void PlayFriendGuide();
  // The player has done what the step asks for. Nothing happens without a guide.
  void PlayNextGuide();
  bool IsInGuide() const { return guideId_ >= 0; }
  bool IsInGuide(int guideId) const { return IsInGuide() && guideId_ == guideId; }
  bool IsInGuide(int guideId, int step) const { return IsInGuide(guideId) && step_ == step; }
  int GetCurrentGuideId() const { return guideId_; }  // -1: none
  // What buildings have to say would be in its way.
  bool HidesSigns() const;
  // By the tutorial's own button (`isFull`) the game does what is left of the guide's work; else it is broken
  // off as it is.
  void OnClickSkip(bool isFull);
  // What the step asks for can't be done. The lesson is over for good, and all windows stay open.
  void GiveUp();
  // The player goes home from somebody's island. What they were taught there stays there.
  void LeaveVisit();
  // The connection has broken: nothing stays open that waits for it.
  void BreakSkip();

  // --- For its step ---
  void AddNextGuideNum(std::string_view next);       // that template follows
  void CloseMaskIeEnumerable(Object& lastTemplate);  // there is no next one
  void StopCurStepGuide() const;                     // tells everybody that the step is over
  static constexpr int kSkipCd = 2;  // so many taps on "next" lead nowhere before one may skip

  // Another way to pass the steps of all guides, until it is taken out again.
  void RegisterGuideCondition(std::shared_ptr<IGuideCondition> condition);
  void UnRegisterGuideCondition(const IGuideCondition& condition);

  // --- What the player may do meanwhile ---
  // Taps on the island count only from the first quiet moment on.
  bool IsLoad() const { return isLoad_; }
  bool Is3DObjectCanClick(const Object& object) const;
  // The skipped lesson is still completing a building: the camera stays.
  bool IsSkipTime() const { return completion_.IsSkipTime(); }
  // So many fields or animals were seen to in this step; two show that the player has understood.
  void CountControl() { controlsCount_ += IsInGuide(); }
  bool IsCanPlayNextByControlsCount();
  void ByControlsCount();

  // The first fields, as the first steps show them.
  void GameInitGuidInfo() const;

  IVec3 gridPos{50, 0, 67};  // of the bakery
  Vec3 cellIndex() const;    // the same place in the world
  Hold openingCamera;        // keeps it still from the start of the scene until the first AutoUpdate

  // --- What lies over the screen ---
  // A new layer on the tutorials' canvas, above the ones before.
  Object& GuideParent();
  // Dark, and takes every touch that isn't for the step.
  void ShowMask();
  void CloseMask();

  // Arrows over buildings that a finished guide has led to.
  struct PlayGuide3DArrowConditions {
    int guideType, minLevel, maxLevel, buildId;
    Ref<Object> arrow;
  };
  std::vector<PlayGuide3DArrowConditions> arrowConditions;
  void RegisterArrow() {}  // the game has none of its own
  void PlayGuide3DArrow();

  // --- To the step that is shown; without one they do nothing ---
  void UpdateGuideText(std::string_view key);  // an empty key changes nothing
  // The pointing hand goes, or shows the way once more.
  void HideGuideAnimation();
  void AgainPlayUIFocusAnim();
  // The icon that flies along goes.
  void StopAnim();
  Ref<FlyAnimation> flyAnimation;
  void AddUIFocusAnim(std::string_view target);
  void AddPlay3DFocusAnim(Object& target);
  // Above the veil.
  void UpgradeLevel(Object& object);

  // Time was bought.
  void PushExchangeTimeReq();

  bool AutoUpdate() override;
  bool AutoUpdateWithoutDialog() override;

 private:
  // The guide ends when there is no such template.
  bool StartGuide(std::string_view guideTemplate);
  bool CheckIsPassGuide();
  // A lesson runs, or goes on as soon as the island is in front. One that waits for its own window may wait
  // for ever, and keeps nobody from learning something else.
  bool IsTeaching() const;
  // Its work is done or given up.
  void EndSkip();
  void SkipAll(std::string_view keptDialog = {});
  // `isPlay`: the one that is configured to follow begins.
  void StopCurModuleGuide(bool isSkip, bool isSend, bool isPlay = false);
  Task<> LoadGuideDialog(std::stop_token stop);
  Task<> EndAfterFrame(Ref<Object> lastTemplate, std::stop_token stop);

  int& guideId_ = Run::Get<Situation>().guideId;
  int step_ = -1;
  Ref<GuideInfo> info_;
  std::vector<std::shared_ptr<IGuideCondition>> conditions_, registered_;  // of this playing; of all
  std::set<std::string, std::less<>> opened_;                              // the templates of this playing
  std::set<int> undone_;
  int friendGuideId_ = -1;  // that waits until the player is home
  int controlsCount_ = 0;
  bool isLoad_ = false;
  Ref<Canvas> canvas_;
  Ref<Object> mask_;
  GuideCompletion completion_;
  StopScope guide_;  // what the running one waits for
};

}  // namespace game
