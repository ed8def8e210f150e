// The buff of beginners, which halves the time that things take, and fades after its last level.
#include <gtest/gtest.h>

#include "game/events/BuffModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

struct NewUserBuffTest : testing::Test, protected Farm {
  NewUserBuffTest() : Farm("", 1'750'000'000) {}
};

TEST_F(NewUserBuffTest, EndsLittleByLittleOnBothSides) {
  ASSERT_TRUE(test.PlayToHome());
  const auto reach = [this](int level) {
    const int exp = server::Data().levels.GetOrDefault(level)->exp;
    test.server.realm.Do([&] {
      server::GiveItems(ServerPlayer(), {{kExpKey, exp - server::CountItem(ServerPlayer(), kExpKey)}});
    });
  };
  const struct { int level, percent; } kSteps[] = {{3, 50}, {4, 33}, {5, 16}, {6, 0}};
  for (const auto& [level, percent] : kSteps) {
    reach(level);
    test.Play(2);
    for (const int product : {106, 206}) {  // a crop, and what a workshop makes
      const int usual = server::Data().items.GetOrDefault(product)->buildTime;
      const int takes = GameManager::BuffModule().GetItemProductTime(product);
      EXPECT_NEAR(takes, usual * (100 - percent) / 100, 1) << level;
      EXPECT_EQ(takes, server::PaceOf(ServerPlayer()).ProductTime(product)) << level;
    }
    EXPECT_EQ(person.Sees("PlayerUI/newUserBuffBtn"), percent == 50) << level;
  }
}

}  // namespace
}  // namespace game
