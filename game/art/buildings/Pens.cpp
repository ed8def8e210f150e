// Where animals live. The animals come separately, to where the points are.
#include "game/art/Catalogue.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// A white fence with two rails round the cells, with a gate in the middle of the front.
void Fence(MeshBuilder& m, Vec2 size, Color paint) {
  // Each side is built as if it were the front and turned into place. On odd sides the two
  // measures swap roles: one is the length, half of the other the distance from the middle.
  for (int side = 0; side < 4; side++) {
    auto wall = m.At(Vec3(0), float(side) * 90);
    const float length = side % 2 ? size.y : size.x, away = (side % 2 ? size.x : size.y) / 2;
    // About one post every 0.5, rounded to the nearest number and at least two. A side of 2.86
    // gets 6.
    const int posts = std::max(2, int(length / 0.5f + 0.5f));
    for (int i = 0; i < posts; i++) {
      // Starts at one corner and stops a step short of the other, where the next side's first post
      // stands. This way no corner gets two.
      const float x = length * (float(i) / float(posts) - 0.5f);
      // Leaves out the post in the gateway. With 6 posts on 2.86 that is the one at 0, and its
      // neighbours at -0.48 and 0.48 become the gateposts. The rails end at 0.42, just past them.
      if (side == 0 && std::abs(x) < 0.3f) continue;
      auto post = m.Tilted({x, -0.03f, -away}, {m.dice.Around(3), m.dice.Around(6), m.dice.Around(3)});
      m.Box(Vec3(0), {0.085f, m.dice.Between(0.43f, 0.47f), 0.085f}, m.Vary(paint, 0.4f), 0.025f);
    }
    for (float y : {0.17f, 0.33f}) {
      const float gap = side == 0 ? 0.42f : 0;
      // Each end gets its own small shift in height, so that the rails look nailed on by hand.
      auto rail = [&](float from, float to) {
        m.Beam({from, y + m.dice.Around(0.012f), -away}, {to, y + m.dice.Around(0.012f), -away}, 0.035f,
               0.075f, m.Vary(paint, 0.4f));
      };
      if (gap > 0) {
        rail(-length / 2, -gap);
        rail(gap, length / 2);
      } else {
        rail(-length / 2, length / 2);
      }
    }
  }
}

// Trodden ground with soft edges. Snow drifts in over them, as far as the animals leave it alone: to `bare`
// of the way out. Round a pond it lies up to the bank.
constexpr float kBare = 0.75f, kBareAtPond = 0.62f;
void Yard(MeshBuilder& m, Vec2 size, Color ground, float bare = kBare) {
  constexpr float kTrodden = 0.55f;  // of the way out
  std::vector<Vec3> middle, rim, foot;
  for (int i = 0; i < 28; i++) {
    // `corner` turns the circle into a square with round corners. Straight along an axis it is 1.
    // At 45 degrees both sixth powers are 0.125, which gives 1.26, so the edge there reaches 0.89
    // of the half size both ways instead of 0.71.
    const float a = 6.2832f * float(i) / 28, c = std::cos(a), s = std::sin(a),
                corner = 1 / std::pow(std::pow(std::abs(c), 6.f) + std::pow(std::abs(s), 6.f), 1 / 6.f);
    const float out = corner * (0.97f + m.dice.Around(0.02f));
    rim.push_back({c * out * size.x / 2, 0.03f, s * out * size.y / 2});
    // The foot is 4 percent further out and below the ground at -0.02, so the edge slopes into the
    // grass and shows no gap.
    foot.push_back({c * out * size.x / 2 * 1.04f, -0.02f, s * out * size.y / 2 * 1.04f});
    // Taken from the rim's point just added, so it has the same unevenness. The three rings need
    // equal numbers of points in the same order for the loft to join them.
    middle.push_back(rim.back() * Vec3(kTrodden, 1, kTrodden));
  }
  Solid earth;
  earth.Loft(std::vector{foot, rim, middle});
  // Applies to what is added before `EndBlanket`, so the earth must go in between. The function
  // gives the snow's amount, from 0 to 1. With `bare` at 0.75 the middle has none, it reaches a
  // half around 0.75 of the way out and about 0.85 at the edge, and the sines shift that by up to
  // 0.12.
  m.LayBlanket([size, bare](Vec3 place) {
    const float out = 2 * std::max(std::abs(place.x) / size.x, std::abs(place.z) / size.y),
                drift = 0.12f * std::sin(place.x * 4.1f + 2 * std::sin(place.z * 2.7f));
    return std::clamp(0.5f + 1.4f * (out - bare) + drift, 0.f, 1.f);
  });
  m.Add(earth, ground);
  m.EndBlanket();
}

