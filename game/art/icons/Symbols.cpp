// What is behind a button: places of the game, other players, the news.
#include "game/art/Catalogue.h"
#include "game/art/kit/Emblem.h"
#include "game/art/kit/Greenery.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Builds models for places, people and news, partly from plain shapes and partly by arranging
// finished models that Build and BuildEmblem fetch by name. Fronts look towards -z, so whatever
// lies on top of something has the smaller z. Placements kept in variables add up until their
// scope ends, and the scenes with several figures depend on that. The table at the end gives the
// functions their names, with Gift entered in several colours and once opened, and Symbols() hands
// it out.
void Gear(MeshBuilder& m) {
  auto middle = m.Tilted({0, 0.5f, 0.08f}, {-90, 0, 0});
  std::vector<std::vector<Vec3>> rings;
  // The outline of a cut through the gear: x says how far out, y how high. It ends where it began,
  // which closes the body around the hole.
  for (Vec2 p : {Vec2(0.16f, 0), Vec2(1, 0), Vec2(1, 0.13f), Vec2(0.94f, 0.18f), Vec2(0.2f, 0.18f),
                 Vec2(0.16f, 0.14f), Vec2(0.16f, 0)}) {
    std::vector<Vec3>& ring = rings.emplace_back();
    for (int i = 0; i < 64; i++) {
      // Eight teeth with 8 points each. The smoothstep flattens the wave into tops and valleys:
      // over one tooth the outer radius goes 0.5, 0.5, 0.44, 0.38, 0.38, 0.38, 0.44, 0.5.
      const float a = 6.28319f * float(i) / 64, tooth = glm::smoothstep(-0.35f, 0.35f, std::cos(a * 8));
      // Below 0.5 x is a plain radius, so the hole stays round; above, it is a share of the
      // toothed outline.
      const float out = p.x < 0.5f ? p.x : p.x * (0.38f + 0.12f * tooth);
      ring.push_back({std::cos(a) * out, p.y, std::sin(a) * out});
    }
  }
  Solid gear;
  gear.Loft(rings);
  m.Add(gear, {DarkStone, Lerp(Stone, DarkStone, 0.35f), Surface::Glossy});
  m.Lathe({0, 0.02f, 0}, {{0.17f, 0}, {0.13f, 0.04f}}, Ink);
}

void Envelope(MeshBuilder& m) {
  auto lean = m.Tilted({0, 0.08f, 0.05f}, {0, 0, 4});
  m.Box(Vec3(0), {1, 0.7f, 0.12f}, {Lerp(White, Cream, 0.6f), White}, 0.05f);
  auto front = m.At({0, 0, -0.05f});
  const Vec2 flap[] = {{-0.47f, 0.68f}, {0.47f, 0.68f}, {0.05f, 0.29f}, {-0.05f, 0.29f}};
  m.Plate(flap, 0.06f, Lerp(Cream, White, 0.35f), 0.03f);
  // Adds to `front`, so the seal lies at z -0.13, before the flap, which reaches -0.11.
  auto seal = m.At({0, 0.2f, -0.08f}, 0, 0.28f);
  Build(m, "heart");
}

void OpenEnvelope(MeshBuilder& m) {
  auto lean = m.Tilted({0, 0.02f, 0.05f}, {0, 0, 4});
  // The letter stands between the pocket in front and the flap behind. The pocket ends at y 0.5
  // and the letter at 0.8, so both lines of writing, at 0.58 and 0.68, show.
  m.Box({0, 0.2f, 0}, {0.78f, 0.6f, 0.03f}, White, 0.012f);
  for (const float y : {0.68f, 0.58f}) m.Box({0, y, -0.02f}, {0.54f, 0.035f, 0.02f}, Stone, 0.008f);
  m.Box({0, 0, -0.06f}, {1, 0.5f, 0.08f}, {Cream, Lerp(White, Cream, 0.6f)}, 0.035f);
  auto behind = m.At({0, 0, 0.05f});
  const Vec2 flap[] = {{-0.49f, 0.1f}, {0.49f, 0.1f}, {0.49f, 0.55f}, {0, 0.98f}, {-0.49f, 0.55f}};
  m.Plate(flap, 0.04f, Peach, 0.02f);
}

