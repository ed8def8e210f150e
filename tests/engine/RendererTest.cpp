/*
 * Draws small scenes with the renderer and judges them by the pixels that come back. A test fills
 * the world, sets the shot or the quality, draws into the target and compares colours, often with
 * another spot or an earlier picture rather than with fixed values. Ten pixels make a unit while
 * the eye keeps the fixture's half height of 10, and the sun stands at 45 degrees on the left, so
 * a shadow is as long as its thing is high and falls to the right. The renderer remembers earlier
 * pictures, so the number and order of Draw calls matter.
 */
#include "engine/render/Renderer.h"

#include "engine/render/CloseUp.h"
#include "engine/render/Sticker.h"
#include "engine/render/Terrain.h"
#include "tests/engine/RendererFixture.h"

namespace engine {
namespace {

// Adds a measure of how rough a picture is: the same scene is drawn with 64 times the pixels, made
// small, and then compared pixel by pixel with what the renderer puts into the usual target.
struct RendererTest : RendererFixture {
  // White planks on grass, lying askew, whose edges show how fine a picture is.
  void AddPlanks(float halfWidth) {
    world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1), {.castsShadow = false});
    // The angle also sets the place: the plank turned by 4 degrees lies at z = -2.6, the one by 30
    // at 0 and the one by 62 at 3.2.
    for (float turn : {4.f, 30.f, 62.f})
      world.Add(Box({-8, 0, -halfWidth}, {8, 0.1f, halfWidth}, Color::Hex(0xFFFFFF)),
                glm::rotate(At({0, 0, turn / 10 - 3}), glm::radians(turn), Vec3(0, 1, 0)),
                {.castsShadow = false});
  }
  // The same, drawn eight times as large and then made as small as the others.
  Bitmap FinePicture() {
    // The quality in force counts for this picture too, so a test sets it before it asks for the
    // fine one.
    gl::Framebuffer large({1600, 1600}, gl::Format::Rgba8);
    renderer.Draw(world, shot, large);
    return Resize(large.Read(), {200, 200});
  }
  // Draws a picture of its own before it compares, so each call also takes the renderer one
  // picture further. Tests that count pictures have to count this one as well.
  double Roughness(const Bitmap& fine) {
    renderer.Draw(world, shot, target);
    return Difference(target.Read(), fine);
  }
};

// The box is 3 high and ends at x = 1, so its shade reaches from there to x = 4: 2.5 lies within
// it, 6 beyond it and -4 on the sunny side.
TEST_F(RendererTest, ThingsHaveTheirColourAndThrowShadows) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1));
  world.Add(Box({-1, 0, -1}, {1, 3, 1}, Color::Hex(0xE8694A)), At({0, 0, 2}));
  renderer.Draw(world, shot, target);
  const Color box = Seen(0, 2), grass = Seen(-4, 2), shade = Seen(2.5f, 2), beyond = Seen(6, 2);
  EXPECT_GT(box.r, box.g * 1.5f);
  EXPECT_GT(grass.g, grass.r);
  EXPECT_LT(shade.g, grass.g * 0.75f);
  EXPECT_NEAR(beyond.g, grass.g, 0.03f);
  EXPECT_GT(shade.b / shade.g, grass.b / grass.g);  // the sky fills the shade
}

// The eye sees 10 units to each side, so the boxes at x = 30 and z = -30 are outside, and the one
// with layers = 2 is not among what the shot asks for. That leaves one to be counted.
TEST_F(RendererTest, OnlyWhatIsInThePictureIsDrawn) {
  auto box = Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A));
  const InstanceId inside = world.Add(box, Mat4(1));
  world.Add(box, At({30, 0, 0}));
  world.Add(box, At({0, 0, -30}));
  world.Add(box, Mat4(1), {.layers = 2});
  shot.layers = 1;
  renderer.Draw(world, shot, target);
  EXPECT_EQ(renderer.DrawnCount(), 1);

  // One goes and one comes, so the count stays at 1. The colour at the new place shows that it is
  // the new box that was counted.
  world.Remove(inside);
  world.Add(box, At({5, 0, 5}));
  renderer.Draw(world, shot, target);
  EXPECT_EQ(renderer.DrawnCount(), 1);
  EXPECT_GT(Seen(5, 5).r, Seen(5, 5).b);
}

// The subject is a ball around (0, 0.5, 0), given as a middle and a radius. Seen from a height of
// 20, the box at (0, 10, 0) is before it and has to go. The one at (5, 10, 0) is as high but aside
// of it and stays, which leaves 3 of 4.
TEST_F(RendererTest, NothingIsDrawnBeforeTheSubjectOfACloseUp) {
  auto box = Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A));
  for (const Vec3 place : {Vec3(0), Vec3(4, 0, 0), Vec3(0, 10, 0), Vec3(5, 10, 0)}) world.Add(box, At(place));
  // A radius of 0 leaves everything in the picture. It comes twice, so that the end shows that the
  // close-up leaves no trace once it is over.
  for (const auto& [radius, drawn] : {std::pair(0.f, 4), {1.f, 3}, {0.f, 4}}) {
    run.Get<CloseUp>() = {&world, Vec4(0, 0.5f, 0, radius)};
    renderer.Draw(world, shot, target);
    EXPECT_EQ(renderer.DrawnCount(), drawn);
  }
}

TEST_F(RendererTest, MovedThingsAreSeenWhereTheyAreNow) {
  auto box = Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A));
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1));
  const InstanceId walker = world.Add(box, At({-5, 0, 0}));
  world.Add(box, At({0, 0, 5}));
  auto isRed = [&](float x, float z) { return Seen(x, z).r > Seen(x, z).g; };
  // The long rests are drawn at 8 by 8 pixels, where 250 pictures cost little. They show the same
  // world and shot as the large ones.
  gl::Framebuffer glimpse({8, 8}, gl::Format::Rgba8);
  // The red thing moves, rests long enough to count as furniture, and moves on.
  for (float x : {-3.f, 5.f, 5.f, 0.f}) {
    // Before -3 and before 0 the thing rests for 250 pictures. It goes to 5 without any rest, and
    // the second 5 moves it to where it already is, which must not lose it either.
    if (x != 5) {
      for (int i = 0; i < 250; ++i) renderer.Draw(world, shot, glimpse);
    }
    world.Move(walker, At({x, 0, 0}));
    renderer.Draw(world, shot, target);
    EXPECT_TRUE(isRed(x, 0)) << x;
    // The thing first stood from -6 to -4, so -6 is the place that it left.
    EXPECT_FALSE(isRed(-6, 0)) << x;
    EXPECT_FALSE(isRed(x + 3, 0)) << x;
    // The box is 1 high and ends at x + 1, so its shadow lies between x + 1 and x + 2, and this is
    // its middle.
    EXPECT_LT(Seen(x + 1.5f, 0).g, Seen(-7, 0).g * 0.8f) << "its shadow comes along to " << x;
    EXPECT_TRUE(isRed(0, 5)) << x;
  }
  world.Remove(walker);
  renderer.Draw(world, shot, target);
  EXPECT_FALSE(isRed(0, 0));
}

