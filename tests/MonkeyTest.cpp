// Whatever a player does, nothing crashes and the critic has no complaint; whenever things have settled, both
// sides agree and the player can go on. A game's name ends in its seed, which decides everything:
//
//   tools/monkeys 1-200                                          more games, of 500 steps
//   MONKEY=17 MONKEY_LOG=/tmp/17.log ./test --gtest_filter=…     one again, with all that is logged
#include "tests/Monkey.h"

#include <fstream>

#include "engine/core/Random.h"
#include "game/events/ActivityModule.h"
#include "game/guild/SocializePanel.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/Reconnection.h"
#include "game/social/CropStealingModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/socialsdk/SocialController.h"
#include "game/tasks/TaskModule.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/PlayData.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Chat.h"
#include "server/social/Groups.h"
#include "tests/Surprises.h"
#include "tests/game/app/Gamer.h"
#include "tests/game/net/Deeds.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/scene/Farm.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

constexpr int kStepsPerRound = 25, kStepsPerWindow = 8;
constexpr int kAllIsOpen = 10;  // the level from which on the mini-games and the expedition are open
const char* const kAsked = std::getenv("MONKEY");
const int kRounds = kAsked ? 20 : 6;

std::vector<int> Seeds() {
  int first = 1, last = 4;
  if (kAsked && std::sscanf(kAsked, "%d-%d", &first, &last) == 1) last = first;
  std::vector<int> seeds;
  for (int seed = first; seed <= last; ++seed) seeds.push_back(seed);
  return seeds;
}

// Every second seed has trouble on the line, also for minutes, at home or away by turns. Of eight in a row
// two are new players. Of five others, one is in no clan, one is a member of a clan, and three lead one.
class MonkeyTest : public testing::TestWithParam<int>, WithPeople, protected Farm {
 protected:
  MonkeyTest() : Farm(NewDevice{.starts = false}) {
    engine::Run::Get<Random>().seed(seed);
    if (seed % 8 >= 2) {
      const auto& levels = engine::Run::Get<server::Content>().levels.growConfig.levelConfig;
      const int level = levels[levels.size() - 1 - seed / 4 * 7 % levels.size()].level;
      test.SignUp(level);
      if (level >= kAllIsOpen) Equip();
      if (level >= kAllIsOpen && seed % 5 > 0) JoinClan();
    }
    if (hasTrouble)
      for (const char* patience :
           {"wasn't downloaded", "Chest Animation time out", "Login error: Server returned nothing",
            "Login error: no answer", "Couldn't connect to server"})
        test.critic.Tolerate(patience);
    Monkey::TolerateNeighbours(test.critic);
    test.game.Start();
  }

  // Friends, letters, workers, a golden season pass: what the tests of each request give to their players.
  // And stars that open a game's chests.
  void Equip() {
    for (const Deeds& deeds : DeedList::All())
      if (deeds.prepare && deeds.level >= kAllIsOpen)
        test.server.realm.Do([&] { deeds.prepare(ServerPlayer()); });
    test.server.realm.Do([&] { server::SetPlayValue(ServerPlayer(), server::kTileMatch, "2", "90"); });
  }

  void JoinClan() {
    constexpr int kClan = 3;  // whoever wants to join has to ask
    test.server.realm.Do([&] {
      server::Group clan = *server::FindGroup(test.server.realm, kClan);
      server::Admit(test.server.realm, clan, ServerPlayer().id);
    });
  }

  void LeadClan() {
    test.server.realm.Do([&] {
      const int self = ServerPlayer().id;
      for (server::Group& group : server::GroupsOf(test.server.realm, self))
        if (group.type == GroupType::Clan && group.owner != self)
          server::HandOver(test.server.realm, group, self);
    });
  }

  // Client and server each count their own seconds, so one may finish something before the other: a moment,
  // or for as long as the server didn't hear of it, as of spent power that grows back.
  std::string LastingDifferences() {
    constexpr int kPatience = 120;  // seconds
    for (int waited = 0; waited < kPatience && !Differences().empty(); ++waited) test.Play(1);
    return Differences();
  }

  // For some seconds after a refusal that the test has made up, no other refusal counts: the player may have
  // built on what was refused before they heard of it.
  std::vector<std::string> Complaints() {
    constexpr double kUnderWay = 5;
    std::vector<std::string> complaints = test.critic.TakeComplaints();
    if (test.clock.RealTime() < refusedAt + kUnderWay)
      std::erase_if(complaints, [](const std::string& one) {
        return one.find("ErrorCode:") != one.npos || one.find("npc换装") != one.npos;  // an outfit's refusal
      });
    return complaints;
  }

  // The requests that haven't succeeded in this game.
  std::vector<std::string> Unanswered() const {
    std::vector<std::string> events;
    for (const server::Service* service : {&test.server.game, &test.server.social})
      std::ranges::copy_if(service->Events(), std::back_inserter(events),
                           [&](const std::string& event) { return !service->answered.contains(event); });
    return events;
  }

