// What is seen of people: each trade at its work, the machines of their skills, and everybody on their ways.
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/stamina/NpcRobots.h"
#include "game/npc/stamina/NpcSkillBuildBase.h"
#include "game/npc/talk/NpcMsgController.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/npc/ui/NpcInfoDialog.h"
#include "game/npc/ui/OfflineRewardsDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/social/VisitHomeModule.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "server/features/Production.h"
#include "server/features/Workers.h"
#include "server/neighbours/Site.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Watches villagers in the running game: who holds which tool, which machine flies where, which
// bubbles and windows show, and where a crowd walks. Tests change the server's records first
// through Employ, then call Start to load the island, and play until a condition holds or its time
// runs out. Tiredness is written to the server in the middle of play. Many tests end with
// Differences, which must be empty when client and server agree. CrowdTest checks the walkers
// against a map of open ground of its own.
constexpr int kPlanter = 1010110, kMaker = 1020110, kHerder = 1030110, kBuilder = 1040110;
constexpr int kFeedingCenter = 310505;

// WithPeople stands before Farm among the bases and is therefore built first, so people are
// already wanted when the game starts.
class PeopleAtWorkTest : public testing::Test, WithPeople, protected Farm {
 protected:
  PeopleAtWorkTest() : Farm(Level{12}) {}

