/*
 * Raises a player's level by giving experience on the server and follows what the client makes of
 * it: the bar that fills, the window that celebrates, the gifts that fly out of it and the badges
 * that stay behind. Most tests call Reach and then wait for UpgradeLevelDialog, since the level
 * arrives first and the window only after the bar's show. Several put something in the way, such
 * as another window, a held finger or a lost connection, and check that the celebration waits and
 * still comes.
 */
#include "engine/core/EventBus.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Group.h"
#include "engine/ui/Slider.h"
#include "game/account/login/ChoiceDialog.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/events/AchievementsDataManager.h"
#include "game/items/CommonRewardDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/store/BuildOffer.h"
#include "game/orders/PlaneDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelDialog.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/LevelModule.h"
#include "game/player/level/LocalLevelUp.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/scene/SpecialTaps.h"
#include "game/scene/hud/HomeButton.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/ScreenRoom.h"
#include "game/ui/UIModule.h"
#include "game/ui/Words.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// The game has to be at home before a test begins, because Reach works out its gift from the
// experience that the client knows by then.
class LevelTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(0.5);
  }
  // Gives only what is missing up to the row of that level. Rows count from 0, so level 3 is row
  // 2. The sum is taken from the client's balance, so an earlier gift must have arrived before the
  // next call.
  void Reach(int level) {
    const int exp = LevelInfo::GetLevelDataList()[size_t(level - 1)].exp - GameManager::PlayerData().Exp();
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, exp}}); });
  }
};

TEST_F(LevelTest, ANewLevelShowsWhatItUnlocksBeforeItCanBeClosed) {
  Reach(3);
  ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog"));
  person.Wait(0.3);
  EXPECT_FALSE(person.Sees("ResourceFlightNode"));
  Album::Add("level_star");
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog/confirm")) << "it is there once it can be used";
  // A tap in the corner and the Back key both come before the confirm button is there, and neither
  // may close the window. That it is still open is checked below.
  person.TapAt({5, 5});
  person.PressBack();
  ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog/confirm", 3));
  person.Wait(0.8);
  EXPECT_FALSE(person.Sees("ResourceFlightNode")) << "its gifts wait for the player's hand";
  ASSERT_TRUE(person.Sees("UpgradeLevelDialog"));
  EXPECT_EQ(person.Read("UpgradeLevelDialog/newLevel"), "3");
  const std::string first = ItemInfo::GetNameByUnitId(LevelInfo::GetLevelUnlockItemList(3).at(0));
  EXPECT_TRUE(person.Tap("UpgradeLevelDialog/unlocks/0/cell"));
  person.Wait(0.4);
  EXPECT_EQ(person.Read("CommonItemBubble/nameText"), first);
  Album::Add("level_up");
  // The place of the coins is read before the tap, since the window is gone soon after it.
  const Vec2 coins = Box::Of(person.Find("UpgradeLevelDialog/gains/itemIcon"))->OnScreen().Center();
  EXPECT_TRUE(person.Tap("UpgradeLevelDialog/confirm"));
  ASSERT_TRUE(person.WaitFor("ResourceFlightNode", 0.2)) << "its coins and gems fly out of the window";
  // The flight may have moved a little by now, so it only has to be near the place where the coins
  // stood.
  EXPECT_LT(glm::distance(Box::Of(person.Find("ResourceFlightNode"))->OnScreen().Center(), coins), 250);
  Album::Add("level_gift");
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog"));
  EXPECT_EQ(OfClient(), OfServer());

  EXPECT_TRUE(person.Tap("levelButton"));
  person.Wait(0.5);
  Album::Add("level");
  EXPECT_EQ(person.Read("LevelDialog/nextLevel"), "New at level 4");
}

TEST_F(LevelTest, GiftsMeetOnlyForAMoment) {
  Reach(3);
  ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog/confirm", 5));
  person.Wait(1);
  ASSERT_TRUE(person.Tap("UpgradeLevelDialog/confirm"));
  int met = 0;
  // The frame advances in the loop's step, so the first look comes right after the tap, before
  // anything has moved on.
  for (int frame = 0; frame < 12; ++frame, test.Frame()) {
    Album::Add(fmt::format("level-gifts-{:02}", frame));
    std::vector<Vec2> seen;
    for (const auto& scene : Run::Get<World>().Scenes())
      for (Object* root : scene->Roots())
        for (const ResourceFlightNode* gift : root->GetAllInChildren<ResourceFlightNode>()) {
          const Vec2 place = Box::Of(gift->object)->OnScreen().Center();
          // Each gift is compared with those already seen in this frame, so a pair counts once.
          // Three gifts on one spot make 0 + 1 + 2 = 3 meetings, and all twelve frames together
          // may have four at most.
          for (const Vec2 other : seen) met += glm::distance(place, other) < 45;
          seen.push_back(place);
        }
  }
  EXPECT_LT(met, 5);
}

