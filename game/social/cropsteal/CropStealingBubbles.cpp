/*
 * Shows thefts of crops as bubbles over the things they concern, and turns taps into requests or
 * visits. A badge keeps its state and theft through Offer; a tap hides it and opens a
 * BubbleCropStealProgress, which brings the badge back when it ends. Text, button label and action
 * are each chosen from the same state in functions of their own, so a new state has to be
 * considered in all of them. Callbacks that may run after their bubble or crop is gone hold a Ref
 * and check it.
 */
#include "game/social/cropsteal/CropStealingBubbles.h"

#include "game/base/kits/TimeKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/cropsteal/VisitPromptDialog.h"

namespace game {

VIEW(BubbleCropStealDispatch, View)
VIEW(BubbleCropStealingOtherState, View)
VIEW(BubbleCropStealingSelfState, View)
VIEW(BubbleCropStealProgress, View)
VIEW(BubbleCropStealingBuildState, View)
VIEW(BubbleCropStealingStateTip, View)
VIEW(CropStealingBillboard, View)

namespace {

using Progress = BubbleCropStealProgressState;

// Visit names the host who is robbed, while VisitNoTime and DefenseSuccessful name the thief. A
// state without a case gives an empty phrase.
Phrase TextOf(Progress state, const ws::NpcStealData& theft) {
  const std::string thief = NicknameOf(theft.fromuser());
  switch (state) {
    case Progress::Visit:
      return LanguageHelper::Format("cropStealing_bubble_visit_label02", NicknameOf(theft.touser()));
    case Progress::Cancel:
      return LanguageHelper::Text("cropStealing_bubble_cancel_label");
    case Progress::Complete:
      return LanguageHelper::Text("cropStealing_bubble_complete_label");
    case Progress::VisitNoTime:
      return LanguageHelper::Format("cropStealing_bubble_visit_label", thief,
                                    ItemInfo::GetNameByUnitId(theft.itemid()));
    case Progress::DefenseSuccessful:
      return LanguageHelper::Format("cropStealing_bubble_DefenseSuccessful_label", thief,
                                    ItemInfo::GetNameByUnitId(theft.propid()));
  }
  return {};
}

std::string_view ActionKey(Progress state) {
  switch (state) {
    case Progress::Cancel:
      return "steal_recall";
    case Progress::Complete:
      return "reward_collect";
    // Covers the same states as the default in Act, so that the label fits what the button does.
    default:
      return "steal_visit";
  }
}

void Act(Progress state, const ws::NpcStealData& theft) {
  switch (state) {
    case Progress::Cancel:
      return CropStealingModule::RequestNpcStealRecall(theft.npcid());
    case Progress::Complete:
      return CropStealingModule::RequestNpcStealReward(theft.npcid());
    default:
      return CropThieves().OnClickVisitOrVisitNoTimeBtn(theft);
  }
}

}  // namespace

// --- Dispatch ---

void BubbleCropStealDispatch::SetDispatchNpcData(Plant& crop) {
  GameManager::BubbleModule().Create<BubbleCropStealDispatch>(*crop.object, BubblePlace::Visit);
}

void BubbleCropStealDispatch::Begin() {
  // A second tap can't send another thief while a request is underway.
  dispatchBtn->busyWhile = CropStealingModule::IsAsking;
  dispatchBtn->onClick.Add([this] { OnClickEventDispatch(); });
}

void BubbleCropStealDispatch::OnClickEventDispatch() {
  if (!Target()) return;  // the host has just harvested it
  // Holds the crop and not this bubble, which is closed before the function runs. The crop is
  // checked again because the host may harvest it while the warning is open.
  const auto dispatch = [crop = Ref(Target()->Get<Plant>())] {
    if (crop && CropThieves().CheckDispatchEvent(*crop)) CropThieves().Dispatch(crop->unitId, crop->uid);
  };
  VisitHomeModule& visit = GameManager::VisitHomeModule();
  Close();
  // Without a warning the thief leaves at once; otherwise the same function is handed to the
  // dialog as its close action.
  if (!visit.IsShowPromptWindow()) return dispatch();
  VisitPromptDialog::ShowDialog({.Title = LanguageHelper::Text("PlantRiskTitle"),
                                 .Desc = LanguageHelper::Text("PlantRiskDesc"),
                                 .PromptNpcType = PromptNpcType::Trap,
                                 .CloseAction = dispatch});
  // Turns the warning off, so further thefts on this visit go straight ahead.
  visit.SetShowPlantRisk();
}

// --- Badges ---

void CropStealingBadge::Offer(Progress progress, ws::NpcStealData theft, BubblePlace place) {
  progress_ = progress;
  theft_ = std::move(theft);
  place_ = place;
  // Takes the place of an earlier handler: a badge that was for chasing the thief now opens the
  // panel.
  badgeBtn->onClick.Set([this] { ShowCropStealingProgressBubble(); });
}

void CropStealingBadge::ShowCropStealingProgressBubble() {
  if (!Target()) return;
  // Badge and panel share one target, so the badge gives way until the panel ends.
  Toggle(false);
  Run::Get<CameraPerspective>().KeepInSight(*Target());
  auto* panel = GameManager::BubbleModule().Create<BubbleCropStealProgress>(*Target(), place_);
  panel_ = panel;
  // The panel may outlast the badge, which is why it gets a Ref and not a bare pointer.
  const auto showAgain = [self = Ref(this)] {
    if (self) self->Toggle(true);
  };
  panel->SetBubbleShow(progress_, theft_, showAgain);
}

void CropStealingBadge::End() {
  // The panel belongs to its badge and must not stay behind without it.
  if (panel_) panel_->Close();
}

void BubbleCropStealingOtherState::SetCropState(CropStealingState state, const ws::NpcStealData& theft) {
  // A thief at work shows the taps still needed to drive him off, taken from his courage; once the
  // theft is decided, his picture appears instead.
  const bool isAtWork = state == CropStealingState::Stealing;
  thief->object->SetActive(!isAtWork);
  taps->object->SetActive(isAtWork);
  taps->Set(LanguageHelper::Format("cropStealing_taps", theft.courage()));
  SetLayer(isAtWork ? BubbleLayer::News : BubbleLayer::Usual);  // what is over gives way
  if (isAtWork) {
    stateIcon->sprite = "raccoon";
    // While he is at work the badge has to hang on the thief himself, since the tap looks for
    // CropStealingNpc on the target.
    badgeBtn->onClick.Set([this] { Target()->Get<CropStealingNpc>()->Chase(); });
  } else if (state == CropStealingState::Success) {
    stateIcon->sprite = ItemArt::GetItemSprite(theft.itemid());
    Offer(Progress::VisitNoTime, theft, BubblePlace::Home);
  } else if (state == CropStealingState::DefenseSuccessful) {
    stateIcon->sprite = ItemArt::GetItemSprite(theft.propid());
    Offer(Progress::DefenseSuccessful, theft, BubblePlace::Home);
  }
}

void BubbleCropStealingSelfState::SetCropState(State state, const ws::NpcStealData& theft) {
  const bool isDone = state == State::Complete;
  stateIcon->sprite = isDone ? ItemArt::GetItemSprite(theft.itemid()) : "clock";
  // Whatever isn't complete can be called off, so Cancel is the offer for all other states.
  Offer(isDone ? Progress::Complete : Progress::Cancel, theft, BubblePlace::Visit);
}

// --- Panel ---

void BubbleCropStealProgress::SetBubbleShow(Progress state, const ws::NpcStealData& theft,
                                            std::function<void()> onGone) {
  onGone_ = std::move(onGone);
  // The number of the state picks the look, so the looks of the panel have to keep the order of
  // the enum.
  look->SetCurrentState(int(state));
  desLabelText->Set(TextOf(state, theft));
  cropIcon->sprite = ItemArt::GetItemSprite(theft.itemid());
  actionBtn->text = LanguageHelper::Text(ActionKey(state));
  // Only these two send a request in Act; the others lead to a visit and needn't wait for an
  // answer.
  if (state == Progress::Cancel || state == Progress::Complete)
    actionBtn->busyWhile = CropStealingModule::IsAsking;
  actionBtn->onClick.Set([this, state, theft] {
    // The action may close bubbles, this one among them, so the Ref is checked before the panel is
    // closed.
    Ref self(this);
    Act(state, theft);
    if (self) self->Close();
  });
  // In these two states the theft is over and there is no time left to show.
  if (state != Progress::VisitNoTime && state != Progress::DefenseSuccessful) CountDown(theft);
}

void BubbleCropStealProgress::CountDown(const ws::NpcStealData& theft) {
  // At least 1, because the bar divides by it.
  const int whole = std::max(1, ItemInfo::GetItemStealTime(theft.itemid()));
  // An end that has passed gives 0, and more than a day is cut to one day, which also keeps the
  // value within an int.
  const int left = int(std::clamp<int64_t>(theft.endtime() - DateUtil::NewDate(), 0, DateUtil::OneDateTime));
  const auto show = [this, whole](int rest) {
    constexpr float kHeadStart = 0.05f;  // so that the bar is seen from the first second on
    timeLabelText->Set(TimeKit::TimeFormatInHrsMinSec(rest));
    // With 600 seconds in all and 450 left the bar stands at 0.05 + 1 - 0.75 = 0.3.
    timeSlider->Set(kHeadStart + 1 - float(rest) / float(whole));
  };
  // Fills the panel at once; with nothing left no countdown starts, and this remains the only
  // call.
  show(left);
  if (left > 0) CountDownCenter::StartCountdownWithMonoListener(left, "BubbleCropStealProgress", this, show);
}

void BubbleCropStealProgress::End() {
  // Emptied before the call, so it runs once even if the callback leads back here.
  if (onGone_) std::exchange(onGone_, nullptr)();
}

// --- Results ---

void BubbleCropStealingBuildState::SetCropState(State state, const ws::NpcStealData& theft) {
  const bool isSuccess = state == State::Success;
  stateIcon->sprite = isSuccess ? ItemArt::GetItemSprite(theft.itemid()) : "raccoon";
  badgeBtn->busyWhile = CropStealingModule::IsAsking;
  badgeBtn->onClick.Set([isSuccess, theft] {
    if (!isSuccess) return CropStealingModule::RequestDealNpcStealDrive(theft.npcid());
    // Set before the trip begins, so that the plot is known by the time the island is there.
    CropThieves().FocusFarmLandUid = theft.targetid();
    GameManager::VisitHomeModule().CallOnPerson(theft.touser(), VisitMode::CropStealing);
  });
}

void BubbleCropStealingStateTip::SetLabel(Phrase label, std::vector<ws::CommonItemInfo> rewards,
                                          bool showExpression, std::function<void()> onGone) {
  expressionContent->SetActive(showExpression);
  // Each reward adds its icon and count to the label, such as an icon followed by " x 3". This has
  // to happen before the list is moved into rewards_.
  for (const ws::CommonItemInfo& reward : rewards)
    label += ItemArt::GetProductionIconExpression(reward.itemid()) + fmt::format(" x {}", reward.itemcnt());
  labelText->Set(std::move(label));
  rewards_ = std::move(rewards);
  onGone_ = std::move(onGone);
}

void BubbleCropStealingStateTip::End() {
  // Comes before the check for rewards, so that a tip without any also reports its end.
  if (onGone_) std::exchange(onGone_, nullptr)();
  if (rewards_.empty()) return;
  // The rewards reach the player when the tip goes, not when it appears, and start from the object
  // it hung on.
  ResourcesAddEvent event{.addData = AddData::Done, .startObject = Target()};
  for (const ws::CommonItemInfo& reward : rewards_)
    event.itemList.push_back({reward.itemid(), int(reward.itemcnt())});
  GameManager::PlayerData().AddPlayerResources(event);
}

}  // namespace game
