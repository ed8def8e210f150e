// A game that is killed at any moment starts again on the same files, with all that the server had confirmed.
// Each life of a game ends as it writes a file or sends a message, and another one goes on from there:
//
//   KILLED=1-200 ./test --gtest_filter='*KilledGameTest*'      more games, of ten lives
//
// And a server that is killed under a running game comes back with all that it had confirmed.
#include <csignal>
#include <filesystem>
#include <thread>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Random.h"
#include "game/app/OwnServer.h"
#include "game/player/NewPlayerData.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/game/common.pb.h"
#include "game/rules/ChatConst.h"
#include "game/rules/ItemIds.h"
#include "game/shell/ServerEventManager.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "server/Hooks.h"
#include "server/features/Items.h"
#include "server/social/Friendships.h"
#include "tests/Monkey.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

const char* const kAsked = std::getenv("KILLED");
const int kLives = kAsked ? 10 : 2;

// What the game has seen, kept for the games after it.
struct Memory {
  double time = 1'700'000'000;
  int player = 0;
  int deeds = 0;  // the player's deeds that the server has confirmed
};
Memory* memory = nullptr;

// The server stores this number together with what was done, and then tells the client.
struct DeedCount {
  int deeds = 0;
  FIELDS(deeds)
};
void CountDeeds(server::Player& player, server::DeedList) {
  player.Push("test.deeds",
              ws::CommonItem({.itemid = player.id, .itemnumber = ++player.Edit<DeedCount>().deeds}));
}
void Remember(const ws::CommonItem& news) {
  memory->player = news.itemid();
  memory->deeds = news.itemnumber();
}

struct Life : WithPeople, Farm {
  using Farm::Differences, Farm::person, Farm::test;

  Life(const std::string& folder, int seed) : Farm(NewDevice{.folder = folder, .starts = false}) {
    engine::Run::Get<Random>().seed(unsigned(seed));
    test.clock.SetUtc(memory->time + 1);
    test.server.realm.Shared<server::Hooks>().Deeds(CountDeeds);
    engine::Run::Get<ServerEventManager>().Push("test.deeds", &Remember);
    if (seed % 2 && !LoginHelper::GetLoginUserInfo()) test.SignUp(5 + seed % 20);
    Monkey::TolerateNeighbours(test.critic);
    test.game.Start();
  }

  // What client and server disagree on about friends and conversations, which the device keeps in a store of
  // their own.
  std::string SocialDifferences() {
    std::string differences;
    std::set<std::string> friends;
    for (const LocalFriend& one : FriendDB::GetFriendList()) friends.insert(one.friendUserID);
    for (const int id : server::FriendsOf(test.server.realm, std::stoi(LoginHelper::GetUserId())))
      if (friends.erase(std::to_string(id)) == 0) differences += fmt::format("friend {} is missing\n", id);
    for (const std::string& id : friends) differences += fmt::format("{} is no friend\n", id);
    for (const LocalConv& talk : ConversationDBUtil::GetAllLocalConversationList()) {
      const bool isKept = talk.conversationType != ChatConst::WorldChannelChatType;
      const auto newest = ChatDbUtil::GetMaxConvSeqMsg(talk.conversationID);
      if (isKept && talk.maxSeq >= std::max<int64_t>(talk.minSeq, 1) &&
          (!newest || newest->convSeq < talk.maxSeq))
        differences += talk.conversationID + " lacks its end\n";
    }
    return differences;
  }
};

