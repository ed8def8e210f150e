// The social client against the server, with somebody else at the other end.
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/SettingsStore.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/rules/ItemIds.h"
#include "game/socialsdk/SocialSdkVer.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/store/DBUpgrade.h"
#include "game/socialsdk/users/User.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/socialsdk/users/UserState.h"
#include "server/Deeds.h"
#include "server/content/Settings.h"
#include "server/features/Items.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/game/socialsdk/BareClient.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The real client code and a server run in one process. `me` carries the requests of `client` to
// the server, while `anna` talks to the server directly, without client code. Nothing reaches the
// client until Settle or Hear is called, so a test can look at the state between a request and its
// answer.
class SocialClientTest : public testing::Test {
 protected:
  SocialClientTest() {
    // Neighbours who start talks or invitations of their own would upset the counts below. They
    // still answer when spoken to.
    server::QuietenNeighbours(server.realm);
    Enter();
  }
  ~SocialClientTest() override {
    // A test that expects errors in the log has to set `errors` to their number, or it fails here.
    EXPECT_EQ(log.Count(LogLevel::Error) + log.Count(LogLevel::Exception), errors);
  }

  // A new login. Unsent requests are dropped as if lost with the old connection, and this comes
  // before SetUp so that whatever the setup queues is kept. It doesn't call Leave, so a test that
  // wants to miss messages does that itself.
  void Enter() {
    client.sent.clear();
    client.SetUp(me.id);
    me.Enter();
    Settle();
  }
  // Passes messages on until neither side has anything to say. Returns the last refusal.
  int Settle() {
    // Pushes go first, then one request at a time. The pushes which that request caused are heard
    // before its reply. The list is swapped for an empty one before it is read, so the loop runs
    // over its own copy. A later success doesn't clear an earlier refusal.
    for (int refusal = 0;;) {
      for (const Heard& push : std::exchange(me.social.Pushes(), {})) client.Hear(push.event, push.data);
      if (client.sent.empty()) return refusal;
      const Heard reply = me.social.Ask(client.sent.front().event(), client.sent.front().data());
      client.sent.pop_front();
      if (reply.code != 0) refusal = reply.code;
      for (const Heard& push : std::exchange(me.social.Pushes(), {})) client.Hear(push.event, push.data);
      client.Hear(reply.event, reply.data, reply.code);
    }
  }
  // The clock has to move before the server updates, because what the server does by itself
  // depends on the time. Settle then brings the results to the client.
  void Wait(double seconds) {
    clock.Sleep(seconds);
    server.Update();
    Settle();
  }
  // Makes the friendship directly on the server, without a request and an answer.
  void Befriend() {
    server.realm.Do([&] { server::Befriend(server.realm, me.id, anna.id); });
    Settle();
  }
  // Returns 0 if the message was accepted, but also if the connection was closed and nothing went
  // out.
  int Say(const std::string& text) {
    social.integration.SendNormalMessage({.content = text}, annaId, kSingle);
    return Settle();
  }
  // Each call takes a new number and with it a new client id, so no message passes for a repeat.
  // The client hears of it only at the next Settle or Enter.
  int AnnaSays(const std::string& text, int type = sdk::Text) {
    return anna.social.Ask("chat.send", client.Message(anna.id, me.id, ++annasMessages, text, type)).code;
  }
  // The list runs from the oldest to the newest, so back() is the latest message.
  std::vector<MsgStruct> Chat() { return social.chatHandler.GetHistoryMessageList(annaId, kSingle, 1000); }
  std::vector<std::string> Texts() {
    std::vector<std::string> texts;
    for (const MsgStruct& message : Chat()) texts.push_back(message.content);
    return texts;
  }
  // Founding costs ten diamonds, so they are handed out first. With `entryRule` 1 a newcomer has
  // to be accepted by the clan; with 0 that isn't asked for.
  std::string FoundClan(int entryRule) {
    server.realm.Do([&] { server::GiveItems(me.player, {{kDiamondKey, 10}}); });
    social.group.CreateGroup(sdk::GroupInfo(
        {.groupname = "Carrot Club", .grouptype = int(GroupType::Clan), .needverification = entryRule}));
    EXPECT_EQ(Settle(), 0);
    return ClanHandler::GetLocalClan().value().groupID;
  }
  // Fills in the group id and settles, so the client already knows the outcome on return. Without
  // a request argument the type has to be named, as in AnnaAsks<sdk::JoinGroupReq>.
  template <class Request>
  int AnnaAsks(const char* event, const std::string& group, Request request = {}) {
    request.set_groupid(group);
    const int code = anna.social.Ask(event, request).code;
    Settle();
    return code;
  }

