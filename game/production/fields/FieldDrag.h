// A seed or a basket under the finger: works every plot that the finger passes, however slow the frames are.
// A fast stroke is a broad one.
#pragma once
#include <climits>
#include <span>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Object.h"

namespace game {

class Soil;

class FieldDrag {
 public:
  enum class Kind { Planting, Harvest };

  static constexpr float kHome = 0.25f;  // seconds that the picture glides back to where it was taken

  // Shows the picture at the finger. It was taken from that place of the screen, and from `home` if it has to
  // go back there. What lies below `window` isn't meant until the finger has left that. The camera stays
  // until the end.
  void Begin(Kind kind, std::string_view sprite, Vec2 from, Object* home = nullptr,
             const Object* window = nullptr);
  // It ends by itself when so many plots were worked.
  void EndAfter(int plots) { left_ = plots; }
  // Once a frame, with all places of the finger since the last one.
  void Move(std::span<const Vec2> way, float seconds);
  // The finger is lifted. True when something was done to the plots, and no window has ended the drag.
  bool Drop();
  // Sends what was done to the plots.
  void End();

  bool IsActive() const { return icon_; }

 private:
  // Which place of the field is meant.
  bool FindPlace(Vec2 pointer, Vec3& place) const;
  // The plots within `reach`, in units.
  void Touch(Vec3 place, float reach);
  void Work(Soil& soil);

  Kind kind_ = Kind::Planting;
  Ref<Object> icon_, home_;
  Ref<const Object> window_;  // while the finger is on it
  Vec2 pointer_{0};
  std::vector<Ref<Object>> inside_;  // the plots in reach: each is worked when it comes into it
  bool hasWorked_ = false;
  int left_ = INT_MAX;  // plots until it ends by itself
  Subscriptions cameraHold_;
};

}  // namespace game
