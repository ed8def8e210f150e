// The people and clans of islands further off, whom players meet in rankings and in the neighbours' clans.
// There are thousands, made up by their numbers, and nobody lists them. Whoever asks for one by the id finds
// a neighbour like any other: FindNeighbour and FindGroup know them.
#pragma once
#include "server/neighbours/Neighbour.h"

namespace server {

constexpr int kFirstStranger = 91'001, kStrangers = 8'000;
constexpr int kFirstStrangeClan = 101, kStrangeClans = 120;

// Null for an id that is none of theirs.
const Neighbour* FindStranger(int id);
// Those who are in that clan: one of theirs, or one that neighbours have founded.
std::vector<int> StrangersIn(int clan);

struct StrangeClan {
  std::string name, emblem;
  std::vector<int> members;  // the first leads it; empty for a number that is none of theirs
};
StrangeClan DescribeStrangeClan(int id);

}  // namespace server
