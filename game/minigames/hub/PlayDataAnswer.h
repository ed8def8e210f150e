// The server has answered a change of a mini-game's values. Published on the event bus.
#pragma once

namespace game {

struct PlayDataAnswer {
  int errCode = 0;  // a NetWorkErrorCode; 0: it took them
};

}  // namespace game
