// Several players on one server: who they are, when they come and go, and what is kept of them.
#include "engine/core/Clock.h"
#include "engine/core/Database.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/ProductRecords.h"
#include "server/Directory.h"
#include "server/features/Items.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"

namespace server {
namespace {

using testing::ElementsAre;

// Sample data, kept both as rows of a list and as a single record of a player. The two don't mix,
// though they share the type.
struct Note {
  std::string text;
  FIELDS(text)
};
// It is kept with the player, so that the callback for leaving can count without anything outside
// the realm.
struct Farewells {
  int count = 0;
  FIELDS(count)
};

// One server in memory of the test, with a clock that moves only when told to. Tests change the
// realm directly or through Do, and call Pass to let the server notice what time has brought.
class RealmTest : public testing::Test {
 protected:
  // The body runs after the members are made, so the server already exists when the clock is set.
  RealmTest() { run_.Get<engine::Clock>().SetUtc(1'700'000'000); }
  // There is one Update for the whole span, however long. What should happen in two updates takes
  // two calls.
  void Pass(double seconds) {
    run_.Get<engine::Clock>().Sleep(seconds);
    server_.Update();
  }
  static std::vector<int64_t> Keys(const Table<Note>& rows, Stretch stretch = {}) {
    std::vector<int64_t> keys;
    for (const auto& [key, note] : rows.Read(stretch)) keys.push_back(key);
    return keys;
  }

  // The run has to come first: members are made in this order and destroyed in reverse, so the
  // clock outlives the server.
  engine::Run run_;
  engine::LogCapture log_;
  Server server_;
  Realm& realm_ = server_.realm;
};

TEST_F(RealmTest, RowsComeInPagesAndApartFromOtherLists) {
  Table<Note> notes = realm_.World().RowsOf<Note>("a");
  for (const int key : {10, 2, 33, 9}) notes.Put(key, {"first"});
  notes.Put(9, {"second"});
  // The same type under another name, and on the next line the same name with another owner:
  // neither may show up among the notes.
  realm_.World().RowsOf<Note>("b").Put(5, {});
  realm_.AddPlayer(7).RowsOf<Note>("a").Put(6, {});

  // Keys are ordered as numbers. As text, 10 would come before 2.
  EXPECT_THAT(Keys(notes), ElementsAre(2, 9, 10, 33));
  EXPECT_THAT(Keys(notes, {.from = 9, .limit = 2}), ElementsAre(9, 10));
  // Both ends belong to the stretch. Backwards from 10 the keys are 10, 9 and 2, and the limit
  // leaves the first two.
  EXPECT_THAT(Keys(notes, {.to = 10, .limit = 2, .backwards = true}), ElementsAre(10, 9));
  EXPECT_THAT(Keys(notes, {.limit = -1}), ElementsAre()) << "a limit may come from a request";
  EXPECT_EQ(notes.Find(9)->text, "second");
  EXPECT_EQ(notes.Last(), 33);
  notes.EraseUpTo(9);
  EXPECT_THAT(Keys(notes), ElementsAre(10, 33));
  notes.Clear();
  EXPECT_EQ(notes.Count(), 0);
  EXPECT_EQ(realm_.World().RowsOf<Note>("b").Count(), 1);
}

TEST_F(RealmTest, ARefusalTakesBackRowsNewPlayersAndRemovals) {
  Player& player = realm_.AddPlayer(7);
  realm_.Do([&] {
    player.RowsOf<Note>().Put(1, {"kept"});
    player.Edit<Note>().text = "kept";
  });
  const auto refused = [&] {
    // This inner Do ends well, but its changes belong to the outer one and are taken back with it.
    realm_.Do([&] { realm_.AddPlayer(8).Edit<Note>().text = "lost"; });
    realm_.RemovePlayer(player);
    EXPECT_EQ(player.RowsOf<Note>().Count(), 0);
    EXPECT_EQ(player.Get<Note>().text, "");
    player.RowsOf<Note>().Put(2, {"lost"});
    throw Refusal{1};
  };
  EXPECT_THROW(realm_.Do(refused), Refusal);

  EXPECT_THAT(realm_.PlayerIds(), ElementsAre(7));
  // The row with key 1 is back after the removal, and key 2, written after it, is gone. The
  // reference to the player still serves.
  EXPECT_THAT(Keys(player.RowsOf<Note>()), ElementsAre(1));
  EXPECT_EQ(player.Get<Note>().text, "kept");
  // Had anything of the refused player 8 been left, the new one would start with its text.
  EXPECT_EQ(realm_.AddPlayer(8).Get<Note>().text, "");
}

TEST_F(RealmTest, ThereIsAnEndToWhatOnePlayerMakesTheServerKeep) {
  const TempFolder folder;
  const std::string file = std::string(folder) + "/server.db", page(1 << 20, 'x');
  // The table must be there before the realm opens the file, so that the realm has to cope with
  // this form of it.
  engine::Database(file).Execute(
      "CREATE TABLE lists (owner, name, key, value, PRIMARY KEY (owner, name, key))");  // by an older version
  Realm realm(file);
  const auto write = [&](int who, int page, const std::string& text) {
    realm.Do([&] {
      // Each write is charged to one player, who may have 20 MiB kept. A page is 1 MiB.
      realm.ChargeTo(who, 20 << 20);
      realm.World().RowsOf<Note>().Put(page, {text});
    });
  };
  int pages = 0;
  // The counter moves on only after a write that succeeded, so it tells how many pages fitted.
  const auto writeOn = [&] {
    while (pages < 100) write(7, pages, page), ++pages;
  };
  EXPECT_THROW(writeOn(), Refusal);
  EXPECT_GT(pages, 10);
  EXPECT_NO_THROW(write(8, 100, page)) << "others go on";
  EXPECT_NO_THROW(write(7, 0, "")) << "room can be made";
  EXPECT_NO_THROW(write(7, 101, page));
  // Player 8 empties a page that 7 had filled, and the room goes back to 7, who can write one more
  // page but not two.
  EXPECT_NO_THROW(write(8, 1, "")) << "it is the same whoever makes it";
  EXPECT_NO_THROW(write(7, 102, page));
  EXPECT_THROW(write(7, 103, page), Refusal);
  const auto visit = [&] {
    // The text is about a thousand times what player 9 may have kept, but it goes into the record
    // of a player made in the same step.
    realm.ChargeTo(9, 1000);
    realm.AddPlayer(10).Edit<Note>().text = page;
  };
  EXPECT_NO_THROW(realm.Do(visit)) << "a neighbour's island isn't kept for their first guest";
}

TEST_F(RealmTest, TheDirectoryKnowsPeopleAndNeighboursAndNobodyElse) {
  SecondPlayer anna(server_, 6);
  realm_.Do([&] { anna.player.Edit<Profile>().name = "Anna Maple"; });
  EXPECT_EQ(GetPerson(realm_, anna.id).level, 6);
  EXPECT_TRUE(GetPerson(realm_, anna.id).isOnline);

  const auto names = [&](const std::string& text) {
    std::vector<std::string> found;
    for (const Person& person : SearchPeople(realm_, text)) found.push_back(person.name);
    return found;
  };
  // Any part of a name will do, in upper or lower case, and neighbours are found along with
  // players.
  EXPECT_THAT(names("mAPLE"), ElementsAre("Granny Maple", "Anna Maple"));
  EXPECT_THAT(names(std::to_string(anna.id)), ElementsAre("Anna Maple"));
  EXPECT_THAT(names(""), ElementsAre());
  // The last of these is 2^32 + 100001: cut to 32 bits it would pass for the id 100001.
  for (const char* nobody : {"", "0", "-1", "99999", "100001x", "100002", "4295067297"}) {
    EXPECT_FALSE(FindPerson(realm_, PlayerId(nobody))) << nobody;
    EXPECT_THROW(realm_.GetPlayer(PlayerId(nobody)), Refusal) << nobody;
  }
  EXPECT_EQ(realm_.Players().size(), 1u) << "looking made somebody";

  Pass(300);
  anna.Leave();
  // The time of leaving is noted before 500 more seconds go by, so that seen can't be mistaken for
  // the present.
  const int64_t left = Now();
  Pass(500);
  EXPECT_FALSE(GetPerson(realm_, anna.id).isOnline);
  EXPECT_EQ(GetPerson(realm_, anna.id).seen, left);
}

TEST_F(RealmTest, FriendsFindEachOtherOnTheirFirstEvening) {
  SecondPlayer anna(server_);
  realm_.Do([&] { anna.player.Edit<Profile>().name = "Anna Maple"; });
  const auto isFound = [&] { return SearchPeople(realm_, "anna").size() == 1; };
  Pass(61);
  EXPECT_FALSE(isFound()) << "many only look in";
  // Time alone didn't make her known, but a level gained does.
  realm_.Do([&] { GiveItems(anna.player, {{game::kLevelKey, 1}}); });
  Pass(61);
  EXPECT_TRUE(isFound());
}

TEST_F(RealmTest, LeavingIsToldOnceAndNotOfWhoeverIsBackAlready) {
  server_.social.OnLeave([](Player& player) { ++player.Edit<Farewells>().count; });
  SecondPlayer anna(server_);
  // She enters again while still connected, so the end of the old connection must not count as
  // leaving.
  anna.Enter();
  Pass(1);
  EXPECT_EQ(anna.player.Get<Farewells>().count, 0);
  anna.social.HangUp();
  Pass(1);
  // A second update, in which the same farewell must not be told again.
  Pass(1);
  EXPECT_EQ(anna.player.Get<Farewells>().count, 1);
}

TEST_F(RealmTest, NoTwoIslandsShareTheIdOfAUnitOrAProduct) {
  // The sets are shared by both islands, so an id that comes twice fails, be it on one island or
  // across the two.
  std::set<int64_t> units, products;
  for (int i = 0; i < 2; ++i) {
    SecondPlayer player(server_);
    const auto state = player.game.Pushes<ws::GetUserAssetResp>("user.asset.get").at(0);
    for (const auto& unit : state.unitlist()) EXPECT_TRUE(units.insert(unit.id()).second);
    for (const auto& building : state.productlist()) {
      for (const auto& slot : game::UserProduct::FromMessage(building).output)
        EXPECT_TRUE(products.insert(slot.productId).second);
    }
  }
  // With nothing to compare, the checks above would pass unnoticed.
  EXPECT_FALSE(units.empty() || products.empty());
}

}  // namespace
}  // namespace server
