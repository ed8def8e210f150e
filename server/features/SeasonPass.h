// The season pass: tasks bring points, and points reach the levels of pass_levels.csv. The points are the
// player's count of kGoldenPassScoreKey; the premium track comes with the reward kGoldenPassKey.
#pragma once
#include "server/Deeds.h"
#include "server/Realm.h"

namespace server {

struct SeasonPass {
  bool isPremium = false;
  std::vector<int> freeClaims, paidClaims;  // levels
  std::map<int, int> progress;              // by task
  std::vector<int> claimedTasks;
  int level = 0;  // the player's when the season began: goals stay as they were for it
  FIELDS(isPremium, freeClaims, paidClaims, progress, claimedTasks, level)
};

// Until when the player's name is golden: as long as their pass holds, which ends with its season. 0 without
// one.
Moment GoldenNameOf(Player& player);

struct PassTask {
  static constexpr auto kSheet = "pass_tasks";
  int id = 0;
  int turn = 0;     // a daily task comes on every third day: 1, 2 or 3. 0: a challenge
  int release = 0;  // of a challenge: days after the season's start
  int type = 0;     // game::TaskType
  Deed goal;
  int points = 0;
  FIELDS(id, turn, release, type, goal, points)

  bool IsDaily() const { return turn != 0; }
  bool IsOpen() const;
};

}  // namespace server
