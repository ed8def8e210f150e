// Something didn't fit, and the player can't pay for a larger warehouse yet: leads to one, to where goods are
// sold, or to the workshop that can use up the most of what fills it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/rules/StashType.h"
#include "game/tasks/TaskInfo.h"
#include "game/ui/Dialog.h"

namespace game {

struct StashUpTipDialogContext {
  StashType stashType = StashType::Crop;
};

class StashUpTipDialog : public UI::DialogWith<StashUpTipDialogContext> {
 public:
  static void ShowDialog(StashType type) { UI::Show<StashUpTipDialog>({type}); }

  Part<Image> icon;
  Part<Text> title, desc;
  Part<Button> upgrade, sell, use;
  FIELDS(icon, title, desc, upgrade, sell, use)

  void Awake() override;
  void ShowStart() override;

 private:
  void Sell();
  void ShowWhatFillsIt();

  TaskCondition way_;  // to use that
};

}  // namespace game
