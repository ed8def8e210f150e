// What two friends build together on the shore.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "engine/stage/Drawable.h"
#include "game/account/login/QuitGameDialog.h"
#include "game/art/ModelView.h"
#include "game/art/land/HomeLand.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/SocialRules.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/social/SendGiftModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/friends/FriendsSite.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/IntimacyDialog.h"
#include "game/social/visit/Islander.h"
#include "server/Calendar.h"
#include "server/features/Feed.h"
#include "server/features/Mail.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/social/AmongFriends.h"

namespace game {
namespace {

// Unit ids of two finished things. The tests that send ws::SitDown put them negated into
// uniqueunitid, as -kSwing or -kBench.
constexpr int kBench = 55605, kSwing = 55105;

// Points are raised on the server with GrowTo and then read back on the client: from the text of
// the sign, from the size of the mesh under construction and from the named models below the site.
// The helpers keep nothing between calls, so each one tells the state of that moment.
class FriendsSiteTest : public AmongFriends {
 protected:
  // Looked up anew at each call and dereferenced without a check, so the world must hold an object
  // of this name when a test asks for it.
  const Object& Site() { return *Run::Get<World>().Find("FriendsSite"); }
  // Of what is being built.
  size_t Pieces() {
    // The number of mesh corners serves as the measure of progress: the tests compare it with an
    // earlier value and not with a fixed one. It is 0 when nothing called Present stands at the
    // site.
    const Object* present = Site().FindDeep("Present");
    return present ? present->Get<Drawable>()->GetMesh()->Corners().size() : 0;
  }
  // Depth first through all descendants, so a seat counts however deep it is nested in the model.
  // The thing itself isn't looked at, only what is below it.
  static std::vector<const Object*> SeatsOf(const Object& thing) {
    std::vector<const Object*> seats;
    for (const Object* part : thing.Children()) {
      if (part->name == "Sitter") seats.push_back(part);
      std::ranges::copy(SeatsOf(*part), std::back_inserter(seats));
    }
    return seats;
  }
  // Taps only while the button is in sight, so a test may call this whether the sign is folded or
  // not.
  void Unfold() {
    if (person.Sees("FriendsSign/onClickBtn")) Tap("FriendsSign/onClickBtn");
  }
  // Fits the first two things only: 15 needed means the bench, and whatever else is passed means
  // the swing. Told("Ben", 4, 15) gives "Bench for two with Ben: 4 of 15".
  static std::string Told(const std::string& friendName, int points, int needed) {
    return fmt::format("{} for two with {}: {} of {}", needed == 15 ? "Bench" : "Swing", friendName, points,
                       needed);
  }
  // Reading has an effect on the screen: the sign is unfolded first and stays so for what the test
  // does next.
  std::string Sign() {
    Unfold();
    return person.Read("FriendsSign/label");
  }
  void SeeSite() {
    LookAt(kFriendsSite);
    test.Play(3);  // a new friend's card comes first
  }
};

// Where friends come in person.
class FriendsSeatTest : WithPeople, public FriendsSiteTest {};

// Follows one bench from nothing to its end and into the next project, then looks at the same
// friendship from the other island.
TEST_F(FriendsSiteTest, EachDeedAddsToWhatFriendsBuildUntilItStandsThereForBoth) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  SeeSite();
  const std::string name = server::GetPerson(realm, ben.id).name;
  EXPECT_EQ(Sign(), Told(name, 0, 15));
  size_t before = Pieces();
  // All three lie below the 15 that the bench needs, so it is under construction in each round.
  // Every step must add to the mesh, which is why the last count becomes the next one's lower
  // bound.
  for (const int points : {4, 8, 14}) {
    GrowTo(points, ben.id);
    EXPECT_EQ(Sign(), Told(name, points, 15));
    EXPECT_GT(Pieces(), before) << points;
    before = Pieces();
    Look(fmt::format("friends-site-{}", points));
  }
  // At 14 of 15 the finished model must not be there yet. It has its own name, apart from the
  // Present that grows.
  EXPECT_FALSE(Site().FindDeep("friends_bench"));
  // Goes past the 15 in one step. The points aren't used up by the bench: the sign goes on with 16
  // of 50, not with 1 of 35.
  GrowTo(16, ben.id);
  Look("friends-site-finished");
  EXPECT_TRUE(Site().FindDeep("friends_bench"));
  EXPECT_EQ(Sign(), Told(name, 16, 50)) << "the next one begins";

