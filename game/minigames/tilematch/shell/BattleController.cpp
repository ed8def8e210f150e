#include "game/minigames/tilematch/shell/BattleController.h"

#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/config/ConfigLoader.h"
#include "game/minigames/tilematch/rules/SpecialLevelSystem.h"
#include "game/minigames/tilematch/ui/ResultDialogs.h"
#include "game/scene/world/Effects.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

void SoundManager::PlaySoundOnce(Sounds sound) {
  GameManager::SoundModule().PlaySound(SoundsResouceController::GetSoundsInfo(int(sound)));
}
void SoundManager::PlayBackGroundSound(Sounds music) {
  SoundModule& sounds = GameManager::SoundModule();
  if (sounds.CanPlayMusic()) sounds.PlayMusic(SoundsResouceController::GetSoundsInfo(int(music)));
}

void BattleController::Init(int level, const std::vector<ChessMsg>& cells, Object* labels) {
  CancelInvokes();
  tasks_.Stop();
  match_.Init(level, cells);
  restsAt_ = 0;
  armOut_ = grabbing_ = judged_ = isCheckout_ = false;
  if (!board_) board_ = object->Add<BoardViewController>();
  board_->Init(
      match_, labels, [this](int holder) { Tap(holder); }, [this](int piece) { TakeFromBalloon(piece); });
}

void BattleController::CloseMask() {
  SpecialLevelSystem::CloseMask(match_);
  Refresh();
}

// --- Taps ---

void BattleController::Tap(int holder) {
  if (paused || grabbing_ || judged_) return;
  if (armOut_ && match_.CanGrab(holder)) return Forget(Grab(holder, tasks_.Token()));
  if (!match_.CanTake(holder)) return;
  const int before = match_.clickNum, stars = match_.starNum;
  match_.Tap(holder);
  Taken(holder, stars);
  onTap.Raise(before);
}

void BattleController::Taken(int holder, int starsBefore) {
  SoundManager::PlaySoundOnce(Sounds::Touch_Combo_1);
  const Vec3 place = board_->WorldPlaceOf(holder);
  Effects::Confetti(*object, place + Vec3(0, 1.5f, 0), 12, Vec3(1));
  if (match_.starNum > starsBefore) {
    SoundManager::PlaySoundOnce(Sounds::GET_STAR_01);
    onStar.Raise(place);
  }
  if (match_.keyTaken) {
    SoundManager::PlaySoundOnce(Sounds::NORMAL_BUY_ITEM);
    board_->UnlockWall();
    Invoke(0.9f, [this] {
      match_.OpenWalls();
      Refresh();
    });
  }
  Refresh();
}

void BattleController::TakeFromBalloon(int piece) {
  if (paused || judged_) return;
  match_.TakeFromBalloon(piece);
  SoundManager::PlaySoundOnce(Sounds::Touch_Combo_1);
  Refresh();
}

// --- When everything has come to rest ---

void BattleController::Refresh(float seconds) {
  board_->Refresh(match_);
  restsAt_ = Run::Get<Clock>().Time() + seconds;
  Invoke(seconds, [this] { Judge(); });
}

void BattleController::Judge() {
  constexpr double kSameFrame = 0.001;
  if (judged_ || Run::Get<Clock>().Time() < restsAt_ - kSameFrame) return;  // a later move isn't over
  const int before = match_.stagingAreaController.Length();
  const BattleManager::Judgement judgement = match_.IsVictoryOrDefeat();
  if (match_.stagingAreaController.Length() < before) {
    SoundManager::PlaySoundOnce(Sounds::ITEM_ROLLBACK_START);
    Refresh();
  }
  if (judgement == BattleManager::Judgement::Victory) return Win();
  if (judgement != BattleManager::Judgement::RowIsFull || std::exchange(isCheckout_, true)) return;
  onCheckout.Raise(true);
  Invoke(1, [this] { PayRevive(); });
}

