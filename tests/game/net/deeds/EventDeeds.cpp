// The wheel, the pass, tracks, medals and what else pays for playing.
#include "game/events/AchievementsDataManager.h"
#include "game/events/ActivityModule.h"
#include "game/events/CareerMasterModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ResourceWheelModule.h"
#include "game/player/daily/SignInModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/ui/UIModule.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/DailySign.h"
#include "server/features/Leagues.h"
#include "server/features/Rewards.h"
#include "server/features/SeasonPass.h"
#include "server/features/Tasks.h"
#include "server/features/Wheel.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

using server::Verb;

// Books progress and hands out goods before the deeds run, so that there are rewards to claim
// without playing for them.
void Prepare(server::Player& player) {
  server::Did(player, {Verb::Harvested, kWheat, 1600});
  server::Did(player, {Verb::Delivered, kWheat, 70, kFreightStation});
  server::GiveReward(player, kGoldenPassKey, 1);
  server::GiveReward(player, kGoldenPassScoreKey, 3000);
  server::GiveItems(player, {{kLuckyDrawCouponKey, 5}});
  // Replaces the record of wheel 1 as a whole: five turns made, all dated to the current week.
  player.Edit<server::WheelTurns>().byWheel[1] = {.week = server::kWeeks.Current(), .spun = 5};
}

// Fulfils the daily tasks of the pass that are open and skips the others. GoalFor fits a task's
// goal to the player's pass level, which is read again for each task, and Did then books that goal
// as reached.
void DoPassTasks(server::Player& player) {
  for (const server::PassTask& task : server::Rows<server::PassTask>())
    if (task.IsDaily() && task.IsOpen())
      server::Did(player, server::GoalFor(player.Get<server::SeasonPass>().level, task.goal));
}

// Many of these rewards are claimed by tapping through the dialogs, so the paths must match the
// names and row numbers on screen. Rows count from 0.
const DeedList kEventDeeds(
    {"Events",
     {{"activity.get.reward",
       [](Doer& me) {
         me.Tap({"activityBtn", "rows/0/goButton"});
         me.Ask("chests/0/button");
       }},
      {"activity.turn.draw",
       [](Doer& me) { me.Ask([] { GameManager::ResourceWheelModule().SendTurnDrawReq(1, 1); }); }},
      {"activity.turn.box",
       [](Doer& me) {
         me.Ask([] { GameManager::ResourceWheelModule().SendGetTurnBoxProgressReq(1, 1, {}); });
       }},
      {"bp.score.get",
       [](Doer& me) {
         // Makes sure that there is a finished task for the search below.
         me.OnServer(DoPassTasks);
         const auto& tasks = GameManager::GoldenPassModule().dailyTaskInfos;
         // The first claimable task will do. One must exist, because the result is used without
         // comparing it with the end.
         const auto done = std::ranges::find_if(
             tasks, [](const auto& task) { return GoldenPassModule::CanClaim(task.second); });
         // The task's key is copied into the closure, so the request doesn't depend on the
         // iterator.
         me.Ask([task = done->first] { GameManager::GoldenPassModule().ClaimTask(task, nullptr); });
       }},
      {"bp.reward.get",
       [](Doer& me) {
         // The dialog has to be open before its button can be tapped; the tap is what sends the
         // request.
         GameManager::GoldenPassModule().ShowRewardDialog(1);
         me.Ask("levels/0/commonItem/button");
       }},
      {"bp.chest.open",
       [](Doer& me) {
         GameManager::GoldenPassModule().ShowRewardDialog(1);
         me.Ask("findBoxReward/button");
       }},
      {"achv.medal.task",
       [](Doer& me) {
         UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement, 1);
         me.AskForNext("achievementItems/0/claimButton");
       }},
      {"achv.medal.get",
       [](Doer& me) { me.Ask([] { GameManager::AchievementsDataManager().GetMedal(1, 11); }); }},
      {"activity.daily.sign",
       [](Doer& me) {
         // The calendar is replaced whole, so everything but the one day taken falls back to its
         // defaults.
         me.OnServer([](server::Player& player) { player.Edit<server::SignInCalendar>() = {.taken = 1}; });
         me.Ask([] { GameManager::SignInModule().TakeReward({400, 300}); });
       }},
      {"activity.prog.claim",
       [](Doer& me) {
         // Five filled crates are booked before the harbor is opened, so that the progress behind
         // the chest is there when it is tapped.
         me.OnServer([](server::Player& player) { server::Did(player, {Verb::FilledCrate, kWheat, 5}); });
         me.Tap({"harborBtn"});
         me.Ask("chest3/button");
       }},
      {"activity.league.reward",
       [](Doer& me) {
         me.OnServer([](server::Player& player) {
           // A finished match with 50 coins to collect is added on the server; no league has to be
           // played.
           server::AddResult(player, {.league = 1, .roomRank = 2, .rewards = {{kCoinKey, 50}}});
         });
         me.Ask([] { GameManager::LeagueMatchModule().SendActivityLeagueRewardReq(LeagueMatchType::Order); });
       }},
      {"101", [](Doer& me) { me.Ask([] { GameManager::CareerMasterModule().Upgrade(kWheat); }); }}},
     Prepare,
     14});

}  // namespace
}  // namespace game
