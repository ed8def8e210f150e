// What two friends build together on the shore.
#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "engine/stage/Drawable.h"
#include "game/art/land/HomeLand.h"
#include "game/rules/SocialRules.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/FriendsSite.h"
#include "server/Calendar.h"
#include "server/features/Feed.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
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
  // One deed on each day, until they have so many points.
  void GrowTo(int points, int theirFriend) {
    OnServer([&](server::Player& me) {
      for (int day = 0; server::IntimacyOf(realm, me.id, theirFriend) < points; ++day)
        server::Notify(me, theirFriend, SocialNotifyType::VisitFarm, {}, server::Now() - day * server::kDay);
    });
    test.Play(1);
  }
};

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
