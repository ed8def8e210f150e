// What the server keeps of the sliding puzzle. A part of CollectModule.
#pragma once
#include "game/minigames/hub/PlayValues.h"

namespace game {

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
  HuaRongDaoData huaRongDaoData;
  std::vector<ChestInfo> huaRongDaoChestList;
  int checkpointId = 0;  // the board to play

  static void SendGetHuaRongDaoData();
  void OnGetHuaRongDaoDataResp(const ws::PlayDataFindResp& reply);
  // What names nothing here, or is no number, is passed over.
  void SaveHuaRongDaoData(const PlayPairs& values);
  // The server has refused a change: the game, where it is open, begins its board anew.
  void RollBackHuaRongDaoData();
};

}  // namespace game
