// The hints for a player who doesn't know what to do next: what each level has, and where they lead.
#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/StopScope.h"
#include "game/config/records/UserBaseConfig.h"

namespace game {

class SoftGuideInfo {
 public:
  // How often a hint comes up: as configured, or rarely once the player has followed it.
  int GetSoftGuideAppearRate(int level, int itemId, SoftGuideType type) const;
  void SetMinRate(int itemId) { changeRate_[itemId] = 1; }
  void SetChangeRate(int itemId) { changeRate_[itemId] = 10; }
  void Reset() { changeRate_.clear(), wait_.Stop(); }

  // The text key of the hint, or "".
  static std::string GetSoftGuideKey(int level, int itemId, SoftGuideType type);
  static std::vector<SoftGuideData> GetSoftGuides(int level);
  static std::vector<int> GetAllSoftGuideLevel();  // of each hint
  // Idle seconds, 0 for a level without hints: until another hint comes, until the first, and how much later
  // each further one comes.
  static int GetSoftGuideChangeTime(int level);
  static int GetSoftGuideAppearTime(int level);
  static int GetSoftGuideAddTime(int level);

  // Leads the player to what the hint is about.
  void GuideJumpTask(int unitId, SoftGuideType type);

 private:
  std::unordered_map<int, int> changeRate_;  // by item
  engine::StopScope wait_;
};

}  // namespace game
