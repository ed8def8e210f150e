/*
 * Carries a touch from the first tap or press until the figure is free again. A tap passes through
 * Begin, AnswerTap and InteractiveAction; a hold goes from Pressed to Carried, follows the pointer
 * in Update and finishes with Land. touch_ says which of these is going on and decides what input
 * counts, while routine_ controls the waits in between. End closes the touch.
 */
#include "game/npc/fsm/NpcTouch.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/map/Placement.h"
#include "game/map/plots/MapLockModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/talk/NpcMsgController.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/visit/Islander.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr size_t kOnClickCount = 5;  // so many taps within so many seconds are too many
constexpr double kOnClickDelayTime = 10;
constexpr double kClickBufferTime = 1, kLandingSeconds = 0.7;

}  // namespace

NpcActionController& NpcTouch::Npc() const { return *object->Get<NpcActionController>(); }

bool NpcTouch::MayTouch() const {
  if (Run::Get<Situation>().IsInGuide() || !IsCanShortClick() ||
      NpcModule::CheckNpcIsTaskPlan(Npc().avatarId))
    return false;
  // Somebody protected can't be newly touched unless they are Interactive already, but a touch
  // that has begun may go on.
  return touch_ != Touch::None || !Npc().IsProtected() || Npc().State() == NpcActionStateType::Interactive;
}

void NpcTouch::Begin(Touch touch) {
  // Stopped first, or the waits of an earlier tap would run out during the new touch and end it.
  routine_.Stop();
  touch_ = touch;
  Npc().isInteractAction = true;
  Npc().EnterInteractiveState();
}

void NpcTouch::End() {
  touch_ = Touch::None;
  Npc().isInteractAction = false;
}

// --- Taps ---

bool NpcTouch::CheckOnClickCountEvent() {
  tapTimes_.push_back(Run::Get<Clock>().Time());
  // With five times kept, first and last span five taps. Taps at 0, 2, 4, 6 and 9 seconds span 9
  // and are too many; with the last at 10 they aren't, since the span must be below ten.
  if (tapTimes_.size() > kOnClickCount) tapTimes_.pop_front();
  return tapTimes_.size() == kOnClickCount && tapTimes_.back() - tapTimes_.front() < kOnClickDelayTime;
}

void NpcTouch::OnShortClickEvent() {
  SelectableBase::OnShortClickEvent();
  // A further tap is taken while an earlier one is being answered, but not by somebody who is
  // cross, held, carried or landing. Such taps aren't counted either.
  if (!MayTouch() || (touch_ != Touch::None && touch_ != Touch::Tapped)) return;
  NpcActionController& npc = Npc();
  if (touch_ == Touch::None && npc.Msg().AcceptInvitation()) return;

  GameManager::SoundModule().PlayClick();
  Begin(CheckOnClickCountEvent() ? Touch::Angry : Touch::Tapped);
  Run::Get<CameraPerspective>().KeepInSight(object->Position());
  FirebaseAnalyticsUtil::LogNpcClickEvent(
      EnumName(GameManager::NpcDevelopmentModule().GetNpcType(npc.avatarId)), std::to_string(npc.avatarId));

  // Has a statement of its own because C++ doesn't fix the order in which arguments are evaluated:
  // the token is to be taken after AnswerTap has dealt with the bubbles, whose callback stops
  // routine_.
  const Answer answer = AnswerTap();
  Forget(InteractiveAction(answer, routine_.Token()));
}

NpcTouch::Answer NpcTouch::AnswerTap() {
  NpcActionController& npc = Npc();
  const NpcPose usual = NpcModule::GetNpcInteractiveOnClickAction();
  if (NpcModule::CheckNpcIsDefault(npc.avatarId)) {
    GameManager::NPCModule().GetNpcTipMessage(npc.npcId, npc.avatarId, NpcActionStateType::Idle, 0);
    // The upper end is left out, hence the + 1: one of Wave, Scratch, Lament and Festivities, 2 to
    // 5.
    return {NpcPose(Run::Get<Random>().Range(int(NpcPose::Wave), int(NpcPose::Festivities) + 1))};
  }
  if (auto* player = object->Get<Islander>()) return {player->Answer()};
  if (!npc.isMyNpc) return {usual};
  if (touch_ == Touch::Angry) {
    // The words come first: nobody speaks over their detail bubble.
    npc.Msg().BreakAndClearBubbleDetail();
    npc.Msg().CreateTipMessageBubble(NpcTipKind::NpcTipCommon, NpcModule::GetNpcInteractiveAngryLabel());
    npc.Msg().CreateBubbleDetail(nullptr);
    return {NpcPose::Angry};
  }
  const bool isShown = npc.Msg().CreateBubbleDetail([self = Ref(this)] {
    if (!self) return;
    self->routine_.Stop();
    Forget(self->StopInteractiveAction(self->routine_.Token()));
  });
  return isShown ? Answer{usual, std::nullopt} : Answer{usual};
}

