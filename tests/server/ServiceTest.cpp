/*
 * Sends requests to the service over in-memory connections and checks what they leave behind in
 * the players' rows and in the frames sent. A request is serialised, given to the visit, run by
 * one of the small handlers below and answered in the last recorded frame. Most handlers move
 * coins, so a balance tells how often something was really done. An operation such as 7|1 is
 * recognised when it comes again, and several tests rest on that. The last test leaves the service
 * out and kills a process that writes to a realm.
 */
#include "server/Service.h"

#include <csignal>
#include <filesystem>

#include <sys/wait.h>

#include "engine/core/Clock.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/game/envelope.pb.h"
#include "server/features/Features.h"

namespace server {
namespace {

struct Purse {
  int coins = 10;
  std::map<int, int> goods;
  FIELDS(coins, goods)
};

// The purse is changed and a push made before the price is checked, so a refusal has something to
// undo. The reply is filled before the throw as well: with 6 coins and a price of 7 it says -1,
// although the purse stays at 6.
void Buy(Player& player, const ws::CommonItem& wanted, ws::CommonItem& reply) {
  Purse& purse = player.Edit<Purse>();
  purse.coins -= wanted.itemnumber();
  ++purse.goods[wanted.itemid()];
  player.Push("purse", reply);
  reply.set_itemnumber(purse.coins);
  if (purse.coins < 0) throw Refusal{1012, "too dear"};
}

// The friend is looked up first, so an unknown id ends the request before anything is changed. A
// gift of 0 throws an ordinary exception, not a Refusal, after both players and the world were
// touched.
void Share(Player& player, const ws::CommonItem& gift) {
  Player& friendly = player.realm.GetPlayer(gift.itemid());
  player.Edit<Purse>().coins -= gift.itemnumber();
  friendly.Edit<Purse>().coins += gift.itemnumber();
  player.realm.World().Edit<ws::CommonItem>().set_itemnumber(gift.itemnumber());
  friendly.Push("gift", gift);
  if (gift.itemnumber() == 0) throw std::logic_error("nothing to share");
}

// The coin shows how often this ran, since a repeated answer looks just like a new one.
void Tell(Player& player, const ws::CommonItem&, ws::GeneralMsgData& reply) {
  --player.Edit<Purse>().coins;
  reply.set_data(std::string(100'000, 'x'));
}

// How long ago the player has asked.
void TellDelay(Player& player, const ws::CommonItem&, ws::CommonItem& reply) {
  // Changing a row makes this a deed, unlike Look. Only deeds move the time before which later
  // requests can't be placed.
  ++player.Edit<Purse>().coins;
  reply.set_itemnumber(int(ClockTime() - Now()));
}

void Look(Player&, const ws::CommonItem&) {}

struct Frames : Peer {
  std::vector<ws::Resp> frames;
  bool closed = false;
  void Send(std::string_view bytes) override { frames.emplace_back().ParseFromString(std::string(bytes)); }
  void Close(int) override { closed = true; }
};

class ServiceTest : public testing::Test {
 public:
  ServiceTest() { service_.Answer("buy", Buy), service_.Answer("share", Share); }

  struct Guest {
    std::shared_ptr<Frames> peer;
    std::unique_ptr<Visit> visit;
    ws::GeneralMsgData Ask(const char* event, int item, int number, const char* operation = "asked") {
      const ws::CommonItem data({.itemid = item, .itemnumber = number});
      return Ask(event, data.SerializeAsString(), operation);
    }
    ws::GeneralMsgData Ask(const char* event, const std::string& data, const char* operation = "asked",
                           int waited = 0) {
      // Tests give the wait in seconds and the field takes thousandths: 70 becomes 70000.
      ws::Req req({.identifier = 1003, .operation = operation, .waited = waited * 1000});
      req.mutable_sendmsgreq()->set_event(event);
      req.mutable_sendmsgreq()->set_data(data);
      visit->Received(req.SerializeAsString());
      // The reply has to be sent within Received and after the pushes it causes, as the last frame
      // is taken for it.
      EXPECT_EQ(peer->frames.back().operation(), operation);
      EXPECT_EQ(peer->frames.back().pushdata().event(), event);
      return peer->frames.back().pushdata();
    }
  };
  Guest Enter(int player, const char* query = "/") {
    Guest guest{std::make_shared<Frames>()};
    // Admit alone doesn't put the player online, Opened does; a test can act between the two.
    guest.visit = service_.Admit(player, ParseTarget(query), guest.peer);
    guest.visit->Opened();
    return guest;
  }

 protected:
  engine::Run run_;
  engine::LogCapture log_;
  // The service is built from the realm, so the realm has to be declared before it.
  Realm realm_;
  Service service_{realm_, Service::Kind::Game};
};

TEST_F(ServiceTest, ARefusedRequestChangesNothingButStillReplies) {
  Guest guest = Enter(7);
  EXPECT_EQ(guest.Ask("buy", 1, 4).errcode(), 0);
  EXPECT_EQ(guest.peer->frames.size(), 2u);  // the push and the reply

  const ws::GeneralMsgData refused = guest.Ask("buy", 2, 7);
  EXPECT_EQ(refused.errcode(), 1012);
  ws::CommonItem reply;
  reply.ParseFromString(refused.data());
  EXPECT_EQ(reply.itemnumber(), -1);
  EXPECT_EQ(guest.peer->frames.size(), 3u);
  EXPECT_EQ(realm_.GetPlayer(7).Get<Purse>().coins, 6);
  EXPECT_EQ(realm_.GetPlayer(7).Get<Purse>().goods.size(), 1u);

  EXPECT_EQ(guest.Ask("share", 8, 1).errcode(), 209) << "there is no such player";
  realm_.AddPlayer(8);
  EXPECT_EQ(guest.Ask("share", 8, 0).errcode(), 317);
  // A field tag with nothing after it, which can't be parsed as a CommonItem.
  EXPECT_EQ(guest.Ask("buy", "\x0a").errcode(), 209);
  EXPECT_EQ(guest.Ask("steal", "").errcode(), 209);
  service_.refused["buy"] = 343;
  EXPECT_EQ(guest.Ask("buy", 1, 1).errcode(), 343);
}

TEST_F(ServiceTest, WhoeverIsDeletedOnTheDoorstepDoesNotEnter) {
  const auto peer = std::make_shared<Frames>();
  const auto visit = service_.Admit(7, ParseTarget("/"), peer);
  // Admit has already made the player, so Opened has to notice the removal and close the
  // connection.
  realm_.Do([&] { realm_.RemovePlayer(realm_.GetPlayer(7)); });
  visit->Opened();
  EXPECT_TRUE(peer->closed);
  EXPECT_FALSE(realm_.Players().at(7).IsOnline());
}

TEST_F(ServiceTest, LongAnswersAreNotKeptForEver) {
  service_.Answer("tell", Tell);
  Guest guest = Enter(7);
  const auto ask = [&](int number) { return guest.Ask("tell", "", fmt::format("7|{}", number).c_str()); };
  const std::string first = ask(1).data();
  ASSERT_GT(first.size(), 100'000u);
  EXPECT_EQ(ask(1).data(), first) << "the line was lost";
  // The second long answer displaces the first, so request 1 can't be answered any more. It
  // mustn't run again for that: 10 coins less two calls leave 8.
  ask(2);
  EXPECT_NE(ask(1).errcode(), 0) << "the game asks for the whole state then";
  EXPECT_EQ(ask(2).data(), first);
  EXPECT_EQ(realm_.GetPlayer(7).Get<Purse>().coins, 8) << "each was done once";
}

TEST_F(ServiceTest, WhatWaitedIsDoneAsOfThenButNotBeforeThePlayersLastDeed) {
  service_.Answer("delay", TellDelay);
  service_.Answer("look", Look);
  engine::Clock& clock = engine::Run::Get<engine::Clock>();
  Guest guest = Enter(7);
  const auto delay = [&](int waited, const char* operation = "7|1") {
    ws::CommonItem reply;
    reply.ParseFromString(guest.Ask("delay", "", operation, waited).data());
    service_.realm.GetPlayer(7).RowsOf<ws::Resp>("game").Clear();  // it is another request each time
    return reply.itemnumber();
  };
  // A request is placed at the present less its wait, but not before the last deed. At 100
  // seconds, waits of 70, 60 and 20 place deeds at 30, 40 and 80; the next wait of 60 would mean
  // 40, is held at 80 and so reads 20.
  EXPECT_EQ(delay(300), 0) << "the player has only just come";
  clock.Step(100);
  guest = Enter(7);
  EXPECT_EQ(delay(70), 70);
  guest.Ask("look", "", "7|2");
  EXPECT_EQ(delay(60), 60) << "a question says nothing about what waits behind it";
  EXPECT_EQ(delay(20, "no number"), 20);
  EXPECT_EQ(delay(60), 20) << "one after the other";
  EXPECT_EQ(delay(0), 0);
  EXPECT_EQ(delay(20), 0);
  EXPECT_EQ(delay(-20), 0);

  guest = Enter(7);
  clock.Step(100);
  // At 200 seconds the last deed stands at 100, so this reads 100. The next request waited 40
  // seconds less and is placed at 140, which reads 60.
  EXPECT_EQ(delay(3600 + 90), 100) << "the game's clock was set forward";
  EXPECT_EQ(delay(3600 + 50), 60) << "the time between them stays";
  EXPECT_EQ(delay(0), 0);
}

TEST_F(ServiceTest, WhatWasDoneIsNotDoneAgainEvenByAServerThatWasKilled) {
  const std::string file = std::filesystem::temp_directory_path() / fmt::format("once{}.db", getpid());
  std::string answer;
  // The second round opens the same file with a new realm and service. The repeated 7|1 gets the
  // same bytes but no push, hence one frame instead of two.
  for (const bool isNew : {true, false}) {
    Realm realm(file);
    Service service(realm, Service::Kind::Game);
    service.Answer("buy", Buy);
    Guest guest{std::make_shared<Frames>()};
    guest.visit = service.Admit(7, ParseTarget("/"), guest.peer);
    guest.visit->Opened();
    const std::string reply = guest.Ask("buy", 1, 4, "7|1").SerializeAsString();
    EXPECT_EQ(guest.peer->frames.size(), isNew ? 2u : 1u);
    if (isNew) EXPECT_EQ(guest.peer->frames.front().msgid(), "7|1") << "the push says what has caused it";
    if (!isNew) EXPECT_EQ(reply, answer);
    answer = reply;
    EXPECT_EQ(realm.GetPlayer(7).Get<Purse>().coins, 6);
    if (isNew) continue;
    EXPECT_EQ(guest.Ask("buy", 1, 99, "7|2").errcode(), 1012);
    guest.Ask("buy", 1, 1, "7|3");
    EXPECT_EQ(realm.GetPlayer(7).Get<Purse>().coins, 5);
  }
  for (const char* end : {"", "-wal", "-shm"}) std::filesystem::remove(file + end);
}

TEST_F(ServiceTest, NothingIsDoneTwiceAfterAClockWasPutRight) {
  constexpr int64_t kNow = 1'700'000'000'000'000'000, kYear = 31'536'000'000'000'000;
  Guest guest = Enter(7);
  const auto buy = [&](int price, int64_t time) {
    guest.Ask("buy", 1, price, fmt::format("7|{}", time).c_str());
  };
  // Fills the memory of requests with 1050 free ones numbered a year ahead. The lower number that
  // follows must still be done the first time and recognised the second: 10 - 1 = 9.
  for (int i = 0; i < 1050; ++i) buy(0, kNow + kYear + i);
  for (int i = 0; i < 2; ++i) buy(1, kNow);
  EXPECT_EQ(realm_.GetPlayer(7).Get<Purse>().coins, 9);
}

TEST_F(ServiceTest, AnHourInATunnelIsNotDoneTwiceWhenTheLineBreaksAgain) {
  Guest guest = Enter(7);
  // All 600 are sent, then all again. Just the first costs a coin, so 8 would show that the oldest
  // was forgotten.
  for (int time = 0; time < 2; ++time)
    for (int i = 1; i <= 600; ++i) guest.Ask("buy", i, i == 1, fmt::format("7|{}", i).c_str());
  EXPECT_EQ(realm_.GetPlayer(7).Get<Purse>().coins, 9);
}

TEST_F(ServiceTest, ThePlayerIsInOnePlaceAtATime) {
  Guest first = Enter(7), other = Enter(8);
  other.Ask("share", 7, 1);
  EXPECT_EQ(first.peer->frames.size(), 1u);

  Guest second = Enter(7);
  EXPECT_EQ(first.peer->frames.back().identifier(), 2002);
  EXPECT_TRUE(first.peer->closed);
  // The old visit ends after the new one began. That mustn't take the player offline, or the next
  // gift wouldn't reach the second connection.
  first.visit.reset();
  other.Ask("share", 7, 1);
  EXPECT_EQ(second.peer->frames.size(), 1u);

  Guest back = Enter(7, "/?reconnect=1");
  EXPECT_EQ(second.peer->frames.size(), 1u);
  EXPECT_TRUE(second.peer->closed);
}

TEST_F(ServiceTest, OnlyTheDeviceThatWasThereLastMayReturnHoweverLate) {
  AddFeatures(service_, service_);
  const auto enter = [&](const char* device, bool returns) {
    const std::string header = engine::ToBase64(fmt::format(R"({{"uid":"{}"}})", device));
    return Enter(7, fmt::format("/?basicHeader={}{}", header, returns ? "&reconnect=1" : "").c_str());
  };
  const auto pass = [&](double seconds) {
    run_.Get<engine::Clock>().Sleep(seconds);
    service_.Update();
  };
  EXPECT_TRUE(enter("a", true).peer->closed) << "never was there";
  Guest tablet = enter("a", false);
  pass(10'000);
  tablet.visit.reset();
  run_.Get<engine::Clock>().Sleep(100'000);
  Guest back = enter("a", true);
  EXPECT_FALSE(back.peer->closed);

  Guest phone = enter("b", false);
  EXPECT_TRUE(back.peer->closed);
  EXPECT_TRUE(enter("a", true).peer->closed);
  EXPECT_FALSE(phone.peer->closed);
}

TEST_F(ServiceTest, WhatWasStoredOutlivesAKillInTheMiddleOfWriting) {
  const std::string file = std::filesystem::temp_directory_path() / fmt::format("server{}.db", getpid());
  int pipes[2];
  ASSERT_EQ(pipe(pipes), 0);
  const pid_t child = fork();
  if (child == 0) {
    Realm realm(file);
    for (int number = 1;; ++number) {
      // All three values change in one Do and the number is reported after it, so whatever the
      // parent reads was already stored.
      realm.Do([&] {
        Player &giver = realm.AddPlayer(1), &taker = realm.AddPlayer(2);
        giver.Edit<Purse>().coins = -number;
        taker.Edit<Purse>().coins = number;
        realm.World().Edit<ws::CommonItem>().set_itemnumber(number);
      });
      if (write(pipes[1], &number, sizeof number) < 0) _exit(1);
    }
  }
  int last = 0;
  while (last < 200) ASSERT_EQ(read(pipes[0], &last, sizeof last), ssize_t(sizeof last));
  kill(child, SIGKILL);
  waitpid(child, nullptr, 0);
  // While the parent keeps its own writing end open, the loop below would wait for ever instead of
  // reaching the end of the pipe.
  close(pipes[1]);
  while (read(pipes[0], &last, sizeof last) > 0) continue;
  close(pipes[0]);

  Realm realm(file);
  // The child may die between storing a number and reporting it, so more than the last report is
  // fine. The other two values must match exactly, as they belong to the same Do.
  const int kept = realm.GetPlayer(2).Get<Purse>().coins;
  EXPECT_GE(kept, last);
  EXPECT_EQ(realm.GetPlayer(1).Get<Purse>().coins, -kept);
  EXPECT_EQ(realm.World().Get<ws::CommonItem>().itemnumber(), kept);
  for (const char* end : {"", "-wal", "-shm"}) std::filesystem::remove(file + end);
}

}  // namespace
}  // namespace server