void Clipboard(MeshBuilder& m) {
  auto lean = m.Tilted({0, 0.02f, 0.05f}, {0, 0, -7});
  m.Box(Vec3(0), {0.72f, 0.94f, 0.09f}, LightWood, 0.04f);
  m.Box({0, 0.05f, -0.05f}, {0.6f, 0.8f, 0.03f}, White, 0.012f);
  m.Box({0, 0.83f, -0.07f}, {0.3f, 0.13f, 0.09f}, Gold, 0.03f);
  for (int i = 0; i < 3; i++) {
    const float y = 0.66f - float(i) * 0.22f;
    m.Box({0.09f, y - 0.02f, -0.07f}, {0.28f, 0.045f, 0.02f}, Stone, 0.008f);
    // The last row is still to be done: it gets a square and skips the tick below.
    if (i == 2) {
      m.Box({-0.19f, y - 0.04f, -0.07f}, {0.1f, 0.1f, 0.02f}, Coral, 0.01f);
      continue;
    }
    m.Beam({-0.25f, y, -0.08f}, {-0.2f, y - 0.05f, -0.08f}, 0.045f, 0.03f, Leaf, {0, 0, -1});
    // Starts a little beyond the end of the short stroke, so that the tick's corner is filled.
    m.Beam({-0.21f, y - 0.055f, -0.08f}, {-0.11f, y + 0.07f, -0.08f}, 0.045f, 0.03f, Leaf, {0, 0, -1});
  }
}

// Four tiles: whatever else there is.
void More(MeshBuilder& m) {
  const Color tiles[] = {Coral, Gold, Choose, Plum};
  // Odd numbers go right, and the first two on top: coral, gold, then the other two below.
  for (int i = 0; i < 4; i++)
    m.Box({i % 2 ? 0.25f : -0.25f, i / 2 ? 0.f : 0.5f, 0}, {0.42f, 0.42f, 0.14f}, tiles[i], 0.06f);
}

void Map(MeshBuilder& m) {
  auto flat = m.Tilted({0, 0.02f, 0.05f}, {-10, 0, 0});
  const Color parts[] = {SunnyGrass, Lerp(Glass, White, 0.25f), Leaf};
  for (int i = 0; i < 3; i++) {
    // Turning the parts by 18 degrees to alternate sides makes the zigzag. Turned, a part is still
    // 0.34 wide and they are 0.33 apart, so no gaps open.
    auto fold = m.At({float(i - 1) * 0.33f, i == 1 ? 0.03f : 0.f, 0}, i == 1 ? 18.f : -18.f);
    m.Box(Vec3(0), {0.36f, 0.66f, 0.05f}, Cream, 0.015f);
    m.Box({0, 0.04f, -0.02f}, {0.3f, 0.58f, 0.03f}, parts[i], 0.01f);
  }
  auto pin = m.At({0.06f, 0.3f, -0.16f}, 0, 0.95f);
  m.Lathe(Vec3(0), Curve<Vec2>({{0.01f, 0}, {0.06f, 0.16f}, {0.17f, 0.38f}, {0.15f, 0.52f}, {0.02f, 0.6f}}),
          Shiny(Coral));
  m.Ball({0, 0.42f, -0.13f}, {0.07f, 0.07f, 0.05f}, White);
}

void Lock(MeshBuilder& m) {
  m.Tube(Curve<Vec4>({{-0.21f, 0.5f, 0, 0.06f},
                      {-0.21f, 0.74f, 0, 0.06f},
                      {0, 0.93f, 0, 0.06f},
                      {0.21f, 0.74f, 0, 0.06f},
                      {0.21f, 0.5f, 0, 0.06f}}),
         Shiny(Steel), 12);
  // The body reaches up to 0.58 and so covers the ends of the shackle, which stop at 0.5.
  m.Box(Vec3(0), {0.72f, 0.58f, 0.28f}, {Gold, Lerp(Gold, Grain, 0.6f), Surface::Glossy}, 0.08f);
  m.Ball({0, 0.34f, -0.14f}, {0.085f, 0.085f, 0.02f}, Ink);
  m.Box({0, 0.14f, -0.14f}, {0.07f, 0.2f, 0.03f}, Ink, 0.012f);
}

