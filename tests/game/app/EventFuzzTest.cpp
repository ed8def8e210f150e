// Every event that the game binds, from a server that has lost its mind. A new event is in it by itself.
#include <ctime>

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
