// The personal leagues: seasons in which the player's scores are ranked in a room and among everybody. Each
// base is a subject of its own. Their window is leagues/LeagueEntranceDialog.h.
#pragma once
#include "game/events/leagues/LeagueBadges.h"
#include "game/events/leagues/LeagueSeasons.h"
#include "game/events/leagues/LeagueTexts.h"
#include "game/events/leagues/LeagueWays.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Modules.h"

namespace game {

class LeagueMatchModule : public BaseModule,
                          public LeagueTables,
                          public LeagueTexts,
                          public LeagueWays,
                          public LeagueSeasons,
                          public LeagueBadges {
 public:
  LeagueMatchModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  bool IsModuleUnlock() const;
  // A season begins or ends.
  void AcceptLeagueMatchChangeEvent(const ws::PushLeagueInfoChange& message);

  // --- The league of the orders, and the one whose turn it is ---
  int GetOrderLeagueMatchScore() const { return GetLeagueMatchScoreByType(CurResidentType()); }
  int GetRotationLeagueMatchScore() const { return GetLeagueMatchScoreByType(CurRotationType()); }
  std::string GetResidentLeagueMatchPath() const { return GetLeagueMatchPath(CurResidentType()); }
  std::string GetRotationLeagueMatchPath() const { return GetLeagueMatchPath(CurRotationType()); }

  // --- Points for what the player does ---
  bool CheckShowResidentLeagueMatchScore() const;
  bool CheckItemShowRotationLeagueMatchScore(int itemId) const;
  // These count a score ahead of the server, and return the score to show. Nothing while no such league runs.
  std::vector<ItemConf> AddRotationLeagueMatchScore(int itemId);
  std::vector<ItemConf> AddResidentLeagueMatchScore(const std::vector<ItemConf>& goods);
  std::vector<ItemConf> AddHarborLeagueMatchScore(const std::vector<ItemConf>& goods);
  std::vector<ItemConf> AddIslandLeagueMatchScore(int power);

  // --- As live events: 101 is the league of the orders, 102 the one whose turn it is ---
  LeagueMatchType GetLeagueMatchTypeByActivityType(int activityType) const;
  Phrase GetLeagueMatchActivityTimeStr(int activityType) const;
  void ShowLeagueMatchActivityDialog(int activityType) const;

  void SetBuildingUID(int64_t uid) { buildingUid_ = uid; }
  int64_t BuildingUID() const { return buildingUid_; }

 private:
  void CheckLeagueMatchChangeEvent();

  std::map<LeagueMatchType, int> cacheChangeEvent_;  // a LeagueChangeType each
  int64_t buildingUid_ = 0;
};

inline LeagueMatchModule& LeagueMatches() { return Modules::LeagueMatchModule(); }

}  // namespace game
