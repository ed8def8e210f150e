// One place of the mushroom bed.
#pragma once
#include "game/minigames/merge/mushroom/MushRoomConfDataManager.h"
#include "game/minigames/merge/mushroom/MushroomSavedData.h"

namespace game {

// Harvested lasts no time: the place is empty again at once.
enum class MushroomState { UnExist, Seedling, Maturity, Withered, Harvested };

struct MushroomModel {
  int Id = 0;  // the kind; -1 while none can be found
  int SlotId = 0;
  MushroomState mushroomState = MushroomState::UnExist;
  int lastStateChangeTimeStamp = 0;  // server seconds
  int due = 0;                       // of a growing one: when it goes on

  bool IsGrowing() const {
    return mushroomState == MushroomState::UnExist || mushroomState == MushroomState::Seedling;
  }
  bool CanHarvest() const {
    return mushroomState == MushroomState::Maturity || mushroomState == MushroomState::Withered;
  }
  // One step on: it sprouts, is grown, or withers.
  void ChangeState(int time) {
    if (mushroomState >= MushroomState::Withered) return;
    mushroomState = MushroomState(int(mushroomState) + 1);
    lastStateChangeTimeStamp = time;
    if (mushroomState == MushroomState::Withered) Id = kWitheredMushroom;
  }
  MushroomSavedData ToSaveData() const { return {SlotId, Id, int(mushroomState), lastStateChangeTimeStamp}; }
};

}  // namespace game
