// Workers, visitors and villagers, played through the screen.
#include <gtest/gtest.h>

#include "engine/core/EventBus.h"
#include "engine/navigation/Navigation.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/events/BuffModule.h"
#include "game/map/BuildDataManager.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/skin/SoldierRunBase.h"
#include "game/npc/talk/NpcInteractChatDialog.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/npc/ui/NpcInfoDialog.h"
#include "game/npc/ui/NpcLevelUpTipDialog.h"
#include "game/npc/ui/NpcLevelUpUIFrame.h"
#include "game/npc/ui/NpcSkillDialog.h"
#include "game/npc/ui/NpcSkinBuyDialog.h"
#include "game/npc/ui/OfflineRewardsDialog.h"
#include "game/npc/ui/VioletDiamondBuyDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/production/fields/PlantPanel.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Worth.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/tasks/TaskArrows.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"
#include "server/features/Visitors.h"
#include "server/features/Workers.h"
#include "tests/TempFolder.h"
#include "tests/Veteran.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Plays the workers, visitors and villagers through a running client and the server it talks to,
// both within the test. `Start` prepares the server's player first and only then enters the game,
// so the client learns that state on entering. After that a test acts by taps or requests, changes
// the server's side through `realm.Do`, and must let time pass with `test.Play` before the other
// side shows the effect. Many tests end by expecting `Differences()` to be empty, which ties the
// two sides together. `refused`, `Cut` and the clock bring about the answers, lost lines and waits
// that a player meets.
constexpr int kWreath = 101, kBella = 1020110, kBrock = 1030110;

// Nothing is entered before a test calls `Start`, because the level of the worker, or whether
// there is one, differs from test to test. A test that needs another server state can prepare it
// and enter the game itself.
class WorkersTest : public testing::Test, WithPeople, protected Farm {
 protected:
  // This level belongs to the player's farm; the one given to `Start` is the worker's.
  explicit WorkersTest(int level = 12) : Farm(Level{level}) {}

