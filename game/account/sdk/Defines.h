// The records of accounts: between the account service, the device and the game.
#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace game {

// How a player signs in. Also goes to the account service.
struct AuthType {
  static constexpr int None = 0;  // no particular kind
  static constexpr int Facebook = 1;
  static constexpr int Google = 2;
  static constexpr int AppleId = 3;
  static constexpr int Guest = 4;
  static constexpr int AppleGameCenter = 5;
  static constexpr int Email = 89;  // an account of the game's makers
};

struct LoginUserInfo {
  int userId = 0;  // 0: no account
  std::string name, profile;
  std::string token;  // proves to every server who this is
  int authType = AuthType::Guest;
  std::vector<int> login_auth_types;  // every kind ever used, in the order of first use
  FIELDS(userId, name, profile, token, authType, login_auth_types)

  virtual ~LoginUserInfo() = default;
  // As the device keeps it, with or without what nobody else may see.
  virtual std::string Json() const;
  std::string JsonWithoutToken() const;
  // Enough to sign in with.
  bool IsWhole() const { return userId != 0 && !token.empty(); }
  // Notes that the account was used with that kind.
  void SetAuthType(int kind);
};

// The signed-in user is one object: what changes in it, all see.
using LoginUser = std::shared_ptr<LoginUserInfo>;

// What binding an outside identity results in. The record describes the account that now has it.
struct BindUserInfo : LoginUserInfo {
  int thirdStatus = 0;
  FIELDS_OF(LoginUserInfo, thirdStatus)

  // The identity belongs to another account, and still does.
  bool IsBind() const { return thirdStatus == 1; }
  std::string Json() const override;
};

// An identity at an outside sign-in service.
struct ThirdBindInfo {
  using Text = std::optional<std::string>;
  Text id, name;
  int authType = AuthType::None;
  Text email, credential, picture, gameCenter, ext;
  FIELDS(id, name, authType, email, credential, picture, gameCenter, ext)
};

struct BindResult {
  int code = 0;
  std::string msg;
  bool isBind = false;  // the account has the identity now, or the player has changed to the one that has it
  LoginUser userInfo;   // to go on with
};

struct LoginResult {
  int code = 0;
  std::string msg;
  bool successful = false;
  LoginUser userInfo;
};

struct VelqBindInfo {
  std::string token;
  FIELDS(token)
};

struct VelqLoginInfo {
  std::string email, code;
  FIELDS(email, code)
};

// The JSON of a record with its name in front, as the account service wants it.
std::string TypedJson(std::string_view type, std::string json);

}  // namespace game