  // Employs the person, with two hours of work waiting. Returns the workplace.
  Uid Employ(int npcId, int skillLevel = 0) {
    Uid workplace = 0;
    test.server.realm.Do([&] {
      // Promoted before anything else, because the herder's workplace is read from the record that
      // hiring creates.
      for (int level = 0; level < 6; ++level) server::Promote(ServerPlayer(), npcId);
      // The builder gets a mill under construction, the planter a sown field and the maker a busy
      // bakery. The herder gets whatever building is the target in the worker's own record.
      workplace = npcId == kBuilder   ? BeginToBuild(kFeedMill)
                  : npcId == kPlanter ? BeginToMake(kPlowland, kCarrot)
                  : npcId == kMaker   ? BeginToMake(kBakery, kBread)
                                      : BeginToMake(Record(npcId).target, kMilk);
      // A stage that the rules don't have gives null, and then no building is needed. Otherwise
      // the one that the machine comes from is added if the island has none.
      const auto* skill = server::RulesOfWorkers().GetSkillStage(npcId, SkillType::ReduceTime, skillLevel);
      if (skill && server::CountUnits(ServerPlayer().Get<server::Island>(), skill->targetUnitId) == 0)
        server::PutBuilding(ServerPlayer(), skill->targetUnitId);
      server::Retrain(ServerPlayer(), npcId, [&](server::Worker& worker) {
        // Written straight into the record, so no cards or tokens are spent on learning.
        worker.skills[int(SkillType::ReduceTime)] = skillLevel;
      });
    });
    return workplace;
  }
  void Start() {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(2);
    // Windows that open by themselves on arrival would cover the island and catch the taps.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }
  void Picture(const Object& subject, std::string_view name) {
    // The height is dropped, so that the camera looks at the ground below something that flies.
    LookAt(subject.Position() * Vec3(1, 0, 1));
    album.Add(name);
  }
  // The server answers a refused request with its whole state.
  void FetchTheIsland() {
    // The request only has to fail: the crop it names is of no interest, and the answer brings the
    // client up to date with changes made directly on the server.
    test.server.game.refused["npc.change.target"] = 317;
    GameManager::NpcDevelopmentModule().ChangeNpcTarget(kPlanter, kWheat);
  }
  const server::Worker& Record(int npcId) { return ServerPlayer().Get<server::Workers>().hired.at(npcId); }

  // Throws instead of returning null, so a missing person ends the test with a message that says
  // who it was.
  static NpcActionController& Npc(int npcId) {
    NpcActionController* npc = GameManager::NPCModule().GetNpcByAvatarId(npcId);
    return npc ? *npc : throw std::runtime_error(fmt::format("{} isn't on the island", npcId));
  }
  static bool Holds(int npcId, std::string_view tool) { return Npc(npcId).Figure().FindDeep(tool); }
  static Vec3 PlaceOf(Uid uid) {
    return Run::Get<BuildDataManager>().GetConstruction(uid)->object->Position();
  }
  // Distance over the ground only. Between (3, 5, 4) and the origin it is 5, whatever the height,
  // so a drone counts as near when it is overhead.
  static float Apart(Vec3 a, Vec3 b) { return glm::length((a - b) * Vec3(1, 0, 1)); }

 private:
  // Far longer than the trade and machine tests play, so the work doesn't run out under the
  // people.
  static constexpr int64_t kWork = 2 * server::kHour;

  Uid FirstOf(int unit) {
    // Buildings are ordered by id, so this is the one with the lowest.
    for (const auto& [id, building] : ServerPlayer().Get<server::Island>().buildings)
      if (building.unit == unit) return id;
    throw std::runtime_error(fmt::format("there is no {}", unit));
  }
  Uid BeginToBuild(int unit) {
    // Turns a finished building back into a site that is begun now and done after kWork.
    server::Building& site = ServerPlayer().Edit<server::Island>().buildings.at(FirstOf(unit));
    site.state = BuildState::InBuilding;
    site.start = server::Now();
    site.finish = site.start + kWork;
    return FirstOf(unit);
  }
  Uid BeginToMake(int unit, int item) {
    UserProduct& building = server::EditProduct(ServerPlayer(), FirstOf(unit));
    // Buildings with a queue work in its first slot. A field has no queue, so its single output
    // slot is used.
    ProductSlot& slot = (building.queue.empty() ? building.output : building.queue).front();
    slot.itemId = item;
    slot.state = SlotStatus::InProduct;
    slot.finishTime = server::Now() + kWork;
    return FirstOf(unit);
  }
};

// --- By hand ---

struct Trade {
  // The name goes into both the test's name and its picture.
  const char* name;
  int npcId;
  std::vector<std::string_view> tools;  // the person holds one of them
};
// The planter is missing from these trades and is seen with the can in the tests further down.
class TradeTest : public PeopleAtWorkTest, public testing::WithParamInterface<Trade> {};

TEST_P(TradeTest, WorksRoundTheBuildingWithAToolAndPutsItAwayWhenTired) {
  const int npcId = GetParam().npcId;
  // Done before Start, so the client finds the work when it loads the island.
  const Uid workplace = Employ(npcId);
  Start();
  const auto holdsTool = [&] {
    return std::ranges::any_of(GetParam().tools, [&](std::string_view tool) { return Holds(npcId, tool); });
  };
  // Both must hold at the same moment: a tool in hand far away, or standing near without one,
  // doesn't count.
  const auto isAtIt = [&] {
    return holdsTool() && Apart(Npc(npcId).object->Position(), PlaceOf(workplace)) < 8;
  };
  ASSERT_TRUE(test.PlayUntil(isAtIt, 150));
  Picture(*Npc(npcId).object, fmt::format("work-{}", GetParam().name));
  const Vec3 first = Npc(npcId).object->Position();
  // Still at work but more than 1 away from the first place, which shows a walk round the building
  // and not one fixed spot.
  EXPECT_TRUE(
      test.PlayUntil([&] { return isAtIt() && Apart(Npc(npcId).object->Position(), first) > 1; }, 60));

  test.server.realm.Do(
      [&] { server::Retrain(ServerPlayer(), npcId, [](server::Worker& worker) { worker.energy = 0; }); });
  EXPECT_TRUE(test.PlayUntil([&] { return Holds(npcId, "Dreams"); }, 60));
  // Asked only once the person sleeps, as the tool is put away on the way there.
  EXPECT_FALSE(holdsTool());
  EXPECT_EQ(Differences(), "");
}

INSTANTIATE_TEST_SUITE_P(People, TradeTest,
                         testing::Values(Trade{"maker", kMaker, {"tool_hammer"}},
                                         Trade{"herder", kHerder, {"tool_pail"}},
                                         Trade{"builder", kBuilder, {"tool_hammer", "tool_saw"}}),
                         [](const auto& info) { return info.param.name; });

// --- With machines ---

struct Machine {
  const char* name;
  int npcId, skillLevel;
  // A plain function pointer, so that each row can name its own kind of robot and the test can
  // pass it on as the condition to wait for.
  NpcRobot* (*find)();
  float reach;  // from the middle of the workplace
};
// Gives null while no such robot is in the world, which is what the waits on it test. Wind and
// bicycle share one class and differ only in the skill level.
template <class Robot>
NpcRobot* Out() {
  return Run::Get<World>().FindByType<Robot>();
}
class MachineTest : public PeopleAtWorkTest, public testing::WithParamInterface<Machine> {};

// Follows one machine from its first flight to its replacement, then tires the worker and expects
// that no other is sent.
TEST_P(MachineTest, GoesToTheWorkplaceAndIsSentAgainUntilTheWorkEnds) {
  const Machine& machine = GetParam();
  const Uid workplace = Employ(machine.npcId, machine.skillLevel);
  Start();
  ASSERT_TRUE(test.PlayUntil(machine.find, 120));
  // Held as a Ref, which turns empty when the robot is gone. A plain pointer couldn't be asked
  // that later.
  const Ref<NpcRobot> robot = machine.find();
  // The wait also ends when the robot vanishes, so the position of a destroyed object is never
  // read. The next line then tells the two outcomes apart.
  ASSERT_TRUE(test.PlayUntil(
      [&] { return !robot || Apart(robot->object->Position(), PlaceOf(workplace)) < machine.reach; }, 60));
  ASSERT_TRUE(robot) << "it never arrived";
  if (machine.npcId != kMaker) test.Play(3);
  Picture(machine.npcId == kMaker ? *Npc(kMaker).object : *robot->object,
          fmt::format("work-{}", machine.name));
  // The agent that walks the maker about is switched off while they sit, and stays on for the
  // others.
  EXPECT_EQ(Npc(machine.npcId).GetAgent().ActiveAndEnabled(), machine.npcId != kMaker) << "makers are seated";

  EXPECT_TRUE(test.PlayUntil([&] { return !robot; }, 90));
  // The first robot has gone by now, so whatever is found here is a new one.
  EXPECT_TRUE(test.PlayUntil(machine.find, 20));

  test.server.realm.Do([&] {
    server::Retrain(ServerPlayer(), machine.npcId, [](server::Worker& worker) { worker.energy = 0; });
  });
  // A robot that is already out may finish its round, hence the long wait. The ten seconds after
  // it would show one that is sent too late.
  EXPECT_TRUE(test.PlayUntil([&] { return !machine.find(); }, 90));
  test.Play(10);
  EXPECT_FALSE(machine.find());
  // A maker must have left the seat: the agent walks again, and the next check wants the feet back
  // on the ground.
  EXPECT_TRUE(Npc(machine.npcId).GetAgent().ActiveAndEnabled());
  EXPECT_NEAR(Npc(machine.npcId).object->Position().y, 0, 0.01);
}

// The reach is wider for the herder's machines, 4 and 7 instead of 0.5, as they don't come to the
// middle of the building.
INSTANTIATE_TEST_SUITE_P(People, MachineTest,
                         testing::Values(Machine{"drone", kPlanter, 1, Out<NpcFlyingRobot>, 0.5f},
                                         Machine{"cloud", kPlanter, 2, Out<NpcCloudFlying>, 0.5f},
                                         Machine{"wind", kMaker, 1, Out<NpcFactoryEffect>, 0.5f},
                                         Machine{"bicycle", kMaker, 2, Out<NpcFactoryEffect>, 0.5f},
                                         Machine{"flyer", kHerder, 1, Out<NpcFeedFlyRobot>, 4},
                                         Machine{"walker", kHerder, 2, Out<NpcFeedWalkRobot>, 7}),
                         [](const auto& info) { return info.param.name; });

TEST_F(PeopleAtWorkTest, ARobotWaitsOnItsStationButNotInTheScaffold) {
  Uid uid = 0;
  // Placed before Start, so the building is finished and part of the island that the client loads.
  test.server.realm.Do([&] { uid = server::PutBuilding(ServerPlayer(), kFeedingCenter); });
  Start();
  const Object& station = *Run::Get<BuildDataManager>().GetConstruction(uid)->object;
  const Object* robot = station.FindDeep("Robot");
  ASSERT_TRUE(robot);
  EXPECT_TRUE(robot->Active());
  Picture(station, "station-built");
  // Only the client's objects are put under construction here. The server isn't told, so this test
  // doesn't compare the two sides.
  station.Get<Buildable>()->SetBuildFinishTime(server::Now() + server::kHour, server::Now());
  station.Get<Selectable>()->SetIsBuildingState(BuildState::InBuilding);
  test.Play(0.5);
  EXPECT_FALSE(robot->Active());
  Picture(station, "station-in-building");
}

// --- The player's part ---

TEST_F(PeopleAtWorkTest, AWorkerIsCarriedElsewhereAndGoesBackToWork) {
  Employ(kPlanter);
  Start();
  ASSERT_TRUE(test.PlayUntil([] { return Holds(kPlanter, "tool_can"); }, 60));
  const Vec3 from = Npc(kPlanter).object->Position();
  LookAt(from);
  const Vec2 grip = OnScreen(from + Vec3(0, 0.8f, 0));
  // The doubled first point makes the finger rest before it moves, and this is what lifts the
  // worker.
  person.DragAlong({grip, grip, OnScreen(from + Vec3(-8, 0, 0))}, 1);
  test.Play(0.3);
  // More than half of the 8 units dragged, which leaves room for where the worker is set down.
  EXPECT_GT(Apart(Npc(kPlanter).object->Position(), from), 4);
  EXPECT_NEAR(Npc(kPlanter).object->Position().y, 0, 0.01);
  // Work is broken off by the carrying, so finding the can again below means that the worker has
  // returned to it.
  EXPECT_FALSE(Holds(kPlanter, "tool_can"));
  EXPECT_TRUE(test.PlayUntil([] { return Holds(kPlanter, "tool_can"); }, 60));
}

TEST_F(PeopleAtWorkTest, AWorkerWhoIsLetGoBeforeTheyAreLiftedAnswers) {
  Employ(kPlanter);
  Start();
  ASSERT_TRUE(test.PlayUntil([] { return Holds(kPlanter, "tool_can"); }, 60));
  const Vec3 place = Npc(kPlanter).object->Position();
  LookAt(place);
  // Held for 0.4 seconds without moving and then let go: too short to be lifted, so the worker
  // answers with the bubble instead.
  person.HoldAt(OnScreen(place + Vec3(0, 0.8f, 0)), 0.4);
  test.Play(1);
  EXPECT_TRUE(person.Sees("BubbleNpcDetail"));
}

class RefillTest : public PeopleAtWorkTest {
 protected:
  // Employs first, because the energy is part of the record that hiring creates. The gems are
  // noted after Start, when the client has its data, and before anything is bought.
  void TireTo(int energy) {
    Employ(kMaker);
    test.server.realm.Do([&] {
      server::Retrain(ServerPlayer(), kMaker, [=](server::Worker& worker) { worker.energy = energy; });
    });
    Start();
    gems_ = GameManager::PlayerData().Diamond();
    NpcDevelopmentDialog::ShowDialog(NpcDevelopmentType::Power, 0);
    test.Play(1);
    Tap("NpcDevelopmentDialog/stamina/0/moreBtn");
  }
  void ExpectRefilled() {
    EXPECT_LT(GameManager::PlayerData().Diamond(), gems_);
    // 40 is the full amount, whether the refill began at 0 or at 36.
    EXPECT_EQ(GameManager::NpcStaminaModule().GetNpcStaminaData(kMaker)->CurrentStamina(), 40);
    EXPECT_TRUE(Npc(kMaker).IsWorking());
    EXPECT_EQ(Differences(), "");
  }

