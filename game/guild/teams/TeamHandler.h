// The player's team: a few players with a chat of their own.
#pragma once
#include "engine/core/Phrase.h"
#include "game/rules/ChatConst.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace game {

struct TeamHandler {
  static std::optional<LocalGroup> GetLocalTeam() { return GroupDB::GetJoinedGroupByType(GroupType::Team); }
  static bool IsInTeam() { return GetLocalTeam().has_value(); }
  // These are empty without a team.
  static std::string GetTeamId() { return GetLocalTeam().value_or(LocalGroup()).groupID; }
  static std::string GetOwnerId() { return GetLocalTeam().value_or(LocalGroup()).ownerUserID; }
  static std::vector<LocalGroupMember> GetLocalTeamMembers() {
    return GroupDB::GetGroupMemberListByGroupID(GetTeamId());
  }

  // Its owner may, and whoever else they let.
  static bool MayInvite();
  // A notice tells where one of these may not be.
  static void CreateTeam();
  // A player who has no team yet founds one by this. False, with a notice, for who may not invite.
  static bool InviteUserToGroup(const std::string& userId);
  static void JoinTeam(const std::string& teamId);
  // As a card in the clan's chat.
  static void Share();
  // Its own name, or whose it is while it has none.
  static Phrase NameOf(const LocalGroup& team);
};

// Invitations to teams, and to clans.
struct TeamInviteHandler {
  // All that the player can answer, the newest first: none to a clan while they are in one, nor to a team
  // while they are in one with others. They stand among the requests for friendship until then.
  static std::vector<LocalGroupInvite> Waiting();
  // Of those, and of one person if one is named.
  static std::optional<LocalGroupInvite> Newest(GroupType type = GroupType::Team,
                                                const std::string& inviter = "");
  static std::optional<LocalGroupInvite> To(const std::string& groupId);
  // Asks the player about it, once: whoever closes the question finds it among the requests, a team's in its
  // window, and a clan's in the list of clans. For when they have turned to other people, and have their hands
  // free again: else it would catch a tap that is meant for something else.
  static void TryShowNotification();
  static void Ask(const LocalGroupInvite& invite);
  // Whether the player has seen it, in a question or in the team's window.
  static bool IsRead(const LocalGroupInvite& invite);
  static void MarkRead(const LocalGroupInvite& invite);
  // The player joins, or refuses.
  static void Respond(const LocalGroupInvite& invite, bool accepts);
};

}  // namespace game
