// What gold buys in the mushroom bed: better air, in which groups spread, and better light, in which rare
// kinds come more often.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/minigames/merge/mushroom/MushRoomConfDataManager.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class EquipDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<EquipDialog>(); }

  // The humidifier, then the light.
  std::array<Part<Text>, 2> text_title, text_des, text_next, needResNum;
  std::array<Part<Layout>, 2> content;  // a mark for each level
  std::array<Part<Object>, 2> levelObj, goldIcon;
  std::array<Part<AnimatedButton>, 2> btn_upgrade;
  FIELDS(text_title, text_des, text_next, needResNum, content, levelObj, goldIcon, btn_upgrade)

  void ShowStart() override;

 private:
  void Show(size_t place);
  void OnClickUpgrade(size_t place);
};

}  // namespace game