  // A tap on the finished thing tells who built it, while a tap on the site itself opens the
  // dialog about the friendship.
  TapOn(*Site().FindDeep("friends_bench"));
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "Bench for two, built by " + name + " and you");
  TapOn(Site());
  EXPECT_TRUE(person.Sees("IntimacyDialog"));
  Back();
  // The visit is a deed too and adds 2, hence 18 after 16.
  SetOut(ben.id);
  SeeSite();
  EXPECT_EQ(Sign(), Told(name, 18, 50)) << "the same on both islands";
  Look("friends-site-visit");
}

// The player chooses first and Ben asks for something else afterwards. The first choice must hold
// for both, in the plan, in the texts that promise it and in the mail that brings it.
TEST_F(FriendsSiteTest, WhatOneOfThemChoosesIsBuiltNextAndBothGetIt) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  SeeSite();
  // With 10 of 15 the first thing is unfinished, and until then the sign offers no choice.
  GrowTo(10, ben.id);
  Unfold();
  EXPECT_FALSE(person.Sees("FriendsSign/next")) << "first things first";
  // 50 completes the second thing as well, and now the sign has to offer what may come next.
  GrowTo(50, ben.id);
  test.Play(3);
  Unfold();
  Look("friends-site-choice");
  // The entry with index 1 is the arch, as the tip checked below confirms.
  Tap("FriendsSign/next/1");
  ASSERT_TRUE(person.WaitFor("TipManager/textDescrip", 10));
  constexpr int kPicnic = 55405, kArch = 55205;
  const Phrase chosen = ItemInfo::GetNameByUnitId(kArch);
  EXPECT_TRUE(person.Read("TipManager/textDescrip").ends_with("next: " + chosen.Str()));
  // Ben asks for the picnic after the arch has been chosen. The server answers with code 0 all the
  // same, so the refusal shows only in the plan it pushes to him.
  ws::BuildNext request({.present = kPicnic});
  request.mutable_user()->set_userid(std::to_string(ServerPlayer().id));
  EXPECT_EQ(ben.game.Ask("friend.build", request).code, 0);
  const auto plans = ben.game.Pushes<ws::FriendsPlan>("game.friend.plan");
  ASSERT_EQ(plans.size(), 2u) << "he hears of the choice, and once more that it stands";
  // The plan maps what would have come by itself to what comes instead: under the picnic's id
  // stands the arch's.
  EXPECT_EQ(plans.back().instead().at(kPicnic), kArch);
  Look("friends-site-chosen");
  Unfold();
  EXPECT_FALSE(person.Sees("FriendsSign/next"));

  FriendDialog::ShowDialog(FriendPageType::CurrentFriend, true);
  test.Play(2);
  Look("friends-site-promise");
  // The list of friends and the dialog both name the next present. The bubble in the list may say
  // more before it, so only its end is compared with the dialog's text.
  Tap("friends/rows/1/intimacyButton");
  const std::string inList = person.Read("IntimacyListBubble/tipText");
  Back();
  Back();
  IntimacyDialog::ShowDialog(std::to_string(ben.id));
  test.Play(1);
  EXPECT_TRUE(inList.ends_with(person.Read("IntimacyDialog/nextText"))) << inList;
  Back();

  // Enough for the chosen thing to be finished. The view is led to its place first, and the model
  // is looked for after that.
  GrowTo(150, ben.id);
  LookAt(kFriendsPresents[3]);
  test.Play(3);
  EXPECT_TRUE(Site().FindDeep("heart_arch"));
  SeeSite();
  Unfold();
  EXPECT_TRUE(person.Sees("FriendsSign/next")) << "and what comes then?";
  // Both mailboxes are searched for the rewards. The arch must be in each and the picnic in
  // neither, since the choice replaces a present and doesn't add one. The set drops duplicates, so
  // this says nothing about how often an item was sent.
  for (server::Player* each : {&ServerPlayer(), &ben.player}) {
    std::set<int> presents;
    for (const ws::MailInfo& mail : server::MailOf(*each))
      for (const ws::CommonItem& item : mail.rewardinfo()) presents.insert(item.itemid());
    EXPECT_TRUE(presents.contains(kArch));
    EXPECT_FALSE(presents.contains(kPicnic));
  }
}

