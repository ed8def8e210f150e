// What the analytics tell of the player. It comes from all over the game.
#include "game/map/plots/MapLockModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"

namespace game {

// Joins twelve numbers with "@", so level 5 and 100 coins begin the text as "5@100@". A reader can
// tell them apart by position only: the constant 0 holds the sixth place, and the last is how many
// entries mapInfos has.
std::string FirebaseAnalyticsUtil::GetBasicInfo() {
  const NewPlayerData& player = GameManager::PlayerData();
  const int64_t counters[] = {
      player.Level(),           player.Coin(),
      player.Diamond(),         player.Exp(),
      player.Population(),      0,
      player.GoldenPassScore(), player.Crystal(),
      player.Clover(),          player.CurrencyTypeMaterialCoin(),
      player.Vitality(),        int64_t(GameManager::MapLockModule().mapInfos.size())};
  return fmt::format("{}", fmt::join(counters, "@"));
}

std::string FirebaseAnalyticsUtil::LevelOf(GameModuleId game) {
  return std::to_string(GameManager::CollectModule().GetGamePlayLevel(game));
}

}  // namespace game
