/*
 * Takes the modules through start, end and updates in the order of their registration.
 */
#include "game/shell/ModuleManager.h"

#include "engine/core/Failure.h"
#include "engine/core/Log.h"

namespace game {

void ModuleManager::InitModule() {
  for (BaseModule* module : modules_) {
    module->EndSession();
    Guard([&] { module->Init(); }, [](const Failure& failure) { LogError("初始化错误：{}", failure); });
  }
}

void ModuleManager::DestroyModule() {
  // Cleared first, so that MessageGate holds its queued messages back from modules that are being
  // destroyed.
  Run::Get<Situation>().isInitModule = false;
  for (BaseModule* module : modules_) {
    module->EndSession();
    Guard([&] { module->Destroy(); }, [](const Failure& failure) { LogError("销毁模块错误：{}", failure); });
  }
}

void ModuleManager::UpdateModule(bool ifCurrentType, ModuleType currentModuleType) {
  for (BaseModule* module : modules_) {
    const ModuleType type = module->Type();
    // For the current type Farm, the Farm and Common modules are updated and the others are
    // skipped.
    if (!ifCurrentType || type == ModuleType::Common || type == currentModuleType) module->ModuleUpdate();
  }
}

}  // namespace game
