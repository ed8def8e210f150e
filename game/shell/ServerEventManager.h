// Brings every message of the game server to the operation that its event name is bound to.
//
//   void BindNpcHandlers(ServerEventManager& on) {
//     on.Push("rpc.npc.tips", &NpcModule::AcceptRequestForNpcTips);
//
// What kind of message it is stands behind that, also for one whose answer nobody needs to hear:
//     on.Push("achv.medal.info", &AchievementsDataManager::PushGetMedalInfoResp).Question().WholeState();
//     on.Kind("user.report.progress").Question();
//
// The operation's parameter says what the payload is read as. It is called for a refusal too, whose payload
// is mostly empty: with a second parameter, `int errCode`, it learns the NetWorkErrorCode, 0 when all is
// well. One that takes a ws::Resp gets the envelope unread; one without a parameter is called for any
// payload, even a broken one. One that the module has from a base is bound as on.Push<Module, Message>(…):
// the base is no instance of the run.
#pragma once
#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Run.h"
#include "game/protocol/Payload.h"

namespace game {

struct MessageKind {
  // The request changes nothing on the server. So its refusal undoes nothing.
  MessageKind& Question() { return isQuestion = true, *this; }
  // A question that the game can't do without. What comes with a refusal is empty: instead of being heard, it
  // is asked again.
  MessageKind& Needed() { return isNeeded = true, *this; }
  // The player is told when it was refused.
  MessageKind& TellsRefusal() { return tellsRefusal = true, *this; }
  // Heard as soon as it arrives.
  MessageKind& Urgent() { return isUrgent = true, *this; }
  // Heard when the home scene stands.
  MessageKind& AfterScene() { return isAfterScene = true, *this; }
  // It takes the place of what this side knows, such as a list or a count. So it isn't heard when the player
  // has done something that the server hadn't heard of, but asked for again: see Underway.h. One that tells a
  // part of a state names the push that tells the whole.
  MessageKind& WholeState(std::string_view whole = "") {
    return state = whole.empty() ? event : whole, *this;
  }

  // The answer to a deed that brings such a state with it. It is heard all the same, and leaves the state
  // alone unless Underway::IsCurrent().
  MessageKind& AlsoState(std::string_view whole) { return isAlwaysHeard = true, WholeState(whole); }

  std::string event, state;
  bool isAlwaysHeard = false;
  bool isQuestion = false, isNeeded = false, tellsRefusal = false, isUrgent = false, isAfterScene = false;
};

class ServerEventManager {
 public:
  // Binds every event of the game.
  void Init();

  // The class's instance of the run is the one that is called. A name bound again replaces the earlier
  // binding.
  template <class Owner, class Message>
  MessageKind& Push(std::string_view event, void (Owner::*operation)(const Message&)) {
    return Bind(event, [operation](const ws::Resp& resp) {
      if constexpr (std::is_same_v<Message, ws::Resp>)
        (Run::Get<Owner>().*operation)(resp);
      else
        (Run::Get<Owner>().*operation)(ReadPayload<Message>(resp));
    });
  }
  // One that keeps the whole message takes it as `Message&&`.
  template <class Owner, class Argument>
  MessageKind& Push(std::string_view event, void (Owner::*operation)(Argument, int errCode)) {
    return Bind(event, [operation](const ws::Resp& resp) {
      (Run::Get<Owner>().*operation)(ReadPayload<std::remove_cvref_t<Argument>>(resp),
                                     resp.pushdata().errcode());
    });
  }
  template <class Owner>
  MessageKind& Push(std::string_view event, void (Owner::*operation)()) {
    return Bind(event, [operation](const ws::Resp&) { (Run::Get<Owner>().*operation)(); });
  }
  // For the few events that need more than one call.
  template <class Message>
  MessageKind& Push(std::string_view event, void (*function)(const Message&)) {
    return Bind(event, [function](const ws::Resp& resp) {
      if constexpr (std::is_same_v<Message, ws::Resp>)
        function(resp);
      else
        function(ReadPayload<Message>(resp));
    });
  }
  template <class Message>
  MessageKind& Push(std::string_view event, void (*function)(const Message&, int errCode)) {
    return Bind(event, [function](const ws::Resp& resp) {
      function(ReadPayload<Message>(resp), resp.pushdata().errcode());
    });
  }

  // A failure of the handler is logged, and so is a name that nothing is bound to.
  void DispatchEvent(const ws::Resp& resp) const;
  // What a name was said to be; a plain message without that.
  const MessageKind& KindOf(std::string_view event) const;
  MessageKind& Kind(std::string_view event);
  // The names that are bound.
  std::vector<std::string> Events() const {
    std::vector<std::string> events;
    for (const auto& [event, bound] : bound_)
      if (bound.handler) events.push_back(event);
    std::ranges::sort(events);
    return events;
  }

 private:
  using Handler = std::function<void(const ws::Resp&)>;
  struct Bound {
    MessageKind kind;
    Handler handler;  // empty when nobody needs to hear it
  };
  MessageKind& Bind(std::string_view event, Handler handler);

  std::unordered_map<std::string, Bound> bound_;
};

}  // namespace game
