// A part of a picture that is drawn by itself.
#pragma once
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// In pixels.
struct PicturePart {
  IVec2 low{0}, high{0};
  bool operator==(const PicturePart&) const = default;

  IVec2 Size() const { return high - low; }
  bool IsEmpty() const { return high.x <= low.x || high.y <= low.y; }
  int Pixels() const { return IsEmpty() ? 0 : Size().x * Size().y; }
  bool Meets(const PicturePart& other) const {
    return !PicturePart{glm::max(low, other.low), glm::min(high, other.high)}.IsEmpty();
  }
  PicturePart With(const PicturePart& other) const {
    return {glm::min(low, other.low), glm::max(high, other.high)};
  }
  // What a picture of that size shows by `toClip`, but with this part as all of the picture: for finding out
  // what there is to be drawn.
  Mat4 Of(const Mat4& toClip, IVec2 size) const;
};

// Tells the tiles of a picture that need more work from those that need less.
class PictureTiles {
 public:
  explicit PictureTiles(IVec2 size);

  // `part` is a part of the whole picture, from 0 to 1.
  void Mark(const Rect& part);
  // All tiles that are marked, or all others. Neighbours in a row come as one part.
  std::vector<PicturePart> Find(bool marked) const;

 private:
  IVec2 size_, count_;
  std::vector<bool> marked_;  // row by row
};

// While it lives, nothing is drawn outside of that part.
class OnlyPart {
 public:
  explicit OnlyPart(const PicturePart& part);
  ~OnlyPart();
  OnlyPart(const OnlyPart&) = delete;
  OnlyPart& operator=(const OnlyPart&) = delete;
};

}  // namespace engine
