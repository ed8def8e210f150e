// Asks before gems are spent on something that is missing. It spends nothing itself.
#pragma once
#include "engine/ui/Button.h"
#include "game/config/records/ItemConf.h"
#include "game/items/ItemCells.h"
#include "game/ui/Dialog.h"

namespace game {

struct OnSureBuyAssetDialogContext {
  int gems = 0;
  ItemConf goods;
  std::function<void()> onConfirm;
};

class OnSureBuyAssetDialog : public UI::DialogWith<OnSureBuyAssetDialogContext> {
 public:
  static void ShowDialog(int gems, ItemConf goods, std::function<void()> onConfirm) {
    UI::Show<OnSureBuyAssetDialog>({gems, goods, std::move(onConfirm)});
  }

  Part<CommonRewardItem> goods;
  Part<Button> confirmBtn;
  FIELDS(goods, confirmBtn)

  void ShowStart() override;
};

}  // namespace game
