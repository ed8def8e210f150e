/*
 * Turns samples into loudness in three stages. Add sends each ear's samples through two filters
 * and sums their energy, closing a sum every tenth of a second; Energies averages these tenths
 * over sliding windows; Read picks and averages windows and converts them to LUFS. The filters
 * remember earlier samples, so a meter has to get one sound, in order.
 */
#include "engine/audio/Loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "engine/audio/Score.h"

namespace engine {
namespace {

constexpr int kTenth = kSampleRate / 10;
constexpr double kSilence = -70;

// The floor keeps the logarithm finite: no energy at all gives about -120.7, far below kSilence.
double InLufs(double energy) { return -0.691 + 10 * std::log10(std::max(energy, 1e-12)); }

double Mean(const std::vector<double>& energies) {
  return std::accumulate(energies.begin(), energies.end(), 0.0) /
         double(std::max<size_t>(energies.size(), 1));
}

// Leaves out silence, and whatever is that much quieter than the average.
std::vector<double> Heard(std::vector<double> energies, double quieter) {
  // Silence has to go first, or it would pull down the average that the second limit is taken
  // from. With an average of -20 and `quieter` 10, all below -30 goes.
  std::erase_if(energies, [](double energy) { return InLufs(energy) < kSilence; });
  const double least = InLufs(Mean(energies)) - quieter;
  std::erase_if(energies, [&](double energy) { return InLufs(energy) < least; });
  return energies;
}

}  // namespace

double LoudnessMeter::Filter::operator()(double x) {
  const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
  x2 = x1;
  x1 = x;
  y2 = y1;
  return y1 = y;
}

// The head makes high tones louder, and deep ones are hardly heard. The standard gives both filters for 48
// kHz; these are their shapes at any rate.
LoudnessMeter::LoudnessMeter() {
  const auto turn = [](double hz) { return std::tan(std::numbers::pi * hz / kSampleRate); };
  const double k = turn(1681.974), q = 0.7071752, high = std::pow(10, 3.999844 / 20),
               mid = std::pow(high, 0.4996668);
  const double all = 1 + k / q + k * k;
  // Everything is divided by `all` because Filter takes the factor of the newest output to be 1.
  // This one leaves the deepest tones as they are and raises the highest by 4 dB.
  const Filter head{(high + mid * k / q + k * k) / all, 2 * (k * k - high) / all,
                    (high - mid * k / q + k * k) / all, 2 * (k * k - 1) / all, (1 - k / q + k * k) / all};
  const double low = turn(38.13547), lowQ = 0.5003270, lowAll = 1 + low / lowQ + low * low;
  // 1, -2 and 1 add up to 0, so a constant offset in the samples fades from the measure.
  const Filter bass{1, -2, 1, 2 * (low * low - 1) / lowAll, (1 - low / lowQ + low * low) / lowAll};
  left_ = right_ = {head, bass};
}

void LoudnessMeter::Add(float left, float right) {
  peak_ = std::max({peak_, std::abs(left), std::abs(right)});
  const double a = left_.bass(left_.head(left)), b = right_.bass(right_.head(right));
  energy_ += a * a + b * b;
  if (++count_ < kTenth) return;
  tenths_.push_back(energy_ / kTenth);
  energy_ = 0;
  count_ = 0;
}

std::vector<double> LoudnessMeter::Energies(size_t tenths) const {
  std::vector<double> all = tenths_;
  // The unfinished tenth counts as if silence filled it up. With the padding below there is at
  // least one window, which Read needs for its maximum. Seven tenths give four windows of four.
  all.push_back(energy_ / kTenth);
  all.resize(std::max(all.size(), tenths));  // silence follows what is shorter
  std::vector<double> energies;
  for (size_t i = tenths; i <= all.size(); ++i)
    energies.push_back(std::accumulate(all.begin() + long(i - tenths), all.begin() + long(i), 0.0) /
                       double(tenths));
  return energies;
}

Loudness LoudnessMeter::Read() const {
  const std::vector<double> moments = Energies(4);
  std::vector<double> passages = Heard(Energies(30), 20);
  std::sort(passages.begin(), passages.end());
  // The range leaves out extremes: of 11 sorted passages it compares number 1 with number 9,
  // counted from 0.
  const auto at = [&](double share) {
    return passages.empty() ? 0 : InLufs(passages[size_t(share * double(passages.size() - 1))]);
  };
  return {.peak = 20 * std::log10(std::max(peak_, 1e-6f)),
          .loudest = float(InLufs(*std::max_element(moments.begin(), moments.end()))),
          .whole = float(InLufs(Mean(Heard(moments, 10)))),
          .range = float(at(0.95) - at(0.1))};
}

Loudness MeasureLoudness(std::span<const int16_t> samples) {
  LoudnessMeter meter;
  for (size_t i = 0; i + 1 < samples.size(); i += 2)
    meter.Add(float(samples[i]) / 32768, float(samples[i + 1]) / 32768);
  return meter.Read();
}

}  // namespace engine
