#include "engine/audio/Score.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Loudness.h"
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
        constexpr float kHeard = 8;  // a tone has gone when it is e^-8 as loud
        const Timbre& timbre = TimbreOf(note.instrument);
        for (const Tone& tone : timbre.tones)
          if (note.pitch * tone.ratio <= kSampleRate * 0.45f)
            Lay(note, std::min(note.length + timbre.ring, kHeard / tone.fade), ToneVoice(note, timbre, tone));
      }
    }
  }

  Samples Finish() {
    if (score_.echo > 0) AddRoom();
    if (!score_.loops) FadeOut();
    const float scale = 32767 * Gain();
    Samples samples(left_.size() * 2);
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

  // Whatever still rings at the end.
  void FadeOut() {
    const size_t count = std::min(left_.size(), size_t(0.03 * kSampleRate));
    for (size_t i = 0; i < count; ++i) {
      const float left = float(i) / float(count);
      left_[left_.size() - 1 - i] *= left;
      right_[left_.size() - 1 - i] *= left;
    }
  }

  // As loud as the score wants to be, with room for other sounds above its highest sample.
  float Gain() const {
    constexpr float kHighest = -2;
    LoudnessMeter meter;
    for (size_t i = 0; i < left_.size(); ++i) meter.Add(left_[i], right_[i]);
    const Loudness is = meter.Read();
    const float wanted = score_.loudness - (score_.isMusic ? is.whole : is.loudest);
    return std::pow(10.f, std::min(wanted, kHighest - is.peak) / 20);
  }

  const Score& score_;
  std::vector<float> left_, right_;
  Noise noise_;
};

}  // namespace

Samples Render(const Score& score) {
  NoteMixer mixer(score);
  for (const Note& note : score.notes) mixer.Play(note);
  return mixer.Finish();
}

int KeyOf(std::string_view note) {
  constexpr std::string_view kLetters = "C D EF G A B";
  const size_t letter = note.empty() || note[0] == ' ' ? kLetters.npos : kLetters.find(note[0]);
  if (letter == kLetters.npos) return 0;
  note.remove_prefix(1);
  const int raised = note.starts_with('#') ? 1 : note.starts_with('b') ? -1 : 0;
  if (raised != 0) note.remove_prefix(1);
  if (note.size() != 1 || note[0] < '0' || note[0] > '8') return 0;
  return 12 * (note[0] - '0' + 1) + int(letter) + raised;
}

float PitchOf(int key) { return 440 * std::exp2(float(key - 69) / 12); }

}  // namespace engine
