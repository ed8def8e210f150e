// How often something may be done: so many times at once, and then once more each so many seconds.
//
//   constexpr Allowance kWins{.atOnce = 10, .seconds = 15};
//   if (!player.Edit<GamesPlayed>().wins.Take(kWins)) throw Refusal{…};
#pragma once
#include <algorithm>
#include <map>

#include "engine/core/Fields.h"
#include "server/Realm.h"

namespace server {

struct Allowance {
  int atOnce;
  double seconds;
};

// What somebody has used of an allowance.
struct Used {
  double until = 0;  // by then the whole allowance is there again
  FIELDS(until)

  // False when nothing is left.
  bool Take(const Allowance& allowance) {
    const auto now = double(Now());  // what was done at leisure may arrive at once
    const double allUsed = now + allowance.atOnce * allowance.seconds;
    const double from = until > allUsed ? now : std::max(until, now);  // beyond that, the clock was ahead
    if (from + allowance.seconds > allUsed) return false;
    until = from + allowance.seconds;
    return true;
  }
};

// What each of many has used, while the server runs.
template <class Key>
class Meter {
 public:
  bool Take(const Key& key, const Allowance& allowance) {
    constexpr size_t kMany = 100'000;
    if (all_.size() > kMany)
      std::erase_if(all_, [](const auto& one) { return one.second.until <= ClockTime(); });
    return all_[key].Take(allowance);
  }

 private:
  std::map<Key, Used> all_;
};

}  // namespace server
