// Darkens the whole window, and clears it again.
//
//   Run::Get<CameraFade>().FadeInToOut(0.5f, 0.2f, 0.5f, [] { ChangeTheScene(); });
#pragma once
#include <deque>
#include <functional>

#include "engine/animation/Tween.h"

namespace engine {
class Image;
}

namespace game::AnimalMatch {

class CameraFade {
 public:
  using Call = std::function<void()>;

  // To black, and to clear. Each begins as dark as it is now, at once when another one was going on: that
  // one's call comes then. `forced`: from the very start.
  void FadeIn(float seconds, Call done = nullptr, bool forced = false, float delay = 0);
  void FadeOut(float seconds, Call done = nullptr, bool forced = false, float delay = 0);
  void FadeInToOut(float in, float wait, float out, Call dark = nullptr, Call clear = nullptr,
                   float delay = 0, bool forced = false);

  bool IsFading() const { return !fades_.empty(); }
  float Alpha() const { return alpha_; }
  Signal<> onComplete;  // of each fade

 private:
  struct Fade {
    float to, seconds, delay;
    bool forced;
    Call done;
  };
  void Start(std::deque<Fade> fades);
  void Next();
  void Darken(float alpha);

  std::deque<Fade> fades_;  // the first one runs
  Tween running_;
  float alpha_ = 0;
  Ref<Image> curtain_;
};

}  // namespace game::AnimalMatch
