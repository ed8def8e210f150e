/*
 * Covers two ways to read CSV text. CsvHelper turns a whole table into structs, matching columns
 * to fields by name, and answers with an error text that is empty on success. CsvFileReader goes
 * row by row through plain cells and reads back what CsvFileWriter wrote, but it is laxer with
 * quotes and stops at an empty line.
 */
#include <filesystem>
#include <sstream>

#include "engine/core/Run.h"
#include "game/base/csv/CsvHelper.h"
#include "game/base/csv/CsvStream.h"

using namespace game;

namespace {
enum class Size { Small, Large };
// The defaults differ from what empty cells give, so the tests can tell a cell that was read as 0
// from a column the table lacks: Id goes from 7 to 0, while kept stays 5.
struct Piece {
  int Id = 7;
  std::string Name;
  std::vector<int> ProductId;
  float ProduceCD = 1;
  bool Movable = false;
  Size size = Size::Small;
  std::vector<std::string> Tags;
  int kept = 5;
  FIELDS(Id, Name, ProductId, ProduceCD, Movable, size, Tags, kept)
};
}  // namespace

TEST(Csv, ReadsATable) {
  engine::Run run;
  const std::string table =
      "\uFEFF# chess table\n"
      "\"# note, with a comma\"\n"
      "\n"
      "Id, Name,ProductId,ProduceCD,Unknown,Movable,Size,Tags\n"
      "1,Seed,\"1,2,3\",1.5,x,TRUE,1,\"1\\,5,6\"\n"
      "# a later note\n"
      "\n"
      "+2,\"Big \"\"Tree\"\",\nold\",4,, , false ,,,one more\n"
      ",\"a\\,b\",\"1,1.5,\",-1e2,,,,\n";
  std::string windows;
  for (char c : table) windows += c == '\n' ? "\r\n" : std::string(1, c);
  for (const std::string& text : {table, windows}) {
    std::vector<Piece> pieces;
    ASSERT_EQ(CsvHelper::ReadContent(text, pieces), "");
    ASSERT_EQ(pieces.size(), 3);
    EXPECT_EQ(pieces[0].Id, 1);
    EXPECT_EQ(pieces[0].ProductId, (std::vector{1, 2, 3}));
    EXPECT_EQ(pieces[0].ProduceCD, 1.5f);
    EXPECT_TRUE(pieces[0].Movable);
    EXPECT_EQ(pieces[0].size, Size::Large);
    EXPECT_EQ(pieces[0].Tags, (std::vector<std::string>{"1,5", "6"}));
    EXPECT_EQ(pieces[0].kept, 5);
    EXPECT_EQ(pieces[1].Id, 2);
    EXPECT_EQ(pieces[1].Name, text == table ? "Big \"Tree\",\nold" : "Big \"Tree\",\r\nold");
    EXPECT_EQ(pieces[1].ProduceCD, 0);
    EXPECT_TRUE(pieces[1].Tags.empty());
    EXPECT_EQ(pieces[2].Id, 0);
    EXPECT_EQ(pieces[2].Name, "a,b");
    // In a list, an element that is no whole number becomes 0, and a trailing comma adds one more:
    // "1,1.5," gives 1, 0, 0.
    EXPECT_EQ(pieces[2].ProductId, (std::vector{1, 0, 0}));
    EXPECT_EQ(pieces[2].ProduceCD, -100);
  }
}

