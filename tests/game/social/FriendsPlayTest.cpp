// A player among friends, by taps.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "engine/core/Phrase.h"
#include "engine/platform/Window.h"
#include "engine/ui/Box.h"
#include "engine/ui/Gradient.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/AchievementsDataManager.h"
#include "game/guild/GuildModule.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/Friendship.h"
#include "game/rules/ItemIds.h"
#include "game/rules/OrderStates.h"
#include "game/rules/Pace.h"
#include "game/rules/SocialRules.h"
#include "game/scene/Selectable.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/MailModule.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialSdkSettings.h"
#include "game/social/feed/SocialNotifyPanel.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/users/User.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskSources.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/Realm.h"
#include "server/features/Achievements.h"
#include "server/features/Feed.h"
#include "server/features/Gifts.h"
#include "server/features/Items.h"
#include "server/features/Orders.h"
#include "server/features/Rewards.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"
#include "tests/game/social/AmongFriends.h"

namespace game {
namespace {

using FriendsPlayTest = AmongFriends;

// Plays a farm among friends by taps and compares what the windows show with what the server
// holds. A test usually prepares its case with OnServer, which also plays on for a second so that
// the client can hear of the change, then opens windows with Tap and reads them through person.
// Refusals are planted in test.server and delays in test.web.faults, and they are cleared where
// later steps need ordinary answers. Where somebody else has to act by themselves, a SecondPlayer
// sends requests to the same server. The tests at the end build their farms differently, for a
// restart from the same folder and for a newcomer without a name.
TEST_F(FriendsPlayTest, StrangersKeepTheirPlacesWhenOneIsAsked) {
  Tap("friendBtn");
  Tap("FriendDialog/tabs/2");
  ASSERT_TRUE(person.WaitFor("strangers/rows/1"));
  const auto names = [&] {
    return std::pair(person.Read("strangers/rows/0/nameText"), person.Read("strangers/rows/1/nameText"));
  };
  const auto before = names();
  Tap("strangers/rows/0/addBtn");
  EXPECT_EQ(names(), before);
  EXPECT_FALSE(person.Find("strangers/rows/0/addBtn")->Get<Button>()->interactable);
}

TEST_F(FriendsPlayTest, TheNamelessChooseANameBeforeAnybodyHearsFromThem) {
  // "Player_" followed by the player's own id counts as having no name yet, so the tap on addBtn
  // has to bring up the window for a name instead of sending a request.
  SocialSdk::UserMod().ModifyUserName("Player_" + Run::Get<GameManager>().MyUserId());
  test.Play(1);
  Tap("friendBtn");
  Tap("FriendDialog/tabs/2");
  Tap("strangers/rows/0/addBtn");
  // This is a reference to the server's counter, so the same variable reads 0 while the window is
  // open and 1 after the name is given. The request that was held back goes out without a second
  // tap on addBtn.
  int& asked = test.server.social.answered["friend.add"];
  EXPECT_EQ(asked, 0);
  ASSERT_TRUE(person.Type("SetNameDialog/inputField", "Ada"));
  Tap("SetNameDialog/sureButton");
  EXPECT_EQ(asked, 1);
  EXPECT_FALSE(person.Find("strangers/rows/0/addBtn")->Get<Button>()->interactable);
}

TEST_F(FriendsPlayTest, StrangersAreShownWithTheLevelThatTheyHaveByNow) {
  const SecondPlayer anna{test.server, 12};  // whoever plays just now is the first to be recommended
  // Anna has come after the farm was loaded, so the recommendations are fetched again before the
  // page is opened.
  FriendsDataManager::GetFriendRecommendList();
  test.Play(1);
  // The window is closed again after reading, so that the second call opens it anew and can't read
  // a row that was filled for the first.
  const auto seen = [&] {
    Tap("friendBtn");
    Tap("FriendDialog/tabs/2");
    const std::string level = person.Read("strangers/rows/0/levelText");
    Back();
    return level;
  };
  EXPECT_THAT(seen(), testing::HasSubstr("12"));
  // Giving kLevelKey adds levels to those she has: 12 and 3 make 15.
  OnServer([&](server::Player&) { server::GiveItems(realm.GetPlayer(anna.id), {{kLevelKey, 3}}); });
  EXPECT_THAT(seen(), testing::HasSubstr("15"));
}

// Here nothing calls GetFriendRecommendList, so opening the page has to be enough to find somebody
// who came after the farm was loaded.
TEST_F(FriendsPlayTest, AFriendWhoHasComeSinceIsTheFirstToBeFound) {
  const SecondPlayer anna{test.server, 12};
  Tap("friendBtn");
  Tap("FriendDialog/tabs/2");
  EXPECT_EQ(person.Read("strangers/rows/0/nameText"), server::GetPerson(realm, anna.id).name);
}

TEST_F(FriendsPlayTest, WhoeverHasAskedThePlayerIsAFriendAsSoonAsThePlayerAsksThem) {
  // The baker's request lies with the player already. The player's own request then meets it, and
  // the two are friends without another answer.
  OnServer([&](server::Player& me) { server::AskForFriendship(realm, kBaker, me.id); });
  std::vector<std::string> said;
  // Each tip from here on is collected, not just the last one. The comparison below therefore also
  // fails if a second message is shown beside the one about the new friend.
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { said.push_back(tip.Message.Str()); });
  Tap("friendBtn");
  Tap("FriendDialog/tabs/2");
  ASSERT_TRUE(person.Type("strangers/inputField", std::to_string(kBaker)));
  Tap("strangers/searchBtn");
  Tap("strangers/rows/0/addBtn");
  EXPECT_EQ(said, std::vector({LanguageHelper::Text("agree_friend_tips").Str()}));
  EXPECT_TRUE(person.Sees("strangers/rows/0/visitBtn"));
  EXPECT_FALSE(person.Sees("strangers/rows/0/addBtn")) << "there is nothing to wait for";
}

// Else the player might send them a present, which the server refuses.
TEST_F(FriendsPlayTest, WhoeverIsAFriendNoLongerLeavesTheListAtOnceUnlessThatIsRefused) {
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kBaker); });
  const auto isListed = [] { return GameManager::FriendsDataManager().IsFriendById(std::to_string(kBaker)); };
  ASSERT_TRUE(isListed());
  // The answer takes 2 seconds, which leaves a time in which the client has asked but doesn't know
  // the outcome. The friend must be gone from the list during that time, and must be back once the
  // refusal has arrived, for which 5 seconds are enough.
  test.web.faults.delay = 2;
  test.server.social.refused["friend.delete"] = Constant::Error_1009;
  GameManager::FriendsDataManager().DeleteFriend(std::to_string(kBaker));
  EXPECT_FALSE(isListed());
  test.Play(5);
  EXPECT_TRUE(isListed());
  test.server.social.refused.clear();
  GameManager::FriendsDataManager().DeleteFriend(std::to_string(kBaker));
  // Looks 50 times, 0.1 seconds apart, which covers 5 seconds and so the moment when the answer
  // comes after 2. The first look is taken before any time has passed. A friend who came back for
  // a single step would be caught.
  for (int i = 0; i < 50; ++i, test.Play(0.1)) ASSERT_FALSE(isListed()) << "not even for a moment";
}

