#include "engine/render/RenderWorld.h"

#include "engine/render/Ambience.h"

namespace engine {

InstanceId RenderWorld::Add(std::shared_ptr<Mesh> mesh, const Mat4& transform, const Look& look) {
  const uint32_t group = GroupOf(std::move(mesh));
  ++groups_[group].count;

  uint32_t index = uint32_t(slots_.size());
  if (free_.empty()) {
    slots_.emplace_back();
    records_.emplace_back();
    spheres_.emplace_back();
  } else {
    index = free_.back();
    free_.pop_back();
  }
  slots_[index].group = group;
  const InstanceId id{index};
  Move(id, transform);
  SetLook(id, look);
  return id;
}

uint32_t RenderWorld::GroupOf(std::shared_ptr<Mesh> mesh) {
  auto [found, isNew] = groupOf_.try_emplace(mesh.get(), uint32_t(groups_.size()));
  if (isNew) {
    auto unused = std::ranges::find(groups_, nullptr, &Group::mesh);
    found->second = uint32_t(unused - groups_.begin());
    if (unused == groups_.end()) groups_.emplace_back();
    groups_[found->second].mesh = std::move(mesh);
  }
  return found->second;
}

void RenderWorld::Move(InstanceId id, const Mat4& transform) {
  const size_t index = size_t(id);
  const Mat4 rows = glm::transpose(transform);
  std::copy_n(&rows[0], 3, records_[index].rows);
  const Bounds& bounds = groups_[slots_[index].group].mesh->GetBounds();
  const float scale =
      std::sqrt(std::max({glm::dot(transform[0], transform[0]), glm::dot(transform[1], transform[1]),
                          glm::dot(transform[2], transform[2])}));
  spheres_[index] = Vec4(Vec3(transform * Vec4(bounds.Center(), 1)), glm::length(bounds.Size()) / 2 * scale);
}

void RenderWorld::SetLook(InstanceId id, const Look& look) {
  const size_t index = size_t(id);
  Slot& slot = slots_[index];
  slot.layers = look.layers;
  slot.castsShadow = look.castsShadow;
  slot.transparent = look.tint.a < 1 || groups_[slot.group].mesh->IsTransparent();
  slot.outline = look.outline;
  records_[index].tint = Vec4(ToLinear(look.tint), look.tint.a);
}

void RenderWorld::Remove(InstanceId id) {
  Slot& slot = slots_[size_t(id)];
  slot.layers = 0;
  free_.push_back(uint32_t(id));
  Group& group = groups_[slot.group];
  if (--group.count > 0) return;
  groupOf_.erase(group.mesh.get());
  group.mesh = nullptr;
}

}  // namespace engine
