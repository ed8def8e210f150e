// One kind of goods that the player can put into their stall, with how many there are.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"

namespace game {

class AddGoodsItem : public View {
 public:
  Part<StateRoot> look;  // Normal, Chosen
  Part<Button> onClickButton;
  Part<Image> icon;
  Part<Text> count;
  FIELDS(look, onClickButton, icon, count)

  void RefreshGoodItemShow(ItemConf good);
};

}  // namespace game
