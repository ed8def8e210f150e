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

// The same for the top and the bottom of tall screens.
class AdjustSafeArea : public Component {
 public:
  bool autoAdjust = true, ignoreTopAdjust = false, ignoreBottomAdjust = false;
  // Parts of the height, for a tall screen that doesn't tell what it hides.
  float DefaultSafeAnchorMin = 0, DefaultSafeAnchorMax = 0.96f;
  FIELDS(autoAdjust, ignoreTopAdjust, ignoreBottomAdjust, DefaultSafeAnchorMin, DefaultSafeAnchorMax)

  void Start() override;
  // As PlatformAPI::GetSafeArea tells them.
  void ApplySafeArea(const std::string& insets);
};

// With room for a bar at the bottom, too.
class AdjustSafeAreaCust : public AdjustSafeArea {
 public:
  AdjustSafeAreaCust() { DefaultSafeAnchorMin = 0.0418719f; }
};

}  // namespace game
