/*
 * Works out which piece of road or water fits a set of open sides, and the other way round. Both
 * directions turn the same table of pieces, so they agree; a type is its family's first number
 * plus the piece's place in that table.
 */
#include "game/rules/Tile.h"

#include <algorithm>
#include <bit>

#include <fmt/format.h>

namespace game {
namespace {

struct Piece {
  std::string_view name;
  int open;  // sides, as it lies unturned
};
// The order is part of the type numbers: in family 121, the L is 122 and the End 125.
constexpr Piece kPieces[] = {{"I", 0b0101}, {"L", 0b1100}, {"T", 0b0111}, {"X", 0b1111}, {"End", 0b0001}};

struct Name {
  int type;
  std::string_view name;
};
constexpr Name kNames[] = {
    {0, "Floor_Cement_01"},   {1, "Terrain_Soil"},      {2, "Terrain_03"},        {3, "Floor_Macadam_01"},
    {4, "Floor_Brick_01"},    {6, "Yellow_Road"},       {7, "Street_Straight"},   {8, "Road_01"},
    {9, "Road_02"},           {10, "Floor_Macadam_02"}, {11, "Road_04"},          {12, "Road_05"},
    {13, "Terrain_01"},       {101, "Road_Brick_01"},   {106, "Road_Brick_02"},   {111, "Road_Brick_03"},
    {116, "Road_Macadam_01"}, {121, "Road_Soil_01"},    {201, "Terrain_Water_01"}};

// Rotates within four bits, for 0 to 3 quarters: 1100 turned once is 1001.
constexpr int Turn(int sides, int quarters) { return (sides << quarters | sides >> (4 - quarters)) & 15; }

}  // namespace

bool Tile::IsTerrain(int type) {
  return type == 1 || type == 2 || type == 13 || (type >= 201 && type <= 205);
}

Tile Tile::Joining(int family, int sides) {
  if (!HasPieces(family) || sides == 0) return {family, 0};
  for (int piece = 0; piece < 5; ++piece) {
    for (int dir = 0; dir < 4; ++dir) {
      if (Turn(kPieces[piece].open, dir) == sides) return {family + piece, dir};
    }
  }
  return {family, 0};
}

int Tile::OpenSides() const {
  const int piece = type - GetInitFloorType(type);
  return HasPieces(type) && piece < 5 ? Turn(kPieces[piece].open, dir) : 0;
}

IVec3 Tile::Side(int bit) {
  constexpr IVec3 kSides[] = {{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}};
  return kSides[bit];
}

std::string Tile::Model(int type) {
  const int family = GetInitFloorType(type);
  const auto name = std::ranges::find(kNames, family, &Name::type);
  // Only types above 205 can be more than 4 past their family.
  if (name == std::end(kNames) || type - family > 4) return "";
  return HasPieces(type) ? fmt::format("{}_{}", name->name, kPieces[type - family].name)
                         : std::string(name->name);
}

}  // namespace game