void Trough(MeshBuilder& m, Vec3 place, float turn, Color filling) {
  auto frame = m.At(place, turn);
  m.Box(Vec3(0), {0.8f, 0.22f, 0.3f}, m.Vary(Wood), 0.03f);
  m.Box({0, 0.2f, 0}, {0.7f, 0.035f, 0.2f}, Shiny(filling), 0.01f);
  // Marked in the trough's own frame, so the point follows its place and its turn.
  m.Point("Trough", Vec3(0));
}

// Places are given on the ground as x and z. The height of 0.03 is that of the yard's surface.
void Animals(MeshBuilder& m, std::initializer_list<Vec2> places) {
  for (Vec2 p : places) m.Point("Animal", {p.x, 0.03f, p.y});
}

// A shelter at the back.
void Stable(MeshBuilder& m, Vec3 place, Vec2 size, float ridge, Color roof, Color wall) {
  const House house{size, ridge, ridge * 0.5f, roof, wall};
  auto frame = m.At(place);
  // The width given here is that of the door's outline below, from -0.26 to 0.26. Keep the two
  // alike.
  Shell(m, house, {{0, 0.52f}});
  auto front = On(m, house, Side::Front);
  const Vec2 door[] = {{-0.26f, 0},    {0.26f, 0},      {0.26f, 0.42f},
                       {0.16f, 0.54f}, {-0.16f, 0.54f}, {-0.26f, 0.42f}};
  m.Plate(door, 0.03f, DarkWood, 0);
  for (float x : {-0.3f, 0.3f}) m.Box({x, 0, -0.03f}, {0.08f, 0.55f, 0.08f}, White);
  m.Box({0, 0.53f, -0.03f}, {0.7f, 0.08f, 0.09f}, White);
}

void CowPasture(MeshBuilder& m) {
  Yard(m, {2.8f, 2.8f}, SunnyPath);
  // Slightly larger than the yard, 2.86 against 2.8, so the posts stand at the edge of the trodden
  // ground.
  Fence(m, {2.86f, 2.86f}, White);
  Stable(m, {-0.67f, 0, 0.8f}, {1.15f, 0.75f}, 1.4f, BarnRed, Cream);
  Trough(m, {0.62f, 0, 1.12f}, 0, Water);
  // Two bales lie side by side at z = 0.62 and 0.12. The third lies on them, halfway between at
  // 0.37.
  for (Vec3 p : {Vec3(1.15f, 0, 0.62f), Vec3(1.12f, 0, 0.12f), Vec3(1.13f, 0.42f, 0.37f)}) {
    auto bale = m.At(p, 90 + m.dice.Around(8), 0.9f);
    HayBale(m);
  }
  Animals(m, {{-0.84f, -0.2f}, {0.78f, -0.62f}, {-0.05f, -0.77f}});
}

