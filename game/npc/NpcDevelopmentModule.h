// Levels and cards of the workers.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

struct Boosts;

// Pending
class NpcDevelopmentModule : public BaseModule {
 public:
  NpcDevelopmentModule() : BaseModule(ModuleType::Farm) {}

  void PushNpcLevelUpResp(const ws::Resp& resp) {}
  void GetNpcRedPointNum() {}
  // The text key for who does that job, 1 to 4.
  static std::string_view GetNpcExpertLanguageKey(int job) {
    constexpr std::string_view kKeys[] = {"npc_foster_plant", "npc_foster_product", "npc_foster_cultivate",
                                          "npc_foster_building"};
    return job >= 1 && job <= 4 ? kKeys[job - 1] : "";
  }
  int GetNpcLevel(int npcId) const { return 0; }  // 0: the player hasn't got that worker
  // How many workers of that job have reached the level.
  int CountNpcs(int job, int level) const { return 0; }
  // Each hired worker under their target, and the buff for beginners as `everything`.
  void AddBoosts(Boosts& boosts) const {}
};

}  // namespace game
