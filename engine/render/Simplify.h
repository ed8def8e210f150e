// Meshes for what is seen from far away.
#pragma once
#include "engine/render/MeshData.h"

namespace engine {

// Only what shows from somewhere above when the whole is so many pixels wide.
MeshData WithoutHidden(const MeshData& mesh, int pixels);

// The same shape with few triangles: corners that lie in one cell of a grid become one. Nothing may differ by
// more than a cell, which is `cell` units wide. What is thinner than that, such as a lamp post, would be
// lost: a mesh that is mostly thin comes back as it was.
MeshData Simplify(const MeshData& mesh, float cell);

}  // namespace engine
