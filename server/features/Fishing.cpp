// The angler on the beach. A cast costs bait, which grows back by itself, and brings one fish at most.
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
  int work = 0;  // seconds, which are paid for one bait when it is as long as usual
  FIELDS(fish, work)
};
const Catch& CatchOf(int fish) { return NeededRow(&Catch::fish, fish); }

struct Tackle {
  int bait = BaitLimits().most;
  Moment since = 0;            // when the bait was counted, less what the next one has grown already
  bool hasCast = false;        // that was paid for, and has brought nothing yet
  int price = 1;               // of that cast, in bait
  int fish = 0;                // what will bite; 0 in a cast of an older server
  int length = 0;              // of that fish, in millimetres
  std::map<int, int> longest;  // that was caught of each kind
  FIELDS(bait, since, hasCast, price, fish, length, longest)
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

// A legendary one never bites twice running.
int AnyFish(const game::BaitInfoConfData& bait, int last) {
  const std::vector<game::FishInfo>& all = FishConfig().fishInfo;
  constexpr int kLegendary = 4;  // see the sheet of moves
  const auto isLegendary = [](const game::FishInfo& fish) { return fish.baitType == kLegendary; };
  const game::FishInfo* before = game::FindRow(all, &game::FishInfo::fishId, last);
  const bool isAfterLegend = before && isLegendary(*before);
  std::vector<int> weights;
  for (const game::FishInfo& fish : all)
    weights.push_back(isAfterLegend && isLegendary(fish) ? 0 : FishConfig().ChanceOf(fish, bait, Now()));
  return all.at(size_t(engine::Run::Get<engine::Random>().Weighted(weights))).fishId;
}

// In centimetres.
int UsualLength(int fish) {
  return game::FindRow(FishConfig().fishInfo, &game::FishInfo::fishId, fish)->fishLength;
}

// Most are smaller than usual, and a few are giants.
int AnyLength(int fish) {
  constexpr float kSmallest = 7, kSpread = 7;  // by centimetre of what is usual
  const float luck = float(engine::Run::Get<engine::Random>().Range(0, 1001)) / 1000;
  return int(float(UsualLength(fish)) * (kSmallest + kSpread * luck * luck));
}

void CastLine(Player& player, const ws::StartGamePlay& request, ws::StartGamePlayResp& reply) {
  const game::BaitInfoConfData* bait =
      request.values_size() == 1 ? FishConfig().GetBaitInfoConfData(request.values(0)) : nullptr;
  if (!bait) throw Refusal{NetWorkErrorCode::ParamError, "no fish bites on that"};
  Tackle tackle = TackleNow(player);
  if (tackle.bait < bait->buckleCount) throw Refusal{NetWorkErrorCode::ResourceError, "no bait is left"};
  tackle.bait -= bait->buckleCount;
  tackle.hasCast = true;
  tackle.price = bait->buckleCount;
  tackle.fish = AnyFish(*bait, tackle.fish);
  tackle.length = AnyLength(tackle.fish);
  player.Edit<Tackle>() = tackle;
  reply.add_values(int(std::lround(FishConfig().fishItem.front().baseProbability * 100)));
  // The player pulls it out before the catch is reported.
  for (const int value :
       {tackle.fish, tackle.length, engine::ValueOr(tackle.longest, tackle.fish), int(tackle.longest.size())})
    reply.add_values(value);
  Did(player, {Verb::Played, kFishing});
  TellBaitChange(player, -bait->buckleCount);
}

void EndCast(Player& player, int event, ws::GamePlayEventResp& reply) {
  if (event != kCaught && event != kLost)
    throw Refusal{NetWorkErrorCode::ParamError, "nothing happens there"};
  if (!player.Get<Tackle>().hasCast) throw Refusal{NetWorkErrorCode::StateError, "no line is in the water"};
  player.Edit<Tackle>().hasCast = false;
  // Its bait is gone: else whoever lets common fish go would earn more than who lands them all.
  if (event == kLost) return;
  const Tackle cast = player.Get<Tackle>();
  const int fish = cast.fish ? cast.fish : AnyFish(FishConfig().baitInfo.front(), 0);
  // Fillets mean less and less to somebody who rises, so the time that it took is paid besides.
  // A longer fish brings more, and so does each further bait, but only half as much as the first one: far
  // from the shore a cast pays best, and close to it the bait.
  const double baits = (1 + cast.price) / 2., size = cast.length / (10. * UsualLength(fish));
  const double minutes = CatchOf(fish).work / 60. * baits * size;
  const int coins = int(std::lround(game::EarnedAMinute(CountItem(player, game::kLevelKey)) * minutes));
  const std::vector<ItemConf> rewards{{game::kCoinKey, coins}, {fish, 1}};
  GiveRewards(player, rewards);
  const int longest = engine::ValueOr(cast.longest, fish);
  if (longest > 0 && cast.length > longest) GiveReward(player, kBait, 1);
  player.Edit<Tackle>().longest[fish] = std::max(longest, cast.length);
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
