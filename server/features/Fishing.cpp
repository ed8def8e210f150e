// The angler on the beach. A cast costs bait, which grows back by itself, and brings one fish at most: one of
// those that are drawn with the cast. They touch the float in turn, mostly each rarer than the one before it,
// and eat of the bait.
#include <cmath>

#include "engine/core/Lookup.h"
#include "engine/core/Random.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/Worth.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/PlayData.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr int kFishing = int(game::GameModuleId::FishingGameId), kBait = 100018;
constexpr const char* kBaitGrows = "bait";
enum FishingEvent { kCaught = 1, kLost };

// How much bait there can be, and how long one takes.
struct BaitStore {
  static constexpr const char* kSheet = "bait";
  int bait = 0, most = 0, refill = 0;
  FIELDS(bait, most, refill)
};
const BaitStore& BaitLimits() { return Rows<BaitStore>().front(); }
const game::FishShowConfig& FishConfig() { return Data().gamePlay.fishShowConfig; }

struct Catch {
  static constexpr const char* kSheet = "catches";
  int fish = 0;
  int work = 0;  // seconds, which are paid for one that is as long as usual
  FIELDS(fish, work)
};
const Catch& CatchOf(int fish) { return NeededRow(&Catch::fish, fish); }

struct Nibble {
  int fish = 0;
  int length = 0;    // in millimetres
  int coins = 0;     // that it brings besides itself
  int baitLeft = 0;  // in pieces; whoever has eaten the last one can't be hooked
  FIELDS(fish, length, coins, baitLeft)
};

struct Tackle {
  int bait = BaitLimits().most;
  Moment since = 0;             // when the bait was counted, less what the next one has grown already
  std::vector<Nibble> nibbles;  // of the cast that was paid for, and has brought nothing yet
  std::map<int, int> longest;   // that was caught of each kind
  bool hasWaited = false;       // for another fish than the first, and landed it
  FIELDS(bait, since, nibbles, longest, hasWaited)
};

// With what has grown until now.
Tackle TackleNow(Player& player) {
  Tackle tackle = player.Get<Tackle>();
  const int64_t grown = std::max<int64_t>(0, Now() - tackle.since) / BaitLimits().refill;
  if (tackle.bait + grown >= BaitLimits().most) {
    tackle.bait = std::max(tackle.bait, BaitLimits().most);
    tackle.since = Now();
  } else {
    tackle.bait += int(grown);
    tackle.since += grown * BaitLimits().refill;
  }
  return tackle;
}

void TellBait(Player& player) {
  const Tackle tackle = TackleNow(player);
  const bool isFull = tackle.bait >= BaitLimits().most;
  const int64_t next = tackle.since + BaitLimits().refill;
  player.Push("game.bait.info", ws::BaitInfo({.bait = tackle.bait,
                                              .maxbait = BaitLimits().most,
                                              .countdowntime = isFull ? 0 : int(next - Now())}));
  if (!isFull) SetDeadline(player, kBaitGrows, 0, next);
}

// The bait, and the length of the longest of each kind that was caught.
void TellBalance(Player& player) {
  ws::GamePlayData data;
  ws::GamePlayModel& model = *data.add_gameplaymodellist();
  model.set_gameplayid(kFishing);
  const Tackle tackle = TackleNow(player);
  game::WriteItems(std::vector<ItemConf>{{kBait, tackle.bait}}, *model.mutable_balance());
  game::WriteItems(tackle.longest, *model.mutable_balance());
  player.Push("game.gameplay.data", data);
  TellBait(player);
}

// Of bait that was used or given.
void TellBaitChange(Player& player, int change) {
  ws::GamePlayDataChange message({.gameplayid = kFishing});
  const auto add = [](ws::CommonItemInfo& bait, int count) {
    bait.set_itemid(kBait);
    bait.set_itemcnt(count);
  };
  add(*message.add_balance(), TackleNow(player).bait);
  add(*message.add_changes(), change);
  player.Push("game.gameplay.data.change", message);
  TellBait(player);
}

const game::FishInfo& AnyFish(int passed) {
  const std::vector<game::FishInfo>& all = FishConfig().fishInfo;
  std::vector<int> weights;
  for (const game::FishInfo& fish : all)
    weights.push_back(game::FishShowConfig::ChanceOf(fish, passed, Now()));
  return all.at(size_t(engine::Run::Get<engine::Random>().Weighted(weights)));
}

