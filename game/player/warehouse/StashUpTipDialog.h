// Something didn't fit, and the player can't pay for a larger warehouse yet: leads to one, or to where goods
// are sold.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/rules/StashType.h"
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
  Part<Button> upgrade, sell;
  FIELDS(icon, title, desc, upgrade, sell)

  void Awake() override;
  void ShowStart() override;

 private:
  void ShowSpare();  // what nobody waits for
  void Sell();
};

}  // namespace game
