// Brings every message of the game server to the operation that its event name is bound to.
//
//   void BindNpcHandlers(ServerEventManager& on) {
//     on.Push("rpc.npc.tips", &NpcModule::AcceptRequestForNpcTips);
//
// The operation's parameter says what the payload is read as. It is called for a refusal too, whose payload
// is mostly empty: with a second parameter, `int errCode`, it learns the NetWorkErrorCode, 0 when all is
// well. One that takes a ws::Resp gets the envelope unread; one without a parameter is called for any
// payload, even a broken one. One that the module has from a base is bound as on.Push<Module, Message>(…):
// the base is no instance of the run.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Run.h"
#include "game/protocol/Payload.h"

namespace game {

class ServerEventManager {
 public:
  // Binds every event of the game.
  void Init();

  // The class's instance of the run is the one that is called. A name bound again replaces the earlier
  // binding.
  template <class Owner, class Message>
  void Push(std::string_view event, void (Owner::*operation)(const Message&)) {
    Bind(event, [operation](const ws::Resp& resp) {
      if constexpr (std::is_same_v<Message, ws::Resp>)
        (Run::Get<Owner>().*operation)(resp);
      else
        (Run::Get<Owner>().*operation)(ReadPayload<Message>(resp));
    });
  }
  // One that keeps the whole message takes it as `Message&&`.
  template <class Owner, class Argument>
  void Push(std::string_view event, void (Owner::*operation)(Argument, int errCode)) {
    Bind(event, [operation](const ws::Resp& resp) {
      (Run::Get<Owner>().*operation)(ReadPayload<std::remove_cvref_t<Argument>>(resp),
                                     resp.pushdata().errcode());
    });
  }
  template <class Owner>
  void Push(std::string_view event, void (Owner::*operation)()) {
    Bind(event, [operation](const ws::Resp&) { (Run::Get<Owner>().*operation)(); });
  }
  // For the few events that need more than one call.
  template <class Message>
  void Push(std::string_view event, void (*function)(const Message&)) {
    Bind(event, [function](const ws::Resp& resp) {
      if constexpr (std::is_same_v<Message, ws::Resp>)
        function(resp);
      else
        function(ReadPayload<Message>(resp));
    });
  }
  template <class Message>
  void Push(std::string_view event, void (*function)(const Message&, int errCode)) {
    Bind(event, [function](const ws::Resp& resp) {
      function(ReadPayload<Message>(resp), resp.pushdata().errcode());
    });
  }

  // A failure of the handler is logged, and so is a name that nothing is bound to.
  void DispatchEvent(const ws::Resp& resp) const;
  // The names that are bound.
  std::vector<std::string> Events() const {
    std::vector<std::string> events;
    for (const auto& [event, handler] : handlers_) events.push_back(event);
    return events;
  }

 private:
  using Handler = std::function<void(const ws::Resp&)>;
  void Bind(std::string_view event, Handler handler);

  std::map<std::string, Handler, std::less<>> handlers_;
};

}  // namespace game
