// The step of a tutorial in which the player chooses a name.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/View.h"

namespace game {

class OtherGuide : public View {
 public:
  Part<Button> okButton;
  Part<InputField> tmpInput;
  FIELDS(okButton, tmpInput)

  // From 1 to 20 signs on one line.
  static bool IsName(std::string_view text);

  void Start() override;
  void Update() override { okButton->interactable = IsName(tmpInput->text); }

 private:
  void NextGuide();
};

}  // namespace game
