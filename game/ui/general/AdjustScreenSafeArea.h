// Keeps a full-screen panel away from the left and right edges of wide screens, where corners are round and
// cameras sit.
#pragma once
#include "engine/ui/View.h"

namespace game {

class AdjustScreenSafeArea : public Component {
 public:
  void OnEnable() override { Refresh(); }
  void Update() override { Refresh(); }
  // As PlatformAPI::GetSafeArea tells them. The left one holds for the right side, too.
  void ApplySafeArea(const std::string& insets);

 private:
  void Refresh();

  Vec2 screen_{0};  // that it was fitted to
};

}  // namespace game
