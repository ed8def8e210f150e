// The doors of the developers' panel: ways into what no player can open, such as examples, editors, and
// windows that wait for a feature of their own. A new one is a row in DebugDoors.cpp: the panel has a button
// for it, and a test opens and closes it.
#pragma once
#include <span>
#include <string_view>

namespace game {

struct DebugDoor {
  std::string_view name;  // on its button
  std::string_view view;  // what it shows
  void (*open)();
  bool isTool = false;  // it stays until the door is used again

  static std::span<const DebugDoor> All();
};

}  // namespace game
