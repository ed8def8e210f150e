// The first minutes of a new player, through real touches and sockets.
#include <gtest/gtest.h>

#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "game/config/ConfigModule.h"
#include "game/home/Buildable.h"
#include "game/home/CameraPerspective.h"
#include "game/home/Plant.h"
#include "game/home/Selectable.h"
#include "game/home/Soil.h"
#include "game/map/BuildDataManager.h"
#include "game/map/BuildEdit.h"
#include "game/map/BuildManager.h"
#include "game/map/GridUtil.h"
#include "game/player/ItemIds.h"
#include "game/player/NewPlayerData.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Game.h"
#include "game/ui/UIModule.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/features/Snapshot.h"
#include "tests/Album.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Plays a new player's first tasks on the farm, which are sowing and harvesting, building a house
// and baking, by feeding finger events to a running client and reading the server's data directly.
// The fixture fills the new account on the server before it starts the game, so both sides begin
// from the same goods. After the main steps the tests turn each side's state into text of the same
// form and compare the two. Time passes in two ways: test.Play runs the game on, while
// test.clock.Step jumps over the time that growing and baking take.
constexpr int kBread = 206;

class FarmTest : public testing::Test {
 protected:
  // SignUp comes first because ServerPlayer looks the player up by the user id. The account is
  // filled before Start, so the bakery and the goods belong to the state that the client first
  // loads.
  FarmTest() {
    test.SignUp();
    test.server.realm.Do([&] {
      server::Player& player = ServerPlayer();
      auto& island = player.Edit<server::Island>();
      // The increment is done when this statement ends, so BeginProduction below gets the id of
      // this very bakery: with lastId 7 before, both use 8.
      island.buildings[++island.lastId] = {.unit = kBakery, .cell = {53, 0, 66}};
      server::BeginProduction(player, island.lastId);
      server::GiveItems(player, {{kWheat, 6}, {kExpKey, 12}});
    });
    test.game.Start();
  }
  // ASSERT_TRUE returns from its function, which a constructor doesn't allow, so reaching the home
  // screen is checked here. If it fails, the test body is skipped.
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }

  // The result holds for the camera as it stands now. After moving the camera, the tests run a
  // frame before they ask for a point.
  Vec2 OnScreen(Vec3 place) const { return Vec2(engine::Run::Get<Stage>().MainCamera()->ToWindow(place)); }
  Vec2 OnScreen(const Object& object) const { return OnScreen(object.Position()); }
  // Drags from a thing of the interface over those places, one after the other.
  void DragOver(std::string_view path, const std::vector<Soil*>& plots) {
    const Object* thing = person.Find(path);
    ASSERT_TRUE(thing) << path;
    Input& input = engine::Run::Get<Input>();
    // The finger goes down in the middle of the thing and gets a frame of its own, so the press is
    // handled before the first move arrives.
    Vec2 at = Box::Of(thing)->OnScreen().Center();
    input.Push(InputEvent::Finger(InputEvent::Kind::FingerDown, 0, at));
    test.Frame();
    for (const Soil* plot : plots) {
      const Vec2 to = OnScreen(*plot->object);
      // Six moves per stretch make a path instead of a jump. From x = 100 to x = 160 the finger
      // visits 110, 120 and so on up to 160. The cast to float matters, since whole numbers would
      // give 0 for the first five steps.
      for (int step = 1; step <= 6; ++step) {
        input.Push(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, glm::mix(at, to, float(step) / 6)));
        test.Frame();
      }
      // The next stretch starts where this one ended, and after the last plot this is also where
      // the finger lifts.
      at = to;
    }
    input.Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, at));
    test.Play(0.5);
  }

  // What both sides say that the player has, one line for each thing.
  std::string OfClient() {
    // The text must match OfServer letter for letter, including the order of the lines: first the
    // buildings, then the products. Slots with item 0 are empty and left out on both sides. Item
    // 206 in state 1 of building 3 gives "3 makes 206 state 1".
    std::string text;
    for (const auto& [uid, unit] : engine::Run::Get<BuildDataManager>().builtConstructions)
      text += fmt::format("{}: {} at {} turned {} state {}\n", uid, unit.unitId,
                          GridUtil::GetPosStr(unit.pos), unit.dir, int(unit.buildState));
    for (const auto& [uid, product] : GameManager::BuildTimeManager().Products())
      for (const ProductSlot& slot : product.output)
        if (slot.itemId != 0)
          text += fmt::format("{} makes {} state {}\n", uid, slot.itemId, int(slot.state));
    return text;
  }
  std::string OfServer() {
    std::string text;
    // The lambda fills text by reference, so this relies on Do having finished when it returns.
    test.server.realm.Do([&] {
      const ws::GetUserAssetResp state = server::TakeSnapshot(ServerPlayer());
      for (const ws::Unit& unit : state.unitlist())
        text += fmt::format("{}: {} at {} turned {} state {}\n", unit.id(), unit.unitid(), unit.gridpos(),
                            unit.dir(), unit.state());
      for (const ws::UserProductInfo& product : state.productlist())
        for (const ws::ProductInfo& slot : product.productinfo())
          if (slot.itemid() != 0)
            text +=
                fmt::format("{} makes {} state {}\n", product.uniqueunitid(), slot.itemid(), slot.state());
    });
    return text;
  }
  void ExpectSameCounts() {
    test.server.realm.Do([&] {
      const ws::GetUserAssetResp state = server::TakeSnapshot(ServerPlayer());
      // The server's list leads: for each item in it the client must hold the same number.
      for (const ws::CommonItem& item : state.resourcelist())
        EXPECT_EQ(GameManager::PlayerData().GetItemNum(item.itemid()), item.itemnumber())
            << "of " << item.itemid();
    });
  }
  // Works only after SignUp, as std::stoi throws when the user id isn't a number. Each caller here
  // is already inside realm.Do.
  server::Player& ServerPlayer() { return test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())); }

  TestGame test;
  Album album;
  // While the person waits or drags, this callback moves the game on frame by frame. It uses test,
  // which is declared earlier and therefore outlives it.
  Person person{[this](double) { test.Frame(); }};
};