TEST_F(FriendsPlayTest, MakesFriendsAndGivesAGift) {
  OnServer([&](server::Player& me) { server::AskForFriendship(realm, kBaker, me.id); });
  EXPECT_TRUE(GameManager::FriendsDataManager().redPoint);
  Tap("friendBtn");
  Tap("FriendDialog/tabs/3");
  Look("friends-requests");
  test.server.social.refused["friend.response"] = Constant::OtherFriendReachLimit;
  Tap("requests/rows/0/agreeBtn");
  EXPECT_TRUE(person.Sees("requests/rows/0/agreeBtn")) << "they may have room later";
  // The same tap is repeated without the refusal, which shows that the row was still usable after
  // the first attempt.
  test.server.social.refused.clear();
  Tap("requests/rows/0/agreeBtn");
  EXPECT_FALSE(GameManager::FriendsDataManager().redPoint);

  Tap("FriendDialog/tabs/2");
  Look("friends-find");
  // An answer takes 0.5 seconds, but the second search starts 0.1 seconds after the first, so both
  // are under way together. The row that is tapped below has to belong to the later search, for
  // kCaptain, and not to the one for kCaptain + 1.
  test.web.faults.delay = 0.5;
  for (const int searched : {kCaptain + 1, kCaptain}) {
    person.Find("strangers/inputField")->Get<InputField>()->Set(std::to_string(searched));
    Tap("strangers/searchBtn", 0.1);
  }
  test.web.faults = {};
  test.Play(3);
  Tap("strangers/rows/0/addBtn");
  // The captain accepts in their own time, so the test waits for the friendship, for up to 60
  // seconds, instead of playing a fixed while. "90002" is kCaptain.
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::FriendsDataManager().IsFriendById("90002"); }, 60));

  Tap("FriendDialog/tabs/0");
  // Granny Maple holds row 0 although other friends are there. That is why the tests here look for
  // the friends they have made from row 1 on.
  EXPECT_EQ(person.Read("friends/rows/0/nameText"), "Granny Maple");
  for (const std::string row : {"friends/rows/0/", "friends/rows/1/"})
    EXPECT_TRUE(person.Sees(row + "visitBtn"));
  // Read before the present is sent. The friendship starts without points, so afterwards the
  // number in the row, with a plus before it, has to be just what was promised here.
  const std::string gain = person.Read("friends/rows/1/giftGain");
  Tap("friends/rows/1/giftSendBtn");
  EXPECT_EQ(person.Read("friends/sendGiftContText"), "4");
  EXPECT_EQ("+" + person.Read("friends/rows/1/intimacyNumber"), gain);
  EXPECT_FALSE(person.Sees("friends/rows/1/giftSendBtn"));
  Tap("friends/sortBtn");
  Look("friends-list");
  Tap("FriendSortBubble/intimacyBut");

  // Refuse also tells the critic to expect the refusal, which would otherwise count against the
  // test. A present that was refused must cost nothing: the button is there again and the count is
  // still 4.
  Refuse("friend.gift.send");
  Tap("friends/rows/2/giftSendBtn");
  EXPECT_TRUE(person.Sees("friends/rows/2/giftSendBtn"));
  EXPECT_EQ(person.Read("friends/sendGiftContText"), "4");

  person.TapAt(Box::Of(person.Find("friends/rows/1/avatarIcon"))->OnScreen().Center());
  test.Play(1);
  Tap("VisitUserHomeDialog/followBtn");
  Look("friends-profile");
  Tap("VisitUserHomeDialog/intimacyBtn");
  EXPECT_THAT(person.Read("deeds/0/messageContent"), testing::MatchesRegex("You sent .+ ×[0-9]+.*"));
  // Looks for a deed by its name in the first six places, so the test doesn't depend on their
  // order. A name that isn't found throws: returning false would let the checks for deeds that are
  // not ticked pass with a misspelt name.
  const auto isTicked = [&](const std::string& deed) {
    for (const std::string place : {"0", "1", "2", "3", "4", "5"})
      if (person.Read("todayDeeds/" + place + "/deedName") == deed)
        return person.Sees("todayDeeds/" + place + "/tick");
    throw std::runtime_error("nobody speaks of that: " + deed);
  };
  EXPECT_TRUE(isTicked("Give present"));
  for (const char* left : {"Visit", "Like", "No order waits"}) EXPECT_FALSE(isTicked(left)) << left;
  Look("friends-intimacy");
  Back();
  Tap("FriendDialog/tabs/5");
  EXPECT_TRUE(person.Sees("following/rows/0/unFollowBtn"));
  Look("friends-following");

  ASSERT_TRUE(test.PlayUntil([] { return !GameManager::SendGiftModule().GiftInfos().empty(); }, 125))
      << "a gift in return";
  Tap("FriendDialog/tabs/6");
  Look("friends-news");
  // Opening the page of news counts as reading it, so no mark may be left.
  EXPECT_EQ(GameManager::SocialRecordModule().SocialRedPoint(), 0);
  EXPECT_EQ(Differences(), "");
}

