// Where every message of the game server comes in. Some are handled at once, some wait for the home scene,
// and the others until the modules and the player's state are there.
#pragma once
#include <deque>
#include <string_view>

#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/envelope.pb.h"

namespace game {

class MessageGate {
 public:
  void HandleMsgIncr(ws::Resp message);
  // A request of that event was sent.
  void OnSent(std::string_view event);
  // Once a frame: hands on what waited, in its order.
  void DequeueMsg();

 private:
  Task<> HandleNormalMsg(ws::Resp message);
  void Dispatch(const ws::Resp& message);

  std::deque<ws::Resp> msgQueue_;
};

}  // namespace game
