/*
 * Checks that a draft's count and total price stay inside what the player owns, what one listing
 * may hold and the price limits per piece, by pressing the add and subtract steps on a fresh draft
 * and reading both numbers.
 */
#include "game/orders/ListingDraft.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using Steps = std::vector<void (ListingDraft::*)()>;
constexpr auto kMore = &ListingDraft::GoodCountAdd, kFewer = &ListingDraft::GoodCountSub,
               kDearer = &ListingDraft::GoodPriceAdd, kCheaper = &ListingDraft::GoodPriceSub;

TEST(ListingDraftTest, CountAndPriceFitEachOtherAndTheMarket) {
  struct Case {
    const char* what;
    ListingDraft::Terms terms;
    Steps steps;
    int count, price;
  };
  const ListingPrice ten{10, 50, 150};
  // Counts start at half the stock rounded up: 7 gives 4, while 30 gives 15, cut to 10. The 9 in
  // the fourth case fits 130% of 3 rounded down for one piece, 3, then taken three times.
  for (const Case& c : {
           Case{"half of what there is", {7, 10, 100, ten}, {}, 4, 40},
           Case{"as many as may be sold at once", {30, 10, 100, ten}, {kMore}, 10, 100},
           Case{"the only one", {1, 10, 100, ten}, {kFewer, kMore}, 1, 10},
           Case{"the highest price from the start", {5, 10, 130, {3, 70, 130}}, {}, 3, 9},
           Case{"a default beyond that", {5, 10, 200, ten}, {}, 3, 45},
           Case{"the highest price", {7, 10, 100, ten}, Steps(50, kDearer), 4, 60},
           Case{"the lowest price", {7, 10, 100, ten}, Steps(50, kCheaper), 4, 20},
           Case{"a coin at least", {1, 10, 100, {1, 50, 200}}, {kCheaper}, 1, 1},
           Case{"nothing", {0, 10, 100, ten}, {kMore, kDearer, kFewer, kCheaper}, 0, 0},
       }) {
    SCOPED_TRACE(c.what);
    ListingDraft draft(c.terms);
    for (const auto step : c.steps) (draft.*step)();
    EXPECT_EQ(draft.Count(), c.count);
    EXPECT_EQ(draft.Price(), c.price);
  }
}

TEST(ListingDraftTest, ADearListingStaysDearWhenItGrows) {
  ListingDraft draft({6, 10, 100, {10, 50, 150}});
  while (draft.CanGoodPriceAdd()) draft.GoodPriceAdd();
  // Three pieces at 15 each.
  ASSERT_EQ(draft.Price(), 45);
  draft.GoodCountAdd();
  // Four at 15: the price per piece is kept, not the total.
  EXPECT_EQ(draft.Price(), 60);
}

}  // namespace
}  // namespace game
