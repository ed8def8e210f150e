// States that the player or the story puts people in: held, celebrating, coming with an order and leaving.
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/fsm/NpcStates.h"
#include "game/npc/talk/NpcMsgController.h"

namespace game {
namespace {

using Type = NpcActionStateType;

// Stands for as long as the controller's flag is set.
class NpcHeldState : public NpcActionBase {
 public:
  // The member pointer lets one class serve both Interactive and Chat, each instance watching its
  // own flag. As isInterrupt is set, the machine drops other requests until the flag falls.
  NpcHeldState(Type type, bool NpcActionController::*isHeld)
      : NpcActionBase({.type = type, .isInterrupt = true}), isHeld_(isHeld) {}

  void OnUpdate() override {
    // Checked before the base update, so that the frame which sees the flag down also asks for the
    // next state.
    if (!(owner->*isHeld_)) OnFinish();
    NpcActionBase::OnUpdate();
  }

 private:
  Task<> DealAction(std::stop_token stop) override {
    // Only a chat turns them to the player. The script ends at once without OnFinish, and the
    // state lasts because OnUpdate alone finishes it.
    if (GetState() == Type::Chat) owner->RotationToScreen();
    owner->PlayAnimation(NpcPose::Idle);
    co_return;
  }

  bool NpcActionController::*isHeld_;
};

// Is glad to be hired, or of what the player celebrates beside them.
class NpcUpgradeState : public NpcActionBase {
 public:
  explicit NpcUpgradeState(Type type = Type::Upgrade) : NpcActionBase({.type = type, .isInterrupt = true}) {}

 protected:
  virtual Task<> Afterwards(std::stop_token stop) { co_await Delay(1, stop); }

 private:
  // Each wait of 0.6 seconds outlasts the half-second turn before it. With the default Afterwards
  // the whole takes 0.6 + 3 + 0.6 + 1 = 5.2 seconds, during which other requests are dropped.
  Task<> DealAction(std::stop_token stop) override {
    owner->RotationToScreen();
    co_await Delay(0.6, stop);
    owner->PlayAnimation(NpcPose::Festivities);
    owner->PlayUpgradeEffect();
    co_await Delay(3, stop);
    owner->PlayAnimation(NpcPose::Idle);
    owner->RotationToRest();
    co_await Delay(0.6, stop);
    co_await Afterwards(stop);
    OnFinish();
  }
};

// The first of all workers then shows what she is good for.
class NpcGuideState : public NpcUpgradeState {
 public:
  NpcGuideState() : NpcUpgradeState(Type::Guide) {}

 private:
  // Takes the place of the one-second pause. OnFinish comes only after it, so the walk and the
  // four seconds of watering can't be interrupted either.
  Task<> Afterwards(std::stop_token stop) override {
    co_await WalkIfFar(stop);
    owner->PlayAnimation(NpcPose::Water);
    co_await Delay(4, stop);
  }
};

class NpcTaskToPosState : public NpcActionBase {
 public:
  NpcTaskToPosState() : NpcActionBase({Type::NpcTaskToPos}) {}

 private:
  // Never calls OnFinish: they wait beside their bubble until another request replaces this state,
  // which is possible at any time.
  Task<> DealAction(std::stop_token stop) override {
    co_await Walk(stop);
    owner->RotationToScreen();
    owner->Msg().CreateNpcTaskBubble();
  }
};

class NpcTaskBackPosState : public NpcActionBase {
 public:
  NpcTaskBackPosState() : NpcActionBase({Type::NpcTaskBackPos}) {}

  // Covers a walk that is cut short as well as one that is completed. The base goes first because
  // it still uses the owner's agent and figure.
  void OnExit() override {
    NpcActionBase::OnExit();
    owner->DestroyNpcObject();
  }

 private:
  Task<> DealAction(std::stop_token stop) override {
    co_await Walk(stop);
    owner->DestroyNpcObject();
  }
};

}  // namespace

void RegisterHeldStates(NpcMachine& machine) {
  machine.RegisterState(
      std::make_unique<NpcHeldState>(Type::Interactive, &NpcActionController::isInteractAction));
  machine.RegisterState(std::make_unique<NpcHeldState>(Type::Chat, &NpcActionController::isChatState));
  machine.RegisterState(std::make_unique<NpcUpgradeState>());
}

// For any other job the machine has no Guide state, so a request for it is dropped.
void RegisterShowStates(NpcMachine& machine, NpcType job) {
  if (job == NpcType::Peasantry) machine.RegisterState(std::make_unique<NpcGuideState>());
}

void RegisterTaskStates(NpcMachine& machine) {
  machine.RegisterState(std::make_unique<NpcTaskToPosState>());
  machine.RegisterState(std::make_unique<NpcTaskBackPosState>());
}

}  // namespace game
