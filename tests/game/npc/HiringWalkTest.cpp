// One player's story with one worker, from the first handshake to what she has found overnight.
#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/stamina/NpcRobots.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Plant.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/features/Workers.h"
#include "tests/TempFolder.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Plays a long story through the real client and checks it against the server's records: hiring,
// watering, tiring, learning, dressing and coming back hours later. Employer wraps the farm with
// steps such as sowing, carrying and closing windows, and reads the worker from both sides. MoveIn
// must run first, because it signs the player up in the folder that each later Employer opens.
// WithPeople is the first base, so it is in place before Farm starts the game. WorkWith comes
// before TrainAndDress, which relies on her being hired and awake.
class Employer : WithPeople, public Farm {
 public:
  using Farm::Differences, Farm::DragOver, Farm::kStart, Farm::Tap, Farm::test, Farm::person, Farm::album;

  Employer(const std::string& folder, double time) : Farm(folder, time) {}

  // A player of level 12 with empty fields, cards and tokens, and the building that her drones come from.
  static void MoveIn(const std::string& folder) {
    // Made before the device and destroyed after it, so people are wanted for as long as this game
    // runs.
    const WithPeople people;
    TestGame device(folder);
    device.clock.SetUtc(kStart);
    device.SignUp(12);
    device.server.realm.Do([&] {
      server::Player& player = device.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
      server::GiveItems(player, {{kNpcCardKey, 10}, {kNpcCurrency1Key, 10}});
      // The building is looked up from the first stage of the skill that she learns later, so the
      // drone has its station by then.
      const int station =
          server::RulesOfWorkers().GetSkillStage(kGrace, SkillType::ReduceTime, 1)->targetUnitId;
      // Placed only when the island has none, so there is never a second one from here.
      if (server::CountUnits(player.Get<server::Island>(), station) == 0)
        server::PutBuilding(player, station);
      // Clears only what has no queue and a single output, as fields have. Buildings with a queue
      // keep their goods.
      for (auto& [id, building] : server::EditProducts(player, server::Now()))
        if (building.queue.empty() && building.output.size() == 1) building.output.front() = {};
    });
  }
  void ComeHome() {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
  }

  void Taps(std::initializer_list<std::string_view> paths) {
    // A fatal failure inside Tap ends only Tap, so it is checked after each path. Otherwise the
    // later taps would go on in the wrong window.
    for (const std::string_view path : paths) ASSERT_NO_FATAL_FAILURE(Tap(path));
  }
  // Closes windows until the island or the window `downTo` is on top.
  void CloseWindows(std::string_view downTo = "-") {
    // At most eight presses, so a window that won't close can't hold the test for ever. The
    // default name is meant to match no window, which leaves the open dialogs as the only
    // condition.
    for (int most = 8; most > 0 && GameManager::UIModule().HasDialogOpen() && !person.Sees(downTo); --most) {
      person.PressBack();
      test.Play(1);
    }
  }
  void TapPlot(const Soil& plot) {
    LookAt(plot.object->Position());
    // The camera needs a moment to arrive, because the place on the screen is worked out from
    // where it stands.
    test.Play(0.3);
    person.TapAt(OnScreen(*plot.object));
    test.Play(1);
  }
  // Sows this plot alone: a finger might touch others on its way.
  void Sow(Soil& plot) {
    Run::Get<BuildManager>().PlantByNpc(plot, kCarrot);
    test.Play(1);
    // Callers go on to use plot.plant, so a failed sowing has to stop here.
    ASSERT_TRUE(plot.plant);
  }
  void Carry(Vec3 by) {
    const Vec3 from = Grace().object->Position();
    LookAt(from);
    const Vec2 grip = OnScreen(from + Vec3(0, 0.8f, 0));
    // The grip is given twice, so the finger rests on her before it moves and she is lifted
    // instead of the map being dragged.
    person.DragAlong({grip, grip, OnScreen(from + by)}, 1);
    test.Play(0.3);
    // Half the way is enough, as she need not land exactly under the finger: for a drag of 8 she
    // must be more than 4 away.
    EXPECT_GT(glm::distance(Grace().object->Position(), from), glm::length(by) / 2);
  }
  void TireOut() {
    test.server.realm.Do(
        [&] { server::Retrain(ServerPlayer(), kGrace, [](server::Worker& worker) { worker.energy = 0; }); });
  }

