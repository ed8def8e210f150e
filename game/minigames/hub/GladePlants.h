// What grows round the grounds of the small games, so that they lie in the same land.
#pragma once
#include <string_view>

namespace game {

struct GladePlants {
  static constexpr std::string_view kTall[] = {"tree", "birch", "tree", "blossom_tree", "pine"};
  // Hide nobody.
  static constexpr std::string_view kLow[] = {"flowers",       "bush",  "pink_flowers", "grass",
                                              "lilac_flowers", "grass", "flower_bush",  "rock",
                                              "flowers",       "grass", "pebbles"};
};

}  // namespace game
