// One sign-in follows another, and nothing of the first is in its way.
#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "game/app/ReConnectDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/shell/Situation.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// The tests sign in once, then again as somebody else or after the splash, and at the end compare
// the client's account of things with the server's: equal sides mean that nothing of the first
// sign-in was mixed into the second.
struct NextSignInTest : testing::Test, protected Farm {
  // Gives the stars on the server, inside its realm, and then plays on so that the news can reach
  // the client before a test looks at it.
  void GiveExperience(int amount) {
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, amount}}); });
    test.Play(2);
  }
  // Signs up before the splash returns, so that the sign-in which begins there is already that of
  // the new guest. A failed ASSERT_TRUE leaves this helper but not the test that called it.
  void SignInAsNewGuest() {
    test.SignUp();
    test.game.ReShowSplash();
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }
};

TEST_F(NextSignInTest, TheNextGuestRisesFromLevelOne) {
  ASSERT_TRUE(test.PlayToHome());
  GiveExperience(2000);
  // The first guest must stand well above level one, or a level left behind could not be told from
  // a fresh start.
  ASSERT_GT(GameManager::PlayerData().Level(), 3);
  SignInAsNewGuest();
  GiveExperience(12);
  EXPECT_TRUE(person.Sees("UpgradeLevelDialog"));
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(NextSignInTest, TheIslandComesBackWithoutAnError) {
  ASSERT_TRUE(test.PlayToHome());
  // Opened after the first sign-in, so that errors logged before the second one aren't counted.
  const LogCapture log;
  test.game.ReShowSplash();
  ASSERT_TRUE(test.PlayToHome());
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kCoinKey, 7}}); });
  test.Play(2);
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  EXPECT_TRUE(person.Sees("PlayerUI/settingBtn"));
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(NextSignInTest, WhatWaitedForOnePlayerNeverReachesTheNext) {
  ASSERT_TRUE(test.PlayToHome());
  engine::Run::Get<Situation>().isOnGetUserAssets = false;  // as while a state is under way
  GiveExperience(2000);
  SignInAsNewGuest();
  EXPECT_EQ(GameManager::PlayerData().Level(), 1);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(NextSignInTest, ASlowSignInIsBegunAgainJustAsItSucceeds) {
  ASSERT_TRUE(test.PlayToHome());
  World& world = engine::Run::Get<World>();
  world.Pause(true);
  test.clock.Sleep(301);
  world.Pause(false);
  // Stops between two states: the data of the new sign-in is in, but home isn't reached yet. That
  // is where the late question gets its answer.
  ASSERT_TRUE(test.PlayUntil([&] { return engine::Run::Get<Situation>().dataProcessed; }));
  ReConnectDialog::ShowDialog(true);  // the splash has lost its patience
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  test.Play(5);
  EXPECT_TRUE(person.Sees("craftBtn"));
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(NextSignInTest, RecordsGoWhileTheIslandFills) {
  auto& map = engine::Run::Get<BuildDataManager>();
  ASSERT_TRUE(test.PlayUntil([&] { return !map.constructions.empty(); }));
  ASSERT_FALSE(Run::Get<Situation>().isInitBuild);
  // Removes the building at which the filling of the island waits, and one that is still to be placed.
  const Uid last =
      std::ranges::max_element(map.constructions, {}, [](const auto& entry) { return entry.first; })->first;
  map.RemoveConstruction(last);
  // The map is in order of its keys, so this is the highest uid left. It needs at least one built
  // record to remain after the first removal.
  map.RemoveConstruction(map.builtConstructions.rbegin()->first);
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_EQ(map.constructions.size(), map.builtConstructions.size());
}

struct BeforeTheSignInTest : testing::Test, protected Farm {
  BeforeTheSignInTest() : Farm(NewDevice()) {}
};

TEST_F(BeforeTheSignInTest, TheTermsWaitForAsLongAsItTakes) {
  ASSERT_TRUE(person.WaitFor("AgreeDialog"));
  // Ten minutes pass in one step. A limit on the sign-in would have run out by then and would show
  // its question in the second played next.
  test.clock.Step(600);
  test.Play(1);
  EXPECT_FALSE(person.Sees("ReConnectDialog"));
  EXPECT_TRUE(person.Sees("AgreeDialog"));
}

}  // namespace
}  // namespace game
