#include "game/shell/ServerEventManager.h"

#include "engine/core/Failure.h"
#include "engine/core/Log.h"

namespace game {

// One function for each feature that has events, beside its modules.
void BindAccountHandlers(ServerEventManager& on);
void BindChatHandlers(ServerEventManager& on);
void BindActivityHandlers(ServerEventManager& on);
void BindHomeHandlers(ServerEventManager& on);
void BindMapHandlers(ServerEventManager& on);
void BindMiniGameHandlers(ServerEventManager& on);
void BindNpcHandlers(ServerEventManager& on);
void BindPlayerHandlers(ServerEventManager& on);
void BindProductionHandlers(ServerEventManager& on);
void BindShellHandlers(ServerEventManager& on);
void BindShopHandlers(ServerEventManager& on);
void BindSocialHandlers(ServerEventManager& on);
void BindTaskHandlers(ServerEventManager& on);
void BindTradeHandlers(ServerEventManager& on);

void ServerEventManager::Init() {
  for (auto* bind :
       {BindAccountHandlers, BindChatHandlers, BindActivityHandlers, BindHomeHandlers, BindMapHandlers,
        BindMiniGameHandlers, BindNpcHandlers, BindPlayerHandlers, BindProductionHandlers, BindShellHandlers,
        BindShopHandlers, BindSocialHandlers, BindTaskHandlers, BindTradeHandlers}) {
    bind(*this);
  }
}

MessageKind& ServerEventManager::Bind(std::string_view event, Handler handler) {
  handlers_.insert_or_assign(std::string(event), std::move(handler));
  return Kind(event);
}

MessageKind& ServerEventManager::Kind(std::string_view event) {
  return kinds_.try_emplace(std::string(event), MessageKind{.event = std::string(event)}).first->second;
}

const MessageKind& ServerEventManager::KindOf(std::string_view event) const {
  static const MessageKind kPlain;
  const auto found = kinds_.find(event);
  return found == kinds_.end() ? kPlain : found->second;
}

void ServerEventManager::DispatchEvent(const ws::Resp& resp) const {
  const std::string& event = resp.pushdata().event();
  const auto found = handlers_.find(event);
  if (found == handlers_.end()) {
    LogInfo("未找到事件处理方法: {}", event);
    return;
  }
  Guard([&] { found->second(resp); },
        [&](const Failure& failure) { LogError("事件{} 异常： {}", event, failure); });
}

}  // namespace game
