/*
 * Shows one scored event with its rewards side by side under a progress bar. ShowStart sets up
 * what stays the same, while SetSliderRewardData fills the bar, the chests and the top prize, and
 * does so again at each PushActivityInfoUpdate. Scrolling to a reward needs the chests, so it
 * comes after they are filled. A tap on a chest claims if it can, and otherwise opens a bubble
 * with the contents.
 */
#include "game/events/liveevents/ActivityInfoDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Phrase.h"
#include "game/base/kits/StringKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigRows.h"
#include "game/config/records/ItemConf.h"
#include "game/events/liveevents/ActivityArt.h"
#include "game/items/CommonItemBubble.h"
#include "game/net/Underway.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ActivityRewardButtonBubble, View)
VIEW(ActivtyChestButton, View)
VIEW(ActivityInfoDialog, UI::Dialog)

void ActivtyChestButton::Awake() {
  button->onClick.Add([this] { ButtonClick(); });
  // The check names no level, so one claim underway makes all the chests busy.
  button->busyWhile = [] { return Underway::Has("activity.get.reward"); };
}

void ActivtyChestButton::SetInfo(int activityId, const ActivityRewardRow& row) {
  activityId_ = activityId;
  // A copy, because the tap comes later, when the caller's list of rows may be gone.
  row_ = row;
  look->SetCurrentState(LiveEvents().GetBoxState(activityId, row));
  countText->Set(std::to_string(row.value));
  if (const ActivityConf* event = LiveEvents().GetActivityConfById(activityId)) {
    sliderIcon->sprite = ActivityArt::Of(event->title()).sliderIcon;
    itemCount->color = ActivityArt::GetFontColor(KindOf(*event), ActivityFontColorType::ItemCount);
  }
  // Several items share a gift picture without a number, as one number couldn't stand for them
  // all. A single item shows its own sprite and, say, x5.
  itemIcon->sprite = row.rewardList.size() > 1 ? "gift" : ItemArt::GetItemSprite(row.rewardList.front().id);
  itemCount->Set(row.rewardList.size() > 1 ? "" : fmt::format("x{}", row.rewardList.front().num));
}

void ActivtyChestButton::ButtonClick() {
  // Keeps front() below from being called on an empty list.
  if (row_.rewardList.empty()) return;
  // Only a notice: the claim or the bubble still follows.
  if (!ItemArt::IsExistSprite(row_.rewardList.front().id)) Toast("update_version_show_reward");
  if (LiveEvents().GetBoxCanDraw(activityId_, row_)) return LiveEvents().AddReward(activityId_);
  if (row_.rewardList.size() > 1)
    CommonBaseBubble::Open<ActivityRewardButtonBubble>(*object, row_.rewardList);
  else
    CommonBaseBubble::Open<PassRewardBubble>(*object, row_.rewardList.front());
}

void ActivityInfoDialog::ShowStart() {
  const ActivityConf* event = LiveEvents().GetActivityConfById(dialogContext.ActivityId);
  if (!event) return Close();
  SetArt(*event);
  slider->object->SetParent(chests->Content().object, false);  // and scrolls with the rewards
  activityTitle->Set(LanguageHelper::Text(event->title()));
  activityDesc->Set(LanguageHelper::Text(event->desc()));
  timeText->Until(event->endtime(), [this] { Close(); });
  // The handler outlives this call, so it holds its own copy of the event and doesn't depend on
  // the pointer staying valid.
  goButton->onClick.Add([event = *event] { ActivityModule::CommonJump(event); });
  backButton->onClick.Add([this] {
    Close();
    // When the list is still open beneath, closing this window is enough to get back to it. Opened
    // from elsewhere, the list has to be shown first.
    if (!GameManager::UIModule().IsDialogOpen("ActivityDialog")) UI::Show<ActivityDialog>();
  });
  findRewardButton->onClick.Add([this] {
    if (chests->Count() == 0) return;
    // Runs after the scroll of 0.2 seconds, so the count is read anew and the chest is tested
    // before use. The tap is the same as the player's: it claims the last reward if that can be
    // claimed.
    const auto tapLast = [this] {
      if (ActivtyChestButton* last = chests[chests->Count() - 1]) last->ButtonClick();
    };
    Tween::To<&ScrollView::Offset, &ScrollView::SetOffset>(chests.Get(), chests->Range(), 0.2f,
                                                           {.ease = Ease::Linear, .onComplete = tapLast});
  });
  Listen<PushActivityInfoUpdate>([this](const PushActivityInfoUpdate& update) {
    SetSliderRewardData();
    if (update.isFresh) ScrollToReward();  // what the player had scrolled to stays when they claim something
  });
  // The chests have to be there first, since ScrollToReward does nothing while their count is 0.
  SetSliderRewardData();
  ScrollToReward();
}

