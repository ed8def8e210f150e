/*
 * Moves the robots, sparks and clouds through one trip from their home to the buildings on their
 * list. Live puts the object at its home, awaits the Trip of the concrete class and then destroys
 * the object. Trips take buildings from CheckEffectBuild, while SetEffectBuildData can add more
 * during the trip. Fliers share one Trip and fill in its steps by overriding, whereas the walker
 * and the cloud bring their own. A building may vanish while somebody is on the way, hence the
 * Refs.
 */
#include "game/npc/stamina/NpcRobots.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/navigation/Navigation.h"
#include "game/npc/fsm/NpcEffects.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/npc/stamina/FarmerBuildPos.h"

namespace game {
namespace {

constexpr float kFlySpeed = 3, kWalkSpeed = 2;  // units a second

Tween Glide(Object* object, Vec3 to, float seconds) {
  return Tween::MoveInWorld(object, to, seconds, {.ease = Ease::Linear});
}

// Each call moves the pen on to its next slot, so it is asked once per visit; Delight then finds
// the same slot. A building without animals gives its own position.
Vec3 FeedingPlace(Construction& building) {
  FarmerBuildPos* pen = FarmerBuildPos::Of(&building);
  return pen ? pen->GetSlotPos() : building.object->Position();
}

void Delight(Construction* building) {
  if (const FarmerBuildPos* pen = FarmerBuildPos::Of(building)) pen->PlayLoveEffect();
}

Task<> Rain(Ref<Object> above, double seconds, std::stop_token stop) {
  // Looks for particles among the children first, so that NpcEffects is asked only when there are
  // none to play again.
  Particles* rain = above->GetInChildren<Particles>();
  if (!rain) rain = NpcEffects::Rain(*above);
  rain->Play();
  co_await Delay(seconds, stop);
  rain->Stop();
}

}  // namespace

// --- All of them ---

void NpcRobot::SetEffectBuildData(Construction& building) {
  // One that has been taken is refused for the rest of the trip, and one that still waits keeps
  // its single entry.
  if (!read_.contains(building.uid)) unread_[building.uid] = &building;
}

bool NpcRobot::HasWork() const {
  return std::ranges::any_of(unread_, [](const auto& entry) { return bool(entry.second); });
}

Construction* NpcRobot::CheckEffectBuild() {
  while (!unread_.empty()) {
    // Taken out and marked as read before the check, so a building that has vanished is passed
    // over for good. The order is that of the uids, not of the calls.
    const auto next = unread_.extract(unread_.begin());
    read_.insert(next.key());
    if (next.mapped()) return next.mapped();
  }
  return nullptr;
}

void NpcRobot::Play(std::string_view clip) const {
  if (Animator* animator = object->Get<Animator>()) animator->Play(clip, {.fade = 0.2f});
}

// Stores the position at each call while the home exists, and gives the last stored one
// afterwards.
Vec3 NpcRobot::HomePosition() { return home_ ? homePosition_ = home_->Position() : homePosition_; }

Task<> NpcRobot::Live(Ref<Object> home, std::stop_token stop) {
  home_ = home;
  object->SetPosition(HomePosition());
  object->SetRotation(HomeRotation());
  co_await Trip(stop);
  object->Destroy();
}

// --- Those that fly ---

Task<> NpcFlyRobotBase::MoveBy(Vec3 offset, float seconds, std::stop_token stop) {
  return Glide(object, object->Position() + offset, seconds).End(stop);
}

Task<> NpcFlyRobotBase::StartFly(std::stop_token stop) {
  return MoveBy({0, flyHeight - object->Position().y, 0}, 1, stop);
}

Task<> NpcFlyRobotBase::FlyOver(Vec3 ground, bool mayTurn, std::stop_token stop) {
  const Vec3 to = ground + Vec3(0, flyHeight, 0), way = to - object->Position();
  // The angle is measured from the z axis: a way of (3, 0, 0) gives a quarter turn, (0, 0, 3)
  // none. Height plays no part, so the robot stays upright.
  co_await NpcMoveUtil::RotateToQuaternionAsync(glm::angleAxis(std::atan2(way.x, way.z), Vec3(0, 1, 0)),
                                                object, stop);
  Tween flight = Glide(object, to, glm::length(way) / kFlySpeed);
  // Killing the tween leaves the robot where it is in the air, and the next flight starts from
  // there. Only the way home may be broken off; on the way out new buildings wait in the list.
  co_await WaitUntil([&] { return !flight.Running() || (mayTurn && HasWork()); }, stop);
  flight.Kill();
}

Task<> NpcFlyRobotBase::Trip(std::stop_token stop) {
  co_await StartFly(stop);
  // New work during the flight home ends FlyOver early and starts another round. Without a way
  // back the trip ends as soon as the list is empty, and Live removes the object on the spot.
  do {
    while (const Ref<Construction> building = CheckEffectBuild()) {
      MoveEvent();
      co_await FlyOver(GetTargetPosition(*building), false, stop);
      co_await ReachAndStay(building, stop);
    }
    if (!isMoveBack_) co_return;
    Play("Move");
    co_await StartMoveBack(stop);
    co_await FlyOver(HomePosition(), true, stop);
  } while (HasWork());
  co_await NpcMoveUtil::RotateToQuaternionAsync(HomeRotation(), object, stop);
  co_await Glide(object, HomePosition(), 1).End(stop);
}

Task<> NpcFlyingRobot::StartFly(std::stop_token stop) {
  Play("Start");
  return NpcFlyRobotBase::StartFly(stop);
}

Task<> NpcFlyingRobot::ReachAndStay(Ref<Construction> field, std::stop_token stop) {
  Play("Idle");
  return Rain(object, 8, stop);
}

Task<> NpcFeedFlyRobot::StartFly(std::stop_token stop) {
  Play("Move");
  // Rises by 1.5 from where it stands and not up to flyHeight; the first FlyOver makes up the
  // difference.
  co_await MoveBy({1.4f, 1.5f, 0}, 1.5f, stop);
  Play("GrassTake");
  co_await Delay(1, stop);
}

Vec3 NpcFeedFlyRobot::GetTargetPosition(Construction& pen) { return FeedingPlace(pen); }

Task<> NpcFeedFlyRobot::ReachAndStay(Ref<Construction> pen, std::stop_token stop) {
  co_await Delay(1, stop);
  // Sinks in two steps, from 2.5 above the ground to 1.7 and then 1.1. StartMoveBack lifts it by
  // 1.8 to 2.9, and FlyOver levels out at 2.5 again.
  co_await MoveBy({0, -0.8f, 0}, 0.5f, stop);
  co_await Delay(0.5, stop);
  Play("GrassThrow");
  co_await MoveBy({0, -0.6f, 0}, 0.5f, stop);
  co_await NpcMoveUtil::Face(pen, *object, stop);
  Play("Touch");
  Delight(pen);
  co_await Delay(4, stop);
}

Task<> NpcFeedFlyRobot::StartMoveBack(std::stop_token stop) { return MoveBy({0, 1.8f, 0}, 1.5f, stop); }

void NpcFactoryEffect::Awake() { NpcEffects::Trail(*object)->Play(); }

Task<> NpcFactoryEffect::ReachAndStay(Ref<Construction> workshop, std::stop_token stop) {
  // The factor of 0 puts the flash at height 0, under the sparks.
  NpcEffects::Flash(object->Position() * Vec3(1, 0, 1));
  co_await NextFrame(stop);
}

// --- The others ---

Task<> NpcFeedWalkRobot::WalkTo(Vec3 place, std::stop_token stop) {
  constexpr double kInterval = 0.1, kPatience = 3, kTimeOut = 40;
  constexpr float kMaxDistance = 30, kLastStretch = 3;
  NavAgent& agent = *object->GetOrAdd<NavAgent>();
  agent.SetEnabled(true);
  agent.speed = kWalkSpeed;
  agent.stoppingDistance = 1;
  agent.SetDestination(place);
  // Where no way leads it goes as near as it can.
  if (!agent.IsMoving())
    agent.SetDestination(Run::Get<Navigation>().NearestReachable(object->Position(), place).value_or(place));
  // Looks ten times a second. After forty seconds it gives up and the trip goes on from wherever
  // the robot is.
  for (double walked = 0; agent.IsMoving() && walked < kTimeOut; walked += kInterval) {
    // Nobody wants to watch it cross the whole island.
    if (walked > kPatience && agent.RemainingDistance() > kMaxDistance) {
      const std::vector<Vec3> path = agent.Path();
      const Vec3 back = path[path.size() - 2] - path.back();
      // Sets it down on the last stretch of its path, at most 3 units before the end. Of a stretch
      // 12 long it still walks a quarter; one of 2 is walked whole.
      agent.Warp(path.back() + back * std::min(kLastStretch / glm::length(back), 1.f));
    }
    co_await Delay(kInterval, stop);
  }
  agent.SetEnabled(false);
}

Task<> NpcFeedWalkRobot::Trip(std::stop_token stop) {
  co_await Delay(1, stop);
  Play("GrassTake");
  co_await Delay(1, stop);
  while (const Ref<Construction> pen = CheckEffectBuild()) {
    Play("GrassMove");
    co_await WalkTo(FeedingPlace(*pen), stop);
    co_await NpcMoveUtil::Face(pen, *object, stop);
    Play("GrassThrow");
    Delight(pen);
    co_await Delay(3, stop);
  }
  Play("Move");
  co_await WalkTo(HomePosition(), stop);
  // The agent stops a unit short, so a glide covers the rest. WalkTo has switched the agent off by
  // then, and it doesn't pull against the tween.
  co_await Glide(object, HomePosition(), 0.8f).End(stop);
  co_await NpcMoveUtil::RotateToQuaternionAsync(HomeRotation(), object, stop);
}

Task<> NpcCloudFlying::Trip(std::stop_token stop) {
  const Construction* field = CheckEffectBuild();
  if (!field) co_return;
  const Vec3 above(field->object->Position().x, 3, field->object->Position().z);
  object->SetPosition({object->Position().x, 1.8f, object->Position().z});
  object->SetLocalScale(0.1f);
  // Not awaited: the cloud grows during the first half second of its drift.
  Tween::Scale(object, 1, 0.5f, {.ease = Ease::OutBack});
  co_await Glide(object, above, glm::distance(object->Position(), above) / kFlySpeed).End(stop);
  co_await Rain(object, 7, stop);
  co_await Tween::Scale(object, 0.05f, 0.5f, {.ease = Ease::InBack}).End(stop);
}

}  // namespace game
