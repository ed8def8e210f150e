/*
 * Keeps a strip for each playing voice and adds them up whenever Mix is asked for the next
 * stretch. The public methods take the lock; Find and the methods of Strip rely on it being held.
 * Stop only starts a fade: the strip is removed by Mix, once it is silent or its samples are over.
 */
#include "engine/audio/MixingDesk.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

MixingDesk::Voice MixingDesk::Play(std::shared_ptr<const Samples> samples, const Playback& how) {
  const std::scoped_lock lock(mutex_);
  strips_.push_back({.voice = ++last_,
                     .samples = std::move(samples),
                     .how = how,
                     .gain = how.volume,
                     .wanted = how.volume});
  return last_;
}

MixingDesk::Strip* MixingDesk::Find(Voice voice) {
  const auto found = std::ranges::find(strips_, voice, &Strip::voice);
  return found == strips_.end() ? nullptr : &*found;
}

void MixingDesk::SetVolume(Voice voice, float volume) {
  constexpr float kSeconds = 0.05f;
  const std::scoped_lock lock(mutex_);
  // A voice that is ending keeps fading: a new volume would lead it away from the silence at which
  // it is removed.
  if (Strip* strip = Find(voice); strip && !strip->ends) strip->GlideTo(volume, kSeconds);
}

void MixingDesk::Stop(Voice voice, float fadeSeconds) {
  const std::scoped_lock lock(mutex_);
  Strip* strip = Find(voice);
  if (!strip || strip->ends) return;
  strip->GlideTo(0, fadeSeconds);
  strip->ends = true;
}

void MixingDesk::Pause(bool paused) {
  const std::scoped_lock lock(mutex_);
  paused_ = paused;
}

void MixingDesk::Strip::GlideTo(float volume, float seconds) {
  wanted = volume;
  // The change per frame, so a glide takes the same time however far it goes.
  step = std::abs(wanted - gain) / (seconds * kSampleRate);
}

bool MixingDesk::Strip::AddTo(std::span<float> mix) {
  const auto frames = double(samples->size() / 2);
  if (frames == 0) return false;
  for (size_t i = 0; i + 1 < mix.size(); i += 2, at += how.pitch) {
    if (at >= frames) {
      if (!how.loops) return false;
      at -= frames;
    }
    // The clamp lands exactly on `wanted`, which is why the comparison with 0 below works.
    gain = std::clamp(wanted, gain - step, gain + step);
    if (ends && gain == 0) return false;
    // At 2.25, three quarters of frame 2 mix with a quarter of frame 3. The last frame blends into
    // the first in a loop, and into itself otherwise.
    const auto now = size_t(at), next = now + 1 < size_t(frames) ? now + 1 : how.loops ? 0 : now;
    const float between = float(at - double(now));
    for (size_t side = 0; side < 2; ++side)
      mix[i + side] +=
          gain * std::lerp(float((*samples)[now * 2 + side]), float((*samples)[next * 2 + side]), between);
  }
  return true;
}

void MixingDesk::Mix(std::span<int16_t> stream) {
  const std::scoped_lock lock(mutex_);
  mix_.assign(stream.size(), 0);
  const float gain = std::exchange(gain_, paused_ ? 0.f : 1.f);
  // The stretch in which a pause begins still plays, fading out. After it both gains are 0 and no
  // strip moves, so voices resume where they stopped.
  if (gain > 0 || gain_ > 0) std::erase_if(strips_, [this](Strip& strip) { return !strip.AddTo(mix_); });
  for (size_t i = 0; i < stream.size(); ++i) {
    const float now = std::lerp(gain, gain_, float(i) / float(stream.size()));
    stream[i] = static_cast<int16_t>(std::clamp(mix_[i] * now, -32768.f, 32767.f));
  }
}

}  // namespace engine
