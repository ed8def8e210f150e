// A player's farm, worked on through real touches and sockets, and what both sides say of it.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/scene/world/Soil.h"
#include "server/Realm.h"
#include "tests/Album.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

namespace game {

class Farm {
 protected:
  static constexpr int kBread = 206;
  static constexpr double kStart = 1'700'000'000;
  // A new player's farm, with a bakery and some wheat. With a folder, the farm that an earlier game has left
  // there goes on.
  explicit Farm(const std::string& folder = "", double time = kStart);
  // Nothing is prepared: the terms come first. Unless an earlier game has left something in the folder.
  struct NewDevice {
    std::string folder = {};
    bool starts = true;    // else test.game.Start() is left to the test
    bool isTaught = true;  // else there are no tutorials
  };
  explicit Farm(NewDevice device);
  // The farm of a player who has reached that level: see tests/Veteran.h.
  struct Level {
    int level;
  };
  explicit Farm(Level reached);

  // --- The screen ---
  // Waits for a thing of the interface, taps it and plays on for so many seconds.
  void Tap(std::string_view path, double thenWait = 1);
  void LookAt(Vec3 place);
  Vec2 OnScreen(Vec3 place) const;
  Vec2 OnScreen(const Object& object) const { return OnScreen(object.Position()); }
  // Drags from a thing of the interface over those places, one after the other, and lets go.
  void DragOver(std::string_view path, const std::vector<Soil*>& plots);
  void BeginDrag(std::string_view path);
  void DragTo(const Soil& plot);
  void EndDrag();

  // --- What both sides say that the player has, one line for each thing: see tests/FeatureFixture.h ---
  static std::string OfClient();
  std::string OfServer();
  // The lines that only client or server has.
  std::string Differences();
  Facts ServersFacts();
  server::Player& ServerPlayer();

  TestGame test;
  Album album;
  Person person{[this](double) { test.Frame(); }};

 private:
  Vec2 finger_{0};
};

}  // namespace game
