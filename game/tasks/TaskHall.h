// The tasks that the townsfolk offer in their hall. It shows only the oldest few, and fills its gaps from
// time to time; a restart changes neither the choice nor the time.
#pragma once
#include <optional>
#include <vector>

#include "game/tasks/TaskInfo.h"

namespace game {

// Published on the event bus: the hall shows other offers.
struct TaskHallRenewed {};

class TaskHall {
 public:
  std::vector<ws::TaskCommonInfo> TypeAccessibleTask;  // all offers, the oldest first
  // The offers that the hall has chosen to show.
  std::vector<ws::TaskCommonInfo> TypeAccessibleShowTask() const;
  // Null when there is no such offer.
  const ws::TaskCommonInfo* GetOffer(int taskId) const;

 protected:
  // Takes the sizes and times of the hall from there.
  void OpenHall(const ws::PushUserDailyTask& message);
  // Once a frame.
  void RenewHallWhenDue();
  void UpdateMissTask(const ws::TaskCommonInfo& offer);
  std::optional<ws::TaskCommonInfo> TakeOffer(int taskId);

 private:
  // From `least` up to, but without, `most`.
  struct Range {
    int least = 0, most = 0;
    static Range Of(const google::protobuf::RepeatedField<int>& bounds);
    int Draw(int inPlaceOfZero) const;
  };

  void InitTimeTask(const ws::PushUserDailyTask& message);
  void AddTimeTask();

  Range count_, seconds_;
  std::vector<int> shownIds_;
  std::optional<int> due_;  // in Unix seconds; none before the hall has opened
};

}  // namespace game
