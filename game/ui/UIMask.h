// What darkens the screen behind a dialog and closes it when tapped.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/View.h"

namespace game {

class UIMask : public View {
 public:
  Part<Button> button;
  FIELDS(button)

  // The island behind it is blurred while it is seen.
  void FadeTo(float alpha, std::function<void()> onComplete = nullptr);

  void OnDisable() override;
};

}  // namespace game
