// A pack of the shop, offered in a row of its own where the player lacks what is in it.
#pragma once
#include "engine/ui/View.h"
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class DollarGiftItem : public View {
 public:
  void SetData(const ws::GiftPackageInfo& pack) {}
};

}  // namespace game
