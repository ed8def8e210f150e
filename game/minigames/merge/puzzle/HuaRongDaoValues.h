// What the server keeps of animal parking. A part of CollectModule.
#pragma once
#include <memory>

#include "game/minigames/hub/PlayValues.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTuning.h"
#include "game/rules/PuzzleStars.h"

namespace game {

struct PuzzleTables;

// The first three bear the names that they have on the server.
struct HuaRongDaoData {
  int CurrentLevel = 0, IntegralCount = 0;  // the level to win next, and the season's stars
  std::string Stars;                        // see PuzzleStars
  int SeasonStartTime = 0, SeasonEndTime = 0;
  FIELDS(CurrentLevel, IntegralCount, Stars)
};

// The values have arrived.
struct RefreshActivityMatchDialog {};

class HuaRongDaoValues {
 public:
  HuaRongDaoData huaRongDaoData;
  std::vector<ChestInfo> huaRongDaoChestList;
  std::shared_ptr<const PuzzleTables> puzzleTables;
  PuzzleTuning puzzleTuning;

  static void SendGetHuaRongDaoData();
  void OnGetHuaRongDaoDataResp(const ws::PlayDataFindResp& reply);
  // What names nothing here, or is no number, is passed over.
  void SaveHuaRongDaoData(const PlayPairs& values);
  // The server has refused a change: the game, where it is open, begins the board of the true level.
  void RollBackHuaRongDaoData();

  // Throws std::runtime_error when the boards can't be read.
  void InitHuaRongDaoConfig();
  int StarsOf(int level) const { return PuzzleStars::Of(huaRongDaoData.Stars, level); }
  // The server hears of a win. Returns how many of its stars are new: an earlier level that is played again
  // brings only what was missing.
  int PassLevel(int level, int stars);
};

}  // namespace game