// Whether this machine lets one program watch another: not every machine does.
bool MayWatch() {
  const pid_t asker = fork();
  if (asker == 0) _exit(ptrace(PTRACE_TRACEME) == 0 ? 0 : 1);
  int status = 0;
  return waitpid(asker, &status, 0) == asker && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

// Never returns.
void PlayUntilKilled(const std::string& folder, int seed, bool isWatched) {
  if (isWatched) {
    ptrace(PTRACE_TRACEME);
    raise(SIGSTOP);
  }
  Life life(folder, seed);
  Person person([&](double) {
    // Before the frame: in it the server may store the new day that the monkey has waited for, and the next
    // life must not begin on the old one.
    memory->time = life.test.clock.Utc();
    life.test.Frame();
  });
  // Waits for the island, as far as it loads. The last game's sudden end must not have spoiled anything.
  (void)person.WaitUntil([] { return GameManager::InitGameModule().isLoadCompleted; });
  for (const std::string& complaint : life.test.critic.TakeComplaints()) {
    fmt::print(stderr, "{}\n", complaint);
    _exit(1);
  }
  life.test.critic.Tolerate("");
  for (Monkey monkey(life.test, person, unsigned(seed), true);;) monkey.Step();
}

// What a program asks the system for.
using Call = __ptrace_syscall_info;
bool WritesFile(const Call& call) {
  if (call.entry.nr == SYS_openat) return call.entry.args[2] & O_CREAT;
  return call.entry.nr == SYS_fchmod || call.entry.nr == SYS_write || call.entry.nr == SYS_fsync;
}
bool StoresOrSends(const Call& call) { return call.entry.nr == SYS_pwrite64 || call.entry.nr == SYS_sendto; }

// False when the game has already ended by itself.
bool Kill(pid_t game) {
  int status = 0;
  kill(game, SIGKILL);
  return waitpid(game, &status, 0) == game && WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
}

// Kills the game just before its `count`th call of that kind, or after some seconds. False when the game has
// ended by itself.
bool KillAmid(pid_t game, bool (*isCounted)(const Call&), int count) {
  const auto patience = std::chrono::seconds(kAsked ? 10 : 3);
  const auto start = std::chrono::steady_clock::now();
  int status = 0;
  waitpid(game, &status, 0);  // the game stops by itself and waits to be watched
  ptrace(PTRACE_SETOPTIONS, game, nullptr, PTRACE_O_EXITKILL | PTRACE_O_TRACESYSGOOD);
  for (int signal = 0; count > 0 && std::chrono::steady_clock::now() < start + patience;) {
    ptrace(PTRACE_SYSCALL, game, nullptr, signal);
    if (waitpid(game, &status, 0) != game || !WIFSTOPPED(status)) return false;
    const bool isCall = WSTOPSIG(status) == (SIGTRAP | 0x80);
    signal = isCall ? 0 : WSTOPSIG(status);
    Call call{};
    if (isCall) ptrace(PTRACE_GET_SYSCALL_INFO, game, sizeof call, &call);
    count -= call.op == PTRACE_SYSCALL_INFO_ENTRY && isCounted(call);
  }
  return Kill(game);
}

std::vector<int> Seeds() {
  int first = 1, last = 2;
  if (kAsked && std::sscanf(kAsked, "%d-%d", &first, &last) == 1) last = first;
  std::vector<int> seeds;
  for (int seed = first; seed <= last; ++seed) seeds.push_back(seed);
  return seeds;
}

// Of two seeds in a row, one begins on a new device.
class KilledGameTest : public testing::TestWithParam<int> {
 protected:
  KilledGameTest() {
    std::filesystem::create_directories(folder);
    void* shared = mmap(nullptr, sizeof(Memory), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    memory = new (shared) Memory;
  }
  ~KilledGameTest() override {
    munmap(memory, sizeof(Memory));
    std::filesystem::remove_all(folder);
  }

  const int seed = GetParam();
  const std::string folder = testing::TempDir() + fmt::format("killed-{}", getpid());
};

TEST_P(KilledGameTest, StartsAgainWithAllThatWasConfirmed) {
  std::mt19937 dice{unsigned(seed)};
  const bool mayWatch = MayWatch();
  for (int life = 0; life < kLives; ++life) {
    const pid_t game = fork();
    if (game == 0) PlayUntilKilled(folder, seed, mayWatch);
    if (!mayWatch) {
      std::this_thread::sleep_for(std::chrono::milliseconds(dice() % 3000));
      ASSERT_TRUE(Kill(game)) << "it died by itself";
      continue;
    }
    // A start writes files some hundred times. A minute of play stores or sends something some thousand
    // times.
    ASSERT_TRUE(dice() % 2 ? KillAmid(game, WritesFile, 1 + int(dice() % 400))
                           : KillAmid(game, StoresOrSends, 1 + int(dice() % 8000)))
        << "it died by itself";
  }
  const Memory before = *memory;
  Life life(folder, seed);
  Monkey monkey(life.test, life.person, unsigned(seed), false);
  ASSERT_TRUE(monkey.GoHome()) << monkey.Diary();
  if (before.player != 0) {
    EXPECT_EQ(LoginHelper::GetUserId(), std::to_string(before.player));
    EXPECT_GE(life.test.server.realm.GetPlayer(before.player).Get<DeedCount>().deeds, before.deeds);
  }
  life.test.PlayUntil([&] { return life.Differences().empty() && life.SocialDifferences().empty(); }, 5);
  EXPECT_EQ(life.Differences(), "");
  EXPECT_EQ(life.SocialDifferences(), "");
}

INSTANTIATE_TEST_SUITE_P(Seed, KilledGameTest, testing::ValuesIn(Seeds()), testing::PrintToStringParamName());

double Utc() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// Compares no server's state: the server is a process of its own here, and lives by real time.
TEST(KilledServerTest, ComesBackWithAllThatItHadConfirmed) {
  const std::string folder = testing::TempDir() + fmt::format("killed-server{}", getpid());
  std::filesystem::create_directories(folder);
  {
    TestGame test(folder);
    test.clock.SetUtc(Utc());
    test.SignUp(12);
    test.server.realm.Do([&] {
      server::GiveItems(test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())), {{kWheat, 40}});
    });
  }
  engine::Run run;
  const auto& log = run.Get<LogCapture>();
  Files::UseFolder(folder);
  run.Get<Clock>().SetUtc(Utc());
  OwnServer server(folder);
  UseServer(server.Url());
  Person person([&](double) {
    constexpr double kFrame = 0.05;
    usleep(5000);
    server.KeepAlive();
    run.Get<Engine>().Step(kFrame);
  });
  run.Get<GameManager>().Start();
  ASSERT_TRUE(person.WaitUntil([] { return GameManager::InitGameModule().isLoadCompleted; }, 60));

  const auto count = [](int item) { return GameManager::PlayerData().GetItemNum(item); };
  const auto answers = [&] {
    return std::ranges::count_if(
        log.Lines(), [](const LogLine& line) { return line.text.starts_with("id:building.store.sell "); });
  };
  std::mt19937 dice(1);
  for (int death = 0; death < 3; ++death) {
    const int wheat = count(kWheat), coins = count(kCoinKey);
    const auto answered = answers();
    int asked = 0;
    for (const int sales = 3 + int(dice() % 8); asked < sales; ++asked) {
      ASSERT_TRUE(GameManager::StashModule().SellStoreItems(kWheat, 1));
      if (dice() % 2) person.Wait(0.05);
    }
    kill(server.Process(), SIGKILL);
    ASSERT_TRUE(person.WaitFor("ReConnectDialog", 60));
    const auto confirmed = answers() - answered;
    ASSERT_TRUE(person.Tap("ReConnectDialog/confirmButton"));
    person.Wait(6);
    const int sold = wheat - count(kWheat);
    EXPECT_GE(sold, confirmed);
    EXPECT_LE(sold, asked);
    EXPECT_EQ(sold == 0, count(kCoinKey) == coins) << "half of a sale";
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace game
