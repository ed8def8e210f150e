// Decides what one worker does next: work at one of their buildings, rest beside it, or wait at the building
// of their skill.
#pragma once
#include "game/npc/fsm/StateData.h"

namespace game {

enum class NpcPowerWorkState { Recovery, Work, Idle };

class NpcPowerWorkController {
 public:
  explicit NpcPowerWorkController(int npcId) : npcId_(npcId) {}

  // The buildings at which their target is being made or built.
  void UpdatePowerWorkData(const std::vector<Uid>& uids);
  NpcPowerWorkState GetNpcPowerWorkState() const;
  // None: they are free for a stroll. Each call goes on to the next of their buildings.
  std::optional<StateData> CheckNpcActionData();

 private:
  Construction* GetPowerTargetData();
  std::optional<Vec3> GetSkillBuildPos() const;

  int npcId_;
  std::vector<Uid> buildings_;
  std::set<Uid> visited_;  // in this round
};

}  // namespace game
