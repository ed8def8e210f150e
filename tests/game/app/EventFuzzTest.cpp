// Every event that the game binds, from a server that has lost its mind. A new event is in it by itself.
#include <ctime>
#include <filesystem>
#include <fstream>
#include <regex>

#include "game/player/NewPlayerData.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/shell/ServerEventManager.h"
#include "server/features/Snapshot.h"
#include "tests/Fuzz.h"
#include "tests/game/scene/Farm.h"
#include "tests/game/socialsdk/BareClient.h"

namespace game {
namespace {

ws::Resp Envelope(const std::string& event, const std::string& data, int error = 0) {
  ws::Resp resp;
  resp.mutable_pushdata()->set_event(event);
  resp.mutable_pushdata()->set_data(data);
  resp.mutable_pushdata()->set_errcode(error);
  return resp;
}

class MadServersFarm : public Farm {
 public:
  MadServersFarm() {
    test.critic.Tolerate("");  // nonsense is logged, and may look like nonsense
    EXPECT_TRUE(test.PlayToHome());
  }
  using Farm::ServerPlayer, Farm::OfClient, Farm::OfServer, Farm::test;

  // Past the gate, which holds messages back after some of what is sent here.
  static void Tell(const ws::Resp& resp) { engine::Run::Get<ServerEventManager>().DispatchEvent(resp); }

  // What its handler reads; empty when it reads nothing.
  static std::string TypeOf(const std::string& event) {
    const LogCapture log;
    Tell(Envelope(event, Fuzz::kBroken));
    return log.Lines().empty() ? "" : Fuzz::TypeIn(log.Lines().back().text);
  }
};

// Of this thread's own work, so that a busy machine doesn't count.
double Seconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

TEST(EventFuzzTest, NoEventCrashesOrHangsTheGame) {
  constexpr int kInARow = 8;
  constexpr double kHang = 5;
  for (int seed = 0; seed < Fuzz::Seeds(); ++seed) {
    MadServersFarm farm;
    Fuzz fuzz(seed);
    farm.test.server.realm.Do([&] { fuzz.Learn(server::TakeSnapshot(farm.ServerPlayer())); });
    std::vector<std::string> events = engine::Run::Get<ServerEventManager>().Events();
    std::erase(events, "game.upgrade.cvc");  // rightly ends the game until it is updated
    std::ranges::shuffle(events, std::mt19937(unsigned(seed)));
    size_t read = 0;
    for (const std::string& event : events) {
      const std::string type = farm.TypeOf(event);
      read += !type.empty();
      for (int i = 0; i < (type.empty() ? 1 : kInARow); ++i) {
        const ws::Resp resp = Envelope(event, fuzz.Make(type), fuzz.Below(8) == 0 ? 1 + fuzz.Below(400) : 0);
        const std::string what = fmt::format("seed {}, {}: {}", seed, event, fuzz.Last());
        if (Fuzz::Seeds() > 1)
          std::fprintf(stderr, "%s\n", what.c_str());  // the last line tells what crashed
        const double start = Seconds();
        farm.Tell(resp);
        farm.test.Frame();
        ASSERT_LT(Seconds() - start, kHang) << what;
      }
    }
    EXPECT_GT(read, events.size() / 2) << "the types of the events weren't found";

    // Nothing of it outlasts a new sign-in.
    farm.test.game.ReShowSplash();
    ASSERT_TRUE(farm.test.PlayUntil([&] { return farm.test.game.IsInGameScene(); })) << "seed " << seed;
    farm.test.Play(2);
    EXPECT_EQ(farm.OfClient(), farm.OfServer()) << "seed " << seed;
  }
}

// The parts of the social client pick their events by name, each for itself.
std::set<std::string> SocialEvents() {
  const std::regex name("\"([a-z]+(\\.[a-z]+)+)\"");
  std::set<std::string> events;
  for (const auto& file :
       std::filesystem::recursive_directory_iterator(BUILTIN_ASSETS "/../game/socialsdk")) {
    std::ifstream source(file.path());
    for (std::string line; std::getline(source, line);) {
      if (line.starts_with('#') || line.find('"') == line.npos) continue;
      for (std::sregex_iterator found(line.begin(), line.end(), name), end; found != end; ++found)
        events.insert((*found)[1]);
    }
  }
  return events;
}

TEST(EventFuzzTest, NoSocialEventCrashesOrHangsTheGame) {
  // As the connection does, which logs what a push throws.
  const auto hear = [](const std::string& event, const std::string& data, int error) {
    try {
      BareClient::Hear(event, data, error);
    } catch (const std::exception& failure) {
      LogError("{}", failure.what());
    }
  };
  for (int seed = 0; seed < Fuzz::Seeds(); ++seed) {
    MadServersFarm farm;
    farm.test.Play(1);
    Fuzz fuzz(seed);
    int read = 0;
    for (const std::string& event : SocialEvents()) {
      const LogCapture log;
      hear(event, Fuzz::kBroken, 0);
      const std::string type = log.Lines().empty() ? "" : Fuzz::TypeIn(log.Lines().front().text);
      read += !type.empty();
      for (int i = 0; i < (type.empty() ? 1 : 8); ++i) {
        const double start = Seconds();
        hear(event, fuzz.Make(type), fuzz.Below(8) == 0 ? 1 + fuzz.Below(400) : 0);
        farm.test.Frame();
        ASSERT_LT(Seconds() - start, 5) << "seed " << seed << ", " << event << ": " << fuzz.Last();
      }
    }
    EXPECT_GT(read, 15) << "the types of the events weren't found";
  }
}

TEST(EventBoundsTest, ALevelBeyondAllLevelsDoesNotHangItsCelebration) {
  MadServersFarm farm;
  farm.test.Play(1);
  ws::PushUserUpgradeInfo info;
  info.set_seq(100);
  ws::CommonItem& level = *info.add_itemlist();
  level.set_itemid(kLevelKey);
  level.set_itemnumber(INT32_MAX);
  const double start = Seconds();
  farm.Tell(Envelope("game.user.upgrade.info", info.SerializeAsString()));
  farm.test.Play(1);
  EXPECT_LT(Seconds() - start, 5);
  EXPECT_EQ(GameManager::PlayerData().Level(), kMostCount);
}

}  // namespace
}  // namespace game
