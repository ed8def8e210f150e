// The buff of beginners, which halves the time that things take.
#include <gtest/gtest.h>

#include "game/events/BuffModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

struct NewUserBuffTest : testing::Test, protected Farm {
  NewUserBuffTest() : Farm("", 1'750'000'000) {}
};

TEST_F(NewUserBuffTest, HalvesTimesOnBothSidesUntilLevelFour) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(1);
  const auto times = [&] {
    return std::pair(GameManager::BuffModule().GetItemProductTime(106),
                     server::PaceOf(ServerPlayer()).ProductTime(106));
  };
  const auto [atHome, onServer] = times();
  EXPECT_TRUE(person.Sees("PlayerUI/newUserBuffBtn"));
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, 152}}); });
  test.Play(2);
  EXPECT_EQ(times(), std::pair(2 * atHome, 2 * onServer));
  EXPECT_EQ(atHome, onServer);
  EXPECT_FALSE(person.Sees("PlayerUI/newUserBuffBtn"));
}

}  // namespace
}  // namespace game
