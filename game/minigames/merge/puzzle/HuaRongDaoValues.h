// What the server keeps of animal parking, and which board comes next. A part of CollectModule.
#pragma once
#include <memory>

#include "game/minigames/hub/PlayValues.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTuning.h"

namespace game {

struct PuzzleTables;

// The first two bear the names that they have on the server.
struct HuaRongDaoData {
  int CurrentLevel = 0, IntegralCount = 0;
  int SeasonStartTime = 0, SeasonEndTime = 0;
  FIELDS(CurrentLevel, IntegralCount)
};

// The values have arrived.
struct RefreshActivityMatchDialog {};

class HuaRongDaoValues {
 public:
  static constexpr int PollingLevel = 53;  // the first of the boards that come again at random

  HuaRongDaoData huaRongDaoData;
  std::vector<ChestInfo> huaRongDaoChestList;
  int checkpointId = 0;         // the board to play
  bool isStartPolling = false;  // all boards are through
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
  // After the last board: one of the later ones, at random.
  void SetStartPollingData();
  // The board is won: the server hears of the points and the new level, and the next board is chosen.
  void PassCurLevel(int points);
  // The same without points.
  void SkipCurLevel();

 private:
  void Advance(int points);
};

}  // namespace game
