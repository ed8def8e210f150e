/*
 * Reads JSON into plain structs and writes it back, with Config holding one field of nearly every
 * supported kind. FIELDS names the members that take part, and FromJson returns an empty text on
 * success or else a message with file, line and cause. The tests go from a full document over
 * defaults and key matching to broken texts, and end with the exact form of what is written.
 */
#include "engine/core/Json.h"

#include "engine/core/JsonValue.h"

using namespace engine;

namespace {

enum class Mode : uint8_t { Off, On };

struct Price {
  int id = 0;
  int num = 1;
  FIELDS(id, num)
};

// Several defaults differ from zero, so that a field that kept its default can be told from one
// that was cleared. ID and Id differ only in case, which the test of key matching needs.
struct Config {
  int level = 3;
  int8_t small = 0;
  uint64_t large = 0;
  float speed = 0;
  double exact = 0;
  bool open = true;
  std::string name = "none";
  Mode mode = Mode::Off;
  std::vector<Price> costs = {{1, 1}};
  std::array<int, 2> pair{};
  std::map<int, Price> byId;
  std::unordered_map<std::string, int> byName;
  // A list of pairs is read from an object like a map is, but keeps the order of the text.
  std::vector<std::pair<Mode, int>> ordered;
  std::optional<Price> extra;
  // The pointer lets Config contain itself; it stays null unless the text has the key.
  std::unique_ptr<Config> next;
  Vec3 size{};
  JsonValue any;
  int ID = 0;
  int Id = 0;
  FIELDS(level, small, large, speed, exact, open, name, mode, costs, pair, byId, byName, ordered, extra, next,
         size, any, ID, Id)
};

}  // namespace

TEST(Json, FillsEveryKindOfField) {
  Config config;
  ASSERT_EQ(FromJson(R"({
    "level": 7, "small": -128, "large": 18446744073709551615, "speed": 2, "exact": 1e-3, "open": false,
    "name": "b\u00e4r \"x\"", "mode": 1, "costs": [{"id": 5}, null, {"num": 9, "new": {"deep": [1, {}]}}],
    "pair": [1, 2, 3], "byId": {"-4": {"id": 4}}, "byName": {"a": 1}, "ordered": {"1": 10, "0": 20},
    "extra": {}, "next": {"next": {"level": 9}}, "size": {"x": 1, "y": 2.5, "z": 3},
    "any": {"b": [1, 2.5, "t", null], "a": true}
  })",
                     config),
            "");
  EXPECT_EQ(config.small, -128);
  EXPECT_EQ(config.large, UINT64_MAX);
  EXPECT_EQ(config.speed, 2);
  EXPECT_FALSE(config.open);
  EXPECT_EQ(config.name, "b\u00e4r \"x\"");
  EXPECT_EQ(config.mode, Mode::On);
  // The list from the text replaces the default entry, and its null counts as an element, which
  // makes three.
  ASSERT_EQ(config.costs.size(), 3u);
  // The text gives only the id of this entry, so num keeps the default of Price.
  EXPECT_EQ(config.costs[0].num, 1);
  EXPECT_EQ(config.costs[2].num, 9);
  // The text has three numbers for an array of two; the third is dropped without an error.
  EXPECT_EQ(config.pair[1], 2);
  EXPECT_EQ(config.byId[-4].id, 4);
  // Key 1 comes before key 0, as in the text; a sorted container would turn them round.
  EXPECT_EQ(config.ordered, (std::vector<std::pair<Mode, int>>{{Mode::On, 10}, {Mode::Off, 20}}));
  // An empty object is enough to create the optional value, while a missing key or null leaves it
  // empty.
  EXPECT_TRUE(config.extra);
  EXPECT_EQ(config.next->next->level, 9);
  EXPECT_EQ(config.size, Vec3(1, 2.5, 3));
  EXPECT_EQ(config.any["b"][1].Number(), 2.5);
  EXPECT_EQ(config.any.Members()[1].first, "a");

  // What is written reads back the same.
  Config again;
  const std::string text = ToJson(config, true);
  ASSERT_EQ(FromJson(text, again), "");
  // Comparing the two texts covers all that ToJson writes, also the fields that have no check of
  // their own above.
  EXPECT_EQ(ToJson(again, true), text);
}

