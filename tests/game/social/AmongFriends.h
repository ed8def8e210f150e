// A farm of a player with neighbours who keep quiet, and whose friends a test brings along.
#pragma once
#include <gtest/gtest.h>

#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "server/Calendar.h"
#include "server/features/Feed.h"
#include "server/neighbours/Habits.h"
#include "tests/game/social/Caller.h"

namespace game {

inline constexpr int kCaptain = 90002, kBaker = 90006;

class AmongFriends : public testing::Test, protected Caller {
 protected:
  explicit AmongFriends(Level level = Level{12}) : Caller(level) { server::QuietenNeighbours(realm); }
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
  }

  void TapOn(const Object& thing) {
    LookAt(thing.Position());
    person.TapAt(OnScreen(thing.Position() + Vec3(0, 0.6f, 0)));
    test.Play(1.3);
  }
  void Back() {
    person.PressBack();
    test.Play(0.7);
  }
  void OnServer(const std::function<void(server::Player&)>& change) {
    realm.Do([&] { change(ServerPlayer()); });
    test.Play(1);
  }
  // One deed on each day, until the player and they have so many points.
  void GrowTo(int points, int theirFriend) {
    OnServer([&](server::Player& me) {
      for (int day = 0; server::IntimacyOf(realm, me.id, theirFriend) < points; ++day)
        server::Notify(me, theirFriend, SocialNotifyType::VisitFarm, {}, server::Now() - day * server::kDay);
    });
    test.Play(1);
  }
  void Refuse(const std::string& event) {
    test.server.game.refused[event] = NetWorkErrorCode::StateError;
    test.critic.Expect(event);
  }
};

}  // namespace game
