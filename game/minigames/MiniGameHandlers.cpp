/*
 * Binds the server's mini-game and island events to the code that takes them. BindMiniGameHandlers
 * registers one handler for each event name: a member function of a module, or a small function
 * above it that passes the message on. The calls chained to a registration set how that event is
 * treated, so they have to be kept with it.
 */
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/events.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/ServerEventManager.h"

namespace game {

namespace {

void TakeBait(const ws::BaitInfo& bait) { GameManager::CollectModule().GetBaitInfo(bait); }

void TakeIslandTasks(const ws::PushIslandDailyTask& tasks) {
  GameManager::IslandModule().OnPushGameIslandTask(tasks);
}
void ChangeIslandTasks(const ws::PushIslandDailyTask& tasks) {
  GameManager::IslandModule().OnPushGameIslandTaskChange(tasks);
}

// Acts on refusals alone. The reply of a refused collection still carries the place and the
// energy, and both go to the module to set things right.
void CollectOnIsland(const ws::IslandMakeCollectResp& reply, int errCode) {
  if (errCode != 0) GameManager::IslandModule().OnGetPushIsLandCollectError(reply.id(), reply.energy());
}

}  // namespace

void BindMiniGameHandlers(ServerEventManager& on) {
  on.Push("game.bait.info", &TakeBait).AfterScene();
  on.Push("game.gameplay.data", &CollectModule::GetGamePlayData).AfterScene();
  on.Push("game.gameplay.data.change", &CollectModule::GetGamePlayDataChange).AfterScene();
  on.Push("gameplay.start", &CollectModule::AcceptStartGameModule);
  on.Push("gameplay.event", &CollectModule::AcceptPlayEvent);
  on.Push("gameplay.data.action", &CollectModule::GetGamePlayDataChangeNew);
  on.Push("gameplay.data.find", &CollectModule::OnGetGameplayDataResp).Question().Needed().WholeState();
  on.Push("gameplay.chest.get", &CollectModule::OnGetGameplayChestRewardResp);

  on.Push("game.island.gen.item", &IslandModule::OnPushIsLandGenItem);
  on.Push("game.island.task", &TakeIslandTasks).WholeState();
  // Names the event of the full task list, which ties this change to the same state as the line
  // above.
  on.Push("game.island.task.change", &ChangeIslandTasks).WholeState("game.island.task");
  on.Push("game.theme.card.change", &IslandModule::OnGameThemeCardChange);
  on.Push("activity.island.info", &IslandModule::OnGetIslandInfo).Question().Needed().WholeState();
  on.Push("activity.island.collect", &CollectOnIsland).TellsRefusal();
}

}  // namespace game
