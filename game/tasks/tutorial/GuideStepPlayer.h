// What the players of both kinds of tutorials have in common: they look up what a template is about, say its
// words, point at its targets, and show an idle player what to drag. GuideInfo adds the veil and the camera,
// NewGuideInfo hides while its targets are out of reach.
#pragma once
#include <optional>

#include "engine/animation/Tween.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/ui/ViewBuilder.h"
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
  // Nobody is led to a button that only says what is missing.
  static bool CanBePressed(const Object& target);
  const GuideTemplate& Template() const { return template_; }
  int CurrentDialog() const { return curDialogIndex_; }

  // The demonstration ends, and begins again when the player is idle.
  void HideGuideAnimation();
  // Nothing stands out any more.
  virtual void StopCurStepGuide();

  void OnEnable() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 protected:
  // With its first words. Null, with the cause in the log, when there is no such template.
  template <class Player>
  static Player* Open(std::string_view name, Object& parent) {
    const GuideTemplate* found = FindTemplate(name);
    auto* made = found ? Run::Get<Views>().Open<Player>(&parent) : nullptr;
    if (made) made->Use(*found);
    return made;
  }
  // Its next words. False after the last.
  bool ShowNextDialog();
  void Say(const std::string& words);  // a text key
  void SayOwnWords();                  // if it has any
  // Her words make room for all others, and for what they are about.
  void StandClear() const;
  bool HasNextDialog() const { return curDialogIndex_ + 1 < int(template_.dialogNext.size()); }

  // These last until StopCurStepGuide: the hand points at the active target, a target pulses.
  void Point();
  void Highlight(Object& target);
  // Shows what to drag where, again and again, until HideGuideAnimation or StopCurStepGuide.
  void PlayGuideAnimation();
  // Once all windows and clouds are still.
  Task<> Appear(std::stop_token stop);
  // For a frame that is opening.
  Task<> WaitForWindow(std::stop_token stop) const;
  // The shortest way that can be shown.
  virtual size_t LeastPoints() const = 0;
  // The player touches the screen in a way that ends the demonstration.
  virtual bool EndsAnimation() const = 0;

  enum class Phase { Opening, Shown, Over };
  bool IsOver() const { return phase_ == Phase::Over; }  // what waited does nothing then

  GuideTemplate template_;
  Phase phase_ = Phase::Opening;
  bool hasTouched_ = false;  // the player has touched the screen: the demonstration comes sooner, and slower
  Ref<BubblePrefabBase> bubble3D_;

 private:
  static const GuideTemplate* FindTemplate(std::string_view name);
  void Use(const GuideTemplate& shown);
  Task<> Demonstrate(std::stop_token stop);
  void Fly(std::vector<Vec2> way);

  int curDialogIndex_ = 0;
  Ref<Object> pointedAt_;
  Vec2 aim_{0};                  // where on it, from its middle, in parts of its size
  std::optional<Vec2> aimedAt_;  // the target's middle then, in the window; none: the hand is to take aim
  float sinceLook_ = 0;
  std::vector<Ref<Object>> highlighted_;
  std::optional<float> noClickTime_;  // since the demonstration has ended; none while it goes on
  Tween flight_;
  StopScope demonstration_;
};

}  // namespace game