void ChickenCoop(MeshBuilder& m) {
  Yard(m, {2.7f, 2.7f}, SunnyPath);
  Fence(m, {2.8f, 2.8f}, LightWood);
  {  // the hen house stands on legs, with a ladder
    auto house = m.At({-0.4f, 0, 0.62f});
    for (float x : {-0.5f, 0.5f})
      for (float z : {-0.28f, 0.28f}) m.Box({x, 0, z}, {0.09f, 0.42f, 0.09f}, DarkWood);
    // Floor height of the hen house. The legs are 0.42 high and so reach 0.04 into it. The frame
    // lasts to the end of the block, so the hole and the ladder below count from this floor.
    auto body = m.At({0, 0.38f, 0});
    const Slope slope = SweptSlope(1.1f, 0.5f, 0.58f);
    GabledWalls(m, slope, 1.2f, 0.4f, Gold);
    TiledRoof(m, slope, 1.4f, Coral);
    auto front = m.At({0.12f, 0, -0.4f});
    const Vec2 hole[] = {{-0.15f, 0.04f}, {0.15f, 0.04f},  {0.15f, 0.22f},
                         {0.08f, 0.32f},  {-0.08f, 0.32f}, {-0.15f, 0.22f}};
    m.Plate(hole, 0.03f, DarkWood, 0);
    // Goes down from the hole by 0.38 to a height of 0.02, close to the ground.
    m.Beam({0, 0.02f, -0.02f}, {0, -0.36f, -0.55f}, 0.24f, 0.04f, LightWood);
    // Four rungs at the fifths of the ladder: each step is 0.076 down and 0.106 out, from 0.38 and
    // 0.53 in all. They start 0.025 higher than the ladder's line, to lie on top of it. A new
    // slope for the ladder needs new steps here.
    for (int i = 1; i < 5; i++)
      m.Beam({-0.11f, 0.045f - float(i) * 0.076f, -0.02f - float(i) * 0.106f},
             {0.11f, 0.045f - float(i) * 0.076f, -0.02f - float(i) * 0.106f}, 0.03f, 0.03f, Wood);
  }
  {
    auto nest = m.At({0.85f, 0, 0.75f});
    m.Lathe(Vec3(0), {{0.2f, 0}, {0.27f, 0.1f}, {0.2f, 0.12f}, {0.1f, 0.06f}}, Straw);
    auto eggs = m.At({0, 0.06f, 0}, 0, 0.28f);
    Build(m, "egg");
  }
  Trough(m, {0.75f, 0, -0.95f}, 12, Grain);
  Animals(m, {{-0.75f, -0.55f}, {-0.12f, -0.65f}, {0.75f, 0.1f}});
}

void SheepPasture(MeshBuilder& m) {
  Yard(m, {2.8f, 2.8f}, Lerp(SunnyGrass, SunnyPath, 0.35f));
  Fence(m, {2.86f, 2.86f}, Lerp(LightWood, Wood, 0.4f));
  Stable(m, {0.66f, 0, 0.8f}, {1.15f, 0.75f}, 1.35f, Lerp(Teal, DeepWater, 0.3f), Peach);
  Trough(m, {-0.6f, 0, 1.12f}, 0, Leaf);
  Adorn(m, "wool", {-1.12f, 0, 0.5f}, 0.42f);
  Animals(m, {{-0.6f, -0.15f}, {0.55f, 0}, {0, -0.85f}});
}

void Pigsty(MeshBuilder& m) {
  Yard(m, {2.7f, 2.7f}, Path);
  Fence(m, {2.8f, 2.8f}, Lerp(Wood, DarkWood, 0.3f));
  Stable(m, {-0.5f, 0, 0.75f}, {1.3f, 0.85f}, 1.35f, Coral, Lerp(Blossom, White, 0.4f));
  // The mud is a ball pressed flat, 0.035 high above its middle. The second of the animals' places
  // lies in it.
  m.Ball({0.62f, 0.02f, -0.2f}, {0.52f, 0.035f, 0.4f}, Shiny(Lerp(DarkWood, Soil, 0.5f)), 0.06f);
  Trough(m, {0.8f, 0, 0.95f}, 0, Orange);
  Animals(m, {{-0.65f, -0.6f}, {0.63f, -0.3f}, {-0.02f, -0.03f}});
}

