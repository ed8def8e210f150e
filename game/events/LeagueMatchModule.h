// The personal leagues: seasons in which the player's scores are ranked in a room and among everybody. Their
// window is leagues/LeagueEntranceDialog.h.
#pragma once
#include <functional>
#include <map>

#include "engine/core/Phrase.h"
#include "game/events/leagues/Rankings.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

struct RotationLeagueMatchConfData;

// As the server numbers the leagues. Pictures and texts are called by these names.
enum class LeagueMatchType {
  None,
  Order,
  Breeding,
  FruitAndVegetable,
  Dessert,
  GourmetFood,
  Match,
  HuaRongDao,
  FriendLike,
  IsLand,
  Harbor,
  LaborUnion = 100
};

// Always there; one of several, in turns; of a game, and without rooms.
enum class LeagueMatchCycleType { Resident = 1, Rotation, GameResident };

struct LeagueMatchData : Rankings<ws::PersonalLeagueRankInfo> {
  int64_t EndTimeStamps = 0;  // Unix seconds; 0: no season is known
  bool IsOpen = true;         // the server had a ranking when it was last asked
  int RoomLevel = 1;

  int LeagueMatchScore() const { return seasonData_[0].SelfRankInfo.score(); }
  void SetLeagueMatchScore(int score);
  // The lists, but not the player's own places.
  void ClearSeasonData();
};

// A ranking has come. Published on the event bus.
struct RefreshLeagueMatch {
  LeagueMatchType MatchType;
};
// Rewards wait, or have been claimed. Likewise.
struct LeagueStatusEvent {};

class LeagueMatchModule : public BaseModule {
 public:
  LeagueMatchModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // --- The server's word ---
  void AcceptPushUserLeagueInfos(const ws::PushUserLeagueInfos& message);
  void AcceptLeagueMatchChangeEvent(const ws::PushLeagueInfoChange& message);
  void PushPushLeagueStatusInfo(const ws::Resp& resp);
  void AcceptGetPersonalLeagueRankRespV2(const ws::Resp& resp);
  static void SendLeagueMatchSeasonDataReq(LeagueMatchType type);
  // Claims what the ended season has brought.
  void SendActivityLeagueRewardReq(LeagueMatchType type);
  // They have been shown.
  void ClearSeasonRewards(LeagueMatchType type);

  // --- Seasons ---
  // The ended season while its rewards wait, else the one that runs.
  const LeagueMatchData& GetLeagueMatchData(LeagueMatchType type) const;
  // None for a number that is no league's.
  static LeagueMatchType GetLeagueMatchType(int id);
  const std::vector<int>& GetShowLeagueMatchType() const { return showLeagueMatchType_; }
  LeagueMatchType GetCurLeagueMatchTypeByCycleType(LeagueMatchCycleType cycle) const;
  LeagueMatchType CurResidentType() const { return curResidentType_; }
  LeagueMatchType CurRotationType() const { return curRotationType_; }
  bool IsModuleUnlock() const;
  bool CheckLeagueIsJoin(LeagueMatchType type) const;
  bool CheckShowResidentLeagueMatchScore() const;
  int64_t GetLeagueMatchEndTime(LeagueMatchType type) const { return Running(type).EndTimeStamps; }
  int GetResidentRoomLevel() const { return Running(curResidentType_).RoomLevel; }

  // --- The configuration. Null for a league without a row ---
  static const RotationLeagueMatchConfData* GetLeagueMatchConfData(LeagueMatchType type);
  static LeagueMatchCycleType GetLeagueMatchCycleType(LeagueMatchType type);
  // The score that it takes to be ranked.
  static int GetLeagueMatchScore(LeagueMatchType type);
  // The player has it.
  bool CheckLeagueIsUnlock(LeagueMatchType type) const;
  static int GetScoreKeyByMatchType(LeagueMatchType type);
  std::vector<ItemConf> GetRewardListByRank(LeagueMatchType type, LeagueMatchRangeType range, int rank) const;
  std::vector<ItemConf> GetAllRewardListByRank(LeagueMatchType type, int roomRank, int globalRank) const;

