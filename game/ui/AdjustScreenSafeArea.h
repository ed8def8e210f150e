// Keeps a full-screen panel away from the left and right edges of wide screens, where corners are round and
// cameras sit.
#pragma once
#include "engine/ui/View.h"

namespace game {

class AdjustScreenSafeArea : public Component {
 public:
  void OnEnable() override { Refresh(); }
  void Update() override { Refresh(); }

 private:
  void Refresh();

  float aspect_ = 0;  // of the screen that it was fitted to
};

}  // namespace game
