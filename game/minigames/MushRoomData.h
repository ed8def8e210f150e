// What the mushroom game keeps, and its rules.
#pragma once

namespace game {

// Pending
struct DataSaver {
  static void InitData() {}
};

// Pending
struct GameLogicController {
  static void InitFirstData() {}
};

}  // namespace game
