/*
 * Answers whether features, dialogs and leagues are open to the player. Features follow the list
 * that InitModuleConfig takes in, dialogs the gates in the base config that Init fetches, and
 * leagues their own config table. Features and leagues that aren't listed count as closed, while a
 * dialog that no gate names is open.
 */
#include "game/player/UnlockControlModule.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/GameBaseConfig.h"
#include "game/config/LanguageHelper.h"
#include "game/config/LeagueConfig.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/PlatformAPI.h"
#include "game/ui/EventTipMessage.h"

namespace game {

namespace {

// The text key of what speaks against it, or null.
const char* WhyClosed(const ModuleDialogUnlockConfData& gate) {
  // A version text that doesn't start with a number counts as 0, which closes each gate with a
  // minimum above 0. The version is asked first, so its message wins over the one about repair.
  if (std::atoi(PlatformAPI::Cvc().c_str()) < gate.minCvc) return "low_version_toast";
  return gate.isRepair == 1 ? "module_repair_toast" : nullptr;
}

}  // namespace

void UnlockControlModule::Init() {
  config_ = &*GameManager::ConfigModule().newConfigTable.gameBaseConfig;
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { buildRedPoint.UpdateAllLockDic(state.unitlocklist()); });
}

void UnlockControlModule::InitModuleConfig(const Repeated<ws::ModuleConfig>& list) {
  // The new list replaces the old one entirely. If a module appears twice, its last row counts.
  modules_.clear();
  for (const ws::ModuleConfig& row : list)
    modules_[UnlockModuleType(row.module())] = {row.locked() == 1, row.unlocklevel()};
}

bool UnlockControlModule::IfModuleUnlocked(UnlockModuleType type) const {
  return IfModuleUnlocked(type, GameManager::PlayerData().Level());
}
bool UnlockControlModule::IfModuleUnlocked(UnlockModuleType type, int level) const {
  const auto found = modules_.find(type);
  // Reaching the level is enough: a feature of level 10 is open at 10, unless it is locked.
  return found != modules_.end() && !found->second.isLocked && level >= found->second.level;
}
int UnlockControlModule::UnlockLevel(UnlockModuleType type) const {
  const auto found = modules_.find(type);
  // No real level reaches this, so callers can compare without asking whether the feature is
  // known.
  return found == modules_.end() ? INT32_MAX : found->second.level;
}

bool UnlockControlModule::IfModuleDialogUnlock(std::string_view dialog) const {
  // Until Init has run there are no gates to ask, so each dialog may open.
  if (!config_) return true;
  for (const ModuleDialogUnlockConfData& gate : config_->dialogUnlock) {
    if (std::ranges::find(gate.dialogs, dialog) == gate.dialogs.end()) continue;
    const char* why = WhyClosed(gate);
    // An open gate doesn't settle it, since a later one may name the same dialog. The first closed
    // gate does, and tells the player why.
    if (!why) continue;
    LogError("{} is closed: {}", gate.moduleName, why);
    EventTipMessage::ShowTipMessage(LanguageHelper::Text(why));
    return false;
  }
  return true;
}

bool UnlockControlModule::IsCanShow(int leagueMatchType) const {
  return GameManager::PlayerData().Level() >= LeagueUnlockLevel(leagueMatchType);
}
int UnlockControlModule::LeagueUnlockLevel(int leagueMatchType) const {
  const LeagueConfig& leagues = *GameManager::ConfigModule().newConfigTable.leagueConfig;
  const auto* row =
      FindRow(leagues.leagueTypeTargetItems, &RotationLeagueMatchConfData::typeId, leagueMatchType);
  return row ? row->unlockLevel : INT32_MAX;
}

}  // namespace game
