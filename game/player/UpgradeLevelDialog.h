// Congratulates on a new level. What it unlocks pops up piece by piece.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/ListView.h"
#include "game/player/UnlockItem.h"
#include "game/ui/Dialog.h"

namespace game {

class UpgradeLevelDialog : public UI::Dialog {
 public:
  static void ShowDialog();

  Part<Text> title, oldLevel, newLevel;
  List<UnlockItem> unlocks;
  Part<Button> confirm;
  FIELDS(title, oldLevel, newLevel, unlocks, confirm)

  void Awake() override;
  void ShowStart() override;
  bool IsCanCloseByClickMask() const override { return false; }

 private:
  Task<> PopUnlocks(std::vector<int> ids, std::stop_token stop);

  bool isShown_ = false;  // all of it
};

}  // namespace game
