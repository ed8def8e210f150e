// How the smaller games' dialogs come and go.
#pragma once
#include "engine/animation/Tween.h"

namespace game {

struct DialogExtention {
  // The content grows out of its middle.
  static void TweenShow(engine::Object& root, engine::Object& content, std::function<void()> done = nullptr) {
    root.SetActive(true);
    content.SetLocalScale(0);
    content.SetActive(true);
    engine::Tween::Scale(&content, 1, 0.3f, {.ease = engine::Ease::OutBack, .onComplete = std::move(done)});
  }
  // At once.
  static void TweenHide(engine::Object& root, const std::function<void()>& done = nullptr) {
    root.SetActive(false);
    if (done) done();
  }
};

}  // namespace game