  // Starts with the worker Grace at that level, and with empty fields.
  void Start(int level) {
    // This has to happen before the game is entered. The cards and the currency pay for whatever
    // hiring and training a test does later.
    test.server.realm.Do([&] {
      server::GiveItems(ServerPlayer(), {{kNpcCardKey, 50}, {kNpcCurrency1Key, 50}});
      // Each promotion is one level and the first one hires her, so 2 promotes her twice and 0
      // leaves her unhired. That is why the target below is set only above 0.
      for (int i = 0; i < level; ++i) server::Promote(ServerPlayer(), kGrace);
      if (level > 0) server::EditWorker(ServerPlayer(), kGrace).target = kWheat;  // the quickest to grow
      // Only what has an empty queue and exactly one output is cleared. A building that is still
      // producing, or holds several outputs, keeps what it has.
      for (auto& [id, building] : server::EditProducts(ServerPlayer(), server::Now()))
        if (building.queue.empty() && building.output.size() == 1) building.output.front().Clear();
    });
    // An ASSERT in a helper leaves only the helper. The failure is recorded, but the calling test
    // goes on.
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
    // Windows that came up on entering would cover the buttons that the tests tap.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }
  // The list in the middle holds Grace alone, so the window has no other worker to turn to.
  void Open(NpcInfoType page) {
    NpcInfoDialog::ShowDialog(kGrace, {kGrace}, page);
    test.Play(1);
  }
  // Sows as a player does, by dragging the first seed of the panel over the first plot. Since
  // `Start` set Grace's target to wheat, this gives her work at once, provided that she is hired
  // and has stamina.
  void SowWheat() {
    Soil* plot = Soil::GetSoils().front();
    LookAt(plot->object->Position());
    PlantPanel::ShowFrame(*plot);
    test.Play(1);
    DragOver("PlantPanel/seeds/0", {plot});
    test.Play(1);
    ASSERT_TRUE(plot->plant);
  }
  // Tells when the wheat is ripe with the worker's help counted in. `FinishTime` is the moment
  // without that help, so the result comes earlier while somebody works for wheat.
  static int64_t RipeWithHelp(const Plant& wheat) {
    const Pace pace = GameManager::BuffModule().GetPace();
    return pace.Finish({kWheat, pace.ProductTime(kWheat), wheat.FinishTime()});
  }
  // Changes Grace's record on the server as `change` says, then plays half a second so that the
  // client can take it in. She must be hired already.
  void Retrain(const std::function<void(server::Worker&)>& change) {
    test.server.realm.Do([&] { server::Retrain(ServerPlayer(), kGrace, change); });
    test.Play(0.5);
  }

  // The server's view of her. `at` throws when she isn't hired, so this may be asked only after a
  // `Start` above 0 or after hiring her.
  const server::Worker& Record() { return ServerPlayer().Get<server::Workers>().hired.at(kGrace); }
  // The figure on the client's island, or null while she isn't there.
  static NpcActionController* Grace() { return GameManager::NPCModule().GetNpcByAvatarId(kGrace); }
  // The client's view of her stamina. It dereferences what the module returns, so she must have
  // stamina data by then.
  static NpcStaminaData& Stamina() { return *GameManager::NpcStaminaModule().GetNpcStaminaData(kGrace); }
  // Counts what the client believes it holds; `server::CountItem` gives the server's number.
  static int Count(int itemId) { return GameManager::PlayerData().GetItemNum(itemId); }
};

// `Start(0)` hires nobody but still gives 50 cards, so the tap on the upgrade button can hire her.
TEST_F(WorkersTest, SomebodyIsHiredAndComesToTheIsland) {
  Start(0);
  const int coins = Count(kCoinKey);
  EXPECT_FALSE(Grace());
  Tap("npcBtn");
  album.Add("workers-list");
  Tap("NpcDevelopmentDialog/workers/grace_cora/cultivateBtn");
  Tap("NpcInfoDialog/npcUpgradeBtn/button");
  album.Add("workers-hired");
  EXPECT_EQ(Count(kCoinKey), coins) << "cards are all it takes";
  EXPECT_TRUE(Grace());
  // `Start` sets the wheat target only for somebody it has hired itself, so here she shows the
  // target that a new worker begins with.
  EXPECT_EQ(Record().target, kCarrot);
  EXPECT_EQ(Stamina().CurrentStamina(), 20);
  EXPECT_EQ(Differences(), "");
}

class FirstWorkerTest : public WorkersTest {
 protected:
  FirstWorkerTest() : WorkersTest(5) {}
};

// Leaves the player with just what one level brings, lets them choose one of three workers, and
// checks that the other two are then out of reach.
TEST_F(FirstWorkerTest, TheLevelDoesForOneOfThreeWhoQuickenWhatTheFarmMakes) {
  Start(0);
  NpcDevelopmentModule& workers = GameManager::NpcDevelopmentModule();
  // The 50 cards from `Start` would hide the limit. All coins and cards are taken away before the
  // rewards of the level are given, so that nothing but these can pay.
  test.server.realm.Do([&] {
    for (const int item : {kCoinKey, kNpcCardKey})
      server::PayItems(ServerPlayer(), {{item, server::CountItem(ServerPlayer(), item)}});
    server::GiveRewards(ServerPlayer(), server::Data().levels.growConfig.levelConfig[4].rewards);
  });
  test.Play(1);
  Tap("npcBtn");
  album.Add("workers-who-comes-first");
  EXPECT_TRUE(person.Sees("NpcDevelopmentDialog/whoComesNext"));
  EXPECT_EQ(person.Read("NpcDevelopmentDialog/workers/bella_cookie/helpText"), "24s sooner");
  // Collects what each of the three helps with. Three different ids in the set mean that no two of
  // them quicken the same product.
  std::set<int> products;
  for (const int npcId : {kGrace, kBella, kBrock}) {
    EXPECT_TRUE(workers.CheckNpcLevelup(npcId)) << npcId;
    const NpcHelp help = workers.HelpOf(npcId);
    // `alone` is the time without the worker and `together` the time with them, so a smaller
    // `together` means real help.
    EXPECT_LT(help.together, help.alone);
    products.insert(help.itemId);
  }
  EXPECT_EQ(products.size(), 3u) << "what the player wants sooner decides";

  Tap("NpcDevelopmentDialog/workers/brock_milk/cultivateBtn");
  album.Add("workers-first-card");
  Tap("NpcInfoDialog/npcUpgradeBtn/button");
  EXPECT_TRUE(workers.CheckNpcInit(kBrock));
  // Plenty of coins and a few cards must not bring the second worker into reach, as the two checks
  // below show.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kCoinKey, 9000}, {kNpcCardKey, 3}}); });
  test.Play(1);
  EXPECT_FALSE(workers.CheckNpcLevelup(kGrace) || workers.CheckNpcLevelup(kBella))
      << "whom they chose is their only one for days, whatever they earn";
  // The count is expected to read 0 although three cards were given just before.
  EXPECT_EQ(person.Read("NpcDevelopmentDialog/whoComesNext"), "Next worker: 0/30 cards, free in the shop");
  EXPECT_EQ(Differences(), "");
}

// Without any cards the player stands for somebody whose level brought none. Entering the game
// again a day later must make up for it with 30 cards.
TEST_F(FirstWorkerTest, WhoPassedTheLevelBeforeItBroughtCardsGetsThemToo) {
  Start(0);
  test.server.realm.Do([&] {
    server::PayItems(ServerPlayer(), {{kNpcCardKey, server::CountItem(ServerPlayer(), kNpcCardKey)}});
  });
  test.clock.Step(server::kDay);
  test.game.ReShowSplash();
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_EQ(Count(kNpcCardKey), 30);
  EXPECT_EQ(Differences(), "");
}

// The badge on the button and the lit cards in the list are worked out in different places and
// have to agree.
TEST_F(WorkersTest, TheBadgeCountsTheCardsThatAreLit) {
  Start(1);
  // Read before the list is opened, because opening it clears the badge.
  const std::string badge = person.Read("npcBtn/redCount");
  Tap("npcBtn");
  album.Add("workers-badge");
  int lit = 0;
  // A card counts as lit when it is shown and its button wears the selected skin. The bool adds 1
  // or 0.
  for (const NpcDevelopItem* card :
       person.Find("NpcDevelopmentDialog/workers")->GetAllInChildren<NpcDevelopItem>())
    lit += card->object->Active() && card->cultivateBtn->skin == "cell/selected";
  EXPECT_EQ(badge, std::to_string(lit));
  // With a single lit card, a badge that merely said 1 would pass as well.
  EXPECT_GT(lit, 1);

  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(1);
  EXPECT_FALSE(person.Sees("npcBtn/redCount")) << "the player has seen them";
}

// Hiring must neither change nor lock the clothes that somebody wears as a villager.
TEST_F(WorkersTest, WhoeverIsHiredKeepsOnWhatTheyWear) {
  constexpr int kJake = 1010210;
  Start(0);
  // Asks the module anew at each call, so that the state before and after hiring can be compared.
  const auto worn = [] { return IdsOf(GameManager::NpcSkinModule().GetNpcFashionData(kJake)); };
  const std::vector<int> before = worn();
  EXPECT_FALSE(before.empty());
  // From level 0 this hires him, paid for with the cards from `Start`.
  GameManager::NpcDevelopmentModule().LevelUp(kJake, {});
  test.Play(2);
  ASSERT_EQ(GameManager::NpcDevelopmentModule().GetNpcLevel(kJake), 1);
  EXPECT_EQ(worn(), before);
  EXPECT_TRUE(GameManager::NpcSkinModule().CheckNpcFashionUnlock(before.front()));
  EXPECT_EQ(Differences(), "");
}

// While her bubble invites the player she has to stand still, and a tap near her must be enough.
TEST_F(WorkersTest, WhoInvitesThePlayerToATalkStandsAndIsEasilyMet) {
  Start(1);
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::NPCModule().GetNpcBubble(kGrace); }, 60));
  LookAt(Grace()->object->Position());
  test.Play(1);
  const Vec3 place = Grace()->object->Position();
  // Twenty seconds would carry a strolling worker well away; less than 0.1 is allowed.
  test.Play(20);
  EXPECT_LT(glm::distance(Grace()->object->Position(), place), 0.1f);
  album.Add("workers-invitation");
  // Aims about 1.1 to the side of her feet on the ground (0.8 along each axis) and a little above
  // them, so the tap is not a precise one.
  person.TapAt(OnScreen(place + Vec3(-0.8f, 0.3f, 0.8f)));
  test.Play(1);
  EXPECT_TRUE(person.Sees("NpcInteractChatDialog"));
}