// Sitting together is worth 6 points, and a second time on the same day is worth nothing.
TEST_F(FriendsSeatTest, OnceADaySittingThereTogetherBringsBothCloser) {
  SecondPlayer ben(test.server, 12);
  const std::string host = std::to_string(ServerPlayer().id);
  // Ben first asks for the host's island and then for the seat, the order in which a guest would
  // do it. The host's id goes into both requests, as the swing is on the player's island and not
  // on his.
  const auto benSitsDown = [&] {
    ws::SitDown sit({.uniqueunitid = -kSwing});
    sit.mutable_user()->set_userid(host);
    EXPECT_EQ(ben.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = host})).code, 0);
    EXPECT_EQ(ben.game.Ask("friend.sit", sit).code, 0);
    test.Play(1);
  };
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  SeeSite();
  GrowTo(50, ben.id);
  test.Play(3);
  const auto calls = ben.game.Pushes<ws::SitDown>("game.friend.sit");
  // Has to stop the test when the list is empty, because back() on the next line needs an element.
  ASSERT_FALSE(calls.empty()) << "the player has sat down when it was finished, and calls for him";
  EXPECT_EQ(calls.back().host().userid(), host);
  // Taken after the swing is finished, so that only what the sitting adds is measured.
  const int before = server::IntimacyOf(realm, ServerPlayer().id, ben.id);
  benSitsDown();
  // Goes through all islanders in sight and looks at those with an open speech bubble. There must
  // be exactly one, and it must belong to Ben.
  int said = 0;  // under Ben's name, not under the player's own
  for (const auto* sign : GameManager::InitGameModule().npcParent->GetAllInChildren<Islander>())
    if (const auto* words = GameManager::BubbleModule().Get<BubbleIslander>(*sign->object);
        words && words->speech->ActiveSelf()) {
      EXPECT_EQ(sign->UserId(), std::to_string(ben.id));
      ++said;
    }
  EXPECT_EQ(said, 1);
  Unfold();
  EXPECT_TRUE(person.Sees("FriendsSign/next")) << "while they sit there, they can choose what comes next";
  Look("friends-site-together");
  // This is the whole gain of the first time. The same sum is expected again at the end of the
  // test.
  EXPECT_EQ(server::IntimacyOf(realm, ServerPlayer().id, ben.id), before + 6);
  // More than a minute passes, but the day is still the same. Ben asks for the seat again and the
  // player taps the swing, and the points must not move.
  test.Play(62);
  benSitsDown();
  TapOn(*Site().FindDeep("friends_swing"));
  EXPECT_EQ(server::IntimacyOf(realm, ServerPlayer().id, ben.id), before + 6) << "tomorrow again";
}

// Builds three things with Ben and then begins again with a second friend, who is at the start of
// the same list. What stands already must neither vanish nor move.
TEST_F(FriendsSiteTest, WhatFriendsHaveBuiltStaysInItsPlaceWhoeverIsBuiltWithNext) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    for (const int id : {ben.id, kCaptain}) server::Befriend(realm, me.id, id);
  });
  SeeSite();
  const std::string name = server::GetPerson(realm, ben.id).name,
                    captain = server::GetPerson(realm, kCaptain).name;
  // Each thing has a fixed place: entry i of the show list belongs at kFriendsPresents[i]. The
  // ASSERT keeps a null pointer from being read, but it leaves only this lambda, and the test goes
  // on after it.
  const auto expectAllInPlace = [&](size_t finished) {
    for (size_t i = 0; i < finished; ++i) {
      const std::string thing = ItemArt::GetPathByUnitId(Intimacy::GetIntimacyShowList()[i].Present());
      const Object* stands = Site().FindDeep(thing);
      ASSERT_TRUE(stands) << thing;
      EXPECT_EQ(stands->Position(), kFriendsPresents[i]) << thing;
    }
  };
  // The points needed come from the configuration, so the test follows when they change there. For
  // finished = 2 it is the entry with index 1, and the first two places are checked.
  for (const size_t finished : {1, 2, 3}) {
    GrowTo(Intimacy::GetIntimacyShowList()[finished - 1].intimacy, ben.id);
    LookAt(kFriendsPresents[finished - 1]);
    test.Play(2);
    expectAllInPlace(finished);
  }
  // With the captain only 4 points are reached, less than the bench needs, while the three things
  // built with Ben stay.
  GrowTo(4, kCaptain);
  expectAllInPlace(3);
  LookAt(kFriendsPresents[2]);
  test.Play(1);
  Look("friends-shore");
  // Now the captain has completed a bench too. No second place is used for it: the one that stands
  // there names both friends.
  GrowTo(15, kCaptain);
  LookAt(kFriendsPresents[0]);
  test.Play(1);
  expectAllInPlace(3);
  TapOn(*Site().FindDeep("friends_bench"));
  EXPECT_EQ(person.Read("TipManager/textDescrip"),
            fmt::format("Bench for two, built by {}, {} and you", name, captain));
}

