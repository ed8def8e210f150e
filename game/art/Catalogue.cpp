/*
 * Finds models by name and builds them. A name is looked up in two ways: as a crop with its stage
 * of growth, and as an entry in the lists of the families, through an index made once. Build tries
 * the crops first, so a crop would win over an entry of the same name.
 */
#include "game/art/Catalogue.h"

namespace game {
namespace {

constexpr ModelList (*Families[])() = {
    Homes,  Workshops, Landmarks, Community, Vehicles, Pens,       Fields,     Garden,     Ground,     Sites,
    Finds,  Plants,    Animals,   People,    Harvest,  Food,       Fishes,     Wares,      Symbols,    Signs,
    Prizes, Frames,    Wardrobe,  Machines,  Stations, MatchBoard, PuzzleYard, Expedition, MushroomBed};

// "wheat/2", or null.
std::pair<const CropEntry*, Growth> FindCrop(std::string_view name) {
  const size_t slash = name.rfind('/');
  // Just one character may follow the last slash: "wheat/2" has its slash at 5 and a size of 7, so
  // the stage is 2. "wheat/12" gives -1, and a letter comes out above Ripe.
  const int stage = slash != name.npos && name.size() == slash + 2 ? name.back() - '0' : -1;
  if (stage < 0 || stage > int(Growth::Ripe)) return {};
  for (const CropEntry& crop : Crops())
    if (crop.name == name.substr(0, slash)) return {&crop, Growth(stage)};
  return {};
}
// Every tuft of grass is asked about, so it has to be quick.
const ModelEntry* FindModel(std::string_view name) {
  // Filled on the first call and kept. The keys are views of the entries' own names, so the lists
  // have to outlive it. Of two entries with one name, the family that stands earlier in Families
  // wins.
  static const auto byName = [] {
    std::unordered_map<std::string_view, const ModelEntry*> entries;
    for (const auto family : Families)
      for (const ModelEntry& entry : family()) entries.try_emplace(entry.name, &entry);
    return entries;
  }();
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

}  // namespace

bool IsOneOf(ModelList list, std::string_view name) {
  const ModelEntry* entry = FindModel(name);
  // Tells by address whether the entry lies within the list, so only a family's own list will do,
  // not a copy. std::less orders pointers into different arrays too, which a bare < does not
  // promise.
  return entry && !std::less()(entry, list.data()) && std::less()(entry, list.data() + list.size());
}

int VariantCount(std::string_view name) {
  if (FindCrop(name).first) return 3;
  if (name == "beehive") return 4;  // not all are painted alike
  constexpr std::pair<ModelList (*)(), int> counts[] = {{People, 8},  {Homes, 4},     {Plants, 5},
                                                        {Animals, 4}, {Fields, 4},    {Garden, 3},
                                                        {Ground, 3},  {Expedition, 3}};
  for (const auto& [family, count] : counts)
    if (IsOneOf(family(), name)) return count;
  return 1;
}

bool Build(MeshBuilder& m, std::string_view name) {
  const auto whole = m.Model();
  if (const auto [crop, stage] = FindCrop(name); crop) {
    auto field = m.At(Vec3(0));
    m.snowless = true;  // fields show in the snow, too, what they bear
    crop->build(m, stage);
    if (stage == Growth::Sprout) SownEarth(m);
    return true;
  }
  if (const ModelEntry* entry = FindModel(name)) {
    entry->build(m);
    return true;
  }
  return false;
}
bool HasModel(std::string_view name) { return FindCrop(name).first || FindModel(name); }

// Looks only through the families, so a crop's name gets the single cell as well.
IVec2 CellsOf(std::string_view name) {
  const ModelEntry* entry = FindModel(name);
  return entry ? entry->cells : IVec2(1);
}

std::vector<std::string> ModelNames() {
  std::vector<std::string> names;
  for (const auto family : Families)
    for (const ModelEntry& entry : family()) names.emplace_back(entry.name);
  // Each crop gives one name per stage: "wheat/0", "wheat/1" and "wheat/2", in the form that
  // FindCrop takes apart.
  for (const CropEntry& crop : Crops())
    for (int stage = 0; stage <= int(Growth::Ripe); stage++)
      names.push_back(fmt::format("{}/{}", crop.name, stage));
  return names;
}

}  // namespace game
