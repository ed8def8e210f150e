/*
 * Paints single parts of the Skin into a small offscreen picture and judges them by the colours of
 * its pixels. Draw fills the picture and reads it back into seen, where At looks pixels up, so
 * each Draw replaces what At sees. The checks compare colours and places loosely, because edges
 * are round and blended. Where content stands is asked of the Skin directly, without painting.
 */
#include "engine/ui/Skin.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"

namespace engine {
namespace {

struct SkinTest : testing::Test {
  engine::Run run;
  Bitmap seen;

  void SetUp() override { ASSERT_TRUE(run.Get<Window>().Open({.size = {240, 100}, .headless = true})); }
  // Draws one part, 200 by 60, in the middle of a plain picture.
  void Draw(std::string_view style, const SkinState& state = {}) {
    const gl::Framebuffer target({240, 100}, gl::Format::Rgba8);
    Painter& painter = run.Get<Painter>();
    painter.Begin(target, {0, 0, 240, 100});
    painter.Box({0, 0, 240, 100}, 0, Color::Hex(0));
    run.Get<Skin>().Draw(painter, style, {20, 20, 200, 60}, state);
    painter.End();
    seen = target.Read();
  }
  Vec3 At(int x, int y) const {
    // Four bytes a pixel and 240 pixels a row, so this fits just the picture that Draw makes.
    const uint8_t* pixel = &seen.pixels[(size_t(y) * 240 + size_t(x)) * 4];
    return {pixel[0], pixel[1], pixel[2]};
  }
};

TEST_F(SkinTest, BarsAreFilledAsFarAsTheirAmount) {
  const auto isGreen = [&](int x) { return At(x, 45).y > At(x, 45).x * 1.3f; };
  for (float amount : {0.f, 0.05f, 0.5f, 1.f}) {
    Draw("progress/green", {.amount = amount});
    for (int x = 30; x < 210; x += 5) {
      // The part reaches from x = 20 to 220, and the bar within it is taken as 4 narrower on each
      // side: 24 to 216, which is 192 wide. At x = 120 the share is 0.5.
      const float share = (float(x) - 24) / 192;
      // Near the end of the filled part, which is round, either colour is right.
      if (std::abs(share - amount) > 0.16f) EXPECT_EQ(isGreen(x), share < amount) << amount << " at " << x;
    }
  }
}

TEST_F(SkinTest, RaysAreAlikeOnBothSides) {
  Draw("rays");
  // Goes over the left half and compares each point with its mirror image, x with 239 - x. A
  // distance below 20 between the colours is let pass.
  for (int y = 24; y < 76; y += 4)
    for (int x = 24; x < 116; x += 4)
      EXPECT_LT(glm::distance(At(x, y), At(239 - x, y)), 20) << x << ", " << y;
}

TEST_F(SkinTest, ABubblesTailLeansTowardsWhoStandsBesideIt) {
  const auto tail = [this](float pointsAt) {
    Draw("bubble", {.pointsAt = Vec2(pointsAt, -40)});
    int sum = 0, count = 0;
    // The rows at y = 10 and 89 lie outside the body, which fills 20 to 80, so what is bright
    // there is the tail, whether it points up or down. The result is its mean x.
    for (int x = 0; x < 240; ++x)
      if (std::max(At(x, 10).x, At(x, 89).x) > 150) sum += x, ++count;
    // Without any tail the count is 0; the max avoids a division by zero and gives 0, which fails
    // the first check below.
    return float(sum) / float(std::max(count, 1));
  };
  EXPECT_NEAR(tail(120), 120, 1) << "it stands below";
  const float left = tail(-20), right = tail(260),
              most = 20 + 48;  // as near to the corners as a tail may begin
  // A tail that stood upright at the outermost place would have its mean near 68. The mean must
  // lie beyond 60, or 180 on the other side, so the tip really leans outwards.
  EXPECT_LT(left, most - 8);
  EXPECT_GT(right, 240 - most + 8);
}

TEST_F(SkinTest, APressedButtonSinksWithWhatStandsOnIt) {
  const Skin& skin = run.Get<Skin>();
  const Rect area{0, 0, 260, 92};
  const Rect rest = skin.ContentOf("button/green", area),
             sunk = skin.ContentOf("button/green", area, {.pressed = true}),
             dead = skin.ContentOf("button/green", area, {.pressed = true, .disabled = true});
  // y grows upwards here, so sinking by 6 makes it smaller. The size stays the same, and the
  // content stays above the lower edge of the button.
  EXPECT_NEAR(rest.y - sunk.y, 6, 0.1f);
  EXPECT_EQ(sunk.Size(), rest.Size());
  EXPECT_GE(sunk.y, area.y);
  EXPECT_EQ(dead, rest) << "a disabled one doesn't move";
}

TEST_F(SkinTest, AnUnknownStyleIsNamedOnceAndStillSeen) {
  LogCapture log;
  Draw("buton/green");
  run.Get<Skin>().TextOn("buton/green");
  // The style is used twice, by Draw and by TextOn, but reported once.
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
  EXPECT_TRUE(log.Has("buton/green"));
  // The background is black, so a bright middle shows that something was painted in place of the
  // unknown style.
  EXPECT_GT(At(120, 50).x, 200);
}

}  // namespace
}  // namespace engine