TEST_F(FarmTest, SowsAndHarvestsTheFirstWheat) {
  const std::vector<Soil*> plots = Soil::GetSoils();
  ASSERT_EQ(plots.size(), 6u);
  // With zero seconds the camera jumps there at once, and the frame after it lets OnScreen work
  // with the new view.
  engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(*plots[0]->object, {.seconds = 0});
  test.Frame();
  // Both are counted before sowing, so the later checks show that seeds cost coins and that the
  // harvest brings more wheat than there was at the start.
  const int coins = GameManager::PlayerData().Coin(), wheat = GameManager::PlayerData().GetItemNum(kWheat);

  person.TapAt(OnScreen(*plots[0]->object));
  test.Play(1.2);
  album.Add("plantpanel");
  ASSERT_TRUE(person.Sees("PlantPanel")) << "a tap on an empty plot offers seeds";
  // One drag sows all three plots, as each plot that the finger passes gets its seed.
  DragOver("PlantPanel/seeds/0", {plots[0], plots[1], plots[2]});
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(plots[size_t(i)]->plant) << "plot " << i;
    EXPECT_EQ(plots[size_t(i)]->plant->unitId, kWheat);
  }
  EXPECT_LT(GameManager::PlayerData().Coin(), coins);
  EXPECT_FALSE(person.Sees("PlantPanel"));
  EXPECT_EQ(OfClient(), OfServer());
  ExpectSameCounts();

  // A minute is enough for the wheat to ripen. The second of play after it lets the game notice
  // the new time.
  test.clock.Step(60);
  test.Play(1);
  EXPECT_EQ(Soil::GetMellowPlantList().size(), 3u);
  person.TapAt(OnScreen(*plots[0]->object));
  test.Play(1.2);
  album.Add("harvest");
  ASSERT_TRUE(person.Sees("HarvestDialog"));
  DragOver("HarvestDialog/collectButton", {plots[0], plots[1], plots[2]});
  EXPECT_TRUE(Soil::GetMellowPlantList().empty());
  EXPECT_GT(GameManager::PlayerData().GetItemNum(kWheat), wheat);
  EXPECT_EQ(OfClient(), OfServer());
  ExpectSameCounts();
}