Task<> NpcTouch::InteractiveAction(Answer answer, std::stop_token stop) {
  co_await Npc().RotationToScreen().End(stop);
  Npc().PlayAnimation(answer.pose);
  // Without seconds touch_ stays as it is, and the callback of the detail bubble begins the way
  // back.
  if (!answer.seconds) co_return;
  co_await Delay(*answer.seconds, stop);
  co_await StopInteractiveAction(stop);
}

Task<> NpcTouch::StopInteractiveAction(std::stop_token stop) {
  // After a simple tap the touch still counts as Tapped for this second, so another tap can take
  // over before they turn away.
  co_await Delay(kClickBufferTime, stop);
  Npc().Msg().BreakAndClearBubbleDetail();
  Npc().PlayAnimation(NpcPose::Idle);
  co_await Npc().RotationToRest().End(stop);
  End();
}

// --- Carrying ---

void NpcTouch::OnLongClickHoldingEvent() {
  // Relies on the order of Touch: Pressed, Carried and Landing come after Angry.
  if (touch_ > Touch::Angry || !MayTouch() || NpcModule::CheckNpcIsDefault(Npc().avatarId)) return;
  Begin(Touch::Pressed);
  Npc().Msg().BreakAndClearBubbleDetail();
  Npc().GetAgent().SetEnabled(false);
  Npc().PlayAnimation(NpcPose::Idle);
}

void NpcTouch::LongClickCanceled() {
  if (touch_ != Touch::Pressed) return;
  Npc().GetAgent().SetEnabled(true);
  End();
}

bool NpcTouch::LongClickFinishEvent() {
  if (touch_ != Touch::Pressed || !MayTouch()) return false;
  touch_ = Touch::Carried;
  screen_ += Run::Get<TheCamera>().SetCameraStatic();
  if (Npc().isMyNpc) screen_ += Run::Get<TheUI>().EditModeShow();
  Npc().RotationToScreen();
  Npc().PlayAnimation(NpcPose::Catch);
  return true;
}

float NpcTouch::DragHeight(float cameraDistance) {
  // 1 up to a distance of 30, 4 from 110 on, and in proportion between them: 2.5 at 70.
  return glm::mix(1.f, 4.f, std::clamp((cameraDistance - 30) / 80, 0.f, 1.f));
}

void NpcTouch::Update() {
  if (touch_ != Touch::Carried || PlayerControlsMouse::IsDoubleTouch()) return;
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (!pointer.IsHeld()) return Forget(Land(routine_.Token()));
  object->SetPosition(pointer.GetFloorPos() +
                      Vec3(0, DragHeight(Run::Get<CameraPerspective>().FinalDistance()), 0));
  UpdateCam();
}

Task<> NpcTouch::Land(std::stop_token stop) {
  // Set before the first wait, so that the next Update doesn't land them again.
  touch_ = Touch::Landing;
  screen_.End();
  Npc().RotationToRest();
  // Comes before the agent is enabled, since that may move them: the toast is about the spot where
  // the player let go. It doesn't hinder the landing.
  CheckLandPos();
  Npc().GetAgent().SetEnabled(true);  // which puts them on the nearest ground
  Npc().PlayAnimation(NpcPose::CatchLand);
  co_await Delay(kLandingSeconds, stop);
  End();
}

void NpcTouch::CheckLandPos() const {
  const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(object->Position());
  if (!Run::Get<Placement>().CheckGridCanBuildByPos(cell))
    Toast("npc_cant_be_placed_toast");
  else if (!GameManager::MapLockModule().CheckUnlockMapCell(cell))
    Toast("npc_place_unlock_toast");
}

}  // namespace game
