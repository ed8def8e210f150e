// A boost for beginners, which halves the time that things take. The game's own sheets offer none, so that no
// level makes a farm slower.
#include <gtest/gtest.h>

#include "game/events/BuffModule.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "tests/game/events/BeginnersBoost.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Checks that the client's production times agree with the server's as a farmer climbs in level.
// Reach() moves the farmer by giving the experience that is missing, then plays on so that the
// client hears of it. Its tests climb upwards, since an earlier level would need experience taken
// away.
struct NewUserBuffTest : testing::Test, protected Farm {
  NewUserBuffTest() : Farm("", 1'750'000'000) {}
  void Reach(int level) {
    const int exp = server::Data().levels.GetOrDefault(level)->exp;
    test.server.realm.Do([&] {
      server::GiveItems(ServerPlayer(), {{kExpKey, exp - server::CountItem(ServerPlayer(), kExpKey)}});
    });
    test.Play(2);
  }
};

TEST_F(NewUserBuffTest, HalvesTimesOnBothSidesUpToItsLastLevel) {
  ASSERT_TRUE(test.PlayToHome());
  OfferBeginnersBoost();
  for (const int level : {3, 4}) {
    Reach(level);
    for (const int product : {kWheat, kBread}) {
      const int usual = server::Data().items.GetOrDefault(product)->buildTime;
      const int takes = GameManager::BuffModule().GetItemProductTime(product);
      // Whole-number division may drop half a second, hence the margin of 1: a time of 75 may come
      // out as 37 or 38. Client and server, though, must agree exactly.
      EXPECT_NEAR(takes, level == 3 ? usual / 2 : usual, 1) << level;
      EXPECT_EQ(takes, server::PaceOf(ServerPlayer()).ProductTime(product)) << level;
    }
    EXPECT_EQ(person.Sees("PlayerUI/newUserBuffBtn"), level == 3);
  }
}

TEST_F(NewUserBuffTest, NoLevelMakesAFarmSlower) {
  ASSERT_TRUE(test.PlayToHome());
  std::map<int, int> times;
  for (int level = 2; level <= 10; ++level) {
    if (level > GameManager::PlayerData().Level()) Reach(level);
    for (const BuildingConfData& building : server::Data().buildings.buildingDetailV2.detailList)
      for (const int product : building.productIdList) {
        const int takes = GameManager::BuffModule().GetItemProductTime(product);
        // The first time seen for a product stays in the map as its limit. On that first pass the
        // product is compared with itself; at later levels it must not take longer.
        EXPECT_LE(takes, times.try_emplace(product, takes).first->second) << product << " at " << level;
      }
  }
}

}  // namespace
}  // namespace game
