/*
 * Brings people onto the island, keeps them by id in `npcs_` and takes them away again. The
 * player's own wait until every lock is released; then InitNpcOnScene surveys the ground,
 * Reconnect fills `queue_`, and ModuleUpdate makes them one by one. People of a visited island,
 * guests and those at closed areas skip the queue, but they share `npcs_` and so go with the rest
 * in DestroyNpcOnScene. Once the player's own are placed, a timer hands the workers in
 * `npcTaskList` their next action.
 */
#include "game/npc/NpcModule.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/HiddenWork.h"
#include "engine/core/Lookup.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/ui/OfflineRewardsDialog.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/EventModuleUnlock.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/VisitHomeModule.h"

namespace game {
namespace {

constexpr std::string_view kDefaultNpcPoint = "46,0,68";
constexpr int kGuideNpcAvatarId = 1010110;
constexpr float kTaskTickSeconds = 5;

std::string_view ModelOf(const ws::Npc& npc) { return NpcDevelopmentInfo::GetNpcModel(npc.avatarid()); }

// At the level that brings workers, the first of them waters a growing crop to show what they are for.
std::optional<StateData> CheckGuideNpcCondition(int avatarId) {
  // The level must match exactly: a player who is already past it no longer gets the show. Without
  // a growing crop the result is empty too, and CreateNpcPrefab goes on as usual.
  const int level = GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::NpcCultivate);
  if (avatarId != kGuideNpcAvatarId || GameManager::PlayerData().Level() != level) return {};
  for (const Soil* plot : Soil::GetSoils()) {
    if (plot->plant && !plot->plant->CanHarvest(true))
      return StateData{avatarId, NpcActionStateType::Guide, NpcMoveData{plot->object->Position()},
                       plot->object->Get<Construction>()};
  }
  return {};
}

}  // namespace

void NpcModule::Init() {
  Run::Get<ResourceAnimController>().yetToTell.clear();
  // The locks may all be released before the player's level allows people, and then only this
  // event brings them. `isPlaced_` keeps later unlocks from starting everybody anew.
  subscriptions_ += Subscribe<EventModuleUnlock>([this](const EventModuleUnlock&) {
    if (!isPlaced_ && isOnFarm_ && CheckNpcSynchronousLocks()) InitNpcOnScene();
  });
}

void NpcModule::ModuleUpdate() {
  const bool isOnFarm = Run::Get<GamePlayScenes>().GetCurrentModuleType() == ModuleType::Farm;
  // The exchange stores the new value and compares the old one, so this acts only in the frame of
  // a change. `isOnFarm_` begins as true, so the first arrival is left to the locks.
  if (std::exchange(isOnFarm_, isOnFarm) != isOnFarm) isOnFarm ? InitNpcOnScene() : DestroyNpcOnScene();
  if (!isPlaced_) return;
  ground_.Update();
  if ((updateTimer_ += Run::Get<Clock>().FrameTime()) >= kTaskTickSeconds) CalculateNewNpcTask();
  if (queue_.empty()) return;
  Run::Get<engine::HiddenWork>().DoPart([this] {
    // The front is passed by reference, so it may be popped only after the figure is made.
    CreateNpcPrefab(queue_.front(), false);
    queue_.pop_front();
    return !queue_.empty();
  });
}

// --- Who there is ---

const ws::Npc* NpcModule::GetNpcConfig(int avatarId) const {
  // The result points into `npcConfig_`, so don't keep it past the next InitNpcConfig.
  const auto found = std::ranges::find(npcConfig_.npclist(), avatarId, &ws::Npc::avatarid);
  return found == npcConfig_.npclist().end() ? nullptr : &*found;
}

int NpcModule::GetAvatarIdByNpcId(std::string_view npcId) const {
  const auto found = std::ranges::find(npcConfig_.npclist(), npcId, &ws::Npc::id);
  return found == npcConfig_.npclist().end() ? 0 : found->avatarid();
}

NpcActionController* NpcModule::GetEntityMovement(std::string_view npcId) const {
  const auto found = npcs_.find(npcId);
  // An entry whose object is gone counts as nobody, which lets Reconnect queue that person again.
  return found != npcs_.end() && found->second ? found->second->Get<NpcActionController>() : nullptr;
}

NpcActionController* NpcModule::GetNpcByAvatarId(int avatarId) const {
  const ws::Npc* npc = GetNpcConfig(avatarId);
  return npc ? GetEntityMovement(npc->id()) : nullptr;
}

// --- Coming and going ---

