// What two friends can still do for each other today.
#pragma once
#include <string>

#include "engine/core/Phrase.h"
#include "game/rules/SocialRules.h"

namespace game {

struct OpenDeeds {
  // Whether that waits for the player, as far as they can know without a visit.
  static bool Has(SocialNotifyType deed, const std::string& userId);
  // The one that brings the two closest. When none waits: to ask each other. Once they have reached all goals
  // of the day, what tomorrow brings.
  static Phrase Best(const std::string& userId);
  // What the two can finish by then or, when that is further away, what brings them closest. Empty for who is
  // no friend, and while that isn't open to the player.
  static Phrase Tomorrow(const std::string& userId);
};

}  // namespace game
