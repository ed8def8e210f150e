#include "game/art/kit/Greenery.h"

#include "game/art/kit/Round.h"

namespace game {
namespace {

constexpr float Lumps = 0.09f;

struct Spot {
  Vec3 position, normal;
  float radius;  // of its ball
};

// A place on the outside of the balls, neither where they meet nor underneath.
Spot Outside(MeshBuilder& m, std::span<const Vec4> balls) {
  for (int tries = 0;; tries++) {
    const Vec4& ball = m.dice.Pick(balls);
    const Vec3 normal = glm::normalize(Vec3(m.dice.Around(1), m.dice.Between(-0.5f, 1), m.dice.Around(1)) +
                                       Vec3(0, 0.01f, 0));
    const Vec3 position = Vec3(ball) + normal * LumpyRadius(ball, normal, Lumps);
    const bool covered = std::any_of(balls.begin(), balls.end(), [&](const Vec4& other) {
      return &other != &ball && glm::distance(position, Vec3(other)) < other.w * 1.04f;
    });
    if (!covered || tries == 12) return {position, normal, ball.w};
  }
}

// Of a few such places, the one that is farthest from all others: leaves grow everywhere, and none in heaps.
Spot Bare(MeshBuilder& m, std::span<const Vec4> balls, std::vector<Vec3>& taken) {
  Spot best{};
  float most = -1;
  for (int tries = 0; tries < 4; tries++) {
    const Spot spot = Outside(m, balls);
    float room = 9;
    for (const Vec3 other : taken) room = std::min(room, glm::distance(other, spot.position));
    if (room > most) best = spot, most = room;
  }
  taken.push_back(best.position);
  return best;
}

struct LeafPlace {
  Vec3 middle, along, across, up;
  float size;
  Vec3 At(float x, float y) const { return middle + (along * x + across * y) * size; }
};

// Long and thicker in the middle. Its tip stands off the crown, whose outline is bumpy with leaves:
// undersides show there, and would be a black line if no light shone through them.
Solid ThickLeaf(const LeafPlace& p) {
  Solid leaf;
  leaf.sunny = p.up;
  const Vec3 tip = p.up * (p.size * 0.45f);
  const Vec3 rim[] = {p.At(-1, 0),         p.At(-0.45f, 0.52f),      p.At(0.5f, 0.46f) + tip,
                      p.At(1.2f, 0) + tip, p.At(0.5f, -0.46f) + tip, p.At(-0.45f, -0.52f)};
  for (int k = 0; k < 6; k++) leaf.Triangle(p.middle + p.up * (p.size * 0.6f), rim[k], rim[(k + 1) % 6]);
  for (int k = 1; k < 5; k++) leaf.Triangle(rim[0], rim[k + 1], rim[k]);
  return leaf;
}

// Each leaf lies on its ball a little askew.
LeafPlace Askew(MeshBuilder& m, const Spot& spot, float size) {
  const float most = m.full ? 0.35f : 0.24f;
  const Vec3 up =
      glm::normalize(spot.normal + Vec3(m.dice.Around(most), m.dice.Around(most), m.dice.Around(most)));
  const Vec3 along =
      glm::normalize(glm::cross(up, Vec3(m.dice.Around(1), m.dice.Around(1), m.dice.Around(1) + 0.01f)));
  return {spot.position + up * 0.006f, along, glm::cross(up, along), up, size};
}

// It reaches out from its ball, and faces those who look down on the tree.
LeafPlace Outwards(MeshBuilder& m, const Spot& spot, float size) {
  const Vec3 up = glm::normalize(spot.normal * 0.7f + Vec3(m.dice.Around(0.3f), 0.6f, m.dice.Around(0.3f)));
  const Vec3 way = spot.normal + Vec3(m.dice.Around(0.5f), m.dice.Around(0.2f), m.dice.Around(0.5f));
  const Vec3 along = glm::normalize(way - up * glm::dot(way, up) + Vec3(0.001f, 0, 0));
  return {spot.position + along * (size * 0.5f) + up * 0.006f, along, glm::cross(up, along), up, size};
}

// Leaves that stand out from a plain crown and break its outline. Nobody sees their undersides. Each is dark
// where it hangs lowest, as if it threw a shadow on the crown.
void LooseLeaves(MeshBuilder& m, std::span<const Spot> spots, const Paint& crown) {
  for (const Spot& spot : spots) {
    const LeafPlace at =
        Outwards(m, spot, std::min(spot.radius * 0.22f, 0.074f) * m.dice.Between(0.9f, 1.1f));
    const Color light = Lerp(crown.color, crown.top, spot.normal.y * 0.5f + 0.5f);
    const Vec3 tip = at.up * (at.size * 0.25f);
    Solid leaf;
    leaf.wound = true;
    leaf.Quad(at.At(-1, 0), at.At(0.2f, -0.6f), at.At(1.2f, 0) + tip, at.At(0.2f, 0.6f));
    m.Add(leaf, {light * Color{0.7f, 0.78f, 0.76f},
                 m.Vary(Lerp(light, crown.top, 0.25f) * Color{1.04f, 1.04f, 1.04f}, 0.5f), Surface::Leaf});
  }
}

}  // namespace

void PlainBead(MeshBuilder& m, Vec3 middle, Vec2 size, const Paint& paint, int sides) {
  const Vec3 top = middle + Vec3(0, size.y, 0), foot = middle - Vec3(0, size.y, 0);
  Solid bead;
  bead.round = true;
  for (int i = 0; i < sides; i++) {
    const float step = 6.2832f / float(sides);
    const Vec3 a = middle + Round(step * float(i), size.x, 0),
               b = middle + Round(step * float(i + 1), size.x, 0);
    bead.Triangle(top, a, b);
    bead.Triangle(foot, b, a);
  }
  m.Add(bead, paint);
}

void Foliage(MeshBuilder& m, std::span<const Vec4> balls, Color color, int leaves) {
  const Color shady = color * Color{0.6f, 0.86f, 0.84f},
              sunny = Lerp(color, palette::SunnyGrass, 0.45f) * Color{0.97f, 1.01f, 0.86f};
  const bool blossom = color.r > color.g;
  const Paint crown(blossom ? color * Color{0.98f, 0.95f, 0.99f} : shady,
                    blossom ? Lerp(color, palette::White, 0.2f) : sunny, Surface::Leaf);
  // A plain crown has fewer leaves, in places where the full one has some, too: nobody sees the one take the
  // other's place. Bushes have balls of so few faces that leaves would hang beside them.
  constexpr float kSmallest = 0.25f;
  const OwnDice own(m.dice);
  const int count = m.full ? leaves : balls[0].w > kSmallest ? leaves * 2 / (m.IsOrnament() ? 15 : 5) : 0;
  std::vector<Vec3> taken;
  std::vector<Spot> spots;
  for (int i = 0; i < count; i++) spots.push_back(Bare(m, balls, taken));
  m.Puffs(balls, crown, Lumps);
  if (!m.full) return LooseLeaves(m, spots, crown);
  for (const Spot& spot : spots) {
    const LeafPlace place =
        Askew(m, spot, m.dice.Between(0.054f, 0.076f) * std::min(1.f, spot.radius / 0.3f));
    const Color light = Lerp(crown.color, crown.top, spot.normal.y * 0.5f + 0.5f);
    m.Add(ThickLeaf(place), {m.Vary(light * Color{1.04f, 1.04f, 1.04f}, 0.4f), Surface::Leaf});
  }
}

void Hang(MeshBuilder& m, std::span<const Vec4> balls, int count, float radius, Paint fruit) {
  auto crown = m.At(Vec3(0));
  m.snowless = true;
  // Seen from afar, fewer and larger ones cover as much.
  for (int i = 0; i < (m.full ? count : count * 2 / 3); i++) {
    const Spot spot = Outside(m, balls);
    m.full ? m.Ball(spot.position, Vec3(radius), fruit)
           : PlainBead(m, spot.position, Vec2(radius * 1.3f), fruit, 5);
  }
}

void Flower(MeshBuilder& m, Vec3 foot, float height, Color petals) {
  const OwnDice own(m.dice);
  const Vec3 head = foot + Vec3(m.dice.Around(0.03f), height, m.dice.Around(0.03f));
  const Color green = m.Vary(palette::Leaf * Color{0.85f, 0.95f, 0.85f});
  const Color heart = petals == palette::Gold ? palette::Wood : palette::Gold;
  if (!m.full) {  // from afar it is a stroke with two leaves and a bright head
    Solid stem;
    const float turn = m.dice.Between(0, 6.28f);
    const Vec3 half = Round(turn, 0.013f, 0);
    stem.Quad(foot - half, foot + half, head + half, head - half);
    stem.Triangle(foot + Round(turn - 0.6f, 0.03f, 0), foot + Round(turn + 0.6f, 0.03f, 0),
                  foot + Round(turn, 0.09f, 0.1f));
    m.Add(stem, {green, Surface::Leaf}, true);
    auto bloom = m.Tilted(head, {m.dice.Around(12), m.dice.Between(0, 72), m.dice.Around(12)});
    m.snowless = true;
    Solid crown, middle;
    crown.wound = middle.wound = true;
    for (int i = 0; i < 5; i++) {
      const float angle = 1.2566f * float(i);
      crown.Triangle(Vec3(0), Round(angle + 0.55f, 0.083f, 0.02f), Round(angle - 0.55f, 0.083f, 0.02f));
    }
    m.Add(crown, {petals, Surface::Leaf});
    middle.Quad({-0.033f, 0.022f, 0}, {0, 0.022f, 0.033f}, {0.033f, 0.022f, 0}, {0, 0.022f, -0.033f});
    return m.Add(middle, {heart, Surface::Leaf});
  }
  m.Tube({Vec4(foot, 0.009f), Vec4(head, 0.007f)}, {green, Surface::Leaf}, 4);
  const float turn = m.dice.Between(0, 6.28f);
  m.Blade(foot, {std::cos(turn) * 0.08f, 0.05f, std::sin(turn) * 0.08f}, 0.035f, 0.2f,
          {green, Surface::Leaf});
  constexpr int count = 6;
  auto bloom = m.Tilted(head, {m.dice.Around(18) - 14, glm::degrees(turn), m.dice.Around(18)});
  m.snowless = true;
  for (int i = 0; i < count; i++) {
    const float angle = 6.283f * float(i) / float(count);
    m.Blade(Vec3(0), {std::cos(angle) * 0.085f, 0.02f, std::sin(angle) * 0.085f}, 0.07f, 0,
            {petals, Surface::Leaf});
  }
  m.Ball({0, 0.01f, 0}, {0.028f, 0.018f, 0.028f}, {heart, Surface::Leaf});
}

void Gourd(MeshBuilder& m, float radius, Paint paint) {
  const int ribs = m.full ? 9 : 6, points = m.full ? 3 : 2, count = ribs * points;
  std::vector<std::vector<Vec3>> rings;
  for (int i = 0; i <= (m.full ? 7 : 4); i++) {
    const float t = 3.1416f * (0.06f + 0.88f * float(i) / (m.full ? 7 : 4)), out = std::sin(t),
                up = 0.77f * (1 - std::cos(t)) - 0.1f * (1 - out);
    std::vector<Vec3>& ring = rings.emplace_back();
    for (int k = 0; k < count; k++) {
      const float angle = 6.2832f * float(k) / float(count), dent = k % points ? 1 : 0.88f;
      ring.push_back({std::cos(angle) * out * radius * dent, up * radius * (0.96f + 0.04f * dent),
                      std::sin(angle) * out * radius * dent});
    }
  }
  Solid gourd;
  gourd.round = !m.full;
  gourd.Loft(rings);
  m.Add(gourd, paint);
  const float top = 1.42f * radius;
  m.Tube({{0, top * 0.95f, 0, radius * 0.13f},
          {radius * 0.03f, top * 1.1f, 0, radius * 0.08f},
          {radius * 0.14f, top * 1.22f, 0, radius * 0.09f}},
         palette::Leaf * Color{0.75f, 0.8f, 0.7f}, 6);
}

void GrainEar(MeshBuilder& m, float length, Color color) {
  const Paint paint(color * Color{0.9f, 0.76f, 0.66f}, Lerp(color, palette::White, 0.12f), Surface::Leaf);
  if (!m.full) {  // from afar two long beads, of which the upper one nods
    PlainBead(m, {-length * 0.05f, length * 0.34f, 0}, {length * 0.19f, length * 0.42f}, paint);
    return PlainBead(m, {length * 0.1f, length * 0.8f, 0}, {length * 0.17f, length * 0.4f}, paint);
  }
  // Rings of grains grow into each other. A field of single grains would flicker.
  constexpr Vec2 kRings[] = {{0.05f, 0},      {0.15f, 0.15f}, {0.12f, 0.26f}, {0.155f, 0.4f}, {0.12f, 0.52f},
                             {0.145f, 0.66f}, {0.1f, 0.78f},  {0.09f, 0.88f}, {0, 1.15f}};
  std::vector<Vec2> ear;
  for (const Vec2 ring : kRings) ear.push_back(ring * length);
  m.Lathe(Vec3(0), ear, paint, 7);
}

void Heap(MeshBuilder& m, Vec2 size, float radius, Paint paint) {
  const int columns = std::max(1, int(size.x / radius / 1.8f)),
            rows = std::max(1, int(size.y / radius / 1.8f));
  for (int x = 0; x < columns; x++)
    for (int z = 0; z < rows; z++)
      m.Ball({((float(x) + 0.5f) / float(columns) - 0.5f) * size.x, radius * m.dice.Between(0.5f, 0.9f),
              ((float(z) + 0.5f) / float(rows) - 0.5f) * size.y},
             Vec3(radius), paint);
}

}  // namespace game
