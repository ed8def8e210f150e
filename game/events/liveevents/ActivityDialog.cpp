#include "game/events/liveevents/ActivityDialog.h"

#include "engine/animation/Tween.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConf.h"
#include "game/events/ActivityModule.h"
#include "game/npc/ui/OfflineRewardsDialog.h"
#include "game/scene/hud/HomeButton.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/Const.h"
#include "game/ui/UIModule.h"

// Pending: pictures and colours of each event's own, the looks of league and island rows, the island's
// asset checks, the flash of what is unread.
namespace game {

VIEW(ActivityPlacard, View, "Activity/ActivityPlacard")
VIEW(ActivityItem, View, "Activity/ActivityItem")
VIEW(ActivityDialog, UI::Dialog, "Activity/ActivityDialog")
VIEW(ActivityBubble, View, "Activity/ActivityBubble")

namespace {

ActivityModule& Events() { return GameManager::ActivityModule(); }

}  // namespace

void ActivityItem::Awake() {
  goButton->onClick.Add([this] {
    Events().AddReadActivityBubbleTips(activityId_);
    InitData(activityId_);
    Events().JumpActivity(activityId_, 0);
  });
}

void ActivityItem::InitData(int activityId) {
  activityId_ = activityId;
  const ActivityConf* event = Events().GetActivityConfById(activityId);
  if (!event || !ActivityModule::GetActivityIsOpen(*event)) {
    look->SetCurrentState("Soon");
    placard->SetTitle("");
    return activityTitle->Set(LanguageHelper::Text("About_to_open"));
  }
  const int score = Events().GetActivityScore(activityId), goal = Events().GetTopReward(activityId).value;
  look->SetCurrentState(goal > 0 ? "Scored" : "Plain");
  placard->SetTitle(event->title());
  activityTitle->Set(LanguageHelper::Text(event->title()));
  timeText->Until(event->endtime(), [this] { look->SetCurrentState("Soon"); });
  progress->value = goal > 0 ? std::min(float(score) / float(goal), 1.f) : 0;
  progress->text = fmt::format("{}/{}", score, goal);
  const int waiting = Events().GetActivityCanDrawCount(activityId);
  redPoint->SetRedPointVisible(waiting > 0 || Events().GetIsNeedReadActivity(*event), waiting);
  if (GameManager::TaskModule().IsTask(event->activitytype())) GameManager::TaskModule().AddArrow(*object);
}

void ActivityDialog::ShowStart() {
  Listen<ActivityUiRefreshRedEvent>([this] { InitActivityList(); });
  Listen<PushActivityInfoUpdate>([] {
    if (std::vector<ItemConf> left = Events().ClaimExpiredRewards(); !left.empty())
      OfflineRewardsDialog::ShowDialog(std::move(left), LanguageHelper::Text("ActivityExpiredReward"),
                                       LanguageHelper::Text("ActivityExpiredRewardDesc"));
  });
  InitActivityList();
  Events().SendGetActivityInfoReq();
}

void ActivityDialog::InitActivityList() {
  constexpr size_t kFullPage = 3;
  std::vector<int> ids = Events().GetActivityList();
  emptyObject->SetActive(ids.empty());
  if (!ids.empty() && ids.size() < kFullPage) ids.push_back(0);
  rows.Show(std::move(ids), [](ActivityItem& row, int id) { row.InitData(id); });
}

void ActivityBubble::CreateBubble(Object& button, Phrase title) {
  constexpr float kSeconds = 5;
  if (!button.Active() || !GameManager::UIModule().IfCanOpenDialog()) return;
  auto* bubble = CommonBaseBubble::CreateBubble<ActivityBubble>(button, Side::Left);
  if (!bubble) return;
  bubble->descText->Set(LanguageHelper::Format(
      "HaveAlreadyStarted", Phrase::Colored(Const::NActivityBubbleColor, "[" + title + "]")));
  Tween::Chain(bubble, {Tween::Pause(kSeconds), Tween::Call([bubble] { bubble->CloseBubble(); })});
}

void ActivityButtonRedPointUI::Start() {
  const auto refresh = [this] {
    const int waiting = Events().GetAllActivityCanDrawCount();
    object->Get<HomeButton>()->redPoint->SetRedPointVisible(waiting > 0, waiting);
  };
  Listen<ActivityUiRefreshRedEvent>(refresh);
  refresh();
}

}  // namespace game
