/*
 * Adds up the frame time in frame_, a position with a fraction, whose whole part picks the picture
 * to show.
 */
#include "game/production/looks/FramePlayer.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Image.h"

namespace game {

void FramePlayer::AnimPlay(std::vector<std::string> frames, bool loop, int startFrame) {
  frames_ = std::move(frames);
  loop_ = loop;
  isRunning_ = !frames_.empty();
  if (!isRunning_) return;
  frame_ = float(std::clamp(startFrame, 0, int(frames_.size()) - 1));
  object->Get<Image>()->sprite = frames_[size_t(frame_)];
}

void FramePlayer::AnimStop() {
  isRunning_ = false;
  endEvent.Raise();
}

void FramePlayer::Update() {
  if (!isRunning_) return;
  const float count = float(frames_.size());
  frame_ += framerate * Run::Get<Clock>().FrameTime();
  const bool isThrough = frame_ >= count;
  // Of 10 frames, 10.4 becomes 0.4 in a loop, which keeps the pace, and 9 without one.
  if (isThrough) frame_ = loop_ ? std::fmod(frame_, count) : count - 1;
  object->Get<Image>()->sprite = frames_[size_t(frame_)];
  if (!isThrough) return;
  // Set before the listeners run, so that an AnimPlay called by one of them isn't stopped again.
  isRunning_ = loop_;
  circleEvent.Raise();
  if (const auto done = std::exchange(onComplete, nullptr)) done();
}

}  // namespace game
