/*
 * Ties the names of the server's messages to the functions that take them. BindShellHandlers makes
 * the entries; some lead straight to GameManager, others through small functions that unpack the
 * message or log it first. The entries made with Kind name no function here.
 */
#include "engine/core/Log.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/Reconnection.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

void TakeServerTime(const ws::PushServerTimeToClientResp& resp) {
  Run::Get<ServerTimeManager>().SetTimeStamp(Low32(resp.servertime()));
}

void TakeOwnProfile(const ws::GetUserInfoResp& resp) {
  if (const int error = resp.commonresp().errcode(); error != 0) {
    LogError("GetUserInfoResp Error, errCode:{}", error);
    EventTipMessage::ShowTipMessage("GetUserInfoResp Error");
  } else {
    LogInfo("GetUserInfoResp Success");
  }
  // Reached after an error too, so OnGetUserInfo gets the answer in both cases.
  Run::Get<GameManager>().OnGetUserInfo(resp);
}

}  // namespace

void BindShellHandlers(ServerEventManager& on) {
  on.Push("user.game.config", &GameManager::GetGameConfigRespData).Urgent();
  on.Push("game.enter.v2", &GameManager::OnGetEnterGame).Urgent();
  on.Push("user.server.time", &TakeServerTime).Question().Urgent();
  on.Push("rpc.user.info.get", &TakeOwnProfile).Question();
  on.Push(
      "41201", +[](const ws::PushUserOtherDeviceLogin&) { Reconnection::OnPushUserOtherDeviceLogin(); });

  on.Kind("user.report.progress").Question();
  on.Kind(kTellAgain).Question().Needed();
}

}  // namespace game
