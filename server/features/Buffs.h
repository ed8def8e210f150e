// The buffs that rewards bring (GiveRewards). Those of buffs.csv are blessings, which last as long as their
// row says or, without a duration, until they are ended. All others are the season pass's: the reward's count
// is their value, and they last until the season's end.
#pragma once
#include "server/Realm.h"

namespace server {

// Of a buff of the pass; 0 when the player hasn't got it.
int PassBuff(Player& player, int buff);
// The kinds of buildings that the pass has given more slots.
const std::vector<int>& BuildingsWithPassSlots(Player& player);
void EndBlessing(Player& player, int buff);
// Whether that reward is a buff of the season pass.
bool EndsWithSeason(int reward);
// The places in workshops that come with such a reward of slots: they stay when the season is over.
void GivePlacesOfSlots(Player& player, int reward);

}  // namespace server
