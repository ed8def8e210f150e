#include "game/config/records/PaymentConfig.h"

#include "game/rules/Worth.h"

namespace game {

ItemConf ExchangeConfData::GoodsAt(int playerLevel) const {
  return WorthAt(playerLevel, ItemConf{exchangeItemId, exchangeItemNum});
}

int ExchangeConfig::GetTimeCost(double seconds) const {
  std::vector<TimeCostConfData> steps = timeeExchange;
  if (steps.empty()) return 1;
  // Each row's price holds from its minute on, and the first one's below that as well.
  std::ranges::sort(steps, std::greater(), &TimeCostConfData::time);
  steps.back().time = 0;
  // In single precision: what is 12 gems on paper must not round up to 13.
  float minutes = static_cast<float>(seconds) / 60, price = 0;
  for (const TimeCostConfData& step : steps) {
    if (minutes <= float(step.time)) continue;
    price += step.price * (minutes - float(step.time));
    minutes = float(step.time);
  }
  return static_cast<int>(std::clamp<double>(std::ceil(price), 1, INT32_MAX));
}

}  // namespace game