  engine::Run run;
  LogCapture log;
  int errors = 0, annasMessages = 0;
  // Members are initialized in the order of their declaration. The comma expression sets the clock
  // here, before the server and the players below are made.
  Clock& clock = (engine::Run::Get<Clock>().SetUtc(1'700'000'000.5), engine::Run::Get<Clock>());
  server::Server server;
  SecondPlayer me{server, 8}, anna{server, 8};
  const std::string myId = std::to_string(me.id), annaId = std::to_string(anna.id),
                    withAnna = SingleConversationId(me.id, anna.id);
  BareClient client;
  SocialController& social = SocialController::Instance();
};

// --- Users and friends ---

TEST_F(SocialClientTest, ARefusedNameOrFaceLeavesTheOldOneAndAFriendSeesTheNew) {
  Befriend();
  const std::string name = "Anna-Bee 2.0";
  SocialSdk::UserMod().ModifyUserName(name);
  // Three requests are waiting now. The first is accepted, this name is too long, and face 7 has
  // not been earned yet. Settle therefore reports a refusal although the first name was taken.
  SocialSdk::UserMod().ModifyUserName(std::string(10'000, 'x'));
  SocialSdk::UserMod().ModifyUserAvatar("7");
  EXPECT_NE(Settle(), 0);
  EXPECT_EQ(UserDB::GetSelfUserInfo()->nickname, name);
  EXPECT_EQ(UserDB::GetSelfUserInfo()->faceURL, "0");
  EXPECT_EQ(server::GetPerson(server.realm, me.id).name, name) << "for the game's socket too";

  // This deed unlocks face 7, so the same request passes now, and the red dot shows the new face.
  server.realm.Do([&] { server::Did(me.player, {server::Verb::Hired, 7}); });
  SocialSdk::UserMod().ModifyUserAvatar("7");
  EXPECT_EQ(Settle(), 0);
  EXPECT_EQ(UserDB::GetSelfUserInfo()->faceURL, "7");
  EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_AvatarUnlock), 1);

  anna.social.Ask("user.nickname.change", sdk::NicknameChangeReq({.nickname = "Anna"}));
  Settle();
  EXPECT_EQ(UserDB::GetUserInfo(annaId).nickname, "Anna");
}

TEST_F(SocialClientTest, AStrangerIsAskedForOnceAndTheOldestUsersMakeRoom) {
  // An unknown user gets a name made from the id at once, and the real one after the answer. The
  // id is given twice but costs a single request.
  EXPECT_EQ(UserDB::GetUserInfos({"90003", "90003"})[1].nickname, "Player_90003");
  EXPECT_EQ(client.sent.size(), 1u);
  Settle();
  EXPECT_EQ(UserDB::GetUserInfo("90003").nickname, "Poppy");

  // The pause makes the row of 90003 older than the crowd. The crowd alone fills the table, so the
  // older rows have to go.
  clock.Sleep(5);
  std::vector<LocalUser> crowd;
  for (int i = 1; i <= UserDB::kMaxRow; ++i) crowd.push_back({std::to_string(i)});
  UserDB::UpdateUsersDB(crowd);
  EXPECT_EQ(SocialSdk::Db().Query<LocalUser>().Count(), UserDB::kMaxRow);
  // The name made from the id is back, which shows that the row is gone.
  EXPECT_EQ(UserDB::GetUserInfo("90003", true).nickname, "Player_90003");
}

TEST_F(SocialClientTest, FriendshipBeginsWithARequestAndEndsOnBothSides) {
  std::vector<std::string> tips;
  SocialSdk::Get().showTipFunc.Add([&](const std::string& key) { tips.push_back(key); });
  // Strangers get this code. After a friendship has ended the refusal is a different one, 601, as
  // seen below.
  EXPECT_EQ(Say("Do I know you?"), Constant::Error_1009);

  // The request is made while the player is away, so the client has to learn of it on entering.
  me.Leave();
  sdk::AddFriendReq request;
  request.mutable_commid()->set_touserid(myId);
  // The sender's id is false on purpose. The server goes by who is asking, so the list below holds
  // Anna and not 90005.
  request.mutable_commid()->set_fromuserid("90005");
  anna.social.Ask("friend.add", request);
  Enter();
  EXPECT_THAT(FriendDB::GetActiveApplicationList(), ElementsAre(LocalFriendRequest{annaId}));
  EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_FriendsApplication), 1);

  SocialSdk::FriendMod().OptFriendApplication("90005", 1);
  EXPECT_NE(Settle(), 0) << "she never asked";
  SocialSdk::FriendMod().OptFriendApplication(annaId, 1);
  Settle();
  EXPECT_TRUE(FriendDB::IsFriend(annaId));
  EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_FriendsApplication), 0);
  EXPECT_THAT(tips, ElementsAre("agree_friend_tips")) << "heard across the reconnect";

  EXPECT_EQ(SocialSdk::UserStateMod().GetUserStateData(annaId).stateType, UserStateType::OnLine);
  // There is no Settle here, so the client still takes Anna for a friend when it sends the next
  // message. The server refuses it, and the friendship is gone on this side too.
  anna.social.Ask("friend.delete", request);
  EXPECT_EQ(Say("Hello?"), Constant::Error_601);
  EXPECT_FALSE(FriendDB::IsFriend(annaId));
  SocialSdk::FriendMod().AddFriend(annaId);
  EXPECT_EQ(Settle(), 0);
  EXPECT_TRUE(server::HasAskedForFriendship(server.realm, me.id, anna.id));
}

