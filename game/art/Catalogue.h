// The models that can be built by name. Each family keeps its own list at the end of its file; a new model is
// one more line there. Every model stands in the middle of its cells, its front to -z.
#pragma once
#include "game/art/kit/MeshBuilder.h"

namespace game {

struct ModelEntry {
  std::string_view name;
  void (*build)(MeshBuilder&);
  engine::IVec2 cells{1, 1};  // the ground that it takes, along x and z
};
using ModelList = std::span<const ModelEntry>;
bool IsOneOf(ModelList list, std::string_view name);

ModelList Animals();
ModelList People();
// Of people who haven't chosen one: "avatar_0" and so on. Neighbours have those up to 30, and no player does.
constexpr int kPlainFaces = 60, kNeighboursFaces = 31;
ModelList Wardrobe();  // what people wear and hold
// Of those who walk on the island: a face would be too small to be seen from above.
inline constexpr float LargeHead = 1.2f;
ModelList Machines();
ModelList Stations();  // the buildings of workers' skills
ModelList Homes();
ModelList Workshops();
ModelList Landmarks();
ModelList Community();
ModelList Vehicles();
ModelList Pens();  // the points "Animal" are where their animals stand
ModelList Fields();
ModelList Garden();
ModelList Ground();
ModelList Sites();
ModelList Finds();
ModelList Symbols();
ModelList Signs();
ModelList Prizes();
ModelList MatchBoard();
ModelList PuzzleYard();
ModelList MushroomBed();
ModelList Frames();  // of the interface, without a white edge
// Goods are about one cell high: who puts one on a sign or into a crate scales it down.
ModelList Harvest();
ModelList Food();
ModelList Fishes();
ModelList Wares();
ModelList Plants();
ModelList Expedition();

// Crops stand on a plot and have a model for each stage of growth, such as "wheat/2".
enum class Growth : uint8_t { Sprout, Leafy, Ripe };
struct CropEntry {
  std::string_view name;
  void (*build)(MeshBuilder&, Growth);
};
std::span<const CropEntry> Crops();
// The dark, watered earth and the seeds of what was just sown. It lies over the farmland's own ridges.
void SownEarth(MeshBuilder& m);

// Builds the model of that name; false, and nothing built, for a name that isn't known.
bool Build(MeshBuilder& m, std::string_view name);
// All names that Build knows.
std::vector<std::string> ModelNames();
bool HasModel(std::string_view name);
// The ground that it takes; one cell for a name that isn't known.
engine::IVec2 CellsOf(std::string_view name);
// In how many shapes it comes. The more, the less can be drawn together.
int VariantCount(std::string_view name);

}  // namespace game
