// The tile-match game: the level that a player has reached, their stars and props.

#include "engine/core/Numbers.h"
#include "game/rules/ItemIds.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/PlayData.h"

namespace server {
namespace {

using game::ItemConf;
using game::NetWorkErrorCode;

constexpr int kOneMorePlace = 1, kPriceOfPlace = 50;
constexpr const char *kMatchLevel = "1", *kStars = "2";
constexpr int kMostStars = 3;  // in a level

struct Prop {
  int item;      // its key, too
  int taughtAt;  // the level that gives some to try
};
constexpr int kToTry = 2;
constexpr Prop kProps[] = {{1020208, 6}, {1010208, 10}, {1040208, 15}, {1030208, 20}};

int Number(const std::string& text) {
  const std::optional<int> number = engine::ParseNumber<int>(text);
  if (!number) throw Refusal{NetWorkErrorCode::ParamError, "the game counts in whole numbers"};
  return *number;
}

int WinMatch(Player&, int stars) { return std::min(stars, kMostStars); }

// Props are used up one by one, and given only where they are taught.
bool AcceptMatch(Player& player, const PlayChange& change) {
  const int before = change.before.empty() ? 0 : Number(change.before), after = Number(change.after);
  const int more = after - before;
  for (const Prop& prop : kProps) {
    if (change.key != std::to_string(prop.item)) continue;
    if (more == -1 || (after == kToTry && PlayNumber(player, kTileMatch, kMatchLevel) == prop.taughtAt))
      return true;
  }
  throw Refusal{NetWorkErrorCode::ParamError, "that can't come from a match"};
}

void BuyPlace(Player& player, int exchangeId) {
  if (exchangeId != kOneMorePlace)
    throw Refusal{NetWorkErrorCode::ParamError, "there is no such thing to buy"};
  PayItems(player, {{game::kCoinKey, kPriceOfPlace}});
}

std::vector<ItemConf> GiveProp(Player& player, ItemConf prop) {
  const std::string key = std::to_string(prop.id);
  SetPlayValue(player, kTileMatch, key, std::to_string(PlayNumber(player, kTileMatch, key) + prop.num));
  return {};
}

}  // namespace

FEATURE(TileMatch) {
  PlayGame match{
      .id = kTileMatch, .first = {{kMatchLevel, "1"}, {kStars, "0"}}, .points = kStars, .level = kMatchLevel};
  match.win = WinMatch;
  match.accept = AcceptMatch;
  match.exchange = BuyPlace;
  for (const Prop& prop : kProps) {
    match.first[std::to_string(prop.item)] = std::to_string(kToTry);
    on.Reward(prop.item, GiveProp);
  }
  AddPlayGame(game, match);
}

}  // namespace server