TEST_F(LevelTest, NothingGivesTheLevelAwayBeforeItsStar) {
  // Other things are on their way to the player when the level comes, so the bars are already
  // busy.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kWheat, 1}, {kBread, 1}}, .addData = AddData::Done, .startPos = {300, 300}});
  Reach(3);
  // From here on the client knows the new level, yet the bar has to go on showing the old one
  // until the window opens.
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::PlayerData().Level() == 3; }));
  test.Play(0.4);
  bool wasFull = false;
  for (int frame = 0; frame < 100 && !person.Sees("UpgradeLevelDialog"); ++frame, test.Frame()) {
    ASSERT_EQ(person.Read("ResourceBars/level/number"), "2");
    ASSERT_EQ(Run::Get<TheUI>().Screen()->object->Get<Group>()->alpha, 0)
        << "its buttons would soon go again";
    // This is overwritten in each frame and not gathered up, so what remains is the last frame
    // before the window: the bar must be full just then.
    wasFull = person.Find("ResourceBars/level/slider")->Get<engine::Slider>()->value == 1;
  }
  EXPECT_TRUE(wasFull);
  EXPECT_TRUE(person.Sees("UpgradeLevelDialog"));
}

TEST_F(LevelTest, TheBarIsSeenToFillAlsoByWhoComesOutOfAWindowThatHidIt) {
  // Holding the room for money alone hides the level bar, as a window would. The hold ends only
  // once the level has arrived, so the bar has to come back for its show.
  engine::Hold room = Run::Get<ScreenRoom>().Take(PlayerUIState::Money);
  test.Play(0.5);
  const auto* bar = person.Find("ResourceBars/level")->Get<Group>();
  ASSERT_EQ(bar->alpha, 0);
  Reach(3);
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::PlayerData().Level() == 3; }));
  room.End();
  float seen = 0;
  // The highest alpha is kept, because the bar may be fading in or out in any single frame. It has
  // to have been fully visible at least once.
  for (int frame = 0; frame < 100 && !person.Sees("UpgradeLevelDialog"); ++frame, test.Frame())
    seen = std::max(seen, bar->alpha);
  EXPECT_TRUE(person.Sees("UpgradeLevelDialog"));
  EXPECT_EQ(seen, 1);
}

// Starts at level 30 and has no SetUp of its own, so its test plays to the home screen itself.
struct LateLevelTest : testing::Test, protected Farm {
  LateLevelTest() : Farm(Level{30}) {}
};

TEST_F(LateLevelTest, TheNextLevelAlsoBringsMoreOfWhatThePlayerHas) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(0.5);
  Tap("levelButton");
  Album::Add("level_late");
  std::vector<int> ids;
  LevelModule::AddGridItems(ids, 31);
  // The cells follow the order of this list, so the place of the field in it is the number of its
  // cell. If it were absent, the place would equal the size and the next line would stop the test.
  const auto place = std::ranges::find(ids, kPlowland) - ids.begin();
  ASSERT_LT(place, std::ssize(ids));
  EXPECT_EQ(person.Read(fmt::format("LevelDialog/unlocks/{}/more", place)), "+1");
  EXPECT_FALSE(person.Sees("LevelDialog/unlocks/0/more")) << "that is new";
  // The player is at 30 and the main cells show level 31, so what lies ahead begins with 32.
  EXPECT_EQ(person.Read("LevelDialog/ahead/0/more"), "Lv. 32");
  EXPECT_EQ(person.Read("LevelDialog/ahead/0/itemName"), "Sandwiches");
}

TEST_F(LevelTest, ALevelThatWasReachedWithoutALineIsCelebratedAfterwards) {
  test.critic.Tolerate("");
  // The line is cut before the experience is given, so the client can learn of its level only
  // after it has connected again.
  test.web.Cut();
  Reach(3);
  ASSERT_TRUE(person.WaitFor("ReConnectDialog/confirmButton"));
  person.Wait(0.5);
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog"));
}

