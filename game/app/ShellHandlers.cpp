#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/events/AchievementsDataManager.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/EventModuleUnlock.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/Reconnection.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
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
  Run::Get<GameManager>().OnGetUserInfo(resp);
}

// What may have changed with the level, once the views of this frame have seen it.
Task<> UpgradeLevelAsync(int level, std::stop_token stop) {
  co_await NextFrame(stop);
  GameManager::NpcDevelopmentModule().GetNpcRedPointNum();
  GameManager::SoftGuideModule().UpgradeSoftGuideInfos(level);
  GameManager::CollectModule().CheckOpenAddCreateBubble();
  Publish(PushUpdateTask{{TaskType::JoinGuild, TaskType::AreaUnlock}});
  GameManager::AreaModule().UpdateAreaNpc();
  GameManager::DecorationHandbookInfoModule().UpdateLocalActivityRedDot();
}

// The last level-up that was accepted.
struct ResourceTag : PerSignIn {
  int64_t seq = 0;
};

void RaiseLevel(const ws::PushUserUpgradeInfo& info) {
  int64_t& last = Run::Get<ResourceTag>().seq;
  if (info.seq() < last) return;
  last = info.seq();
  GameManager::PlayerData().SetItems(ToItemConfs(info.itemlist()));
  LogInfo("服务器推送升级--------------------------------");
  if (Run::Get<GameManager>().isLoading) return;
  UpgradeLevelDialog::ShowDialog();
  const int level = GameManager::PlayerData().Level();
  if (level == GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::CityHall))
    GameManager::AchievementsDataManager().GetMedalInfo();
  Publish(EventModuleUnlock{level});
  Forget(UpgradeLevelAsync(level, Run::Get<GameManager>().SignInToken()));
}

}  // namespace

void BindShellHandlers(ServerEventManager& on) {
  on.Push("user.game.config", &GameManager::GetGameConfigRespData);
  on.Push("game.enter.v2", &GameManager::OnGetEnterGame);
  on.Push("user.server.time", &TakeServerTime);
  on.Push("rpc.user.info.get", &TakeOwnProfile);
  on.Push("game.user.upgrade.info", &RaiseLevel);
  on.Push(
      "41201", +[](const ws::PushUserOtherDeviceLogin&) { Reconnection::OnPushUserOtherDeviceLogin(); });
}

}  // namespace game
