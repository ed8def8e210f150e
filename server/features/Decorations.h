// The decoration factory with its events, and the handbook of all decorations that a player has ever had.
#pragma once
#include "game/rules/ProductRecords.h"
#include "server/Realm.h"

namespace server {

// Pays for one of the running event's decorations and begins it in the factory's slot. Refuses when the
// factory is closed or busy, or the player has made as many as the event allows.
void BeginDecoration(Player& player, game::UserProduct& factory, int decoration);
// Gives what the finished decoration brings, also after its event.
void CollectDecoration(Player& player, int decoration);

// The sum of what all decorations on the island add to it.
int BeautyOf(Player& player);

// The player may have got a decoration that is new to them.
void UpdateHandbook(Player& player);

}  // namespace server
