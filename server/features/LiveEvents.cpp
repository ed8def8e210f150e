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
#include "server/features/Items.h"
#include "server/features/Rewards.h"
#include "server/features/Tasks.h"

namespace server {
namespace {

using EventStanding = EventStandings::Standing;

// One track for all events that score. What it asks for follows from the time that it takes.
struct TrackStep {
  static constexpr auto kSheet = "event_rewards";
  int level = 0, minutes = 0;
  std::vector<ItemConf> turns;
  FIELDS(level, minutes, turns)
};

struct EventReward {
  int level = 0, score = 0;
  std::vector<ItemConf> rewards;
};

const LiveEvent* EventOf(int run) {
  return game::FindRow(Rows<LiveEvent>(), &LiveEvent::id, run % LiveEvent::kMostKinds);
}

// How many runs of any scoring event had begun by then. So each has a turn of its own, and a prize comes
// again only after all the others.
size_t TurnOf(const LiveEvent& event, int run) {
  int turn = 0;
  for (const LiveEvent& other : Rows<LiveEvent>())
    if (other.Scores()) turn += other.Runs().At(event.Start(run) - (&other > &event));
  return size_t(turn);
}

// How much of what the event counts a day's play brings: between the levels for which the sheet tells it.
float PaceAt(int level, const LiveEvent& event) {
  constexpr std::array kLevels{7, 12, 20, 30};
  size_t next = 1;
  while (next + 1 < kLevels.size() && level > kLevels[next]) ++next;
  const int from = kLevels[next - 1], to = kLevels[next];
  return std::lerp(float(event.pace.at(next - 1)), float(event.pace.at(next)),
                   float(std::clamp(level, from, to) - from) / float(to - from));
}

// Whoever joins late has as much to do a day as all others, and can still reach the last prize.
int ScoreAfter(int minutes, const LiveEvent& event, const EventStanding& joined) {
  constexpr float kMinutesADay = 40;
  const int days = joined.days ? joined.days : event.days;
  const float count =
      PaceAt(joined.level, event) * float(minutes * days) / (kMinutesADay * float(event.days));
  const int goal = game::WorthAt(joined.level, ItemConf{event.counts.what, int(std::ceil(count))}).num;
  return game::EasyToRead(goal);
}

// The run's rewards as they are for that player.
std::vector<EventReward> RewardsOf(Player& player, int run) {
  const LiveEvent* event = EventOf(run);
  if (!event || !event->Scores()) return {};
  const auto* begun = engine::FindValue(player.Get<EventStandings>().byRun, run);
  const EventStanding joined =
      begun && begun->level
          ? *begun
          : EventStanding{.level = CountItem(player, game::kLevelKey), .days = event->DaysLeft(run)};
  const size_t turn = TurnOf(*event, run);
  std::vector<EventReward> rewards;
  for (const TrackStep& step : Rows<TrackStep>())
    rewards.push_back({.level = step.level,
                       .score = ScoreAfter(step.minutes, *event, joined),
                       .rewards = WorthFor(player, {step.turns[turn % step.turns.size()]}, joined.level)});
  return rewards;
}

bool Waits(const EventReward& reward, const EventStanding& standing) {
  return standing.score >= reward.score && std::ranges::count(standing.claimed, reward.level) == 0;
}

void DescribeStanding(int run, const EventStanding& standing, ws::ActivityInfo& info) {
  info.set_activityid(run);
  info.set_score(standing.score);
  info.mutable_getrewardlevel()->Add(standing.claimed.begin(), standing.claimed.end());
}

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
  config.set_unlocklevel(event.level);
  config.set_openislandid(event.IslandOf(run));
  const std::vector<EventReward> rewards = RewardsOf(player, run);
  for (const EventReward& reward : rewards) {
    ws::ActivityRewardConfigConfData& row = *config.add_activityrewards();
    row.set_level(reward.level);
    row.set_value(reward.score);
    row.set_valuepercent(int(int64_t{reward.score} * 100 / rewards.back().score));
    game::WriteItems(reward.rewards, *row.mutable_rewardlist());
  }
}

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
  for (const int run : runs)
    if (const LiveEvent* event = EventOf(run)) DescribeEvent(player, run, *event, *all.add_activityconfigs());
  player.Push("game.activity.info", all);
}

void ListEvents(Player& player, const ws::GetActivityInfoReq&, ws::GetActivityInfoResp& reply) {
  for (const auto& [run, standing] : player.Get<EventStandings>().byRun)
    DescribeStanding(run, standing, *reply.add_activityinfos());
}

// One thing that was long saved for mustn't fill an event that lasts for days.
int MostAtOnce(Player& player, const LiveEvent& event) {
  constexpr int kTimes = 4;
  if (event.counts.verb != Verb::Spent) return game::kMostCount;
  const std::vector<EventReward> rewards = RewardsOf(player, event.LatestRun());
  return rewards.empty() ? game::kMostCount : rewards.back().score / kTimes;
}

void CountForEvents(Player& player, DeedList deeds) {
  const int level = CountItem(player, game::kLevelKey);
  ws::ActivityChangePush changes;
  for (const LiveEvent& event : Rows<LiveEvent>()) {
    const int done = CountDeeds(deeds, GoalFor(level, event.counts));
    if (done <= 0 || !event.IsRunning() || level < event.level) continue;
    EventStanding& standing = player.Edit<EventStandings>().byRun[event.LatestRun()];
    if (standing.level == 0) standing.level = level, standing.days = event.DaysLeft(event.LatestRun());
    CountUp(standing.score, std::min(done, MostAtOnce(player, event)));
    DescribeStanding(event.LatestRun(), standing, *changes.add_activityinfos());
  }
  if (changes.activityinfos_size() > 0) player.Push("game.activity.change", changes);
}

void ClaimEventRewards(Player& player, const ws::ActivityRewardReq& request, ws::ActivityRewardResp& reply) {
  auto& standings = player.Edit<EventStandings>().byRun;
  std::vector<ItemConf> won;
  for (const ws::ActivityLevel& claim : request.activitylevels()) {
    EventStanding* standing = engine::FindValue(standings, claim.activityid());
    const std::vector<EventReward> rewards = RewardsOf(player, claim.activityid());
    const EventReward* reward = game::FindRow(rewards, &EventReward::level, claim.level());
    if (!standing || !reward || !Waits(*reward, *standing))
      throw Refusal{game::NetWorkErrorCode::StateError, "no reward waits there"};
    standing->claimed.push_back(reward->level);
    won.insert(won.end(), reward->rewards.begin(), reward->rewards.end());
  }
  game::WriteItems(GiveRewards(player, won), *reply.mutable_rewards());
}

void ForgetOldEvents(Player& player, int lastDay) {
  if (lastDay == 0) return;
  const auto isPast = [&](int run, const EventStanding& standing) {
    const LiveEvent* event = EventOf(run);
    // An event that hasn't begun is from a time at which the server's clock was ahead.
    const bool runs = event && Now() >= event->Start(run) && Now() < event->End(run);
    return !runs && std::ranges::none_of(RewardsOf(player, run),
                                         [&](const EventReward& reward) { return Waits(reward, standing); });
  };
  for (const auto& [run, standing] : std::map(player.Get<EventStandings>().byRun))
    if (isPast(run, standing)) player.Edit<EventStandings>().byRun.erase(run);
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
