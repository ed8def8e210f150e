// Plays one template of a scripted tutorial: darkens the screen, lifts what the player shall tap above that,
// and waits until they have done it, tap on, or skip it. What is lifted takes taps at once: a button there
// does what it always does, and ends the step as well, if the player may tap on. Where there is nothing to
// tap the step says "Tap anywhere to go on". Who taps something else while the step waits for its target is
// told why that does nothing. The cross of a window stays above the veil, and ends the lesson with the
// window.
//
// Without a veil the player is free: a tap on anything else of the island does what it always does, and ends
// the lesson. What it says of the island waits until they come past what it is about, and while they are in a
// window or place something. Nobody is taught then: for everybody but the step's own rule there is no lesson,
// and windows do what they always do.
#pragma once
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/tasks/tutorial/GuideStepPlayer.h"

namespace game {

class GuideInfo : public GuideStepPlayer {
 public:
  // --- For everybody: above the tutorial's veil, and back ---
  // On a canvas of its own of that order; see UILayerConst.h. The layer only names it.
  static void AddCanvas(Object& object, int order, std::string_view layer);
  static void ResumeCanvas(Object& object);
  // Lets the lifted object take taps, until Resume.
  static void UpgradeClick(Object& object);
  static void ResumeClick(Object& object);

  Part<Object> veil;
  Part<Button> clickNextBtn;  // all of the veil
  Part<Button> skipBtn;
  Part<Image> arrow;
  FIELDS_OF(GuideStepPlayer, veil, clickNextBtn, skipBtn, arrow)

  // Below the tutorial's parent. Null, with the cause in the log, when there is no such template.
  static GuideInfo* Open(std::string_view name, Object& parent);

  // --- For GuideModule ---
  void StartGuide();
  // Its next words, or the next template, or the end of the tutorial.
  void PlayNext();
  void StopCurStepGuide() override;
  // Lifts the targets, and points at the first.
  Task<> PlayUIFocusAnim(std::stop_token stop);
  void AddUIFocusAnim(std::string_view target);
  // From now on it is about this thing of the scene.
  void AddPlay3DFocusAnim(Object& object);
  void UpgradeLevel(Object& object, int order);
  // What a tap in the scene may meet. Null without any.
  Object* GetFocus3dObject() const;
  GuideChatDialog* GetChatDialog() const { return chat; }
  bool GetIsStartGuideComplete() const { return phase_ != Phase::Opening; }
  bool CheckPlayNextDialog() const { return HasNextDialog(); }
  // That slot is done: points at the next. Without the hand an arrow does.
  void UpdateArrow(bool isHand, int slotId);
  void SetWaiting(bool waits);            // until what it speaks of can be seen again
  int Lesson() const { return lesson_; }  // also while it waits
  // Of something in a window that the player may use as they like, and close.
  bool SpeaksOfWindow() const { return !template_.isVeiled && !template_.uiFindTarget.empty(); }
  void FinishGuideDestroyArrow() { arrow->object->SetActive(false); }

  void Start() override;
  void Update() override;

 protected:
  size_t LeastPoints() const override { return 2; }
  bool EndsAnimation() const override;

 private:
  void TakePlace();  // among what is open
  bool SpeaksOfIsland() const { return !template_.isVeiled && !template_.sceneFindTarget.empty(); }
  bool MayBeHeard();  // where it speaks of the island
  // To look round, and to do something else.
  bool LeavesFree() const { return SpeaksOfWindow() || SpeaksOfIsland(); }
  Task<> Begin(std::stop_token stop);
  void LiftCross();
  void Play3DFocusAnim();
  void FocusCamera();
  // That place can be seen, and isn't under what the lesson says.
  bool IsInSight(Vec3 place) const;
  Task<> MoveCamera(Vec3 place, std::stop_token stop);
  void RecoveryLevel(Object& object) const;
  // The step asks for nothing but a tap, and says so.
  bool IsOnlyRead() const;
  void OnClickNext();
  // The player is told why one beside what the step is about does nothing.
  void AnswerTap(bool onSomething);
  void OnTap(const Button& button);
  void OnIslandTap();
  Task<> EndAfterTap(std::stop_token stop);
  void OnClickSkip();
  void GoBack();
  void ArrowStartMove();

  int lesson_ = -1;
  bool isWaiting_ = false;
  bool hasMet_ = false;  // the player has come past the thing of the island that it is about
  std::vector<Ref<Object>> lifted_, blinking_;
  Ref<Button> cross_;  // of the window that it explains
  Ref<Object> addPlay3D_;
  int clickNextBtnCount_ = 0;
  Subscriptions camera_;  // its hold
  StopScope leading_;     // there
};

}  // namespace game
