// The hand that shows where to tap, and what to drag where.
#pragma once
#include <vector>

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
  // From the middle of its target, where it stands now, it goes to the side from which it hides the least of
  // the target and of all words, and stays on the screen: from below if it can. `side` turns it, in degrees.
  // Returns the way from the middle, in parts of the target's size.
  Vec2 ComeFrom(float side, const Object& target);
  // Other words have come under it since.
  bool HidesMoreWords(const Object& target) const;
  // Where the hand itself is in the window, with the tip of its finger: the corners of its picture are empty.
  Rect Seen() const;
  // Carries the thing's own picture, or nothing when it has none.
  void SetIcon(const Object& thing);
  // Presses, goes that way and lets go. `speed`: in pixels a second, on a screen that is 1080 high.
  Tween Drag(std::vector<Vec2> way, float speed, TweenOptions options);

 private:
  // All that can be read on the target's screen.
  std::vector<Rect> WordsAround(const Object& target) const;
  // So much of those is under a hand there, or of the hand beyond the screen, in square pixels.
  static float HiddenBy(const Rect& hand, const std::vector<Rect>& words);

  float hidden_ = 0;  // when it took aim
};

}  // namespace game
