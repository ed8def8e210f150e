#include "game/art/ModelLibrary.h"

#include <glm/gtc/matrix_transform.hpp>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/render/Simplify.h"
#include "game/art/Catalogue.h"

namespace game {
namespace {

constexpr size_t kFew = 160;  // triangles, of which it pays to spare hardly any
constexpr float kCoarseCells = 7;  // from one side to the other: it has hardly more pixels
// The parts of the picture's height down to which these keep their edges.
constexpr float kThings = 0.01f, kLimbs = 0.0045f, kHeads = 0.0024f;

// "bakery" for "Assets/Prefabs/BuildResource/Prefab/bakery.prefab".
std::string_view FileName(std::string_view path) {
  const size_t slash = path.rfind('/');
  if (slash == path.npos || HasModel(path)) return path;
  const std::string_view file = path.substr(slash + 1);
  return file.substr(0, file.find('.'));
}

bool IsCrop(std::string_view name) { return name.find('/') != name.npos; }

bool HasFace(std::string_view name) { return IsOneOf(People(), name) || IsOneOf(Animals(), name); }

// Or glides along upright, which is the same to who looks down on it.
bool StandsStill(std::string_view name) {
  for (const ModelList family : {Homes(), Workshops(), Landmarks(), Community(), Stations(), Pens(), Fields(),
                                 Garden(), Plants(), Expedition(), Sites(), Vehicles()})
    if (IsOneOf(family, name)) return true;
  return IsCrop(name);
}

// Triangles that look down, away from eye and sun, and those that are a speck at any distance.
void DropUnseen(MeshData& mesh) {
  constexpr float kSteepest = 0.8f, kSpeck = 0.0008f;
  std::vector<uint32_t> kept;
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const uint32_t* corner = &mesh.indices[i];
    const Vec3 a = mesh.vertices[corner[0]].position;
    const Vec3 inward =
        glm::cross(mesh.vertices[corner[1]].position - a, mesh.vertices[corner[2]].position - a);
    const float area = glm::length(inward) / 2;
    if (area > kSpeck && inward.y < kSteepest * 2 * area) kept.insert(kept.end(), corner, corner + 3);
  }
  if (!kept.empty()) mesh.indices = std::move(kept);
}

void Crate(MeshBuilder& m) {
  m.Box(Vec3(0), {0.7f, 0.7f, 0.7f}, palette::Choose, 0.05f);
  for (float side : {0.f, 90.f, 180.f, 270.f}) {
    auto face = m.At(Vec3(0), side);
    m.Tube({{-0.12f, 0.46f, -0.35f, 0.04f},
            {-0.06f, 0.55f, -0.35f, 0.04f},
            {0.06f, 0.55f, -0.35f, 0.04f},
            {0.12f, 0.46f, -0.35f, 0.04f},
            {0, 0.35f, -0.35f, 0.04f},
            {0, 0.27f, -0.35f, 0.04f}},
           palette::White, 6);
    m.Ball({0, 0.16f, -0.35f}, Vec3(0.045f), palette::White);
  }
}

struct KeptShapes {
  std::mutex mutex;
  std::map<std::tuple<std::string, int, Detail>, ModelParts> shapes;
};
KeptShapes* keptShapes = nullptr;

ModelParts KeptShape(std::string_view name, int variant, Detail detail) {
  if (!keptShapes || !HasModel(name)) return ModelLibrary::Shape(name, variant, detail);
  const std::lock_guard lock(keptShapes->mutex);
  const auto [kept, isNew] = keptShapes->shapes.try_emplace({std::string(name), variant, detail});
  if (isNew) kept->second = ModelLibrary::Shape(name, variant, detail);
  return kept->second;
}

// What covers little of the picture looks the same with far fewer triangles, though not what has a face, and
// what is a few pixels high with hardly any. `size` is the whole model's, and `keepsShape` the part of the
// picture's height down to which no edge may melt.
std::vector<Mesh::Level> LevelsOf(std::string_view name, MeshData mesh, float size, bool standsStill,
                                  float keepsShape) {
  if (standsStill) DropUnseen(mesh);
  const bool hasFew = mesh.indices.size() / 3 <= kFew;
  const auto plain = std::make_shared<const MeshData>(mesh);
  const auto seen = [plain](int pixels) { return [=] { return WithoutHidden(*plain, pixels); }; };
  std::vector<Mesh::Level> levels;
  levels.push_back({std::move(mesh), keepsShape});
  if (standsStill && hasFew) {
    // Below that nothing is drawn: a shape of few triangles costs little, and goes later.
    levels.back().height = 0.0105f;
    levels.push_back({{}, 0.0012f, seen(32)});
    return levels;
  }
  if (standsStill) {
    levels.back().height = 0.09f;
    levels.push_back({{}, 0.06f, seen(256)});
    levels.push_back({{}, 0.03f, seen(128)});
    const bool isBright = IsCrop(name) || IsOneOf(Garden(), name);  // by what is small: fruit and blossom
    // Crowns and bushes would be torn as they melt.
    const float melts = IsOneOf(Plants(), name) ? 0.004f : isBright ? 0.007f : 0.01f;
    levels.push_back({{}, melts, seen(isBright ? 128 : 64)});
  }
  levels.push_back({{}, 0.002f, [plain, size] { return Simplify(*plain, size / kCoarseCells); }});
  return levels;
}

Model MakeModel(const std::string& name, int variant) {
  ModelParts plain = KeptShape(name, variant, Detail::Plain);
  Model model{.points = std::move(plain.points), .bounds = plain.Whole().GetBounds()};
  const Vec3 size = model.bounds.Size();
  const float largest = std::max({size.x, size.y, size.z});
  // The part of the picture's height from which the full shape is worth it. The seams and tiles of something
  // large are still thin when it fills much of the picture.
  const float fromNear = HasFace(name) ? 0.0095f : std::max(0.1f, largest * 0.02f);
  // The full shape takes most of the time, so it waits until one of its parts is seen from near enough. Each
  // part may be asked for on another thread.
  struct Full {
    std::mutex mutex;
    std::optional<ModelParts> shape;
  };
  const auto full = std::make_shared<Full>();
  for (size_t i = 0; i < plain.parts.size(); i++) {
    ModelParts::Part& part = plain.parts[i];
    std::shared_ptr<Mesh> mesh;
    if (!part.mesh.indices.empty()) {
      std::vector<Mesh::Level> levels =
          LevelsOf(name, std::move(part.mesh), largest, i == 0 && StandsStill(name),
                   !HasFace(name)                               ? kThings
                   : part.name == "Head" || part.name == "Eyes" ? kHeads
                                                                : kLimbs);
      const auto finest = [full, i, variant, name] {
        const std::lock_guard lock(full->mutex);
        if (!full->shape) full->shape = KeptShape(name, variant, Detail::Full);
        return std::move(full->shape->parts[i].mesh);
      };
      levels.insert(levels.begin(), {{}, fromNear, finest});
      mesh = std::make_shared<Mesh>(std::move(levels));
    }
    model.parts.push_back({std::move(part.name), part.parent, part.pivot, std::move(mesh)});
  }
  return model;
}

}  // namespace