void NpcModule::UnlockSynchronousLocks(Lock lock) {
  // A lock released twice counts once, but each call after the last lock still places everybody
  // anew.
  released_.insert(lock);
  if (isOnFarm_ && CheckNpcSynchronousLocks()) InitNpcOnScene();
}

bool NpcModule::CheckNpcSynchronousLocks() const {
  // 3 is the number of values in Lock; a new value there has to raise it.
  return released_.size() == 3 && GameManager::InitGameModule().npcParent &&
         GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::NpcModule);
}

void NpcModule::InitNpcConfig(const ws::NpcConfig& config) {
  // The server repeats itself after every refusal. That sends nobody back to where they began.
  if (released_.contains(Lock::NpcModule) && config.SerializeAsString() == npcConfig_.SerializeAsString())
    return;
  // Must be stored before the lock is released, because Reconnect reads it during that call.
  npcConfig_ = config;
  UnlockSynchronousLocks(Lock::NpcModule);
}

bool NpcModule::IsOnIsland(const ws::Npc& npc) const {
  return CheckNpcIsDefault(npc.avatarid()) ||
         GameManager::NpcDevelopmentModule().CheckNpcInit(npc.avatarid());
}

void NpcModule::InitNpcOnScene() {
  // Comes before the removal, so that the people of a visited island stay.
  if (IsVisiting()) return;
  DestroyNpcOnScene();
  if (!CheckNpcSynchronousLocks()) return;
  // Reconnect does nothing while this is false.
  isPlaced_ = true;
  ground_.Survey();
  Reconnect();
  InitLockNpcTask();
  GameManager::AreaModule().UpdateAreaNpc();  // theirs have just gone with the others
}

void NpcModule::Reconnect() {
  if (!isPlaced_) return;
  // Whoever still waited is found again below, since they have no figure yet; without the clearing
  // they would be queued twice.
  queue_.clear();
  for (const ws::Npc& npc : npcConfig_.npclist()) {
    if (!IsOnIsland(npc))
      ClearNpcPrefabByNpcId(npc.id());
    else if (!GetEntityMovement(npc.id()))
      queue_.push_back(npc);
  }
}

void NpcModule::InitFriendNpcOnScene(const ws::NpcConfig& config) {
  // This also leaves `isPlaced_` false, so during the visit ModuleUpdate neither updates the
  // ground nor hands out tasks.
  DestroyNpcOnScene();
  if (!CheckNpcSynchronousLocks()) return;
  ground_.Survey();
  for (const ws::Npc& npc : config.npclist()) {
    if (ModelOf(npc).empty())
      LogError("NpcModule CreateNpc error: {}", npc.avatarid());
    else if (CheckNpcIsDefault(npc.avatarid()) || GameManager::VisitHomeModule().CheckNpcInit(npc.avatarid()))
      CreateNpcPrefab(npc, false);
  }
}

void NpcModule::DestroyNpcOnScene() {
  isPlaced_ = false;
  queue_.clear();
  // The map is emptied first, so whoever asks for a person during the removal finds nobody.
  for (const auto& [npcId, npc] : std::exchange(npcs_, {}))
    if (npc) npc->Destroy();
}

void NpcModule::ClearNpcPrefabByNpcId(std::string_view npcId) {
  if (NpcActionController* npc = GetEntityMovement(npcId)) npc->DestroyNpcObject();
  npcs_.erase(std::string(npcId));
}

NpcActionController* NpcModule::Place(const ws::Npc& npc, std::string_view model) {
  // Null means either no model or an id that is already taken; CreateAreaNpcPrefab therefore looks
  // the person up afterwards instead of using this result.
  if (model.empty() || GetEntityMovement(npc.id())) return nullptr;
  const IVec3 cell = GridUtil::GetPos(npc.borngridpos().empty() ? kDefaultNpcPoint : npc.borngridpos());
  NpcActionController* made = NpcActionController::Create(
      npc, model, GridUtil::GetCellPositionFromGridCellIndex(cell), GameManager::InitGameModule().npcParent);
  npcs_[npc.id()] = made->object;
  return made;
}

void NpcModule::CreateNpcPrefab(const ws::Npc& npc, bool isUnlockState) {
  NpcActionController* made = Place(npc, ModelOf(npc));
  if (!made) return;
  made->isMyNpc = !IsVisiting();
  made->StartNpcAction();
  if (!made->isMyNpc) return;
  // The show for beginners goes before the celebration of a hiring, even when `isUnlockState` is
  // set.
  if (const std::optional<StateData> show = CheckGuideNpcCondition(npc.avatarid()))
    made->StateChange(*show);
  else
    isUnlockState ? made->PlayLevelUpState() : made->RequestStatus();
}

