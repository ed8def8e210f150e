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

struct TeamInviteHandler {
  // Asks the player about the newest invitation, once: whoever closes the question finds it in the team's
  // window. Only for when they turn to other people by themselves: on the island it would catch a tap that is
  // meant for something else.
  static void TryShowNotification();
  // The player sees the newest one. False if they have seen it before, or can't accept it.
  static bool NoteRead();
  // Those that wait for an answer, the newest last.
  static const std::vector<LocalGroupInvite>& Waiting();
  // The player joins the team of the newest, or refuses.
  static void Answer(bool accepts);
  // Whether the player can accept one: in a team with others they can't, and see none.
  static bool MayAccept();
};

}  // namespace game
