/*
 * Builds the rows in which a currency is sold and picks those that cover a shortage. Exchanges and
 * ForMoney each turn configured rows into CurrencyOffers, and both end in Ranked, which sorts them
 * by amount and numbers them. Fitting relies on that order to find the first that is enough, and
 * Picture on the number. Bonus compares what an offer gives with what the base ratio would give
 * for its cost.
 */
#include "game/shop/currency/CurrencyOffer.h"

#include <cmath>

#include "engine/core/EnumNames.h"
#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "game/config/records/PaymentConfig.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/Bounds.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

using Offers = std::vector<CurrencyOffer>;

constexpr int kCrystalSkus = 2, kGemSkus = 5;
constexpr size_t kMostFitting = 3;

// Equal amounts keep the order of the configuration. The rank is the place after sorting, from 0,
// so it only means something within one such list.
Offers Ranked(Offers offers) {
  std::ranges::stable_sort(offers, {}, [](const CurrencyOffer& offer) { return offer.goods.num; });
  for (size_t rank = 0; rank < offers.size(); ++rank) offers[rank].rank = int(rank);
  return offers;
}

// Rows without an item to pay with are left out. The goods are reckoned for the player's present
// level, while `told` keeps the sheet's own item and number for Bonus.
Offers Exchanges(ShopItemType type) {
  Offers offers;
  for (const ExchangeConfData& row : Prices::GetExchangeConfDatas())
    if (row.type == int(type) && row.CostItem())
      offers.push_back({.goods = row.GoodsAt(GameManager::PlayerData().Level()),
                        .told = {row.exchangeItemId, row.exchangeItemNum},
                        .cost = *row.CostItem()});
  return Ranked(std::move(offers));
}

// Only the first item of a row is offered, and rows without items are passed over. The price is
// rounded up to a whole number, 4.99 to 5, and the cost names item 0, so it mustn't be taken from
// the player as an item.
Offers ForMoney(int skuType) {
  Offers offers;
  for (const SkuConfData& row : Prices::GetSkuList())
    if (row.type == skuType && !row.itemList.empty())
      offers.push_back({.goods = row.itemList.front(),
                        .told = row.itemList.front(),
                        .cost = {0, int(std::ceil(row.price))},
                        .sku = row.sku});
  return Ranked(std::move(offers));
}

// A store sells gems and crystals. Without one, gems cost crystals.
Offers OffersOf(ShopItemType type) {
  if (type == ShopItemType::Crystal) return ForMoney(kCrystalSkus);
  const Offers gems = type == ShopItemType::Gem ? ForMoney(kGemSkus) : Offers();
  return gems.empty() ? Exchanges(type) : gems;
}

}  // namespace

float GetBaseRatioByTip(BaseRatio tip) {
  const std::string& text = Run::Get<GameManager>().ClientExCfg(std::string(EnumName(tip)));
  // Text that is no number gives 1, and so does an infinity or a NaN, which would otherwise spoil
  // the sum in Bonus.
  const float ratio = ParseNumber<float>(text).value_or(1);
  return std::isfinite(ratio) ? ratio : 1;
}

int CurrencyOffer::Bonus() const {
  if (goods.id == kIsLandPowerKey) return 0;
  const BaseRatio tip = goods.id == kCoinKey      ? BaseRatio::GoldBaseRatio
                        : goods.id == kCrystalKey ? BaseRatio::CrystalBaseRatio
                        : CostsMoney()            ? BaseRatio::DollarGemBaseRatio
                                                  : BaseRatio::GemBaseRatio;
  // The comparison is in the sheet's units, which is why it takes `told` and not `goods`. With a
  // cost of 100 and a ratio of 10, 1000 is usual; if 1200 are told, 200 are extra, and only those
  // are converted for the player's level. The clamp turns a shortfall into 0 and keeps a huge
  // number within what an int can hold.
  const float usual = float(cost.num) * GetBaseRatioByTip(tip);
  const int more = int(std::clamp(float(told.num) - usual, 0.f, float(kMostCount)));
  return WorthAt(GameManager::PlayerData().Level(), ItemConf{told.id, more}).num;
}

std::string CurrencyOffer::Picture() const {
  constexpr std::string_view kPiles[] = {"handful", "heap", "crateful", "hoard"};
  const std::string_view of = goods.id == kCoinKey      ? "coin"
                              : goods.id == kDiamondKey ? "gem"
                              : goods.id == kCrystalKey ? "crystal"
                                                        : "";
  if (of.empty()) return ItemArt::GetItemSprite(goods.id);
  // Rank 0 of the coins is coin_handful and rank 3 coin_hoard; higher ranks stay with the hoard,
  // as there are only four piles.
  return fmt::format("{}_{}", of, kPiles[std::min(size_t(rank), std::size(kPiles) - 1)]);
}

Offers CurrencyOffer::All() {
  Offers all;
  // Each column was ranked by itself, so the ranks begin again at 0 with every one.
  for (const Offers& column : {ForMoney(kCrystalSkus), Exchanges(ShopItemType::Gem),
                               Exchanges(ShopItemType::Gold), ForMoney(kGemSkus)})
    all.insert(all.end(), column.begin(), column.end());
  return all;
}

Offers CurrencyOffer::Fitting(ShopItemType type, int missing) {
  Offers offers = OffersOf(type);
  // Needed before the search below, which steps back from the end.
  if (offers.empty()) return {};
  // An exchange has to leave something over; a store's packs may be just enough.
  const auto isEnough = [missing](const CurrencyOffer& offer) {
    return offer.goods.num > missing || (offer.CostsMoney() && offer.goods.num == missing);
  };
  // Drops the offers before the first that is enough. The search stops short of the last one,
  // which therefore stays even when it is too small. Of exchanges for 100, 500, 1000 and 5000, a
  // shortage of 500 leaves 1000 and 5000, and one of 9000 leaves 5000; packs for money of the same
  // sizes would begin at 500.
  offers.erase(offers.begin(), std::find_if(offers.begin(), offers.end() - 1, isEnough));
  offers.resize(std::min(offers.size(), kMostFitting));
  return offers;
}

}  // namespace game
