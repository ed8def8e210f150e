// Friends, and the groups that the player is in.
#include "game/rules/ChatConst.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "server/Realm.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Facts are lines of text, so the same friend, group, member or role has to come out here word for
// word as PeopleOfServer writes it.
void PeopleOfClient(Facts& facts) {
  for (const LocalFriend& friendly : FriendDB::GetFriendList()) facts.Add("friend {}", friendly.friendUserID);
  for (const LocalGroup& group : GroupDB::GetJoinedGroupList()) {
    // Filtered on the client's side alone; PeopleOfServer takes GroupsOf as it is.
    if (group.groupType == GroupType::WorldChannel) continue;
    facts.Add("group {}: {}, {}, owner {}, switches {} {}", group.groupID, group.groupName,
              group.introduction, group.ownerUserID, group.muteSwitch, group.inviteSwitch);
    for (const LocalGroupMember& member : GroupDB::GetGroupMemberListByGroupID(group.groupID))
      facts.Add("group {}: member {} with role {}", group.groupID, member.userID, member.roleLevel);
    for (const LocalGroupRole& role : GroupDB::GetGroupRoleList(group.groupID))
      facts.Add("group {}: role {} {}", group.groupID, role.roleId, role.roleName);
  }
}

void PeopleOfServer(server::Player& player, Facts& facts) {
  for (const int id : server::FriendsOf(player.realm, player.id)) facts.Add("friend {}", id);
  for (const server::Group& group : server::GroupsOf(player.realm, player.id)) {
    // A bool would be written as true or false; cast to int, the flags read 0 or 1.
    facts.Add("group {}: {}, {}, owner {}, switches {} {}", group.id, group.name, group.introduction,
              group.owner, int(group.isMuted), int(group.allMayInvite));
    for (const server::Group::Member& member : group.members)
      facts.Add("group {}: member {} with role {}", group.id, member.id, member.role);
    for (const server::Group::Role& role : group.roles)
      facts.Add("group {}: role {} {}", group.id, role.id, role.name);
  }
}

void TalksOfClient(Facts& facts) {
  // With maxSeq 0 and minSeq 0 the floor of 1 skips a talk, with 5 and 6 its messages are deleted,
  // and with 5 and 1 it is listed.
  for (const LocalConv& talk : ConversationDBUtil::GetAllLocalConversationList()) {
    // Nothing that was written there has reached the server, or the player has deleted it all.
    if (talk.maxSeq < std::max<int64_t>(talk.minSeq, 1)) continue;
    // Unread is a yes or no, and a talk with another option than ReceiveMessage counts as read,
    // however high its count.
    facts.Add("talk {}: {} messages, unread {}, option {}, pinned {}", talk.conversationID, talk.maxSeq,
              talk.unreadCount > 0 && talk.recvMsgOpt == ChatConst::ReceiveMessage, talk.recvMsgOpt,
              talk.isPinned);
  }
}

void TalksOfServer(server::Player& player, Facts& facts) {
  // Works out from the messages what the client keeps as a count: one message from somebody else,
  // sent later than the last reading, is enough. The player's own messages do not count.
  const auto isUnread = [&](const sdk::Conversation& talk) {
    const auto messages = player.realm.World().RowsOf<sdk::MsgData>(talk.conversationid()).Read();
    return talk.recvmsgopt() == ChatConst::ReceiveMessage &&
           std::ranges::any_of(messages, [&](const auto& entry) {
             const sdk::MsgData& message = entry.second;
             return message.sendtime() > talk.lastreadseqts() &&
                    message.sendid() != std::to_string(player.id);
           });
  };
  const sdk::ConversationBootSyncResp all = server::ConversationsOf(player);
  for (const sdk::Conversation& talk : all.conversations()) {
    // If the first message still visible would be number 6 and the last one is 5, there is nothing
    // to see.
    if (talk.maxseq() < talk.minseq()) continue;
    facts.Add("talk {}: {} messages, unread {}, option {}, pinned {}", talk.conversationid(), talk.maxseq(),
              isUnread(talk), talk.recvmsgopt(), talk.ispinned());
  }
}

// Constructing these at program start hands the functions over in pairs, client against server.
const FeatureFixture kPeople({.ofClient = PeopleOfClient, .ofServer = PeopleOfServer});
const FeatureFixture kTalks({.ofClient = TalksOfClient, .ofServer = TalksOfServer});

}  // namespace
}  // namespace game
