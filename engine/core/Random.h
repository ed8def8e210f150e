// The run's random numbers. It fits the standard library's distributions, std::ranges::shuffle and
// std::ranges::sample; seed() it to see the same run twice.
#pragma once
#include <random>

namespace engine {

class Random : public std::mt19937_64 {
 public:
  Random() : std::mt19937_64(std::random_device{}()) {}
  // low, or any number from there up to, but without, high.
  int Range(int low, int high) {
    return low < high ? std::uniform_int_distribution<int>(low, high - 1)(*this) : low;
  }
};

}  // namespace engine