 private:
  int gems_ = 0;
};

TEST_F(RefillTest, ATiredWorkerIsRefilledForGemsAndGetsUp) {
  TireTo(0);
  album.Add("work-refill");
  Tap("NpcStaminaStateBubble/refill");
  Tap("SlotExpansionDialog/ok");
  ExpectRefilled();
}

TEST_F(RefillTest, FewGemsAreAskedForToo) {
  // Only 4 of 40 are missing, and the way through the confirming window is still the same as for
  // an empty worker.
  TireTo(36);
  Tap("NpcStaminaStateBubble/refill");
  Tap("SlotExpansionDialog/ok");
  ExpectRefilled();
}

TEST_F(PeopleAtWorkTest, TheLineOverAWorkerRunsItsDotsAndGoesWithTheWork) {
  Employ(kPlanter);
  Start();
  ASSERT_TRUE(test.PlayUntil([] { return Holds(kPlanter, "tool_can"); }, 60));
  LookAt(Npc(kPlanter).object->Position());
  // The line is made by hand so that its start is known and the dots can be read in step.
  Npc(kPlanter).Msg().CreateBubbleActionState(NpcActionStateType::Productive);
  // Half a second shifts the readings to the middle of each step. They fall at 0.5, 1.5, 2.5 and
  // 3.5 seconds, and the fourth shows one dot again.
  test.Play(0.5);
  for (const char* line : {"Planting.", "Planting..", "Planting...", "Planting."}) {
    EXPECT_EQ(person.Read("BubbleNpcActionState/detail"), line);
    test.Play(1);
  }
  // Another state takes the place of the work, and the line has to go with it.
  Npc(kPlanter).PlayLevelUpState();
  test.Play(1);
  EXPECT_FALSE(person.Sees("BubbleNpcActionState"));
}

TEST_F(PeopleAtWorkTest, WordsOfPeopleWhoStandTogetherDontCoverEachOther) {
  Start();
  const std::array people{&Npc(1), &Npc(10)};
  // Set down one unit apart, where two bubbles of this length would overlap if neither gave way.
  people[1]->GetAgent().Warp(people[0]->object->Position() + Vec3(1, 0, 0));
  LookAt(people[0]->object->Position());
  std::vector<Rect> places;
  for (NpcActionController* npc : people)
    npc->Msg().CreateTipMessageBubble(NpcTipKind::NpcTipCommon, "What a fine morning for a walk!");
  test.Play(1);
  album.Add("work-words");
  for (const NpcActionController* npc : people) {
    const auto* words = GameManager::BubbleModule().Get<BubbleNpcTipCommon>(*npc->object);
    // A person without a bubble gives null, so this is checked before its box is measured.
    ASSERT_TRUE(words && words->object->Active());
    places.push_back(Box::Of(words->object)->OnScreen());
  }
  EXPECT_FALSE(places[0].Overlaps(places[1]));
}

TEST_F(PeopleAtWorkTest, NoTwoWhoStrollStandAtOneDoor) {
  // A fixed seed, so that the strolls, and with them any failure, can be repeated.
  Run::Get<engine::Random>().seed(1);
  Start();
  const NpcModule& people = GameManager::NPCModule();
  for (int second = 0; second < 240; ++second) {
    test.Play(1);
    // Begun anew each second, so people are compared only with those who stand at the same moment.
    std::vector<Vec3> taken;
    for (const ws::Npc& npc : people.NpcConfig().npclist()) {
      const NpcActionController* one = people.GetEntityMovement(npc.id());
      // Leaves out whoever isn't on the island, has something else to do or is just walking past,
      // as two may well cross on their way.
      if (!one || one->State() != NpcActionStateType::DefaultNpc || one->GetAgent().IsMoving()) continue;
      const Vec3 place = one->object->Position();
      for (const Vec3 other : taken)
        ASSERT_GT(Apart(place, other), 1) << npc.id() << " at " << second << " s";
      taken.push_back(place);
    }
  }
}

TEST_F(PeopleAtWorkTest, OnlyTheTopWindowShowsItsPurses) {
  Employ(kPlanter);
  Start();
  NpcInfoDialog::ShowDialog(kPlanter, {kPlanter}, NpcInfoType::Info);
  test.Play(1);
  album.Add("work-info");
  // The first value is for the window of the worker and the second for the window of the skill
  // that opens above it.
  const auto purses = [&] {
    return std::pair(person.Sees("NpcInfoDialog/resources"), person.Sees("NpcSkillDialog/resources"));
  };
  Tap("npcInfoPanel/skills/0/button");
  EXPECT_EQ(purses(), std::pair(false, true));
  Tap("NpcSkillDialog/npcUpgradeBtn/button");
  album.Add("work-level");
  // The step up opens a third window, which hides the purses of both below.
  EXPECT_EQ(purses(), std::pair(false, false));
  // Each press of Back takes off one window: first the skill shows its purses again, then the
  // worker's window does.
  for (const auto& shown : {std::pair(false, true), std::pair(true, false)}) {
    person.PressBack();
    test.Play(1);
    EXPECT_EQ(purses(), shown);
  }
}

TEST_F(PeopleAtWorkTest, FindsAreOnlyShownForTheServerHasCountedThem) {
  Start();
  // The finds are made up here and the server knows nothing of them. If confirming added them to
  // the client's purse, the two sides would differ at the end.
  OfflineRewardsDialog::ShowDialog({{kCoinKey, 96}, {kNpcCardKey, 2}, {kNpcCurrency1Key, 4}}, {}, {});
  test.Play(1);
  album.Add("work-finds");
  Tap("OfflineRewardsDialog/sendDraw");
  test.Play(3);
  EXPECT_FALSE(person.Sees("OfflineRewardsDialog"));
  EXPECT_EQ(Differences(), "");
}

TEST_F(PeopleAtWorkTest, OnAVisitTheHostsWorkersStrollAndAtHomeOnesOwnAreBack) {
  constexpr int kHost = 90002;
  Employ(kMaker, 2);
  Start();
  ws::UserInfo host;
  test.server.realm.Do([&] {
    // The host's card comes from the server's directory, as the visit is called with the whole
    // person and not with an id.
    server::GetPerson(test.server.realm, kHost).ToMessage(host);
    // Given to the host before the visit begins, so that the neighbour's island arrives with a
    // herder and a station.
    server::Promote(test.server.realm.GetPlayer(kHost), kHerder);
    server::PutBuilding(test.server.realm.GetPlayer(kHost), kFeedingCenter);
  });
  GameManager::VisitHomeModule().CallOnPerson(host);
  test.Play(4);
  EXPECT_EQ(Npc(kHerder).State(), NpcActionStateType::Visit);
  const Vec3 first = Npc(kHerder).object->Position();
  EXPECT_TRUE(test.PlayUntil([&] { return Apart(Npc(kHerder).object->Position(), first) > 2; }, 30));
  // The player's own maker has a machine at home, and it must not be seen on the neighbour's
  // island.
  EXPECT_FALSE(Out<NpcFactoryEffect>());
  Picture(*Npc(kHerder).object, "work-visit");
  const auto* station = Run::Get<World>().FindByType<NpcSkillBuildBase>();
  ASSERT_TRUE(station);
  // The station that is found must belong to the visited island, so the player's own are not lying
  // about in the same world.
  EXPECT_EQ(station->object->Get<Construction>()->island, OnIsland::Visited);
  EXPECT_TRUE(station->object->FindDeep("Robot"));

  Tap("FriendUI/backBtn");
  test.Play(3);
  EXPECT_FALSE(GameManager::NPCModule().IfNpcExist(kHerder));
  // The machine has to come back by itself, which shows that the player's maker is working again.
  EXPECT_TRUE(test.PlayUntil(Out<NpcFactoryEffect>));
}

TEST_F(PeopleAtWorkTest, WhoWaitsAtAClosedAreaIsBackAfterAMiniGame) {
  Start();
  const auto isThere = [] { return GameManager::NPCModule().GetEntityMovement("AreaSelectable102"); };
  EXPECT_TRUE(isThere());
  auto& scenes = Run::Get<GamePlayScenes>();
  scenes.SetModuleType(ModuleType::Match);
  // Called by hand so that the change takes effect at once, without any time being played in the
  // other module.
  GameManager::NPCModule().ModuleUpdate();
  EXPECT_FALSE(isThere());
  scenes.SetModuleType(ModuleType::Farm);
  test.Play(0.5);
  EXPECT_TRUE(isThere());
}

// --- A crowd ---

class CrowdTest : public PeopleAtWorkTest {
 protected:
  struct Walker {
    // Looked up by id each time, since the island is fetched anew during the test and a kept
    // pointer could outlive its person.
    NpcActionController* operator->() const { return GameManager::NPCModule().GetEntityMovement(id); }
    Vec3 Place() const { return (*this)->object->Position(); }

