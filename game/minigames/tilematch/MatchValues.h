// What the server keeps of animal tiles. A part of CollectModule.
#pragma once
#include "game/minigames/hub/PlayValues.h"

namespace game {

struct ItemConfData;

namespace MatchUI {
// The values have arrived.
struct RefreshActivityMatchDialog {
  bool data = false;
};
}  // namespace MatchUI

class MatchValues {
 public:
  // The keys of the values; those of the props are their item ids too.
  enum MatchDataType {
    Currentlevel = 1,
    StarNum = 2,
    balloonItemNum = 1010208,
    hourItemGlassNum = 1020208,
    roboticArmItemNum = 1030208,
    loudSpeakerItemNum = 1040208
  };
  struct MatchDataChangeModel {
    int dataType = 0;
    PlayDataAction action = PlayDataAction::Set;
    int value = 0;
  };

  static const ItemConfData* prop_balloon_conf() { return PropConf(balloonItemNum); }
  static const ItemConfData* prop_hourGlass_conf() { return PropConf(hourItemGlassNum); }
  static const ItemConfData* prop_robotArm_conf() { return PropConf(roboticArmItemNum); }
  static const ItemConfData* prop_loudSpeaker_conf() { return PropConf(loudSpeakerItemNum); }

  PlayPairs matchData;  // as the server has last told it
  std::vector<ChestInfo> matchChestList;
  int matchStartTime = 0, matchEndTime = 0;

  static void SendGetMatchData();
  void OnGetMatchDataResp(const ws::PlayDataFindResp& reply);
  void SaveMatchSeverData(const PlayPairs& values);
  // Copies the values into the game's own data. One that is no number is passed over.
  void InitMatchSeverData();

  static void SendMatchIntDataAdd(int dataType, int value);
  static void SendMatchIntDataSet(int dataType, int value);
  static void SendMatchIntDataDel(int dataType, int value);
  static void SendMatchLongDataSet(int dataType, int64_t value);
  void SendMatchDataChange(const std::vector<MatchDataChangeModel>& changes);
  static void SendGetMatchChestReward(int chestId);

  // A level was won.
  void ReportVictory(int stars);

  // Buys one more of a prop that the player has paid for here.
  void SendBuyPropItem(MatchDataType prop);
  // The purchase was refused; these are the true counts.
  void RollBackMatchItemNumData(const std::vector<ItemConf>& props);

  bool CheckMatchOpen() const;
  std::vector<ChestInfo> GetSortedMatchChestList() const;
  int GetMatchStarNum() const { return PlayValues::GetGameDataByKeyAndData(matchData, "2"); }
  int GetMatchCurLevelNum() const { return PlayValues::GetGameDataByKeyAndData(matchData, "1"); }

 private:
  static const ItemConfData* PropConf(int item);
};

}  // namespace game