TEST_F(FriendsPlayTest, AnOpenListShowsWhoAsksForHelpByNowAndMovesNobody) {
  OnServer([&](server::Player& me) {
    for (const int id : {kCaptain, kBaker}) {
      server::Befriend(realm, id, me.id);
      // With each order idle, neither friend asks for help at first, so a marker that appears
      // later can only come from the change made below.
      for (auto& [number, order] : realm.GetPlayer(id).Edit<server::Orders>().all)
        order.state = OrderCommonState::Idle;
    }
  });
  Tap("friendBtn");
  EXPECT_FALSE(person.Sees("friends/rows/2/helpMarker"));
  const std::string last = person.Read("friends/rows/2/nameText");
  // Which of the two stands last isn't fixed, so it is found out by name. The steps below then
  // pick their friend through isCaptain.
  const bool isCaptain =
      last == GameManager::FriendsDataManager().GetNameByFriendId(std::to_string(kCaptain));
  // Whoever stands last asks for help. That would move them up if the list were sorted again, so
  // this is the case in which an open list could shift its rows.
  OnServer([&](server::Player&) {
    realm.GetPlayer(isCaptain ? kCaptain : kBaker).Edit<server::Orders>().all.begin()->second.state =
        OrderCommonState::RequestedHelp;
  });
  test.Play(12);
  EXPECT_EQ(person.Read("friends/rows/2/nameText"), last);
  EXPECT_TRUE(person.Sees("friends/rows/2/helpMarker"));
  Back();
  Tap("friendBtn");
  EXPECT_EQ(person.Read("friends/rows/1/nameText"), last) << "each opening sorts the list anew";
  Back();
  OnServer([&](server::Player&) {
    // Swaps the parts. If the captain was last, isCaptain is true, so the baker now asks (true ==
    // true) and the captain is idle (true == false). If the baker was last, it is the other way
    // round.
    for (const int id : {kCaptain, kBaker})
      for (auto& [number, order] : realm.GetPlayer(id).Edit<server::Orders>().all)
        order.state = isCaptain == (id == kBaker) ? OrderCommonState::RequestedHelp : OrderCommonState::Idle;
  });
  test.web.faults.delay = 0.3;
  std::set<std::string> first;
  // person.Tap is used directly, since the fixture's Tap plays on for a while and the first
  // moments of the window would be missed.
  ASSERT_TRUE(person.Tap("friendBtn"));
  // 20 steps of 0.05 seconds make one second, which covers the time before and after the answer
  // that is held up for 0.3. The name in row 1 is noted at each step, so a list that was shown in
  // its old order and then sorted would leave two names in the set.
  for (int time = 0; time < 20; ++time) {
    test.Play(0.05);
    if (person.Sees("friends/rows/1")) first.insert(person.Read("friends/rows/1/nameText"));
  }
  EXPECT_EQ(first.size(), 1u) << "rows have moved under the finger";
  EXPECT_FALSE(first.contains(last)) << "it was sorted by what is long over";
  test.web.faults = {};
  Tap("friends/rows/1/helpMarker", 4);
  EXPECT_TRUE(Visit().IsVisitingFriend());
  EXPECT_TRUE(person.WaitFor("PlaneDialog", 5)) << "the plane leads to where help is wanted";
}

TEST_F(FriendsPlayTest, TheClosestFriendStandsFirst) {
  constexpr int kOthers[] = {90003, kBaker, kCaptain};
  int points = 0;
  for (const int closest : kOthers) {
    // The bar rises with each round: the first friend needs at least 10 points, the second 20 and
    // the third 30. The lead therefore passes from one to the next, and no fixed order of the list
    // could pass all three rounds.
    points += 10;
    OnServer([&](server::Player& me) {
      for (const int id : kOthers) {
        server::Befriend(realm, id, me.id);
        // A friend who asks for help is sorted to the front, which would hide the order by points,
        // so the orders are made idle.
        for (auto& [number, order] : realm.GetPlayer(id).Edit<server::Orders>().all)
          order.state = OrderCommonState::Idle;
      }
      // Dates one present now and each further one a day earlier, until the server counts enough
      // points for this friend.
      for (int day = 0; server::IntimacyOf(realm, me.id, closest) < points; ++day)
        server::Notify(me, closest, SocialNotifyType::SendGift, {}, server::Now() - day * server::kDay);
    });
    Tap("friendBtn");
    EXPECT_EQ(person.Read("friends/rows/1/nameText"), server::GetPerson(realm, closest).name);
    Back();
  }
}

