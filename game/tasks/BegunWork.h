// What the player has last set out to make while something for it was missing. A hint leads to that, and back
// to the recipe once all of it is there: nobody has to remember at the mill that it was about a sweater.
#pragma once

namespace game {

struct BegunWork {
  // 0 for nothing.
  static int Item();
  // What goes into the item that is remembered is a step on the way, and doesn't take its place.
  static void Remember(int item);
  // It is being made.
  static void Forget(int item);
};

}  // namespace game
