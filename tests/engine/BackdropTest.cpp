/*
 * Draws a small scene again and again and checks, mostly by its pixels, how the renderer reuses
 * what it has painted of a view that rests. Draw moves the time on and paints a picture; Refine
 * gets a callback that tells the seconds left, so a test decides by its answers how fast the
 * machine seems to be. World, shot, target and renderer come from the fixture and carry over from
 * step to step. The usual path is Rest, then a change to the world, the light or the eye, then one
 * or more pictures, and at last a look at pixels, TriangleCount or HadBackdrop.
 */
#include <atomic>
#include <thread>

#include "tests/engine/RendererFixture.h"

namespace engine {
namespace {

// A view that rests, on a machine with time to spare.
struct BackdropTest : RendererFixture {
  void SetUp() override {
    RendererFixture::SetUp();
    // The ground has most green, the three boxes most red and 0x2783B0, which many tests add, most
    // blue. Comparing two parts of one pixel therefore tells which of them is seen there.
    renderer.SetQuality(kGrowing);
    world.Add(Box({-50, -1, -50}, {50, 0, 50}, Color::Hex(0x82BC50)), Mat4(1));
    for (const float x : {-6.f, 0.f, 6.f})
      world.Add(Box({-1, 0, -1}, {1, 3, 1}, Color::Hex(0xE8694A)), At({x, 0, 6}));
  }
  // A second of it.
  void Rest() {
    // Each round moves the time on by 0.07 + 1/30, about 0.103, so thirty of them cover some 3.1
    // seconds of the scene. The callback always answers one second, so Refine is never told that
    // time has run out.
    for (int picture = 0; picture < 30; ++picture) {
      shot.time += 0.07;  // long enough for new light
      Draw();
      renderer.Refine(world, shot, target, [] { return 1.; });
    }
  }
  void Draw() {
    shot.time += 1 / 30.;
    renderer.Draw(world, shot, target);
  }
  // Each work takes 6 ms, and the next picture is 10 ms late before the first.
  void RefineLate() {
    // The exchange hands out the old value and stores the next: Refine hears -0.01, then -0.016,
    // then -0.022. Asking is what makes the time pass here.
    double left = -0.01;
    renderer.Refine(world, shot, target, [&] { return std::exchange(left, left - 0.006); });
  }
};

TEST_F(BackdropTest, AViewThatRestsBecomesTheFinePicture) {
  // The default quality gives the picture to compare with. It has to be read before kGrowing
  // returns, as both are drawn into the same target.
  renderer.SetQuality({});
  Draw();
  const Bitmap fine = target.Read();
  renderer.SetQuality(kGrowing);
  Draw();
  const double atFirst = Difference(target.Read(), fine);
  Rest();
  // Both hold light in numbers of their own: one of a colour's parts may be a step off all over.
  EXPECT_LT(Difference(target.Read(), fine), std::min(atFirst / 5, 0.5));
}

TEST_F(BackdropTest, WhatMovesThroughItLeavesNoTrace) {
  const InstanceId walker = world.Add(Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0x2783B0)), At({-8, 0, 0}));
  Draw();
  // A tiny step and back to rest, so that the shade is measured beside a walker that has already
  // been moved once.
  world.Move(walker, At({-8, 0, -0.1f}));
  Rest();
  const Color ground = Seen(5, 0), shade = Seen(-6.4f, 0);
  EXPECT_LT(shade.g, ground.g * 0.8f);
  // The walker is 1 high and its shadow falls as far to the right as it is high, so with the
  // walker at x the shadow covers x + 1 to x + 2. The reading at x + 1.6 lies in it and the one at
  // x - 1.6 is clear ground, just left of the walker's edge at x - 1.
  for (float x = -8; x < 8; x += 0.5f) {
    world.Move(walker, At({x, 0, 0}));
    Draw();
    for (const float aside : {-0.8f, 0.f, 0.8f}) EXPECT_GT(Seen(x + aside, 0).b, Seen(x + aside, 0).r) << x;
    EXPECT_NEAR(Seen(x + 1.6f, 0).g, shade.g, 0.03f) << "its shadow comes along to " << x;
    EXPECT_NEAR(Seen(x - 1.6f, 0).g, ground.g, 0.01f) << "nothing stays behind at " << x;
  }
}

