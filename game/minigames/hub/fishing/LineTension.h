// The fight on the line, without its looks: holding draws the fish in and tightens the line until it breaks,
// letting go slackens it and lets the fish swim.
#pragma once

namespace game {

struct BaitInfoConfData;
struct BehaviorInfoConfData;
struct FishInfo;
struct FishShowConfig;

class LineTension {
 public:
  enum TensionState { Down, Up, Quiet };  // held, let go, and slack altogether
  enum class Outcome { None, Won, Lost };
  static constexpr float kBreaks = 100;

  float value = 0;
  float speed = 10;  // seconds in which it fills or empties
  TensionState tensionState = Up;
  bool isTooFarOut = false;  // the fish, at the last step

  // `place` is where the fish is; see FishingValues::IsUnhook.
  Outcome Step(float seconds, int place);
  // What mostly wins, told so early that the player can still follow, and so seldom that it can be read.
  // Letting go doesn't slacken the line to a fish that is too far out: only pulling the fish back in does.
  bool ShouldHold() const { return isTooFarOut || value < (tensionState == Down ? 38 : 4); }
  // What the fish does next, by a number from 1 to 99: 0 and 1 come nearer, 2 and 3 swim to the side, 4
  // flees.
  int GetType(const BaitInfoConfData& bait, int drawn) const;
  // How that fish does it; none is any calm one. Null when the configuration doesn't say.
  static const BehaviorInfoConfData* MoveOf(const FishInfo* fish, int type, const FishShowConfig& config);
};

}  // namespace game