TEST_F(SocialClientTest, AFullListOnEitherSideIsToldAndTakesNobody) {
  std::vector<std::string> tips;
  SocialSdk::Get().showTipFunc.Add([&](const std::string& key) { tips.push_back(key); });
  // In the first round only Anna's list is full. In the second both are, and the player hears
  // about the own list.
  for (const int full : {anna.id, me.id}) {
    server.realm.Do([&] {
      // A new player already has one friend, 90001, so the loop adds one less than the limit. With
      // a limit of 50 it would make 49 guests.
      for (int i = 1; i < server::GameSettings().maxfriendnum(); ++i)
        server::Befriend(server.realm, full, server.accounts.MakeGuest().player);
    });
    SocialSdk::FriendMod().AddFriend(annaId);
    Settle();
  }
  EXPECT_THAT(tips, ElementsAre("other_friend_reach_limit", "friend_reach_limit"));
  EXPECT_FALSE(server::HasAskedForFriendship(server.realm, me.id, anna.id));
}

// It does without the fixture, because the fixture keeps the neighbours quiet.
TEST(SocialNeighboursTest, TheyAskTalkAndInviteByThemselves) {
  engine::Run run;
  LogCapture log;
  Clock& clock = engine::Run::Get<Clock>();
  clock.SetUtc(1'700'000'000);
  server::Server server;
  SecondPlayer player(server, 8);
  // The server gets its update once a minute, not a single one after a jump of 40 minutes.
  for (int minute = 0; minute < 40; ++minute) {
    clock.Sleep(60);
    server.Update();
  }
  const auto heard = [&](const char* event, int type) {
    return std::ranges::count(player.social.Pushes<sdk::TipsComm>(event), type, &sdk::TipsComm::tipstype);
  };
  // Exactly one request and one invitation may come in this time. Only the number of messages has
  // some room, from 2 to 8.
  EXPECT_EQ(heard("friend.notification", sdk::FriendApplicationNotification), 1);
  EXPECT_EQ(heard("group.notification", sdk::MemberBeInvitedToGroupNotification), 1);
  EXPECT_THAT(player.social.Pushes<sdk::MsgData>("im.msg.receive").size(),
              testing::AllOf(testing::Ge(2u), testing::Le(8u)));
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(SocialClientTest, AFriendWhoLeavesIsSeenToBeOffline) {
  Befriend();
  anna.Leave();
  Wait(1);
  EXPECT_EQ(SocialSdk::UserStateMod().GetUserStateData(annaId).stateType, UserStateType::OffLine);
}

TEST_F(SocialClientTest, ANeighbourAcceptsGreetsAndAnswers) {
  SocialSdk::FriendMod().AddFriend("90003");
  Settle();
  // The neighbour takes a moment to decide: the request has arrived, but the consent comes only
  // with a later update of the server.
  EXPECT_FALSE(FriendDB::IsFriend("90003"));
  Wait(5);
  EXPECT_TRUE(FriendDB::IsFriend("90003"));
  social.integration.SendNormalMessage({.content = "Hi!"}, "90003", kSingle);
  Settle();
  Wait(7);
  std::vector<std::string> speakers;
  // Notices in the conversation are left out. What remains is the neighbour's greeting, the
  // player's "Hi!" and the answer to it.
  for (const MsgStruct& message : social.chatHandler.GetHistoryMessageList("90003", kSingle, 10))
    if (message.contentType == sdk::Text) speakers.push_back(message.sendID);
  EXPECT_THAT(speakers, ElementsAre("90003", myId, "90003"));
}

// --- Chat ---

TEST_F(SocialClientTest, WhatACatchUpJumpsOverComesAsHistory) {
  Befriend();
  AnnaSays("before");
  Settle();
  social.convHandler.MarkConversationRead(withAnna);
  Settle();
  me.Leave();
  for (int i = 0; i < 120; ++i) {
    engine::Run::Get<engine::Clock>().Sleep(2);
    AnnaSays(std::to_string(i));
  }
  Enter();
  // Of the 120 missed messages the catch-up brings the last 51, which makes 52 stored with
  // "before". The first page of history adds 50, giving 102, and the second the remaining 19,
  // giving 121. A third call finds nothing more.
  EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_PrivateChat), 51);
  for (const size_t stored : {102, 121, 121}) {
    social.chatHandler.GetHistoryMessageListFromServer(annaId, kSingle);
    Settle();
    EXPECT_EQ(Chat().size(), stored);
  }
  Enter();
  EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_PrivateChat), 0);
}

