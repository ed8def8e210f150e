/*
 * Packs each event as JSON, together with the player's info and the time, for the platform to
 * report.
 */
#include "game/shell/FirebaseAnalyticsUtil.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Run.h"
#include "game/shell/PlatformAPI.h"
#include "game/shell/time/DateUtil.h"

namespace game {

void FirebaseAnalyticsUtil::SendEvent(Text event, Text ext) {
  JsonValue content;
  content.Set("info", GetBasicInfo());
  content.Set("localTime", std::to_string(DateUtil::NewDate()));
  // Without a text the key is left out, rather than sent empty.
  if (!ext.empty()) content.Set("ext", ext);
  Run::Get<PlatformAPI>().ReportEvent(event, ToJson(content));
}

void FirebaseAnalyticsUtil::SendOf(GameModuleId game, Text event, Text ext) {
  SendEvent(EnumName(game).append(event), ext);
}

}  // namespace game
