// Asks each player once what they think of the game, and keeps what they say.
#include "game/rules/ItemIds.h"
#include "game/rules/ShopRules.h"
#include "server/features/Features.h"
#include "server/features/Shop.h"

namespace server {
namespace {

constexpr int kAskedAtLevel = 10;
constexpr size_t kBytesOfACharacter = 4;  // at most

// Asks at the first gain of a level that finds the player at ten or above, so one who jumps from 9
// to 11 is asked too. While player.game is empty the flag stays unset, and a later level asks
// instead.
void AskAtMilestone(Player& player, DeedList deeds) {
  if (CountDeeds(deeds, {Verb::Earned, game::kLevelKey}) == 0 || player.Get<Rating>().wasAsked ||
      CountItem(player, game::kLevelKey) < kAskedAtLevel || !player.game)
    return;
  player.Edit<Rating>().wasAsked = true;
  player.Push("game.rate.guide", ws::PushRateGuide());
}

void Rate(Player& player, const ws::RateInfo& request) {
  // Text is measured in bytes here: a limit of 100 characters would let 400 bytes pass.
  if (request.ratescore() < 0 || request.ratescore() > game::kMostStars ||
      request.ratecontent().size() > game::kLongestFeedback * kBytesOfACharacter)
    throw Refusal{game::NetWorkErrorCode::ParamError, "that is no rating"};
  Rating& rating = player.Edit<Rating>();
  // Zero stars or an empty text leaves the earlier answer in place.
  if (request.ratescore() > 0) rating.stars = request.ratescore();
  if (!request.ratecontent().empty()) rating.text = request.ratecontent();
}

}  // namespace

FEATURE(Ratings) {
  game.Answer("user.rate.submit", Rate);
  on.Deeds(AskAtMilestone);
}

}  // namespace server
