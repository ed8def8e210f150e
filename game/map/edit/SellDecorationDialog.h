// Tells what a decoration brings when it is sold, and sells it.
#pragma once
#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/Dialog.h"

namespace game {

struct SellDecorationContext {
  int unitId = 0;
  std::function<void()> sureAction;
};

class SellDecorationDialog : public UI::DialogWith<SellDecorationContext> {
 public:
  // sureAction runs when the player has got the coins.
  static void ShowDialog(int unitId, std::function<void()> sureAction);
  // Coins for the building: a part of what its first copy costs.
  static int Price(int unitId);

  Part<Text> costNumText;
  Part<Button> sureBtn;
  Part<Image> decorationIcon;
  FIELDS(costNumText, sureBtn, decorationIcon)

  void Awake() override;
  void ShowStart() override;

 private:
  void SellDecoration();
};

}  // namespace game