TEST_F(FriendsPlayTest, AHeartThatFillsIsCelebratedWhoeverFillsIt) {
  const auto growTo = [&](int points) {
    OnServer([&](server::Player& me) {
      for (int day = 0; server::IntimacyOf(realm, me.id, kBaker) < points; ++day)
        server::Notify(me, kBaker, SocialNotifyType::VisitFarm, {}, server::Now() - day * server::kDay);
    });
  };
  // Asks first whether a tip is on the screen, and reads its text only then.
  const auto isCelebrated = [&] {
    return person.Sees("TipManager/textDescrip") &&
           person.Read("TipManager/textDescrip").find("are closer now") != std::string::npos;
  };
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kBaker); });
  // At least 12 points fill no heart, while at least 15 do. The two calls stand on either side of
  // that step.
  growTo(12);
  EXPECT_FALSE(isCelebrated());
  growTo(15);
  EXPECT_TRUE(isCelebrated()) << "by the friend";
  Look("friends-closer");
  // Brings the friendship so far that a single present from the player fills the next heart. The 8
  // seconds let earlier tips pass, so that the last check can't take an old celebration for a new
  // one.
  growTo(46);
  test.Play(8);
  EXPECT_FALSE(isCelebrated());
  Tap("friendBtn");
  Tap("friends/rows/1/giftSendBtn", 1);
  EXPECT_TRUE(isCelebrated()) << "by the player";
  constexpr int kSwing = 55105;
  const std::string baker = server::GetPerson(realm, kBaker).name;
  EXPECT_EQ(ItemInfo::GetItemInfoByUnitId(kSwing).description.Str(),
            "Your friendship with " + baker + " has brought you this.");
}

TEST_F(FriendsPlayTest, ADeedIsToldWithWhatItHasBroughtThoughNewsOfOthersComeFirst) {
  const std::string baker = std::to_string(kBaker);
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kBaker); });
  // This question about somebody else goes out before the like, so its answer may come first. The
  // message about the baker has to wait for the baker's points: if it took the first news of any
  // friend for its own, the +3 would be missing.
  GameManager::FriendsDataManager().QueryUserInfosForType({std::to_string(kCaptain)},
                                                          QueryUserInfoType::friendInfo);
  FriendsDataManager::FriendLike(baker);
  Intimacy::TellDeed(baker, "You like it here.");
  test.Play(0.7);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "You like it here. Your friendship: +3");
}

TEST_F(FriendsPlayTest, AfterMidnightAFriendMayGetAGiftAgain) {
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kBaker); });
  Tap("friendBtn");
  Tap("friends/rows/1/giftSendBtn");
  EXPECT_FALSE(person.Sees("friends/rows/1/giftSendBtn"));
  // Moves the clock to one second past the end of the server's day. With 600 seconds left, for
  // example, it steps by 601. The window stays open meanwhile, so the button has to come back
  // without the list being opened again.
  test.clock.Step(double(server::kDays.End(server::kDays.Current()) - server::Now() + 1));
  test.Play(3);
  EXPECT_TRUE(person.Sees("friends/rows/1/giftSendBtn"));
}

TEST_F(FriendsPlayTest, TheClanHasAPageForAsLongAsThePlayerIsInOne) {
  OnServer([&](server::Player& me) {
    server::Group clan = *server::FindGroup(realm, 1);
    server::Admit(realm, clan, me.id);
  });
  Tap("friendBtn");
  EXPECT_TRUE(person.Sees("tabs/1/guildAvatarBox"));
  Tap("FriendDialog/tabs/1");
  Look("friends-clan");
  // Index 1 here is row 1 of the clan's page, so this is the member whom the taps below concern.
  const FriendItemData member =
      GameManager::FriendsDataManager().PanelDatas(FriendPageType::GuildFriend).at(1).ItemData;
  EXPECT_GT(GameManager::FriendsDataManager().GetUserInfoEx(member.FriendID).helptimes(), 0);

  // Makes sure that the member isn't a friend as well. Otherwise the present below wouldn't show
  // that being in the same clan is enough.
  ASSERT_FALSE(GameManager::FriendsDataManager().IsFriendById(member.FriendID));
  Tap("clan/rows/1/giftSendBtn");
  EXPECT_EQ(person.Read("clan/sendGiftContText"), "4");
  EXPECT_FALSE(person.Sees("clan/rows/1/giftSendBtn"));

  Tap("clan/rows/1/rowBtn");
  EXPECT_TRUE(person.Sees("card/guildAvatarBox"));
  // For a member who is neither a friend nor followed there is no moreBtn. Following brings it,
  // and its list then offers to undo that.
  EXPECT_FALSE(person.Sees("VisitUserHomeDialog/moreBtn"));
  Tap("VisitUserHomeDialog/followBtn");
  Tap("VisitUserHomeDialog/moreBtn");
  Look("friends-profile-more");
  person.TapAt({20, 500});  // beside the profile
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("VisitUserHomeDialog/moreList"));
  Tap("VisitUserHomeDialog/moreBtn");
  Tap("moreList/unFollowBtn");
  EXPECT_FALSE(GameManager::FriendsDataManager().IsFollowerById(member.FriendID));
  Back();

  // The clan's page is still open behind the profile that was just closed. Once the player leaves
  // the clan, that page has to go and the page of friends has to take its place.
  SocialController::Instance().group.QuitGroup("1");
  test.Play(1);
  EXPECT_FALSE(person.Sees("FriendDialog/clan"));
  EXPECT_TRUE(person.Sees("FriendDialog/friends"));
}

