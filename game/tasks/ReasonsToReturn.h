// What waits for the player later and tomorrow: for who leaves, and for who looks what to do next.
#pragma once
#include "engine/core/Phrase.h"

namespace game {

// So many lines at most, the best reason first.
Phrase ReasonsToReturn(int most);

}  // namespace game
