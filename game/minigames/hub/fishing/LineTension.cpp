/*
 * Works out a fight step by step, without drawing anything. The fish alternates between resting
 * and running wild; mood and hand together pick a row of the configuration, which sets how fast
 * the line fills and the fish swims. Whatever changes mood or hand must call Move, or move and
 * speed go stale.
 */
#include "game/minigames/hub/fishing/LineTension.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/core/Run.h"

namespace game {

// Temper 2 starts at row 20, and the move's type is added to that. Move comes last, as it needs
// temper and strength.
LineTension::LineTension(const FishShowConfig& config, const FishInfo* fish) : config_(&config) {
  constexpr float kFirstRest = 1.6f;  // seconds, in which the player finds the button
  if (fish) {
    ofTemper_ = kMovesOfATemper * fish->temper;
    strength_ = fish->strength;
  }
  moodLeft_ = kFirstRest;
  Move();
}

const BehaviorInfoConfData& LineTension::RowOf(int type) const {
  static const BehaviorInfoConfData kNone;
  const BehaviorInfoConfData* row = config_ ? config_->GetBehaviorInfoConfData(ofTemper_ + type) : nullptr;
  return row ? *row : kNone;
}

// Up and Quiet count alike, which is why Step can set Quiet without calling Move. Needs at least
// one row of bait.
int LineTension::TypeOf(int mood, TensionState hand) const {
  const BaitInfoConfData& bait = config_->baitInfo.front();
  if (hand != Down) return mood <= bait.behavior1 ? 3 : 4;
  if (mood <= bait.clickBehavior1) return 0;
  return mood <= bait.clickBehavior1 + bait.clickBehavior2 ? 1 : 2;
}

// Seconds for a whole line, so a smaller number is faster: 6 at strength 2 becomes 3 while the
// fish pulls aside.
float LineTension::GrowthOf(int type) const { return RowOf(type).growthRate / (type == 2 ? strength_ : 1); }

void LineTension::Move() {
  move = GetType(tensionState);
  speed = GrowthOf(move);
}

// Plays the coming moods through with their plain durations. With 0.6 of the line left, 5 seconds
// a line and 1.6 seconds of mood, 0.32 is used up and 0.28 goes on to the next mood.
float LineTension::HoldsFor() const {
  float left = (kBreaks - value) / kBreaks, seconds = 0, lasts = moodLeft_;
  for (int mood = mood_;; mood = OtherThan(mood), lasts = RowOf(TypeOf(mood, Down)).duration) {
    const float growth = GrowthOf(TypeOf(mood, Down));
    if (left * growth <= lasts) return seconds + left * growth;
    left -= lasts / growth;
    seconds += lasts;
  }
}

// Two limits keep the sign from flickering: at 1.3 seconds, a held line stays held, but a loose
// one stays loose.
bool LineTension::ShouldHold() const {
  constexpr float kInTime = 1.2f, kWorthIt = 1.5f;  // seconds: a hand takes half a second to follow
  return isTooFarOut_ || HoldsFor() > (tensionState == Down ? kInTime : kWorthIt);
}

void LineTension::Turn(TensionState hand) {
  tensionState = hand;
  Move();
}

// At value 75 and strength 1.5 a resting fish comes at 75 / 50 / 1.5 = 1 times its row's speed; on
// a slack line it doesn't come at all.
float LineTension::FishSpeed() const {
  const float pull = move <= 1 ? value / (kBreaks / 2) / strength_ : move == 4 ? strength_ : 1;
  return RowOf(move).fishSpeed * pull;
}

LineTension::Outcome LineTension::Step(float seconds, int place) {
  constexpr float kMercy = 1.8f;
  // The new length comes from the held move whatever the hand does, as in HoldsFor: 2 seconds with
  // a draw of 85 last 1.7.
  if ((moodLeft_ -= seconds) <= 0) {
    mood_ = OtherThan(mood_);
    moodLeft_ =
        RowOf(GetType(Down)).duration * float(engine::Run::Get<engine::Random>().Range(70, 131)) / 100;
    Move();
  }
  // A late picture shows the sign late, too: it mustn't lose the fish by itself.
  const float seen = std::min(seconds, 0.25f);
  isTooFarOut_ = place == 0;
  if (isTooFarOut_ || tensionState == Down) {
    value += seen * kBreaks / speed;
  } else {
    value = std::max(0.f, value - seconds * kBreaks / speed);
    if (value == 0) tensionState = Quiet;
  }
  // At first the player has yet to see what is on the line.
  if ((fought_ += seen) < kMercy) value = std::min(value, kBreaks - 1);
  // Checked before the win: a line that breaks just as the fish arrives is lost.
  if (value >= kBreaks) return Outcome::Lost;
  return place == 1 ? Outcome::Won : Outcome::None;
}

}  // namespace game
