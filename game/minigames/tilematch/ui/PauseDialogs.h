// The pause of animal tiles: play on, begin anew or go home. The last two ask first, once an animal was
// taken.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

class PauseDialog : public Dialogs::Dialog {
 public:
  Part<Button> resumeBtn, tryAgainBtn, homeBtn;
  FIELDS(resumeBtn, tryAgainBtn, homeBtn)
  void Show() override;
};

// Both tell how many stars of this try would be lost, if any.
class EndDialog : public Dialogs::Dialog {
 public:
  Part<StateRoot> look;  // Stars, Nothing
  Part<Button> resumeBtn, homeBtn;
  Part<Text> txt_starNum;
  FIELDS(look, resumeBtn, homeBtn, txt_starNum)
  void Show() override;
};
class ReplayDialog : public Dialogs::Dialog {
 public:
  Part<StateRoot> look;  // Stars, Nothing
  Part<Button> confirmBtn;
  Part<Text> txt_starNum;
  FIELDS(look, confirmBtn, txt_starNum)
  void Show() override;
};

}  // namespace game::AnimalMatch
