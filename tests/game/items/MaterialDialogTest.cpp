// A construction that takes materials to be finished, through real touches and sockets.
#include "game/items/MaterialDialog.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/CameraPerspective.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Snapshot.h"
#include "tests/Album.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// The unit id ties the parts together: the fixture puts this building on the server, and the
// checks look for the same id in the server's snapshots and in the client's map.
constexpr int kSchool = 805;

class MaterialDialogTest : public testing::Test {
 protected:
  // Signs up with a school that only lacks its materials. The player has all of these but `missing`.
  void StartWithSchool(int missing) {
    // The sign-up comes first because ServerPlayer() looks the player up by the user id of the
    // login. The building and the items are then written before the game starts, so the client
    // meets them as part of its normal loading.
    test.SignUp();
    test.server.realm.Do([&] {
      server::Player& player = ServerPlayer();
      auto& island = player.Edit<server::Island>();
      // The raised lastId gives the building a fresh key. The state is still InBuilding, but
      // finish is 2, so the building time has long run out and just the materials are wanting.
      island.buildings[++island.lastId] = {
          .unit = kSchool, .cell = {53, 0, 66}, .state = BuildState::InBuilding, .start = 1, .finish = 2};
      // The first entry of the cost list is the one that the tests follow, and it appears in the
      // dialog as materials/0.
      material =
          engine::Run::Get<server::Content>().buildings.GetOrDefault(kSchool)->Copy(1)->costAfterList[0];
      server::GiveItems(player, {{material.id, material.num - missing}});
    });
    test.game.Start();
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
    // front() needs a building of this type on the map. The school that was just added is taken to
    // be the first.
    school = engine::Run::Get<BuildDataManager>().GetBuildsByBuildingType(BuildingType::Community).front();
    // With zero seconds the camera jumps instead of gliding. The frame after it lets the new view
    // take effect before ToWindow() turns the school's position into a touch.
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(*school, {.seconds = 0});
    test.Frame();
    person.TapAt(Vec2(engine::Run::Get<Stage>().MainCamera()->ToWindow(school->Position() + Vec3(0, 1, 0))));
    ASSERT_TRUE(person.WaitFor("MaterialDialog"));
    test.Play(1);
  }
  // Holds for each way of paying. The player had at most the exact amount, or bought up to it, so
  // nothing of the material may be left. The client's counts are then compared with what the
  // server's snapshot lists.
  void ExpectFinished() {
    test.Play(3);
    EXPECT_FALSE(person.Sees("MaterialDialog"));
    EXPECT_EQ(school->Get<Selectable>()->IsBuildingState(), BuildState::BuildComplete);
    EXPECT_EQ(GameManager::PlayerData().GetItemNum(material.id), 0);
    test.server.realm.Do([&] {
      const ws::GetUserAssetResp state = server::TakeSnapshot(ServerPlayer());
      for (const ws::CommonItem& item : state.resourcelist())
        EXPECT_EQ(GameManager::PlayerData().GetItemNum(item.itemid()), item.itemnumber())
            << "of " << item.itemid();
      for (const ws::Unit& unit : state.unitlist())
        EXPECT_TRUE(unit.unitid() != kSchool || unit.state() == int(BuildState::BuildComplete));
    });
  }
  server::Player& ServerPlayer() { return test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())); }

  TestGame test;
  Album album;
  // Whenever the person lets time pass, the callback runs a frame of the game. It uses `test`,
  // which is therefore declared, and so constructed, before it.
  Person person{[this](double) { test.Frame(); }};
  ItemConf material;
  Ref<Object> school;
};

TEST_F(MaterialDialogTest, WhoHasTheMaterialsPaysThem) {
  // An ASSERT inside the helper merely returns from the helper. The wrapper ends the test as well,
  // so that it doesn't go on with an empty `school`.
  ASSERT_NO_FATAL_FAILURE(StartWithSchool(0));
  EXPECT_FALSE(person.Sees("MaterialDialog/materials/0/get"));
  album.Add("materials");
  ASSERT_TRUE(person.Tap("MaterialDialog/confirm"));
  ExpectFinished();
}

TEST_F(MaterialDialogTest, WhatIsMissingCanBeBought) {
  ASSERT_NO_FATAL_FAILURE(StartWithSchool(1));
  album.Add("materials-missing");
  // The button looks disabled but still takes the tap, and then leads to the purchase instead of
  // the payment.
  EXPECT_TRUE(person.Find("MaterialDialog/confirm")->Get<Button>()->grey);
  ASSERT_TRUE(person.Tap("MaterialDialog/confirm"));
  ASSERT_TRUE(person.WaitFor("OrderMaterialPopup"));
  test.Play(1);
  album.Add("buy-materials");
  ASSERT_TRUE(person.Tap("OrderMaterialPopup/buy"));
  // No second tap on confirm is needed: a purchase that was reached through confirm also finishes
  // the building.
  ExpectFinished();
}

