// Somebody who settles on the island: comes by a few times a day, does what the game points at, runs the
// farm, and looks behind every button and door.
#pragma once
#include <map>
#include <set>
#include <string>

#include "tests/game/app/Gamer.h"

namespace game {

class Settler : protected Gamer {
 protected:
  // On a new device, whose game is still to be started.
  Settler();

  // Plays for so long.
  void Visit(double seconds = kVisit);
  // Closes the game, and comes back after so many seconds.
  void Return(double secondsLater);

  // All that they have done at some time: requests that the server has granted ("mail.read"), deeds that it
  // has heard of ("harvested", and "delivered@6305" to a building), and windows that were open.
  std::set<std::string> Done() const;
  // How often they have done each thing of which the server has heard ("built windmill"), and how many coins
  // each request has brought and taken ("spent coins by building.create").
  std::map<std::string, int64_t> Tally() const;

 private:
  // Each function does one thing, and returns false when there is none to do.
  bool Act();
  bool FollowOnIsland() override;
  bool TapSign();
  bool TakeHint();
  bool RunErrand();
  bool TakeStep(std::string_view step);
  bool LookAround();
  bool WalkThroughTown();
  // On a friend's island: likes the island, helps with an order, and sends a raccoon to a crop.
  bool BeAGuest();
  bool SetSail();

  // In windows they press whatever looks interesting, but buy nothing.
  bool Answer(const Object& dialog) override;
  int InterestIn(const Object& choice, std::string_view skin, const std::string& name);
  bool IsTempting(const Button& button) const override;
  // Taps as soon as a finger gets through to the object; false when that takes too long.
  bool TapSoon(std::string_view path);
  // A few steps through whatever has opened.
  void Browse();

  std::set<std::string> seen_;        // windows
  std::map<std::string, int> tried_;  // how often each button in a window was pressed
  std::map<std::string, int> taken_;  // hints, buttons and badges, in this visit
};

}  // namespace game
