// Walks its object over the ground of Navigation, round what is closed and round other agents, looking where
// it goes. While it is enabled it owns the object's place: to put that elsewhere, Warp.
#pragma once
#include <optional>
#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

struct dtCrowdAgent;

namespace engine {

class NavAgent : public Component {
 public:
  NavAgent() = default;
  NavAgent(const NavAgent& other)
      : Component(other),
        speed(other.speed),
        stoppingDistance(other.stoppingDistance),
        radius(other.radius) {}

  // These count from the next SetDestination on.
  float speed = 1;             // units a second
  float stoppingDistance = 0;  // so near is there
  float radius = 0.35f;

  // Sets out for the ground that is nearest to the place. Where no way leads there it stands, and
  // RemainingDistance is infinite.
  void SetDestination(Vec3 place);
  void Stop();
  // Onto the ground that is nearest to the place. It goes on to its destination from there.
  void Warp(Vec3 place);

  bool IsMoving() const { return destination_ && hasWay_; }
  // The corners of the way that is left.
  std::vector<Vec3> Path() const;
  float RemainingDistance() const;

  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  friend class Navigation;
  void Join();
  void Leave();
  void Aim();
  dtCrowdAgent* InCrowd() const;

  int slot_ = -1;  // in the crowd; none while there is no ground
  std::optional<Vec3> destination_;
  Vec3 goal_{0};  // the ground nearest to it
  bool hasWay_ = false;
};

}  // namespace engine
