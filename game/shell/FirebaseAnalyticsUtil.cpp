#include "game/shell/FirebaseAnalyticsUtil.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Run.h"
#include "game/map/plots/MapLockModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/shell/PlatformAPI.h"
#include "game/shell/time/DateUtil.h"

namespace game {

namespace {

std::string GetBasicInfo() {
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

}  // namespace

void FirebaseAnalyticsUtil::SendEvent(Text event, Text ext) {
  JsonValue content;
  content.Set("info", GetBasicInfo());
  content.Set("localTime", std::to_string(DateUtil::NewDate()));
  if (!ext.empty()) content.Set("ext", ext);
  Run::Get<PlatformAPI>().ReportEvent(event, ToJson(content));
}

void FirebaseAnalyticsUtil::SendOf(GameModuleId game, Text event, Text ext) {
  SendEvent(EnumName(game).append(event), ext);
}

std::string FirebaseAnalyticsUtil::LevelOf(GameModuleId game) {
  return std::to_string(GameManager::CollectModule().GetGamePlayLevel(game));
}

}  // namespace game