  // --- Scores ---
  int GetLeagueMatchScoreByType(LeagueMatchType type) const { return Running(type).LeagueMatchScore(); }
  int GetRotationLeagueMatchScore() const { return GetLeagueMatchScoreByType(curRotationType_); }
  int GetOrderLeagueMatchScore() const { return GetLeagueMatchScoreByType(curResidentType_); }
  bool CheckItemShowRotationLeagueMatchScore(int itemId) const;
  static ItemConf GetScoreRewardByItem(LeagueMatchType type, const std::vector<ItemConf>& goods);
  static int GetScoreAllCount(const std::vector<ItemConf>& goods);
  // These count what the player has just done ahead of the server, and return the score to show. Nothing
  // while no such league runs.
  std::vector<ItemConf> AddRotationLeagueMatchScore(int itemId);
  std::vector<ItemConf> AddResidentLeagueMatchScore(const std::vector<ItemConf>& goods);
  std::vector<ItemConf> AddHarborLeagueMatchScore(const std::vector<ItemConf>& goods);
  void AddLeagueMatchScore(LeagueMatchType type, int score);

  // --- Badges ---
  int GetAllLeagueReaCount() const;  // how many leagues have a reward
  bool GetLeagueReaCountByMatchType(LeagueMatchType type) const;
  // The player has seen it.
  void UpdateRedDot(LeagueMatchType type);
  // Whether this device hasn't told of that season yet.
  static bool GetIsNewLeagueMatch(LeagueMatchType type, int64_t seasonEnd);
  static void SetNewLeagueMatch(LeagueMatchType type, int64_t seasonEnd);

  // --- Texts and pictures ---
  static Phrase GetLeagueMatchNameByMatchType(LeagueMatchType type);
  static Phrase GetLeagueMatchDesByMatchType(LeagueMatchType type);
  static Phrase GetLeagueMatchRoomNameByMatchTypeAndRoomLevel(LeagueMatchType type, int roomLevel);
  static Phrase GetRoomNameByRoomLevel(int level);
  static std::string GetRoomIconByRoomLevel(int level);
  static std::string GetLeagueMatchPath(LeagueMatchType type);
  std::string GetRotationLeagueMatchPath() const { return GetLeagueMatchPath(curRotationType_); }
  std::string GetResidentLeagueMatchPath() const { return GetLeagueMatchPath(curResidentType_); }
  // Under the button that ends a season.
  static Phrase GetContinueTip(const std::vector<ItemConf>& rewards, int rank);

  // --- Ways in, and to the points ---
  void ShowLeagueMatchDialog(LeagueMatchCycleType cycle, LeagueMatchType type) const;
  // From the list of live events: 101 stands for the league of orders, 102 for the one whose turn it is.
  LeagueMatchType GetLeagueMatchTypeByActivityType(int activityType) const;
  Phrase GetLeagueMatchActivityTimeStr(int activityType) const;
  void ShowLeagueMatchActivityDialog(int activityType) const;
  // Leads the player to where that league's points are won; empty when there is no such place.
  static std::function<void()> GoActionOf(LeagueMatchType type);
  static void OnClickGoBtnEvent(LeagueMatchType type);

  void SetBuildingUID(int64_t uid) { buildingUid_ = uid; }
  int64_t BuildingUID() const { return buildingUid_; }

 private:
  LeagueMatchData& Running(LeagueMatchType type) { return running_[type]; }
  const LeagueMatchData& Running(LeagueMatchType type) const;
  void RefreshCurLeagueMatchType(LeagueMatchType type);
  void CheckLeagueMatchChangeEvent();
  void CheckLeagueMatchFinishTime();
  void NoteEnds();

  std::map<LeagueMatchType, LeagueMatchData> running_;
  std::map<LeagueMatchType, LeagueMatchData> results_;  // of ended seasons, until they are claimed
  std::map<int, int> status_;                           // by league, as the server numbers it
  std::map<LeagueMatchType, int> cacheChangeEvent_;     // a LeagueChangeType each
  std::vector<int> showLeagueMatchType_;
  LeagueMatchType curResidentType_ = LeagueMatchType::None, curRotationType_ = LeagueMatchType::None;
  int64_t nextEnd_ = 0;  // of the season that ends first
  int64_t buildingUid_ = 0;
};

}  // namespace game
