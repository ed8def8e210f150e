// Congratulates on a new level. What it unlocks turns over piece by piece. As it closes, its gifts fly out of
// their cells.
#pragma once
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/ui/Cells.h"
#include "engine/ui/ListView.h"
#include "game/items/ItemCells.h"
#include "game/player/level/UnlockItem.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/Celebration.h"

namespace game {

struct NewLevels {
  int before = 0;               // with all that came since that level; 0: with the last one
  std::vector<ItemConf> gifts;  // counted already: they fly to their counters at the end
};

class UpgradeLevelDialog : public UI::DialogWith<NewLevels> {
 public:
  // A level that is reached while it is open is added to what it shows.
  static void ShowDialog(NewLevels levels = {});
  // For Views::Pattern: a tutorial may have it made ahead.
  static constexpr std::string_view PreUpgradeLevelDialogPath = "Level/UpgradeLevelDialog";

  Part<Object> panel;
  Part<Text> title;               // comes as the star lands: it names the new level, too
  Part<Text> oldLevel, newLevel;  // the star brings the old one, and turns it into the new one as it lands
  Part<Celebration> celebration;
  Part<Object> star;
  List<UnlockItem> unlocks;
  Part<Button> leftButton, rightButton;  // to those that don't fit
  Part<Object> outcome;                  // all below; comes once the unlocks are there
  Cells<CommonRewardItem> gains;         // what the player was given
  Part<Text> next;                       // what the level after this one brings
  Part<Button> confirm;
  FIELDS(panel, title, oldLevel, newLevel, celebration, star, unlocks, leftButton, rightButton, outcome,
         gains, next, confirm)

  void Awake() override;
  void ShowStart() override;
  void CloseStart() override;
  void OnDestroy() override;
  void Update() override;
  int Layer() const override { return UILayerConst::UpgradeLevelDialog; }
  bool IsCanCloseByClickMask() const override { return false; }

 private:
  Task<> Rise(std::stop_token stop);
  Task<> Celebrate(std::stop_token stop);
  void ShowLevel(bool isNew);
  void ShowGains();
  void FillRow(std::vector<int> ids);
  void Finish();

  StopScope filling_;
};

}  // namespace game
