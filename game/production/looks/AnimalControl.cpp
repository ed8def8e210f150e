#include "game/production/looks/AnimalControl.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {
namespace {

constexpr float kSpeed = 0.5f;  // units in a second
constexpr float kReach = 1;     // from its middle to that of the trough

}  // namespace

void AnimalControl::SetProductionState(bool producing, std::function<void()> onArrival) {
  const bool isFirst = !initialPosition_;
  if (isFirst) initialPosition_ = object->LocalPosition();
  isProducing_ = producing && waterTank;
  onArrival_ = std::move(onArrival);
  goal_ = *initialPosition_;
  if (isProducing_) {
    const Vec3 way = (waterTank->LocalPosition() - goal_) * Vec3(1, 0, 1);
    if (glm::length(way) > kReach) goal_ += way - glm::normalize(way) * kReach;
  }
  if (isFirst || object->LocalPosition() == goal_) return Arrive();
  Face(goal_);
  if (Animator* animator = object->Get<Animator>(); animator && animator->Playing() != "Walk")
    animator->Play("Walk");
  SetEnabled(true);
}

void AnimalControl::Update() {
  const Vec3 way = goal_ - object->LocalPosition();
  const float step = kSpeed * Run::Get<Clock>().FrameTime();
  if (glm::length(way) <= step) return Arrive();
  object->SetLocalPosition(object->LocalPosition() + glm::normalize(way) * step);
}

// An animal walks to +z. Its body, which is modelled with the head to -z, is turned round in it.
void AnimalControl::Face(Vec3 place) {
  const Vec3 way = place - object->LocalPosition();
  object->SetLocalRotation(glm::angleAxis(std::atan2(way.x, way.z), Vec3(0, 1, 0)));
}

void AnimalControl::Arrive() {
  SetEnabled(false);
  object->SetLocalPosition(goal_);
  if (onArrival_) onArrival_();
  if (isProducing_) Face(waterTank->LocalPosition());
}

}  // namespace game