  void BringSurprises() {
    if (!IsFarOn()) return FinishHints();
    server::BringSurprises(ServerPlayer());
    hasTrouble ? ReturnToChat() : Run::Get<Reconnection>().ReloadData();
    if (seed % 5 > 1) LeadClan();
    test.Play(1);
  }

  // Beginners who have done all that the game points at get a present, and no monkey ever has.
  void FinishHints() {
    GameManager::TaskModule().TaskConditionInfos.clear();
    GameManager::TaskModule().AsyncCreateTaskByType({});
    test.Play(2);
  }

  // The line was cut, and the player opens the chat before it has what was said meanwhile.
  void ReturnToChat() {
    test.web.Cut();
    test.server.realm.Do(
        [&] { server::PostToGroup(test.server.realm, server::kRobbed, server::WorldChannel(), "Hello?"); });
    Run::Get<Reconnection>().ReConnectServer(false);
    test.PlayUntil([] { return !SocialController::Instance().convHandler.pullingConvSet.empty(); }, 5);
    SocializePanel::Open(SocialPanelTabType::WorldChat);
  }

  // The next of the windows, some of which a monkey seldom finds.
  void OpenWindow() {
    static const auto windows = [] {
      auto all = HomeWindows();
      std::ranges::copy(InnerWindows(), std::back_inserter(all));
      return all;
    }();
    if (!IsFarOn()) return;
    windows[nextWindow++ % windows.size()]();
    test.Play(1);
  }

  // Takes the player to where a monkey seldom finds its way: one of the mini-games, the expedition, a
  // neighbour's island. Below the level at which these open they stay at home.
  void Travel(unsigned number) {
    if (!IsFarOn()) return;
    CollectModule& hub = GameManager::CollectModule();
    switch (number % 7) {
      case 0:
        hub.DownloadMatchConfigAndLoadScene();
        break;
      case 1:
        hub.StartHuaRongDao();
        break;
      case 2:
        hub.EnterMergeGame();
        break;
      case 3:
        MushRoomMainGameDialog::ShowDialog();
        break;
      case 4:
        GoFishPanel::ShowGoFishedButton();
        test.Play(4);
        CatchFish(test, person);
        break;
      case 5:
        if (const auto* event =
                GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
            event && ActivityModule::GetActivityIsOpen(*event))
          GameManager::ActivityModule().JumpActivity(event->id(), 0);
        break;
      default:
        number / 7 % 2 ? CallOnTrader() : FollowRaccoon();
    }
    test.Play(4);
  }

  void CallOnTrader() {
    ws::UserInfo neighbour;
    const auto& all = server::AllNeighbours();
    server::GetPerson(test.server.realm, all[seed % all.size()].id).ToMessage(neighbour);
    GameManager::VisitHomeModule().CallOnPerson(neighbour, VisitMode::Trading);
  }

  // To the player's raccoon, which has just begun to steal on another island: that won't take long.
  void FollowRaccoon() {
    BringSurprises();
    CropStealingModule& raccoons = GameManager::CropStealingModule();
    const auto out = raccoons.GetAllStateNpcStealDataWithSelf({CropStealingState::Stealing});
    if (out.empty()) return;
    raccoons.OnClickVisitOrVisitNoTimeBtn(*out.front());
    test.Play(4);
    person.Tap("BubbleCropStealingSelfState/badgeBtn");
  }

  static bool IsFarOn() { return GameManager::PlayerData().Level() >= kAllIsOpen; }

  double refusedAt = -60;  // when the test last made the server refuse something
  const unsigned seed = GetParam();
  const bool hasTrouble = seed % 2;
  size_t nextWindow = seed * 11;
};

TEST_P(MonkeyTest, Plays) {
  std::ofstream file(std::getenv("MONKEY_LOG") ? std::getenv("MONKEY_LOG") : "");
  const LogListener writer([&](const LogLine& line) {
    file << line.text << std::endl;
    if (line.text.ends_with("refused for a test")) refusedAt = test.clock.RealTime();
  });
  Monkey monkey(test, person, seed, hasTrouble);
  const auto story = [&] { return fmt::format("MONKEY={} did this last:\n{}", seed, monkey.Diary()); };

  for (int round = 0; round < kRounds; ++round) {
    const bool isAway = round % 2;
    isAway ? Travel(seed + unsigned(round) / 2) : BringSurprises();
    if (hasTrouble && isAway == (seed % 4 == 1)) monkey.LoseLine();
    for (int step = 0; step < kStepsPerRound; ++step) {
      if (!isAway && step % kStepsPerWindow == 0 && monkey.IsHome()) OpenWindow();
      monkey.Step();
      ASSERT_THAT(Complaints(), testing::IsEmpty()) << story();
    }
    const bool isHome = monkey.GoHome();
    album.Add(fmt::format("monkey-{}", seed));
    ASSERT_TRUE(isHome) << "a dead end. " << story();
    ASSERT_EQ(LastingDifferences(), "") << story();
  }
  if (kAsked) fmt::print("No success with: {}\n", fmt::join(Unanswered(), " "));
}

INSTANTIATE_TEST_SUITE_P(Seed, MonkeyTest, testing::ValuesIn(Seeds()), testing::PrintToStringParamName());

}  // namespace
}  // namespace game
