// Rearranging the whole island, through real touches and sockets.
#include "engine/ui/Box.h"
#include "game/map/edit/BatchEdit.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/scene/world/Construction.h"
#include "game/shell/Reconnection.h"
#include "server/features/Island.h"
#include "server/features/Rewards.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

// Drives the mode in which buildings are packed into a stash, set down again, and then kept or put
// back together. The fixture gives two snowmen on the server, notes the server's state in before
// and opens the mode, so a test body starts inside it. Changes are made mainly by taps and drags.
// OfServer() is then compared with before to see whether something was sent, and Differences() has
// to come back empty. Several tests break the mode off instead, by a reload, a new building or a
// cut connection.
constexpr IVec3 kLampCell{47, 0, 58};
constexpr int kSnowman = 54005;

class StashModeTest : public Builder {
 protected:
  // The snowmen are given before Builder::SetUp and the snapshot is taken after it, so they
  // already belong to before. If an ASSERT fails here, GoogleTest skips the test body.
  void SetUp() override {
    test.server.realm.Do([&] { server::GiveReward(ServerPlayer(), kSnowman, 2); });
    Builder::SetUp();
    before = OfServer();
    ASSERT_TRUE(person.Tap("editBtn"));
    test.Play(1);
    Press("tmpBuildButton");
  }
  // A failed ASSERT_TRUE only leaves this helper, and the caller runs on. Tests therefore wrap
  // longer helpers such as Rearrange in ASSERT_NO_FATAL_FAILURE.
  void Answer(std::string_view button) {
    ASSERT_TRUE(person.Tap(fmt::format("ExtensionPopupDialog/{}", button)));
    test.Play(2.5);
  }
  // The tab is found by the enum's number, so renumbering BuildingType changes the path looked up
  // here.
  void Choose(BuildingType type) {
    ASSERT_TRUE(person.Tap(fmt::format("stashPanel/kinds/{}/tab", int(type))));
    test.Play(0.4);
  }
  // The button's path names no kind, so the tab has to be chosen first. The popup then has to be
  // answered before anything else is pressed.
  void StoreAll(BuildingType type) {
    Choose(type);
    Press("storeAll");
    Answer("sureBtn");
  }
  Vec2 Middle(std::string_view path) { return Box::Of(person.Find(path))->OnScreen().Center(); }
  // Drags the first thing of the list onto the island.
  void DragOut(IVec3 cell) {
    // The camera moves first, because OnScreen below depends on where it looks.
    LookAt(cell);
    const Vec2 from = Middle("buildList/0");
    // The list scrolls lengthwise, so the finger first goes 250 sideways to pull the entry out,
    // and only then to the cell.
    person.DragAlong({from, from + Vec2(250, 0), OnScreen(At(cell))});
    test.Play(0.5);
  }
  // Changes of all three kinds: a house moves, a lamp leaves, a snowman comes.
  void Rearrange() {
    // Relies on the mode opening with the snowmen at the head of the list. The target is (47, 0,
    // 58) moved by -6 and -5, which is (42, 0, 52).
    DragOut(kLampCell + IVec3(0, 0, -6) + IVec3(-5, 0, 0));
    Press("confirmButton");
    Press("cancelButton");  // the second snowman
    TapCell(kLampCell);
    ASSERT_EQ(Held()->unitId, kLamp);
    Press("takeInButton");
    // This also leaves the house tab chosen, so the next DragOut takes a house and not the lamp
    // just stored.
    StoreAll(BuildingType::Tenement);
    DragOut(kMeadow);
    ASSERT_EQ(Held()->Cell(), kMeadow);
    Press("confirmButton");
  }

  BatchEdit& batch = engine::Run::Get<BatchEdit>();
  const NewPlayerData& player = GameManager::PlayerData();
  // The server's state as text, from before the mode was opened.
  std::string before;
};

