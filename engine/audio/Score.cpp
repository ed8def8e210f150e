#include "engine/audio/Score.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Voices.h"

namespace engine {
namespace {

class NoteMixer {
 public:
  explicit NoteMixer(const Score& score)
      : score_(score), left_(size_t(score.seconds * kSampleRate) + 1), right_(left_.size()) {}

  void Play(const Note& note) {
    switch (note.instrument) {
      case Instrument::Animal:
        return Lay(note, note.length, ThroatVoice(note, noise_));
      case Instrument::Rustle:
      case Instrument::Surf:
        return Lay(note, note.length, NoiseVoice(note, noise_));
      default: {
        const Timbre& timbre = TimbreOf(note.instrument);
        for (const Tone& tone : timbre.tones)
          if (note.pitch * tone.ratio <= kSampleRate * 0.45f)
            Lay(note, note.length + timbre.ring, ToneVoice(note, timbre, tone));
      }
    }
  }

  std::vector<int16_t> Finish() {
    if (score_.echo > 0) AddRoom();
    float loudest = 1e-6f;
    for (size_t i = 0; i < left_.size(); ++i)
      loudest = std::max({loudest, std::abs(left_[i]), std::abs(right_[i])});
    const float scale = 32767 * 0.8f * std::min(score_.volume, 1.f) / loudest;
    std::vector<int16_t> samples(left_.size() * 2);
    for (size_t i = 0; i < left_.size(); ++i) {
      samples[2 * i] = static_cast<int16_t>(left_[i] * scale);
      samples[2 * i + 1] = static_cast<int16_t>(right_[i] * scale);
    }
    return samples;
  }

 private:
  // Lays a voice into the mix: its sample for each moment since the note's start. What rings beyond the end
  // of a loop is heard at its beginning.
  template <class Voice>
  void Lay(const Note& note, float seconds, Voice voice) {
    const float left = note.gain * std::sqrt(0.5f - note.pan * 0.5f);
    const float right = note.gain * std::sqrt(0.5f + note.pan * 0.5f);
    size_t at = size_t(std::max(0.f, note.start) * kSampleRate);
    const auto count = static_cast<size_t>(seconds * kSampleRate);
    for (size_t i = 0; i < count; ++i, ++at) {
      if (at >= left_.size()) {
        if (!score_.loops) return;
        at -= left_.size();
      }
      const float sample = voice(float(i) / kSampleRate);
      left_[at] += sample * left;
      right_[at] += sample * right;
    }
  }

  // A small hall: echoes of echoes.
  void AddRoom() {
    constexpr int kDelays[] = {1557, 1871, 2203, 2531};
    const size_t count = left_.size();
    std::vector<float> wet(count);
    for (int delay : kDelays) {
      std::vector<float> line(static_cast<size_t>(delay));
      size_t at = 0;
      float soft = 0;
      // A loop is heard twice: what its end leaves in the hall belongs to its beginning.
      for (int pass = score_.loops ? 0 : 1; pass < 2; ++pass) {
        for (size_t i = 0; i < count; ++i) {
          const float back = line[at];
          soft += (back - soft) * 0.45f;
          line[at] = (left_[i] + right_[i]) * 0.5f + soft * 0.8f;
          at = at + 1 == line.size() ? 0 : at + 1;
          if (pass == 1) wet[i] += back;
        }
      }
    }
    for (size_t i = 0; i < count; ++i) {
      left_[i] += wet[i] * score_.echo * 0.25f;
      right_[i] += wet[i >= 331 ? i - 331 : (score_.loops ? count - 331 + i : 0)] * score_.echo * 0.25f;
    }
  }

  const Score& score_;
  std::vector<float> left_, right_;
  Noise noise_;
};

}  // namespace

std::vector<int16_t> Render(const Score& score) {
  NoteMixer mixer(score);
  for (const Note& note : score.notes) mixer.Play(note);
  return mixer.Finish();
}

}  // namespace engine
