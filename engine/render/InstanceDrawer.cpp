/*
 * Picks the copies of a world that an eye can see and draws them with instancing. Gather makes a
 * batch for each level of each mesh, Look tests the copies one by one and assigns them to batches,
 * and Arrange turns the counts into ranges of one shared record buffer, which is then uploaded.
 * Transparent copies lie at its end, with a batch apiece. The drawing and counting methods walk
 * what the last Gather left, so it must come first.
 */
#include "engine/render/InstanceDrawer.h"

#include <epoxy/gl.h>

#include "engine/core/Run.h"
#include "engine/render/CloseUp.h"

namespace engine {

Frustum::Frustum(const Mat4& toClip) {
  // A point is in the picture when x, y and z lie between -w and w, so each plane is the fourth
  // row plus or minus another: i = 0 gives w + x >= 0, i = 1 gives w - x >= 0. Transposing makes
  // the rows reachable by index.
  const Mat4 rows = glm::transpose(toClip);
  for (int i = 0; i < 6; ++i) {
    const Vec4 plane = rows[3] + (i % 2 ? -rows[i / 2] : rows[i / 2]);
    // With a normal of length 1, the product in Sees is a distance that can be compared with a
    // radius.
    planes_[size_t(i)] = plane / glm::length(Vec3(plane));
  }
}

bool Frustum::Sees(Vec4 sphere) const {
  for (const Vec4& plane : planes_)
    if (glm::dot(plane, Vec4(Vec3(sphere), 1)) < -sphere.w) return false;
  return true;
}

void InstanceDrawer::Gather(const RenderWorld& world, const Mat4& toClip, const Eye& eye,
                            const Choice& choice) {
  MakeBatches(world);
  opaqueSeen_.clear();
  transparentSeen_.clear();
  subject_ = Run::Get<CloseUp>().SubjectIn(world);
  const Frustum frustum(toClip);
  if (choice.which == Which::Lively) {
    for (uint32_t index : world.lively_) Look(world, index, frustum, eye, choice);
  } else {
    for (uint32_t index = 0; index < world.slots_.size(); ++index)
      if (world.slots_[index].lively < 0) Look(world, index, frustum, eye, choice);
  }
  Arrange(world, choice);
  // With no records the buffer keeps its old content, but then no batch is left to read it.
  if (!records_.empty()) buffer_.Write(std::span<const Copy>(records_));
}

// One for each level of each mesh; many stay empty.
void InstanceDrawer::MakeBatches(const RenderWorld& world) {
  opaque_.clear();
  firstBatch_.clear();
  for (const RenderWorld::Group& group : world.groups_) {
    // Groups without a mesh get an entry too, as Look indexes this list by group.
    firstBatch_.push_back(uint32_t(opaque_.size()));
    for (int level = 0; group.mesh && level < group.mesh->LevelCount(); ++level)
      opaque_.push_back({group.mesh.get(), level, 0, 0});
  }
}

void InstanceDrawer::Arrange(const RenderWorld& world, const Choice& choice) {
  // Counts of 3, 0 and 2 give starts of 0, 3 and 3, and `next` ends at 5, where the transparent
  // copies begin. Each count goes back to 0 and grows again below, as the index of the next free
  // record.
  int next = 0;
  for (Batch& batch : opaque_) {
    batch.first = next;
    next += std::exchange(batch.count, 0);
  }
  records_.resize(opaqueSeen_.size() + transparentSeen_.size());
  for (const Seen& seen : opaqueSeen_) {
    Batch& batch = opaque_[seen.batch];
    Copy& copy = records_[size_t(batch.first + batch.count++)];
    copy = CopyOf(world, seen.slot);
    // The outline travels in the wash's place, so the card reads the same layout in both cases.
    if (choice.outlinedOnly) std::copy_n(world.slots_[seen.slot].outline, 4, copy.record.wash);
  }
  transparent_.clear();
  std::ranges::sort(transparentSeen_, std::greater(), &Seen::distance);
  for (const Seen& seen : transparentSeen_) {
    const Batch& kind = opaque_[seen.batch];
    // Each copy has its own batch even if neighbours share a mesh, because the order by distance
    // may mix meshes.
    transparent_.push_back({kind.mesh, kind.level, next, 1});
    records_[size_t(next++)] = CopyOf(world, seen.slot);
  }
  // Empty batches may go only now: firstBatch_ and Seen::batch are indices into the full list.
  std::erase_if(opaque_, [](const Batch& batch) { return batch.count == 0; });
}

InstanceDrawer::Copy InstanceDrawer::CopyOf(const RenderWorld& world, uint32_t slot) {
  return {world.records_[slot], {uint8_t(world.IsSnowless(slot) ? 255 : 0)}};
}

void InstanceDrawer::Look(const RenderWorld& world, uint32_t index, const Frustum& frustum, const Eye& eye,
                          const Choice& choice) {
  const RenderWorld::Slot& slot = world.slots_[index];
  if (!(slot.layers & choice.layers) || (choice.shadowsOnly && !slot.castsShadow) ||
      (choice.outlinedOnly && !slot.HasOutline()))
    return;
  const Vec4 sphere = world.spheres_[index];
  if (sphere.w < choice.smallest || !frustum.Sees(sphere) ||
      CloseUp::IsBefore(subject_, sphere, eye.position))
    return;
  // The sphere's diameter as a part of the picture's height decides the level; a negative level
  // means too small to draw.
  const float height = eye.PartOfHeight(Vec3(sphere), 2 * sphere.w);
  const int level = world.groups_[slot.group].mesh->LevelFor(height, choice.detail);
  if (level < 0) return;
  const uint32_t batch = firstBatch_[slot.group] + uint32_t(level);
  // For shadows and outlines, transparent copies are batched like opaque ones. Otherwise they are
  // sorted by their depth along the view, not by their straight distance from the eye.
  if (slot.transparent && !choice.shadowsOnly && !choice.outlinedOnly) {
    transparentSeen_.push_back({index, batch, glm::dot(Vec3(sphere) - eye.position, eye.Forward())});
  } else {
    opaqueSeen_.push_back({index, batch, 0});
    ++opaque_[batch].count;
  }
}

void InstanceDrawer::Draw(const Batch& batch) {
  Mesh::OnCard& card = batch.mesh->Prepare(batch.level);
  using enum gl::Attribute::Type;
  // Attached anew for each batch, since the start in bytes is what selects its records: a batch
  // with first = 3 skips three Copies. Locations 4 to 9 follow the mesh's own 0 to 3.
  card.inputs.Attach(buffer_, sizeof(Copy),
                     {{4, 4, Float, offsetof(Copy, record.rows)},
                      {5, 4, Float, offsetof(Copy, record.rows) + sizeof(Vec4)},
                      {6, 4, Float, offsetof(Copy, record.rows) + 2 * sizeof(Vec4)},
                      {7, 4, Fraction, offsetof(Copy, record.tint)},
                      {8, 4, Fraction, offsetof(Copy, record.wash)},
                      {9, 1, Fraction, offsetof(Copy, moves)}},
                     true, size_t(batch.first) * sizeof(Copy));
  // The width of the indices is told from the buffer's size: 300 indices in 600 bytes are short
  // ones, in 1200 bytes they are not.
  const bool isShort = card.indices.Size() == size_t(card.indexCount) * sizeof(uint16_t);
  glDrawElementsInstanced(GL_TRIANGLES, card.indexCount, isShort ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                          nullptr, batch.count);
}

std::vector<Rect> InstanceDrawer::PartsOf(const RenderWorld& world, const Eye& eye, float aspect) const {
  std::vector<Rect> parts;
  for (const auto* seen : {&opaqueSeen_, &transparentSeen_})
    for (const Seen& one : *seen) parts.push_back(eye.AreaOf(world.BoxOf(one.slot), aspect));
  return parts;
}

int InstanceDrawer::TriangleCount() const {
  int count = 0;
  // Prepare makes and uploads a level that isn't on the card yet, so even counting can take time
  // and needs the window.
  for (const Batch& batch : opaque_) count += batch.mesh->Prepare(batch.level).indexCount / 3 * batch.count;
  return count;
}

// Starts no work itself. A level can appear more than once, as transparent copies of one mesh have
// separate batches.
std::vector<std::shared_future<MeshData>> InstanceDrawer::Unmade() const {
  std::vector<std::shared_future<MeshData>> unmade;
  for (const auto* batches : {&opaque_, &transparent_})
    for (const Batch& batch : *batches)
      if (auto one = batch.mesh->Unmade(batch.level); one.valid()) unmade.push_back(std::move(one));
  return unmade;
}

void InstanceDrawer::DrawOpaque() {
  // A software renderer colours only what has been handed over: its other threads needn't wait for the last
  // corner.
  constexpr int kPortion = 15'000;  // triangles
  // Batches of 6,000, 6,000 and 4,000 triangles are flushed together after the third, at 16,000.
  int waiting = 0;
  for (const Batch& batch : opaque_) {
    Draw(batch);
    waiting += batch.mesh->Prepare(batch.level).indexCount / 3 * batch.count;
    if (waiting < kPortion) continue;
    glFlush();
    waiting = 0;
  }
}

void InstanceDrawer::DrawTransparent(const std::function<void(bool depthOnly)>& prepare) {
  for (const Batch& batch : transparent_) {
    for (bool depthOnly : {true, false}) {
      prepare(depthOnly);
      Draw(batch);
    }
  }
}

}  // namespace engine