TEST_F(RendererTest, FromAfarShadowsComeAlongWithinThreePictures) {
  // Six times as much is seen as usual, so places in the world are divided by 6 before they are
  // given to Seen.
  shot.eye.position.y = shot.eye.halfHeight = 60;
  world.Add(Box({-90, -1, -90}, {90, 0, 90}, Color::Hex(0x82BC50)), Mat4(1), {.castsShadow = false});
  const InstanceId cart = world.Add(Box({-5, 0, -5}, {5, 8, 5}, Color::Hex(0xE8694A)), At({-30, 0, 0}));
  // The measure is taken at z = 36 in the world, well aside of the cart's way and its shadow.
  const auto isShady = [&](float x) { return Seen(x / 6, 0).g < Seen(0, 6).g * 0.8f; };
  renderer.Draw(world, shot, target);
  // The cart is 8 high and reaches 5 to the right of its middle, so its shadow lies from x + 5 to
  // x + 13. At x = -30 the middle of that is -21.
  EXPECT_TRUE(isShady(-21));
  for (const float x : {-10.f, 10.f, 30.f}) {
    world.Move(cart, At({x, 0, 0}));
    for (int picture = 0; picture < 3; ++picture) renderer.Draw(world, shot, target);
    EXPECT_TRUE(isShady(x + 9)) << x;
    // Each move is 20 units long, so the last shadow had its middle at x - 20 + 9, which is x -
    // 11.
    EXPECT_FALSE(isShady(x - 11)) << "none stays behind at " << x;
  }
  world.Remove(cart);
  // One picture has to be enough here, unlike after a move, where three are allowed.
  renderer.Draw(world, shot, target);
  EXPECT_FALSE(isShady(39)) << "nothing throws it any more";
}

// Like a house that is carried: its low part must never lie in the shadow that the high part threw before.
TEST_F(RendererTest, WhatMovesFastStaysOutOfItsOwnOldShadow) {
  shot.eye.position.y = shot.eye.halfHeight = 60;
  world.Add(Box({-90, -1, -90}, {90, 0, 90}, Color::Hex(0x82BC50)), Mat4(1), {.castsShadow = false});
  const InstanceId low = world.Add(Box({-9, 0, -5}, {0, 2, 5}, Color::Hex(0xE8694A)), Mat4(1)),
                   high = world.Add(Box({0, 0, -5}, {5, 9, 5}, Color::Hex(0xE8694A)), Mat4(1));
  renderer.Draw(world, shot, target);
  // A spot on top of the low part while all stands still. The sun comes from the left, so the high
  // part on the right can't shade it, and later pictures are held against this value.
  const float lit = Seen(-3 / 6.f, 0).r;
  for (int picture = 1; picture <= 8; ++picture) {
    const float x = 3.f * float(picture);
    for (const InstanceId part : {low, high}) world.Move(part, At({x, 0, 0}));
    renderer.Draw(world, shot, target);
    // Were the shadow three pictures old, it would come from a high part 9 units further left,
    // which ended at x - 4. At the height of the low part it would then reach from x - 4 to x + 3
    // and darken this spot at x - 2.
    EXPECT_NEAR(Seen((x - 2) / 6, 0).r, lit, 0.03f) << "in picture " << picture;
  }
}

TEST_F(RendererTest, AnOutlineGoesAllRoundAndComesAlong) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xFFFFFF)), Mat4(1), {.castsShadow = false});
  const InstanceId box = world.Add(Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A)), Mat4(1),
                                   {.outline = Color::Hex(0x0000FF), .castsShadow = false});
  const auto isBlue = [&](Vec2 place) { return Seen(place.x, place.y).b > Seen(place.x, place.y).r * 1.3f; };
  // The first round has no earlier place, so this one stands in for it, where no box has been.
  Vec2 before(5, 5);
  for (const Vec2 place : {Vec2(0), Vec2(-3, 2), Vec2(9, -9), Vec2(0)}) {
    world.Move(box, At({place.x, 0, place.y}));
    renderer.Draw(world, shot, target);
    // The box covers the pixels 90 to 109 when it stands in the middle. 1.04 to the left is pixel
    // 89 and 1.04 to the right is pixel 110, so the line is looked for in the very first pixel
    // outside.
    EXPECT_TRUE(isBlue(place + Vec2(-1.04f, 0))) << place.x;
    EXPECT_TRUE(isBlue(place + Vec2(0, 1.04f))) << place.x;
    // At (9, -9) the box touches two edges of the picture. 1.04 to its right would be column 200,
    // while the last one is 199, so those two sides can't be read there.
    if (place.x < 9) {
      EXPECT_TRUE(isBlue(place + Vec2(1.04f, 0))) << place.x;
      EXPECT_TRUE(isBlue(place + Vec2(0, -1.04f))) << place.x;
    }
    EXPECT_FALSE(isBlue(before + Vec2(-1.04f, 0))) << "nothing stays behind";
    before = place;
  }
}

TEST_F(RendererTest, AnOutlineGoesRoundTheShapeThatIsDrawn) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xFFFFFF)), Mat4(1), {.castsShadow = false});
  // The two levels differ in width on purpose: the first is 6 units wide and the second 2, so the
  // place of the outline tells which of them it was made from.
  std::vector<Mesh::Level> levels(2);
  levels[0] = {.data = BoxMesh({-3, 0, -1}, {3, 1, 1}, Color::Hex(0xE8694A)), .height = 0.1f};
  levels[1] = {.data = BoxMesh({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A)), .height = 0};
  world.Add(std::make_shared<Mesh>(std::move(levels)), Mat4(1),
            {.outline = Color::Hex(0x0000FF), .castsShadow = false});
  renderer.Draw(world, shot, target);
  const auto isBlue = [&](float x) { return Seen(x, 0).b > Seen(x, 0).r * 1.3f; };
  // x = 2 lies on the wide shape but beside the narrow one. Equal red and blue mean that white
  // ground is seen there; without this, the two checks below would say nothing about the outline.
  ASSERT_NEAR(Seen(2, 0).b, Seen(2, 0).r, 0.1f) << "plain pictures show the coarse shape";
  EXPECT_TRUE(isBlue(1.04f));
  EXPECT_FALSE(isBlue(3.04f));
}