TEST_F(FriendsPlayTest, RenamesThemselves) {
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
  Tap("UserHomeDialog/nameBtn");
  const std::string old = person.Read("card/nameText");
  test.critic.Tolerate("nickname");
  // Being a set, this keeps equal messages once. Its size is 2 only if the blank name and the name
  // that is taken are explained in different words. Each refused name also has to stay in the
  // field, while the card keeps the old one.
  std::set<std::string> problems;
  for (const std::string name : {"   ", "Hazel"}) {
    person.Find("SetNameDialog/inputField")->Get<InputField>()->Set(name);
    Tap("SetNameDialog/sureButton");
    EXPECT_EQ(person.Read("card/nameText"), old);
    EXPECT_EQ(person.Find("SetNameDialog/inputField")->Get<InputField>()->text, name);
    problems.insert(person.Read("SetNameDialog/problem"));
    Look("profile-name");
  }
  EXPECT_EQ(problems.size(), 2u) << "nobody may use the one, and somebody has the other";

  person.Find("SetNameDialog/inputField")->Get<InputField>()->Set("Ada Lee-2.0");
  Tap("SetNameDialog/sureButton");
  EXPECT_FALSE(person.Sees("SetNameDialog"));
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "Nice to meet you, Ada Lee-2.0!");
  EXPECT_EQ(ServerPlayer().Get<server::Profile>().name, "Ada Lee-2.0");
  EXPECT_EQ(person.Find("card/nameText")->Get<Text>()->text, Phrase("Ada Lee-2.0"));
  const std::string me = std::to_string(ServerPlayer().id);
  EXPECT_EQ(GameManager::FriendsDataManager().GetNameByFriendId(me), "Ada Lee-2.0") << "for every list";

  // The progress is written straight into the client's own data, and RefreshMedalPanel tells the
  // open card to show it. The server isn't involved.
  ws::MedalInfoV2& medal = GameManager::AchievementsDataManager().medals.MedalDataDic[1];
  medal.set_medalid(1);
  medal.set_medalprogress(600);
  Publish(RefreshMedalPanel());
  Look("profile-own");
  Tap("card/medals/0/medalBtn");
  EXPECT_TRUE(person.Sees("MedalInfoDialog/completeObj"));
  // The window opens on a stage that is completed. The arrow leads on to the next one, of which
  // 600 out of 2000 are done.
  Tap("MedalInfoDialog/addArrow");
  EXPECT_EQ(person.Read("MedalInfoDialog/medalProgressText"), "600/2000");
  Look("profile-medal");
  Back();
  Tap("UserHomeDialog/avatarBtn");
  Look("profile-faces");
  Back();

  person.Find("UserHomeDialog")->Get<UserHomeDialog>()->RefreshExperiencePanelInfo();
  Look("profile-experience");
  Tap("experienceItems/0/medalBtn");
  EXPECT_TRUE(person.Sees("SwitchMedalDialog"));
}

TEST_F(FriendsPlayTest, TheProfileOfWhoeverHoldsThePassHasAGoldenNameAndAllMedals) {
  // The golden name is recognised by a Gradient on its text, which an ordinary name doesn't have.
  const auto isGolden = [&] { return person.Find("card/nameText")->Get<Gradient>() != nullptr; };
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
  test.Play(1);
  EXPECT_FALSE(isGolden());
  // The profile is closed before the pass is given and opened again after it, so this checks what
  // a newly opened profile shows and not whether an open one changes.
  Back();
  OnServer([](server::Player& me) { server::GiveReward(me, kGoldenPassKey, 1); });
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
  test.Play(1);
  EXPECT_TRUE(isGolden());

  // An empty set of data is a player who has won nothing. The first place for a medal has to be
  // filled even so.
  person.Find("card")->Get<ProfileCard>()->ShowPlayer({});
  test.Play(0.1);
  EXPECT_TRUE(person.Sees("card/medals/0/medalIcon")) << "there is one to be won";
}

TEST_F(FriendsPlayTest, AnAchievementThatIsAskedForHeadsTheList) {
  const auto all = GameManager::AchievementsDataManager().GetSortedAchievementInfoList();
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement, all[2].first);
  // Index 2 of the sorted list is also row 2 in the window. The list must have been moved on so
  // that row 1 is just out of sight and the wanted row is the first to be seen.
  test.Play(1);
  EXPECT_FALSE(person.Sees("achievementItems/1"));
  EXPECT_TRUE(person.Sees("achievementItems/2"));
}

TEST_F(FriendsPlayTest, BadgesLeadToTheAchievementsThatWaitAndOneTapClaimsThemAll) {
  AchievementsDataManager& achievements = GameManager::AchievementsDataManager();
  OnServer([](server::Player& me) {
    // Counts this high complete many achievements at once, so that several claims are waiting.
    for (int medal = 1; medal < 100; ++medal) me.Edit<server::Achievements>().counts[medal] = 1'000'000;
  });
  // The counts were edited directly on the server, so the client asks for them before the badges
  // are looked at.
  achievements.GetMedalInfo();
  test.Play(2);
  EXPECT_TRUE(person.Sees("PlayerUI/settingBtn/redPoint/redCount"));
  Tap("PlayerUI/settingBtn");
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("SettingBubble/profilePoint/redCount"));
  Tap("SettingBubble/userInfoBtn");
  test.Play(1);
  EXPECT_TRUE(person.Sees("UserHomeDialog/achievementPoint/redCount"));
  person.TapAt(Box::Of(person.Find("UserHomeDialog/achievementPoint"))->OnScreen().Center());
  test.Play(1);
  // With no more than one claim waiting, the single tap below would prove nothing, so the test
  // stops here unless there are more than 5.
  ASSERT_GT(achievements.GetRedPointNum(), 5);
  // The badge may have opened the list further down, so it is moved to its start, where row 0 can
  // be tapped.
  person.Find("achievementItems")->Get<ListView>()->SetOffset(Vec2(0));
  test.Play(0.5);
  Tap("achievementItems/0/claimButton");
  test.Play(2);
  EXPECT_EQ(achievements.GetRedPointNum(), 0);
  // The client adds up the rewards of many claims from one tap. Comparing its diamonds with the
  // server's shows that none was left out or counted twice.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kDiamondKey),
            server::CountItem(ServerPlayer(), kDiamondKey));
}

