/*
 * Fills a ring towards a target by a fixed step in each frame, and writes the same percentage as
 * text.
 */
#include "game/ui/widgets/RingProcess.h"

namespace game {

VIEW(RingProcess, View)

void RingProcess::InitTargetProcess(float percent) {
  SetTargetProcess(percent);
  shown_ = static_cast<float>(target_);
  Show();
}

void RingProcess::Update() {
  const auto target = static_cast<float>(target_);
  if (shown_ == target) return;
  // The last step is cut off at the target. A target below shown_ is taken at once.
  shown_ = std::min(shown_ < target ? shown_ + speed : target, target);
  Show();
}

void RingProcess::Show() {
  mImage->amount = shown_ / 100;
  if (mText) mText->Set(fmt::format("{:g}%", shown_));
}

}  // namespace game
