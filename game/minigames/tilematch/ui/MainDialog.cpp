/*
 * Runs the screen over a match: it shows level, stars and props, and steers the lessons. Show
 * fills it and blocks picking animals; the bars then slide in on events, and the left one sends
 * ShowMatchMask, which opens the level's words and lets the player pick again. From then on the
 * taps reported by the battle controller move the lessons along, while prop clicks go to the
 * controller or to a further window. The mask, the finger and the delayed pointing belong together
 * and are ended together by CloseMask. The launcher must exist as long as this window is used.
 */
#include "game/minigames/tilematch/ui/MainDialog.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/tilematch/config/CommonResources.h"
#include "game/minigames/tilematch/config/ItemSystem.h"
#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/minigames/tilematch/ui/PauseDialogs.h"
#include "game/minigames/tilematch/ui/PropDialogs.h"
#include "game/scene/GamePlayScenes.h"
#include "game/ui/OpenThings.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game::AnimalMatch {

WIDGET(MatchPropButton)
VIEW(MainDialog, Dialogs::Dialog)

namespace {

constexpr float kSlides = 0.6f;  // seconds of the bars, which a hand may point at then

// The tables below and the buttons in ButtonOf are indexed by int(prop), so all of them must keep
// the order of the Prop values.
constexpr Prop kProps[] = {Prop::HourGlass, Prop::Balloon, Prop::LoudSpeaker, Prop::RoboticArm};
constexpr int kTaughtAt[] = {6, 10, 15, 20}, kTried = 2;  // the level of each, and how many there are to try
constexpr int kRefused[] = {16, 15, 14, 17};              // guide entries

// What a level says when it begins, and whether a tap closes that.
struct Opening {
  int level, entry;
  bool closesByTap;
};
// Levels 6 and 10 are absent although they teach a prop: OnTap brings their words after the second
// tap. A level may stand here only once, or its later words would replace the earlier ones.
constexpr Opening kOpenings[] = {{1, 0, false},  {2, 18, true},  {3, 19, true},  {4, 2, true},
                                 {7, 21, true},  {8, 7, true},   {15, 8, false}, {20, 9, false},
                                 {24, 10, true}, {40, 11, true}, {60, 12, true}, {80, 13, true},
                                 {120, 21, true}};

// Also when it isn't there.
void TakeAway(Object& thing) {
  WindowMotion::Leave(thing);
  thing.SetActive(false);
}

}  // namespace

// Get() is not tested for null here, so this may be called only while the match scene is played.
BattleController& MainDialog::Battle() const { return GameLauncher::Get()->Battle(); }

MatchPropButton& MainDialog::ButtonOf(Prop prop) const {
  const Part<MatchPropButton>* const buttons[] = {&hourGlassProp, &balloonProp, &loudSpeakerProp,
                                                  &roboticArmProp};
  return **buttons[int(prop)];
}

void MainDialog::Show() {
  Run::Get<GamePlayScenes>().LiftClouds();
  BattleController& battle = Battle();
  level_ = battle.Match().level;
  levelNum->Set(LanguageHelper::Format("match_level", level_));
  hardMark->SetActive(ItemSystem::CheckCurrentLevelIsHard());
  ShowStars();
  homeBtn->onClick.Add([this] { OpenPause(); });
  againBtn->onClick.Add([] { CurrentStatus().OpenUI<ReplayDialog>(DialogShowOption::kToast); });

  for (const Prop prop : kProps) {
    // This has to come before RefreshPropsNum below, or the number on the button would miss what
    // was just given.
    if (level_ == kTaughtAt[int(prop)]) PropStock::GiveUpTo(prop, kTried);
    // On level 12, for example, the hourglass (6) and the balloon (10) are there, while the
    // loudspeaker (15) and the arm (20) stay hidden. IsAtHand relies on this state.
    ButtonOf(prop).object->SetActive(level_ >= kTaughtAt[int(prop)]);
    ButtonOf(prop).button->onClick.Add([this, prop] { OnClickProp(prop); });
  }
  RefreshPropsNum();
  armPanel->SetActive(false);
  roboticArmToolUseBtn->onClick.Add([this] { Battle().HoldOutArm(false); });

  Listen<EventForUI>([this](const EventForUI& event) { OnEventUI(event); });
  // The panel follows these two events, not the clicks, so it also goes when the arm is withdrawn
  // by other means.
  Listen<EventForLogic>([this](const EventForLogic& event) {
    if (event.type == EventLogicType::ShowCanGetChess) armPanel->SetActive(true);
    if (event.type == EventLogicType::HideCanGetChess) armPanel->SetActive(false);
  });
  subscriptions_ += battle.onTap.Subscribe([this](int taps) { OnTap(taps); });

  moveStar->object->SetActive(false);
  infoProps->object->SetActive(false);
  bottomProps->object->SetActive(false);
  // Its counterpart is the CloseDialog event at the end of BaseLevelCallMask. If ShowMatchMask
  // never came, that event would not be sent from here.
  Publish(PlayerRayCastEvent{PlayerRayCastEventType::OpenDialog});  // until the level has had its say
}

