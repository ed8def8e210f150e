// The dark mask behind a dialog, which takes the taps beside it. OpenThings places it. Without a dialog it is
// clear, and lets touches pass.
#pragma once
#include "engine/animation/Ease.h"
#include "engine/core/Holds.h"
#include "engine/ui/Group.h"
#include "engine/ui/View.h"
#include "engine/ui/Visual.h"
#include "game/ui/CloseButton.h"
#include "game/ui/UIModule.h"

namespace game {

class UIMask : public View {
 public:
  Part<CloseButton> button;
  Part<Object> blur, night;
  FIELDS(button, blur, night)
  bool isAwaited = false;  // it is dark, or a window is about to come that it darkens the rest for

  static void Fade(Object& thing, float alpha, float seconds = UIModule::AnimTime / 1000.f,
                   Ease ease = Ease::OutQuad);
  // The island behind it is blurred together with it.
  void FadeTo(float alpha);
  // Nobody sees it fade: another scene takes the place of the one behind it.
  void Settle();

  void Update() override;
  void LateUpdate() override;

 private:
  float target_ = 0;
  bool isDark_ = false, isNight_ = false;
  Subscriptions blurred_;
};

// A prize without a panel has this beside it: the mask is darker then.
class Spotlight : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override { hold_.End(); }

 private:
  Subscriptions hold_;
};

// The last blurred picture of the island: it comes and goes over the clear one.
class BlurThatFades : public Visual {
 public:
  void Paint(Painter& painter) override;
};

}  // namespace game
