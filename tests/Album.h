// Pictures of what a test sees, for people to look at:
//
//   ALBUM=/tmp/pictures ./test --gtest_filter='FarmTest*'
//
// Without that variable nothing is drawn.
#pragma once
#include <string_view>

struct Album {
  // Make it before the game starts.
  Album();
  static void Add(std::string_view name);
};
