/*
 * Fills the list of live events and refreshes it while it is open. The dialog first shows what the
 * module already holds, then asks the server, and each PushActivityInfoUpdate fills the rows
 * again. A row picks its look from the event's kind and starts its countdown. ActivityBubble
 * stands apart: a short hint beside a button that closes by itself.
 */
#include "game/events/liveevents/ActivityDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/EnumNames.h"
#include "game/base/kits/StringKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConf.h"
#include "game/events/ActivityModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/npc/ui/OfflineRewardsDialog.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/Const.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(ActivityPlacard, View)
VIEW(ActivityItem, View)
VIEW(ActivityDialog, UI::Dialog)
VIEW(ActivityBubble, View)

void ActivityItem::Awake() {
  // The event is marked as read before the row is filled again, so that InitData asks about the
  // flash after the mark is set. The jump comes last.
  goButton->onClick.Add([this] {
    LiveEvents().AddReadActivityBubbleTips(activityId_);
    InitData(activityId_);
    LiveEvents().JumpActivity(activityId_, 0);
  });
}

void ActivityItem::InitData(int activityId) {
  activityId_ = activityId;
  const ActivityConf* event = LiveEvents().GetActivityConfById(activityId);
  // An unknown id and an event that isn't open end alike: the row shows the Soon look and stops
  // flashing.
  if (!event || !ActivityModule::GetActivityIsOpen(*event)) {
    look->SetCurrentState("Soon");
    placard->SetTitle("");
    SetFlash(false);
    return activityTitle->Set(LanguageHelper::Text("About_to_open"));
  }
  IsLeagueEvent(*event) ? ShowLeague(*event) : ShowEvent(*event);
  // Nothing is left to win in one that is finished, but it can be looked at.
  const bool isFinished = LiveEvents().HasAllRewards(activityId);
  goButton->skin = isFinished ? "button/teal" : "button/green";
  goButton->text = LanguageHelper::Text(isFinished ? "complete" : "go");
  // The dot gets a function and not a number, so the count can be asked for anew after a claim.
  redPoint->Follow(
      [activityId] { return Waiting{.toCollect = LiveEvents().GetActivityCanDrawCount(activityId)}; });
  SetFlash(LiveEvents().GetIsNeedReadActivity(*event));
  if (GameManager::TaskModule().IsTask(event->activitytype())) GameManager::TaskModule().AddArrow(*object);
}

void ActivityItem::ShowEvent(const ActivityConf& event) {
  const int score = LiveEvents().GetActivityScore(event.id()),
            goal = LiveEvents().GetTopReward(event.id()).value;
  // The goal is the threshold of the top reward. Without one there is nothing to measure the score
  // against, and the row is Plain.
  look->SetCurrentState(goal > 0 ? "Scored" : "Plain");
  placard->SetTitle(event.title());
  activityTitle->Set(LanguageHelper::Text(event.title()));
  // If the event ends while the row is on screen, only the look changes here; the rest waits for
  // the next InitData.
  timeText->Until(event.endtime(), [this] { look->SetCurrentState("Soon"); });
  // A score of 50 with a goal of 200 fills 0.25 of the bar, and a score past the goal stops at 1.
  // The test for a goal also keeps the division from zero.
  progress->value = goal > 0 ? std::min(float(score) / float(goal), 1.f) : 0;
  const bool isExplored = ActivityType(event.activitytype()) == ActivityType::IsLand;
  // Island events count in percent: 30 of 120 reads 25%. The product is taken in 64 bits, as score
  // * 100 would overflow an int from about 21.5 million on.
  progress->text = isExplored && goal > 0 ? fmt::format("{}%", int64_t{score} * 100 / goal)
                                          : StringKit::OutOf(score, goal);
}

void ActivityItem::ShowLeague(const ActivityConf& event) {
  const LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  const LeagueMatchType league = leagues.GetLeagueMatchTypeByActivityType(event.activitytype());
  look->SetCurrentState("League");
  placard->SetTitle(EnumName(league));
  activityTitle->Set(LeagueMatchModule::GetLeagueMatchNameByMatchType(league));
  // Dashes tell a league that the player hasn't joined from one joined with a score of 0.
  leagueScoreText->Set(
      leagues.CheckLeagueIsJoin(league) ? std::to_string(leagues.GetLeagueMatchScoreByType(league)) : "--");
  leagueScoreImage->sprite = ItemArt::GetItemSprite(LeagueMatchModule::GetScoreKeyByMatchType(league));
  // Keeps a copy of the type and not the event, because this runs when the countdown ends, long
  // after the reference was passed in.
  const auto isOver = [this, type = event.activitytype()] {
    timeText->Set(GameManager::LeagueMatchModule().GetLeagueMatchActivityTimeStr(type));
  };
  timeText->Until(leagues.GetLeagueMatchEndTime(league), isOver);
}

void ActivityItem::SetFlash(bool isUnread) {
  // A refresh that changes nothing leaves the pulse alone; otherwise each update would start it
  // again from the beginning.
  if (isUnread == flash_.Running()) return;
  flash_.Kill();
  // The tween can be stopped anywhere between 1 and 1.08, so the size is put back by hand.
  goButton->object->SetLocalScale(1);
  if (isUnread)
    flash_ = Tween::Chain(
        goButton, {Tween::Scale(goButton->object, 1.08f, 0.4f), Tween::Scale(goButton->object, 1, 0.4f)},
        {.loops = Tween::kForever});
}

void ActivityDialog::ShowStart() {
  // Listening starts before the request at the end, so its answer finds the list ready. Expired
  // rewards are claimed at each update, and the window for them opens only when there are some.
  // Moving the rewards out leaves left.events intact for the text.
  Listen<PushActivityInfoUpdate>([this] {
    InitActivityList();
    if (ActivityModule::Expired left = LiveEvents().ClaimExpiredRewards(); !left.rewards.empty())
      OfflineRewardsDialog::ShowDialog(std::move(left.rewards), LanguageHelper::Text("ActivityExpiredReward"),
                                       LanguageHelper::Format("ActivityExpiredRewardDesc", left.events));
  });
  InitActivityList();
  LiveEvents().SendGetActivityInfoReq();
}

void ActivityDialog::InitActivityList() {
  constexpr size_t kFullPage = 3;
  std::vector<int> ids = LiveEvents().GetActivityList();
  emptyObject->SetActive(ids.empty());
  // A short list gets one more row, with id 0, to promise further events: one event makes two
  // rows, two make three. An empty list shows emptyObject instead, and three or more events stay
  // as they are.
  if (!ids.empty() && ids.size() < kFullPage) ids.push_back(0);
  rows.Show(std::move(ids), [](ActivityItem& row, int id) { row.InitData(id); });
}

ActivityBubble* ActivityBubble::CreateBubble(Object& button, const Phrase& words, Side side) {
  constexpr float kSeconds = 3;  // long enough to read one line
  auto* bubble = CommonBaseBubble::CreateBubble<ActivityBubble>(button, side);
  // The player didn't open it, and it leaves by itself: no touch and no back key is meant for it.
  Run::Get<OpenThings>().Remove(*bubble->object);
  bubble->descText->Set(words);
  Tween::Chain(bubble, {Tween::Pause(kSeconds), Tween::Call([bubble] { bubble->CloseBubble(); })});
  return bubble;
}

}  // namespace game
