// What the player has just gained, told at the right edge of the screen, where neither the island's buttons
// nor any window has anything: each thing's picture, and how many. While more follows, as in a long harvest,
// the numbers count up, and each keeps its place.
#pragma once
#include <map>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

struct Gain;

class GainTotal : public View {
 public:
  Part<Image> icon;
  Part<Text> amount;
  FIELDS(icon, amount)

  int number = 0;
};

class GainRow : public View {
 public:
  Part<Object> totals;
  FIELDS(totals)

  static void Add(const Gain& gain);
  void LateUpdate() override;

 private:
  std::map<int, GainTotal*> gained_;  // by item
  bool isOfStroke_ = false;           // the finger goes on
  double came_ = 0, goes_ = 0;        // to its place, and away
};

}  // namespace game
