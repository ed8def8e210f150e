// The time that a crop still needs, over its plot.
#pragma once

namespace game {

class Plant;

// Pending
struct BubblePlanting {
  // Nothing for a ripe one. isUpdateShow: shows or hides it, as isOn says.
  static void ShowPlantTime(Plant& plant, bool isOn, bool isUpdateShow) {}
};

}  // namespace game
