// What the player could do next, and the way there. Each base is a subject of its own.
#pragma once
#include <functional>

#include "game/shell/BaseModule.h"
#include "game/tasks/DailyTasks.h"
#include "game/tasks/TaskChecks.h"
#include "game/tasks/TaskHints.h"
#include "game/tasks/TaskJumps.h"
#include "game/tasks/TaskTitles.h"

namespace game {

class TaskModule : public BaseModule,
                   public DailyTasks,
                   public TaskHints,
                   public TaskJumps,
                   public TaskChecks,
                   public TaskTitles {
 public:
  TaskModule() : BaseModule(ModuleType::Farm) {}

  void Init() override;
  void ModuleUpdate() override;

  // --- For a beginner who has nothing to do. Each once a day, and at its level alone ---
  static void ThreeLevelAction();  // Bob sends a gift
  Task<> FourLevelAction();        // a downpour
  // Rain, of which the server is told: a downpour, and the tutorial's drizzle.
  Task<> HeavyRain(std::function<void()> done = nullptr);
  Task<> BeforeSendHeavyRain(std::function<void()> done = nullptr);

 private:
  Task<> PlayEmptyTaskAction(std::stop_token stop);
};

}  // namespace game
