// A conversation that waits to be played.
#pragma once
#include "game/protocol/GameFwd.h"

namespace game {

struct NpcChatDialogData {
  int time = 0;                  // when it came, in Unix seconds
  ws::NpcDialogData dialogData;  // its first line
};

}  // namespace game
