// What two friends can still do for each other today.
#pragma once
#include <optional>
#include <string>

#include "engine/core/Phrase.h"
#include "game/rules/SocialRules.h"
#include "game/social/friends/Intimacy.h"

namespace game {

struct OpenDeeds {
  // Whether the player can do that for them now, as far as that is known from where the player is.
  static bool Has(SocialNotifyType deed, const std::string& userId);
  // What is said in place of its name while they can't.
  static Phrase WhyNot(SocialNotifyType deed);
  // To the very thing, from whatever island is in sight.
  static void LeadTo(SocialNotifyType deed, const std::string& userId);
  // The one that brings the two closest. None once they have reached all goals of the day.
  static std::optional<Intimacy::Deed> Best(const std::string& userId);
  // Its name. When none waits: to ask each other, or what tomorrow brings.
  static Phrase Today(const std::string& userId);
  // What the two can finish by then or, when that is further away, what brings them closest. Empty for who is
  // no friend, and while that isn't open to the player.
  static Phrase Tomorrow(const std::string& userId);
};

}  // namespace game
