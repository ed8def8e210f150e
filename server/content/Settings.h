// The rules of the game that are single numbers. The server tells them to the game at the sign-in;
// settings.json has them under the names of the message.
#pragma once
#include "game/protocol/GameFwd.h"

namespace server {

const ::game_social_sdk::GameConfig& GameSettings();

}  // namespace server
