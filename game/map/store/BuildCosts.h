// A building's price in a line: up to two items, in red where the player has too little.
#pragma once
#include <array>
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

class BuildCosts : public View {
 public:
  std::array<Part<Image>, 2> costIcon;
  std::array<Part<Text>, 2> costNumber;
  FIELDS(costIcon, costNumber)

  // `toPay` is false for the price of something that can't be bought anyway.
  void Show(const std::vector<ItemConf>& costs, bool toPay = true);
  // In place of a price: so many wait in the player's store.
  void ShowStored(int count);

  // "Glass 0/2, Bricks 3/3": what is asked for only when the building's time is over.
  static Phrase ToFinish(int unitId);

  // A number as it is written when the player has less than that.
  static Phrase Short(Phrase number) { return Phrase::Colored("#D13803", std::move(number)); }
};

}  // namespace game
