#include "server/Calendar.h"

#include <filesystem>

#include <gmock/gmock.h>

#include "engine/core/Clock.h"
#include "engine/core/Database.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/game/session.pb.h"
#include "server/features/Features.h"
#include "tests/SecondPlayer.h"

namespace server {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int64_t kMidnight = kEpoch + 400 * kDay;  // day 401 begins

// A small feature: two letters a day, each of which arrives after an hour.
struct Post {
  DailyCount sent;
  int today = 0;  // letters, as its deeds tell
  std::vector<std::string> diary;
  FIELDS(sent, today, diary)
};

struct Weather {
  bool isStormy = true;
};

void WriteDown(Player& player, const std::string& what) {
  player.Edit<Post>().diary.push_back(what);
  player.Push(what, ws::CommonItem());
}

void Send(Player& player, const ws::CommonItem& letter) {
  SetDeadline(player, "letter", letter.itemid(), Now() + kHour);
  player.Edit<Post>().sent.Add();
  if (player.Get<Post>().sent.Today() > 2) throw Refusal{1};
  Did(player, {Verb::Gave});
}

void AddPost(Service& game, Hooks& on) {
  game.Answer("send", Send);
  on.Deeds(
      [](Player& player, DeedList deeds) { player.Edit<Post>().today += CountDeeds(deeds, {Verb::Gave}); });
  on.NewPeriod("post", kDays, [](Player& player, int last) {
    player.Edit<Post>().today = 0;
    if (last != 0) WriteDown(player, fmt::format("day {} is over", last));
  });
  on.Deadline("letter", [](Player& player, int64_t id) {
    WriteDown(player, fmt::format("letter {}", id));
    if (id == 13 && player.realm.Shared<Weather>().isStormy) throw std::runtime_error("lost at sea");
    if (id == 99) SetDeadline(player, "letter", id, Now() - kDay);
  });
  on.State([](Player& player) { player.Push("post", ws::CommonItem()); });
}

class CalendarTest : public testing::Test {
 protected:
  CalendarTest() {
    clock_.SetUtc(kMidnight - 2 * kHour);
    Start();
    Enter();
  }
  ~CalendarTest() override {
    for (const char* end : {"", "-wal", "-shm"}) std::filesystem::remove(file_ + end);
  }

  void Start() {
    line_.HangUp();
    server_.emplace(file_);
    AddPost(server_->game, server_->realm.Shared<Hooks>());
  }
  void Enter() { line_ = BareLine(server_->game, 7); }
  void Pass(int64_t seconds) {
    clock_.Sleep(double(seconds));
    server_->Update();
  }
  int SendLetter(int id) { return line_.Ask("send", ws::CommonItem({.itemid = id})).code; }
  size_t Pushed(std::string_view event) { return line_.Pushes<ws::CommonItem>(event).size(); }
  Player& Anna() { return server_->realm.GetPlayer(7); }
  const std::vector<std::string>& Diary() { return Anna().Get<Post>().diary; }

