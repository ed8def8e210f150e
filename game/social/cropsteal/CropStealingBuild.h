// The watchtower, where the player's raccoons wait: what they have brought, and how long the next one takes.
#pragma once
#include "engine/core/Signal.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

class CropStealingBuild : public Component {
 public:
  void Awake() override;
  void Update() override { RefreshBillboardShow(); }

  // The player has tapped it.
  static void DealWithCropStealingHaltOnClickEvent();

 private:
  void RefreshBuildBubbleShow();
  void RefreshBillboardShow();

  int64_t shownSecond_ = -1;
  Subscriptions subscriptions_;
};

}  // namespace game
