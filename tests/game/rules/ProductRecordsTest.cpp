/*
 * Checks how UserProduct moves products from its queue to its output as time passes. At supplies a
 * clock and fixed durations without any help, and Describe turns the slots into short text, so a
 * test can compare a whole row at once. Each slot carries a productId, and the tests follow these
 * names as slots change places.
 */
#include "game/rules/ProductRecords.h"

#include <gtest/gtest.h>

namespace game {
namespace {

constexpr int kPie = 1006, kCake = 1106;  // take 100 and 50 seconds

ProductPace At(int64_t now) {
  return {.now = now,
          .timeOf = [](int itemId) { return itemId == kPie ? 100 : 50; },
          .finishes = [](const ProductSlot& slot) { return slot.finishTime; }};
}

// A slot reads as item, "!" if complete, finish time and name, so "pie!100:20 " is a finished pie
// named 20. An item other than the two known here shows as "-".
std::string Describe(const std::vector<ProductSlot>& slots) {
  std::string text;
  for (const ProductSlot& slot : slots)
    text += fmt::format("{}{}{}:{} ",
                        slot.itemId == kPie    ? "pie"
                        : slot.itemId == kCake ? "cake"
                                               : "-",
                        slot.state == SlotStatus::Complete ? "!" : "", slot.finishTime, slot.productId);
  return text;
}

// Output slots are named from 10 and queue slots from 20, so a name tells where it started.
UserProduct Factory() {
  UserProduct factory;
  for (int i = 0; i < 2; ++i) factory.output.push_back({.slotId = i, .productId = 10 + i});
  for (int i = 0; i < 3; ++i) factory.queue.push_back({.slotId = i, .productId = 20 + i});
  return factory;
}

TEST(ProductRecordsTest, AFactoryWorksOffItsQueue) {
  UserProduct factory = Factory();
  ASSERT_TRUE(factory.Queue(kPie, At(0)));
  ASSERT_TRUE(factory.Queue(kCake, At(10)));
  EXPECT_EQ(Describe(factory.queue), "pie100:20 cake0:21 -0:22 ");
  EXPECT_FALSE(factory.Advance(At(99)));

  // The product takes its name along. The next one has begun in time, though nobody looked.
  EXPECT_TRUE(factory.Advance(At(120)));
  EXPECT_EQ(Describe(factory.output), "pie!100:20 -0:11 ");
  // The cake began when the pie ended, so it is due at 100 + 50 = 150 and not at 120 + 50. The
  // output slot's old name, 10, moves to the end of the queue in exchange for 20, which keeps the
  // names distinct.
  EXPECT_EQ(Describe(factory.queue), "cake150:21 -0:22 -0:10 ");
}

TEST(ProductRecordsTest, NothingIsBegunWithoutAPlaceForIt) {
  UserProduct factory = Factory();
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(factory.Queue(kPie, At(0)));
  EXPECT_FALSE(factory.Queue(kPie, At(0))) << "the queue is full";
  factory.Advance(At(1000));
  EXPECT_EQ(Describe(factory.output), "pie!100:20 pie!200:21 ");
  // Both output slots are full, so the third pie can't start at 200. While it is held up its end
  // is reckoned from the present: 1000 + 100 = 1100.
  EXPECT_EQ(factory.queue.front().finishTime, 1100) << "the whole time is left once a slot is free";
  factory.output[0].Clear();
  EXPECT_FALSE(factory.Advance(At(1099)));
  EXPECT_TRUE(factory.Advance(At(1100)));
}

TEST(ProductRecordsTest, AProductGetsTheNameThatTheOtherSideGaveIt) {
  UserProduct factory = Factory();
  ASSERT_TRUE(factory.Queue(kPie, At(0), 22));
  ASSERT_TRUE(factory.Queue(kCake, At(0), 11));
  // A requested name is swapped with the slot that holds it. The pie takes 22 and leaves 20 to the
  // last queue slot; the cake takes 11 from the output and leaves 21 there.
  EXPECT_EQ(Describe(factory.queue), "pie100:22 cake0:11 -0:20 ");
  EXPECT_EQ(Describe(factory.output), "-0:10 -0:21 ");
  EXPECT_FALSE(factory.Queue(kCake, At(0), 22)) << "it is taken";
  // No slot holds 99, so there is nothing to swap with. The queue still has a free slot, so
  // fullness isn't the reason.
  EXPECT_FALSE(factory.Queue(kCake, At(0), 99));
}

TEST(ProductRecordsTest, ThePlayerPaysToFinishAtOnce) {
  UserProduct factory = Factory();
  factory.Queue(kPie, At(0));
  factory.Queue(kCake, At(0));
  factory.Finish(20, At(30));
  // The next product starts at the moment of payment, 30 + 50 = 80. Name 20 stays in the queue on
  // an emptied slot instead of going to the output.
  EXPECT_EQ(Describe(factory.queue), "cake80:21 -0:22 -0:20 ");

  UserProduct pen;
  for (int i = 0; i < 2; ++i) pen.output.push_back({.slotId = i, .productId = 10 + i});
  ASSERT_TRUE(pen.Make(1, kCake, At(0)));
  EXPECT_FALSE(pen.Make(1, kCake, At(0))) << "it is taken";
  pen.Finish(11, At(30));
  // Without a queue the product stays in its slot, marked complete and with its finish time set to
  // 0.
  EXPECT_EQ(Describe(pen.output), "-0:10 cake!0:11 ");
}

}  // namespace
}  // namespace game
