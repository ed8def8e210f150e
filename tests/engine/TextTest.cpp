/*
 * Lays out short texts and checks where lines break, what is cut or shrunk, how tags and carets
 * work, and which glyphs and fonts are chosen. Many tests read a layout back through Lines, which
 * walks the caret over the visible bytes. Positions are byte offsets into the text without its
 * tags. The later tests ask Fonts directly for glyphs.
 */
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/render/TextLayout.h"

namespace engine {
namespace {

// What each line shows, parted by '|'. Lines are told apart by the height at which the caret stands.
std::string Lines(const TextLayout& layout) {
  std::string lines;
  float y = layout.CaretAt(0).y;
  // Stops at the visible bytes, so text that was cut off doesn't appear in the result.
  for (size_t at = 0; at < layout.VisibleBytes();) {
    const size_t next = layout.PositionAfter(at);
    // Heights grow upwards, so a smaller y means a line further down.
    if (layout.CaretAt(at).y < y) {
      lines += '|';
      y = layout.CaretAt(at).y;
    }
    lines += layout.Text().substr(at, next - at);
    at = next;
  }
  return lines;
}

struct TextTest : testing::Test {
  engine::Run run;
};

TEST_F(TextTest, BreaksLinesWhereAReaderWouldExpectIt) {
  // Letters of 20 are about 11 wide, Chinese and Japanese characters 20.
  const struct {
    const char* text;
    float width;
    // A space or line break stays with the line it ends. At a width of 80, four characters of 20
    // fit, yet "を建て" has three: with "る" on that line, the next would begin with "。", so "る" moves
    // down with it. The no-break space is no place to break, so that word is cut inside instead.
    const char* lines;
  } cases[] = {
      {"Sell 12 wheat now", 90, "Sell 12 |wheat |now"},
      {"two\n\nlines", 200, "two\n|\n|lines"},
      {"Donaudampfschiff", 60, "Dona|udam|pfsch|iff"},
      {"well-fed hens", 75, "well-|fed |hens"},
      {"12\u00A0coins left", 60, "12\u00A0co|ins |left"},
      {"木の小屋を建てる。次", 80, "木の小屋|を建て|る。次"},
      {"「倉庫」は満杯", 80, "「倉庫」|は満杯"},
      {"我们 Wheat 很好", 80, "我们 |Wheat |很好"},
      {"cafe\u0301 cre\u0300me", 66, "cafe\u0301 |cre\u0300me"},
  };
  for (const auto& c : cases) {
    const TextLayout layout(c.text, {.size = 20}, {c.width, 0});
    EXPECT_EQ(Lines(layout), c.lines);
    EXPECT_LE(layout.Size().x, c.width + 0.1f) << c.text;
  }
}

TEST_F(TextTest, CentredLinesLeaveNoWordBehind) {
  // Filling the first line as far as it goes would leave a short rest under it, so centred lines
  // are evened out. A long word is still not cut when it fits a line by itself, as
  // "Donaudampfschiff" does at 210.
  const TextStyle style{.size = 20, .align = TextAlign::Center};
  for (const auto& [text, width, lines] :
       {std::tuple("Do you want to leave your island?", 300.f, "Do you want to |leave your island?"),
        {"Donaudampfschiff", 60, "Dona|udam|pfsch|iff"},
        {"Donaudampfschiff ahoy", 210, "Donaudampfschiff |ahoy"}})
    EXPECT_EQ(Lines(TextLayout(text, style, {width, 0})), lines);
}

TEST_F(TextTest, CutsWhatDoesNotFitAndSaysSoWithDots) {
  const struct {
    const char* text;
    TextStyle style;
    Vec2 box;
    // Text of the source that is still shown; the dots are not part of it, nor is the space before
    // them.
    const char* seen;
  } cases[] = {
      {"A very long village name", {.overflow = TextOverflow::Ellipsis, .wrap = false}, {120, 0}, "A very"},
      {"A very long village name",
       {.overflow = TextOverflow::Ellipsis, .maxLines = 2},
       {120, 0},
       "A very |long"},
      {"one two three four", {.overflow = TextOverflow::Cut}, {80, 80}, "one |two"},
      {"木の小屋を建てる", {.overflow = TextOverflow::Ellipsis, .wrap = false}, {120, 0}, "木の小"},
      {"fits", {.overflow = TextOverflow::Ellipsis, .maxLines = 1}, {120, 40}, "fits"},
      {"runs on and on", {.wrap = false}, {50, 20}, "runs on and on"},
  };
  for (const auto& c : cases) {
    const TextLayout layout(c.text, c.style, c.box);
    EXPECT_EQ(Lines(layout), c.seen) << c.text;
    // With the default overflow the text may run past its box, as the last case does, so its width
    // has no limit to keep.
    if (c.style.overflow != TextOverflow::Show) {
      EXPECT_LE(layout.Size().x, c.box.x + 0.1f) << c.text;
    }
  }
}

TEST_F(TextTest, ShrinksToItsBoxAndFitsABoxOfItsOwnSize) {
  const TextLayout shrunk("Upgrade the warehouse", {.size = 40, .minSize = 24, .wrap = false}, {320, 60});
  EXPECT_LE(shrunk.Size().x, 320.1f);
  EXPECT_GT(shrunk.FontSize(), 24);
  EXPECT_LT(shrunk.FontSize(), 40);
  const TextLayout low("Upgrade", {.size = 25, .minSize = 18}, {320, 26});
  EXPECT_EQ(low.FontSize(), 25) << "the letters fit, only the air round them doesn't";
  const TextLayout measured("Upgrade the warehouse", {});
  // The measured size has to be enough for the same text again, or rounding would wrap the last
  // word.
  EXPECT_EQ(TextLayout("Upgrade the warehouse", {}, measured.Size()).LineCount(), 1);
}

TEST_F(TextTest, TagsColourSizeAndLinkTheirText) {
  const TextLayout layout(
      "<color=#FF0000>2</color>/3 <size=56>big</size> <link=\"shop\">go <b>there</b></link> a<b "
      "<sprite=\"product\" name=\"wheat\"> <color=nope>",
      {.size = 28});
  // Known tags vanish and a picture becomes one U+FFFC. What is not a valid tag, such as "a<b" or
  // a colour that can't be read, stays as plain text.
  EXPECT_EQ(layout.Text(), "2/3 big go there a<b \uFFFC <color=nope>");
  const auto& signs = layout.Signs();
  EXPECT_EQ(signs[0].color, Color::Hex(0xFF0000));
  EXPECT_FALSE(signs[1].color);
  // Signs count without the tags: "2/3 " takes 0 to 3, so 4 is the b of "big".
  EXPECT_EQ(signs[4].size, 56);
  EXPECT_EQ(layout.Pictures(), std::vector<std::string>{"product/wheat"});

  const auto linkAt = [&](const char* word) {
    const Rect caret = layout.CaretAt(layout.Text().find(word));
    // A little right of the caret and at half its height, which lies inside the first letter of
    // the word.
    return layout.LinkAt({caret.x + 3, caret.y + caret.height / 2});
  };
  EXPECT_EQ(linkAt("there"), "shop");
  EXPECT_EQ(linkAt("big"), "");
  EXPECT_EQ(linkAt("a<b"), "");
}

TEST_F(TextTest, CaretStandsBetweenCharactersAndReturnsToWhereItWas) {
  const std::string text = "fie\u0301 木x\nend\n";
  const TextLayout layout(text, {.tags = false});
  std::vector<size_t> stops{0};
  while (stops.back() < text.size()) stops.push_back(layout.PositionAfter(stops.back()));
  // An accent of two bytes belongs to its e, so 2 is followed by 5, and 木 takes three bytes, from
  // 6 to 9. A font may join "fi" into one glyph, but 1 is still a stop.
  EXPECT_EQ(stops, (std::vector<size_t>{0, 1, 2, 5, 6, 9, 10, 11, 12, 13, 14, 15}));
  for (size_t stop : stops) {
    const Rect caret = layout.CaretAt(stop);
    // A click exactly on a caret must give back the same offset, also at both sides of a line
    // break.
    EXPECT_EQ(layout.PositionAt({caret.x, caret.Center().y}), stop);
    if (stop > 0) EXPECT_EQ(layout.PositionAfter(layout.PositionBefore(stop)), stop);
  }
  EXPECT_LT(layout.CaretAt(text.size()).y, layout.CaretAt(text.size() - 1).y) << "below the last line break";
  EXPECT_EQ(TextLayout().CaretAt(0).x, 0);
}

TEST_F(TextTest, AmountsLookAlikeHoweverTheyAreWritten) {
  const auto look = [](const char* text) {
    const TextLayout layout(text, {});
    std::vector<uint32_t> signs;
    // Compares glyphs instead of characters, since the text itself may keep the letter that was
    // typed.
    for (const TextLayout::Sign& sign : layout.Signs()) signs.push_back(sign.index);
    return signs;
  };
  // An x before a number is drawn as a times sign when it begins a word, and a k after a number as
  // a capital.
  for (const auto& [text, same] : {std::pair("X3", "×3"), {"Spin x12", "Spin ×12"}, {"2.5k", "2.5K"}})
    EXPECT_EQ(look(text), look(same)) << text;
  // The same letters stay as they are when a letter or digit before them makes them part of a
  // longer word.
  for (const auto& [text, other] : {std::pair("Max3", "Ma×3"), {"0x3", "0×3"}, {"ab5k", "ab5K"}})
    EXPECT_NE(look(text), look(other)) << text;
}

TEST_F(TextTest, ChineseLooksTheSameInEveryText) {
  // The Latin fonts have all of the first word, and none of the second.
  std::vector<Glyph> glyphs;
  // Taking for each character the first font that has it would mix two styles of Chinese.
  for (const char* word : {"好友：", "请们", "木の小屋"}) Fonts().Shape(word, FontWeight::Bold, glyphs);
  for (const Glyph& glyph : glyphs) EXPECT_EQ(glyph.font, glyphs.front().font) << glyph.position;
}

TEST_F(TextTest, EmojiAreDrawnAndWhatNoFontHasIsADot) {
  // Which signs are seen, and how wide the text is.
  const auto seen = [fonts = std::make_shared<Fonts>()](std::string_view text) {
    std::vector<Glyph> glyphs;
    fonts->Shape(text, FontWeight::Bold, glyphs);
    std::vector<std::tuple<int, uint32_t, float>> signs;
    // Signs without width, such as a joined modifier, are left out, so that texts which look alike
    // compare equal.
    for (const Glyph& glyph : glyphs)
      if (glyph.advance > 0) signs.emplace_back(glyph.font, glyph.index, glyph.advance);
    return signs;
  };
  EXPECT_NE(seen("👍"), seen("•"));
  EXPECT_EQ(seen("👍🏽"), seen("👍")) << "one colour shows no skin";
  EXPECT_EQ(seen("❤️"), seen("❤"));
  // The emoji has no glyph in the fonts, so exactly the dot stands in its place.
  EXPECT_EQ(seen("Hi \U0001FAE8!"), seen("Hi •!"));
}

TEST_F(TextTest, MissingFontsAreNamedAndReplaced) {
  LogCapture log;
  const auto widthOf = [](const Fonts& fonts, std::string_view text) {
    std::vector<Glyph> glyphs;
    fonts.Shape(text, FontWeight::Bold, glyphs);
    float width = 0;
    for (const Glyph& g : glyphs) {
      width += g.advance;
      // A replaced font must still give something to draw, not just a width.
      EXPECT_FALSE(fonts.Draw(g.font, g.index, 20).coverage.empty());
    }
    return width;
  };
  // The first file doesn't exist and the third is no font. They are logged in different words, and
  // the text is shaped all the same.
  EXPECT_GT(widthOf(Fonts({"Gone.otf", "Mplus1-ExtraBold.otf", "/etc/passwd"}), "abc"), 1);
  EXPECT_TRUE(log.Has("Gone.otf is missing"));
  EXPECT_TRUE(log.Has("/etc/passwd is broken"));
  // Even with no named font found there has to be something to fall back on.
  EXPECT_GT(widthOf(Fonts({"Gone.otf", "Gone.otf", "Gone.otf"}), "abc"), 1);
}

}  // namespace
}  // namespace engine
