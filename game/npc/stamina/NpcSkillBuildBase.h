// The buildings that show a worker's skill. They answer NpcSkillBuildEffectEvent, and change nothing in the
// game.
#pragma once
#include "game/npc/stamina/NpcSkillBuildEffectEvent.h"

namespace game {

class NpcSkillBuildBase : public Component {
 public:
  // Gives a construction its part, if it is such a building. Nobody calls those on a visited island, but
  // their robots stand there.
  static void Equip(Construction& building);

  void OnEnable() override;
  // All that it has sent out is gone, and who sat on it is on the ground.
  void OnDisable() override;

 protected:
  explicit NpcSkillBuildBase(NpcSkillBuildType type) : type(type) {}
  virtual void BuildStart(const NpcSkillBuildEffectEvent& event) = 0;
  virtual void Restart() = 0;

  const NpcSkillBuildType type;

 private:
  Subscriptions subscriptions_;
};

}  // namespace game