// The time she waits must go on while her words are hidden, or any window passing over them would
// hold her there anew.
TEST_F(WorkersTest, WhoHasWaitedForThePlayerStrollsOnThoughOthersCoveredTheirWords) {
  Start(1);
  ASSERT_TRUE(test.PlayUntil([] { return GameManager::NPCModule().GetNpcBubble(kGrace); }, 60));
  const Vec3 place = Grace()->object->Position();
  LookAt(place);
  test.Play(25);
  // Hides the bubble for a second, as when others cover it. By the end 25 + 1 + 15 = 41 seconds
  // have gone by. Had the wait begun again with the bubble, only 15 would count, and the test
  // before this one shows that she stands for at least 20.
  GameManager::NPCModule().GetNpcBubble(kGrace)->SetActive(false);
  test.Play(1);
  GameManager::NPCModule().GetNpcBubble(kGrace)->SetActive(true);
  test.Play(15);
  EXPECT_GT(glm::distance(Grace()->object->Position(), place), 1);
}

// A refusal must leave the client's state as it was, with the worker still on the island.
TEST_F(WorkersTest, ARefusedLevelCostsNothingAndSendsNobodyHome) {
  Start(1);
  const std::string before = OfClient();
  // Keeps hold of this very figure. Asking `Grace()` again at the end would also be content with a
  // new one put in her place.
  const Ref<NpcActionController> grace = Grace();
  // Makes the server answer this event with an error code instead of doing what it asks.
  test.server.game.refused["npc.level.up.v2"] = 317;
  GameManager::NpcDevelopmentModule().LevelUp(kGrace, {});
  test.Play(2);
  EXPECT_EQ(OfClient(), before);
  EXPECT_TRUE(grace);
}

// The line is cut right after the request, before any time is played, so it is open whether the
// server has carried it out.
TEST_F(WorkersTest, ALevelBoughtOverACutLineIsPaidAtMostOnce) {
  Start(1);
  GameManager::NpcDevelopmentModule().LevelUp(kGrace, {});
  test.web.Cut();
  ASSERT_TRUE(person.WaitFor("ReConnectDialog"));
  test.Play(1);
  Tap("ReConnectDialog/confirmButton");
  test.Play(5);
  // Level 1 and level 2 are both right. Level 3 would mean that the request was carried out twice,
  // once before the cut and once after the reconnection.
  EXPECT_LE(Record().level, 2);
  EXPECT_EQ(Count(kNpcCardKey), server::CountItem(ServerPlayer(), kNpcCardKey));
  EXPECT_EQ(Differences(), "");
  EXPECT_TRUE(Grace());
}

// Follows one crop from sowing to ripeness and checks the server's record, the client's stamina
// and the figure on the island, which change at different moments.
TEST_F(WorkersTest, SheWalksToHerCropWorksAndRestsWhenItIsRipe) {
  Start(1);
  SowWheat();
  EXPECT_TRUE(Record().isWorking);
  EXPECT_TRUE(Stamina().IsWork());
  // The state changes before she has arrived, so the distance to the field is waited for
  // separately.
  EXPECT_TRUE(test.PlayUntil([] { return Grace()->State() == NpcActionStateType::Productive; }, 25));
  const Vec3 field = Soil::GetSoils().front()->object->Position();
  EXPECT_TRUE(test.PlayUntil([&] { return glm::distance(Grace()->object->Position(), field) < 3; }, 25));
  album.Add("workers-at-work");

  // Long enough for the wheat to ripen, which ends her work on both sides.
  test.clock.Sleep(600);
  test.Play(3);
  EXPECT_FALSE(Record().isWorking);
  EXPECT_FALSE(Stamina().IsWork());
  // The figure may take a while to leave her work after the record says that she rests, hence up
  // to 20 seconds.
  EXPECT_TRUE(test.PlayUntil([] { return !Grace()->IsWorking(); }, 20));
  // Each side works out the stamina for itself from the time she has worked and rested.
  EXPECT_EQ(Stamina().CurrentStamina(), server::EnergyAt(kGrace, Record(), server::Now()));
  EXPECT_EQ(Differences(), "");
}

