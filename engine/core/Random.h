// The run's random numbers. It fits the standard library's distributions, std::ranges::shuffle and
// std::ranges::sample; seed() it to see the same run twice.
#pragma once
#include <random>
#include <span>

namespace engine {

class Random : public std::mt19937_64 {
 public:
  Random() : std::mt19937_64(std::random_device{}()) {}
  // low, or any number from there up to, but without, high.
  int Range(int low, int high) {
    return low < high ? std::uniform_int_distribution<int>(low, high - 1)(*this) : low;
  }
  // An index into the weights, each as probable as it weighs. 0 when nothing weighs anything.
  int Weighted(std::span<const int> weights) {
    int sum = 0;
    for (int weight : weights) sum += weight;
    int left = Range(0, sum);
    for (size_t i = 0; i < weights.size(); ++i) {
      if ((left -= weights[i]) < 0) return static_cast<int>(i);
    }
    return 0;
  }
};

}  // namespace engine
