// So much of a currency, for another one: which rows there are, and which fit a shortage. On a server that
// has a store to pay in, some are for money; the game's own server has none.
#pragma once
#include <string>
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/shop/ShopItemType.h"

namespace game {

// Named as their settings: how much one gets for one, without a bonus.
enum class BaseRatio { GoldBaseRatio, GemBaseRatio, CrystalBaseRatio, DollarGemBaseRatio };
// 1 when the server hasn't set it.
float GetBaseRatioByTip(BaseRatio tip);

struct CurrencyOffer {
  ItemConf goods;
  ItemConf told;    // the goods as the sheet has them: coins perhaps in minutes of work
  ItemConf cost;    // for money: of no item, and rounded up
  std::string sku;  // its name in a store that sells it for money; else empty
  int rank = 0;     // among its like, from the smallest

  bool CostsMoney() const { return !sku.empty(); }
  // What it has over the base ratio; 0 or less: nothing.
  int Bonus() const;
  // A pile that grows with the rank.
  std::string Picture() const;

  // The shop's: crystals, gems, coins, gems for money.
  static std::vector<CurrencyOffer> All();
  // Up to three that are enough, the smallest first; else the largest there is.
  static std::vector<CurrencyOffer> Fitting(ShopItemType type, int missing);
};

}  // namespace game