TEST(Json, KeysMatchExactlyFirstThenInAnyCaseAndNullsKeepDefaults) {
  Config config;
  // "Id" must reach Id although ID is spelled alike but for case; "LEVEL" has no exact match and
  // so falls back to level.
  ASSERT_EQ(FromJson(R"({"Id": 1, "ID": 2, "LEVEL": 4, "name": null, "costs": null, "extra": null})", config),
            "");
  EXPECT_EQ(config.Id, 1);
  EXPECT_EQ(config.ID, 2);
  EXPECT_EQ(config.level, 4);
  EXPECT_EQ(config.name, "none");
  // Null leaves the one default entry in place, where an empty list would have removed it.
  EXPECT_EQ(config.costs.size(), 1u);
  EXPECT_FALSE(config.extra);
}

TEST(Json, NamesFileLineAndCauseOfABrokenTextAndGivesNothing) {
  const struct {
    const char *text, *error;
  } cases[] = {
      {"{\n\"level\": 5,\n\"name\": 7\n}", "f.json:3: 'name' expects a text, not 7"},
      {"{\"level\": \"5\"}", "f.json:1: 'level' expects a whole number, not \"5\""},
      {"{\"level\": 2.5}", "f.json:1: 'level' expects a whole number, not 2.5"},
      {"{\"level\": 3000000000}", "f.json:1: 3000000000 is out of the range of 'level'"},
      {"{\"small\": -129}", "f.json:1: -129 is out of the range of 'small'"},
      {"{\"large\": -1}", "f.json:1: -1 is out of the range of 'large'"},
      {"{\"costs\": [{},\n {\"num\": []}]}", "f.json:2: 'num' expects a whole number, not a list"},
      {"{\"byId\": {\"x\": {}}}", "f.json:1: the key \"x\" is no number"},
      {"[]", "f.json:1: the document expects an object, not a list"},
  };
  for (const auto& [text, error] : cases) {
    Config config;
    // The first text has a valid level of 5 before its error. Finding 42 afterwards proves that a
    // failed read changes nothing, not even the fields before the error.
    config.level = 42;
    EXPECT_EQ(FromJson(text, config, "f.json"), error);
    EXPECT_EQ(config.level, 42);
  }
  Config config;
  for (const char* text : {"", "{", "{\"level\": 5", "{}\n x", "{\"name\": \"\xff\"}", "{\"any\": nul}"})
    EXPECT_THAT(FromJson(text, config, "f.json"), testing::MatchesRegex("f.json:[12]: .+")) << text;
  // The line is that of the fault, here the third, and not that of the object's start.
  EXPECT_EQ(FromJson("{\n\n\"level\": }", config, "f.json").substr(0, 9), "f.json:3:");

  JsonValue deep;
  // Reading one level per bracket must stop at a limit, since 100,000 nested calls could exhaust
  // the stack.
  EXPECT_EQ(FromJson(std::string(100000, '['), deep, "f.json"), "f.json:1: nested too deeply");
}

TEST(Json, WritesCompactAndPrettyTexts) {
  struct {
    float third = 0.1f;
    double none = std::nan("");
  } numbers;
  // The shortest text that gives the same float is written; by way of a double it would be
  // 0.10000000149011612.
  EXPECT_EQ(ToJson(numbers.third), "0.1");
  // JSON has no notation for NaN.
  EXPECT_EQ(ToJson(numbers.none), "null");
  // Control characters are escaped, and the byte 0xff, which is never valid in UTF-8, becomes the
  // replacement character U+FFFD.
  EXPECT_EQ(ToJson(std::string("a\"\\\n\x01\xff")), R"("a\"\\\n\u0001)"
                                                    "\xef\xbf\xbd\"");
  EXPECT_EQ(ToJson(std::vector<Price>{{1, 2}, {}}), R"([{"id":1,"num":2},{"id":0,"num":1}])");
  EXPECT_EQ(ToJson(std::map<int, std::vector<int>>{{-1, {}}, {2, {3}}}, true),
            "{\n  \"-1\": [],\n  \"2\": [\n    3\n  ]\n}");
  JsonValue value;
  value.Set("a", 1);
  value.Set("b", JsonValue::List{1.5, "x", {}});
  // Setting a key again replaces its value in place, so "a" is still written first.
  value.Set("a", 2);
  EXPECT_EQ(ToJson(value), R"({"a":2,"b":[1.5,"x",null]})");
}
