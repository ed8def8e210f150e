/*
 * Builds houses and their furnishings from boxes, lathes, bands and tubes, which go straight into
 * the MeshBuilder passed in. A roof starts as a Slope, a line of points from ridge to eave: Run
 * measures it by length, RoofSide turns a place on it into a point in space, and deck, tiles and
 * boards are set out in those terms. Shell cuts walls and roof from the same Slope, so that they
 * meet. Frames from m.At and m.Tilted sit in locals that look idle, but they place what is built
 * while they live, and they nest. Things on a wall look towards -z, and m.full chooses between
 * fine and plain shapes.
 */
#include "game/art/kit/Carpentry.h"

#include "game/art/Catalogue.h"
#include "game/art/kit/Greenery.h"

namespace game {
namespace {

// A slope measured along its surface.
class Run {
 public:
  // Adds up the distance from the ridge to each point: (0, 0), (3, -4), (3, -5) gives 0, 5, 6. The
  // slope needs at least two points and no two neighbours alike, since Point divides by the length
  // of a piece.
  explicit Run(const Slope& slope) : slope_(slope), at_{0} {
    for (size_t i = 1; i < slope.size(); i++)
      at_.push_back(at_.back() + glm::distance(slope[i], slope[i - 1]));
  }
  float Length() const { return at_.back(); }
  Vec2 Point(float s) const {
    const size_t i = Piece(s);
    return glm::mix(slope_[i], slope_[i + 1], (s - at_[i]) / (at_[i + 1] - at_[i]));
  }
  // A quarter turn of the downhill direction: (0.8, -0.6) becomes (0.6, 0.8), which points outward
  // and up. It jumps from one piece to the next, as nothing is smoothed at the corners.
  Vec2 Normal(float s) const {
    const size_t i = Piece(s);
    const Vec2 down = glm::normalize(slope_[i + 1] - slope_[i]);
    return {-down.y, down.x};
  }

 private:
  // Stops at the last piece, so an `s` past the end is no error: Point goes straight on beyond the
  // eave. LayTiles needs this, for the lower ends of its last row may fall a little past the
  // slope.
  size_t Piece(float s) const {
    size_t i = 0;
    while (i + 2 < at_.size() && s > at_[i + 1]) i++;
    return i;
  }
  // Borrowed, not copied: the slope must outlive this Run and the RoofSide that holds it.
  const Slope& slope_;
  std::vector<float> at_;
};

// One side of a roof as those who cover it see it: places on it are `x` along the ridge, `s` down the slope
// and `out` above its surface. The ridge sags a little.
struct RoofSide {
  RoofSide(const Slope& slope, float length) : run(slope), length(length), cuts(int(slope.size()) - 1) {}

  // The sag is a parabola, deepest in the middle and nothing at the gables. A side 4 long drops by
  // 0.1 at x = 0 and by 0.075 at x = 1. What the slope calls outward becomes -z here; the far side
  // of the roof comes from turning the frame.
  Vec3 At(float x, float s, float out) const {
    const Vec2 p = run.Point(s) + run.Normal(s) * out;
    const float along = 2 * x / length, sag = 0.025f * length;
    return Vec3(x, p.y - sag * (1 - along * along), -p.x);
  }