TEST_F(FarmTest, PlacesAHouseAndFinishesItAtOnce) {
  // The store offers it, and it stands where it fits.
  ASSERT_TRUE(person.Tap("craftBtn"));
  ASSERT_TRUE(person.WaitFor("BuildStoreDialog"));
  test.Play(1);
  album.Add("store");
  ASSERT_TRUE(person.Tap("BuildStoreDialog/ToggleGroup/4"));
  test.Play(1);
  album.Add("homes");
  ASSERT_TRUE(person.Tap("BuildStoreDialog/rows/0/back"));
  ASSERT_TRUE(person.WaitFor("BuildEdit/confirmButton"));
  test.Play(1.5);
  const Selectable* house = GameManager::UIModule().FindFrame<BuildEdit>()->selectObject;
  ASSERT_TRUE(house);
  EXPECT_TRUE(house->object->Get<Buildable>()->CheckIfCanBuild());
  album.Add("placing");
  // The same object is followed from placing to the finished house, through InBuilding,
  // BuildFinish and BuildComplete.
  const Ref<Object> placed = house->object;
  ASSERT_TRUE(person.Tap("BuildEdit/confirmButton"));
  test.Play(1);
  ASSERT_TRUE(placed);
  EXPECT_EQ(placed->Get<Selectable>()->IsBuildingState(), BuildState::InBuilding);
  EXPECT_EQ(OfClient(), OfServer());
  album.Add("building");

  // Gems buy the rest of the time.
  ASSERT_TRUE(person.Tap("BubbleBuilding/FinishNowBtn"));
  test.Play(1);
  EXPECT_EQ(placed->Get<Selectable>()->IsBuildingState(), BuildState::BuildFinish);
  album.Add("finished");
  // Counted after the gems have ended the building time but before the bubble is tapped, so the
  // rise in people belongs to the step from BuildFinish to BuildComplete.
  const int people = GameManager::PlayerData().GetItemNum(kPopulationKey);
  ASSERT_TRUE(person.Tap("BubbleBuildStatePrefab/onClickBtn"));
  test.Play(3);
  EXPECT_EQ(placed->Get<Selectable>()->IsBuildingState(), BuildState::BuildComplete);
  EXPECT_GT(GameManager::PlayerData().GetItemNum(kPopulationKey), people);
  EXPECT_EQ(OfClient(), OfServer());
  ExpectSameCounts();
}

TEST_F(FarmTest, BakesThreeBreadsAndBuysTheTimeOfOne) {
  // front() needs a list that isn't empty, so the bakery from the constructor must have reached
  // the client by now.
  const Object& bakery =
      *engine::Run::Get<BuildDataManager>().GetBuildsByBuildingType(BuildingType::Factory).front();
  engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(bakery.Position(), {.seconds = 0});
  test.Frame();
  person.TapAt(OnScreen(bakery.Position() + Vec3(0, 1, 0)));
  ASSERT_TRUE(person.WaitFor("ProductDialog"));
  test.Play(1);
  const int wheat = GameManager::PlayerData().GetItemNum(kWheat), gems = GameManager::PlayerData().Diamond();
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(person.Drag("ProductDialog/products/0", "ProductDialog/waitSlots"));
    test.Play(0.5);
  }
  album.Add("bakery");
  // Each bread takes three wheat as soon as it is queued, so three breads take 3 * 3 = 9. The six
  // from the constructor alone wouldn't be enough; the rest is what a new player already holds.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kWheat), wheat - 9);
  EXPECT_EQ(OfClient(), OfServer());

  // Gems finish the first, and the others take their time.
  ASSERT_TRUE(person.Tap("ProductDialog/finishButton"));
  test.Play(1);
  EXPECT_LT(GameManager::PlayerData().Diamond(), gems);
  // The bread that was paid for is in the store without a harvest tap. The other two are collected
  // by hand below, which makes 1 + 1 + 1 = 3.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kBread), 1);
  test.clock.Step(250);
  test.Play(1);
  album.Add("bread");
  ASSERT_TRUE(person.Tap("ProductDialog/harvest/0"));
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("ProductDialog/harvest/1"));
  test.Play(2);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kBread), 3);
  EXPECT_EQ(OfClient(), OfServer());
  ExpectSameCounts();
}

}  // namespace
}  // namespace game
