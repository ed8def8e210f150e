/*
 * Keeps one ship model per order, up to the number of berths, and moves it between its berth and a
 * point out at sea. RefreshHarborShipState reads the orders and either launches a missing ship in
 * its final place or steers an existing one there. RunShip and ResetShip use the same Steer, which
 * does nothing when the ship already has that goal. Only the player's own harbor listens for
 * refreshes; a visited one is drawn once at the start.
 */
#include "game/orders/TrainVisibilityController.h"

#include "engine/core/EventBus.h"
#include "engine/render/Terrain.h"
#include "game/art/ModelView.h"
#include "game/orders/OrderHelpModule.h"
#include "game/rules/IslandPlaces.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kVoyage = 16, kTurn = 2.5f;  // seconds that are seen of it
constexpr float kSize = 0.8f;

// Drops the height of the given place, so that ships keep to the water.
Vec3 Afloat(Vec3 place) { return {place.x, Terrain::kSeaLevel, place.z}; }
Quat Heading(float degrees) { return glm::angleAxis(glm::radians(degrees), Vec3(0, 1, 0)); }
// Heading 0 looks along +z, hence x before z: a way of (1, 0, 0) gives 90 degrees.
Quat Towards(Vec3 way) { return Heading(glm::degrees(std::atan2(way.x, way.z))); }

}  // namespace

void TrainVisibilityController::SendRefreshTrainNumber() { Publish(ShowUnlockedTrainCount()); }

void TrainVisibilityController::Start() {
  if (isOwn_)
    subscriptions_ += Subscribe<ShowUnlockedTrainCount>([this](const auto&) { RefreshHarborShipState(); });
  RefreshHarborShipState();
}

void TrainVisibilityController::OnDestroy() {
  subscriptions_.End();
  // The models hang on the harbor's parent, so they wouldn't go with the harbor by themselves.
  for (const Ship& ship : ships_)
    if (ship.model) ship.model->Destroy();
}

OrderList TrainVisibilityController::GetHarborOrderData() const {
  return isOwn_ ? GameManager::OrderManager().GetOrderList(OrderType::Train)
                : GameManager::OrderHelpModule().GetHelpOrderList(OrderType::Train);
}

Object* TrainVisibilityController::ShipAt(int index) const {
  return index >= 0 && index < std::ssize(ships_) ? ships_[size_t(index)].model.Get() : nullptr;
}

void TrainVisibilityController::RefreshHarborShipState() {
  const OrderList orders = GetHarborOrderData();
  for (size_t i = 0; i < std::min(orders.size(), std::size(places::kBerths)); ++i) {
    const bool isAway = isOwn_ && StateOf(*orders[i]) != OrderCommonState::Idle;
    // The index rises by one, so a missing ship is always the next to be added and gets the berth
    // of its order.
    i < ships_.size() ? Steer(int(i), isAway) : Launch(isAway);
  }
}

// Beside the harbor and not below it: they don't bounce with it.
void TrainVisibilityController::Launch(bool isAway) {
  const places::Berth& berth = places::kBerths[ships_.size()];
  Object* model = ModelView::Make("ship", object->Parent(), int(ships_.size()));
  model->SetLocalPosition(Afloat(isAway ? berth.offing : berth.place));
  model->SetLocalRotation(Heading(berth.heading));
  // A ship that is away starts hidden and at size 0, just as a finished voyage leaves it, so that
  // it can grow on its return.
  model->SetLocalScale(isAway ? 0 : kSize);
  model->SetActive(!isAway);
  ships_.push_back({model, isAway});
}

void TrainVisibilityController::Steer(int index, bool away) {
  Object* model = ShipAt(index);
  if (!model) return;
  Ship& ship = ships_[size_t(index)];
  // Stores the new goal and compares the old one; without this, each refresh would start the
  // voyage over.
  if (std::exchange(ship.isAway, away) == away) return;

  const places::Berth& berth = places::kBerths[index];
  const Vec3 out = berth.offing - berth.place;
  // A voyage still under way would pull against the new one, and an outbound one would hide the
  // ship at its end.
  ship.voyage.Kill();
  model->SetActive(true);
  // Shrinking waits 15 seconds and takes 1, so it ends together with the 16 seconds of sailing;
  // only then is the ship hidden.
  if (away) {
    ship.voyage = Tween::Together(model,
                                  {Tween::Rotate(model, Towards(out), kTurn),
                                   Tween::Move(model, Afloat(berth.offing), kVoyage, {.ease = Ease::InSine}),
                                   Tween::Scale(model, 0, 1, {.delay = kVoyage - 1})},
                                  {.onComplete = [model] { model->SetActive(false); }});
  } else {
    // The way back takes 8 seconds. The ship grows and turns homeward in the first, begins to
    // swing to its berth's heading at 7, and is done at 9.5, shortly after it has stopped.
    ship.voyage =
        Tween::Together(model, {Tween::Scale(model, kSize, 1), Tween::Rotate(model, Towards(-out), 1),
                                Tween::Move(model, Afloat(berth.place), kVoyage / 2, {.ease = Ease::OutSine}),
                                Tween::Rotate(model, Heading(berth.heading), kTurn,
                                              {.ease = Ease::InOutSine, .delay = kVoyage / 2 - 1})});
  }
}

}  // namespace game