TEST_F(LevelTest, ANewLevelIsCelebratedOverAWindowWhichIsThereAgainAfterwards) {
  int level = GameManager::PlayerData().Level();
  const std::pair<const char*, std::function<void()>> windows[] = {
      {"PlaneDialog", [] { PlaneDialog::ShowDialog(OrderPanelType::Self); }},
      {"BuildStoreDialog", [this] { person.Tap("craftBtn"); }},
      {"LevelDialog", [this] { person.Tap("levelButton"); }}};
  for (const auto& [window, open] : windows) {
    SCOPED_TRACE(window);
    open();
    ASSERT_TRUE(person.WaitFor(window));
    // The level goes up by one for each window, since a level that has been reached can't be
    // celebrated twice.
    Reach(++level);
    ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog/confirm", 6));
    Album::Add(fmt::format("level-over-{}", window));
    // The covered window isn't closed but made invisible. The same group is read again after the
    // celebration, which shows that it came back and wasn't opened anew.
    const auto* covered = person.Find(window)->Get<engine::Group>();
    EXPECT_EQ(covered->alpha, 0) << "one window is seen at a time";
    person.Wait(2);
    person.Tap("UpgradeLevelDialog/confirm");
    person.Wait(1);
    ASSERT_TRUE(person.Sees(window));
    EXPECT_EQ(covered->alpha, 1);
    // Back closes the window, so that the next one opens over the island alone.
    person.PressBack();
    person.Wait(2);
  }
}

TEST_F(LevelTest, ANewLevelIsToldAtOnceWhereItsCelebrationHasToWait) {
  // This window holds the celebration back for as long as it is open, so a short tip gives the
  // news meanwhile. The full window still follows when the way is free.
  ChoiceDialog::ShowDialog(std::make_shared<LoginUserInfo>());
  ASSERT_TRUE(person.WaitFor("ChoiceDialog"));
  Reach(3);
  ASSERT_TRUE(person.WaitFor("TipManager/textDescrip", 6));
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "Level 3!");
  person.Wait(2);
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog"));
  GameManager::UIModule().CloseAllDialogs();
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog"));
}

TEST_F(LevelTest, ANewLevelIsToldOnceThePrizeThatBringsItIsHandedOver) {
  CommonRewardDialog::ShowDialog("", "", {{kCoinKey, 5}});
  ASSERT_TRUE(person.WaitFor("CommonRewardDialog"));
  Reach(3);
  // Unlike under the choice dialog, no tip may appear here. The wait runs its full six seconds to
  // show it, and the celebration comes after the prize is closed.
  EXPECT_FALSE(person.WaitFor("TipManager/textDescrip", 6));
  GameManager::UIModule().CloseAllDialogs();
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog"));
}

TEST_F(LevelTest, ANewLevelComesRightAfterItsStarsButNotUnderAFinger) {
  using engine::InputEvent;
  auto& input = Run::Get<engine::Input>();
  Reach(3);
  input.Push(InputEvent::Finger(InputEvent::Kind::FingerDown, 0, {640, 300}));
  // The press gets a frame of its own before the finger moves, so the game sees a touch that turns
  // into a drag.
  test.Frame();
  input.Push(InputEvent::Finger(InputEvent::Kind::FingerMove, 0, {400, 300}));
  test.Play(8);
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog")) << "they may be sowing";
  input.Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, {400, 300}));
  // The window was only waiting for the finger, so it has to come almost at once after the
  // release, with no second show of the bar.
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog", 0.3));
}

TEST_F(LevelTest, ANewLevelWaitsWhileThePlayerWorksInABuilding) {
  // Any work in a building counts, and the bakery stands for it here. Eight seconds would be ample
  // for the celebration if nothing held it back.
  AnimalDialog::ShowDialog(Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid);
  Reach(3);
  person.Wait(8);
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog")) << "they are on their way to the next animal";
  GameManager::UIModule().CloseAllDialogs();
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog"));
}

