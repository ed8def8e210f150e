// What warehouses, finished constructions and orders have to say to the player, from what the player has.
#pragma once
#include <vector>

#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/rules/StashType.h"

namespace game {

// The tip states of a building, as the server numbers them.
struct BubbleTip {
  static constexpr int kNone = 0;
  static constexpr int kReady = 1;  // it can be finished, or an order can be sent
  static constexpr int kCanUpgrade = 2, kFull = 3;
};

struct BubbleState {
  Uid uid = 0;
  BuildState state = BuildState::BuildComplete;
  int tipState = BubbleTip::kNone;
};

struct BubbleStates {
  // Of all such buildings that the player has. The home screen's buttons for orders flash accordingly.
  static std::vector<BubbleState> Collect();

  static int OfStash(StashType type);
  // The player has all that the order of the trading post asks for.
  static bool IsCanSubmit(const ws::UserOrderInfo& plane);
  // The player can load something on that ship.
  static bool IsCanLoad(const ws::UserOrderInfo& ship);
};

}  // namespace game
