#include "server/features/LiveEvents.h"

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

struct EventReward {
  static constexpr auto kSheet = "event_rewards";
  int event = 0, level = 0, score = 0;
  std::vector<ItemConf> rewards, turns;
  FIELDS(event, level, score, rewards, turns)
};

const LiveEvent* EventOf(int run) {
  return game::FindRow(Rows<LiveEvent>(), &LiveEvent::id, run % LiveEvent::kMostKinds);
}

// The run's rewards as they are for that player.
std::vector<EventReward> RewardsOf(Player& player, int run) {
  const LiveEvent* event = EventOf(run);
  const auto* begun = engine::FindValue(player.Get<EventStandings>().byRun, run);
  const int level = begun && begun->level ? begun->level : CountItem(player, game::kLevelKey);
  std::vector<EventReward> rewards;
  for (EventReward reward : Rows<EventReward>()) {
    if (!event || reward.event != event->id) continue;
    if (event->counts.what == game::kCoinKey)
      reward.score *= game::EarnedAMinute(level);
    else if (event->islands == 0)  // those are as large for everybody
      reward.score = GoalFor(level, {.verb = event->counts.verb, .count = reward.score}).count;
    if (!reward.turns.empty())
      reward.rewards.insert(reward.rewards.begin(),
                            reward.turns[size_t(run / LiveEvent::kMostKinds) % reward.turns.size()]);
    reward.rewards = WorthFor(player, reward.rewards, level);
    rewards.push_back(std::move(reward));
  }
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
  ws::ActivityChangePush changes;
  for (const LiveEvent& event : Rows<LiveEvent>()) {
    const int done = CountDeeds(deeds, event.counts);
    if (done <= 0 || !event.IsRunning() || CountItem(player, game::kLevelKey) < event.level) continue;
    EventStanding& standing = player.Edit<EventStandings>().byRun[event.LatestRun()];
    if (standing.level == 0) standing.level = CountItem(player, game::kLevelKey);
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
  Rows<LiveEvent>(), Rows<EventReward>();
  game.Answer("activity.get.info", ListEvents);
  game.Answer("activity.get.reward", ClaimEventRewards);
  on.NewPeriod("live events", kDays, ForgetOldEvents);
  on.Deeds(CountForEvents);
  on.State(TellEvents);
}

}  // namespace server