// News of the friendship arrives while another scene is played. Coming home must not set up a
// second bench beside the first.
TEST_F(FriendsSiteTest, WhatFriendsHaveBuiltStandsThereOnceWhateverTheyDoDuringAGame) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  SeeSite();
  GrowTo(15, ben.id);
  LookAt(kFriendsPresents[0]);
  test.Play(2);
  // A scene with a single bare object is enough, as the test only needs the player to be away from
  // the main scene.
  Run::Get<World>().DefineScene("Yard", [] { Object::Create("Yard"); });
  auto& scenes = Run::Get<GamePlayScenes>();
  scenes.EnterGamePlayScene({.moduleType = ModuleType::Match, .scenePath = "Yard"});
  test.Play(2);
  // From 15 to 20 nothing new is completed, since the next thing needs 50. A second
  // FinishedPresent could therefore only be the bench once more.
  GrowTo(20, ben.id);
  scenes.BackMainScene(true);
  test.Play(2);
  scenes.LiftClouds();
  test.Play(2);
  EXPECT_EQ(Site().GetAllInChildren<FinishedPresent>().size(), 1u);
}

// A guest counts as present for as long as their requests for the island keep coming. The second
// half is about the call that reaches a player who is away from home.
TEST_F(FriendsSeatTest, AGuestIsThereAsLongAsTheyStayAndCallsThePlayerHomeToSitDown) {
  SecondPlayer ben(test.server, 12);
  const std::string host = std::to_string(ServerPlayer().id);
  // One look is a request and five seconds of play, so repeating it is how Ben stays.
  const auto benLooks = [&] {
    EXPECT_EQ(ben.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = host})).code, 0);
    test.Play(5);
  };
  const auto people = [] {
    return GameManager::InitGameModule().npcParent->GetAllInChildren<Islander>().size();
  };
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  GrowTo(15, ben.id);
  test.Play(62);
  // Twenty looks of 5 seconds make 100 seconds, and he must be counted once in spite of twenty
  // requests.
  for (int look = 0; look < 20; ++look) benLooks();
  EXPECT_EQ(people(), 1u) << "after more than a minute";
  // Together with the 5 seconds of the last look, 14 seconds pass without a request, and he must
  // not be taken for gone.
  test.Play(9);
  EXPECT_EQ(people(), 1u) << "their island took long to build";
  benLooks();
  // Now he tells the server that he is elsewhere. That ends the stay far sooner than silence does:
  // 6 seconds are enough here, where 14 were not.
  EXPECT_EQ(ben.game.Ask("friend.where", ws::Whereabouts()).code, 0);
  test.Play(6);
  EXPECT_EQ(people(), 0u) << "soon after they have left";

  // The player is on the captain's island when Ben sits down at theirs, so the call has to come as
  // a banner.
  SetOut(kCaptain);
  ws::SitDown sit({.uniqueunitid = -kBench});
  sit.mutable_user()->set_userid(host);
  benLooks();
  EXPECT_EQ(ben.game.Ask("friend.sit", sit).code, 0);
  ASSERT_TRUE(person.WaitFor("productHelp", 4));
  EXPECT_EQ(person.Read("productHelp/fromUserTip"), "Has kept a seat for you!");
  // A tap on the banner ends the visit and leads home, where Ben and the player are the two that
  // are counted.
  Tap("TipManager/bannerButton", 4);
  EXPECT_FALSE(GameManager::VisitHomeModule().IsVisitingFriend());
  benLooks();
  Look("friends-site-joined");
  EXPECT_EQ(people(), 2u);
}

// The captain isn't played by a SecondPlayer, so no request to sit down comes from a client of
// his. He must take the seat as soon as the bench is finished.
TEST_F(FriendsSeatTest, ANeighbourSitsDownWithThePlayerAtOnceAlsoWithoutAVisit) {
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kCaptain); });
  SeeSite();
  GrowTo(15, kCaptain);
  test.Play(2);
  Look("friends-site-neighbour");
  EXPECT_EQ(GameManager::InitGameModule().npcParent->GetAllInChildren<Islander>().size(), 2u);
  // 22 in all, written as a sum to show the 6 points for sitting together, the same as on the
  // swing.
  EXPECT_EQ(server::IntimacyOf(realm, ServerPlayer().id, kCaptain), 16 + 6);
}