// Fillets mean less and less to somebody who rises, so the time that it took is paid besides. A giant doesn't
// take twice as long as others of its kind, and pays less than twice as much.
Nibble AnyNibble(Player& player, int passed, int baitLeft) {
  const game::FishInfo& fish = AnyFish(passed);
  // From half of what is usual to twice that: a giant sardine may be worth more than the next octopus.
  const float luck = float(engine::Run::Get<engine::Random>().Range(-1000, 1001)) / 1000;
  const float longer = std::exp2(luck);
  const double minutes = CatchOf(fish.fishId).work / 60. * std::sqrt(longer);
  return {.fish = fish.fishId,
          .length = int(10 * float(fish.fishLength) * longer),
          .coins = int(std::lround(game::EarnedAMinute(CountItem(player, game::kLevelKey)) * minutes)),
          .baitLeft = baitLeft};
}

// Whoever has eaten a piece goes on to the next every other time. So each piece that is left halves the risk
// of waiting, as the game tells the player, and none makes it safe.
int EatsOf(int left) {
  int eaten = 1;
  while (eaten < left && engine::Run::Get<engine::Random>().Range(0, 2) == 0) ++eaten;
  return eaten;
}

std::vector<Nibble> AnyNibbles(Player& player, const game::BaitInfoConfData& bait) {
  constexpr int kLargest = 3;
  std::vector<Nibble> nibbles;
  for (int left = bait.pieces; left > 0;) {
    // The first fish leaves enough to wait for another, which nobody does in vain the first time.
    const int least = nibbles.empty() ? 2 : nibbles.size() == 1 && !player.Get<Tackle>().hasWaited ? 1 : 0;
    left = std::max(least, left - EatsOf(left));
    nibbles.push_back(AnyNibble(player, std::min(int(nibbles.size()), kLargest), left));
  }
  return nibbles;
}

void CastLine(Player& player, const ws::StartGamePlay& request, ws::StartGamePlayResp& reply) {
  const game::BaitInfoConfData* bait =
      request.values_size() == 1 ? FishConfig().GetBaitInfoConfData(request.values(0)) : nullptr;
  if (!bait) throw Refusal{NetWorkErrorCode::ParamError, "no fish bites on that"};
  Tackle tackle = TackleNow(player);
  if (tackle.bait < bait->buckleCount) throw Refusal{NetWorkErrorCode::ResourceError, "no bait is left"};
  tackle.bait -= bait->buckleCount;
  tackle.nibbles = AnyNibbles(player, *bait);
  player.Edit<Tackle>() = tackle;
  for (const Nibble& nibble : tackle.nibbles)
    for (const int value : {nibble.fish, nibble.length, nibble.coins, nibble.baitLeft})
      reply.add_values(value);
  Did(player, {Verb::Played, kFishing});
  TellBaitChange(player, -bait->buckleCount);
}

void EndCast(Player& player, const ws::GamePlayEvent& request, ws::GamePlayEventResp& reply) {
  const int event = request.eventid();
  if (event != kCaught && event != kLost)
    throw Refusal{NetWorkErrorCode::ParamError, "nothing happens there"};
  const std::vector<Nibble> nibbles = player.Get<Tackle>().nibbles;
  if (nibbles.empty()) throw Refusal{NetWorkErrorCode::StateError, "no line is in the water"};
  const size_t passed = request.values_size() > 1 ? size_t(request.values(1)) : 0;
  if (event == kCaught && (passed >= nibbles.size() || nibbles[passed].baitLeft == 0))
    throw Refusal{NetWorkErrorCode::ParamError, "nothing was hooked"};
  player.Edit<Tackle>().nibbles.clear();
  // Its bait is gone: else whoever lets common fish go would earn more than who lands them all.
  if (event == kLost) return;
  const auto& [fish, length, coins, baitLeft] = nibbles[passed];
  const std::vector<ItemConf> rewards{{game::kCoinKey, coins}, {fish, 1}};
  GiveRewards(player, rewards);
  const int longest = engine::ValueOr(player.Get<Tackle>().longest, fish);
  if (length > longest) GiveReward(player, kBait, 1);
  player.Edit<Tackle>().longest[fish] = std::max(longest, length);
  if (passed > 0) player.Edit<Tackle>().hasWaited = true;
  TellBalance(player);
  Did(player, {Verb::Caught, fish});
  game::WriteItems(rewards, *reply.mutable_rewards());
}

// Beyond the most that can grow, too.
std::vector<ItemConf> GiveBait(Player& player, ItemConf reward) {
  Tackle tackle = TackleNow(player);
  tackle.bait = ValidCount(int64_t{tackle.bait} + reward.num);
  player.Edit<Tackle>() = tackle;
  TellBaitChange(player, reward.num);
  return {};
}

}  // namespace

FEATURE(Fishing) {
  for (const game::FishInfo& fish : FishConfig().fishInfo) CatchOf(fish.fishId);
  AddPlayGame(game, {.id = kFishing, .event = EndCast, .start = CastLine});
  on.State(TellBalance);
  on.Deadline(kBaitGrows, [](Player& player, int64_t) { TellBait(player); });
  on.Reward(kBait, GiveBait);
}

}  // namespace server
