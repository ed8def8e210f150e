/*
 * Fills a render world with one of two fixed islands and gives the view they are looked at from.
 * Placements, coasts, paths and fences are tables in cells; a Builder turns them into units,
 * paints the ground, adds the models and notes in taken_ the room that each of them covers. The
 * meadow comes last, because it asks the finished terrain and that list where wild plants have
 * room.
 */
#include "game/art/land/SampleIsland.h"

#include <glm/gtc/matrix_transform.hpp>
#include <span>

#include "engine/core/Run.h"
#include "engine/render/Terrain.h"
#include "game/art/ModelLibrary.h"
#include "game/art/kit/Carpentry.h"
#include "game/art/kit/Dice.h"
#include "game/art/kit/MeshBuilder.h"
#include "game/art/land/Fireflies.h"
#include "game/art/land/HomeLand.h"
#include "game/art/land/Meadow.h"

namespace game {
namespace {

// The tables fill this by position, so the order of the members is part of their format. The turn
// is in degrees round the upright axis, and the variant goes to the ModelLibrary together with the
// name.
struct Thing {
  std::string_view model;
  Vec2 place;  // in cells
  float turn = 0;
  // In cells like the place, since Put multiplies both by UnitsPerCell.
  float height = 0;
  int variant = 0;
  float size = 1;
};

const Thing Things[] = {
    {"farmhouse", {-3.4f, 1.1f}},
    {"bakery", {0.9f, 1.4f}, 0, 0, 0, 1.1f},
    {"barn", {3.1f, 6.1f}},
    {"silo", {0.6f, 6.4f}},
    {"feed_mill", {-6.7f, 1.7f}, -30},
    {"well", {-7, -2.6f}, 20},
    {"cart", {1.4f, -2.4f}, 40, 0, 0, 0.75f},
    {"bench", {1.3f, -5.2f}, -90},
    {"beehive", {3.7f, -4.5f}, -28, 0, 3, 0.85f},
    {"beehive", {4.4f, -4.1f}, -42, 0, 1, 0.85f},
    {"pier", {7.7f, -1.8f}, 90, 0, 0, 1.08f},
    {"sailboat", {8.7f, 0.2f}, 12, kSeaHeight, 0, 0.88f},
    {"rowboat", {-1.8f, -8}, -20, 0, 0, 0.85f},
    {"buoy", {8.5f, 4.7f}, 0, kSeaHeight},
    {"gull", {7.1f, 4.6f}, 140, 1.4f, 1},
    {"gull", {7.5f, 7.7f}, 110, 1.1f, 2},
    {"barrel", {-2.5f, -0.2f}},
    {"barrel", {8.5f, -1.5f}, 0, 0.33f},
    {"crate", {0.5f, 0.3f}, 12, 0, 3, 0.75f},
    {"crate", {7.3f, -1.5f}, 30, 0.33f, 1, 0.75f},
    {"lamp", {-5.3f, -1.8f}},
    {"lamp", {-5.1f, -4.5f}},
    {"lamp", {-1.3f, -1.8f}},
    {"lamp", {3, -0.6f}},
    {"lamp", {1.7f, -3.6f}},
    {"lamp", {-1.6f, -6.7f}},
    {"lamp", {2.1f, 4.3f}},
    {"lamp", {9.4f, -2.1f}, 0, 0.33f},
    {"cow", {4.3f, 2.7f}, -80, 0, 0, 0.9f},
    {"cow", {5.4f, 3}, 20, 0, 3, 0.9f},
    {"cow", {5.3f, 1.7f}, 43, 0, 1, 0.9f},
    {"hen", {3.7f, 2}, 200, 0, 1},
    {"hen", {3.8f, 1.5f}, 60, 0, 2},
    {"hen", {4.2f, 1.2f}, -30, 0, 3},
    {"hen", {5.6f, 1.1f}, 60, 0, 2},
    {"chick", {4.1f, 1.8f}, 10, 0, 1},
    {"hay_bale", {4.9f, 4.6f}, 20, 0, 0, 1.05f},
    {"hay_bale", {5.5f, 4.8f}, 100, 0, 0, 1.05f},
    {"hay_bale", {5.1f, 5.2f}, 60, 0, 0, 1.05f},
    // People look at the viewer, each in another colour.
    {"harvester", {-2.7f, -1.2f}, -40, 0, 5},
    {"farmer", {0.2f, -7.1f}, -30, 0, 7},
    {"villager", {2.7f, -0.9f}, -25, 0, 7},
    {"villager", {2.7f, 3}, -45, 0, 0},
    {"harvester", {6.8f, -1.9f}, -40, 0.33f, 3},
    {"blossom_tree", {3.2f, -3.4f}, 0, 0, 1},
    {"blossom_tree", {-1.3f, 4.5f}, 0, 0, 2},
    {"tree", {3.3f, -6}, 0, 0, 1, 0.9f},
    {"tree", {6, 5.7f}, 0, 0, 2},
    {"pine", {5.8f, 7.4f}, 0, 0, 3},
    {"tree", {-6.1f, -6.3f}, 0, 0, 3, 0.95f},
    {"apple_tree", {-8.2f, -4.6f}, 0, 0, 1},
    {"apple_tree", {-9.7f, -3.3f}, 0, 0, 2},
    {"apple_tree", {-8.3f, -2.3f}, 0, 0, 3},
    {"apple_tree", {-10.2f, -1.5f}, 0, 0, 4},
    // Groups before the woods.
    {"tree", {-13, 0.4f}, 0, 0, 1},
    {"tree", {-10.8f, 0.2f}, 0, 0, 2},
    {"tree", {-12.2f, -1.6f}, 0, 0, 4},
    {"tree", {-13.1f, 3.8f}, 0, 0, 3},
    {"pine", {-14.8f, 2.4f}, 0, 0, 4},
    {"pine", {-11.8f, 2.2f}, 0, 0, 1},
    {"pine", {-9.8f, 1.9f}, 0, 0, 2},
    {"pine", {-9, 0.2f}, 0, 0, 3},
    {"tree", {-10.5f, 4.6f}, 0, 0, 2},
    {"pine", {-9.2f, 4}, 0, 0, 4},
    {"tree", {-8.2f, 6}, 0, 0, 3},
    {"tree", {-6.8f, 4.2f}, 0, 0, 3},
    {"pine", {-6.2f, 6}, 0, 0, 4},
    {"tree", {-4.4f, 4.9f}, 0, 0, 1},
    {"pine", {-4.3f, 7.2f}, 0, 0, 1},
    {"pine", {-2.6f, 6.1f}, 0, 0, 2},
    {"tree", {-6, 9.2f}, 0, 0, 1},
    {"tree", {-2.7f, 8.8f}, 0, 0, 2},
    {"tree", {-1, 6.1f}, 0, 0, 4},
    {"pine", {-4.6f, 10.6f}, 0, 0, 2},
    {"tree", {-2, 11.1f}, 0, 0, 3},
    {"pine", {-0.8f, 9.8f}, 0, 0, 3},
    {"tree", {1.1f, 10}, 0, 0, 3},
    {"pine", {0.3f, 12.2f}, 0, 0, 2},
    {"rock", {-8.5f, 1.3f}, 0, 0, 2},
    {"rock", {6.4f, 4.1f}, 0, 0, 1},
    {"rock", {6.9f, 1.1f}, 0, 0, 3},
    {"rock", {6.7f, -4}, 30, 0, 2, 1.7f},
    {"rock", {6.3f, -4.5f}, 0, 0, 4, 0.7f},
    {"rock", {5.7f, -5.2f}, 0, 0, 1},
    {"rock", {-4.1f, -7.4f}, 0, 0, 3, 0.8f},
    {"rock", {-4.3f, -8.4f}, 0, -0.2f, 4},
    {"rock", {0.6f, -8.5f}, 0, 0, 2},
    {"flower_bush", {-5.3f, 0.1f}, 0, 0, 1, 0.8f},
    {"bush", {-1.9f, 0.9f}, 0, 0, 2, 0.8f},
    {"flower_bush", {-1.7f, 0.3f}, 0, 0, 4, 0.8f},
    {"bush", {1.6f, 3.6f}, 0, 0, 7, 0.8f},
    {"berry_bush", {2.1f, 0.2f}, 0, 0, 3, 0.8f},
    {"berry_bush", {4.8f, -0.6f}, 0, 0, 6, 0.8f},
    {"flower_bush", {4.3f, -3}, 0, 0, 4, 0.8f},
    {"berry_bush", {1.8f, -6.4f}, 0, 0, 3, 0.8f},
    {"bush", {-5.5f, -5.2f}, 0, 0, 7, 0.8f},
    {"bush", {-7.4f, -6.3f}, 0, 0, 2, 0.8f},
    // Groups of one colour.
    {"flowers", {-6.1f, -3.1f}},
    {"flowers", {-5.7f, -2.8f}, 40, 0, 1},
    {"flowers", {-6, -0.3f}, 30, 0, 4},
    {"flowers", {5, -3.2f}, 60, 0, 1},
    {"flowers", {5.3f, -3.3f}, 0, 0, 2},
    {"pink_flowers", {-6.5f, -2.2f}, 0, 0, 4},
    {"pink_flowers", {2.6f, 0.6f}, 50, 0, 1},
    {"lilac_flowers", {5.7f, 0}},
    {"lilac_flowers", {3.5f, -0.1f}, 50, 0, 1},
    {"lilac_flowers", {-3, -7}, 0, 0, 1},
    {"lilac_flowers", {-2.4f, -7}, 70, 0, 2},
    {"lilac_flowers", {-2.2f, -0.3f}, 0, 0, 1},
};

// Far from home, and overgrown.
const Thing kWildThings[] = {
    {"explorer_camp", {-1.3f, -0.7f}, -25},
    {"stone_idol", {2, 4.5f}, -30},
    {"moss_gate", {-6.4f, -0.6f}, -35},
    {"shipwreck", {6.5f, 2.5f}, 25, -0.1f},
    {"sunken_chest", {4.2f, -1.5f}, -50, 0, 0, 1.1f},
    {"power_crystal", {4.7f, 4}, 0, 0, 1},
    {"washed_barrels", {-1.1f, -6.4f}, 10, 0, 1},
    {"coral", {-4.2f, -7.6f}, 0, 0, 2},
    {"great_rock", {-2.2f, 4.6f}, 0, 0, 1},
    {"boulder", {-7, -4.3f}, 0, 0, 2},
    {"boulder", {3.8f, 1.2f}, 0, 0, 1, 0.8f},
    {"fallen_trunk", {1.3f, 1.4f}, -60},
    {"sailboat", {-3.7f, -10.4f}, -20, kSeaHeight, 0, 0.95f},
    {"gull", {6.6f, -3.2f}, 140, 0.9f, 1},
    {"gull", {-1.5f, -9.1f}, 60, 0.7f, 2},
    {"coconut_palm", {-3.5f, -6.5f}, 0, 0, 1},
    {"coconut_palm", {-1.6f, -7.2f}, 0, 0, 2, 0.9f},
    {"coconut_palm", {6, -1.8f}, 0, 0, 3},
    {"coconut_palm", {6.4f, -0.7f}, 0, 0, 0, 0.9f},
    {"coconut_palm", {6.2f, 5.8f}, 0, 0, 1},
    {"coconut_palm", {-6.4f, -5.9f}, 0, 0, 3},
    {"jungle_tree", {-7.6f, -2.4f}},
    {"jungle_tree", {-8.2f, -0.4f}, 0, 0, 1},
    {"jungle_tree", {-7.3f, 1.7f}, 0, 0, 2},
    {"jungle_tree", {-5.3f, 1.7f}, 0, 0, 3},
    {"jungle_tree", {-5.9f, 3.9f}, 0, 0, 4},
    {"jungle_tree", {-3.4f, 2.8f}},
    {"jungle_tree", {-4.5f, 5.4f}, 0, 0, 1},
    {"jungle_tree", {-3, 6.7f}, 0, 0, 2},
    {"jungle_tree", {-0.9f, 5.9f}, 0, 0, 3},
    {"jungle_tree", {-1, 7.8f}, 0, 0, 4},
    {"jungle_tree", {1.3f, 7.2f}},
    {"jungle_tree", {3.2f, 6.6f}, 0, 0, 1},
    {"jungle_tree", {4.6f, 6.3f}, 0, 0, 2},
    {"jungle_tree", {-7.9f, 3}, 0, 0, 3},
    {"bamboo", {-4.2f, -0.2f}},
    {"bamboo", {-0.1f, 4.3f}, 0, 0, 1},
    {"bamboo", {4.1f, 5.3f}, 0, 0, 2},
    {"bamboo", {-6.3f, -2.9f}, 0, 0, 3},
    {"fruit_bush", {-3, -3}, 0, 0, 0, 0.9f},
    {"fruit_bush", {1.9f, -1.1f}, 0, 0, 1, 0.9f},
    {"fruit_bush", {5.4f, 1}, 0, 0, 2, 0.9f},
    {"fruit_bush", {-4.7f, -4}, 0, 0, 3, 0.9f},
    {"fruit_bush", {1.5f, 3}, 0, 0, 4, 0.9f},
    {"wild_flowers", {-1.1f, -4}},
    {"wild_flowers", {1.6f, -3}, 0, 0, 1},
    {"wild_flowers", {3.6f, 3.2f}, 0, 0, 2},
    {"wild_flowers", {-4.7f, -2.3f}, 0, 0, 3},
    {"wild_flowers", {-0.4f, 2.7f}, 0, 0, 4},
};

// The fields as they lie, row by row from the back.
constexpr std::string_view Fields[4][5] = {
    {"wheat/2", "wheat/2", "wheat/1", "corn/2", "corn/2"},
    {"wheat/2", "wheat/1", "corn/0", "corn/2", "corn/1"},
    {"carrot/2", "carrot/2", "carrot/1", "pumpkin/2", "pumpkin/1"},
    {"carrot/1", "carrot/0", "", "pumpkin/2", "pumpkin/0"},
};
// Columns go to +x and rows to -z from here, so the middles run from -3.9 to 0.1 in x and from -3
// down to -6 in z. RoomAt keeps wild plants off the same ground with numbers of its own, which
// have to follow if this moves.
constexpr Vec2 FirstField(-3.9f, -3);

// Stands still, as everything here.
void Smoke(RenderWorld& world, const Model& model, const Mat4& transform) {
  for (const ModelParts::Point& point : model.points) {
    if (point.name != "Smoke") continue;
    // Here up grows from 0 to 6. The first puff is 0.15 above the point and 0.4 in size; the last
    // is 3.39 above it, 2.16 to the side before the sway, and 1.06 in size. The offsets are added
    // after the transform, so they don't grow with the building.
    for (int i = 0; i < 9; i++) {
      const float up = float(i) * 0.75f;
      world.dots.push_back({.position = Vec3(transform * Vec4(point.position, 1)) +
                                        Vec3(0.06f * up * up + 0.13f * std::sin(up * 2.9f),
                                             0.42f * up + 0.02f * up * up + 0.15f, 0),
                            .size = 0.4f + 0.11f * up,
                            .color = Lerp(palette::White, palette::Stone, 0.12f),
                            .shape = Dot::Shape::Puff});
    }
  }
}

// --- The ground, in cells ---

using Line = std::vector<Vec2>;

const Line kCoast = {{-9, -8.6f},    {-6.9f, -8.4f}, {-5.4f, -8.2f}, {-4.4f, -8.1f}, {-3.5f, -8.5f},
                     {-2.5f, -8.7f}, {-1, -8.6f},    {0.4f, -8.6f},  {1.8f, -8.4f},  {3.5f, -8.3f},
                     {5.5f, -7.2f},  {7.1f, -5.4f},  {7.8f, -3.7f},  {7.6f, -2.4f},  {7.5f, -1.1f},
                     {7.3f, 0},      {6.8f, 0.8f},   {6.4f, 2.2f},   {6.6f, 3.2f},   {6.6f, 4},
                     {6.1f, 5.1f},   {5.7f, 6.9f},   {4.9f, 8.8f},   {4.6f, 10.7f},  {4.5f, 13},
                     {4.7f, 15},     {5.3f, 16.4f},  {8, 20},        {0, 28},        {-14, 24},
                     {-22, 10},      {-18, -4},      {-12, -8}};

const Line kWildCoast = {{8.7f, 6.8f},   {7.2f, 8},       {5.2f, 8.4f},   {3.2f, 8.6f},   {1.3f, 8.7f},
                         {-0.7f, 8.4f},  {-2.7f, 7.6f},   {-4.4f, 6.4f},  {-6.2f, 5.1f},  {-8.1f, 3.8f},
                         {-9.8f, 2},     {-10.5f, -0.1f}, {-10, -2},      {-8.7f, -3.4f}, {-7.6f, -4.6f},
                         {-6.8f, -5.9f}, {-5.8f, -7.3f},  {-4.1f, -8.1f}, {-2.1f, -8.2f}, {0.1f, -7.8f},
                         {2.2f, -7.2f},  {4.3f, -6.2f},   {6, -4.6f},     {6.9f, -2.6f},  {7.2f, -0.7f},
                         {7.7f, 1},      {8.6f, 2.8f},    {9.2f, 4.9f}};
// The fifth bend lies at the moss_gate, which stands at -6.4, -0.6: if one moves, the other must
// follow.
const Line kWildPath = {{4.3f, -2.4f},  {1.6f, -2},     {-1.1f, -3},
                        {-4.1f, -2.1f}, {-6.3f, -0.7f}, {-7.8f, 0.7f}};

struct FootPath {
  Line bends;
  float width;  // units
};
const FootPath kPaths[] = {
    {{{-11.6f, -0.6f},
      {-9.3f, -1},
      {-5.9f, -1.2f},
      {-2.5f, -1.1f},
      {0.7f, -0.8f},
      {2.5f, -0.9f},
      {4.5f, -1.4f},
      {6.4f, -1.8f}},
     1.8f},
    {{{2.1f, -1}, {1.8f, -2.5f}, {1.8f, -3.6f}, {1.9f, -5.2f}, {2.1f, -6.5f}, {2.3f, -8}}, 1.5f},
    {{{2.4f, -0.6f}, {2.6f, 0.9f}, {2.8f, 2.2f}, {2.8f, 3.6f}, {3, 4.5f}}, 1.3f},
    {{{-7.3f, -4.6f}, {-6.9f, -3.3f}, {-6.4f, -1}}, 1.5f},
    {{{-3.9f, -1.2f}, {-3.9f, -0.2f}}, 1.5f},
    {{{1.1f, -0.8f}, {1.4f, 0.4f}}, 1.3f},
};

// Each stretch runs along x or z and is a whole number of cells long, which PutUpFences counts on.
// Between x 3.1 and 4.1 at z 0.9 one cell stays open as the way in to the cows.
const Line kFences[] = {
    {{-4.7f, -2.6f}, {-4.7f, -6.6f}, {0.3f, -6.6f}},           // round the fields
    {{4.1f, 0.9f}, {6.1f, 0.9f}, {6.1f, 3.9f}, {3.1f, 3.9f}},  // round the cows
    {{3.1f, 0.9f}, {3.1f, 3.9f}},
};

Line Units(const Line& cells) {
  Line units;
  for (const Vec2 cell : cells) units.push_back(cell * UnitsPerCell);
  return units;
}

// --- Step by step ---

class Builder {
 public:
  explicit Builder(RenderWorld& world) : world_(world) {}

