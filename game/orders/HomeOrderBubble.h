// What an order of the home screen asks for and pays, with the ways to what is missing.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "game/items/ItemCells.h"
#include "game/orders/Orders.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class HomeOrderBubbleSlot : public View {
 public:
  Part<Image> icon;
  Part<Slider> slider;
  Part<UGMButton> about;  // the icon tells what it is
  Part<Button> getBtn;
  FIELDS(icon, slider, about, getBtn)

  void SetData(ItemConf needed, std::function<void()> closeAction);
};

class HomeOrderBubble : public CommonBaseBubble {
 public:
  Cells<HomeOrderBubbleSlot> orderSlotInfoParent;
  Cells<CommonRewardItem> rewardParent;
  Part<Button> goBtn;
  FIELDS(orderSlotInfoParent, rewardParent, goBtn)

  void SetBubbleData(const ws::UserOrderInfo& order);

 private:
  void SendOrder(const std::vector<ItemConf>& needs);
};

}  // namespace game
