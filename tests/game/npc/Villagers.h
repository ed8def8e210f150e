// Whether people stroll on the islands of tests. They would get in front of whatever a test wants to tap, so
// they are only there in tests that ask for them.
#pragma once

namespace game {

constexpr int kGrace = 1010110;  // who can be hired
constexpr int kCarrot = 606;     // her first crop

// To be used as a base class before Farm, or as a variable before the player signs up.
struct WithPeople {
  explicit WithPeople(bool wanted = true) { isWanted = wanted; }
  ~WithPeople() { isWanted = false; }
  static inline bool isWanted = false;
};

}  // namespace game