  void PaintGround() {
    world_.terrain = MakeGround({-60, -60, 120, 140});
    Terrain& ground = *world_.terrain;
    ground.Paint(Terrain::Land, Terrain::Area(Units(kCoast)));
    for (const FootPath& path : kPaths)
      ground.Paint(Terrain::Path, Terrain::Band(Units(path.bends), path.width));
    // Written as cells times 2: x from 3 to 6.2 and z from 0.8 to 4, a tenth of a cell beyond the
    // cows' fence on each side.
    ground.Paint(Terrain::Path, Terrain::Box({3 * 2, 0.8f * 2, 3.2f * 2, 3.2f * 2}, 1));  // the cows' yard
  }

  void PaintWildGround() {
    world_.terrain = MakeGround({-60, -60, 120, 120});
    world_.terrain->Paint(Terrain::Land, Terrain::Area(Units(kWildCoast)));
    world_.terrain->Paint(Terrain::Path, Terrain::Band(Units(kWildPath), 1.5f));
  }

  void PutThings(std::span<const Thing> things) {
    for (const Thing& thing : things) Put(thing);
  }

  void SowFields() {
    // RoomAt closes the field ground to wild plants once this is set. The wild island sows
    // nothing, so meadow may grow on the same spot there.
    hasFields_ = true;
    for (int row = 0; row < 4; row++) {
      for (int column = 0; column < 5; column++) {
        const Vec2 place = FirstField + Vec2(float(column), -float(row));
        // Numbers the fields from 0 to 19: row 2, column 3 gives 13, at place -0.9, -5. Soil and
        // crop get the same number, and an empty name leaves the soil bare.
        const int variant = row * 5 + column;
        Put({"farmland", place, 0, 0, variant});
        if (!Fields[row][column].empty()) Put({Fields[row][column], place, 0, 0, variant});
      }
    }
  }

