// The mushrooms as a player meets them: through their house on the island, with fingers, against the server.

#include "engine/ui/Box.h"
#include "game/config/language/LanguageManager.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/merge/mushroom/EquipDialog.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/minigames/merge/mushroom/HandbookModel.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/world/Construction.h"
#include "game/tasks/TaskInfo.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"
#include "server/features/PlayData.h"
#include "tests/TempFolder.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// The island of a player of level 3. With a folder, a new player's, or what an earlier game has left there.
class MushroomFarm : public Farm {
 public:
  MushroomFarm() : Farm(Level{3}) { test.PlayToHome(); }
  // The server tells nothing of the mini-games at first.
  explicit MushroomFarm(int refusal) : Farm(Level{3}) {
    // The refusal is in place before the sign-in, so the game's first questions for its values
    // already fail. It is lifted one second after arriving home, and from then on a repeated
    // question can succeed.
    test.server.game.refused["gameplay.data.find"] = refusal;
    test.PlayToHome();
    test.Play(1);
    test.server.game.refused.clear();
  }
  // Farms made one after another with the same folder continue one game. The time lets a test
  // choose how much later the player comes back.
  MushroomFarm(const std::string& folder, double time) : Farm(folder, time) { test.PlayToHome(); }
  using Farm::Differences, Farm::test, Farm::person;

  static double Begin() { return kStart; }
  // Takes the first building of this kind on the map, so there must be one that is already
  // constructed; nothing here handles an empty list.
  static const Object& House() {
    auto& map = Run::Get<BuildDataManager>();
    return *map.GetConstruction(map.GetUnits(int(SpecialBuildingUnitId::Mushroom)).front()->uid)->object;
  }
  // Null while the dialog is not open. Leave() waits for just that, whereas At() needs the dialog
  // and must not be called before Enter().
  static MushRoomMainGameDialog* Game() {
    return GameManager::UIModule().FindDialog<MushRoomMainGameDialog>();
  }
  static GameLogicController& Rules() { return Run::Get<GameLogicController>(); }
  static int Coins() { return GameManager::PlayerData().GetItemNum(kCoinKey); }
  // What the picks have earned and the equipment has not yet used up. It reaches Coins() only when
  // the visit has ended.
  static int Gold() { return Run::Get<ItemManager>().GetItemNum(); }

  // A failed ASSERT leaves only this helper, not the test that called it. Hence the tests wrap it,
  // Leave() and TakeCoins() in ASSERT_NO_FATAL_FAILURE, or they would go on without the dialog.
  void Enter() {
    LookAt(House().Position());
    test.Play(0.5);
    album.Add("mushrooms-house");
    person.TapAt(OnScreen(House().Position() + Vec3(0, 1.5f, 0)));
    ASSERT_TRUE(person.WaitFor("MushRoomMainGameDialog"));
    test.Play(1);
  }
  // Slots count from 0 through all the logs: the first log has 0 to 8, the second starts at 9, the
  // third at 20.
  static Vec2 At(int slot) { return Box::Of(Game()->GetItem(slot)->object)->OnScreen().Center(); }
  // Sweeps quickly over these mushrooms, and waits until they are in the bucket.
  void Sweep(const std::vector<int>& corners) {
    // Only the corners are given; mushrooms between two of them are picked because the finger
    // passes over them. All places are read before the drag begins.
    std::vector<Vec2> way;
    for (const int slot : corners) way.push_back(At(slot));
    person.DragAlong(way, 0.2);
    test.Play(3);
  }
  // The first bed's longest paths, log by log.
  void SweepFirst() { Sweep({0, 8}); }
  // From 17 down to 9 are nine mushrooms, and 18 and 19 make eleven. That is the longest path of
  // the three, against nine on the first log and seven on the third.
  void SweepSecond() { Sweep({17, 9, 18, 19}); }
  void SweepThird() { Sweep({20, 26}); }
  void Leave() {
    ASSERT_TRUE(person.Tap("MushRoomMainGameDialog/CloseButton"));
    ASSERT_TRUE(test.PlayUntil([] { return !Game(); }));
  }
  // To be called after a Leave() that has something to pay, as the chest does not come without
  // earnings. The last wait gives the coins time to reach the purse.
  void TakeCoins() {
    ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog"));
    test.Play(2);
    album.Add("mushrooms-coins");
    ASSERT_TRUE(person.Tap("CloverChestAnimDialog/exitBtn"));
    test.Play(3);
  }
};

