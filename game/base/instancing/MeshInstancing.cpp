/*
 * Swaps an object's renderers for copies in the stage's render world, which follow the object when
 * it moves. Init gathers the parts and signs up with MeshInstancingMgr, which decides when Show
 * and Hide run. A package without a copy isn't in the world, so both can be called repeatedly.
 */
#include "game/base/instancing/MeshInstancing.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "game/base/instancing/MeshInstancingMgr.h"

namespace game {

void MeshInstancing::Init(int attempt) {
  if (!packages_.empty() || CreatePackages())
    Run::Get<MeshInstancingMgr>().AddInstance(*this);
  else if (attempt < maxTry)
    Invoke(1, [this, attempt] { Init(attempt + 1); });
}

bool MeshInstancing::CreatePackages() {
  const bool complete = object->ForEach<Drawable>([&](Drawable* renderer) {
    if (renderer->GetMesh()) packages_.push_back({renderer, {}});
    return renderer->GetMesh() != nullptr;
  });
  if (complete) return true;
  LogError("transform:{} mesh is null", object->name);
  // Init takes a list that isn't empty for a complete one, so half a list must not stay.
  packages_.clear();
  return false;
}

void MeshInstancing::RefreshInstancing() {
  // Comes before the clearing, because Hide needs the packages to find the copies it removes.
  OnDisable();
  packages_.clear();
  Init(maxTry);
}

void MeshInstancing::OnDisable() {
  CancelInvokes();
  if (auto* manager = Run::Find<MeshInstancingMgr>()) manager->RemoveInstance(*this);
}

void MeshInstancing::Show() {
  RenderWorld& world = Run::Get<Stage>().world;
  for (MeshPackage& package : packages_) {
    if (!package.renderer || package.copy) continue;
    package.renderer->SetEnabled(false);
    package.copy = world.Add(package.renderer->GetMesh(), package.renderer->object->WorldMatrix(),
                             package.renderer->GetLook());
  }
}

void MeshInstancing::Hide() {
  Stage* stage = Run::Find<Stage>();
  for (MeshPackage& package : packages_) {
    if (package.copy && stage) stage->world.Remove(*package.copy);
    package.copy.reset();
  }
}

void MeshInstancing::OnMoved() {
  for (const MeshPackage& package : packages_)
    if (package.copy && package.renderer)
      Run::Get<Stage>().world.Move(*package.copy, package.renderer->object->WorldMatrix());
}

}  // namespace game