TEST_F(SocialClientTest, WhatWasMissedComesAndIsUnreadThoughALaterMessageWasFaster) {
  Befriend();
  FoundClan(0);
  // Posts on the server itself, to the friend, the clan and the world channel. It needs the clan
  // founded above, since it takes the first of the player's groups.
  const auto sayEverywhere = [&](const std::string& text) {
    server.realm.Do([&] {
      server::PostToUser(server.realm, anna.id, me.id, text);
      for (const server::Group& group :
           {server::GroupsOf(server.realm, me.id).front(), server::WorldChannel()})
        server::PostToGroup(server.realm, anna.id, group, text);
    });
  };
  sayEverywhere("read");
  Settle();
  for (const LocalConv& talk : ConversationDBUtil::GetAllLocalConversationList())
    social.convHandler.MarkConversationRead(talk.conversationID);
  Settle();
  me.Leave();
  sayEverywhere("missed");
  me.Enter();
  // What the server pushed on entering is thrown away. "later" is then the first thing the client
  // hears, and "missed" has to be fetched although a newer message is already stored.
  me.social.Pushes().clear();
  sayEverywhere("later");
  Settle();
  Enter();
  const std::vector<LocalConv> talks = ConversationDBUtil::GetAllLocalConversationList();
  EXPECT_EQ(talks.size(), 3u) << "a friend, the clan and the world";
  for (const LocalConv& talk : talks) {
    std::vector<std::string> texts;
    for (const LocalChatLog& log : ChatDbUtil::GetLocalChatLog(talk.conversationID, 3, 0))
      texts.push_back(log.content);
    EXPECT_THAT(texts, ElementsAre("read", "missed", "later")) << talk.conversationID;
    // Only "read" was marked as read, so "missed" and "later" count, whichever of them came first.
    EXPECT_EQ(talk.unreadCount, 2) << talk.conversationID;
  }
}

TEST_F(SocialClientTest, WhatOthersSaidBeforeTheOwnMessageIsUnreadWhenItComesLater) {
  Befriend();
  // Sets the send time in relation to the present, in milliseconds, so that the two messages lie a
  // second apart.
  const auto at = [&](sdk::MsgData message, int second) {
    message.set_sendtime(SocialHelper::GetMillionSeconds() + second * 1000);
    return message;
  };
  // The own message has number 2 and is heard first. Number 1 comes after it by a pull and must
  // still count as unread, although the player has written something later.
  client.Hear("im.msg.receive", at(client.Message(me.id, anna.id, 2, "I'm back"), 2));
  sdk::PullMessageBySeqsResp missed;
  *(*missed.mutable_msgs())[withAnna].add_msgs() = at(client.Message(anna.id, me.id, 1, "Are you there?"), 1);
  client.Hear("msg.pull.by.seqs", missed);
  EXPECT_EQ(ConversationDBUtil::GetLocalConversation(withAnna)->unreadCount, 1);
}

TEST_F(SocialClientTest, AfterAWrongClockWasPutRightOnlyNewMessagesAreUnread) {
  constexpr double kYear = 365 * 86400;
  const auto unread = [] { return SocialSdk::RedDot(SocialSdk::RedDotKey_PrivateChat); };
  // `by` may be negative. Both players enter again after the jump.
  const auto setClock = [&](double by) {
    clock.Sleep(by);
    server.Update();
    anna.Enter();
    Enter();
  };
  Befriend();
  setClock(kYear);
  AnnaSays("early");
  Settle();
  social.convHandler.MarkConversationRead(withAnna);
  Settle();

  // This takes the clock back to a minute after the start, so "late" is sent almost a year before
  // "early" by the clock. It must still be unread and stand last, which sorting by send time alone
  // would not give.
  setClock(60 - kYear);
  EXPECT_EQ(unread(), 0);
  AnnaSays("late");
  Settle();
  EXPECT_EQ(unread(), 1);
  EXPECT_EQ(Texts().back(), "late");
  // Entering again must neither lose the unread message nor, further down, bring it back once it
  // has been read.
  Enter();
  EXPECT_EQ(unread(), 1);
  social.convHandler.MarkConversationRead(withAnna);
  Settle();
  Enter();
  EXPECT_EQ(unread(), 0);
}