// Each TEST_F starts on a new farm of its own. The tests of restarts below are plain TESTs, since
// they need a refusal at the start, a shared folder or several farms.
class MushroomWalkTest : public testing::Test, protected MushroomFarm {};

TEST_F(MushroomWalkTest, AVisitLeadsFromTheHouseToTheCoins) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  EXPECT_EQ(GameManager::SoundModule().Music(), "05 The fairy forest.wav");
  album.Add("mushrooms-1-bed");
  ASSERT_TRUE(person.Tap("MushRoomMainGameDialog/btn_recoverEnergy"));
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("CommonInfoBubble")) << "what the power is for";
  album.Add("mushrooms-1-power");
  ASSERT_TRUE(person.Tap("MushRoomMainGameDialog/btn_recoverEnergy"));
  test.Play(0.5);
  person.PressBack();
  test.Play(0.5);
  // Noted before the first pick, since both later checks of the purse are measured from here.
  const int coins = Coins();
  person.DragAt(At(0), At(8), 0.1);
  test.Play(0.9);
  album.Add("mushrooms-2-flight");
  test.Play(1.1);
  // The arguments are the first slot and the number of slots. It is true only if all of them have
  // been picked, so a partly picked log still gives false.
  EXPECT_TRUE(Rules().GetIsHarvestByByIndex(0, 9)) << "none was left out";
  EXPECT_FALSE(Rules().GetIsHarvestByByIndex(9, 9));
  EXPECT_TRUE(person.Sees("MushRoomMainGameDialog/popUp"));
  album.Add("mushrooms-3-new");
  SweepSecond();
  SweepThird();
  album.Add("mushrooms-3-seedlings");
  EXPECT_EQ(GameManager::CollectModule().marks.longestEver, 11);
  constexpr int kPriceOfAir = 30, kPriceOfLight = 50;
  const int earned = Gold();
  EXPECT_GE(earned, kPriceOfAir + kPriceOfLight) << "any first harvest buys the first levels";
  EXPECT_TRUE(GameManager::UIModule().FindDialog<MushRoomMainGameDialog>()->hintText->text.Str().starts_with(
      "Buy equipment before you leave"));

  ASSERT_TRUE(person.Tap("MushRoomMainGameDialog/btn_equip"));
  test.Play(1);
  album.Add("mushrooms-4-equipment");
  ASSERT_TRUE(person.Tap("EquipDialog/upgradeHumidifier"));
  test.Play(1);
  EXPECT_EQ(Gold(), earned - kPriceOfAir);
  // Reads the number at the end of the shop's second row, for 0 from the present effect, otherwise
  // from that of the next level. The text is cut at its last space, so words ending in " 25" give
  // 25; stoi skips the space.
  const auto oneIn = [&](int text) {
    const auto* shop = GameManager::UIModule().FindDialog<EquipDialog>();
    const std::string words = (text == 0 ? shop->text_des : shop->text_next)[1]->text.Str();
    return std::stoi(words.substr(words.rfind(' ')));
  };
  // Read before buying, because afterwards the row tells of the level that follows. What was
  // promised as next must then stand there as the present effect.
  const int promised = oneIn(1);
  ASSERT_TRUE(person.Tap("EquipDialog/upgradeLight"));
  test.Play(1);
  EXPECT_EQ(oneIn(0), promised);
  ASSERT_TRUE(person.Tap("EquipDialog/CloseButton"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("MushRoomMainGameDialog/btn_book"));
  test.Play(1);
  album.Add("mushrooms-5-handbook");
  ASSERT_TRUE(person.Tap("MushBookDialog/CloseButton"));
  test.Play(10);
  album.Add("mushrooms-6-grown");
  EXPECT_FALSE(Rules().IsGrowing());

  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_TRUE(person.WaitFor("CloverChestAnimDialog"));
  // The harvest is already booked when the chest appears, yet the bar has to show the old sum
  // until the chest is closed.
  const auto* purse = Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar);
  EXPECT_EQ(purse->number->text, std::to_string(coins)) << "until the coins fly there";
  ASSERT_NO_FATAL_FAILURE(TakeCoins());
  // The two purchases were paid from the harvest and not from the purse, so 30 + 50 = 80 is
  // missing from what arrives.
  EXPECT_EQ(Coins(), coins + earned - kPriceOfAir - kPriceOfLight);
  album.Add("mushrooms-7-left");
  const auto& hints = GameManager::TaskModule().TaskConditionInfos;
  const auto hint = std::ranges::find_if(
      hints, [](const auto& known) { return TypeOf(known) == TaskType::MushroomRewardTask; });
  ASSERT_NE(hint, hints.end()) << "there is something to pick again";
  // Performing the hint has to open the mushrooms again without a tap on the house.
  GameManager::TaskModule().PerformTask(*hint);
  EXPECT_TRUE(person.WaitFor("MushRoomMainGameDialog"));
  EXPECT_EQ(Differences(), "");
}

