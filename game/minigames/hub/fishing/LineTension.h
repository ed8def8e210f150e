// The fight on the line, without its looks: holding draws the fish in and tightens the line until it breaks,
// letting go slackens it and lets the fish swim.
#pragma once
#include <string_view>

namespace game {

struct BaitInfoConfData;
struct BehaviorInfoConfData;
struct FishInfo;
struct FishShowConfig;

class LineTension {
 public:
  enum TensionState { Down, Up, Quiet };  // held, let go, and slack altogether
  enum class Outcome { None, Won, Lost };
  static constexpr float kRed = 80, kBreaks = 100;

  float value = 0;
  float speed = 10;       // seconds in which it fills or empties
  float redLasts = 0.9f;  // seconds until a line that is held in red breaks
  float slack = 0;        // seconds for which it has been slack
  TensionState tensionState = Up;
  bool isTooFarOut = false;  // the fish, at the last step
  int mood = 1;              // of the fish, up to 99: low ones rest, then come feints, high ones run
  bool hasRun = false;       // or is about to
  int move = 0;              // what it does in that mood, as GetType tells

  // Held in red the line soon breaks, and from one that stays slack the fish gets away. `place` is where the
  // fish is; see FishingValues::IsUnhook.
  Outcome Step(float seconds, int place);
  // What mostly wins, told so early that the player can still follow.
  // Letting go doesn't slacken the line to a fish that is too far out: only pulling the fish back in does.
  bool ShouldHold() const {
    const bool runs = move == 2 || move == 4;
    return isTooFarOut || (!runs && value < (tensionState == Down ? 60 : 30));
  }
  // Calm, Tight, or Breaking: on every sign that tells of the line.
  std::string_view Look() const { return value < 50 ? "Calm" : value < kRed ? "Tight" : "Breaking"; }
  // What the fish does in its mood, held or let go: 0 comes nearer, 1 feigns a run and comes nearer, 2 pulls
  // to the side, 3 swims about, 4 flees.
  int GetType(const BaitInfoConfData& bait, TensionState hand) const;
  // A fish rests after each run and feint, and begins with a run; `drawn` is a number from 1 to 99.
  void ChangeMood(const BaitInfoConfData& bait, int drawn);
  // How that fish does it; none is any calm one. Null when the configuration doesn't say.
  static const BehaviorInfoConfData* MoveOf(const FishInfo* fish, int type, const FishShowConfig& config);
};

}  // namespace game
