// The ways into a group and out of it. Requests name their group by its id: the type that they claim is wrong
// for teams.
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Manners.h"

namespace server {
namespace {

using game::Constant;
using game::GroupType;
using enum game::RolePowerType;

// The last two name deadlines: SetDeadline and the handlers registered at the end have to use the
// same one.
constexpr const char *kGroupNotification = "group.notification", *kLeaderAccepts = "application accepted",
                     *kGuestAnswers = "invitation answered";
constexpr int kThinkingTime = 8, kMostApplications = 100, kLongestPlea = 200;
// Guest 90001 and group 12 become 90001000000012; dividing gives back 90001, and the remainder is
// 12. Group ids must stay below this number, or they would spill into the guest's part.
constexpr int64_t kGroupIds = 1'000'000'000;  // a deadline's one number holds a guest and a group

// Turns the refusal of RequirePlace into an answer, for callers who want to reject or try the next
// team instead of failing. Other exceptions pass through.
bool HasPlace(Realm& realm, const Group& group, int player) {
  try {
    RequirePlace(realm, group, player);
    return true;
  } catch (const Refusal&) {
    return false;
  }
}

// Only clans ask for a level. Neighbours are tested first, so that they are not looked up as
// players.
void RequireLevel(Realm& realm, const Group& group, int player) {
  // The neighbours who have no clan yet are beginners, and welcome all the same.
  Require(group.type != GroupType::Clan || FindNeighbour(player) ||
              HasPassed(realm.GetPlayer(player), Gate::LaborUnion),
          "the level is too low", game::NetWorkErrorCode::StateError);
}

// Goes by the right to handle applications, not by rank, so whoever may answer one hears of it.
void NotifyManagers(Realm& realm, const Group& group, int type, const google::protobuf::MessageLite& detail) {
  for (const int id : group.MemberIds())
    if (group.May(id, GroupMangeApplication)) Notify(realm, id, kGroupNotification, type, detail);
}

// For a group with a single member left. The notice goes out first, while there is still a member
// to receive it.
void Dismiss(Realm& realm, Group& group, int lastMember) {
  sdk::GroupDismissedTips tips;
  *tips.mutable_group() = group.Info();
  NotifyMembers(realm, group, sdk::GroupDismissedNotification, tips);
  RemoveMember(realm, group, lastMember);
}

// Takes a player into the group who has applied or was invited, once both sides have agreed.
void Welcome(Realm& realm, Group& group, int player) {
  // Checked again although applying and inviting did so, because the group may have filled up or
  // the player joined another in the meantime. It comes before the loop, so that a refusal doesn't
  // cost the player the team they have.
  RequirePlace(realm, group, player);
  // A player alone in a team of their own gives it up for the new one.
  if (group.type == GroupType::Team)
    for (Group& team : GroupsOf(realm, player))
      if (team.IsLonelyTeam()) Dismiss(realm, team, player);
  Admit(realm, group, player);
}

// --- Applying ---

void Apply(Realm& realm, Group group, int player, const std::string& text) {
  // Works on its own copy of the group; the caller's stays as it was.
  RequirePlace(realm, group, player);
  RequireLevel(realm, group, player);
  Require(group.type != GroupType::Group, "one is invited to that group");
  // Such a group keeps no application: the player is a member at once, and nobody is asked.
  if (group.entryRule == Group::kOpenToAll) return Welcome(realm, group, player);
  // Whoever asks again is announced again: nobody has answered the first time.
  std::erase_if(group.applications, [&](const Group::Application& former) { return former.id == player; });
  // Counted after the former application is taken out, so one of a hundred applicants can still
  // ask again, while a new one is refused.
  Require(std::ssize(group.applications) < kMostApplications, "too many have applied",
          Constant::GroupReachedMemberLimit);
  // The new application has to be the last, since the notice below takes it from the back.
  group.applications.push_back({player, text, Now()});
  SaveGroup(realm, group);
  sdk::JoinGroupApplicationTips tips;
  *tips.mutable_grouprequest() = group.RequestInfo(realm, group.applications.back());
  NotifyManagers(realm, group, sdk::JoinGroupApplicationNotification, tips);
  // A neighbour who owns the group answers after a while. The deadline lies with the applicant and
  // carries the group's id.
  if (FindNeighbour(group.owner))
    SetDeadline(realm.GetPlayer(player), kLeaderAccepts, group.id, Now() + kThinkingTime);
}

// Checks no right of whoever answers: AnswerApplication does that for players, and LeaderAccepts
// needs none.
void Decide(Realm& realm, Group& group, int applicant, bool accepts) {
  const auto application = std::ranges::find(group.applications, applicant, &Group::Application::id);
  Require(application != group.applications.end(), "they haven't applied",
          game::NetWorkErrorCode::StateError);
  // Filled before the erasing below, after which the iterator may no longer be used.
  sdk::GroupApplicationRespTips tips;
  *tips.mutable_grouprequest() = group.RequestInfo(realm, *application);
  tips.mutable_grouprequest()->set_handleresult(accepts ? Constant::AcceptApplication
                                                        : Constant::RejectApplication);
  group.applications.erase(application);
  SaveGroup(realm, group);
  const int type =
      accepts ? sdk::GroupApplicationAcceptedNotification : sdk::GroupApplicationRejectedNotification;
  NotifyManagers(realm, group, type, tips);
  // The applicant is not yet a member, so the notice to the managers doesn't reach them.
  Notify(realm, applicant, kGroupNotification, type, tips);
  if (accepts) Welcome(realm, group, applicant);
}

void Join(Player& player, const sdk::JoinGroupReq& request) {
  RequireText(request.reqmessage(), 0, kLongestPlea, true);
  Apply(player.realm, GetGroup(player.realm, request.groupid()), player.id, request.reqmessage());
}

void AnswerApplication(Player& player, const sdk::GroupApplicationResponseReq& request) {
  Group group = GetGroup(player.realm, request.groupid());
  // The right depends on the member's role in this group, and it is needed for rejecting as well
  // as for accepting.
  Require(group.May(player.id, GroupMangeApplication), "no right");
  Decide(player.realm, group, PlayerId(request.fromuserid()),
         request.handleresult() == Constant::AcceptApplication);
}

// --- Inviting ---

void AnswerInvitation(Realm& realm, Group& group, int guest, bool accepts) {
  // Takes the invitation out of the map but keeps it in hand, because the inviter is still needed
  // for the notice. An empty one means that the guest wasn't invited or has answered already.
  const auto invitation = group.inviters.extract(guest);
  Require(!invitation.empty(), "not invited", game::NetWorkErrorCode::StateError);
  SaveGroup(realm, group);
  sdk::MemberBeInvitedToGroupTips tips(
      {.handleresult = accepts ? Constant::AcceptApplication : Constant::RejectApplication,
       .groupid = std::to_string(group.id)});
  *tips.mutable_inviteuser() = UserOf(realm, guest);
  // Goes to the inviter alone. The other members learn nothing from it.
  Notify(realm, invitation.mapped(), kGroupNotification, sdk::MemberBeInvitedToGroupResponseNotification,
         tips);
  if (accepts) Welcome(realm, group, guest);
}

void InviteUsers(Player& player, const sdk::InviteUserToGroupReq& request) {
  Group group = GetGroup(player.realm, request.groupid());
  Require(group.May(player.id, GroupInvite), "no right");
  // Limits the list before the loop, as each guest costs checks, a save and notices.
  Require(request.inviteduseridlist_size() <= game::kClanMemberLimit, "too many at once");
  for (const std::string& text : request.inviteduseridlist()) {
    const int id = ReadPlayerId(player.realm, text);
    // When two players who each sit alone in a team invite each other, the second invitation
    // accepts the first, and both end up in one team. The rest of the list is dropped, since the
    // group it was meant for no longer exists.
    if (group.IsLonelyTeam() && JoinTeamOf(player.realm, id, player.id)) return;  // and that group is gone
    // The same group object goes through the whole loop, so each save contains the guests invited
    // before.
    Invite(player.realm, group, player.id, id);
  }
}

void RespondToInvitation(Player& player, const sdk::ResponseBeInvitedToGroupReq& request) {
  Group group = GetGroup(player.realm, request.groupid());
  AnswerInvitation(player.realm, group, player.id, request.handleresult() == Constant::AcceptApplication);
}

// Without asking them: so only friends, and only into a chat group.
void AddUsers(Player& player, const sdk::AddUserToGroupReq& request) {
  Realm& realm = player.realm;
  Group group = GetGroup(realm, request.groupid());
  Require(group.type == GroupType::Group && group.May(player.id, GroupInvite), "no right");
  sdk::MemberAddedTips tips({.groupid = std::to_string(group.id)});
  for (const std::string& text : request.inviteduseridlist()) {
    const int id = ReadPlayerId(realm, text);
    // Friendship has to hold on both sides; being on the player's own list is not enough.
    Require(AreFriends(realm, player.id, id), "no friend", Constant::Error_1009);
    AddMember(realm, group, id);
    *tips.add_inviteduserlist() = group.MemberInfo(realm, id);
  }
  // One notice names all the new members, and it is sent when the last of them is in.
  NotifyMembers(realm, group, sdk::MemberInvitedNotification, tips);
  // A loop of its own, so that the messages come after everybody has been added. Each is posted in
  // the name of the new member, with an empty content: the type says what happened.
  for (const std::string& id : request.inviteduseridlist())
    PostToGroup(realm, PlayerId(id), group, "", sdk::MemberInvitedNotification);
}

// --- Leaving ---

void Quit(Player& player, const sdk::QuitGroupReq& request) {
  Group group = GetGroup(player.realm, request.groupid());
  Require(group.RoleOf(player.id) != 0, "no member");
  // Comes before the question of the owner: a clan's owner who is its last member may leave, and
  // the clan ends with them.
  if (group.members.size() == 1) return Dismiss(player.realm, group, player.id);
  if (group.owner == player.id) {
    Require(group.type != GroupType::Clan, "the owner has to hand it over first",
            game::NetWorkErrorCode::StateError);
    // A team has nobody to hand it to by a button: whoever has been in it longest goes on with it.
    const bool isFirst = group.members.front().id == player.id;
    // The bool serves as an index: 1 if the owner is the first member, otherwise 0. From members
    // 7, 9, 4 with owner 7 it goes to 9; from 9, 7, 4 with owner 7 also to 9. There is a second
    // member for certain, as a group of one was dismissed above.
    HandOver(player.realm, group, group.members[isFirst].id);
  }
  // Sent before the removal, so the one who leaves is still among the members told.
  NotifyMembers(
      player.realm, group, sdk::MemberQuitNotification,
      sdk::MemberQuitTips({.groupid = std::to_string(group.id), .userid = std::to_string(player.id)}));
  RemoveMember(player.realm, group, player.id);
  // Posted in the name of someone who is no longer a member. That works because PostToGroup checks
  // no right.
  PostToGroup(player.realm, player.id, group, "", sdk::MemberQuitNotification);
}

void Kick(Player& player, const sdk::KickGroupMemberReq& request) {
  Group group = GetGroup(player.realm, request.groupid());
  Require(group.May(player.id, GroupMangeKick), "no right");
  for (const std::string& text : request.kickeduseridlist()) {
    const int id = PlayerId(text);
    // Tested for each one in turn, against the group as the removals before have left it.
    Require(group.Outranks(player.id, group.RoleOf(id)), "they are no member of a lower rank");
    sdk::MemberKickedTips tips({.groupid = std::to_string(group.id)});
    tips.add_kickeduserlist(std::to_string(id));
    // The kicked player has to hear of it too, so this precedes the removal. Each of them gets a
    // separate notice.
    NotifyMembers(player.realm, group, sdk::MemberKickedNotification, tips);
    RemoveMember(player.realm, group, id);
    PostToGroup(player.realm, id, group, "", sdk::MemberKickedNotification);
  }
}

// --- Neighbours ---

void LeaderAccepts(Player& player, int64_t id) {
  // The group may have been dissolved, or the application answered by someone else, before the
  // deadline came. Then nothing happens.
  std::optional<Group> group = FindGroup(player.realm, int(id));
  if (group && game::FindRow(group->applications, &Group::Application::id, player.id))
    Decide(player.realm, *group, player.id, HasPlace(player.realm, *group, player.id));
}

// Undoes the packing that Invite has done. The player here is the inviter, with whom the deadline
// was set; the guest is a neighbour.
void GuestAnswers(Player& player, int64_t guestAndGroup) {
  const int guest = int(guestAndGroup / kGroupIds);
  std::optional<Group> group = FindGroup(player.realm, int(guestAndGroup % kGroupIds));
  // Without a place left, the neighbour declines, so that the inviter gets an answer and not a
  // refusal from Welcome.
  if (group && group->inviters.contains(guest))
    AnswerInvitation(player.realm, *group, guest, HasPlace(player.realm, *group, guest));
}

// One who has no clan yet, to the clan that the player leads. It is theirs and their friends' first: few come
// by themselves, and only where everybody may.
void ApplyToPlayer(const Encounter& at) {
  Realm& realm = at.player.realm;
  const std::optional<Group> clan = FindGroup(realm, at.player.Get<Profile>().clan);
  // Since the clan is open to all, Apply takes the neighbour in directly, without an application
  // for the player to answer.
  if (!clan || clan->owner != at.player.id || clan->entryRule != Group::kOpenToAll) return;
  std::vector<const Neighbour*> free;
  for (const Neighbour& one : AllNeighbours())
    if (GetPerson(realm, one.id).clan == 0) free.push_back(&one);
  // The dice need at least one to choose from.
  if (free.empty()) return;
  const Neighbour& neighbour = *free[size_t(at.dice.Range(0, int(free.size())))];
  Apply(realm, *clan, neighbour.id, neighbour.Say(Occasion::Greeting, at.player, at.dice));
}

// A friend among them, who founds a team for it if need be.
void InviteToTeam(const Encounter& at) {
  Realm& realm = at.player.realm;
  // Not empty for a player, as the system friend is in it, so the draw below has something to
  // pick.
  const std::vector<int> friends = FriendsOf(realm, at.player.id);
  // The draw is among all friends, and nothing comes of it if it hits a real player. With four in
  // the list, two of them neighbours, every second draw on average finds a host.
  const Neighbour* host = FindNeighbour(friends[size_t(at.dice.Range(0, int(friends.size())))]);
  if (!host) return;
  for (Group& group : GroupsOf(realm, host->id))
    if (group.type == GroupType::Team) return Invite(realm, group, host->id, at.player.id);
  Group team = NewGroup(realm, GroupType::Team);
  team.name = host->name;
  // The host has to own the team before being added to it with the owner's role.
  team.owner = team.founder = host->id;
  AddMember(realm, team, host->id, game::GroupRoleType::GroupOwner);
  Invite(realm, team, host->id, at.player.id);
}

}  // namespace

// All that can be refused here is checked before the guest is entered, so a refused invitation
// leaves no entry in the group. Whether the inviter has the right is for the caller to check.
void Invite(Realm& realm, Group& group, int inviter, int guest) {
  RequirePlace(realm, group, guest);
  Require(group.type != GroupType::Team || std::ranges::none_of(GroupsOf(realm, guest), &Group::IsLonelyTeam),
          "they have a team of their own", Constant::PlayerJoinedAnotherGroup);
  RequireLevel(realm, group, guest);
  Approach(realm, inviter, guest);
  // One entry for each guest: a second invitation to the same group replaces the inviter, who is
  // the one to get the answer.
  group.inviters[guest] = inviter;
  SaveGroup(realm, group);
  TellInvited(realm, group, guest);
  // The inviter must be a player if the guest is a neighbour, for the deadline is kept with them.
  // The product is 64 bits wide because kGroupIds is.
  if (FindNeighbour(guest))
    SetDeadline(realm.GetPlayer(inviter), kGuestAnswers, guest * kGroupIds + group.id, Now() + kThinkingTime);
}

// Accepts an invitation that the player already has from a team of the host. False means that
// there was none to accept and nothing has changed.
bool JoinTeamOf(Realm& realm, int host, int player) {
  for (Group& team : GroupsOf(realm, host)) {
    // The place is part of the search: a full team is passed over, where answering it would end in
    // a refusal.
    if (team.type != GroupType::Team || !team.inviters.contains(player) || !HasPlace(realm, team, player))
      continue;
    AnswerInvitation(realm, team, player, true);
    return true;
  }
  return false;
}

FEATURE(GroupMembership) {
  social.Answer("group.join", Join);
  social.Answer("group.application.response", AnswerApplication);
  social.Answer("group.invite.users", InviteUsers);
  social.Answer("group.invite.response", RespondToInvitation);
  social.Answer("group.add.users", AddUsers);
  social.Answer("group.quit", Quit);
  social.Answer("group.kick.user", Kick);
  on.Deadline(kLeaderAccepts, LeaderAccepts);
  on.Deadline(kGuestAnswers, GuestAnswers);
  // Offers itself to everyone past the gate; ApplyToPlayer itself turns away those who lead no
  // open clan.
  AddHabit(game, {.name = "apply to a clan",
                  .every = 8 * kHour,
                  .gate = Gate::LaborUnion,
                  .missed = 1,
                  .act = ApplyToPlayer});
  AddHabit(game, {.name = "invite to a team",
                  .every = 12 * 3600,
                  .gate = Gate::LaborUnion,
                  .first = 600,
                  .act = InviteToTeam});
}

}  // namespace server