// Each model is made without a parent and outside the site, so the loop has to destroy it itself.
TEST_F(FriendsSiteTest, AllThatFriendsBuildHasRoomForTwo) {
  for (const IntimacyConfigConfData& heart : Intimacy::GetIntimacyShowList()) {
    const Ref<Object> present = ModelView::Make(ItemArt::GetPathByUnitId(heart.Present()), nullptr);
    EXPECT_EQ(SeatsOf(*present).size(), 2u) << heart.level;
    present->Destroy();
  }
}

// First the friend's deed has to show on the player's site, then the player's own deed completes
// the bench on the friend's island.
TEST_F(FriendsSiteTest, EachSeesWhatTheOtherHasAddedAndBothCelebrateTheEnd) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    server::Befriend(realm, me.id, ben.id);
    server::Befriend(realm, ben.id, me.id);
  });
  SeeSite();
  const std::string name = server::GetPerson(realm, ben.id).name;
  size_t before = Pieces();
  // Ben's like is worth 3, which is the whole of the 3 of 15 that the sign must show.
  ASSERT_EQ(
      ben.game.Ask("friend.like", ws::FriendLikeReq({.touserid = std::to_string(ServerPlayer().id)})).code,
      0);
  test.Play(3);
  Look("friends-site-news");
  EXPECT_EQ(Sign(), Told(name, 3, 15));
  EXPECT_GT(Pieces(), before);

  // 11 and the 2 for the visit make 13. The like that follows adds 3 and gives 16, which passes
  // the 15 and completes the bench.
  GrowTo(11, ben.id);
  SetOut(ben.id);  // which adds 2
  SeeSite();
  EXPECT_EQ(Sign(), Told(name, 13, 15));
  EXPECT_EQ(person.Read("FriendUI/friendship/way"), "13/15") << "one figure";
  before = Pieces();
  // Drops what Ben was sent so far, so that the single notice counted below is the one for this
  // like.
  ben.game.Pushes().clear();
  Tap("FriendUI/likeBtn");
  test.Play(3);
  Look("friends-site-both");
  EXPECT_TRUE(Site().FindDeep("friends_bench"));
  EXPECT_EQ(ben.game.Pushes<ws::PushNewSocialNotify>("game.social.notify.new").size(), 1u);
  EXPECT_EQ(server::IntimacyOf(realm, ben.id, ServerPlayer().id), 16);
}

// Something is finished outside the view. The camera has to stay where the player left it, and the
// bench waits until they come to see it.
TEST_F(FriendsSiteTest, NobodysViewIsLedToWhatIsFinishedButABannerLeadsThere) {
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kCaptain); });
  SeeSite();
  GrowTo(14, kCaptain);
  Unfold();
  EXPECT_TRUE(person.Read("FriendsSign/today").starts_with("Today: ")) << person.Read("FriendsSign/today");
  LookAt(Vec3(0));
  // If the site were in sight from here, the checks below would prove nothing, so the test stops.
  ASSERT_FALSE(Run::Get<BubbleRoom>().Shows(Site().Position()));
  const auto view = [] { return Run::Get<CameraPerspective>().FinalOffset(); };
  const Vec3 before = view();
  GrowTo(16, kCaptain);
  const std::string news = LanguageHelper::Text("Received_finish_from").Str();
  // Other news may use the same banner, so its text must match as well, not only its being there.
  ASSERT_TRUE(test.PlayUntil(
      [&] { return person.Sees("productHelp") && person.Read("productHelp/fromUserTip") == news; }, 12));
  Look("friends-site-news");
  EXPECT_EQ(view(), before);
  EXPECT_FALSE(Site().FindDeep("friends_bench")) << "it appears before their eyes";
  // The sign is read from the module because the person can't see it from here. The server is at
  // 16 already, but the sign is held at 15 of 15 until the end has been watched.
  const auto* sign = GameManager::BubbleModule().Get<FriendsSign>(Site());
  ASSERT_TRUE(sign);
  EXPECT_EQ(sign->label->text.Str(), Told(server::GetPerson(realm, kCaptain).name, 15, 15));
  // More points on top of a finished bench must not make the banner count a second one.
  GrowTo(18, kCaptain);
  EXPECT_FALSE(person.Sees("productHelp/itemNum")) << "there is one bench";
  Tap("TipManager/bannerButton", 3);
  EXPECT_TRUE(Run::Get<BubbleRoom>().Shows(Site().Position()));
  EXPECT_TRUE(Site().FindDeep("friends_bench"));
}