    std::string id;
    Vec3 spot{0};  // where they have been since the second `spotSince`
    int spotSince = 0;
  };

  // Gathers all workers, and as many guests as are missing from so many people.
  void Gather(size_t people) {
    test.server.realm.Do([&] {
      for (const NpcDetail& npc : server::RulesOfWorkers().GetNpcAllInfo().npcInfo.npcDetail)
        server::Promote(ServerPlayer(), npc.id);
    });
    Start();
    for (const ws::Npc& npc : GameManager::NPCModule().NpcConfig().npclist()) crowd_.push_back({npc.id()});
    while (crowd_.size() < people) {
      ws::Npc guest = *GameManager::NPCModule().GetNpcConfig(1);
      // The number grows with the crowd, so no two guests share an id: with 12 people gathered,
      // the next guest is 112.
      guest.set_id(std::to_string(100 + crowd_.size()));
      GameManager::NPCModule().CreateNpcPrefab(guest, false);
      crowd_.push_back({guest.id()});
    }
    Survey();
  }

  // Builds a bakery where somebody walks, or every other time moves the newest bakery there.
  void ChangeTheIsland() {
    // Even changes below 24 build and the rest move, so twelve bakeries come at the 1st, 3rd and
    // so on up to the 23rd change. After that, each change is a move.
    constexpr int kMostNewBuildings = 12;
    const Walker& walker = crowd_[size_t(changes_) % crowd_.size()];
    const IVec3 near = GridUtil::GetCellIndexFromWorldPosition(walker.Place());
    test.server.realm.Do([&] {
      server::Island& island = ServerPlayer().Edit<server::Island>();
      // Remembered before the new bakery is put down, since that one then has the highest id.
      const int64_t newest = island.buildings.rbegin()->first;
      server::Site site(island);
      // The room is sought round the walker's cell, so the wall comes up close to somebody.
      // value() throws when there is no room at all.
      site.Put(kBakery, site.FindRoom(BuildingInfo::GetBuildBoundsById(kBakery), near, false).value().min);
      if (changes_ % 2 == 0 && changes_ < 2 * kMostNewBuildings)
        return server::BeginProduction(ServerPlayer(), island.buildings.rbegin()->first);
      // For a move, the new bakery served only to find a free cell. It is taken out again, and the
      // building that was newest before goes there.
      const IVec3 cell = island.buildings.extract(std::prev(island.buildings.end())).mapped().cell;
      island.buildings.at(newest).cell = cell;
    });
    ++changes_;
    // The order matters: the client must fetch the change and have time to build it before Survey
    // asks its constructions whether they are obstacles.
    FetchTheIsland();
    test.Play(2);
    Survey();
  }