void Clock(MeshBuilder& m) {
  // After this turn the dial's own z points up and its y towards the viewer, so the hands and
  // marks are laid out in x and z.
  auto dial = m.Tilted({0, 0.48f, 0.06f}, {-90, 0, 0});
  m.Lathe({0, -0.05f, 0}, {{0.42f, 0}, {0.48f, 0.05f}, {0.48f, 0.14f}, {0.43f, 0.18f}, {0.38f, 0.15f}},
          Shiny(Coral), 32);
  m.Lathe({0, 0.07f, 0}, {{0.385f, 0}, {0.38f, 0.045f}}, White);
  for (int i = 0; i < 4; i++)
    m.Ball(Vec3(std::cos(float(i) * 1.5708f) * 0.31f, 0.105f, std::sin(float(i) * 1.5708f) * 0.31f),
           {0.03f, 0.012f, 0.03f}, Stone);
  m.Beam({0, 0.115f, 0}, {0, 0.115f, 0.26f}, 0.055f, 0.03f, Ink);
  // Points 65 degrees to the right of the long hand, which stands at twelve: about two o'clock.
  m.Beam({0, 0.115f, 0}, {0.17f, 0.115f, 0.08f}, 0.055f, 0.03f, Ink);
  m.Ball({0, 0.12f, 0}, {0.05f, 0.03f, 0.05f}, Ink);
}

// Two who know each other.
void Friends(MeshBuilder& m) {
  {
    // The block ends this placement. Otherwise the friend in front would be placed relative to the
    // one behind.
    auto behind = m.At({0.24f, 0.1f, 0.2f}, -6);
    Build(m, "face_1020310");
  }
  auto before = m.At({-0.2f, 0, -0.14f}, 4);
  Build(m, "Image_Task_Npc_9");
}

// One who lives here, before their house.
void Inhabitants(MeshBuilder& m) {
  BuildEmblem(m, "cottage", {0.14f, 0.56f, 0.2f}, 0.86f);
  auto before = m.At({-0.2f, 0, -0.2f}, 4, 0.74f);
  Build(m, "Image_Task_Npc_9");
}

// Three under one flag.
void Team(MeshBuilder& m) {
  BuildEmblem(m, "flag", {0.12f, 0.62f, 0.3f}, 0.9f);
  const std::pair<Vec3, const char*> members[] = {{{0.3f, 0, 0.06f}, "face_1020310"},
                                                  {{-0.34f, 0, 0.06f}, "face_1010110"},
                                                  {{-0.02f, -0.04f, -0.2f}, "Image_Task_Npc_9"}};
  // `member` ends with each pass, so the places stay independent. The last one stands at z -0.2,
  // before and between the two at 0.06.
  for (const auto& [place, face] : members) {
    auto member = m.At(place, 0, 0.6f);
    Build(m, face);
  }
}

void Shop(MeshBuilder& m) {
  m.Box(Vec3(0), {0.82f, 0.55f, 0.46f}, Cream, 0.04f);
  m.Box({-0.17f, 0, -0.22f}, {0.24f, 0.4f, 0.04f}, Wood, 0.02f);
  m.Box({0.2f, 0.12f, -0.22f}, {0.3f, 0.25f, 0.04f}, {Glass, Surface::Glow}, 0.02f);
  // Stripes of 0.2, 0.2 apart, cover x from -0.5 to 0.5 without gaps and overhang the walls by
  // 0.09 on either side. An odd number gives both ends the same colour.
  const int stripes = 5;
  for (int i = 0; i < stripes; i++) {
    const float x = (float(i) - 2) * 0.2f;
    // Down the roof towards the viewer; the last piece falls almost straight and makes the hanging
    // edge.
    const Vec3 line[] = {{x, 0.84f, 0.1f}, {x, 0.76f, -0.16f}, {x, 0.55f, -0.36f}, {x, 0.46f, -0.37f}};
    m.Band(line, {0, 1, -0.3f}, 0.2f, 0.06f, i % 2 ? White : Coral);
  }
  m.Box({0, 0.5f, 0.07f}, {0.9f, 0.33f, 0.3f}, Teal, 0.05f);
}

