// Animal parking for developers: tries out how the animals move and look out for each other, any board, and
// the line round it.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

class DebugValue : public Dialogs::Dialog {
 public:
  std::array<Part<InputField>, 7> inputs;  // in the order of PuzzleTuning
  Part<Button> saveBtn, levelsBtn, outlineBtn;
  FIELDS(inputs, saveBtn, levelsBtn, outlineBtn)

  // Opens it, or closes it when it is open.
  static void OpenUI();
  // The next moves go by the new values. Stops at the first that is no number above 0, or 0 for the offset.
  void SaveData();

  void Show() override;
};

}  // namespace game
