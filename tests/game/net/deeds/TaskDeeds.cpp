// The tasks of the day, hints and lessons.
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "server/Deeds.h"
#include "server/features/Tasks.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

void CompleteOne(server::Player& player) {
  const std::vector<server::DailyTask> tasks = player.Get<server::TaskDay>().tasks;
  server::Did(player, std::ranges::find(tasks, false, &server::DailyTask::isOffered)->goal);
}

const DeedList kTaskDeeds(
    {"Tasks",
     {{"task.action",
       [](Doer& me) {
         me.Tap({"taskButton/button", "salleTaskToggle", "salleTaskPanel/rows/0/button"});
         me.Ask("acceptButton");
       }},
      {"task.daily.reward",
       [](Doer& me) {
         me.OnServer(CompleteOne);
         me.Tap({"taskButton/button", "dailyTakToggle"});
         me.Ask("dailyTaskPanel/rows/0/completedButton");
       }},
      {"task.daily.box", [](Doer& me) {
         me.OnServer([](server::Player& player) { player.Edit<server::TaskDay>().points = 90; });
         GameManager::TaskModule().GetDailyTaskChestReward(ChestType::Novice);
         me.test.Play(3);
         me.Ask([&] { me.person.PressBack(); });
       }}}});

}  // namespace
}  // namespace game
