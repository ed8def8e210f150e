// The ways from the home screen into the features. A feature brings its button with a line in HomeEntry.cpp.
#pragma once
#include <span>
#include <string_view>

#include "engine/core/Phrase.h"
#include "game/player/level/UnlockControlModule.h"

namespace game {

struct Waiting;

struct HomeEntry {
  // The rows and columns of the screen. Each fills up in the order of the table, without gaps. What the
  // farm's work needs again and again stands at the bottom left and in the corner: the others fold.
  enum Place { Left, Right, BottomLeft, BottomRight, Corner };
  struct GuideStep {
    int id = -1, subId = 0;
  };

  std::string_view name;
  Place place;
  // Without an icon the view isn't opened: it stands on the screen itself, in place of a button.
  // Its texts are "home_" and the name of its icon, or its own without one; and if there is that, "home_for_"
  // and the same, which tells what the button is for when a new level has brought it.
  std::string_view icon;
  std::string_view view;  // a dialog, or a bubble beside the button
  // It comes with the level of this feature, even while that is closed for everybody. Those that need words
  // come one after the other, each with its own.
  UnlockModuleType feature = UnlockModuleType::None;
  GuideStep guide;                 // shows it before its time
  bool (*isShown)() = nullptr;     // decides in place of the level
  void (*open)() = nullptr;        // where opening the view takes more than its name
  Waiting (*waiting)() = nullptr;  // what its badge tells

  static std::span<const HomeEntry> All();
  // The player has come far: their buttons have menus to fold behind.
  static bool HaveMenus();
  // They fold now. A lesson finds every button in its old place.
  static bool AreFolded();
  // How many hints the bottom left has room for at a time, and how many orders: fewer for whoever has come
  // far. The others wait behind the buttons there.
  static size_t Room();
  // For the player as they are now.
  bool IsShown() const;
  // What a level brings comes in its turn, and is new until the player knows what it is for.
  bool HasCome() const;
  bool IsKnown() const;
  void Remember(bool isKnown) const;  // that it has come
  // The key of what it is called, on its button and in menus.
  std::string NameKey() const;
  // What it is for; empty if it explains itself.
  Phrase Purpose() const;
};

}  // namespace game
