// What others do, and what the player asks of them, on a line that is slow, cut or refuses.
#include <gtest/gtest.h>

#include "game/orders/OrderHelpModule.h"
#include "game/orders/TradeModule.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "server/features/Market.h"
#include "server/features/Orders.h"
#include "server/neighbours/Habits.h"
#include "tests/game/social/Caller.h"

namespace game {
namespace {

// Both ends run in one process: `test` plays the client by taps and time, while `realm.Do` changes
// what the server holds. Each test starts at home with the client loaded, because SetUp plays
// there first.
class SlowLineTest : public testing::Test, protected Caller {
 protected:
  static constexpr int kHost = 90002, kFriend = 90006;

  SlowLineTest() : Caller(Level{12}) { server::QuietenNeighbours(realm); }
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
  }
  // Performs the request on the server as if this player had sent it. It doesn't pass through the
  // client's connection, so it works while that is cut.
  template <class Request>
  void As(int player, const char* event, const Request& request) {
    realm.Do([&] { test.server.game.Perform(realm.GetPlayer(player), event, request); });
  }
};

TEST_F(SlowLineTest, AVisitThatWasReportedAsFailedLeadsNowhereLater) {
  test.web.faults.delay = 7;
  SetOut(kHost);
  test.Play(2);
  // The faults are lifted while the first visit is still unsettled, so that the second SetOut
  // meets a normal line and shows that the failed one doesn't block it.
  test.web.faults = {};
  test.Play(4);
  EXPECT_FALSE(Visit().IsVisitingFriend());
  SetOut(kHost);
  EXPECT_TRUE(Visit().IsVisitingFriend());
}

TEST_F(SlowLineTest, AGuestSeesWhatTheHostPutsUpAndAsksFor) {
  const auto plane = [&](OrderCommonState state) {
    auto& orders = realm.GetPlayer(kHost).Edit<server::Orders>().all;
    for (auto& [id, order] : orders)
      if (order.type == OrderType::Plane) order.state = state;
  };
  SetOut(kHost);
  // Every plane order is first set to a known state. Otherwise a host who happened to want help
  // already would make the later check pass by itself.
  realm.Do([&] { plane(OrderCommonState::Idle); });
  test.Play(6);
  EXPECT_FALSE(GameManager::OrderHelpModule().IsHelpWanted(OrderType::Plane));

  realm.Do([&] {
    plane(OrderCommonState::RequestedHelp);
    server::Listing& place = server::EditStall(realm, kHost).places.front();
    place.state = server::ListingState::OnSale;
    place.item = kWheat;
    place.count = 3;
    // The price doubles as a mark: the count below looks for exactly one listing at 11 among all
    // that the client knows.
    place.price = 11;
  });
  test.Play(6);
  EXPECT_TRUE(GameManager::OrderHelpModule().IsHelpWanted(OrderType::Plane));
  EXPECT_EQ(
      std::ranges::count(GameManager::TradeModule().GetTradingOtherData(), 11, &TradingOtherData::sellPrice),
      1);
}

TEST_F(SlowLineTest, WhatOthersWroteAndDidWhileTheLineWasCutIsThereAfterIt) {
  // Both numbers are taken before the cut, so whatever was there already drops out of the
  // comparison and only the growth by one counts.
  const size_t posts = GameManager::SocialMessageBoardModule().MsgList().size();
  const int news = GameManager::SocialRecordModule().SocialRedPoint();
  test.critic.Tolerate("");
  test.web.Cut();
  const ws::SendUserMessageReq post(
      {.receiveid = std::to_string(ServerPlayer().id), .content = "Where are you?"});
  // Post and like are made while the client can't hear of them, so it must learn of both by
  // reconnecting.
  As(kFriend, "social.add.message", post);
  As(kFriend, "friend.like", ws::FriendLikeReq({.touserid = post.receiveid()}));
  Tap("ReConnectDialog/confirmButton");
  test.Play(5);
  EXPECT_EQ(GameManager::SocialMessageBoardModule().MsgList().size(), posts + 1);
  EXPECT_EQ(GameManager::SocialRecordModule().SocialRedPoint(), news + 1)
      << "the like: posts have a mark of their own";
}

TEST_F(SlowLineTest, ARefusedPostAndARefusedFollowAreNotShown) {
  SetOut(kHost);
  const auto posts = [] {
    return GameManager::SocialMessageBoardModule().GetVisitMsgOrDefault("90002").size();
  };
  const size_t before = posts();
  for (const char* event : {"social.add.message", "social.follow.action"}) {
    test.server.game.refused[event] = NetWorkErrorCode::StateError;
    test.critic.Expect(event);
  }
  // The post appears at once, before any answer, hence `before + 1`. After the refusal it is
  // withdrawn and its words become the draft.
  GameManager::SocialMessageBoardModule().SendUserMessage("90002", "Hello!");
  EXPECT_EQ(posts(), before + 1);
  GameManager::FriendsDataManager().SendFansChengReq(Visit().visitPersonInfo, FansActionType::Follow);
  test.Play(2);
  EXPECT_EQ(posts(), before);
  EXPECT_EQ(GameManager::SocialMessageBoardModule().Draft("90002"), "Hello!") << "the words aren't lost";
  EXPECT_TRUE(GameManager::FriendsDataManager().PanelDatas(FriendPageType::Following).empty());
}

TEST_F(SlowLineTest, ALikeGivenWhileTheIslandIsAskedForAgainStaysGiven) {
  SetOut(kHost);
  test.critic.Tolerate("");
  test.web.Cut();
  Tap("ReConnectDialog/confirmButton", 0);
  // The delay holds the answers back while the restart is under way. The steps of 0.05 then let
  // the tap on the like button fall close behind the restart event.
  test.web.faults.delay = 1;
  bool isAskedAgain = false;
  const auto restart = Run::Get<GameManager>().onRestartModule.Subscribe([&] { isAskedAgain = true; });
  while (!isAskedAgain) test.Play(0.05);
  Tap("FriendUI/likeBtn");
  test.Play(8);
  EXPECT_FALSE(person.Sees("FriendUI/likeBtn"));
  EXPECT_TRUE(person.Sees("FriendUI/likeCounter"));
}

TEST_F(SlowLineTest, ABrokenSocialLineComesBackByItself) {
  test.critic.Tolerate("");
  // Only the social connection is closed, from the server's end. The friend request comes a second
  // later and must arrive exactly once, neither lost nor sent twice.
  realm.Do([&] { ServerPlayer().social->Close(0); });
  test.Play(1);
  GameManager::FriendsDataManager().AskForFriendship("90002");
  test.Play(6);
  EXPECT_EQ(test.server.social.answered["friend.add"], 1);
}

}  // namespace
}  // namespace game
