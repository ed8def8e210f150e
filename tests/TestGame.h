// The whole game and the stand-in server, over real sockets, with time that passes only when it is told to.
#pragma once
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/HiddenWork.h"
#include "engine/core/Log.h"
#include "engine/core/SettingsStore.h"
#include "engine/stage/Stage.h"
#include "game/account/login/SplashPanel.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/app/OwnServer.h"
#include "game/scene/InitGameModule.h"
#include "game/shell/GameManager.h"
#include "tests/Critic.h"
#include "tests/FeatureFixture.h"
#include "tests/TestServer.h"
#include "tests/Veteran.h"

struct TestGame : TestServer {
  // With a folder, client and server find there what an earlier game has left, as with ./play --data. Several
  // clients may have a server in common, with a folder of its own.
  explicit TestGame(const std::string& folder = "") : TestGame(folder, folder) {}
  TestGame(const std::string& folder, const std::string& world)
      : TestServer(world.empty() ? "" : world + "/server.db"), game(engine::Run::Get<game::GameManager>()) {
    engine::Run::Get<engine::LogCapture>();  // keeps the log off the screen until the game has ended
    if (!folder.empty()) engine::Files::UseFolder(folder);
    game::UseServer(web.Url());
  }

  // A new guest, who has agreed to the terms and needs no tutorial. With a level, a veteran of that level.
  void SignUp(int level = 0) {
    server::Accounts::Guest guest;
    server.realm.Do([&] {
      guest = server.accounts.MakeGuest();
      server::Player& player = server.realm.GetPlayer(guest.player);
      if (level > 0) server::MakeVeteran(player, level);
      FeatureFixture::Settle(player);
    });
    const auto user = std::make_shared<game::LoginUserInfo>();
    user->userId = guest.player;
    user->token = guest.token;
    game::LoginHelper::SaveUserInfo(user);
    auto& settings = engine::Run::Get<engine::SettingsStore>();
    settings.SetInt("isAgreeAgreement", 1);
    // No rain by chance for some hours: crops would grow faster after it.
    settings.SetInt("TriggerWeatherKey" + std::to_string(user->userId), int(server::Now()) + 4 * 3600);
  }

  void Frame() {
    server.Update();
    web.Settle(engine::Network::Get());
    // Clouds wait for meshes that another thread makes, whatever the game's own clock says.
    if (engine::Run::Get<engine::HiddenWork>().isHidden)
      while (!engine::Run::Get<engine::Stage>().IsReady()) std::this_thread::yield();
    engine::Run::Get<engine::Engine>().Step(0.05);
    critic.Watch();
  }
  void Play(double seconds) {
    for (int frame = 0; frame < seconds * 20; ++frame) Frame();
  }
  // False when the condition isn't met in time.
  bool PlayUntil(const std::function<bool()>& condition, double seconds = 10) {
    for (int frame = 0; frame < seconds * 20 && !condition(); ++frame) Frame();
    return condition();
  }
  // Plays until the player sees the home island, with all that is on it.
  bool PlayToHome() {
    return PlayUntil([] {
      return game::GameManager::InitGameModule().isLoadCompleted &&
             !engine::Run::Get<game::SplashPanel>().CoversScreen();
    });
  }

  Critic critic;
  game::GameManager& game;
};