// With no presents left to give, the deed that the sign proposes is a visit, and its button sets
// out at once.
TEST_F(FriendsSiteTest, TheDeedThatTheSignNamesIsATapAway) {
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kCaptain); });
  GameManager::SendGiftModule().FriendGiftCounts = 0;  // all others are done on their island
  SeeSite();
  GrowTo(14, kCaptain);
  Unfold();
  EXPECT_TRUE(person.Read("FriendsSign/today").starts_with("Today: ")) << person.Read("FriendsSign/today");
  Tap("FriendsSign/today/deed", 5);
  EXPECT_TRUE(Visit().IsVisitingFriend());
}

// Opens the same dialog twice, first with no presents left and then with the old number, which
// std::exchange has kept.
TEST_F(FriendsSiteTest, APresentIsGivenWhereTheDayIsListedAndOnlyOnce) {
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kCaptain); });
  test.Play(2);
  const std::string id = std::to_string(kCaptain);
  const int left = std::exchange(GameManager::SendGiftModule().FriendGiftCounts, 0);
  IntimacyDialog::ShowDialog(id);
  test.Play(1);
  const auto deeds = Intimacy::DeedsOfToday(id);
  // The position in this list is also the row in the dialog. The iterator points into deeds, which
  // therefore has to live until its gain is compared below. The row is used again for the second
  // dialog, so the order must be the same there.
  const auto present = std::ranges::find(deeds, SocialNotifyType::SendGift, &Intimacy::Deed::type);
  const std::string way = fmt::format("todayDeeds/{}/way", present - deeds.begin());
  EXPECT_EQ(person.Read(fmt::format("todayDeeds/{}/deedName", present - deeds.begin())), "None left today");
  Look("friendship-no-presents");
  Back();
  GameManager::SendGiftModule().FriendGiftCounts = left;
  IntimacyDialog::ShowDialog(id);
  test.Play(1);
  Tap(way);
  test.Play(1);
  EXPECT_TRUE(person.Sees("IntimacyDialog"));
  // The friendship started at 0, so the total equals the gain of this one present.
  EXPECT_EQ(server::IntimacyOf(realm, ServerPlayer().id, kCaptain), present->gain);
  const auto after = Intimacy::DeedsOfToday(id);
  EXPECT_TRUE(std::ranges::find(after, SocialNotifyType::SendGift, &Intimacy::Deed::type)->isDone);
  Look("friendship-present-given");
}

// The week of a like is tested at its very edge, one unit of time before it starts and exactly at
// its start.
TEST_F(FriendsSiteTest, ALikeCountsOnceAWeekAndWhoLeavesHearsWhatTomorrowBrings) {
  const std::string id = std::to_string(kCaptain);
  // The dialog is shown for a second before the deeds are read, so the answer is the one that
  // holds after it was opened.
  const auto hasLiked = [&] {
    IntimacyDialog::ShowDialog(id);
    test.Play(1);
    Back();
    const auto deeds = Intimacy::DeedsOfToday(id);
    return std::ranges::find(deeds, SocialNotifyType::LikeFarm, &Intimacy::Deed::type)->isDone;
  };
  // Enters a like by the player for the captain at a time of the test's choice, past the clock of
  // the game.
  const auto like = [&](server::Moment time) {
    OnServer([&](server::Player& me) {
      server::Notify(realm.GetPlayer(kCaptain), me.id, SocialNotifyType::LikeFarm, {}, time);
    });
  };
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, kCaptain); });
  SeeSite();
  const int64_t monday = server::kWeeks.Start(server::kWeeks.Current());
  // The last moment of the week before doesn't count for this one, while the first moment of the
  // week does.
  like(monday - 1);
  EXPECT_FALSE(hasLiked());
  like(monday);
  EXPECT_TRUE(hasLiked());

  QuitGameDialog::ShowDialog();
  test.Play(1);
  Look("friends-farewell");
  // Without its first letter the word matches at the start of a sentence as well as within one.
  EXPECT_THAT(person.Read("QuitGameDialog/content"), testing::HasSubstr("omorrow"));
}

