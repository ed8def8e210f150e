// What people do while they don't work.
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "engine/navigation/Navigation.h"
#include "game/map/BuildDataManager.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/npc/fsm/NpcStates.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/VisitHomeModule.h"

namespace game {
namespace {

using Type = NpcActionStateType;
using enum NpcPose;

// Waits or sleeps near a place, and asks every two seconds whether there is something else.
class NpcIdleState : public NpcActionBase {
 public:
  explicit NpcIdleState(Type type = Type::Idle, NpcPose pose = Idle) : NpcActionBase({type}), pose_(pose) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    co_await WalkIfFar(stop);
    owner->PlayAnimation(pose_);
    co_await Delay(2, stop);
    OnFinish();
  }

  NpcPose pose_;
};

struct NpcRecoveryPowerState : NpcIdleState {
  NpcRecoveryPowerState() : NpcIdleState(Type::Recovery, Sleep) {}
};

class NpcMoveState : public NpcActionBase {
 public:
  explicit NpcMoveState(NpcManner manner = {Type::Move}) : NpcActionBase(std::move(manner)) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    if (data.move && data.move->isTeleportation)
      owner->GetAgent().Warp(data.move->destination);
    else
      co_await Walk(stop);
    owner->PlayAnimation(Idle);
    co_await Delay(IsInterrupt() ? 1 : 0, stop);
    OnFinish();
  }
};

struct NpcTransportState : NpcMoveState {
  NpcTransportState() : NpcMoveState({.type = Type::Transport, .isInterrupt = true}) {}
};

// Keeps a pose until something else is asked for, at the place of the request if it names one.
class NpcPoseState : public NpcActionBase {
 public:
  NpcPoseState(Type type, NpcPose pose) : NpcActionBase({.type = type, .endPoses = {pose}}) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    if (data.move && GetState() == Type::Static) owner->GetAgent().Warp(data.move->destination);
    EndOfNavigation();
    co_return;
  }
};

// Strolls from house to house, until there is work.
class NpcDefaultState : public NpcActionBase {
 public:
  explicit NpcDefaultState(std::vector<NpcPose> poses)
      : NpcActionBase({.type = Type::DefaultNpc, .moveEndDelay = 10, .endPoses = std::move(poses)}) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    owner->PlayAnimation(Idle);
    // The first houses of an island may be its farthest.
    co_await WaitUntil([] { return engine::Run::Get<Situation>().isInitBuild; }, stop);
    do {
      co_await NextFrame(stop);
      if (const auto [house, place] = ChooseHouse(); house)
        co_await MoveToDestination({place}, house, stop);
      else
        co_await Delay(2, stop);
    } while (!GameManager::NPCModule().HasNpcStateAction(owner->avatarId));
    OnFinish();
  }

  // One that the player sees, who shall see people about, or else any, if a way leads there: to its door, or
  // to another side while somebody is at the door. Only who is walled in gets one without, and is put there.
  std::pair<Construction*, Vec3> ChooseHouse() const {
    constexpr int kMostDraws = 36, kOfSeen = 30;
    constexpr float kElsewhere = 4;  // units from here
    const Navigation& ways = engine::Run::Get<Navigation>();
    const Vec3 here = owner->object->Position();
    for (int draws = 1;; ++draws) {
      Construction* house = NpcModule::AnyHouse();
      const std::vector<Vec3> sides = house ? NpcMoveUtil::GetBuildPosition(*house) : std::vector{here};
      if (draws == kMostDraws) return {house, sides.front()};
      if (!house) continue;
      for (const Vec3 side : sides) {
        const bool isWanted = draws > kOfSeen || (glm::distance(side, here) > kElsewhere &&
                                                  engine::Run::Get<BubbleRoom>().Shows(side));
        if (isWanted && !ways.IsTaken(side, owner->GetAgent()) && !ways.FindPath(here, side).empty())
          return {house, side};
      }
    }
  }
};

// Strolls over somebody else's island.
class NpcVisitState : public NpcActionBase {
 public:
  explicit NpcVisitState(std::vector<NpcPose> poses)
      : NpcActionBase({.type = Type::Visit, .moveEndDelay = 5, .endPoses = std::move(poses)}) {}

 private:
  Task<> DealAction(std::stop_token stop) override {
    owner->PlayAnimation(Idle);
    for (;;) {
      co_await NextFrame(stop);
      const std::vector<Vec3>& places = GameManager::VisitHomeModule().GetFriendMapPosList();
      if (places.empty()) co_return;
      co_await MoveToDestination({places[size_t(engine::Run::Get<Random>().Range(0, int(places.size())))]},
                                 nullptr, stop);
    }
  }
};

}  // namespace

void RegisterRoamingStates(NpcMachine& machine, bool isDefaultNpc) {
  const auto atHouses = isDefaultNpc ? std::vector{Scratch, Lament} : std::vector{Wave, Scratch, Festivities};
  machine.RegisterState(std::make_unique<NpcDefaultState>(atHouses));
  machine.RegisterState(std::make_unique<NpcVisitState>(atHouses));
  machine.RegisterState(std::make_unique<NpcIdleState>());
  machine.RegisterState(std::make_unique<NpcMoveState>());
  machine.RegisterState(std::make_unique<NpcPoseState>(Type::Action, Festivities));
  machine.RegisterState(std::make_unique<NpcPoseState>(Type::Interrupt, Idle));
  machine.RegisterState(std::make_unique<NpcPoseState>(Type::Static, Wave));
}

void RegisterRestingStates(NpcMachine& machine, NpcType job) {
  // Herders too: one who can't sleep would go on feeding without any strength left.
  machine.RegisterState(std::make_unique<NpcRecoveryPowerState>());
  if (job != NpcType::Worker) machine.RegisterState(std::make_unique<NpcTransportState>());
}

}  // namespace game