// When the server says that she has stopped because the crop is ripe, the client must believe it,
// even if its own clock isn't there yet.
TEST_F(WorkersTest, WhatSheHasFinishedStaysFinishedThoughTheServersClockIsAhead) {
  Start(1);
  SowWheat();
  Plant& wheat = *Soil::GetSoils().front()->plant;
  const int64_t ripe = RipeWithHelp(wheat);
  // If her help saved nothing, the wheat would ripen at its usual time and the test would prove
  // nothing.
  ASSERT_LT(ripe, wheat.FinishTime());
  // Written by hand as the server's word that her rest begins when the wheat is ripe. No time is
  // played in between, so for the client that moment still lies ahead.
  ws::NpcInfo rests({.id = kGrace});
  rests.mutable_energyinfo()->set_starttime(ripe);
  GameManager::NpcStaminaModule().UpdateNpcStaminaData(rests);
  EXPECT_TRUE(wheat.CanHarvest(true));
}

// Help that has been given is settled when she stops. Counting it once more would make the wheat
// ripe too early.
TEST_F(WorkersTest, HelpThatEndsShortlyBeforeTheHarvestIsNotCountedTwice) {
  Start(6);
  SowWheat();
  Plant& wheat = *Soil::GetSoils().front()->plant;
  const int64_t ripe = RipeWithHelp(wheat);
  // Stops her three seconds before the crop would be ripe with her help. That little is still
  // missing afterwards, and help counted twice would easily cover it.
  test.clock.Sleep(double(ripe - 3 - server::Now()));
  Retrain([](server::Worker& worker) { worker.energy = 0; });
  EXPECT_FALSE(wheat.CanHarvest(true));
  EXPECT_EQ(Differences(), "");
}

// A building under construction must be finished by the same shortened time on the client and on
// the server, and then still waits for the player's tap.
TEST_F(WorkersTest, WhatABuilderFinishesEarlyIsFinishedOnBothSides) {
  constexpr int kMiles = 1040210;               // builds all that is for the community
  // His help takes a tenth off: 360 - 36 = 324.
  constexpr int kUsual = 360, kWithHelp = 324;  // seconds
  Uid uid = 0;
  // Puts up the building and hires the builder before the game is entered, in place of `Start`,
  // which would hire Grace.
  test.server.realm.Do([&] {
    uid = server::PutBuilding(ServerPlayer(), kGrocery);
    server::Building& grocery = ServerPlayer().Edit<server::Island>().buildings[uid];
    grocery.state = BuildState::InBuilding;
    grocery.start = server::Now();
    grocery.finish = server::Now() + kUsual;
    server::Promote(ServerPlayer(), kMiles);
  });
  ASSERT_TRUE(test.PlayToHome());
  // The reference is kept through the whole test, so the later checks read the same record after
  // the client has changed it.
  const BuiltConstructionData& record = *Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  EXPECT_EQ(record.buildState, BuildState::InBuilding);
  EXPECT_EQ(Differences(), "");

  // By the finish time written above, 36 seconds are still missing, so only his help can have
  // finished it.
  test.clock.Sleep(kWithHelp);
  test.Play(3);
  EXPECT_EQ(record.buildState, BuildState::BuildFinish);
  EXPECT_EQ(Differences(), "");
  LookAt(Run::Get<BuildDataManager>().GetConstruction(uid)->object->Position());
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  // The time alone leads no further than `BuildFinish`; the tap on the bubble completes the
  // building.
  Tap("BubbleBuildStatePrefab/onClickBtn", 3);
  EXPECT_EQ(record.buildState, BuildState::BuildComplete);
  EXPECT_EQ(Differences(), "");
}

class WorkersStationsTest : public WorkersTest {
 protected:
  WorkersStationsTest() : WorkersTest(16) {}
};

// Raises her skill twice while the same wheat grows. She has to go over to the work of the new
// skill level, and the help that the windows tell of has to grow with it.
TEST_F(WorkersStationsTest, WithHerSkillsBuildingsSheWorksUntilTheCropIsRipe) {
  Start(6);
  SowWheat();
  const NpcHelp before = GameManager::NpcDevelopmentModule().HelpOf(kGrace);
  // The record is changed on the server. The refused request that follows makes the server send
  // its whole state, and with it the skill.
  for (const int level : {1, 2}) {
    Retrain([level](server::Worker& worker) { worker.skills[int(SkillType::ReduceTime)] = level; });
    test.server.game.refused["npc.change.target"] = 317;  // the whole state follows a refusal
    GameManager::NpcDevelopmentModule().ChangeNpcTarget(kGrace, kWheat);
    test.Play(10);
    EXPECT_EQ(Grace()->WorkingSkillLevel(), level);
  }
  const NpcHelp trained = GameManager::NpcDevelopmentModule().HelpOf(kGrace);
  // The time without her must stay the same whatever she has learned; only the time with her gets
  // shorter.
  EXPECT_EQ(trained.alone, before.alone) << "her skill is part of her help";
  EXPECT_LT(trained.together, before.together);
  test.clock.Sleep(600);
  EXPECT_TRUE(test.PlayUntil([] { return !Grace()->IsWorking(); }, 30));
  EXPECT_EQ(Differences(), "");
}