TEST_F(RendererTest, AFaintOutlineLeavesTheThingAsItIs) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xFFFFFF)), Mat4(1), {.castsShadow = false});
  const InstanceId box =
      world.Add(Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A)), Mat4(1), {.castsShadow = false});
  renderer.Draw(world, shot, target);
  // Both measures come from a picture without an outline: the middle of the box, and the ground in
  // the first pixel beside it.
  const float thing = Seen(0, 0).b, ground = Seen(-1.04f, 0).r;
  // A look is set as a whole. Without castsShadow = false in it again, the box would begin to
  // throw a shadow, and the two pictures would differ by more than the outline.
  world.SetLook(box, {.outline = Color{0, 0, 1, 0.5f}, .castsShadow = false});
  renderer.Draw(world, shot, target);
  // Blue that was laid over the whole box, and not just around it, would show here. On the white
  // ground outside, half a blue line has to take away a good part of the red.
  EXPECT_NEAR(Seen(0, 0).b, thing, 0.02f);
  EXPECT_LT(Seen(-1.04f, 0).r, ground * 0.8f);
}

TEST_F(RendererTest, EdgesGetSmoothWhileTheViewRests) {
  renderer.SetQuality(kGrowing);
  AddPlanks(0.1f);
  const Bitmap fine = FinePicture();
  const double atFirst = Roughness(fine);
  // With the picture drawn by each Roughness call, the second measure is taken on the tenth
  // picture of the resting view.
  for (int picture = 0; picture < 8; ++picture) renderer.Draw(world, shot, target);
  EXPECT_LT(Roughness(fine), atFirst * 0.75);

  for (int picture = 0; picture < 12; ++picture) renderer.Draw(world, shot, target);
  const Bitmap before = target.Read();
  renderer.Draw(world, shot, target);
  // Not a single byte may change any more after 22 pictures at rest. Growing finer must come to an
  // end, or the edges would keep trembling.
  EXPECT_TRUE(before.pixels == target.Read().pixels) << "edges flicker";
}

TEST_F(RendererTest, AMovingViewIsFinerThanEachOfItsPictures) {
  renderer.SetQuality({.tier = Quality::Tier::Plain, .scale = 0.5f});
  AddPlanks(0.2f);
  const Bitmap fine = FinePicture();
  // This is the first picture in the usual size, with none like it before it, so it shows what a
  // single one can do.
  const double single = Roughness(fine);
  const float end = shot.eye.position.x;
  for (int way = 20; way > 0; --way) {
    // Each step is 1.3 pixels, starting 2.6 units aside. As that is no whole number, the planks'
    // edges fall on other parts of the pixels each time. Reckoning back from the end, instead of
    // adding up steps, keeps rounding out of the last place.
    shot.eye.position.x = end + float(way) * 0.13f;
    renderer.Draw(world, shot, target);
  }
  shot.eye.position.x = end;
  // Roughness draws the last picture of the way itself, from the same place as the fine one; from
  // elsewhere the two could not be compared.
  EXPECT_LT(Roughness(fine), single * 0.75);
}

TEST_F(RendererTest, AViewThatComesToRestGetsSharpInSmallSteps) {
  renderer.SetQuality({.tier = Quality::Tier::Plain, .scale = 0.5f});
  AddPlanks(0.2f);
  // The number is both the place and the angle in radians, so the three posts stand turned
  // differently.
  for (const float x : {-6.f, -1.f, 4.f})
    world.Add(Box({-0.4f, 0, -0.4f}, {0.4f, 2, 0.4f}, Color::Hex(0xE8694A)),
              glm::rotate(At({x, 0, 5}), x, Vec3(0, 1, 0)));
  const float end = shot.eye.position.x;
  // Unlike in the test before, the way includes 0, so the picture that is read next is the first
  // one from the place where the eye stays.
  for (int way = 20; way >= 0; --way) {
    shot.eye.position.x = end + float(way) * 0.13f;
    renderer.Draw(world, shot, target);
  }
  std::vector<Bitmap> pictures{target.Read()};
  for (int picture = 0; picture < 25; ++picture) {
    renderer.Draw(world, shot, target);
    pictures.push_back(target.Read());
  }
  // The whole way from the first picture at rest to the last one. If the view turned sharp at a
  // stroke, a single step would be nearly as large as this and break the limit of half.
  const double all = Difference(pictures.front(), pictures.back());
  for (size_t i = 1; i < pictures.size(); ++i)
    EXPECT_LT(Difference(pictures[i - 1], pictures[i]), all * 0.5) << "in picture " << i;
}

// Each picture of a resting view has its shadows a little aside of the last one's.
TEST_F(RendererTest, NoRoofLiesInItsOwnShadowWhileTheViewRests) {
  constexpr float kWide = 4;  // times as much is seen as usual, and shadows are as much coarser
  shot.eye.halfHeight *= kWide;
  // A lower sun than the fixture's, at about 31 degrees, so that light strikes the roofs at a
  // flatter angle.
  shot.ambience.sunDirection = glm::normalize(Vec3(-1, 0.6f, 0));
  // What throws the shadows has fewer triangles than what is seen, and so never quite the same shape.
  const Color red = Color::Hex(0xE8694A);
  std::vector<Mesh::Level> levels(2);
  levels[0] = {.data = BoxMesh({-4, -0.2f, -4}, {4, 0, 4}, red), .height = 0.02f};
  // Its top is 0.08 above that of the finer level. Where this shape throws the shadow and the
  // other is seen, the roof lies a little below what shades it, and needs some leeway to stay lit.
  levels[1].data = BoxMesh({-4, -0.2f, -4}, {4, 0.08f, 4}, red);
  const auto slab = std::make_shared<Mesh>(std::move(levels));
  std::vector<Vec2> places;
  for (int i = 0; i < 16; ++i) {
    // Sixteen roofs stand in a grid at -24, -8, 8 and 24, within the 40 units seen to each side.
    // Each is turned 0.4 radians further than the last, nearly a full circle in all, and then
    // tilted by 40 degrees, so that they meet the sun at many angles.
    const Vec2 place = places.emplace_back(float(i % 4) * 16 - 24, float(i / 4) * 16 - 24);
    const Mat4 turned = glm::rotate(At({place.x, 3, place.y}), float(i) * 0.4f, Vec3(0, 1, 0));
    world.Add(slab, glm::rotate(turned, glm::radians(40.f), Vec3(1, 0, 0)));
  }
  std::vector<float> first;
  for (int picture = 0; picture < 10; ++picture) {
    renderer.Draw(world, shot, target);
    for (size_t i = 0; i < places.size(); ++i) {
      float darkest = 1;
      // Five spots on each roof are read and the darkest counts, so a stripe of shadow that misses
      // the middle can be found too.
      for (const Vec2 aside : {Vec2(0), Vec2(1, 1), Vec2(-1, 1), Vec2(1, -1), Vec2(-1, -1)})
        darkest = std::min(darkest, Seen((places[i].x + aside.x) / kWide, (places[i].y + aside.y) / kWide).r);
      // Each roof is measured against its own first picture. One that faces away from the sun is
      // dark from the start, and that is no failure.
      if (picture == 0) first.push_back(darkest);
      EXPECT_GT(darkest, first[i] * 0.95f) << "roof " << i << " in picture " << picture;
    }
  }
}

