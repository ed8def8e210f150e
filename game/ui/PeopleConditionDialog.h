// Too few people live on the island for what the player wants to build: leads to more homes.
#pragma once

namespace game {

// Pending
class PeopleConditionDialog {
 public:
  static void ShowDialog() {}
};

}  // namespace game