  void PutUpFences() {
    // Dice of their own, so that another number of fence pieces doesn't change what the woods draw
    // from dice_.
    Dice dice("fences");
    for (const Line& fence : kFences) {
      for (const Vec2 end : fence) Put({"fence_post", end});  // or the rails would stick out
      for (size_t i = 1; i < fence.size(); i++) {
        const Vec2 from = fence[i - 1], way = glm::normalize(fence[i] - from);
        // Pieces are set by their middles, a cell apart: a stretch of 4 cells gets them at 0.5,
        // 1.5, 2.5 and 3.5, and 4.5 is past its end. Starting at 0 would put half a piece beyond
        // the first post.
        for (float at = 0.5f; at < glm::distance(from, fence[i]); at++)
          Put({"fence", from + way * at, way.x == 0 ? 90.f : 0.f, 0, dice.Below(5)});
      }
    }
  }

  // Behind the houses, as the viewer sees them.
  void PlantWoods() {
    // About one long, so its dot product with a place is the distance in cells from the middle,
    // away from the viewer. It is IslandEye's line of sight at -35 degrees, laid flat; if just one
    // of them changes, the woods no longer stand at the back.
    constexpr Vec2 kAway(-0.57f, 0.82f);
    for (float x = -17; x < 7; x += 1.65f) {
      for (float z = 3; z < 24; z += 1.65f) {
        const Vec2 place = Vec2(x, z) + Vec2(dice_.Around(0.6f), dice_.Around(0.6f));
        // Keeps what is at least 12.5 cells away: -6, 12 gives 13.3 and may get a tree, 0, 12
        // gives 9.8 and doesn't. Nothing here looks at taken_; the groups in Things stay clear
        // because the farthest of them, at -4.6, 10.6, reaches just 11.3. The chance is drawn for
        // places that pass both limits, so moving a limit also changes the later draws.
        if (glm::dot(place, kAway) < 12.5f || place.x > 2 || dice_.Chance(0.2f)) continue;
        const bool isPine = dice_.Chance(0.5f);
        const float turn = dice_.Between(0, 360);
        Put({isPine ? "pine" : "tree", place, turn, 0, dice_.Below(5)});
      }
    }
  }

