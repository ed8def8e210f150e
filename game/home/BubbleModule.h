// Status bubbles that follow buildings, crops, workers and plots.
#pragma once
#include "game/config/ConfigEnums.h"
#include "game/map/BuildRecords.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class Selectable;

// Pending
class BubbleModule : public BaseModule {
 public:
  BubbleModule() : BaseModule(ModuleType::Common) {}

  void GetPushBuildTimeChange(const ws::Resp& resp) {}
  void OnOrderChange() {}
  void PlayBubbleChange() {}
  // Shows that a building is under construction, or waits for the player.
  void SetBuildStateBubble(Uid uid, BuildState state, int tipState, bool first) {}
  void RemoveAllBubbleFromObject(Uid uid) {}
  // The button on it that buys the rest of the time.
  void ShowFinishNowBtn(Uid uid, bool show) {}
  void ShowBuildingBubbles(bool show) {}
  // Whether no construction of that kind waits. With `jump` the player is led to one that does.
  bool GetJumpBuildFromBubble(BuildingType type, bool jump) { return true; }
  // Who lives there or what it is for.
  void ShowBuildingInfo(Selectable& building) {}
  // Over the temporary store: that something has rotted, and which item is about to; 0: none.
  void ShowTemporaryStore(bool hasRotted, int aboutToRot) {}
};

}  // namespace game