  // Throws when she isn't hired, so it is of use only after the first step of WorkWith.
  const server::Worker& Record() { return ServerPlayer().Get<server::Workers>().hired.at(kGrace); }
  // When the plot's crop would be ripe if nobody watered it.
  int64_t RipeAlone(const Soil& plot) {
    return server::EditProduct(ServerPlayer(), plot.object->Get<Construction>()->uid)
        .output.front()
        .finishTime;
  }
  // Needs her on the island, since the pointer is dereferenced unchecked.
  static NpcActionController& Grace() { return *GameManager::NPCModule().GetNpcByAvatarId(kGrace); }
  static bool Holds(std::string_view thing) { return Grace().Figure().FindDeep(thing); }
  static int Count(int itemId) { return GameManager::PlayerData().GetItemNum(itemId); }
};

// Takes her through hiring, a watered harvest, exhaustion, a refill for gems and being carried.
// The order matters: the first plot is harvested before she is tired out, and the second is sown
// only afterwards.
void WorkWith(Employer& game) {
  // Hired, she waters what is sown, and it is ripe before its time.
  ASSERT_NO_FATAL_FAILURE(game.Taps({"npcBtn", "NpcDevelopmentDialog/workers/grace_cora/cultivateBtn",
                                     "NpcInfoDialog/npcUpgradeBtn/button"}));
  game.album.Add("walk-1-hired");
  game.CloseWindows();
  const Soil& plot = *Soil::GetSoils().front();
  ASSERT_NO_FATAL_FAILURE(game.Sow(*Soil::GetSoils().front()));
  ASSERT_TRUE(game.test.PlayUntil([] { return Employer::Holds("tool_can"); }, 40));
  game.album.Add("walk-2-waters");
  ASSERT_TRUE(game.test.PlayUntil([&] { return plot.plant->CanHarvest(true); }, 200));
  // Compared before the harvest, while the server's record still holds this crop and its finish
  // time.
  EXPECT_LT(server::Now(), game.RipeAlone(plot));
  const int carrots = Employer::Count(kCarrot);
  game.TapPlot(plot);
  game.DragOver("HarvestDialog/collectButton", {Soil::GetSoils().front()});
  game.test.Play(1);
  EXPECT_GT(Employer::Count(kCarrot), carrots);
  EXPECT_EQ(game.Differences(), "") << "the server takes the early harvest";

  // Tired, she sleeps until she is refreshed for gems.
  game.TireOut();
  // Sown after her energy is gone, so there is work waiting that she can't take up.
  ASSERT_NO_FATAL_FAILURE(game.Sow(*Soil::GetSoils()[1]));
  EXPECT_TRUE(game.test.PlayUntil([] { return Employer::Holds("Dreams"); }, 60));
  const int gems = Employer::Count(kDiamondKey);
  ASSERT_NO_FATAL_FAILURE(
      game.Taps({"npcBtn", "NpcDevelopmentDialog/tabs/1", "NpcDevelopmentDialog/stamina/0/moreBtn",
                 "NpcStaminaStateBubble/refill", "SlotExpansionDialog/ok"}));
  EXPECT_LT(Employer::Count(kDiamondKey), gems);
  game.CloseWindows();
  // The crop on the second plot still wants water, so the can in her hand shows that she is back
  // at work.
  EXPECT_TRUE(game.test.PlayUntil([] { return Employer::Holds("tool_can"); }, 60));
  game.Carry({-8, 0, 0});
}