TEST_F(FriendsPlayTest, WhatAFriendDoesIsToldAtOnce) {
  SecondPlayer anna(test.server, 5);
  const std::string me = std::to_string(ServerPlayer().id);
  OnServer([&](server::Player& player) {
    server::Befriend(realm, anna.id, player.id);
    server::Befriend(realm, player.id, anna.id);
  });
  // The request is an argument, so Anna's deed has been answered before the body starts to wait
  // for the tip. Its code is checked first, since a deed that was refused could never be told.
  const auto expect = [&](const char* tip, const Heard& done) {
    EXPECT_EQ(done.code, 0) << done.error;
    const auto isTold = [&] {
      return person.Sees("productHelp") &&
             person.Read("productHelp/fromUserTip") == LanguageHelper::Text(tip).Str();
    };
    EXPECT_TRUE(test.PlayUntil(isTold, 15)) << tip;  // others may come before
    Look(tip);
    // Waits until the tip has gone, so that the next call doesn't meet the one that was just seen.
    EXPECT_TRUE(test.PlayUntil([&] { return !person.Sees("productHelp"); }, 25));
  };
  expect("Received_gift_from",
         anna.game.Ask("friend.gift.send", ws::FriendSendGiftReq({.friendid = ServerPlayer().id})));
  expect("Received_post_from",
         anna.game.Ask("social.add.message", ws::SendUserMessageReq({.receiveid = me, .content = "Hello!"})));
}

TEST_F(FriendsPlayTest, NewsIsInTheOrderOfTimeAndSaysTheSameOnce) {
  using enum SocialNotifyType;
  const int64_t now = server::Now();
  OnServer([&](server::Player& me) {
    for (const int64_t time : {now - 60, now})
      server::Notify(me, kCaptain, ProductHelpNotice, {{kWheat, 2}}, time);
    server::Notify(me, kBaker, LikeFarm, {}, now - 3600);  // the server has only now heard of it
    server::Notify(me, kCaptain, ProductHelpNotice, {{kWheat, 1}}, now);
  });
  const std::vector<ws::SocialNotifyInfo> news =
      GameManager::SocialRecordModule().GetSocialNotifyInfoByCanShowType();
  // Four notices make two lines. The captain's three are of one kind and join: 2, 2 and 1 wheat
  // are the 5 in the first line. The like was reported between them but is dated an hour back, so
  // it comes second.
  ASSERT_EQ(news.size(), 2u);
  EXPECT_EQ(news[0].itemlist(0).itemcnt(), 5);
  EXPECT_EQ(GameManager::SocialRecordModule().SocialRedPoint(), 2) << "as many marks as lines";
  EXPECT_EQ(news[1].notifytype(), int(LikeFarm));
}

TEST_F(FriendsPlayTest, NewsLeadsToWhatWaitsAndLosesItsDotWhenFollowed) {
  using enum SocialNotifyType;
  OnServer([](server::Player& me) { server::DeliverGift(me, kCaptain); });
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::SendGiftModule().GetGiftBox(1) != nullptr; }, 5));
  Tap("friendBtn");
  Tap("FriendDialog/tabs/6");
  EXPECT_TRUE(person.Sees("notifyInfoList/0/messageRedPoint"));
  Tap("notifyInfoList/0/rowBtn");
  EXPECT_TRUE(person.Sees("VisitUserHomeDialog"));
  Back();
  EXPECT_FALSE(person.Sees("notifyInfoList/0/messageRedPoint"));
  const std::string age = person.Read("notifyInfoList/0/messageTime");
  // 61 seconds are just over a minute, enough for the age in the row to change its words.
  test.Play(61);
  EXPECT_NE(person.Read("notifyInfoList/0/messageTime"), age) << "an open list keeps up with the clock";
  Look("news-present");
  Tap("notifyInfoList/0/goBtn");
  test.Play(1.5);
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
  EXPECT_TRUE(person.Sees("BubbleArrow"));

  // Each kind leads somewhere exactly as long as something waits there.
  std::vector<TaskCondition>& hints = GameManager::TaskModule().TaskConditionInfos;
  // The row is opened by itself, outside any list, so that each kind of news can be put into it
  // without the server sending one. It belongs to no window that would close it, so it is
  // destroyed at the end.
  auto* row = Run::Get<Views>().Open<NotifyInfoContent>(&GameManager::UIModule().GetUIParent());
  ws::SocialNotifyInfo news({.id = 1});
  server::GetPerson(realm, kCaptain).ToMessage(*news.mutable_fromuser());
  for (const SocialNotifyType kind :
       {VisitFarm, LikeFarm, BuyItem, SendGift, HelpOrder, StealCrop, DriveAwayThief, FollowNotice,
        ProductHelpNotice, TriggerOthersTrap, TriggerSelfTrap}) {
    news.set_notifytype(int(kind));
    // hints refers to the module's own list, so clearing and filling it changes what the row finds
    // there. SetData has to be called again after each change, as it is what decides about goBtn.
    hints.clear();
    row->SetData(news, "");
    const bool isAlways =
        kind == SendGift || kind == StealCrop;  // a raccoon is at home, to send to the thief
    EXPECT_EQ(row->goBtn->object->ActiveSelf(), isAlways) << int(kind);
    // With these two hints in the list, BuyItem and HelpOrder get their button as well. The other
    // kinds must stay as they were, which shows that a hint doesn't open the way for news that it
    // has nothing to do with.
    for (const TaskType hint : {TaskType::ReceiveTrading, TaskType::PortSendNote})
      hints.emplace_back().set_condtype(int(hint));
    row->SetData(news, "");
    EXPECT_EQ(row->goBtn->object->ActiveSelf(), isAlways || kind == BuyItem || kind == HelpOrder)
        << int(kind);
  }
  row->object->Destroy();
}

