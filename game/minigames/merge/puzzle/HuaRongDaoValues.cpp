/*
 * Keeps the puzzle's level and stars in step with the server. An answer fills the data and the
 * chests and is then announced; a win is counted here first and sent afterwards. If the server
 * refuses, the values are fetched anew and an open game moves to the level that is known here.
 */
#include "game/minigames/merge/puzzle/HuaRongDaoValues.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/minigames/hub/GameTables.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTables.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/protocol/game/minigames.pb.h"

namespace game {

void HuaRongDaoValues::SendGetHuaRongDaoData() {
  PlayValues::SendGetGameplayData(GameModuleId::HuaRongDao, {"CurrentLevel", "IntegralCount", "Stars"});
}

void HuaRongDaoValues::OnGetHuaRongDaoDataResp(const ws::PlayDataFindResp& reply) {
  huaRongDaoChestList = PlayValues::ChestsOf(reply);
  SaveHuaRongDaoData(PlayValues::PairsOf(reply));
  huaRongDaoData.SeasonStartTime = Low32(reply.seasonstarttime());
  huaRongDaoData.SeasonEndTime = Low32(reply.seasonendtime());
  // Comes last, so that listeners already see the season's times and the chests.
  Publish(RefreshActivityMatchDialog{});
}

void HuaRongDaoValues::SaveHuaRongDaoData(const PlayPairs& values) {
  for (const auto& [key, value] : values) {
    // The try stands inside the loop, so one bad pair doesn't cost the others.
    try {
      PlayValues::SetDataByName(huaRongDaoData, key, value);
    } catch (const std::invalid_argument& error) {
      LogWarning("the puzzle's {}: {}", key, error.what());
    }
  }
}

void HuaRongDaoValues::RollBackHuaRongDaoData() {
  SendGetHuaRongDaoData();  // the stars of each level, too, were counted already
  // A scene that is still opening shows the right level by itself, and has no tables yet.
  if (PuzzleScene* scene = PuzzleScene::Get(); scene && scene->IsPlaying()) scene->JumpToNextLevel();
}

void HuaRongDaoValues::InitHuaRongDaoConfig() {
  // If loading throws, nothing is assigned and the former tables stay. Whoever shares the old ones
  // keeps them alive.
  puzzleTables =
      std::make_shared<PuzzleTables>(PuzzleTables::Load(GameTables::ConfigPath(GameModuleId::HuaRongDao)));
}

int HuaRongDaoValues::PassLevel(int level, int stars) {
  using enum PlayDataAction;
  HuaRongDaoData& data = huaRongDaoData;
  level = std::min(level, data.CurrentLevel);  // only developers are ahead of it
  const bool isAgain = level < data.CurrentLevel;
  // Only stars beyond the level's best count: 3 after an earlier 1 bring 2, and 1 after 3 brings
  // 0.
  const int fresh = std::max(0, stars - StarsOf(level));
  if (fresh > 0) {
    data.IntegralCount += fresh;
    data.Stars = PuzzleStars::With(data.Stars, level, fresh);
    std::vector<DataAction> changes{{Incr, "IntegralCount", std::to_string(fresh)}};
    // Replayed names the level just while the stars are added, so the order of the three matters.
    // The right side is built before the assignment, so changes[0] is still the old entry.
    if (isAgain) changes = {{Set, "Replayed", std::to_string(level)}, changes[0], {Del, "Replayed", ""}};
    PlayValues::SendChangeData(GameModuleId::HuaRongDao, changes);
  }
  // Winning the current level moves on even without new stars: at level 4, "5" is stored and sent.
  if (!isAgain)
    PlayValues::SendChangeData(GameModuleId::HuaRongDao, Set, "CurrentLevel",
                               std::to_string(++data.CurrentLevel));
  return fresh;
}

}  // namespace game
