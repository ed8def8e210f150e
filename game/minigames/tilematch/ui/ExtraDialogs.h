// Windows of animal tiles that nothing in the game opens: a banner, reminders, a way in of its own, and the
// choice of a level for those who test it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

// Fades and closes by itself, or when everything is built again.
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

// A bar, behind which the game begins.
class LoadingDialog : public Dialogs::Dialog {
 public:
  Part<Slider> loadingSlider;
  FIELDS(loadingSlider)
  void Show() override;
};

// Covers the screen with a line of text until it is tapped.
class DialogueMaskController : public Dialogs::Dialog {
 public:
  Part<Button> bgButton;
  FIELDS(bgButton)
  void Show() override;
  void Dismiss() override { SendCloseEvent(); }

 private:
  void SendCloseEvent();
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
