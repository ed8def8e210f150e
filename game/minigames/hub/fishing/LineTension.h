// The fight on the line, without its looks: holding draws the fish in and tightens the line until it breaks,
// letting go slackens it and lets the fish swim. The tighter the line, the faster the fish comes.
#pragma once
#include <string_view>

#include "game/config/records/GamePlayConfig.h"

namespace game {

class LineTension {
 public:
  enum TensionState { Down, Up, Quiet };  // held, let go, and slack altogether
  enum class Outcome { None, Won, Lost };
  static constexpr float kRed = 80, kBreaks = 100;

  LineTension() = default;
  // No fish is any calm one. Both stay with the caller.
  LineTension(const FishShowConfig& config, const FishInfo* fish);

  float value = 0;
  float speed = 10;  // seconds in which it fills or empties
  TensionState tensionState = Up;
  int move = 0;  // of the fish, as GetType tells

  void Turn(TensionState hand);
  // Held too tight the line breaks, but not in the first moments. It tightens by itself once the fish is too
  // far out. `place` is where the fish is; see FishingValues::IsUnhook.
  Outcome Step(float seconds, int place);
  // Units a second: towards the angler while it is held and rests.
  float FishSpeed() const;
  bool Runs() const { return move == 2 || move == 4; }
  // It runs, or will in a moment: long enough before for the player to let go.
  bool IsWild() const { return Runs() || (mood_ == kRests && moodLeft_ < 0.6f); }
  // The one sign that a fight is played by, told so early that a hand can follow. Letting go doesn't slacken
  // the line to a fish that is too far out: only pulling it back in does.
  bool ShouldHold() const;
  // Calm, Tight, or Breaking: on every sign that tells of the line.
  std::string_view Look() const { return value < 50 ? "Calm" : value < kRed ? "Tight" : "Breaking"; }
  // What the fish does in its mood, held or let go: 0 and 1 come nearer, 2 pulls to the side, 3 swims about,
  // 4 flees.
  int GetType(TensionState hand) const { return TypeOf(mood_, hand); }

 private:
  const BehaviorInfoConfData& RowOf(int type) const;
  float GrowthOf(int type) const;
  int TypeOf(int mood, TensionState hand) const;
  // Seconds until the line breaks if it's held from now on.
  float HoldsFor() const;
  void Move();

  const FishShowConfig* config_ = nullptr;
  float strength_ = 1;  // of the fish: the stronger, the harder it runs, and the longer it takes to pull in
  static constexpr int kMovesOfATemper = 10;
  int ofTemper_ = 0;  // the first row of its moves
  static constexpr int kRests = 1, kRunsWild = 99;
  static constexpr int OtherThan(int mood) { return mood == kRests ? kRunsWild : kRests; }
  int mood_ = kRests;                // between these: it rests in low ones and runs in high ones
  float moodLeft_ = 0, fought_ = 0;  // seconds
  bool isTooFarOut_ = false;         // the fish, at the last step
};

}  // namespace game
