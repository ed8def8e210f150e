// The player's figure on the expedition's island. It walks where the player taps, round all that stands
// there, and clears away what they have chosen. A new errand takes the place of the last one, whose work
// counts as done: nobody has to wait for the figure.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/navigation/NavAgent.h"
#include "engine/physics/Collider.h"
#include "game/minigames/hub/island/IslandConstruction.h"

namespace game {

class SelectableBase;

// How people move, by the numbers of their clips.
enum class RoleAnimType {
  Idle,
  Move,
  Wave,
  Scratch,
  Lament,
  Festivities,
  Catch,
  CatchIdle,
  CatchLand,
  Angry,
  Impact,
  Sowing,
  Water,
  Run = 14,
  Sleep
};

struct IsLandRoleMoveData {
  Vec3 targetPosition{0};
  Ref<IslandConstruction> targetConstruction;  // to work at; or none
  int times = 1;                               // at once, as the player saw its price
};

class RoleController : public Component, public TriggerTarget {
 public:
  static constexpr float kAnimSpeed = 1.5f;  // of its moves, and units a second on its way

  void MoveTarget(const IsLandRoleMoveData& move);
  // The figure stays where it is.
  void Stop();
  // Puts the figure there at once.
  void SetPos(Vec3 position);
  void PlayAnimation(RoleAnimType type) const;
  // It is on its way to that thing, or clears it away.
  bool IsAfter(const IslandConstruction& thing) const { return work_.Get() == &thing; }
  // The power that its blows have taken so far. All of it is paid with the last one.
  int PowerSpent() const;

  // --- For finding a fault ---
  // Tells the log whether the figure could get there if the thing weren't in its way.
  void TestDes(Vec3 place, IslandConstruction& thing) const;
  // Draws its way, until it is asked again.
  void ShowPath();

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnTriggerEnter(Collider& other) override;

 private:
  void OnClickMoveEvent(Vec3 floor, const SelectableBase* tapped);
  Task<> MoveToDestination(IsLandRoleMoveData move, std::stop_token stop);
  Task<> Walk(std::stop_token stop);
  Task<> Work(std::stop_token stop);
  void SetAgentProperty();
  void GetPathMovePoints();
  bool BlockageCheck();
  void EndOfNavigation();
  void TeleportNpc();
  // The thing is cleared away. Once for each errand.
  void Report();

  Ref<NavAgent> agent_;
  Ref<Object> tool_;  // in its hand while it works
  Vec3 goal_{0}, lastPosition_{0};
  Ref<IslandConstruction> work_;  // that isn't done yet
  int times_ = 1;                 // at once
  int blows_ = 0;                 // at that thing
  bool hasArrived_ = true;
  int stoodFor_ = 0;  // milliseconds
  Subscriptions taps_;
  StopScope move_;
};

}  // namespace game
