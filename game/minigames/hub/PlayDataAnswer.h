// Published on the event bus: the server has answered a change of a mini-game's values.
#pragma once

namespace game {

struct PlayDataAnswer {
  int errCode = 0;  // a NetWorkErrorCode; 0: it took them
};

}  // namespace game
