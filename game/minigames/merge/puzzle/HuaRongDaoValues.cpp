#include "game/minigames/merge/puzzle/HuaRongDaoValues.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/protocol/game/minigames.pb.h"

namespace game {

void HuaRongDaoValues::SendGetHuaRongDaoData() {
  PlayValues::SendGetGameplayData(GameModuleId::HuaRongDao, {"CurrentLevel", "IntegralCount"});
}

void HuaRongDaoValues::OnGetHuaRongDaoDataResp(const ws::PlayDataFindResp& reply) {
  huaRongDaoChestList = PlayValues::ChestsOf(reply);
  SaveHuaRongDaoData(PlayValues::PairsOf(reply));
  huaRongDaoData.SeasonStartTime = Low32(reply.seasonstarttime());
  huaRongDaoData.SeasonEndTime = Low32(reply.seasonendtime());
  checkpointId = huaRongDaoData.CurrentLevel;
  Publish(RefreshActivityMatchDialog{});
}

void HuaRongDaoValues::SaveHuaRongDaoData(const PlayPairs& values) {
  for (const auto& [key, value] : values) {
    try {
      PlayValues::SetDataByName(huaRongDaoData, key, value);
    } catch (const std::invalid_argument& error) {
      LogWarning("the puzzle's {}: {}", key, error.what());
    }
  }
}

// Pending
void HuaRongDaoValues::RollBackHuaRongDaoData() {}

}  // namespace game
