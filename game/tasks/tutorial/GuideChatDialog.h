// What the island's fairy says in a tutorial: a box as large as its text, at one of ten places or, where that
// would hide words or what she speaks of, as near by as there is room.
#pragma once
#include "engine/ui/View.h"
#include "game/tasks/tutorial/GuideTemplates.h"
#include "game/tasks/tutorial/SpeechBox.h"

namespace game {
namespace UI {
class Dialog;
}

class GuideChatDialog : public View {
 public:
  Part<Object> dialogRect;  // the box itself
  Part<Text> text;
  Part<Text> goOnText;  // shown where nothing but a tap leads on
  bool ifAnimation = true;
  float popupTime = 0.3f;
  float popupScaleRate = 1.1f;
  FIELDS(dialogRect, text, goOnText, ifAnimation, popupTime, popupScaleRate)

  // Pops up there; `manual` is the place for GuideDialogPos::Manual.
  void Init(Phrase words, GuideDialogPos place, Vec2 manual = {0, 0});
  // `about`: what she speaks of, and what the player may touch meanwhile. `dialog`: the window that has it.
  // `below`: so far something hangs out of her words. To be called as long as she is coming, so that nobody
  // sees her step aside.
  void StandClear(const std::vector<Rect>& about, const UI::Dialog* dialog, float below);
  bool IsComing() const { return object->Active() && object->LocalScale().x < initialScale_.x; }
  // In place of the words that are there.
  void SetText(Phrase words);
  void ShowDialog();
  // Shrinks and goes.
  void HideDialog();

  void Start() override;
  void Update() override;

 private:
  void FitBox();

  Vec3 initialScale_{0};
  Vec2 place_{0};  // that she is meant to have
};

}  // namespace game
