// For developers only, behind their panel: the building that waits in a closed area, and what opening it
// costs.
#pragma once
#include <array>
#include <functional>

#include "engine/ui/Button.h"
#include "game/config/records/ItemConf.h"
#include "game/items/ItemCells.h"
#include "game/ui/Dialog.h"

namespace game {

struct UpAreaDialogContext {
  int areaId = 0;
  std::vector<ItemConf> itemConfs;  // the costs; the first two are shown
  std::function<void()> action;     // the player agrees, and has it all
};

class UpAreaDialog : public UI::DialogWith<UpAreaDialogContext> {
 public:
  static void ShowDialog(UpAreaDialogContext context) { UI::Show<UpAreaDialog>(std::move(context)); }

  Part<Text> descText;
  Part<Image> buildIcon;
  Part<Object> cofText;  // in place of costs
  std::array<Part<CommonRewardItem>, 2> cost;
  Part<Button> confirm;
  FIELDS(descText, buildIcon, cofText, cost, confirm)

  void ShowStart() override;

 private:
  void OnClickConfirm();
};

}  // namespace game
