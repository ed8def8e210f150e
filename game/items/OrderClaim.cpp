#include "game/items/OrderClaim.h"

#include <optional>

#include "game/config/language/LanguageHelper.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(OrderClaim, View)

namespace {

// The first of them of which too little would be left, and how many have to be.
std::optional<ItemConf> ClaimOn(const std::vector<ItemConf>& taken, int64_t forOrder) {
  const NewPlayerData& player = GameManager::PlayerData();
  for (const ws::UserOrderInfo* order : GameManager::OrderManager().OpenOrders(forOrder)) {
    const std::vector<ItemConf> needs = MergeItem(AskedBy({order}));
    if (!player.CheckItemsIsEnough(needs)) continue;
    for (const ItemConf& goods : taken)
      if (const ItemConf* need = FindRow(needs, &ItemConf::id, goods.id);
          need && player.GetItemNum(goods.id) < need->num + goods.num)
        return *need;
  }
  return {};
}

}  // namespace

void OrderClaim::Show(const std::vector<ItemConf>& taken, int64_t forOrder) {
  const std::optional<ItemConf> claimed = ClaimOn(taken, forOrder);
  object->SetActive(claimed && GameManager::PlayerData().CheckItemsIsEnough(taken));
  if (!object->ActiveSelf()) return;
  icon->sprite = ItemArt::GetItemSprite(claimed->id);
  label->Set(LanguageHelper::Format("order_claim", claimed->num));
}

}  // namespace game
