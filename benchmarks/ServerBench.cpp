// The server by itself, with many players.
#include <benchmark/benchmark.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/events.pb.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Tile.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/WebServer.h"
#include "server/features/Items.h"
#include "server/neighbours/Habits.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"

namespace server {
namespace {

// A server with its own run, clock and folder. The order of the members matters: the clock comes
// from the run, and the server's file lies in the folder. They go in reverse order, so the server
// ends before its folder and its run.
struct Town {
  Town() { clock.SetUtc(1'700'000'000); }
  // Each SecondPlayer lives only for its statement, so what remains of it is what the server
  // keeps.
  void AddPeople(int count) {
    while (count-- > 0) SecondPlayer{server};
  }
  // Fetches each neighbour once ahead of the measurement, so that the cost of the first time,
  // which NeighboursMoveIn measures, isn't counted.
  void MeetNeighbours() {
    for (const Neighbour& neighbour : AllNeighbours()) server.realm.GetPlayer(neighbour.id);
  }

  engine::Run run;
  engine::LogCapture log;
  engine::Clock& clock = engine::Run::Get<engine::Clock>();
  // On disk, as a real server: in memory, each change would take longer the more the server keeps.
  const TempFolder folder;
  Server server{static_cast<std::string>(folder) + "/server.db"};
};

// A request that changes something and leads to messages: a sale from the barn.
void RequestAmong1000Players(benchmark::State& state) {
  Town town;
  // With the seller that makes 1,000.
  town.AddPeople(999);
  SecondPlayer seller(town.server);
  town.server.realm.Do([&] { GiveItems(seller.player, {{game::kWheat, 50}}); });
  const ws::SellStoreItemsReq sale({.itemid = game::kWheat, .number = 1});
  for (auto _ : state) {
    if (seller.game.Ask("building.store.sell", sale).code != 0) return state.SkipWithError("refused");
    state.PauseTiming();
    // Replaces the wheat just sold, so that the stock is back at 50 and lasts for any number of
    // sales.
    town.server.realm.Do([&] { GiveItems(seller.player, {{game::kWheat, 1}}); });
    seller.game.Pushes().clear();
    state.ResumeTiming();
  }
}
BENCHMARK(RequestAmong1000Players)->Iterations(1000)->Unit(benchmark::kMillisecond);

void SignUpAmong1000Players(benchmark::State& state) {
  Town town;
  town.AddPeople(1000);
  // Every iteration adds a player for good. The fixed 200 iterations keep the number between 1,000
  // and 1,200.
  for (auto _ : state) town.server.realm.Do([&] { town.server.accounts.MakeGuest(); });
}
BENCHMARK(SignUpAmong1000Players)->Iterations(200)->Unit(benchmark::kMillisecond);

// One player is there, of a level at which all habits count.
void IdleSecondWithAllNeighbours(benchmark::State& state) {
  Town town;
  town.MeetNeighbours();
  SecondPlayer player(town.server, 20);
  for (auto _ : state) {
    // One second for each iteration, so the 3,600 iterations cover an hour of the neighbours'
    // life.
    town.clock.Sleep(1);
    town.server.Update();
  }
}
BENCHMARK(IdleSecondWithAllNeighbours)->Iterations(3600)->Unit(benchmark::kMillisecond);

// Limit: 100 ms, the longest that anybody waits for an answer. All are there when the week ends, and have
// played in the leagues.
void MondayMidnightWith1000Players(benchmark::State& state) {
  Town town;
  // The end of the week that the town's clock is in. The clock then moves to 20 seconds before it,
  // so that all that the players do still falls into the old week.
  const int64_t midnight = kWeeks.End(kWeeks.Current());
  town.clock.SetUtc(double(midnight - 20));
  std::vector<std::unique_ptr<SecondPlayer>> players;
  for (int i = 0; i < 1000; ++i) {
    SecondPlayer& player = *players.emplace_back(std::make_unique<SecondPlayer>(town.server));
    town.server.realm.Do([&] {
      GiveItems(player.player, {{game::kExpKey, 5'000}});
      // The amounts run from 100 to 1,099, so that no two players have delivered the same.
      for (const int where : {game::kFreightStation, game::kHarbor})
        Did(player.player, {Verb::Delivered, game::kWheat, 100 + i, where});
    });
    player.game.Pushes().clear();
  }
  // Lets the server do what the preparations left over, so that the first player's wait doesn't
  // include it.
  town.server.Update();
  // From here on the watch shows this program's processor time, so other programs don't lengthen a
  // wait.
  town.clock.SetWatch([] { return double(clock()) / CLOCKS_PER_SEC; });

  double longest = 0;
  for (auto _ : state) {
    town.clock.SetUtc(double(midnight));
    // Each player makes one request while the day begins for all.
    for (const auto& player : players) {
      // A wait is the server's update and the answer after it. Only the longest counts, so work
      // for the new week may be spread over the updates but not pile up in one.
      const double start = town.clock.Watch();
      town.server.Update();
      player->game.Ask("activity.league.info", ws::GetPersonalLeagueRankReq());
      longest = std::max(longest, town.clock.Watch() - start);
      player->game.Pushes().clear();
      // Moves the clock on, so the 1,000 requests spread over the ten seconds after midnight.
      town.clock.Sleep(0.01);
    }
  }
  state.counters["longest wait in ms"] = longest * 1000;
}
// Once only, as the week ends once: a second iteration would find the new week already begun.
BENCHMARK(MondayMidnightWith1000Players)->Iterations(1)->Unit(benchmark::kMillisecond);

// A request of a newcomer that takes the server long.
struct Heavy {
  const char *event, *path;
  std::string data;
};
// The benchmark's argument is an index into this list, so its DenseRange must match the number of
// entries.
std::vector<Heavy> HeavyRequests() {
  constexpr int kMany = 20'000;
  // All 20,000 operations concern the same tile, with operation types 1 and 2 in turn.
  ws::BuildingOperateMapReq paving;
  for (int i = 0; i < kMany; ++i) {
    *paving.add_operatelist() = ws::OperateData({.uniqueid = game::Tile::Id({50, 0, 50}, 0),
                                                 .unitid = game::Tile::kEarthRoad,
                                                 .optype = 1 + i % 2,
                                                 .maptype = int(game::MapType::Floor)});
  }
  ws::QueryUserInfoReq people;
  // 500 entries, but only 20 different ids: 100,001 to 100,020.
  for (int i = 0; i < 500; ++i) people.add_useridlist(std::to_string(100'001 + i % 20));
  return {{"building.operate.map", Server::kGamePath, paving.SerializeAsString()},
          {"user.info.get", Server::kGamePath, people.SerializeAsString()},
          {"state.tell.again", Server::kGamePath, ""}};
}

// Limit: 100 ms, the longest that anybody waits for an answer. 20 newcomers ask for the heaviest there is, as
// fast as they are answered.
void AnswerAmong20WhoAskForTheMost(benchmark::State& state) {
  const Heavy heavy = HeavyRequests().at(size_t(state.range(0)));
  state.SetLabel(heavy.event);
  Town town;
  // Static, so that the watch's function can use it without a capture. It is added to the
  // processor time to let a minute pass at once.
  static double ahead;
  town.clock.SetWatch([] { return ahead + double(clock()) / CLOCKS_PER_SEC; });
  WebServer web(town.server.routes);
  engine::Network& network = engine::Network::Get();
  // Web server, game server and clients share this thread. Nothing arrives unless somebody calls
  // this, so each loop that waits has to.
  const auto step = [&] {
    web.Wait(0);
    town.server.Update();
    network.Poll();
  };
  // Makes a guest, connects as that guest and returns once the socket is no longer connecting.
  const auto enter = [&](const char* path) {
    Accounts::Guest guest;
    town.server.realm.Do([&] { guest = town.server.accounts.MakeGuest(); });
    const std::string query = fmt::format("{}?sendID={}&token={}", path, guest.player, guest.token);
    auto socket = network.Connect({.url = web.Url(query, "ws")});
    while (socket->GetState() == engine::WebSocket::State::Connecting) step();
    return socket;
  };
  // Whether the answer has come.
  const auto hears = [](engine::WebSocket& socket) {
    // Takes all waiting events off the socket. Pushes and other frames are dropped, and only a
    // frame with the operation that ask sends counts as an answer.
    bool isAnswered = false;
    while (const auto event = socket.Next()) {
      ws::Resp frame;
      isAnswered |= event->kind == engine::WebSocketEvent::Binary && frame.ParseFromString(event->data) &&
                    frame.operation() == "asked";
    }
    return isAnswered;
  };
  const auto ask = [](engine::WebSocket& socket, const std::string& event, const std::string& data) {
    ws::Req request({.identifier = game::kRequestFrame, .operation = "asked"});
    request.mutable_sendmsgreq()->set_event(event);
    request.mutable_sendmsgreq()->set_data(data);
    socket.Send(request.SerializeAsString());
  };

  const auto player = enter(Server::kGamePath);
  // Only the player has been there that long: the crowd enters after this line.
  ahead += 60;  // they have been there for a minute
  std::vector<std::unique_ptr<engine::WebSocket>> crowd;
  // Each of the crowd has one request under way from here on, and sends the next when it is
  // answered.
  for (int i = 0; i < 20; ++i) ask(*crowd.emplace_back(enter(heavy.path)), heavy.event, heavy.data);
  double longest = 0;
  int answered = 0;
  for (auto _ : state) {
    const double start = town.clock.Watch();
    ask(*player, "user.asset.get", "");
    for (bool isAnswered = false; !isAnswered; isAnswered = hears(*player)) {
      step();
      for (const auto& one : crowd)
        if (hears(*one)) ++answered, ask(*one, heavy.event, heavy.data);
    }
    longest = std::max(longest, town.clock.Watch() - start);
  }
  // Without answers to the crowd the player had no competition, and the wait would say nothing.
  if (answered == 0) state.SkipWithError("nobody else was answered");
  state.counters["longest wait in ms"] = longest * 1000;
}
BENCHMARK(AnswerAmong20WhoAskForTheMost)->DenseRange(0, 2)->Iterations(200)->Unit(benchmark::kMillisecond);

void NeighboursMoveIn(benchmark::State& state) {
  Town town;
  // Each iteration takes the next neighbour, as only the first fetch is of interest. The end isn't
  // checked, so there must be at least as many neighbours as iterations.
  auto next = AllNeighbours().begin();
  for (auto _ : state) town.server.realm.GetPlayer(next++->id);
}
BENCHMARK(NeighboursMoveIn)->Iterations(30)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace server
