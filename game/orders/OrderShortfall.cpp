#include "game/orders/OrderShortfall.h"

#include "game/items/OrderMaterialPopup.h"
#include "game/player/MissingResources.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {
namespace {

void Offer(const std::vector<ItemConf>& missing, bool buysItself, std::function<void()> action) {
  if (missing.empty()) return action();
  // No lesson makes the player buy goods, and its veil would lie over the offer.
  GameManager::GuideModule().GiveUp();
  OrderMaterialPopupContext offer{.exchangeType = ExchangeType::NoAnim, .isSendBuyGem = buysItself};
  for (const ItemConf& item : missing) offer.itemList.push_back({item.id, item.num});
  offer.onSure = [action](bool isPaid) {
    if (isPaid) action();
  };
  OrderMaterialPopup::ShowDialog(std::move(offer));
}

}  // namespace

void OrderShortfall::BuyWithRequest(const std::vector<ItemConf>& needs,
                                    std::function<void(const std::vector<ItemConf>&)> action) {
  const std::vector<ItemConf> missing = MissingResources::Of(needs);
  Offer(missing, false, [action, missing] { action(missing); });
}

void OrderShortfall::BuyFirst(const std::vector<ItemConf>& needs, std::function<void()> action) {
  Offer(MissingResources::Of(needs), true, std::move(action));
}

}  // namespace game