// Compares the shadow of a wall that rests with that of one that keeps moving, on three strips of
// different colours and on the bare ground between them at z = -6.
TEST_F(BackdropTest, AllShadeHasOneColour) {
  const std::shared_ptr<Mesh> wall = Box({-0.3f, 0, -3}, {0.3f, 2, 3}, Color::Hex(0x2783B0));
  // A wall reaches 0.3 to each side and is 2 high, so its shadow lies from 0.3 to 2.3 beside its
  // middle; 1.3 is the centre of that.
  constexpr float kStanding = -8, kMoving = 2, kInShade = 1.3f;
  world.Add(wall, At({kStanding, 0, -5}));
  const InstanceId moving = world.Add(wall, At({kMoving, 0, -5}));
  for (int row = 0; row < 3; ++row)
    world.Add(Box({-50, 0, -0.6f}, {50, 0.02f, 0.6f},
                  std::array{Color::Hex(0x95623F), Color::Hex(0xFFF8EA), Color::Hex(0x6FB544)}[size_t(row)]),
              At({0, 0, -7 + float(row) * 2}));
  for (const Ambience& light : {Ambience::Noon(), Ambience::Night()}) {
    // Each light brings a sun direction of its own. The old one is put back, or the shadows would
    // leave the points that are read below.
    const Vec3 sun = shot.ambience.sunDirection;
    shot.ambience = light;
    shot.ambience.sunDirection = sun;
    for (int picture = 0; picture < 60; ++picture) {
      // A thousandth to and fro keeps the wall moving in every picture, yet leaves its shadow over
      // the same points.
      world.Move(moving, At({kMoving + 0.001f * float(picture % 2), 0, -5}));
      Draw();
      renderer.Refine(world, shot, target, [] { return 1.; });
    }
    ASSERT_TRUE(renderer.HadBackdrop());
    for (const float z : {-7.f, -6.f, -5.f, -3.f}) {
      const Color sunny = Seen(kMoving - 1, z), rests = Seen(kStanding + kInShade, z),
                  moves = Seen(kMoving + kInShade, z);
      EXPECT_LT(moves.g, sunny.g * 0.9f);
      for (const auto part : {&Color::r, &Color::g, &Color::b})
        EXPECT_NEAR(moves.*part, rests.*part, 0.02f) << z;
    }
  }
}

TEST_F(BackdropTest, WhatFliesThrowsItsShadowFarAside) {
  const InstanceId bird = world.Add(Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0x2783B0)), At({-9, 5, 0}));
  Rest();
  const float ground = Seen(0, -5).g;
  // At height h the shadow lies about h to the right of the bird. From x = -9 at height 5 the
  // reading is at -9 + 5 + 0.6 = -3.4, far from the bird itself. The bound x + height < 9 keeps
  // the shadow near the middle of the scene.
  for (const float height : {1.f, 5.f, 8.f})
    for (float x = -9; x + height < 9; x += 0.5f) {
      world.Move(bird, At({x, height, 0}));
      Draw();
      ASSERT_TRUE(renderer.HadBackdrop());
      for (const float aside : {-0.8f, 0.f, 0.8f})
        EXPECT_LT(Seen(x + height + 0.6f, aside).g, ground * 0.8f) << "from " << x << " at height " << height;
    }
}

TEST_F(BackdropTest, WhatComesAndGoesIsSeenAtOnce) {
  Rest();
  const Color ground = Seen(-5, -5);
  // Three times over, as the second box appears where the first has just been taken away. One
  // picture after each change has to do, with no Refine between them.
  for (int times = 0; times < 3; ++times) {
    const InstanceId box =
        world.Add(Box({-0.5f, 0, -0.5f}, {0.5f, 1, 0.5f}, Color::Hex(0x2783B0)), At({0, 0, -5}));
    Draw();
    EXPECT_GT(Seen(0, -5).b, Seen(0, -5).r);
    EXPECT_LT(Seen(0.8f, -5).g, ground.g * 0.8f) << "its shadow";
    world.Remove(box);
    Draw();
    EXPECT_NEAR(Seen(0, -5).g, ground.g, 0.01f);
    EXPECT_NEAR(Seen(0.8f, -5).g, ground.g, 0.01f);
  }
}

