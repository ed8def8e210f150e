#include "game/minigames/hub/fishing/LineTension.h"

#include <algorithm>
#include <utility>

#include "game/config/records/GamePlayConfig.h"

namespace game {

LineTension::Outcome LineTension::Step(float seconds, int place) {
  // A late picture shows the sign to let go late, too: it mustn't break the line by itself.
  constexpr float kMostAtOnce = 1.f / 15;
  isTooFarOut = place == 0;
  const bool strains = isTooFarOut || tensionState == Down;
  const float change = strains ? std::min(seconds, kMostAtOnce) : -seconds;
  value = std::clamp(value + change * kBreaks / std::max(speed, 0.1f), 0.f, kBreaks);
  if (value >= kBreaks) return Outcome::Lost;
  if (tensionState == Up && value == 0) tensionState = Quiet;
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