  const Run run;
  const float length;
  const int cuts;  // pieces of the slope
};

// Shows between the tiles and under the eaves.
void Deck(MeshBuilder& m, const RoofSide& side, Color tiles) {
  std::vector<std::vector<Vec3>> rings;
  // What reaches over the gables is seen from below, and has pieces of its own.
  const float end = side.length * 0.4975f, gable = end - 0.2f;
  const std::vector<float> places =
      m.full ? std::vector{-end, -gable, -gable * 0.5f, 0.f, gable * 0.5f, gable, end}
             : std::vector{-end, -gable, 0.f, gable, end};
  for (const float x : places) {
    // Cuts are spaced evenly along the surface, as many as the slope has pieces, but they need not
    // fall on its own points.
    const auto at = [&](int cut, float out) {
      return side.At(x, side.run.Length() * float(cut) / float(side.cuts), out);
    };
    std::vector<Vec3>& ring = rings.emplace_back();
    // Each ring goes down the upper face and back up the underside, 0.06 below. Joined from gable
    // to gable, the rings make a closed slab.
    for (int cut = 0; cut <= side.cuts; cut++) ring.push_back(at(cut, 0));
    for (int cut = side.cuts; cut >= 0; cut--) ring.push_back(at(cut, -0.06f));
  }
  Solid deck;
  deck.Loft(rings);
  m.Add(deck, Lerp(tiles, palette::Ink, 0.6f));
}

// The part of the roof that a tile covers, and how far its ends are aside. Plain roofs have the same tiles as
// fine ones: a player sees both, one after the other.
struct Tile {
  float left, right, upper, lower;
  float upperAside, lowerAside, lift;
  Color color;
};

// It lies over the row below, a little askew.
void AddTile(MeshBuilder& m, const RoofSide& side, const Tile& tile) {
  const float x = (tile.left + tile.right) / 2;
  // The direction away from the surface at the tile's foot, taken as the difference of two heights
  // so that it already includes the turn into space.
  const Vec3 up = side.At(x, tile.lower, 1) - side.At(x, tile.lower, 0);
  // The upper end is pushed 0.05 under the row above and lies low, while the foot stands higher
  // and covers the next row. At the ridge there is no row above, so the start is held at 0.
  m.Beam(side.At(x + tile.upperAside, std::max(0.f, tile.upper - 0.05f), 0.015f),
         side.At(x + tile.lowerAside, tile.lower, 0.05f + tile.lift), (tile.right - tile.left) * 0.89f, 0.05f,
         tile.color, up, 0.016f);
}

// Narrower at its lower end: the dark deck shows between two tiles, and tells them apart from afar. The shade
// under the next row is painted.
void AddPlainTile(MeshBuilder& m, const RoofSide& side, const Tile& tile) {
  constexpr float kGap = 0.006f, kLowerGap = 0.03f;
  Solid flat;
  flat.wound = true;
  flat.Quad(side.At(tile.left + kGap, tile.upper, 0.02f), side.At(tile.right - kGap, tile.upper, 0.02f),
            side.At(tile.right - kLowerGap, tile.lower, 0.06f),
            side.At(tile.left + kLowerGap, tile.lower, 0.06f));
  // Paint runs from foot to top, so the darker second colour lands at the upper edge.
  m.Add(flat, {tile.color, Lerp(tile.color, palette::Ink, 0.22f)});
}

// The size is rounded to whole tiles, then stretched to fit: a side 2.7 long gets 10 columns of
// 0.27. Both kinds of tile take the same rolls here, even those that AddPlainTile ignores, so a
// roof keeps its pattern and colours when the detail changes.
void LayTiles(MeshBuilder& m, const RoofSide& side, Color tiles) {
  constexpr float kSize = 0.28f;
  const float end = side.length / 2;
  const int rows = std::max(1, int(side.run.Length() / kSize + 0.5f));
  const int columns = std::max(2, int(side.length / kSize + 0.5f));
  const float height = side.run.Length() / float(rows), width = side.length / float(columns);
  for (int row = 0; row < rows; row++) {
    const float upper = height * float(row), shift = row % 2 ? 0.5f : 0;
    // One column more than fits, because odd rows start half a tile early and need a half at both
    // ends. In even rows that extra tile is clipped to nothing and skipped below.
    for (int column = 0; column <= columns; column++) {
      const float left = (float(column) - shift) * width - end;
      Tile tile{.left = std::max(left, -end), .right = std::min(left + width, end), .upper = upper};
      // Must come before the rolls: a skipped tile takes none. The halves of odd rows pass, being
      // 0.5 of a width.
      if (tile.right - tile.left < width * 0.3f) continue;
      tile.lower = upper + height + m.dice.Around(0.012f);
      tile.upperAside = m.dice.Around(0.006f);
      tile.lowerAside = m.dice.Around(0.012f);
      tile.lift = m.dice.Around(0.008f);
      tile.color = m.Vary(tiles, 0.7f);
      m.full ? AddTile(m, side, tile) : AddPlainTile(m, side, tile);
    }
  }
}

// White, along both ends of the slope. The eaves look out above and below them: of the far slope, a player
// sees nothing else, and the boards would seem to stick out of the wall like loose planks.
void GableBoards(MeshBuilder& m, const RoofSide& side) {
  constexpr float kUnderTiles = 0.06f;
  for (const float end : {-1.f, 1.f}) {
    std::vector<Vec3> line;
    // Eight points follow the curve from the ridge and stop at 86% of the way down, short of the
    // eave.
    for (int i = 0; i <= 7; i++)
      line.push_back(
          side.At(end * (side.length / 2 + 0.02f), side.run.Length() * (float(i) / 7 * 0.86f), -kUnderTiles));
    m.Band(line, {end, 0, 0}, 0.15f, 0.07f, palette::White);
  }
}

// Half-round, each over the end of the next.
void RidgeTiles(MeshBuilder& m, const RoofSide& side, Color tiles) {
  const int count = std::max(2, int(side.length / (m.full ? 0.3f : 0.5f)));
  // A plain ridge lies lower. The evening sun grazes the slope behind it, and would comb its shadow.
  const float height = m.full ? 0.015f : -0.025f;
  for (int i = 0; i < count; i++) {
    const float left = side.length * (float(i) / float(count) - 0.5f) - 0.03f,
                right = side.length * (float(i + 1) / float(count) - 0.5f) + 0.03f;
    // The tube widens from left to right, and each tile reaches 0.03 past its share at both ends.
    // So the wide end of one covers the narrow start of the next.
    m.Tube({Vec4(side.At(left, 0, height), m.full ? 0.075f : 0.07f), Vec4(side.At(right, 0, height), 0.09f)},
           m.Vary(tiles, m.full ? 0.6f : 1), m.full ? 8 : 5);
  }
}

}  // namespace

// A hollow curve, steeper at the ridge and flatter at the eave. With ridge 3, eave 1 and half
// width 2, the middle point is at height 1.89 where a straight slope would be at 2. The first and
// last points are the ridge and the eave themselves.
Slope SweptSlope(float ridge, float eave, float halfWidth) {
  Slope slope;
  for (int i = 0; i <= 6; i++) {
    const float t = float(i) / 6;
    slope.push_back({halfWidth * t, ridge + (eave - ridge) * (t + 0.22f * t * (1 - t))});
  }
  return slope;
}

// Gentle at the top, steepest between 0.68 and 0.86 of the half width, then easing a little
// towards the eave.
Slope BentSlope(float ridge, float eave, float halfWidth) {
  const float height = ridge - eave;
  return {{0, ridge},
          {halfWidth * 0.3f, ridge - height * 0.13f},
          {halfWidth * 0.56f, ridge - height * 0.3f},
          {halfWidth * 0.68f, ridge - height * 0.45f},
          {halfWidth * 0.86f, ridge - height * 0.82f},
          {halfWidth, eave}};
}

// Expects the slope from ridge to eave, as its ends give the snow its heights. The blanket opened
// by LaySnow lies over what is added until EndBlanket, so everything that can be snowed on goes
// between the two.
void TiledRoof(MeshBuilder& m, const Slope& slope, float length, Color tiles) {
  tiles = tiles * m.weather;
  const RoofSide side(slope, length);
  LaySnow(m, slope.back().y, slope.front().y);
  // Only one side is ever described; the second pass builds it again, turned about the middle. The
  // frame ends with each pass, so the ridge is laid once and unturned.
  for (const float turn : {0.f, 180.f}) {
    const auto half = m.At(Vec3(0), turn);
    Deck(m, side, tiles);
    LayTiles(m, side, tiles);
    GableBoards(m, side);
  }
  RidgeTiles(m, side, tiles);
  m.EndBlanket();
}

// Draws the gable as an outline, from the ground up the right side, over the ridge and down the
// left, then gives it the whole length of the house. The outline keeps 0.1 to 0.12 below the
// slope, or the wall would come through the deck.
void GabledWalls(MeshBuilder& m, const Slope& slope, float length, float halfWidth, Paint paint) {
  std::vector<Vec2> outline{{-halfWidth, 0}, {halfWidth, 0}};
  auto under = [&](size_t i, float side) {
    // Points close to the wall's edge or beyond it are left out; the eave corner takes their
    // place.
    if (slope[i].x < halfWidth * 0.98f) outline.push_back({slope[i].x * side, slope[i].y - 0.12f});
  };
  // The wall meets the roof where the slope passes over it.
  float eave = slope.back().y;
  for (size_t i = 1; i < slope.size(); i++) {
    if (slope[i].x < halfWidth) continue;
    // The height between the two points that straddle the wall. With points (1.9, 1.4) and (2.3,
    // 1) and a half width of 2, the slope passes at 1.3 and the corner goes to 1.2. A slope that
    // ends before the wall keeps its last height.
    eave = glm::mix(slope[i - 1].y, slope[i].y, (halfWidth - slope[i - 1].x) / (slope[i].x - slope[i - 1].x));
    break;
  }
  outline.push_back({halfWidth, eave - 0.1f});
  for (size_t i = slope.size() - 1; i > 0; i--) under(i, 1);
  outline.push_back({0, slope[0].y - 0.12f});
  for (size_t i = 1; i < slope.size(); i++) under(i, -1);
  outline.push_back({-halfWidth, eave - 0.1f});
  auto frame = m.At({length / 2, 0, 0}, 90);
  m.Plate(outline, length, paint, 0.03f);
}

// Both points are a radius and a height. Rows are laid from the eave upwards, each with its own
// number of tiles, since the circle shrinks towards the top.
void TiledCone(MeshBuilder& m, Vec2 eave, Vec2 top, Color tiles) {
  tiles = tiles * m.weather;
  const float length = glm::distance(eave, top), size = m.full ? 0.24f : 0.3f;
  const int rows = std::max(2, int(length / size + 0.5f));
  LaySnow(m, eave.y, top.y);
  m.Lathe(Vec3(0), {eave - Vec2(0.1f, 0.04f), eave - Vec2(0.02f, 0.02f), top},
          Lerp(tiles, palette::Ink, 0.5f));
  // Points away from the cone, provided the top is higher and narrower than the eave.
  const Vec2 out = glm::normalize(Vec2(top.y - eave.y, eave.x - top.x));
  for (int row = 0; row < rows; row++) {
    // A tile reaches 15% of a row past its share, and its head lies lower than its foot, so the
    // next row covers it. In the last row the head goes beyond the top, where the radius can fall
    // below zero; `narrow` is guarded against that.
    const Vec2 low = glm::mix(eave, top, float(row) / float(rows)) + out * 0.045f,
               high = glm::mix(eave, top, (float(row) + 1.15f) / float(rows)) + out * 0.01f;
    const int count = std::max(5, int(6.283f * low.x / size));
    const float step = 360.f / float(count);
    for (int i = 0; i < count; i++) {
      auto turn = m.At(Vec3(0), (float(i) + (row % 2 ? 0.5f : 0)) * step);
      // The width that a tile needs to meet its neighbours on a circle, less 3% for a gap. At
      // radius 1 and size 0.24 there are 26 tiles, each about 0.236 wide at the foot.
      const float wide = low.x * 2 * std::tan(glm::radians(step / 2)) * 0.97f,
                  narrow = std::max(high.x, 0.01f) * 2 * std::tan(glm::radians(step / 2));
      // The thickness of a tile, straight into the cone. Foot and head list their corners in the
      // same order, which the loft needs to join them without a twist.
      const Vec3 down(0, -0.04f * out.y, 0.04f * out.x);
      const std::vector<Vec3> foot{{-wide / 2, low.y, -low.x},
                                   {wide / 2, low.y, -low.x},
                                   Vec3(wide / 2, low.y, -low.x) + down,
                                   Vec3(-wide / 2, low.y, -low.x) + down},
          head{{-narrow / 2, high.y, -high.x},
               {narrow / 2, high.y, -high.x},
               Vec3(narrow / 2, high.y, -high.x) + down,
               Vec3(-narrow / 2, high.y, -high.x) + down};
      Solid tile;
      if (m.full) {
        tile.Loft(std::vector{foot, head});
      } else {  // its back and the edge below
        tile.wound = true;
        tile.Quad(foot[1], foot[0], head[0], head[1]);
        tile.Quad(foot[0], foot[1], foot[2], foot[3]);
      }
      m.Add(tile, m.Vary(tiles, 0.7f));
    }
  }
  m.EndBlanket();
}

// The roof reaches 0.24 beyond the walls at the eaves and 0.18 at each gable. The slope is made
// for that wider reach, and GabledWalls finds where it crosses the wall. Posts cover the four
// corners.
void Shell(MeshBuilder& m, const House& house, std::initializer_list<Doorway> doors) {
  const float reach = house.walls.y / 2 + 0.24f;
  const Slope slope =
      house.bent ? BentSlope(house.ridge, house.eave, reach) : SweptSlope(house.ridge, house.eave, reach);
  StoneFoot(m, house.walls, doors);
  GabledWalls(m, slope, house.walls.x, house.walls.y / 2,
              {house.wall * Color{0.97f, 0.95f, 0.95f}, house.wall});
  TiledRoof(m, slope, house.walls.x + 0.36f, house.roof);
  for (float x : {-1.f, 1.f})
    for (float z : {-1.f, 1.f})
      m.Box({x * house.walls.x / 2, 0, z * house.walls.y / 2}, {0.11f, house.eave + 0.1f, 0.11f},
            m.Vary(house.bent ? house.wall : palette::Wood));
}

// The caller must keep the returned frame for as long as it builds on that wall. Inside it, x runs
// along the wall, -z points away from the house and the origin is at the foot of the wall's
// middle.
MeshBuilder::Frame On(MeshBuilder& m, const House& house, Side side) {
  const float x = house.walls.x / 2, z = house.walls.y / 2;
  switch (side) {
    case Side::Front:
      return m.At({0, 0, -z});
    case Side::Left:
      return m.At({-x, 0, 0}, 90);
    case Side::Back:
      return m.At({0, 0, z}, 180);
    default:
      return m.At({x, 0, 0}, -90);
  }
}

void Cobble(MeshBuilder& m, Vec3 size, Color color) {
  if (m.full) return m.Box(Vec3(0), size, color, 0.05f);
  auto aside = m.At(Vec3(0), 90);  // a ball has the fewer faces, the narrower it is along x
  m.Ball({0, size.y * 0.45f, 0}, Vec3(size.z, size.y, size.x) * Vec3(0.6f, 0.6f, 0.52f),
         {color * Color{0.88f, 0.87f, 0.92f}, color}, 0.1f);
}

// Side(side) and the quarter turns must agree with On: Front is 0, Left 1, Back 2. Otherwise the
// gaps for doors would open in the wrong walls.
void StoneFoot(MeshBuilder& m, Vec2 size, std::initializer_list<Doorway> doors) {
  // How many rolls the stones take depends on m.full and on the doors, so they are taken under
  // dice of their own.
  const OwnDice own(m.dice);
  for (int side = 0; side < 4; side++) {
    auto wall = m.At(Vec3(0), float(side) * 90);
    const float length = side % 2 ? size.y : size.x, away = (side % 2 ? size.x : size.y) / 2;
    const int count = std::max(1, int(length / (m.full ? 0.3f : 0.46f)));
    const float step = length / float(count);
    for (int i = 0; i < count; i++) {
      const float x = (float(i) + 0.5f) * step - length / 2;
      const auto isInWay = [&](const Doorway& door) {
        // The gap is wider than the door by part of a stone. For a door 0.9 wide and stones 0.3
        // apart, those with their middle within 0.54 of the door's are left out.
        return door.side == Side(side) && std::abs(x - door.middle) < (door.width + step * 0.6f) / 2;
      };
      if (std::ranges::any_of(doors, isInWay)) continue;
      const float width = step * m.dice.Between(0.86f, 1.05f), height = m.dice.Between(0.13f, 0.2f);
      const Color color = m.Vary(m.dice.Chance(0.4f) ? palette::DarkStone : palette::Stone);
      auto stone = m.Tilted({x, 0, -away}, {m.dice.Around(5), m.dice.Around(4), m.dice.Around(4)});
      Cobble(m, {width, height, 0.16f}, color);
    }
  }
}

// The origin is at the middle of the sill. Panes are placed by their middle and boxes by their
// foot, hence the different heights for similar bars. The plain bars lie 0.01 in front of the
// glass, so that they do not share its plane.
void Window(MeshBuilder& m, Vec2 size) {
  const float w = size.x / 2, h = size.y;
  const Paint glass(Lerp(palette::Glass, palette::White, 0.1f), Lerp(palette::Glass, palette::White, 0.45f),
                    Surface::Glow);
  m.Pane({0, h / 2, -0.02f}, size, glass);
  const float frame = 0.05f;
  if (!m.full) {
    for (float x : {-w, 0.f, w}) m.Pane({x, h / 2, -0.03f}, {frame, h + frame}, palette::White);
    for (float y : {0.f, h * 0.55f, h}) m.Pane({0, y, -0.03f}, {w * 2, frame}, palette::White);
    return;
  }
  for (float x : {-w, w}) m.Box({x, -0.03f, -0.02f}, {frame, h + 0.06f, 0.07f}, palette::White);
  m.Box({0, h - frame / 2, -0.02f}, {w * 2, frame, 0.07f}, palette::White);
  m.Box({0, -0.04f, -0.03f}, {w * 2 + 0.1f, 0.05f, 0.11f}, palette::White);
  m.Box({0, 0, -0.015f}, {0.03f, h, 0.04f}, palette::White, 0.01f);
  m.Box({0, h * 0.55f, -0.015f}, {w * 2, 0.03f, 0.04f}, palette::White, 0.01f);
}

// Hang open beside the window and are turned by 4 degrees, each the opposite way, so that they do
// not lie flat on the wall.
void Shutters(MeshBuilder& m, Vec2 window, Color color) {
  const float width = window.x * 0.42f;
  for (float side : {-1.f, 1.f}) {
    auto shutter = m.Tilted({side * (window.x / 2 + width / 2 + 0.035f), 0, -0.02f}, {0, side * 4, 0});
    m.Box(Vec3(0), {width, window.y, 0.04f}, m.Vary(color, 0.5f), 0.015f);
    if (!m.full) continue;
    for (float y : {0.2f, 0.5f, 0.8f})
      m.Box({0, window.y * y - 0.02f, -0.02f}, {width * 0.72f, 0.035f, 0.03f},
            m.Vary(Lerp(color, palette::White, 0.1f), 0.4f), 0.01f);
  }
}

void FlowerBox(MeshBuilder& m, float width) {
  m.Box({0, -0.17f, -0.09f}, {width, 0.11f, 0.14f}, m.Vary(palette::Wood));
  // The sway belongs to the builder, not to a frame, so it is put back by hand at the end. A
  // return in between would leave everything built later without it.
  const float calm = std::exchange(m.sway, 0.f);
  auto sill = m.At(Vec3(0));
  m.snowless = true;  // under the eaves
  const int count = std::max(3, int(width / 0.085f));
  const Color petals[] = {palette::Coral, palette::Blossom, palette::White, palette::Gold};
  for (int i = 0; i < count; i++) {
    const float x = width * ((float(i) + 0.5f) / float(count) - 0.5f) * 0.94f;
    const float y = m.dice.Between(-0.04f, 0), z = -0.09f + m.dice.Around(0.025f);
    if (m.full) m.Ball({x, y - 0.02f, z}, Vec3(0.05f), {m.Vary(palette::Leaf), Surface::Leaf});
    const Vec3 bloom(x + m.dice.Around(0.02f), y + 0.035f, z - 0.015f);
    const Paint petal(m.dice.Pick(petals), Surface::Leaf);
    m.full ? m.Ball(bloom, Vec3(0.032f), petal) : PlainBead(m, bloom, Vec2(0.045f), petal, 4);
  }
  m.sway = calm;
}

// The box is 1.5 times as wide as the window and ends below the shutters: for a window 1 wide it
// reaches 0.75 to each side, the shutters 0.955.
void DressedWindow(MeshBuilder& m, Vec3 place, Vec2 size, Color shutters) {
  auto wall = m.At(place);
  Window(m, size);
  Shutters(m, size, shutters);
  FlowerBox(m, size.x * 1.5f);
}

// The fine door has four boards with gaps between them. The plain one is a single board, with dark
// lines in front where the gaps would be. Frame and lamp are the same for both.
void Door(MeshBuilder& m, Vec2 size, Color color) {
  const float w = size.x / 2, h = size.y;
  const int boards = m.full ? 4 : 1;
  for (int i = 0; i < boards; i++) {
    const float step = size.x / float(boards);
    m.Box({(float(i) + 0.5f) * step - w, 0, -0.01f}, {step * (m.full ? 0.93f : 1), h, 0.05f},
          m.Vary(color, 0.5f), 0.012f);
  }
  if (!m.full) {
    for (float x : {-0.25f, 0.f, 0.25f})
      m.Pane({x * size.x, h / 2, -0.04f}, {0.02f, h}, Lerp(color, palette::Ink, 0.5f));
    PlainBead(m, {w * 0.62f, h * 0.46f, -0.055f}, Vec2(0.03f), {palette::Gold, Surface::Glossy}, 4);
  }
  for (float x : {-w - 0.03f, w + 0.03f}) m.Box({x, 0, -0.02f}, {0.07f, h + 0.03f, 0.09f}, palette::White);
  m.Box({0, h, -0.025f}, {size.x + 0.16f, 0.07f, 0.1f}, palette::White);
  if (m.full) m.Ball({w * 0.65f, h * 0.46f, -0.055f}, Vec3(0.025f), {palette::Gold, Surface::Glossy});
  WallLight(m, h);
}

void WallLight(MeshBuilder& m, float height) {
  m.Box({0, height + 0.21f, -0.08f}, {0.035f, 0.03f, 0.2f}, palette::Ink);
  PlainBead(m, {0, height + 0.12f, -0.15f}, {0.065f, 0.085f},
            {Lerp(palette::LampLight, palette::White, 0.4f), Surface::Glow}, 5);
  // Lower than the lamp and further out, clear of the wall and the door frame.
  m.Point("Lamp", {0, height * 0.8f, -0.5f});
}

void Awning(MeshBuilder& m, float width, float reach, Color color) {
  // The last bit makes the number odd, so both outer stripes are white: a width of 1.3 gives 8,
  // which becomes 9. The step is worked out afterwards and still fills the width.
  const int stripes = std::max(3, int(width / 0.16f)) | 1;
  const float step = width / float(stripes);
  for (int i = 0; i < stripes; i++) {
    const float x = (float(i) + 0.5f) * step - width / 2;
    // Slopes outward to the full reach, then hangs almost straight down as a short front edge.
    const Vec3 line[] = {{x, 0, 0},
                         {x, -reach * 0.3f, -reach * 0.55f},
                         {x, -reach * 0.62f, -reach},
                         {x, -reach * 0.82f, -reach * 1.03f}};
    m.Band(line, {0, 1, -0.3f}, step * 0.98f, 0.045f, i % 2 ? color : palette::White);
  }
}

void Step(MeshBuilder& m, float width) { m.Box({0, 0, -0.17f}, {width, 0.08f, 0.3f}, palette::Stone, 0.04f); }

// The origin is at the top of the awning, and the rest hangs below it. Wares stand at -0.55, which
// is the foot of the board at -0.62 plus its thickness. A counter narrower than 0.2 has none.
void Counter(MeshBuilder& m, float width, Color awning, std::string_view good) {
  Awning(m, width, 0.5f, awning);
  m.Box({0, -0.62f, -0.16f}, {width * 0.94f, 0.07f, 0.34f}, palette::LightWood);
  for (float x : {-0.4f, 0.4f}) m.Box({x * width, -0.8f, -0.1f}, {0.07f, 0.2f, 0.14f}, palette::Wood);
  m.Box({0, -0.5f, -0.005f}, {width * 0.8f, 0.42f, 0.02f}, {palette::DarkWood, Surface::Glow}, 0.005f);
  const int count = int(width / 0.2f);
  for (int i = 0; i < count; i++)
    Adorn(m, good, {((float(i) + 0.5f) / float(count) - 0.5f) * width * 0.88f, -0.55f, -0.17f}, 0.2f,
          m.dice.Around(20));
}

void Chimney(MeshBuilder& m, float width, float height) {
  if (m.full) {
    m.Box(Vec3(0), {width * 0.9f, height - 0.08f, width * 0.9f}, Lerp(palette::Brick, palette::Ink, 0.35f));
    const float course = 0.105f;
    // Courses stop below the cap, which hides the uneven top: a height of 0.8 gets seven.
    for (int row = 0; float(row) * course < height - 0.12f; row++) {
      for (int side = 0; side < 4; side++) {
        auto wall = m.At({0, float(row) * course, 0}, float(side) * 90);
        // Two bricks fill a side, one three times as long as the other. The joint changes place
        // with every course and every side, so that joints do not line up. The dark core shows
        // between them as mortar.
        const float shift = (row + side) % 2 ? 0.25f : -0.25f;
        for (float x : {-0.5f, 0.5f}) {
          const float from = x < 0 ? -0.5f : shift, to = x < 0 ? shift : 0.5f;
          m.Box({(from + to) / 2 * width, 0, -width * 0.44f},
                {(to - from) * width * 0.95f, course * 0.9f, width * 0.14f}, m.Vary(palette::Brick, 1.4f),
                0.018f);
        }
      }
    }
  } else {
    m.Box(Vec3(0), {width, height - 0.08f, width}, palette::Brick);
  }
  m.Box({0, height - 0.09f, 0}, {width * 1.4f, 0.1f, width * 1.4f}, palette::Stone, 0.03f);
  m.Box({0, height, 0}, {width * 0.5f, 0.03f, width * 0.5f}, palette::Ink, 0.01f);
  m.Point("Smoke", {0, height + 0.05f, 0});
}

// The outline climbs the outside, turns in over the rim and dips a little, which leaves the top
// sunken.
void Barrel(MeshBuilder& m, float height, Color hoops) {
  const float r = height * 0.36f;
  m.Lathe(Vec3(0),
          {{r * 0.82f, 0},
           {r, height * 0.35f},
           {r, height * 0.65f},
           {r * 0.84f, height},
           {r * 0.72f, height},
           {r * 0.7f, height * 0.93f}},
          m.Vary(palette::Wood), 14);
  // Wider than the barrel at their heights but narrower than its belly. They have 14 sides like
  // the barrel; with another number, its corners could poke through.
  for (float y : {0.14f, 0.82f})
    m.Lathe({0, height * y, 0},
            {{r * 0.9f, 0}, {r * 0.965f, 0}, {r * 0.965f, height * 0.07f}, {r * 0.9f, height * 0.07f}}, hoops,
            14);
}

// The dark block fills the lower 60% and is the floor on which the goods stand, so a few of them
// make the crate look full. Without a good it stays empty.
void Crate(MeshBuilder& m, Vec3 size, std::string_view good) {
  const Vec3 half = size * 0.5f;
  m.Box(Vec3(0), {size.x * 0.94f, size.y * 0.6f, size.z * 0.94f}, palette::DarkWood, 0.01f);
  for (int side = 0; side < 4; side++) {
    auto wall = m.At(Vec3(0), float(side) * 90);
    const float width = side % 2 ? size.z : size.x, away = side % 2 ? half.x : half.z;
    const int boards = m.full ? 3 : 1;
    for (int i = 0; i < boards; i++)
      m.Box({0, size.y * (float(i) + 0.04f) / float(boards), -away},
            {width, size.y * 0.92f / float(boards), 0.03f}, m.Vary(palette::LightWood), 0.01f);
  }
  if (good.empty()) return;
  const float each = std::min(size.x, size.z) * 0.46f;
  // Goods are sized by the shorter side, and the longer one gets more of them: a crate 1.5 by 1
  // holds three columns and two rows.
  const int columns = std::max(1, int(size.x / each * 0.98f)), rows = std::max(1, int(size.z / each * 0.98f));
  for (int x = 0; x < columns; x++)
    for (int z = 0; z < rows; z++) {
      auto place = m.At({((float(x) + 0.5f) / float(columns) - 0.5f) * size.x * 0.94f, size.y * 0.6f,
                         ((float(z) + 0.5f) / float(rows) - 0.5f) * size.z * 0.94f},
                        m.dice.Around(25), each);
      Build(m, good);
    }
}

// Lies along x. The fourth number of each point is the radius; at its widest it equals the height
// of the middle, so the bale rests on the ground. The bands are slightly wider, with the same 12
// sides, to stay outside the straw.
void HayBale(MeshBuilder& m) {
  m.Tube({{-0.24f, 0.25f, 0, 0.2f},
          {-0.22f, 0.25f, 0, 0.25f},
          {0.22f, 0.25f, 0, 0.25f},
          {0.24f, 0.25f, 0, 0.2f}},
         {m.Vary(palette::Gold * Color{0.95f, 0.9f, 0.8f}), palette::Straw}, 12);
  for (float x : {-0.13f, 0.13f})
    m.Tube({{x - 0.02f, 0.25f, 0, 0.257f}, {x + 0.02f, 0.25f, 0, 0.257f}}, palette::Wood, 12);
}

// Bare at the eaves and covered towards the ridge, with a wavy edge between. The two heights must
// differ, as their difference is divided by.
void LaySnow(MeshBuilder& m, float eaves, float ridge) {
  // Copies the heights, because the blanket is still asked about places after this call has
  // returned.
  m.LayBlanket([=](Vec3 place) {
    const float way = place.x * 2.6f + place.z * 1.7f,
                edge = 0.42f + 0.06f * std::sin(way) + 0.04f * std::sin(way * 2.3f + 1);
    // With the edge at 0.42, cover starts at about a quarter of the way up and is complete at
    // about 0.59. The sines move that edge by up to 0.1.
    return std::clamp(0.5f + 3 * ((place.y - eaves) / (ridge - eaves) - edge), 0.f, 1.f);
  });
}

// The rings have radius 1 and the frame stretches them, so `size` is measured from the middle to
// the shore. The inner ring starts slightly inside the outer one's edge and 0.002 above it: no gap
// shows, and both have the same colour where they meet.
void PondWater(MeshBuilder& m, Vec3 middle, Vec2 size) {
  // Paint runs from foot to top, so the water is a very flat hill.
  auto oval = m.Tilted(middle, Vec3(0), {size.x, 1, size.y});
  m.Lathe(Vec3(0), {{1, 0.016f}, {0.64f, 0.026f}}, {palette::ShoreWater, palette::Water, Surface::Glossy},
          20);
  m.Lathe(Vec3(0), {{0.65f, 0.028f}, {0.17f, 0.038f}}, {palette::Water, palette::DeepWater, Surface::Glossy},
          20);
}

// Two flat fans around the origin, a wide faint one and a whiter one just above it. The edge has
// to go round the origin without touching it, as a point there has no direction to be pushed in.
void Foam(MeshBuilder& m, std::span<const Vec2> edge) {
  struct Layer {
    float beyond, height, white;
  };
  for (const auto& [beyond, height, white] : {Layer{0.045f, 0.006f, 0.35f}, Layer{0, 0.01f, 0.9f}}) {
    const auto corner = [&](Vec2 place) {
      const Vec2 at = place + glm::normalize(place) * beyond;
      return Vec3(at.x, height, at.y);
    };
    Solid foam;
    foam.wound = true;
    // Starting with the last point as `before` closes the ring. The corners are given in reverse,
    // so an edge that runs from x towards z, as in FoamRing, gives triangles that face up.
    for (size_t i = 0, before = edge.size() - 1; i < edge.size(); before = i++)
      foam.Triangle({0, height, 0}, corner(edge[i]), corner(edge[before]));
    m.Add(foam, Lerp(palette::ShoreWater, palette::White, white));
  }
}

void FoamRing(MeshBuilder& m, float radius) {
  std::array<Vec2, 16> edge;
  const float first = m.dice.Between(0, 6.283f);
  for (size_t i = 0; i < edge.size(); ++i) {
    const float turn = float(i) * 6.283f / float(edge.size());
    // Whole multiples of the turn, so the waves meet where the ring closes. Together they stay
    // within 0.13, which keeps the radius above zero.
    const float waves = 0.08f * std::sin(turn * 2 + first) + 0.05f * std::sin(turn * 3 - first * 2);
    edge[i] = Vec2(std::cos(turn), std::sin(turn)) * radius * (1 + waves);
  }
  Foam(m, edge);
}

void Adorn(MeshBuilder& m, std::string_view model, Vec3 place, float size, float turn) {
  auto frame = m.At(place, turn, size);
  Build(m, model);
}

// The posts stand behind the board and end halfway up it. The cream panel is set into the front
// and stands out by 0.01, with a rim of wood left around it.
void SignBoard(MeshBuilder& m, Vec2 size, float height) {
  for (float x : {-0.36f, 0.36f})
    m.Box({x * size.x, 0, 0.03f}, {0.08f, height + size.y * 0.5f, 0.08f}, m.Vary(palette::DarkWood));
  m.Box({0, height, -0.03f}, {size.x, size.y, 0.07f}, m.Vary(palette::LightWood), 0.03f);
  m.Box({0, height + 0.05f, -0.065f}, {size.x - 0.12f, size.y - 0.1f, 0.02f}, palette::Cream, 0.01f);
}

}  // namespace game
