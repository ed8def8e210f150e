// Why the game server refuses a request.
#pragma once

namespace game {

struct NetWorkErrorCode {
  static constexpr int NoError = 0;
  static constexpr int ParamError = 209;
  static constexpr int ResourceError = 312;  // not enough of something
  static constexpr int StateError = 317;
  static constexpr int ErrRepeatSteal = 343;
  static constexpr int ErrUnlock = 1012;
  static constexpr int ErrUserIsOnline = 2100;
  static constexpr int ErrStealCookNumOutOfLimit = 2101;
  static constexpr int ErrOrderHelp = 10005;
  static constexpr int BuyError = 12000;
};

}  // namespace game
