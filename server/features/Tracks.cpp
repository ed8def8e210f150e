/*
 * Moves players along tracks of staged rewards and hands out what they claim. Progress and claims
 * are read through StandingOn, which turns the stored record into the standing of a given period,
 * beginning anew if the record belongs to another one. Telling, claiming and advancing work on
 * that copy, and Keep writes it back after ending the period that it replaces. What was reached
 * and not claimed by then goes out by letter, so a claim is looked for in the standing first and
 * in the letters after that.
 */
#include "server/features/Tracks.h"

#include "engine/core/Lookup.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/Worth.h"
#include "server/features/Features.h"
#include "server/features/Mail.h"
#include "server/features/Pace.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr const char* kLetter = "chests_left";

// These go to the game as numbers in the status of each stage, so their order is part of the
// protocol.
enum StageState { kUnClaimable, kClaimable, kClaimed };

struct KnownTracks : std::map<std::string, Track> {};

// What is stored of one track. `start` isn't among the FIELDS: StandingOn works it out at each
// reading. Both `progress` and `claimed` count from it, not from 0 of the common progress.
struct TrackStanding {
  int period = 0, progress = 0;
  std::vector<int> claimed;  // thresholds, as they are for `setFor`
  int level = 0;             // the player's with the first step: see WorthFor
  int setFor = 0;            // the level that its stages are as far apart for; older data have only the other
  int start = 0;             // see CommonProgress: only the game is told of what lies before it
  FIELDS(period, progress, claimed, level, setFor)

  StageState StateOf(int threshold) const {
    // Asked first, so that a claimed stage stays claimed even when progress is below its
    // threshold.
    if (std::ranges::count(claimed, threshold) > 0) return kClaimed;
    return progress >= threshold ? kClaimable : kUnClaimable;
  }
};

struct TrackStandings {
  std::map<std::string, TrackStanding> byKey;
  FIELDS(byKey)
};

const KnownTracks& Tracks(Player& player) { return player.realm.Shared<KnownTracks>(); }

// Returns a copy, since the track is shared by all players. With isInMinutes, a stage at 10
// becomes one at 70 for a level that earns 7 a minute, so `setFor` must be settled before this is
// called.
std::vector<game::DragonGiftRewardConfig> StagesOf(const Track& track, const TrackStanding& standing) {
  auto stages = track.stages;
  if (track.isInMinutes)
    for (game::DragonGiftRewardConfig& stage : stages) stage.prog *= game::EarnedAMinute(standing.setFor);
  return stages;
}

// Changes nothing that is stored. The order matters: the level gives `setFor`, a common track may
// replace it, and only then can the claimed thresholds be converted and compared with the stages.
TrackStanding StandingOn(Player& player, const Track& track, int period) {
  const auto& all = player.Get<TrackStandings>().byKey;
  const auto found = all.find(track.key);
  TrackStanding standing =
      found != all.end() && found->second.period == period ? found->second : TrackStanding{period};
  // Until a standing is stored, this follows the player's level; the first Keep fixes it for the
  // rest of the period.
  if (standing.level == 0) standing.level = CountItem(player, game::kLevelKey);
  // The level that the stored thresholds were made for. If it earned 7 a minute and the one in
  // `setFor` now earns 10, a claimed 70 becomes 70 * 10 / 7 = 100.
  const int before = standing.setFor != 0 ? standing.setFor : standing.level;
  standing.setFor = standing.level;
  // With nothing claimed this is 1, so the first stage can be claimed; after two claims it is 3.
  if (track.isChain) standing.progress = int(standing.claimed.size()) + 1;
  if (track.common) {
    const CommonProgress all = track.common(player, period);
    // At 500 together, a player who came at 200 has 300. What is stored as the player's own
    // progress is replaced here.
    standing.progress = std::max(0, all.progress - all.start);
    standing.start = all.start;
    standing.setFor = all.level;
  }
  // What was claimed stays so, however far apart its stages are now.
  if (track.isInMinutes)
    for (int& threshold : standing.claimed)
      threshold = threshold * game::EarnedAMinute(standing.setFor) / game::EarnedAMinute(before);
  // When thresholds of the sheet have changed since, as many of the first chests stay claimed.
  const auto stages = StagesOf(track, standing);
  // Pairs the claims with the stages in rising order. With 10 and 30 claimed and stages at 10, 20
  // and 40, the 10 is found and stays, while the 30 is gone and becomes the second stage, 20.
  std::ranges::sort(standing.claimed);
  for (size_t i = 0; i < std::min(standing.claimed.size(), stages.size()); ++i)
    if (!game::FindRow(stages, &game::DragonGiftRewardConfig::prog, standing.claimed[i]))
      standing.claimed[i] = stages[i].prog;
  return standing;
}

