// Somebody who plays a round of the mini-game in which they find themselves, as well as anybody can.
#pragma once
#include "tests/game/app/Farmer.h"

namespace game {

// Casts once, and pulls in a good rhythm until the fish is landed or lost.
void CatchFish(TestGame& test, Person& person);

class Gamer : protected Farmer {
 protected:
  using Farmer::Farmer;

  // Plays one round and goes home. False when no mini-game is open.
  bool PlayRound();

 private:
  void MatchTiles();
  void ParkAnimals();
  void Explore();
  void GoFishing();
  void PickMushrooms();
  void Merge();
};

}  // namespace game
