// The simulated players: their islands, and how they come into a player's day.
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/art/icons/Icons.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/game/island.pb.h"
#include "game/rules/ItemIds.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Feed.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "server/social/Manners.h"
#include "tests/SecondPlayer.h"

namespace server {
namespace {

// Plays the simulated neighbours against a server whose clock moves only when a test moves it. A
// test makes a Village, adds chores or habits, lets SecondPlayer bring in the people to be called
// on, and then steps the clock so that the server's updates do the work. Results are read back
// from the realm, from what was pushed to a player, or from the calls that Watch collects. Chores
// and habits have to be in place before the time passes in which they are expected to act. A
// neighbour's island comes into being on the first GetPlayer, so several tests take care to look
// without asking for it.
struct Village {
  // The members are built before this body runs, so the server is constructed first and the clock
  // set afterwards. One fixed start is what lets two runs be compared call by call.
  Village() { run.Get<engine::Clock>().SetUtc(1'700'000'000); }
  // Lets time pass, in steps of so many seconds.
  void Pass(int seconds, int step = 1) {
    // One update follows each step, so the step decides how much the server gets to see: equal to
    // the seconds, it is a single jump. A remainder is rounded up to a whole step: 100 seconds in
    // steps of 60 sleep for 120. The step must be positive, or the loop doesn't end.
    for (; seconds > 0; seconds -= step) {
      run.Get<engine::Clock>().Sleep(step);
      server.Update();
    }
  }
  // Notes who has called on a player, and when.
  void Watch(Habit habit) {
    // Replaces whatever act the habit came with. It holds on to this village, so the village has
    // to stay where it is while the server may still call the habit.
    habit.act = [this](const Encounter& at) {
      calls.push_back({at.neighbour.id, at.time, at.player.IsOnline()});
    };
    AddHabit(server.game, habit);
  }

  // The defaulted comparison is what lets the calls of two whole runs be compared as vectors.
  struct Call {
    int neighbour;
    int64_t time;
    bool wasOnline;
    bool operator==(const Call&) const = default;
  };
  // The order of these members counts. Run and log are there before the server is constructed and
  // outlive it, so its first log lines are caught too, and realm can refer into a server that
  // already exists.
  engine::Run run;
  engine::LogCapture log;
  Server server;
  Realm& realm = server.realm;
  std::vector<Call> calls;
};

int Count(const Island& island, int unit) {
  return int(std::ranges::count(island.buildings, unit, [](const auto& entry) { return entry.second.unit; }));
}

int RipeFields(Player& player) {
  int ripe = 0;
  // The product is looked up for fields alone, as && stops at other buildings. A field adds 1 at
  // most, since the condition is a bool.
  for (const auto& [id, building] : player.Get<Island>().buildings)
    ripe += building.unit == game::kPlowland && EditProduct(player, id).Has(game::SlotStatus::Complete);
  return ripe;
}

// Moves each new thing to where it already stands: the server refuses that when a player couldn't have put it
// there.
void ExpectLawful(Server& server, Player& player) {
  ws::MultiOperateUnitReq request;
  // An island fresh from its owner's id shows where the ids of the start end; whatever has a
  // higher id was added later. The player's island is copied, so the moves performed below can't
  // disturb the loop over it.
  const Island start(Owner{player.id}), island = player.Get<Island>();
  for (const auto& [id, building] : island.buildings) {
    const auto& finds = engine::Run::Get<Content>().buildings.buildingDetailV2.resourceBuildings;
    // Passes over what stood there from the start and over the finds, which the player didn't
    // build.
    if (id <= start.lastId || game::FindRow(finds, &game::ResourceBuilding::buildingId, building.unit))
      continue;
    // Without this the request would grow with each round and move the earlier buildings again,
    // and a refusal would no longer point at one building.
    request.Clear();
    *request.add_operatelist() = ws::OperateUnitList(
        {.id = uint64_t(id), .gridpos = game::GridUtil::GetPosStr(building.cell), .optype = 2});
    server.game.Perform(player, "resource.unit.multi.operate", request);
    // A failed ASSERT leaves this helper alone; the test that called it goes on.
    for (const engine::IVec3 cell : Cells(building)) ASSERT_FALSE(TileAt(island.floors, cell)) << "on a path";
  }
}

TEST(NeighboursTest, NoTwoLookAlike) {
  const Village village;
  std::set<std::vector<uint8_t>> faces;
  for (const Neighbour& one : AllNeighbours()) {
    // The drawn pixels are compared rather than the sprites' names, so two names for the same
    // picture would be noticed.
    const std::string face = game::ItemArt::GetAvatarSprite(std::to_string(one.face));
    EXPECT_TRUE(faces.insert(game::DrawIcon(face).image.pixels).second) << one.name;
  }
}

TEST(NeighboursTest, EachHasAnIslandOfTheirOwnWithAStallAndRipeCrops) {
  Village village;
  std::set<std::string> names;
  // Holds whole floor maps: the insert fails when two islands have exactly the same paths.
  std::set<std::map<int, int>> paths;
  for (const Neighbour& neighbour : AllNeighbours()) {
    SCOPED_TRACE(neighbour.name);
    Player& player = village.realm.GetPlayer(neighbour.id);
    const Island& island = player.Get<Island>();
    EXPECT_EQ(GetPerson(village.realm, neighbour.id).level, neighbour.level);
    EXPECT_EQ(Count(island, game::kTradingPost), 1);
    EXPECT_GE(RipeFields(player), 3);
    EXPECT_TRUE(names.insert(neighbour.name).second);
    EXPECT_TRUE(paths.insert(island.floors).second);
  }
  // The names were just shown to be distinct, so this also says that there are at least 30
  // neighbours.
  EXPECT_GE(names.size(), 30u);
  EXPECT_FALSE(village.log.Has("gives up"));
}

TEST(NeighboursTest, AGrownIslandHasEveryBuildingOfItsLevelInALawfulPlace) {
  Village village;
  const Content& content = engine::Run::Get<Content>();
  // A low level, one in the middle and the highest that a neighbour has, so the test follows when
  // the neighbours grow.
  for (const int level : {2, 11, std::ranges::max(AllNeighbours(), {}, &Neighbour::level).level}) {
    SCOPED_TRACE(level);
    SecondPlayer anna(village.server, level);
    EXPECT_EQ(CountItem(anna.player, game::kLevelKey), level);
    for (const game::LevelConfData& row : content.levels.growConfig.levelConfig) {
      for (const int unit : row.unlockBuilds) {
        // Decorations are left out: a level may offer them without a grown island having to show
        // them.
        if (row.level > level ||
            content.buildings.GetOrDefault(unit)->buildingType == game::BuildingType::Garnish)
          continue;
        EXPECT_GT(Count(anna.player.Get<Island>(), unit), 0) << unit;
      }
    }
    village.realm.Do([&] { ExpectLawful(village.server, anna.player); });
  }
}

TEST(NeighboursTest, TheirClansHaveManyMembersOfDifferentLevelsAndNobodyMovesInForThem) {
  Village village;
  // Takes the clans to be numbered from 1 without gaps, up to the highest that a neighbour names.
  // A missing number ends the test at value().
  for (int id = 1; id <= std::ranges::max(AllNeighbours(), {}, &Neighbour::clan).clan; ++id) {
    SCOPED_TRACE(id);
    const std::vector<int> members = FindGroup(village.realm, id).value().MemberIds();
    EXPECT_GE(members.size(), 14u);
    EXPECT_LE(members.size(), 30u);
    std::set<int> levels;
    for (const int member : members) {
      const Person person = GetPerson(village.realm, member);
      EXPECT_EQ(person.clan, id);
      levels.insert(person.level);
    }
    EXPECT_GE(levels.size(), 8u);
  }
  // Groups and persons were looked up above, yet no player may have been created for it.
  EXPECT_TRUE(village.realm.PlayerIds().empty());
}

TEST(NeighboursTest, TheyMoveInWhenFirstAskedForAndAlwaysAlike) {
  const auto islandOf = [](Realm& realm, int id) {
    return engine::ToJson(realm.GetPlayer(id).Get<Island>());
  };
  Village village;
  const int id = AllNeighbours()[1].id;
  EXPECT_GE(WhoIsAround(village.realm).size(), 30u);
  EXPECT_TRUE(village.realm.PlayerIds().empty());

  std::string first;
  // The throw makes Do take back what was done inside, the moving in included. The text survives,
  // being a local of the test.
  EXPECT_THROW(village.realm.Do([&] {
    first = islandOf(village.realm, id);
    throw Refusal{1};
  }),
               Refusal);
  EXPECT_FALSE(village.realm.HasPlayer(id));
  // Somebody else moves in between, so the same island again shows that it depends neither on the
  // order of arrival nor on the attempt that was undone.
  village.realm.GetPlayer(AllNeighbours()[2].id);
  EXPECT_EQ(islandOf(village.realm, id), first);
}

TEST(NeighboursTest, TheyHarvestAndSowAgainAndARefusedChoreHarmsNobody) {
  Village village;
  int rounds = 0;
  AddChore(village.server.game, {"beg", kDay, [&](Player& neighbour, engine::Random&) {
                                   // Counted in a local of the test, so the refusal below can't
                                   // undo it.
                                   ++rounds;
                                   // Asks for the same neighbour in the middle of their own chore;
                                   // the count of one round further down shows that this doesn't
                                   // start the chores again.
                                   neighbour.realm.GetPlayer(neighbour.id);
                                   throw Refusal{1, "no"};
                                 }});
  const int id = AllNeighbours()[5].id;
  const auto experience = [&] { return CountItem(village.realm.GetPlayer(id), game::kExpKey); };
  const int before = experience();
  // A second look at the same moment finds no more work to do.
  EXPECT_EQ(experience(), before);
  EXPECT_EQ(rounds, 1);

  // A year in one jump makes for one more round at the next look, not 365, hence the 2 below.
  village.Pass(365 * kDay, 365 * kDay);
  EXPECT_GT(experience(), before);
  EXPECT_GE(RipeFields(village.realm.GetPlayer(id)), 3);
  EXPECT_EQ(rounds, 2);
}

TEST(NeighboursTest, MostAreOfflineButSomebodyIsAlwaysThere) {
  Village village;
  for (int hour = 0; hour < 24; ++hour, village.Pass(kHour, kHour)) {
    const auto online = std::ranges::count_if(WhoIsAround(village.realm), &Person::isOnline);
    EXPECT_TRUE(online >= 1 && online <= 8) << online << " at " << hour;
  }
}

TEST(NeighboursTest, FriendsHearWhoIsThereAlsoOfAServerThatSkipsSeconds) {
  Village village;
  QuietenNeighbours(village.realm);
  SecondPlayer anna(village.server);
  village.realm.Do([&] {
    for (int i = 0; i < 10; ++i) Befriend(village.realm, anna.id, AllNeighbours()[size_t(i)].id);
  });
  // Ends where (Now() + anna.id) % 60 is 30. From a remainder of 50 it passes 10 + 30 = 40
  // seconds. The steps of 120 seconds below keep that remainder, so no later update falls on a
  // full minute of this count.
  village.Pass(int(60 - (Now() + anna.id) % 60) + 30, 1);
  std::map<std::string, bool> heard;
  int changes = 0;
  for (int minute = 0; minute < 24 * 60; minute += 2, village.Pass(120, 120)) {
    for (const auto& tips : anna.social.Pushes<sdk::TipsComm>("user.status.notification")) {
      sdk::UserWatchlistTips detail;
      ASSERT_TRUE(detail.ParseFromString(tips.detail()));
      for (const auto& state : detail.userwatchlist()) {
        // Compares with what was last heard before overwriting it. A friend not heard of yet
        // counts as offline, as the map starts them at false.
        changes += heard[state.userid()] != bool(state.onlinestatus());
        heard[state.userid()] = state.onlinestatus();
      }
    }
    // Otherwise the next round would read the old news again and count changes that didn't happen.
    anna.social.Pushes().clear();
    for (const int id : FriendsOf(village.realm, anna.id))
      ASSERT_EQ(heard[std::to_string(id)], GetPerson(village.realm, id).isOnline) << id << " at " << minute;
  }
  EXPECT_GE(changes, 10) << "each comes once a day";
}

TEST(NeighboursTest, WhoDoesSomethingForAPlayerIsThere) {
  using Deed = void (*)(Player& player, int neighbour);
  const std::pair<const char*, Deed> deeds[] = {
      {"asks", [](Player& player, int neighbour) { Approach(player.realm, neighbour, player.id); }},
      {"visits",
       [](Player& player, int neighbour) {
         Notify(player, neighbour, game::SocialNotifyType::VisitFarm, {}, Now());
       }},
      {"answers",
       [](Player& player, int neighbour) { PostToUser(player.realm, neighbour, player.id, "Hello!"); }}};
  for (const auto& [name, deed] : deeds) {
    SCOPED_TRACE(name);
    // A new village for each deed, so that nobody is there because of the one before.
    Village village;
    SecondPlayer anna(village.server);
    // Somebody not seen for over three hours, so being online afterwards must come from the deed.
    const auto away = std::ranges::find_if(AllNeighbours(), [&](const Neighbour& neighbour) {
      return GetPerson(village.realm, neighbour.id).seen < Now() - 3 * kHour;
    });
    ASSERT_NE(away, AllNeighbours().end());
    const int64_t time = Now();
    village.realm.Do([&] { deed(anna.player, away->id); });
    EXPECT_TRUE(GetPerson(village.realm, away->id).isOnline);
    village.Pass(kHour, kHour);
    village.realm.World().Reread();  // as after a restart
    // Still the time of the deed, though an hour has gone by since.
    EXPECT_EQ(GetPerson(village.realm, away->id).seen, time);
  }
}

TEST(NeighboursTest, WhoLeavesANoteIsInTheNewsOfThatDay) {
  Village village;
  SecondPlayer anna(village.server, 8);
  village.Pass(3 * kDay, kHour);
  // A note has to match both parts: a visit by the same neighbour on another day doesn't count.
  std::set<std::pair<std::string, int>> visits;  // who, and on which day
  for (const auto& [id, news] : anna.player.RowsOf<ws::SocialNotifyInfo>().Read())
    if (news.notifytype() == int(game::SocialNotifyType::VisitFarm))
      visits.emplace(news.fromuser().userid(), kDays.At(news.createtime()));
  const auto notes = anna.player.RowsOf<ws::MsgInfo>().Read();
  // Without notes the loop below would check nothing and pass.
  EXPECT_GE(notes.size(), 3u);
  for (const auto& [id, note] : notes)
    EXPECT_TRUE(visits.contains({note.sender().userid(), kDays.At(note.createtime())})) << note.content();
}

TEST(NeighboursTest, TheySpeakTheListenersLanguage) {
  Village village;
  SecondPlayer english(village.server), chinese(village.server);
  chinese.Enter("zh");
  engine::Random dice = Dice("test", 1);
  for (const Neighbour& neighbour : AllNeighbours()) {
    for (const Occasion occasion : {Occasion::Greeting, Occasion::Chat, Occasion::Thanks}) {
      // The cast matters, as isupper isn't defined for negative chars. An empty line fails too,
      // since at(0) throws.
      EXPECT_TRUE(std::isupper(uint8_t(neighbour.Say(occasion, english.player, dice).at(0))))
          << neighbour.name;
      // In UTF-8 the bytes of any character beyond ASCII are above 127, so the line can't begin
      // with a Latin letter.
      EXPECT_GT(uint8_t(neighbour.Say(occasion, chinese.player, dice).at(0)), 127) << neighbour.name;
    }
  }
}

TEST(NeighboursTest, NobodyRepeatsThemselvesWithinAWeekOrSaysWhatSomebodyElseDoes) {
  constexpr int kDaysOfAWeek = 7;
  Village village;
  SecondPlayer anna(village.server);
  engine::Random dice = Dice("test", 1);
  // One set for the whole week and for all neighbours, so a repetition by the same speaker and one
  // by another both fail the insert. The clock stands still meanwhile: a day is just another round
  // of asking.
  std::set<std::string> heard;
  for (int day = 0; day < kDaysOfAWeek; ++day)
    for (const Neighbour& neighbour : AllNeighbours())
      EXPECT_TRUE(heard.insert(neighbour.Say(Occasion::Chat, anna.player, dice)).second) << neighbour.name;
}

// Passed by everybody, also before the neighbours' own habits begin.
constexpr Gate kOpen = Gate::TaskModule;

TEST(NeighboursTest, AHabitBeginsBehindItsGateAndRepeatsInEveryRun) {
  const auto play = [] {
    Village village;
    village.Watch({.name = "wave", .every = kHour, .gate = Gate::TradingPost, .first = 60});
    SecondPlayer novice(village.server), anna(village.server, 2);
    village.Pass(60);
    // Two players are there but only one call has come, so the gate keeps the habit from one of
    // them.
    EXPECT_EQ(village.calls.size(), 1u);
    village.Pass(kDay, 60);
    // Hourly turns over a day give about 24; the margin leaves room for turns that don't come
    // exactly on the hour.
    EXPECT_NEAR(double(village.calls.size()), 24, 6);
    return village.calls;
  };
  const auto calls = play();
  EXPECT_EQ(play(), calls);
  std::set<int> callers;
  for (const auto& call : calls) callers.insert(call.neighbour);
  EXPECT_GT(callers.size(), 8u);
}

TEST(NeighboursTest, ManyHabitsMakeNoFloodAndABrokenOneStopsNoOther) {
  Village village;
  int failures = 0;
  AddHabit(village.server.game, {.name = "broken", .every = 1, .gate = kOpen, .act = [&](const Encounter&) {
                                   ++failures;
                                   throw std::logic_error("broken");
                                 }});
  for (const char* name : {"a", "b", "c"}) village.Watch({.name = name, .every = 5, .gate = kOpen});
  SecondPlayer anna(village.server);
  village.Pass(240);
  // Eight turns in 240 seconds are one in 30 for the four habits together, though the broken one
  // alone would be due 240 times. A turn that fails is used up as well.
  EXPECT_EQ(std::ssize(village.calls) + failures, 8);
  // So the broken habit gets three of the eight turns at most.
  EXPECT_GE(village.calls.size(), 5u);
}

TEST(NeighboursTest, AYearsAbsenceLeavesOnlyTheLastFewTurns) {
  Village village;
  // With missed = 3 the last three turns are made up for on return; the chat below asks for none
  // and adds nothing to the calls.
  village.Watch({.name = "gift", .every = kHour, .gate = kOpen, .missed = 3});
  village.Watch({.name = "chat", .every = kHour, .gate = kOpen});
  SecondPlayer anna(village.server);
  anna.Leave();
  village.Pass(365 * kDay, kDay);
  EXPECT_TRUE(village.calls.empty());

  anna.Enter();
  // Entering twice mustn't bring the missed turns twice.
  anna.Enter();
  village.Pass(1);
  ASSERT_EQ(village.calls.size(), 3u);
  EXPECT_TRUE(std::ranges::is_sorted(village.calls, {}, &Village::Call::time));
  // The calls carry the times at which they were due, not the time of return: three hourly turns
  // all lie within the last five hours.
  EXPECT_GT(village.calls.front().time, Now() - 5 * kHour);
  EXPECT_LT(village.calls.back().time, Now());
  // At the time of a missed turn she was away, and the habit is told so although she is back by
  // now.
  EXPECT_FALSE(village.calls.back().wasOnline);
}

}  // namespace
}  // namespace server
