// What time and other people bring to a player, all at once: ripe fields, raccoons, letters, a friend's help,
// a ship that is almost full … A monkey seldom waits long enough for it.
#pragma once

namespace server {

class Player;

// Outside of Realm::Do. The game asks for its state afterwards.
void BringSurprises(Player& player);

}  // namespace server