  // Plays for a moment. At its end nobody may be in a wall or in the sea, or have stood still for long.
  void Watch(int second) {
    std::vector<Vec3> before;
    for (const Walker& walker : crowd_) before.push_back(walker.Place());
    test.Play(kMoment);
    for (size_t i = 0; i < crowd_.size(); ++i) {
      Check(crowd_[i], second);
      if (HasFatalFailure()) return;
      // Nobody walks further than a cell in a quarter of a second, so a longer way means that the
      // person was put elsewhere.
      if (Apart(crowd_[i].Place(), before[i]) > GridUtil::kCellSize) CheckLeap(crowd_[i], before[i], second);
    }
  }

  static constexpr double kMoment = 0.25;
  std::vector<Walker> crowd_;

 private:
  static IVec3 CellOf(Vec3 place) { return GridUtil::GetCellIndexFromWorldPosition(place); }

  // Looks for open ground in the server's records, which don't depend on what the walkers themselves believe.
  void Survey() {
    const server::Island& island = ServerPlayer().Get<server::Island>();
    std::set<int64_t> walkedOver;
    for (const auto& [id, building] : island.buildings) {
      // Pens share their type with fields, but they count as walls, while a field can be walked
      // over.
      const bool isPen = building.unit != kPlowland &&
                         BuildDataManager::GetBuildTypeByUnitId(building.unit) == BuildingType::Till;
      // Buildings that are no obstacle are named to Land as walked over, so their cells stay free.
      if (!isPen && !Run::Get<BuildDataManager>().GetConstruction(id)->IsObstacle()) walkedOver.insert(id);
    }
    ground_ = server::Land(island, walkedOver);
  }
  bool IsOpen(IVec3 cell) const {
    // Both must agree: no building in the server's records, and ground that the client's own grid
    // accepts.
    return ground_.IsFree(cell) && Run::Get<Placement>().CheckGridCanBuildByPos(cell);
  }
  // Nobody fits between two corners that touch.
  CellSet ReachedFrom(IVec3 start) const {
    CellSet reached;
    std::vector<IVec3> cells{start};
    for (size_t i = 0; i < cells.size(); ++i) {
      for (const IVec3 step : {IVec3(1, 0, 0), IVec3(-1, 0, 0), IVec3(0, 0, 1), IVec3(0, 0, -1)}) {
        const IVec3 next = cells[i] + step;
        if (!IsOpen(next) || reached.Has(next)) continue;
        reached.Set(next, true);
        cells.push_back(next);
      }
    }
    return reached;
  }