TEST_F(RendererTest, AFigureThatStandsFreeHasSoftShadows) {
  shot.background = Color{0, 0, 0, 0};
  world.Add(Box({-9, -1, -9}, {9, 0, 9}, Color::Hex(0xFFFFFF)), Mat4(1), {.castsShadow = false});
  world.Add(Box({-1, 0, -4}, {1, 2, 4}, Color::Hex(0xE8694A)), Mat4(1));
  gl::Framebuffer large({1000, 1000}, gl::Format::Rgba8);
  renderer.Draw(world, shot, large);
  const Bitmap image = large.Read();
  // The green of a pixel in row 500, which is z = 0. A unit has 50 pixels here, so column 600 is x
  // = 2 and column 700 is x = 4.
  const auto green = [&](int x) { return int(image.pixels[size_t(500 * 1000 + x) * 4 + 1]); };
  const int shade = green(600), sunlight = green(700);
  ASSERT_GT(sunlight, shade + 50);
  int steps = 0;
  // The box is 2 high and ends at x = 1, so its shadow ends at x = 3, column 650, midway between
  // the two. A hard edge would jump from shade to sunlight there; a soft one has several pixels
  // that are clearly neither.
  for (int x = 600; x < 700; ++x) steps += green(x) > shade + 5 && green(x) < sunlight - 5;
  EXPECT_GT(steps, 2);
}

TEST_F(RendererTest, ThinThingsAreSharpInAViewThatRests) {
  const Color wood = Color::Hex(0x7E5238);
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xFFFFFF)), Mat4(1), {.castsShadow = false});
  // A broad board of the same wood, whose middle shows the colour that a stripe would have if
  // nothing were blurred.
  world.Add(Box({-8, 0, -8}, {-4, 0.1f, 8}, wood), Mat4(1), {.castsShadow = false});
  for (float x : {0.f, 0.2f, 0.4f, 0.6f})  // a pixel wide, as are the gaps between them
    world.Add(Box({x, 0, -8}, {x + 0.1f, 0.1f, 8}, wood), Mat4(1), {.castsShadow = false});
  for (int picture = 0; picture < 20; ++picture) renderer.Draw(world, shot, target);
  const float contrast = Seen(8, 0).b - Seen(-6, 0).b;
  // Half a pixel to either side of the stripe's left edge: for 0.2 these are pixel 101, a gap, and
  // pixel 102, wood. The two inner stripes are taken, which have neighbours on both sides.
  for (float x : {0.2f, 0.4f}) EXPECT_GT(Seen(x - 0.05f, 0).b - Seen(x + 0.05f, 0).b, contrast * 0.8f) << x;
}

TEST_F(RendererTest, NothingStaysBehindInAViewThatRests) {
  renderer.SetQuality(kGrowing);
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1));
  const InstanceId walker = world.Add(Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A)), At({-5, 0, 0}));
  // The longer the rest, the more older pictures there may be to shine through, so short and long
  // ones are tried. The box ends each round at -5, where it began.
  for (int rest : {1, 3, 8, 20}) {
    for (int picture = 0; picture < rest; ++picture) renderer.Draw(world, shot, target);
    const Color ground = Seen(5, 5);
    for (float x : {0.f, 5.f, -5.f}) {
      world.Move(walker, At({x, 0, 0}));
      renderer.Draw(world, shot, target);
      // The places are 5 units apart, while the box and its shadow reach no further than 2 to the
      // right. So the two places without the box have to look like free ground in the very first
      // picture after a move.
      for (float place : {0.f, 5.f, -5.f}) {
        if (place == x) {
          EXPECT_GT(Seen(place, 0).r, Seen(place, 0).g * 1.5f) << rest;
        } else {
          EXPECT_NEAR(Seen(place, 0).r, ground.r, 0.03f) << "at " << place << " after " << rest;
        }
      }
    }
  }
}

TEST_F(RendererTest, ShadowsOnTheSeaDoNotFlickerInAViewThatRests) {
  renderer.SetQuality(kGrowing);
  const Color sea = Color::Hex(0x2783B0);
  // Nothing is painted on it, so it is all water, and with one colour for all three kinds of water
  // no border between them is seen.
  world.terrain = std::make_shared<Terrain>(Rect{-20, -20, 40, 40},
                                            GroundColors{.shoreWater = sea, .water = sea, .deepWater = sea});
  // Adds up how much the pixels change from one picture to the next. The boat is there both times,
  // so the two sums differ by what its shadow does.
  const auto bustle = [&](bool hasShadow) {
    const InstanceId boat = world.Add(Box({-2, 2, -6}, {2, 2.2f, 6}, Color::Hex(0xE8694A)), At({0, 0, 0}),
                                      {.castsShadow = hasShadow});
    double sum = 0;
    Bitmap before;
    for (int picture = 0; picture < 30; ++picture) {
      shot.time += 1 / 30.;
      renderer.Draw(world, shot, target);
      Bitmap now = target.Read();
      // The first pictures are left out so that the view can settle; the pictures 21 to 29 give
      // nine differences. This also keeps the loop from reading the empty bitmap that stands there
      // before the first picture.
      for (size_t i = 0; picture > 20 && i < now.pixels.size(); ++i)
        sum += std::abs(now.pixels[i] - before.pixels[i]);
      before = std::move(now);
    }
    world.Remove(boat);
    return sum;
  };
  const double waves = bustle(false);
  // The waves move with the time of the shot, so the sum is not expected to be 0. A shadow may add
  // a tenth to it.
  EXPECT_LT(bustle(true), waves * 1.1);
}

TEST_F(RendererTest, WhatMovesIsWholeInAViewThatRests) {
  const Color wood = Color::Hex(0x7E5238), cloth = Color::Hex(0xB4B4B4);
  const Look look{.castsShadow = false};
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xFFFFFF)), Mat4(1), look);
  world.Add(Box({-9, 0, -8}, {-7, 0.1f, 8}, wood), Mat4(1), look);
  world.Add(Box({-6, 0, -8}, {-4, 0.1f, 8}, cloth), Mat4(1), look);
  const InstanceId sail = world.Add(Box({-0.5f, 0, -8}, {0.5f, 0.1f, 8}, cloth), Mat4(1), look),
                   mast = world.Add(Box({-0.1f, 0, -8}, {0.1f, 0.2f, 8}, wood), Mat4(1), look);
  for (int picture = 0; picture < 20; ++picture) renderer.Draw(world, shot, target);
  // Measured on broad boards that never move: cloth less wood. It tells how far the mast should
  // stand out from its sail.
  const float contrast = Seen(-5, 0).b - Seen(-8, 0).b;
  for (int picture = 1; picture < 7; ++picture) {
    // A step is 1.2 units and the sail is 1 wide, so it never overlaps its last place, and what
    // was there before is of no use for the new picture.
    const float x = 1.2f * float(picture);
    for (const InstanceId part : {sail, mast}) world.Move(part, At({x, 0, 0}));
    renderer.Draw(world, shot, target);
    // The mast is two pixels wide, and its edges may be rounded to either side. The darkest of
    // three spots finds it in any case.
    const float darkest = std::min({Seen(x - 0.1f, 0).b, Seen(x, 0).b, Seen(x + 0.1f, 0).b});
    EXPECT_GT(Seen(x + 0.3f, 0).b - darkest, contrast * 0.7f) << "in picture " << picture;
  }
}

