// The dark mask behind a dialog, which takes the taps beside it. OpenThings places it. Without a dialog it is
// clear, and lets touches pass.
#pragma once
#include "engine/ui/Group.h"
#include "engine/ui/View.h"
#include "game/ui/CloseButton.h"

namespace game {

class UIMask : public View {
 public:
  Part<CloseButton> button;
  FIELDS(button)

  static void Fade(Object& thing, float alpha);
  // The scene behind a window.
  static void SetBlurred(bool blurred);
  // The island behind it is blurred together with it.
  void FadeTo(float alpha);
  void Clear();  // at once

  void Update() override;
  void LateUpdate() override;

 private:
  float target_ = 0;
  bool blurs_ = false;
};

}  // namespace game
