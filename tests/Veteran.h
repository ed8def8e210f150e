// A player who has come some way, made on the server. All of it follows from the content, so it stays right
// when the sheets change. Tests get one by Farm(Level{12}), people by tools/player.
#pragma once
#include <array>
#include <cstdint>

namespace server {

class Player;

// Within Realm::Do, before the sign-in. The player has just reached that level, and has
//   every kind of building that it allows, finished and idle; further copies that it brings are still to be
//   built warehouses that have grown along, half full of all that can be made by then, and coins and gems
//   what each feature gives: see FeatureFixture.h
// Throws when there is no such level.
void MakeVeteran(Player& player, int level);

// What they have done on the way, for who plays on as this person: the calendar waits for its next day,
// workers and ships have come with the levels, and there are friends, achievements and offers.
void GiveAPast(Player& player, int level);

// How many orders of planes lack nothing, one kind of goods, and more than that, once the player has fetched
// what lies ready on the island.
std::array<int, 3> BoardAtFirstSight(Player& player);

// A finished building, as a gift, on free land near its usual place; plots are cleared for it when the land
// is full. Returns its id; throws when there is no room.
int64_t PutBuilding(Player& player, int unit);

}  // namespace server
