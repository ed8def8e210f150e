// From the terms to the first bread, with nothing but what a new player has: fingers and a minute or two.
#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/tasks/TaskModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class FirstMinuteTest : public testing::Test, protected Farm {
 protected:
  explicit FirstMinuteTest(bool isTaught = false) : Farm(NewDevice{.isTaught = isTaught}) {}

  void TapInSight(Vec3 place) {
    const Vec2 at = OnScreen(place);
    ASSERT_TRUE(at.x > 0 && at.y > 0 && at.x < Window().x && at.y < Window().y) << at.x << "," << at.y;
    person.TapAt(at);
    test.Play(1.2);
  }
  // Chooses the building in the store, which leads to the closed area where the building waits.
  void Build(int group, int tab, int unitId) {
    Tap("craftBtn");
    Tap(fmt::format("BuildStoreDialog/groups/{}", group));
    Tap(fmt::format("BuildStoreDialog/tabs/{}", tab));
    Tap(fmt::format("BuildStoreDialog/rows/{}/back", BuildingInfo::GetBuildNameById(unitId)));
    test.Play(1.2);
    TapInSight(GameManager::AreaModule().GetAreaBuVantorId(unitId)->object->Position());
    Tap("MaterialDialog/confirm");
  }
  static Vec2 Window() { return engine::Run::Get<Canvases>().Window(); }
  static int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }
};

TEST_F(FirstMinuteTest, BringsWheatAHouseAndBread) {
  Tap("AgreeDialog/confirmButton");
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  album.Add("minute-1-island");
  const std::vector<Soil*> plots = Soil::GetSoils();
  const int wheat = Count(kWheat), people = Count(kPopulationKey);
  for (const TaskCondition& hint : GameManager::TaskModule().TaskConditionInfos)
    EXPECT_NE(hint.unitid(), kFarmhouse) << "the next one waits behind a fence";

  TapInSight(plots[0]->object->Position());
  DragOver("HarvestDialog/collectButton", plots);
  album.Add("minute-2-harvest");
  EXPECT_EQ(Count(kWheat), wheat + 12);

  // This harvest is enough for the next level, which brings the bakery.
  ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog"));
  test.Play(2);
  album.Add("minute-3-level");
  Tap("UpgradeLevelDialog/confirm");
  TapInSight(plots[0]->object->Position());
  DragOver("PlantPanel/seeds/0", plots);
  // A house, while the wheat grows.
  ASSERT_NO_FATAL_FAILURE(Build(1, 4, kFarmhouse));
  album.Add("minute-4-house");
  Tap("BubbleBuildStatePrefab/onClickBtn", 2);
  EXPECT_GT(Count(kPopulationKey), people);
  ASSERT_NO_FATAL_FAILURE(Build(0, 1, kBakery));
  Tap("BubbleBuildStatePrefab/onClickBtn", 3);
  album.Add("minute-6-bakery");

  TapInSight(GameManager::UserResourceManager().GetConstructionAssets(kBakery)[0]->Position() +
             Vec3(0, 1, 0));
  for (int bread = 0; bread < 3; ++bread) {
    ASSERT_TRUE(person.Drag("ProductDialog/products/0", "ProductDialog/waitSlots"));
    test.Play(0.5);
  }
  Tap("ProductDialog/finishButton");
  Tap("SlotExpansionDialog/ok");
  album.Add("minute-7-bread");
  EXPECT_EQ(Count(kBread), 1);
  EXPECT_EQ(Count(kWheat), wheat + 12 - 9);

  EXPECT_LT(test.clock.RealTime(), 90) << "seconds until the first bread";
  // Client and server count their own seconds: wheat may ripen a moment earlier for one of them.
  test.PlayUntil([this] { return OfClient() == OfServer(); }, 2);
  EXPECT_EQ(OfClient(), OfServer());
}

class FirstTapTest : public FirstMinuteTest {
 protected:
  FirstTapTest() : FirstMinuteTest(true) {}
};

TEST_F(FirstTapTest, IsForTheFieldsOnceTheTermsAndOneLineAreRead) {
  Tap("AgreeDialog/confirmButton");
  ASSERT_TRUE(test.PlayToHome());
  ASSERT_TRUE(person.WaitFor("NpcInteractChatDialog"));
  test.Play(2);
  Tap("NpcInteractChatDialog/background", 2);
  album.Add("first-tap");
  TapInSight(Soil::GetSoils()[0]->object->Position());
  EXPECT_TRUE(person.Sees("HarvestDialog"));
}

}  // namespace
}  // namespace game
