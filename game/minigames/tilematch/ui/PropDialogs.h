// What a prop of animal tiles does, before it is used; and more of it for gems.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/minigames/tilematch/shell/BattleController.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

struct PropContext {
  Prop prop = Prop::HourGlass;
};

class UsePropDialog : public Dialogs::DialogWith<PropContext> {
 public:
  Part<Text> PropsTittle, PropsIntroduction;
  Part<Image> PropsImage;
  Part<Button> PropsNormalButton;
  FIELDS(PropsTittle, PropsIntroduction, PropsImage, PropsNormalButton)
  void Show() override;
};

class BuyWindow : public Dialogs::DialogWith<PropContext> {
 public:
  Part<Text> titleText, propsDescribeText, costCoinText, playerCoinText;
  Part<Image> img_icon, img_costCoin, img_bar;
  Part<Button> buyBtn;
  FIELDS(titleText, propsDescribeText, costCoinText, playerCoinText, img_icon, img_costCoin, img_bar, buyBtn)
  void Show() override;

 private:
  int Price() const;
  void Buy();
};

}  // namespace game::AnimalMatch
