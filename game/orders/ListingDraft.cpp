/*
 * Keeps the count and the total price of an offer fitted to each other: a new count is priced from
 * unitPrice_, and a new price sets unitPrice_ again.
 */
#include "game/orders/ListingDraft.h"

#include "game/protocol/Bounds.h"

namespace game {

// Half of what is held, rounded up, and no more than terms.most: with a most of 10, 7 held give 4,
// and 25 give 10.
ListingDraft::ListingDraft(const Terms& terms)
    : terms_(terms), count_(terms.held > 2 * terms.most ? terms.most : (terms.held + 1) / 2) {
  unitPrice_ = int(std::min<int64_t>(kMostCount, int64_t{terms.prices.value} * terms.defaultPercent / 100));
  ShowCount(count_);
}

void ListingDraft::ShowCount(int count) {
  count_ = count;
  const auto price = int(std::min<int64_t>(int64_t{unitPrice_} * count, terms_.prices.Highest(count)));
  price_ = count > 0 ? std::max(price, terms_.prices.Lowest(count)) : 0;
}

void ListingDraft::GoodCountAdd() {
  if (CanGoodCountAdd()) ShowCount(count_ + 1);
}
void ListingDraft::GoodCountSub() {
  if (CanGoodCountSub()) ShowCount(count_ - 1);
}
void ListingDraft::GoodPriceAdd() {
  // The division rounds down: a total raised to 10 for 3 pieces leaves 3 each, so a fourth piece
  // then makes 12, if the market's bounds allow it.
  if (CanGoodPriceAdd()) unitPrice_ = ++price_ / count_;
}
void ListingDraft::GoodPriceSub() {
  if (CanGoodPriceSub()) unitPrice_ = std::max(1, --price_ / count_);
}

}  // namespace game