NpcActionController* NpcModule::CreateAreaNpcPrefab(int areaNpcState, int avatarId,
                                                    const std::string& npcId) {
  constexpr NpcPose kPoses[] = {NpcPose::CatchLand, NpcPose::Scratch, NpcPose::Festivities, NpcPose::Wave};
  const ws::Npc* record = GetNpcConfig(avatarId);
  if (!record) return nullptr;
  // Figures are kept by id, so a copy under another id can stand at an area while the same avatar
  // also walks about.
  ws::Npc copy = *record;
  copy.set_id(npcId);
  Place(copy, ModelOf(copy));
  NpcActionController* npc = GetEntityMovement(npcId);
  if (!npc) return nullptr;
  npc->GetAgent().SetEnabled(false);
  // State 0 takes CatchLand and 3 takes Wave. A negative state becomes a huge size_t, so like 4 it
  // plays no pose.
  if (size_t(areaNpcState) < std::size(kPoses)) npc->PlayAnimation(kPoses[areaNpcState]);
  npc->RotationToScreen();
  return npc;
}

NpcActionController* NpcModule::CreateGuest(const std::string& npcId, std::string_view model, Vec3 place) {
  if (!CheckNpcSynchronousLocks()) return nullptr;
  // Place refuses an id that is present, so an earlier guest of that id has to go first.
  ClearNpcPrefabByNpcId(npcId);
  // Place reads its position as text of a cell, so the guest stands at that cell's position and
  // not exactly at `place`.
  const std::string cell = GridUtil::GetPosStr(GridUtil::GetCellIndexFromWorldPosition(place));
  NpcActionController* guest = Place(ws::Npc({.id = npcId, .borngridpos = cell}), model);
  if (!guest) return nullptr;
  guest->isMyNpc = !IsVisiting();
  guest->StartNpcAction();
  return guest;
}

// --- What they do ---

void NpcModule::UpdateNpcPowerWork(int npcId, const std::vector<Uid>& uids) {
  // The first npcId is the key, the second goes to the controller's constructor. A controller that
  // exists is kept along with its turns.
  work_.try_emplace(npcId, npcId).first->second.UpdatePowerWorkData(uids);
}

std::optional<StateData> NpcModule::CheckNpcStateAction(int npcId) {
  return work_.try_emplace(npcId, npcId).first->second.CheckNpcActionData();
}

bool NpcModule::HasNpcStateAction(int npcId) const {
  // A copy is asked, so that no building loses its turn.
  const auto found = work_.find(npcId);
  return found != work_.end() && NpcPowerWorkController(found->second).CheckNpcActionData();
}

void NpcModule::ResetNpcCollectGuide() {
  if (NpcActionController* villager = GetNpcByAvatarId(1)) villager->RequestStatus();
}

Construction* NpcModule::AnyHouse() {
  const auto& map = Run::Get<BuildDataManager>();
  return ValueOr(map.constructions, map.GetRandomUniqueId(true));
}

void NpcModule::CalculateNewNpcTask() {
  updateTimer_ = 0;
  isFreshNpcTask = false;
  // The list is taken away whole before anybody is told, so a listener may add workers during the
  // loop; they wait for the next round. Workers who have left the island since are dropped, and
  // one without power work gets DefaultNpc.
  for (const int npcId : std::exchange(npcTaskList, {})) {
    if (IfNpcExist(npcId))
      onExecuteNpcActionEvent.Raise(
          CheckNpcStateAction(npcId).value_or(StateData{npcId, NpcActionStateType::DefaultNpc}));
  }
}

// --- While the player was away ---

void NpcModule::OnGetNpcProductInfo(const ws::PushNpcProductInfo& push) {
  // Each push replaces the rewards of the one before. The bars are told only as long as ShowDialog
  // hasn't been called.
  offlineRewards_ = ToItemConfs(push.offlinerewards());
  if (isFirst_) Run::Get<ResourceAnimController>().yetToTell = offlineRewards_;
}

bool NpcModule::ShowDialog() {
  // The exchange comes first, so a call without rewards uses up the only chance too.
  if (!std::exchange(isFirst_, false) || offlineRewards_.empty()) return false;
  const Phrase found = LanguageHelper::Text("npc_offline_des"),
               event = GameManager::ActivityModule().LastChance();
  OfflineRewardsDialog::ShowDialog(offlineRewards_, {}, event.empty() ? found : found + "\n" + event);
  return true;
}

}  // namespace game