TEST_F(MushroomWalkTest, AFingerDrawsAPathAndPicksItWhenItIsLifted) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  // One event and one frame at a time, so that the path can be checked between two movements,
  // which a whole drag by the person would not allow.
  const auto mouse = [this](engine::InputEvent event) {
    engine::Run::Get<engine::Input>().Push(std::move(event));
    test.Frame();
  };
  const auto sum = [this] { return person.Read("MushRoomMainGameDialog/pathGold"); };
  mouse(engine::InputEvent::Move(At(2)));
  EXPECT_FALSE(person.Sees("MushRoomMainGameDialog/pathGold")) << "nobody presses";
  for (const auto& [place, gold] : {std::pair(1, 1), {5, 3}})  // the fifth one shines
    EXPECT_EQ(person.Read(fmt::format("MushRoomMainGameDialog/Slot{}/worth", place)),
              fmt::format("+{}", MushroomValues::CoinsOf(gold)));
  mouse(engine::InputEvent::Mouse(At(0), true));
  // The finger leaps from slot 0 to slot 3 in a single event. The sum still has to hold all four,
  // 1 + 1 + 2 + 2 = 6, so the ones between must be found along the line.
  mouse(engine::InputEvent::Move(At(3)));
  EXPECT_EQ(sum(), fmt::format("+{}", MushroomValues::CoinsOf(1 + 1 + 2 + 2)));
  album.Add("mushrooms-path");
  mouse(engine::InputEvent::Move(At(12)));
  EXPECT_EQ(sum(), fmt::format("+{}", MushroomValues::CoinsOf(1 + 1 + 2 + 2))) << "another kind";
  mouse(engine::InputEvent::Move(At(3)));
  // Going back to a mushroom already on the path drops those after it: slots 3 and 2 go, and 1 + 1
  // remains.
  mouse(engine::InputEvent::Move(At(1)));
  EXPECT_EQ(sum(), fmt::format("+{}", MushroomValues::CoinsOf(1 + 1))) << "two steps were taken back";
  EXPECT_EQ(Rules().GetRewardedToday(), 0);
  // Only lifting the finger picks. The count of the day was still 0 a line before, and becomes 2
  // for slots 0 and 1.
  mouse(engine::InputEvent::Mouse(At(1), false));
  EXPECT_EQ(Rules().GetRewardedToday(), 2);
  EXPECT_EQ(sum(), fmt::format("+{}", MushroomValues::CoinsOf(1 + 1))) << "it rises from there";
  mouse(engine::InputEvent::Move(At(2)));
  EXPECT_EQ(Rules().GetRewardedToday(), 2);

  // A point away from the mushrooms. The stroke from 9 to 12 is a valid path, but lifting the
  // finger out here gives it up, so the count stays at 2.
  const Vec2 farOff(5, 300);
  mouse(engine::InputEvent::Mouse(At(9), true));
  mouse(engine::InputEvent::Move(At(12)));
  mouse(engine::InputEvent::Move(farOff));
  mouse(engine::InputEvent::Mouse(farOff, false));
  EXPECT_EQ(Rules().GetRewardedToday(), 2) << "whoever thinks better of it picks nothing";
}

