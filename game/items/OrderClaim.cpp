#include "game/items/OrderClaim.h"

#include "game/config/language/LanguageHelper.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"

namespace game {

VIEW(OrderClaim, View)

void OrderClaim::Show(const std::vector<ItemConf>& taken, Purpose purpose) {
  const NewPlayerData& player = GameManager::PlayerData();
  std::vector<ItemConf> asked = AskedBy(GameManager::OrderManager().OpenOrders(purpose.order));
  if (!purpose.isFeed) std::ranges::copy(NeededItems().ForNextMeal(), std::back_inserter(asked));
  const auto spare = [&](int item) {
    int left = player.GetItemNum(item);
    for (const ItemConf& goods : asked) left -= goods.id == item ? goods.num : 0;
    return std::max(left, 0);
  };
  const auto isClaimed = [&](const ItemConf& goods) {
    return std::ranges::count(asked, goods.id, &ItemConf::id) > 0 && spare(goods.id) < goods.num;
  };
  const auto claimed = std::ranges::find_if(taken, isClaimed);
  object->SetActive(claimed != taken.end() && player.CheckItemsIsEnough(taken));
  if (!object->ActiveSelf()) return;
  icon->sprite = ItemArt::GetItemSprite(claimed->id);
  label->Set(LanguageHelper::Format("order_claim", spare(claimed->id)));
}

}  // namespace game
