/*
 * Runs a match between the player and the rules. Taps wait in a queue until LateUpdate finds
 * nothing that holds up the first; Take or Grab then changes match_, Taken tells the others, and
 * Refresh shows the result and sets the time for Judge. Judge refreshes again whenever three have
 * vanished, and otherwise ends the match, deals with a full row or lets play go on. Props enter by
 * Use and end in the same Refresh. Init has to come first, as it makes board_.
 */
#include "game/minigames/tilematch/shell/BattleController.h"

#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/app/SoundManager.h"
#include "game/minigames/tilematch/rules/SpecialLevelSystem.h"
#include "game/minigames/tilematch/ui/ResultDialogs.h"
#include "game/scene/world/Effects.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"

namespace game::AnimalMatch {

void BattleController::Awake() {
  subscriptions_ +=
      Subscribe<PlayerRayCastEvent>([this](const PlayerRayCastEvent& event) { OnPlayerRayCast(event); });
}

void BattleController::Init(int level, const std::vector<ChessMsg>& cells, Object* labels) {
  // Timers and a running grab of the last match go first, or a late Judge or opening of walls
  // would work on the new one. The flags they would have cleared, such as isShuffling_, are
  // therefore reset below.
  CancelInvokes();
  tasks_.Stop();
  match_.Init(level, cells);
  restsAt_ = 0;
  rowsGone_ = 0;
  taps_.clear();
  armOut_ = grabbing_ = judged_ = isRowFull_ = isOpenDialog_ = isShuffling_ = false;
  if (!board_) board_ = object->Add<BoardViewController>();
  board_->Init(
      match_, labels, [this](int holder) { Tap(holder); }, [this](int piece) { TakeFromBalloon(piece); });
  Publish(CelebrateEvent{CelebrateEventType::HideCelebrateEffect});
  Publish(StagingAreaEvent{StagingAreaEventType::InitStagingArea});
  Publish(BoardEvent{BoardEventType::InitBoard});
}

void BattleController::CloseMask() {
  SpecialLevelSystem::CloseMask(match_);
  Refresh();
}

// --- Taps ---

void BattleController::OnPlayerRayCast(const PlayerRayCastEvent& event) {
  switch (event.type) {
    case PlayerRayCastEventType::OpenDialog:
    case PlayerRayCastEventType::CloseDialog:
      isOpenDialog_ = event.type == PlayerRayCastEventType::OpenDialog;
      return;
    case PlayerRayCastEventType::CameraIsMove:
    case PlayerRayCastEventType::CameraMoveToTarget:
      isCameraMoving_ = event.type == PlayerRayCastEventType::CameraIsMove;
      return;
    case PlayerRayCastEventType::UseRoboticArm:
      return HoldOutArm(!armOut_);
    case PlayerRayCastEventType::FriendFollow:
      return Tap(event.number);
  }
}

// It counts at the end of the frame: the same touch may end a lesson first, which had locked the animal.
void BattleController::Tap(int holder) { taps_.push_back(holder); }

void BattleController::LateUpdate() {
  // Only the first tap is looked at, so one that waits holds back those behind it and the order
  // stays. A full row is a reason to wait only until it has been judged, since three may still
  // vanish; after that Take asks the rules.
  const auto mustWait = [this](int holder) {
    return isOpenDialog_ || isCameraMoving_ || grabbing_ || board_->View(holder)->IsMoving() ||
           (restsAt_ > 0 && match_.IsAnimalsPlaceHolderListFull());
  };
  while (!taps_.empty() && !mustWait(taps_.front())) {
    const int holder = taps_.front();
    // Off the queue before Take, whose listeners may add taps or begin a new match.
    taps_.pop_front();
    Take(holder);
  }
}

void BattleController::Take(int holder) {
  // Unlike the reasons to wait in LateUpdate, a shuffle or a finished match drops the tap for
  // good.
  if (!TakesTaps()) return;
  if (armOut_ && match_.CanGrab(holder)) return Forget(Grab(holder, tasks_.Token()));
  if (!match_.CanTake(holder)) return board_->Refuse(match_.boardController, holder);
  HoldOutArm(false);
  // Both are read before the tap changes them: onTap reports the taps before this one, and Taken
  // compares the stars to see whether one was won.
  const int before = match_.clickNum, stars = match_.starNum;
  match_.Tap(holder);
  Taken(holder, stars);
  onTap.Raise(before);
}

void BattleController::Taken(int holder, int starsBefore) {
  Publish(StagingAreaEvent{StagingAreaEventType::InitAnimalList});
  const Vec3 place = board_->WorldPlaceOf(holder);
  Effects::Confetti(*object, place + Vec3(0, 1.5f, 0), 12, Vec3(1));
  if (match_.starNum > starsBefore) EventForUI::SendMessage(EventUIType::GetStar, place);
  if (match_.keyTaken) {
    Publish(BoardEvent{BoardEventType::WallUnlock});
    board_->UnlockWall();
    // The board starts to unlock at once, but the rules open the walls 0.9 seconds later, which
    // takes a Refresh of its own to be seen.
    Invoke(0.9f, [this] {
      match_.OpenWalls();
      Refresh();
    });
  }
  Refresh();
}

void BattleController::TakeFromBalloon(int piece) {
  if (!TakesTaps() || grabbing_) return;
  match_.TakeFromBalloon(piece);
  Publish(StagingAreaEvent{StagingAreaEventType::BackAnimalList});
  Refresh();
}

// --- When everything has come to rest ---

void BattleController::Refresh(float seconds) {
  board_->Refresh(match_);
  // Sent only when the count differs from the one last shown, and with the total, not the
  // difference.
  if (const int rows = match_.boardController.hideBlankRows; std::exchange(rowsGone_, rows) != rows)
    Publish(BoardEvent{BoardEventType::ContainerMoveDown, rows});
  const double now = Run::Get<Clock>().Time();
  // The latest end wins: a refresh at 10.0 for 0.5 seconds sets 10.5, and another at 10.2 for 0.2
  // leaves it there. Each starts a timer, so Judge can be called twice for the same moment.
  restsAt_ = std::max(restsAt_, now + seconds);
  Invoke(float(restsAt_ - now), [this] { Judge(); });
}

// A call that comes before restsAt_ leaves the matter to a later one. When two fall on the same
// moment, judged_ and isRowFull_ keep a win or a full row from being announced twice.
void BattleController::Judge() {
  constexpr double kSameFrame = 0.001;
  if (judged_ || Run::Get<Clock>().Time() < restsAt_ - kSameFrame) return;  // a later move isn't over
  restsAt_ = 0;
  const int before = match_.stagingAreaController.Length();
  const BattleManager::Judgement judgement = match_.IsVictoryOrDefeat();
  // A shorter row means that IsVictoryOrDefeat took three out. The refresh brings another
  // judgement once the rest have closed up.
  if (match_.stagingAreaController.Length() < before) {
    Publish(StagingAreaEvent{StagingAreaEventType::ThreeAnimalDisappear});
    Refresh(BoardViewController::kClearSeconds + BoardViewController::kMoveSeconds);
  }
  if (judgement == BattleManager::Judgement::Victory) return Win();
  if (judgement != BattleManager::Judgement::RowIsFull || std::exchange(isRowFull_, true)) return;
  EventForUI::SendMessage(EventUIType::GameIsCheckout);
  Invoke(1, [this] { PayRevive(); });
}

void BattleController::PayRevive() {
  // A prop may have made room during the second before this call, so the rules are asked anew.
  // Clearing the flag lets the next full row be noticed.
  isRowFull_ = false;
  if (judged_) return;
  const BattleManager::Help help = match_.HelpForFullRow();
  if (help == BattleManager::Help::NotNeeded) return EventForUI::SendMessage(EventUIType::GameIsContinue);
  if (help == BattleManager::Help::MayRevive && PurchaseLifeDialog::CanHelp())
    return void(CurrentStatus().OpenUI<PurchaseLifeDialog>(DialogShowOption::kToast));
  // Set only for a defeat. While a revive is offered the match stays open, so that Revive can go
  // on with it.
  judged_ = true;
  CurrentStatus().OpenUI<DefeatDialog>(DialogShowOption::kToast);
}

void BattleController::Revive() {
  EventForUI::SendMessage(EventUIType::GameIsContinue);
  if (match_.reviveTimes == 0) EventForUI::SendMessage(EventUIType::PlayerChooseRevive);
  // The number of places is fixed before the first one is added. The question above the loop also
  // has to come before it, so that it is about earlier revives only.
  for (int places = match_.ifOverFlows ? 2 : 1; places > 0; --places) {
    match_.ReviveShowQueueView();
    Publish(StagingAreaEvent{StagingAreaEventType::ShowReviveBoardView, match_.reviveTimes});
  }
  Refresh();
}

void BattleController::Win() {
  // Set first, so that no tap and no later judgement gets through during the celebration.
  judged_ = true;
  EventForUI::SendMessage(EventUIType::GameIsCheckout);
  constexpr float kCelebrated = 0.8f;
  static_assert(kCelebrated > AnimalModelView::kHomeSeconds, "the window would cover the last three");
  Publish(CelebrateEvent{CelebrateEventType::ShowCelebrateEffect});
  const auto open = [] {
    CurrentStatus().OpenUI<VictoryDialog>(DialogShowOption::kToast);
    Publish(CelebrateEvent{CelebrateEventType::HideCelebrateEffect});
  };
  // In step with the animals, which run slower than the clock where frames take long.
  Tween::Chain(object, {Tween::Pause(kCelebrated), Tween::Call(open)});

  constexpr int kCoins = 100;
  // Saved now and not when the window opens, so the prize and the next level are kept even if the
  // player leaves during the celebration.
  UserData& user = Run::Get<SaveSystem>().Instance();
  user.coinNum += kCoins;
  user.starNum += match_.starNum;
  ++user.currentlevel;
  Run::Get<SaveSystem>().SaveUserData();
  GameManager::CollectModule().ReportVictory(match_.starNum);
  FirebaseAnalyticsUtil::LogGamePlayLevelOverEvent(GameModuleId::Match, false);
}

// --- Props ---

bool BattleController::CanUse(Prop prop) const {
  switch (prop) {
    case Prop::HourGlass:
      return match_.CanUseHourGlass();
    case Prop::Balloon:
      return match_.CanUseBalloon();
    case Prop::LoudSpeaker:
      return match_.boardController.CheckCanRearrange();
    default:
      return match_.boardController.GetUnLockChess() > 0;
  }
}

// Each prop that turns out to do nothing returns before Spend, so it costs nothing. The refresh is
// longer than for a tap, to put off the judgement until the pieces have settled.
void BattleController::Use(Prop prop) {
  constexpr float kSeconds = 0.5f, kBalloonSeconds = 1;
  switch (prop) {
    case Prop::HourGlass:
      if (!match_.UseHourGlass()) return;
      Publish(StagingAreaEvent{StagingAreaEventType::RemoveFromAnimalList});
      Publish(BoardEvent{BoardEventType::CreateChess});
      break;
    case Prop::Balloon:
      if (!match_.UseBalloon()) return;
      Publish(
          StagingAreaEvent{StagingAreaEventType::UseBalloonEvent, int(match_.lastThreeAnimalChess.size())});
      break;
    case Prop::LoudSpeaker:
      if (!match_.UseLoudSpeaker(Run::Get<Random>())) return;
      SoundManager::PlaySoundOnce(Sounds::HourglassPutBack);
      isShuffling_ = true;  // nobody is caught on the way
      Invoke(kSeconds, [this] { isShuffling_ = false; });
      break;
    case Prop::RoboticArm:
      return;  // it takes what the player taps: see Grab
  }
  PropStock::Spend(prop);
  if (!match_.IsAnimalsPlaceHolderListFull()) EventForUI::SendMessage(EventUIType::GameIsContinue);
  Refresh(prop == Prop::Balloon ? kBalloonSeconds : kSeconds);
}

// Does nothing when the arm is already as asked, which lets Take call it at every tap. The board
// is refreshed directly, since no piece moves and there is nothing to judge.
void BattleController::HoldOutArm(bool out) {
  if (std::exchange(armOut_, out) == out) return;
  SoundManager::PlaySoundOnce(Sounds::HourglassPutBack);
  if (out)
    match_.boardController.ShowCanGetChess();
  else
    match_.boardController.HideCanGetChess();
  board_->Refresh(match_);
  EventForLogic::SendMessage(out ? EventLogicType::ShowCanGetChess : EventLogicType::HideCanGetChess);
}

// While grabbing_ is set, queued taps wait and those on the balloon's pieces are ignored. The prop
// is spent when the arm appears, but the piece leaves the board only after the arm has come down.
// Unlike Take, this raises no onTap.
Task<> BattleController::Grab(int holder, std::stop_token stop) {
  grabbing_ = true;  // nobody takes the piece meanwhile
  PropStock::Spend(Prop::RoboticArm);
  Object* arm = AddShape("prop_robotArm", object);
  arm->SetLocalScale(2.2f);
  const Vec3 place = board_->WorldPlaceOf(holder);
  arm->SetPosition(place + Vec3(0, 9, 0));
  Tween::MoveInWorld(arm, place + Vec3(0, 2, 0), 1);
  co_await Delay(1, stop);
  const int stars = match_.starNum;
  match_.Grab(holder);
  armOut_ = grabbing_ = false;
  Taken(holder, stars);
  EventForLogic::SendMessage(EventLogicType::HideCanGetChess);
  // The arm may be destroyed before it has risen out of view, so the callback holds a Ref and asks
  // it first.
  Tween::MoveInWorld(arm, place + Vec3(0, 12, 0), 0.5f, {.onComplete = [arm = Ref<Object>(arm)] {
                       if (arm) arm->Destroy();
                     }});
}

}  // namespace game::AnimalMatch