// Thirty chases in one go fill the day's 100 points. After that, no open deed may still promise a
// gain.
TEST_F(FriendsSiteTest, WhoHasAddedAllThatCountsInADayIsToldSoAndPromisedNoMore) {
  const std::string id = std::to_string(kCaptain);
  OnServer([&](server::Player& me) {
    server::Befriend(realm, me.id, kCaptain);
    for (int chase = 0; chase < 30; ++chase)
      server::Notify(realm.GetPlayer(kCaptain), me.id, SocialNotifyType::ChaseTogether);
  });
  IntimacyDialog::ShowDialog(id);
  test.Play(1.5);
  Look("friendship-full-day");
  EXPECT_THAT(person.Read("IntimacyDialog/hint"), testing::StartsWith("You have added 100 today"));
  for (const Intimacy::Deed& deed : Intimacy::DeedsOfToday(id))
    EXPECT_TRUE(deed.isDone || deed.gain == 0) << deed.icon;
  Back();
  // The thanks for a further deed still appear, but with +0 and the reason for it.
  Intimacy::TellDeed(id, "Thank you!");
  test.Play(1);
  EXPECT_THAT(person.Read("TipManager/textDescrip"), testing::HasSubstr("+0. Each of you adds 100 a day"));
}

// Both a stranger and a friend say that they have to go. Only the friend may speak of tomorrow.
TEST_F(FriendsSeatTest, AStrangerWhoLeavesPromisesNothingForTomorrow) {
  // Gives the words above the first islander, or an empty string while there is nobody or no
  // bubble, so it can be asked in every frame.
  const auto words = [] {
    const auto people = GameManager::InitGameModule().npcParent->GetAllInChildren<Islander>();
    const auto* sign =
        people.empty() ? nullptr : GameManager::BubbleModule().Get<BubbleIslander>(*people.front()->object);
    return sign ? sign->words->text.Str() : std::string();
  };
  // The stranger has to come first, since the friendship made in the second round isn't undone.
  for (const bool isFriend : {false, true}) {
    OnServer([&](server::Player& me) {
      if (isFriend) server::Befriend(realm, me.id, kBaker);
      server::Notify(me, kBaker, SocialNotifyType::VisitFarm);
    });
    ASSERT_TRUE(test.PlayUntil([&] { return words().starts_with("Has to go"); }, 70));
    EXPECT_EQ(words().find("omorrow") != std::string::npos, isFriend) << words();
    // Gives the first visitor time to go, because words() reads whoever is at the front.
    test.Play(6);
  }
}

// Two friends are at work on the same kind of thing. The sign must not jump to whoever is ahead
// while the one begun first is unfinished.
TEST_F(FriendsSiteTest, TheSiteStaysTheirsWithWhomItWasBegunUntilItIsFinished) {
  OnServer([&](server::Player& me) {
    for (const int id : {kCaptain, kBaker}) server::Befriend(realm, me.id, id);
  });
  const std::string captain = server::GetPerson(realm, kCaptain).name,
                    baker = server::GetPerson(realm, kBaker).name;
  GrowTo(2, kCaptain);
  SeeSite();
  EXPECT_EQ(Sign(), Told(captain, 2, 15));
  GrowTo(8, kBaker);
  EXPECT_EQ(Sign(), Told(captain, 2, 15)) << "though the other has come closer";
  // On the baker's island the site is about the baker: 8 points and 2 for the visit make 10.
  SetOut(kBaker);
  SeeSite();
  EXPECT_EQ(Sign(), Told(baker, 10, 15));
  Tap("FriendUI/backBtn", 5);
  SeeSite();
  EXPECT_EQ(Sign(), Told(captain, 2, 15)) << "also after a visit";
  GrowTo(16, kCaptain);
  test.Play(2);
  // The captain's bench is finished and the sign has gone on to the swing with him. The baker's 14
  // points must not bring it back to a bench.
  GrowTo(14, kBaker);
  EXPECT_THAT(Sign(), testing::HasSubstr("Swing for two with " + captain));
  // The baker completes the swing before the captain does. One swing is enough, so the sign goes
  // over to the baker.
  GrowTo(50, kBaker);
  test.Play(2);
  EXPECT_THAT(Sign(), testing::HasSubstr(baker)) << "their swing stands there: nobody needs to build one";
}

}  // namespace
}  // namespace game
