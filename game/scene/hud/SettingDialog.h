// The player's switches for this device, and the ways to language, picture, account, terms and
// those who make the game.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/ui/Dialog.h"

namespace game {

class SettingDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<SettingDialog>(); }
  // 30 or 60 frames a second, as the stored switch says.
  static void ApplyFrameRate();

  Part<Toggle> musicSwitch, soundSwitch, fpsSwitch;
  Part<Button> languageBtn, qualityBtn, envBtn, notificationBtn, bindAccountBtn, termsofServiceBtn;
  Part<Button> contractBtn, communityBtn, socialBtn;
  Part<Text> versionText;
  FIELDS(musicSwitch, soundSwitch, fpsSwitch, languageBtn, qualityBtn, envBtn, bindAccountBtn,
         notificationBtn, termsofServiceBtn, contractBtn, communityBtn, socialBtn, versionText)

  void ShowStart() override;

 private:
  void SetQualityText();
};

}  // namespace game