// A worker without stamina doesn't begin, although her crop has been sown, and only time or gems
// bring it back.
TEST_F(WorkersTest, WithoutStaminaSheRestsUntilSheIsRefreshed) {
  Start(1);
  Retrain([](server::Worker& worker) { worker.energy = 0; });
  SowWheat();
  EXPECT_FALSE(Record().isWorking);
  EXPECT_EQ(Stamina().CurrentStamina(), 0);
  EXPECT_EQ(Stamina().CurrentState(), NpcStaminaDateState::Resumed);

  // Announces the complaint that the next request is meant to provoke.
  test.critic.Expect("that costs");
  const int gems = Count(kDiamondKey);
  // Asks for the exchange with 0 as its price. The refusal must change neither her stamina nor the
  // gems.
  NpcStaminaModule::SendNpcStaminaExchangeReq(kGrace, 0);
  test.Play(1);
  EXPECT_EQ(Stamina().CurrentStamina(), 0) << "it isn't free";
  EXPECT_EQ(Count(kDiamondKey), gems);

  // One point comes back in 180 seconds, so 1800 seconds bring 10.
  test.clock.Sleep(10 * 180);
  test.Play(2);
  EXPECT_EQ(Stamina().CurrentStamina(), 10);
  EXPECT_EQ(server::EnergyAt(kGrace, Record(), server::Now()), 10);
}

// Training from level 1 adds wheat to what she works for, and the next training adds nothing.
TEST_F(WorkersTest, TrainingTellsWhatElseSheWillWorkFor) {
  Start(1);
  // The empty text stands for a round in which no preview may be shown. The tap at the end trains
  // her, so the second round starts one level higher.
  for (const std::string_view text : {"Works here as well: Wheat", ""}) {
    NpcLevelUpTipDialog::ShowDialog(kGrace);
    test.Play(1);
    album.Add("workers-training");
    EXPECT_EQ(person.Sees("NpcLevelUpTipDialog/targetPreview"), !text.empty());
    if (!text.empty()) EXPECT_EQ(person.Read("NpcLevelUpTipDialog/targetText"), text);
    Tap("NpcLevelUpTipDialog/npcUpgradeBtn/button");
  }
}

// At level 2 the skill is refused, and at level 3 it can be learned.
TEST_F(WorkersTest, ASkillTakesTheWorkersLevel) {
  Start(2);
  test.critic.Expect("level is too low");
  GameManager::NpcDevelopmentModule().UpNpcSkillLevel(kGrace, SkillType::ReduceTime, {});
  test.Play(1);
  EXPECT_EQ(Record().SkillLevel(SkillType::ReduceTime), 0);

  GameManager::NpcDevelopmentModule().LevelUp(kGrace, {});
  test.Play(1);
  // Counted only after she has been trained, so that the difference below is the price of the
  // skill alone.
  const int tokens = Count(kNpcCurrency1Key);
  NpcSkillDialog::ShowDialog(kGrace, SkillType::ReduceTime);
  test.Play(1);
  Tap("NpcSkillDialog/npcUpgradeBtn/button");
  EXPECT_EQ(Record().SkillLevel(SkillType::ReduceTime), 1);
  EXPECT_EQ(Count(kNpcCurrency1Key), tokens - 10);
  EXPECT_EQ(Differences(), "");
}

// The worker's window is drawn anew several times on the way: when she is trained, and when the server has
// agreed.
TEST_F(WorkersTest, OneArrowPointsAtWhatShesReadyToLearn) {
  Start(2);
  Open(NpcInfoType::Info);
  Tap("NpcInfoDialog/npcUpgradeBtn/button");
  Tap("NpcLevelUpTipDialog/npcUpgradeBtn/button");
  ASSERT_EQ(Record().level, 3);
  // Climbs from the window to the root of the screen, so that arrows left over anywhere count too,
  // not only those within this window.
  const Object* canvas = GameManager::UIModule().FindDialog<NpcInfoDialog>()->object;
  while (canvas->Parent()) canvas = canvas->Parent();
  EXPECT_EQ(canvas->GetAllInChildren<TaskArrow>().size(), 1u);
}

// Both requests, to buy and to save, must tell the player that they were refused.
TEST_F(WorkersTest, WhoIsRefusedAnOutfitLearnsIt) {
  Start(1);
  int told = 0;
  // Counts only tips with the words for a refused outfit; other tips add 0.
  const auto listening = Subscribe<EventTipMessage>([&](const EventTipMessage& tip) {
    told += tip.Message.Str() == LanguageHelper::Text("npc_skin_refused").Str();
  });
  for (const char* event : {"npc.skin.buy", "npc.skin.save"})
    test.server.game.refused[event] = NetWorkErrorCode::StateError;
  test.critic.Expect("npc换装购买失败");
  test.critic.Expect("npc换装保存失败");
  GameManager::NpcSkinModule().SendBuyNpcFashionDataReq(kGrace, {kWreath});
  NpcSkinModule::SendNpcFashionDataReq(kGrace, {});
  test.Play(1);
  // One for the refused purchase and one for the refused saving.
  EXPECT_EQ(told, 2);
}

