// How many of each card of the albums the player has.
#pragma once
#include <map>

#include "game/protocol/GameFwd.h"

namespace game {

class IsLandCardModel {
 public:
  // Cards that aren't named keep their counts.
  void SetThemeCards(const Repeated<ws::ThemeCard>& cards);
  int GetCardCount(int cardId) const { return allCards_.contains(cardId) ? allCards_.at(cardId) : 0; }
  int GetCardAllCount() const;

 private:
  std::map<int, int> allCards_;
};

}  // namespace game
