#include "game/app/OwnServer.h"

#include <filesystem>
#include <thread>

#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/net/Network.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/ConfigManager.h"

namespace game {
namespace {

// The other process lives by real time.
void WaitFor(const std::function<bool()>& done) {
  for (int i = 0; i < 5000 && !done(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine::Run::Get<Clock>().Step(0.001);
    Network::Get().Poll();
    engine::Run::Get<Scheduler>().Step();
  }
}

TEST(OwnServerTest, KnowsItsPlayersWhenItIsStartedAgain) {
  const std::string folder = testing::TempDir() + fmt::format("own-server{}", getpid());
  engine::Run run;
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
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace game
