// The kinds of frames on the game's own socket.
#pragma once

namespace game {

constexpr int kRequestFrame = 1003, kSignedInElsewhereFrame = 2002;

}  // namespace game
