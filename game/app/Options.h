// What the player's command line asks for.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace game {

struct Options {
  bool help = false;
  bool particles = false;  // lists what every effect needs of them, instead of a game
  bool sounds = false;     // lists their lengths and how loud they are, likewise
  bool headless = false;
  bool developer = false;  // shows the way into DebugViewDialog
  double seconds = 0;      // 0: until the window is closed
  std::string screenshot;
  std::string record;      // a file for the sound
  std::string dialogs;     // a picture of them all, instead of a game
  std::string data;        // a folder; empty: the user's own
  std::string server;      // empty: one of our own
  std::string identities;  // a file, see TestUsers
  IVec2 size{1280, 720};

  // Empty when all is well, else what is wrong.
  std::string Read(const std::vector<std::string>& arguments);
  static std::string Help();
};

}  // namespace game
