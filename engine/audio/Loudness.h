// How loud people hear a sound, measured as ITU-R BS.1770 says. In LUFS: 0 is about as loud as samples can
// be, and 10 more sound twice as loud.
//
//   LoudnessMeter meter;
//   for (…) meter.Add(left, right);
//   const Loudness loudness = meter.Read();
#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

struct Loudness {
  float peak;     // its highest sample, in decibels: 0 is full scale
  float loudest;  // its loudest 0.4 seconds
  float whole;    // all of it, but for its silences
  float range;    // from its quiet to its loud passages
};

class LoudnessMeter {
 public:
  LoudnessMeter();

  // Samples from -1 to 1, kSampleRate times a second.
  void Add(float left, float right);
  Loudness Read() const;

 private:
  struct Filter {
    double b0, b1, b2, a1, a2;
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double operator()(double x);
  };
  struct Ear {
    Filter head, bass;
  };

  // The mean energy of so many tenths of a second, at each tenth.
  std::vector<double> Energies(size_t tenths) const;

  Ear left_, right_;
  float peak_ = 0;
  double energy_ = 0;  // of the tenth of a second that is under way
  int count_ = 0;
  std::vector<double> tenths_;
};

// Left and right in turn.
Loudness MeasureLoudness(std::span<const int16_t> samples);

}  // namespace engine
