// What two friends build together on the shore.
#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "engine/stage/Drawable.h"
#include "game/art/land/HomeLand.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/SocialRules.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/FriendsSite.h"
#include "server/Calendar.h"
#include "server/features/Feed.h"
#include "server/features/Mail.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/social/AmongFriends.h"

namespace game {
namespace {

class FriendsSiteTest : public AmongFriends {
 protected:
  const Object& Site() { return *Run::Get<World>().Find("FriendsSite"); }
  // Of what is being built.
  size_t Pieces() {
    const Object* present = Site().FindDeep("Present");
    return present ? present->Get<Drawable>()->GetMesh()->Corners().size() : 0;
  }
  std::string Sign() { return person.Read("FriendsSign/label"); }
  void SeeSite() {
    LookAt(kFriendsSite);
    test.Play(3);  // a new friend's card comes first
  }
};

// Where friends come in person.
class FriendsSeatTest : WithPeople, public FriendsSiteTest {};

TEST_F(FriendsSiteTest, EachDeedAddsToWhatFriendsBuildUntilItStandsThereForBoth) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  SeeSite();
  const std::string name = server::GetPerson(realm, ben.id).name;
  EXPECT_EQ(Sign(), name + " and you: 0 of 15");
  size_t before = Pieces();
  for (const int points : {4, 8, 14}) {
    GrowTo(points, ben.id);
    EXPECT_EQ(Sign(), fmt::format("{} and you: {} of 15", name, points));
    EXPECT_GT(Pieces(), before) << points;
    before = Pieces();
    Look(fmt::format("friends-site-{}", points));
  }
  EXPECT_FALSE(Site().FindDeep("friends_bench"));
  GrowTo(16, ben.id);
  Look("friends-site-finished");
  EXPECT_TRUE(Site().FindDeep("friends_bench"));
  EXPECT_EQ(Sign(), name + " and you: 16 of 50") << "the next one begins";

  TapOn(*Site().FindDeep("friends_bench"));
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "Bench for two");
  TapOn(Site());
  EXPECT_TRUE(person.Sees("IntimacyDialog"));
  Back();
  SetOut(ben.id);
  SeeSite();
  EXPECT_EQ(Sign(), name + " and you: 18 of 50") << "the same on both islands";
  Look("friends-site-visit");
}

TEST_F(FriendsSiteTest, EitherChoosesWhatTheyBuildNextAndBothGetIt) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  SeeSite();
  GrowTo(10, ben.id);
  EXPECT_FALSE(person.Sees("FriendsSign/next")) << "first things first";
  GrowTo(50, ben.id);
  test.Play(3);
  Look("friends-site-choice");
  Tap("FriendsSign/next/1");
  const auto isTold = [&] { return person.Read("TipManager/textDescrip").ends_with("next: Heart arch"); };
  EXPECT_TRUE(test.PlayUntil(isTold, 2));
  Look("friends-site-chosen");
  EXPECT_FALSE(person.Sees("FriendsSign/next"));
  const auto heard = ben.game.Pushes<ws::FriendsPlan>("game.friend.plan");
  ASSERT_EQ(heard.size(), 1u);
  EXPECT_EQ(heard[0].user().userid(), std::to_string(ServerPlayer().id));
  constexpr int kPicnic = 55405, kArch = 55205;

  ws::BuildNext tooLate({.present = kPicnic});
  tooLate.mutable_user()->set_userid(std::to_string(ServerPlayer().id));
  EXPECT_EQ(ben.game.Ask("friend.build", tooLate).code, 0);
  EXPECT_EQ(ben.game.Pushes<ws::FriendsPlan>("game.friend.plan").back().instead().at(kPicnic), kArch);

  GrowTo(150, ben.id);
  test.Play(3);
  EXPECT_TRUE(Site().FindDeep("heart_arch"));
  EXPECT_TRUE(person.Sees("FriendsSign/next")) << "and what comes then?";
  for (server::Player* each : {&ServerPlayer(), &ben.player}) {
    std::set<int> presents;
    for (const ws::MailInfo& mail : server::MailOf(*each))
      for (const ws::CommonItem& item : mail.rewardinfo()) presents.insert(item.itemid());
    EXPECT_TRUE(presents.contains(kArch));
    EXPECT_FALSE(presents.contains(kPicnic));
  }
}