void BattleController::PayRevive() {
  isCheckout_ = false;
  if (judged_) return;
  switch (match_.PayRevive()) {
    case BattleManager::Help::NotNeeded:
      return onCheckout.Raise(false);
    case BattleManager::Help::MayRevive:
      Run::Get<DialogUtil>().ShowDialog<PurchaseLifeDialog>(DialogShowOption::kToast);
      return;
    case BattleManager::Help::TooLate:
      judged_ = true;
      Run::Get<DialogUtil>().ShowDialog<DefeatDialog>(DialogShowOption::kToast);
      return;
  }
}

void BattleController::ReviveShowQueueView() {
  onCheckout.Raise(false);
  match_.ReviveShowQueueView();
  if (match_.ifOverFlows) match_.ReviveShowQueueView();
  Refresh();
}

void BattleController::Win() {
  judged_ = true;
  onCheckout.Raise(true);
  Effects::Confetti(*object, BoardViewController::kBase + Vec3(10, 6, 8), 120, Vec3(22, 2, 12));
  Invoke(0.8f, [] { Run::Get<DialogUtil>().ShowDialog<VictoryDialog>(DialogShowOption::kToast); });

  constexpr int kCoins = 100;
  UserData& user = Run::Get<SaveSystem>().Instance();
  user.coinNum += kCoins;
  user.starNum += match_.starNum;
  ++user.currentlevel;
  Run::Get<SaveSystem>().SaveUserData();
  GameManager::CollectModule().ReportVictory(match_.starNum);
  FirebaseAnalyticsUtil::LogGamePlayLevelOverEvent(GameModuleId::Match, false);
}

// --- Props ---

int& BattleController::CountOf(Prop prop) {
  PropsItemInfo& props = Run::Get<SaveSystem>().Instance().allPropsItem;
  switch (prop) {
    case Prop::HourGlass:
      return props.hourGlassNum;
    case Prop::Balloon:
      return props.balloonNum;
    case Prop::LoudSpeaker:
      return props.loudSpeakerNum;
    default:
      return props.roboticArmNum;
  }
}

int BattleController::ItemOf(Prop prop) {
  constexpr int items[] = {CollectModule::hourItemGlassNum, CollectModule::balloonItemNum,
                           CollectModule::loudSpeakerItemNum, CollectModule::roboticArmItemNum};
  return items[int(prop)];
}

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

void BattleController::Use(Prop prop) {
  const bool used = prop == Prop::HourGlass ? match_.UseHourGlass()
                    : prop == Prop::Balloon
                        ? match_.UseBalloon()
                        : prop == Prop::LoudSpeaker && match_.UseLoudSpeaker(Run::Get<Random>());
  if (!used) return;
  SoundManager::PlaySoundOnce(Sounds::HourglassPutBack);
  Spend(prop);
  Refresh(prop == Prop::Balloon ? 1 : 0.5f);
}

void BattleController::Spend(Prop prop) {
  --CountOf(prop);
  Run::Get<SaveSystem>().SaveUserData();
  CollectModule::SendMatchIntDataAdd(ItemOf(prop), -1);
  onPropsChanged.Raise();
}

void BattleController::HoldOutArm(bool out) {
  if (std::exchange(armOut_, out) == out) return;
  SoundManager::PlaySoundOnce(Sounds::HourglassPutBack);
  if (out)
    match_.boardController.ShowCanGetChess();
  else
    match_.boardController.HideCanGetChess();
  board_->Refresh(match_);
  onPropsChanged.Raise();
}

Task<> BattleController::Grab(int holder, std::stop_token stop) {
  grabbing_ = true;  // nobody takes the piece meanwhile
  Spend(Prop::RoboticArm);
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
  onPropsChanged.Raise();
  Tween::MoveInWorld(arm, place + Vec3(0, 12, 0), 0.5f, {.onComplete = [arm = Ref<Object>(arm)] {
                       if (arm) arm->Destroy();
                     }});
}

}  // namespace game::AnimalMatch
