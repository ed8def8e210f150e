/*
 * Moves an object as one agent of the Detour crowd that Navigation owns. Join puts it on the
 * ground and into a slot, Aim turns destination_ into a crowd target, and Update lets the crowd
 * step, copies the agent's place back to the object and turns it. Navigation makes its agents
 * leave and join again when the ground changes; destination_ outlives that, so they walk on.
 */
#include "engine/navigation/NavAgent.h"

#include <recastnavigation/DetourCrowd.h>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

constexpr float kNearEnough = 0.15f;  // of a stopping distance of 0
constexpr float kTurnRate = 9;        // of what is left to turn, in a second

Vec3 ToVec(const float* v) { return {v[0], v[1], v[2]}; }

}  // namespace

dtCrowdAgent* NavAgent::InCrowd() const {
  return slot_ < 0 ? nullptr : Run::Get<Navigation>().crowd_->getEditableAgent(slot_);
}

void NavAgent::OnEnable() {
  Run::Get<Navigation>().agents_.push_back(this);
  Join();
}

void NavAgent::OnDisable() {
  Navigation* navigation = Run::Find<Navigation>();
  if (!navigation) return;
  Leave();
  std::erase(navigation->agents_, this);
  // Enabled again, it stands until the next SetDestination.
  destination_.reset();
}

void NavAgent::Join() {
  Navigation& navigation = Run::Get<Navigation>();
  if (const std::optional<Vec3> place = navigation.Nearest(object->Position(), 10 * Navigation::kReach)) {
    const dtCrowdAgentParams body{.radius = radius,
                                  .height = 1,
                                  .maxAcceleration = 8,
                                  .maxSpeed = speed,
                                  .collisionQueryRange = radius * 6,
                                  .pathOptimizationRange = radius * 30};
    // addAgent gives -1 when the crowd is full; like an agent without ground, this one is then out
    // of the crowd until a later Join succeeds.
    slot_ = navigation.crowd_->addAgent(&place->x, &body);
    object->SetPosition(*place);
  }
  Aim();
}

void NavAgent::Leave() {
  if (slot_ >= 0) Run::Get<Navigation>().crowd_->removeAgent(std::exchange(slot_, -1));
}

void NavAgent::SetDestination(Vec3 place) {
  destination_ = place;
  Aim();
}

void NavAgent::Stop() {
  destination_.reset();
  Aim();
}

void NavAgent::Aim() {
  Navigation& navigation = Run::Get<Navigation>();
  dtCrowdAgent* self = InCrowd();
  // hasWay_ also promises that Locate finds the goal below: FindPath is empty unless the
  // destination lies within kReach of the ground.
  hasWay_ = self && destination_ && !navigation.FindPath(object->Position(), *destination_).empty();
  if (!self) return;
  self->params.maxSpeed = speed;
  self->params.radius = radius;
  self->params.updateFlags = hasWay_ ? DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OBSTACLE_AVOIDANCE |
                                           DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO
                                     : 0;
  if (!hasWay_) {
    navigation.crowd_->resetMoveTarget(slot_);
    return;
  }
  const Navigation::Spot goal = *navigation.Locate(*destination_, Navigation::kReach);
  goal_ = goal.place;
  navigation.crowd_->requestMoveTarget(slot_, goal.polygon, &goal_.x);
}

// Join snaps the new place to the ground and aims at the kept destination. A disabled agent is
// just put there, and snapped when it is enabled.
void NavAgent::Warp(Vec3 place) {
  Leave();
  object->SetPosition(place);
  if (ActiveAndEnabled()) Join();
}

std::vector<Vec3> NavAgent::Path() const {
  return IsMoving() ? Run::Get<Navigation>().FindPath(object->Position(), goal_) : std::vector<Vec3>();
}

float NavAgent::RemainingDistance() const {
  if (destination_ && !hasWay_) return std::numeric_limits<float>::infinity();
  const std::vector<Vec3> corners = Path();
  float distance = 0;
  for (size_t i = 1; i < corners.size(); ++i) distance += glm::distance(corners[i - 1], corners[i]);
  return distance;
}

void NavAgent::Update() {
  const dtCrowdAgent* self = InCrowd();
  if (!self) return;
  Run::Get<Navigation>().Step();
  // The crowd moves over flat ground, so the object keeps its own height.
  const Vec3 place(self->npos[0], object->Position().y, self->npos[2]);
  if (place != object->Position()) object->SetPosition(place);
  if (!IsMoving()) return;
  if (glm::distance(place, goal_) <= std::max(stoppingDistance, kNearEnough)) return Stop();

  const Vec3 velocity = ToVec(self->vel);
  // So slow a velocity has no clear direction, and the object could twitch.
  if (glm::length(velocity) < speed / 5) return;
  // Angle 0 looks along +z: a velocity along +x gives 90 degrees.
  const Quat ahead = glm::angleAxis(std::atan2(velocity.x, velocity.z), Vec3(0, 1, 0));
  // 0.02 s turn 0.18 of the rest; from 1/9 s on the cap at 1 keeps slerp from overshooting.
  const float share = std::min(kTurnRate * Run::Get<Clock>().FrameTime(), 1.f);
  object->SetRotation(glm::slerp(object->Rotation(), ahead, share));
}

}  // namespace engine
