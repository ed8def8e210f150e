/*
 * Builds its movements as chains of tweens. A lid moves by changing the picture's name from closed
 * to half open to opened, and OpenLid sets that between a crouch and a leap. The shaking of a box
 * runs until it is stopped through the same Tween that PlayBoxShakeAnim filled. PopUpAnim starts
 * by itself and hands over from growing to wobbling.
 */
#include "game/ui/general/UGMAnimUtil.h"

#include "engine/ui/View.h"
#include "game/art/Catalogue.h"
#include "game/art/icons/IconNames.h"

namespace game {

WIDGET(PopUpAnim)

void UGMAnimUtil::PopIn(Object& reward, float delay) {
  constexpr float kSwollen = 1.08f;  // never over its neighbours
  reward.SetLocalScale(0);
  Tween::Chain(&reward,
               {Tween::Pause(delay), Tween::Scale(&reward, kSwollen, 0.15f, {.ease = Ease::OutCubic}),
                Tween::Scale(&reward, 1, 0.1f, {.ease = Ease::InCubic})});
}

namespace {

constexpr float kSwings = 0.08f;  // seconds for which a lid is seen half open

Tween Swing(Image& box, const std::string& from, const std::string& to, const std::string& half) {
  const auto turn = [&box](const std::string& before, const std::string& after) {
    return Tween::Call([&box, before, after] {
      // If something else has set another picture meanwhile, this turn does nothing, and the
      // following one doesn't find the half-open picture it would replace.
      if (box.sprite == before) box.sprite = after;
    });
  };
  // Without a half-open picture the lid changes in one step and takes no time.
  if (!HasModel(half)) return turn(from, to);
  return Tween::Chain(&box, {turn(from, half), Tween::Pause(kSwings), turn(half, to)});
}

}  // namespace

void UGMAnimUtil::SwingLid(Image& box) {
  Swing(box, box.sprite, OpenedIcon(box.sprite), OpeningIcon(box.sprite));
}

float UGMAnimUtil::OpenLid(Image& box, bool stays) {
  constexpr float kCrouch = 0.12f, kLeaps = 0.08f, kLands = 0.2f;  // seconds
  const std::string closed = box.sprite, opened = OpenedIcon(closed), half = OpeningIcon(closed);
  // What has no opened picture isn't moved at all, and the caller has nothing to wait for.
  if (!HasModel(opened)) return 0;
  std::vector<Tween> steps{Tween::Scale(box.object, Vec3(1.15f, 0.75f, 1), kCrouch),
                           Swing(box, closed, opened, half),
                           Tween::Scale(box.object, Vec3(1.05f, 1.2f, 1), kLeaps),
                           Tween::Scale(box.object, stays ? 1.15f : 1, kLands, {.ease = Ease::OutBack})};
  // The pause is what the three scalings leave of kEmpty: 1.7 - 0.12 - 0.08 - 0.2 = 1.3 seconds.
  if (!stays)
    steps.insert(steps.end(),
                 {Tween::Pause(kEmpty - kCrouch - kLeaps - kLands), Swing(box, opened, closed, half)});
  // What stays open breathes.
  const auto breathe = [&box] {
    Tween::Scale(box.object, Vec3(1.1f, 1.22f, 1), 0.8f,
                 {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
  };
  // Breathing loops for ever, so it can't be a step of the chain and begins when the chain is
  // complete.
  Tween::Chain(box.object, std::move(steps),
               {.onComplete = stays ? std::function<void()>(breathe) : nullptr});
  // The lid begins to turn when the crouch ends.
  return kCrouch;
}

void UGMAnimUtil::PlayBoxShakeAnim(Tween& sequence, Object& box) {
  // Two loops on one box would both write its rotation and scale; this also lets the new one begin
  // from rest.
  StopBoxShakeAnim(sequence, box);
  std::vector<Tween> swings;
  // Five swings of 0.133 seconds take about as long as the swell of 0.66, and with the pause one
  // round lasts about 2.5 seconds. The last swing ends upright, so the rest and the next round
  // begin straight.
  for (const float degrees : {-6.f, 6.f, -6.f, 6.f, 0.f})
    swings.push_back(Tween::Rotate(&box, glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1)), 0.133f));
  const Tween swell = Tween::Chain(&box, {Tween::Scale(&box, 1.12f, 0.33f), Tween::Scale(&box, 1, 0.33f)});
  const Tween rattle = Tween::Together(&box, {Tween::Chain(&box, std::move(swings)), swell});
  sequence = Tween::Chain(&box, {rattle, Tween::Pause(1.83f)}, {.loops = Tween::kForever});
}

void UGMAnimUtil::StopBoxShakeAnim(Tween& sequence, Object& box) {
  sequence.Kill();
  // The movement may end in the middle of a swing, so the box is set upright and to its full size
  // again.
  box.SetLocalRotation({1, 0, 0, 0});
  box.SetLocalScale(1);
}

void PopUpAnim::Start() {
  // Begins only after the growth is complete, since both change the scale.
  const auto wobble = [this] {
    Tween::ShakeScale(object, Vec3(shakeStrength), shakeDuration, shakeVibrato, {.loops = Tween::kForever});
  };
  object->SetLocalScale({initialScale, initialScale, 1});
  Tween::Scale(object, 1, animationDuration, {.ease = Ease::OutBack, .onComplete = wobble});
}

}  // namespace game