void TrainAndDress(Employer& game) {
  ASSERT_NO_FATAL_FAILURE(game.Taps({"npcBtn", "NpcDevelopmentDialog/workers/grace_cora/cultivateBtn"}));
  // Hiring made her level 1, so two rounds bring her to 3, the level that the second visit
  // expects. Each round has a second window to confirm, which hiring had not.
  for (int level = 2; level <= 3; ++level)
    ASSERT_NO_FATAL_FAILURE(
        game.Taps({"NpcInfoDialog/npcUpgradeBtn/button", "NpcLevelUpTipDialog/npcUpgradeBtn/button"}));
  ASSERT_NO_FATAL_FAILURE(game.Taps({"npcInfoPanel/skills/1/button", "NpcSkillDialog/npcUpgradeBtn/button"}));
  EXPECT_EQ(game.Record().SkillLevel(SkillType::ReduceTime), 1);

  ASSERT_NO_FATAL_FAILURE(game.Taps({"NpcInfoDialog/tabs/1", "npcSkinPanel/types/0", "npcSkinPanel/boxes/2",
                                     "npcSkinPanel/buy", "NpcSkinBuyDialog/confirm/button"}));
  ASSERT_EQ(game.Record().worn.size(), 1u);
  game.album.Add("walk-3-dressed");
  game.CloseWindows();
  EXPECT_TRUE(Employer::Holds("hat_party")) << "she wears it outdoors";

  // With her skill it is a drone that waters.
  ASSERT_NO_FATAL_FAILURE(game.Sow(*Soil::GetSoils()[2]));
  // The skill learnt above and the station from MoveIn are both needed for this drone.
  EXPECT_TRUE(game.test.PlayUntil([] { return Run::Get<World>().FindByType<NpcFlyingRobot>(); }, 60));
  game.album.Add("walk-4-drone");
  // Waits until the server has her at rest, so the change of crop below doesn't fall into running
  // work.
  ASSERT_TRUE(game.test.PlayUntil([&] { return !game.Record().isWorking; }, 200));

  ASSERT_NO_FATAL_FAILURE(game.Taps({"npcBtn", "NpcDevelopmentDialog/workers/grace_cora/cultivateBtn",
                                     "npcInfoPanel/skills/0/button", "NpcSkillDialog/targets/1/button"}));
  // She has been on carrots so far, and the second target in the window must be something else.
  EXPECT_NE(game.Record().target, kCarrot);
  game.CloseWindows();
}

TEST(HiringWalkTest, AWorkerIsHiredWorksTiresLearnsAndFindsThingsOvernight) {
  const TempFolder folder;
  Employer::MoveIn(folder);
  {
    Employer game(folder, Employer::kStart);
    ASSERT_NO_FATAL_FAILURE(game.ComeHome());
    game.CloseWindows();
    ASSERT_NO_FATAL_FAILURE(WorkWith(game));
    ASSERT_NO_FATAL_FAILURE(TrainAndDress(game));
    EXPECT_EQ(game.Differences(), "");
  }
  {
    // Starts five hours later, so that she has had time to find things while nobody played.
    Employer game(folder, Employer::kStart + 5 * server::kHour);
    ASSERT_NO_FATAL_FAILURE(game.ComeHome());
    game.CloseWindows("OfflineRewardsDialog");
    // The player's data already holds the finds, but the bar still shows less until the window has
    // been confirmed. After that the two must agree.
    const int coins = GameManager::PlayerData().Coin();
    EXPECT_LT(std::stoi(game.person.Read("ResourceBars/coin/number")), coins) << "nobody has told of them";
    ASSERT_NO_FATAL_FAILURE(game.Tap("OfflineRewardsDialog/sendDraw"));
    game.album.Add("walk-5-morning");
    game.CloseWindows();
    game.test.Play(3);
    EXPECT_EQ(game.person.Read("ResourceBars/coin/number"), std::to_string(coins));
    EXPECT_TRUE(game.test.PlayUntil([] { return GameManager::NPCModule().IfNpcExist(kGrace); }));
    EXPECT_TRUE(Employer::Holds("hat_party"));
    EXPECT_EQ(GameManager::NpcDevelopmentModule().GetNpcLevel(kGrace), 3);
    EXPECT_EQ(game.Differences(), "");
  }
}

}  // namespace
}  // namespace game
