/*
 * Runs an action that needs goods: at once when the player has them all, else after an offer to
 * buy the rest. BuyWithRequest leaves the purchase to the action's own request; BuyFirst has the
 * offer make it before the action runs.
 */
#include "game/orders/OrderShortfall.h"

#include "game/items/OrderMaterialPopup.h"
#include "game/player/MissingResources.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {
namespace {

void Offer(const std::vector<ItemConf>& missing, bool buysItself, std::function<void()> action,
           std::function<void()> askFriends) {
  // With nothing missing no window opens, and askFriends isn't used.
  if (missing.empty()) return action();
  // No lesson makes the player buy goods, and its veil would lie over the offer.
  GameManager::GuideModule().GiveUp();
  OrderMaterialPopupContext offer{
      .exchangeType = ExchangeType::NoAnim, .isSendBuyGem = buysItself, .askFriends = std::move(askFriends)};
  for (const ItemConf& item : missing) offer.itemList.push_back({item.id, item.num});
  // A window closed without payment leaves the action undone.
  offer.onSure = [action](bool isPaid) {
    if (isPaid) action();
  };
  OrderMaterialPopup::ShowDialog(std::move(offer));
}

}  // namespace

void OrderShortfall::BuyWithRequest(const std::vector<ItemConf>& needs,
                                    std::function<void(const std::vector<ItemConf>&)> action,
                                    std::function<void()> askFriends) {
  const std::vector<ItemConf> missing = MissingResources::Of(needs);
  // The action gets the very list that the offer showed, or an empty one when nothing was missing.
  Offer(
      missing, false, [action, missing] { action(missing); }, std::move(askFriends));
}

void OrderShortfall::BuyFirst(const std::vector<ItemConf>& needs, std::function<void()> action,
                              std::function<void()> askFriends) {
  Offer(MissingResources::Of(needs), true, std::move(action), std::move(askFriends));
}

}  // namespace game
