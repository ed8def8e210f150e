// Clans, teams, chat groups and the world channel. A player has at most one clan and one team. The first
// clans are those of content/clans.csv, with the neighbours in them.
#pragma once
#include "server/social/Users.h"

namespace server {

struct Group {
  struct Member {
    int id = 0;
    int role = game::GroupRoleType::GroupMember;
    Moment joined = 0;
    FIELDS(id, role, joined)
  };
  struct Role {
    int id = 0;
    std::string name;  // empty: the game has a name for that id
    int powers = 0;    // a bit for each RolePowerType
    FIELDS(id, name, powers)
  };
  struct Application {
    int id = 0;
    std::string text;
    Moment time = 0;
    FIELDS(id, text, time)
  };
  static constexpr int kOpenToAll = 2;  // by any other rule, one has to apply

  int id = 0;
  game::GroupType type = game::GroupType::Group;
  std::string name, notice, introduction, emblem, language;
  int entryRule = kOpenToAll, chapter = 0;
  int owner = 0, founder = 0;
  Moment founded = 0;
  bool isMuted = false, allMayInvite = false, isRecommended = true;
  std::vector<Member> members;  // the world channel has everybody, and lists nobody
  std::vector<Role> roles;
  std::vector<Application> applications;
  std::map<int, int> inviters;  // by whom they have invited
  FIELDS(id, type, name, notice, introduction, emblem, language, entryRule, chapter, owner, founder, founded,
         isMuted, allMayInvite, isRecommended, members, roles, applications, inviters)

  bool Has(int player) const { return type == game::GroupType::WorldChannel || RoleOf(player) != 0; }
  // Whether it is a team of one, who may still join another and gives this one up for that.
  bool IsLonelyTeam() const { return type == game::GroupType::Team && members.size() == 1; }
  std::vector<int> MemberIds() const;
  // 0 for who is no member.
  int RoleOf(int player) const;
  void SetRole(int player, int role);
  bool May(int player, game::RolePowerType power) const;
  // The owner, then the deputies, then all others alike.
  bool Outranks(int player, int role) const;

  sdk::GroupInfo Info() const;
  sdk::RoleInfo RoleInfo(int role) const;
  sdk::GroupMemberFullInfo MemberInfo(Realm& realm, int player) const;
  sdk::GroupRequest RequestInfo(Realm& realm, const Application& application) const;
};

Group WorldChannel();
// With an id and the usual roles, but without members, and not stored yet.
Group NewGroup(Realm& realm, game::GroupType type);

// Groups come as copies: SaveGroup stores a change.
std::optional<Group> FindGroup(Realm& realm, int id);
// Refuses when there is none.
Group GetGroup(Realm& realm, std::string_view id);
// Without the world channel.
std::vector<Group> GroupsOf(Realm& realm, int player);
// One without members is gone.
void SaveGroup(Realm& realm, const Group& group);

// Refuses a player for whom there is no place: the group is full, or they have one of its kind.
void RequirePlace(Realm& realm, const Group& group, int player);
// These two store the group and tell nobody.
void AddMember(Realm& realm, Group& group, int player, int role = game::GroupRoleType::GroupMember);
void RemoveMember(Realm& realm, Group& group, int player);
// Adds a member with all checks but that of the entry rule, and tells everybody.
void Admit(Realm& realm, Group& group, int player);
// Asks them to join, with the checks of Admit. Neighbours answer after a while.
void Invite(Realm& realm, Group& group, int inviter, int guest);
// Where that host's team has invited the player already, each wants the other, and the player joins it.
bool JoinTeamOf(Realm& realm, int host, int player);
// Makes another member the owner and the former one a plain member, and tells everybody.
void HandOver(Realm& realm, Group& group, int heir);

// Who has invited that guest, if anybody has.
void TellInvited(Realm& realm, const Group& group, int guest);
// A "group.notification" for each member.
void NotifyMembers(Realm& realm, const Group& group, int type, const google::protobuf::MessageLite& detail);
void TellGroups(Player& player);

}  // namespace server