TEST_F(SocialClientTest, AMessageThatFailsStaysInItsPlaceAndIsDeliveredOnce) {
  Befriend();
  AnnaSays("Tea?");
  Settle();
  // With the connection closed the send fails at once. The message is kept as failed behind
  // "Tea?".
  client.isOpen = false;
  Say("Yes");
  client.isOpen = true;
  EXPECT_THAT(Texts(), ElementsAre("Tea?", "Yes"));
  EXPECT_EQ(Chat().back().status, ChatConst::MsgStatusSendFailed);

  // Lost with the connection.
  social.chatHandler.Resend(Chat().back());
  // The copy is needed because Enter empties the queue. The client never gets an answer to this
  // attempt, so the message counts as failed again after entering.
  const sdk::SendMsgReq again = client.sent.back();
  Enter();
  EXPECT_EQ(Chat().back().status, ChatConst::MsgStatusSendFailed);
  anna.social.Pushes().clear();
  social.chatHandler.Resend(Chat().back());
  // The server now gets the same message twice, from the new attempt and from the lost one. Anna's
  // pushes were cleared before, so exactly one may be there afterwards.
  client.sent.push_back(again);
  Settle();
  EXPECT_EQ(Chat().back().status, ChatConst::MsgStatusSendSuccess);
  EXPECT_EQ(anna.social.Pushes<sdk::MsgData>("im.msg.receive").size(), 1u);

  EXPECT_NE(Say(std::string(10'000, 'x')), 0);
  EXPECT_EQ(Chat().back().status, ChatConst::MsgStatusSendFailed);
  // The deletion also covers the failed message, which the server never accepted. After the next
  // entry only what Anna wrote later may be there.
  social.convHandler.DeleteConversation(withAnna);
  Settle();
  AnnaSays("Still there?");
  Enter();
  EXPECT_THAT(Texts(), ElementsAre("Still there?"));
}

TEST_F(SocialClientTest, QuotesDoNotNestAndARevokedMessageIsGoneForLaterReadersToo) {
  Befriend();
  Say("one");
  // Each message quotes the one before it, and "two" already carries a quote of "one". When
  // "three" quotes "two", that inner quote is dropped, or each answer would drag along the whole
  // chain.
  for (const char* text : {"two", "three"}) {
    const QuoteElem quote{.quoteMessage = std::make_shared<MsgStruct>(Chat().back())};
    social.integration.SendNormalMessage({.content = text, .quoteElem = quote}, annaId, kSingle);
    EXPECT_EQ(Settle(), 0);
  }
  const QuoteElem last = Chat().back().quoteElem.value();
  EXPECT_EQ(last.text, "three");
  EXPECT_EQ(last.quoteMessage->content, "two");
  EXPECT_FALSE(last.quoteMessage->quoteElem);

  const MsgStruct first = Chat().front();
  // A revoke is a message whose content is the client id of its target. Anna names a message that
  // isn't hers, so the server refuses.
  EXPECT_NE(AnnaSays(first.clientMsgID, sdk::Revoke), 0);
  social.integration.RevokeMsg(first, annaId, kSingle);
  EXPECT_EQ(Settle(), 0);
  EXPECT_THAT(Texts(), testing::Not(testing::Contains("one")));
  // With the local messages gone, Enter has to fetch them from the server. There are still three
  // entries, but the text of the revoked one is no longer among them.
  ChatDbUtil::DeleteMessageList(withAnna);
  Enter();
  EXPECT_THAT(Texts(), testing::AllOf(testing::SizeIs(3), testing::Not(testing::Contains("one"))));
}

TEST_F(SocialClientTest, TheNewestMessageStaysDeletedAndARefusedRevokeIsNotListed) {
  Befriend();
  AnnaSays("one");
  Settle();
  // The refused attempt must leave no trace: the last entry is still Anna's message and not a
  // notice about a revoke.
  social.integration.RevokeMsg(Chat().back(), annaId, kSingle);
  EXPECT_NE(Settle(), 0) << "it is Anna's";
  EXPECT_EQ(Chat().back().content, "one");
  Say("two");
  social.integration.DeleteMsg(Chat().back());
  // The first pass looks at the local store, the second at the state after a new entry. The
  // deletion is not settled before, so Enter drops any request still waiting for it, and "two"
  // must stay away all the same.
  for (int entry = 0; entry < 2; ++entry) {
    EXPECT_EQ(Chat().back().content, "one");
    Enter();
  }
}

TEST_F(SocialClientTest, NobodySpeaksInAnothersNameOrReadsAlong) {
  Befriend();
  Say("secret");
  // A user may not send notices, deletions by number or a quote that can't be parsed.
  EXPECT_NE(AnnaSays("", sdk::FriendAddedNotification), 0);
  EXPECT_NE(AnnaSays(R"({"convSeq":1})", Constant::DeleteV3), 0);
  EXPECT_NE(AnnaSays("{", sdk::Quote), 0);
  sdk::MsgData forged = client.Message(me.id, me.id, 7, "I owe Anna a cow");
  // This refusal is in the body of the reply, so errcode is read and not the code of the answer.
  EXPECT_NE(anna.social.Ask("chat.send", forged).As<sdk::MsgDataResp>().errcode(), 0);
  // With Anna's own id in front the client id is accepted. The message still names the player as
  // its sender, but it is stored under Anna's name.
  forged.set_clientmsgid(annaId + "-mine");
  anna.social.Ask("chat.send", forged);
  Settle();
  EXPECT_EQ(Chat().back().sendID, annaId);

  sdk::PullMessageBySeqsReq pull;
  pull.add_seqranges()->set_conversationid(withAnna);
  pull.mutable_seqranges(0)->set_end(9);
  // at() needs an entry for the conversation, so the answer has to contain one even for a reader
  // who gets no messages.
  const auto read = [&](SecondPlayer& reader) {
    return reader.social.Ask("msg.pull.by.seqs", pull)
        .As<sdk::PullMessageBySeqsResp>()
        .msgs()
        .at(withAnna)
        .msgs_size();
  };
  SecondPlayer spy(server);
  // Anna sees "secret" and the message put under her name. The refused ones took no place in the
  // conversation.
  EXPECT_EQ(read(anna), 2);
  EXPECT_EQ(read(spy), 0);
}

TEST_F(SocialClientTest, TheClientItselfLetsNobodyTouchAnothersMessageAndSkipsABrokenOne) {
  Befriend();
  Say("mine");
  const std::string id = Chat().back().clientMsgID;
  sdk::MsgData overwrite = client.Message(anna.id, me.id, 2, "yours");
  overwrite.set_clientmsgid(id);
  sdk::PullMessageBySeqsResp reply;
  // These go straight to the client, past the checks of the server. The first reuses the id of
  // "mine", the next two try to revoke and delete it, and the fourth can't be parsed. None may
  // have an effect, and the broken one must not keep "after" from being stored.
  for (const sdk::MsgData& message :
       {overwrite, client.Message(anna.id, me.id, 3, id, sdk::Revoke),
        client.Message(anna.id, me.id, 4, R"({"convSeq":1})", Constant::DeleteV3),
        client.Message(anna.id, me.id, 5, "{broken", sdk::AtText),
        client.Message(anna.id, me.id, 6, "after")})
    *(*reply.mutable_msgs())[withAnna].add_msgs() = message;
  client.Hear("msg.pull.by.seqs", reply);
  EXPECT_THAT(Texts(), ElementsAre("mine", "after"));

  // The same deletion is obeyed when it comes from the system and not from a user. Number 1 is
  // "mine", so "after" becomes the first message.
  sdk::MsgData byServer = client.Message(anna.id, me.id, 7, R"({"convSeq":1})", Constant::DeleteV3);
  byServer.set_msgfrom(ChatConst::SysMsgType);
  client.Hear("im.msg.receive", byServer);
  EXPECT_EQ(Texts().front(), "after");
}

TEST_F(SocialClientTest, PinAndMuteAreKeptByTheServer) {
  Befriend();
  Say("Hello");
  social.convHandler.MarkConversationPinned(withAnna);
  social.convHandler.MarkConversationRecvMsgOpt(withAnna, ChatConst::ReceiveNotNotifyMessage);
  Settle();
  // Without the local rows, pin and mute can only come back from the server.
  SocialSdk::Db().DeleteAll<LocalConv>();
  Enter();
  AnnaSays("Psst");
  Settle();
  const LocalConv first = ConversationDBUtil::GetAllLocalConversationList().front();
  EXPECT_TRUE(first.isPinned);
  EXPECT_EQ(first.latestMsg, "Psst");
  // A muted conversation still shows its latest message but counts nothing as unread.
  EXPECT_EQ(first.unreadCount, 0);
}

TEST_F(SocialClientTest, ADeletedConversationStaysAwayUntilSomebodyWrites) {
  Befriend();
  AnnaSays("Hello");
  Settle();
  social.convHandler.DeleteConversation(withAnna);
  // Puts the row back locally although nobody has written. The next entry has to remove it again,
  // and only a new message brings the conversation back.
  ConversationDBUtil::InsertOrUpdate(ConversationDBUtil::CreateConv(withAnna, annaId, kSingle));
  social.convHandler.MarkConversationRead(withAnna);  // as when the player looks into it once more
  Settle();
  Enter();
  EXPECT_FALSE(ConversationDBUtil::GetLocalConversation(withAnna));
  AnnaSays("Are you there?");
  Settle();
  EXPECT_TRUE(ConversationDBUtil::GetLocalConversation(withAnna));
}

TEST_F(SocialClientTest, AnotherAccountSeesNothingOfTheFirst) {
  const std::string world = ClanHandler::GetLocalWorldGroup().value().groupID;
  const auto worldChat = [&] {
    return social.chatHandler.GetHistoryMessageList(world, ChatConst::WorldChannelChatType, 999);
  };
  Befriend();
  // One more than is kept: of the messages "0" to "500" the oldest drops out, so the list has 500
  // entries and begins with "1".
  for (int i = 0; i < 501; ++i)
    server.realm.Do(
        [&] { server::PostToGroup(server.realm, anna.id, server::WorldChannel(), std::to_string(i)); });
  AnnaSays("For your eyes only");
  Settle();
  // The list of invitations is shared and not tied to an account, so an entry is put there to see
  // that the change of account clears it.
  GroupDB::GroupInvites().push_back({});
  EXPECT_EQ(worldChat().size(), 500u);
  EXPECT_EQ(worldChat().front().content, "1");

  client.SetUp(7);
  EXPECT_THAT(worldChat(), IsEmpty());
  EXPECT_THAT(FriendDB::GetFriendList(), IsEmpty());
  EXPECT_FALSE(social.group.PopGroupInvites());
  EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_PrivateChat), 0);
  // The text must not be readable in the file as it lies on disk, and the password made from
  // another id must not open it.
  EXPECT_EQ(Files::Read(DB::FileOf(myId)).value().find("your eyes"), std::string::npos);
  EXPECT_THROW(Database(DB::FileOf(myId), DB::PasswordOf("7")), DatabaseError);
}

// --- Groups ---

TEST_F(SocialClientTest, AClanIsFoundedJoinedHandedOverAndLeft) {
  const int gems = server::CountItem(me.player, kDiamondKey);
  const std::string clan = FoundClan(1);
  EXPECT_EQ(server::CountItem(me.player, kDiamondKey), gems) << "it cost the ten";
  // The player is in a clan already, so another one can't be joined.
  social.group.JoinGroup("1", "");
  EXPECT_EQ(Settle(), Constant::PlayerJoinedAnotherGroup);

  // Code 0 means only that the application has arrived. Anna is no member until the leader accepts
  // her.
  EXPECT_EQ(AnnaAsks<sdk::JoinGroupReq>("group.join", clan), 0);
  EXPECT_FALSE(GroupDB::IsGroupMember(clan, annaId));
  // Going to another account and back shows that the red dot is found again on entering and
  // doesn't depend on the push.
  client.SetUp(7);
  Enter();
  EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_ClanMainApplication), 1);
  // An applicant can't accept herself.
  EXPECT_NE(AnnaAsks("group.application.response", clan,
                     sdk::GroupApplicationResponseReq({.fromuserid = annaId, .handleresult = 1})),
            0);

  // Both requests go out in this order, because a role can be given only to somebody who is
  // already a member.
  social.group.AcceptGroupApplication(clan, annaId);
  social.group.SetGroupMemberInfo(clan, annaId, GroupRoleType::GroupManager);
  EXPECT_EQ(Settle(), 0);
  EXPECT_EQ(ClanHandler::GetLocalClan()->memberCount, 2u);
  EXPECT_EQ(ClanHandler::GetMemberRole(annaId), GroupRoleType::GroupManager);
  EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_ClanMainApplication), 0);

  // The same request is used twice. It fails while Anna is a deputy and succeeds once the clan has
  // been handed to her.
  sdk::KickGroupMemberReq kick;
  kick.add_kickeduseridlist(myId);
  EXPECT_NE(AnnaAsks("group.kick.user", clan, kick), 0) << "a deputy doesn't expel the leader";
  // A web address is not accepted as the picture of a clan.
  social.group.SetGroupInfo(sdk::GroupInfoForSet({.groupid = clan, .faceurl = "http://example.org/spy.png"}));
  EXPECT_NE(Settle(), 0);
  // The leader can't simply leave; the clan has to be handed over first.
  social.group.QuitGroup(clan);
  EXPECT_NE(Settle(), 0);

  social.group.TransferGroup(clan, annaId);
  Settle();
  EXPECT_EQ(ClanHandler::GetLocalClan()->ownerUserID, annaId);
  EXPECT_EQ(AnnaAsks("group.kick.user", clan, kick), 0);
  // Being expelled clears the clan on both sides: the client forgets the clan and its members, and
  // the server the player's membership.
  EXPECT_FALSE(ClanHandler::IsInClan());
  EXPECT_EQ(GroupDB::GetGroupMemberCount(clan), 0);
  EXPECT_EQ(server::GetPerson(server.realm, me.id).clan, 0);
  social.integration.SendNormalMessage({.content = "Let me in"}, clan, ChatConst::ClanChatType);
  EXPECT_NE(Settle(), 0);
}

