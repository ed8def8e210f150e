// What the account SDK gets from the game.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "game/account/sdk/Defines.h"

namespace game {

// Decides for the player. One of the two actions is to be called, now or later.
class IAccountIntegrator {
 public:
  virtual ~IAccountIntegrator() = default;
  // The identity that a guest was linked to by itself belongs to that account: the game is to go on with it.
  virtual void OnAutoLinkUser(const LoginUser& userInfo) = 0;
  // Nobody has the identity yet: does it join the guest account, or get one of its own?
  virtual void WaitGuestBindChoose(int authType, std::function<void()> positive,
                                   std::function<void()> negative) = 0;
  // Another account has the identity: change to that one, or stay?
  virtual void WaitAccountSwitch(int authType, std::function<void()> positive,
                                 std::function<void()> negative) = 0;
};

// Identities in place of the outside sign-in services, by kind. Only developers have any.
struct TestUsers {
  std::map<int, ThirdBindInfo> byKind;

  // From a JSON list of them. Throws what is wrong with the file.
  void Read(const std::string& file);
};

struct AccountSettings {
  std::string deviceId;
  std::map<int, ThirdBindInfo> testUserInfo;  // by kind: taken in place of the outside sign-in
  std::shared_ptr<IAccountIntegrator> integrator;
};

}  // namespace game
