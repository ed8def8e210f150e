/*
 * Writes records to tables, in memory or in a file, and reads them back through queries. The
 * fields that a record lists become its columns, and a query is put together by calls in a chain
 * before All, Count or Delete carries it out. Most tests start with a database of their own; the
 * last one opens one file several times, so the first handle has to be closed before the others
 * come.
 */
#include <gmock/gmock.h>

#include "engine/core/DbTable.h"
#include "engine/core/Files.h"
#include "engine/core/Run.h"

using namespace engine;
using testing::ElementsAre;

namespace {

enum class Mood : int8_t { Cross = -1, Glad = 1 };

struct Letter {
  std::string id;
  int sender = 0;
  int64_t time = 0;
  std::string text;
  bool read = false;
  Mood mood = Mood::Glad;
  float weight = 1.5f;
  uint32_t stamp = 0;
  // The column is called order, a keyword of SQL, so it works only if names are quoted.
  FIELDS(id, sender, time, Named("order", text), read, mood, weight, stamp)
  bool operator==(const Letter&) const = default;
};

std::string Ids(const DbQuery<Letter>& query) {
  std::string ids;
  for (const Letter& letter : query.All()) ids += letter.id;
  return ids;
}

TEST(Database, RowsComeBackAsTheyWereWritten) {
  Database database;
  DbTable<Letter> letters(database);
  // The length is given because the text holds a zero byte, at which a plain literal would end.
  const std::string text("'); DROP TABLE Letter;--\0\xff", 26);
  // The stamp is above 2,147,483,647, so it would not survive in 32 bits with a sign.
  Letter letter{"it's", -7, 1'700'000'000'000, text, true, Mood::Cross, 0.25f, 4'000'000'000};
  letters.Insert(letter);
  EXPECT_EQ(letters.Get({"it's"}), letter);
  EXPECT_EQ(letters.Where(&Letter::mood, Mood::Cross).Where(&Letter::text, text).Count(), 1);
  EXPECT_EQ(letters.Get({"other"}), std::nullopt);

  EXPECT_THROW(letters.Insert(letter), DatabaseError);
  letter.text = "";
  EXPECT_TRUE(letters.Update(letter));
  EXPECT_FALSE(letters.Update({"other"}));
  EXPECT_THAT(letters.All(), ElementsAre(letter));
  letter.sender = 8;
  letters.Put(letter);
  EXPECT_THAT(letters.All(), ElementsAre(letter));
}

TEST(Database, QueriesChooseOrderAndDelete) {
  Database database;
  DbTable<Letter> letters(database);
  for (const Letter& letter : {Letter{"d", 1, 30}, {"b", 2, 10}, {"c", 1, 20}, {"a", 3, 20}})
    letters.Insert(letter);

  EXPECT_EQ(Ids(letters.OrderBy(&Letter::time)), "bcad");
  // Time puts d first and b last, and the id settles the tie of a and c. The second Take can't
  // widen the first.
  EXPECT_EQ(Ids(letters.OrderByDescending(&Letter::time).OrderBy(&Letter::id).Take(3).Take(9)), "dac");
  EXPECT_EQ(Ids(letters.WhereIn(&Letter::sender, {1, 3}).Where(&Letter::time, 20)), "ca");
  EXPECT_EQ(Ids(letters.WhereIn(&Letter::sender, {})), "");
  EXPECT_EQ(letters.Take(2).Count(), 2);
  // Sender 1 has c at 20 and d at 30, so the limit leaves d alone.
  EXPECT_EQ(letters.Where(&Letter::sender, 1).OrderBy(&Letter::time).Take(1).Delete(), 1);
  EXPECT_EQ(Ids(letters), "dba");
}

TEST(Database, AFailedTransactionLeavesNothing) {
  Database database;
  DbTable<Letter> letters(database);
  const auto twice = [&] {
    letters.Insert({"b"});
    letters.Insert({"b"});
  };
  EXPECT_THROW(database.Transaction(twice), DatabaseError);
  // The inner failure is caught within the outer transaction, which undoes both b and still keeps
  // a.
  database.Transaction([&] {
    letters.Insert({"a"});
    EXPECT_THROW(database.Transaction(twice), DatabaseError);
  });
  EXPECT_EQ(Ids(letters), "a");
}

// An earlier shape of the same table: one column that Letter lacks, and Sender written with a
// capital.
struct OldLetter {
  std::string id, gone;
  int sender = 0;
  FIELDS(id, gone, Named("Sender", sender))
};

TEST(Database, AFileOpensOnlyWithItsPassphraseAndGrowsWithItsRecords) {
  engine::Run run;
  const std::string file = Files::DataFolder() + "/mail/letters";
  {
    Database database(file, "open sesame");
    EXPECT_FALSE(database.HasTable("Letter"));
    DbTable<OldLetter>(database, "Letter").Insert({"secret", "x", 5});
  }
  EXPECT_THAT(Files::Read(file).value(), testing::Not(testing::HasSubstr("secret")));
  EXPECT_THROW(Database(file, "open barley"), DatabaseError);
  EXPECT_THROW(Database(file, ""), DatabaseError);

  Database database(file, "open sesame");
  EXPECT_TRUE(database.HasTable("Letter"));
  DbTable<Letter> letters(database);
  letters.Insert({.id = "new", .weight = 3});
  // The old row keeps its sender, 5, and has the defaults of Letter in the columns that it never
  // had.
  EXPECT_THAT(letters.All(), ElementsAre(Letter{"secret", 5}, Letter{.id = "new", .weight = 3}));
}

}  // namespace
