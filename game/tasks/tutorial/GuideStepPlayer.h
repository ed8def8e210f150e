// What the players of both kinds of tutorials have in common: they look up what a template is about, say its
// words, point at its target, and show an idle player what to drag.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/core/Task.h"
#include "engine/ui/View.h"
#include "game/tasks/tutorial/GuideChatDialog.h"
#include "game/tasks/tutorial/GuideHand.h"
#include "game/tasks/tutorial/GuideTemplates.h"

namespace game {

// A player has begun its step. Published on the event bus.
struct GuideEventStartEnd {
  int id = 0;
};

class BubblePrefabBase;

class GuideStepPlayer : public View {
 public:
  Part<GuideChatDialog> chat;
  Part<GuideHand> pointer;  // on the target
  Part<GuideHand> hand;     // of the demonstration
  FIELDS(chat, pointer, hand)

  // The objects of those names that are on the screen, in order. Logs those that aren't.
  static std::vector<Object*> GetFocusObject(const std::vector<std::string>& names);
  // What the player has to tap: the first target that can be seen. Null without any.
  Object* GetActiveObject() const;
  const GuideTemplate& Template() const { return template_; }
  int CurrentDialog() const { return curDialogIndex_; }

  // The demonstration ends, and begins again when the player is idle.
  void HideGuideAnimation();

  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 protected:
  // At its making: what it shows, and its first words.
  void Use(const GuideTemplate& shown);
  // Null when there is no such template.
  static const GuideTemplate* FindTemplate(std::string_view name);
  // Its next words. False after the last.
  bool ShowNextDialog();
  bool HasNextDialog() const { return curDialogIndex_ + 1 < int(template_.dialogNext.size()); }

  // Points at the active target until StopPointing.
  void Point();
  void StopPointing();
  // Shows what to drag where, again and again.
  Task<> PlayGuideAnimation(std::stop_token stop);
  // For a window that is opening.
  Task<> WaitForWindow(std::stop_token stop) const;
  virtual void StopCurStepGuide() = 0;
  // The shortest way that can be shown.
  virtual size_t LeastPoints() const = 0;
  // The player touches the screen in a way that ends the demonstration.
  virtual bool EndsAnimation() const = 0;

  GuideTemplate template_;
  bool isExecuting_ = true;  // false once it is finished, skipped or gone: what waited does nothing then
  bool isPlayAnim_ = false;  // the player has touched the screen: the demonstration comes sooner, and slower
  Ref<BubblePrefabBase> bubble3D_;

 private:
  static constexpr float kWaiting = -3.4028235e38f;

  void Fly(std::vector<Vec2> way);

  int curDialogIndex_ = 0;
  Ref<Object> pointedAt_;
  float noClickTime_ = kWaiting;
  Tween flight_;
};

}  // namespace game
