#include "game/orders/ListingDraft.h"

#include "game/protocol/Bounds.h"

namespace game {

ListingDraft::ListingDraft(const Terms& terms)
    : terms_(terms), count_(terms.held > 2 * terms.most ? terms.most : (terms.held + 1) / 2) {
  unitPrice_ = int(std::min<int64_t>(kMostCount, int64_t{terms.prices.value} * terms.defaultPercent / 100));
  price_ = count_ * unitPrice_;
  // A default beyond what is allowed comes closer to it with each step.
  GoodCountSub();
  GoodCountAdd();
  FitPrice();
}

void ListingDraft::GoodCountAdd() {
  if (!CanGoodCountAdd()) return;
  price_ = unitPrice_ * ++count_;
  FitPrice();
}
void ListingDraft::GoodCountSub() {
  if (!CanGoodCountSub()) return;
  price_ = std::min(unitPrice_ * --count_, price_);
  FitPrice();
}
void ListingDraft::GoodPriceAdd() {
  if (CanGoodPriceAdd()) unitPrice_ = ++price_ / count_;
}
void ListingDraft::GoodPriceSub() {
  if (CanGoodPriceSub()) unitPrice_ = std::max(1, --price_ / count_);
}

}  // namespace game
