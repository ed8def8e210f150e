// The home screen's buttons for offers that end.
#pragma once
#include "engine/ui/View.h"

namespace game {

// Pending
class GiftButton : public View {
 public:
  void GiftCountdown(int64_t expireTime, int giftPackageId) {}
};

// Pending
class DragonGiftButton : public View {
 public:
  void GiftCountdown() {}
};

}  // namespace game
