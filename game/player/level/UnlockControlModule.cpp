/*
 * Decides which features, dialogs and leagues are open. Features are looked up in modules_, which
 * the server's table fills; dialogs in closedDialogs_, which Init fills from the configuration;
 * leagues in their configuration rows. Init also gives UIModule the dialog check, so the
 * configuration has to be loaded before it runs.
 */
#include "game/player/level/UnlockControlModule.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/GameBaseConfig.h"
#include "game/config/records/LeagueConfig.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/PlatformAPI.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

const RotationLeagueMatchConfData* LeagueOf(int type) {
  const LeagueConfig& leagues = *GameManager::ConfigModule().newConfigTable.leagueConfig;
  return FindRow(leagues.leagueTypeTargetItems, &RotationLeagueMatchConfData::typeId, type);
}

}  // namespace

void UnlockControlModule::Init() {
  GameManager::UIModule().isUnlocked = [](std::string_view dialog) {
    return GameManager::UnlockControlModule().IfModuleDialogUnlock(dialog);
  };
  const int version = std::atoi(PlatformAPI::Cvc().c_str());
  for (const auto& gate : GameManager::ConfigModule().newConfigTable.gameBaseConfig->dialogUnlock) {
    // Being too old goes before repair. With minCvc 30, version 25 gets the version notice
    // whatever isRepair says; version 30 gets the repair notice if isRepair is 1, and otherwise
    // the gate closes nothing.
    const bool isOld = version < gate.minCvc;
    if (!isOld && gate.isRepair != 1) continue;
    const Refusal why = isOld ? Refusal{gate.moduleName + "版本过低", "low_version_toast"}
                              : Refusal{gate.moduleName + "正在维护中", "module_repair_toast"};
    // The first reason holds.
    for (const std::string& dialog : gate.dialogs) closedDialogs_.try_emplace(dialog, why);
  }
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { buildRedPoint.UpdateAllLockDic(state.unitlocklist()); });
}

void UnlockControlModule::InitModuleConfig(const Repeated<ws::ModuleConfig>& list) {
  // Each table replaces the one before, so a feature that the new one leaves out becomes closed.
  modules_.clear();
  for (const ws::ModuleConfig& row : list)
    modules_[UnlockModuleType(row.module())] = {row.locked() == 1, row.unlocklevel()};
}

bool IsOpen(UnlockModuleType feature) { return GameManager::UnlockControlModule().IfModuleUnlocked(feature); }

bool UnlockControlModule::IfModuleUnlocked(UnlockModuleType type) const {
  return IfModuleUnlocked(type, GameManager::PlayerData().Level());
}
bool UnlockControlModule::IfModuleUnlocked(UnlockModuleType type, int level) const {
  const auto found = modules_.find(type);
  // The lock goes before the level: a locked feature stays closed however high the level is.
  if (found != modules_.end()) return !found->second.isLocked && level >= found->second.level;
  LogInfo("IfModuleLocked: {} not exist", EnumName(type));
  return false;
}
int UnlockControlModule::UnlockLevel(UnlockModuleType type) const {
  const auto found = modules_.find(type);
  // Looks at the level only: a feature that is locked for everybody still reports its number here.
  return found == modules_.end() ? INT32_MAX : found->second.level;
}

bool UnlockControlModule::IfModuleDialogUnlock(std::string_view dialog) const {
  const auto closed = closedDialogs_.find(dialog);
  // A dialog without an entry is open, contrary to a feature without one.
  if (closed == closedDialogs_.end()) return true;
  LogError("{}", closed->second.log);
  Toast(closed->second.toast);
  return false;
}

bool UnlockControlModule::IsCanShow(int leagueMatchType) const {
  const auto* league = LeagueOf(leagueMatchType);
  return league && GameManager::PlayerData().Level() >= league->unlockLevel;
}
int UnlockControlModule::LeagueUnlockLevel(int leagueMatchType) const {
  const auto* league = LeagueOf(leagueMatchType);
  // Don't compare a level with this 0 to learn whether a league is open: an unknown kind would
  // pass, while IsCanShow refuses it.
  return league ? league->unlockLevel : 0;
}

}  // namespace game
