// What the game does with accounts.
#pragma once

namespace game {

// Pending
class AccountFlow {
 public:
  // Ready for sign-ins, at the current endpoints.
  static void AccountInit() {}
};

}  // namespace game