TEST_F(MushroomWalkTest, ACutConnectionNeitherLosesNorDoublesAHarvest) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  const int coins = Coins();
  SweepFirst();
  const int earned = Gold();
  // The harvest is cut off before the visit ends, with the gold not yet in the purse. After
  // reconnecting it must arrive exactly once: the sum would be too low if it were lost and too
  // high if it were paid twice.
  test.web.Cut();
  ASSERT_TRUE(person.WaitFor("ReConnectDialog"));
  ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
  test.Play(10);
  album.Add("mushrooms-after-a-cut");
  EXPECT_EQ(Coins(), coins + earned);
  EXPECT_EQ(Differences(), "");
}

TEST_F(MushroomWalkTest, ARefusedHarvestIsThereAgain) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  const int coins = Coins();
  SweepFirst();
  // For a while, the server refuses the harvest, and also to tell which values it has.
  for (const char* event : {"gameplay.data.action", "gameplay.data.find"})
    test.server.game.refused[event] = 317;
  ASSERT_NO_FATAL_FAILURE(Leave());
  test.Play(1);
  album.Add("mushrooms-refused");
  test.server.game.refused.clear();
  test.Play(5);
  EXPECT_EQ(Coins(), coins);
  EXPECT_EQ(Differences(), "");
  EXPECT_FALSE(person.Sees("CloverChestAnimDialog"));
  ASSERT_NO_FATAL_FAILURE(Enter());
  // The picks are undone along with their pay, so the first log is ripe again.
  EXPECT_FALSE(Rules().GetIsHarvestByByIndex(0, 9));
}

TEST_F(MushroomWalkTest, WithoutAHarvestTooARefusalBringsBackWhatTheServerHas) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  SweepFirst();
  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_NO_FATAL_FAILURE(TakeCoins());
  const int picked = GameManager::CollectModule().handbookDic.at(1).Num;
  // The server's count is changed without telling the game, to one more than the game knows. Only
  // a game that really reads the server's values again can end up with picked + 1.
  server::Player& player = ServerPlayer();
  test.server.realm.Do([&] {
    server::SetPlayValue(player, int(GameModuleId::Mushroom), "Handbook1",
                         engine::ToJson(HandbookSavedData{.MushroomId = 1, .Num = picked + 1}));
  });
  test.server.game.refused["gameplay.data.action"] = 317;
  GameManager::CollectModule().SyncMushroomData();
  test.Play(1);
  test.server.game.refused.clear();
  test.Play(5);
  EXPECT_EQ(GameManager::CollectModule().handbookDic.at(1).Num, picked + 1);
}

TEST_F(MushroomWalkTest, NobodyIsPaidForWhatIsThereAgainAfterARefusal) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  test.server.game.refused["gameplay.data.action"] = 317;
  // The late answer keeps the refused message on its way while the first log is being picked. The
  // refusal thus takes back picks that were made after the message was sent.
  test.web.faults.delay = 1;
  GameManager::CollectModule().SyncMushroomData();
  SweepFirst();
  test.server.game.refused.clear();
  test.Play(5);
  EXPECT_FALSE(Rules().GetIsHarvestByByIndex(0, 9));
  EXPECT_EQ(Gold(), 0);
  ASSERT_NO_FATAL_FAILURE(Leave());
  test.Play(5);
  EXPECT_FALSE(person.Sees("CloverChestAnimDialog"));
  EXPECT_EQ(Differences(), "");
}