TrackStanding StandingOn(Player& player, const Track& track) {
  return StandingOn(player, track, track.cycle.Current());
}

void DescribeTrack(Player& player, const Track& track, ws::GameUserProg& message) {
  const TrackStanding standing = StandingOn(player, track);
  ws::ProgDataItem& item = (*message.mutable_progs())[track.key];
  item.set_id(track.id);
  item.set_sid(standing.period);
  item.set_prog(standing.start + standing.progress);
  item.set_endtime(track.cycle.End(standing.period));
  for (const game::DragonGiftRewardConfig& stage : StagesOf(track, standing)) {
    ws::StageInfo& info = *item.add_stageinfo();
    // The game counts from 0 of the common progress: with a start of 200, the player's stage at
    // 100 is shown at 300. ClaimStage takes the start off again.
    info.set_prog(standing.start + stage.prog);
    // Fills the status by threshold and the stage's own status with one value.
    info.set_status((*item.mutable_status())[info.prog()] = standing.StateOf(stage.prog));
    game::WriteItems(WorthFor(player, stage.rewardList, standing.level), *info.mutable_rewards());
  }
}

void Tell(Player& player, const Track& track) {
  ws::GameUserProg message;
  DescribeTrack(player, track, message);
  player.Push("game.user.prog", message);
}

void TellTracks(Player& player) {
  ws::GameUserProg message;
  for (const auto& [key, track] : Tracks(player)) DescribeTrack(player, track, message);
  player.Push("game.user.prog", message);
}

// As the game makes it.
std::string ClaimOf(const std::string& track, int period, int threshold) {
  // The threshold is the one that the game was told, start included. TakeTheRest and ClaimStage
  // must build the same text, or a reward in a letter isn't found.
  return fmt::format("{} {} {}", track, period, threshold);
}

// What was reached and not claimed. It counts as claimed from now on.
std::vector<LeftReward> TakeTheRest(const Track& track, TrackStanding& standing) {
  std::vector<LeftReward> left;
  for (const game::DragonGiftRewardConfig& stage : StagesOf(track, standing)) {
    if (standing.StateOf(stage.prog) != kClaimable) continue;
    // The level goes along beside the rewards, which haven't been through WorthFor here.
    left.push_back({ClaimOf(track.key, standing.period, standing.start + stage.prog), Sum(stage.rewardList),
                    standing.level});
    standing.claimed.push_back(stage.prog);
  }
  return left;
}

// Ends the period before that one, and returns the rest of it. Nobody has to earn what a chain gives.
std::vector<LeftReward> EndPeriod(Player& player, const Track& track, int next) {
  // A chain returns nothing and keeps its old record until Keep overwrites it.
  const TrackStanding* stored = engine::FindValue(player.Get<TrackStandings>().byKey, track.key);
  if (!stored || stored->period == next || track.isChain) return {};
  // Must come before the erasing, which ends the life of what `stored` points to. Once the record
  // is gone, a second call finds nothing to send again.
  TrackStanding ended = StandingOn(player, track, stored->period);
  player.Edit<TrackStandings>().byKey.erase(track.key);
  return TakeTheRest(track, ended);
}

// Each track is asked for its own present period, so one whose period still runs adds nothing.
void EndPeriods(Player& player, int) {
  std::vector<LeftReward> left;
  for (const auto& [key, track] : Tracks(player))
    std::ranges::move(EndPeriod(player, track, track.cycle.Current()), std::back_inserter(left));
  SendWhatIsLeft(player, kLetter, std::move(left));
}

// Ends the earlier period first; storing over it would lose what the player hadn't claimed there.
void Keep(Player& player, const Track& track, TrackStanding standing) {
  SendWhatIsLeft(player, kLetter, EndPeriod(player, track, standing.period));
  player.Edit<TrackStandings>().byKey[track.key] = std::move(standing);
}

