// The models as the game draws them, by name. Each is built when it is first asked for, and only once.
#pragma once
#include <unordered_map>

#include "engine/core/Ahead.h"
#include "engine/render/RenderWorld.h"
#include "game/art/kit/ModelParts.h"

namespace game {

struct Model {
  // As in ModelParts, its mesh ready to be drawn.
  struct Part {
    std::string name;
    int parent;
    engine::Vec3 pivot;
    std::shared_ptr<engine::Mesh> mesh;  // null when the part only holds others
  };
  std::vector<Part> parts;
  std::vector<ModelParts::Point> points;
  engine::Bounds bounds;

  // Puts a copy into the world, all its parts at rest and its lamps lit.
  std::vector<engine::InstanceId> AddTo(engine::RenderWorld& world, const engine::Mat4& transform,
                                        const engine::Look& look = {}) const;
};

class ModelLibrary {
 public:
  // `name` may be the path of an asset: its file name without the ending counts. Trees, animals and people of
  // other variants differ a little. An unknown name is logged, and a marked crate stands in.
  const Model& Get(std::string_view name, int variant = 0);
  struct Wanted {
    std::string name;
    int variant = 0;
  };
  // Other threads build these, the first ones first. Get waits for one that is under way.
  void BuildAhead(const std::vector<Wanted>& models);
  // How many have been asked for.
  size_t Count() const { return models_.size(); }

  // The model's shape, built anew.
  static ModelParts Shape(std::string_view name, int variant = 0, Detail detail = Detail::Full);
  // For a program that starts one run after the other: a shape is then computed only in the first.
  static void KeepShapesBetweenRuns();

 private:
  const std::shared_future<Model>& Find(std::string_view name, int variant);

  std::unordered_map<std::string, std::shared_future<Model>> models_;
  engine::Ahead<Model> ahead_;
};

}  // namespace game
