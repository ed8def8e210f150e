// The message inside an envelope of the game server.
#pragma once
#include <stdexcept>

#include "game/protocol/GameFwd.h"
#include "game/protocol/game/envelope.pb.h"

namespace game {

// Throws when the payload isn't such a message.
template <class Message>
Message ReadPayload(const ws::Resp& resp) {
  Message message;
  if (!message.ParseFromString(resp.pushdata().data()))
    throw std::runtime_error("the payload is no " + message.GetTypeName());
  return message;
}

}  // namespace game