void ModelLibrary::KeepShapesBetweenRuns() {
  static KeptShapes shapes;
  keptShapes = &shapes;
}

std::vector<InstanceId> Model::AddTo(RenderWorld& world, const Mat4& transform, const Look& look) const {
  std::vector<Mat4> places;
  std::vector<InstanceId> added;
  for (const Part& part : parts) {
    places.push_back(glm::translate(part.parent < 0 ? transform : places[part.parent], part.pivot));
    if (part.mesh) added.push_back(world.Add(part.mesh, places.back(), look));
  }
  for (const ModelParts::Point& point : points)
    if (point.name == "Lamp") world.lamps.push_back({Vec3(places[point.part] * Vec4(point.position, 1))});
  return added;
}

ModelParts ModelLibrary::Shape(std::string_view name, int variant, Detail detail) {
  MeshBuilder m(fmt::format("{}#{}", name, variant), detail);
  // The palette's own colour, a deep one, a sunny one and a dusty one.
  constexpr std::array kWeathers{Color(), Color{0.9f, 0.8f, 0.86f}, Color{1.03f, 1.24f, 1.12f},
                                 Color{0.92f, 1, 1.3f}};
  m.weather = kWeathers[size_t(variant) % kWeathers.size()];
  m.snowless = HasFace(name);  // who lives is warm
  if (!Build(m, name)) {
    if (detail == Detail::Plain) LogError("no model {}: a crate stands in", name);
    Crate(m);
  }
  return m.Finish();
}

const std::shared_future<Model>& ModelLibrary::Find(std::string_view name, int variant) {
  variant = int(unsigned(variant) % unsigned(VariantCount(name)));
  std::shared_future<Model>& model = models_[fmt::format("{}#{}", name, variant)];
  if (!model.valid())
    model = std::async(std::launch::deferred, MakeModel, std::string(name), variant).share();
  return model;
}

const Model& ModelLibrary::Get(std::string_view path, int variant) {
  return Find(FileName(path), variant).get();
}

void ModelLibrary::BuildAhead(const std::vector<Wanted>& models) {
  std::vector<std::shared_future<Model>> all;
  for (const auto& [path, variant] : models) {
    const std::string_view name = FileName(path);
    const size_t known = models_.size();
    if (!HasModel(name)) continue;
    const std::shared_future<Model>& model = Find(name, variant);
    if (models_.size() > known) all.push_back(model);
  }
  ahead_.HasAll(std::move(all));
}

}  // namespace game
