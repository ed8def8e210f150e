// What game and server call the things of the shop.
#pragma once
#include <string>
#include <string_view>

namespace game {

// How a pack is paid: with money, with one of the game's currencies, or so and it is the season pass.
enum class GiftPayType { Sku = 1, Gem, Bp };
enum class ChestId { FirstChest, FreeChest, PaidChest };
constexpr int kManyChests = 5;  // are opened at once, or one

// Keys in the catalogue. A chest's entry there only tells its price and its limit.
constexpr std::string_view kNewcomerPack = "new_0", kPassPack = "pass";
inline std::string ChestKey(ChestId chest) { return "chest_" + std::to_string(int(chest)); }

// The item that is a worker's card.
constexpr int CardOfWorker(int npcId) { return npcId - 1; }

constexpr int kMostStars = 5;
constexpr int kLongestFeedback = 500;  // characters

}  // namespace game