void Gift(MeshBuilder& m, Color paper, bool isOpen = false) {
  m.Box(Vec3(0), {0.74f, 0.5f, 0.6f}, paper, 0.04f);
  // The ribbons are slightly larger than the box, here by 0.0075 at front and back, or they would
  // sink into its paper. Their tops stay just below the box's and are hidden by the lid.
  m.Box({0, 0.005f, 0}, {0.16f, 0.48f, 0.615f}, Gold, 0.01f);
  m.Box({0, 0.005f, 0}, {0.755f, 0.48f, 0.14f}, Gold, 0.01f);
  if (isOpen) m.Ball({0, 0.48f, 0}, {0.32f, 0.1f, 0.25f}, Lerp(Gold, Cream, 0.6f), 0.15f);  // it shines
  // Holds to the end of the function, so the lid takes its ribbons, loops and knot along. On a
  // closed gift it changes nothing.
  auto lid =
      m.Tilted(isOpen ? Vec3(0.16f, 0.36f, 0) : Vec3(0), {0, 0, isOpen ? -20.f : 0.f});  // or it flies off
  m.Box({0, 0.48f, 0}, {0.82f, 0.17f, 0.68f}, Lerp(paper, White, 0.12f), 0.04f);
  m.Box({0, 0.475f, 0}, {0.16f, 0.185f, 0.695f}, Gold, 0.01f);
  m.Box({0, 0.475f, 0}, {0.835f, 0.185f, 0.14f}, Gold, 0.01f);
  // The sign mirrors both the place and the tilt, so the loops rise outwards on either side.
  for (float side : {-1.f, 1.f}) {
    auto loop = m.Tilted({side * 0.13f, 0.74f, 0}, {0, 0, side * 28});
    m.Ball(Vec3(0), {0.16f, 0.09f, 0.08f}, Gold);
  }
  m.Ball({0, 0.71f, 0}, Vec3(0.065f), Lerp(Gold, Orange, 0.5f));
}

void Bell(MeshBuilder& m) {
  m.Lathe({0, 0.12f, 0},
          Curve<Vec2>({{0.38f, 0}, {0.3f, 0.14f}, {0.24f, 0.45f}, {0.12f, 0.66f}, {0.02f, 0.7f}}),
          Shiny(Gold));
  m.Ring({0, 0.14f, 0}, 0.37f, 0.05f, Shiny(Lerp(Gold, Orange, 0.3f)));
  // The ball hangs half out: it goes down to y -0.02, while the bell's edge is at 0.12.
  m.Ball({0, 0.08f, 0}, Vec3(0.1f), Shiny(Lerp(Gold, Chocolate, 0.4f)));
  m.Ring({0, 0.84f, 0}, 0.04f, 0.04f, Shiny(Gold));
}

void Question(MeshBuilder& m) {
  const Paint paint = Shiny(Choose);
  m.Tube(Curve<Vec4>({{-0.23f, 0.74f, 0, 0.1f},
                      {-0.1f, 0.95f, 0, 0.1f},
                      {0.14f, 0.93f, 0, 0.1f},
                      {0.22f, 0.72f, 0, 0.1f},
                      {0.03f, 0.5f, 0, 0.1f},
                      {0, 0.33f, 0, 0.1f}}),
         paint, 12);
  // The dot's top is at 0.23 and the curve's end at 0.33, which keeps them apart.
  m.Ball({0, 0.11f, 0}, Vec3(0.12f), paint);
}

void Attention(MeshBuilder& m) {
  const Paint paint = Shiny(Coral);
  m.Tube({{0, 0.95f, 0, 0.15f}, {0, 0.4f, 0, 0.09f}}, paint, 12);
  m.Ball({0, 0.13f, 0}, Vec3(0.13f), paint);
}

// A worm on a hook.
void Bait(MeshBuilder& m) {
  m.Tube(Curve<Vec4>({{0.12f, 0.98f, 0, 0.035f},
                      {0.12f, 0.4f, 0, 0.035f},
                      {-0.06f, 0.1f, 0, 0.035f},
                      {-0.28f, 0.24f, 0, 0.03f},
                      {-0.27f, 0.42f, 0, 0.012f}}),
         Shiny(Steel), 8);
  m.Ring({0.12f, 0.95f, 0}, 0.06f, 0.025f, Shiny(Steel));
  // The worm crosses the shank at x 0.12 twice, from 0.16 to 0.02 and back to 0.2, and lies before
  // it with z around -0.1.
  m.Tube(Curve<Vec4>({{0.36f, 0.72f, -0.05f, 0.06f},
                      {0.16f, 0.6f, -0.1f, 0.095f},
                      {0.02f, 0.42f, -0.1f, 0.1f},
                      {0.2f, 0.2f, -0.08f, 0.1f},
                      {0.42f, 0.2f, -0.05f, 0.07f}}),
         Shiny(Lerp(Coral, Blossom, 0.5f)), 10);
}

// --- The mini-games' banners ---