  void GrowMeadow() {
    Meadow meadow;
    meadow.Sow(world_, {-16, -10, 24, 34}, [&](Vec2 place) { return RoomAt(place); });
    while (!meadow.IsGrown()) meadow.Tend();
    Fireflies(*world_.terrain, {-32, -20, 48, 48}).ShowAt(0, world_);
  }

 private:
  // All models come in through here, so that none is missing from taken_.
  void Put(const Thing& thing) {
    const Model& model = models_.Get(thing.model, thing.variant);
    Mat4 transform = glm::translate(Mat4(1), Vec3(thing.place.x, thing.height, thing.place.y) * UnitsPerCell);
    transform = glm::scale(transform, Vec3(thing.size));
    // The turn stands rightmost and so acts first: the model turns round its own origin, is then
    // sized and at last moved.
    model.AddTo(world_, glm::rotate(transform, glm::radians(thing.turn), {0, 1, 0}));
    if (thing.model == "bakery") Smoke(world_, model, transform);
    const Vec3 size = model.bounds.Size() * thing.size / UnitsPerCell;
    // Trees count with a trunk 0.2 cells wide and not with their crowns, so that the meadow can
    // grow beneath them. The ending also catches apple_tree, blossom_tree and jungle_tree;
    // coconut_palm and bamboo take their full bounds.
    const bool isTree = thing.model.ends_with("tree") || thing.model == "pine";
    const Vec2 half = isTree ? Vec2(0.1f) : Vec2(size.x, size.z) * 0.5f;
    // A quarter turn swaps width and depth, as for the pier and the fences along z. For other
    // angles the unturned box serves as an approximation.
    taken_.push_back({thing.place, std::abs(thing.turn) == 90 ? Vec2(half.y, half.x) : half});
  }

