// "Go": moves the camera to where something can be done, opens the window for it, and leaves word for that
// window's arrow. Where the target is missing, a notice says so or nothing happens.
#pragma once
#include <functional>

#include "game/config/records/ConfigEnums.h"
#include "game/rules/BuildRecords.h"
#include "game/rules/StashType.h"
#include "game/tasks/TaskArrows.h"
#include "game/tasks/TaskInfo.h"

namespace game {

class MapConstruction;

class TaskJumps : public TaskArrows {
 public:
  // To where the condition can be met: the table in TaskWays.cpp.
  void PerformTask(TaskCondition condition);

  // One goal leads at a time, the last that the player has chosen: the lesson that is on gives way.
  static void FollowOnly();

  // --- The camera alone ---
  // With `guide` a hand points at the building. `arrived` is called once it is in view.
  static void JumpToBuilding(IVec3 cell, bool guide, std::function<void()> arrived = nullptr);
  // The oldest of that kind. False when there is none.
  static bool JumpToUnit(int unitId, bool guide = false, std::function<void()> arrived = nullptr);
  // The plot of wild land to show next, or null.
  static MapConstruction* GetMapConstruction();

  // --- Building ---
  void JumpToBuildUI(BuildingType type);
  void JumpToBuildUI(int unitId);
  // To an unfinished one of that kind, else to the build store for one.
  void JumpToBuildUnit(int unitId);

  // --- Windows ---
  static void JumpStash(StashType type);
  void JumpToStashUpgrades(StashType type);
  static void JumpToHarborBuild();
  static void JumpToTradeReward();  // the player's market stall
  static void JumpPlayGame();
  static void JumpTurntable();
  static void JumpFish();

  // --- People ---
  void JumpToNpcBubble(int npcTaskId);
  void RecallNpc();  // the thief who is back at the watchtower
};

}  // namespace game