  // Only who is walled in is put elsewhere: no way leads from them to there, or to the middle of the village.
  void CheckLeap(const Walker& walker, Vec3 before, int second) const {
    constexpr IVec3 kByTheFountain{53, 0, 64};
    const IVec3 from = CellOf(before), to = CellOf(walker.Place());
    const CellSet reached = ReachedFrom(from);
    // If the target or the fountain could be reached on foot, the person was not walled in and the
    // leap had no reason.
    EXPECT_FALSE(reached.Has(to) || reached.Has(kByTheFountain))
        << fmt::format("{} leapt from {} to {} after {} s, in state {}", walker.id, GridUtil::GetPosStr(from),
                       GridUtil::GetPosStr(to), second, int(walker->State()));
  }

  void Check(Walker& walker, int second) {
    constexpr int kMostSecondsOnOneSpot = 120;
    const Vec3 place = walker.Place();
    const std::string cell = GridUtil::GetPosStr(CellOf(place));
    ASSERT_TRUE(IsOpen(CellOf(place))) << walker.id << " is on " << cell << " after " << second << " s";
    // Small shuffles don't count as walking. Someone who last moved more than 1 at second 10 and
    // then stays fails at second 130.
    if (Apart(place, walker.spot) > 1) {
      walker.spot = place;
      walker.spotSince = second;
    }
    ASSERT_LT(second - walker.spotSince, kMostSecondsOnOneSpot) << walker.id << " is stuck on " << cell;
  }