TEST_F(SocialClientTest, NeighboursTakeAnApplicantInAndAllPagesOfMembersAreKept) {
  // With two members to a page, a clan of more than four takes at least three pages, so a client
  // that kept only one of them would fail the count.
  SocialSdk::Get().getGroupReqPerPageCountLimit = [] { return 2; };
  social.group.JoinGroup("3", "May I?");
  Settle();
  EXPECT_FALSE(ClanHandler::IsInClan());
  Wait(10);
  EXPECT_EQ(ClanHandler::GetLocalClan().value().groupName, "Blossom-Society");
  const auto members = int(server::GetGroup(server.realm, "3").members.size());
  EXPECT_GT(members, 4);
  EXPECT_EQ(GroupDB::GetGroupMemberCount("3"), members);

  // This member exists only in the local store. A new pass from the first page has to remove the
  // row, which the equal count shows.
  SocialSdk::Db().InsertItem(LocalGroupMember{"3", "long gone"});
  social.group.SyncGroupMemberPageListByGroupID("3", 1, 2);
  Settle();
  EXPECT_EQ(GroupDB::GetGroupMemberCount("3"), members);

  // The server is told to refuse this one event. If the client took the refusal for an answer
  // without groups, it would drop the clan.
  server.social.refused["group.joined.list"] = Constant::Error_400;
  social.group.SyncGroupJoinedList();
  Settle();
  EXPECT_TRUE(ClanHandler::IsInClan()) << "a refusal is no empty list";
}

