/*
 * Changes the status in a fixed order: dialogs close, the old one leaves, the pointer moves, the
 * new one enters, and then the signal is raised. Beside that it keeps the logics in the order of
 * their arrival.
 */
#include "game/minigames/tilematch/app/ApplicationStatus.h"

#include "engine/core/Log.h"

namespace game::AnimalMatch {
namespace {

void Try(const std::function<void()>& call) {
  try {
    call();
  } catch (const std::exception& error) {
    LogError("{}", error.what());
  }
}

}  // namespace

Task<> ApplicationStatusBase::InChangeScene(std::function<void()> handle) {
  if (handle) Try(handle);
  co_return;
}

void ApplicationStatusManager::Enter(ApplicationStatusBase& status, std::string_view name) {
  current_->CloseAllUI();
  current_->OnExitStatus();
  current_ = &status;
  currentName_ = name;
  status.OnEnterStatus();
  onStatusChange.Raise(status);
}

void GlobalLogicManager::Init(std::string_view name, std::unique_ptr<ApplicationGlobalLogicBase> logic) {
  if (std::ranges::any_of(logics_, [name](const auto& known) { return known.first == name; }))
    return LogError("{} is Inited!", name);
  // It is stored before its Init runs. The reference is to the object, not to the vector's slot,
  // so it outlives a growing vector.
  ApplicationGlobalLogicBase& added = *logics_.emplace_back(name, std::move(logic)).second;
  Try([&] { added.Init(); });
}

void GlobalLogicManager::OnUpdate() {
  for (const auto& known : logics_) Try([&] { known.second->Update(); });
}

}  // namespace game::AnimalMatch