// A tree turns from see-through to solid. Its way there is measured in every picture, to catch a
// jump on the way as well as a late second change.
TEST_F(BackdropTest, WhatWasSeenThroughComesBackInOneSoftChange) {
  // Steep sides look different in a fine picture.
  const InstanceId tree = world.Add(Box({-1, 0, -1}, {1, 3, 1}, Color::Hex(0x3E8E62)), At({0, 0, -5}));
  Rest();
  const Bitmap before = target.Read();
  world.SetLook(tree, {.tint = {1, 1, 1, 0.2f}});
  // Many pictures without Refine, so that the see-through state has settled before it is compared.
  for (int picture = 0; picture < 200; ++picture) Draw();
  const double whole = Difference(target.Read(), before);
  Bitmap last = target.Read();
  double largest = 0;
  constexpr int kFades = 5;  // pictures
  for (int picture = 1; picture < 200; ++picture) {
    // The opacity goes 0.36, 0.52, 0.68, 0.84 and is 1 from the fifth picture on. The loop runs on
    // long after that to see whether anything still changes.
    world.SetLook(tree, {.tint = {1, 1, 1, std::min(0.2f + 0.8f * float(picture) / kFades, 1.f)}});
    Draw();
    ASSERT_TRUE(renderer.HadBackdrop());
    const Bitmap now = target.Read();
    const double change = Difference(now, last);
    largest = std::max(largest, change);
    if (picture > 15) EXPECT_LT(change, whole * 0.01) << picture << ": it changes once more";
    last = now;
  }
  // No single picture may bring more than about a third of the whole change, though an even fade
  // over five pictures would need just a fifth each.
  EXPECT_LT(largest, whole * 0.35);
  EXPECT_LT(Difference(last, before), whole * 0.02);
}

TEST_F(BackdropTest, WhatStandsStillIsDrawnNoMore) {
  const InstanceId box =
      world.Add(Box({-0.5f, 0, -0.5f}, {0.5f, 1, 0.5f}, Color::Hex(0x2783B0)), At({0, 0, -5}));
  Rest();
  // Zero triangles, though the box is still in the world: what rests has been taken over into the
  // stored picture. The hole that its removal leaves must not cost any either.
  EXPECT_EQ(renderer.TriangleCount(), 0);
  world.Remove(box);  // and its mesh with it
  Draw();
  EXPECT_EQ(renderer.TriangleCount(), 0);
}

TEST_F(BackdropTest, ItFollowsTheDaylight) {
  Rest();
  const Color noon = Seen(-5, -5);
  // As while a window was open: the pictures of the resting view are gone.
  Quality coarser = kGrowing;
  coarser.scale = 0.8f;
  renderer.SetQuality(coarser);
  shot.ambience.sun *= 0.4f;
  Rest();
  EXPECT_LT(Seen(-5, -5).g, noon.g * 0.9f);
}

TEST_F(BackdropTest, TheLightOfALampGoesWithIt) {
  shot.ambience = Ambience::Night();
  // The dark reading is taken before there is a lamp. After the lamp goes, a single picture has to
  // come back to it.
  Draw();
  const Color dark = Seen(-5, -5);
  world.lamps.push_back({{-5, 2, -5}});
  Rest();
  EXPECT_GT(Seen(-5, -5).r, dark.r * 1.2f);
  world.lamps.clear();
  Draw();
  EXPECT_NEAR(Seen(-5, -5).r, dark.r, 0.03f);
}

TEST_F(BackdropTest, AHarvestDoesNotUndoIt) {
  const InstanceId crop = world.Add(Box({-1, 0, -1}, {1, 0.8f, 1}, Color::Hex(0x2783B0)), At({0, 0, -5}));
  Rest();
  world.Remove(crop);
  Draw();
  EXPECT_TRUE(renderer.HadBackdrop());
}