TEST_F(SocialClientTest, ATeamIsJoinedByInvitationAndCanBeMuted) {
  sdk::CreateGroupReq create;
  create.mutable_groupinfo()->set_grouptype(int(GroupType::Team));
  const std::string team =
      anna.social.Ask("group.create", create).As<sdk::CreateGroupResp>().groupinfo().groupid();
  // Nobody has invited the player yet, so knowing the id of the team is not enough.
  social.group.AcceptGroupInvite(team, annaId);
  EXPECT_NE(Settle(), 0);

  sdk::InviteUserToGroupReq invite;
  invite.add_inviteduseridlist(myId);
  AnnaAsks("group.invite.users", team, invite);
  // Popping takes the invitation off the list, and value() throws if none has arrived.
  const LocalGroupInvite invitation = social.group.PopGroupInvites().value();
  social.group.AcceptGroupInvite(invitation.groupID, invitation.inviterUserID);
  EXPECT_EQ(Settle(), 0);
  const LocalGroup joined = GroupDB::GetJoinedGroupByType(GroupType::Team).value();

  social.integration.SendShareBattleTeamMessage(joined, team, ChatConst::TeamChatType);
  EXPECT_EQ(Settle(), 0);
  EXPECT_EQ(social.chatHandler.GetHistoryMessageList(team, ChatConst::TeamChatType, 1)
                .at(0)
                .chatCardElem.value()
                .Type(),
            ChatCardType::BattleTeam);
  // The card above was accepted from the same player, so the refusal below comes from the mute and
  // not from a missing membership.
  AnnaAsks("group.mute.switch", team, sdk::GroupSwitchReq({.switch_ = 1}));
  EXPECT_EQ(GroupDB::GetJoinedGroup(team)->muteSwitch, 1);
  social.integration.SendNormalMessage({.content = "But"}, team, ChatConst::TeamChatType);
  EXPECT_NE(Settle(), 0);
}

