// The ships on the water before a harbor: one for each order, at its berth or out of sight. Those of a
// visited island all lie at the quay.
#pragma once
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/core/Signal.h"
#include "game/orders/Orders.h"

namespace game {

class TrainVisibilityController : public Component {
 public:
  explicit TrainVisibilityController(bool isOwn) : isOwn_(isOwn) {}

  // Has the player's ships follow their orders.
  static void SendRefreshTrainNumber();

  // Nothing happens for a ship that there isn't, or that is on that way already.
  void RunShip(int index) { Steer(index, true); }
  void ResetShip(int index) { Steer(index, false); }
  // Null when there is none.
  Object* ShipAt(int index) const;

  void Start() override;
  void OnDestroy() override;

 private:
  struct Ship {
    Ref<Object> model;
    bool isAway = false;
    Tween voyage;
  };

  OrderList GetHarborOrderData() const;
  void RefreshHarborShipState();
  void Launch(bool isAway);
  void Steer(int index, bool away);

  bool isOwn_;
  std::vector<Ship> ships_;
  Subscriptions subscriptions_;
};

}  // namespace game
