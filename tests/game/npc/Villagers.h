// People stroll in front of whatever a test wants to tap. So they are on the island only in tests that ask.
#pragma once

namespace game {

constexpr int kGrace = 1010110;  // who can be hired

// As a base before Farm, or as a variable before the player signs up.
struct WithPeople {
  explicit WithPeople(bool wanted = true) { isWanted = wanted; }
  ~WithPeople() { isWanted = false; }
  static inline bool isWanted = false;
};

}  // namespace game
