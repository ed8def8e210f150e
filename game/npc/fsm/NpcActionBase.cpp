/*
 * Runs the script of a state and the walks it is made of. Entering takes a copy of the
 * controller's request and starts DealAction with a stop token; leaving stops the script and the
 * agent and turns the figure back. Once the script has set isFinish, the next update asks the
 * controller for what follows. A walk looks at the agent every tenth of a second to deal with
 * moved targets, jams and the time limit.
 */
#include "game/npc/fsm/NpcActionBase.h"

#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "engine/navigation/Navigation.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/rules/IslandPlaces.h"

namespace game {
namespace {

constexpr double kInterval = 0.1;  // seconds between two looks at a walk

// Notices somebody who hasn't got on for three seconds.
class BlockageCheck {
 public:
  // Counts looks in a row with less than 0.01 of movement; one real step sets the count to 0. At a
  // look every 0.1 seconds, the 31st still one reports a jam.
  bool IsStuck(Vec3 place) {
    constexpr int kStuckSteps = 30;
    stillSteps_ = glm::distance(place, std::exchange(last_, place)) < 0.01f ? stillSteps_ + 1 : 0;
    return stillSteps_ > kStuckSteps;
  }

 private:
  Vec3 last_{0};
  int stillSteps_ = 0;
};

// In a narrow lane people squeeze past each other, so often on one walk.
constexpr int kMostSqueezes = 5;

// Gives the point 0.8 along the path, or nothing when the path isn't longer than that. With legs
// of 0.5 and 1, the first leaves 0.3, so the point lies at 0.3 of the second.
std::optional<Vec3> OneStepOn(const std::vector<Vec3>& path) {
  float left = 0.8f;
  for (size_t i = 1; i < path.size(); ++i) {
    const float leg = glm::distance(path[i - 1], path[i]);
    if (leg > left) return glm::mix(path[i - 1], path[i], left / leg);
    left -= leg;
  }
  return {};
}

// Where no way leads they go as near as they can. Only who is walled in is put there.
void SetOut(NavAgent& agent, Vec3 destination) {
  constexpr Vec3 kOpenLand = places::At(53, 64);  // by the fountain
  agent.SetDestination(destination);
  if (agent.IsMoving() || !agent.ActiveAndEnabled()) return;
  const Navigation& ways = Run::Get<Navigation>();
  const Vec3 here = agent.object->Position();
  const std::optional<Vec3> near = ways.NearestReachable(here, destination);
  // A way to the open land shows that the destination is what can't be reached, not that the
  // walker is shut in. Without this test a walled-in person would go to the nearest spot inside
  // the walls and stay there.
  if (near && !ways.FindPath(here, kOpenLand).empty())
    agent.SetDestination(*near);
  else
    agent.Warp(destination);
}

}  // namespace

// The state object is used again at each entry, so isFinish is reset. Owner and data must be set
// before DealAction is called, since the script reads both.
void NpcActionBase::OnEnter(NpcActionController& npc) {
  owner = &npc;
  isFinish = false;
  data = npc.GetStateData();
  Forget(DealAction(script_.Token()));
}

void NpcActionBase::OnExit() {
  script_.Stop();
  owner->GetAgent().Stop();
  owner->RotationToRest();
}

void NpcActionBase::OnUpdate() {
  // Visitors don't ask for work; they begin their visit anew.
  if (isFinish) owner->isMyNpc ? owner->RequestStatus() : owner->PlayVisitState();
}

void NpcActionBase::EndOfNavigation() {
  owner->GetAgent().Stop();
  const std::vector<NpcPose>& poses = manner_.endPoses;
  owner->PlayAnimation(poses.empty() ? NpcPose::Idle
                                     : poses[size_t(Run::Get<Random>().Range(0, int(poses.size())))]);
}

Task<> NpcActionBase::MoveToDestination(NpcMoveData move, Ref<Construction> target, std::stop_token stop) {
  NavAgent& agent = owner->GetAgent();
  agent.speed = move.moveSpeed;
  agent.stoppingDistance = move.stopDistance;
  SetOut(agent, move.destination);
  Vec3 targetPlace = target ? target->object->Position() : Vec3(0);
  BlockageCheck blockage;
  int jams = 0;
  for (double walked = 0; NpcMoveUtil::IsAgentMoving(agent); walked += kInterval) {
    // Giving up here or in a jam takes the end pose, but skips the turn to the target and
    // moveEndDelay.
    if (walked >= manner_.timeOut) co_return EndOfNavigation();
    if (target && target->object->Position() != targetPlace) {
      // The destination shifts by as much as the target did: if that goes from x = 10 to 13, a
      // destination at x = 12 becomes 15.
      move.destination += target->object->Position() - std::exchange(targetPlace, target->object->Position());
      SetOut(agent, move.destination);
    }
    if (blockage.IsStuck(owner->object->Position())) {
      // Being stuck close to the goal counts as arrival, so the turn and the delay still follow.
      if (!NpcMoveUtil::CheckDistance(owner->object->Position(), move.destination))
        break;  // others are there
      const std::optional<Vec3> past = OneStepOn(agent.Path());
      // Five squeezes are allowed on a walk; the sixth jam ends it.
      if (!past || ++jams > kMostSqueezes) co_return EndOfNavigation();  // too narrow just now
      agent.Warp(*past);
      blockage = {};
    }
    co_await Delay(kInterval, stop);
    if (agent.IsMoving()) owner->PlayAnimation(NpcPose::Move);
  }
  agent.Stop();
  if (target) co_await NpcMoveUtil::Face(target, *owner->object, stop);
  EndOfNavigation();
  co_await Delay(manner_.moveEndDelay, stop);
}

Task<> NpcActionBase::Walk(std::stop_token stop) {
  return data.move ? MoveToDestination(*data.move, data.targetConstruction, stop) : Task<>();
}

Task<> NpcActionBase::WalkIfFar(std::stop_token stop) {
  if (data.move && NpcMoveUtil::CheckDistance(data.move->destination, owner->object->Position()))
    return Walk(stop);
  return data.targetConstruction ? NpcMoveUtil::Face(data.targetConstruction, *owner->object, stop)
                                 : Task<>();
}

std::vector<Vec3> NpcActionBase::GetBuildPosList(Construction& building) const {
  return NpcMoveUtil::GetBuildPosition(building);
}

// The points are worked out again before each leg, so a building moved in the meantime is still
// walked round at its new place.
Task<> NpcActionBase::MoveBuild(Ref<Construction> building, std::stop_token stop) {
  for (size_t index = 0; building; ++index) {
    const std::vector<Vec3> points = GetBuildPosList(*building);
    if (index >= points.size()) break;
    co_await MoveToDestination({points[index]}, building, stop);
  }
}

}  // namespace game
