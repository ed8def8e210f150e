/*
 * Draws small scenes into an image in memory and checks single pixels of what comes out. Each test
 * passes its drawing to Draw, which opens a picture, paints it black, runs the drawing and reads
 * the pixels back into seen. Coordinates are canvas units, two pixels each, with y growing
 * upwards. Where the look alone proves too little, tests also use the log, a count of painted
 * pixels or the painter's own cost figures.
 */
#include "engine/render/Painter.h"

#include <epoxy/gl.h>

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/SpriteCache.h"

namespace engine {
namespace {

constexpr Color kRed = Color::Hex(0xFF0000);

// Draws on black, 100 by 100 canvas units on 200 by 200 pixels.
struct PainterTest : testing::Test {
  engine::Run run;
  // It can only be made once the window has opened and there is a graphics context. Standing after
  // run, it is also destroyed before it.
  std::optional<gl::Framebuffer> target;
  Bitmap seen;

  void SetUp() override {
    ASSERT_TRUE(run.Get<Window>().Open({.size = {200, 200}, .headless = true}));
    target.emplace(IVec2(200), gl::Format::Rgba8);
  }
  template <class Drawing>
  void Draw(Drawing draw) {
    Painter& painter = run.Get<Painter>();
    painter.Begin(*target, {0, 0, 100, 100});
    // Covers whatever the target held before, so that a pixel without red was not painted by the
    // test.
    painter.Box({0, 0, 100, 100}, 0, Color::Hex(0));
    draw(painter);
    painter.End();
    seen = target->Read();
  }
  // Finds the first of a pixel's four bytes. The point (30, 20) is column 60 in row 40, so its
  // index is (40 * 200 + 60) * 4 = 32240.
  int RedAt(Vec2 p) const { return seen.pixels[(size_t(p.y * 2) * 200 + size_t(p.x * 2)) * 4]; }
  bool IsRed(Vec2 p) const { return RedAt(p) > 250; }
};

TEST_F(PainterTest, ShapesKeepToTheirClipAlphaAndTransform) {
  Draw([](Painter& p) {
    {
      Painter::Scope outer(p);
      // A radius of half the side makes this clip a circle round (30, 30), which leaves (12, 12)
      // outside.
      p.Clip({10, 10, 40, 40}, 20);
      p.Fade(0.5f);
      {
        Painter::Scope inner(p);
        // The inner clip narrows the outer one and doesn't replace it: (60, 20) lies within this
        // one but stays black.
        p.Clip({0, 0, 100, 30});
        p.Box({0, 0, 100, 100}, 0, kRed);
      }
    }
    Painter::Scope turned(p);
    // The box of 8 by 4 becomes 16 by 4 and is then turned upright about (80, 80), so it reaches
    // from 78 to 82 across and from 72 to 88 upwards.
    p.Transform({80, 80}, {2, 1}, 90);
    p.Box({76, 78, 8, 4}, 0, kRed);
  });
  EXPECT_NEAR(RedAt({30, 20}), 128, 2);
  EXPECT_EQ(RedAt({12, 12}), 0) << "the outer clip's round corner";
  EXPECT_EQ(RedAt({30, 35}), 0) << "above the inner clip";
  EXPECT_EQ(RedAt({60, 20}), 0);
  EXPECT_TRUE(IsRed({80, 87})) << "twice as long, and upright";
  EXPECT_EQ(RedAt({84, 80}), 0);
}

// Without a graphics card, a window with rays on each card would take a quarter of a second for a picture.
TEST_F(PainterTest, NothingIsPaintedBeyondTheClip) {
  uint32_t query = 0, pixels = 0;
  glGenQueries(1, &query);
  glBeginQuery(GL_SAMPLES_PASSED, query);
  Draw([](Painter& p) {
    p.Clip({40, 40, 20, 10}, 5);
    // The ring is far larger than the canvas. Its piece lies to the right of the centre, so (55,
    // 45) is red and (45, 45) isn't.
    p.Ring({50, 45}, 500, 500, kRed, 0.1f, 0.3f);
  });
  glEndQuery(GL_SAMPLES_PASSED);
  // Asking for the result waits until the card has finished counting.
  glGetQueryObjectuiv(query, GL_QUERY_RESULT, &pixels);
  glDeleteQueries(1, &query);
  EXPECT_TRUE(IsRed({55, 45}));
  EXPECT_FALSE(IsRed({45, 45}));
  // The black background takes 200 * 200 pixels and the clip is 40 by 20, so the ring may cost at
  // most about twice its visible area.
  EXPECT_LT(pixels, 200 * 200 + 2 * 40 * 20);
}

TEST_F(PainterTest, PicturesFillFromTheSideTheyAreToldTo) {
  const PictureId red = run.Get<Pictures>().Add("red", {{1, 1}, {255, 0, 0, 255}});
  using Way = PictureFill::Way;
  // Which of the four quarters are seen: lower left, upper left, upper right, lower right.
  const struct {
    // Way, amount, starting side and direction. Radial360 with 0.25 from 0 starts at the bottom
    // and goes clockwise, which shows the lower left quarter; from 2, the top, and the other way
    // round it shows the upper left.
    PictureFill fill;
    const char* quarters;
  } cases[] = {
      {{}, "1111"},
      {{Way::Horizontal, 0.5f}, "1100"},
      {{Way::Horizontal, 0.5f, 1}, "0011"},
      {{Way::Vertical, 0.5f}, "1001"},
      {{Way::Vertical, 0.5f, 1}, "0110"},
      {{Way::Radial360, 0.25f, 0}, "1000"},
      {{Way::Radial360, 0.75f, 2}, "1011"},
      {{Way::Radial360, 0.25f, 2, false}, "0100"},
      {{Way::Radial180, 0.5f, 0}, "1100"},
      {{Way::Radial180, 0.5f, 1, false}, "1001"},
      {{Way::Radial90, 0.5f, 0}, "1110"},
      {{Way::Radial360, 0, 2}, "0000"},
  };
  for (const auto& c : cases) {
    Draw([&](Painter& p) { p.Picture(red, {20, 20, 60, 60}, {.fill = c.fill}); });
    std::string quarters;
    // The points avoid the diagonals of the box, where half of a Radial90 fill has its edge and a
    // pixel could go either way.
    for (Vec2 at : {Vec2(30, 40), Vec2(30, 70), Vec2(60, 70), Vec2(60, 30)})
      quarters += IsRed(at) ? '1' : '0';
    EXPECT_EQ(quarters, c.quarters) << int(c.fill.way) << " from " << c.fill.origin;
  }
}

TEST_F(PainterTest, CoarserPicturesFillTheSameBox) {
  Bitmap stripes{{20, 20}, std::vector<uint8_t>(20 * 20 * 4, 255)};
  for (size_t i = 0; i < stripes.pixels.size(); i += 4) {
    // A row has 20 pixels of 4 bytes, so i / 80 is the row, and every second row is red.
    stripes.pixels[i] = i / 80 % 2 ? 255 : 0;
    stripes.pixels[i + 1] = stripes.pixels[i + 2] = 0;
  }
  const PictureId id = run.Get<Pictures>().Add("stripes", std::move(stripes));
  for (const int halvings : {0, 1}) {
    run.Get<SpriteCache::Settings>().halvings = halvings;
    Draw([&](Painter& p) { p.Picture(id, {10, 10, 10, 10}); });
    // The picture is drawn pixel for pixel, so these two points are neighbouring rows: one red and
    // one black at full size, but both the same mixture once halved.
    EXPECT_NEAR(std::abs(RedAt({15, 15}) - RedAt({15, 15.5f})), halvings ? 0 : 255, 10) << halvings;
    EXPECT_GT(RedAt({10.5f, 15}) + RedAt({10.5f, 15.5f}), 200) << halvings;
    // A halved picture must not spill over the edges of its box.
    EXPECT_EQ(RedAt({9.5f, 15}) + RedAt({20, 15}) + RedAt({20, 15.5f}), 0) << halvings;
  }
}

TEST_F(PainterTest, MissingAndBrokenPicturesAreNamedAndReplaced) {
  LogCapture log;
  Pictures& pictures = run.Get<Pictures>();
  // A name without a picture still gives an id that can be drawn.
  const PictureId missing = pictures.Find("Icons/Corn");
  const std::vector<uint8_t> noise{1, 2, 3};
  const PictureId broken = pictures.Add("avatar", Bitmap::Decode(noise, "avatar"));
  for (PictureId id : {missing, broken}) {
    Draw([&](Painter& p) { p.Picture(id, {10, 10, 80, 80}); });
    EXPECT_GT(RedAt({20, 20}), 100);
  }
  EXPECT_TRUE(log.Has("Icons/Corn"));
  EXPECT_TRUE(log.Has("avatar"));
  EXPECT_EQ(log.Count(LogLevel::Error), 2) << "once each, not once a frame";
}

// A canvas that is scaled to its window shows letters as sharp as if they had been made for it.
TEST_F(PainterTest, TextIsMadeForTheScaleOfItsCanvas) {
  const TextLayout large("Ripe 48", {.size = 30}), small("Ripe 48", {.size = 20});
  // Size and place are those of the small text times 1.5, so both drawings should cover the same
  // pixels.
  Draw([&](Painter& p) { p.Text(large, {3, 60}, {.color = kRed}); });
  const Bitmap expected = seen;
  const Mat4 canvas = glm::scale(Mat4(1), Vec3(1.5f, 1.5f, 1));
  // Each Draw overwrites seen, so only the second frame is compared.
  for (int frame = 0; frame < 2; ++frame) {
    Draw([&](Painter& p) {
      Painter::Scope scope(p);
      p.SetTransform(canvas);
      p.Text(small, {2, 40}, {.color = kRed});
    });
  }
  int differ = 0;
  for (size_t i = 0; i < seen.pixels.size(); i += 4)
    differ += std::abs(seen.pixels[i] - expected.pixels[i]) > 8;
  EXPECT_LT(differ, 20);
  // Two empty pictures would also be alike, so this makes sure that there are letters.
  EXPECT_TRUE(IsRed({8, 40}));
}

// Whatever is first seen in a frame may make its own pictures there.
TEST_F(PainterTest, APictureStaysWholeWhileAnotherIsPaintedInItsMidst) {
  const auto write = [](Painter& p) {
    Painter::Scope scope(p);
    p.Transform({0, 0}, Vec2(0.73f));
    p.Text(TextLayout("Hill", {.size = 40}), {10, 90}, {.color = kRed});
  };
  Draw(write);
  Draw(write);
  const Bitmap whole = seen;
  const gl::Framebuffer other(IVec2(50), gl::Format::Rgba8);
  const auto paintOther = [&](Painter& p) {
    // Begins a second picture while Draw's own is still open; its End must bring back the first
    // target with everything drawn so far.
    p.Begin(other, {0, 0, 50, 50});
    p.Box({0, 0, 50, 50}, 0, kRed);
    p.End();
  };
  for (const bool isBefore : {true, false}) {
    Draw([&](Painter& p) {
      if (isBefore) paintOther(p);
      write(p);
      if (!isBefore) paintOther(p);
    });
    // The pictures must match byte for byte, so the letters may not even shift slightly.
    EXPECT_TRUE(seen.pixels == whole.pixels) << (isBefore ? "before" : "after") << " the text";
  }
  EXPECT_EQ(other.Read().pixels[0], 255);
}

// More different letters than the card's texture holds at once.
TEST_F(PainterTest, TextNeverRunsOutOfRoom) {
  Draw([](Painter& p) {
    std::string text;
    for (char32_t c = 0x4E00; c < 0x4E00 + 700; ++c) {
      // Writes the character as three bytes of UTF-8, which suits the whole range: 0x4E00 becomes
      // E4 B8 80.
      text = std::string{char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
      // Black on black, so these letters take up room in the texture without leaving a trace in
      // the picture.
      p.Text(TextLayout(text, {.size = 60}), {-20, 60}, {.color = Color::Hex(0)});
    }
    p.Text(TextLayout("■■", {.size = 60}), {0, 90}, {.color = kRed});
  });
  EXPECT_TRUE(IsRed({30, 55}));
  // When the texture is full, what was collected has to be painted before its room is used again,
  // which makes more than one batch.
  EXPECT_GE(run.Get<Painter>().LastCost().batches, 2);
}

}  // namespace
}  // namespace engine
