// A bubble that goes by itself after a while, and tells when it is gone.
#pragma once
#include "engine/core/Signal.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

class TipsBubbleBase : public CommonBaseBubble {
 public:
  float showTime = 99999;  // seconds
  FIELDS(showTime)

  Signal<> onBubbleClose;

  void Update() override;
  void OnDestroy() override;

 private:
  float shownSeconds_ = 0;
};

}  // namespace game