// --- The store and small tools ---

TEST_F(SocialClientTest, WhatFailsInTheStoreIsNotTakenForDone) {
  DB& db = SocialSdk::Db();
  // Two rows with the same key make the replacement fail halfway. The old list must still be
  // there, so deleting and inserting count as one step.
  EXPECT_THROW(db.ReplaceAll<LocalFriend>({{"1"}, {"1"}}), DatabaseError);
  EXPECT_THAT(FriendDB::GetFriendList(), ElementsAre(LocalFriend{"90001"}));

  // The failed upgrade logs one error, which the destructor of the fixture has to expect.
  errors = 1;
  // The step to 1300 throws, so the stored version has to stay at 1200. Otherwise the step would
  // pass for done.
  DBUpgrade::UpgradeDb(myId, {1300, {{1300, {[] { throw DatabaseError("full"); }}}}});
  EXPECT_EQ(engine::Run::Get<SettingsStore>().GetInt("DBTV_" + myId), 1200);
}

TEST_F(SocialClientTest, KeepsTheFormsThatOthersRelyOn) {
  EXPECT_EQ(DB::PasswordOf("100001"), "6ePKdSv0xSk=");  // by openssl enc -des-cbc
  EXPECT_EQ(FromBase64(SocialSdkVer::InsertVerInHeader(ToBase64(R"({"svc":25})"))),
            R"({"svc":25,"sdk":{"socialSdk":1200}})");
  // For "sg" the type is the number in the middle, so "sg_5_77" gives 5, while "si" gives 1. An id
  // with a part missing or without a number there gives 0 and doesn't throw.
  for (const auto& [id, type] :
       {std::pair{"si_3_20", 1}, {"sg_5_77", 5}, {"sg_5", 0}, {"sg_x_1", 0}, {"", 0}})
    EXPECT_EQ(ChatUtil::GetSessionTypeByConvId(id), type) << id;

  sdk::MsgData data = client.Message(1, 2, 3, "bytes");
  // The adapter must not take over this number or the content: `seq` stays 0 and the content
  // empty, while the number in the conversation and the sender are copied.
  data.set_seq(7);
  const auto message = Transfer::Adapt<MsgStruct>(data);
  EXPECT_EQ(std::tie(message.convSeq, message.sendID, message.seq, message.content),
            std::tuple(3, "1", 0, ""));

  // The frame says 57 and the message inside it 7. The frame's number is the one that is stored.
  social.socialSdkMsgDispatcher.PublishReceiveMsg(
      sdk::GeneralMsgData({.event = "im.msg.receive", .seqid = 57, .data = data.SerializeAsString()}));
  EXPECT_EQ(ChatDbUtil::GetCommonMessage(data.clientmsgid()).value().seq, 57);
}

TEST_F(SocialClientTest, OnlyATranslationThatHasSucceededIsRemembered) {
  sdk::TranslateMsg asked;
  // Keeps a copy of the request, so the test can put a text into it and send it back as the
  // answer.
  SocialSdk::Get().translateReqAction = [&](const sdk::TranslateMsg& request) { asked = request; };
  // The empty result comes first, for the same message. It ends the waiting but must not be
  // stored, so the second round can ask again and succeed.
  for (const std::string result : {"", "Hello"}) {
    social.translate.Translate("1-1", "你好", "en");
    EXPECT_TRUE(social.translate.Translating("1-1"));
    asked.set_text(result);
    SocialSdk::Get().translateRespAction(asked);
    EXPECT_FALSE(social.translate.Translating("1-1"));
    EXPECT_EQ(social.translate.TranslateByCache("1-1") != nullptr, !result.empty());
  }
}

}  // namespace
}  // namespace game
