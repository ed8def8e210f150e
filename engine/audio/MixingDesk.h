// Mixes all that sounds at a moment into one stream. Playing and fetching the stream may happen on different
// threads.
#pragma once
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/audio/Score.h"

namespace engine {

struct Playback {
  float volume = 1;  // 0 to 1
  bool loops = false;
  float pitch = 1;  // 2 is an octave higher, and twice as fast
};

class MixingDesk {
 public:
  using Voice = uint32_t;  // 0 is none

  Voice Play(std::shared_ptr<const Samples> samples, const Playback& how);
  // Nothing happens when the voice has come to its end.
  void SetVolume(Voice voice, float volume);
  void Stop(Voice voice, float fadeSeconds);
  // All voices wait.
  void Pause(bool paused);

  // The next moment of all voices together: left and right in turn.
  void Mix(std::span<int16_t> stream);

 private:
  struct Strip {
    Voice voice;
    std::shared_ptr<const Samples> samples;
    Playback how;
    double at = 0;               // the frame that it has come to
    float gain = 0, wanted = 0;  // the latter is reached by steps, so that nothing clicks
    float step = 0;
    bool ends = false;  // as soon as it is silent

    void GlideTo(float volume, float seconds);
    // False when it has come to its end.
    bool AddTo(std::span<float> mix);
  };
  Strip* Find(Voice voice);

  std::mutex mutex_;
  std::vector<Strip> strips_;
  std::vector<float> mix_;
  Voice last_ = 0;
  bool paused_ = false;
  float gain_ = 1;  // of all voices, at the end of the last stretch: a pause begins and ends softly
};

}  // namespace engine
