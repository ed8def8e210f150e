// Whether a listing is advertised: a switch, or how long the player has to wait until the next advert, with
// the gems that skip it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CostButton.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class AdvertChoice : public View {
 public:
  Part<StateRoot> look;  // Free, Waiting, Running
  Part<Toggle> advertise;
  Part<CountdownText> freeIn, runsFor;
  Part<Button> speedAd;
  Part<CostButton> cost;
  FIELDS(look, advertise, freeIn, runsFor, speedAd, cost)

  // With `wished` the switch is on as soon as there is one.
  void SetCountDownTime(bool wished);
  void ShowRunning(int64_t finishTime);

  void Awake() override;

 private:
  void SpeedAd();

  bool wished_ = false;
};

}  // namespace game