TEST_F(MushroomWalkTest, BeyondTheDaysLimitNothingIsPaidAndTheScreenSaysSo) {
  server::Player& player = ServerPlayer();
  ASSERT_NO_FATAL_FAILURE(Enter());
  test.clock.Step(4 * 3600);  // a new day has begun
  test.Play(2);
  // Written after the step into the new day, so that it counts for that day. With a limit of 96
  // picks, 91 leave 5, fewer than the nine mushrooms of the first log.
  test.server.realm.Do(
      [&] { server::SetPlayValue(player, int(GameModuleId::Mushroom), "RewardCount", "91"); });
  // The value was put straight into the server, so the game has to ask for it before the screen
  // can show it.
  MushroomValues::SendGetMushroomRewardCount();
  test.Play(0.5);
  EXPECT_EQ(person.Read("MushRoomMainGameDialog/topPanel/txt_today"), "Picks left today: 5");
  SweepFirst();
  album.Add("mushrooms-limit");
  EXPECT_EQ(person.Read("MushRoomMainGameDialog/topPanel/txt_today"), "Picks left today: 0");
  EXPECT_EQ(person.Read("MushRoomMainGameDialog/topPanel/txt_maxGoldNum"), "The coins of today are in.");
  // The sweep passes nine mushrooms, but only the five still allowed are picked, and they alone
  // count as the path.
  EXPECT_EQ(person.Read("MushRoomMainGameDialog/dayEnd/dayRow"), "Longest path: 5. Longest ever: 5");
  EXPECT_EQ(person.Read("MushRoomMainGameDialog/dayEnd/dayNext"), "A new kind will be there tomorrow!");
  EXPECT_FALSE(Rules().GetIsHarvestByByIndex(0, 9)) << "the others wait for tomorrow";
  const int earned = Gold(), coins = Coins();
  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_NO_FATAL_FAILURE(TakeCoins());
  EXPECT_EQ(Coins(), coins + earned);
  ASSERT_NO_FATAL_FAILURE(Enter());
  album.Add("mushrooms-limit-again");
  EXPECT_EQ(person.Read("MushRoomMainGameDialog/dayEnd/dayRow"), "Longest path: 5. Longest ever: 5");
  ASSERT_TRUE(person.Tap("MushRoomMainGameDialog/btn_dayEnd"));
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("MushRoomMainGameDialog/dayEnd")) << "what is ripe can be seen";
}

TEST_F(MushroomWalkTest, TheListOfGamesTellsHowManyPicksAreLeftNow) {
  GameplayMainDialog::ShowDialog();
  test.Play(1);
  GameManager::UIModule().FindDialog<GameplayMainDialog>()->games->ScrollTo(4);
  test.Play(0.5);
  // Keeps what comes before the first full stop, so "Picks left today: 87. More" becomes "Picks
  // left today: 87". Without a full stop the whole text is kept.
  const auto told = [this] {
    const std::string news = person.Read("GameplayMainDialog/games/4/levelText");
    return news.substr(0, news.find('.'));
  };
  ASSERT_TRUE(person.Tap("GameplayMainDialog/games/4/button"));
  ASSERT_TRUE(person.WaitFor("MushRoomMainGameDialog"));
  test.Play(1);
  SweepFirst();
  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_NO_FATAL_FAILURE(TakeCoins());
  // The limit of 96 less the nine mushrooms of the first log.
  EXPECT_EQ(told(), "Picks left today: 87");

  server::Player& player = ServerPlayer();
  test.server.realm.Do(
      [&] { server::SetPlayValue(player, int(GameModuleId::Mushroom), "RewardCount", "0"); });
  // The list stays open and is not built anew by the test, so its text has to follow the new count
  // by itself.
  MushroomValues::SendGetMushroomRewardCount();
  test.Play(1);
  EXPECT_EQ(told(), "Picks left today: 96") << "a new day has begun";
}

TEST_F(MushroomWalkTest, AStrokeEndsWithItsFingerWhereverThatIsLifted) {
  ASSERT_NO_FATAL_FAILURE(Enter());
  const auto push = [this](InputEvent event) {
    Run::Get<Input>().Push(std::move(event));
    test.Frame();
  };
  // One child is there even without a stroke; more than one means that a path is drawn.
  const auto hasPath = [] { return Game()->path->Children().Count() > 1; };
  for (const bool underAWindow : {false, true}) {
    SCOPED_TRACE(underAWindow);
    // The second round uses the second log, so it does not depend on what became of the first
    // round's mushrooms.
    const int first = underAWindow ? 9 : 0;
    push(InputEvent::Mouse(At(first), true));
    push(InputEvent::Move(At(first + 2)));
    EXPECT_TRUE(hasPath());
    if (underAWindow) EquipDialog::ShowDialog();
    test.Play(1);
    // The press ends without a mouse event at any place. If the stroke outlived it, the movements
    // below would go on drawing.
    Run::Get<Input>().ReleaseAll();  // the window has lost it
    test.Play(1);
    if (underAWindow) person.PressBack();
    test.Play(1);
    push(InputEvent::Move(At(first + 4)));
    push(InputEvent::Move(At(first + 6)));
    EXPECT_FALSE(hasPath()) << "nothing is pressed";
  }
}

