// The first island of the expedition, and places on it.
#pragma once

namespace game {

constexpr int kIsland = 1, kFirstTree = 4, kPier = 12;

}  // namespace game
