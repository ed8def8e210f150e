#include "server/features/LiveEvents.h"

#include "game/config/records/ConfigRows.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using EventStanding = EventStandings::Standing;

struct EventReward {
  static constexpr auto kSheet = "event_rewards";
  int event = 0, level = 0, score = 0;
  std::vector<ItemConf> rewards;
  FIELDS(event, level, score, rewards)

  bool WaitsIn(int run, const EventStanding& standing) const {
    return event == run % LiveEvent::kMostKinds && standing.score >= score &&
           std::ranges::count(standing.claimed, level) == 0;
  }
};

const LiveEvent* EventOf(int run) {
  return game::FindRow(Rows<LiveEvent>(), &LiveEvent::id, run % LiveEvent::kMostKinds);
}

void DescribeStanding(int run, const EventStanding& standing, ws::ActivityInfo& info) {
  info.set_activityid(run);
  info.set_score(standing.score);
  info.mutable_getrewardlevel()->Add(standing.claimed.begin(), standing.claimed.end());
}

void DescribeEvent(int run, const LiveEvent& event, ws::ActivityListConfigConfData& config) {
  config.set_id(run);
  config.set_sortindex(event.id);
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
  int goal = 1;
  for (const EventReward& reward : Rows<EventReward>())
    if (reward.event == event.id) goal = std::max(goal, reward.score);
  for (const EventReward& reward : Rows<EventReward>()) {
    if (reward.event != event.id) continue;
    ws::ActivityRewardConfigConfData& row = *config.add_activityrewards();
    row.set_level(reward.level);
    row.set_value(reward.score);
    row.set_valuepercent(reward.score * 100 / goal);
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
    if (const LiveEvent* event = EventOf(run)) DescribeEvent(run, *event, *all.add_activityconfigs());
  player.Push("game.activity.info", all);
}

void ListEvents(Player& player, const ws::GetActivityInfoReq&, ws::GetActivityInfoResp& reply) {
  for (const auto& [run, standing] : player.Get<EventStandings>().byRun)
    DescribeStanding(run, standing, *reply.add_activityinfos());
}

void CountForEvents(Player& player, DeedList deeds) {
  ws::ActivityChangePush changes;
  for (const LiveEvent& event : Rows<LiveEvent>()) {
    const int done = CountDeeds(deeds, event.counts);
    if (done <= 0 || !event.IsRunning() || CountItem(player, game::kLevelKey) < event.level) continue;
    EventStanding& standing = player.Edit<EventStandings>().byRun[event.LatestRun()];
    CountUp(standing.score, done);
    DescribeStanding(event.LatestRun(), standing, *changes.add_activityinfos());
  }
  if (changes.activityinfos_size() > 0) player.Push("game.activity.change", changes);
}

void ClaimEventRewards(Player& player, const ws::ActivityRewardReq& request, ws::ActivityRewardResp& reply) {
  auto& standings = player.Edit<EventStandings>().byRun;
  std::vector<ItemConf> won;
  for (const ws::ActivityLevel& claim : request.activitylevels()) {
    const auto standing = standings.find(claim.activityid());
    const auto reward = std::ranges::find_if(Rows<EventReward>(), [&](const EventReward& row) {
      return standing != standings.end() && row.level == claim.level() &&
             row.WaitsIn(standing->first, standing->second);
    });
    if (reward == Rows<EventReward>().end())
      throw Refusal{game::NetWorkErrorCode::StateError, "no reward waits there"};
    standing->second.claimed.push_back(reward->level);
    won.insert(won.end(), reward->rewards.begin(), reward->rewards.end());
  }
  game::WriteItems(GiveRewards(player, won), *reply.mutable_rewards());
}

void ForgetOldEvents(Player& player, int lastDay) {
  if (lastDay == 0) return;
  std::erase_if(player.Edit<EventStandings>().byRun, [](const auto& held) {
    const LiveEvent* event = EventOf(held.first);
    const auto waits = [&](const EventReward& row) { return row.WaitsIn(held.first, held.second); };
    // An event that hasn't begun is from a time at which the server's clock was ahead.
    const bool runs = event && Now() >= event->Start(held.first) && Now() < event->End(held.first);
    return !event || (!runs && std::ranges::none_of(Rows<EventReward>(), waits));
  });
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