  CellSet ground_;
  int changes_ = 0;
};

// Five minutes. For longer and other strolls:  CROWD_MINUTES=60 CROWD_SEED=2 ./test --only PeopleAtWork
TEST_F(CrowdTest, KeepsToDryOpenGroundWhileBuildingsComeAndMove) {
  constexpr int kPeople = 30, kSecondsBetweenChanges = 45;
  const auto asked = [](const char* name, int usual) {
    const char* value = std::getenv(name);
    // The usual number holds only while the variable isn't set at all. Text that is no number
    // becomes 0.
    return value ? std::atoi(value) : usual;
  };
  Run::Get<engine::Random>().seed(unsigned(asked("CROWD_SEED", 1)));
  const int seconds = 60 * asked("CROWD_MINUTES", 5);
  Gather(kPeople);
  for (int second = 1; second <= seconds; ++second) {
    // In the usual 300 seconds this happens at 45, 90 and so on up to 270: six changes, three of
    // them new bakeries and three moves.
    if (second % kSecondsBetweenChanges == 0) ChangeTheIsland();
    // Four moments of 0.25 make one second. A failed ASSERT ends only the function it stands in,
    // so the loops have to ask for it themselves.
    for (double passed = 0; passed < 1 && !HasFatalFailure(); passed += kMoment) Watch(second);
    if (HasFatalFailure()) return;
  }
  Picture(*crowd_.front()->object, "work-crowd");
  EXPECT_EQ(Differences(), "");
}

}  // namespace
}  // namespace game
