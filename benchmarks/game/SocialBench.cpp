// The social client of a player who has talked a lot.
#include <benchmark/benchmark.h>

#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/UserDB.h"
#include "tests/game/socialsdk/BareClient.h"

namespace game {
namespace {

// The neighbours have ids from 1 up to UserDB::kMaxRow, so 5000 is none of them. The conversations
// are with the first 50.
constexpr int kMe = 5000, kConversations = 50;

// 20,000 messages and 2,000 users.
struct Talker {
  Talker() {
    client.SetUp(kMe);
    std::vector<LocalUser> users;
    for (int id = 1; id <= UserDB::kMaxRow; ++id) users.push_back({std::to_string(id), "A neighbour"});
    UserDB::UpdateUsersDB(users);
    client.Hear("msg.pull.by.seqs", NextOfEach(400));
  }

  sdk::MsgData Message(int from, int seq) {
    return client.Message(from, kMe, seq, "Has anybody seen a raccoon?");
  }
  // Makes a serialized reply with count new messages in each conversation. All conversations share
  // one run of sequence numbers, and said moves on afterwards, so no batch repeats an earlier one:
  // the first 400 end at 400 and the next 51 are 401 to 451.
  std::string NextOfEach(int count) {
    sdk::PullMessageBySeqsResp reply;
    for (int from = 1; from <= kConversations; ++from)
      for (int i = 1; i <= count; ++i)
        *(*reply.mutable_msgs())[SingleConversationId(from, kMe)].add_msgs() = Message(from, said + i);
    said += count;
    return reply.SerializeAsString();
  }

  // Members are made in this order and destroyed in reverse, so the run is there before the client
  // and outlives it.
  Run run;
  LogCapture log;
  BareClient client;
  int said = 0;
};

// Limit: 100 ms.
void SocialSetup(benchmark::State& state) {
  Talker talker;
  for (auto _ : state) {
    // Closing the database is part of the measured time.
    SocialSdk::Db().Close();
    talker.client.SetUp(kMe);
  }
}
BENCHMARK(SocialSetup)->Iterations(10)->Unit(benchmark::kMillisecond);

// Limit: 1 ms.
void SocialMessageArrives(benchmark::State& state) {
  Talker talker;
  for (auto _ : state) talker.client.Hear("im.msg.receive", talker.Message(1, ++talker.said));
}
BENCHMARK(SocialMessageArrives)->Iterations(500)->Unit(benchmark::kMillisecond);

// Limit: 150 ms.
void SocialCatchUp50Times51(benchmark::State& state) {
  Talker talker;
  for (auto _ : state) {
    state.PauseTiming();
    // The 2,550 messages are built and serialized outside the timing, so what is measured is the
    // client taking them in.
    const std::string reply = talker.NextOfEach(51);
    state.ResumeTiming();
    talker.client.Hear("msg.pull.by.seqs", reply);
  }
}
BENCHMARK(SocialCatchUp50Times51)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