TEST(Csv, SaysWhatIsWrongAndWhere) {
  engine::Run run;
  const std::pair<const char*, const char*> cases[] = {
      {"", "csv:1: no row of column names"},
      {"#only notes\n", "csv:2: no row of column names"},
      {"Id,Name\n1,a\n\n2\n", "csv:4: 1 cells for 2 columns"},
      {"Id\n1.5", "csv:2: Id expects a whole number, not \"1.5\""},
      {"Id\n3000000000", "csv:2: Id expects a whole number, not \"3000000000\""},
      {"Movable\n1", "csv:2: Movable expects true or false, not \"1\""},
      {"Name\na\n\"b\nc", "csv:3: a quoted cell never closes"},
      {"Name\n\"", "csv:2: a quoted cell never closes"},
  };
  for (const auto& [text, error] : cases) {
    std::vector<Piece> pieces(1);
    EXPECT_EQ(CsvHelper::ReadContent(text, pieces), error);
    EXPECT_EQ(pieces.size(), 1) << "left as they were";
  }
  std::vector<Piece> pieces;
  EXPECT_EQ(CsvHelper::ReadFile("/no/such.csv", pieces), "/no/such.csv: can't be read");
}

TEST(Csv, RowsReadBackAsTheyWereWritten) {
  const std::string path = testing::TempDir() + "rows.csv";
  const std::vector<CsvRow> rows = {{"a", "b,c", "x\"y"}, {"", "second"}, {"\"", " d "}, {"last"}};
  // Each row gets its own writer, which is gone at the end of the statement. The first starts the
  // file afresh, the later ones append.
  for (size_t i = 0; i < rows.size(); ++i) CsvFileWriter(path, i > 0).WriteRow(rows[i]);
  CsvFileReader reader(path);
  // Filled beforehand, so cells that ReadRow failed to clear would show up behind the shorter
  // rows.
  CsvRow row = {"left", "over", "from", "before"};
  for (const CsvRow& expected : rows) {
    ASSERT_TRUE(reader.ReadRow(row));
    EXPECT_EQ(row, expected);
  }
  EXPECT_FALSE(reader.ReadRow(row));

  std::ofstream(path) << "\uFEFFmarked";
  ASSERT_TRUE(CsvFileReader(path).ReadRow(row));
  EXPECT_EQ(row, CsvRow{"marked"});
  std::filesystem::remove(path);
  EXPECT_THROW(CsvFileReader{path}, std::runtime_error);
}

TEST(CsvStream, ReadsOddLinesUntilAnEmptyOne) {
  std::istringstream text("a,b,\r\n\"ab\"x,c\n\"never, closed\n\nunread");
  CsvFileReader reader(text);
  std::vector<CsvRow> rows;
  for (CsvRow row; reader.ReadRow(row);) rows.push_back(row);
  // The trailing comma adds no cell, text after a closing quote is dropped, and an open quote ends
  // with its line.
  EXPECT_EQ(rows, (std::vector<CsvRow>{{"a", "b"}, {"ab", "c"}, {"never, closed"}}));
}

namespace game {
enum class Weight { Small, Large };
}

namespace {
struct Marked {
  Weight size = Weight::Small;
  char mark = ' ';
  // Sign is a second name for mark, so the column Sign fills it.
  FIELDS(size, mark, engine::Named("Sign", mark))
};
}  // namespace

TEST(CsvConverters, ReadNamesAndCharacters) {
  engine::Run run;
  const CsvHelper::Converters converters{{"size", CsvHelper::Member<Weight>}, {"Sign", CsvHelper::Character}};
  std::vector<Marked> rows;
  ASSERT_EQ(CsvHelper::ReadContent("#above\nsize,Sign\n#below\nLARGE,x\n0,y", rows, "csv", '#', converters),
            "");
  EXPECT_TRUE(rows.at(0).size == Weight::Large && rows[0].mark == 'x' && rows.at(1).size == Weight::Small);
  // Just the notes above the column names are kept; #below is not.
  EXPECT_EQ(CsvHelper::LastFileTitleNote(), std::vector<std::string>{"#above"});
  EXPECT_NE(CsvHelper::ReadContent("size,Sign\nhuge,x", rows, "csv", '#', converters), "");
  EXPECT_NE(CsvHelper::ReadContent("size,Sign\nsmall,xy", rows, "csv", '#', converters), "");
}
