// The account service and the e-mail login: who the players are, and the tokens that prove it.
#pragma once
#include <functional>
#include <string>

#include "server/Realm.h"

namespace server {

class Accounts {
 public:
  explicit Accounts(Realm& realm) : realm_(realm) {}
  void AddPages(Routes& routes);

  // The player that the token was given to; 0 when nobody has it.
  int Owner(const std::string& token);

  // A new player, without asking anybody, and a token. Only while something is done in the realm.
  struct Guest {
    int player;
    std::string token;
  };
  Guest MakeGuest();

  // Ends all tokens of somebody's account, with the games that use them. False for who has no address or
  // other identity to come back by, and keeps theirs.
  bool SignOutEverywhere(Player& player);

  // Gets the codes that a real service sends by e-mail.
  std::function<void(const std::string& address, const std::string& code)> onMail;
  // Told of an address that belongs to nobody here any more.
  std::function<void(const std::string& address)> onForget;

 private:
  Realm& realm_;
};

}  // namespace server
