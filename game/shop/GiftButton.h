// The home screen's buttons for offers that end, and for the daily gift.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/View.h"
#include "game/ui/reddot/RedPointUI.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class GiftButton : public View {
 public:
  Part<Button> button;
  Part<CountdownText> giftText;
  FIELDS(button, giftText)

  // To the end of that offer.
  void GiftCountdown(int64_t expireTime, int giftPackageId);
  void Awake() override;
};

class DragonGiftButton : public View {
 public:
  // The player has its level, and the gift is running.
  static bool IsShown();

  Part<Button> button;
  Part<CountdownText> giftText;
  Part<RedPointUI> redPoint;
  FIELDS(button, giftText, redPoint)

  void GiftCountdown();
  void Awake() override;
};

}  // namespace game