TEST_F(BackdropTest, WhatHappensOutOfSightDoesNotUndoIt) {
  Rest();
  // A mast beside the picture that is higher than the eye.
  world.Add(Box({-1, 0, -1}, {1, 25, 1}, Color::Hex(0x2783B0)), At({50, 0, 0}));
  Draw();
  EXPECT_TRUE(renderer.HadBackdrop());
}

TEST_F(BackdropTest, ACrowdThatComesToRestDoesNotUndoIt) {
  const std::shared_ptr<Mesh> chick = Box({-0.1f, 0, -0.1f}, {0.1f, 0.2f, 0.1f}, Color::Hex(0x2783B0));
  std::vector<InstanceId> crowd;
  // All hundred start on one spot and are spread out in one go: number 37 goes to x = 2.1, z =
  // -4.1. The sixteen further rests give the renderer time to take them in while HadBackdrop must
  // hold throughout.
  for (int i = 0; i < 100; ++i) crowd.push_back(world.Add(chick, At({0, 0, -5})));
  Draw();
  for (int i = 0; i < 100; ++i)
    world.Move(crowd[size_t(i)], At({float(i % 10) * 0.3f, 0, float(i / 10) * 0.3f - 5}));
  Rest();
  for (int second = 0; second < 16; ++second) {
    Rest();
    ASSERT_TRUE(renderer.HadBackdrop()) << second;
  }
  EXPECT_EQ(renderer.TriangleCount(), 0) << "all are part of it by now";
}

// Light and shade reach farther than the thing that they come from.
TEST_F(BackdropTest, WhatAChangeLightsOrShadesIsTrueWithinTheNextPictures) {
  // The rows below run in order and share built and the lamps, so each starts from what the row
  // before it left. After a row that removes the wall, built names nothing until the next wall is
  // made; moving a row can break the ones after it.
  const auto wall = [&](float height) {
    return world.Add(Box({-1, 0, -0.2f}, {1, height, 0.2f}, Color::Hex(0x2783B0)), At({4, 0, -4}));
  };
  InstanceId built = wall(2);
  struct Change {
    const char* name;
    Ambience light;
    std::function<void()> make;
  };
  for (const Change& change :
       {Change{"a wall goes by day", Ambience::Noon(), [&] { world.Remove(built); }},
        {"one is built", Ambience::Noon(), [&] { built = wall(1); }},
        {"it grows", Ambience::Noon(), [&] { world.Remove(built), built = wall(3); }},
        {"it goes at night", Ambience::Night(), [&] { world.Remove(built); }},
        {"one is built at night", Ambience::Night(), [&] { built = wall(2); }},
        {"a lamp is moved", Ambience::Night(), [&] { world.lamps[0].position.x -= 3; }},
        {"it gets brighter", Ambience::Night(), [&] { world.lamps[0].strength = 6; }},
        {"a second one is lit", Ambience::Night(),
         [&] {
           world.lamps.push_back({{-7, 2, 0}});
         }},
        {"the first one goes", Ambience::Night(), [&] { world.lamps.erase(world.lamps.begin()); }}}) {
    // Puts in the first lamp before any row uses lamps[0]. The last row erases that one, which
    // leaves the lamp that the row before it had added.
    if (world.lamps.empty()) world.lamps.push_back({{4, 2.5f, -6}});
    shot.ambience = change.light;
    Rest(), Rest();
    const Bitmap before = target.Read();
    change.make();
    for (int picture = 0; picture < 3; ++picture) Draw();
    const Bitmap soon = target.Read();
    // Two more rests without a change give the picture that counts as the truth.
    Rest(), Rest();
    const Bitmap after = target.Read();
    int changed = 0, wrong = 0;
    for (size_t i = 0; i < after.pixels.size(); ++i) {
      const int now = soon.pixels[i], old = before.pixels[i], right = after.pixels[i];
      // Small differences are passed over, for there old and right are too close to tell apart.
      // With old 100 and right 160, a value of 120 is nearer to the old one and counts as wrong,
      // while 130 is as near to both and does not.
      if (std::abs(right - old) < 30) continue;
      ++changed;
      wrong += std::abs(now - old) < std::abs(now - right);
    }
    // Without enough changed values the check below would pass for a change that nobody can see.
    EXPECT_GT(changed, 100) << change.name;
    EXPECT_LE(wrong, changed / 20) << change.name;
  }
}

