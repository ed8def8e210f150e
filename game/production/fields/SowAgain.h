// After a harvest the player mostly sows the same again. So for a while they can do that by sweeping over the
// empty plots, with no way to the seeds. What a drag means is settled once it has left its place: it sows if
// it leads over an empty plot at once, from there or from right beside it. Elsewhere a finger moves the map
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
  // The drag that has just left its place leads over an empty plot, and there are seeds for it.
  bool IsMeant() const;
  void Rest();

  int crop_ = 0;
  bool isOpen_ = false;  // a finger is down, and may still sow, move the map, or tap
  FieldDrag drag_;
  Subscriptions cameraHold_;  // until that is settled
};

}  // namespace game
