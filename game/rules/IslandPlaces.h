// The shape of the home island, and the places on it that the game relies on. The sheets start_units.csv and
// regions.csv in server/content are laid out round them, and a test keeps them clear.
//
// North is +z and east +x. The player looks from the south-east, where the sea reaches far into the rectangle
// of the first land; woods and locked plots lie behind the village.
#pragma once
#include "game/rules/GridUtil.h"

namespace game::places {

// From cells, or parts of them, to units on the ground.
constexpr Vec3 At(float x, float z) {
  return {x * GridUtil::kCellSize + 1 - GridUtil::kEdge, 0, z * GridUtil::kCellSize + 1 - GridUtil::kEdge};
}

// --- Land ---

// What every player begins with, as far as it is firm ground and no closed area.
inline constexpr CellRect kFirstLand{{30, 0, 41}, {73, 0, 82}};

// Where the grass ends, in cells. Beyond it lie the beach and the sea.
inline constexpr Vec2 kLawn[] = {{20, 44},    {23, 39},    {27, 35},       {35, 33.5f},    {42, 34},
                                 {46, 37.5f}, {47.3f, 43}, {46.6f, 47.5f}, {45.8f, 50.5f}, {46.6f, 52.8f},
                                 {49, 53.6f}, {53, 53.2f}, {56.5f, 53.6f}, {58.8f, 55.4f}, {59.5f, 59},
                                 {58.9f, 63}, {59.6f, 66}, {59.6f, 70},    {61, 72.3f},    {64, 73.2f},
                                 {70, 73.4f}, {74.5f, 76}, {76, 82},       {75.5f, 89},    {70, 92.5f},
                                 {50, 94},    {28, 93},    {22, 89},       {19, 80},       {18.5f, 60}};
inline constexpr float kBeach = 3.8f;  // units from there to the water, give or take half a unit

// It belongs to the island and not to the player. Roads join it.
inline constexpr CellRect kFountain{{52, 0, 65}, {54, 0, 67}};

// Ground that can be built on, paved and walked over, whoever owns it: no beach, sea or fountain.
constexpr bool IsFirmGround(IVec3 cell) {
  const float x = float(cell.x), z = float(cell.z);
  bool inside = false;
  Vec2 from = kLawn[std::size(kLawn) - 1];
  for (const Vec2 to : kLawn) {
    if ((from.y > z) != (to.y > z) && x < from.x + (to.x - from.x) * (z - from.y) / (to.y - from.y))
      inside = !inside;
    from = to;
  }
  return inside && !kFountain.Contains(cell);
}

// What a new player sees in the middle of the screen.
inline constexpr Vec3 kFirstView = At(54.2f, 59.8f);

// --- The harbor ---

// The pier runs east from the beach.
inline constexpr Vec3 kPierFoot = At(60.4f, 58.6f), kPierHead = At(68.2f, 58.6f);

// Ships float at Terrain::kSeaLevel. From its berth each has a straight way out, clear of the others.
struct Berth {
  Vec3 place;
  float heading;  // the ship's turn about y while it lies there, in degrees
  Vec3 offing;    // where it is out of sight
};
inline constexpr Berth kBerths[] = {{At(65.2f, 56.9f), 120, At(88, 40)},
                                    {At(65.4f, 60.3f), 90, At(96, 62)},
                                    {At(70.4f, 58.3f), 100, At(96, 53)}};

// --- People ---

// At the end of his pier in a cove of the south beach, with open water where he casts and where a hooked fish
// flees.
inline constexpr float kAnglerHeading = 150;
inline constexpr Vec3 kFishingPier = At(54.4f, 52.7f), kAngler = At(54.6f, 52.3f) + Vec3(0, 0.27f, 0);
inline constexpr Vec3 kCove = At(55, 50.9f);
inline constexpr float kCoveRadius = 2.3f;  // units

inline constexpr IVec3 kTaskWorkerSpots[] = {{48, 0, 75}, {51, 0, 70}};
inline constexpr Vec3 kGiftSpots[] = {{-73, 0, 8},   {-68, 0, 8},   {-70, 0, -12},
                                      {-62, 0, -22}, {-62, 0, -28}, {-63, 0, -12}};

// --- The tutorial ---

inline constexpr int kBakeryArea = 1, kFarmhouseArea = 34;
inline constexpr IVec3 kFirstBakery{50, 0, 67};

}  // namespace game::places