TEST_F(BackdropTest, WhatWasMovedThrowsItsShadowInLamplight) {
  shot.ambience = Ambience::Night();
  world.lamps.push_back({{-5, 2.5f, -7}});
  const InstanceId wall = world.Add(Box({-1, 0, -0.2f}, {1, 2, 0.2f}, Color::Hex(0x2783B0)), At({-5, 0, 2}));
  Rest();
  const Color lit = Seen(-5, -4);
  // Now the wall stands between the lamp at z = -7 and the point at z = -4. The ray to the ground
  // there has come down to 2.5 / 3, about 0.83, where it meets the wall at z = -5, and the wall is
  // 2 high.
  world.Move(wall, At({-5, 0, -5}));
  for (int second = 0; second < 9; ++second) {
    Rest();
    EXPECT_TRUE(renderer.HadBackdrop());
  }
  EXPECT_LT(Seen(-5, -4).r, lit.r * 0.85f);
}

TEST_F(BackdropTest, ShadowsStayInPlaceWhileItIsPainted) {
  for (int picture = 0; picture < 20; ++picture) Draw();
  const Bitmap before = target.Read();
  for (int picture = 1; picture <= 10; ++picture) {
    // The sun climbs by small steps up to 1.04, which would shorten the shadow of a box 3 high to
    // about 2.88. The picture must stay as it was before the first step, so that shadow may not
    // follow yet.
    shot.ambience.sunDirection = glm::normalize(Vec3(-1, 1 + 0.004f * float(picture), 0));
    Draw();
    ASSERT_LT(Difference(target.Read(), before), 0.01) << picture;
  }
}

// What stands still keeps the light in which it was painted.
TEST_F(BackdropTest, AtDuskWhatMovesHasTheSameLightAsWhatStandsStill) {
  const std::shared_ptr<Mesh> box = Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A));
  world.Add(box, At({-4, 0, -5}));
  const InstanceId walker = world.Add(box, At({4, 0, -5}));
  Draw();
  const Ambience noon = shot.ambience, night = Ambience::Night();
  // The same dusk in 90 pictures and in 360. Halfway through the short one, picture 45 gives 45 /
  // 30 / 3 = 0.5 of the night.
  for (const float seconds : {3.f, 12.f}) {
    shot.ambience = noon;
    Rest();
    for (int picture = 0; float(picture) < seconds * 30; ++picture) {
      shot.ambience = Lerp(noon, night, float(picture) / 30 / seconds);
      // The step of 0.2 keeps the walker moving, and the point read at x = 4 stays well within it.
      world.Move(walker, At({4 + 0.2f * float(picture % 2), 0, -5}));
      Draw();
      // As if there were little time to spare.
      if (picture % 10 == 0) renderer.Refine(world, shot, target, [] { return 1.; });
      const Color still = Seen(-4, -5), moving = Seen(4, -5);
      ASSERT_NEAR(still.r, moving.r, 0.1f) << picture;
      ASSERT_NEAR(still.g, moving.g, 0.1f) << picture;
    }
  }
}

TEST_F(BackdropTest, ALeapInTheLightComesSoftlyAndDoesNotUndoIt) {
  Rest();
  const Ambience noon = shot.ambience;
  for (const Ambience& light : {Ambience::Night(), noon}) {
    Color before = Seen(-5, -5);
    const Color first = before;
    shot.ambience = light;
    float leap = 0;
    for (int picture = 0; picture < 90; ++picture) {
      Draw();
      ASSERT_TRUE(renderer.HadBackdrop()) << picture;
      RefineLate();
      const Color now = Seen(-5, -5);
      // The exchange returns the last colour and stores the new one, so leap holds the largest
      // step from one picture to the next and before ends as the final colour.
      leap = std::max(leap, std::abs(now.g - std::exchange(before, now).g));
    }
    // The light must really have changed by then, or the limit on the leap would mean little.
    EXPECT_GT(std::abs(before.g - first.g), 0.1f);
    EXPECT_LT(leap, std::abs(before.g - first.g) * 0.15f);
  }
}

