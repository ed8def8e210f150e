// A dark shape in the water: it waits for its turn, touches the float, makes room for the next, or fights on
// the line.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/core/StopScope.h"
#include "engine/scene/Object.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/fishing/FishingValues.h"

namespace game {

class FishShadow : public Component {
 public:
  static FishShadow* Create(Object& parent, Object& buoy, Object& angler);

  // Near the float, where it waits, or so far behind whoever does.
  void Appear(const HookedFish& fish, float behind = 0);
  void Hide();
  // Its turn has come: once it has been there for some seconds, it sets out for the float.
  void SetOut();
  // It makes a turn, and sets out again.
  void ComeBack();
  bool HasBitten() const { return hasBitten_; }
  // It swims off, if it is there.
  void MakeRoom();
  // One of the moves of LineTension::GetType, until the next.
  void PerformFishBehavior(int behavior, float speed);
  // While it does.
  void SetSpeed(float speed) { speed_ = speed; }
  // The one sign that it runs, or is about to, whatever its temper: its tail splashes, and it turns to the
  // open sea, wherever it is pulled.
  void LookOut(bool isWild);
  // How fast its tail beats.
  void SetAnimatSpeed(float speed);
  // Swims far out, until it is hidden.
  void FleeInDisorder();
  // Out of the water, into the angler's arms, as that model; without one it stays a dark shape.
  void Leap(std::string_view fish, float seconds);
  // The fish that is seen. On the line it comes much nearer than the fight counts, so that each pull shows.
  Object* Shown() const { return shown_; }

  // --- The way that it swims ---
  static float CalculateTime(float speed, Vec3 startPos, Vec3 endPos);
  // How fast it would have to be for half the way out, as a part of that way.
  float NewCalculateTime(float time, Vec3 startPos, Vec3 endPos) const;
  // Of an arc to the side.
  static Vec3 CalculateArcCenter(Vec3 startPoint, Vec3 endPoint, float radius);
  static std::vector<Vec3> CalculateCurvePath(Vec3 startPoint, Vec3 arcCenter);

  void LateUpdate() override;
  void OnDisable() override { swim_.Stop(); }

 private:
  Vec3 Buoy() const;
  // Beyond the float, where a hooked fish flees to.
  Vec3 FarPoint() const;
  Vec3 NearBuoy(float inner, float outer) const;
  void Face(Vec3 point);  // turns there, as fast as a fish can
  void Turn(float most);  // by so many degrees
  void SwimTo(Vec3 point, float seconds);
  void SwimAside(float speed);  // to and fro
  void SwimOn(float seconds);
  void BeginRun();
  void EndRun();
  void Jump();
  Task<> Hunt(std::stop_token stop);
  Task<> Approach(std::stop_token stop);
  Task<> Retreat(std::stop_token stop);

  Ref<Object> buoy_, angler_, shown_, swimming_, caught_;
  HookedFish fish_;
  double setsOutAt_ = 0;  // until then the player sees who it is
  bool hasBitten_ = false;
  float heading_ = 0, goal_ = 0;  // degrees
  Vec3 goesTo_{0};
  float speed_ = 0;  // units a second; 0 where it stays
  bool isAside_ = false, runs_ = false, isWild_ = false;
  float hookedAt_ = 0;  // that far from the angler; 0 while it swims free
  // An angler knows a fish's temper by how it sways near the float, and how it runs on the line.
  struct Gait {
    float sway = 0, times = 0;  // so far to each side, so many times a second
  };
  static Gait GaitOf(FishTemper temper);
  FishTemper temper_{};
  Gait gait_;
  float swum_ = 0;  // seconds
  StopScope swim_;
};

}  // namespace game
