// For developers only, behind their panel: sells for gems one thing that is missing, or leads to where it
// comes from.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/items/CostButton.h"
#include "game/ui/Dialog.h"

namespace game {

struct GetResourceDialogContext {
  int itemId = 0;
  int currentNum = 0;  // to buy
  int needNumber = 0;  // in all
};

class GetResourceDialog : public UI::DialogWith<GetResourceDialogContext> {
 public:
  static void ShowDialog(int itemId, int currentNum, int needNumber) {
    UI::Show<GetResourceDialog>({itemId, currentNum, needNumber});
  }

  Part<Text> nameText, numText;
  Part<Image> materialIcon;
  Part<Button> jump, buyButton;
  Part<CostButton> cost;
  FIELDS(nameText, numText, materialIcon, jump, buyButton, cost)

  void Awake() override;
  void ShowStart() override;
};

}  // namespace game