// First tries to wear something that isn't owned, which the server refuses, and then buys an
// outfit through the wardrobe.
TEST_F(WorkersTest, OnlyWhatIsBoughtCanBeWorn) {
  Start(1);
  test.critic.Expect("isn't bought");
  test.critic.Expect("npc换装保存失败");
  NpcSkinModule::SendNpcFashionDataReq(kGrace, {kWreath});
  test.Play(1);
  EXPECT_TRUE(Record().worn.empty());

  // Both purses are noted, since the test learns the kind of price only from what was bought.
  const std::map<int, int> before{{kCoinKey, Count(kCoinKey)}, {kDiamondKey, Count(kDiamondKey)}};
  Open(NpcInfoType::Skin);
  Tap("npcSkinPanel/types/0");
  Tap("npcSkinPanel/boxes/2");
  album.Add("workers-wardrobe");
  NpcInfoShowCtrl& stage = GameManager::NpcSkinModule().ShowCtrl();
  auto* clothes = stage.Model()->Get<SoldierRunBase>();
  // What is tried on hides the model's own hat. Undressing has to bring it back, and dressing
  // again must hide it once more without a new choice.
  const Object* ownHat = stage.Model()->FindDeep("Hat");
  EXPECT_FALSE(ownHat->Active());
  clothes->ClearDressUp();
  EXPECT_TRUE(ownHat->Active());
  clothes->RefreshDressUp();
  EXPECT_FALSE(ownHat->Active()) << "what she is to wear wasn't forgotten";

  Tap("npcSkinPanel/buy");
  Tap("NpcSkinBuyDialog/confirm/button");
  // Saving is tapped only if the window still offers it. With or without that step, the outfit
  // must end up worn.
  if (person.Sees("npcSkinPanel/save")) Tap("npcSkinPanel/save");
  ASSERT_EQ(Record().worn.size(), 1u);
  // Just one outfit was bought, so what she owns and what she wears must be the same list.
  EXPECT_EQ(Record().worn, Record().owned);
  const ItemConf price = NpcSkinModule::GetNpcFashionsData(Record().worn.front())->price.front();
  EXPECT_EQ(Count(price.id), before.at(price.id) - price.num);
  EXPECT_EQ(Differences(), "");
}

// Follows one visitor from the order to the payment and the way home, with the game entered again
// in between.
TEST_F(WorkersTest, AVisitorComesGetsTheGoodsAndPays) {
  Start(0);
  // Returns a reference to the server's live list, so each call sees the orders of that moment.
  const auto& waiting = [&]() -> const auto& { return ServerPlayer().Get<server::Visitors>().waiting; };
  ASSERT_TRUE(test.PlayUntil([&] { return !waiting().empty(); }, 70));
  // A copy, because the entry vanishes from the list once the order is filled.
  const auto [taskId, order] = *waiting().begin();
  const std::string npcId = NpcVisitors::GetNpcByTaskId(taskId);
  // Gives exactly what is asked for, on top of what the player may already have.
  test.server.realm.Do([&, need = order.need] { server::GiveItems(ServerPlayer(), {{need.id, need.num}}); });
  ASSERT_TRUE(test.PlayUntil([&] { return GameManager::NPCModule().GetNpcTaskBubble(npcId); }, 130));
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  // The first arrival was allowed 130 seconds. Five are too few to walk in anew, so the visitor
  // must have been kept in place.
  EXPECT_TRUE(test.PlayUntil([&] { return GameManager::NPCModule().GetNpcTaskBubble(npcId); }, 5))
      << "they haven't left while the player was away";
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  test.Play(0.5);
  const int goods = Count(order.need.id), paid = Count(order.reward.id);
  LookAt(GameManager::NPCModule().GetEntityMovement(npcId)->object->Position());
  test.Play(1);
  album.Add("workers-visitor");
  // A drag that begins on the bubble moves the map, and doesn't press the bubble.
  EXPECT_EQ(person.Read("BubbleNpcTask/count"), fmt::format("{}/{}", goods, order.need.num));
  const Vec2 bubble = Box::Of(person.Find("BubbleNpcTask"))->OnScreen().Center();
  person.DragAt(bubble, bubble + Vec2(20, 0), 0);
  test.Play(1);
  EXPECT_FALSE(person.Sees("NpcTaskDialog"));
  Tap("BubbleNpcTask/onClickBtn");
  album.Add("workers-order");
  const std::string held = person.Read("NpcTaskDialog/curNumText");
  // One more of the goods arrives while the window is open. It must show at once, and it is the
  // extra 1 in the sum at the end.
  test.server.realm.Do([&, need = order.need] { server::GiveItems(ServerPlayer(), {{need.id, 1}}); });
  test.Play(1);
  EXPECT_NE(person.Read("NpcTaskDialog/curNumText"), held) << "goods that have come are counted at once";
  // Set if the player's goods change while the window is still open. Its numbers would then jump
  // before the player's eyes as it closes.
  bool hasChanged = false;
  const auto listening = Subscribe<PlayerDataChangeEvent>(
      [&](const auto&) { hasChanged |= GameManager::UIModule().IsDialogOpen("NpcTaskDialog"); });
  Tap("NpcTaskDialog/sureBtn");
  EXPECT_FALSE(hasChanged) << "the window leaves as the player knows it";
  test.Play(3);
  // The order takes all it asked for from the goods counted earlier plus the one added since.
  EXPECT_EQ(Count(order.need.id), goods + 1 - order.need.num);
  EXPECT_EQ(Count(order.reward.id), paid + order.reward.num);
  EXPECT_FALSE(waiting().contains(taskId));
  EXPECT_EQ(Differences(), "");
  EXPECT_TRUE(test.PlayUntil([&] { return !GameManager::NPCModule().GetEntityMovement(npcId); }, 130));
}

