// Random numbers that nobody can foresee, however many they have seen: the system's secure source gives them.
// seed() one to see the same run twice. It fits the standard library's distributions, std::ranges::shuffle
// and std::ranges::sample.
#pragma once
#include <optional>
#include <random>
#include <span>
#include <vector>

namespace engine {

class Random {
 public:
  using result_type = uint64_t;
  static constexpr result_type min() { return 0; }
  static constexpr result_type max() { return UINT64_MAX; }

  result_type operator()() { return repeatable_ ? (*repeatable_)() : FromSystem(); }
  // From here on the numbers follow from that seed, and can be read off.
  void seed(result_type seed) { repeatable_.emplace(seed); }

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

 private:
  result_type FromSystem();

  std::optional<std::mt19937_64> repeatable_;
  std::vector<result_type> ahead_;  // asking the system for one number costs as much as for many
};

}  // namespace engine