  engine::Run run_;
  engine::LogCapture log_;
  engine::Clock& clock_ = run_.Get<engine::Clock>();
  const std::string file_ = std::filesystem::temp_directory_path() / fmt::format("calendar{}.db", getpid());
  std::optional<Server> server_;
  BareLine line_;
};

TEST(CycleTest, EveryMomentLiesInOnePeriod) {
  for (const int64_t time : {int64_t{0}, kEpoch - 1, kEpoch, kMidnight - 1, kMidnight, int64_t{1} << 33}) {
    for (const Cycle& cycle : {kDays, kWeeks, kSeasons}) {
      EXPECT_LE(cycle.Start(cycle.At(time)), time);
      EXPECT_GT(cycle.End(cycle.At(time)), time);
      EXPECT_EQ(cycle.Start(cycle.At(time)) % kDay, 0) << "the game's midnight is that of UTC";
    }
  }
}

TEST_F(CalendarTest, MidnightComesOnceAndBeforeTheFirstRequestOfTheDay) {
  Pass(2 * kHour - 1);
  EXPECT_EQ(SendLetter(1) + SendLetter(2), 0);
  EXPECT_EQ(SendLetter(3), 1);
  EXPECT_THAT(Diary(), IsEmpty());

  clock_.Sleep(1);  // the server hasn't looked at the clock yet
  EXPECT_EQ(SendLetter(3), 0);
  Pass(1);
  EXPECT_EQ(Pushed("day 400 is over"), 1u);
  EXPECT_EQ(Anna().Get<Post>().today, 1);

  Pass(-10);
  Pass(20);
  EXPECT_THAT(Diary(), ElementsAre("day 400 is over")) << "the clock was set back and forth";
}

TEST_F(CalendarTest, AYearsAbsenceIsSettledOnceAndQuietly) {
  line_.HangUp();
  clock_.Sleep(365 * kDay);
  Start();
  Enter();
  EXPECT_THAT(Diary(), ElementsAre("day 400 is over"));
  EXPECT_EQ(Pushed("day 400 is over"), 0u);
  EXPECT_EQ(Pushed("post"), 1u);
}

TEST_F(CalendarTest, WhatHappensToAnAbsentPlayerCountsForItsOwnDay) {
  SendLetter(1);
  Pass(kHour);
  line_.HangUp();
  Pass(kDay);
  server_->realm.Do([&] { Did(Anna(), {Verb::Gave, 0, 5}); });
  Enter();
  EXPECT_EQ(Anna().Get<Post>().today, 5);
}

TEST_F(CalendarTest, DeadlinesPassInTheirOrderForTheAbsentAndAfterARestart) {
  SendLetter(5);
  Pass(10);
  SendLetter(4);
  EXPECT_EQ(SendLetter(3), 1) << "refused, so it never arrives";
  server_->realm.Do([&] {
    for (const int id : {1, 2}) SetDeadline(Anna(), "letter", id, Now() + 1);
    SetDeadline(Anna(), "letter", 1, Now() + kHour + 5);
    CancelDeadline(Anna(), "letter", 2);
  });
  line_.HangUp();
  Pass(kHour - 11);
  EXPECT_THAT(Diary(), IsEmpty());
  Pass(1);
  EXPECT_THAT(Diary(), ElementsAre("letter 5"));

  Start();
  Pass(60);
  Pass(60);
  EXPECT_THAT(Diary(), ElementsAre("letter 5", "letter 4", "letter 1"));
}

// As what was begun in a tunnel: the player has seen its end already.
TEST_F(CalendarTest, ADeadlineThatIsOverAlreadyPassesWithinTheSameSecond) {
  Pass(1);
  server_->realm.Do([&] { SetDeadline(Anna(), "letter", 7, Now() - 5); });
  server_->Update();
  EXPECT_THAT(Diary(), ElementsAre("letter 7"));
}

TEST_F(CalendarTest, ADeadlineThatFailsOrNeverEndsHoldsNobodyUp) {
  SendLetter(13);
  SendLetter(99);
  Pass(kHour);
  EXPECT_THAT(Diary(), ElementsAre("letter 99"));
  EXPECT_TRUE(log_.Has("lost at sea"));
  Pass(1);
  EXPECT_THAT(Diary(), ElementsAre("letter 99", "letter 99"));
}

TEST_F(CalendarTest, WhatHasFailedIsTriedAgain) {
  SendLetter(13);
  Pass(kHour);
  server_->realm.Shared<Weather>().isStormy = false;
  Pass(kMinute - 1);
  EXPECT_THAT(Diary(), IsEmpty());
  Pass(1);
  EXPECT_THAT(Diary(), ElementsAre("letter 13"));
}

TEST_F(CalendarTest, ADeadlineThatNothingWaitsForAnyMoreIsDropped) {
  SendLetter(1);
  server_->realm.Shared<Hooks>().deadlines.erase("letter");  // as in a newer server
  Pass(kHour);
  EXPECT_EQ(DeadlineOf(Anna(), "letter", 1), 0);
}

TEST_F(CalendarTest, ADamagedListOfDeadlinesLosesNone) {
  SendLetter(5);
  line_.HangUp();
  server_.reset();
  engine::Database(file_).Execute(
      "UPDATE lists SET value = '{' WHERE owner = 0 AND name LIKE 'DeadlineOwner%'");
  Start();
  Pass(kHour);
  EXPECT_THAT(Diary(), ElementsAre("letter 5"));
  server_.reset();
  engine::Database(file_).Execute("DELETE FROM lists WHERE owner = 0 AND name LIKE 'DeadlineOwner%'");
  Start();
  Enter();
  SendLetter(6);
  Pass(kHour);
  EXPECT_THAT(Diary(), ElementsAre("letter 5", "day 400 is over", "letter 6"));
}

TEST_F(CalendarTest, TheWholeStateBringsWhatTheSnapshotHasNoPlaceFor) {
  line_.Pushes().clear();
  EXPECT_EQ(line_.Ask("user.asset.get", ws::GetUserAssetReq()).code, 0);
  EXPECT_EQ(Pushed("post"), 1u);
}

}  // namespace
}  // namespace server
