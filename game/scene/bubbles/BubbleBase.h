// A popup that is part of a panel's template. It hides again when the player touches anything else, or by the
// back key.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/View.h"

namespace game {

class BubbleBase : public View {
 public:
  float timeOn = 0, timeOff = 0;  // seconds until it shows, and until it hides
  FIELDS(timeOn, timeOff)
  Ref<const Object> activeButton;  // what has opened it: a touch there leaves it open

  // That button opens it from now on, and closes it again.
  void OpenBy(Button& button);
  void ShowBubble();
  void TimingCloseBubble();
  virtual void CloseBubble();

 protected:
  void Appear();  // at once, and without a sound

 private:
  void TimingOnBubble();
  void OnPress(Vec2 windowPoint);
};

}  // namespace game