TEST_F(StashModeTest, NothingIsSentUntilAllOfItIsKept) {
  ASSERT_NO_FATAL_FAILURE(Rearrange());
  EXPECT_EQ(OfServer(), before);
  Press("tmpConfirmButton");
  EXPECT_FALSE(batch.IsOpen());
  EXPECT_EQ(map.GetUnits(kFarmhouse).front()->pos, kMeadow);
  EXPECT_EQ(map.GetUnits(kSnowman).size(), 1u);
  // Two snowmen were given and one now stands on the island, so one is left in store. The lamp was
  // taken in once.
  EXPECT_EQ(player.GetBuildTakeInNum(kSnowman), 1);
  EXPECT_EQ(player.GetBuildTakeInNum(kLamp), 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StashModeTest, EverythingIsStashedAndComesBack) {
  ASSERT_NO_FATAL_FAILURE(Rearrange());
  // The house is stashed a second time here, since Rearrange had set it down on the meadow.
  for (const BuildingType type : BatchEdit::kTmpBuildingTypes) StoreAll(type);
  EXPECT_EQ(batch.Stash(BuildingType::Factory).size(), 1u);
  EXPECT_TRUE(map.GetBuildsByBuildingType(BuildingType::Garnish).empty());
  EXPECT_FALSE(map.GetBuildsByBuildingType(BuildingType::Special).empty()) << "the harbor stays";
  Choose(BuildingType::Garnish);
  LookAt({52, 0, 60});
  album.Add("stash-all");

  // With this much still in the stash, keeping is turned down with a tip and the mode stays open,
  // so the return button can be tried next.
  Press("tmpConfirmButton");
  EXPECT_EQ(person.Read("TipManager/textDescrip"), Says("TmpBuildIsHava"));
  Press("tmpReturnButton");
  Answer("cancelBtn");
  ASSERT_TRUE(batch.IsOpen());
  Press("tmpReturnButton");
  Answer("sureBtn");
  album.Add("stash-undone");
  EXPECT_EQ(OfServer(), before);
  EXPECT_EQ(Differences(), "");
  for (const auto& [uid, building] : map.constructions) EXPECT_TRUE(building->object->Active()) << uid;
}

TEST_F(StashModeTest, TheBackKeyAsksBeforeItPutsEverythingBack) {
  StoreAll(BuildingType::Tenement);
  // The first round declines and must leave the mode open for the second, which agrees and closes
  // it.
  for (const bool isSure : {false, true}) {
    person.PressBack();
    test.Play(1);
    ASSERT_TRUE(person.Sees("ExtensionPopupDialog"));
    ASSERT_TRUE(batch.IsOpen());
    // A second press of the back key closes the question itself and counts as a no.
    isSure ? Answer("sureBtn") : person.PressBack();
    test.Play(0.5);
    EXPECT_FALSE(person.Sees("ExtensionPopupDialog"));
    EXPECT_EQ(batch.IsOpen(), !isSure);
  }
  EXPECT_EQ(Differences(), "");
}

TEST_F(StashModeTest, AFieldIsRebuiltPlotByPlotWithItsCrops) {
  engine::Run::Get<BuildManager>().PlantByNpc(*Soil::GetSoils().front(), kWheat);
  StoreAll(BuildingType::Till);
  // The bound of 20 keeps a stash that never empties from hanging the test.
  for (int step = 0; step < 20 && !batch.ConfirmTmpBuildStashPanelDic(); ++step) {
    // After a confirm the next plot may already be in hand, so a drag is needed only when nothing
    // is held. The first goes to kMeadow, a later one 4 cells beside it.
    if (!Held()) DragOut(kMeadow - IVec3(0, 0, step > 0 ? 4 : 0));
    if (step == 2) album.Add("stash-placing");
    Press("confirmButton");
  }
  Press("confirmButton");
  Press("tmpConfirmButton");
  ASSERT_FALSE(batch.IsOpen());
  EXPECT_NE(OfServer(), before);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StashModeTest, WhatIsDraggedOntoThePanelIsStashed) {
  TapCell(kLampCell);
  // Grabs the lamp 1.5 above its cell, on its body and not on the ground. The tap before has
  // already selected it.
  person.DragAt(OnScreen(At(kLampCell) + Vec3(0, 1.5f, 0)), Middle("buildList"));
  test.Play(0.5);
  EXPECT_FALSE(Held());
  // The two snowmen given in SetUp and this lamp make three.
  ASSERT_EQ(batch.Stash(BuildingType::Garnish).size(), 3u);

  // Neither a drag along the list nor one that ends on the panel takes anything out.
  const Vec2 entry = Middle("buildList/0");
  // One drag runs 100 along the list, the other 40 across it, well short of the 250 in DragOut.
  person.DragAt(entry, entry - Vec2(0, 100));
  person.DragAt(entry, entry - Vec2(40, 0));
  EXPECT_FALSE(Held());
}

TEST_F(StashModeTest, TheHintNamesWhatIsHeldAndATapOnAnotherBuildingTakesThatOne) {
  DragOut(kMeadow);
  Press("confirmButton");
  ASSERT_EQ(Held()->unitId, kSnowman) << "the next one";
  const std::string name = ItemInfo::GetNameByUnitId(kSnowman).Str();
  EXPECT_NE(person.Read("BuildEdit/hint").find(name), std::string::npos);
  TapCell(kLampCell);
  EXPECT_EQ(Held()->unitId, kLamp);
}

TEST_F(StashModeTest, HoweverItIsCutShortNothingIsLostOrDoubled) {
  ASSERT_NO_FATAL_FAILURE(Rearrange());
  // Rearrange leaves the house tab chosen. The decoration dragged out next is still in hand when
  // the reload comes.
  Choose(BuildingType::Garnish);
  DragOut(kMeadow + IVec3(0, 0, -4));
  engine::Run::Get<Reconnection>().ReloadData();
  test.Play(2);
  EXPECT_EQ(OfServer(), before);
  EXPECT_EQ(Differences(), "");

  Press("tmpBuildButton");
  // Called directly, so no question has to be answered, and the windows are closed just 0.3
  // seconds later.
  batch.StoreAll(BuildingType::Garnish);
  test.Play(0.3);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(2);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StashModeTest, ANewBuildingOrASignInFindsTheIslandAsItWas) {
  const size_t trees = map.GetUnits(kTree).size();
  ASSERT_NO_FATAL_FAILURE(Rearrange());
  engine::Run::Get<BuildManager>().StartBuilding(kTree, BuildUseType::Normal);
  test.Play(1);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), Says("stash_mode_interrupted"));
  EXPECT_FALSE(batch.IsOpen());
  EXPECT_EQ(Differences(), "");
  Press("confirmButton");
  EXPECT_EQ(map.GetUnits(kTree).size(), trees + 1);
  Press("cancelButton");

  ASSERT_TRUE(person.Tap("editBtn"));
  test.Play(1);
  Press("tmpBuildButton");
  ASSERT_NO_FATAL_FAILURE(Rearrange());
  Choose(BuildingType::Garnish);
  DragOut(kMeadow + IVec3(0, 0, -4));
  test.game.ReShowSplash();
  test.Play(5);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StashModeTest, WhoIsInterruptedHearsThatAllWentBack) {
  ASSERT_NO_FATAL_FAILURE(Rearrange());
  GameManager::UIModule().CloseAllDialogs();
  test.Play(0.5);
  EXPECT_EQ(person.Read("TipManager/textDescrip"), Says("stash_mode_interrupted"));
  EXPECT_FALSE(batch.IsOpen());
  EXPECT_EQ(Differences(), "");
}

