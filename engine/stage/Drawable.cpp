/*
 * Keeps one instance in the stage's render world in step with its object. shown_ holds the
 * instance's id exactly while there is one, and the other methods ask it before they touch the
 * world.
 */
#include "engine/stage/Drawable.h"

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"

namespace engine {

void Drawable::SetMesh(std::shared_ptr<Mesh> mesh) {
  if (mesh == mesh_) return;
  // The old instance goes by its id before the new mesh is added; with a null mesh OnEnable adds
  // none.
  if (shown_) OnDisable();
  mesh_ = std::move(mesh);
  if (ActiveAndEnabled()) OnEnable();
}

void Drawable::SetLook(const Look& look) {
  look_ = look;
  look_.layers = 1u << object->layer;
  if (shown_) Run::Get<Stage>().world.SetLook(*shown_, look_);
}

float Drawable::DistanceAlong(const Ray& ray) const {
  if (!mesh_) return -1;
  const Mat4 toOwn = glm::inverse(object->WorldMatrix());
  // The w of 0 keeps the object's position out of the direction. Its length isn't restored: under
  // a scale of 2 it halves, so a step along it still matches the world's.
  return mesh_->DistanceAlong(Vec3(toOwn * Vec4(ray.origin, 1)), Vec3(toOwn * Vec4(ray.direction, 0)));
}

void Drawable::OnEnable() {
  look_.layers = 1u << object->layer;
  if (mesh_) shown_ = Run::Get<Stage>().world.Add(mesh_, object->WorldMatrix(), look_);
}

void Drawable::OnDisable() {
  Stage* stage = Run::Find<Stage>();
  if (shown_ && stage) stage->world.Remove(*shown_);
  shown_.reset();
}

void Drawable::OnMoved() {
  if (shown_) Run::Get<Stage>().world.Move(*shown_, object->WorldMatrix());
}

Bounds Drawable::GetBounds() const {
  if (!mesh_) return {object->Position(), object->Position()};
  const Bounds& own = mesh_->GetBounds();
  // Starts inside out, so that the first corner sets both ends. All eight are needed, as a turned
  // object can have its extremes at any.
  Bounds box{Vec3(1e9f), Vec3(-1e9f)};
  for (int corner = 0; corner < 8; ++corner)
    box = box.With(object->ToWorld({corner & 1 ? own.min.x : own.max.x, corner & 2 ? own.min.y : own.max.y,
                                    corner & 4 ? own.min.z : own.max.z}));
  return box;
}

}  // namespace engine
