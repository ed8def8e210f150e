/*
 * Guard returns true if nothing was thrown; otherwise false, after telling type and message,
 * though a cancellation is not told.
 */
#include "engine/core/Failure.h"

using namespace engine;

TEST(Failure, GuardTellsTypeAndMessageButNoCancellation) {
  std::string told;
  const auto tell = [&](const Failure& failure) { told += fmt::format("[{}]", failure); };
  EXPECT_TRUE(Guard([] {}, tell));
  EXPECT_FALSE(Guard([] { throw std::out_of_range("no purse"); }, tell));
  EXPECT_FALSE(Guard([] { throw Cancelled(); }, tell));
  EXPECT_FALSE(Guard([] { throw 5; }, tell));
  EXPECT_EQ(told, "[std::out_of_range: no purse][int: no text]");
}
