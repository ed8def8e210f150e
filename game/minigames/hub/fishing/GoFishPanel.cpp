/*
 * Runs the screen of the fishing place and turns presses into calls on Bobber, which holds the
 * state of the cast. Opening takes a hold on the camera and registers the way back; leaving resets
 * the line first, and GoHome undoes the rest during the cloud pass. While GoFish is active,
 * LateUpdate redraws hint, lesson, news and bait from Bobber and CollectModule, so nobody has to
 * report a change to them. The helpers at the top only choose fish and text keys.
 */
#include "game/minigames/hub/fishing/GoFishPanel.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/minigames/hub/fishing/Tension.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonInfoBubble.h"

namespace game {

VIEW(GoFishPanel, BasePanelUI)

namespace {

Bobber& TheBobber() { return Run::Get<Bobber>(); }

bool IsLineIn() {
  const FishState state = TheBobber().GetFishState();
  return state == FishState::Ready || state == FishState::Over;
}
// Asked only with the line in: a running cast has already taken its bait, so a low count then
// doesn't mean that the player is stuck.
bool HasNoBait() {
  const CollectModule& hub = GameManager::CollectModule();
  return IsLineIn() && hub.GetBaitAtHand() < hub.GetBuckleCount();
}

// Who has no bait left reads what to save it for.
const FishInfo* FishOfNews() {
  const FishInfo* fish = CollectModule::KindOfToday();
  if (!fish || !HasNoBait()) return fish;
  // The day after, with days running from 1 to 7: day 3 gives 3 % 7 + 1 = 4, and day 7 gives 0 + 1
  // = 1. Without a row for it the result is null, and ShowNews hides the news.
  return FindRow(GameManager::ConfigModule().newConfigTable.gamePlayConfig->fishShowConfig.fishInfo,
                 &FishInfo::day, fish->day % 7 + 1);
}

// ShowHint asks this only outside a fight, where the tension gives the advice instead. Missing
// bait goes first, as it rules out the next cast.
std::string_view HintOf(FishState state) {
  if (HasNoBait()) return "not_enough_bait";
  switch (state) {
    case FishState::Casting:
    case FishState::Landing:
      return "fish_hint_wait";
    case FishState::Waiting:
      return TheBobber().CanComeNearer() ? "fish_hint_nearer"
             : TheBobber().IsReeling()   ? "fish_hint_release"
                                         : "fish_hint_wait";
    case FishState::Bite:
      // With another fish to follow, the player may hold this one or let it pass; without one,
      // holding is all that is advised.
      return GameManager::CollectModule().Next() ? "fish_hint_choose" : "fish_hint_hold";
    default:
      return "fish_hint_cast";
  }
}

// An empty key hides the lesson.
std::string_view LessonOf(FishState state) {
  if (!GameManager::CollectModule().IsFirstFish() || HasNoBait()) return "";
  switch (state) {
    case FishState::Ready:
      return "fish_lesson_cast";
    case FishState::Waiting:
      return "fish_lesson_wait";
    case FishState::Bite:
      return "fish_lesson_bite";
    case FishState::Fight:
      return "fish_lesson_fight";
    default:
      return "";
  }
}

}  // namespace

GoFishPanel* GoFishPanel::Get() { return Run::Get<TheUI>().GetPanel<GoFishPanel>(); }

bool GoFishPanel::GetGoFishIsActive() { return TheBobber().IsShown(); }

// Does nothing while the place is open: a second run would overwrite wayBack_ and add another hold
// on the camera.
void GoFishPanel::ShowGoFishedButton() {
  GoFishPanel* panel = Get();
  if (!panel || TheBobber().IsShown()) return;
  panel->wayBack_ = GameManager::UIModule().WayBack();
  panel->holds_ += Run::Get<TheCamera>().SetCameraStatic();
  // Only its button gives up a fish that has bitten, and the bait with it.
  const auto goBack = [] {
    if (!TheBobber().IsHooked()) CloseGoFishedButton();
  };
  Run::Get<OpenThings>().Add(*panel->object, {.onBack = goBack, .isPlace = true});
  TheBobber().ShowBobber();
}

void GoFishPanel::CloseGoFishedButton() {
  if (!TheBobber().IsShown()) return;
  TheBobber().BobberReset(FishState::Ready, 0);  // nothing bites behind the clouds
  Forget(Run::Get<CloudMaskUI>().Pass(GoHome));
}

// Asks IsShown again because it runs later than the tap that started the clouds. The bobber closes
// even when the panel is gone. The holds end before wayBack_ runs, so it doesn't find them still
// in force.
void GoFishPanel::GoHome() {
  if (!TheBobber().IsShown()) return;
  TheBobber().CloseBobber();
  GoFishPanel* panel = Get();
  if (!panel) return;
  panel->SetGoFishIsActive(false);
  panel->holds_.End();
  Run::Get<OpenThings>().Remove(*panel->object);
  panel->wayBack_();
}

// Each call with true adds a hold on the screen, which GoHome ends together with the camera's.
// Hiding releases nothing by itself.
void GoFishPanel::SetGoFishIsActive(bool active) {
  GoFish->SetActive(active);
  if (active) holds_ += Run::Get<TheUI>().EditModeShow();
}

void GoFishPanel::Awake() {
  SetGoFishIsActive(false);
  goFishedButton->onClick.Add([] { TheBobber().BtnFunction(); });
  goFishedButton->onPointDown.Add([this] { TensionDown(); });
  goFishedButton->onPointUp.Add([this] { TensionUp(); });
  water->onClick.Add([] { TheBobber().LetPass(); });
  endFishedButton->onClick.Add(CloseGoFishedButton);
  stashButton->onClick.Add([] { StashDialog::ShowDialog(StashType::Fish); });
  baitButton->onClick.Add([this] {
    CommonBaseBubble::Open<CommonInfoBubble>(
        *baitButton->object, {LanguageHelper::Text("bait"), LanguageHelper::Text("bait_info")});
  });
}

// A press after a finished cast first goes back to Ready. The bobber learns that the button is
// down before ShowTension is called, so the fight starts with that known.
void GoFishPanel::TensionDown() {
  Bobber& bobber = TheBobber();
  if (bobber.GetFishState() == FishState::Over && !bobber.IsResting()) bobber.SetFishState(FishState::Ready);
  bobber.SetIsDown(true);
  bobber.OpenMoveBobber();
  if (bobber.GetFishState() == FishState::Bite) return bobber.ShowTension();
  if (bobber.GetFishState() == FishState::Fight) bobber.GetTension()->SetDown();
}

// The state may have changed since the press, so the bobber is let go in every state, and the
// tension only in a fight.
void GoFishPanel::TensionUp() {
  Bobber& bobber = TheBobber();
  bobber.SetIsDown(false);
  bobber.StopMoveBobber();
  if (bobber.GetFishState() == FishState::Fight) bobber.GetTension()->SetUp();
}

void GoFishPanel::LateUpdate() {
  if (!GoFish->ActiveSelf()) return;
  RefreshPowerValue(GameManager::CollectModule().countTime);
  goFishedButton->interactable = !TheBobber().IsResting();
  const CollectModule& hub = GameManager::CollectModule();
  const bool canWait = TheBobber().CanLetPass();
  water->object->SetActive(canWait);
  // Worked out only while the fish may pass, as the shift needs at least one piece: with three
  // left it is 1 << 2, one in 4.
  if (canWait) risk->Set(LanguageHelper::Format("fish_risk", EatsAllOneIn(hub.hooked.baitLeft)));
  ShowHint();
  ShowLesson();
  ShowNews();
  kinds->Set(LanguageHelper::Format("fish_book", hub.longestFish.size(), CollectModule::KindsOfFish()));
}

void GoFishPanel::ShowLesson() {
  const std::string_view key = LessonOf(TheBobber().GetFishState());
  lesson->SetActive(!key.empty());
  if (!key.empty()) lessonText->Set(LanguageHelper::Text(key));
}

// The text asks HasNoBait just as FishOfNews does, so that tomorrow's fish never stands under
// today's text. A kind not yet caught is shown as a dark shape.
void GoFishPanel::ShowNews() {
  const FishInfo* fish = FishOfNews();
  news->object->SetActive(fish);
  if (!fish) return;
  news->Set(LanguageHelper::Format(HasNoBait() ? "fish_tomorrow" : "fish_day",
                                   LanguageHelper::Text(ItemInfo::GetItemNameById(fish->fishId))));
  newsFish->sprite = ItemArt::GetItemSprite(fish->fishId);
  newsFish->color =
      GameManager::CollectModule().longestFish.contains(fish->fishId) ? Color() : Color::Hex(0x2A2036);
}

void GoFishPanel::ShowHint() {
  const Bobber& bobber = TheBobber();
  const bool hasLost = !bobber.Mistake().empty();
  hint->object->SetActive(hasLost || !bobber.IsResting());  // the button takes no taps while it rests
  const bool isFight = bobber.GetFishState() == FishState::Fight;
  // A loss outranks the rest, and a fight outranks a mere bite. The tension is asked for its look
  // only in a fight.
  const std::string_view now = hasLost             ? "Lost"
                               : isFight           ? bobber.GetTension()->Look()
                               : bobber.IsHooked() ? "Hold"
                                                   : "Idle";
  if (look->CurrentStateName() != now) look->SetCurrentState(now);
  hint->Set(LanguageHelper::Text(hasLost   ? bobber.Mistake()
                                 : isFight ? bobber.GetTension()->Advice()
                                           : HintOf(bobber.GetFishState())));
}

void GoFishPanel::RefreshPowerValue(int curTime) {
  const CollectModule& hub = GameManager::CollectModule();
  baitCount->Set(fmt::format("{}/{}", hub.GetBaitAtHand(), hub.allBaitValue));
  // Full is judged by the usual bait alone, while the count above may include what is left on the
  // hook. The time has no hours: 3725 seconds read 62:05.
  const bool isFull = hub.GetDefaultBaitCnt() >= hub.allBaitValue;
  baitTime->Set(isFull ? LanguageHelper::Text("full")
                       : LanguageHelper::Format("fish_bait_grows",
                                                fmt::format("{:02}:{:02}", curTime / 60, curTime % 60)));
}

}  // namespace game
