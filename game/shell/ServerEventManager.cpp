#include "game/shell/ServerEventManager.h"

#include "engine/core/Failure.h"
#include "engine/core/Log.h"

namespace game {

// One function for each feature that has events, beside its modules.
void BindAccountEvents(ServerEventManager& on);
void BindChatEvents(ServerEventManager& on);
void BindEventEvents(ServerEventManager& on);
void BindHomeEvents(ServerEventManager& on);
void BindMapEvents(ServerEventManager& on);
void BindMiniGameEvents(ServerEventManager& on);
void BindNpcEvents(ServerEventManager& on);
void BindPlayerEvents(ServerEventManager& on);
void BindProductionEvents(ServerEventManager& on);
void BindShellEvents(ServerEventManager& on);
void BindShopEvents(ServerEventManager& on);
void BindSocialEvents(ServerEventManager& on);
void BindTaskEvents(ServerEventManager& on);
void BindTradeEvents(ServerEventManager& on);

void ServerEventManager::Init() {
  for (auto* bind : {BindAccountEvents, BindChatEvents, BindEventEvents, BindHomeEvents, BindMapEvents,
                     BindMiniGameEvents, BindNpcEvents, BindPlayerEvents, BindProductionEvents,
                     BindShellEvents, BindShopEvents, BindSocialEvents, BindTaskEvents, BindTradeEvents}) {
    bind(*this);
  }
}

void ServerEventManager::Bind(std::string_view event, Handler handler) {
  handlers_.insert_or_assign(std::string(event), std::move(handler));
}

void ServerEventManager::DispatchEvent(const ws::Resp& resp) const {
  const std::string& event = resp.pushdata().event();
  const auto found = handlers_.find(event);
  if (found == handlers_.end()) {
    LogInfo("未找到事件处理方法: {}", event);
    return;
  }
  Guard([&] { found->second(resp); },
        [&](const Failure& failure) { LogInfo("事件{} 异常： {}", event, failure); });
}

}  // namespace game
