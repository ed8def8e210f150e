// The player's counts have changed. Published on the event bus.
#pragma once

namespace game {

struct PlayerDataChangeEvent {
  bool isSet = false;  // by the server, not by what the player did
};

}  // namespace game
