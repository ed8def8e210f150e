// Events that come round by the calendar. Each run has an id of its own, a score and levels of rewards.
#pragma once
#include "game/config/records/ItemConf.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/Realm.h"

namespace server {

struct LiveEvent {
  static constexpr auto kSheet = "events";
  static constexpr int kMostKinds = 100;
  int id = 0, type = 0;
  std::string title;
  int first = 0, days = 0, every = 0;  // it runs `days` of `every` days, from that day of the epoch on
  Deed counts;
  std::vector<int> pace;  // see the sheet
  int building = 0;       // where "go" leads
  bool opens = false;
  int feature = 0;  // opens it
  int islands = 0;  // to which its runs lead, one after the other
  FIELDS(id, type, title, first, days, every, counts, pace, building, opens, feature, islands)

  Cycle Runs() const { return {int64_t{every} * kDay, kEpoch + int64_t{first} * kDay}; }
  int LatestRun() const { return Runs().Current() * kMostKinds + id; }
  int IslandOf(int run) const { return islands == 0 ? 0 : 1 + (run / kMostKinds - 1) % islands; }
  int64_t Start(int run) const { return Runs().Start(run / kMostKinds); }
  int64_t End(int run) const { return Start(run) + int64_t{days} * kDay; }
  bool IsRunning() const { return Now() < End(LatestRun()); }
  bool Scores() const { return counts.verb != Verb::None; }
  // For whoever begins now, with today. What has ended is measured by all its days, and so is an island: it
  // is as large for who comes late.
  int DaysToPlay(int run) const {
    return islands == 0 && Now() < End(run) ? std::min(int((End(run) - Now() + kDay - 1) / kDay), days)
                                            : days;
  }
};

struct EventReward {
  int level = 0, score = 0;
  std::vector<game::ItemConf> rewards;  // as the sheet tells them: see WorthFor
  FIELDS(level, score, rewards)
};

struct EventStandings {
  struct Standing {
    int score = 0;
    std::vector<int> claimed;  // levels
    // The player's level at the first score, and the rewards as they were then. They hold until all is paid,
    // whatever sheets and levels become. Older data have none yet.
    int level = 0;
    std::vector<EventReward> track;
    FIELDS(score, claimed, level, track)
  };
  std::map<int, Standing> byRun;  // one that has ended stays until all is paid
  FIELDS(byRun)
};

}  // namespace server