// GetStar must carry a Vec3 and OpenMainDialogMask an OpenMainDialogMaskInfo, because
// std::any_cast throws on any other type.
void MainDialog::OnEventUI(const EventForUI& event) {
  switch (event.type) {
    case EventUIType::GetStar:
      return FlyStar(std::any_cast<Vec3>(event.obj));
    case EventUIType::RefreshPropsNum:
      return RefreshPropsNum();
    case EventUIType::CloseMainDialog:
      return Close();
    case EventUIType::OpenMainDialogMask:
      DisplayMask(std::any_cast<const OpenMainDialogMaskInfo&>(event.obj));
      return CheckShowProps();
    case EventUIType::CloseMainDialogMask:
      return CloseMask();
    case EventUIType::ShowMatchMask:
      return BaseLevelCallMask();
    case EventUIType::SetMainDialogProp:
      return SlideIn(*bottomProps, 400);
    case EventUIType::SetMainDialogInfoProp:
      SlideIn(*infoProps, -400);
      // Sent while the bars are still sliding, which is why CheckShowProps waits before it points
      // at a button.
      return EventForUI::SendMessage(EventUIType::ShowMatchMask);
    case EventUIType::GameIsCheckout:
    case EventUIType::GameIsContinue:
      // The flag is needed beside the locked buttons: the back key reaches OpenPause without a
      // button, and the prop buttons are not locked but refused in OnClickProp.
      isRowFull_ = event.type == EventUIType::GameIsCheckout;
      homeBtn->interactable = againBtn->interactable = !isRowFull_;
      return;
    default:
      return;
  }
}

void MainDialog::SlideIn(Group& bar, float from) {
  bar.object->SetActive(true);
  Box* box = Box::Of(bar.object);
  // The resting place is read before the box is shifted, so the bar must be at rest when this is
  // called.
  const Vec2 place = box->Position();
  bar.alpha = 0;
  box->SetPosition(place + Vec2(from, 0));
  Tween::To<&Group::alpha>(&bar, 1, kSlides);
  Tween::To<&Box::Position, &Box::SetPosition>(box, place, kSlides);
}

void MainDialog::OpenPause() {
  if (isRowFull_) return;
  CurrentStatus().OpenUI<PauseDialog>(DialogShowOption::kToast);
}

void MainDialog::FlyStar(Vec3 from) {
  Object* star = moveStar->object;
  // One image serves every star, so a flight still under way is cut off before the next one
  // starts.
  Tween::KillAll(star);
  star->SetActive(true);
  star->SetLocalScale(1);
  Box::Of(star)->MoveTo(Vec2(GameLauncher::Get()->MatchCamera().ToWindow(from)));
  // Counted at take-off but shown on landing. If a second star replaces the first in mid-air, its
  // landing still writes 2, since ShowStars prints the whole count.
  ++starNum_;
  ClearWay::Land(*star, *starIcon, [this] { ShowStars(); });
}

void MainDialog::ShowStars() {
  starNumText->Set(fmt::format("{}/{}", starNum_, Battle().Match().starsAtFirst));
}

// --- Props ---

void MainDialog::RefreshPropsNum() {
  for (const Prop prop : kProps) {
    const int count = PropStock::CountOf(prop);
    // The plus sign matches OnClickProp, where a prop with none left opens the shop window.
    ButtonOf(prop).num->Set(count > 0 ? std::to_string(count) : "+");
  }
}

bool MainDialog::IsAtHand(Prop prop) const {
  return ButtonOf(prop).object->ActiveSelf() && PropStock::CountOf(prop) > 0 && Battle().CanUse(prop);
}

// The order of the tests matters: an empty stock leads to buying even if the prop would be of no
// use now, and only a prop in stock gets the refusal text. The arm skips the question that the
// other props ask, since the player still has to choose with it.
void MainDialog::OnClickProp(Prop prop) {
  if (isRowFull_) return;
  CloseMask();
  // Withdrawn first, so that choosing another prop ends an arm that was held out.
  Battle().HoldOutArm(false);
  if (PropStock::CountOf(prop) < 1) {
    CurrentStatus().OpenUI<BuyWindow>({prop}, DialogShowOption::kToast);
  } else if (!Battle().CanUse(prop)) {
    EventTipMessage::ShowTipMessage(GuideTextController::GetTexInfo(kRefused[int(prop)]));
  } else if (prop == Prop::RoboticArm) {
    Battle().HoldOutArm(true);
  } else {
    CurrentStatus().OpenUI<UsePropDialog>({prop}, DialogShowOption::kToast);
  }
}

