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
  // Of those that wait for an answer, and of one person if one is named. Nothing while the player is in a
  // clan, or in a team with others: they can't accept it.
  static std::optional<LocalGroupInvite> Newest(GroupType type = GroupType::Team,
                                                const std::string& inviter = "");
  // Asks the player about it, once: whoever closes the question finds a team's in its window. For
  // when they have turned to other people, and have their hands free again: else it would catch a tap that is
  // meant for something else.
  static void TryShowNotification();
  static void Ask(const LocalGroupInvite& invite);
  // Whether the player has seen it, in a question or in the team's window.
  static bool IsRead(const LocalGroupInvite& invite);
  static void MarkRead(const LocalGroupInvite& invite);
  // The player joins, or refuses.
  static void Respond(const LocalGroupInvite& invite, bool accepts);
};

}  // namespace game