// Hires everybody and looks once a second, for a minute, whether each of them stands on a cell of
// the ground that is open for walking.
TEST_F(WorkersTest, EverybodyStaysOnOpenGround) {
  test.server.realm.Do([&] {
    for (const NpcDetail& npc : server::RulesOfWorkers().GetNpcAllInfo().npcInfo.npcDetail)
      server::Promote(ServerPlayer(), npc.id);
  });
  Start(0);
  const Vec3 first = Grace()->object->Position();
  float farthest = 0;
  for (int second = 0; second < 60; ++second) {
    test.Play(1);
    farthest = std::max(farthest, glm::distance(first, Grace()->object->Position()));
    for (const NpcDetail& npc : server::RulesOfWorkers().GetNpcAllInfo().npcInfo.npcDetail) {
      const NpcActionController* worker = GameManager::NPCModule().GetNpcByAvatarId(npc.id);
      ASSERT_TRUE(worker) << npc.id;
      const NavGround& ground = Run::Get<Navigation>().Ground();
      // Turns the place into a cell of the grid: the distance from the corner, divided by the size
      // of a cell. The fraction is cut off below.
      const Vec3 cell = (worker->object->Position() - ground.corner) / ground.cellSize;
      EXPECT_TRUE(ground.IsOpen(int(cell.x), int(cell.z))) << npc.id << " after " << second;
    }
  }
  // Workers who never move would pass the checks above, so at least Grace must have strolled.
  EXPECT_GT(farthest, 1);
  LookAt(Grace()->object->Position());
  album.Add("workers-all");
}

// Goes through three conversations, choosing the first answer whenever there is a choice, and
// expects a different gift after each.
TEST_F(WorkersTest, EachConversationEndsWithItsGiftAndAnAnswerDecidesWhich) {
  Start(5);
  for (const auto& [gift, count] :
       {std::pair(kNpcCardKey, 2), {kNpcCurrency1Key, 10}, {kNpcCurrency2Key, 2}}) {
    const int before = Count(gift);
    ASSERT_TRUE(test.PlayUntil([] { return GameManager::NPCModule().CheckHasDialogData(kGrace); }, 60));
    NpcInteractChatDialog::ShowDialog(kGrace);
    test.Play(1);
    // The limit keeps a conversation that doesn't end from holding up the test for good.
    for (int tap = 0; tap < 20 && person.Sees("NpcInteractChatDialog"); ++tap) {
      test.Play(3);
      const bool isAsked = person.Sees("optionContent/0");
      if (isAsked) {
        album.Add("workers-talk");
        EXPECT_FALSE(Box::Of(person.Find("optionContent"))
                         ->OnScreen()
                         .Overlaps(Box::Of(person.Find("NpcInteractChatDialog/npcName"))->OnScreen()));
      }
      // Answers if something is asked, else goes on with the button, and without one taps the
      // background.
      Tap(isAsked                     ? "optionContent/0/button"
          : person.Sees("nextButton") ? "nextButton"
                                      : "NpcInteractChatDialog/background");
    }
    Tap("CommonRewardDialog/exitBtn");
    test.Play(3);
    EXPECT_EQ(Count(gift), before + count);
  }
  // Three gifts, three conversations: after the last she has nothing left to say.
  EXPECT_FALSE(GameManager::NPCModule().CheckHasDialogData(kGrace));
  EXPECT_EQ(Differences(), "");
}

// Starts the game three times on the same folder, as a player who closes it and comes back would.
// It is no `WorkersTest`, because that fixture holds one game for the whole test.
TEST(WorkersRestartTest, WhatTheyFindWhileThePlayerIsAwayIsGivenOnce) {
  // The using line opens what `Farm` keeps protected, since the test body stands outside the
  // class.
  struct Game : WithPeople, Farm {
    Game(const std::string& folder, double time) : Farm(folder, time) {}
    int Cards() { return server::CountItem(ServerPlayer(), kNpcCardKey); }
    using Farm::Differences, Farm::kStart, Farm::ServerPlayer, Farm::test;
  };
  const TempFolder folder;
  int cards = 0;
  {
    // The inner braces end this game before the next one opens the same folder.
    Game game(folder, Game::kStart);
    game.test.server.realm.Do([&] { server::Promote(game.ServerPlayer(), kGrace); });
    ASSERT_TRUE(game.test.PlayToHome());
    game.test.Play(2);
    cards = game.Cards();
  }
  // The second game begins 4.5 hours after the first, the third 30 seconds after the second's
  // start. Both must show two cards more than at first: the second has received them, and the
  // third must not receive them again.
  for (const int later : {0, 30}) {
    Game game(folder, Game::kStart + 4.5 * server::kHour + later);
    ASSERT_TRUE(game.test.PlayToHome());
    game.test.Play(2);
    EXPECT_EQ(game.Cards(), cards + 2);
    EXPECT_TRUE(GameManager::NPCModule().GetNpcByAvatarId(kGrace));
    EXPECT_EQ(game.Differences(), "");
  }
}

