// What plays the notes of a score: each voice gives the sample for each moment since the note's start, one
// after the other. What changes slowly is reckoned anew only once in a while.
#pragma once
#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/audio/Score.h"

namespace engine {

inline constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// An instrument is a sum of pure tones, each dying away at its own speed.
struct Tone {
  float ratio, gain, fade;  // of the pitch; a second makes it e^-fade as loud
};
struct Timbre {
  float attack, ring;  // seconds: until it is there, and how long it goes on after its length
  float vibrato;
  std::vector<Tone> tones;
};

// Of an instrument that is made of tones.
inline const Timbre& TimbreOf(Instrument instrument) {
  static const Timbre kTimbres[] = {
      // From the harp to the knock, in the order of the instruments.
      {0.004f, 1.2f, 0, {{1, 1, 2.6f}, {2, 0.45f, 4}, {3, 0.22f, 6}, {4, 0.12f, 9}}},
      {0.003f, 0.5f, 0, {{1, 1, 5.5f}, {3.98f, 0.22f, 20}, {9.9f, 0.05f, 45}}},
      {0.002f, 1.2f, 0, {{1, 1, 3}, {2.76f, 0.4f, 4.5f}, {5.4f, 0.2f, 8}, {8.93f, 0.08f, 14}}},
      {0.05f, 0.12f, 0.006f, {{1, 1, 0.2f}, {2, 0.16f, 0.3f}, {3, 0.06f, 0.4f}}},
      {0.7f, 1, 0, {{1, 0.5f, 0}, {1.004f, 0.5f, 0}, {2, 0.24f, 0}, {2.006f, 0.16f, 0}, {3, 0.08f, 0}}},
      {0.02f, 0.12f, 0.003f, {{1, 1, 1}, {2, 0.7f, 1.4f}, {3, 0.42f, 2}, {4, 0.22f, 3}, {5, 0.1f, 4}}},
      {0.001f, 0.12f, 0, {{1, 1, 32}, {2.31f, 0.5f, 50}, {4.1f, 0.2f, 80}}}};
  static_assert(std::size(kTimbres) == size_t(Instrument::Rustle), "the others have voices of their own");
  return kTimbres[size_t(instrument)];
}

// From -1 to 1, the same each time.
class Noise {
 public:
  float operator()() {
    seed_ = seed_ * 1664525 + 1013904223;
    return static_cast<float>(static_cast<int32_t>(seed_)) / 2147483648.f;
  }

 private:
  uint32_t seed_ = 1;
};

// A tone of an instrument is a point that turns round a circle: far quicker than asking for a sine each time.
class ToneVoice {
 public:
  ToneVoice(const Note& note, const Timbre& timbre, const Tone& tone)
      : note_(note),
        timbre_(timbre),
        pitch_(note.pitch * tone.ratio),
        fade_(tone.gain),
        fading_(std::exp(-tone.fade * kStep / kSampleRate)) {}

  float operator()(float t) {
    if (left_-- == 0) Steer(t);
    const float turned = x_ * turnX_ - y_ * turnY_;
    y_ = x_ * turnY_ + y_ * turnX_;
    x_ = turned;
    return y_ * (level_ += change_);
  }

 private:
  static constexpr int kStep = 64;

  void Steer(float t) {
    left_ = kStep - 1;
    const float bent = pitch_ * std::pow(note_.bend, std::min(1.f, t / std::max(note_.length, 0.01f))) *
                       (1 + timbre_.vibrato * std::sin(t * 5.2f * kTurn));
    turnX_ = std::cos(kTurn * bent / kSampleRate);
    turnY_ = std::sin(kTurn * bent / kSampleRate);
    const float length = std::sqrt(x_ * x_ + y_ * y_);
    x_ /= length;
    y_ /= length;
    const float next = fade_ * fading_ * Envelope(t + float(kStep) / kSampleRate);
    level_ = t == 0 ? 0 : fade_ * Envelope(t);
    change_ = (next - level_) / kStep;
    fade_ *= fading_;
  }
  float Envelope(float t) const {
    const float begins = std::min(1.f, t / timbre_.attack);
    const float ends = t < note_.length ? 1 : std::max(0.f, 1 - (t - note_.length) / timbre_.ring);
    return begins * ends * ends;
  }

