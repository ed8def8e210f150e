/*
 * Looks for one other use that would go short if the given goods were taken. ClaimOn asks promises
 * to friends first, then open orders, then workshops, and stops at the first hit, so a promise
 * hides the claim of an order. Spoilt does the sum for all three, against the stock of that
 * moment. IsOn only tells whether there is a claim, while Show paints it.
 */
#include "game/items/OrderClaim.h"

#include <optional>

#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderPromises.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/VisitHomeModule.h"

namespace game {

VIEW(OrderClaim, View)

namespace {

struct Claim {
  // The full amount that the other use takes, not what it would lack.
  ItemConf need;
  Phrase words;
  ItemConf pay = {};  // of an order
};

// What an order is sent for: the server names that first.
ItemConf PayOf(const ws::UserOrderInfo& order) {
  const auto& pay =
      OrderType(order.ordertype()) == OrderType::Train ? order.rewardslot() : order.orderreward();
  // No reward gives an amount of 0, by which Show hides the pay.
  return pay.empty() ? ItemConf() : ToItemConf(pay[0]);
}

// The first of them of which too little would be left for that.
const ItemConf* Spoilt(const std::vector<ItemConf>& needs, const std::vector<ItemConf>& taken) {
  const NewPlayerData& player = GameManager::PlayerData();
  // If 4 wheat are needed and 3 taken, 6 in stock are too few, as 6 < 7, but 7 leave just enough.
  // It also hits when the stock was too low before, so orders and workshops are checked with
  // IsThere as well. The result points into `needs`, which must outlive it.
  for (const ItemConf& goods : taken)
    if (const ItemConf* need = FindRow(needs, &ItemConf::id, goods.id);
        need && goods.num > 0 && player.GetItemNum(goods.id) < need->num + goods.num)
      return need;
  return nullptr;
}

bool IsThere(const std::vector<ItemConf>& goods) {
  return GameManager::PlayerData().CheckItemsIsEnough(goods);
}

// The same for a workshop that could make nothing then. Most of them use none of that.
const ItemConf* SpoiltFor(const BuildingConfData& workshop, const std::vector<ItemConf>& taken) {
  const auto spoilt = [&](int product) { return Spoilt(ItemInfo::GetItemCostList(product), taken); };
  const auto canBegin = [](int product) {
    return IsThere(ItemInfo::GetItemCostList(product)) && LevelInfo::IsUnLock(product);
  };
  const std::vector<int>& products = workshop.productIdList;
  const auto first =
      std::ranges::find_if(products, [&](int product) { return spoilt(product) && canBegin(product); });
  // One product that could begin now and would be spoilt isn't enough: as long as another could
  // begin without these goods, the workshop isn't idle and claims nothing.
  const bool isIdle = first != products.end() && std::ranges::none_of(products, [&](int product) {
                        return !spoilt(product) && canBegin(product);
                      });
  return isIdle ? spoilt(*first) : nullptr;
}

std::optional<Claim> ClaimOn(const std::vector<ItemConf>& taken, const GoodsTaker& taker) {
  // Orders of several players may have the same number.
  const std::string host = IsVisiting() ? GameManager::VisitHomeModule().visitPersonInfo.userid() : "";
  std::vector<ItemConf> promised;  // to all friends so far: nobody gets what is another's
  for (const OrderPromise& promise : OrderPromises::All()) {
    if (promise.friendId == host && promise.order == taker.order) continue;
    promised.insert(promised.end(), promise.goods.begin(), promise.goods.end());
    // Spoilt looks up one row per item, so equal items are added up. With 3 eggs promised to each
    // of two friends, 7 held and 2 taken, the first promise passes, as 7 < 5 fails, and the second
    // claims, as 7 < 8.
    promised = MergeItem(promised);
    if (const ItemConf* spoilt = Spoilt(promised, taken))
      if (const ItemConf* need = FindRow(promise.goods, &ItemConf::id, spoilt->id))
        return Claim{*need, LanguageHelper::Format("promise_claim", need->num, promise.FriendName())};
  }
  // On a visit `taker.order` is the host's number, which one of the player's own orders may bear
  // too, so 0 is passed instead.
  for (const ws::UserOrderInfo* order :
       GameManager::OrderManager().OpenOrders(host.empty() ? taker.order : 0)) {
    const std::vector<ItemConf> needs = MergeItem(AskedBy({order}));
    if (const ItemConf* need = Spoilt(needs, taken); need && IsThere(needs))
      return Claim{*need, LanguageHelper::Format("order_claim", need->num), PayOf(*order)};
  }
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf()) {
    const ItemConf* need = kind.id == taker.workshop ? nullptr : SpoiltFor(kind, taken);
    // A workshop claims only if at least one building of its kind has an empty place, for a full
    // one couldn't begin anyway.
    if (need && std::ranges::any_of(Run::Get<BuildDataManager>().GetUnits(kind.id), [](const auto* unit) {
          return GameManager::BuildTimeManager().GetProductEmptyNum(unit->uid) > 0;
        }))
      return Claim{*need,
                   LanguageHelper::Format("workshop_claim", ItemInfo::GetNameByUnitId(kind.id), need->num)};
  }
  return {};
}

}  // namespace

bool OrderClaim::IsOn(const std::vector<ItemConf>& taken, const GoodsTaker& taker) {
  return ClaimOn(taken, taker).has_value();
}

void OrderClaim::Show(const std::vector<ItemConf>& taken, const GoodsTaker& taker) {
  const std::optional<Claim> claimed = ClaimOn(taken, taker);
  object->SetActive(claimed && IsThere(taken));
  // Past this line `claimed` has a value, for without one the object was just hidden.
  if (!object->ActiveSelf()) return;
  icon->sprite = ItemArt::GetItemSprite(claimed->need.id);
  label->Set(claimed->words);
  pay->SetActive(claimed->pay.num > 0);
  payIcon->sprite = ItemArt::GetItemSprite(claimed->pay.id);
  payText->Set(ItemInfo::GetItemCount(claimed->pay.num));
}

}  // namespace game
