// The mushroom game's records as the server keeps them, in JSON.
#pragma once
#include "engine/core/Fields.h"

namespace game {

// A place of the bed.
struct MushroomSavedData {
  int SlotId = 0, MushroomId = 0, MushroomState = 0, LastStateChangeTimeStamp = 0;
  FIELDS(SlotId, MushroomId, MushroomState, LastStateChangeTimeStamp)
};

// A kind that was collected.
struct HandbookSavedData {
  int MushroomId = 0, Num = 0;
  bool isNew = false;  // and not looked at yet
  FIELDS(MushroomId, Num, isNew)
};

}  // namespace game