void DuckPond(MeshBuilder& m) {
  Yard(m, {2.8f, 2.8f}, Lerp(SunnyGrass, Sand, 0.3f), kBareAtPond);
  PondWater(m, {0.1f, 0.05f, -0.1f}, {1.05f, 0.95f});
  // Seventeen steps of 0.3696 go once round. The stones share the pond's middle and radii, so they
  // hide the water's edge.
  for (int i = 0; i < 17; i++) {
    const float a = float(i) * 0.3696f;
    m.Ball({0.1f + std::cos(a) * 1.05f, 0.04f, -0.1f + std::sin(a) * 0.96f},
           Vec3(m.dice.Between(0.1f, 0.17f), 0.09f, m.dice.Between(0.1f, 0.15f)), m.Vary(Stone), 0.15f);
  }
  for (int i = 0; i < 7; i++) {  // reeds
    const float x = -0.95f + float(i) * 0.1f, z = 0.75f + m.dice.Around(0.12f),
                height = m.dice.Between(0.5f, 0.85f);
    // Stalk and head are both measured from `height`, so the head sits between 72 and 95 percent
    // of the way up whatever the reed's size.
    m.Tube({{x, 0, z, 0.018f}, {x + 0.03f, height, z, 0.012f}}, {Leaf, Surface::Leaf}, 5);
    m.Tube({{x + 0.02f, height * 0.72f, z, 0.035f}, {x + 0.03f, height * 0.95f, z, 0.035f}},
           {DarkWood, Surface::Leaf}, 7);
    m.Blade({x, 0, z}, {0.12f, height * 0.7f, 0.05f}, 0.05f, 0.2f, {Leaf, Surface::Leaf});
  }
  for (Vec3 p : {Vec3(0.55f, 0.07f, -0.5f), Vec3(0.72f, 0.07f, -0.3f)})
    m.Lathe(p, {{0.13f, 0}, {0.12f, 0.015f}}, Leaf, 9);
  m.Ball({0.55f, 0.1f, -0.5f}, {0.06f, 0.05f, 0.06f}, Blossom);
  Stable(m, {0.75f, 0, 0.88f}, {0.8f, 0.62f}, 1.05f, Teal, White);
  // The first two places are on the water, the third is on the bank at the front.
  Animals(m, {{-0.35f, 0.15f}, {0.4f, 0.25f}, {-0.98f, -1.08f}});
}

// A hive on legs, with a lid like a roof.
void Hive(MeshBuilder& m, Color color) {
  // Shrinks the whole hive to 0.85. The frame ends with the function, so points that a caller adds
  // afterwards are not shrunk.
  auto small = m.At(Vec3(0), 0, 0.85f);
  for (float x : {-0.2f, 0.2f})
    for (float z : {-0.15f, 0.15f}) m.Box({x, 0, z}, {0.06f, 0.22f, 0.06f}, DarkWood, 0.01f);
  m.Box({0, 0.2f, 0}, {0.56f, 0.28f, 0.46f}, color, 0.025f);
  m.Box({0, 0.48f, 0}, {0.54f, 0.12f, 0.44f}, White, 0.025f);
  m.Box({0, 0.25f, -0.23f}, {0.26f, 0.05f, 0.02f}, DarkWood, 0.008f);
  m.Box({0, 0.18f, -0.28f}, {0.5f, 0.035f, 0.14f}, Wood, 0.01f);
  auto lid = m.Tilted({0, 0.6f, 0.02f}, {-5, 0, 0});
  m.Box(Vec3(0), {0.6f, 0.06f, 0.46f}, Lerp(LightWood, Wood, 0.6f), 0.025f);
}

void BeeFarm(MeshBuilder& m) {
  Yard(m, {2.8f, 2.8f}, SunnyGrass);
  Fence(m, {2.8f, 2.8f}, Cream);
  const Color colors[] = {Choose, Coral, Gold, Lilac};
  const Vec3 places[] = {{-0.75f, 0, 0.7f}, {0.1f, 0, 0.78f}, {0.9f, 0, 0.55f}, {-0.8f, 0, -0.3f}};
  // Colours and places go together by index, so both lists need an entry for each hive.
  for (int i = 0; i < 4; i++) {
    auto place = m.At(places[i], m.dice.Around(12));
    Hive(m, colors[i]);
    // In the turned frame of the hive, so the bee hovers before its entrance whichever way the
    // hive looks.
    m.Point("Animal", {0, 0.5f, -0.45f});
  }
  for (int i = 0; i < 16; i++) {
    const Color petals[] = {Blossom, White, Lilac};
    const Vec3 foot(m.dice.Between(-0.2f, 1.1f), 0.02f, m.dice.Between(-1.05f, -0.2f));
    Flower(m, foot, m.dice.Between(0.14f, 0.24f), petals[i % 3]);
    // True for 0, 4, 8 and 12, which makes four flowers for the four hives. Another number of
    // hives or flowers needs another step.
    if (i % 4 == 0) m.Point("Flower", foot + Vec3(0, 0.22f, 0));  // one for each bee
  }
}

