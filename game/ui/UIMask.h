// What darkens the screen behind a dialog and takes the taps beside it. Modality places it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/View.h"

namespace game {

class UIMask : public View {
 public:
  Part<Button> button;
  FIELDS(button)

  // The scene behind a window.
  static void SetBlurred(bool blurred);
  // The island behind it is blurred while it is seen.
  void FadeTo(float alpha);
  bool IsClear() const { return object->Get<Group>()->alpha <= 0; }

  void OnDisable() override;

 private:
  float target_ = 0;
};

}  // namespace game