TEST_F(RendererTest, WhatWalksIsSharpWhileTheViewMoves) {
  renderer.SetQuality({.tier = Quality::Tier::Plain, .scale = 0.5f});
  const Color wood = Color::Hex(0x7E5238);
  const Look look{.castsShadow = false};
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xFFFFFF)), Mat4(1), look);
  // The board runs along the way of the eye and far beyond the picture, so it gives the full
  // contrast wherever the eye is.
  world.Add(Box({-4, 0, -50}, {-3, 0.1f, 50}, wood), Mat4(1), look);
  constexpr std::array kStripes{0.f, 0.4f, 0.8f};  // two pixels wide, as are the gaps between them
  std::vector<InstanceId> stripes;
  for (const float x : kStripes)
    stripes.push_back(world.Add(Box({x, 0, -2}, {x + 0.2f, 0.1f, 2}, wood), Mat4(1), look));
  renderer.Draw(world, shot, target);
  for (int picture = 1; picture < 12; ++picture) {
    const float way = 0.1f * float(picture);
    shot.eye.position.z = 3 * way;
    // In the picture the stripes go one pixel to the right and one back each time: the eye is 3 *
    // way ahead and they are at 2 * way, which leaves -way. They thus move against the ground as
    // well as against the picture.
    for (const InstanceId stripe : stripes) world.Move(stripe, At({way, 0, 2 * way}));
    renderer.Draw(world, shot, target);
    const float contrast = Seen(8, 0).b - Seen(-3.5f, 0).b;
    for (const float x : kStripes)
      EXPECT_GT(Seen(way + x + 0.35f, -way).b - Seen(way + x + 0.15f, -way).b, contrast * 0.8f) << picture;
  }
}

// Pictures are drawn aside in turn: a sail may be back at the same place whenever one is like an older one.
TEST_F(RendererTest, WhatTurnsRoundIsWholeInAViewThatRests) {
  const Look look{.castsShadow = false};
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1), look);
  const InstanceId sail =
      world.Add(Box({-0.5f, 0, -8}, {0.5f, 0.1f, 8}, Color::Hex(0xE8694A)), Mat4(1), look);
  constexpr std::array kPlaces{-6.f, -3.f, 0.f, 3.f, 6.f};
  for (int picture = 0; picture < 30; ++picture) {
    const float now = kPlaces[size_t(picture) % kPlaces.size()];
    world.Move(sail, At({now, 0, 0}));
    renderer.Draw(world, shot, target);
    // Both sides are yes or no, so this fails when the sail is missing where it is, and also when
    // it is still seen where it is not.
    for (const float place : kPlaces)
      EXPECT_EQ(Seen(place, 0).r > Seen(place, 0).g * 1.5f, place == now)
          << place << " in picture " << picture;
  }
}

TEST_F(RendererTest, LooksChangeWhatIsSeen) {
  auto box = Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A));
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xFFFFFF)), Mat4(1), {.castsShadow = false});
  const InstanceId ghost = world.Add(box, Mat4(1));
  for (auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier});
    world.SetLook(ghost, {.wash = Color::Hex(0x6DB944)});
    renderer.Draw(world, shot, target);
    EXPECT_GT(Seen(0, 0).g, Seen(0, 0).r * 1.2f);

    // The washed box has little blue and the white ground a lot, so blue tells how much of the
    // ground shines through.
    const float solid = Seen(0, 0).b;
    world.SetLook(ghost, {.tint = {1, 1, 1, 0.3f}, .wash = Color::Hex(0x6DB944)});
    renderer.Draw(world, shot, target);
    EXPECT_GT(Seen(0, 0).b, solid + 0.1f);

    // This look has neither a wash nor a tint, so the box has to be red again, inside its blue
    // line.
    world.SetLook(ghost, {.outline = Color::Hex(0x0000FF)});
    renderer.Draw(world, shot, target);
    EXPECT_GT(Seen(-1.04f, 0).b, Seen(-1.04f, 0).r * 2);
    EXPECT_GT(Seen(0, 0).r, Seen(0, 0).b);
  }
}

TEST_F(RendererTest, NightIsDarkButForTheLamps) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xEBCB94)), Mat4(1));
  world.lamps.push_back({{-5, 2, 0}});
  renderer.Draw(world, shot, target);
  // By day the place under the lamp must look like the one 10 units from it, so that the
  // difference at night comes from the lamp.
  EXPECT_NEAR(Seen(-5, 0).r, Seen(5, 0).r, 0.02f);
  const float noon = Seen(5, 0).r;
  shot.ambience = Ambience::Night();
  renderer.Draw(world, shot, target);
  EXPECT_LT(Seen(5, 0).r, noon * 0.8f);
  EXPECT_GT(Seen(5, 0).b, Seen(5, 0).r);
  EXPECT_GT(Seen(-5, 0).r, Seen(-5, 0).b * 1.2f);
}

TEST_F(RendererTest, EachLampHasItsOwnPoolOfLight) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xEBCB94)), Mat4(1));
  world.lamps = {{{-5, 2, 0}}, {{5, 2, 0}}};
  shot.ambience = Ambience::Night();
  renderer.Draw(world, shot, target);
  // Red by blue says how much of the light is lamplight, however bright the spot is.
  const auto warmth = [&](float x) { return Seen(x, 0).r / Seen(x, 0).b; };
  EXPECT_GT(warmth(-5), warmth(0) * 1.4f);
  EXPECT_NEAR(warmth(-5), warmth(5), 0.05f);
}

