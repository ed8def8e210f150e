/*
 * Checks how numbers and texts are made ready for display. StringKit shortens and groups numbers,
 * measures and cuts texts by width and makes up names; TextKit handles spaces around links,
 * replacement patterns, Roman numbers and text that must fit a box. Most cases are tables of an
 * input and its exact result, while names and ellipses are checked by their properties.
 */
#include "game/base/kits/StringKit.h"

#include "engine/core/Run.h"
#include "game/base/kits/TextKit.h"

using namespace game;

TEST(StringKit, ShortensAndGroupsNumbers) {
  const struct {
    int64_t number;
    const char *brief, *grouped;
  } cases[] = {
      {0, "0", "0"},
      {999, "999", "999"},
      {9999, "9999", "9,999"},
      {10000, "10k", "10,000"},
      {12345, "12.3k", "12,345"},
      {99999, "99.9k", "99,999"},
      {999999, "999k", "999,999"},
      {1000000, "1M", "1,000,000"},
      {1234567, "1.23M", "1,234,567"},
      {99999999, "99.9M", "99,999,999"},
      {1234567890, "1230M", "1,234,567,890"},
      {-12345, "-12.3k", "-12,345"},
      {-123, "-123", "-123"},
      {INT64_MIN, "-9220000000000M", "-9,223,372,036,854,775,808"},
  };
  // The brief form keeps three digits and cuts without rounding: 99,999 gives 99.9k, not 100k. M
  // is the largest unit, so 1,234,567,890 becomes 1230M. INT64_MIN is among the cases because its
  // positive counterpart does not fit into int64_t.
  for (const auto& c : cases) {
    EXPECT_EQ(StringKit::NumberFormat(c.number), c.brief);
    EXPECT_EQ(StringKit::NumberStr(c.number), c.grouped);
  }
  EXPECT_EQ(StringKit::NumberHandleZero(0), "--");
  EXPECT_EQ(StringKit::NumberHandleZeroFormat(1500), "1,500");
}

TEST(StringKit, MeasuresAndCuts) {
  // A question mark counts as two: 1 + 2 + 1 = 4.
  EXPECT_EQ(StringKit::StrLength("a?b"), 4);
  EXPECT_EQ(StringKit::StrLength("né农😀"), 7);
  EXPECT_EQ(StringKit::StrLengthWithCJK("né?农😀"), 9);
  const struct {
    const char* text;
    int length;
    const char* kept;
  } cases[] = {
      {"abcdef", 4, "abcd"}, {"ab农场", 5, "ab农"}, {"农场", 4, "农场"}, {"农场", 1, ""}, {"a", -1, ""}};
  // A Chinese character takes two places and is kept whole or not at all. In "ab农场" with 5 places,
  // 1 + 1 + 2 = 4 fit, and the next character would need 6.
  for (const auto& c : cases) EXPECT_EQ(StringKit::RetainSpecifyLengthStr(c.text, c.length), c.kept);
  EXPECT_EQ(StringKit::RemoveEmoji("hen😀✂ 农é☀"), "hen 农é☀");
}

TEST(StringKit, NamesArePronounceable) {
  engine::Run run;
  for (int len : {0, 2, 5}) {
    const std::string name = StringKit::GenerateName(len);
    // The length asked for is no exact size: below 3 at least two letters come back, for 5 at
    // least six.
    EXPECT_GE(name.size(), len < 3 ? 2 : 6) << name;
    EXPECT_TRUE(std::isupper(name[0])) << name;
  }
}

TEST(TextKit, SpacesInLinksStayOrdinary) {
  EXPECT_EQ(TextKit::ReplaceHrefToNBSP("go to <a href=x>my farm</a> now"),
            "go\u00A0to\u00A0<a href=x>my farm</a>\u00A0now");
  // In a complete link even the no-break space of the tag turns ordinary. A link with an empty
  // href, or one never closed as below, is treated like plain text.
  EXPECT_EQ(TextKit::ReplaceHrefToNBSP("<a\u00A0href=x>a\nb c</a><a href=>a b</a>"),
            "<a href=x>a\nb c</a><a\u00A0href=>a\u00A0b</a>");
  EXPECT_EQ(TextKit::ReplaceHrefToNBSP("1 < 2 <a href=x>open end"),
            "1\u00A0<\u00A02\u00A0<a\u00A0href=x>open\u00A0end");
}

TEST(TextKit, ReplacesWordsAndWritesRomanNumbers) {
  EXPECT_EQ(TextKit::ReplaceText("Hen hen hen", "hen", "$0 egg", true, 0, 2), "Hen egg hen egg hen");
  // In the pattern $$ is a dollar sign, $& the match and $' the text after it, here "!". The
  // unknown $x and the last $ stay as they are, and the final "!" is the rest of the input.
  EXPECT_EQ(TextKit::ReplaceText("Äpfel!", "äPFEL", "$$1 $& $x$'$", true), "$1 Äpfel $x!$!");
  EXPECT_EQ(TextKit::ReplaceText("aaa", "a", "b", false, 1), "abb");
  EXPECT_EQ(TextKit::ReplaceText("aaa", "a", "b", false, 9), "aaa");
  EXPECT_EQ(TextKit::IntToRoman(1994), "MCMXCIV");
  // Numbers outside 1 to 3999 are moved to the nearer end.
  EXPECT_EQ(TextKit::IntToRoman(5000), "MMMCMXCIX");
  EXPECT_EQ(TextKit::IntToRoman(0), "I");
}

TEST(TextKit, EllipsisFitsItsBoxAndPartsNoCharacter) {
  engine::Run run;
  const engine::TextStyle style{.size = 20};
  const engine::Vec2 box(100, 26);
  EXPECT_EQ(TextKit::EllipsisText("a hen", style, box), "a\u00A0hen");
  const std::string accents = "e\u0301";  // e with an accent of its own
  // The signs take one, three and 1 + 2 = 3 bytes. What is left without the dots must be a
  // multiple of that, or a character or its accent was torn apart.
  for (const std::string& sign : {std::string("m"), std::string("农"), accents}) {
    std::string text;
    for (int i = 0; i < 40; ++i) text += sign;
    const std::string cut = TextKit::EllipsisText(text, style, box);
    ASSERT_TRUE(cut.ends_with("...")) << cut;
    EXPECT_GT(cut.size(), sign.size() + 3);
    EXPECT_EQ((cut.size() - 3) % sign.size(), 0) << cut;
    EXPECT_LE(engine::TextLayout(cut, style).Size().x, box.x) << cut;
  }
  EXPECT_EQ(TextKit::EllipsisText("hen", style, {1, 1}), "...");
}
