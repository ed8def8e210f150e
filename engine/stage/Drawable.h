// Shows a mesh where its object stands. What doesn't move costs nothing.
#pragma once
#include "engine/render/Eye.h"
#include "engine/render/RenderWorld.h"
#include "engine/scene/Object.h"

namespace engine {

class Drawable : public Component {
 public:
  explicit Drawable(std::shared_ptr<Mesh> mesh = nullptr, const Look& look = {})
      : mesh_(std::move(mesh)), look_(look) {}
  Drawable(const Drawable& other) : Component(other), mesh_(other.mesh_), look_(other.look_) {}

  // Null shows nothing.
  void SetMesh(std::shared_ptr<Mesh> mesh);
  const std::shared_ptr<Mesh>& GetMesh() const { return mesh_; }
  // The look's layers are the object's layer, whatever is given; after a change of that, set the look again.
  void SetLook(const Look& look);
  const Look& GetLook() const { return look_; }
  // A box round it in the world.
  Bounds GetBounds() const;
  // How far along the ray its mesh is met. Negative when it is missed.
  float DistanceAlong(const Ray& ray) const;

  void OnEnable() override;
  void OnDisable() override;
  void OnMoved() override;

 private:
  std::shared_ptr<Mesh> mesh_;
  Look look_;
  std::optional<engine::InstanceId> shown_;
};

}  // namespace engine