  const Note& note_;
  const Timbre& timbre_;
  const float pitch_;
  float fade_;
  const float fading_;
  float x_ = 1, y_ = 0, turnX_ = 1, turnY_ = 0, level_ = 0, change_ = 0;
  int left_ = 0;
};

// A buzz whose overtones are as loud as the mouth lets them through.
class ThroatVoice {
 public:
  ThroatVoice(const Note& note, Noise& noise) : note_(note), throat_(note.throat), noise_(noise) {}

  float operator()(float t) {
    const float share = t / note_.length;
    if (left_-- == 0) Steer(t, share);
    phase_ += turn_;
    if (phase_ > 1) phase_ -= 1;
    const float ends = std::min({1.f, share * 9, (1 - share) * 6});
    return (Buzz() + throat_.rough * Breath()) * ends * shake_;
  }

 private:
  static constexpr int kOvertones = 28, kStep = 128;

  void Steer(float t, float share) {
    left_ = kStep - 1;
    const float wave = throat_.tremble > 0 ? std::sin(t * throat_.tremble * kTurn) : 0;
    const float pitch =
        note_.pitch * std::pow(note_.bend, share) * (1 + 0.04f * wave + 0.03f * throat_.rough * noise_());
    turn_ = pitch / kSampleRate;
    shake_ = 1 - (throat_.tremble > 0 ? 0.35f * (1 + wave) : 0);
    for (int k = 0; k < kOvertones; ++k)
      level_[k] = Loudness(pitch * float(k + 1), share) / std::sqrt(float(k + 1));
  }
  float Loudness(float hz, float share) const {
    if (hz > 9000) return 0;
    const auto along = [share](const float(&points)[3]) {
      return share < 0.5f ? std::lerp(points[0], points[1], share * 2)
                          : std::lerp(points[1], points[2], share * 2 - 1);
    };
    const auto resonance = [hz](float at, float width) {
      const float off = (hz - at) / width;
      return 1 / (1 + off * off);
    };
    return resonance(along(throat_.low), 110) + 0.6f * resonance(along(throat_.high), 170);
  }
  // Noise as a mouth lets it out: without what is higher than any voice.
  float Breath() {
    soft_ += (noise_() - soft_) * 0.3f;
    softer_ += (soft_ - softer_) * 0.3f;
    return softer_;
  }
  // All overtones from one sine and cosine.
  float Buzz() const {
    const float two = 2 * std::cos(phase_ * kTurn);
    float before = 0, now = std::sin(phase_ * kTurn), sum = 0;
    for (const float loud : level_) {
      sum += now * loud;
      const float next = two * now - before;
      before = now;
      now = next;
    }
    return sum;
  }

  const Note& note_;
  const Throat& throat_;
  Noise& noise_;
  float level_[kOvertones] = {}, phase_ = 0, turn_ = 0, shake_ = 1;
  float soft_ = 0, softer_ = 0;
  int left_ = 0;
};

// Noise through a filter that lets the pitch through.
class NoiseVoice {
 public:
  NoiseVoice(const Note& note, Noise& noise) : note_(note), noise_(noise) {}

  float operator()(float t) {
    const bool surf = note_.instrument == Instrument::Surf;
    const float share = t / note_.length, narrow = surf ? 1.2f : 0.7f;
    const float pitch = note_.pitch * std::pow(note_.bend, share);
    const float f = 2 * std::sin(kTurn / 2 * std::min(pitch, 9000.f) / kSampleRate);
    const float high = noise_() - low_ - narrow * band_;
    band_ += f * high;
    low_ += f * band_;
    const float swell =
        surf ? std::sin(share * kTurn / 2) : std::min(1.f, t / 0.004f) * (1 - share) * (1 - share);
    return band_ * swell * (surf ? swell : 1);
  }

 private:
  const Note& note_;
  Noise& noise_;
  float low_ = 0, band_ = 0;
};

}  // namespace engine
