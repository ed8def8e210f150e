// The tasks of a player's day: those that they are given, those that the hall offers, and the chests that the
// points open. What they are stands in content/daily_tasks.csv.
#pragma once
#include <string>
#include <vector>

#include "game/config/records/ItemConf.h"
#include "server/Deeds.h"
#include "server/Realm.h"

namespace server {

struct DailyTask {
  enum Kind { kMain, kBranch, kOffer };
  static constexpr auto kSheet = "daily_tasks";

  int id = 0;  // below 1000 in the sheet; a player's also tells the day, so that yesterday's means nothing
  int kind = kMain;
  int from = 1, to = 999;  // levels
  int type = 0;
  Deed goal;
  std::vector<game::ItemConf> rewards;
  std::string line;  // of an offer: the key of its text

  // --- Of a player's own ---
  bool isOffered = false, isClaimed = false;
  int progress = 0;
  int visitor = 0;  // of a task about visitors: the request that "Go" leads to
  Moment time = 0;  // since when they have it
  FIELDS(id, kind, from, to, type, goal, rewards, line, isOffered, isClaimed, progress, visitor, time)

  bool IsDone() const { return progress >= goal.count; }
};

struct TaskDay {
  int day = 0;    // 0: they never had any
  int level = 0;  // the player's when it began: see WorthFor
  std::vector<DailyTask> tasks;
  int points = 0;
  std::vector<int> openedChests;
  std::vector<int> lateChests;  // of the day before: they could be opened, and weren't
  int lateLevel = 0;            // that day's
  FIELDS(day, level, tasks, points, openedChests, lateChests, lateLevel)
};

// The same goal for who plays at that level, in a round number. Fields and workshops grow more than what can
// be delivered.
Deed GoalFor(int level, Deed goal);

// What a task of any list asks for, as the game is told. It names the building in which that can be done,
// which is where "Go" leads.
ws::TaskConditionInfo ConditionOf(int type, const Deed& goal, int progress);

}  // namespace server