// --- Lessons ---

void MainDialog::BaseLevelCallMask() {
  for (const Opening& opening : kOpenings) {
    if (opening.level != level_) continue;
    if (IsTaught()) {
      CloseMask();
      PointAtOnlyOne();
      // Leaves only the loop: the event below must still go out, or picking would stay blocked on
      // a second try.
      break;
    }
    DisplayMask({GuideTextController::GetTexInfo(opening.entry), opening.closesByTap});
    if (level_ == 1) PointAtAnimal(0);
    if (level_ == 15 || level_ == 20) CheckShowProps();
  }
  Publish(PlayerRayCastEvent{PlayerRayCastEventType::CloseDialog});
}

void MainDialog::OnTap(int taps) {
  TakeAway(*fingerTips->object);
  // True after taps 2, 5, 8 and so on, and on level 3 after each tap. This must run before the
  // lesson below, which opens at tap 2 and would otherwise be closed at once.
  if (taps % 3 == 2 || level_ == 3) CloseMask();  // the words were read by then
  ShowMissedStar();
  // Sent as an event, not shown directly, because OnEventUI also calls CheckShowProps and so
  // brings the finger to the button.
  for (const auto& [prop, entry] : {std::pair(Prop::HourGlass, 4), std::pair(Prop::Balloon, 6)})
    if (taps == 2 && level_ == kTaughtAt[int(prop)] && !IsTaught())
      EventForUI::SendMessage(EventUIType::OpenMainDialogMask,
                              OpenMainDialogMaskInfo{GuideTextController::GetTexInfo(entry)});
}

void MainDialog::ShowMissedStar() {
  const BattleManager& match = Battle().Match();
  // The visible button doubles as the mark that the loss was already told, so the words come once.
  if (match.StarsInReach() == match.starsAtFirst || againBtn->object->ActiveSelf()) return;
  againBtn->object->SetActive(true);
  DisplayMask({LanguageHelper::Text("match_star_missed")});
}

bool MainDialog::IsTaught() const { return Run::Get<TaughtLevel>().level == level_; }

void MainDialog::OnClickCloseMask() {
  CloseMask();
  if (level_ == 3) DisplayMask({GuideTextController::GetTexInfo(20)});
  // Comes last because CloseMask takes the finger away.
  PointAtOnlyOne();
}

void MainDialog::PointAtOnlyOne() {
  // The moves are holder numbers. With none, or with two or more, no finger is shown.
  const std::vector<int> free = MatchSolver::Moves(Battle().Match());
  if (free.size() == 1) PointAtAnimal(free.front());
}

void MainDialog::PointAtAnimal(int holder) {
  PointAt(Vec2(GameLauncher::Get()->MatchCamera().ToWindow(Battle().Board().WorldPlaceOf(holder))));
}

void MainDialog::DisplayMask(const OpenMainDialogMaskInfo& info) {
  // Any words shown mark the level as taught, also those about a missed star.
  Run::Get<TaughtLevel>().level = level_;
  mask->SetActive(true);
  tipText->Set(info.tipText);
  goOn->SetActive(info.isClickDisappear);
  if (info.isClickDisappear) Run::Get<OpenThings>().AddWords(*goOn, [this] { OnClickCloseMask(); });
  // A pop still running from earlier words would fight over the scale with the one started here.
  Tween::KillAll(mask);
  mask->SetLocalScale(0.7f);
  Tween::Scale(mask, 1, 0.3f, {.ease = Ease::OutBack});
}

void MainDialog::CheckShowProps() {
  for (const Prop prop : kProps) {
    if (level_ != kTaughtAt[int(prop)]) continue;
    // The button's place is measured when the wait ends, because during the slide it would be up
    // to 400 off. CloseMask cancels the wait.
    Invoke(kSlides, [this, prop] { PointAt(Box::Of(ButtonOf(prop).object)->OnScreen().Center()); });
  }
}

void MainDialog::PointAt(Vec2 windowPoint) {
  Object* finger = fingerTips->object;
  finger->SetActive(true);
  Tween::KillAll(finger);
  Box::Of(finger)->MoveTo(windowPoint);
  finger->SetLocalScale(0);
  Tween::Scale(finger, 1, 0.4f, {.ease = Ease::OutBack});
  // The goal is relative to the current place, so the finger must have been moved to the point
  // before. The swing has no end of its own.
  Tween::Move(finger, finger->LocalPosition() + Vec3(14, -22, 0), 0.5f,
              {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void MainDialog::CloseMask() {
  // Drops a finger that CheckShowProps still has waiting; otherwise it would appear after its
  // words had gone.
  CancelInvokes();
  for (Object* part : {mask.Get(), goOn.Get(), fingerTips->object}) TakeAway(*part);
  Battle().CloseMask();
}

}  // namespace game::AnimalMatch
