// What the player's level opens may be open now: it has risen, or their whole state has come, at a sign-in as
// after a mini-game. Buttons and people look again, and the next lesson begins, or goes on where it was left.
// Published on the event bus.
#pragma once

namespace game {

struct EventModuleUnlock {
  int level;
};

}  // namespace game
