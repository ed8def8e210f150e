/*
 * Scores what players do in events that return by the calendar and pays the levels of rewards that
 * they reach. A run's id carries both its event and its turn of the cycle, so an id is enough to
 * find the sheet row and the times. StandingIn is the way in for showing, counting and claiming
 * alike: it makes up a missing standing on the fly and returns a copy, and this lasts only when
 * the caller writes it into byRun. Deeds raise the score, claims add to the claimed levels, and
 * the daily cleanup drops runs that have nothing left to pay.
 */
#include "server/features/LiveEvents.h"

#include <array>
#include <cmath>

#include "engine/core/Lookup.h"
#include "game/config/records/ConfigRows.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Worth.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"
#include "server/features/Tasks.h"

namespace server {
namespace {

using EventStanding = EventStandings::Standing;

// One track for all events that score. What it asks for follows from the time that it takes.
struct TrackStep {
  static constexpr auto kSheet = "event_rewards";
  // A claim names its reward by `level`. `minutes` is the play that it takes over a whole run, at
  // 40 minutes a day.
  int level = 0, minutes = 0;
  // A run gets just one of these: with 5 of them, turn 12 picks index 2.
  std::vector<ItemConf> turns;
  FIELDS(level, minutes, turns)
};

// Run 1207 is cycle 12 of the event with id 7. Null when the sheet has no such event, which can
// happen to a stored run after its row was removed.
const LiveEvent* EventOf(int run) {
  return game::FindRow(Rows<LiveEvent>(), &LiveEvent::id, run % LiveEvent::kMostKinds);
}

// How many runs of any scoring event had begun by then. So each has a turn of its own, and a prize comes
// again only after all the others.
size_t TurnOf(const LiveEvent& event, int run) {
  // When two events start at the same second, the one further down the sheet is looked up a second
  // earlier and doesn't count yet. Without that both would get the same turn. It compares
  // addresses, so `event` has to be the row itself and not a copy.
  int turn = 0;
  for (const LiveEvent& other : Rows<LiveEvent>())
    if (other.Scores()) turn += other.Runs().At(event.Start(run) - (&other > &event));
  return size_t(turn);
}

// How much of what the event counts a day's play brings: between the levels for which the sheet tells it.
float PaceAt(int level, const LiveEvent& event) {
  // Level 16 lies halfway between 12 and 20, so it gets the mean of the second and third pace.
  // Levels below 7 count as 7 and those above 30 as 30. A scoring event needs a pace for each of
  // the four, as at() throws when one is missing.
  constexpr std::array kLevels{7, 12, 20, 30};
  size_t next = 1;
  while (next + 1 < kLevels.size() && level > kLevels[next]) ++next;
  const int from = kLevels[next - 1], to = kLevels[next];
  return std::lerp(float(event.pace.at(next - 1)), float(event.pace.at(next)),
                   float(std::clamp(level, from, to) - from) / float(to - from));
}

// Whoever joins late has as much to do a day as all others, and can still reach the last prize.
int ScoreAfter(int minutes, const LiveEvent& event, int level, int days) {
  // A step of 280 minutes in an event of 7 days asks for 7 days' pace from the start, and for 3
  // days' pace from somebody who joins with 3 days left.
  constexpr float kMinutesADay = 40;
  const float count = PaceAt(level, event) * float(minutes * days) / (kMinutesADay * float(event.days));
  const int goal = game::WorthAt(level, ItemConf{event.counts.what, int(std::ceil(count))}).num;
  return game::EasyToRead(goal);
}

// As the player stands in that run, or would with a first score now.
EventStanding StandingIn(Player& player, const LiveEvent& event, int run) {
  // Level 0 marks a standing without a first score, or an older one. A track that is there already
  // is returned untouched, so later changes of the sheets or of the player's level don't move
  // goals that somebody is working on.
  EventStanding standing = engine::ValueOr(player.Get<EventStandings>().byRun, run);
  if (standing.level == 0) standing.level = CountItem(player, game::kLevelKey);
  if (!standing.track.empty() || !event.Scores()) return standing;
  const size_t turn = TurnOf(event, run);
  for (const TrackStep& step : Rows<TrackStep>())
    standing.track.push_back({.level = step.level,
                              .score = ScoreAfter(step.minutes, event, standing.level, event.DaysToPlay(run)),
                              .rewards = {step.turns[turn % step.turns.size()]}});
  return standing;
}

// Claimed levels stay listed, so none is paid twice, and they may be claimed in any order.
bool Waits(const EventReward& reward, const EventStanding& standing) {
  return standing.score >= reward.score && std::ranges::count(standing.claimed, reward.level) == 0;
}

// Only the score and the claimed levels. What the levels ask for and bring goes out with
// DescribeEvent.
void DescribeStanding(int run, const EventStanding& standing, ws::ActivityInfo& info) {
  info.set_activityid(run);
  info.set_score(standing.score);
  info.mutable_getrewardlevel()->Add(standing.claimed.begin(), standing.claimed.end());
}

// The position in the sheet is the order of display. It comes from the address, so `event` must be
// a row of Rows<LiveEvent>() here too.
void DescribeEvent(Player& player, int run, const LiveEvent& event, ws::ActivityListConfigConfData& config) {
  config.set_id(run);
  config.set_sortindex(int(&event - Rows<LiveEvent>().data()));
  config.set_isopen(1);
  config.set_activitytype(event.type);
  config.set_title(event.title);
  config.set_desc(event.title + "_desc");
  config.set_skiptip(event.title + "_desc");
  config.set_starttime(event.Start(run) - 1);  // the game opens it after that second
  config.set_endtime(event.End(run));
  config.set_skipbuildid(event.building);
  config.set_skipisopenui(event.opens);
  config.set_unlocklevel(UnlockLevel(player, Gate(event.feature)));
  config.set_openislandid(event.IslandOf(run));
  const EventStanding standing = StandingIn(player, event, run);
  for (const EventReward& reward : standing.track) {
    ws::ActivityRewardConfigConfData& row = *config.add_activityrewards();
    row.set_level(reward.level);
    row.set_value(reward.score);
    // The last step is 100 percent: 250 of 1000 gives 25. The product is taken in 64 bits because
    // a high score times 100 can overflow an int.
    row.set_valuepercent(int(int64_t{reward.score} * 100 / standing.track.back().score));
    game::WriteItems(WorthFor(player, reward.rewards, standing.level), *row.mutable_rewardlist());
  }
}

// Sends the running events together with the runs that have ended but are still stored, as the
// game needs their rewards to claim them. Only the running ones are listed as open. The set keeps
// a run that is both from being described twice.
void TellEvents(Player& player) {
  if (!player.IsOnline()) return;
  ws::PushActivityInfo all;
  std::set<int> runs;
  for (const LiveEvent& event : Rows<LiveEvent>())
    if (event.IsRunning()) all.add_openactids(*runs.insert(event.LatestRun()).first);
  for (const auto& [run, standing] : player.Get<EventStandings>().byRun) {
    runs.insert(run);
    DescribeStanding(run, standing, *all.add_activityinfos());
  }
  // A stored run whose event has left the sheet has its standing told, but no description.
  for (const int run : runs)
    if (const LiveEvent* event = EventOf(run)) DescribeEvent(player, run, *event, *all.add_activityconfigs());
  player.Push("game.activity.info", all);
}

void ListEvents(Player& player, const ws::GetActivityInfoReq&, ws::GetActivityInfoResp& reply) {
  for (const auto& [run, standing] : player.Get<EventStandings>().byRun)
    DescribeStanding(run, standing, *reply.add_activityinfos());
}

// One thing that was long saved for mustn't fill an event that lasts for days.
int MostAtOnce(const LiveEvent& event, const EventStanding& standing) {
  // If the last reward asks for 1000, one purchase counts for 250 at most. This reads the end of
  // the track, so the standing has to come from StandingIn, which fills it.
  constexpr int kTimes = 4;
  return event.counts.verb == Verb::Spent ? standing.track.back().score / kTimes : game::kMostCount;
}

// Adds a batch of deeds to each running event that counts them and is open to the player, and
// tells all changes in one push.
void CountForEvents(Player& player, DeedList deeds) {
  const int level = CountItem(player, game::kLevelKey);
  ws::ActivityChangePush changes;
  for (const LiveEvent& event : Rows<LiveEvent>()) {
    const int done = CountDeeds(deeds, GoalFor(level, event.counts));
    if (done <= 0 || !event.IsRunning() || !HasPassed(player, Gate(event.feature))) continue;
    const int run = event.LatestRun();
    // Writing this back with the first score is what fixes the level and the track for the rest of
    // the run.
    EventStanding standing = StandingIn(player, event, run);
    CountUp(standing.score, std::min(done, MostAtOnce(event, standing)));
    DescribeStanding(run, standing, *changes.add_activityinfos());
    player.Edit<EventStandings>().byRun[run] = std::move(standing);
  }
  if (changes.activityinfos_size() > 0) player.Push("game.activity.change", changes);
}

// Each claim is stored before the next is looked at, so a level that is named twice in one request
// is refused the second time, while different levels of one run add up. An unknown run ends up
// with an empty track and is refused as well.
void ClaimEventRewards(Player& player, const ws::ActivityRewardReq& request, ws::ActivityRewardResp& reply) {
  std::vector<ItemConf> won;
  for (const ws::ActivityLevel& claim : request.activitylevels()) {
    const LiveEvent* event = EventOf(claim.activityid());
    EventStanding standing = event ? StandingIn(player, *event, claim.activityid()) : EventStanding();
    const EventReward* reward = game::FindRow(standing.track, &EventReward::level, claim.level());
    if (!reward || !Waits(*reward, standing))
      throw Refusal{game::NetWorkErrorCode::StateError, "no reward waits there"};
    standing.claimed.push_back(reward->level);
    // Worth is taken at the level of the standing, as in DescribeEvent, so the player gets what
    // was shown. `reward` points into the standing's track, so this has to come before the
    // standing is moved away.
    std::ranges::move(WorthFor(player, reward->rewards, standing.level), std::back_inserter(won));
    player.Edit<EventStandings>().byRun[claim.activityid()] = std::move(standing);
  }
  game::WriteItems(GiveRewards(player, won), *reply.mutable_rewards());
}

// Drops runs whose event is gone from the sheet, and those outside their time with no reward
// waiting. The closing push is due even when nothing was dropped, since a new day may have started
// or ended a run.
void ForgetOldEvents(Player& player, int lastDay) {
  if (lastDay == 0) return;
  const auto isPast = [&](int run) {
    const LiveEvent* event = EventOf(run);
    if (!event) return true;
    // An event that hasn't begun is from a time at which the server's clock was ahead.
    if (Now() >= event->Start(run) && Now() < event->End(run)) return false;
    const EventStanding standing = StandingIn(player, *event, run);
    return std::ranges::none_of(standing.track,
                                [&](const EventReward& reward) { return Waits(reward, standing); });
  };
  // Goes through a copy, because erasing from the map that is being walked would break the loop.
  for (const auto& [run, standing] : std::map(player.Get<EventStandings>().byRun))
    if (isPast(run)) player.Edit<EventStandings>().byRun.erase(run);
  TellEvents(player);
}

}  // namespace

FEATURE(LiveEvents) {
  Rows<LiveEvent>(), Rows<TrackStep>();
  game.Answer("activity.get.info", ListEvents);
  game.Answer("activity.get.reward", ClaimEventRewards);
  on.NewPeriod("live events", kDays, ForgetOldEvents);
  on.Deeds(CountForEvents);
  on.State(TellEvents);
}

}  // namespace server