struct CrowdedIslandTest : StashModeTest {
  // The lamps must be on the server before the base SetUp runs, so that they count as part of the
  // island the test starts with.
  void SetUp() override {
    test.server.realm.Do([&] {
      for (int lamp = 0; lamp < 12; ++lamp) server::PutBuilding(ServerPlayer(), kLamp);
    });
    StashModeTest::SetUp();
  }
};

TEST_F(CrowdedIslandTest, WhoPacksItAllAwayIsAskedAndCanPutItBackLater) {
  const size_t lamps = map.GetUnits(kLamp).size();
  StoreAll(BuildingType::Garnish);
  Press("tmpConfirmButton");
  album.Add("stash-keep");
  Answer("cancelBtn");
  ASSERT_TRUE(batch.IsOpen());
  Press("tmpConfirmButton");
  Answer("sureBtn");
  ASSERT_FALSE(batch.IsOpen());
  EXPECT_TRUE(map.GetUnits(kLamp).empty());
  EXPECT_EQ(Differences(), "");

  // A fresh round, begun after the empty island was kept. Returning now brings the stored lamps
  // back and leaves the mode open, so this has to be confirmed as well.
  Press("tmpBuildButton");
  Press("tmpReturnButton");
  album.Add("stash-restore");
  Answer("sureBtn");
  Press("tmpConfirmButton");
  ASSERT_FALSE(batch.IsOpen());
  EXPECT_EQ(map.GetUnits(kLamp).size(), lamps);
  EXPECT_EQ(player.GetBuildTakeInNum(kLamp), 0);
  EXPECT_EQ(Differences(), "");
}

TEST_F(StashModeTest, ALostConnectionAtTheEndLeavesBothSidesEqual) {
  // Whether the last change got through is left open, so only the sum is checked. A snowman set
  // down adds one building and takes one from the store, a lamp taken in does the reverse, and a
  // moved house changes neither.
  const size_t things = map.builtConstructions.size() + size_t(player.GetTakeAllCount());
  ASSERT_NO_FATAL_FAILURE(Rearrange());
  test.web.Cut();
  BuildEdit::Find()->tmpConfirmButton->onClick.Raise();
  ASSERT_TRUE(person.WaitFor("ReConnectDialog"));
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  test.Play(2);
  EXPECT_EQ(map.builtConstructions.size() + size_t(player.GetTakeAllCount()), things);
  EXPECT_EQ(Differences(), "");
}

}  // namespace
}  // namespace game
