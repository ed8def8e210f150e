// The window in which the player buys what is missing for something, or finds out where it comes from.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "game/config/records/ItemConf.h"
#include "game/items/CostButton.h"
#include "game/shop/DollarGiftItem.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct OrderMaterialItemData {
  int itemID = 0;
  int needNumber = 0;
  int currentNumber = 0;  // of those needed, what the player has; 0 where only what is missing is listed

  ItemConf ToBuy() const { return {itemID, needNumber - currentNumber}; }
};

// Bought goods count at once. They fly to the warehouse, unless they are used at once as well.
enum class ExchangeType { AnimCallback, NoAnim };

struct OrderMaterialPopupContext {
  std::vector<OrderMaterialItemData> itemList;
  std::string description, title;         // text keys; empty for the usual ones
  int cost = 0;                           // with multiMaterial: the price in gems
  std::function<void(bool paid)> onSure;  // false: the shop opened instead. Not called when it is closed.
  // false: it only asks whether all of needNumber may be used, and hands what is short to a second window.
  bool ifNotEnoughPage = true;
  ExchangeType exchangeType = ExchangeType::AnimCallback;
  bool isSendBuyGem = true;    // false: only takes the price, and the caller's request buys the goods
  bool multiMaterial = false;  // at the price above
  std::function<void()> askFriends = {};  // null: they can't help with that, but maybe the clan can
};

// Missing goods were bought: what waited for them can go.
struct AutoSubmitEvent {};

class OrderMaterialSlot : public View {
 public:
  Part<Image> icon;
  Part<Text> count;
  Part<UGMButton> cell;  // leads to where it comes from
  Part<Object> moveOut;  // some of it waits in the temporary store
  FIELDS(icon, count, cell, moveOut)

  void SetSlotInfo(ItemConf item);
  // As "3/5".
  void SetSlotInfo(int itemId, int held, int needed);
  void Awake() override;

 private:
  ItemConf lacking_;
};

class OrderMaterialPopup : public UI::DialogWith<OrderMaterialPopupContext> {
 public:
  static void ShowDialog(OrderMaterialPopupContext context) {
    UI::Show<OrderMaterialPopup>(std::move(context));
  }
  // Has the server sell that for gems. `from`: where the icons start that fly to the counts.
  static void SendExchange(const std::vector<ItemConf>& goods, ExchangeType type, Object* from);

  Part<Text> title, description;
  List<OrderMaterialSlot> items;
  Part<Button> jump, ask, buy;
  Part<CostButton> price;
  Part<DollarGiftItem> giftItem;
  FIELDS(title, description, items, jump, ask, buy, price, giftItem)

  bool IfCanOpenMultiple() const override { return true; }
  void Awake() override;
  void ShowStart() override;

 private:
  // What is to be bought, and for how much.
  std::vector<ItemConf> Goods() const;
  ItemConf Price() const;
  void ShowPrice();
  void ShowJump();
  void ShowAsk();
  void ShowDollarGiftItem();
  void Buy();
  void Confirm();
};

}  // namespace game
