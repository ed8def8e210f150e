// A page to look at the mushrooms' movements. No window of the game leads there.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/ui/Dialog.h"

namespace game {

class SettingPlayerDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<SettingPlayerDialog>(); }

  Part<Button> btn_back, btn_go, btn_speed, btn_select, btn_grow, btn_born;
  Part<Object> SelectPanel, bornMushRect;
  Part<Image> growMushIcon;
  FIELDS(btn_back, btn_go, btn_speed, btn_select, btn_grow, btn_born, SelectPanel, bornMushRect, growMushIcon)

  void ShowStart() override;

  void SelectSpeedTime();
  void OnClickGrowMushTest();
  void OnClickMushBornTest();
};

}  // namespace game
