/*
 * Tries list lookups at and past both ends, then random draws with and without a condition.
 */
#include <set>

#include "game/base/kits/CollectionKit.h"

using namespace game;

TEST(CollectionKit, ReachesNoFurtherThanTheList) {
  const std::vector<int> list = {4, 5, 6}, none;
  // At 3, one past the end, byIndex falls back to 0 while nearest takes the last value, 6.
  const struct {
    int index;
    bool safe;
    int byIndex, nearest;
  } cases[] = {{-1, false, 0, 4}, {0, true, 4, 4}, {2, true, 6, 6}, {3, false, 0, 6}};
  for (const auto& c : cases) {
    EXPECT_EQ(CollectionKit::IsSafeRange(list, c.index), c.safe);
    EXPECT_EQ(CollectionKit::GetElementByIndex(list, c.index), c.byIndex);
    EXPECT_EQ(CollectionKit::GetElementSafe(list, c.index), c.nearest);
    EXPECT_EQ(CollectionKit::GetElementSafe(none, c.index), 0);
  }
}

TEST(CollectionKit, DrawsFromWhatFits) {
  engine::Run run;
  const std::vector<int> list = {1, 2, 3, 4};
  std::set<int> drawn, even;
  // If each value is equally likely, 200 rounds miss one of the four with a chance below 1e-24, so
  // the sets come out whole.
  for (int i = 0; i < 200; ++i) {
    drawn.insert(CollectionKit::GetRandomValue(list));
    even.insert(CollectionKit::GetRandomValue(list, [](int n) { return n % 2 == 0; }));
  }
  EXPECT_EQ(drawn, (std::set{1, 2, 3, 4}));
  EXPECT_EQ(even, (std::set{2, 4}));
  EXPECT_EQ(CollectionKit::GetRandomValue(list, [](int n) { return n > 4; }), 0);
  EXPECT_THROW(CollectionKit::GetRandomValue(std::vector<int>()), std::out_of_range);
}
