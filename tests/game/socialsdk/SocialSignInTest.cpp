// The whole game with its second connection.
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/bridge/SocialTexts.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/social/SocialSdkSettings.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/UserDB.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "tests/TempFolder.h"
#include "tests/TestGame.h"
#include "tests/game/socialsdk/BareClient.h"

namespace game {
namespace {

// The chat and friend calls of the client take ids as text, while PostToUser on the server takes
// the number, so both forms of this id are in use below.
const std::string kGranny = std::to_string(server::kSystemFriend);

// A failed ASSERT leaves only this helper: the test is marked as failed but goes on after the
// call.
void Begin(TestGame& test) {
  test.game.Start();
  ASSERT_TRUE(test.PlayToHome());
  test.Play(1);
}

// The limit of 100 lies above the 60 messages posted below, so a result of 51 or 60 is what the
// store holds and not where the list was cut.
size_t StoredMessages() {
  return SocialController::Instance().chatHandler.GetHistoryMessageList(kGranny, kSingle, 100).size();
}

// Three sessions share one folder. Each has its own scope, so that one game is gone before the
// next opens the same files.
TEST(SocialSignInTest, APlayerReturnsToTheirMessagesAndADamagedStoreRefills) {
  const TempFolder folder;
  std::string store;
  {
    TestGame test(folder);
    test.SignUp();
    Begin(test);
    const std::string me = SocialSdkSettings::GetSelfUserId();
    EXPECT_EQ(UserDB::GetSelfUserInfo().value().faceURL, "0");
    EXPECT_EQ(UserDB::GetUserInfo(FriendDB::GetFriendList().at(0).friendUserID).nickname, "Granny Maple");
    EXPECT_EQ(test.game.GameConfigResp().gameconfig().internaluserid(0), server::kSystemFriend);
    EXPECT_TRUE(ClanHandler::GetLocalWorldGroup());

    // The file depends on the user's id, which is known only after signing in. The last session
    // needs the path before it signs in.
    store = DB::FileOf(me);
    server::Realm& realm = test.server.realm;
    for (int i = 0; i < 60; ++i)
      realm.Do([&] { server::PostToUser(realm, server::kSystemFriend, std::stoi(me), "Tea?"); });
  }
  {
    TestGame test(folder);
    Begin(test);
    // Signing in brings 51 messages, fewer than the 60 there are after the history is asked for
    // below. Each of the 51 counts as unread.
    EXPECT_EQ(StoredMessages(), 51u);
    EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_PrivateChat), 51);
    // The answer comes while the game plays on, so the messages can be counted only after the next
    // Play.
    SocialController::Instance().chatHandler.GetHistoryMessageListFromServer(kGranny, kSingle);
    test.Play(1);
    EXPECT_EQ(StoredMessages(), 60u);
  }
  {
    TestGame test(folder);
    // The damage is done between making the game and starting it, so the sign-in meets a file that
    // SQLite can't read as a database.
    Files::Write(store, std::string(4096, '?'));
    test.critic.Expect("[SQLite]");
    Begin(test);
    EXPECT_TRUE(FriendDB::IsFriend(kGranny));
    EXPECT_EQ(StoredMessages(), 51u);
    // The same 51 messages are back, but this time they don't count as unread.
    EXPECT_EQ(SocialSdk::RedDot(SocialSdk::RedDotKey_PrivateChat), 0);
  }
}

TEST(SocialSignInTest, WhoListensHearsEachMessageOnceAfterAReconnect) {
  TestGame test;
  test.SignUp();
  Begin(test);
  std::vector<std::string> heard;
  // The list is declared before the subscription and so outlives it, as the callback holds a
  // reference to it.
  const Subscription listening = SocialController::Instance().chatNotify.listener.onRecvNewMessage.Subscribe(
      [&](const MsgStruct& message) {
        heard.push_back(SocialSdk::Get().localization->GetContentText(message));
      });
  // This connects a second time with the same id and token, while the listener from before stays.
  // Were it called once for each connection, the message would be heard twice.
  test.game.Connect(SocialSdkSettings::GetSelfUserId(), SocialSdkSettings::GetSelfUserToken(), true);
  test.Play(1);
  // The text looks like markup and has to arrive letter for letter.
  SocialController::Instance().integration.SendNormalMessage({.content = "<b>1 < 2</b>"}, kGranny, kSingle);
  test.Play(1);
  EXPECT_THAT(heard, testing::ElementsAre("<b>1 < 2</b>"));

  // This message carries no text: the sentence comes from its type and the name from the sender's
  // id.
  EXPECT_EQ(ChatViewExt::GetContentText({.sendID = kGranny, .contentType = sdk::Revoke}).Str(),
            "Granny Maple took a message back.");
  EXPECT_EQ(SocialSdk::Get().getLanguageNameFunc("de"), "Deutsch");
  // Zero parts are left out: 3659 is one hour and 59 seconds, which makes no full minute, while
  // 3660 is one hour and one minute. 90000 is 86400 + 3600. A time in the future reads as just
  // now. Only the first pair names its type, and the others take it from there.
  for (const auto& [seconds, text] : {std::pair{-4000, "Just now"},
                                      {59, "Just now"},
                                      {3599, "59m ago"},
                                      {3659, "1h ago"},
                                      {3660, "1h 1m ago"},
                                      {90000, "1d 1h ago"}})
    EXPECT_EQ(SocialSdkViewUtils::GetIntervalByStamp(seconds).Str(), text);
}

}  // namespace
}  // namespace game
