// When there is a hint of each kind, and what it says.
//
// A new kind is a row of kPlainHints or a case in CreateTaskByType, and a row in TaskWays.cpp, which leads
// the player there. Whoever changes what it looks at publishes PushUpdateTask. The window at the end of the
// way asks IsTask and calls AddArrow: see TaskArrows.h.
#pragma once
#include <set>

#include "game/orders/OrderPromises.h"
#include "game/production/BuildTimeQueries.h"
#include "game/rules/BuildRecords.h"
#include "game/rules/StashType.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskChecks.h"
#include "game/tasks/TaskHints.h"

namespace game {

class HintMakers {
 public:
  static constexpr int kDreamsFrom = 6, kDreamsLeadFrom = 30;  // levels

  // Sees the island as it is now: make another after each change. `named`: the hints that there were before.
  HintMakers(TaskHints& hints, const std::vector<TaskCondition>& named);

  // Adds those of that kind that are due: none, one or a few.
  void CreateTaskByType(TaskType kind);
  // The player has read that already, and may be on their way there: wherever one of many is named, it stays
  // until it is done.
  bool IsNamed(TaskType type, int target, Uid uid = 0) const;

 private:
  void CreateProductTask();
  // Back to what the player has begun, as soon as something can be done for it.
  void CreateBegunTask();
  void CreateHarvestTask();
  // What of it matters most: feed, then what orders lack, then what lies in the way of hungry animals.
  // Without a uid if nothing is ready.
  BuildTimeQueries::ProductCompleteInfo MostWanted(
      const std::vector<BuildTimeQueries::ProductCompleteInfo>& ready) const;
  int NextBuilding() const;  // that the player can pay; 0 for none
  // What can be built now, and what the player saves for: something that is new to them. From level 6 on
  // they also read of their dream: the dearest that is open to them.
  void CreateBuildTask();
  struct Saving {
    int use;    // the most useful first
    int price;  // in coins
    int unitId;
    auto operator<=>(const Saving&) const = default;
  };
  // The next one and the dream, if any. Each stays until it is built: only a workshop or pen that has opened
  // since takes the place of anything else.
  std::vector<Saving> Savings() const;
  void AddSaving(const Saving& saving);
  // More land or a larger warehouse, once it can be paid, and how much of its price there is before that.
  void AddRoom(TaskType kind, TaskType room);
  void CreateBuildCompleteTask();
  void CreateAreaUnlockTask();
  void CreateOrderTask();
  void CreateSendGift();
  // To each friend for whose order the player makes goods.
  void CreatePromiseTask();
  void CreateAddLaborUnionTask();
  // To hire or train somebody, or what the next worker still takes: a goal for the days to come.
  void CreateNpcUnlockTask();
  // To who has never caught one.
  void CreateFishTask();
  void CreateTradingAddTask(TaskType kind, StashType type);
  void CreateNpcOrderTask(TaskType kind, StashType type);
  // For a warehouse that is fuller than `share` and can't be enlarged.
  void CreateFillingStashTask(TaskType kind, StashType type, float share, int target);

  void Add(TaskType kind, int target, int unitId = 0, Uid uid = 0);
  // The kind is looked at again then, and that costs one of its budget, if it has one.
  void LookAgain(TaskType kind, int64_t moment);
  // Of the first hint of that type; 0 when there is none.
  int TargetOf(TaskType type) const;

  TaskHints& hints_;
  const std::vector<TaskCondition>& named_;
  const std::vector<ws::UserOrderInfo> promised_ = OrderPromises::AsOrders();
  const NeededItems::Orders targets_;  // these, and those that the server wants the player to be led to
  const NeededItems needed_{targets_};
  const TaskChecks::Sites sites_ = TaskChecks::AllSites();
};

}  // namespace game
