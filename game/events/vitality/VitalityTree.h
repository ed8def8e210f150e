// The life tree on the island and its button on the home screen, which both follow its stage.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/View.h"

namespace game {

// On the building's object. On a visit it shows the host's vitality.
class VitalityTree : public View {
 public:
  void Update() override;

 private:
  int shownVitality_ = -1;
};

class VitalityBut : public View {
 public:
  Part<Button> button;
  Part<Slider> slider;
  FIELDS(button, slider)

  void Start() override;

 private:
  void UpdateUserResourceChange();
};

}  // namespace game
