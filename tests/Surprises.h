// What time and other people bring to a player, all at once: ripe fields, raccoons, letters, a friend's help,
// a ship that is almost full … A monkey seldom waits long enough for it.
#pragma once

namespace server {

class Player;

constexpr int kRobbed = 90004;  // the neighbour whose fields are ripe, and where the player's raccoon steals

// Outside of Realm::Do. The game asks for its state afterwards.
void BringSurprises(Player& player);

}  // namespace server
