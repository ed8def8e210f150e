// What is still being built: its pieces come one by one, those on the ground first, within a scaffold.
#pragma once
#include <memory>
#include <string_view>

#include "engine/render/Mesh.h"
#include "engine/scene/Object.h"

namespace game {

// `part` of the model's pieces, from 0 to 1, in their places.
std::shared_ptr<engine::Mesh> HalfBuilt(std::string_view model, float part);

// Round something of so many cells. Null when none fits it.
engine::Object* PutUpScaffold(engine::IVec3 cells, engine::Object& site);

}  // namespace game
