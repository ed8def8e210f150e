#include "game/minigames/hub/fishing/LineTension.h"

#include <algorithm>
#include <utility>

#include "game/config/records/GamePlayConfig.h"

namespace game {

LineTension::Outcome LineTension::Step(float seconds, int place) {
  constexpr float kGetsAway = 4;
  // A late picture shows the sign late, too: it mustn't lose the fish by itself.
  const float seen = std::min(seconds, 0.25f);
  isTooFarOut = place == 0;
  if (isTooFarOut || tensionState == Down) {
    slack = 0;
    value = value < kRed ? std::min(kRed, value + seen * kBreaks / speed)
                         : value + seen * (kBreaks - kRed) / redLasts;
  } else {
    value = std::max(0.f, value - seconds * kBreaks / speed);
    if (value == 0) tensionState = Quiet;
    if (tensionState == Quiet) slack += seen;
  }
  if (value >= kBreaks || slack >= kGetsAway) return Outcome::Lost;
  return place == 1 ? Outcome::Won : Outcome::None;
}

int LineTension::GetType(const BaitInfoConfData& bait, TensionState hand) const {
  if (hand != Down) return mood <= bait.behavior1 ? 3 : 4;
  if (mood <= bait.clickBehavior1) return 0;
  return mood <= bait.clickBehavior1 + bait.clickBehavior2 ? 1 : 2;
}

void LineTension::ChangeMood(const BaitInfoConfData& bait, int drawn) {
  const int rests = bait.clickBehavior1;
  if (mood > rests)
    mood = 1;
  else
    mood = std::exchange(hasRun, true) ? rests + 1 + drawn * (99 - rests) / 100 : 99;
}

const BehaviorInfoConfData* LineTension::MoveOf(const FishInfo* fish, int type,
                                                const FishShowConfig& config) {
  constexpr int kMovesOfAKind = 10;
  return config.GetBehaviorInfoConfData(type + (fish ? kMovesOfAKind * fish->baitType : 0));
}

}  // namespace game
