/*
 * Keeps the copies of meshes in three lists that share one index, which is also the InstanceId. A
 * copy is either calm or lively. Changes among the calm ones are noted by their boxes in a ring of
 * the last 64, so that what was worked out from them can be renewed in part. Move makes a copy
 * lively, and NextPicture, which counts the pictures, makes it calm again once it has rested.
 */
#include "engine/render/RenderWorld.h"

namespace engine {

namespace {

constexpr uint32_t kRest = 120;     // pictures after which what moved counts as standing again,
constexpr uint32_t kSnowless = 30;  // and after which it has its snow back

void Pack(Color color, uint8_t (&bytes)[4]) {
  // Rounds to the nearest: 0.5 becomes 128, and 1 becomes 255.5, which is cut to 255.
  const Vec4 scaled = glm::clamp(Vec4(color.r, color.g, color.b, color.a), 0.f, 1.f) * 255.f + 0.5f;
  for (int i = 0; i < 4; ++i) bytes[i] = uint8_t(scaled[i]);
}

// The same place on the ground, turned the same way.
bool IsInPlace(const Vec4 (&rows)[3], const Mat4& transform) {
  constexpr float kUnits = 0.001f, kTurn = 1e-4f;
  const auto column = [&](int i) { return Vec3(rows[0][i], rows[1][i], rows[2][i]); };
  // Height is left out and the axes are compared at length 1, so hopping and growing count as
  // staying in place.
  const Vec3 way = column(3) - Vec3(transform[3]);
  if (std::abs(way.x) + std::abs(way.z) > kUnits) return false;
  for (int i = 0; i < 3; ++i)
    if (glm::distance(glm::normalize(column(i)), glm::normalize(Vec3(transform[i]))) > kTurn) return false;
  return true;
}

}  // namespace

// Room for a large island with all its grass: growing while that comes up would hold up the frame. Memory
// that isn't used costs nothing.
RenderWorld::RenderWorld() {
  constexpr size_t kCopies = 32768;
  slots_.reserve(kCopies);
  records_.reserve(kCopies);
  spheres_.reserve(kCopies);
}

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
  // The order matters: Place reads the group's ball, and SetLook notes the box, which needs the
  // record and sphere that Place writes.
  slots_[index] = {.group = group, .movedAt = pictures_};
  Place(index, transform);
  const InstanceId id{index};
  SetLook(id, look);
  return id;
}

uint32_t RenderWorld::GroupOf(std::shared_ptr<Mesh> mesh) {
  auto [found, isNew] = groupOf_.try_emplace(mesh.get(), uint32_t(groups_.size()));
  if (isNew) {
    // Takes over a group whose mesh is gone before adding one, so the indices held by slots stay
    // valid.
    auto unused = std::ranges::find(groups_, nullptr, &Group::mesh);
    found->second = uint32_t(unused - groups_.begin());
    if (unused == groups_.end()) groups_.emplace_back();
    const Bounds& bounds = mesh->GetBounds();
    groups_[found->second].ball = Vec4(bounds.Center(), glm::length(bounds.Size()) / 2);
    groups_[found->second].mesh = std::move(mesh);
  }
  return found->second;
}

void RenderWorld::Place(uint32_t index, const Mat4& transform) {
  const Mat4 rows = glm::transpose(transform);
  std::copy_n(&rows[0], 3, records_[index].rows);
  const Vec4& ball = groups_[slots_[index].group].ball;
  // The longest axis counts, so the ball still holds a mesh that is stretched unevenly: a radius
  // of 2 under scales 1, 3 and 1 becomes 6.
  const float scale =
      std::sqrt(std::max({glm::dot(transform[0], transform[0]), glm::dot(transform[1], transform[1]),
                          glm::dot(transform[2], transform[2])}));
  spheres_[index] = Vec4(Vec3(transform * Vec4(Vec3(ball), 1)), ball.w * scale);
}

void RenderWorld::Move(InstanceId id, const Mat4& transform) {
  const uint32_t index = uint32_t(id);
  Slot& slot = slots_[index];
  // Placed and moved before anybody saw it: it may well stand there from now on.
  if (slot.movedAt != pictures_) {
    // Before Place, so that the box noted is the one being left; IsInPlace needs the old rows too.
    MakeLively(index);
    if (!IsInPlace(records_[index].rows, transform)) slot.leftAt = pictures_;
  }
  slot.movedAt = pictures_;
  Place(index, transform);
  // Still calm only if it was added in this same picture. Add has noted the first place, and this
  // notes the new one.
  if (slot.lively < 0) Note(index);
}

