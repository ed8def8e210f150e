// Tells where a decoration of the handbook can be had and for how long, with a button that leads there; or
// that it can't be had now.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class DecorativeIllustrationsBubble : public CommonBaseBubble {
 public:
  Part<Text> nameText, descText;
  Part<CountdownText> timeText;
  Part<Button> jumpBtn;
  FIELDS(nameText, descText, timeText, jumpBtn)

  void SetBubbleData(int unitId);

 private:
  void OnClickJumpBtn(int unitId);
};

// Lets a label pulse.
class RedTextAnim : public Component {
 public:
  void Start() override {
    Tween::Chain(object,
                 {Tween::Scale(object, 1.1f, 0.5f, {.ease = Ease::OutQuad}),
                  Tween::Scale(object, 1, 0.5f, {.ease = Ease::InQuad})},
                 {.loops = Tween::kForever});
  }
};

}  // namespace game