void FishFarm(MeshBuilder& m) {
  // Each turn adds one side of the walkway, the post at one corner and the rope to the next
  // corner, so four turns close the square without doubling a post.
  for (int side = 0; side < 4; side++) {
    auto edge = m.At(Vec3(0), float(side) * 90);
    for (int i = 0; i < 7; i++)
      m.Box({float(i - 3) * 0.39f, 0.02f, -1.3f}, {0.36f, 0.09f, 0.34f}, m.Vary(LightWood, 1.2f), 0.02f);
    m.Tube({{-1.3f, -0.1f, -1.3f, 0.1f}, {-1.3f, 0.42f, -1.3f, 0.09f}}, DarkWood, 9);
    m.Tube({{-1.3f, 0.3f, -1.3f, 0.098f}, {-1.3f, 0.37f, -1.3f, 0.098f}}, White, 9);
    m.Beam({-1.3f, 0.36f, -1.3f}, {1.3f, 0.36f, -1.3f}, 0.03f, 0.03f, White);
  }
  m.Box({0, -0.06f, 0}, {2.4f, 0.07f, 2.4f}, Shiny(Water), 0.02f);
  // Below the water, whose surface is at 0.01.
  for (const Vec3 p : {Vec3(-0.6f, -0.3f, -0.55f), Vec3(0.6f, -0.3f, 0.1f), Vec3(-0.5f, -0.3f, 0.65f)})
    m.Point("Animal", p);
  // One leaps for the building's picture. It makes room as the other animals do.
  auto jump = m.Part("Animal", {0.1f, -0.12f, 0.1f});
  auto leaning = m.Tilted(Vec3(0), {0, -30, 40}, Vec3(0.75f));
  Build(m, "fish_clownfish");
}

// Sand, a deep pool between stones, and a slide into it.
void OtterPool(MeshBuilder& m) {
  Yard(m, {2.8f, 2.8f}, SunnySand, kBareAtPond);
  PondWater(m, {-0.25f, 0.05f, -0.2f}, {0.98f, 0.92f});
  for (int i = 0; i < 15; i++) {
    const float a = float(i) * 0.4189f;
    m.Ball({-0.25f + std::cos(a) * 1.0f, 0.04f, -0.2f + std::sin(a) * 0.94f},
           Vec3(m.dice.Between(0.12f, 0.2f), 0.11f, m.dice.Between(0.11f, 0.17f)), m.Vary(Stone), 0.15f);
  }
  // The slide's sides fall from 0.8 at the back to 0.12 above the pool. The white bed runs
  // parallel to them 0.04 lower and fits between them, so they stand up as edges.
  for (float x : {-0.25f, 0.15f}) {
    m.Beam({x, 0, 0.98f}, {x, 0.78f, 0.98f}, 0.07f, 0.07f, DarkWood);
    m.Beam({x, 0.8f, 0.98f}, {x, 0.12f, -0.1f}, 0.05f, 0.11f, Teal);
  }
  m.Beam({-0.05f, 0.76f, 0.98f}, {-0.05f, 0.08f, -0.1f}, 0.36f, 0.04f, White);
  for (int i = 0; i < 3; i++)
    m.Box({-0.05f, 0.2f + 0.2f * float(i), 1.06f}, {0.4f, 0.05f, 0.07f}, m.Vary(LightWood), 0.01f);
  Stable(m, {0.9f, 0, 0.7f}, {0.66f, 0.58f}, 1, Coral, Cream);
  {
    auto ball = m.At({-1.05f, 0.01f, -1.05f}, 0, 0.2f);
    m.Ball({0, 0.5f, 0}, Vec3(0.5f), Gold);
    // Flatter than the ball but a little wider, 0.515 against 0.5, so it shows as a stripe round
    // the middle.
    m.Ball({0, 0.5f, 0}, {0.515f, 0.16f, 0.515f}, Coral);
  }
  Animals(m, {{-0.35f, -0.1f}, {0.75f, -0.6f}, {-0.85f, 0.95f}});
}