TEST_F(MaterialDialogTest, OneMaterialCanBeBoughtByItself) {
  ASSERT_NO_FATAL_FAILURE(StartWithSchool(2));
  ASSERT_TRUE(person.Tap("MaterialDialog/materials/0/get"));
  ASSERT_TRUE(person.WaitFor("OrderMaterialPopup"));
  test.Play(1);
  const int gems = GameManager::PlayerData().Diamond();
  // The price is read while the popup is open, to be compared with the gems that are gone
  // afterwards.
  const int price = std::stoi(person.Read("OrderMaterialPopup/price/costText"));
  EXPECT_GT(price, 0);
  ASSERT_TRUE(person.Tap("OrderMaterialPopup/buy"));
  test.Play(2);
  EXPECT_EQ(GameManager::PlayerData().Diamond(), gems - price);
  // The purchase covers the whole gap: the count goes from material.num - 2 to material.num.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(material.id), material.num);
  ASSERT_TRUE(person.Tap("MaterialDialog/confirm")) << "it still waits for the player";
  ExpectFinished();
}

TEST_F(MaterialDialogTest, AFingerThatRestsOnAMaterialIsToldItsName) {
  ASSERT_NO_FATAL_FAILURE(StartWithSchool(1));
  const auto expectTold = [&](std::string_view picture) {
    person.Hold(picture, 0.7);
    test.Play(0.5);
    EXPECT_EQ(person.Read("CommonItemBubble/nameText"), ItemInfo::GetNameByUnitId(material.id)) << picture;
    // The back key has to close the bubble alone, since the dialog or popup beneath it is used
    // again afterwards.
    person.PressBack();
    test.Play(0.5);
    EXPECT_FALSE(person.Sees("CommonItemBubble"));
  };
  expectTold("MaterialDialog/materials/0/about");
  ASSERT_TRUE(person.Tap("MaterialDialog/confirm"));
  ASSERT_TRUE(person.WaitFor("OrderMaterialPopup"));
  test.Play(1);
  expectTold("OrderMaterialPopup/items/0/cell");
  EXPECT_TRUE(person.Sees("OrderMaterialPopup")) << "only a tap leads away";
}

TEST_F(MaterialDialogTest, WhoHasTooFewGemsIsToldSo) {
  ASSERT_NO_FATAL_FAILURE(StartWithSchool(1));
  GameManager::PlayerData().SetItem(kDiamondKey, 1);
  ASSERT_TRUE(person.Tap("MaterialDialog/confirm"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("OrderMaterialPopup/buy"));
  test.Play(0.5);
  EXPECT_EQ(person.Read("OfferTipDialog/title"), "More gems");
  EXPECT_TRUE(person.Sees("MaterialDialog")) << "nothing was paid";
  EXPECT_EQ(GameManager::PlayerData().Diamond(), 1);
}

// A game that has been tampered with gets neither a building nor goods for nothing.
TEST_F(MaterialDialogTest, TheServerTakesThePrice) {
  test.critic.Expect("not enough of");
  ASSERT_NO_FATAL_FAILURE(StartWithSchool(1));
  // Skips the dialog and asks for the finished building directly, with one piece of the material
  // still wanting.
  GameManager::BuildDataModule().CollectUnit(
      {engine::Run::Get<BuildDataManager>().GetUnits(kSchool)[0]->uid});
  ws::ExchangeResourcesReq request;
  request.add_itemlist()->set_itemid(material.id);
  request.mutable_itemlist(0)->set_itemnumber(1000);
  WebsocketClient::SendEvent("resource.props.exchange", request);
  test.Play(2);
  test.server.realm.Do([&] {
    EXPECT_EQ(server::CountItem(ServerPlayer(), material.id), material.num - 1);
    const ws::GetUserAssetResp state = server::TakeSnapshot(ServerPlayer());
    // The building was stored as InBuilding and is reported as BuildFinish: its time is over, but
    // it is unpaid. BuildComplete would mean that the request had gone through.
    for (const ws::Unit& unit : state.unitlist())
      EXPECT_TRUE(unit.unitid() != kSchool || unit.state() == int(BuildState::BuildFinish));
  });
}

}  // namespace
}  // namespace game
