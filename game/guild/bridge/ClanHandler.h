// The player's own clan and the world channel, as the store has them at this moment.
#pragma once
#include <optional>

#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace game {

struct ClanHandler {
  static std::optional<LocalGroup> GetLocalClan();
  static bool IsInClan() { return GetLocalClan().has_value(); }
  static std::optional<LocalGroup> GetLocalWorldGroup();

  // The member's role. A player who isn't in the clan gets that of a plain member.
  static int GetMemberRole(const std::string& userId);
  static std::optional<LocalGroupRole> GetMemberRoleData(const std::string& userId);
  static std::vector<LocalGroupRole> GetGroupRoles();
  // The member, when that user is one.
  static std::optional<ws::UserInfo> MemberIsInClan(const std::string& userId);
};

// What ClanManager::GetConfig returns in this game.
struct CustomClanConfig : ClanConfig {
  std::vector<ItemConf> createClanSpend;
};

}  // namespace game