TEST_F(FriendsPlayTest, NewsOfAVisitorLeadsToWhatTheyHaveWritten) {
  SecondPlayer guest(test.server, 4);
  const std::string me = std::to_string(ServerPlayer().id);
  // Asking for the player's farm is what the server takes for a visit. The guest is no friend and
  // never appears on the player's screen.
  guest.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = me}));
  guest.game.Ask("social.add.message", ws::SendUserMessageReq({.receiveid = me, .content = "What a farm!"}));
  test.Play(1);
  const auto openNews = [&] {
    Tap("friendBtn");
    Tap("FriendDialog/tabs/6");
  };
  openNews();
  Look("news-written");
  Tap("notifyInfoList/0/goBtn");
  EXPECT_EQ(person.Read("messageBoardInfoList/0/messageContent"), "What a farm!");
  // The board is closed after reading and the news opened again. The line itself must stay, and
  // just its button to the message must be gone.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  openNews();
  EXPECT_TRUE(person.Sees("notifyInfoList/0"));
  EXPECT_FALSE(person.Sees("notifyInfoList/0/goBtn")) << "it has been read";
}

TEST_F(FriendsPlayTest, OpenNewsHearOfTheBoard) {
  SecondPlayer guest(test.server, 4);
  Tap("friendBtn");
  Tap("FriendDialog/tabs/6");
  const std::string me = std::to_string(ServerPlayer().id);
  guest.game.Ask("social.add.message", ws::SendUserMessageReq({.receiveid = me, .content = "Hello!"}));
  test.Play(1);
  EXPECT_TRUE(person.Sees("notifyInfoList/0/messageRedPoint"));
  EXPECT_FALSE(person.Sees("newsPoint/redCount")) << "the player is reading them";
  // Marks the messages as read while the page of news is open. The row has to lose its dot without
  // being opened again, and has to stay in the list.
  GameManager::SocialMessageBoardModule().PanelNotifyInfoAllRead();
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("notifyInfoList/0/messageRedPoint"));
  EXPECT_TRUE(person.Sees("notifyInfoList/0"));
}

TEST_F(FriendsPlayTest, TheNumberOfNewsIsGoneOnceTheyHaveBeenOpened) {
  SecondPlayer guest(test.server, 4);
  const std::string me = std::to_string(ServerPlayer().id);
  guest.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = me}));
  guest.game.Ask("social.add.message", ws::SendUserMessageReq({.receiveid = me, .content = "What a farm!"}));
  test.Play(1);
  Tap("friendBtn");
  EXPECT_TRUE(person.Sees("newsPoint/redCount"));
  Tap("FriendDialog/tabs/6");
  EXPECT_FALSE(person.Sees("newsPoint/redCount"));
  EXPECT_TRUE(GameManager::SocialMessageBoardModule().IfHaveUnReadMessage()) << "that has its own mark";
  // This arrives while the page is still open, so it must not bring the number back.
  OnServer([&](server::Player& player) { server::Notify(player, kCaptain, SocialNotifyType::LikeFarm); });
  EXPECT_FALSE(person.Sees("newsPoint/redCount")) << "it has come before their eyes";
}

TEST_F(FriendsPlayTest, TheWindowOfFriendsTellsHowTheyFindThePlayer) {
  const std::string me = std::to_string(ServerPlayer().id);
  Tap("friendBtn");
  EXPECT_EQ(person.Read("FriendDialog/ownName"), ServerPlayer().Get<server::Profile>().name);
  EXPECT_EQ(person.Read("FriendDialog/ownId"), "ID " + me);
  Tap("FriendDialog/copyBtn");
  // The window shows "ID " before the number, but what is copied is the bare number, as the search
  // for friends takes it.
  EXPECT_EQ(Run::Get<Window>().Clipboard(), me);
}

TEST_F(FriendsPlayTest, APresentIsReturnedFirstToWhoHasSentTheLatest) {
  // After the second turn both have given one present, so the time has to decide. The third turn
  // shows that somebody who was overtaken comes to the front again.
  for (const int giver : {kCaptain, kBaker, kCaptain}) {
    OnServer([&](server::Player& me) {
      server::Befriend(realm, me.id, giver);
      server::DeliverGift(me, giver);
    });
    // Together with the second that OnServer plays, this keeps the presents apart in time, so that
    // there is a latest one.
    test.Play(1.5);
    EXPECT_EQ(TaskSources::GiftsToSend().owedTo, giver);
  }
}

