// What the store keeps of users.
#pragma once
#include <string>

#include "engine/core/Fields.h"

namespace game {

struct LocalUser {
  std::string userID, nickname;
  std::string faceURL;  // the id of an avatar, or an address
  std::string avf;      // the avatar's frame
  int regTime = 0, lastLogin = 0;
  std::string clanID, country;
  bool disallowStrangerChat = false;
  std::string ex, extInfo;
  bool onlineStatus = false, stealth = false;
  int customStatus = 0;
  int64_t bpTag = 0;
  int64_t updateTime = 0;  // when the row was written; 0 while the server is being asked
  FIELDS(userID, nickname, faceURL, avf, regTime, lastLogin, clanID, country, disallowStrangerChat, ex,
         extInfo, onlineStatus, stealth, customStatus, bpTag, updateTime)

  bool IsSelf() const;
  std::string DisplayName() const { return nickname.empty() ? "Player_" + userID : nickname; }
  // Whatever their clan and their updateTime.
  bool operator==(const LocalUser& other) const;
};

// The player's own, in a table from which nothing is evicted.
struct SelfLocalUser : LocalUser {
  FIELDS_OF(LocalUser)
};

struct LocalUserAvatar {
  std::string avatar;
  bool isNew = false;  // not looked at yet
  FIELDS(avatar, isNew)
};

struct UserPrestigeConfig {
  int lv = 0, prestige = 0;
};

}  // namespace game
