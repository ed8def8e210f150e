// Every event that the game binds, from a server that has lost its mind. New events are included by
// themselves.
#include <ctime>
#include <filesystem>
#include <fstream>
#include <regex>

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include "engine/core/Files.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/shell/ServerEventManager.h"
#include "server/Hooks.h"
#include "server/features/Snapshot.h"
#include "tests/Fuzz.h"
#include "tests/SecondPlayer.h"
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
  MadServersFarm() { Enter(); }
  explicit MadServersFarm(int level) : Farm(NewDevice{.starts = false}) {
    test.SignUp(level);
    signIn = BareLine(test.server.game, ServerPlayer().id).Pushes();
    test.game.Start();
    Enter();
  }
  using Farm::ServerPlayer, Farm::OfClient, Farm::OfServer, Farm::test;
  std::vector<Heard> signIn;  // what such a player is told at first

  // Goes past MessageGate, which would hold messages back after some of what is sent here.
  static void Tell(const ws::Resp& resp) { engine::Run::Get<ServerEventManager>().DispatchEvent(resp); }

  // The message type that the event's handler reads; empty when it reads none.
  static std::string TypeOf(const std::string& event) {
    const LogCapture log;
    Tell(Envelope(event, Fuzz::kBroken));
    return log.Lines().empty() ? "" : Fuzz::TypeIn(log.Lines().back().text);
  }

 private:
  void Enter() {
    test.critic.Tolerate("");  // nonsense is logged, and may look like nonsense
    EXPECT_TRUE(test.PlayToHome());
  }
};

// The time that this thread itself has worked, so that a busy machine doesn't count.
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

    // A new sign-in clears away everything that the events have done.
    farm.test.game.ReShowSplash();
    ASSERT_TRUE(farm.test.PlayUntil([&] { return farm.test.game.IsInGameScene(); })) << "seed " << seed;
    farm.test.Play(2);
    EXPECT_EQ(farm.OfClient(), farm.OfServer()) << "seed " << seed;
  }
}

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;

// Puts that number wherever the message has that field, at any depth.
void Overwrite(google::protobuf::Message& message, const FieldDescriptor& field, int number) {
  const google::protobuf::Reflection& of = *message.GetReflection();
  if (message.GetDescriptor() == field.containing_type()) of.SetInt32(&message, &field, number);
  std::vector<const FieldDescriptor*> fields;
  of.ListFields(message, &fields);
  for (const FieldDescriptor* part : fields) {
    if (!part->message_type() || part->is_map()) continue;
    if (!part->is_repeated()) Overwrite(*of.MutableMessage(&message, part), field, number);
    for (int i = 0; part->is_repeated() && i < of.FieldSize(message, part); ++i)
      Overwrite(*of.MutableRepeatedMessage(&message, part, i), field, number);
  }
}

// The fields of such a message, at any depth, that stand for one of a few states or kinds.
void FindStates(const Descriptor& type, std::set<const Descriptor*>& seen,
                std::vector<const FieldDescriptor*>& states) {
  if (!seen.insert(&type).second) return;
  for (int i = 0; i < type.field_count(); ++i) {
    const FieldDescriptor* field = type.field(i);
    if (field->message_type()) FindStates(*field->message_type(), seen, states);
    const bool isNumber = field->cpp_type() == field->CPPTYPE_INT32 && !field->is_repeated();
    for (const char* end : {"state", "status", "type", "kind", "stage"})
      if (isNumber && field->lowercase_name().ends_with(end)) states.push_back(field);
  }
}
std::vector<const FieldDescriptor*> StatesIn(const Descriptor& type) {
  std::set<const Descriptor*> seen;
  std::vector<const FieldDescriptor*> states;
  FindStates(type, seen, states);
  return states;
}

constexpr int kUnknownStates[] = {-7, 77, kMostCount};

// All that a sign-in brings, from a newer server whose things have states that this game doesn't know.
TEST(EventBoundsTest, StatesOfANewerServerDoNotEndTheGame) {
  MadServersFarm farm(20);
  farm.test.Play(1);
  int told = 0;
  for (const Heard& push : farm.signIn) {
    const std::string name = farm.TypeOf(push.event);
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(name);
    if (!type || type == ws::GetUserAssetResp::descriptor()) continue;
    for (const FieldDescriptor* state : StatesIn(*type)) {
      for (const int number : kUnknownStates) {
        const std::unique_ptr<google::protobuf::Message> message(
            google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
        message->ParseFromString(push.data);
        Overwrite(*message, *state, number);
        if (message->SerializeAsString() == push.data) continue;
        SCOPED_TRACE(fmt::format("{}: {} = {}", push.event, state->full_name(), number));
        farm.Tell(Envelope(push.event, message->SerializeAsString()));
        farm.test.Frame();
        ++told;
      }
    }
    farm.Tell(Envelope(push.event, push.data));
  }
  EXPECT_GT(told, 50);
}

// What the island's states are overwritten with.
struct Unknown {
  const FieldDescriptor* field = nullptr;
  int state = 0;
};

TEST(EventBoundsTest, AnIslandInUnknownStatesCanBeEntered) {
  MadServersFarm farm(20);
  server::Realm& realm = farm.test.server.realm;
  realm.Shared<server::Hooks>().Snapshot([](server::Player& player, ws::GetUserAssetResp& island) {
    const Unknown& unknown = player.realm.Shared<Unknown>();
    if (unknown.field) Overwrite(island, *unknown.field, unknown.state);
  });
  for (const FieldDescriptor* field : StatesIn(*ws::GetUserAssetResp::descriptor())) {
    for (const int state : kUnknownStates) {
      SCOPED_TRACE(fmt::format("{} = {}", field->full_name(), state));
      realm.Shared<Unknown>() = {field, state};
      farm.test.game.ReShowSplash();
      ASSERT_TRUE(farm.test.PlayUntil([&] { return farm.test.game.IsInGameScene(); }));
      farm.test.Play(5);
      farm.test.web.Cut();
      farm.test.Play(5);
    }
  }
}

// The parts of the social client pick their events by name, each for itself.
std::set<std::string> SocialEvents() {
  const std::regex name("\"([a-z]+(\\.[a-z]+)+)\"");
  std::set<std::string> events;
  for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Project("game/socialsdk"))) {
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
  // Like the connection, it logs what a handler throws.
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
  ws::PushUserUpgradeInfo info({.seq = 100});
  *info.add_itemlist() = ws::CommonItem({.itemid = kLevelKey, .itemnumber = INT32_MAX});
  const double start = Seconds();
  farm.Tell(Envelope("game.user.upgrade.info", info.SerializeAsString()));
  farm.test.Play(1);
  EXPECT_LT(Seconds() - start, 5);
  EXPECT_EQ(GameManager::PlayerData().Level(), kMostCount);
}

}  // namespace
}  // namespace game