TEST_F(BackdropTest, WhatIsMendedWhileTheLightChangesHasNoEdge) {
  const std::shared_ptr<Mesh> box = Box({-1, 0, -1}, {1, 1, 1}, Color::Hex(0x2783B0));
  std::vector<InstanceId> boxes;
  for (const float x : {-8.f, -4.f, 0.f, 4.f}) boxes.push_back(world.Add(box, At({x, 0, -5})));
  Rest();
  shot.ambience.sun *= 0.7f;
  // One box goes per picture while the dimmer sun is still being worked in. The place of the first
  // is compared with open ground on the same x, so a patch mended in newer light than its
  // surroundings would show.
  for (const InstanceId gone : boxes) {
    world.Remove(gone);
    Draw();
    EXPECT_NEAR(Seen(-8, -5).g, Seen(-8, -9).g, 0.015f);
    RefineLate();
  }
  Rest();
  for (const float x : {-8.f, -4.f, 0.f, 4.f}) EXPECT_NEAR(Seen(x, -5).g, Seen(x, -9).g, 0.01f) << x;
}

TEST_F(BackdropTest, OnASlowMachineItKeepsUpWithTheSun) {
  Rest();
  for (int picture = 1; picture <= 400; ++picture) {
    // Up to 400 * 0.0027 = 1.08 radians, about 62 degrees around the scene. The height before
    // normalizing stays 1, so the sun turns without sinking.
    const float turn = 0.0027f * float(picture);
    shot.ambience.sunDirection = glm::normalize(Vec3(-std::cos(turn), 1, std::sin(turn)));
    Draw();
    ASSERT_TRUE(renderer.HadBackdrop()) << picture;
    RefineLate();
  }
}

TEST_F(BackdropTest, AMovedEyeSeesWhatIsThere) {
  Rest();
  shot.eye.position.x += 3;
  Draw();
  // Seen keeps its coordinates when the eye moves by 3, so the box at x = 0 is expected at -3 and
  // the gap between two boxes at 0.
  EXPECT_GT(Seen(-3, 6).r, Seen(-3, 6).g);
  EXPECT_GT(Seen(0, 6).g, Seen(0, 6).r);
}

TEST_F(BackdropTest, NoPictureWaitsForFineMeshes) {
  using std::this_thread::get_id;
  Draw();  // the first one waits for much
  // An empty id means that nobody has made the fine mesh yet. It is atomic since make may run on
  // another thread while this one reads it.
  std::atomic maker = std::thread::id();
  std::vector<Mesh::Level> levels(2);
  levels[0].height = 0.08f;  // plain pictures are content with the second
  levels[0].make = [&] {
    maker = get_id();
    return BoxMesh({-1, 0, -1}, {1, 3, 1}, Color::Hex(0xE8694A));
  };
  levels[1].data = BoxMesh({-1, 0, -1}, {1, 3, 1}, Color::Hex(0xE8694A));
  world.Add(std::make_shared<Mesh>(std::move(levels)), At({0, 0, -5}));
  // Rests until the mesh has been made, with a limit so that a mesh that is never made ends in a
  // failure and not in an endless loop.
  for (int picture = 0; picture < 1000 && maker.load() == std::thread::id(); ++picture) Rest();
  EXPECT_NE(maker.load(), std::thread::id());
  EXPECT_NE(maker.load(), get_id());
}

TEST_F(BackdropTest, AFinerShapeTakesTheCoarseOnesPlaceSoftly) {
  Rest();
  std::vector<Mesh::Level> levels(2);
  levels[0].height = 0.08f;
  // The fine shape is red and the coarse one blue, so the red part of one pixel shows how far the
  // change has come. To rise by 0.3 with no step of 0.25 or more takes at least two pictures.
  levels[0].make = [] { return BoxMesh({-1, 0, -1}, {1, 1, 1}, Color::Hex(0xE8694A)); };
  levels[1].data = BoxMesh({-1, 0, -1}, {1, 1, 1}, Color::Hex(0x2783B0));
  world.Add(std::make_shared<Mesh>(std::move(levels)), At({0, 0, -5}));
  Draw();
  const float coarse = Seen(0, -5).r;
  float before = coarse, largest = 0;
  for (int picture = 0; picture < 1000 && before < coarse + 0.3f; ++picture) {
    renderer.Refine(world, shot, target, [] { return 1.; });
    Draw();
    const float now = Seen(0, -5).r;
    largest = std::max(largest, now - std::exchange(before, now));
  }
  EXPECT_GT(before, coarse + 0.3f) << "the fine shape never came";
  EXPECT_LT(largest, 0.25f);
}

