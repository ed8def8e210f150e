// A state that lasts for as long as anybody asks for it: a camera that stays, input that is blocked. Unlike
// with a switch, nobody can undo what another still needs, and nobody can forget to give it back.
//
//   Holds locked;                        // in the class that has the state; it asks `if (locked)`
//   subscriptions_ += locked.Take();     // in the one that needs it: until it ends
#pragma once
#include <algorithm>

#include "engine/core/Signal.h"

namespace engine {

// A hold ends as a subscription does: with its owner, or by End(). What is copied keeps it in
// `Subscriptions`.
using Hold = Subscription;

class Holds {
 public:
  Holds() = default;
  Holds(const Holds&) {}  // nobody holds a copy yet
  Holds& operator=(const Holds&) { return *this; }

  Hold Take() {
    std::erase_if(taken_, [](const auto& active) { return !*active; });
    return Hold(taken_.emplace_back(std::make_shared<bool>(true)));
  }
  // Somebody holds it.
  explicit operator bool() const {
    return std::any_of(taken_.begin(), taken_.end(), [](const auto& active) { return *active; });
  }

 private:
  std::vector<std::shared_ptr<bool>> taken_;
};

}  // namespace engine
