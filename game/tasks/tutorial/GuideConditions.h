// When a step of the scripted tutorial is done without the player tapping on: what they should do has
// happened. Asked in each frame of a guide.
#pragma once
#include <memory>
#include <vector>

namespace game {

class IGuideCondition {
 public:
  virtual ~IGuideCondition() = default;
  // False for guides and steps that it doesn't know. May act on the way: tap a building, close a window.
  virtual bool CheckGuidePass(int guideId, int step) = 0;
};

// A new set of all that there are, for one playing of a guide: what they have seen is forgotten after it.
std::vector<std::shared_ptr<IGuideCondition>> MakeGuideConditions();

}  // namespace game