  // In cells, until something is in the way of wild plants. Below 0 none grow.
  float RoomAt(Vec2 place) const {
    // With half a cell round their middles, the fields reach from -4.4 to 0.6 in x and from -6.5
    // to -2.5 in z. This box leaves a narrow border round them and ends at the fence lines, x -4.7
    // and z -6.6.
    const bool isInFields =
        hasFields_ && place.x > -4.7f && place.x < 0.7f && place.y > -6.6f && place.y < -2.4f;
    if (isInFields) return -1;
    float room = Meadow::RoomOn(*world_.terrain, place);
    for (const Taken& taken : taken_) {
      // The distance to a rectangle: on an axis where the place lies within the half size, it
      // counts as 0. With the middle at 0, 0 and a half of 1, 0.5, the place 1.3, 0.9 is 0.3 and
      // 0.4 outside, so 0.5 away; a place inside gets 0.
      const float away = glm::length(glm::max(glm::abs(place - taken.middle) - taken.half, 0.f));
      if (away < 0.2f) return -1;  // pebbles lie beside paths, not round all that stands about
      room = std::min(room, away);
    }
    return room;
  }

  RenderWorld& world_;
  ModelLibrary& models_ = Run::Get<ModelLibrary>();
  Dice dice_{"woods"};
  bool hasFields_ = false;
  struct Taken {
    Vec2 middle, half;
  };
  std::vector<Taken> taken_;  // by what stands there: nothing wild grows beside it
};

}  // namespace

void BuildSampleIsland(RenderWorld& world) {
  Builder island(world);
  island.PaintGround();
  island.PutThings(Things);
  island.SowFields();
  island.PutUpFences();
  island.PlantWoods();
  island.GrowMeadow();
}

void BuildWildSample(RenderWorld& world) {
  Builder island(world);
  island.PaintWildGround();
  island.PutThings(kWildThings);
  island.GrowMeadow();
}

Eye IslandEye(Vec2 middle, float distance) {
  const float down = glm::radians(41.f), turn = glm::radians(-35.f);
  Eye eye;
  // The tilt acts first and the turn about the upright axis after it; the other way round the
  // horizon would lean.
  eye.rotation = glm::angleAxis(turn, Vec3(0, 1, 0)) * glm::angleAxis(down, Vec3(1, 0, 0));
  eye.fieldOfView = 22;
  // Steps back from the middle against the line of sight, so that the middle lands in the centre
  // of the picture. Forward follows from the rotation, which must be set before. At 31 cells and
  // 41 degrees the eye is about 20.3 cells up and 23.4 back over the ground.
  eye.position = Vec3(middle.x, 0, middle.y) * UnitsPerCell - eye.Forward() * (distance * UnitsPerCell);
  return eye;
}

}  // namespace game
