// The configuration files that the server names, brought to this device.
#pragma once
#include <stop_token>

#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"

namespace game {

// Downloads what is missing or has changed. False when a file couldn't be had, also after a few more
// attempts.
Task<bool> FetchConfigFiles(Repeated<ws::BaseConfig> files, std::stop_token stop);

}  // namespace game
