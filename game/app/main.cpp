// Plays the game in a window, or with no display at all.
#include <chrono>
#include <cstdio>
#include <cstdlib>

#include "engine/Engine.h"
#include "engine/animation/Tweens.h"
#include "engine/audio/Composer.h"
#include "engine/audio/Speaker.h"
#include "engine/core/Clock.h"
#include "engine/core/FileLock.h"
#include "engine/core/Files.h"
#include "engine/core/LogStream.h"
#include "engine/core/Run.h"
#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "game/account/sdk/AccountSettings.h"
#include "game/app/Options.h"
#include "game/app/OwnServer.h"
#include "game/art/icons/Icons.h"
#include "game/config/ConfigManager.h"
#include "game/devtools/DebugViewDialog.h"
#include "game/devtools/DialogSheet.h"
#include "game/devtools/ResourceCheck.h"
#include "game/rules/GameYears.h"
#include "game/shell/GameManager.h"
#include "game/shell/VantorQualitySettings.h"

namespace game {
namespace {

std::string UsualFolder() {
  const char *given = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
  return (given && *given ? std::string(given) : std::string(home ? home : ".") + "/.local/share") +
         "/island-farm";
}

void ChooseFolder(const Options& options) {
  if (!options.dialogs.empty()) return;  // with the texts of this build, not those of an earlier game
  const std::string data = options.data.empty() ? UsualFolder() : options.data;
  Files::UseFolder(options.server.empty() ? data : FolderOn(options.server, data));
}

void SetClock() {
  using namespace std::chrono;
  Run::Get<Clock>().SetUtc(InGameYears(duration<double>(system_clock::now().time_since_epoch()).count()));
  Run::Get<Clock>().SetWatch([] { return duration<double>(steady_clock::now().time_since_epoch()).count(); });
}

// To the server that was asked for, else to the one that a developer has chosen. Without either it starts one
// of its own.
void Connect(const Options& options, std::optional<OwnServer>& own) {
  if (!options.server.empty()) return UseServer(options.server);
  if (ConfigManager::UseStoredEnv()) return;
  own.emplace(Files::DataFolder(), options.developer);
  UseServer(own->Url());
}

// Nobody else plays with the files of this folder.
void TakeFolder(std::optional<FileLock>& lock) {
  if (!lock.emplace(Files::DataFolder() + "/game.lock").IsHeld())
    throw std::runtime_error(
        "The game is running already. A second one needs a folder of its own: --data DIR");
  Run::Get<LogStream>().UseFile(Files::DataFolder() + "/game.log");
}

bool OpenWindow(const Options& options) {
  if (!Run::Get<Window>().Open({.title = "Island Farm", .size = options.size, .headless = options.headless}))
    return false;
  Run::Get<Pictures>().SetMaker([](std::string_view name) { return Run::Get<IconStudio>().Draw(name); });
  Run::Get<IconStudio>();  // it draws ahead from now on
  return true;
}

void Begin(const Options& options, std::optional<OwnServer>& server) {
  if (!options.record.empty())
    Run::Get<Speaker>().Record(options.record);
  else if (!options.headless)
    Run::Get<Speaker>().Open();
  Run::Get<Engine>().WatchForSleep(&Device::SecondsAsleep);
  Run::Get<Tweens>().longestStep = 1 / 30.;  // the slowest pace that a player can choose
  Connect(options, server);
  if (!options.identities.empty()) Run::Get<TestUsers>().Read(options.identities);
  Run::Get<GameManager>().Start();
  if (options.developer) DebugBtn::Offer();
}

// Until the player has had enough, or the time is up.
void PlayOn(const Options& options, std::optional<OwnServer>& server) {
  Engine& frame = Run::Get<Engine>();
  Window& window = Run::Get<Window>();
  do {
    if (server) server->KeepAlive();
    frame.Step(window.WaitForNextFrame([&](const auto& secondsLeft) {
      if (!options.headless) frame.Refine(secondsLeft);
    }));
    if (!options.headless) Run::Get<VantorQualitySettings>().KeepPace(window.Load());
    frame.Draw() ? window.Present() : window.Hurry();
  } while (!window.WantsToClose() &&
           (options.seconds <= 0 || Run::Get<Clock>().RealTime() < options.seconds));
}

// What the modules have yet to tell the server goes out before the game ends.
void SayGoodbye() {
  constexpr int kLastFrames = 12;
  Run::Get<GameManager>().PauseModule();
  for (int left = kLastFrames; left > 0; --left)
    Run::Get<Engine>().Step(Run::Get<Window>().WaitForNextFrame());
}

bool SaveScreenshot(const std::string& file) {
  Run::Get<Renderer>().SetQuality({});  // however long it takes
  Run::Get<Engine>().Draw();
  return Run::Get<Engine>().Picture().Read().SavePng(file);
}

// 0 when it did what it was asked to.
int Play(const Options& options) {
  std::optional<FileLock> folder;
  std::optional<OwnServer> server;  // ends after the game
  engine::Run run;
  if (options.sounds) return std::fputs(ListSounds().c_str(), stdout) >= 0 ? 0 : 1;
  const bool isSheet = !options.dialogs.empty();
  ChooseFolder(options);
  if (!isSheet) TakeFolder(folder);
  SetClock();
  if (!OpenWindow(options)) return 1;
  if (isSheet) return SaveDialogSheet(options.dialogs) ? 0 : 1;
  if (options.particles) return std::fputs(ListEffects().c_str(), stdout) >= 0 ? 0 : 1;

  Begin(options, server);
  PlayOn(options, server);
  SayGoodbye();
  return options.screenshot.empty() || SaveScreenshot(options.screenshot) ? 0 : 1;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
  game::Options options;
  if (const std::string wrong = options.Read({arguments + 1, arguments + count}); !wrong.empty()) {
    std::fprintf(stderr, "%s\n", wrong.c_str());
    return 2;
  }
  if (options.help) {
    std::fputs(game::Options::Help().c_str(), stdout);
    return 0;
  }
  try {
    return game::Play(options);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
