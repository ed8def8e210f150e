// A popup that is part of a panel's template. It hides again when the player touches anything else.
#pragma once
#include "engine/ui/View.h"

namespace game {

class BubbleBase : public View {
 public:
  float timeOn = 0, timeOff = 0;  // seconds until it shows, and until it hides
  FIELDS(timeOn, timeOff)
  Ref<Object> activeButton;  // what has opened it: a touch there leaves it open

  void ShowBubble();
  void TimingCloseBubble();
  void CloseBubble();

  // Whoever overrides it calls this.
  void LateUpdate() override;

 private:
  void TimingOnBubble();
};

}  // namespace game
