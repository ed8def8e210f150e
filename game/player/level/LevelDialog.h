// The player's level: how far it is to the next one, and what that will unlock.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "game/player/level/UnlockItem.h"
#include "game/ui/Dialog.h"

namespace game {

class LevelDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<LevelDialog>(); }

  Part<Text> title, level, nextLevel;
  Part<Slider> exp;
  List<UnlockItem> unlocks;
  FIELDS(title, level, nextLevel, exp, unlocks)

  void ShowStart() override;
};

}  // namespace game
