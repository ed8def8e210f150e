/*
 * Works out prices from the config tables; nothing is charged or stored here. RowOf finds the
 * exchange row that sells an item at the player's present level, and the item prices build on it:
 * GetItemDiamondCost sums over a list and leaves material coins to GetCommonPrice. Waiting is
 * priced apart from that, first by the guide, then by the free limit, and last by the exchange's
 * GetTimeCost.
 */
#include "game/player/Prices.h"

#include "engine/core/Log.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ActivityConfig.h"
#include "game/config/records/ConfigEnums.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/Bounds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"

namespace game {

namespace {

constexpr double kFreeTimeLimit = 30;  // seconds

const PaymentConfig& Payment() { return *GameManager::ConfigModule().newConfigTable.paymentConfig; }

// The first row that sells the item; in that amount, when one is given.
const ExchangeConfData* RowOf(int itemId, std::optional<int> num = {}) {
  for (const ExchangeConfData& row : Prices::GetExchangeConfDatas()) {
    // What a row sells depends on the player's level, so an item may match another row, or none,
    // after a level-up.
    const ItemConf goods = row.GoodsAt(GameManager::PlayerData().Level());
    if (goods.id == itemId && (!num || goods.num == *num)) return &row;
  }
  return nullptr;
}

// A count times a price may not fit into an `int`. The server takes no price above the largest count.
int Capped(int64_t price) { return int(std::clamp<int64_t>(price, -kMostCount, kMostCount)); }

}  // namespace

ItemConf Prices::GetCommonPrice(int id, int num) {
  const ExchangeConfData* row = RowOf(id);
  const ItemConf* cost = row ? row->CostItem() : nullptr;
  const int sold = cost ? row->GoodsAt(GameManager::PlayerData().Level()).num : 0;
  // Zero stands for no row, no cost or a row that sells nothing. Leaving here also keeps the
  // division below from dividing by zero.
  if (sold == 0) return {kDiamondKey, 0};
  // The price of one comes first, in whole numbers: a row of 20 for 100 makes 5 each, so 7 cost
  // 35.
  return {cost->id, Capped(int64_t{cost->num} / sold * num)};
}
int Prices::GetMaterialCoinKeyPrice() { return GetCommonPrice(kMaterialCoinKey, 1).num; }

const std::vector<ItemConf>& Prices::GetPropItemCost(int buffId) {
  // Static, because the caller gets a reference that has to outlive this call.
  static const std::vector<ItemConf> none;
  const ExchangeConfData* row = RowOf(buffId, 1);
  return row ? row->costList : none;
}

ItemConf Prices::GetItemDiamondCost(const std::vector<ItemConf>& missing) {
  ItemConf price{kDiamondKey, 0};
  for (const auto& [id, num] : missing) {
    if (id == kCoinKey) {
      const ExchangeConfData* row = RowOf(id, num);
      if (const ItemConf* cost = row ? row->CostItem() : nullptr)
        price.num += cost->num;
      else
        LogError("coin count error");
    } else if (id == kMaterialCoinKey) {
      const ItemConf coins = GetCommonPrice(id, num);
      price = {coins.id, Capped(price.num + coins.num)};
    } else if (const ItemConfData* item = ItemInfo::GetItemConfById(id)) {
      price.num = Capped(price.num + int64_t{item->diamondCost} * num);
    }
  }
  return price;
}

bool Prices::IsAcFree(double seconds) {
  const int highestLevel =
      GameManager::ConfigModule().newConfigTable.activityConfigData->GetProduceBuffLevel();
  // A player at exactly the highest level still pays, while a wait of exactly 30 seconds is still
  // free.
  return GameManager::PlayerData().Level() > highestLevel && seconds <= kFreeTimeLimit;
}

const std::vector<ExchangeConfData>& Prices::GetExchangeConfDatas() {
  return Payment().exchangeConfig.exchangeInfo;
}
const std::vector<SkuConfData>& Prices::GetSkuList() { return Payment().skuConfDatas; }
const SkuConfData* Prices::GetSkuConfById(int goodsId) { return Payment().skuConfDataDic.Find(goodsId); }

const UnlockOrderConfData* Prices::GetUnlockOrderByCount(int count) {
  return GameManager::ConfigModule().newConfigTable.tradeConfig->orderConfDataDic.Find(count);
}
std::vector<ItemConf> Prices::GetOrderUnlock(int num) {
  const UnlockOrderConfData* slot = GetUnlockOrderByCount(num);
  if (!slot) return {};
  // A copy, because the level added below must not end up in the shared config row.
  std::vector<ItemConf> asked = slot->cost;
  asked.emplace_back(static_cast<int>(ItemType::Level), slot->level);
  return asked;
}

int Prices::GetTimeDiamondCost(double seconds) {
  // Asked before the free limit, so a skip during a guide costs 1 even when the wait would
  // otherwise be free.
  if (Run::Get<Situation>().IsInGuide()) return 1;
  if (IsAcFree(seconds)) return 0;
  return Payment().exchangeConfig.GetTimeCost(seconds);
}

}  // namespace game
