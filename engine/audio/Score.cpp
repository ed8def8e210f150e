#include "engine/audio/Score.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace engine {
namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// An instrument is a sum of pure tones, each dying away at its own speed.
struct Tone {
  float ratio, gain, fade;  // of the pitch; a second makes it e^-fade as loud
};
struct Timbre {
  float attack, ring;  // seconds: until it is there, and how long it goes on after its length
  float vibrato;
  std::vector<Tone> tones;
};

const Timbre& TimbreOf(Instrument instrument) {
  static const Timbre kHarp{0.004f, 1.2f, 0, {{1, 1, 2.6f}, {2, 0.45f, 4}, {3, 0.22f, 6}, {4, 0.12f, 9}}};
  static const Timbre kMarimba{0.003f, 0.5f, 0, {{1, 1, 5.5f}, {3.98f, 0.22f, 20}, {9.9f, 0.05f, 45}}};
  static const Timbre kBell{
      0.002f, 1.2f, 0, {{1, 1, 3}, {2.76f, 0.4f, 4.5f}, {5.4f, 0.2f, 8}, {8.93f, 0.08f, 14}}};
  static const Timbre kFlute{0.05f, 0.12f, 0.006f, {{1, 1, 0.2f}, {2, 0.16f, 0.3f}, {3, 0.06f, 0.4f}}};
  static const Timbre kStrings{
      0.7f, 1, 0, {{1, 0.5f, 0}, {1.004f, 0.5f, 0}, {2, 0.24f, 0}, {2.006f, 0.16f, 0}, {3, 0.08f, 0}}};
  static const Timbre kHorn{
      0.02f, 0.12f, 0.003f, {{1, 1, 1}, {2, 0.7f, 1.4f}, {3, 0.42f, 2}, {4, 0.22f, 3}, {5, 0.1f, 4}}};
  static const Timbre kKnock{0.001f, 0.12f, 0, {{1, 1, 32}, {2.31f, 0.5f, 50}, {4.1f, 0.2f, 80}}};
  switch (instrument) {
    case Instrument::Harp:
      return kHarp;
    case Instrument::Marimba:
      return kMarimba;
    case Instrument::Bell:
      return kBell;
    case Instrument::Flute:
      return kFlute;
    case Instrument::Strings:
      return kStrings;
    case Instrument::Horn:
      return kHorn;
    default:
      return kKnock;
  }
}

class Mixer {
 public:
  explicit Mixer(const Score& score)
      : score_(score), left_(size_t(score.seconds * kSampleRate) + 1), right_(left_.size()) {}

