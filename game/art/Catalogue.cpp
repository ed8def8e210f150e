#include "game/art/Catalogue.h"

namespace game {
namespace {

constexpr ModelList (*Families[])() = {Homes,  Workshops, Landmarks, Community, Vehicles, Pens,   Fields,
                                       Garden, Ground,    Sites,     Plants,    Animals,  People, Harvest,
                                       Food,   Fishes,    Wares,     Symbols,   Signs,    Prizes, Frames};

}  // namespace

bool Build(MeshBuilder& m, std::string_view name) {
  const auto whole = m.Model();
  if (const size_t slash = name.rfind('/'); slash != name.npos) {
    const int stage = name.size() == slash + 2 ? name.back() - '0' : -1;
    if (stage < 0 || stage > int(Growth::Ripe)) return false;
    for (const CropEntry& crop : Crops())
      if (crop.name == name.substr(0, slash)) return crop.build(m, Growth(stage)), true;
    return false;
  }
  for (const auto family : Families)
    for (const ModelEntry& entry : family())
      if (entry.name == name) return entry.build(m), true;
  return false;
}

std::vector<std::string> ModelNames() {
  std::vector<std::string> names;
  for (const auto family : Families)
    for (const ModelEntry& entry : family()) names.emplace_back(entry.name);
  for (const CropEntry& crop : Crops())
    for (int stage = 0; stage <= int(Growth::Ripe); stage++)
      names.push_back(fmt::format("{}/{}", crop.name, stage));
  return names;
}

}  // namespace game