TEST_F(RendererTest, HousesStandInTheLightOfLamps) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xEBCB94)), Mat4(1), {.castsShadow = false});
  world.lamps = {{{-2.5f, 2, 0}}};
  shot.ambience = Ambience::Night();
  const auto warmth = [&](float x) { return Seen(x, 0).r / Seen(x, 0).b; };
  renderer.Draw(world, shot, target);
  const float before = warmth(1.5f);
  // Both places are 4 units from the lamp, one to each side, so they start equal. The house then
  // stands between the lamp and 1.5, while -6.5 has nothing in its way and shows that the lamp
  // itself has not changed.
  EXPECT_NEAR(before, warmth(-6.5f), 0.05f);
  const InstanceId house = world.Add(Box({-0.5f, 0, -4}, {0.5f, 5, 4}, Color::Hex(0xE8694A)), Mat4(1));
  renderer.Draw(world, shot, target);
  EXPECT_LT(warmth(1.5f), before * 0.8f);
  EXPECT_NEAR(warmth(-6.5f), before, 0.05f);
  world.Remove(house);
  renderer.Draw(world, shot, target);
  EXPECT_NEAR(warmth(1.5f), before, 0.05f);
}

TEST_F(RendererTest, PostsThrowShadowsFromLamps) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xEBCB94)), Mat4(1), {.castsShadow = false});
  world.lamps = {{{-3, 2, 0}}};
  shot.ambience = Ambience::Night();
  // Without the sun, the shadow that is looked for can come from the lamp.
  shot.ambience.sun = Vec3(0);
  world.Add(Box({-0.1f, 0, -0.1f}, {0.1f, 1.8f, 0.1f}, Color::Hex(0xB9824F)), Mat4(1));
  renderer.Draw(world, shot, target);
  // The post stands on the line from the lamp to this spot. The spots 1.2 to either side are even
  // a little further from the lamp, yet have to be lighter.
  EXPECT_LT(Seen(0.8f, 0).r, Seen(0.8f, 1.2f).r * 0.9f);
  EXPECT_NEAR(Seen(0.8f, 1.2f).r, Seen(0.8f, -1.2f).r, 0.03f);
}

TEST_F(RendererTest, LampsShineThroughCrops) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xEBCB94)), Mat4(1), {.castsShadow = false});
  world.lamps = {{{0, 2, 0}}};
  shot.ambience = Ambience::Night();
  const Vec3 low(-0.3f, 0, -2), high(0.3f, 1.6f, 2);
  const Color green = Color::Hex(0x6FB544);
  // Two boxes of the same size and colour stand equally far from the lamp, and the right one alone
  // is made of leaf. The spots at -3 and 3 are just behind them, so the surface makes the
  // difference.
  world.Add(Box(low, high, green), At({-2, 0, 0}));
  world.Add(std::make_shared<Mesh>(BoxMesh(low, high, green, Surface::Leaf)), At({2, 0, 0}));
  renderer.Draw(world, shot, target);
  const auto warmth = [&](float x) { return Seen(x, 0).r / Seen(x, 0).b; };
  EXPECT_GT(warmth(3), warmth(-3) * 1.2f);
}

TEST_F(RendererTest, CrownsThrowNoShadowsAsideOfTheirOwn) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xEBCB94)), Mat4(1), {.castsShadow = false});
  world.lamps = {{{-7, 2.5f, 3}}};
  shot.ambience = Ambience::Night();
  shot.ambience.sun = Vec3(0);
  const MeshData crown = BoxMesh({-1, 1, -1}, {1, 4, 1}, Color::Hex(0x6FB544), Surface::Leaf);
  world.Add(std::make_shared<Mesh>(crown), At({-7, 0, 0}));
  renderer.Draw(world, shot, target);
  // The two spots mirror each other about the crown's middle at x = -7. Light on its way to the
  // right one passes the crown's near corner at about x = -5.6, clear of its side at -6, so
  // neither spot should be shaded.
  EXPECT_NEAR(Seen(-4.5f, -0.5f).r, Seen(-9.5f, -0.5f).r, 0.03f);
}

TEST_F(RendererTest, RoofsKeepTheirColourAtNight) {
  world.Add(Box({-9, 0, -9}, {0, 1, 9}, Color::Hex(0xE8694A)), Mat4(1));
  world.Add(Box({0, 0, -9}, {9, 1, 9}, Color::Hex(0x3E9F96)), Mat4(1));
  shot.ambience = Ambience::Night();
  renderer.Draw(world, shot, target);
  // By its own colour the red roof has 232 parts of red to 105 of green, and the other 159 of
  // green to 62 of red. Night light is poor in red, so the second can reach more than its 2.6 to
  // 1.
  EXPECT_GT(Seen(-5, 0).r, Seen(-5, 0).g * 1.6f);
  EXPECT_GT(Seen(5, 0).g, Seen(5, 0).r * 3);
}

TEST_F(RendererTest, LampsLightWhatFacesThem) {
  // The eye looks down on two walls that lean to the left, and sees their right sides.
  const auto wall = Box({-0.05f, -1, -1}, {0.05f, 1, 1}, Color::Hex(0xFBEBCB));
  const auto leaning = [](float x, float degrees) {
    return glm::rotate(At({x, 0.5f, 0}), glm::radians(degrees), Vec3(0, 0, 1));
  };
  world.Add(wall, leaning(-2, 30));
  world.Add(wall, leaning(2, 30));
  world.lamps = {{{0, 2, 0}}};
  shot.ambience = Ambience::Night();
  shot.ambience.sun = Vec3(0);
  renderer.Draw(world, shot, target);
  // Both walls are 2 units from the lamp. The right side of the left wall faces it, while that of
  // the right wall is turned away.
  EXPECT_GT(Seen(-2, 0).r, Seen(2, 0).r * 1.3f);
}

TEST_F(RendererTest, SparksAreSeenAtNight) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1));
  world.dots = {
      {.position = {0, 1, 0}, .size = 2, .color = Color::Hex(0xFFB441), .shape = Dot::Shape::Spark}};
  renderer.Draw(world, shot, target);
  EXPECT_NEAR(Seen(0, 0).r, Seen(3, 0).r, 0.01f);
  shot.ambience = Ambience::Night();
  renderer.Draw(world, shot, target);
  EXPECT_GT(Seen(0, 0).r, Seen(3, 0).r + 0.3f);
}

TEST_F(RendererTest, RainFallsOnlyInTheLightOfARainyDay) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x4A3347)), Mat4(1));
  // The rain is looked for in the middle of its dot, the ring 4 units aside of its own.
  for (const auto& [shape, x] : {std::pair(Dot::Shape::Rain, 0.f), {Dot::Shape::Ring, 4.f}}) {
    world.dots = {
        {.position = {0, 1, 0}, .size = 10, .color = Color::Hex(0xFFFFFF), .shape = shape, .glow = 1}};
    for (const float wet : {0.f, 0.3f, 1.f}) {
      shot.ambience.rain = wet;
      renderer.Draw(world, shot, target);
      // At 0.3 nothing may show yet, the same as in dry weather; the drops stand out from the dark
      // ground when it is fully wet.
      EXPECT_EQ(Seen(x, 0).g > Seen(9, 9).g + 0.2f, wet == 1) << int(shape) << " " << Seen(x, 0).g;
    }
  }
}