  void Play(const Note& note) {
    if (note.instrument == Instrument::Animal) return PlayThroat(note);
    if (note.instrument == Instrument::Rustle || note.instrument == Instrument::Surf) return PlayNoise(note);
    PlayTones(note, TimbreOf(note.instrument));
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
  // Calls next(seconds since the note's start) for each of its samples and lays the result into the mix. What
  // rings beyond the end of a loop is heard at its beginning.
  template <class Next>
  void Lay(const Note& note, float seconds, Next next) {
    const float left = note.gain * std::sqrt(0.5f - note.pan * 0.5f);
    const float right = note.gain * std::sqrt(0.5f + note.pan * 0.5f);
    size_t at = size_t(std::max(0.f, note.start) * kSampleRate);
    const auto count = static_cast<size_t>(seconds * kSampleRate);
    for (size_t i = 0; i < count; ++i, ++at) {
      if (at >= left_.size()) {
        if (!score_.loops) return;
        at -= left_.size();
      }
      const float sample = next(float(i) / kSampleRate);
      left_[at] += sample * left;
      right_[at] += sample * right;
    }
  }

  void PlayTones(const Note& note, const Timbre& timbre) {
    const float whole = note.length + timbre.ring;
    const auto envelope = [&](float t) {
      const float begins = std::min(1.f, t / timbre.attack);
      const float ends = t < note.length ? 1 : std::max(0.f, 1 - (t - note.length) / timbre.ring);
      return begins * ends * ends;
    };
    for (const Tone& tone : timbre.tones) {
      const float pitch = note.pitch * tone.ratio;
      if (pitch > kSampleRate * 0.45f) continue;
      // A point that turns round a circle: far quicker than asking for a sine each time.
      float x = 1, y = 0, turnX = 1, turnY = 0, level = 0, change = 0;
      constexpr int kStep = 64;
      int left = 0;
      float fade = tone.gain;
      const float fading = std::exp(-tone.fade * kStep / kSampleRate);
      Lay(note, whole, [&](float t) {
        if (left-- == 0) {
          left = kStep - 1;
          const float bent = pitch * std::pow(note.bend, std::min(1.f, t / std::max(note.length, 0.01f))) *
                             (1 + timbre.vibrato * std::sin(t * 5.2f * kTurn));
          turnX = std::cos(kTurn * bent / kSampleRate);
          turnY = std::sin(kTurn * bent / kSampleRate);
          const float length = std::sqrt(x * x + y * y);
          x /= length, y /= length;
          const float next = fade * fading * envelope(t + float(kStep) / kSampleRate);
          level = t == 0 ? 0 : fade * envelope(t);
          change = (next - level) / kStep;
          fade *= fading;
        }
        const float turned = x * turnX - y * turnY;
        y = x * turnY + y * turnX;
        x = turned;
        return y * (level += change);
      });
    }
  }

  // Noise through a filter that lets the pitch through.
  void PlayNoise(const Note& note) {
    const bool surf = note.instrument == Instrument::Surf;
    float low = 0, band = 0;
    const float narrow = surf ? 1.2f : 0.7f;
    Lay(note, note.length, [&](float t) {
      const float share = t / note.length;
      const float pitch = note.pitch * std::pow(note.bend, share);
      const float f = 2 * std::sin(kTurn / 2 * std::min(pitch, 9000.f) / kSampleRate);
      const float high = White() - low - narrow * band;
      band += f * high;
      low += f * band;
      const float swell =
          surf ? std::sin(share * kTurn / 2) : std::min(1.f, t / 0.004f) * (1 - share) * (1 - share);
      return band * swell * (surf ? swell : 1);
    });
  }

  // A buzz whose overtones are as loud as the mouth lets them through.
  void PlayThroat(const Note& note) {
    constexpr int kOvertones = 28, kStep = 128;
    const Throat& throat = note.throat;
    float level[kOvertones] = {}, phase = 0, turn = 0, shake = 1;
    int left = 0;
    const auto along = [](const float(&points)[3], float share) {
      return share < 0.5f ? std::lerp(points[0], points[1], share * 2)
                          : std::lerp(points[1], points[2], share * 2 - 1);
    };
    Lay(note, note.length, [&](float t) {
      const float share = t / note.length;
      if (left-- == 0) {
        left = kStep - 1;
        const float wave = throat.tremble > 0 ? std::sin(t * throat.tremble * kTurn) : 0;
        const float pitch =
            note.pitch * std::pow(note.bend, share) * (1 + 0.04f * wave + 0.03f * throat.rough * White());
        turn = pitch / kSampleRate;
        shake = 1 - (throat.tremble > 0 ? 0.35f * (1 + wave) : 0);
        for (int k = 0; k < kOvertones; ++k) {
          const float hz = pitch * float(k + 1);
          const auto resonance = [&](float at, float width) {
            const float off = (hz - at) / width;
            return 1 / (1 + off * off);
          };
          level[k] =
              (resonance(along(throat.low, share), 110) + 0.6f * resonance(along(throat.high, share), 170)) /
              std::sqrt(float(k + 1));
          if (hz > 9000) level[k] = 0;
        }
      }
      phase += turn;
      if (phase > 1) phase -= 1;
      // All overtones from one sine and cosine.
      const float two = 2 * std::cos(phase * kTurn);
      float before = 0, now = std::sin(phase * kTurn), sum = 0;
      for (float loud : level) {
        sum += now * loud;
        const float next = two * now - before;
        before = now;
        now = next;
      }
      const float ends = std::min({1.f, share * 9, (1 - share) * 6});
      return (sum + throat.rough * 0.5f * White()) * ends * shake;
    });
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

  float White() {
    seed_ = seed_ * 1664525 + 1013904223;
    return static_cast<float>(static_cast<int32_t>(seed_)) / 2147483648.f;
  }

  const Score& score_;
  std::vector<float> left_, right_;
  uint32_t seed_ = 1;
};

}  // namespace

std::vector<int16_t> Render(const Score& score) {
  Mixer mixer(score);
  for (const Note& note : score.notes) mixer.Play(note);
  return mixer.Finish();
}

}  // namespace engine
