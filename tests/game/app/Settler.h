// Somebody who settles on the island: comes by a few times a day, does what the game points at, and otherwise
// what a sensible farmer does. They touch only what is on the screen; a warehouse
// that is full opens without a finger.
#pragma once
#include <map>
#include <set>
#include <string>

#include "game/rules/StashType.h"
#include "tests/game/tasks/Newcomer.h"

namespace game {

class Settler : protected Newcomer {
 protected:
  // On a new device, before the terms.
  Settler() : Newcomer(NewDevice{}) {}

  // Plays for so long.
  void Visit(double seconds = 600);
  // Closes the game, and comes back after that time.
  void Return(double secondsLater);

  // The windows that were open at some time.
  const std::set<std::string>& Seen() const { return seen_; }

 private:
  // Each does one thing, and is false when there is none to do.
  bool Act();
  bool FollowOnIsland() override;
  bool Harvest();
  bool Sow();
  bool Work();
  bool Sell();
  bool TakeHint();
  bool LookAround();

  const Soil& Reachable(const std::vector<Soil*>& plots);
  void MakeRoomIn(StashType store);
  // What it makes and the player has least of.
  int Choice(int unitId) const;
  // Looks there and touches it.
  void Touch(const Object& thing);
  // Leaves whatever is open.
  void Leave();

  std::set<std::string> seen_;
  std::map<std::string, int> taken_;  // hints and buttons, in this visit
  std::map<std::string, double> restless_;
};

}  // namespace game
