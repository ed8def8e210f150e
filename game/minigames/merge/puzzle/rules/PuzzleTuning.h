// How the animals of animal parking move and look out for each other.
#pragma once

namespace game {

// What a developer may try out.
struct PuzzleTuning {
  float MoveSpeed = 11;                // cells a second
  float AnimSpeed = 1;                 // of the legs
  float OperatingAngle = 150;          // 180 minus this: how far a swipe must be from straight across
  float StraightRayLength = 4;         // how far an animal looks ahead on the road
  float StraightRayWaitingTime = 300;  // milliseconds until one that waits looks again
  float TurnRayLength = 7;             // how far it looks into the lane that it turns into
  float TurnRayOffset = 0;             // cells
};

}  // namespace game
