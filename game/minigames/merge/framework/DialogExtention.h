// How the smaller games' dialogs come and go.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Group.h"

namespace game {

struct DialogExtention {
  // The content grows only a little, and is solid from the first picture on: a tap on a button that one just
  // sees meets it.
  static void TweenShow(engine::Object& root, engine::Object& content, std::function<void()> done = nullptr) {
    auto* group = root.GetOrAdd<engine::Group>();  // it may just have gone
    engine::Tween::KillAll(group);
    group->alpha = 1;
    group->takesTouches = true;
    root.SetActive(true);
    content.SetLocalScale(0.85f);
    content.SetActive(true);
    engine::Tween::Scale(&content, 1, 0.15f, {.ease = engine::Ease::OutCubic, .onComplete = std::move(done)});
  }
  // Whatever is no dialog comes and goes softly. It takes no touches while it goes.
  static void Fade(engine::Object& view, bool isShown) {
    auto* group = view.GetOrAdd<engine::Group>();
    if (!view.ActiveSelf() && !isShown) return;
    if (!view.ActiveSelf()) group->alpha = 0;
    view.SetActive(true);
    group->takesTouches = isShown;
    engine::Tween::KillAll(group);
    engine::Tween::To<&engine::Group::alpha>(group, isShown, 0.15f,
                                             {.onComplete = [&view, isShown] { view.SetActive(isShown); }});
  }
  // At once.
  static void TweenHide(engine::Object& root, const std::function<void()>& done = nullptr) {
    root.SetActive(false);
    if (done) done();
  }
};

}  // namespace game
