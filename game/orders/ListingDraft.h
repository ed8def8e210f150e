// What the player is about to offer at their stall: how many, and what all of them together cost. They go up
// and down one at a time, within what the market allows, and each is fitted to the other.
#pragma once
#include "game/rules/ListingPrice.h"

namespace game {

class ListingDraft {
 public:
  struct Terms {
    int held = 0;            // that the player has
    int most = 0;            // that may be offered at once
    int defaultPercent = 0;  // of their value
    ListingPrice prices;
  };

  ListingDraft() = default;  // of nothing
  explicit ListingDraft(const Terms& terms);

  int Count() const { return count_; }
  int Price() const { return price_; }
  bool CanGoodCountAdd() const { return count_ < terms_.held && count_ < terms_.most; }
  bool CanGoodCountSub() const { return count_ >= 2; }
  bool CanGoodPriceAdd() const { return price_ < terms_.prices.Highest(count_); }
  bool CanGoodPriceSub() const { return count_ > 0 && terms_.prices.Lowest(count_) < price_; }

  // Each does nothing when it can't.
  void GoodCountAdd();
  void GoodCountSub();
  void GoodPriceAdd();
  void GoodPriceSub();

 private:
  // So many, for as much as each of them has cost so far.
  void ShowCount(int count);

  Terms terms_;
  int count_ = 0, price_ = 0;
  int unitPrice_ = 0;  // from which the price follows when the count changes
};

}  // namespace game
