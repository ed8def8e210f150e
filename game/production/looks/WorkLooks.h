// What the player sees of the work in a building: smoke and wheels, bees, animals, or that it stands still.
#pragma once
#include "engine/scene/Object.h"
#include "game/rules/ProductRecords.h"

namespace game {

void ShowWork(Object& building, const UserProduct& product);

}  // namespace game
