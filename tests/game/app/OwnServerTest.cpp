/*
 * Runs the game's own server as a separate process on a temporary folder and checks what outlives
 * that process: the players, the address, and the rule of one game and one server to a folder.
 * There is no TestGame here, so WaitFor() drives clock, network and scheduler by hand. The
 * programs are also started directly through Complaint(), which hands back what they wrote to
 * their error output.
 */
#include "game/app/OwnServer.h"

#include <csignal>
#include <filesystem>
#include <thread>

#include <sys/wait.h>

#include "engine/core/FileLock.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/net/Network.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/ConfigManager.h"
#include "tests/TempFolder.h"

namespace game {
namespace {

// The other process lives by real time.
void WaitFor(const std::function<bool()>& done) {
  // Gives up after 5000 rounds of at least a millisecond, so about five seconds or more, and
  // reports nothing. The caller has to check afterwards what it waited for.
  for (int i = 0; i < 5000 && !done(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine::Run::Get<Clock>().Step(0.001);
    Network::Get().Poll();
    engine::Run::Get<Scheduler>().Step();
  }
}

TEST(OwnServerTest, KnowsItsPlayersWhenItIsStartedAgain) {
  const TempFolder folder;
  engine::Run run;
  // The server of the first round ends with that round, and the second starts another on the same
  // folder. Only the first round signs in, so the second depends on what was kept.
  for (const bool first : {true, false}) {
    const OwnServer server(folder);
    UseServer(server.Url());
    if (first) {
      AccountFlow::AccountInit();
      const auto signIn = run.Get<AccountSDK>().Login(AuthType::Guest);
      WaitFor([&] { return signIn.Done(); });
    }
    const LoginUser player = LoginHelper::GetLoginUserInfo();
    ASSERT_TRUE(player);
    const auto socket = Network::Get().Connect(
        {.url = fmt::format("{}?sendID={}&token={}", ConfigManager::CurrentConfig().ipWsUrl, player->userId,
                            player->token)});
    WaitFor([&] { return socket->GetState() != WebSocket::State::Connecting; });
    EXPECT_EQ(socket->GetState(), WebSocket::State::Open);
  }
}

TEST(OwnServerTest, IsStartedAgainAtItsAddressButNotForEver) {
  const TempFolder folder;
  engine::Run run;
  LogCapture log;
  OwnServer server(folder);
  // WNOWAIT waits for the end of the process but leaves its exit status to be collected, so
  // KeepAlive() can still find it. Without the wait, KeepAlive() might look before the signal has
  // worked.
  const auto die = [&] {
    siginfo_t info;
    kill(server.Process(), SIGKILL);
    waitid(P_PID, id_t(server.Process()), &info, WEXITED | WNOWAIT);
    server.KeepAlive();
  };
  // Taken before the process is killed: an answer at this address afterwards shows that the new
  // process listens where the old one did.
  const std::string url = server.Url();
  die();
  int status = 0;
  Network::Get().Send({.url = url + "/terms"}, [&](HttpReply reply) { status = reply.status; }, {});
  WaitFor([&] { return status != 0; });
  EXPECT_EQ(status, 200);
  EXPECT_THROW(for (int i = 0; i < 10; ++i) die(), std::runtime_error);
}

// What the program beside this one says; nothing when it ends well.
std::string Complaint(const std::string& program, const std::string& folder, const std::string& options) {
  // The link leads to the running test program, so the other programs must lie in the same folder
  // as it.
  const std::string path = std::filesystem::read_symlink("/proc/self/exe").replace_filename(program);
  const std::string command =
      fmt::format("'{}' --data '{}' {} </dev/null 2>'{}/said'", path, folder, options, folder);
  // An empty result also stands for a failed program whose words can't be read, but the checks for
  // a certain text fail on it.
  return std::system(command.c_str()) == 0 ? "" : Files::Read(folder + "/said").value_or("");
}

TEST(OwnServerTest, AFolderHasOneGameAndOneServer) {
  const TempFolder folder;
  const FileLock game(std::string(folder) + "/game.lock");
  const OwnServer server(folder);
  EXPECT_THAT(Complaint("island", folder, "--headless --seconds 1"), testing::HasSubstr("running already"));
  EXPECT_THAT(Complaint("island-server", folder, ""), testing::HasSubstr("Another server"));
}

TEST(OwnServerTest, AServerThatIsAskedForHelpStartsNothing) {
  const TempFolder folder;
  EXPECT_THAT(Complaint("island-server", folder, "--portt 8470"), testing::HasSubstr("--port N"));
  EXPECT_EQ(Complaint("island-server", folder, "--help"), "");
  EXPECT_FALSE(std::filesystem::exists(std::string(folder) + "/server.db"));
}

}  // namespace
}  // namespace game
