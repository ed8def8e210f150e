// Tells what a decoration brings when it is sold, and sells it.
#pragma once
#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/Dialog.h"

namespace game {

class SellDecorationDialog : public UI::Dialog {
 public:
  // sureAction runs when the player has got the coins.
  static void ShowDialog(int unitId, std::function<void()> sureAction);
  // Coins for the building: a part of what its first copy costs.
  static int Price(int unitId);

  Part<Text> costNumText;
  Part<Button> sureBtn, closeBtn;
  Part<Image> decorationIcon;
  FIELDS(costNumText, sureBtn, closeBtn, decorationIcon)

  void Awake() override;
  void ShowStart() override;

 private:
  struct Context {
    int unitId;
    std::function<void()> sureAction;
  };
  void SellDecoration();
};

}  // namespace game
