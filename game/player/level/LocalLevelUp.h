// Raising the level by the game's own reckoning, without waiting for the server to say so.
#pragma once

namespace game {

struct LocalLevelUp {
  // How many levels the experience is ahead; it has to pass a level's mark, not only to reach it.
  static int AddItemLevelIsChange();
  // With the congratulations, unless the game is loading. Nothing at the highest level.
  static void AddLevel(int levels);
  static void ChangeLevel() { AddLevel(AddItemLevelIsChange()); }
};

}  // namespace game