void RenderWorld::SetLook(InstanceId id, const Look& look) {
  const uint32_t index = uint32_t(id);
  Slot& slot = slots_[index];
  const bool neededCare = slot.NeedsCare();
  slot.layers = look.layers;
  slot.castsShadow = look.castsShadow;
  slot.transparent = look.tint.a < 1 || groups_[slot.group].mesh->IsTransparent();
  slot.flows = groups_[slot.group].mesh->Flows();
  Pack(look.outline, slot.outline);
  Pack(look.tint, records_[index].tint);
  Pack(look.wash, records_[index].wash);
  if (slot.NeedsCare()) MakeLively(index, true);
  // Lets the next NextPicture look through the lively ones without waiting for its turn. The copy
  // must still have rested long enough.
  needsLess_ |= neededCare && !slot.NeedsCare();
  if (slot.lively < 0) Note(index);
}

void RenderWorld::Remove(InstanceId id) {
  const uint32_t index = uint32_t(id);
  Slot& slot = slots_[index];
  // First, while the group still has its mesh, from which the noted box is worked out.
  Calm(index);
  slot.layers = 0;
  free_.push_back(index);
  Group& group = groups_[slot.group];
  if (--group.count > 0) return;
  // Before the mesh is let go: a later mesh at the same address would otherwise find this group.
  groupOf_.erase(group.mesh.get());
  group.mesh = nullptr;
}

void RenderWorld::MakeLively(uint32_t index, bool isSoft) {
  if (slots_[index].lively >= 0) return;
  slots_[index].lively = int32_t(lively_.size());
  lively_.push_back(index);
  Note(index, isSoft);
}

void RenderWorld::Calm(uint32_t index, bool isSoft) {
  Note(index, isSoft);
  const int32_t place = std::exchange(slots_[index].lively, -1);
  if (place < 0) return;
  // The last one fills the gap. If the copy is itself the last, the next line gives it its old
  // place back, so its -1 has to be set after that.
  lively_[size_t(place)] = lively_.back();
  slots_[lively_.back()].lively = place;
  slots_[index].lively = -1;
  lively_.pop_back();
}

bool RenderWorld::IsSnowless(uint32_t index) const {
  const uint32_t leftAt = slots_[index].leftAt;
  return leftAt > 0 && pictures_ - leftAt < kSnowless;
}

Bounds RenderWorld::BoxOf(uint32_t index) const {
  const Vec3 middle(spheres_[index]), half = groups_[slots_[index].group].mesh->GetBounds().Size() / 2.f;
  Vec3 reach;
  // The box along the world's axes round the turned one: half sizes of 1 in x and z, turned by 45
  // degrees about y, reach 0.71 + 0.71 = 1.41.
  for (int i = 0; i < 3; ++i) reach[i] = glm::dot(glm::abs(Vec3(records_[index].rows[i])), half);
  return {middle - reach, middle + reach};
}

std::optional<std::vector<RenderWorld::Change>> RenderWorld::ChangesSince(uint32_t version) const {
  // From version 10 to 13, changes 11, 12 and 13 are returned; from 10 to 75 there are 65, and the
  // oldest has been overwritten.
  if (version_ - version > changes_.size()) return std::nullopt;
  std::vector<Change> changes;
  while (version != version_) changes.push_back(changes_[++version % changes_.size()]);
  return changes;
}

void RenderWorld::NextPicture(const std::function<bool(const Bounds&)>& mayCalm) {
  // Each change among the things that stand still has all of them gathered anew, so the changes come in
  // bunches. Who looks at something that was seen through would notice if it changed twice.
  const bool waits = !std::exchange(needsLess_, false);
  // The count goes up even when this returns. A copy last moved in picture 130 has rested only 110
  // pictures at 240, so it usually stays lively until 360.
  if (++pictures_ % kRest && waits) return;
  // Backwards, because Calm moves the last one into the gap, and that one has been looked at
  // already.
  for (size_t i = lively_.size(); i-- > 0;) {
    const Slot& slot = slots_[lively_[i]];
    if (!slot.NeedsCare() && pictures_ - slot.movedAt >= kRest && mayCalm(BoxOf(lively_[i])))
      Calm(lively_[i], true);
  }
}

}  // namespace engine
