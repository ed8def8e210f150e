/*
 * Finds, for the decor score still missing to the next gift, the single decoration that fills the
 * gap best by each of three measures. One pass over the listed decorations works out how many
 * copies are needed and bought, and lets the decoration compete in each kind whose currency it
 * costs. Winners then become ways, without repeats.
 */
#include "game/map/store/BeautyWays.h"

#include "game/map/UserResourceManager.h"
#include "game/map/store/BuildOffer.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/rules/Beauty.h"
#include "game/shell/GameManager.h"

namespace game {

std::vector<BeautyWay> BeautyWay::All() {
  constexpr int kMost = 30;  // nobody places more of one thing
  const int beauty = GameManager::UserResourceManager().GetDecorScore();
  const int lacking = NextGiftAt(beauty, GameManager::PlayerData().Level()) - beauty;
  if (lacking <= 0) return {};

  using Price = std::pair<int, int>;
  struct Best {
    std::string_view text;
    int currency;
    // Pairs compare by their first number, and by the second only on a tie. Swapping sum and land
    // is thus enough to rank by land.
    Price (*priceOf)(int sum, int land);
    int unitId = 0, count = 0;
    Price price{INT32_MAX, INT32_MAX};
  } kinds[] = {{"beauty_way_coins", kCoinKey, [](int sum, int land) { return Price(sum, land); }},
               {"beauty_way_land", kCoinKey, [](int sum, int land) { return Price(land, sum); }},
               {"beauty_way_gems", kDiamondKey, [](int sum, int land) { return Price(sum, land); }}};
  for (const int unitId : BuildOffer::Units(BuildingType::Garnish, GarnishType::All)) {
    const BuildOffer offer(unitId);
    const int score = UserResourceManager::ScoreOf(unitId);
    const std::vector<ItemConf> cost = BuildingInfo::GetBuildCostById(unitId, offer.copy);
    if (score <= 0 || offer.state != BuildOffer::State::Open || cost.size() != 1) continue;
    // Rounds up, as a part of a copy is no use: 10 lacking at a score of 4 makes (10 + 3) / 4 = 3
    // copies. With 2 of them stored, 1 is bought.
    const int count = (lacking + score - 1) / score, bought = std::max(0, count - offer.stored);
    if (count > kMost || (bought > 0 && !offer.isSold)) continue;
    const engine::Vec3 size = BuildingInfo::GetBuildConfById(unitId)->bounds;
    for (Best& best : kinds) {
      // Stored copies cost nothing but still need ground, so the sum counts what is bought and the
      // land counts all.
      const Price price = best.priceOf(cost.front().num * bought, int(size.x * size.z) * count);
      if (cost.front().id != best.currency || price >= best.price) continue;
      best.unitId = unitId, best.price = price;
      best.count = bought > 0 ? bought : count;
      if (bought == 0) best.text = "beauty_way_own";
    }
  }
  std::vector<BeautyWay> ways;
  for (const Best& best : kinds)
    if (best.unitId && std::ranges::count(ways, best.unitId, &BeautyWay::unitId) == 0)
      ways.push_back({best.text, best.unitId, best.count});
  return ways;
}

}  // namespace game