// The prompt that leads to the shop must name the missing amount and not the whole price.
TEST_F(WorkersTest, WhoLacksCrystalsIsToldHowMany) {
  Start(1);
  GameManager::PlayerData().SetItem(kCrystalKey, 1);
  // The callback stands for what follows a payment, so here it must not run at all.
  VioletDiamondBuyDialog::ShowDialog({{kNpcCardKey, 3}}, [] { ADD_FAILURE() << "nothing was paid"; });
  test.Play(1);
  const int price = std::stoi(person.Read("VioletDiamondBuyDialog/priceCountText"));
  Tap("VioletDiamondBuyDialog/confirm");
  const auto* prompt = GameManager::UIModule().FindDialog<JumpStoreDialog>();
  ASSERT_TRUE(prompt);
  // One crystal is held, so one less than the price is missing.
  EXPECT_EQ(prompt->dialogContext.differNum, price - 1);
}

// The tap that closes a window must be used up by it, even if the finger comes and goes within a
// single frame.
TEST_F(WorkersTest, AQuickTapBesideAWindowDoesNotReachTheBubbleBehindIt) {
  Start(1);
  // Well beside the middle, where the window will stand.
  LookAt(Run::Get<World>().FindByType<BubbleGuideTip>(true)->Target()->Position() + Vec3(6, 0, -2));
  const Object* words = person.Find("BubbleGuideTip/textBubbleObj");
  ASSERT_TRUE(words);
  const Vec2 place = Box::Of(words)->OnScreen().Center();
  // Both events are pushed before any time is played, so the game meets them together. The time
  // afterwards lets the window finish closing.
  const auto tapWithinAFrame = [&] {
    for (const auto kind : {InputEvent::Kind::FingerDown, InputEvent::Kind::FingerUp})
      Run::Get<Input>().Push({.kind = kind, .position = place});
    test.Play(1.6);
  };
  NpcLevelUpTipDialog::ShowDialog(kGrace);
  test.Play(1.5);
  // The same place is tapped twice: the first tap only closes the window, the second meets the
  // bubble and opens the talk.
  tapWithinAFrame();
  EXPECT_FALSE(person.Sees("NpcLevelUpTipDialog"));
  EXPECT_FALSE(person.Sees("NpcInteractChatDialog"));
  tapWithinAFrame();
  EXPECT_TRUE(person.Sees("NpcInteractChatDialog")) << "it is there for a tap of its own";
}

// A finger that lands on the words and then moves is dragging the map.
TEST_F(WorkersTest, WhoDragsTheViewByTheWordsOfAGuestStartsNoTalk) {
  Start(1);
  LookAt(Run::Get<World>().FindByType<BubbleGuideTip>(true)->Target()->Position());
  test.Play(1);
  const Object* words = person.Find("BubbleGuideTip/textBubbleObj");
  ASSERT_TRUE(words);
  const Vec2 place = Box::Of(words)->OnScreen().Center();
  person.DragAt(place, place + Vec2(200, 0));
  test.Play(1);
  EXPECT_FALSE(person.Sees("NpcInteractChatDialog"));
  // Shows that the words do open the talk when they are tapped, so the check above isn't passed by
  // a dead bubble.
  ASSERT_TRUE(person.Tap("BubbleGuideTip/textBubbleObj"));
  test.Play(1);
  EXPECT_TRUE(person.Sees("NpcInteractChatDialog"));
}

// Opens each window in each language and keeps a picture of it.
TEST_F(WorkersTest, EveryWindowOpensInBothLanguages) {
  Start(3);
  // The name is what must be seen afterwards, and the function opens the window without any taps
  // on the way there.
  const std::pair<const char*, std::function<void()>> windows[] = {
      {"NpcDevelopmentDialog", [] { NpcDevelopmentDialog::ShowDialog({}, 0); }},
      {"NpcInfoDialog", [] { NpcInfoDialog::ShowDialog(kGrace, {kGrace}, NpcInfoType::Info); }},
      {"NpcLevelUpTipDialog", [] { NpcLevelUpTipDialog::ShowDialog(kGrace); }},
      {"NpcLevelUpUIFrame", [] { NpcLevelUpUIFrame::ShowFrame(kGrace); }},
      {"NpcSkillDialog", [] { NpcSkillDialog::ShowDialog(kGrace, SkillType::Base); }},
      {"NpcSkinBuyDialog", [] { NpcSkinBuyDialog::ShowDialog(kGrace, {kWreath}); }},
      {"VioletDiamondBuyDialog",
       [] {
         VioletDiamondBuyDialog::ShowDialog({{kNpcCardKey, 2}}, [] {});
       }},
  };
  for (const char* language : {"en", "zh"}) {
    // Chosen before the windows are opened, so that each one is built with the words of that
    // language.
    LanguageManager::SelectLang(language);
    for (const auto& [name, show] : windows) {
      GameManager::UIModule().CloseAllUIDialogAndFrame();
      show();
      test.Play(1.5);
      EXPECT_TRUE(person.Sees(name)) << name;
      album.Add(fmt::format("{}-{}", language, name));
    }
  }
}

}  // namespace
}  // namespace game
