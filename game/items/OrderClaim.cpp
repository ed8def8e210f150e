#include "game/items/OrderClaim.h"

#include <optional>

#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(OrderClaim, View)

namespace {

struct Claim {
  ItemConf need;
  int workshop = 0;  // 0: an order's
  int coins = 0;     // that it brings
};

int CoinsOf(const ws::UserOrderInfo* order) {
  if (!order) return 0;
  return CountOf(kCoinKey, OrderType(order->ordertype()) == OrderType::Train ? order->rewardslot()
                                                                             : order->orderreward());
}

// The first of them of which too little would be left for that, though it is there.
const ItemConf* Spoilt(const std::vector<ItemConf>& needs, const std::vector<ItemConf>& taken) {
  const NewPlayerData& player = GameManager::PlayerData();
  if (!player.CheckItemsIsEnough(needs)) return nullptr;
  for (const ItemConf& goods : taken)
    if (const ItemConf* need = FindRow(needs, &ItemConf::id, goods.id);
        need && player.GetItemNum(goods.id) < need->num + goods.num)
      return need;
  return nullptr;
}

// The same for a workshop that could make nothing then.
std::optional<ItemConf> SpoiltFor(const BuildingConfData& workshop, const std::vector<ItemConf>& taken) {
  std::optional<ItemConf> first;
  for (const int product : workshop.productIdList) {
    const std::vector<ItemConf> needs = ItemInfo::GetItemCostList(product);
    if (!LevelInfo::IsUnLock(product) || !GameManager::PlayerData().CheckItemsIsEnough(needs)) continue;
    const ItemConf* spoilt = Spoilt(needs, taken);
    if (!spoilt) return {};
    if (!first) first = *spoilt;
  }
  return first;
}

std::optional<Claim> ClaimOn(const std::vector<ItemConf>& taken, const GoodsTaker& taker) {
  std::optional<Claim> dearest;
  for (const ws::UserOrderInfo* order : GameManager::OrderManager().OpenOrders(taker.order)) {
    const std::vector<ItemConf> needs = MergeItem(AskedBy({order}));
    const ItemConf* need = Spoilt(needs, taken);
    if (need && (!dearest || dearest->coins < CoinsOf(order))) dearest = {*need, 0, CoinsOf(order)};
  }
  if (dearest) return dearest;
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf()) {
    const std::optional<ItemConf> need = kind.id == taker.workshop ? std::nullopt : SpoiltFor(kind, taken);
    if (need && std::ranges::any_of(Run::Get<BuildDataManager>().GetUnits(kind.id), [](const auto* unit) {
          return GameManager::BuildTimeManager().GetProductEmptyNum(unit->uid) > 0;
        }))
      return Claim{*need, kind.id};
  }
  return {};
}

}  // namespace

bool OrderClaim::IsOn(const std::vector<ItemConf>& taken, const GoodsTaker& taker) {
  return ClaimOn(taken, taker).has_value();
}

void OrderClaim::Show(const std::vector<ItemConf>& taken, const GoodsTaker& taker) {
  const std::optional<Claim> claimed = ClaimOn(taken, taker);
  object->SetActive(claimed && GameManager::PlayerData().CheckItemsIsEnough(taken));
  if (!object->ActiveSelf()) return;
  icon->sprite = ItemArt::GetItemSprite(claimed->need.id);
  const ws::UserOrderInfo* order = GameManager::OrderManager().GetOrderById(taker.order);
  const bool paysMore = order && CoinsOf(order) < claimed->coins;
  label->Set(
      claimed->workshop
          ? LanguageHelper::Format("workshop_claim", ItemInfo::GetNameByUnitId(claimed->workshop),
                                   claimed->need.num)
          : LanguageHelper::Format(paysMore ? "order_claim_dearer" : "order_claim", claimed->need.num));
}

}  // namespace game
