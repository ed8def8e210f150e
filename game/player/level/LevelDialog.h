// The player's level: how far it is to the next one, and what that will unlock. At the highest: what still
// grows.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "game/events/mastery/CareerMasterDialog.h"
#include "game/player/level/UnlockItem.h"
#include "game/ui/Dialog.h"

namespace game {

class LevelDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<LevelDialog>(); }

  Part<Text> title, level, nextLevel;
  Part<Slider> exp;
  List<UnlockItem> unlocks;
  List<CareerMasterItem> masteries;
  FIELDS(title, level, nextLevel, exp, unlocks, masteries)

  void ShowStart() override;

 private:
  void ShowUnlocks(int nextLevel);
  void ShowWhatStillGrows();
};

}  // namespace game