TEST_F(FriendsPlayTest, AHintCountsThePresentsThatThePassHasAdded) {
  OnServer([&](server::Player& me) {
    // The added presents are handed out like an item whose key is the number of the buff.
    server::GiveRewards(me, server::ItemCounts{{int(BuffType::FriendSendGiftCount), 2}});
    server::Befriend(realm, me.id, kCaptain);
  });
  test.Play(1);
  const auto& hints = GameManager::TaskModule().TaskConditionInfos;
  const auto hint = std::ranges::find(hints, TaskType::SendGiftCount, TypeOf);
  // Has to end the test if the hint is missing, because the check below reads through the
  // iterator.
  ASSERT_NE(hint, hints.end());
  EXPECT_EQ(std::pair(hint->condprogress(), hint->condneednum()), std::pair(0, 1));
}

// A farm that is kept in a folder and is ready for use once it is constructed. It names parts of
// Farm as public, so that a plain TEST can reach them. The constructor uses EXPECT_TRUE, since the
// ASSERT macros return from their function and can't stand in a constructor.
struct KeptFarm : Farm {
  KeptFarm(const std::string& folder, double time) : Farm(folder, time) {
    EXPECT_TRUE(test.PlayToHome());
    test.Play(2);
  }
  using Farm::Differences, Farm::kStart, Farm::ServerPlayer, Farm::test;
};

TEST(FriendsRestartTest, FriendsGiftsNewsAndClaimsAreStillThere) {
  const TempFolder folder;
  {
    // The block ends the first game before the second one opens the same folder, so what the
    // second shows has come from there.
    KeptFarm farm(folder, KeptFarm::kStart);
    server::Player& me = farm.ServerPlayer();
    me.realm.Do([&] {
      server::GiveItems(me, {{kLevelKey, 3}});
      server::Befriend(me.realm, me.id, kCaptain);
      server::DeliverGift(me, kCaptain);
      server::SendThanks(me, kCaptain);
    });
    farm.test.Play(1);
    FriendsDataManager& friends = GameManager::FriendsDataManager();
    friends.GiveGift("90002");
    friends.SendFansChengReq(friends.GetFriendItemDataById("90002").ToUserInfo(), FansActionType::Follow);
    GameManager::SocialMessageBoardModule().SendUserMessage(SocialSdkSettings::GetSelfUserId(), "Buy seeds");
    GameManager::MailModule().SetMailAllRead();
    farm.test.Play(1);
  }
  {
    // Starts 15 seconds after the first start and not a day later, because the limit for presents
    // has to be still in force.
    KeptFarm farm(folder, KeptFarm::kStart + 15);
    const FriendItemData captain = GameManager::FriendsDataManager().GetFriendItemDataById("90002");
    EXPECT_TRUE(captain.SendLimitGift);
    // Works out with the game's own rules what one present is worth on that day. Two were given,
    // one by the captain and one by the player, so the friendship has to hold twice that.
    const int gain = FriendlyDay()
                         .With(SocialNotifyType::SendGift, kCaptain, farm.ServerPlayer().id, KeptFarm::kStart)
                         .Points();
    EXPECT_EQ(captain.IntimacyCount, 2 * gain);
    EXPECT_TRUE(GameManager::FriendsDataManager().IsFollowerById("90002"));
    EXPECT_TRUE(GameManager::SendGiftModule().GetGiftBox(1));
    EXPECT_EQ(GameManager::SendGiftModule().FriendHelpGiftInfos.size(), 1u);
    EXPECT_EQ(GameManager::SocialMessageBoardModule().MsgList().at(0).content(), "Buy seeds");
    EXPECT_EQ(GameManager::SocialRecordModule().SocialRedPoint(), 1);
    EXPECT_FALSE(GameManager::MailModule().IsHaveRedPoint());
    EXPECT_EQ(farm.Differences(), "");
  }
}

struct NewcomersNameTest : testing::Test, Farm {
  NewcomersNameTest() : Farm(Level{3}) {}
};

TEST_F(NewcomersNameTest, CanStillBeToldOnceItsWindowWasClosed) {
  // Replaces the profile by one that holds just the id. This has to happen before PlayToHome, so
  // that the client meets a player without a name from the start.
  ServerPlayer().Edit<server::Profile>() = server::Profile({ServerPlayer().id});
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  // Closes whatever has opened by itself, so that the windows seen below come from the taps on the
  // city hall.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  constexpr int kCityHall = 2205;
  const Object* hall = GameManager::UserResourceManager().GetConstructionAssets(kCityHall).at(0);
  // Twice, because closing the window without giving a name must not use up the way back to it.
  for (int visit = 0; visit < 2; ++visit) {
    hall->Get<Selectable>()->OnShortClick();
    test.Play(1);
    EXPECT_TRUE(person.Sees("SetNameDialog"));
    person.PressBack();  // the text
    person.PressBack();
    test.Play(1);
    EXPECT_FALSE(person.Sees("SetNameDialog"));
  }
  hall->Get<Selectable>()->OnShortClick();
  test.Play(1);
  ASSERT_TRUE(person.Type("SetNameDialog/inputField", "Ada"));
  ASSERT_TRUE(person.Tap("SetNameDialog/sureButton"));
  test.Play(4);
  // Once there is a name, the same tap leads to the hall's ordinary answer. The player is at level
  // 3, below the 7 that it asks for.
  hall->Get<Selectable>()->OnShortClick();
  test.Play(0.3);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "City hall: Opens at level 7");
}

}  // namespace
}  // namespace game
