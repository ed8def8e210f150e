// Marks what gives the player something at each tap: a tap there is meant, however soon it follows the one
// that has closed a window over it. See Seen.h.
#pragma once
#include "engine/scene/Entity.h"

namespace engine {

class QuickTaps : public Component {};

}  // namespace engine
