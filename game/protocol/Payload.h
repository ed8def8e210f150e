// The message inside an envelope of the game server.
#pragma once
#include <stdexcept>

#include "engine/core/Log.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/envelope.pb.h"

namespace game {

// Throws when the payload isn't such a message. What is too large in it is cut down, see Bounds.h.
template <class Message>
Message ReadPayload(const ws::Resp& resp) {
  Message message;
  if (!message.ParseFromString(resp.pushdata().data()))
    throw std::runtime_error("the payload is no " + message.GetTypeName());
  if (const std::string field = Bound(message); !field.empty())
    engine::LogWarning("{} of a {} is out of bounds", field, message.GetTypeName());
  return message;
}

}  // namespace game
