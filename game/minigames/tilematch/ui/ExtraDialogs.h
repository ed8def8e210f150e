// Windows of the tile-match game that nothing in it opens: a banner, a reminder, and the choice of a level
// for those who test it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

// Fades and closes by itself.
class CelebrateDialog : public Dialogs::Dialog {
 public:
  Part<Text> tittleText;
  Part<Group> images;
  FIELDS(tittleText, images)
  void Show() override;
};

class LackStarDialog : public Dialogs::Dialog {
 public:
  Part<Button> continueButton;
  FIELDS(continueButton)
  void Show() override;
};

class SelectLevelsDialog : public Dialogs::Dialog {
 public:
  Part<InputField> levelsText;
  Part<Button> setButton;
  FIELDS(levelsText, setButton)
  void Show() override;
};

// The lobby of a season: it closes with it.
class ActivityMatchDialog : public HuaRongDaoDialog {
 public:
  static void ShowDialog();
  Part<CountdownText> txt_endTime;
  FIELDS_OF(HuaRongDaoDialog, txt_endTime)
  void ShowStart() override;
};

}  // namespace game::AnimalMatch
