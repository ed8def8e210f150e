// Somebody who plays a round of the mini-game in which they find themselves, as well as anybody can.
#pragma once
#include "tests/game/app/Farmer.h"

namespace game {

class Gamer : protected Farmer {
 protected:
  using Farmer::Farmer;

  // Plays, and goes home. False when they are in no game.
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
