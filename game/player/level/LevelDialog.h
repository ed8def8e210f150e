// The player's level: how far it is to the next one, what that will unlock, and the best of what comes after
// it. At the highest: what still grows.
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
  Part<Object> aheadTitle;
  List<UnlockItem> unlocks, ahead;
  List<CareerMasterItem> masteries;
  FIELDS(title, level, nextLevel, aheadTitle, exp, unlocks, ahead, masteries)

  void ShowStart() override;

 private:
  void ShowUnlocks(int nextLevel);
  void ShowAhead(int nextLevel, int levels);
  void ShowWhatStillGrows();
};

}  // namespace game
