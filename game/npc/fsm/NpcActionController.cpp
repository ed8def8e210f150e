/*
 * Builds a person from a figure, an agent and a state machine, and passes requests between the
 * game and that machine. Create only assembles them; StartNpcAction adds collider, touch and
 * messages, registers the states and enters the first. From then on changes go through
 * StateChange, which stores the request in stateData_ for the entered state to read, and a
 * finished state comes back through RequestStatus or PlayVisitState. Poses bring their own tools
 * and effects, and skills are announced as events on the bus.
 */
#include "game/npc/fsm/NpcActionController.h"

#include "engine/core/EventBus.h"
#include "engine/physics/Collider.h"
#include "game/art/ModelView.h"
#include "game/map/UserResourceManager.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcEffects.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/npc/fsm/NpcTouch.h"
#include "game/npc/skin/SoldierRunBase.h"
#include "game/npc/stamina/NpcStaminaData.h"
#include "game/npc/talk/NpcMsgController.h"
#include "game/production/BuildTimeManager.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/general/Celebration.h"

namespace game {
namespace {

// What belongs to a pose.
struct Props {
  NpcType job;  // Normal: any
  NpcPose pose;
  std::string_view tool;
  Particles* (*effect)(Object& figure) = nullptr;
};
// PlayAnimation goes through every row without stopping at a match. Keep to one fitting row for
// each job and pose: with two, the refs would hold only the last tool and effect, and the earlier
// ones would never be removed.
constexpr Props kProps[] = {
    {NpcType::Peasantry, NpcPose::Water, "tool_can", NpcEffects::Watering},
    {NpcType::Peasantry, NpcPose::Scatter, "tool_pail", NpcEffects::Fertilizer},
    {NpcType::Peasantry, NpcPose::Operate, "tool_remote"},
    {NpcType::Farmers, NpcPose::Scatter, "tool_pail", NpcEffects::Grains},
    {NpcType::Worker, NpcPose::Water, "tool_saw"},
    {NpcType::Normal, NpcPose::Hammer, "tool_hammer"},
    {NpcType::Normal, NpcPose::Sleep, "", NpcEffects::Dreams},
};

constexpr int kHen = 10;
constexpr float kHenRadius = 0.65f;  // longer than people are

}  // namespace

NpcActionController* NpcActionController::Create(const ws::Npc& npc, std::string_view model, Vec3 place,
                                                 Object* parent) {
  Object* object = Object::Create("Npc" + npc.id(), parent);
  object->SetPosition(place);
  auto* self = object->Add<NpcActionController>();
  self->avatarId = npc.avatarid();
  self->npcId = npc.id();
  // Needed before the figure is made, as the job decides on the look and on the fashion
  // controller.
  self->job_ = GameManager::NpcDevelopmentModule().GetNpcType(npc.avatarid());
  // Workers have one look; the others differ by their number.
  self->figure_ =
      ModelView::Make(model, object, self->job_ == NpcType::Normal ? std::atoi(npc.id().c_str()) : 0);
  // The animation itself says when the cloud is due. The target is emptied as it is handed over,
  // so a repeated call does nothing until SetCloudTarget is used again.
  self->figure_->Get<Animator>()->onCall.Add([self](const std::string& call) {
    if (call == "TakeCloudActionCallBack" && self->cloudTarget_)
      self->CallSkillBuild(NpcSkillBuildType::WeatherTree, std::exchange(self->cloudTarget_, nullptr));
  });
  self->agent_ = object->Add<NavAgent>();
  if (self->avatarId == kHen) self->agent_->radius = kHenRadius;
  if (self->job_ != NpcType::Normal)
    self->figure_->Add<NpcFashionController>()->SetFashionData(npc.avatarid());
  return self;
}

// --- States ---

void NpcActionController::RegisterStates() {
  RegisterHeldStates(machine_);
  RegisterRoamingStates(machine_, NpcModule::CheckNpcIsDefault(avatarId));
  if (NpcModule::CheckNpcIsTaskPlan(avatarId)) RegisterTaskStates(machine_);
  // Those without a job get no resting, work or show states, so the machine refuses such requests
  // for them.
  if (job_ == NpcType::Normal) return;
  RegisterRestingStates(machine_, job_);
  RegisterWorkStates(machine_, job_);
  RegisterShowStates(machine_, job_);
}

void NpcActionController::StartNpcAction() {
  LogInfo("----创建ID:{},模型ID:{}", npcId, avatarId);
  const Bounds size = figure_->Get<ModelView>()->Size();
  object->Add<BoxCollider>(size.Size(), size.Center());
  object->Add<NpcTouch>();
  // Has to be there before the machine starts, because states and StateChange reach for it through
  // Msg().
  object->Add<NpcMsgController>();
  RegisterStates();

  const bool isAtHome = !IsVisiting();
  // OnEnter copies this request, so it must be set before Init.
  stateData_ = {avatarId, isAtHome ? NpcActionStateType::Idle : NpcActionStateType::Visit};
  machine_.Init(*this, stateData_.type);
  if (isAtHome && NpcModule::CheckNpcIsDefault(avatarId)) Msg().StartDefaultNpcTipTask();
}

void NpcActionController::StateChange(StateData request) {
  // Asked before anything is touched. ChangeState drops a forbidden change silently, and
  // stateData_ would then name a state that the machine isn't in.
  if (request.npcId != avatarId || !machine_.CanChangeTo(request.type)) return;
  if (isMyNpc && Msg().PutsOff(request.type)) request = {avatarId, NpcActionStateType::Idle};
  // A station is kept only from work to work with a skill level above 0. It must be left while
  // stateData_ still holds the old request, since the Stop event names that request's building.
  if (request.type != NpcActionStateType::Productive || WorkingSkillLevel() == 0) LeaveStation();
  // A worker who rests or waits enters the same state every two seconds, which isn't worth a line in the log.
  if (request.type != State())
    LogInfo("{} ----退出{} ----进入{}", npcId, EnumName(State()), EnumName(request.type));
  // Replaced before the change, as the new state reads it on entering. The old state's OnExit
  // therefore already sees the new request here, and has to rely on its own copy in data.
  stateData_ = std::move(request);
  machine_.ChangeState(stateData_.type);
  Msg().OnStateChange();
}

// With nothing to do they go for a stroll, whereas RefreshNpcState leaves them in their present
// state.
void NpcActionController::RequestStatus() {
  StateChange(GameManager::NPCModule().CheckNpcStateAction(avatarId).value_or(
      StateData{avatarId, NpcActionStateType::DefaultNpc}));
}

void NpcActionController::RefreshNpcState() {
  GameManager::BuildTimeManager().CheckFactoryPowerBuffData();
  if (const auto request = GameManager::NPCModule().CheckNpcStateAction(avatarId)) StateChange(*request);
}

// The flag goes up before the change, or the chat state would finish at its first update. Lowering
// it is enough to end the chat, because that state looks at it in every frame.
void NpcActionController::PlayChatState(bool isChat) {
  isChatState = isChat;
  if (isChat) StateChange({avatarId, NpcActionStateType::Chat});
}

bool NpcActionController::IsWorking() const {
  return State() == NpcActionStateType::Productive || State() == NpcActionStateType::Harvest;
}

void NpcActionController::OnEnable() {
  subscriptions_ += Subscribe<NpcStaminaStateChangeEvent>([this](const NpcStaminaStateChangeEvent& event) {
    if (event.npcId == avatarId && isMyNpc) RefreshNpcState();
  });
  // Who works goes on with that.
  subscriptions_ += Subscribe<Celebration::News>([this](const Celebration::News& news) {
    const bool strolls = State() == NpcActionStateType::DefaultNpc || State() == NpcActionStateType::Idle;
    if (isMyNpc && strolls && news.Reaches(*object)) PlayLevelUpState();
  });
  // Enters again the state that OnDisable left, with the same request. Before StartNpcAction the
  // machine has no state and nothing happens.
  if (machine_.State()) machine_.Init(*this, State());
}

void NpcActionController::OnDisable() {
  subscriptions_.End();
  // Leaving a state stops the agent and turns the figure, so it is skipped once either of them is
  // gone.
  if (figure_ && agent_) machine_.OnExitMachine();
}

// --- The figure ---

NpcMsgController& NpcActionController::Msg() const { return *object->Get<NpcMsgController>(); }

void NpcActionController::PlayAnimation(NpcPose pose) {
  PlayPose(*figure_, pose);
  // The pose is played on every call, but props change only with the pose. Walks ask for Move at
  // each look, and would otherwise rebuild the tool ten times a second.
  if (std::exchange(pose_, pose) == pose) return;
  if (tool_) tool_->DestroyNow();
  if (effect_) effect_->object->DestroyNow();
  for (const Props& props : kProps) {
    if (props.pose != pose || (props.job != job_ && props.job != NpcType::Normal)) continue;
    tool_ = DressUpUtil::Attach(*figure_, FashionPartType::RightHand, props.tool);
    effect_ = props.effect ? props.effect(*figure_) : nullptr;
    NpcEffects::Switch(effect_, true);
  }
}

void NpcActionController::PlayUpgradeEffect() { NpcEffects::LevelUp(*figure_); }

Tween NpcActionController::RotationNpc(Quat rotation) {
  // Ends a turn still under way, so that two tweens don't pull at the same figure. One that
  // already faces the right way gets an empty Tween.
  turn_.Kill();
  return turn_ = figure_->LocalRotation() == rotation ? Tween() : Tween::Rotate(figure_, rotation, 0.5f);
}

Tween NpcActionController::RotationToScreen() {
  // The direction to the camera is in world terms, while the figure turns within its object. If
  // the object stands at 90 degrees and the camera lies at 120, the figure turns to 30.
  return RotationNpc(glm::inverse(object->Rotation()) *
                     NpcMoveUtil::GetAdjustPositionToDestination(Run::Get<TheCamera>().GetCamera(), *object));
}

void NpcActionController::ShowPath() {
  Ribbon* ribbon = object->GetOrAdd<Ribbon>();
  ribbon->line.points = agent_->Path();
  ribbon->SetEnabled(!ribbon->line.points.empty());
}

// --- Skills ---

int NpcActionController::WorkingSkillLevel() const {
  const NpcDevelopmentModule& workers = GameManager::NpcDevelopmentModule();
  const int unitId = workers.GetNpcSkillBuildId(avatarId),
            level = workers.GetSkillLevel(avatarId, SkillType::ReduceTime);
  if (unitId == 0 || level > 2) return 0;
  return GameManager::UserResourceManager().GetBuildCompleteBuildNum(unitId, BuildState::BuildComplete) > 0
             ? level
             : 0;
}

// Only a Factory worker who starts work takes a station. Going to another type first sends Stop
// for the old one; the same type again just publishes once more.
void NpcActionController::CallSkillBuild(NpcSkillBuildType type, Construction* workplace,
                                         NpcSkillWorkState state) {
  if (job_ == NpcType::Factory && state == NpcSkillWorkState::Work) {
    if (station_ != type) LeaveStation();
    station_ = type;
  }
  Publish(NpcSkillBuildEffectEvent{this, type, workplace, state});
}

void NpcActionController::LeaveStation() {
  // Emptied before the event goes out, so a second call sends nothing. The Stop state passes by
  // the station branch in CallSkillBuild, which keeps the two methods from calling each other in a
  // circle.
  if (const auto station = std::exchange(station_, {}))
    CallSkillBuild(*station, stateData_.targetConstruction, NpcSkillWorkState::Stop);
}

}  // namespace game
