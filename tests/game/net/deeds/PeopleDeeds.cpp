// Friendships, talks, and the player's own name and face.
#include "game/rules/ChatConst.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/users/User.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "server/social/Users.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

// Scripts the social requests: friendships, name and face, groups, messages and conversations.
// Where a request answers something, the server is made to do its part first, such as a neighbour
// asking for friendship or a message arriving, and only then does the client's call run inside
// me.Ask. Two neighbours are used so that accepting the first leaves an application of the second
// for the deed that answers all at once. The first is also the one who is deleted later in the
// list.
constexpr int kFirstFriend = 90006, kSecondFriend = 90007;

// The client's social calls take ids as text, the server's take the number.
const std::string kGranny = std::to_string(server::kSystemFriend);

// The neighbour is the one who asks and the player the one who is asked, so the application waits
// for the player's answer.
void AskedBy(Doer& me, int neighbour) {
  me.OnServer([&](server::Player& player) { server::AskForFriendship(player.realm, neighbour, player.id); });
}

// The text is static, so the reference stays valid after the return, and the lambdas of the
// callers can capture it. Each call overwrites it.
const std::string& TalkWithGranny(Doer& me) {
  static std::string talk;
  me.OnServer([&](server::Player& player) {
    // A message from her comes first, because front() below needs a list with at least one
    // conversation in it.
    server::PostToUser(player.realm, server::kSystemFriend, player.id, "Tea?");
  });
  return talk = ConversationDBUtil::GetAllLocalConversationList().front().conversationID;
}

const DeedList kPeopleDeeds(
    {"People",
     {{"friend.add", [](Doer& me) { me.Ask([] { SocialSdk::FriendMod().AddFriend("90010"); }); }},
      {"friend.response",
       [](Doer& me) {
         AskedBy(me, kFirstFriend);
         me.Ask([] { SocialSdk::FriendMod().OptFriendApplication(std::to_string(kFirstFriend), 1); });
       }},
      {"friend.response.all",
       [](Doer& me) {
         AskedBy(me, kSecondFriend);
         me.Ask([] { SocialSdk::FriendMod().OptAllFriendApplication(1); });
       }},
      {"friend.delete",
       [](Doer& me) { me.Ask([] { SocialSdk::FriendMod().DeleteFriend(std::to_string(kFirstFriend)); }); }},
      {"user.nickname.change",
       [](Doer& me) {
         me.test.critic.Tolerate("UserInfo is null");  // a refusal's reply is empty
         me.Ask([] { SocialSdk::UserMod().ModifyUserName("Ada"); });
       }},
      {"user.avatar.change",
       [](Doer& me) {
         // The face is unlocked on the server before the client asks to wear it.
         me.OnServer([](server::Player& player) { server::UnlockFace(player, kGrace); });
         me.Ask([] { SocialSdk::UserMod().ModifyUserAvatar(std::to_string(kGrace)); });
       }},
      {"group.add.users",
       [](Doer& me) {
         std::string talk;
         // The group's id exists only once the server has made the group, so it is carried out of
         // the lambda as text. The player enters as its owner before the groups are told.
         me.OnServer([&](server::Player& player) {
           server::Group group = server::NewGroup(player.realm, GroupType::Group);
           server::AddMember(player.realm, group, player.id, GroupRoleType::GroupOwner);
           server::TellGroups(player);
           talk = std::to_string(group.id);
         });
         me.Ask([&] {
           SocialController::Instance().group.AddUserToGroup(talk, {std::to_string(kSecondFriend)});
         });
       }},
      {"chat.send",
       [](Doer& me) {
         me.Ask([] {
           SocialController::Instance().integration.SendNormalMessage({.content = "Hello"}, kGranny,
                                                                      ChatConst::SingleChatType);
         });
         // What the line has lost is marked as failed, and a tap sends it again.
         ChatHandler& chat = SocialController::Instance().chatHandler;
         // A history of one message is requested, and its last entry is the one to resend.
         chat.Resend(chat.GetHistoryMessageList(kGranny, ChatConst::SingleChatType, 1).back());
         // The resend runs outside me.Ask, so the game is played for another second to let it
         // happen.
         me.test.Play(1);
       }},
      {"conversation.field.update",
       [](Doer& me) {
         const std::string& talk = TalkWithGranny(me);
         me.Ask([&] { SocialController::Instance().convHandler.MarkConversationPinned(talk); });
       }},
      {"conversation.delete", [](Doer& me) {
         const std::string& talk = TalkWithGranny(me);
         me.Ask([&] { SocialController::Instance().convHandler.DeleteConversation(talk); });
       }}}});

}  // namespace
}  // namespace game
