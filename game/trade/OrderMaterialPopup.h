// The window in which the player buys what is missing for something.
#pragma once
#include <functional>
#include <string>
#include <vector>

namespace game {

struct OrderMaterialItemData {
  int itemID = 0;
  int currentNumber = 0;  // to buy; with needNumber, what the player has
  int needNumber = 0;     // 0, or what it takes in all
  int slotIndex = 0;      // the caller's own
};

// How bought goods reach the counts.
enum class ExchangeType { AnimCallback, NoAnimCallback, NoAnim };

struct OrderMaterialPopupContext {
  std::vector<OrderMaterialItemData> itemList;
  std::string description, title;         // text keys; empty for the usual ones
  int cost = 0;                           // with multiMaterial: the price in gems
  std::function<void(bool paid)> onSure;  // false: the shop opened instead. Not called when it is closed.
  bool ifNotEnoughPage = true;            // false: only asks whether to use what is there
  ExchangeType exchangeType = ExchangeType::AnimCallback;
  bool isSendBuyGem = true;    // false: only takes the price, and the caller's request buys the goods
  bool multiMaterial = false;  // needNumber - currentNumber of each, at the price above
};

// Pending
class OrderMaterialPopup {
 public:
  static void ShowDialog(OrderMaterialPopupContext context) {}
};

}  // namespace game
