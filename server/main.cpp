// The server as a program of its own:  island-server --port 8470 --data DIR
// `--developer yes` believes what nobody can check: values of mini-games that can't come from playing, and
// accounts of outside services. `--proxy yes` tells that a proxy is before it: see WebServer::isBehindProxy.
//
// Says its address in a line once it can be reached, and ends when its input does: with the program that has
// started it. What is typed to it, Operator.h explains.
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <string_view>

#include <poll.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/Clock.h"
#include "engine/core/FileLock.h"
#include "engine/core/Files.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "game/rules/GameYears.h"
#include "server/Calendar.h"
#include "server/Operator.h"
#include "server/Server.h"
#include "server/WebServer.h"

namespace {

using SystemClock = std::chrono::system_clock;

double Utc() {
  return game::InGameYears(std::chrono::duration<double>(SystemClock::now().time_since_epoch()).count());
}

// Seconds that only rise, also while the machine sleeps, whatever its clock is set to.
double Awake() {
  timespec time;
  clock_gettime(CLOCK_BOOTTIME, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// As many players as the system allows, each with two connections.
void AllowManyFiles() {
  rlimit files;
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

// The lines that are typed to the server, without waiting for them.
class Input {
 public:
  // False once there will be no more.
  bool Read(const std::function<void(const std::string&)>& onLine) {
    pollfd input{STDIN_FILENO, POLLIN, 0};
    char byte;
    while (poll(&input, 1, 0) > 0) {
      if (read(STDIN_FILENO, &byte, 1) <= 0) return false;
      if (byte != '\n')
        line_ += byte;
      else
        onLine(std::exchange(line_, {}));
    }
    return true;
  }

 private:
  std::string line_;
};

void Serve(int port, const std::string& folder, bool forDevelopers, bool isBehindProxy) {
  umask(077);  // the state is for this user's eyes only
  // Each server holds the players in its memory: two on one file would undo each other's work. The server of
  // a game that was just killed needs a moment to end.
  const engine::FileLock lock(folder + "/server.lock", 1);
  if (!lock.IsHeld()) throw std::runtime_error("Another server is running on " + folder + ".");
  engine::Run run;
  auto& clock = engine::Run::Get<engine::Clock>();
  clock.SetUtc(Utc());
  clock.SetWatch(Awake);
  AllowManyFiles();
  engine::Files::UseFolder(folder);
  server::Server server(folder + "/server.db");
  server.realm.isForDevelopers = forDevelopers;
  server::WebServer web(server.routes, port);
  web.isBehindProxy = isBehindProxy;
  std::printf("%s\n", web.Url().c_str());
  std::fflush(stdout);
  Input input;
  const auto obey = [&](const std::string& order) {
    std::printf("%s\n", server::Obey(server, order).c_str());
    std::fflush(stdout);
  };
  for (double last = Awake(); input.Read(obey);) {
    web.Wait(0.1);
    const double now = Awake();
    clock.Step(now - std::exchange(last, now));
    // The machine's clock was set. See ClockChange.h.
    if (std::abs(Utc() - clock.Utc()) > server::kMinute) clock.SetUtc(Utc());
    engine::Run::Get<engine::Scheduler>().Step();
    server.Update();
  }
}

}  // namespace

int main(int count, char** arguments) {
  int port = 0;
  std::string folder = ".";
  bool forDevelopers = false, isBehindProxy = false;
  for (int i = 1; i < count; i += 2) {
    const std::string_view option = arguments[i];
    const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
    if (value && option == "--port") {
      port = std::atoi(value);
    } else if (value && option == "--data") {
      folder = value;
    } else if (value && option == "--developer") {
      forDevelopers = std::string_view(value) == "yes";
    } else if (value && option == "--proxy") {
      isBehindProxy = std::string_view(value) == "yes";
    } else {
      std::fputs("island-server [--port N] [--data FOLDER] [--developer yes] [--proxy yes]\n", stderr);
      return option == "--help" ? 0 : 1;
    }
  }
  try {
    Serve(port, folder, forDevelopers, isBehindProxy);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
