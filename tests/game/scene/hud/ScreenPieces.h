// What can be seen of the home screen, piece by piece, and what lies in the way of it.
#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/scene/Object.h"

namespace game {

struct Piece {
  const Object* part;  // a button with its signs, a counter, a bubble
  std::string name;
  Rect place;
  bool isText;
};

// The pieces of the home screen's buttons and counters.
std::vector<Piece> HomePieces();

// Each bubble that lies over a button, a counter or another bubble, and each hand over words; empty when the
// view is clear.
std::set<std::string> InTheWay();

// Each lesson's hand that hides words of its target's screen, or whose finger misses the target.
std::set<std::string> HandsInTheWay();

// Each button that a lesson makes swell so far that it lies over the next one.
std::set<std::string> PulsesInTheWay();

}  // namespace game
