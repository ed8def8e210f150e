// The cells of the trading post's board: the card of an order, and each of the goods that it asks for.
#pragma once
#include <array>
#include <functional>
#include <set>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CommonItemBubble.h"
#include "game/orders/Orders.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

enum class OrderPanelType { Self, Other };  // whose orders: the player's, or those of whom they visit

class OrderCell : public View {
 public:
  Part<StateRoot> look;    // Reward, Unneeded (a friend fills it alone), Waiting, Helped, Free
  Part<StateRoot> choice;  // Normal, Chosen
  Part<Layout> goodsRow;
  Part<Button> card, mailTag;
  // One for each that it asks for, as far as they go.
  std::array<Part<Object>, 6> goodsPlaces, goodsMarks;
  std::array<Part<Image>, 6> goodsIcons;
  std::array<Part<Text>, 6> goodsCounts;
  // What it pays, and first and large what its sender is known for: that tells the cards apart.
  std::array<Part<Object>, 3> payPlaces;
  std::array<Part<Image>, 3> payIcons;
  std::array<Part<Text>, 3> payTexts;
  Part<Image> avatarIcon;
  Part<Text> personNameText, noteText;
  Part<Object> finishIcon, requestTag, activityTag;
  Part<CountdownText> timeLeft;  // until it comes
  FIELDS(look, choice, goodsRow, card, mailTag, goodsPlaces, goodsMarks, goodsIcons, goodsCounts, payPlaces,
         payIcons, payTexts, avatarIcon, personNameText, noteText, finishIcon, requestTag, activityTag,
         timeLeft)

  void RefreshOrderSlotinfo(const ws::UserOrderInfo& order, OrderPanelType page);
  // Its goods are on their way. What it pays stays to be read until the next order comes.
  void ShowSent();
  // One that was sent has left its place, and none has followed it.
  void ShowFree();
  // The chosen order asks for these, too. Without any the card tells its merit.
  void MarkGoods(const std::set<int>& contested, const Phrase& merit);
  // It has just been chosen.
  void Shake();

 private:
  std::vector<int> goods_;
};

class OrderCellItem : public View {
 public:
  Part<Image> icon;
  Part<StateRoot> wanted;  // Once, Often: other orders want some of the goods, too, and there isn't enough
  Part<Text> itemNumText, rivalsText;
  Part<Object> sureBtn;  // there is enough
  Part<Button> cell;     // on the player's own board it tells where the goods come from
  FIELDS(icon, wanted, itemNumText, rivalsText, sureBtn, cell)

  void RefreshCellItem(ItemConf needed, int available, OrderPanelType page);
  // All goods of an order are equally large, also if only one of them `isAnyWanted` by others. `scale` is the
  // cell's: its letters grow less than the picture.
  void ShowRivals(int others, bool isAnyWanted, float scale);
};

class TradingItemBubble : public SourceItemBubble {
 public:
  static constexpr Side kUsualSide = Side::Left;
};

}  // namespace game
