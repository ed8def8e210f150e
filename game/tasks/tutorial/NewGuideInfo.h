// Plays one template of a tutorial that starts when its situation comes. It covers nothing: the player may do
// something else.
#pragma once
#include "engine/ui/Button.h"
#include "game/tasks/tutorial/GuideStepPlayer.h"

namespace game {

class NewGuideInfo : public GuideStepPlayer {
 public:
  Part<Button> but;  // says that the player has understood
  FIELDS_OF(GuideStepPlayer, but)

  // Null, with the cause in the log, when there is no such template.
  static NewGuideInfo* Open(std::string_view name, Object& parent);

  void StartGuide();
  // Its next words; or the next template, still to be started, and the caller removes this one. Null at the
  // end.
  NewGuideInfo* PlayNext();
  // Ends the tutorials that the template names.
  void CanClickBut();

  // Shows itself while what it speaks of can be touched, and nothing while a window lies over that.
  void Look();
  // The player can read it now.
  bool IsRead() const { return isInSight_; }
  // The player is back on the island, and what it points at was in a window that is closed.
  std::function<void()> onLeft;

  void Start() override;
  void Update() override;

 protected:
  size_t LeastPoints() const override { return 1; }
  bool EndsAnimation() const override;

 private:
  Task<> Begin(std::stop_token stop);
  Task<> PlayUIFocusAnim(std::stop_token stop);
  void Play3DFocusAnim();

  bool IsInSight() const;
  bool IsOfIsland() const { return template_.uiFindTarget.empty() && template_.guideFlyTarget.empty(); }

  bool isInSight_ = false;
};

}  // namespace game
