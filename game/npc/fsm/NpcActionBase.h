// The base of all that people do: a script that begins when the state is entered and stops when it is left,
// and the walks that scripts are made of.
#pragma once
#include "engine/core/Scheduler.h"
#include "engine/core/StopScope.h"
#include "game/npc/fsm/FsmMachine.h"
#include "game/npc/fsm/NpcPose.h"
#include "game/npc/fsm/StateData.h"

namespace game {

class NpcActionController;
using NpcStateBase = IStateBase<NpcActionController, NpcActionStateType>;

// What tells one state's walks from another's.
struct NpcManner {
  NpcActionStateType type;
  bool isInterrupt = false;
  double timeOut = 120;                // seconds after which a walk is given up
  double moveEndDelay = 0;             // seconds that they stay at its end
  std::vector<NpcPose> endPoses = {};  // one of them there
};

class NpcActionBase : public NpcStateBase {
 public:
  explicit NpcActionBase(NpcManner manner) : manner_(std::move(manner)) {}

  NpcActionStateType GetState() const final { return manner_.type; }
  bool IsInterrupt() const final { return manner_.isInterrupt; }
  void OnEnter(NpcActionController& npc) final;
  // Whoever overrides it calls this.
  void OnExit() override;
  // Goes on to whatever comes next, once the script has finished.
  void OnUpdate() override;

 protected:
  // The script. One that fails is logged, and the state stays.
  virtual Task<> DealAction(std::stop_token stop) = 0;
  // Its last step. A script that goes without it ends in a state that stays.
  void OnFinish() { isFinish = true; }

  // As near as a way leads; who can't get past others gives up. They follow a target that is moved, and look
  // at it in the end.
  Task<> MoveToDestination(NpcMoveData move, Ref<Construction> target, std::stop_token stop);
  // To where the request says; `IfFar`: unless they can work from where they are.
  Task<> Walk(std::stop_token stop);
  Task<> WalkIfFar(std::stop_token stop);
  // From one point of the building to the next, while it is there.
  Task<> MoveBuild(Ref<Construction> building, std::stop_token stop);
  virtual std::vector<Vec3> GetBuildPosList(Construction& building) const;
  // Stops, and takes a pose.
  virtual void EndOfNavigation();

  NpcActionController* owner = nullptr;
  StateData data;  // that it was entered with

 private:
  NpcManner manner_;
  StopScope script_;
};

}  // namespace game
