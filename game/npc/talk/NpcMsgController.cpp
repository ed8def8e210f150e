/*
 * Decides which bubbles a person shows and for how long they stand still to be heard. Tips arrive
 * as events, are matched to this person and end up in CreateTipMessageBubble, where an invitation
 * to talk takes precedence over a remark. Changes of state withdraw or repeat the invitation. For
 * the player's own people a check four times a second records since when their words have been
 * visible, and PutsOff reads that to delay strolls and work.
 */
#include "game/npc/talk/NpcMsgController.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/talk/NpcInteractChatDialog.h"
#include "game/npc/ui/NpcBubbles.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/TaskModule.h"

namespace game {
namespace {

constexpr int kTipSeconds = 5;
// So that the player can get there while they speak: for so long they put off a stroll, and work.
constexpr double kNoStrollSeconds = 30, kNoWorkSeconds = 15;

BubbleModule& Bubbles() { return GameManager::BubbleModule(); }

}  // namespace

NpcActionController& NpcMsgController::Npc() const { return *object->Get<NpcActionController>(); }
bool NpcMsgController::IsBusy() const { return Npc().IsProtected() || Npc().IsWorking(); }

void NpcMsgController::Start() {
  subscriptions_ += Subscribe<PushNpcTipMessages>([this](const PushNpcTipMessages& tip) {
    // An invitation to someone busy is dropped, not queued: OnStateChange makes it again once they
    // are free. Remarks get through regardless.
    if (tip.npcId == Npc().avatarId && !(tip.type == NpcTipKind::NpcTipChat && IsBusy()))
      CreateTipMessageBubble(tip.type, tip.npcTips);
  });
  subscriptions_ += Subscribe<PushDefaultNpcTipMessages>([this](const PushDefaultNpcTipMessages& tip) {
    // Goes by `npcId` rather than avatar, as that is how NpcTips addresses default people.
    if (tip.npcId == Npc().npcId) CreateTipMessageBubble(NpcTipKind::NpcTipCommon, tip.npcTips);
  });
  constexpr float kLookSeconds = 0.25f;
  if (Npc().isMyNpc)
    Invoke(
        kLookSeconds, [this] { StandWhileSpeaking(); }, kLookSeconds);
}

void NpcMsgController::CreateBubbleActionState(NpcActionStateType state) {
  Bubbles().Keep<BubbleNpcActionState>(*object, true)->SetBubbleNpcDetailData(Npc().avatarId, state);
}

void NpcMsgController::OnStateChange() {
  if (!Npc().IsWorking()) Bubbles().Remove<BubbleNpcActionState>(*object);
  // Also covers a conversation that has been finished in the meantime: nothing is waiting any
  // more, so the invitation goes.
  if (IsBusy() || !GameManager::NPCModule().CheckHasDialogData(Npc().avatarId))
    Bubbles().Remove<BubbleNpcTipChat>(*object);
  else
    CreateTipMessageBubble(NpcTipKind::NpcTipChat, {});
}

// --- Standing still for the player ---

bool NpcMsgController::IsSpeaking() const {
  // A bubble may exist and yet be hidden, so its object has to be active to count.
  const auto isSeen = [](const BubblePrefabBase* bubble) { return bubble && bubble->object->Active(); };
  return isSeen(Bubbles().Get<BubbleNpcTipChat>(*object)) ||
         isSeen(Bubbles().Get<BubbleNpcTipCommon>(*object));
}

void NpcMsgController::StandWhileSpeaking() {
  const bool isSpeaking = IsSpeaking();
  const double now = Run::Get<Clock>().Time();
  // Words seen at 100, covered at 110 and seen again at 112 leave `speaksSince_` at 100, so a
  // stroll is possible from 130. Only a gap of more than 30 seconds starts a new period.
  // `spokeLast_` begins at -1000 so that the very first words do so too.
  if (isSpeaking) {
    // Others' words often cover theirs for a moment: nobody stands for another half a minute after that.
    if (now - spokeLast_ > kNoStrollSeconds) speaksSince_ = now;
    spokeLast_ = now;
  }
  // Ends a stroll already under way; PutsOff alone would only keep a new one from starting.
  if (Npc().State() == NpcActionStateType::DefaultNpc && PutsOff(NpcActionStateType::DefaultNpc))
    Npc().StateChange({Npc().avatarId, NpcActionStateType::Idle});
}

bool NpcMsgController::PutsOff(NpcActionStateType state) const {
  using enum NpcActionStateType;
  // With words since 100, a stroll waits until 130 and work until 115, or less if the words vanish
  // sooner.
  const double until = speaksSince_ + (state == DefaultNpc ? kNoStrollSeconds : kNoWorkSeconds);
  // Work is put off only for those who idle or stroll. Whoever is in another state goes on to it
  // without delay.
  const bool isFree = Npc().State() == DefaultNpc || Npc().State() == Idle;
  return (state == DefaultNpc || (state == Productive && isFree)) && Run::Get<Clock>().Time() < until &&
         IsSpeaking();
}

// --- Details ---

bool NpcMsgController::CreateBubbleDetail(std::function<void()> closeAction) {
  if (!GameManager::NpcStaminaModule().GetNpcStaminaData(Npc().avatarId)) return false;
  Bubbles()
      .Keep<BubbleNpcDetail>(*object, true)
      ->SetBubbleNpcDetailData(Npc().avatarId, std::move(closeAction));
  return true;
}

void NpcMsgController::BreakAndClearBubbleDetail() {
  if (auto* detail = Bubbles().Get<BubbleNpcDetail>(*object)) detail->DestroyNpcDetailAndClearClose();
}

// --- A visitor's order ---

void NpcMsgController::CreateNpcTaskBubble() {
  const ws::TaskCommonInfo* task = GameManager::NPCModule().GetTaskForNpcTask(Npc().npcId);
  // The order no longer exists, so the visitor is cleared instead of getting a bubble.
  if (!task) return GameManager::NPCModule().ClearTaskNpc(Npc().npcId);
  Bubbles().Keep<BubbleNpcTask>(*object, true)->SetNpcId(Npc().npcId, *task);
  GameManager::TaskModule().UpdateTaskByNpc(task->taskid());
  Publish(PushUpdateTask{{TaskType::ProductNpcOrderTask, TaskType::CropNpcOrderTask}});
}

void NpcMsgController::ClearNpcTaskBubble() { Bubbles().Remove<BubbleNpcTask>(*object); }

Object* NpcMsgController::NpcTaskBubble() const {
  const auto* bubble = Bubbles().Get<BubbleNpcTask>(*object);
  return bubble ? bubble->object : nullptr;
}

// --- Remarks and invitations ---

void NpcMsgController::CreateTipMessageBubble(NpcTipKind type, Phrase label) {
  // An invitation already shown also ends it here, so OnStateChange may call this at every change
  // without stacking bubbles.
  if (Bubbles().Get<BubbleNpcDetail>(*object) || Bubbles().Get<BubbleNpcTipChat>(*object) ||
      Run::Get<Situation>().IsInGuide() || IsVisiting() ||
      !GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::NpcMsgController))
    return;
  if (type == NpcTipKind::NpcTipChat) {
    // The invitation pushes a remark aside. The reverse can't happen, because of the check above,
    // and a second remark doesn't replace the first.
    Bubbles().Remove<BubbleNpcTipCommon>(*object);
    Bubbles().Create<BubbleNpcTipChat>(*object)->SetBubbleNpcTipChatData(Npc().avatarId);
  } else if (!Bubbles().Get<BubbleNpcTipCommon>(*object)) {
    Bubbles().Create<BubbleNpcTipCommon>(*object)->SetLabel(std::move(label), 0,
                                                            {.seconds = kTipSeconds, .closeOnClick = true});
  }
}

bool NpcMsgController::AcceptInvitation() {
  auto* invitation = Bubbles().Get<BubbleNpcTipChat>(*object);
  // The same path as a tap on the bubble itself.
  if (invitation) invitation->OnClickNpcChatTip();
  return invitation;
}

void NpcMsgController::StartDefaultNpcTipTask() {
  Invoke(
      1, [this] { AddTipChance(); }, 1);
}

void NpcMsgController::AddTipChance() {
  // The limit is drawn anew each second, so the remark comes at second 121 at the earliest and
  // usually not long after. Only this counter's own remark resets it; other bubbles don't.
  if (++silentSeconds_ <= Run::Get<Random>().Range(120, 180)) return;
  silentSeconds_ = 0;
  GameManager::NPCModule().GetNpcTipMessage(Npc().npcId, Npc().avatarId, NpcActionStateType::Idle, 0);
}

}  // namespace game
