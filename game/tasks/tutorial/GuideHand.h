// The hand that shows where to tap, and what to drag where.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/View.h"

namespace game {

class GuideHand : public View {
 public:
  Part<Animator> animator;
  OptPart<Image> icon1, icon2;  // what it carries: in the open and in the closed hand
  FIELDS(animator, icon1, icon2)

  void PlayOpenAnim();
  void PlayCloseAnim();
  void PlayStopAnim();
  // Presses again and again.
  void PlayTapAnim();
  // Takes over the picture of the thing that flies, which is hidden for it.
  void SetIcon(Object& thing);
};

}  // namespace game
