/*
 * Switches between a free advert, the wait for the next one and an advert that runs.
 * SetCountDownTime asks TradeModule for the time left and picks the state; both countdowns call it
 * again at their end, with the wish kept in wished_.
 */
#include "game/orders/AdvertChoice.h"

#include "game/base/kits/TimeKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/orders/TradeModule.h"
#include "game/player/Prices.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(AdvertChoice, View)

void AdvertChoice::Awake() {
  speedAd->onClick.Add([this] { SpeedAd(); });
  // The price falls along with the time.
  freeIn->format = [this](int seconds) {
    cost->SetCostOf(seconds);
    return LanguageHelper::Format("free_ad_in", TimeKit::TimeFormatInMinSec(seconds));
  };
}

void AdvertChoice::SetCountDownTime(bool wished) {
  wished_ = wished;
  const TradeModule& market = GameManager::TradeModule();
  const bool isFree = market.CheckIsAdvertiseTime() <= 0;
  look->SetCurrentState(isFree ? "Free" : "Waiting");
  // While the player waits the switch is off, even if wished. The wish is applied when the
  // countdown ends.
  advertise->Set(isFree && wished);
  if (isFree) return freeIn->Stop();
  freeIn->Until(market.GetWaitingTime(), [this] { SetCountDownTime(wished_); });
}

void AdvertChoice::ShowRunning(int64_t finishTime) {
  look->SetCurrentState("Running");
  runsFor->Until(finishTime, [this] { SetCountDownTime(wished_); });
}

void AdvertChoice::SpeedAd() {
  const TradeModule& market = GameManager::TradeModule();
  // Priced by the time left at the tap.
  GameManager::TradeModule().SendSpeedAd(Prices::GetTimeDiamondCost(market.CheckIsAdvertiseTime()));
  SetCountDownTime(wished_);
}

}  // namespace game
