// The hub of the mini-games: starts them and keeps their values.
#pragma once
#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/minigames/GameModuleId.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class CollectModule : public BaseModule {
 public:
  CollectModule() : BaseModule(ModuleType::Common) {}

  // Gives 0 for every game; the id makes no difference to the answer.
  int GetGamePlayLevel(GameModuleId game) const { return 0; }
  void GetBaitInfo(const ws::BaitInfo& message) {}
  void GetGamePlayData(const ws::GamePlayData& message) {}
  void GetGamePlayDataChange(const ws::GamePlayDataChange& message) {}
  void AcceptStartGameModule(const ws::StartGamePlayResp& message) {}
  void AcceptPlayEvent(const ws::GamePlayEventResp& message) {}
  void GetGamePlayDataChangeNew(const ws::Resp& resp) {}
  void OnGetGameplayDataResp(const ws::PlayDataFindResp& message) {}
  void OnGetGameplayChestRewardResp(const ws::PlayDataChestResp& message) {}
  // A constant answer: callers that ask this first take the closed branch.
  bool CheckMatchOpen() const { return false; }
  void CheckOpenAddCreateBubble() {}
  void AfterLoadingInit() {}
  void RollBackMatchItemNumData(const std::vector<ItemConf>& props) {}
  // A public field that no method of this class writes, so it stays 0 until other code sets it.
  int64_t gameRoomUid = 0;
  // Static, so a title can be asked for without the module. The phrase is empty for every game.
  static Phrase GetGamePlayTitleString(GameModuleId game) { return {}; }
  // Mushrooms wait to be picked, and none is growing.
  bool HasMushroomReward() const { return false; }
};

}  // namespace game
