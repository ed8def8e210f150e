// After a harvest the player mostly sows the same again. So for some seconds they can do that by sweeping
// over the empty plots, with no way to the seeds. It begins on one of them; elsewhere a finger moves the map
// as ever.
#pragma once
#include "game/production/fields/FieldDrag.h"

namespace game {

class SowAgain : public Component {
 public:
  // From now on, and for a while after each sweep.
  static void Offer(int crop);
  void Update() override;
  void OnDisable() override { drag_.End(); }

 private:
  // The finger has come down on an empty plot, and there are seeds for it.
  bool IsMeant() const;
  void Rest();

  int crop_ = 0;
  bool isMeant_ = false;
  FieldDrag drag_;
  Subscriptions cameraHold_;
};

}  // namespace game