TEST_F(FriendsSeatTest, OnceADaySittingThereTogetherBringsBothCloser) {
  SecondPlayer ben(test.server, 12);
  const std::string host = std::to_string(ServerPlayer().id);
  const auto benSitsDown = [&] {
    ws::SitDown sit;
    sit.mutable_user()->set_userid(host);
    EXPECT_EQ(ben.game.Ask("friend.asset.get", ws::GetFriendAssetReq({.userid = host})).code, 0);
    EXPECT_EQ(ben.game.Ask("friend.sit", sit).code, 0);
    test.Play(1);
  };
  OnServer([&](server::Player& me) { server::Befriend(realm, me.id, ben.id); });
  SeeSite();
  GrowTo(50, ben.id);
  test.Play(3);
  const int before = server::IntimacyOf(realm, ServerPlayer().id, ben.id);
  benSitsDown();  // the player has done so when it was finished
  Look("friends-site-together");
  EXPECT_EQ(server::IntimacyOf(realm, ServerPlayer().id, ben.id), before + 6);
  test.Play(40);
  benSitsDown();
  TapOn(*Site().FindDeep("friends_swing"));
  EXPECT_EQ(server::IntimacyOf(realm, ServerPlayer().id, ben.id), before + 6) << "tomorrow again";
}

TEST_F(FriendsSiteTest, EachHearsWhatTheOtherHasAddedAndBothCelebrateTheEnd) {
  SecondPlayer ben(test.server, 12);
  OnServer([&](server::Player& me) {
    server::Befriend(realm, me.id, ben.id);
    server::Befriend(realm, ben.id, me.id);
  });
  SeeSite();
  const std::string name = server::GetPerson(realm, ben.id).name;
  size_t before = Pieces();
  ASSERT_EQ(
      ben.game.Ask("friend.like", ws::FriendLikeReq({.touserid = std::to_string(ServerPlayer().id)})).code,
      0);
  ASSERT_TRUE(person.WaitFor("productHelp/friendship", 10));
  Look("friends-site-news");
  EXPECT_EQ(person.Read("productHelp/friendship"), "Bench for two +5");
  EXPECT_EQ(Sign(), name + " and you: 5 of 15");
  EXPECT_GT(Pieces(), before);

  GrowTo(11, ben.id);
  SetOut(ben.id);  // which adds 2
  SeeSite();
  EXPECT_EQ(Sign(), name + " and you: 13 of 15");
  EXPECT_EQ(person.Read("FriendUI/friendship/way"), "13/15") << "one figure";
  before = Pieces();
  ben.game.Pushes().clear();
  Tap("FriendUI/likeBtn");
  test.Play(3);
  Look("friends-site-both");
  EXPECT_TRUE(Site().FindDeep("friends_bench"));
  EXPECT_EQ(ben.game.Pushes<ws::PushNewSocialNotify>("game.social.notify.new").size(), 1u);
  EXPECT_EQ(server::IntimacyOf(realm, ben.id, ServerPlayer().id), 18);
}

TEST_F(FriendsSiteTest, WhoeverHasDoneSomethingLastIsBuiltWith) {
  OnServer([&](server::Player& me) {
    for (const int id : {kCaptain, kBaker}) server::Befriend(realm, me.id, id);
  });
  SeeSite();
  for (const int id : {kCaptain, kBaker, kCaptain}) {
    GrowTo(server::IntimacyOf(realm, ServerPlayer().id, id) + 2, id);
    EXPECT_TRUE(Sign().starts_with(server::GetPerson(realm, id).name)) << Sign();
  }
}

}  // namespace
}  // namespace game
