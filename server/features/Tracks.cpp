#include "server/features/Tracks.h"

#include "engine/core/Lookup.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/tasks.pb.h"
#include "server/features/Features.h"
#include "server/features/Pace.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

enum StageState { kUnClaimable, kClaimable, kClaimed };

struct KnownTracks : std::map<std::string, Track> {};

struct TrackStanding {
  int period = 0, progress = 0;
  std::vector<int> claimed;  // thresholds
  FIELDS(period, progress, claimed)

  StageState StateOf(int threshold) const {
    if (std::ranges::count(claimed, threshold) > 0) return kClaimed;
    return progress >= threshold ? kClaimable : kUnClaimable;
  }
};

struct TrackStandings {
  std::map<std::string, TrackStanding> byKey;
  FIELDS(byKey)
};

const KnownTracks& Tracks(Player& player) { return player.realm.Shared<KnownTracks>(); }

TrackStanding StandingOn(Player& player, const Track& track, int period) {
  const auto& all = player.Get<TrackStandings>().byKey;
  const auto found = all.find(track.key);
  TrackStanding standing =
      found != all.end() && found->second.period == period ? found->second : TrackStanding{period};
  if (track.isChain) standing.progress = int(standing.claimed.size()) + 1;
  return standing;
}

TrackStanding StandingOn(Player& player, const Track& track) {
  return StandingOn(player, track, track.cycle.Current());
}

std::string PublicKey(const Track& track) {
  return track.isNumbered ? fmt::format("{}_{}", track.key, track.cycle.Current()) : track.key;
}

void DescribeTrack(Player& player, const Track& track, ws::GameUserProg& message) {
  const TrackStanding standing = StandingOn(player, track);
  ws::ProgDataItem& item = (*message.mutable_progs())[PublicKey(track)];
  item.set_id(track.id);
  item.set_sid(standing.period);
  item.set_prog(standing.progress);
  item.set_endtime(track.cycle.End(standing.period));
  for (const game::DragonGiftRewardConfig& stage : track.stages) {
    ws::StageInfo& info = *item.add_stageinfo();
    info.set_prog(stage.prog);
    info.set_status((*item.mutable_status())[stage.prog] = standing.StateOf(stage.prog));
    game::WriteItems(stage.rewardList, *info.mutable_rewards());
  }
}

void TellTracks(Player& player) {
  ws::GameUserProg message;
  for (const auto& [key, track] : Tracks(player)) DescribeTrack(player, track, message);
  player.Push("game.user.prog", message);
}

void ClaimStage(Player& player, const ws::ProgClaimReq& request, ws::GameUserProg& reply) {
  for (const auto& [key, track] : Tracks(player)) {
    if (PublicKey(track) != request.progkey()) continue;
    if (track.gate) RequirePassed(player, *track.gate);
    const auto* stage = game::FindRow(track.stages, &game::DragonGiftRewardConfig::prog, request.claimpg());
    TrackStanding standing = StandingOn(player, track);
    const auto* stored = engine::FindValue(player.Get<TrackStandings>().byKey, key);
    const bool hasBegun = stored && stored->period == standing.period;
    // A claim in the last second that the game shows arrives a little later.
    if (request.sid() != standing.period && !hasBegun)
      standing = StandingOn(player, track, track.cycle.At(Now() - kUnderWay));
    if (!stage || request.sid() != standing.period || standing.StateOf(stage->prog) != kClaimable)
      throw Refusal{NetWorkErrorCode::StateError, "no reward waits there"};
    standing.claimed.push_back(stage->prog);
    player.Edit<TrackStandings>().byKey[key] = standing;
    GiveRewards(player, stage->rewardList);
    if (track.changed) track.changed(player);
    return DescribeTrack(player, track, reply);
  }
  throw Refusal{NetWorkErrorCode::ParamError, "there is no such track"};
}

void AdvanceTracks(Player& player, DeedList deeds) {
  for (const auto& [key, track] : Tracks(player)) AdvanceTrack(player, key, CountDeeds(deeds, track.counts));
}

}  // namespace

void AddTrack(Service& game, Track track) {
  game.realm.Shared<Hooks>().NewPeriod("track " + track.key, track.cycle,
                                       [](Player& player, int) { TellTracks(player); });
  if (!game.realm.Shared<KnownTracks>().try_emplace(track.key, track).second)
    throw std::logic_error("two features add the track " + track.key);
}

int TrackProgress(Player& player, const std::string& key) {
  return StandingOn(player, Tracks(player).at(key)).progress;
}

bool HasStageWaiting(Player& player, const std::string& key) {
  const Track& track = Tracks(player).at(key);
  const TrackStanding standing = StandingOn(player, track);
  return std::ranges::any_of(track.stages, [&](const game::DragonGiftRewardConfig& stage) {
    return standing.StateOf(stage.prog) == kClaimable;
  });
}

void AdvanceTrack(Player& player, const std::string& key, int amount) {
  const Track& track = Tracks(player).at(key);
  if (amount <= 0) return;
  TrackStanding standing = StandingOn(player, track);
  CountUp(standing.progress, amount);
  player.Edit<TrackStandings>().byKey[key] = standing;

  ws::GameUserProg message;
  DescribeTrack(player, track, message);
  player.Push("game.user.prog", message);
  if (track.changed) track.changed(player);
}

FEATURE(Tracks) {
  game.Answer("activity.prog.claim", ClaimStage);
  on.State(TellTracks);
  on.Deeds(AdvanceTracks);
}

}  // namespace server