void ClaimStage(Player& player, const ws::ProgClaimReq& request, ws::GameUserProg& reply) {
  const Track* track = engine::FindValue(Tracks(player), request.progkey());
  if (!track) throw Refusal{NetWorkErrorCode::ParamError, "there is no such track"};
  if (track->gate) RequirePassed(player, *track->gate);
  TrackStanding standing = StandingOn(player, *track);
  const TrackStanding* stored = engine::FindValue(player.Get<TrackStandings>().byKey, track->key);
  // If the present period has a record, the one before was already ended and its rewards are in a
  // letter. Otherwise the old standing may still be there, and a claim that names it is served
  // from the period of a moment ago.
  const bool hasBegun = stored && stored->period == standing.period;
  // A claim in the last second that the game shows arrives a little later.
  if (request.sid() != standing.period && !hasBegun)
    standing = StandingOn(player, *track, track->cycle.At(Now() - kUnderWay));
  const auto stages = StagesOf(*track, standing);
  const auto* stage =
      game::FindRow(stages, &game::DragonGiftRewardConfig::prog, request.claimpg() - standing.start);
  if (stage && request.sid() == standing.period && standing.StateOf(stage->prog) == kClaimable) {
    standing.claimed.push_back(stage->prog);
    // Stores the claim together with the level that the reward is worked out for, so later stages
    // of the period are paid by the same level.
    Keep(player, *track, standing);
    GiveRewards(player, WorthFor(player, stage->rewardList, standing.level));
  } else {
    GiveRewards(player, TakeOutOfLetter(player, ClaimOf(track->key, request.sid(), request.claimpg())));
  }
  if (track->changed) track->changed(player);
  // Reads the standing anew, so even after a late claim the reply shows the present period.
  DescribeTrack(player, *track, reply);
}

void AdvanceTracks(Player& player, DeedList deeds) {
  for (const auto& [key, track] : Tracks(player)) AdvanceTrack(player, key, CountDeeds(deeds, track.counts));
}

}  // namespace

void AddTrack(Service& game, Track track) {
  // The hook keeps the key and looks the track up when it runs, as the track is added only below.
  game.realm.Shared<Hooks>().TellAnew("track " + track.key, track.cycle, [key = track.key](Player& player) {
    Tell(player, Tracks(player).at(key));
  });
  if (!game.realm.Shared<KnownTracks>().try_emplace(track.key, track).second)
    throw std::logic_error("two features add the track " + track.key);
}

// Counts from the player's start on a common track, and is one more than the claims on a chain.
int TrackProgress(Player& player, const std::string& key) {
  return StandingOn(player, Tracks(player).at(key)).progress;
}

bool HasStageWaiting(Player& player, const std::string& key) {
  const Track& track = Tracks(player).at(key);
  const TrackStanding standing = StandingOn(player, track);
  return std::ranges::any_of(StagesOf(track, standing), [&](const game::DragonGiftRewardConfig& stage) {
    return standing.StateOf(stage.prog) == kClaimable;
  });
}

bool HasFilledStage(Player& player, const std::string& key, int lastPoints) {
  const Track& track = Tracks(player).at(key);
  const TrackStanding standing = StandingOn(player, track);
  return std::ranges::any_of(StagesOf(track, standing), [&](const game::DragonGiftRewardConfig& stage) {
    // To be asked after the points were added. At 30 with the last 5 points, a stage at 28 has
    // just been filled, but one at 25 was full before.
    return stage.prog <= standing.progress && standing.progress - lastPoints < stage.prog;
  });
}

void AdvanceTrack(Player& player, const std::string& key, int amount) {
  AdvanceTrack(player, key, amount, Tracks(player).at(key).cycle.Current());
}

void AdvanceTrack(Player& player, const std::string& key, int amount, int period) {
  const Track& track = Tracks(player).at(key);
  if (amount <= 0) return;
  TrackStanding standing = StandingOn(player, track, period);
  // On a common track StandingOn replaces this sum at the next reading. What counts is that a
  // record exists, since EndPeriod sends nothing to a player without one.
  CountUp(standing.progress, amount);
  Keep(player, track, std::move(standing));
  TellTrack(player, key);
}

void SendReached(Player& player, const std::string& key) {
  const Track& track = Tracks(player).at(key);
  const TrackStanding* stored = engine::FindValue(player.Get<TrackStandings>().byKey, key);
  if (!stored) return;
  // Uses the stored period, which may be over already. TakeTheRest marks the stages as claimed and
  // Keep stores that, so the end of the period doesn't send them again.
  TrackStanding standing = StandingOn(player, track, stored->period);
  SendWhatIsLeft(player, kLetter, TakeTheRest(track, standing));
  Keep(player, track, std::move(standing));
}

void TellTrack(Player& player, const std::string& key) {
  const Track& track = Tracks(player).at(key);
  Tell(player, track);
  if (track.changed) track.changed(player);
}

// EndPeriods runs kUnderWay after the day begins. Until then ClaimStage can still reach the old
// standing, unless a step in the new period has ended it through Keep.
FEATURE(Tracks) {
  game.Answer("activity.prog.claim", ClaimStage);
  on.State(TellTracks);
  on.Deeds(AdvanceTracks);
  // Claims that are under way at midnight come first.
  on.NewPeriod("ended tracks", {kDay, kEpoch + kUnderWay}, EndPeriods);
}

}  // namespace server
