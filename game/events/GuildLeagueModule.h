// The league of the clans. It has a page among the others, leagues/LeagueMatchBase.h.
#pragma once
#include "engine/core/Phrase.h"
#include "engine/scene/Object.h"
#include "game/events/LeagueMatchModule.h"

namespace game {

// Published on the event bus.
struct RefreshGuildLeagueHistoryDialogEvent {
  std::vector<ws::RoomLevelRank> RoomLevelRankList;
};

// What this device has noted, by the player's id: when, and whether the bubble shows since.
struct GuildLeagueLocalData {
  struct Tip {
    int64_t Item1 = 0;
    bool Item2 = false;
    FIELDS(Item1, Item2)
  };
  std::map<int, Tip> GuildTipData;
  FIELDS(GuildTipData)
};

class GuildLeagueModule : public BaseModule {
 public:
  GuildLeagueModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  void AcceptGetGuildLeagueRankResp(const ws::GetGuildLeagueRankResp& message);
  void AcceptGetGuildLeagueHistoryResp(const ws::GetGuildLeagueHistoryResp& message);
  static void SendGetGuildLeagueRankReq();
  static void SendGetGuildLeagueHistoryReq();

  const LeagueMatchData& GetGuildLeagueData() const { return leagueData_; }
  // The player has seen the season's rewards.
  void ClearSeasonAllRewards() { leagueData_.ClearSeasonAllRewards(); }
  std::vector<ItemConf> GetRewardListByRank(LeagueMatchRangeType range, int rank) const;
  // For a place in the room and one among all clans together.
  std::vector<ItemConf> GetAllRewardListByRank(int roomRank, int globalRank) const;
  // What the player delivers counts for their clan now.
  static bool IsScoring();
  // The highest level of a room that clans play for.
  static int MaxRoomLevel();
  static Phrase GetGuildLeagueRoomName(int roomLevel);
  static std::string GetGuildLeagueRoomLevelIcon(int roomLevel);

  void ShowGuildLeagueMatchDialog();

  // --- The bubble over the league's hall ---
  // It is there at the start and after the end of each season, until the player has looked.
  int64_t guildLeagueBuildUid = 0;
  bool CheckGuildLeagueBubbleTipShow();
  void SetGuildLeagueBubbleTipRead();

 private:
  // Those that all members have filled together.
  struct Chests {
    int season = 0;
    std::string clan;
    int full = 0;
  };
  // Each member hears of a chest, whoever has filled it.
  void CelebrateChest();
  void ModuleCountTime();
  void SaveTip(bool isShown);

  LeagueMatchData leagueData_{.IsResting = true};
  Chests chests_;
  std::optional<GuildLeagueLocalData> localData_;  // read once
  int64_t checkedAt_ = 0;
};

}  // namespace game
