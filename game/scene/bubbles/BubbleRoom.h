// The room for bubbles on the screen: they keep clear of buttons, counters and panels, and of the board over
// what is celebrated.
#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Object.h"

namespace game {

// That place with so much air on all sides.
inline Rect WithAir(const Rect& place, float air) {
  return {place.x - air, place.y - air, place.width + 2 * air, place.height + 2 * air};
}

// The place of the window that a second tap of the same finger would meet.
Rect FingerAt(Vec2 tapped);

class BubbleRoom {
 public:
  // The height of the strip at the top that has the counters, down to the level's star, on a screen that is
  // 1080 high. What stands in a gap between them has its head cut off.
  static constexpr float kBars = 142;

  // Looks at the screen once a frame. Every canvas of bubbles calls it.
  void Update();
  // Another number whenever something on the screen has come, gone or moved.
  int Version() const { return version_; }

  Ref<const Object> board;  // that is to be read now, somewhere over the island

  // All in pixels of the window.
  const std::vector<Rect>& Taken() const { return taken_; }
  // Something there lies over the island.
  bool IsTaken(Vec2 point) const;
  // That place of the island is in the window, below the counters, and nothing on the screen lies over it.
  bool Shows(Vec3 place) const;
  // Where the next gain will be counted. What is read meanwhile keeps clear of it from the start.
  static Rect PlaceOfGains();
  // Where the hand lies that points at that thing from above, with some air. Under the counters it lies over
  // the thing itself.
  Rect PlaceOfHand(const Object& thing) const;
  // How far that thing would have to move on the screen until a hand has room above or over it, and is pushed
  // aside by no button. Zero where it has, and where there is no such place.
  Vec2 WayToRoomFor(const Object& thing) const;
  // Nothing on the screen lies there, and none of `others`.
  bool IsFree(const Rect& place, const std::vector<Rect>& others = {}) const;
  // The nearest free place to that one; none when it is further away than `reach`.
  std::optional<Rect> FreePlaceBeside(const Rect& place, float reach,
                                      const std::vector<Rect>& others = {}) const;

 private:
  std::vector<Rect> taken_;
  Vec2 window_{0};
  uint64_t frame_ = 0;  // of the last look
  int version_ = 0;
};

}  // namespace game
