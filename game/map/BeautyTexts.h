// What the player reads of an island's beauty: see game/rules/Beauty.h.
#pragma once
#include "engine/core/Phrase.h"

namespace game {

struct BeautyTexts {
  // Its grade, and what the next one takes and brings.
  static Phrase About(int beauty);
  // What brings the fairy's next gift, in a few words; empty when there is none.
  static Phrase Goal(int beauty);
  // How much is lacking for the fairy's next gift, and what that is; empty when there is none.
  static Phrase NextGift(int beauty);
};

}  // namespace game