// A piece of a pen for a single animal, as the pen's window shows it.
void StallGround(MeshBuilder& m) {
  // Squeezes the round ground to 0.78 of its depth. This ends with the function, so fence and pool
  // must bring their own oval measures, such as 0.8 by 0.6 for the posts.
  auto oval = m.Tilted(Vec3(0), Vec3(0), {1, 1, 0.78f});
  m.Lathe({0, -0.2f, 0}, {{0.5f, 0}, {0.8f, 0.04f}, {0.88f, 0.15f}}, Lerp(Soil, Path, 0.4f), 40);
  m.Lathe({0, -0.07f, 0}, {{0.88f, 0}, {0.9f, 0.04f}, {0.86f, 0.08f}, {0.01f, 0.09f}}, {Grass, SunnyGrass},
          40);
}

void Stall(MeshBuilder& m) {
  StallGround(m);
  // Post 0 is at the right end, post 4 at the back and post 8 at the left end. The sine isn't
  // negative over this half turn, so the front stays open to the viewer.
  const auto post = [](int i) {
    const float round = glm::radians(22.5f * float(i));
    return Vec3(std::cos(round) * 0.8f, 0, std::sin(round) * 0.6f);
  };
  for (int i = 0; i <= 8; i++) {
    m.Box(post(i), {0.08f, m.dice.Between(0.42f, 0.46f), 0.08f}, m.Vary(White, 0.4f), 0.025f);
    for (const float y : {0.17f, 0.32f})
      if (i > 0)
        m.Beam(post(i - 1) + Vec3(0, y, 0), post(i) + Vec3(0, y, 0), 0.035f, 0.075f, m.Vary(White, 0.4f));
  }
  for (const float x : {-0.7f, -0.58f, 0.42f, 0.6f, 0.7f})
    Flower(m, {x, 0, -0.2f + m.dice.Around(0.1f)}, m.dice.Between(0.1f, 0.16f), x < 0 ? Blossom : White);
}

void StallPool(MeshBuilder& m) {
  StallGround(m);
  PondWater(m, {0, 0.02f, 0}, {0.7f, 0.52f});
  for (int i = 0; i < 18; i++) {
    const float round = glm::radians(20 * float(i));
    m.Ball({std::cos(round) * 0.72f, 0.03f, std::sin(round) * 0.54f},
           {m.dice.Between(0.07f, 0.12f), 0.07f, m.dice.Between(0.07f, 0.1f)}, m.Vary(Stone), 0.15f);
  }
}

// `Stall` here is the piece of a pen. The market's function of the same name is in the unnamed
// namespace of its own file, so the two don't clash.
constexpr ModelEntry kPenModels[] = {
    {"stall", Stall, {2, 2}},
    {"stall_pool", StallPool, {2, 2}},
    {"cow_pasture", CowPasture, {3, 3}},
    {"chicken_coop", ChickenCoop, {3, 3}},
    {"sheep_pasture", SheepPasture, {3, 3}},
    {"pigsty", Pigsty, {3, 3}},
    {"duck_pond", DuckPond, {3, 3}},
    {"bee_farm", BeeFarm, {3, 3}},
    {"fish_farm", FishFarm, {3, 3}},
    {"otter_pool", OtterPool, {3, 3}},
    {"beehive", [](MeshBuilder& m) { Hive(m, m.dice.Chance(0.75f) ? Choose : Coral); }},
};

}  // namespace

ModelList Pens() { return kPenModels; }

}  // namespace game