void ActivityInfoDialog::ScrollToReward() {
  if (chests->Count() > 0) chests->ScrollTo(GetSlideRewardIndex());
}

void ActivityInfoDialog::SetArt(const ActivityConf& event) {
  using enum ActivityFontColorType;
  const auto colorOf = [&](ActivityFontColorType kind) {
    return ActivityArt::GetFontColor(KindOf(event), kind);
  };
  // The icon and the background go by title but the font colours by type, so two events of one
  // type can share their text colours and still differ in the rest.
  const ActivityArt& art = ActivityArt::Of(event.title());
  placard->SetTitle(event.title());
  sliderRewardBg->color = art.sliderRewardBg;
  sliderIcon->sprite = art.sliderIcon;
  activityTitle->color = colorOf(Title);
  progressText->color = colorOf(Progress);
  sliderBg->color = colorOf(SliderBg);
  findRewardName->color = colorOf(ItemCount);
}

void ActivityInfoDialog::SetSliderRewardData() {
  constexpr float kLeastShare = 220;
  const int id = dialogContext.ActivityId, score = LiveEvents().GetActivityScore(id);
  const std::vector<ActivityRewardRow> rows = LiveEvents().GetActivityRewardConfAllByTemplateId(id);
  std::vector<int> thresholds;
  for (const ActivityRewardRow& row : rows) thresholds.push_back(row.value);
  // Each reward has an equal share of the bar, and stands under its share.
  const Vec2 room = chests->GetBox().Size();
  // With 1000 of room, 4 rewards get 250 each. For 8 it would be 125, which is raised to 220, so
  // the row grows to 1760 and has to scroll. Counting at least one row avoids a division by zero.
  chests->cell = {std::max(kLeastShare, room.x / float(std::max<size_t>(rows.size(), 1))), room.y};
  slider->shares = int(rows.size());
  // The shares are equal whatever the thresholds, so score / top would be wrong here: with rewards
  // at 10 and 100, the stretch up to 10 takes half of the bar.
  slider->value = ActivityModule::GetSliderValueByScoreAndRewardConf(score, thresholds);
  slider->text = StringKit::OutOf(score, LiveEvents().GetTopReward(id).value);
  goButton->SetInteractable(!LiveEvents().HasAllRewards(id), LanguageHelper::Text("event_all_claimed"));
  chests.Show(rows, &ActivityRewardRow::level,
              [id](ActivtyChestButton& chest, const ActivityRewardRow& row) { chest.SetInfo(id, row); });
  // The bar is made as wide as all the cells together, 4 * 250 = 1000, so that each share ends
  // with its chest. It therefore has to follow the choice of the cell's width.
  slider->GetBox().Hang({0, 1}, {0, 0}, {chests->cell.x * float(rows.size()), slider->GetBox().Size().y});
  SetFindRewardData();
}

void ActivityInfoDialog::SetFindRewardData() {
  const ActivityRewardRow top = LiveEvents().GetTopReward(dialogContext.ActivityId);
  // Without a top reward there is no item to take the picture and name from, and they stay as they
  // were.
  if (top.rewardList.empty()) return;
  findRewardIcon->sprite = ItemArt::GetItemSprite(top.rewardList.front().id);
  const bool isClaimed = LiveEvents().GetBoxIsDraw(dialogContext.ActivityId, top.level);
  findRewardIcon->grey = isClaimed;
  checkIcon->SetActive(isClaimed);
  findRewardName->Set(ItemInfo::GetNameByUnitId(top.rewardList.front().id));
}

// Picks the chest to open at. With an item asked for, it is the first unclaimed level that holds
// it, reached or not; otherwise the first that can be claimed. If there is none, it is the last
// level reached: with thresholds 10, 20 and 30, a score of 25 and the first two claimed, the
// result is 1.
int ActivityInfoDialog::GetSlideRewardIndex() const {
  const auto [id, item] = dialogContext;
  int lastReached = 0;
  for (int place = 0; const ActivityRewardRow& row : LiveEvents().GetActivityRewardConfAllByTemplateId(id)) {
    const bool isWanted =
        item > 0 ? FindRow(row.rewardList, &ItemConf::id, item) && !LiveEvents().GetBoxIsDraw(id, row.level)
                 : LiveEvents().GetBoxCanDraw(id, row);
    if (isWanted) return place;
    if (LiveEvents().GetActivityScore(id) >= row.value) lastReached = place;
    ++place;
  }
  // An item that isn't found, or is claimed everywhere, leads to the start of the row and not to
  // the player's progress.
  return item > 0 ? 0 : lastReached;
}

}  // namespace game
