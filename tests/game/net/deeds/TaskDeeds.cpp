// The tasks of the day, hints and lessons.
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "server/Deeds.h"
#include "server/features/Tasks.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

// Scripts the requests about daily tasks, hints and lessons. Progress is written on the server
// first, as a reached goal or as points, and the client then claims it by taps or by a module
// call. Both lesson deeds use the same lesson, one to start it and one to end it.
constexpr int kLesson = 10;

void CompleteOne(server::Player& player) {
  // Copied, so that the goal handed to Did stays valid while Did changes the player's records. At
  // least one task that isn't offered must exist, since the result of find is used directly.
  const std::vector<server::DailyTask> tasks = player.Get<server::TaskDay>().tasks;
  server::Did(player, std::ranges::find(tasks, false, &server::DailyTask::isOffered)->goal);
}

const DeedList kTaskDeeds(
    {"Tasks",
     {{"task.action",
       [](Doer& me) {
         me.Tap({"taskButton/button", "salleTaskToggle", "salleTaskPanel/rows/0/button"});
         me.AskForNext("acceptButton");
       }},
      {"task.daily.reward",
       [](Doer& me) {
         me.OnServer(CompleteOne);
         me.Tap({"taskButton/button", "dailyTakToggle"});
         me.Ask("dailyTaskPanel/rows/0/completedButton");
       }},
      {"task.daily.box",
       [](Doer& me) {
         // The points are set outright, so no tasks have to be done for the chest.
         me.OnServer([](server::Player& player) { player.Edit<server::TaskDay>().points = 90; });
         me.Ask([] { GameManager::TaskModule().GetDailyTaskChestReward(ChestType::Novice); });
       }},
      {"user.guide.start",
       [](Doer& me) {
         me.Ask(
             [] { WebsocketClient::SendEvent("user.guide.start", ws::GuideUserReq({.module = kLesson})); });
       }},
      {"user.guide.finish",
       [](Doer& me) { me.Ask([] { GameManager::GuideModule().SendEndMessageToSever(kLesson); }); }}}});

}  // namespace
}  // namespace game
