// One berth in the harbor's window: a ship with its crates, the time until it is back, or room for a new one.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Layout.h"
#include "game/items/OrderClaim.h"
#include "game/orders/OrderCountdown.h"
#include "game/orders/TrainSlotBase.h"

namespace game {

enum class HarborPanelType { Self, Other };  // whose harbor: the player's, or that of whom they visit
enum class HarBorOrderState {
  NoSend,  // the ship is in the harbor
  Send,    // at sea
  CanUnLock,
  NoUnLock,
};

class HarborItem : public View {
 public:
  Part<StateRoot> look;  // as HarBorOrderState
  Part<Animator> ship;
  Part<Layout> trainList;  // of the crates
  Part<Button> oneStowageButton, unlockBtn;
  Part<OrderCountdown> trainDelivery;  // until the ship is back
  Part<Text> priceText, lockedText;
  Part<OrderClaim> claim;  // on what would be loaded
  FIELDS(look, ship, trainList, oneStowageButton, unlockBtn, trainDelivery, priceText, lockedText, claim)

  static HarBorOrderState GetHarBorOrderState(const OrderList& ships, int index, HarborPanelType page);

  // The berth's time is over, or what it has played: all berths have to be shown anew.
  Signal<> onChange;

  // Nothing happens while it is being loaded or leaves.
  void SetHarborItemState(const OrderList& ships, int index, HarborPanelType page);
  bool SendAnimPlayState() const { return sailing_ != Sailing::No; }
  // A ship that was about to leave does so at once: for a window that closes.
  void RunShip();

  void Awake() override;

 private:
  using Crates = std::vector<Ref<TrainSlotBase>>;
  // Whether the ship is leaving: first its crates close, then it sails off.
  enum class Sailing { No, Soon, Now };

  const ws::UserOrderInfo* Order() const;
  void ShowCrates(const ws::UserOrderInfo& order, bool popUp);
  void ShowOffer();
  void ShowLocked(Phrase why);

  // Loads all crates, or those that the player has the goods for, and says what is still missing. That is
  // offered for gems when there is no other crate to load.
  void OneStowage();
  std::vector<ItemConf> Needs() const;  // of the open crates
  bool LoadWhatIsThere();               // false when no crate could be loaded
  void SendOneStowage(const std::vector<ItemConf>& bought);
  // Closes those crates one by one; if that fills the ship, it leaves.
  Task<> PlayRewardAndShipAnim(Crates closing, std::stop_token stop);
  // The closed crate flies to the ship, which dips.
  Tween TakeAboard(TrainSlotBase& crate);
  void EndFreshData();  // the ship is back
  void UnlockTrain();

  int index_ = 0;
  int64_t orderId_ = 0;
  HarborPanelType page_ = HarborPanelType::Self;
  std::optional<HarBorOrderState> state_;  // that is shown
  Crates crates_;
  Sailing sailing_ = Sailing::No;
};

}  // namespace game