TEST_F(BackdropTest, WithoutTimeToSpareItGetsOnInSmallPieces) {
  for (const double spare : {-0.01, 0., 0.002, 0.02}) {
    // A new place for the eye in each round, so that the work starts afresh.
    shot.eye.position.x += 1;
    int pictures = 0;
    for (int whole = 0; whole < 3 && pictures < 100; ++pictures) {
      Draw();
      // Three pictures in a row must have it; one without starts the count again.
      whole = renderer.HadBackdrop() ? whole + 1 : 0;
      // Each work takes 6 ms.
      double left = spare;
      renderer.Refine(world, shot, target, [&] { return std::exchange(left, left - 0.006); });
      // After Refine, left + 0.006 is the last answer it heard. With 0.002 to spare it may hear
      // 0.002 and -0.004, but not -0.01. With 0.02 the last may be 0.002, for asking again at
      // -0.004 would mean that it had begun work without the time for it.
      const double mayEnd = std::min(spare - 0.006, 0.);
      EXPECT_GT(left + 0.006, mayEnd - 1e-6) << "more than one piece of work holds up a picture";
    }
    EXPECT_LT(pictures, 60) << "with " << spare << " s to spare";
  }
}

TEST_F(BackdropTest, NoWorkHoldsUpThePicturesThatSmoothAViewWhichHasJustComeToRest) {
  Rest();
  shot.eye.position.x += 1;
  int works = 0, pictures = 0;
  // Ends at the first question for time, which is taken as the first sign of work. It must come
  // with picture 10 at the earliest and picture 19 at the latest.
  for (; works == 0 && pictures < 60; ++pictures) {
    Draw();
    renderer.Refine(world, shot, target, [&] { return ++works, -0.01; });
  }
  EXPECT_GE(pictures, 10);
  EXPECT_LT(pictures, 20);
}

// On a machine so slow that no picture has time to spare.
TEST_F(BackdropTest, ACrowdThatWandersDoesNotKeepItFromBecomingWhole) {
  const std::shared_ptr<Mesh> chick = Box({-0.1f, 0, -0.1f}, {0.1f, 0.2f, 0.1f}, Color::Hex(0x2783B0));
  std::vector<InstanceId> crowd;
  for (int i = 0; i < 100; ++i) crowd.push_back(world.Add(chick, At({0, 0, -5})));
  constexpr int kWalks = 10, kStands = 240;  // pictures
  const auto wander = [&](int picture) {
    for (int i = 0; i < 100; ++i) {
      // Each chick walks for 10 pictures of 250, and the factor 37 spreads their starts, so on
      // average four are on their way at once. Number 1 walks in pictures 213 to 222. Picture 0
      // moves all of them, to give a place to those that stand at first.
      const int step = (picture + i * 37) % (kWalks + kStands);
      if (step < kWalks || picture == 0)
        world.Move(crowd[size_t(i)],
                   At({float(i % 10) / 2 - 2, 0, float(i / 10) * 2 - 9 + float(step) * 0.05f}));
    }
    Draw();
  };
  for (int picture = 0; picture < 125; ++picture) wander(picture);
  // A new target in the middle of the wandering: what was painted for the old one no longer fits,
  // and all has to be built up while the chicks walk on.
  target = gl::Framebuffer({200, 720}, gl::Format::Rgba8);  // many strips
  int whole = 0;
  for (int picture = 125; whole < 3 && picture < 325; ++picture) {
    wander(picture);
    whole = renderer.HadBackdrop() ? whole + 1 : 0;
    RefineLate();
  }
  EXPECT_EQ(whole, 3) << "it wasn't whole for so many pictures in a row";
}

}  // namespace
}  // namespace engine