// It lies in the ground by half, and whoever looks down on it would see where.
TEST_F(RendererTest, TheGroundCutsOffNoMist) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x4A3347)), Mat4(1));
  shot.eye.position = {0, 20, -20};
  shot.eye.rotation = glm::angleAxis(glm::radians(45.f), Vec3(1, 0, 0));
  for (const auto shape : {Dot::Shape::Puff, Dot::Shape::Soft}) {
    world.dots = {{.size = 10, .color = Color::Hex(0xFFFFFF), .shape = shape, .glow = 1}};
    renderer.Draw(world, shot, target);
    // The eye looks at the origin from the side now, so the second number goes up the picture and
    // no longer along z. The upper spot shows that there is mist at all, and the lower one, where
    // the ground could hide it, has to be as light.
    EXPECT_GT(Seen(0, 2).g, Seen(9, 9).g + 0.2f) << int(shape);
    EXPECT_NEAR(Seen(0, -2).g, Seen(0, 2).g, 0.1f) << int(shape);
  }
}

TEST_F(RendererTest, SnowLiesOnWhatStandsStillAndIsHigh) {
  auto box = Box({-1, 0, -1}, {1, 3, 1}, Color::Hex(0xE8694A));
  world.Add(box, Mat4(1));
  world.Add(Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A)), At({0, 0, 5}));
  const InstanceId walker = world.Add(box, At({5, 0, 0})), tapped = world.Add(box, At({0, 0, -5}));
  shot.ambience.snow = 1;
  // The first picture shows all four boxes at rest. What happens to two of them afterwards is then
  // a change to things that have already been drawn.
  renderer.Draw(world, shot, target);
  world.Move(walker, At({6, 0, 0}));
  // Squeezed and lifted, but still on the same spot of ground, unlike the walker, which goes a
  // unit aside.
  world.Move(tapped, glm::scale(At({0, 0.2f, -5}), Vec3(1.1f, 0.9f, 1.1f)));
  renderer.Draw(world, shot, target);
  EXPECT_NEAR(Seen(0, 0).r, Seen(0, 0).g, 0.1f);
  EXPECT_NEAR(Seen(0, -5).r, Seen(0, -5).g, 0.1f) << "a house that hops keeps its snow";
  EXPECT_GT(Seen(6, 0).r, Seen(6, 0).g * 1.5f);
  EXPECT_GT(Seen(0, 5).r, Seen(0, 5).g * 1.5f) << "people need what stands there";
}

// Before its own likeness, what fades can't be told from it.
TEST_F(RendererTest, WhatFadesKeepsItsSnow) {
  auto box = Box({-1, 0, -1}, {1, 3, 1}, Color::Hex(0xE8694A));
  world.Add(box, Mat4(1));
  const InstanceId faded = world.Add(box, At({0, 0.1f, 0}));
  for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High})
    for (const float snow : {0.f, 0.5f, 1.f}) {
      renderer.SetQuality({.tier = tier});
      shot.ambience.snow = snow;
      const auto look = [&](float solid) {
        // Without a shadow of its own, the upper box can't darken the one beneath it, which shows
        // through more and more as it fades.
        world.SetLook(faded, {.tint = {1, 1, 1, solid}, .castsShadow = false});
        renderer.Draw(world, shot, target);
        return Seen(0, 0);
      };
      const Color before = look(1);
      for (const float solid : {0.9f, 0.5f, 0.2f}) {
        const Color now = look(solid);
        EXPECT_LT(glm::distance(Vec3(now.r, now.g, now.b), Vec3(before.r, before.g, before.b)), 0.03f)
            << "so solid: " << solid << ", in so much snow: " << snow;
      }
    }
}

TEST_F(RendererTest, WhatIsSeenThroughKeepsItsShadow) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1));
  const InstanceId house = world.Add(Box({-1, 0, -4}, {1, 5, 4}, Color::Hex(0xE8694A)), Mat4(1));
  const auto shaded = [&](float solid) {
    world.SetLook(house, {.tint = {1, 1, 1, solid}});
    renderer.Forget();  // a view that rests shows the last few pictures together
    renderer.Draw(world, shot, target);
    std::vector<float> green;
    // The house is 5 high and its shadow reaches from x = 1 to x = 6, so the whole grid lies
    // within it. With a spot every 0.2 units, a shadow with holes or a pattern in it would be
    // found.
    for (float x = 2; x < 4; x += 0.2f)
      for (float z = -2; z < 2; z += 0.2f) green.push_back(Seen(x, z).g);
    return green;
  };
  for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier});
    const std::vector<float> whole = shaded(1);
    // Makes sure that there is a shadow before others are compared with it. The target still holds
    // the picture of the solid house.
    ASSERT_LT(whole.front(), Seen(9, 0).g - 0.1f);
    for (const float solid : {0.75f, 0.28f}) {
      const std::vector<float> glass = shaded(solid);
      for (size_t i = 0; i < whole.size(); ++i)
        EXPECT_NEAR(glass[i], whole[i], 0.02f) << "so solid: " << solid;
    }
  }
}

TEST_F(RendererTest, SnowHasTheSameBlueShadeAllDay) {
  const Color grass = Color::Hex(0x82BC50), path = Color::Hex(0xDDB67C), sea = Color::Hex(0x2783B0);
  world.terrain = std::make_shared<Terrain>(
      Rect{-40, -40, 80, 80}, GroundColors{grass, grass, path, path, path, path, path, sea, sea, sea});
  world.terrain->Paint(Terrain::Land, Terrain::Disc({0, 0}, 38));
  // With 19 units of height the shade reaches from x = -11 to x = 8, beyond the last spot looked
  // at, which is 6.
  world.Add(Box({-14, 0, -30}, {-11, 19, 30}, grass), Mat4(1));  // its shade covers most of what is seen
  for (const Ambience& hour : {Ambience::Morning(), Ambience::Noon(), Ambience::Nightfall()})
    for (const auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
      renderer.SetQuality({.tier = tier});
      shot.ambience = hour;
      // Each hour brings its own sun; pointing it the same way again keeps the shade where the
      // spots are.
      shot.ambience.sunDirection = glm::normalize(Vec3(-1, 1, 0));
      shot.ambience.snow = 1;
      renderer.Draw(world, shot, target);
      for (float x = -9; x <= 6; x += 3)
        for (float z = -9; z <= 9; z += 3) {
          const Color shade = Seen(x, z);
          EXPECT_GT(shade.g, shade.r) << "violet at " << x << ", " << z;
          EXPECT_GT(shade.r, shade.b * 0.7f) << "too strong at " << x << ", " << z;
        }
    }
}

