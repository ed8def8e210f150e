// A machine's clock that is wrong for an evening, and then put right: nothing that any feature has stored may
// tell of it.
#include "server/ClockChange.h"

#include <filesystem>

#include <google/protobuf/unknown_field_set.h>
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Database.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/Game.h"
#include "game/rules/GameYears.h"
#include "game/rules/ItemIds.h"
#include "server/Calendar.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/neighbours/Growth.h"
#include "tests/FeatureFixture.h"
#include "tests/Fuzz.h"
#include "tests/SecondPlayer.h"

namespace server {
namespace {

using engine::JsonValue;

constexpr int64_t kEvening = kEpoch + 400 * kDay + 19 * kHour;
constexpr int kLevel = 20;

bool IsMoment(int64_t number) { return number > kEpoch && number < kEpoch + 10'000 * kDay; }

void ListMoments(const JsonValue& value, std::vector<int64_t>& found) {
  if (value.IsWhole() && IsMoment(value.Int())) found.push_back(value.Int());
  if (value.IsWhole() && IsMoment(value.Int() / 1000)) found.push_back(value.Int() / 1000);
  for (const JsonValue& item : value.Items()) ListMoments(item, found);
  for (const auto& [name, member] : value.Members()) ListMoments(member, found);
}

// All moments in one row of the database, in their order.
std::vector<int64_t> Moments(const std::string& value) {
  std::vector<int64_t> found;
  google::protobuf::UnknownFieldSet fields;
  JsonValue record;
  if (engine::FromJson(value, record).empty())
    ListMoments(record, found);
  else if (fields.ParseFromString(value))
    for (int i = 0; i < fields.field_count(); ++i)
      if (fields.field(i).type() == google::protobuf::UnknownField::TYPE_VARINT)
        ListMoments(int64_t(fields.field(i).varint()), found);
  return found;
}

class ClockChangeTest : public testing::TestWithParam<int64_t> {
 protected:
  ClockChangeTest() { Start(kEvening); }
  ~ClockChangeTest() override {
    Stop();
    for (const char* end : {"", "-wal", "-shm"}) std::filesystem::remove(file_ + end);
  }

  void Start(int64_t time) {
    clock_.SetUtc(double(time));
    server_.emplace(file_);
    if (id_ == 0) {
      server_->realm.Do([&] {
        id_ = server_->accounts.MakeGuest().player;
        GrowIsland(Anna(), kLevel);
        FeatureFixture::Equip(Anna(), kLevel);
      });
    }
    Enter();
  }
  void Enter() {
    game_ = BareLine(server_->game, id_);
    social_ = BareLine(server_->social, id_);
  }
  void Stop() {
    game_ = {};
    social_ = {};
    server_.reset();
  }
  void Pass(int64_t seconds) {
    clock_.Sleep(double(seconds));
    server_->Update();
  }
  Player& Anna() { return server_->realm.GetPlayer(id_); }

  // Makes all kinds of requests, so that each feature stores something.
  void DoAllThereIs() {
    Fuzz fuzz(1);
    for (int round = 0; round < 3; ++round) {
      fuzz.Learn(game_.Ask("user.asset.get").As<ws::GetUserAssetResp>());
      for (auto [service, line] : {std::pair(&server_->game, &game_), {&server_->social, &social_}}) {
        for (const std::string& event : service->Events()) {
          const std::string type = Fuzz::TypeIn(line->Ask(event, Fuzz::kBroken).error);
          for (int i = 0; i < 5; ++i) line->Ask(event, fuzz.Make(type));
        }
      }
      Pass(10 * kMinute);
    }
  }

  // All stored moments, by owner, list and the row's place in it.
  std::map<std::string, std::vector<int64_t>> StoredMoments() {
    std::map<std::string, std::vector<int64_t>> all;
    std::map<std::string, int> places;
    engine::Database(file_).Execute(
        "SELECT owner, name, value FROM lists ORDER BY owner, name, key", {},
        [&](std::span<engine::DbValue> cells) {
          const std::string list =
              fmt::format("{} {}", std::get<int64_t>(cells[0]), std::get<std::string>(cells[1]));
          all[fmt::format("{} {}", list, ++places[list])] = Moments(std::get<std::string>(cells[2]));
        });
    return all;
  }

  engine::Run run_;
  engine::LogCapture log_;
  engine::Clock& clock_ = run_.Get<engine::Clock>();
  const std::string file_ = std::filesystem::temp_directory_path() / fmt::format("clock{}.db", getpid());
  std::optional<Server> server_;
  int id_ = 0;
  BareLine game_, social_;
};

TEST_P(ClockChangeTest, WhateverIsStoredMovesBackWithTheClock) {
  Stop();
  Start(kEvening + GetParam());
  DoAllThereIs();
  const int64_t wrong = Now(), right = wrong - GetParam() + kMinute;
  Stop();
  const auto before = StoredMoments();

  clock_.SetUtc(double(right));
  {
    Server server(file_);
    FollowClock(server.realm);
  }
  const auto after = StoredMoments();
  std::set<std::string> lists;
  for (const auto& [row, moments] : before) {
    if (row.starts_with("0 LatestTime")) continue;
    const std::vector<int64_t>& moved = after.at(row);
    ASSERT_EQ(moved.size(), moments.size()) << row;
    for (size_t i = 0; i < moments.size(); ++i) {
      if (moments[i] > wrong)
        EXPECT_NEAR(double(moved[i] - right), double(moments[i] - wrong), kMinute) << row;
      else
        EXPECT_LE(moved[i], right) << row;
      lists.insert(row.substr(0, row.rfind(' ')));
    }
  }
  EXPECT_GT(lists.size(), 40u) << "hardly anything was stored";
}

TEST_P(ClockChangeTest, TheDaysAfterwardsAreAsAlways) {
  EXPECT_EQ(game_.Ask("activity.daily.sign").code, 0);
  Stop();
  Start(kEvening + GetParam());
  game_.Ask("activity.daily.sign");
  Pass(kMinute);
  Stop();
  Start(kEvening + 5 * kMinute);
  EXPECT_NE(game_.Ask("activity.daily.sign").code, 0) << "today's is taken";
  for (int day = 0; day < 3; ++day) {
    Pass(kDay);
    EXPECT_EQ(game_.Ask("activity.daily.sign").code, 0) << day;
  }
}

// From the first moment of the game's years; see game/rules/GameYears.h.
class GameYearsTest : public ClockChangeTest {};

TEST_P(GameYearsTest, BeginAgainWithoutHarmToWhoeverPlays) {
  for (const int years : {0, 1, 10, 100, 1000}) {
    const double now = kEvening + years * 365.25 * kDay, shown = game::InGameYears(now);
    EXPECT_LT(shown + kDay * 100, game::kLatestTime) << years;
    EXPECT_GE(shown, kEpoch) << years;
    const auto since = int64_t(now - shown);
    EXPECT_EQ(since % kSeasons.length, 0) << years;
    if (years < 10) EXPECT_EQ(shown, now);
  }
  const auto last = int64_t(game::kFirstYear) + GetParam();
  const auto pass = [&](int64_t time) {
    clock_.SetUtc(game::InGameYears(double(time)));
    server_->Update();
    if (!game_.IsOpen()) Enter();
  };
  Stop();
  Start(last - kMinute);
  EXPECT_EQ(game_.Ask("activity.daily.sign").code, 0);
  pass(last + kMinute);
  EXPECT_LT(Now(), last);
  for (int day = 0; day < 3; ++day) {
    EXPECT_EQ(game_.Ask("activity.daily.sign").code, 0) << day;
    EXPECT_NE(game_.Ask("activity.daily.sign").code, 0) << day;
    pass(last + kMinute + (day + 1) * kDay);
  }
}

INSTANTIATE_TEST_SUITE_P(All, GameYearsTest, testing::Values(int64_t(game::kAllYears)));

TEST_P(ClockChangeTest, UnderARunningServerWheatRipensAsSoonAsItWouldHave) {
  int64_t plot = 0;
  server_->realm.Do([&] {
    for (auto& [id, product] : EditProducts(Anna(), Now()))
      if (plot == 0 && GetBuilding(Anna(), id).unit == game::kPlowland) {
        plot = id;
        product.output[0].Clear();
      }
    GiveItems(Anna(), {{game::kWheat, 1}});
  });
  ws::MultiMakeProductReq sow;
  sow.add_list()->set_uniqueunitid(plot);
  sow.mutable_list(0)->set_itemid(game::kWheat);
  ASSERT_EQ(game_.Ask("produce.multi.make", sow).code, 0);
  ws::MultiCollectProductReq harvest;
  harvest.add_list()->set_uniqueunitid(plot);

  Pass(20);
  Pass(-GetParam());
  EXPECT_EQ(game_.Pushes<ws::PushServerTimeToClientResp>("user.server.time").back().servertime(), Now());
  EXPECT_FALSE(game_.IsOpen() || social_.IsOpen()) << "the game would go on by the old time";
  Enter();
  EXPECT_NE(game_.Ask("produce.multi.collect", harvest).code, 0);
  Pass(2 * kMinute);
  EXPECT_EQ(game_.Ask("produce.multi.collect", harvest).code, 0);
}

TEST_P(ClockChangeTest, ANumberThatOnlyLooksLikeAMomentStays) {
  Pass(kMinute);
  const int64_t id = Now();
  server_->realm.Do([&] { Anna().Edit<Island>().lastId = id; });
  Pass(-GetParam());
  EXPECT_EQ(Anna().Get<Island>().lastId, id);
}

TEST_P(ClockChangeTest, AMachineThatBeginsLongAgoChangesNothing) {
  Pass(kMinute);
  Stop();
  const auto before = StoredMoments();
  clock_.SetUtc(double(GetParam()));
  {
    Server server(file_);
    FollowClock(server.realm);
  }
  EXPECT_EQ(StoredMoments(), before);
}

INSTANTIATE_TEST_SUITE_P(AnHourADayAYear, ClockChangeTest, testing::Values(kHour, kDay, 365 * int64_t{kDay}));

}  // namespace
}  // namespace server
