// Somebody on the island: their figure, their way of walking, and the state machine that moves both. Which
// states they have follows from who they are: a worker with a job, a visitor, or one of those who just live
// here. NpcTouch has what the player's finger does to them.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/navigation/NavAgent.h"
#include "engine/stage/Particles.h"
#include "game/npc/fsm/NpcStates.h"
#include "game/npc/stamina/NpcSkillBuildEffectEvent.h"
#include "game/protocol/GameFwd.h"

namespace game {

class NpcMsgController;

class NpcActionController : public Component {
 public:
  // They stand there, and do nothing before StartNpcAction.
  static NpcActionController* Create(const ws::Npc& npc, std::string_view model, Vec3 place, Object* parent);

  int avatarId = 0;   // who they are, to all who know workers
  std::string npcId;  // of this figure
  bool isMyNpc = false;
  bool isChatState = false, isInteractAction = false;  // the player talks to them, or touches them

  // --- States ---
  void StartNpcAction();
  // Dropped when it is for somebody else, when they have no such state, or while theirs can't be left.
  void StateChange(StateData request);
  // Sends them to what there is to do for them, or else for a stroll.
  void RequestStatus();
  void PlayLevelUpState() { StateChange({avatarId, NpcActionStateType::Upgrade}); }
  void EnterInteractiveState() { StateChange({avatarId, NpcActionStateType::Interactive}); }
  void PlayVisitState() { StateChange({avatarId, NpcActionStateType::Visit}); }
  void PlayChatState(bool isChat);
  const StateData& GetStateData() const { return stateData_; }
  NpcActionStateType State() const { return stateData_.type; }
  bool IsProtected() const { return machine_.State() && machine_.State()->IsInterrupt(); }
  bool IsWorking() const;

  // --- The figure ---
  Object& Figure() const { return *figure_; }
  NavAgent& GetAgent() const { return *agent_; }
  NpcMsgController& Msg() const;
  // With the tool and the drops or grains that belong to it in their job.
  void PlayAnimation(NpcPose pose);
  void PlayUpgradeEffect();
  // Only the figure turns, in half a second.
  Tween RotationToScreen();
  Tween RotationToRest() { return RotationNpc(Quat(1, 0, 0, 0)); }
  // Draws the way that they are going.
  void ShowPath();
  void DestroyNpcObject() { object->Destroy(); }

  // --- Skills ---
  // Of ReduceTime, while its building stands; else they work by hand, as at 0.
  int WorkingSkillLevel() const;
  void CallSkillBuild(NpcSkillBuildType type, Construction* workplace,
                      NpcSkillWorkState state = NpcSkillWorkState::Work);
  // The cloud comes when the pose Call has reached its height.
  void SetCloudTarget(Construction* field) { cloudTarget_ = field; }

  void OnEnable() override;
  void OnDisable() override;
  void Update() override { machine_.Update(); }

 private:
  void RegisterStates();
  void RefreshNpcState();
  void LeaveStation();
  Tween RotationNpc(Quat rotation);

  NpcType job_ = NpcType::Normal;
  NpcMachine machine_;
  StateData stateData_;
  Ref<Object> figure_, tool_;
  Ref<NavAgent> agent_;
  Ref<Particles> effect_;
  NpcPose pose_ = NpcPose::Idle;
  Tween turn_;
  Ref<Construction> cloudTarget_;
  std::optional<NpcSkillBuildType> station_;  // on which they sit
  Subscriptions subscriptions_;
};

}  // namespace game
