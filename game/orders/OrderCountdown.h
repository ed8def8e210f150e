// The time until an order is there, be it a plane's or a ship at sea, with a button that buys it.
#pragma once
#include <functional>

#include "engine/ui/Button.h"
#include "game/items/CostButton.h"
#include "game/orders/Orders.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class OrderCountdown : public View {
 public:
  Part<CountdownText> timeLeft;
  Part<Button> finishBtn;
  Part<CostButton> costButton;
  FIELDS(timeLeft, finishBtn, costButton)

  Signal<> onOver;
  Signal<> onBought;  // the request is on its way; the gems go with the server's balance

  void SetTimeNum(const ws::UserOrderInfo& order);
  void Update() override;

 private:
  void FinishNow();

  ws::UserOrderInfo order_;
  int pricedSeconds_ = -1;
};

}  // namespace game
