#include "game/minigames/merge/puzzle/HuaRongDaoValues.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/minigames/hub/GameTables.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTables.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/shell/FirebaseAnalyticsUtil.h"

namespace game {

void HuaRongDaoValues::SendGetHuaRongDaoData() {
  PlayValues::SendGetGameplayData(GameModuleId::HuaRongDao, {"CurrentLevel", "IntegralCount"});
}

void HuaRongDaoValues::OnGetHuaRongDaoDataResp(const ws::PlayDataFindResp& reply) {
  huaRongDaoChestList = PlayValues::ChestsOf(reply);
  SaveHuaRongDaoData(PlayValues::PairsOf(reply));
  huaRongDaoData.SeasonStartTime = Low32(reply.seasonstarttime());
  huaRongDaoData.SeasonEndTime = Low32(reply.seasonendtime());
  if (!isStartPolling) checkpointId = huaRongDaoData.CurrentLevel;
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

void HuaRongDaoValues::RollBackHuaRongDaoData() {
  if (!isStartPolling) checkpointId = huaRongDaoData.CurrentLevel;
  // A scene that is still opening shows the right level by itself, and has no tables yet.
  if (PuzzleScene* scene = PuzzleScene::Get(); scene && scene->IsPlaying())
    scene->ShowLatestLevelInfo(checkpointId);
}

void HuaRongDaoValues::InitHuaRongDaoConfig() {
  puzzleTables =
      std::make_shared<PuzzleTables>(PuzzleTables::Load(GameTables::ConfigPath(GameModuleId::HuaRongDao)));
}

void HuaRongDaoValues::SetStartPollingData() {
  if (!isStartPolling && puzzleTables->ChessboardConfig.GetOrDefault(checkpointId)) return;
  isStartPolling = true;
  checkpointId =
      Run::Get<Random>().Range(PollingLevel, int(puzzleTables->ChessboardConfig.DataList().size()));
}

void HuaRongDaoValues::PassCurLevel(int points) {
  FirebaseAnalyticsUtil::LogGamePlayLevelOverEvent(GameModuleId::HuaRongDao, false);
  Advance(points);
}

void HuaRongDaoValues::SkipCurLevel() { Advance(0); }

void HuaRongDaoValues::Advance(int points) {
  // An earlier board that is played again changes nothing on the server.
  if (isStartPolling || checkpointId >= huaRongDaoData.CurrentLevel) {
    using enum PlayDataAction;
    const int level = ++huaRongDaoData.CurrentLevel;
    huaRongDaoData.IntegralCount += points;
    if (points > 0)
      PlayValues::SendChangeData(GameModuleId::HuaRongDao, Incr, "IntegralCount", std::to_string(points));
    PlayValues::SendChangeData(GameModuleId::HuaRongDao, Set, "CurrentLevel", std::to_string(level));
  }
  ++checkpointId;
  SetStartPollingData();
}

}  // namespace game
