// The fish farm and the otters' pool, through real touches and sockets.
#include <gtest/gtest.h>

#include "engine/ui/Box.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/factories/PoolDialogs.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Construction.h"
#include "game/ui/UIModule.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Runs on a farm of level 36. The tests share uid: Open, or a test itself, sets it, and Record and
// Pool look up whatever it names, so neither may be called before that.
class PoolsTest : public testing::Test, protected Farm {
 protected:
  PoolsTest() : Farm(Level{36}) {}
  // Two more seconds let dialogs that open by themselves appear, so that closing them leaves a
  // free screen. If the home screen isn't reached, the fatal assertion keeps the test body from
  // running.
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
    GameManager::UIModule().CloseAllDialogs();
  }
  // Takes the first building of that kind, so the farm must have one: front() has no answer for an
  // empty list. The window is opened directly, not by a touch on the building.
  void Open(int unitId) {
    uid = engine::Run::Get<BuildDataManager>().GetUnits(unitId).front()->uid;
    AnimalDialog::ShowDialog(uid);
    test.Play(1);
  }
  const UserProduct& Record() const { return *GameManager::BuildTimeManager().GetProduct(uid); }
  Object& Pool() const { return *engine::Run::Get<BuildDataManager>().GetConstruction(uid)->object; }
  Uid uid = 0;
};

TEST_F(PoolsTest, AFishBecomesFillets) {
  const int sardine = engine::Run::Get<server::Content>().sheets.names.Get("fish_sardine");
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{sardine, 1}}); });
  test.Play(1);
  Open(kFishFarm);
  const Vec2 choice = Box::Of(person.Find("FishProductlDialog/products/3"))->OnScreen().Center();
  // A sideways drag of 200 along the list has to scroll it, not start work: the offset grows and
  // no slot is in production.
  person.DragAt(choice, choice - Vec2(200, 0));
  test.Play(1);
  EXPECT_GT(person.Find("FishProductlDialog/products")->Get<ListView>()->Offset().x, 0);
  EXPECT_FALSE(Record().Has(SlotStatus::InProduct));
  // Puts the list back at its start, as the next drag looks for products/1 where it lies on the
  // screen.
  person.Find("FishProductlDialog/products")->Get<ListView>()->SetOffset(Vec2(0));

  ASSERT_TRUE(person.Drag("FishProductlDialog/products/1", "FishProductlDialog/slots/0"));
  test.Play(1);
  album.Add("fish-farm");
  ASSERT_TRUE(Record().Has(SlotStatus::InProduct));
  // This is a copy, so the comparison below tells whether the swimmer has turned while the
  // explanation was opened and looked at.
  const Quat before = Pool().Find("Swimmer")->LocalRotation();
  Tap("helpButton");
  album.Add("fish-yields");
  EXPECT_EQ(person.Read("fishes/0/fishMeatCount"), "1");
  EXPECT_NE(Pool().Find("Swimmer")->LocalRotation(), before);
  Tap("FishProductDescDialog/CloseButton");

  // Fillets need no room among the fish.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{sardine, 50}}); });
  // Counted after the sardines have been given and before the product is taken, so that exactly
  // one more has to show.
  const int fillets = GameManager::PlayerData().GetItemNum(kFishMeat);
  test.clock.Step(3600);
  test.Play(2);
  Tap("FishProductlDialog/slots/0");
  EXPECT_EQ(person.Read("ItemCount/countText"), std::to_string(fillets + 1));
  EXPECT_EQ(Differences(), "");
  Tap("FishProductlDialog/CloseButton");
  LookAt(Pool().Position());
  album.Add("fish-pool");
}

TEST_F(PoolsTest, WhoLacksFilletsHasThoseThatAreDoneAndWhoLacksTheFishHasNone) {
  const int sardine = engine::Run::Get<server::Content>().sheets.names.Get("fish_sardine");
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{sardine, 1}}); });
  test.Play(1);
  // Here uid is set by hand, since Open would bring up the window that this test does without.
  uid = engine::Run::Get<BuildDataManager>().GetUnits(kFishFarm).front()->uid;
  UnattendedWork::ProductByUidAndItemId(uid, sardine);
  test.Play(1);
  test.clock.Step(3600);
  test.Play(2);
  const int fillets = GameManager::PlayerData().GetItemNum(kFishMeat);
  // The case that takes nothing comes first, since the other empties the slot. Lacking sardines
  // leaves the fillets as they were and the slot complete; lacking fillets adds 1 and clears it.
  // EXPECT_NE on two truth values demands that they are opposites.
  for (const auto& [lacking, taken] : {std::pair(sardine, 0), {kFishMeat, 1}}) {
    GameManager::productModule().TakeInLacking({{lacking, 1}});
    test.Play(1);
    EXPECT_EQ(GameManager::PlayerData().GetItemNum(kFishMeat), fillets + taken);
    EXPECT_NE(Record().Has(SlotStatus::Complete), taken > 0);
  }
  EXPECT_EQ(Differences(), "");
}

TEST_F(PoolsTest, TheOttersPlacesAreBoughtOneAfterTheOther) {
  Open(kOtterPool);
  album.Add("otters");
  // One place at a time is for sale: while 3 is offered, 4 is locked; once 3 is bought, 4 has the
  // button and 5 is the locked one.
  EXPECT_TRUE(person.Sees("AnimalOtterDialog/slots/4/locked"));
  Tap("AnimalOtterDialog/slots/3/expandButton");
  Tap("SlotExpansionDialog/ok");
  EXPECT_TRUE(person.Sees("AnimalOtterDialog/slots/4/expandButton"));
  EXPECT_TRUE(person.Sees("AnimalOtterDialog/slots/5/locked"));
  EXPECT_EQ(Differences(), "");

  ASSERT_TRUE(person.Drag("AnimalOtterDialog/products/0", "AnimalOtterDialog/slots/3"));
  test.Play(1);
  album.Add("otters-busy");
  GameManager::UIModule().CloseAllDialogs();
  LookAt(Pool().Position());
  test.Play(1);
  album.Add("otters-pool");
}

TEST_F(PoolsTest, WhoHasHadAPoolSinceItOpenedAtALowerLevelUsesIt) {
  // The level is lowered on the server after the farm was set up with its pool. The assertion
  // below makes sure that the game has heard of it before the window opens.
  test.server.realm.Do([&] { server::PayItems(ServerPlayer(), {{kLevelKey, 5}}); });
  test.Play(1);
  ASSERT_LT(GameManager::PlayerData().Level(), 36);
  Open(kOtterPool);
  ASSERT_TRUE(person.Drag("AnimalOtterDialog/products/0", "AnimalOtterDialog/slots/0"));
  test.Play(1);
  EXPECT_TRUE(Record().Has(SlotStatus::InProduct));
  EXPECT_EQ(Differences(), "");
}

}  // namespace
}  // namespace game
