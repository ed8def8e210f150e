// What the island's fairy says in a tutorial: a box as large as its text, at one of ten places.
#pragma once
#include "engine/ui/View.h"
#include "game/tasks/tutorial/GuideTemplates.h"
#include "game/tasks/tutorial/SpeechBox.h"

namespace game {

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
  // In place of the words that are there.
  void SetText(Phrase words);
  void ShowDialog();
  // Shrinks and goes.
  void HideDialog();

  void Start() override;

 private:
  void FitBox();

  Vec3 initialScale_{0};
};

}  // namespace game
