// The hand that shows where to tap, and what to drag where.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/View.h"

namespace game {

class GuideHand : public View {
 public:
  Part<Animator> animator;
  OptPart<Image> icon1, icon2;  // what it carries, once or twice
  Part<Object> picture;         // of the hand itself
  FIELDS(animator, icon1, icon2, picture)

  void PlayOpenAnim();
  void PlayCloseAnim();
  void PlayStopAnim();
  // Presses again and again.
  void PlayTapAnim();
  // Where it stands now, it comes from that side, in degrees; or from another where it would hide words
  // beside its target, or leave the screen.
  void ComeFrom(float side, const Object& target);
  // Where the hand itself is in the window: the corners of its picture are empty.
  Rect Seen() const;
  // Carries the thing's own picture, or nothing when it has none.
  void SetIcon(const Object& thing);
};

}  // namespace game