TEST_F(MushroomWalkTest, ANewDayIsNoticedAlsoWhenTheServerIsBusyAtMidnight) {
  server::Player& player = ServerPlayer();
  test.server.realm.Do(
      [&] { server::SetPlayValue(player, int(GameModuleId::Mushroom), "RewardCount", "5"); });
  MushroomValues::SendGetMushroomRewardCount();
  test.Play(1);
  // Makes sure that the game holds the 5 of the old day; otherwise the end of the test would prove
  // nothing.
  ASSERT_EQ(GameManager::CollectModule().rewardCount, 5);
  // Midnight passes while the questions are refused. The last four seconds leave time to ask
  // again, after which the game and the server must agree.
  test.server.game.refused["gameplay.data.find"] = 317;
  test.clock.Step(4 * 3600);
  test.Play(1);
  test.server.game.refused.clear();
  test.Play(4);
  EXPECT_EQ(Differences(), "");
}

TEST(MushroomTimeTest, WaterIsToldInWholeMinutes) {
  // Rounds to the nearest minute, and halves to the even one: 90 s are 1.5 and give 2, 150 s are
  // 2.5 and also give 2. Large values stay in minutes: 999,999 / 60 = 16,666.65 gives 16667.
  for (const auto& [seconds, text] :
       {std::pair(0, "0min"), {90, "2min"}, {150, "2min"}, {999'999, "16667min"}})
    EXPECT_EQ(MushRoomMainGameDialog::GetTimeString(float(seconds)), text);
}

TEST(MushroomRestartTest, ValuesThatWereRefusedAreAskedForAgain) {
  MushroomFarm farm(317);
  MushRoomMainGameDialog::ShowDialog();
  EXPECT_FALSE(farm.Game()) << "no fresh bed before the server has said whether there is one";
  farm.test.Play(4);
  ASSERT_NO_FATAL_FAILURE(farm.Enter());
}

TEST(MushroomRestartTest, TheWayThereEndsWithTheSignIn) {
  MushroomFarm farm;
  MushRoomMainGameDialog::ShowDialog();
  farm.test.Play(0.1);
  // The sign-in starts over a moment after the dialog was asked for. That request must not open
  // the dialog on the island once the player is home again, though the house must still work.
  farm.test.game.ReShowSplash();
  farm.test.Play(1);
  ASSERT_TRUE(farm.test.PlayToHome());
  EXPECT_FALSE(farm.Game());
  ASSERT_NO_FATAL_FAILURE(farm.Enter());
}

TEST(MushroomRestartTest, TheBedGoesOnWhileTheGameIsClosed) {
  // Declared before the farms, so it outlives them. Each farm has its own block and is gone before
  // the next one reads the folder.
  const TempFolder folder;
  int coins = 0;
  double closed = 0;
  {
    MushroomFarm farm(folder, MushroomFarm::Begin());
    ASSERT_NO_FATAL_FAILURE(farm.Enter());
    farm.SweepFirst();
    farm.SweepSecond();
    // The gold is counted in although the visit is not left properly: the next start must find it
    // in the purse.
    coins = farm.Coins() + farm.Gold();
    EXPECT_TRUE(Run::Get<HandbookModel>().CheckHasNewMushroom());
    // Opening the handbook is what clears the mark for new kinds, and the next start checks that
    // this was saved.
    ASSERT_TRUE(farm.person.Tap("MushRoomMainGameDialog/btn_book"));
    farm.test.Play(1);
    ASSERT_TRUE(farm.person.Tap("MushBookDialog/CloseButton"));
    farm.test.Play(1);
    Run::Get<GameManager>().PauseModule();  // as when the window is closed
    farm.test.Play(0.5);
    closed = double(server::Now());
  }
  {
    MushroomFarm farm(folder, closed + 1);
    EXPECT_EQ(farm.Coins(), coins);
    EXPECT_FALSE(Run::Get<HandbookModel>().CheckHasNewMushroom()) << "they have been looked at";
    EXPECT_EQ(farm.Differences(), "");
  }
  {
    // Long enough after the beginning for the bed to have grown again, though no game was running
    // meanwhile.
    MushroomFarm farm(folder, MushroomFarm::Begin() + 1000);
    EXPECT_FALSE(farm.Rules().IsGrowing());
    EXPECT_FALSE(farm.Rules().GetIsHarvestByByIndex(0, 9));
  }
}

}  // namespace
}  // namespace game
