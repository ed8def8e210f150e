/*
 * Holds one table from event names to handlers and message kinds. Init lets each feature fill it
 * through Push and Kind, and DispatchEvent looks up the event of an arriving message and calls its
 * handler. Init has to run before messages are dispatched, or they are only logged.
 */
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

// Binding again replaces the handler but keeps the marks set on the kind before. The returned
// reference stays good while more events are added, since an unordered_map doesn't move its
// elements when it grows.
MessageKind& ServerEventManager::Bind(std::string_view event, Handler handler) {
  MessageKind& kind = Kind(event);
  bound_[kind.event].handler = std::move(handler);
  return kind;
}

MessageKind& ServerEventManager::Kind(std::string_view event) {
  const std::string name(event);
  // An entry that exists is left untouched, so Kind may come before or after Push for the same
  // name.
  return bound_.try_emplace(name, Bound{.kind = {.event = name}, .handler = {}}).first->second.kind;
}

const MessageKind& ServerEventManager::KindOf(std::string_view event) const {
  // Static because a reference to it is returned.
  static const MessageKind kPlain;
  const auto found = bound_.find(std::string(event));
  return found == bound_.end() ? kPlain : found->second.kind;
}

void ServerEventManager::DispatchEvent(const ws::Resp& resp) const {
  const std::string& event = resp.pushdata().event();
  const auto found = bound_.find(event);
  // An event known only through Kind has an entry but no handler, and ends here too.
  if (found == bound_.end() || !found->second.handler) {
    LogInfo("未找到事件处理方法: {}", event);
    return;
  }
  // A handler that fails is logged with its event, and the failure doesn't reach the caller.
  Guard([&] { found->second.handler(resp); },
        [&](const Failure& failure) { LogError("事件{} 异常： {}", event, failure); });
}

}  // namespace game
