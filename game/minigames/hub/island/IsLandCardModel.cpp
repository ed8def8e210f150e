/*
 * Keeps card counts by id; a count that arrives replaces the old one instead of adding to it.
 */
#include "game/minigames/hub/island/IsLandCardModel.h"

#include "game/protocol/Game.h"

namespace game {

void IsLandCardModel::SetThemeCards(const Repeated<ws::ThemeCard>& cards) {
  for (const ws::ThemeCard& card : cards) allCards_[card.id()] = card.cnt();
}

// Counts copies, not kinds; 0 without cards.
int IsLandCardModel::GetCardAllCount() const {
  int sum = 0;
  for (const auto& [id, count] : allCards_) sum += count;
  return sum;
}

}  // namespace game
