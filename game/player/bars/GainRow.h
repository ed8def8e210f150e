// What the player has just gained, told in one row beside the place where it comes out: each thing's picture,
// and how many. While more follows, as in a long harvest, the numbers count up, and each keeps its place in
// the row; another crop takes that of the one before. The row hides neither the basket nor the crops that are
// next.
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

  int itemId = 0;
  int turn = 0;  // the higher, the later it was counted
};

class GainRow : public View {
 public:
  // That comes out at a place of the window.
  static void Add(const Gain& gain, Vec2 place);
  void LateUpdate() override;

 private:
  void MakeRoom();

  std::map<int, int> gained_;  // by item
  int turns_ = 0;
  Vec2 work_{0};                // where things come out
  std::optional<Vec2> hand_;    // the finger that goes on, or the same; none while the row may have grown
  bool isOfStroke_ = false;     // the finger goes on
  double came_ = 0, goes_ = 0;  // to its place, and away
};

}  // namespace game
