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
  // From the middle of its target, where it stands now, it comes from that side, in degrees; or from another,
  // or to an edge of the target, where it would hide words or leave the screen. Returns the way from the
  // middle, in parts of the target's size.
  Vec2 ComeFrom(float side, const Object& target);
  // Where the hand itself is in the window, with the tip of its finger: the corners of its picture are empty.
  Rect Seen() const;
  // Carries the thing's own picture, or nothing when it has none.
  void SetIcon(const Object& thing);
};

}  // namespace game
