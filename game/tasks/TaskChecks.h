// Whether the player can act on a task right now, with what the island and the warehouses hold. How far a
// task has come is the server's to say. Nothing here changes anything.
#pragma once
#include "game/config/records/ItemConf.h"
#include "game/rules/BuildRecords.h"
#include "game/rules/StashType.h"
#include "game/tasks/TaskInfo.h"

namespace game {

class Plant;
class Soil;

struct TaskChecks {
  static bool IsTaskComplete(const ws::TaskCommonInfo& task);

  // --- Building ---
  // Another copy can be begun: with the player's level, money and people.
  static bool BuildIsMixCount(int unitId);
  // A copy waits to be finished, and its materials are there; with `isJump` one under construction will do.
  static bool IsHaveBuildingState(int unitId, bool isJump);
  // What is being built or waits to be opened.
  using Sites = std::vector<const BuiltConstructionData*>;
  static Sites AllSites();
  // One of these is of that kind. Any home whose materials are there stands for all: nobody knows yet what
  // its people will be enough for.
  static bool IsUnderWay(int unitId, const Sites& sites);
  static bool BuildTaskIsComplete(int unitId, TaskType type, bool isJump);
  // The first kind of home that can be built to its end, of these the first that can be begun, and the first
  // that is on its way; or -1.
  static int GetCanBuildId(bool isJump);
  static int GetCanBuildIdNoRestrict(const std::vector<int>& homes);
  static int GetBuildingIdByTenement();
  // What the next piece of land takes, with its people, or the next level of a warehouse: `room` is the type
  // of the hint to it. Empty when there is none.
  static std::vector<ItemConf> CostOfRoom(TaskType room);
  static bool CanPayRoom(TaskType room);
  static bool ExpandMapTaskIsComplete() { return CanPayRoom(TaskType::MapExpandTip); }

  // --- The market ---
  // One of the player's stalls is free.
  static bool IsCreateTradingAdd();
  // A visitor's request that takes goods of that warehouse, or -1.
  static int IsCreateNpcOrderTask(StashType type);

  // --- Fields, workshops and warehouses ---
  static bool PlantTaskIsComplete(int crop);
  static bool ProductTaskIsComplete(int itemId);
  // The ripe crop that is seen best, and the first plot, or null.
  static Plant* PlanIsCanHarvest();
  static Soil* GetOneSoil();
  // A plot where that crop is ripe, else where it grows, else that is empty, else where another is ripe, else
  // any; or null. Of several the one that is seen best.
  static Soil* GetPlantCompletePlot(int crop);
  // The first product that waits in a workshop or pen; no uid when there is none.
  struct Waiting {
    Uid uid = 0;
    int itemId = 0;
  };
  static Waiting ProductIsComplete();
  static bool PlantAndProductIsComplete() { return PlanIsCanHarvest() || ProductIsComplete().uid; }
  // The warehouse has another level, and the materials for that are there.
  static bool StashTaskIsComplete(StashType type) {
    return CanPayRoom(type == StashType::Crop ? TaskType::StoreLvUpTip : TaskType::CargoStoreLvUpTip);
  }
};

}  // namespace game
