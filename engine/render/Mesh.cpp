#include "engine/render/Mesh.h"

namespace engine {

Mesh::Mesh(std::vector<Level> levels) : bounds_(levels.at(0).data.GetBounds()) {
  transparent_ =
      std::ranges::any_of(levels[0].data.vertices, [](const Vertex& v) { return v.color[3] < 255; });
  for (Level& level : levels) levels_.push_back({std::move(level.data), level.height, {}});
}

int Mesh::LevelFor(float height, float detail) const {
  if (height < levels_.back().height) return -1;
  int level = 0;
  while (level + 1 < LevelCount() && height * detail < levels_[size_t(level)].height) ++level;
  return level;
}

Mesh::OnCard& Mesh::Prepare(int level) {
  Stored& stored = levels_[size_t(level)];
  OnCard& card = stored.card;
  if (!stored.waiting.indices.empty()) {
    const MeshData data = std::exchange(stored.waiting, {});
    card.indexCount = int(data.indices.size());
    card.vertices.Write(std::span(data.vertices));
    card.indices.Write(std::span(data.indices));
    using enum gl::Attribute::Type;
    card.inputs.Attach(card.vertices, sizeof(Vertex),
                       {{0, 3, Float, offsetof(Vertex, position)},
                        {1, 3, Float, offsetof(Vertex, normal)},
                        {2, 4, Fraction, offsetof(Vertex, color)},
                        {3, 3, Byte, offsetof(Vertex, surface)}});
    card.inputs.AttachIndices(card.indices);
  }
  return card;
}

}  // namespace engine
