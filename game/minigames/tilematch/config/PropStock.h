// How many of each prop of animal tiles the player has. The device keeps it, and the server learns of each
// change.
#pragma once

namespace game::AnimalMatch {

// As the confirmation names them.
enum class Prop { HourGlass, Balloon, LoudSpeaker, RoboticArm };

struct PropStock {
  static int ItemOf(Prop prop);
  static int CountOf(Prop prop);
  static void Spend(Prop prop);
  // The player has paid for one more.
  static void AddBought(Prop prop);
  // Gives the player up to `count` of the prop, to try it out. Who has more keeps them.
  static void GiveUpTo(Prop prop, int count);
};

}  // namespace game::AnimalMatch