// Animals on tiles of which three are alike.
void GameTiles(MeshBuilder& m) {
  constexpr std::string_view animals[] = {"hen", "sheep", "pig"};
  const Color tiles[] = {Grain, Lerp(Teal, White, 0.45f), Lerp(Coral, White, 0.45f)};
  for (int i = 0; i < 3; ++i) {
    // The middle tile stands higher and further back, and the outer ones are turned by 8 degrees
    // to opposite sides.
    auto tile = m.At({float(i - 1) * 0.34f, i == 1 ? 0.34f : 0, i == 1 ? 0.34f : -0.1f}, float(1 - i) * 8);
    m.Box({0, 0.05f, 0}, {0.62f, 0.1f, 0.62f}, White, 0.04f);
    m.Box({0, 0.13f, 0}, {0.58f, 0.08f, 0.58f}, tiles[i], 0.04f);
    // Any animal but the hen is shrunk to 0.62, so a new one in the list may need a size of its
    // own. The placement adds to the tile's, and the animal turns with it.
    auto animal = m.At({0, 0.17f, 0}, 40, animals[i] == "hen" ? 1.2f : 0.62f);
    Build(m, animals[i]);
  }
}

// A cow that wants out of a crowded yard.
void GameYard(MeshBuilder& m) {
  m.Box({0, 0.03f, 0}, {1.5f, 0.06f, 1.1f}, Color::Hex(0x82BC50), 0.03f);
  for (const float side : {-1.f, 1.f})
    for (int post = 0; post < 4; ++post)
      m.Box({-0.66f + float(post) * 0.3f, 0.17f, side * 0.49f}, {0.06f, 0.26f, 0.06f}, White, 0.02f);
  // The rails run only along the two long sides, from x -0.7 to 0.3. The right end stays open, and
  // there the arrow leads out.
  for (const float side : {-1.f, 1.f}) m.Box({-0.2f, 0.22f, side * 0.49f}, {1, 0.05f, 0.03f}, White, 0.01f);
  {
    auto cow = m.At({-0.2f, 0.06f, 0.1f}, 100, 0.66f);
    Build(m, "cow");
  }
  auto arrow = m.At({0.46f, 0.1f, -0.1f});
  m.Tube({{-0.1f, 0, 0, 0.05f}, {0.12f, 0, 0, 0.05f}}, Shiny(Gold), 8);
  // Begins where the shaft ends, but 0.13 thick instead of 0.05; that step makes the arrow's head.
  m.Tube({{0.12f, 0, 0, 0.13f}, {0.32f, 0, 0, 0.01f}}, Shiny(Gold), 10);
}

// A fire grows into a cake shop, and cookies into a cake.
void GameMerge(MeshBuilder& m) {
  // `here` ends with every call, so the places are all measured from the same origin. The shop
  // stands at the back, the other two before it.
  const auto put = [&m](std::string_view thing, Vec3 place, float size) {
    auto here = m.At(place, 25, size);
    Build(m, thing);
  };
  put("cake_shop", {0.1f, 0, 0.35f}, 0.4f);
  put("campfire", {-0.28f, 0, -0.5f}, 0.6f);
  put("cookies", {0.4f, 0, -0.6f}, 0.5f);
}

// Gift needs a colour and may be open, so lambdas without captures fix these and leave a function
// of the builder alone.
constexpr ModelEntry kSymbolModels[] = {
    {"game_tiles", GameTiles},
    {"game_yard", GameYard},
    {"game_merge", GameMerge},
    {"settings", Gear},
    {"mail", Envelope},
    {"open_mail", OpenEnvelope},
    {"tasks", Clipboard},
    {"more", More},
    {"map", Map},
    {"lock", Lock},
    {"clock", Clock},
    {"friends", Friends},
    {"inhabitants", Inhabitants},
    {"team", Team},
    {"shop", Shop},
    {"gift", [](MeshBuilder& m) { Gift(m, Choose); }},
    {"gift_opened", [](MeshBuilder& m) { Gift(m, Choose, true); }},
    {"coral_gift", [](MeshBuilder& m) { Gift(m, Coral); }},
    {"plum_gift", [](MeshBuilder& m) { Gift(m, Plum); }},
    {"bell", Bell},
    {"question", Question},
    {"attention", Attention},
    {"bait", Bait},
};

}  // namespace

ModelList Symbols() { return kSymbolModels; }

}  // namespace game
