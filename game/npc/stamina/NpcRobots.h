// What skill buildings send out. Each visits the buildings that it is given, every one once, and then is
// gone.
#pragma once
#include "engine/stage/Particles.h"
#include "game/scene/world/Construction.h"

namespace game {

class NpcRobot : public Component {
 public:
  void SetEffectBuildData(Construction& building);
  // `home`: where it has stood. Its object is destroyed at the end of the trip.
  void Launch(Object& home) { Forget(Live(&home, Life())); }

 protected:
  virtual Task<> Trip(std::stop_token stop) = 0;
  // The next that is still there; null when there is none.
  Construction* CheckEffectBuild();
  bool HasWork() const;
  void Play(std::string_view clip) const;

  // Where the home was last seen: it may be moved or gone meanwhile.
  Vec3 HomePosition();
  Quat HomeRotation() const { return home_ ? home_->Rotation() : object->Rotation(); }

 private:
  Task<> Live(Ref<Object> home, std::stop_token stop);

  Ref<Object> home_;
  Vec3 homePosition_{0};
  std::map<Uid, Ref<Construction>> unread_;
  std::set<Uid> read_;
};

class NpcFlyRobotBase : public NpcRobot {
 protected:
  explicit NpcFlyRobotBase(float flyHeight, bool isMoveBack = true)
      : flyHeight(flyHeight), isMoveBack_(isMoveBack) {}

  virtual Task<> StartFly(std::stop_token stop);
  virtual void MoveEvent() {}
  // On the ground below it.
  virtual Vec3 GetTargetPosition(Construction& building) { return building.object->Position(); }
  virtual Task<> ReachAndStay(Ref<Construction> building, std::stop_token stop) = 0;
  virtual Task<> StartMoveBack(std::stop_token stop) { return {}; }
  Task<> MoveBy(Vec3 offset, float seconds, std::stop_token stop);

  const float flyHeight;

 private:
  Task<> Trip(std::stop_token stop) final;
  // With `mayTurn` it gives up as soon as there is work.
  Task<> FlyOver(Vec3 ground, bool mayTurn, std::stop_token stop);

  const bool isMoveBack_;
};

// The drone, which waters fields.
class NpcFlyingRobot : public NpcFlyRobotBase {
 public:
  NpcFlyingRobot() : NpcFlyRobotBase(3) {}

 private:
  void MoveEvent() override { Play("Move"); }
  Task<> StartFly(std::stop_token stop) override;
  Task<> ReachAndStay(Ref<Construction> field, std::stop_token stop) override;
};

// Brings hay to the animals, and pets them.
class NpcFeedFlyRobot : public NpcFlyRobotBase {
 public:
  NpcFeedFlyRobot() : NpcFlyRobotBase(2.5f) {}

 private:
  Task<> StartFly(std::stop_token stop) override;
  void MoveEvent() override { Play("GrassMove"); }
  Vec3 GetTargetPosition(Construction& pen) override;
  Task<> ReachAndStay(Ref<Construction> pen, std::stop_token stop) override;
  Task<> StartMoveBack(std::stop_token stop) override;
};

// The sparks that fly from a wind or bicycle station to a workshop.
class NpcFactoryEffect : public NpcFlyRobotBase {
 public:
  NpcFactoryEffect() : NpcFlyRobotBase(3, false) {}
  void Awake() override;

 private:
  Task<> ReachAndStay(Ref<Construction> workshop, std::stop_token stop) override;
};

// Carries hay on foot, and throws it over the fence.
class NpcFeedWalkRobot : public NpcRobot {
 private:
  Task<> Trip(std::stop_token stop) override;
  Task<> WalkTo(Vec3 place, std::stop_token stop);
};

// Drifts from a planter to her field, rains there and dissolves.
class NpcCloudFlying : public NpcRobot {
 private:
  Task<> Trip(std::stop_token stop) override;
};

}  // namespace game
