// What happens when the player has too little of something: a way to get it opens.
#pragma once
#include <functional>
#include <span>
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/items/OrderMaterialPopup.h"

namespace game {

struct MissingResources {
  // What the player lacks of that. Goods that come twice are needed twice.
  static std::vector<ItemConf> Of(std::span<const ItemConf> needs);
  // The button hands all that over. As long as something is short it is grey: a tap only leads to that, and
  // costs nothing.
  static void ShowOn(Button& button, std::span<const ItemConf> needs);
  // Whether the player can pay all that. Else leads to a remedy for the first thing that is short.
  static bool IsResourceEnough(const std::vector<ItemConf>& costs);
  // The same, and takes it at once: the request that it pays for has to follow.
  static bool Pay(const std::vector<ItemConf>& costs);
  // For a request that buys what is missing along with it: takes what there is of that.
  static void PayWhatIsThere(const std::vector<ItemConf>& costs);
  // Tells the shop what is short of that for something, a ws::ReportActionType: it may have an offer.
  static void AskForOffer(const std::vector<ItemConf>& costs, int purpose);
  // For someone who needs `num` of the item.
  static void MissingResourcesJump(int id, int num);
  // For those that no shop sells, and workers' cards: to where there are some. ItemInfo's texts name the
  // place.
  static void GoToSource(int id);
  // For people, coins and gems, which the window for missing goods doesn't sell. False for anything else.
  static bool JumpToUnsold(ItemConf needed);
  // Calls onHad when the player has all of that, or has bought what was missing. People, coins and gems come
  // first: who lacks them is led to where they come from.
  static void Obtain(const std::vector<ItemConf>& costs, std::function<void()> onHad);
  // What the player lacks of that, all for one price in gems.
  static OrderMaterialPopupContext ToBuy(const std::vector<ItemConf>& costs);
  // Leads to the shop when gems or coins are among what is missing, else offers it for gems: onSure is called
  // once it is bought.
  static void CommonVerifyResources(const std::vector<OrderMaterialItemData>& missing,
                                    std::function<void()> onSure);
};

}  // namespace game
