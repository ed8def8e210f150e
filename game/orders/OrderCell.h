// The cells of the trading post's board: the card of an order, and each of the goods that it asks for.
#pragma once
#include <array>
#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CommonItemBubble.h"
#include "game/orders/Orders.h"

namespace game {

enum class OrderPanelType { Self, Other };  // whose orders: the player's, or those of whom they visit

class OrderCell : public View {
 public:
  Part<StateRoot> look;    // Reward, Waiting, Helped
  Part<StateRoot> choice;  // Normal, Chosen
  Part<StateRoot> kinds;   // One, Two, More
  Part<StateRoot> extra;   // None, Some: what it brings besides coins and stars
  Part<Button> card, mailTag;
  std::array<Part<Image>, 6> goodsIcons;  // one for each that it asks for, as far as they go
  Part<Image> scoreIcon, extraIcon, avatarIcon;
  Part<Text> coinText, exText, extraText, personNameText;
  Part<Object> finishIcon, requestTag, activityTag;
  FIELDS(look, choice, kinds, extra, card, mailTag, goodsIcons, scoreIcon, extraIcon, avatarIcon, coinText,
         exText, extraText, personNameText, finishIcon, requestTag, activityTag)

  // The card of an order that was sent leaves, and the next one drops into its place once the pay has landed.
  void RefreshOrderSlotinfo(const ws::UserOrderInfo& order, OrderPanelType page, bool isChosen);
  // It has just been chosen.
  void Shake();

 private:
  void Leave();
  Task<> MakeRoom(std::stop_token stop);

  bool isGone_ = false, isLeaving_ = false;
  std::function<void()> next_;  // shows what has come meanwhile
};

class OrderCellItem : public View {
 public:
  Part<Image> icon;
  Part<Text> itemNumText;
  Part<Object> sureBtn;  // there is enough
  Part<Button> cell;     // on the player's own board it tells where the goods come from
  FIELDS(icon, itemNumText, sureBtn, cell)

  void RefreshCellItem(ItemConf needed, int available, OrderPanelType page);
};

class TradingItemBubble : public SourceItemBubble {
 public:
  static constexpr Side kUsualSide = Side::Left;
};

}  // namespace game