TEST_F(RendererTest, IslandsHaveGroundPathsAndWater) {
  const Color grass = Color::Hex(0x82BC50), path = Color::Hex(0xDDB67C), sea = Color::Hex(0x2783B0);
  world.terrain = std::make_shared<Terrain>(
      Rect{-40, -40, 80, 80}, GroundColors{grass, grass, path, path, path, path, path, sea, sea, sea});
  Terrain& terrain = *world.terrain;
  // The terrain is drawn once before anything is painted, so the later pictures also show that
  // changes to it are taken up.
  renderer.Draw(world, shot, target);
  EXPECT_GT(Seen(0, 0).b, Seen(0, 0).r);  // only water so far

  terrain.Paint(Terrain::Land, Terrain::Disc({-10, 0}, 16));
  terrain.Paint(Terrain::Path, Terrain::Band({{-12, -4}, {4, -4}}, 2));
  renderer.Draw(world, shot, target);
  EXPECT_GT(Seen(-6, 5).g, Seen(-6, 5).r);
  EXPECT_GT(Seen(-6, -4).r, Seen(-6, -4).g);
  EXPECT_GT(Seen(9.5f, 9).b, Seen(9.5f, 9).r);

  // The land is a disc of 16 around x = -10, so the shore is at x = 6 and this place is 4 inside
  // it. The ground is flat at 0 further in, at sea level on the shore and lower beyond it.
  EXPECT_NEAR(terrain.Depth(Terrain::Land, {2, 0}), 4, 0.1f);
  EXPECT_EQ(terrain.HeightAt({-6, 0}), 0);
  EXPECT_NEAR(terrain.HeightAt({6, 0}), Terrain::kSeaLevel, 0.02f);
  EXPECT_LT(terrain.HeightAt({9, 0}), Terrain::kSeaLevel);

  terrain.Erase(Terrain::Path, Terrain::Box({-8, -6, 4, 4}, 0));
  renderer.Draw(world, shot, target);
  EXPECT_GT(Seen(-6, -4).g, Seen(-6, -4).r);
}

TEST_F(RendererTest, NoLinesRunAlongTheEdgesOfTrianglesHoweverFarOutTheyLie) {
  constexpr uint32_t kSides = 24;
  MeshData disc{{{{0, 0, 0}, {0, 1, 0}, {130, 188, 80, 255}}}, {}};
  for (uint32_t side = 0; side < kSides; ++side) {
    const float turn = glm::radians(360.f * float(side) / kSides);
    disc.vertices.push_back({{std::cos(turn), 0, std::sin(turn)}, {0, 1, 0}, {130, 188, 80, 255}});
    // A fan around the middle, which is vertex 0. The remainder closes it: the last triangle is
    // made of 0, 24 and 1.
    for (const uint32_t corner : {0u, 1 + side, 1 + (side + 1) % kSides}) disc.indices.push_back(corner);
  }
  renderer.SetQuality({.tier = Quality::Tier::High});
  shot.background = Color{0, 0, 0, 0};
  shot.eye = {.rotation = glm::angleAxis(glm::radians(26.f), Vec3(1, 0, 0)), .fieldOfView = 26};
  // So far out, neighbouring floats are about 0.00006 apart, much more than near the origin, and
  // whatever is reckoned from places in the world gets coarser.
  const Vec3 place(1000, 0, 1000);
  shot.eye.position = place + Vec3(0, 3, -6);
  world.Add(std::make_shared<Mesh>(disc), At(place));
  world.Add(Box({-0.2f, 0, -0.2f}, {0.2f, 1, 0.2f}, Color::Hex(0xE8694A)), At(place));  // throws a shadow
  renderer.Draw(world, shot, target);
  const Bitmap picture = target.Read();
  int lonely = 0;  // pixels of the disc that are darker, or lighter, than both above and below them
  // 800 bytes are one row of 200 pixels. The first and the last row are left out, as they lack a
  // neighbour.
  for (size_t i = 800; i + 800 < picture.pixels.size(); i += 4) {
    const uint8_t* rows[] = {&picture.pixels[i - 800], &picture.pixels[i], &picture.pixels[i + 800]};
    // All three pixels have to be solid and greener than red, which leaves out the empty
    // background and the red box.
    if (!std::ranges::all_of(rows, [](const uint8_t* one) { return one[3] == 255 && one[1] > one[0]; }))
      continue;
    const int below = rows[1][1] - rows[0][1], above = rows[1][1] - rows[2][1];
    // With 120 between 150 and 145 both differences are negative and the smaller is 25, so it
    // counts. At the edge of a shadow, as with 150, 120 and 119, the signs differ and it does not.
    lonely += below * above > 0 && std::min(std::abs(below), std::abs(above)) > 10;
  }
  EXPECT_EQ(lonely, 0);
}

TEST_F(RendererTest, ViewportsShareATarget) {
  world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0xE8694A)), Mat4(1));
  for (auto tier : {Quality::Tier::Plain, Quality::Tier::High}) {
    renderer.SetQuality({.tier = tier, .scale = 0.5f});
    // The round before left the right half here, and colours in the target, so both are set back.
    shot.viewport = {0, 0, 1, 1};
    shot.layers = 0;
    shot.background = Color{0, 0, 0, 0};
    target.Clear();
    renderer.Draw(world, shot, target);
    // No thing is on layer 0 and the background is clear, so a picture of nothing has to leave
    // nothing behind.
    EXPECT_EQ(Seen(0, 0).a, 0);
    shot.viewport = {0.5f, 0, 0.5f, 1};
    shot.layers = 1;
    renderer.Draw(world, shot, target);
    // The second picture fills the right half alone; the left one must stay as empty as it was.
    EXPECT_EQ(Seen(-5, 5).a, 0);
    EXPECT_EQ(Seen(5, 5).a, 1);
    EXPECT_GT(Seen(5, 5).r, Seen(5, 5).b);
  }
}

TEST_F(RendererTest, ShowsItsLastPictureAgainUntilTheEyeMoves) {
  world.Add(Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A)), Mat4(1));
  const InstanceId moving = world.Add(Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0x2783B0)), At({4, 0, 4}));
  EXPECT_FALSE(renderer.Repeat(world, shot, target));
  for (int picture = 0; picture < 3; ++picture) {
    // The box moves while the eye rests, so the last picture is not simply like those before it.
    world.Move(moving, At({4, 0, float(picture)}));
    renderer.Draw(world, shot, target);
  }
  const Bitmap last = target.Read();
  // The world changes after the last picture and the target is emptied. Repeat must therefore
  // bring the old picture back from what the renderer kept, without the new place of the box.
  world.Move(moving, At({-4, 0, 0}));
  target.Clear();
  ASSERT_TRUE(renderer.Repeat(world, shot, target));
  EXPECT_EQ(Difference(target.Read(), last), 0);
  shot.eye.position.x += 1;
  EXPECT_FALSE(renderer.Repeat(world, shot, target));
}

}  // namespace
}  // namespace engine
