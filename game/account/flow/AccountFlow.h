// What the game does with accounts: who plays when it starts, other accounts, sign-out and deletion.
#pragma once
#include <string>

#include "engine/core/Task.h"
#include "game/account/sdk/Defines.h"

namespace game {

// The account to go on with is stored. Whoever waits for it subscribes first: it may come at once.
struct EventSyncUserData {};
// The identity that a guest was linked to by itself belongs to that account.
struct EventBindLink {
  LoginUser linkUserInfo;
};
struct EventLogout {
  bool clearData;
};

class AccountFlow {
 public:
  // Ready for sign-ins, at the current endpoints. Before everything else, and as often as they change.
  static void AccountInit();

  // The stored account, else the guest of this device, else a new one. EventSyncUserData tells that it is
  // there; when the account service can't be reached the player is asked to try again.
  static void LaunchLogin();
  static void Login();
  // With the account of that kind; see AuthType.
  static Task<LoginResult> Login(int accountType);
  static Task<LoginResult> EmailLink(std::string email, std::string code);

  // Ties an outside identity to the account. When another account has it already, nothing is tied, and the
  // player is asked whether to go on there.
  static Task<BindResult> BindPlatform(int acType, LoginUser userInfo);

  // Puts the stored account's name, id and token under keys of their own.
  static void SaveUser();

  // Forgets this device's settings and, with clearData, who is signed in. The guest account stays.
  static void Logout(bool clearData);
  // Forgets this device's settings and goes on with the stored account, or with the given one.
  static void ReLogin();
  static void ApplyLinkUser(LoginUser userInfo);
  static void DoSwitchAccount() { Logout(true); }
  // For good, also on the server.
  static void DeleteAccount();
};

}  // namespace game
