// An animation of pictures: shows them one after the other on the Image beside it. The game has none so far;
// its animals are models.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Object.h"

namespace game {

class FramePlayer : public Component {
 public:
  float framerate = 20;  // a second

  // Without frames it only stops. One that doesn't loop stays on its last frame.
  void AnimPlay(std::vector<std::string> frames, bool loop = true, int startFrame = 0);
  void AnimStop();
  bool IsRunning() const { return isRunning_; }

  std::function<void()> onComplete;  // once, at the end of the next round
  Signal<> circleEvent;              // at the end of each
  Signal<> endEvent;                 // AnimStop

  void Update() override;

 private:
  std::vector<std::string> frames_;
  float frame_ = 0;
  bool loop_ = true, isRunning_ = false;
};

}  // namespace game
