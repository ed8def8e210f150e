/*
 * Shows a model partly built by leaving out triangles. PiecesOf finds which corners hang together;
 * HalfBuilt ranks those pieces by their lowest point and keeps the triangles of the first ones.
 * PutUpScaffold works apart from this and picks a scaffold by the ground it covers.
 */
#include "game/art/HalfBuilt.h"

#include <map>
#include <numeric>
#include <tuple>

#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"
#include "game/art/ModelView.h"

namespace game {
namespace {

// For each corner of the mesh the first one of its piece: what hangs together is one.
std::vector<uint32_t> PiecesOf(const engine::MeshData& mesh) {
  constexpr float kApart = 1000;  // corners of a piece lie closer than one of so many parts of a unit
  std::vector<uint32_t> next(mesh.vertices.size());
  std::iota(next.begin(), next.end(), 0);
  // Follows the links to the corner that points to itself, and shortens the path on the way, which
  // keeps later searches quick.
  const auto first = [&next](uint32_t corner) {
    while (next[corner] != corner) corner = next[corner] = next[next[corner]];
    return corner;
  };
  const auto join = [&](uint32_t one, uint32_t other) {
    // The braces matter: given a list, minmax returns values, while with two arguments it would
    // return references to temporaries.
    const auto [low, high] = std::minmax({first(one), first(other)});
    next[high] = low;
  };
  std::map<std::tuple<int, int, int>, uint32_t> places;
  // Vertices at one place may differ in normal or colour. Without joining them, the faces of a box
  // could count as separate pieces.
  for (uint32_t corner = 0; corner < next.size(); ++corner) {
    const engine::IVec3 at(glm::round(mesh.vertices[corner].position * kApart));
    join(corner, places.try_emplace({at.x, at.y, at.z}, corner).first->second);
  }
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    join(mesh.indices[i], mesh.indices[i + 1]);
    join(mesh.indices[i], mesh.indices[i + 2]);
  }
  for (uint32_t& corner : next) corner = first(corner);
  return next;
}

}  // namespace

std::shared_ptr<engine::Mesh> HalfBuilt(std::string_view model, float part) {
  engine::MeshData mesh = ModelLibrary::Shape(model).Whole();
  const std::vector<uint32_t> pieces = PiecesOf(mesh);
  std::map<uint32_t, float> feet;
  for (size_t corner = 0; corner < pieces.size(); ++corner) {
    const float height = mesh.vertices[corner].position.y;
    const auto [foot, isNew] = feet.try_emplace(pieces[corner], height);
    foot->second = std::min(foot->second, height);
  }
  std::vector<std::pair<float, uint32_t>> order;
  for (const auto& [piece, foot] : feet) order.emplace_back(foot, piece);
  std::ranges::sort(order);
  // Rounds up: half of 7 pieces is 4, and any part above 0 shows at least one. At 0 no triangle is
  // left.
  order.resize(size_t(std::ceil(std::clamp(part, 0.f, 1.f) * float(order.size()))));

  std::vector<uint32_t> kept;
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const uint32_t piece = pieces[mesh.indices[i]];
    // The search needs `order` sorted, which cutting off its end doesn't change. Equal heights are
    // ordered by piece, so a larger part only adds to what stood before.
    if (std::ranges::binary_search(order, std::pair(feet[piece], piece)))
      kept.insert(kept.end(), &mesh.indices[i], &mesh.indices[i] + 3);
  }
  mesh.indices = std::move(kept);
  return std::make_shared<engine::Mesh>(std::move(mesh));
}

engine::Object* PutUpScaffold(engine::IVec3 cells, engine::Object& site) {
  const std::string model =
      fmt::format("TempBuilding{}X{}", std::min(cells.x, cells.z), std::max(cells.x, cells.z));
  // Asked before anything is created, so a size without a scaffold leaves no empty object behind.
  if (!HasModel(model)) return nullptr;
  engine::Object* scaffold = engine::Object::Create("TempBuilding", &site);
  scaffold->SetLocalScale(0.75f);
  // The names put the shorter side first: 6 by 4 cells also take TempBuilding4X6, turned by a
  // quarter.
  if (cells.x > cells.z) scaffold->SetLocalRotation(engine::FromEuler({0, 90, 0}));
  scaffold->Add<ModelView>()->Show(model);
  return scaffold;
}

}  // namespace game
