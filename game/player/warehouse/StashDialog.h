// The window of a warehouse: the goods in it, how full it is, and a card to sell them. The temporary
// store has the same window.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Toggle.h"
#include "game/player/warehouse/StashHelp.h"
#include "game/player/warehouse/StashItem.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct StashDialogContext {
  StashType stashType = StashType::Crop;
  // What the player lacks, and came for to the temporary store: it is chosen, and the window closes once it
  // has moved to its warehouse.
  ItemConf lacking = {};
};

class StashDialog : public UI::DialogWith<StashDialogContext> {
 public:
  static void ShowDialog(StashType type, ItemConf lacking = {}) { UI::Show<StashDialog>({type, lacking}); }

  Part<Text> title;
  Part<Object> tabs;
  std::array<Part<Toggle>, 3> tab;  // of kGrowingStashes
  std::array<Part<Image>, 3> tabIcon;
  List<StashItem> grid;
  Part<Text> emptyTip;
  Part<Object> fishDays;  // what the days in the fish store mean
  Part<Image> stashIcon;
  Part<Slider> capacity;
  Part<AnimatedButton> upgrade;  // or the way out of the temporary store
  Part<Object> buff;             // what the season pass adds
  Part<Button> info;             // about the temporary store
  Part<StashHelp> stashHelp;
  FIELDS(title, tabs, tab, tabIcon, grid, emptyTip, fishDays, stashIcon, capacity, upgrade, buff, info,
         stashHelp)

  void Awake() override;
  void ShowStart() override;
  void Update() override;
  // Shows what is there now.
  void RefreshView();

 private:
  void Choose(StashType type);
  void ShowFill();
  void ShowHelp(int itemId);  // 0: of nothing
  void Upgrade();
  std::vector<int> Goods() const;
  // Of the chosen goods; null while it is out of view.
  const Object* ChosenCell() const;

  StashType stashType_ = StashType::Crop;
  std::vector<int> shown_;  // the goods in the grid
  int selected_ = 0;
};

}  // namespace game