TEST_F(LevelTest, TwoLevelsAtOnceShareADialog) {
  Reach(4);
  // The old level is shown first and the new one takes its place in the same window, so this has
  // to be read before the waits below.
  ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog/oldLevel"));
  EXPECT_EQ(person.Read("UpgradeLevelDialog/oldLevel"), "2");
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog/newLevel"));
  person.Wait(0.3);
  Album::Add("level_before");
  person.Wait(2.5);
  Album::Add("two_levels");
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog/oldLevel")) << "the new one has taken its place";
  EXPECT_EQ(person.Read("UpgradeLevelDialog/newLevel"), "4");
  // The window adds up the coins of both levels, so the amount must be the sum and not just the
  // reward of level 4.
  const int coins = LevelInfo::GetRewards(3).front().num + LevelInfo::GetRewards(4).front().num;
  EXPECT_EQ(person.Read("UpgradeLevelDialog/gains/itemAmount"), std::to_string(coins));
  std::vector<int> both;
  // The cards of both levels form one list, so the last card has the number size - 1. It lies
  // further to the right, hence the tap before it is read.
  for (const int level : {3, 4}) LevelModule::AddGridItems(both, level);
  EXPECT_TRUE(person.Tap("UpgradeLevelDialog/rightButton"));
  EXPECT_EQ(person.Read(fmt::format("UpgradeLevelDialog/unlocks/{}/itemName", both.size() - 1)),
            ItemInfo::GetNameByUnitId(both.back()).Str());
}

TEST_F(LevelTest, AllThatSeveralLevelsBringHasItsBadge) {
  const int before = GameManager::PlayerData().Level();
  constexpr int kReached = 12;
  Reach(kReached);
  ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog"));
  test.Play(1);
  const PlayerUI& screen = *Run::Get<TheUI>().Screen();
  for (const char* button : {"harborBtn", "craftBtn"})
    EXPECT_TRUE(screen.Get(button)->redPoint->redCount->object->ActiveSelf()) << button;
  // Every level that was passed on the way counts, not just the last: from 3 up to 12 if the
  // player began at 2.
  for (int level = before + 1; level <= kReached; ++level)
    for (const int unitId : LevelInfo::GetLevelBuildUnlockList(level))
      if (BuildingInfo::GetBuildNumberForLevel(unitId, before) == 0 &&
          BuildOffer(unitId).state == BuildOffer::State::Open)
        EXPECT_TRUE(NewBuildings().GetUnitIsNewLock(unitId)) << unitId;
  EXPECT_FALSE(GameManager::AchievementsDataManager().GetSortedAchievementInfoList().empty());
}

TEST_F(LevelTest, TheBuildingThatALevelOpensHeadsWhatIsAhead) {
  // The level is asked of the module that unlocks the harbor, so the test holds even if the harbor
  // moves to another level.
  const int level = GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::Harbor);
  EXPECT_EQ(LevelModule::GreatestOf(level), kHarbor);
  Reach(level);
  ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog/confirm"));
  Album::Add("level_harbor");
}

TEST_F(LevelTest, TheGameCanReckonALevelByItself) {
  // Only the client's balance is set here and the server isn't asked. The experience has to be in
  // place before ChangeLevel, which works from it.
  const auto reckon = [](int exp) {
    GameManager::PlayerData().SetItem(kExpKey, exp);
    LocalLevelUp::ChangeLevel();
    return GameManager::PlayerData().Level();
  };
  const int third = LevelInfo::GetLevelDataList()[2].exp;
  // Exactly the experience of the third row still leaves level 2, and no window opens. One point
  // more makes it level 3.
  EXPECT_EQ(reckon(third), 2);
  EXPECT_FALSE(person.Sees("UpgradeLevelDialog"));
  EXPECT_EQ(reckon(third + 1), 3);
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog"));
}

TEST_F(LevelTest, AllThatLevelsUnlockHasAPictureAndWords) {
  Tap("levelButton");
  for (const LevelConfData& row : LevelInfo::GetLevelDataList()) {
    // A level brings things from three sources: items, buildings and the special taps that open
    // with it. Each has to be known to the art and to the texts.
    for (const auto& ids : {row.unlockItems, row.unlockBuilds, SpecialTaps::OpenedAt(row.level)}) {
      for (const int id : ids) {
        const ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(id);
        EXPECT_TRUE(ItemArt::IsExistSprite(id)) << id;
        // A text that is missing is shown as its key.
        EXPECT_THAT((texts.title + texts.description).Str(), testing::Not(testing::HasSubstr("_"))) << id;
      }
    }
    // A name that its card cuts off fails the test.
    std::vector<int> ids;
    LevelModule::AddGridItems(ids, row.level);
    // The window that was opened at the start is filled anew for each level, as if the player
    // stood one level below it. That puts all cards through the real layout without reaching the
    // levels.
    GameManager::UIModule().FindDialog<LevelDialog>()->unlocks.Show(
        ids, [&](UnlockItem& cell, int id) { cell.SetData(id, row.level - 1, row.level); });
    // The cards need some frames on the screen before those of the next level replace them.
    test.Play(0.1);
  }
}

}  // namespace
}  // namespace game
